// What the dialogs for single kinds and effects share. They come back where the user left them.
#pragma once

#include "base/Strings.h"
#include "module/finding/ConditionPage.h"
#include "names/dialogs/FindOneValue.h"
#include "windows/dialogs/WTrackingDlg.h"

namespace finding {

template <class Test>
class DetailDialog : public ConditionPage {
 public:
  DetailDialog(int layout, const Test& shown)
      : ConditionPage(layout), test(shown), place_(*this, std::to_string(layout)) {}

  bool DestroyWindow() override {
    place_.Save();
    return ConditionPage::DestroyWindow();
  }

  Test test;

 protected:
  bool OnInitDialog() override {
    const bool focusToFirst = ConditionPage::OnInitDialog();
    place_.Restore();
    return focusToFirst;
  }

 private:
  WWindowPosRecord place_;
};

/// For a kind of which one thing alone can be said, from a list.
template <class Value>
class OneValueDialog : public DetailDialog<Condition<Value>> {
 public:
  OneValueDialog(const Condition<Value>& shown, TextId title, TextId label,
                 std::vector<std::string> names)
      : DetailDialog<Condition<Value>>(dialogs::findOneValue, shown),
        title_(title),
        label_(label),
        names_(std::move(names)) {}

 protected:
  using enum dialogs::FindOneValue::Control;

  void bind() override {
    this->SetWindowText(loadString(title_));
    this->SetDlgItemText(hasValue, loadString(label_));
    this->bindCondition(hasValue, this->test.isOn, {value});
    this->bindList(value, names_, this->test.value);
  }

 private:
  const TextId title_;
  const TextId label_;
  const std::vector<std::string> names_;
};

/// Nothing changes unless the user accepts it.
template <class Value>
void editOneValue(Condition<Value>& test, TextId title, TextId label,
                  std::vector<std::string> names) {
  OneValueDialog<Value> dialog(test, title, label, std::move(names));
  if (dialog.DoModal() == IDOK) test = dialog.test;
}

}  // namespace finding
