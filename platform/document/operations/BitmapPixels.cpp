#include "document/operations/BitmapPixels.h"

#include "document/Log.h"
#include "document/TransactionTable.h"

Result LogBmpConvFx(const document::Subject& subject, IDrawBmpConvFxData data) {
  return document::log(subject, 344, data);
}

Result LogBitmapResample(const document::Subject& subject, IDrawBitmapResampleData data) {
  return document::log(subject, 345, data);
}

namespace document {

namespace {

/// `make` answers the new image of a bitmap.
template <class Make>
Result replaceImages(Work& work, Make make) {
  bool hasBitmap = false;
  for (const NodeId id : work.nodes) {
    const Node& node = work.node(id);
    if (node.pathType != PathType::bitmap || !node.details || !node.details->image) continue;
    const Outcome<raster::ImagePtr> image = make(node);
    if (!image) return image.result();
    work.draft.changeDetails(id, [&](Details& details) { details.image = *image; });
    hasBitmap = true;
  }
  return hasBitmap ? Result() : refused("no-bitmap");
}

}  // namespace

RealPoint sizeOfImage(const Node& bitmap) {
  const Rect& box = bitmap.details->imageBox;
  return {std::max(length(bitmap.transformation.mapVector({double(box.width()), 0})), 1.0),
          std::max(length(bitmap.transformation.mapVector({0, double(box.height())})), 1.0)};
}

Result operations::convertBitmaps(Work& work, IDrawBmpConvFxData& data) {
  return replaceImages(work, [&](const Node& node) {
    return raster::inMode(*node.details->image, data.mode, *data.colours);
  });
}

Result operations::resampleBitmaps(Work& work, IDrawBitmapResampleData& data) {
  return replaceImages(work, [&](const Node& node) -> Outcome<raster::ImagePtr> {
    const auto image = raster::resized(*node.details->image, data.size, data.scaling);
    if (!image) return image;
    const RealPoint size = sizeOfImage(node);
    raster::Properties properties = (*image)->properties();
    properties.horizontal = Resolution::perInch(data.size.width / size.x * unitsPerInch);
    properties.vertical = Resolution::perInch(data.size.height / size.y * unitsPerInch);
    return (*image)->with(std::move(properties));
  });
}

}  // namespace document
