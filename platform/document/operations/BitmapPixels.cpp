/*
 * Gives bitmaps new pixels and keeps their box and outline in step. replaceImages asks a callback
 * for the pixels of each bitmap and hands them to setPixels, which changes the node in the draft.
 * Changing the colour mode and resampling are two such callbacks. NewPixels also says where the
 * pixels belong: in a part of the old picture, around it, or exactly in its place.
 */
#include "document/operations/BitmapPixels.h"

#include "document/ColourMasks.h"
#include "document/CutOff.h"
#include "document/Log.h"
#include "document/PictureLinks.h"
#include "document/PixelAt.h"
#include "document/TransactionTable.h"
#include "geometry/Shapes.h"
#include "geometry/WholeBox.h"
#include "names/texts/bitmap-pixels.h"

Result LogBmpConvFx(const document::Subject& subject, IDrawBmpConvFxData data) {
  return document::log(subject, document::Operation::colourMode, data);
}

Result LogBitmapResample(const document::Subject& subject, IDrawBitmapResampleData data) {
  return document::log(subject, document::Operation::resampleBitmaps, data);
}

namespace document {

namespace {

/// Makes room for what lies around the old picture. An outline that cut the picture out goes on
/// doing so; one that went around all of it still does.
void widen(Node& bitmap, Details& details, const operations::NewPixels& pixels) {
  const PixelSize all = pixels.image->size();
  const PixelRect& old = pixels.inOldPlace;
  const Rect box = details.imageBox;
  // The size of one old pixel in units of the path. If 100 old pixels span 0 to 1000 and lie at 10
  // to 110 in a new picture 120 wide, a pixel is 10 units and the box becomes -100 to 1100.
  const RealPoint pixel{double(box.width()) / old.width(), double(box.height()) / old.height()};
  const double left = box.left - old.left * pixel.x, top = box.top + old.top * pixel.y;
  details.imageBox = {toUnit(left), toUnit(top), toUnit(left + all.width * pixel.x),
                      toUnit(top - all.height * pixel.y)};
  // Compared with the box from before, as the details already hold the new one.
  if (bitmap.path && geometry::isBox(*bitmap.path, box)) {
    bitmap.path = std::make_shared<const geometry::Path>(geometry::rectangle(details.imageBox));
  }
}

raster::ImagePtr withAlphaOf(const raster::Image& other, const raster::Image& image) {
  raster::Properties properties = image.properties();
  properties.alpha = other.properties().alpha;
  return image.with(std::move(properties));
}

/// Where a part of a bitmap's picture lies, in the coordinates of its path.
Rect boxOf(const Details& bitmap, const PixelRect& part) {
  const Rect& all = bitmap.imageBox;
  // With 200 pixels across 1000 units, a part that starts at pixel 50 starts 250 units from the
  // left. Rows count downwards while y grows upwards, hence the minus for top and bottom.
  const double across = double(all.width()) / bitmap.image->width();
  const double down = double(all.height()) / bitmap.image->height();
  return {toUnit(all.left + part.left * across), toUnit(all.top - part.top * down),
          toUnit(all.left + part.right * across), toUnit(all.top - part.bottom * down)};
}

}  // namespace

void operations::setPixels(Draft& draft, NodeId bitmap, const NewPixels& pixels) {
  draft.change(bitmap, [&](Node& node) {
    // Details are shared with other versions of the node, so a copy is changed and put in their
    // place at the end.
    auto details = std::make_shared<Details>(*node.details);
    if (!pixels.part.isEmpty()) {
      // Asked before the box changes, since the outline can only be told to go around everything
      // while both are still the old ones.
      const bool isWhole = node.path && geometry::isBox(*node.path, details->imageBox);
      // Measured against the old picture, so this has to come before the new one is stored below.
      details->imageBox = boxOf(*details, pixels.part);
      if (isWhole) {
        node.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
      }
    } else if (pixels.image->area() != pixels.inOldPlace) {
      widen(node, *details, pixels);
    }
    // An outline that coloured the dots would go around the picture now.
    const auto hasDots = [](const raster::Image& image) {
      return image.kind() == raster::Kind::blackWhite;
    };
    if (hasDots(*details->image) != hasDots(*pixels.image)) {
      node.fill = nullptr;
      node.outline = nullptr;
    }
    details->image = pixels.image;
    node.details = std::move(details);
    if (pixels.part.isEmpty()) return;
    // Of an outline that cuts out more than is left nobody sees the rest.
    if (const auto outline = seenOutline(node); outline && !outline->isEmpty()) node.path = outline;
  });
}

operations::NewPixels operations::inShapeOf(const raster::Image& old,
                                            const raster::ImagePtr& image) {
  const PixelSize size = image->size();
  // The height that the new width would have in the old proportions. From 4000 by 3000 to 400 by
  // 301 it is 300, which is within the slack of 2 and counts as the same shape. At 400 by 600 the
  // old picture is said to fill only the top 300 rows, and setPixels widens the box for the
  // others.
  const int height = toUnit(double(size.width) * old.height() / old.width());
  // Sides were rounded to whole pixels when the picture was made smaller.
  const int slack = 2 + size.width / old.width() + size.height / old.height();
  const bool isSame = std::abs(height - size.height) <= slack;
  return {image, {0, 0, size.width, isSame ? size.height : height}};
}

Result operations::replaceImages(
    Work& work, const std::function<Outcome<NewPixels>(const Node& bitmap)>& make) {
  bool hasBitmap = false;
  for (const NodeId id : work.objects()) {
    const Node& node = work.node(id);
    if (!hasOwnPixels(node)) continue;
    // Made from the node as it is before setPixels changes it. The first failure ends the
    // operation, with earlier bitmaps already changed in the draft.
    const Outcome<NewPixels> pixels = make(node);
    if (!pixels) return pixels.result();
    setPixels(work.draft, id, *pixels);
    hasBitmap = true;
  }
  return hasBitmap ? Result() : refused(texts::operationNoBitmap);
}

RealPoint sizeOfImage(const Node& bitmap) {
  // The sides are measured after the transformation, so turning and stretching count. At least 1
  // each, because resampleBitmaps divides by them.
  const Rect& box = bitmap.details->imageBox;
  return {std::max(length(bitmap.transformation.mapVector({double(box.width()), 0})), 1.0),
          std::max(length(bitmap.transformation.mapVector({0, double(box.height())})), 1.0)};
}

Result operations::convertBitmaps(Work& work, IDrawBmpConvFxData& data) {
  return replaceImages(work, [&](const Node& node) -> Outcome<NewPixels> {
    // Null when the mode is something other than a plain kind, such as black and white with its
    // own settings.
    const auto* const kind = std::get_if<raster::Kind>(&data.mode);
    const bool isForPress = kind && *kind == raster::Kind::cmyk;
    // Inks that were mixed for a press stay as they are.
    if (isForPress && node.details->image->kind() == *kind)
      return NewPixels::of(node.details->image);
    const raster::ImagePtr seen =
        std::holds_alternative<raster::BlackAndWhite>(data.mode)
            ? node.details->image
            : inDotColours(node, *data.colours,
                           isForPress ? raster::Kind::cmyk : raster::Kind::rgb);
    // Colours that are hidden get their places in a palette too: they can come back.
    const auto made =
        raster::inMode(*withAlphaOf(*unmaskedPicture(node), *seen), data.mode, *data.colours);
    if (!made) return made.result();
    // The conversion ran without the colour mask, so the alpha of the stored picture goes back in
    // and hidden pixels stay hidden.
    return NewPixels::of(withAlphaOf(*node.details->image, **made));
  });
}

Result operations::resampleBitmaps(Work& work, IDrawBitmapResampleData& data) {
  return replaceImages(work, [&](const Node& node) -> Outcome<NewPixels> {
    const auto image = changedImage(node, [&](const raster::Image& before) {
      return raster::resized(before, data.size, data.scaling);
    });
    if (!image) return image.result();
    const RealPoint size = sizeOfImage(node);
    raster::Properties properties = (*image)->properties();
    // The resolution follows from the size on the page: 600 pixels across two inches give 300 dots
    // per inch. Both directions are worked out on their own, as a stretched bitmap has two
    // different ones.
    properties.horizontal = Resolution::perInch(data.size.width / size.x * unitsPerInch);
    properties.vertical = Resolution::perInch(data.size.height / size.y * unitsPerInch);
    return NewPixels::of((*image)->with(std::move(properties)));
  });
}

}  // namespace document
