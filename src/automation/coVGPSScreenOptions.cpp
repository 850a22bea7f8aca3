/*
 * Reads and changes a halftone screen through five functions that the constructors bind to a fill
 * or an outline, so that the methods need not know which of the two they serve. No screen is kept
 * here: a getter asks the source anew, and the setters of a single value read the whole screen,
 * change that value and write it back. Dot shapes are counted in places, with 0 for the default
 * and the table following from 1.
 */
#include "module/automation/coVGPSScreenOptions.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "fills/Halftone.h"
#include "names/texts/macros.h"
#include "panels/OtherKind.h"
#include "panels/ScreenDialog.h"

using fills::Screen;

namespace {

/// The printer's own one comes before all others.
int placeOf(const std::string& name) {
  if (equalsIgnoringCase(name, "Default")) return 0;
  const auto shapes = fills::dotShapes();
  const auto found = std::ranges::find_if(shapes, [&](const fills::DotShape& shape) {
    return equalsIgnoringCase(name, shape.name) ||
           equalsIgnoringCase(name, loadString("screen." + std::string(shape.name)));
  });
  // -1 stands for no match. The first shape of the table gets 1, so callers take 1 off again for
  // setShape(), where the default becomes -1.
  return found == shapes.end() ? -1 : int(found - shapes.begin()) + 1;
}

}  // namespace

coVGPSScreenOptions::coVGPSScreenOptions(FillSourcePtr fill)
    : Object(type()),
      owner_([fill]() -> const DocumentBound& { return fill->owner(); }),
      read_([fill] {
        const fills::FillPtr now = fill->fill();
        // The fill is asked for at each read, as it may have turned into a kind without a screen
        // since this object was made.
        if (!now->screen()) com::fail(E_NOINTERFACE, texts::automationOtherFill);
        return *now->screen();
      }),
      write_([fill](const Screen& screen) {
        fills::Fill changed = *fill->fill();
        if (!changed.screen()) com::fail(E_NOINTERFACE, texts::automationOtherFill);
        *changed.screen() = screen;
        fill->set(std::move(changed));
      }),
      ink_([fill] { return panels::mainColourOf(*fill->fill()); }),
      forEach_([fill](const auto& call) { fill->forEachPart(call); }) {}
coVGPSScreenOptions::coVGPSScreenOptions(OutlineSourcePtr outline)
    : Object(type()),
      owner_([outline]() -> const DocumentBound& { return outline->owner(); }),
      read_([outline] { return outline->outline().screen; }),
      write_([outline](const Screen& screen) {
        fills::Outline changed = outline->outline();
        changed.screen = screen;
        // Naming the screen alone keeps the colours and widths of several objects apart.
        outline->set(changed, WOutlineFlags::screen);
      }),
      ink_([outline] { return outline->outline().colour; }),
      forEach_([outline](const auto& call) { outline->forEachPart(call); }) {}

int coVGPSScreenOptions::index() const {
  return placeOfShape(read_()) + 1;
}
std::string coVGPSScreenOptions::nameOf(int index) const {
  constexpr const char* always[] = {"Default", "Dot", "Line"};
  // From 3 on the table answers, shifted by one: index 3 is shapes[2]. An index below 0 or past
  // the table gives an empty text.
  if (index >= 0 && index < int(std::size(always))) return always[index];
  const auto shapes = fills::dotShapes();
  return index > 0 && std::size_t(index) <= shapes.size()
             ? std::string(shapes[std::size_t(index - 1)].name)
             : std::string();
}
void coVGPSScreenOptions::setAngle(double degrees) {
  Screen screen = read_();
  screen.angle = angleOf(degrees);
  write_(screen);
}
void coVGPSScreenOptions::setFrequency(int lines) {
  // Has to come before the cast to 16 bits, which would turn 65537 into 1.
  needWithin("Frequency", lines, 1, UINT16_MAX);
  Screen screen = read_();
  screen.frequency = std::uint16_t(lines);
  write_(screen);
}
bool coVGPSScreenOptions::select(const std::string& name) {
  const int place = placeOf(name);
  if (place < 0) return false;
  // Each object's own screen is read inside the loop, so angles and frequencies that differ stay
  // different.
  forEachPart([&] {
    Screen screen = read_();
    setShape(screen, place - 1);
    write_(screen);
  });
  return true;
}
bool coVGPSScreenOptions::setProperties(const VARIANT& wanted, double angle, int frequency) {
  const int place = wanted.type() == VT_BSTR ? placeOf(wanted.toText())
                                             : int(wanted.to(VT_I4).as<std::int32_t>());
  // The last shape has the place size(), not size() - 1, since 0 is the default.
  if (place < 0 || place > int(fills::dotShapes().size())) return false;
  needWithin("Frequency", frequency, 1, UINT16_MAX);
  // Starts from a fresh screen, so all objects end up with the same one.
  Screen screen;
  setShape(screen, place - 1);
  screen.angle = angleOf(angle);
  screen.frequency = std::uint16_t(frequency);
  forEachPart([&] { write_(screen); });
  return true;
}
bool coVGPSScreenOptions::showDialog(int) {
  const Screen before = read_();
  Screen now = before;
  if (!panels::askForScreen(now, ink_())) return false;
  forEachPart([&] {
    Screen own = read_();
    // Kind and function make up the shape together and are taken over as a pair. Only what differs
    // from before is written: if objects have 60 and 80 lines and just the angle was changed, both
    // frequencies stay.
    if (std::pair(now.kind, now.function) != std::pair(before.kind, before.function)) {
      own.kind = now.kind;
      own.function = now.function;
    }
    if (now.frequency != before.frequency) own.frequency = now.frequency;
    if (now.angle != before.angle) own.angle = now.angle;
    write_(own);
  });
  return true;
}

const com::Class& coVGPSScreenOptions::type() {
  using S = coVGPSScreenOptions;
  using com::method;
  using com::property;
  static const com::Class type(
      "PSScreenOptions",
      {
          property("Index", &S::index),
          property("Name", &S::name, "", com::isDefault),
          property("Angle", &S::angle, &S::setAngle),
          property("Frequency", &S::frequency, &S::setFrequency),
          method("SelectScreen", &S::select, "Name"),
          method("SetProperties", &S::setProperties, "Screen, Angle=45, Frequency=60"),
          method("GetScreenName", &S::nameOf, "Index"),
          method("Reset", &S::reset),
          method("ShowDialog", &S::showDialog, "ParentWindow=0"),
      });
  return type;
}
