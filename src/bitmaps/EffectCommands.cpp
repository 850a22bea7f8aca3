// A command for each effect that changes the selected bitmap.

#include <cerrno>

#include "base/Folders.h"
#include "base/IniFile.h"
#include "base/Strings.h"
#include "colour/WAppColorInfo.h"
#include "document/operations/BitmapEffects.h"
#include "module/app/WVGApp.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/EffectDialog.h"
#include "module/controls/Busy.h"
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

/// What the user chose last, also in other runs of the program.
class LastSettings {
 public:
  explicit LastSettings(const fx::Effect& effect)
      : effect_(effect), file_(folders::settings() / "effects.ini") {}

  fx::Settings get() const {
    const auto text = file_.value(section, effect_.name);
    const auto settings = text ? fx::Settings::fromText(*text) : std::nullopt;
    return settings && &settings->effect() == &effect_ ? *settings : fx::Settings(effect_);
  }
  void set(const fx::Settings& settings) {
    file_.set(section, effect_.name, settings.text());
    // Without them the next dialog begins with the usual values.
    (void)file_.save();
  }

 private:
  static constexpr const char* section = "Effects";

  const fx::Effect& effect_;
  IniFile file_;
};

/// A page that lies crooked says by how much.
fx::Settings proposed(const fx::Effect& effect, const raster::Image& image,
                      const colour::Conversion& colours) {
  if (effect.name != std::string_view("StraightenEffect")) return LastSettings(effect).get();
  fx::Settings settings(effect);
  const auto skew = fx::skewOf(image, {colours});
  if (skew) settings.set(effect.parameters[0], 0, *skew * 100);
  return settings;
}

void run(WVGView& view, const fx::Effect& effect) {
  using document::operations::NewPixels;
  using document::operations::withEffect;
  const document::Node* const bitmap = selectedBitmap(view);
  if (!bitmap) return;
  const raster::ImagePtr image = bitmap->details->image;
  WVGDoc& drawing = *view.GetDocument();
  const bool makesRoom = drawing.GetDocPrefs()->GetAutoInflateBitmapsForEffects();
  IDrawBitmapEffectData data{.title = loadString("effect." + std::string(effect.name)),
                             .colours = g_pVGApp->GetAppColorInfo().conversion()};
  fx::Settings settings(effect);
  if (!effect.parameters.empty()) {
    EffectDialog dialog(proposed(effect, *image, *data.colours));
    const auto small = fx::onScreen(*image, {*data.colours});
    const auto change = [&](WVGDoc& shown, const fx::Settings& tried) -> Result {
      if (!small) return small.result();
      const double factor = double((*small)->width()) / image->width();
      const auto made = withEffect(**small, tried.scaled(factor), makesRoom, {*data.colours});
      if (!made) return made.result();
      IDrawBitmapEffectData preview = data;
      preview.effect = tried.text();
      preview.made = *made;
      return LogBmpFx(shown, preview);
    };
    if (!TryOut::run(dialog, drawing, change)) return;
    settings = dialog.settings;
    LastSettings(effect).set(settings);
  }
  const auto made = [&] {
    const WVGDoc::ExclusiveOperation waiting(drawing);
    return answerStoppable<Outcome<NewPixels>>(data.title, [&](Progress& progress) {
      const fx::Run work{*data.colours, &progress};
      progress.setTotal(work.steps);
      return withEffect(*image, settings, makesRoom, work);
    });
  }();
  if (!made) {
    if (made.result().systemError() != ECANCELED) tools::report(made.result());
    return;
  }
  data.effect = settings.text();
  data.made = *made;
  tools::report(LogBmpFx(drawing, data));
}

void update(WVGView& view, CCmdUI& ui, const fx::Effect& effect) {
  const document::Node* const bitmap = selectedBitmap(view);
  ui.Enable(bitmap &&
            fx::suits(effect, *bitmap->details->image, *g_pVGApp->GetAppColorInfo().conversion()));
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
