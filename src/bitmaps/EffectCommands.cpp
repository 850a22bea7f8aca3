// A command for each effect that changes the selected bitmap.

#include <map>

#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "document/CutOff.h"
#include "document/OneStep.h"
#include "document/operations/BitmapEffects.h"
#include "module/app/WVGApp.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/EffectDialog.h"
#include "module/bitmaps/EffectTargets.h"
#include "module/bitmaps/KeptSettings.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/TryOut.h"
#include "names/commands.h"
#include "raster/effects/Scans.h"
#include "tools/base/Creation.h"

namespace fx = raster::effects;

namespace {

// Pairs a menu command with the name under which fx::findEffect looks up its effect. The same name
// also forms the string id of the title and the key of the kept settings.
struct EffectCommand {
  UINT command;
  const char* effect;
};

// Adding a row is enough to get a command with its dialog, preview and enabling, since
// addEffectCommands goes through this table and derives the rest from the effect's parameters.
constexpr EffectCommand commands[] = {
    {cmd::brightnessAndContrast, "BCIEffect"},
    {cmd::gamma, "GammaEffect"},
    {cmd::toneCurve, "ToneCurveEffect"},
    {cmd::levels, "LevelsEffect"},
    {cmd::equalise, "EqualizeEffect"},
    {cmd::lighten, "LightenEffect"},
    {cmd::threshold, "ThresholdEffect"},
    {cmd::colourBalance, "ColorBalanceEffect"},
    {cmd::hueAndSaturation, "HueSaturationLightnessEffect"},
    {cmd::selectiveColour, "SelectiveColorEffect"},
    {cmd::replaceColours, "ReplaceColorsEffect"},
    {cmd::mapColours, "ColorMapEffect"},
    {cmd::removeColour, "DesaturateEffect"},
    {cmd::invertColours, "InvertEffect"},
    {cmd::posterise, "PosterizeEffect"},
    {cmd::solarise, "SolarizeEffect"},
    {cmd::blur, "BlurEffect"},
    {cmd::boxBlur, "BoxBlurEffect"},
    {cmd::soften, "SoftenEffect"},
    {cmd::smooth, "SmoothEffect"},
    {cmd::sharpen, "SharpenEffect"},
    {cmd::bringOutDetail, "DetailEffect"},
    {cmd::bandPass, "BandPassEffect"},
    {cmd::ownFilter, "UserDefinedEffect"},
    {cmd::addNoise, "AddNoiseEffect"},
    {cmd::median, "MedianEffect"},
    {cmd::dustAndScratches, "DustAndScratchEffect"},
    {cmd::removeNoise, "RemoveNoiseEffect"},
    {cmd::growLightOrDark, "MinMaxEffect"},
    {cmd::mosaicTiles, "PixelateEffect"},
    {cmd::scatter, "ScatterEffect"},
    {cmd::wave, "WaveEffect"},
    {cmd::ripple, "RippleEffect"},
    {cmd::swirl, "SwirlEffect"},
    {cmd::pinchAndPunch, "PinchPunchEffect"},
    {cmd::ballAndCylinder, "MapToObjectEffect"},
    {cmd::straightenScan, "StraightenEffect"},
    {cmd::blackAndWhiteScan, "TwoLevelsEffect"},
};

/// What the user chose last.
fx::Settings lastSettings(const fx::Effect& effect) {
  // Kept text counts only if it can be read and names this very effect, which is compared by
  // address. Otherwise the effect's own defaults are used, so a first use and unreadable text end
  // alike.
  const auto text = KeptSettings(effect.name).get();
  const auto settings = text ? fx::Settings::fromText(*text) : std::nullopt;
  return settings && &settings->effect() == &effect ? *settings : fx::Settings(effect);
}

/// A page that lies crooked says by how much.
fx::Settings proposed(const fx::Effect& effect, const raster::Image* image,
                      const colour::Conversion& colours) {
  // Only straightening with a picture at hand goes on from here. Its kept angle is ignored,
  // because the skew of one page says nothing of the next; where no skew is found, the default
  // angle stands.
  if (!image || effect.name != "StraightenEffect") return lastSettings(effect);
  fx::Settings settings(effect);
  const auto skew = fx::skewOf(*image, {colours});
  if (skew) settings.set(effect.parameters[0], 0, *skew);
  return settings;
}

/// Several pages lie crooked each in its own way. Who types an angle means it for all.
class OwnSettings {
 public:
  // Fewer than two bitmaps leave the map empty, so that differ() is false and the settings apply
  // as they are. The first bitmap's angle is also the one with which run() opens the dialog, which
  // is what makes first_ a usable sign of an untouched angle.
  OwnSettings(const fx::Effect& effect, const EffectTargets& targets,
              const colour::Conversion& colours) {
    if (effect.name != "StraightenEffect" || targets.bitmaps.size() < 2) return;
    for (const auto& [id, image] : targets.bitmaps)
      angles_.emplace(id, angleOf(proposed(effect, image.get(), colours)));
    first_ = angles_.at(targets.bitmaps.front().id);
  }

