/*
 * Puts colours into words. A name from a palette comes first, the components serve where there is
 * none, and a tint below full strength is added. Names for colour styles build on this and get a
 * number until they are unlike the others.
 */
#include "panels/ColourNames.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/Conversion.h"
#include "colour/WClrPaletteMgr.h"
#include "names/texts/panels.h"
#include "names/texts/status.h"
#include "names/texts/styles.h"

namespace panels {

std::string componentsOf(const colour::Colour& colour) {
  using colour::Model;
  if (colour.isNone()) return {};
  // An ink is described by its look, through a second call.
  if (colour.ink()) return componentsOf(colour.ink()->look);
  if (colour.model() == Model::registration) return loadString(texts::componentsRegistration);
  constexpr std::pair<Model, TextId> texts[] = {
      {Model::rgb, texts::componentsRgb},        {Model::cmyk, texts::componentsCmyk},
      {Model::cmy, texts::componentsCmy},        {Model::hsb, texts::componentsHsb},
      {Model::hls, texts::componentsHls},        {Model::yiq, texts::componentsYiq},
      {Model::lab, texts::componentsLab},        {Model::grey, texts::componentsGrey},
      {Model::blackWhite, texts::componentsGrey}};
  // Finer steps of a model count as the model itself.
  const Model family = colour.isCmyk()                   ? Model::cmyk
                       : colour.model() == Model::lab255 ? Model::lab
                                                         : colour.model();
  auto row = std::ranges::find(texts, family, &std::pair<Model, TextId>::first);
  // A model without a row is described by the first, so RGB has to stay there; the colour is
  // converted to the row's model before its parts are read.
  if (row == std::end(texts)) row = texts;
  const colour::Colour shown = colour::Conversion::plain()->convert(colour, row->first);
  const auto part = [&shown](int i) { return std::to_string(shown[i]); };
  return filled(loadString(row->second), {part(0), part(1), part(2), part(3)});
}

std::string nameOf(const colour::Colour& colour) {
  if (colour.isNone()) return loadString(texts::noColour);
  std::string name = WClrPaletteMgr::Instance().GetColorName(colour);
  if (name.empty()) name = componentsOf(colour);
  // A tint of 100 is the full colour and goes unmentioned.
  if (colour.tint() == 100) return name;
  return filled(loadString(texts::colourAndTint), {name, std::to_string(colour.tint())});
}

std::string styleNameOf(const styles::ColourStyle& style, const styles::ColourStyle* parent,
                        const styles::ColourStyles& others) {
  // Only a spot colour parent whose name was not generated lends it to the tint; otherwise the
  // style is called after its own colour.
  const bool isTint = parent && parent->colour.isSpot() && !parent->isNameGenerated;
  const std::string base = isTint ? filled(loadString(texts::colourStyleTint),
                                           {std::to_string(style.colour.tint()), parent->name})
                                  : nameOf(style.colour);
  std::string name = styles::styleName(base);
  // Counts up until a name is free: if "Red" is taken, the suffix " (1)" is tried, then " (2)".
  for (int number = 1; others.isNameTaken(name, style.id); ++number)
    name = styles::styleName(base, " (" + std::to_string(number) + ")");
  return name;
}

}  // namespace panels
