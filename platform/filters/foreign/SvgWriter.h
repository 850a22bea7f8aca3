// Writes SVG files, for the web and for other drawing programs. They have one page and RGB colours.
#pragma once

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign {

struct SvgOptions {
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  bool textAsCurves = false;
  std::string title{};
  /// To be pasted into another drawing: without layers, and counted in pixels, since programs take
  /// the numbers on the clipboard for those.
  bool isExcerpt = false;
  /// Colours made of inks are told as such too, beside those for screens.
  bool keepsInks = false;
};

/// Pages after the first are left out.
std::unique_ptr<Writer> makeSvgWriter(const SvgOptions& options = {});

class SvgMarkup : public Writer {
 public:
  /// Stands in the file where it is said. What is opened has to be closed.
  virtual void markup(std::string_view text) = 0;
};
std::unique_ptr<SvgMarkup> makeSvgMarkup(const SvgOptions& options);

/// As data: addresses have bytes.
std::string base64(std::string_view bytes);

}  // namespace foreign
