// Pages and dialogs for conditions: a box switches each of them, and the controls that say what it
// asks for follow the box. Values stay while a condition is off.
#pragma once

#include <cmath>

#include "module/finding/CFindInfo.h"
#include "panels/BoundFields.h"
#include "panels/BoundPage.h"

namespace finding {

/// Texts "search.mode-0" and so on, as lists show them.
std::vector<std::string> numberedTexts(const std::string& id, int count);
/// The eighteen of a family, from thin to black; of an installed one those that it has.
std::vector<fonts::Style> stylesOf(const std::string& family);

class ConditionPage : public panels::BoundPage {
 public:
  using BoundPage::BoundPage;

 protected:
  // What is bound outlives the page.

  void bindCondition(int box, bool& isOn, std::initializer_list<int> controls);

  /// Switches all of them off.
  void bindClear(int id);

  template <class Number>
  void bindValue(int id, NumberFormat format, Number& value) {
    bindNumber(
        id, std::move(format), [&value] { return double(value); },
        [&value](double typed) {
          value = std::is_integral_v<Number> ? Number(std::llround(typed)) : Number(typed);
        });
  }
  template <class Number>
  void bindCount(int id, double lowest, double highest, Number& value) {
    bindValue(id, {.range = {lowest, highest}, .unit = Unit::integer}, value);
  }
  void bindAngle(int id, double lowest, double highest, Angle& value);
  /// The box shows it in its own unit, and keeps another that the user chooses there.
  template <class Asked>
  void bindMeasured(int id, NumberFormat format, Measured<Asked>& length) {
    format.unit = length.unit;
    bindValue(id, std::move(format), length.value);
    units_[id] = &length.unit;
  }
  /// In the scale of the drawing.
  template <class Asked>
  void bindLength(int id, Measured<Asked>& length) {
    bindMeasured(id, drawnLengths(), length);
  }
  void bindSize(SizeTest& size, std::array<int, 4> controls);
  /// The width of a line.
  void bindPen(int id, Measured<Compared<std::int32_t>>& width);
  void bindTypeSize(int id, Measured<Condition<std::int32_t>>& size);

  template <class Number>
  void bindList(int id, const std::vector<std::string>& names, Number& value) {
    fillList(id, names);
    bindChoice(
        id, [&value] { return int(value); },
        [&value](int place) { value = Number(std::max(place, 0)); });
  }
  void bindYesNo(int id, bool& value);
  void bindComparison(int id, Comparison& value);
  void bindChosen(int id, colour::Colour& colour);
  void bindWords(int id, std::string& words);
  void bindWords(WordTest& test, std::array<int, 3> controls);
  void bindFont(int id, std::string& family);
  /// Offers the styles of a font as long as one is asked for.
  void bindStyle(int id, const Condition<std::string>& family, fonts::Style& style);

  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  void showRest() override;

 private:
  static NumberFormat drawnLengths();
  void fillList(int id, const std::vector<std::string>& names);

  struct Follower {
    bool* isOn;
    int control;
  };
  std::vector<Follower> followers_;
  std::vector<bool*> conditions_;
  std::map<int, Unit*> units_;
  panels::BoundFields fonts_{*this};
  std::vector<int> fontBoxes_;
};

}  // namespace finding
