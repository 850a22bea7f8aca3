#include "raster/effects/Catalogue.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cmath>

#include "base/Text.h"
#include "raster/Convert.h"
#include "raster/Transform.h"
#include "raster/effects/Blur.h"
#include "raster/effects/Convolution.h"
#include "raster/effects/Distortion.h"
#include "raster/effects/Frequencies.h"
#include "raster/effects/Hues.h"
#include "raster/effects/Levels.h"
#include "raster/effects/Mosaic.h"
#include "raster/effects/Ranks.h"
#include "raster/effects/Replace.h"
#include "raster/effects/Scans.h"
#include "raster/effects/Scatter.h"
#include "raster/effects/Threshold.h"
#include "raster/effects/Tones.h"

namespace raster::effects {

namespace {

template <class>
struct MemberOf;
template <class Struct, class Value>
struct MemberOf<Value Struct::*> {
  using Owner = Struct;
};

template <auto member>
std::span<int> valuesIn(std::any& settings) {
  auto& value = std::any_cast<typename MemberOf<decltype(member)>::Owner&>(settings).*member;
  if constexpr (std::is_same_v<decltype(value), int&>) {
    return {&value, 1};
  } else {
    return value;
  }
}

using Type = Parameter::Type;

template <auto member>
Parameter number(std::string_view name, int least, int most, int fraction = 1, int usualMost = 0) {
  return {name, Type::number, least, most, fraction, false, usualMost, &valuesIn<member>};
}
template <auto member>
Parameter pixels(std::string_view name, int least, int most, int fraction = 1, int usualMost = 0) {
  return {name, Type::number, least, most, fraction, true, usualMost, &valuesIn<member>};
}
template <auto member>
Parameter flag(std::string_view name) {
  return {name, Type::flag, 0, 1, 1, false, 0, &valuesIn<member>};
}
template <auto member>
Parameter choice(std::string_view name, int least, int most) {
  return {name, Type::choice, least, most, 1, false, 0, &valuesIn<member>};
}
template <auto member>
Parameter entry(std::string_view name, int entries) {
  return {name, Type::entry, 0, entries - 1, 1, false, 0, &valuesIn<member>};
}
template <auto member>
Parameter colour(std::string_view name) {
  return {name, Type::colour, 0, 255, 1, false, 0, &valuesIn<member>};
}
template <auto member>
Parameter list(std::string_view name, int least, int most) {
  return {name, Type::list, least, most, 1, false, 0, &valuesIn<member>};
}

template <auto member>
Parameter curve(std::string_view name, Type type) {
  return {name, type, -1, 255, 1, false, 0, &valuesIn<member>};
}

template <auto work>
struct Applied;
template <class Values, Outcome<ImagePtr> (*work)(const Image&, const Values&, const Run&)>
struct Applied<work> {
  static std::any defaults() { return Values(); }
  static Outcome<ImagePtr> apply(const Image& image, const std::any& settings, const Run& run) {
    return work(image, std::any_cast<const Values&>(settings), run);
  }
};
template <Outcome<ImagePtr> (*work)(const Image&, const Run&)>
struct Applied<work> {
  static std::any defaults() { return {}; }
  static Outcome<ImagePtr> apply(const Image& image, const std::any&, const Run& run) {
    return work(image, run);
  }
};

template <auto work>
Effect effect(int number, std::string_view name, Group group, std::vector<Parameter> parameters) {
  return {
      number, name, group, Applied<work>::defaults(), std::move(parameters), &Applied<work>::apply};
}

std::vector<Effect> made() {
  using enum Group;
  return {
      effect<brightened>(2, "BCIEffect", light,
                         {number<&Brightness::brightness>("BCIBrightness", -100, 100),
                          number<&Brightness::contrast>("BCIContrast", -100, 100),
                          number<&Brightness::intensity>("BCIIntensity", -100, 100)}),
      effect<withGamma>(3, "GammaEffect", light,
                        {number<&Gamma::gamma>("Gamma_Level", 1, 10000, 100, 500)}),
      effect<withCurve>(9, "ToneCurveEffect", light,
                        {entry<&ToneCurve::shown>("ToneCurveChannel", 5),
                         curve<&ToneCurve::from>("ToneCurveFrom", Type::curve),
                         curve<&ToneCurve::to>("ToneCurveTo", Type::height)}),
      effect<levelled>(
          7, "LevelsEffect", light,
          {entry<&Levels::shown>("LevelsChannel", 5), flag<&Levels::automatic>("LevelsAutomatic"),
           list<&Levels::inputLow>("LevelsInputLow", 0, 254),
           list<&Levels::inputHigh>("LevelsInputHigh", 1, 255),
           list<&Levels::gamma>("LevelsGamma", 1, 10000),
           list<&Levels::outputLow>("LevelsOutputLow", 0, 255),
           list<&Levels::outputHigh>("LevelsOutputHigh", 0, 255),
           number<&Levels::clippedDark>("LevelsClippedDark", 0, 255, 100),
           number<&Levels::clippedLight>("LevelsClippedLight", 0, 255, 100)}),
      effect<equalised>(0, "EqualizeEffect", light,
                        {choice<&Equalise::channel>("EqualizeChannel", 0, 4),
                         flag<&Equalise::cubic>("EqualizeCubic"),
                         number<&Equalise::floor>("EqualizeFloor", 0, 100),
                         number<&Equalise::clip>("EqualizeClip", 0, 100)}),
      effect<lightened>(82, "LightenEffect", light,
                        {choice<&Lighten::curve>("LightenCurve", 1, 4)}),
      effect<thresholded>(72, "ThresholdEffect", light,
                          {choice<&Threshold::mode>("ThresholdMode", 0, 2),
                           choice<&Threshold::channel>("ThresholdChannel", 0, 4),
                           number<&Threshold::threshold>("ThresholdLevel", 0, 255),
                           number<&Threshold::low>("ThresholdLow", 0, 255),
                           number<&Threshold::high>("ThresholdHigh", 0, 255)}),

      effect<balanced>(5, "ColorBalanceEffect", colours,
                       {flag<&ColourBalance::shadows>("ClrBalanceShadows"),
                        flag<&ColourBalance::midtones>("ClrBalanceMidtones"),
                        flag<&ColourBalance::highlights>("ClrBalanceHighlights"),
                        flag<&ColourBalance::keepsLuminance>("ClrBalanceLuminance"),
                        number<&ColourBalance::cyanToRed>("ClrBalanceCyanRed", -100, 100),
                        number<&ColourBalance::magentaToGreen>("ClrBalanceMagentaGreen", -100, 100),
                        number<&ColourBalance::yellowToBlue>("ClrBalanceYellowBlue", -100, 100)}),
      effect<recoloured>(1, "HueSaturationLightnessEffect", colours,
                         {entry<&HueSaturation::shown>("HSLChannel", 8),
                          list<&HueSaturation::hue>("HSLHue", -180, 180),
                          list<&HueSaturation::saturation>("HSLSaturation", -100, 100),
                          list<&HueSaturation::lightness>("HSLLightness", -100, 100)}),
      effect<selectivelyInked>(75, "SelectiveColorEffect", colours,
                               {entry<&SelectiveColour::shown>("SelectiveRange", 9),
                                list<&SelectiveColour::cyan>("SelectiveCyan", -100, 100),
                                list<&SelectiveColour::magenta>("SelectiveMagenta", -100, 100),
                                list<&SelectiveColour::yellow>("SelectiveYellow", -100, 100),
                                list<&SelectiveColour::black>("SelectiveBlack", -100, 100),
                                flag<&SelectiveColour::isRelative>("SelectiveRelative")}),
      effect<replaced>(6, "ReplaceColorsEffect", colours,
                       {colour<&ColourReplacement::from>("ReplaceOldColor"),
                        colour<&ColourReplacement::to>("ReplaceNewColor"),
                        number<&ColourReplacement::tolerance>("ReplaceTolerance", 0, 100),
                        flag<&ColourReplacement::leavesGreys>("ReplaceIgnoreGrey"),
                        flag<&ColourReplacement::isFlat>("ReplaceSingleColor")}),
      effect<mapped>(8, "ColorMapEffect", colours,
                     {choice<&ColourMap::channel>("ColorMapChannel", 0, 4),
                      flag<&ColourMap::changesShadows>("ColorMapShadows"),
                      colour<&ColourMap::shadowsFrom>("ColorMapShadowsFrom"),
                      colour<&ColourMap::shadowsTo>("ColorMapShadowsTo"),
                      flag<&ColourMap::changesMidtones>("ColorMapMidtones"),
                      colour<&ColourMap::midtonesFrom>("ColorMapMidtonesFrom"),
                      colour<&ColourMap::midtonesTo>("ColorMapMidtonesTo"),
                      flag<&ColourMap::changesHighlights>("ColorMapHighlights"),
                      colour<&ColourMap::highlightsFrom>("ColorMapHighlightsFrom"),
                      colour<&ColourMap::highlightsTo>("ColorMapHighlightsTo")}),
      effect<withoutColour>(11, "DesaturateEffect", colours, {}),
      effect<inverted>(0, "InvertEffect", colours, {}),
      effect<posterised>(4, "PosterizeEffect", colours,
                         {number<&Posterise::levels>("PosterizLevel", 2, 32)}),
      effect<solarised>(51, "SolarizeEffect", colours,
                        {number<&Solarise::height>("SolarizeLevel", 0, 255)}),

      effect<blurred>(41, "BlurEffect", blur,
                      {pixels<&Blur::radius>("BlurRadius", 0, largestBlur, 100, 5000)}),
      effect<boxBlurred>(42, "BoxBlurEffect", blur,
                         {pixels<&BoxBlur::width>("BoxBlurWidth", 1, 5),
                          pixels<&BoxBlur::height>("BoxBlurHeight", 1, 5)}),
      effect<softened>(46, "SoftenEffect", blur,
                       {number<&Smoothing::amount>("SoftenPercent", 0, 100)}),
      effect<smoothed>(47, "SmoothEffect", blur,
                       {number<&Smoothing::amount>("SmoothPercent", 1, 100)}),

      effect<sharpened>(66, "SharpenEffect", sharpen,
                        {number<&Sharpening::strength>("SharpenPercent", 1, 100),
                         number<&Sharpening::threshold>("SharpenThreshold", 0, 255),
                         flag<&Sharpening::onlyLightness>("SharpenLuminance")}),
      effect<detailed>(50, "DetailEffect", sharpen,
                       {number<&Detail::amount>("DetailPercent", 1, 255)}),
      effect<bandPassed>(12, "BandPassEffect", sharpen,
                         {number<&FrequencyBand::position>("BandPassPosition", 0, 100),
                          number<&FrequencyBand::width>("BandPassWidth", 0, 100)}),
      effect<convolved>(
          23, "UserDefinedEffect", sharpen,
          {list<&Kernel::weights>("UserDefinedMatrix", -largestWeight, largestWeight),
           number<&Kernel::divisor>("UserDefinedDivisor", 1, 25 * largestWeight, 1, 100),
           number<&Kernel::offset>("UserDefinedOffset", -255, 255),
           flag<&Kernel::onlyLightness>("UserDefinedLuminance")}),

      effect<withNoise>(52, "AddNoiseEffect", noise,
                        {choice<&Noise::kind>("AddNoiseType", 0, 2),
                         choice<&Noise::colourMode>("AddNoiseColorMode", 0, 2),
                         number<&Noise::level>("AddNoiseLevel", 0, 100),
                         number<&Noise::density>("AddNoiseDensity", 1, 100),
                         colour<&Noise::colour>("AddNoiseColor")}),
      effect<median>(56, "MedianEffect", noise, {pixels<&Median::radius>("MedianRadius", 1, 20)}),
      effect<withoutSpecks>(54, "DustAndScratchEffect", noise,
                            {pixels<&SpeckRemoval::radius>("DustRadius", 1, 20),
                             number<&SpeckRemoval::threshold>("DustThreshold", 0, 255)}),
      effect<smallMedian>(58, "RemoveNoiseEffect", noise,
                          {flag<&SmallMedian::always>("RemoveNoiseAuto"),
                           number<&SmallMedian::threshold>("RemoveNoiseThreshold", 0, 255)}),
      effect<ranked>(80, "MinMaxEffect", noise,
                     {choice<&Ranked::statistic>("MinMaxShape", 0, 9),
                      number<&Ranked::amount>("MinMaxPercent", 0, 200)}),

      effect<tiled>(16, "PixelateEffect", distort,
                    {choice<&Mosaic::shape>("PixelateMode", 0, 2),
                     pixels<&Mosaic::width>("PixelateWidth", 1, 1000, 1, 100),
                     pixels<&Mosaic::height>("PixelateHeight", 1, 1000, 1, 100),
                     number<&Mosaic::opacity>("PixelateOpacity", 1, 100),
                     number<&Mosaic::centreX>("PixelateCenterX", 0, 100),
                     number<&Mosaic::centreY>("PixelateCenterY", 0, 100)}),
      effect<scattered>(37, "ScatterEffect", distort,
                        {pixels<&Scatter::width>("ScatterWidth", 1, 1000, 1, 100),
                         pixels<&Scatter::height>("ScatterHeight", 1, 1000, 1, 100)}),
      effect<waved>(
          0, "WaveEffect", distort,
          {number<&Wave::wavelength>("WaveLength", 1, 100),
           number<&Wave::amplitude>("WaveAmplitude", 1, 100),
           number<&Wave::angle>("WaveAngle", 0, 180), flag<&Wave::isComplex>("WaveDistorted"),
           flag<&Wave::hasCrossWave>("WavePerpendicular"),
           number<&Wave::crossAmplitude>("WavePerpendicularAmplitude", 1, 100)}),
      effect<rippled>(0, "RippleEffect", distort,
                      {choice<&Ripple::way>("RippleMode", 0, 2),
                       number<&Ripple::waves>("RippleWaves", 1, 100, 1, 20),
                       number<&Ripple::amplitude>("RippleAmplitude", 0, 100),
                       number<&Ripple::damping>("RippleDamping", 0, 100),
                       number<&Ripple::centreX>("RippleCenterX", 0, 100),
                       number<&Ripple::centreY>("RippleCenterY", 0, 100)}),
      effect<swirled>(0, "SwirlEffect", distort,
                      {number<&Swirl::angle>("SwirlAngle", -3600, 3600, 1, 360),
                       number<&Swirl::centreX>("SwirlCenterX", 0, 100),
                       number<&Swirl::centreY>("SwirlCenterY", 0, 100)}),
      effect<pinched>(0, "PinchPunchEffect", distort,
                      {number<&Pinch::strength>("PinchPunchStrength", -100, 100),
                       number<&Pinch::centreX>("PinchPunchCenterX", 0, 100),
                       number<&Pinch::centreY>("PinchPunchCenterY", 0, 100)}),
      effect<onSphere>(0, "MapToObjectEffect", distort,
                       {choice<&Sphere::shape>("MapToObjectMode", 0, 2),
                        number<&Sphere::strength>("MapToObjectPercent", -100, 100)}),

      effect<straightened>(0, "StraightenEffect", scan,
                           {number<&Straighten::angle>("StraightenAngle", -18000, 18000, 100),
                            flag<&Straighten::cropsToContent>("StraightenCrop")}),
      effect<inTwoLevels>(77, "TwoLevelsEffect", scan,
                          {flag<&TwoLevels::isGlobal>("TwoLevelsGlobal"),
                           number<&TwoLevels::bias>("TwoLevelsBias", 0, 100)}),
  };
}

}  // namespace

const std::vector<Effect>& catalogue() {
  static const std::vector<Effect> all = made();
  return all;
}

const Effect* findEffect(std::string_view name) {
  const auto found = std::ranges::find(catalogue(), name, &Effect::name);
  return found == catalogue().end() ? nullptr : &*found;
}

std::span<const int> Settings::get(const Parameter& parameter) const {
  // Reading changes nothing; the table's way in is for both.
  return parameter.in(const_cast<std::any&>(values_));
}

void Settings::set(const Parameter& parameter, std::size_t i, int value) {
  const std::span<int> values = parameter.in(values_);
  if (i < values.size()) values[i] = std::clamp(value, parameter.least, parameter.most);
}

std::vector<GivenValue> valuesIn(std::string_view text, const Effect& effect) {
  std::vector<GivenValue> values;
  while (!text.empty()) {
    const std::size_t comma = std::min(text.find(','), text.size());
    const std::string_view pair = trimmed(text.substr(0, comma));
    text.remove_prefix(std::min(comma + 1, text.size()));
    if (pair.empty()) continue;

    const std::size_t equals = std::min(pair.find('='), pair.size());
    GivenValue& value = values.emplace_back(GivenValue{trimmed(pair.substr(0, equals))});
    const auto parameter = std::ranges::find(effect.parameters, value.name, &Parameter::name);
    if (parameter != effect.parameters.end()) value.parameter = &*parameter;
    const std::string_view list = trimmed(pair.substr(std::min(equals + 1, pair.size())));
    // Lists have a bar behind each number.
    const char* const end = list.data() + list.size();
    for (const char* at = list.data(); at < end;) {
      int number = 0;
      const auto [next, error] = std::from_chars(at, end, number);
      if (error != std::errc() || (next < end && *next != '|')) {
        value.numbers.clear();
        break;
      }
      value.numbers.push_back(number);
      at = next < end ? next + 1 : end;
    }
  }
  return values;
}

std::optional<Settings> Settings::fromText(std::string_view text) {
  const std::size_t blank = text.find(' ');
  const Effect* const effect = findEffect(text.substr(0, blank));
  if (!effect) return {};
  Settings settings(*effect);
  for (const GivenValue& value :
       valuesIn(blank == text.npos ? "" : text.substr(blank + 1), *effect)) {
    if (!value.parameter || value.numbers.empty()) return {};
    for (std::size_t i = 0; i < value.numbers.size(); ++i)
      settings.set(*value.parameter, i, value.numbers[i]);
  }
  return settings;
}

std::string Settings::text() const {
  std::string text(effect_->name);
  text += ' ';
  for (const Parameter& parameter : effect_->parameters) {
    if (text.back() != ' ') text += ',';
    text += std::string(parameter.name) + '=';
    const std::span<const int> values = get(parameter);
    for (const int value : values) {
      text += std::to_string(value);
      if (values.size() > 1) text += '|';
    }
  }
  return text;
}

Settings Settings::scaled(double factor) const {
  Settings other = *this;
  const auto* const mosaic = as<Mosaic>();
  const bool isRound = mosaic && mosaic->shape == Mosaic::round;
  for (const Parameter& parameter : effect_->parameters) {
    if (!parameter.isLength || (isRound && parameter.name == "PixelateWidth")) continue;
    const double value = get(parameter)[0] * factor;
    other.set(parameter, 0, int(std::lround(std::min(value, double(parameter.most)))));
  }
  return other;
}

int Settings::reach() const {
  if (effect_->group != Group::blur) return 0;
  if (const Blur* const bell = as<Blur>()) return reachOf(*bell);
  int reach = 0;
  for (const Parameter& parameter : effect_->parameters) {
    if (!parameter.isLength) continue;
    reach = std::max(reach, (get(parameter)[0] + parameter.fraction - 1) / parameter.fraction);
  }
  return reach;
}

Outcome<ImagePtr> Settings::apply(const Image& image, const Run& run) const {
  return effect_->apply(image, values_, run);
}

bool suits(const Effect& effect, const Image& image, const colour::Conversion& conversion) {
  const auto pixel = cropped(image, {0, 0, 1, 1});
  if (!pixel) return false;
  Settings settings(effect);
  // With the usual values some effects change nothing, and that suits every picture.
  for (const Parameter& parameter : effect.parameters) {
    if (parameter.type != Type::number && parameter.type != Type::list) continue;
    for (std::size_t i = 0; i < settings.get(parameter).size(); ++i) {
      settings.set(parameter, i, settings.get(parameter)[i] + 1);
    }
  }
  const auto changed = settings.apply(**pixel, {conversion});
  return changed || changed.result().systemError() != ENOTSUP;
}

bool isForColours(const Effect& effect) {
  constexpr std::string_view those[] = {"BCIEffect",          "GammaEffect",
                                        "ColorBalanceEffect", "HueSaturationLightnessEffect",
                                        "InvertEffect",       "PosterizeEffect"};
  return std::ranges::count(those, effect.name) > 0;
}

bool isByPixel(const Effect& effect) {
  return effect.group == Group::light || effect.group == Group::colours;
}

bool isLocal(const Effect& effect) {
  return effect.name != "BandPassEffect" &&
         (effect.group == Group::blur || effect.group == Group::sharpen ||
          effect.group == Group::noise);
}

bool needsAllPixels(const Effect& effect) {
  constexpr std::string_view those[] = {
      "LevelsEffect", "EqualizeEffect",       "ThresholdEffect",  "TwoLevelsEffect",
      "MedianEffect", "DustAndScratchEffect", "RemoveNoiseEffect"};
  return std::ranges::count(those, effect.name) > 0;
}

Outcome<ImagePtr> onScreen(const Image& image, const Run& run, int pictures,
                           std::int64_t mostPixels) {
  mostPixels /= std::max(pictures, 1);
  int halvings = 0;
  while (std::int64_t(image.width() >> halvings) * (image.height() >> halvings) > mostPixels) {
    ++halvings;
  }
  // Most effects work on a picture's own channels, and other channels would show something else.
  if (image.kind() != Kind::rgb && !image.palette() && image.kind() != Kind::blackWhite) {
    if (halvings == 0) return image.with(image.properties());
    return resized(
        image, {std::max(image.width() >> halvings, 1), std::max(image.height() >> halvings, 1)});
  }
  // The image keeps these for the screen, so that they cost nothing after the first time.
  return imageOf(*image.picture(halvings, run.conversion));
}

}  // namespace raster::effects
