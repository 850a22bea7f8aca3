// Pictures as objects of a PDF file.
#pragma once

#include <map>

#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/pdf/File.h"

namespace foreign::pdf {

class Pictures {
 public:
  Pictures(File& file, const PdfOptions& options) : file_(file), options_(options) {}

  /// Each picture is stored once, however often it is drawn.
  const std::string& name(const raster::ImagePtr& image);

 private:
  Reference object(const raster::Image& image);

  File& file_;
  const PdfOptions& options_;
  std::map<raster::ImagePtr, std::string> names_;
};

}  // namespace foreign::pdf
