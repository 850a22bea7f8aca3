// Colours, gradients and pictures in the colour spaces of PDF.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/pdf/Content.h"
#include "filters/foreign/pdf/File.h"

namespace foreign::pdf {

/// A colour as numbers in a colour space.
struct Tone {
  std::string space;  ///< text of the colour space, such as "/DeviceRGB"
  int count = 0;
  std::array<double, 4> parts{};

  std::string text() const;
};

class Colours {
 public:
  Colours(File& file, const PdfOptions& options) : file_(file), options_(options) {}

  Tone tone(const colour::Colour& colour) const;
  /// The operators that choose a colour for areas or for lines.
  void choose(Content& content, const colour::Colour& colour, bool forLines);

  /// The name of the shading that shows a gradient along its x axis or around its centre.
  std::string shading(const Gradient& gradient);
  /// The same in grey: white where the gradient is opaque.
  std::string opacityShading(const Gradient& gradient);

 private:
  std::string shading(const Gradient& gradient, const std::vector<Tone>& tones);

  File& file_;
  const PdfOptions& options_;
};

}  // namespace foreign::pdf
