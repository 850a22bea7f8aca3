#include "filters/foreign/pdf/Colours.h"

#include <algorithm>
#include <cmath>
#include <qpdf/QPDFObjectHandle.hh>

namespace foreign::pdf {

namespace {

using colour::Colour;
using colour::Model;

double part(int value, double whole) {
  return std::round(std::clamp(value / whole, 0.0, 1.0) * 1e4) / 1e4;
}

/// A name as it must stand in the file.
std::string escapedName(std::string_view name) {
  return QPDFObjectHandle::newName('/' + std::string(name)).unparse();
}

/// The colour space of one ink, which ranges from paper to its look at full strength.
std::string inkSpace(const std::string& name, const Tone& look) {
  const Tone paper{
      look.space, look.count,
      look.space == "/DeviceCMYK" ? std::array<double, 4>{} : std::array{1., 1., 1., 1.}};
  return "[/Separation" + escapedName(name) + look.space + "<</FunctionType 2/Domain[0 1]/N 1/C0[" +
         paper.text() + "]/C1[" + look.text() + "]>>]";
}

std::string shadingText(const Gradient& gradient, const std::vector<Tone>& tones) {
  // From each stop to the next there is a function, and none may be without length.
  constexpr double shortest = 1e-5;
  std::vector<std::pair<double, const Tone*>> stops;
  double least = 0;
  for (std::size_t i = 0; i < tones.size(); ++i) {
    stops.emplace_back(std::max(gradient.stops[i].place, least), &tones[i]);
    least = stops.back().first + shortest;
  }
  if (stops.front().first > 0) stops.insert(stops.begin(), {0, stops.front().second});
  double most = 1;
  for (auto stop = stops.rbegin(); stop != stops.rend(); ++stop) {
    stop->first = std::min(stop->first, most);
    most = stop->first - shortest;
  }
  if (stops.back().first < 1 || stops.size() == 1) stops.emplace_back(1, stops.back().second);

  std::string functions;
  std::string bounds;
  std::string directions;
  for (std::size_t i = 1; i < stops.size(); ++i) {
    functions += "<</FunctionType 2/Domain[0 1]/N 1/C0[" + stops[i - 1].second->text() + "]/C1[" +
                 stops[i].second->text() + "]>>";
    directions += "0 1 ";
    if (i + 1 < stops.size()) bounds += numberText(stops[i].first) + ' ';
  }
  return "<</ShadingType " +
         (gradient.isRadial ? "3/Coords[" + numberText(gradient.light.x) + ' ' +
                                  numberText(gradient.light.y) + " 0 0 0 1]"
                            : std::string("2/Coords[0 0 1 0]")) +
         "/ColorSpace" + tones.front().space +
         "/Extend[true true]/Function<</FunctionType 3/Domain[0 1]/Functions[" + functions +
         "]/Bounds[" + bounds + "]/Encode[" + directions + "]>>>>";
}

}  // namespace

std::string_view Tone::device(bool forLines) const {
  if (space == "/DeviceGray") return forLines ? "G" : "g";
  if (space == "/DeviceRGB") return forLines ? "RG" : "rg";
  if (space == "/DeviceCMYK") return forLines ? "K" : "k";
  return {};
}

std::string Tone::text() const {
  std::string text;
  for (int i = 0; i < count; ++i) text += numberText(parts[static_cast<std::size_t>(i)]) + ' ';
  return text;
}

Tone Colours::tone(const Colour& colour) const {
  if (colour.model() == Model::registration) {
    return {inkSpace("All", {"/DeviceCMYK", 4, {1, 1, 1, 1}}), 1, {1}};
  }
  if (const colour::Ink* ink = colour.ink();
      ink && (options_.model == Model::none || options_.keepsInks)) {
    return {inkSpace(ink->name, tone(ink->look)), 1, {part(colour.tint(), 100)}};
  }
  Model model = options_.model;
  if (model == Model::none) {
    model = colour.isCmyk()                                                        ? Model::cmyk
            : colour.model() == Model::grey || colour.model() == Model::blackWhite ? Model::grey
                                                                                   : Model::rgb;
  }
  // Finer than percent where the colour is.
  if (model == Model::cmyk && colour.model() != Model::cmyk) model = Model::cmyk255;
  const Colour c = colour.model() == model ? colour : options_.colours->convert(colour, model);
  switch (model) {
    case Model::cmyk:
      return {
          "/DeviceCMYK", 4, {part(c[0], 100), part(c[1], 100), part(c[2], 100), part(c[3], 100)}};
    case Model::cmyk255:
      return {
          "/DeviceCMYK", 4, {part(c[0], 255), part(c[1], 255), part(c[2], 255), part(c[3], 255)}};
    case Model::grey:
      return {"/DeviceGray", 1, {part(c[0], 255)}};
    default:
      return {"/DeviceRGB", 3, {part(c[0], 255), part(c[1], 255), part(c[2], 255)}};
  }
}

std::string Colours::shading(const Gradient& gradient) const {
  std::vector<Tone> tones;
  for (const Stop& stop : gradient.stops) tones.push_back(tone(stop.colour));
  const bool isOneSpace = std::ranges::all_of(
      tones, [&](const Tone& tone) { return tone.space == tones.front().space; });
  if (!isOneSpace) {
    // The process inks, where any of the colours is made for print.
    const bool isPrint = std::ranges::any_of(gradient.stops, [](const Stop& stop) {
      return stop.colour.isCmyk() || stop.colour.isSpot();
    });
    PdfOptions common = options_;
    common.model = isPrint ? Model::cmyk : Model::rgb;
    common.keepsInks = false;
    const Colours converted(common);
    for (std::size_t i = 0; i < tones.size(); ++i) {
      tones[i] = converted.tone(gradient.stops[i].colour);
    }
  }
  return shadingText(gradient, tones);
}

std::string Colours::opacityShading(const Gradient& gradient) const {
  std::vector<Tone> tones;
  for (const Stop& stop : gradient.stops) tones.push_back({"/DeviceGray", 1, {stop.opacity}});
  return shadingText(gradient, tones);
}

}  // namespace foreign::pdf
