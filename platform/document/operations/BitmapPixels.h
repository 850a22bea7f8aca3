// Operations that give bitmaps other pixels. The objects keep their place and size.
#pragma once

#include <functional>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "raster/ColourMode.h"
#include "raster/Transform.h"

struct IDrawBmpConvFxData {
  static constexpr IID iid = "{36556844-58B7-11D4-B6BF-00D0B72C7854}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::colourMode};
  raster::ColourMode mode = raster::Kind::rgb;
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
};

struct IDrawBitmapResampleData {
  static constexpr IID iid = "{7655E663-63EB-11D4-B6C1-00D0B72C7854}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::resampleBitmaps};
  PixelSize size{};
  raster::Scaling scaling = raster::Scaling::smooth;
};

Result LogBmpConvFx(const document::Subject& subject, IDrawBmpConvFxData data);
Result LogBitmapResample(const document::Subject& subject, IDrawBitmapResampleData data);

namespace document {

struct Node;
struct Work;

/// How wide and high the image of a bitmap is on the page, along its own sides.
RealPoint sizeOfImage(const Node& bitmap);

namespace operations {

struct NewPixels {
  raster::ImagePtr image;
  /// Those that lie where the old picture was; all others lie around it.
  PixelRect inOldPlace;
  /// The only part of the old picture that is left, or that is seen now; empty for all of it.
  PixelRect part = {};

  static Outcome<NewPixels> of(const Outcome<raster::ImagePtr>& image) {
    if (!image) return image.result();
    return NewPixels{*image, (*image)->area()};
  }
  /// What grows or shrinks to all sides.
  static Outcome<NewPixels> around(const raster::Image& old,
                                   const Outcome<raster::ImagePtr>& image) {
    if (!image) return image.result();
    return NewPixels{*image, old.area().moved(((*image)->width() - old.width()) / 2,
                                              ((*image)->height() - old.height()) / 2)};
  }
};

void setPixels(Draft& draft, NodeId bitmap, const NewPixels& pixels);
/// A picture that has got another shape is not squeezed into the old one: it keeps its width, and
/// its upper left corner.
NewPixels inShapeOf(const raster::Image& old, const raster::ImagePtr& image);

/// `make` answers the new pixels of each bitmap, also of those in groups.
Result replaceImages(Work& work, const std::function<Outcome<NewPixels>(const Node& bitmap)>& make);

Result convertBitmaps(Work& work, IDrawBmpConvFxData& data);
Result resampleBitmaps(Work& work, IDrawBitmapResampleData& data);

}  // namespace operations
}  // namespace document
