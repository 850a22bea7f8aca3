// Pages as pictures made of pixels: for thumbnails, and for formats that hold nothing else.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"
#include "colour/Conversion.h"
#include "document/Version.h"
#include "raster/Image.h"

namespace filters {

struct PagePicture {
  /// noNode for the active one.
  document::NodeId page = document::noNode;
  /// Only these objects, in the box around them; empty for the whole page.
  std::vector<document::NodeId> objects = {};
  /// The box ends where the page does.
  bool cropsToPage = false;
  /// In pixels. Where one side is 0 it follows from the other, where both are from the resolution.
  PixelSize size = {};
  Resolution resolution = {};
  bool antialiased = true;
  /// Or also what lies on layers that only the screen shows.
  bool onlyPrintable = true;
  /// Without paper.
  bool transparent = false;
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  /// Corners of fewer degrees are bevelled.
  double sharpestMitre = 5;
  /// Who may stop it; null for nobody.
  const Progress* progress = nullptr;
};

/// All that objects paint, and never without width or height; empty for none.
Rect roomOf(const document::Version& version, const std::vector<document::NodeId>& objects);
/// What the picture shows of the page.
Rect areaOf(const document::Version& version, const PagePicture& wanted);

/// With the resolution that makes it as large as what it shows.
Outcome<raster::ImagePtr> paint(const document::Version& version, const PagePicture& wanted);

/// The first page as a PNG file whose longer side has so many pixels; empty for 0.
std::string thumbnailOf(const document::Version& version, int pixels);

}  // namespace filters
