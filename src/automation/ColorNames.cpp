// Colours of palettes, their names, and how they compare.
#include <numbers>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/ColourText.h"
#include "colour/WAppColorInfo.h"
#include "colour/WClrPaletteMgr.h"
#include "module/app/WVGApp.h"
#include "module/automation/Bound.h"
#include "module/automation/coVGPeer.h"
#include "names/texts/macros.h"
#include "names/texts/status.h"
#include "panels/ColourDialog.h"
#include "panels/ColourNames.h"

using colour::Colour;
using colour::Model;

namespace {

// Asked of the application at each use, so nothing here holds on to a conversion between calls.
// There must be one by then, as the pointer is followed at once.
const colour::Conversion& conversion() {
  return *g_pVGApp->GetAppColorInfo().conversion();
}

/// Its place in the cone of hues, whose tip is white.
std::array<double, 3> placeOf(const Colour& colour) {
  constexpr double most = 255;
  const Colour hsb = conversion().convert(colour, Model::hsb);
  // Hue is in degrees, the other two run to 255. Full brightness gives up = 0 and the widest
  // circle; brightness 0 gives up = 1 and radius 0, whatever the hue. So HSB 0, 255, 255 lies at
  // (1, 0, 0) and black at (0, 0, 1).
  const double hue = hsb[0] * std::numbers::pi / 180, up = 1 - hsb[2] / most;
  const double radius = hsb[1] / most * std::sqrt(1 - up * up);
  return {radius * std::cos(hue), radius * std::sin(hue), up};
}

}  // namespace

ComPtr<coVGPeer> coVGColor::application() const {
  return coVGPeer::instance();
}

std::string coVGColor::name(bool isDescription) const {
  const Colour now = colour();
  if (now.isNone()) return {};
  if (isDescription) {
    const std::string parts = panels::componentsOf(now);
    // A tint of 100 goes unmentioned; any other is put beside the components by a text of the
    // program.
    return now.tint() == 100
               ? parts
               : filled(loadString(texts::colourAndTint), {parts, std::to_string(now.tint())});
  }
  const std::string own = givenName();
  // A name given to this very colour goes before the one the palettes know.
  return own.empty() ? WClrPaletteMgr::Instance().GetColorName(now) : own;
}
std::string coVGColor::text() const {
  return colour::toText(colour());
}
// Text that makes no colour leaves the present one as it was and answers false, without an error.
bool coVGColor::assignText(const std::string& text) {
  const Colour read = colour::fromText(text);
  if (!read.isNone()) set(read);
  return !read.isNone();
}

// Takes its numbers in the order in which getScriptValues gives them. The last two have no name
// because they are not used; they let all eight values be passed back.
void coVGColor::assignScript(int model, int palette, int first, int second, int third, int fourth,
                             int, int) {
  // Numbers that make no colour of their model are not read back.
  const Colour made = colour::fromText(
      colour::toText(Colour(Model(model), {first, second, third, fourth}, std::uint16_t(palette))));
  // Raised before set, so a failed call leaves the old colour in place.
  if (made.isNone()) com::fail(E_FAIL, texts::automationNoColour);
  set(made);
}
// A colour has four components here, so the last two values are zero and serve only to match the
// arguments of assignScript.
void coVGColor::getScriptValues(int& model, int& palette, int& first, int& second, int& third,
                                int& fourth, int& fifth, int& sixth) const {
  const Colour now = colour();
  model = int(now.model());
  palette = now.palette();
  first = now[0];
  second = now[1];
  third = now[2];
  fourth = now[3];
  fifth = sixth = 0;
}

// ---- Palettes

