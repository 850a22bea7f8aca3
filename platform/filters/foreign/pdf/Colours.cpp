#include "filters/foreign/pdf/Colours.h"

#include <algorithm>
#include <cmath>

#include "colour/InkMixes.h"
#include "filters/foreign/Plain.h"

namespace foreign::pdf {

namespace {

using colour::Colour;
using colour::Model;

double part(int value, double whole) {
  return std::round(std::clamp(value / whole, 0.0, 1.0) * 1e4) / 1e4;
}

/// The same where a program reads it.
std::string nameInPostScript(std::string_view name) {
  std::string text = "<";
  for (const unsigned char c : name) {
    constexpr char digits[] = "0123456789ABCDEF";
    text += {digits[c >> 4], digits[c & 15]};
  }
  return text + ">cvn";
}

/// The colour space of one ink, which ranges from paper to its look at full strength.
std::string inkSpace(const std::string& name, const Tone& look) {
  const Tone paper{
      look.space, look.count,
      look.space == "/DeviceCMYK" ? std::array<double, 4>{} : std::array{1., 1., 1., 1.}};
  return "[/Separation" + nameText(name) + look.space + "<</FunctionType 2/Domain[0 1]/N 1/C0[" +
         paper.text() + "]/C1[" + look.text() + "]>>]";
}

/// What amounts of inks that look like this give together in process inks, each multiplied and
/// added up.
std::string mixingProgram(const std::vector<std::array<double, 4>>& looks) {
  const std::size_t count = looks.size();
  std::string program = "{";
  for (std::size_t part = 0; part < 4; ++part) {
    program += "0 ";
    for (std::size_t i = 0; i < count; ++i) {
      if (looks[i][part] == 0) continue;
      program +=
          std::to_string(count - i + part) + " index " + numberText(looks[i][part]) + " mul add ";
    }
  }
  program += std::to_string(count + 4) + " 4 roll ";
  for (std::size_t i = 0; i < count; ++i) program += "pop ";
  return program + '}';
}

constexpr const char* processNames[] = {"Cyan", "Magenta", "Yellow", "Black"};

/// Of process inks those alone that are printed.
Tone withoutEmptyInks(const Tone& inks) {
  Tone tone;
  std::string names;
  std::vector<std::array<double, 4>> looks;
  for (std::size_t i = 0; i < 4; ++i) {
    if (inks.parts[i] == 0) continue;
    names += std::string("/") + processNames[i];
    looks.emplace_back()[i] = 1;
    tone.parts[std::size_t(tone.count++)] = inks.parts[i];
  }
  if (looks.empty()) return inks;
  tone.space = "[/DeviceN[" + names + "]/DeviceCMYK " + mixingProgram(looks) + ']';
  return tone;
}

std::string shadingText(const Gradient& gradient, const std::string& space,
                        const std::vector<std::string>& tones) {
  // From each stop to the next there is a function, and none may be without length.
  constexpr double shortest = 1e-5;
  std::vector<std::pair<double, const std::string*>> stops;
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
    functions += "<</FunctionType 2/Domain[0 1]/N 1/C0[" + *stops[i - 1].second + "]/C1[" +
                 *stops[i].second + "]>>";
    directions += "0 1 ";
    if (i + 1 < stops.size()) bounds += numberText(stops[i].first) + ' ';
  }
  return "<</ShadingType " +
         (gradient.isRadial ? "3/Coords[" + numberText(gradient.light.x) + ' ' +
                                  numberText(gradient.light.y) + " 0 0 0 1]"
                            : std::string("2/Coords[0 0 1 0]")) +
         "/ColorSpace" + space +
         "/Extend[true true]/Function<</FunctionType 3/Domain[0 1]/Functions[" + functions +
         "]/Bounds[" + bounds + "]/Encode[" + directions + "]>>>>";
}

std::string shadingText(const Gradient& gradient, const std::vector<Tone>& tones) {
  std::vector<std::string> texts;
  for (const Tone& tone : tones) texts.push_back(tone.text());
  return shadingText(gradient, tones.front().space, texts);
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

std::string Colours::lightSpace() const {
  const colour::ProfilePtr& own = options_.colours->space().rgb;
  return own && file_ && options_.hasProfiles ? file_->profiledSpace("/DeviceRGB", 3, *own)
                                              : "/DeviceRGB";
}

Tone Colours::tone(const Colour& colour, bool overprints) const {
  if (colour.model() == Model::registration) {
    return {inkSpace("All", {"/DeviceCMYK", 4, {1, 1, 1, 1}}), 1, {1}};
  }
  if (const colour::Ink* ink = colour.ink();
      ink && (options_.model == Model::none || options_.keepsInks)) {
    return {inkSpace(ink->name, tone(ink->look)), 1, {part(colour.tint(), 100)}};
  }
  Model model = options_.model;
  if (model == Model::none) {
    model = colour.isCmyk() || overprints                                          ? Model::cmyk
            : colour.model() == Model::grey || colour.model() == Model::blackWhite ? Model::grey
                                                                                   : Model::rgb;
  }
  // Finer than percent where the colour is.
  if (model == Model::cmyk && colour.model() != Model::cmyk) model = Model::cmyk255;
  const Colour c = colour.model() == model ? colour : options_.colours->convert(colour, model);
  switch (model) {
    case Model::cmyk:
    case Model::cmyk255: {
      const double whole = model == Model::cmyk ? 100 : 255;
      const Tone tone{"/DeviceCMYK",
                      4,
                      {part(c[0], whole), part(c[1], whole), part(c[2], whole), part(c[3], whole)}};
      return overprints && !file_ ? withoutEmptyInks(tone) : tone;
    }
    case Model::grey:
      return {"/DeviceGray", 1, {part(c[0], 255)}};
    default:
      return {lightSpace(), 3, {part(c[0], 255), part(c[1], 255), part(c[2], 255)}};
  }
}

std::optional<Colours::Common> Colours::withInks(const std::vector<Mix>& mixes,
                                                 bool needsNone) const {
  if (options_.model != Model::none && !options_.keepsInks) return {};
  PdfOptions process = options_;
  process.model = Model::cmyk;
  process.keepsInks = false;
  const Colours mixed(process);

  const auto ownInk = [&](const Colour& colour) {
    const colour::Ink* const ink = colour.ink();
    return ink && std::ranges::count(processNames, ink->name) == 0 ? ink : nullptr;
  };
  std::array<bool, 4> isUsed{};
  std::vector<const colour::Ink*> inks;
  bool isInAll = false;
  const auto use = [&](const Colour& colour) {
    isInAll = isInAll || colour.model() == Model::registration;
    if (const colour::Ink* const ink = ownInk(colour)) {
      if (std::ranges::count(inks, ink->name, &colour::Ink::name) == 0) inks.push_back(ink);
      return;
    }
    const std::array<double, 4> parts = mixed.tone(colour).parts;
    for (std::size_t i = 0; i < 4; ++i) isUsed[i] = isUsed[i] || parts[i] > 0;
  };
  for (const Mix& mix : mixes)
    for (const auto& [colour, share] : mix) use(colour);
  if ((inks.empty() && !needsNone) || isInAll) return {};

  std::string names;
  std::vector<std::array<double, 4>> looks;
  for (std::size_t i = 0; i < 4; ++i) {
    if (!isUsed[i]) continue;
    names += std::string("/") + processNames[i];
    looks.emplace_back()[i] = 1;
  }
  for (const colour::Ink* const ink : inks) {
    names += file_ ? nameText(ink->name) : nameInPostScript(ink->name);
    looks.push_back(mixed.tone(ink->look).parts);
  }
  Common common;
  if (looks.empty()) return {};
  if (file_ && looks.size() == 1 && !inks.empty()) {
    common.space = inkSpace(inks.front()->name, tone(inks.front()->look));
  } else {
    const std::string program = mixingProgram(looks);
    common.space = "[/DeviceN[" + names + "]/DeviceCMYK " +
                   (file_ ? file_->function(program, looks.size(), 4) : program) + ']';
  }
  for (const Mix& mix : mixes) {
    std::array<double, 4> process{};
    std::vector<double> own(inks.size());
    for (const auto& [colour, share] : mix) {
      if (const colour::Ink* const ink = ownInk(colour)) {
        const auto place = std::ranges::find(inks, ink->name, &colour::Ink::name) - inks.begin();
        own[std::size_t(place)] += share * part(colour.tint(), 100);
        continue;
      }
      const std::array<double, 4> parts = mixed.tone(colour).parts;
      for (std::size_t i = 0; i < 4; ++i) process[i] += share * parts[i];
    }
    std::vector<double>& tone = common.tones.emplace_back();
    for (std::size_t i = 0; i < 4; ++i)
      if (isUsed[i]) tone.push_back(process[i]);
    tone.insert(tone.end(), own.begin(), own.end());
  }
  return common;
}

std::string Colours::shading(const Gradient& drawn) const {
  Gradient gradient = drawn;
  if (options_.model == Model::rgb || options_.model == Model::grey)
    gradient.stops = stopsInLight(drawn.stops, *options_.colours);
  std::vector<Tone> tones;
  for (const Stop& stop : gradient.stops) tones.push_back(tone(stop.colour));
  const bool isOneSpace = std::ranges::all_of(
      tones, [&](const Tone& tone) { return tone.space == tones.front().space; });
  const bool hasBlends =
      std::ranges::any_of(gradient.stops, [](const Stop& stop) { return stop.blend.has_value(); });
  if (!isOneSpace || hasBlends || !file_) {
    std::vector<Mix> mixes(gradient.stops.size());
    for (std::size_t i = 0; i < mixes.size(); ++i)
      gradient.stops[i].forEachPart(
          [&](const Colour& colour, double share) { mixes[i].emplace_back(colour, share); });
    if (const auto common = withInks(mixes)) {
      std::vector<std::string> texts;
      for (const std::vector<double>& tone : common->tones) {
        std::string& text = texts.emplace_back();
        for (const double amount : tone) text += numberText(amount) + ' ';
      }
      return shadingText(gradient, common->space, texts);
    }
  }
  if (!isOneSpace) {
    std::vector<Colour> colours;
    for (const Stop& stop : gradient.stops) colours.push_back(stop.colour);
    PdfOptions common = options_;
    common.model = colour::commonModel(colours);
    common.keepsInks = false;
    const Colours converted(common, file_);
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
