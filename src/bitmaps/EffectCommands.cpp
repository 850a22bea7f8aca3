// A command for each effect that changes the selected bitmap.

#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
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

struct EffectCommand {
  UINT command;
  const char* effect;
};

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
  const auto text = KeptSettings(effect.name).get();
  const auto settings = text ? fx::Settings::fromText(*text) : std::nullopt;
  return settings && &settings->effect() == &effect ? *settings : fx::Settings(effect);
}

/// A page that lies crooked says by how much.
fx::Settings proposed(const fx::Effect& effect, const raster::Image* image,
                      const colour::Conversion& colours) {
  if (!image || effect.name != "StraightenEffect") return lastSettings(effect);
  fx::Settings settings(effect);
  const auto skew = fx::skewOf(*image, {colours});
  if (skew) settings.set(effect.parameters[0], 0, *skew * 100);
  return settings;
}

void run(WVGView& view, const fx::Effect& effect) {
  WVGDoc& drawing = *view.GetDocument();
  const EffectTargets targets = EffectTargets::of(drawing, effect);
  if (targets.isEmpty()) return;
  IDrawBitmapEffectData data{.title = loadString("effect." + std::string(effect.name)),
                             .colours = g_pVGApp->GetAppColorInfo().conversion()};
  fx::Settings settings(effect);
  if (!effect.parameters.empty()) {
    const raster::ImagePtr image = targets.bitmaps.empty() ? nullptr : targets.bitmaps[0].image;
    EffectDialog dialog(proposed(effect, image.get(), *data.colours), image);
    const EffectPreview preview(view, effect, targets);
    const auto change = [&](WVGDoc& shown, const fx::Settings& tried) {
      IDrawBitmapEffectData now = data;
      now.effect = tried.text();
      now.made = preview.with(tried);
      return LogBmpFx(shown, now);
    };
    if (!TryOut::run(dialog, drawing, change)) return;
    settings = dialog.settings;
    KeptSettings(effect.name).set(settings.text());
  }
  data.effect = settings.text();
  tools::report(LogBmpFx(drawing, data));
}

void update(WVGView& view, CCmdUI& ui, const fx::Effect& effect) {
  ui.Enable(!EffectTargets::of(*view.GetDocument(), effect).isEmpty());
}

}  // namespace

void addEffectCommands(ViewCommands& map) {
  for (const auto& [command, name] : commands) {
    const fx::Effect* const effect = fx::findEffect(name);
    if (!effect) continue;
    map.command(command, [effect](WVGView& view) { run(view, *effect); })
        .update(command, [effect](WVGView& view, CCmdUI& ui) { update(view, ui, *effect); });
  }
}
