#include "document/operations/Bitmaps.h"

#include <algorithm>
#include <cmath>

#include "document/CutOff.h"
#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/PictureLinks.h"
#include "document/TransactionTable.h"
#include "geometry/Path.h"
#include "names/texts/operations.h"
#include "raster/Convert.h"
#include "raster/Transform.h"

Result LogBitmapCrop(const document::Subject& bitmaps) {
  return document::log(bitmaps, document::Operation::cropBitmaps);
}

Result LogConvertByICCProfile(const document::Subject& bitmaps, std::string file) {
  IDrawConvertByProfileData data{std::move(file)};
  return document::log(bitmaps, document::Operation::convertColours, data);
}

namespace document {

namespace {

/// How long the sides of a pixel are, in the coordinates of the path.
RealPoint pixelOf(const Details& bitmap) {
  return {double(bitmap.imageBox.width()) / bitmap.image->width(),
          double(bitmap.imageBox.height()) / bitmap.image->height()};
}

colour::Model modelOf(raster::Kind kind) {
  using enum raster::Kind;
  if (kind == rgb || kind == rgb16) return colour::Model::rgb;
  if (kind == grey || kind == grey16) return colour::Model::grey;
  return kind == cmyk ? colour::Model::cmyk : colour::Model::none;
}

Outcome<std::shared_ptr<const colour::Conversion>> coloursOf(const Version& version) {
  const colour::ProfilePtr& own = version.data().profile;
  if (!own) return colour::Conversion::plain();
  colour::WorkingSpace space;
  (own->model() == colour::Model::cmyk ? space.cmyk : space.rgb) = own;
  return colour::Conversion::make(space);
}

}  // namespace

bool canBeCropped(const Node& node) {
  return hasOwnPixels(node) && seenPixels(node) != node.details->image->area();
}

Result operations::cropBitmaps(Work& work) {
  bool isDone = false;
  for (const NodeId id : work.objects()) {
    if (!canBeCropped(work.node(id))) continue;
    const PixelRect kept = seenPixels(work.node(id));
    const auto image = raster::cropped(*work.node(id).details->image, kept);
    if (!image) return image.result();
    work.draft.changeDetails(id, [&](Details& bitmap) {
      const RealPoint pixel = pixelOf(bitmap);
      const Rect all = bitmap.imageBox;
      bitmap.imageBox = {
          toUnit(all.left + kept.left * pixel.x), toUnit(all.top - kept.top * pixel.y),
          toUnit(all.left + kept.right * pixel.x), toUnit(all.top - kept.bottom * pixel.y)};
      bitmap.image = *image;
    });
    isDone = true;
  }
  return isDone ? Result() : refused(texts::operationNothingToCrop);
}

Result operations::convertByProfile(Work& work, IDrawConvertByProfileData& data) {
  const auto profile = colour::Profile::readFile(data.file);
  if (!profile) return profile.result();
  const auto colours = coloursOf(work.version());
  if (!colours) return colours.result();
  bool isDone = false;
  for (const NodeId id : work.objects()) {
    if (!hasOwnPixels(work.node(id))) continue;
    const raster::Image& image = *work.node(id).details->image;
    if (modelOf(image.kind()) != (*profile)->model()) continue;
    raster::Properties properties = image.properties();
    properties.profile = *profile;
    const auto converted = raster::converted(*image.with(properties), image.kind(), **colours);
    if (!converted) return converted.result();
    work.draft.changeDetails(id, [&](Details& bitmap) { bitmap.image = *converted; });
    isDone = true;
  }
  return isDone ? Result() : refused(texts::operationProfileFitsNothing);
}

}  // namespace document