void coVGColor::assignFromPalette(int palette, int index, int tint) {
  needWithin("Tint", tint, 0, 100);
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  // Colours of some palettes are kept by their number alone and are made without the palette
  // manager. Other palettes must be found through the manager, where 0 means that there is none.
  const bool isByNumber = colour::modelKeptByNumber(palette) != Model::none;
  const PaletteID id = isByNumber ? 0 : palettes.GetPaletteID(palette);
  // An unknown palette ends the call without an error and without a change, while an index that
  // yields no colour in a known one does raise an error.
  if (!isByNumber && id == 0) return;
  const Colour found =
      isByNumber ? Colour::ofPalette(palette, index, tint) : palettes.GetPaletteColor(id, index);
  // For a palette kept by number it is not enough that a colour was made; without an ink behind
  // the number it counts as missing.
  if (found.isNone() || (isByNumber && !found.ink()))
    com::fail(E_INVALIDARG, texts::automationNoColour);
  set(found);
}
int coVGColor::paletteId() const {
  // Macros read 0 both for a colour of no palette and for one of the user's palette.
  const int palette = colour().palette();
  return palette == colour::noPalette || palette == colour::userPalette ? 0 : palette;
}
int coVGColor::paletteIndex() const {
  const Colour now = colour();
  if (now.palette() == colour::noPalette) com::fail(E_FAIL, texts::automationOtherModel);
  // Where colours are kept by number, the first component is the index itself. Elsewhere the
  // palette is searched for the colour.
  if (colour::modelKeptByNumber(now.palette()) != Model::none) return now[0];
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  return palettes.GetColorIndex(palettes.GetPaletteID(int(now.palette())), now);
}
void coVGColor::setPaletteIndex(int index) {
  // Read once, so that the check and the assignment go by the same palette. A colour outside
  // palettes fails, as there is nothing for the index to count in.
  const Colour now = colour();
  if (now.palette() == colour::noPalette) com::fail(E_FAIL, texts::automationOtherModel);
  assignFromPalette(now.palette(), index, now.tint());
}
int coVGColor::tint() const {
  // Only spot colours have a tint; for others reading fails rather than answering 100.
  if (!colour().isSpot()) com::fail(E_FAIL, texts::automationOtherModel);
  return colour().tint();
}
void coVGColor::setTint(int tint) {
  // The kind of colour is checked before the range, so a macro that sets a tint on a process
  // colour reads about the model, whatever the number.
  if (!colour().isSpot()) com::fail(E_FAIL, texts::automationOtherModel);
  needWithin("Tint", tint, 0, 100);
  set(colour().withTint(tint));
}
void coVGColor::convertToPalette(int palette) {
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  const PaletteID id = palettes.GetPaletteID(palette);
  // An unknown palette and a colour that already belongs to this one both end here unchanged, so
  // the latter is not matched a second time.
  if (id == 0 || colour().palette() == palette) return;
  // Closeness is judged through the conversion now in force, so other profiles can lead to another
  // entry.
  const int index = palettes.FindClosestColor(id, colour(), conversion());
  if (index == WClrPaletteMgr::kInvalidColorIndex)
    com::fail(E_INVALIDARG, texts::automationNoColour);
  set(palettes.GetPaletteColor(id, index));
}
bool coVGColor::assignFromDialog(int) {
  const Colour before = colour();
  ColourDialog dialog(before);
  // False means that the user left the dialog without OK. After OK the answer is true even if the
  // colour is the same as before.
  if (dialog.DoModal() != IDOK) return false;
  // Of several, each keeps its own where none was chosen.
  if (dialog.colour != before) set(dialog.colour);
  return true;
}

// ---- Beside others