  // True while the angle still equals the one first proposed. With skews of 12 and -7 the dialog
  // opens at 12: leaving it turns the pages by 12 and -7, while typing 20 turns both by 20.
  // Returning to 12 by hand brings back the separate angles.
  bool differ(const fx::Settings& wanted) const {
    return !angles_.empty() && angleOf(wanted) == first_;
  }
  // The bitmap must be one of the targets given to the constructor, since at() throws for an
  // unknown id once the angles differ.
  fx::Settings of(document::NodeId bitmap, fx::Settings wanted) const {
    if (differ(wanted)) wanted.set(wanted.effect().parameters[0], 0, angles_.at(bitmap));
    return wanted;
  }

 private:
  static int angleOf(const fx::Settings& settings) {
    return settings.get(settings.effect().parameters[0])[0];
  }

  std::map<document::NodeId, int> angles_;
  int first_ = 0;
};

/// What the outline of a bitmap cuts off says nothing of how it looks.
EffectTargets seenTargets(const WVGDoc& drawing, const fx::Effect& effect) {
  // Only the pictures are exchanged, never the list of targets. Effects that are neither by pixel
  // nor straightening keep the pictures that EffectTargets found.
  EffectTargets targets = EffectTargets::of(drawing, effect);
  if (!isByPixel(effect) && effect.name != "StraightenEffect") return targets;
  for (auto& [id, image] : targets.bitmaps)
    image = document::seenPicture(*drawing.version().find(id));
  return targets;
}

void run(WVGView& view, const fx::Effect& effect) {
  WVGDoc& drawing = *view.GetDocument();
  // There may be targets without any bitmap; then the dialog gets a null picture and offers only
  // plain controls.
  const EffectTargets targets = seenTargets(drawing, effect);
  if (targets.isEmpty()) return;
  IDrawBitmapEffectData data{.title = loadString("effect." + std::string(effect.name)),
                             .colours = g_pVGApp->GetAppColorInfo().conversion()};
  // An effect without parameters skips the dialog and runs with these defaults.
  fx::Settings settings(effect);
  const OwnSettings own(effect, targets, *data.colours);
  if (!effect.parameters.empty()) {
    const raster::ImagePtr image = targets.bitmaps.empty() ? nullptr : targets.bitmaps[0].image;
    EffectDialog dialog(proposed(effect, image.get(), *data.colours), image);
    if (!dialog.isDrawn()) return tools::report(dialog.isDrawn());
    const EffectPreview preview(view, effect, targets);
    // Makes one trial. It works on a copy of data, so that nothing tried stays in the data used
    // for the final change. The preview asks for the settings of each bitmap by its id, and so
    // shows separate angles too.
    const auto change = [&](WVGDoc& shown, const fx::Settings& tried) {
      IDrawBitmapEffectData now = data;
      now.effect = tried.text();
      now.made = preview.with([&](document::NodeId bitmap) { return own.of(bitmap, tried); });
      return LogBmpFx(shown, now);
    };
    // Settings are taken over and kept only after this succeeds; a dialog that is given up leaves
    // the earlier kept ones alone.
    if (!TryOut::run(dialog, drawing, change)) return;
    settings = dialog.settings;
    KeptSettings(effect.name).set(settings.text());
  }
  data.effect = settings.text();
  // Equal settings for all targets need just one call on the whole drawing.
  if (!own.differ(settings)) return tools::report(LogBmpFx(drawing, data));
  // With separate angles each bitmap needs a call of its own, and allOrNothing gets their joint
  // result. After the first failure the remaining bitmaps are passed over and that failure is
  // returned. The node is looked up by its id in each round instead of being held across changes.
  tools::report(document::allOrNothing(drawing, [&] {
    Result done;
    for (const auto& [id, image] : targets.bitmaps) {
      data.effect = own.of(id, settings).text();
      if (done) done = LogBmpFx({drawing, {drawing.handle(*drawing.version().find(id))}}, data);
    }
    return done;
  }));
}

// Asks EffectTargets directly instead of seenTargets, which spares making pictures whenever a menu
// is updated.
void update(WVGView& view, CCmdUI& ui, const fx::Effect& effect) {
  ui.Enable(!EffectTargets::of(*view.GetDocument(), effect).isEmpty());
}

}  // namespace

void addEffectCommands(ViewCommands& map) {
  for (const auto& [command, name] : commands) {
    // The handlers keep this pointer, so the effect must live as long as the map. A name that
    // isn't found leaves its command without handlers.
    const fx::Effect* const effect = fx::findEffect(name);
    if (!effect) continue;
    map.command(command, [effect](WVGView& view) { run(view, *effect); })
        .update(command, [effect](WVGView& view, CCmdUI& ui) { update(view, ui, *effect); });
  }
}
