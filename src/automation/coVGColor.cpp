#include "module/automation/coVGColor.h"

#include "base/Strings.h"
#include "colour/Black.h"
#include "colour/WAppColorInfo.h"
#include "module/app/WVGApp.h"
#include "module/automation/ShapeMembers.h"
#include "names/texts/macros.h"

using colour::Colour;
using colour::Model;

namespace {

/// Finer steps of a model count as the model itself.
Model familyOf(Model model) {
  if (model == Model::cmyk255 || model == Model::finePrint) return Model::cmyk;
  return model == Model::lab255 ? Model::lab : model;
}

/// The least and the most that a part of a colour can be.
std::pair<int, int> rangeOf(Model model, std::size_t place) {
  constexpr int byte = 255, percent = 100, turn = 360, half = 128;
  switch (model) {
    case Model::cmyk:
      return {0, percent};
    case Model::hsb:
    case Model::hls:
      return {0, place == 0 ? turn : byte};
    case Model::lab:
      return place == 0 ? std::pair(0, percent) : std::pair(-half, half - 1);
    default:
      return {0, byte};
  }
}
void needPart(Model model, std::size_t place, int value) {
  const auto [least, most] = rangeOf(model, place);
  needWithin(loadString(texts::scriptColour), value, least, most);
}

}  // namespace

void coVGColor::set(const Colour& colour) {
  if (write_) forEachPart([&] { write_(colour); });
  colour_ = colour;
}

void coVGColor::assign(Model model, std::initializer_list<std::int32_t> parts) {
  std::array<std::int32_t, 4> components{};
  std::size_t place = 0;
  for (const std::int32_t part : parts) {
    needPart(model, place, part);
    components[place++] = part;
  }
  set(Colour(model, components));
}
void coVGColor::assignCmyk(int cyan, int magenta, int yellow, int black) {
  assign(Model::cmyk, {cyan, magenta, yellow, black});
}
void coVGColor::assignBlackOrWhite(bool isWhite) {
  set(Colour(Model::blackWhite, {isWhite, 0, 0, 0}));
}
void coVGColor::copyAssign(ComPtr<coVGColor> other) {
  needColour(other);
  set(other->colour());
}
void coVGColor::needColour(const ComPtr<coVGColor>& other) {
  if (!other || other->colour().isNone()) com::fail(E_INVALIDARG, texts::automationNoColour);
}

kvtColorModel coVGColor::model() const {
  return kvtColorModel(familyOf(colour().model()));
}
Colour coVGColor::in(Model model) const {
  const Colour now = colour();
  return now.model() == model ? now : g_pVGApp->GetAppColorInfo().conversion()->convert(now, model);
}
int coVGColor::partOf(Model model, std::size_t place) const {
  if (familyOf(colour().model()) != model) com::fail(E_FAIL, texts::automationOtherModel);
  return in(model)[place];
}
void coVGColor::setPartOf(Model model, std::size_t place, int value) {
  if (familyOf(colour().model()) != model) com::fail(E_FAIL, texts::automationOtherModel);
  needPart(model, place, value);
  set(in(model).with(place, value));
}
void coVGColor::convert(Model model) {
  const Colour converted =
      colour::inModel(colour(), model, *g_pVGApp->GetAppColorInfo().conversion());
  if (converted.isNone()) com::fail(E_FAIL, texts::automationNoColour);
  set(converted);
}

namespace {

template <Model model, std::size_t place>
com::Row partRow(const char* name) {
  return com::property(name, &coVGColor::part<model, place>, &coVGColor::setPart<model, place>);
}

}  // namespace

const com::Class& coVGColor::type() {
  using C = coVGColor;
  using com::method;
  using com::property;
  using enum Model;
  static const com::Class type(
      "Color", joined({nameRows(),
                       {
                           property("Type", &C::model),
                           method("CopyAssign", &C::copyAssign, "Color"),
                           method("RGBAssign", &C::rgbAssign, "Red, Green, Blue"),
                           partRow<rgb, 0>("RGBRed"),
                           partRow<rgb, 1>("RGBGreen"),
                           partRow<rgb, 2>("RGBBlue"),
                           method("ConvertToRGB", &C::convertTo<rgb>),
                           method("CMYKAssign", &C::assignCmyk, "Cyan, Magenta, Yellow, Black"),
                           partRow<cmyk, 0>("CMYKCyan"),
                           partRow<cmyk, 1>("CMYKMagenta"),
                           partRow<cmyk, 2>("CMYKYellow"),
                           partRow<cmyk, 3>("CMYKBlack"),
                           method("ConvertToCMYK", &C::convertTo<cmyk>),
                           method("CMYAssign", &C::assign3<cmy>, "Cyan, Magenta, Yellow"),
                           partRow<cmy, 0>("CMYCyan"),
                           partRow<cmy, 1>("CMYMagenta"),
                           partRow<cmy, 2>("CMYYellow"),
                           method("ConvertToCMY", &C::convertTo<cmy>),
                           method("HSBAssign", &C::assign3<hsb>, "Hue, Saturation, Brightness"),
                           partRow<hsb, 0>("HSBHue"),
                           partRow<hsb, 1>("HSBSaturation"),
                           partRow<hsb, 2>("HSBBrightness"),
                           method("ConvertToHSB", &C::convertTo<hsb>),
                           method("HLSAssign", &C::assign3<hls>, "Hue, Lightness, Saturation"),
                           partRow<hls, 0>("HLSHue"),
                           partRow<hls, 1>("HLSLightness"),
                           partRow<hls, 2>("HLSSaturation"),
                           method("ConvertToHLS", &C::convertTo<hls>),
                           method("BWAssign", &C::assignBlackOrWhite, "White"),
                           property("BW", &C::isWhite, &C::assignBlackOrWhite),
                           method("ConvertToBW", &C::convertTo<blackWhite>),
                           method("GrayAssign", &C::assignGrey, "GrayValue"),
                           partRow<grey, 0>("Gray"),
                           method("ConvertToGray", &C::convertTo<grey>),
                           method("YIQAssign", &C::assign3<yiq>, "Y, I, Q"),
                           partRow<yiq, 0>("YIQLuminance"),
                           partRow<yiq, 1>("YIQChromaI"),
                           partRow<yiq, 2>("YIQChromaQ"),
                           method("ConvertToYIQ", &C::convertTo<yiq>),
                           method("LabAssign", &C::assign3<lab>, "L, A, B"),
                           partRow<lab, 0>("LabLuminance"),
                           partRow<lab, 1>("LabComponentA"),
                           partRow<lab, 2>("LabComponentB"),
                           method("ConvertToLab", &C::convertTo<lab>),
                           method("RegistrationAssign", &C::assignRegistration),
                       }}));
  return type;
}
