// Pages as pictures made of pixels: for thumbnails, and for formats that hold nothing else.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Result.h"
#include "colour/Conversion.h"
#include "document/Version.h"
#include "raster/Image.h"

namespace filters {

struct PagePicture {
  /// noNode for the first one.
  document::NodeId page = document::noNode;
  /// Only these objects, in the box around them; empty for the whole page.
  std::vector<document::NodeId> objects = {};
  /// In pixels. Where one side is 0 it follows from the other, where both are from the resolution.
  PixelSize size = {};
  Resolution resolution = {};
  bool antialiased = true;
  /// Without paper.
  bool transparent = false;
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
};

Outcome<raster::ImagePtr> paint(const document::Version& version, const PagePicture& wanted);

/// The first page as a PNG file whose longer side has so many pixels; empty for 0.
std::string thumbnailOf(const document::Version& version, int pixels);

}  // namespace filters
