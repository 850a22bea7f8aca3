#include "panels/ColourNames.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/Conversion.h"
#include "colour/WClrPaletteMgr.h"

namespace panels {

std::string componentsOf(const colour::Colour& colour) {
  using colour::Model;
  if (colour.isNone()) return {};
  if (colour.ink()) return componentsOf(colour.ink()->look);
  if (colour.model() == Model::registration) return loadString("components.registration");
  constexpr std::pair<Model, const char*> texts[] = {{Model::rgb, "components.rgb"},
                                                     {Model::cmyk, "components.cmyk"},
                                                     {Model::hsb, "components.hsb"},
                                                     {Model::lab, "components.lab"},
                                                     {Model::grey, "components.grey"}};
  auto row = std::ranges::find(texts, colour.isCmyk() ? Model::cmyk : colour.model(),
                               &std::pair<Model, const char*>::first);
  if (row == std::end(texts)) row = texts;
  const colour::Colour shown = colour::Conversion::plain()->convert(colour, row->first);
  const auto part = [&shown](int i) { return std::to_string(shown[i]); };
  return filled(loadString(row->second), {part(0), part(1), part(2), part(3)});
}

std::string nameOf(const colour::Colour& colour) {
  if (colour.isNone()) return loadString(28914);
  std::string name = WClrPaletteMgr::Instance().GetColorName(colour);
  if (name.empty()) name = componentsOf(colour);
  if (colour.tint() == 100) return name;
  return filled(loadString(29038), {name, std::to_string(colour.tint())});
}

}  // namespace panels
