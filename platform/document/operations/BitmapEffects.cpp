#include "document/operations/BitmapEffects.h"

#include <utility>

#include "document/Log.h"
#include "document/TransactionTable.h"
#include "document/preferences/WPrefsDoc.h"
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

Outcome<NewPixels> withEffect(const raster::Image& image, const raster::effects::Settings& settings,
                              bool makesRoom, const raster::effects::Run& run) {
  const int room = makesRoom ? settings.reach() : 0;
  if (room == 0) return NewPixels::around(image.size(), settings.apply(image, run));
  const auto wide = raster::extended(image, image.area().grown(room), run.conversion, true);
  if (!wide) return wide.result();
  return NewPixels::around(image.size(), settings.apply(**wide, run));
}

Result applyBitmapEffect(Work& work, IDrawBitmapEffectData& data) {
  const auto settings = raster::effects::Settings::fromText(data.effect);
  if (!settings) return refused(texts::operationUnknownEffect);
  const auto made = std::exchange(data.made, std::nullopt);
  const bool makesRoom = work.version().preferences().GetAutoInflateBitmapsForEffects();
  return replaceImages(work, [&](const Node& node) -> Outcome<NewPixels> {
    if (made) return *made;
    return withEffect(*node.details->image, *settings, makesRoom, {*data.colours});
  });
}

Result inflateBitmaps(Work& work, IDrawBitmapInflateData& data) {
  return replaceImages(work, [&](const Node& node) -> Outcome<NewPixels> {
    const raster::Image& image = *node.details->image;
    const int across = data.size.width - image.width();
    const int down = data.size.height - image.height();
    const int left = -across / 2, top = -down / 2;
    const PixelRect all{left, top, left + data.size.width, top + data.size.height};
    return NewPixels::around(
        image.size(),
        raster::extended(image, all, *colour::Conversion::plain(), across > 0 || down > 0));
  });
}

}  // namespace document::operations
