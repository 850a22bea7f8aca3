/*
 * Gives macros the printer texture of a fill: its name, its place in the list of textures and its
 * numbers. The writing methods take a copy from texture(), change it and hand it to set() only
 * when it differs, so setting what is already there writes nothing.
 */
#include "module/automation/coVGPostScriptFill.h"

#include "fills/PrinterTextures.h"
#include "module/automation/Bound.h"
#include "names/texts/macros.h"

using fills::PrinterTexture;

// A text must match a name exactly; anything else is converted to a whole number and counts from
// 1, so 1 gives all[0].
const PrinterTexture& printerTexture(const VARIANT& wanted) {
  const auto all = fills::printerTextures();
  if (wanted.type() == VT_BSTR) {
    const std::string name = wanted.toText();
    const auto found = std::ranges::find(all, name, &fills::nameOf);
    if (found == all.end()) com::fail(E_FAIL, texts::automationNoTexture, {name});
    return *found;
  }
  const auto place = wanted.to(VT_I4).as<std::int32_t>();
  needWithin("Index", place, 1, int(all.size()));
  return all[place - 1];
}

std::string coVGPostScriptFill::name() const {
  return fills::nameOf(texture());
}
// Searches by number, so a texture whose values were changed is still found; 0 means it is not in
// the list.
int coVGPostScriptFill::index() const {
  const auto all = fills::printerTextures();
  const auto found = std::ranges::find(all, texture().number, &PrinterTexture::number);
  return found == all.end() ? 0 : int(found - all.begin()) + 1;
}
int coVGPostScriptFill::property(int index) const {
  const PrinterTexture now = texture();
  needWithin("Index", index, 1, int(now.values.size()));
  return now.values[index - 1];
}
void coVGPostScriptFill::setProperty(int index, int value) {
  PrinterTexture changed = texture();
  needWithin("Index", index, 1, int(changed.values.size()));
  // Checked before narrowing to 16 bits, where 40000 would turn into -25536.
  needWithin("Value", value, INT16_MIN, INT16_MAX);
  changed.values[index - 1] = std::int16_t(value);
  if (changed != texture()) set(changed);
}
void coVGPostScriptFill::setProperties(int first, int second, int third, int fourth, int fifth) {
  PrinterTexture changed = texture();
  std::size_t place = 0;
  for (const int value : {first, second, third, fourth, fifth}) {
    // A value out of range fails here, before set(), so the fill never gets half of the five.
    needWithin("Value", value, INT16_MIN, INT16_MAX);
    changed.values[place++] = std::int16_t(value);
  }
  if (changed != texture()) set(changed);
}
void coVGPostScriptFill::select(const VARIANT& wanted) {
  const PrinterTexture& chosen = printerTexture(wanted);
  // Compares numbers alone, so selecting the same texture again keeps its changed values.
  if (chosen.number != texture().number) set(chosen);
}

const com::Class& coVGPostScriptFill::type() {
  using F = coVGPostScriptFill;
  using com::method;
  static const com::Class type(
      "PostScriptFill",
      {
          com::property("Name", &F::name),
          com::property("Index", &F::index),
          com::property("Properties", &F::property, &F::setProperty, "Index"),
          method("Select", &F::select, "PSTexture"),
          method("SetProperties", &F::setProperties, "Prop1, Prop2, Prop3, Prop4, Prop5"),
      });
  return type;
}
