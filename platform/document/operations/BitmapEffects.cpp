#include "document/operations/BitmapEffects.h"

#include "document/Log.h"
#include "document/TransactionTable.h"
#include "document/operations/BitmapPixels.h"
#include "names/texts/operations.h"
#include "raster/Transform.h"
#include "raster/effects/Catalogue.h"

Result LogBmpFx(const document::Subject& bitmaps, IDrawBitmapEffectData data) {
  return document::log(bitmaps, 258, data);
}

Result LogBitmapInflate(const document::Subject& bitmaps, IDrawBitmapInflateData data) {
  return document::log(bitmaps, 200, data);
}

namespace document::operations {

Result applyBitmapEffect(Work& work, IDrawBitmapEffectData& data) {
  const auto settings = raster::effects::Settings::fromText(data.effect);
  if (!settings) return refused(texts::operationUnknownEffect);
  return replaceImages(work, [&](const Node& node) -> Outcome<NewPixels> {
    const raster::ImagePtr image = node.details->image;
    const raster::effects::Run run{*data.colours};
    if (!data.isPreview) return NewPixels::around(image->size(), settings->apply(*image, run));
    const auto small = raster::effects::onScreen(*image, run);
    if (!small) return small.result();
    const double factor = double((*small)->width()) / image->width();
    return NewPixels::around((*small)->size(), settings->scaled(factor).apply(**small, run));
  });
}

Result inflateBitmaps(Work& work, IDrawBitmapInflateData& data) {
  return replaceImages(work, [&](const Node& node) -> Outcome<NewPixels> {
    const raster::Image& image = *node.details->image;
    const int across = data.size.width - image.width();
    const int down = data.size.height - image.height();
    if (across < 0 || down < 0) return refused(texts::operationBitmapGetsSmaller);
    const int left = -across / 2, top = -down / 2;
    const PixelRect all{left, top, left + data.size.width, top + data.size.height};
    return NewPixels::around(image.size(),
                             raster::extended(image, all, *colour::Conversion::plain(), true));
  });
}

}  // namespace document::operations
