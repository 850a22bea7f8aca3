// Pictures as objects of a PDF file.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/pdf/Colours.h"
#include "filters/foreign/pdf/File.h"

namespace foreign::pdf {

/// In which the greys of a duotone, or the two kinds of dots of a scan, are amounts of its inks.
/// Nothing for pictures that process inks print.
std::optional<std::string> spaceOfInks(const raster::Image& image, bool hasDots,
                                       const Colours& colours);

/// Amounts of inks, as many bytes for each pixel as the space has parts.
struct InkSamples {
  std::string space;
  std::size_t parts = 0;
  std::string bytes;
};
/// Of a picture that has a plane for each of its inks. Nothing where process inks print it.
std::optional<InkSamples> samplesOfInks(const raster::Image& image, const Colours& colours);

class Pictures {
 public:
  Pictures(File& file, const PdfOptions& options) : file_(file), options_(options) {}

  /// Each picture is stored once, however often it is drawn.
  const std::string& name(const Picture& picture);

 private:
  Reference object(const raster::Image& image, bool isSmooth);

  File& file_;
  const PdfOptions& options_;
  /// Those that are smooth have other ones.
  std::map<std::pair<raster::ImagePtr, bool>, std::string> names_;
};

}  // namespace foreign::pdf
