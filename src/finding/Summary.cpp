/*
 * Turns the criteria of a search into one sentence. summaryOf starts with the kinds or the name
 * and then sets fills, outlines and effects around it, where each part gathers its phrases and
 * hands them to joined. Phrases are put into loaded patterns rather than strung together, so that
 * the texts decide on the order of words. The lists of colour models and palettes serve the
 * summary as well as the page with the boxes.
 */
#include "module/finding/Summary.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/FixedPalettes.h"
#include "module/finding/Details.h"
#include "names/texts/finding.h"

namespace finding {

namespace {

using Phrases = std::vector<std::string>;

/// "a, b or c"
std::string joined(const Phrases& phrases, TextId last) {
  std::string text;
  for (std::size_t i = 0; i < phrases.size(); ++i) {
    const bool isLast = i + 1 == phrases.size();
    // The text so far goes into the pattern as its first part: "a", then "a, b", then "a, b or c".
    // A single phrase stands as it is, and none gives an empty text.
    text = i == 0 ? phrases[i]
                  : filled(loadString(isLast ? last : texts::searchComma), {text, phrases[i]});
  }
  return text;
}

std::string withDetails(const std::string& phrase, const Phrases& details) {
  return details.empty() ? phrase
                         : filled(loadString(texts::searchMoreAbout),
                                  {phrase, joined(details, texts::searchComma)});
}

// Walks the full lists rather than the chosen ones, so that names come in the order of those
// lists. Without any name, no phrase is added.
void addColours(Phrases& phrases, const ColourGroups& colours, TextId ofModels,
                TextId fromPalettes) {
  Phrases models;
  for (const NamedModel& each : colourModels()) {
    if (colours.models.contains(each.model)) models.push_back(each.name);
  }
  Phrases palettes;
  for (const auto& [palette, name] : colourPalettes()) {
    if (colours.palettes.contains(palette)) palettes.push_back(name);
  }
  for (const auto& [names, pattern] :
       {std::pair(&models, ofModels), std::pair(&palettes, fromPalettes)}) {
    if (!names->empty())
      phrases.push_back(filled(loadString(pattern), {joined(*names, texts::searchOr)}));
  }
}

std::string kindsOf(const CFindInfo& info) {
  if (!info.asksKind()) return loadString(texts::searchAnyObjects);
  Phrases kinds;
  // The number of a kind is part of the name of its text, so a change in the order of Kind has to
  // be made in the texts too.
  for (int i = 0; i < int(Kind::count); ++i) {
    if (has(info.kinds, Kind(i)))
      kinds.push_back(
          withDetails(loadString("search.kind-" + std::to_string(i)), detailsOf(info, Kind(i))));
  }
  return joined(kinds, texts::searchOr);
}

std::string fillsOf(const CFindInfo& info) {
  Phrases fills;
  for (int i = 0; i < int(FillType::count); ++i) {
    if (!has(info.fills, FillType(i))) continue;
    std::string fill = loadString("search.a-fill-" + std::to_string(i));
    if (FillType(i) == FillType::uniform) fill = withDetails(fill, detailsOf(info.uniform));
    // Comes after the details, so that the pattern encloses them as well.
    if (info.samples[std::size_t(i)].isOn)
      fill = filled(loadString(texts::searchSampleFill), {fill});
    fills.push_back(fill);
  }
  addColours(fills, info.fillColours, texts::searchFillColours, texts::searchFillPalettes);
  return joined(fills, texts::searchOr);
}

std::string outlinesOf(const CFindInfo& info) {
  Phrases outlines;
  if (info.noOutline) outlines.push_back(loadString(texts::searchNoOutline));
  // Both switches may be on; they are then alternatives, like the colours below.
  if (info.anyOutline)
    outlines.push_back(withDetails(loadString(texts::searchAnOutline), detailsOf(info.outline)));
  addColours(outlines, info.outlineColours, texts::searchOutlineColours,
             texts::searchOutlinePalettes);
  return joined(outlines, texts::searchOr);
}

std::string effectsOf(const CFindInfo& info) {
  Phrases effects;
  for (int i = 0; i < int(Effect::count); ++i) {
    if (has(info.effects, Effect(i)))
      effects.push_back(withDetails(loadString("search.an-effect-" + std::to_string(i)),
                                    detailsOf(info, Effect(i))));
  }
  // Only effects can be asked for together, hence the choice between "and" and "or".
  return joined(effects, info.oneEffectIsEnough ? texts::searchOr : texts::searchAnd);
}

// The style is set around the phrase for the name, or around "any objects" when no name is asked
// for. matchesCase has a say only together with a name.
std::string namedOf(const NameTest& name) {
  std::string text = loadString(texts::searchAnyObjects);
  if (name.name.isOn) {
    text = filled(loadString(texts::searchNamed), {name.name.value});
    if (name.matchesCase) text = withDetails(text, {loadString(texts::searchWithCase)});
  }
  if (!name.style.isOn) return text;
  using By = NameTest::StyleBy;
  return name.style.value == By::name
             ? filled(loadString(texts::searchStyled), {text, name.styleName})
         : name.style.value == By::colourStyle
             ? filled(loadString(texts::searchColourStyled), {text, name.colourStyle})
             : filled(
                   loadString(texts::searchStyleTyped),
                   {text, loadString("search.style-type-" + std::to_string(int(name.styleType)))});
}

}  // namespace

std::vector<NamedModel> colourModels() {
  using colour::Model;
  // Holds just the ids; the names are loaded at each call. A model that is not listed here appears
  // neither in the summary nor among the boxes.
  static constexpr std::pair<Model, TextId> all[] = {
      {Model::cmy, texts::searchModelCmy},
      {Model::cmyk, texts::searchModelCmyk},
      {Model::rgb, texts::searchModelRgb},
      {Model::hsb, texts::searchModelHsb},
      {Model::hls, texts::searchModelHls},
      {Model::lab, texts::searchModelLab},
      {Model::yiq, texts::searchModelYiq},
      {Model::grey, texts::searchModelGrey},
      {Model::registration, texts::searchModelRegistration}};
  std::vector<NamedModel> models;
  for (const auto& [model, name] : all) models.push_back({model, loadString(name)});
  return models;
}

std::vector<std::pair<int, std::string>> colourPalettes() {
  std::vector<std::pair<int, std::string>> palettes;
  for (const colour::FixedPalette& palette : colour::fixedPalettes())
    palettes.emplace_back(palette.number, palette.content.name);
  return palettes;
}

std::string summaryOf(const CFindInfo& info) {
  // A search by name only leaves out the kinds, even where some are ticked.
  std::string text = info.byNameOnly ? namedOf(info.name) : kindsOf(info);
  bool isFirst = true;
  const auto add = [&](const std::string& more) {
    // exchange gives true just once: with no fill asked for, the outline gets searchWith and the
    // effects searchAndWith.
    const TextId pattern = std::exchange(isFirst, false) ? texts::searchWith : texts::searchAndWith;
    text = filled(loadString(pattern), {text, more});
  };
  if (info.asksFill()) add(fillsOf(info));
  if (info.asksOutline()) add(outlinesOf(info));
  if (info.asksEffect()) add(effectsOf(info));
  return filled(loadString(texts::searchSentence), {text});
}

}  // namespace finding
