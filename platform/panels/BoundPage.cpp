/*
 * Ties each control id to a pair of functions: one writes the value into the control, the other
 * takes the control's notification and says whether it was a change. The bind calls fill this
 * table while the dialog is set up. From then on OnCommand() looks up the id, runs the taking
 * function and, after a change, lets show() write all values again. One flag, isShowing_, is up
 * during binding, taking and showing, so that notifications caused by the page's own writes are
 * not mistaken for the user's.
 */
#include "panels/BoundPage.h"

#include <cmath>

#include "base/Strings.h"
#include "panels/ColourComboBox.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

namespace panels {

bool BoundPage::OnInitDialog() {
  // The bindings hold pointers to controls, so those of an earlier window must go before bind()
  // fills the table again.
  bindings_.clear();
  isShowing_ = true;
  bind();
  // The flag has to come down before show(), which returns at once while it is up.
  isShowing_ = false;
  show();
  return CPropertyPage::OnInitDialog();
}

void BoundPage::show() {
  // Tests and raises the flag in one step, so a call from within showRest() or a taking function
  // does nothing.
  if (std::exchange(isShowing_, true)) return;
  for (const auto& [id, binding] : bindings_) binding.show();
  showRest();
  isShowing_ = false;
  // The flag is down again here, so a handler of onChange must not call show(): each would call
  // the other without end.
  if (onChange) onChange();
}

bool BoundPage::OnSetActive() {
  if (onChange) onChange();
  return true;
}

bool BoundPage::OnCommand(WPARAM wParam, LPARAM lParam) {
  const auto found = bindings_.find(wParam.low());
  if (found == bindings_.end()) return CPropertyPage::OnCommand(wParam, lParam);
  // An echo of the page's own writing counts as handled and goes no further.
  if (isShowing_) return true;
  // A handler that fills a list anew hears nothing of that.
  isShowing_ = true;
  // The low word of wParam names the control, the high word carries the notification code. A code
  // that is no change still ends here as handled, but nothing is shown anew.
  const bool isChange = found->second.take(wParam.high());
  isShowing_ = false;
  if (isChange) show();
  return true;
}

void BoundPage::bindNumber(int id, NumberFormat format, Get<double> get, Set<double> set) {
  WNumbox* box = GetDlgItem<WNumbox>(id);
  box->SetFormat(std::move(format));
  bindings_[id] = {[box, get] { box->SetValue(get()); },
                   [this, box, set](int code) {
                     if (code != NBN_CHANGE && code != NBN_STEP) return false;
                     // Set before the value is passed on, so that the setter, showRest() and
                     // onChange can ask isStepping(). The NBN_CHANGE that follows the steps clears
                     // it.
                     isStepping_ = code == NBN_STEP;
                     set(box->GetValue());
                     return true;
                   }};
}

void BoundPage::bindWhole(int id, int least, int most, int& value) {
  bindNumber(
      id, wholeNumbers(least, most), [&value] { return value; },
      [&value](double number) { value = int(std::lround(number)); });
}

// The value counts in whole percent, the box in parts of 1: 29 goes out as 0.29. On the way back
// 0.29 * 100 falls just short of 29 in floating point, and a plain cast would make 28 of it;
// rounding gives 29.
void BoundPage::bindPercent(int id, int lowest, int highest, Get<int> get, Set<int> set) {
  NumberFormat format = percents(lowest, highest);
  format.text.decimals = 0;
  bindNumber(
      id, std::move(format), [get] { return get() / 100.0; },
      [set](double part) { set(int(std::lround(part * 100))); });
}

void BoundPage::bindCheck(int id, Get<bool> get, Set<bool> set) {
  bindings_[id] = {[this, id, get] { CheckDlgButton(id, get()); },
                   [this, id, set](int code) {
                     if (code == BN_CLICKED) set(IsDlgButtonChecked(id));
                     return code == BN_CLICKED;
                   }};
}

void BoundPage::bindChoice(int id, Get<int> get, Set<int> set) {
  // Serves lists and combo boxes alike, which differ in the code that tells of a choice. The inner
  // functions copy what they need, since they outlive this call.
  const auto bindTo = [&](auto* control, int chosen) {
    bindings_[id] = {[control, get] { control->SetCurSel(get()); },
                     [control, set, chosen](int code) {
                       // Without a selection GetCurSel() is negative, and the setter is not called
                       // with that.
                       if (code != chosen || control->GetCurSel() < 0) return false;
                       set(control->GetCurSel());
                       return true;
                     }};
  };
  // A control that is no list box is taken for a combo box, which tells with CBN_SELENDOK once a
  // choice is accepted, not while the user browses.
  if (auto* list = GetDlgItem<CListBox>(id)) return bindTo(list, LBN_SELCHANGE);
  bindTo(GetDlgItem<CComboBox>(id), CBN_SELENDOK);
}

void BoundPage::bindChoice(int id, std::initializer_list<TextId> names, Get<int> get,
                           Set<int> set) {
  // The order of the names fixes the numbers that get and set work with: the first is 0.
  for (const TextId name : names) GetDlgItem<CComboBox>(id)->AddString(loadString(name));
  bindChoice(id, std::move(get), std::move(set));
}

void BoundPage::bindColour(int id, bool offersNone, Get<colour::Colour> get,
                           Set<colour::Colour> set) {
  // Both functions share one box, so that choose() starts from the colour that show() put there
  // last.
  const auto box = std::make_shared<ColourComboBox>(*GetDlgItem<CComboBox>(id), offersNone);
  bindings_[id] = {[box, get] { box->show(get()); },
                   [box, set](int code) {
                     if (code != CBN_DROPDOWN) return false;
                     if (const auto chosen = box->choose()) set(*chosen);
                     return true;
                   }};
}

void BoundPage::bindText(int id, Get<std::string> get, Set<std::string> set) {
  CWnd* field = GetDlgItem(id);
  // Shared by both functions: taking a typed text raises it, and the next showing lowers it and
  // leaves the field alone. Without it, a value that the setter has tidied would replace the text
  // under the user's hands.
  const auto isTyped = std::make_shared<bool>(false);
  bindings_[id] = {[field, get, isTyped] {
                     if (std::exchange(*isTyped, false)) return;
                     if (get() != field->GetWindowText()) field->SetWindowText(get());
                   },
                   [field, set, isTyped](int code) {
                     *isTyped = code == EN_CHANGE;
                     if (*isTyped) set(field->GetWindowText());
                     // Leaving the field counts as a change though nothing is set: the page is
                     // shown anew, and the field gets the text that the value really has.
                     return *isTyped || code == EN_KILLFOCUS;
                   }};
}

void BoundPage::bindButton(int id, std::function<void()> click) {
  // There is nothing to show for a button, but a click counts as a change, so the page is shown
  // after it. A show() within the click itself has no effect.
  bindings_[id] = {[] {},
                   [click](int code) {
                     if (code == BN_CLICKED) click();
                     return code == BN_CLICKED;
                   }};
}

void BoundPage::bindButton(int id, const char* icon, std::function<void()> click) {
  GetDlgItem<CButton>(id)->SetIcon(icon);
  bindButton(id, std::move(click));
}

NumberFormat percents(double lowest, double highest) {
  // The limits come in percent and are kept as parts: 0 and 100 become 0 and 1.
  return {.range = {lowest / 100, highest / 100}, .scale = 100};
}

NumberFormat wholeNumbers(int lowest, int highest) {
  return {.range = {double(lowest), double(highest)}, .unit = Unit::integer};
}

NumberFormat degrees(double lowest, double highest) {
  constexpr double wholeTurn = 360;
  // A range of a full turn or more wraps and is widened to -360 to 360, as the default of -180 to
  // 180 does. One from 0 to 90 keeps its limits and does not wrap.
  const bool wraps = highest - lowest >= wholeTurn;
  return {.range = {wraps ? -wholeTurn : lowest, wraps ? wholeTurn : highest},
          .unit = Unit::degree,
          .wraps = wraps};
}

NumberFormat lengths(Unit unit, double lowest, double highest, Resolution resolution) {
  return {.range = {lowest, highest},
          .unit = unit,
          .resolution = resolution,
          .units = units::lengths()};
}

}  // namespace panels
