// What an effect is to change: the selected bitmaps, also those in groups, and for some effects the
// colours of drawn objects.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <vector>

#include "document/operations/BitmapEffects.h"
#include "module/docview/WVGView.h"
#include "raster/effects/Catalogue.h"

struct EffectTargets {
  struct Bitmap {
    document::NodeId id;
    raster::ImagePtr image;
  };

  std::vector<Bitmap> bitmaps;
  bool hasObjects = false;

  bool isEmpty() const { return bitmaps.empty() && !hasObjects; }

  /// Empty where something is selected that the effect can't change.
  static EffectTargets of(const WVGDoc& drawing, const raster::effects::Effect& effect);
};

/// What bitmaps will look like, quick enough to follow the hand. Where the user sees the single
/// pixels of one these are exact; else a copy shows it that is as fine as the screen.
class EffectPreview {
 public:
  using Pixels = document::operations::PixelsOfBitmaps;

  EffectPreview(const WVGView& view, const raster::effects::Effect& effect,
                const EffectTargets& targets);

  /// What can't be shown is left out.
  Pixels with(const std::function<raster::effects::Settings(document::NodeId)>& settingsOf) const;

 private:
  struct Sample {
    document::NodeId id;
    raster::ImagePtr image;
    /// Of the sides of the whole picture.
    double factor = 1;
    /// Of the image, where that is the whole picture; empty for all.
    PixelRect seen = {};
    /// Of a scan that the image shows in greys.
    std::optional<std::array<colour::Colour, 2>> dotColours = {};
  };

  std::vector<Sample> samples_;
  bool makesRoom_;
};
