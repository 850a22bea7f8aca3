/*
 * Ties the controls of a page to the fields of a search, so that showing reads the fields and
 * typing writes them. The bind methods are called once for each control and keep references or
 * pointers to what they are given. They also note which controls follow a condition, which boxes
 * have a unit and which are font boxes. OnCommand and showRest work from these notes.
 */
#include "module/finding/ConditionPage.h"

#include <algorithm>

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "fonts/CFM.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/Details.h"
#include "module/selection/ObjectKinds.h"
#include "names/texts/finding.h"
#include "panels/FontBox.h"
#include "windows/Report.h"

namespace finding {

// The place in the list is the number in the text's name, and bindList casts that place to the
// value: the texts have to be numbered like the enumeration.
std::vector<std::string> numberedTexts(const std::string& id, int count) {
  std::vector<std::string> texts;
  for (int i = 0; i < count; ++i) texts.push_back(withCapital(loadString(id + std::to_string(i))));
  return texts;
}

// Without a family, or with one that is not installed, all eighteen are given. They come by
// weight, upright before italic, so that 400 upright is at place 6 and 700 upright at place 12 of
// the full list.
std::vector<fonts::Style> stylesOf(const std::string& family) {
  const int number = family.empty() ? -1 : installedFontNumber(family);
  const auto face = number < 0 ? std::nullopt : faceNumbered(number);
  std::vector<fonts::Style> styles;
  for (int weight = 100; weight <= 900; weight += 100) {
    for (const bool italic : {false, true}) {
      const fonts::Style style{weight, italic};
      if (!face || face->styles.has(style)) styles.push_back(style);
    }
  }
  return styles;
}

// Controls listed here are only noted; showRest enables or disables them. A control belongs under
// one condition, since with two the one bound later would decide.
void ConditionPage::bindCondition(int box, bool& isOn, std::initializer_list<int> controls) {
  bindCheck(
      box, [&isOn] { return isOn; }, [&isOn](bool on) { isOn = on; });
  conditions_.push_back(&isOn);
  for (const int control : controls) followers_.push_back({&isOn, control});
}

void ConditionPage::bindClear(int id) {
  // Goes through the conditions when the button is pressed, so those bound after it are switched
  // off too.
  bindButton(id, [this] {
    for (bool* const isOn : conditions_) *isOn = false;
  });
}

void ConditionPage::bindAngle(int id, double lowest, double highest, Angle& value) {
  bindNumber(
      id, panels::degrees(lowest, highest), [&value] { return toDegrees(value); },
      [&value](double degrees) { value = toAngle(degrees); });
}

// The longest is 36'000 tenths of an inch, that is 3600 inches, in document units. The unit set
// here gives way to the one kept with the condition, in bindMeasured.
NumberFormat ConditionPage::drawnLengths() {
  constexpr double longest = 36'000.0 * unitsPerInch / 10;
  NumberFormat format = drawnLength(unitsInUse(), {1, longest});
  format.units = units::lengths();
  return format;
}

// The controls come in pairs: box and field of the width, then box and field of the height.
void ConditionPage::bindSize(SizeTest& size, std::array<int, 4> controls) {
  bindCondition(controls[0], size.width.isOn, {controls[1]});
  bindLength(controls[1], size.width);
  bindCondition(controls[2], size.height.isOn, {controls[3]});
  bindLength(controls[3], size.height);
}

void ConditionPage::bindPen(int id, Measured<Compared<std::int32_t>>& width) {
  constexpr double widest = 36.0 * unitsPerInch;
  bindMeasured(id, panels::lengths(width.unit, 0, widest, rulerResolution(unitsInUse())), width);
}

void ConditionPage::bindTypeSize(int id, Measured<Condition<std::int32_t>>& size) {
  bindMeasured(id, panels::lengths(size.unit, text::smallestSize, text::largestSize), size);
}

void ConditionPage::fillList(int id, const std::vector<std::string>& names) {
  GetDlgItem<CComboBox>(id)->SetStrings(names);
}

void ConditionPage::bindYesNo(int id, bool& value) {
  fillList(id, {loadString(texts::searchYes), loadString(texts::searchNo)});
  bindChoice(
      id, [&value] { return value ? 0 : 1; }, [&value](int place) { value = place == 0; });
}

// The order is that of Comparison, as the place becomes its value: more 0, less 1, equal 2.
void ConditionPage::bindComparison(int id, Comparison& value) {
  bindList(id,
           {loadString(texts::searchMore), loadString(texts::searchLess),
            loadString(texts::searchEqual)},
           value);
}

void ConditionPage::bindChosen(int id, colour::Colour& colour) {
  bindColour(
      id, false, [&colour] { return colour; },
      [&colour](colour::Colour chosen) { colour = chosen; });
}

void ConditionPage::bindWords(int id, std::string& words) {
  bindText(
      id, [&words] { return words; }, [&words](std::string typed) { words = std::move(typed); });
}

// The controls are the box, the field for the words and the box for matching case. The last two
// follow the first.
void ConditionPage::bindWords(WordTest& test, std::array<int, 3> controls) {
  bindCondition(controls[0], test.words.isOn, {controls[1], controls[2]});
  bindWords(controls[1], test.words.value);
  bindCheck(
      controls[2], [&test] { return test.matchesCase; },
      [&test](bool on) { test.matchesCase = on; });
}

void ConditionPage::bindFont(int id, std::string& family) {
  fonts_.bind(
      id, panels::fontBox({.family = [&family] { return family; },
                           .setFamily = [&family](const std::string& name) { family = name; },
                           .documentFonts =
                               [] {
                                 const WVGDoc* const document = GetActiveVGDoc();
                                 return document ? panels::CollectDocumentFonts(document->version())
                                                 : std::set<std::string>();
                               },
                           .words = [] { return std::string(); }}));
  fontBoxes_.push_back(id);
}

void ConditionPage::bindStyle(int id, const Condition<std::string>& family, fonts::Style& style) {
  // A family that is switched off counts as none, so that all styles are offered.
  const auto named = [&family] { return family.isOn ? family.value : std::string(); };
  // Letters may be in a style that their font has not got here: it is offered until another font is
  // chosen.
  const auto offered = [named, before = named(), asked = style] {
    std::vector<fonts::Style> styles = stylesOf(named());
    if (named() == before && std::ranges::count(styles, asked) == 0) styles.push_back(asked);
    return styles;
  };
  bindChoice(
      id,
      [=, this, &style] {
        const std::vector<fonts::Style> styles = offered();
        std::vector<std::string> names;
        for (const fonts::Style each : styles) names.push_back(fontStyleName(each));
        fillList(id, names);
        const auto found = std::ranges::find(styles, style);
        // A font that has not got the style leaves no other choice than its own.
        if (found == styles.end()) style = styles.front();
        return found == styles.end() ? 0 : int(found - styles.begin());
      },
      [=, &style](int place) {
        // Worked out again rather than kept: it has to give the same order as the list that was
        // filled, or the place would mean another style. Without a choice the style stays.
        const std::vector<fonts::Style> styles = offered();
        if (place >= 0 && place < int(styles.size())) style = styles[std::size_t(place)];
      });
}

bool ConditionPage::OnCommand(WPARAM wParam, LPARAM lParam) {
  const int id = wParam.low();
  // The unit is stored with the length, and the message still goes on to the base class below.
  // Looking the box up first matters, since the index alone would add a null pointer for an
  // unknown one.
  if (wParam.high() == NBN_UNIT && units_.contains(id))
    *units_[id] = GetDlgItem<WNumbox>(id)->format().unit;
  if (std::ranges::count(fontBoxes_, id) == 0) return BoundPage::OnCommand(wParam, lParam);
  switch (wParam.high()) {
    case CBN_DROPDOWN:
      fonts_.fill(id);
      return true;
    // Takes a font picked from the list as well as one typed before leaving the box. Showing the
    // page afterwards refills the list of styles for the new family.
    case CBN_SELENDOK:
    case CBN_KILLFOCUS:
      succeeds(fonts_.take(id));
      show();
      return true;
    default:
      return BoundPage::OnCommand(wParam, lParam);
  }
}

// Reads the switches afresh, so that controls also follow a condition that was changed elsewhere,
// as by the button that clears all.
void ConditionPage::showRest() {
  fonts_.show();
  for (const Follower& follower : followers_) enableItem(follower.control, *follower.isOn);
}

}  // namespace finding