void coVGColor::blend(ComPtr<coVGColor> other, int percent) {
  // Colour and percentage are both checked before set, so a failed call changes nothing.
  needColour(other);
  needWithin("Percent", percent, 0, 100);
  set(conversion().mix(colour(), other->colour(), percent));
}
bool coVGColor::isSame(ComPtr<coVGColor> other) const {
  if (!other) com::fail(E_INVALIDARG, texts::automationNoColour);
  // No conversion takes part here; looksSame is the one that compares by way of the program's
  // conversion.
  return colour::isSame(colour(), other->colour());
}
bool coVGColor::looksSame(ComPtr<coVGColor> other) const {
  if (!other) com::fail(E_INVALIDARG, texts::automationNoColour);
  return conversion().looksSame(colour(), other->colour());
}
int coVGColor::distance(ComPtr<coVGColor> other) const {
  if (!other) com::fail(E_INVALIDARG, texts::automationNoColour);
  const auto a = placeOf(colour()), b = placeOf(other->colour());
  // Thousandths of the straight line between the two places, cut to a whole number: from (1, 0, 0)
  // to (0, 0, 1) the line is 1.4142, which gives 1414.
  return int(1000 * std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]));
}
bool coVGColor::isPrintable() const {
  return g_pVGApp->GetAppColorInfo().isPrintable(colour());
}
ComPtr<coVGColor> coVGColor::printable() const {
  // The result is a new colour object, and this colour stays as it is.
  return makeCom<coVGColor>(g_pVGApp->GetAppColorInfo().printable(colour()));
}
bool coVGColor::isGrey() const {
  const colour::Rgb look = conversion().rgb(colour());
  // Judged by the converted RGB values, whatever the model: 90, 90, 90 is grey and 90, 90, 91 is
  // not. Pure black and white count as grey too.
  return look.red == look.green && look.green == look.blue;
}
bool coVGColor::looksWhite() const {
  return conversion().rgb(colour()) == colour::Rgb{255, 255, 255};
}
bool coVGColor::isBlackInkOnly() const {
  const Colour inks = in(Model::cmyk);
  // The fourth ink is not looked at, so a colour with no ink at all passes as well.
  return inks[0] == 0 && inks[1] == 0 && inks[2] == 0;
}
ComPtr<coVGColor> coVGColor::tintable() const {
  const Colour now = colour();
  // A spot colour already has what is wanted, and none has nothing to make an ink from, so both
  // are handed out as they are in a new object.
  if (now.isSpot() || now.isNone()) return makeCom<coVGColor>(now);
  const std::string own = givenName();
  // Any other colour becomes an ink, which needs a name: its own if it was given one, else the one
  // the panels show. Its look is fixed by its CMYK values.
  return makeCom<coVGColor>(
      Colour::ofInk(own.empty() ? panels::nameOf(now) : own, in(Model::cmyk)));
}

std::vector<com::Row> coVGColor::nameRows() {
  using C = coVGColor;
  using com::method;
  using com::property;
  // The names on the left are what macros write, so changing one breaks macros that use it.
  // IsKind1 and IsKind5 both ask isSpot, and the two dialog names lead to one method. Of the
  // properties here only PaletteIndex and Tint have a setter.
  return {
      property("Application", &C::application),
      property("Parent", &C::parent),
      property("Name", &C::name, "Components=False"),
      method("SetName", &C::setName, "Name"),
      property("ColorText", &C::text),
      method("AssignFromText", &C::assignText, "Text"),
      method("ScriptAssign", &C::assignScript, "Model, Palette, V1, V2=0, V3=0, V4=0, V5=0, V6=0"),
      method("GetScriptValues", &C::getScriptValues, "Model, Palette, V1, V2, V3, V4, V5, V6"),
      method("FixedAssign", &C::assignFromPalette, "PaletteID, PaletteIndex, Tint=100"),
      property("PaletteID", &C::paletteId),
      property("PaletteIndex", &C::paletteIndex, &C::setPaletteIndex),
      property("Tint", &C::tint, &C::setTint),
      method("ConvertToPalette", &C::convertToPalette, "PaletteID"),
      method("AssignFromDialog", &C::assignFromDialog, "ParentWindowHandle=0", com::ungrouped),
      method("AssignFromDialogEx", &C::assignFromDialog, "ParentWindowHandle=0", com::ungrouped),
      method("BlendWithColor", &C::blend, "Color, Percent"),
      method("IsSameColor", &C::isSame, "Color"),
      method("IsEquivalentTo", &C::looksSame, "Color"),
      method("ColorDistance", &C::distance, "Color"),
      property("IsInGamut", &C::isPrintable),
      property("GetInGamutColor", &C::printable),
      property("IsKind1", &C::isSpot),
      property("IsKind2", &C::isCmyk),
      property("IsKind3", &C::isGrey),
      property("IsKind4", &C::looksWhite),
      property("IsKind5", &C::isSpot),
      property("ToKind5", &C::tintable),
      property("IsBlackInkOnly", &C::isBlackInkOnly),
  };
}
