#include "panels/ColourNames.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/ColourText.h"
#include "colour/WClrPaletteMgr.h"

namespace panels {

std::string nameOf(const colour::Colour& colour) {
  if (colour.isNone()) return loadString(28914);
  std::string name = WClrPaletteMgr::Instance().GetColorName(colour);
  if (name.empty()) name = colour::toText(colour);
  if (colour.tint() == 100) return name;
  return filled(loadString(29038), {name, std::to_string(colour.tint())});
}

}  // namespace panels
