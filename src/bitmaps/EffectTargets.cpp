#include "module/bitmaps/EffectTargets.h"

#include <cmath>

#include "colour/WAppColorInfo.h"
#include "document/KeyFrames.h"
#include "document/PictureLinks.h"
#include "document/PixelAt.h"
#include "document/Reach.h"
#include "document/operations/BitmapEffects.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "panels/PictureView.h"
#include "raster/Builder.h"
#include "raster/Transform.h"

namespace fx = raster::effects;

namespace {

/// Whether an effect may give the object other colours. They become those of the screen.
bool canBeRecoloured(const document::Node& node) {
  if (!node.fill && !node.outline && !(node.details && node.details->story)) return false;
  if (g_pVGApp->GetAppPrefs().GetConvertPaletteColorsState()) return true;
  const auto isRgb = [](const colour::Colour& colour) {
    return colour.isNone() || colour.model() == colour::Model::rgb;
  };
  const bool isFillRgb = !node.fill || std::ranges::all_of(node.fill->colours(), [&](auto* colour) {
    return isRgb(*colour);
  });
  return isFillRgb && (!node.outline || node.outline->isNone() || isRgb(node.outline->colour));
}

/// The pixels of a bitmap that the view shows, with a few around them.
PixelRect seenPixels(const WVGView& view, const document::Node& bitmap) {
  const raster::Image& image = *bitmap.details->image;
  const PixelRect window = view.GetClientRect();
  PixelRect seen;
  for (const PixelPoint corner : {PixelPoint{window.left, window.top},
                                  {window.right, window.top},
                                  {window.left, window.bottom},
                                  {window.right, window.bottom}}) {
    const auto at = document::inPixels(bitmap, view.zoom().toDrawing(corner));
    if (!at) return image.area();
    const PixelPoint pixel{int(std::clamp(at->x, -1.0, image.width() + 1.0)),
                           int(std::clamp(at->y, -1.0, image.height() + 1.0))};
    seen = seen.united({pixel.x, pixel.y, pixel.x + 1, pixel.y + 1});
  }
  constexpr int around = 2;
  return seen.grown(around).intersected(image.area());
}

/// White becomes the second colour, black the first one.
raster::ImagePtr between(const std::array<colour::Colour, 2>& colours,
                         const raster::ImagePtr& greys, const colour::Conversion& conversion) {
  auto ends = raster::Builder::make(raster::Kind::rgb, {2, 1});
  auto coloured = raster::Builder::make(raster::Kind::rgb, greys->size());
  if (!ends || !coloured || greys->kind() != raster::Kind::rgb) return greys;
  ends->fill({0, 0, 1, 1}, colours[0], conversion);
  ends->fill({1, 0, 2, 1}, colours[1], conversion);
  const std::uint8_t* const end = ends->row(0);
  for (int y = 0; y < greys->height(); ++y) {
    for (int i = 0; i < 3 * greys->width(); ++i) {
      const int light = greys->row(y)[i], dark = 255 - light;
      coloured->row(y)[i] = std::uint8_t((end[i % 3] * dark + end[3 + i % 3] * light + 127) / 255);
    }
  }
  coloured->properties = greys->properties();
  return coloured->finish();
}

}  // namespace

EffectTargets EffectTargets::of(const WVGDoc& drawing, const fx::Effect& effect) {
  EffectTargets targets;
  const document::Version& version = drawing.version();
  const auto colours = g_pVGApp->GetAppColorInfo().conversion();
  for (const document::NodeId id :
       objectsMeant(version, document::selectedNow(drawing), document::toChange)) {
    const document::Node& node = *version.find(id);
    if (hasOwnPixels(node)) {
      const raster::ImagePtr& image = node.details->image;
      const bool isNewKind = std::ranges::none_of(targets.bitmaps, [&](const Bitmap& other) {
        return other.image->kind() == image->kind();
      });
      if (isNewKind && !fx::suits(effect, *image, *colours)) return {};
      targets.bitmaps.push_back({id, image});
    } else if (isForColours(effect) && canBeRecoloured(node)) {
      targets.hasObjects = true;
    } else {
      return {};
    }
  }
  return targets;
}

EffectPreview::EffectPreview(const WVGView& view, const fx::Effect& effect,
                             const EffectTargets& targets)
    : makesRoom_(view.GetDocument()->GetDocPrefs()->GetAutoInflateBitmapsForEffects()) {
  const int count = int(targets.bitmaps.size());
  // Other windows, and clones, may show other parts of a picture.
  const bool isAlone = view.GetDocument()->views().size() == 1;
  const auto colours = g_pVGApp->GetAppColorInfo().conversion();
  const bool isForAll = needsAllPixels(effect);
  for (const auto& [id, image] : targets.bitmaps) {
    const document::Node& node = *view.GetDocument()->version().find(id);
    const PixelRect seen = seenPixels(view, node);
    // What spreads beyond the edges needs them.
    const bool isWithin = !makesRoom_ || isByPixel(effect) ||
                          seen.grown(1).intersected(image->area()) == seen.grown(1);
    const bool isShownHereAlone = isAlone && node.details->links.followers.empty();
    const bool isExact = isLocal(effect) && !seen.isEmpty() &&
                         (seen == image->area() || (isShownHereAlone && isWithin)) &&
                         std::int64_t(seen.width()) * seen.height() * count <= fx::pixelsOnScreen;
    if (isExact) {
      samples_.push_back({id, image, 1, seen == image->area() ? PixelRect() : seen});
    } else if (isForAll && std::int64_t(image->width()) * image->height() * count <=
                               panels::PictureView::pixelsAtOnce) {
      samples_.push_back({id, image});
    } else if (const auto small = fx::onScreen(
                   *image, {*colours}, count,
                   isForAll ? panels::PictureView::pixelsAtOnce : fx::pixelsOnScreen)) {
      samples_.push_back({id,
                          *small,
                          double((*small)->width()) / image->width(),
                          {},
                          document::dotColoursOf(node)});
    }
  }
}

EffectPreview::Pixels EffectPreview::with(
    const std::function<fx::Settings(document::NodeId)>& settingsOf) const {
  using document::operations::NewPixels;
  Pixels pixels;
  const auto colours = g_pVGApp->GetAppColorInfo().conversion();
  for (const Sample& sample : samples_) {
    const fx::Settings settings = settingsOf(sample.id);
    if (sample.seen.isEmpty()) {
      const auto made = document::operations::withEffect(
          *sample.image, settings.scaled(sample.factor), makesRoom_, {*colours});
      if (!made) continue;
      NewPixels& shown = pixels.emplace(sample.id, *made).first->second;
      if (sample.dotColours) shown.image = between(*sample.dotColours, shown.image, *colours);
      // Parts are parts of the picture itself.
      const auto whole = [&](int place) { return int(std::lround(place / sample.factor)); };
      shown.part = {whole(shown.part.left), whole(shown.part.top), whole(shown.part.right),
                    whole(shown.part.bottom)};
      continue;
    }
    // What lies around the part takes part in what is seen.
    constexpr int farthest = 24;
    const PixelRect part =
        sample.seen.grown(farthest + settings.reach()).intersected(sample.image->area());
    const auto before = raster::cropped(*sample.image, part);
    const auto made = before ? settings.apply(**before, {*colours}) : before;
    if (made) pixels.emplace(sample.id, NewPixels{*made, (*made)->area(), part});
  }
  return pixels;
}
