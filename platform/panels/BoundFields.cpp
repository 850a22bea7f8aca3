/*
 * Connects controls with fields through small functions that are kept under the control's id.
 * show() carries values from the fields to the controls, take() from a control to its field, and
 * fill() renews the entries of a list. Number boxes and lists remember what was last shown, so
 * that an unchanged value isn't written again. The controls are held by reference and must outlive
 * the bindings.
 */
#include "panels/BoundFields.h"

#include <algorithm>

#include "windows/controls/CButton.h"

namespace panels {

using framework::Choice;

void BoundFields::bind(int id, framework::NumberField field) {
  WNumbox& box = *dialog_.GetDlgItem<WNumbox>(id);
  using Shown = std::pair<NumberFormat, std::optional<double>>;
  // Shared because `show` and `take` are stored as separate copies but need the same memory. While
  // it is empty, the next show() writes to the box.
  const auto shown = std::make_shared<std::optional<Shown>>();
  const auto show = [=, &box] {
    const Shown now{field.format(), field.value()};
    // Remembers the new state and compares the old one in a single step. A changed format counts
    // as well as a changed value.
    if (std::exchange(*shown, now) == now) return;
    box.SetFormat(now.first);
    now.second ? box.SetValue(*now.second) : box.SetAmbiguous();
  };
  const auto take = [=, &box] {
    // Forgets what was shown, so that the next show() writes again even if the field ends up with
    // its old value. If 100 was shown, 150 is typed and the field limits it to 100, the box would
    // otherwise keep 150.
    shown->reset();
    if (!box.IsAmbiguous()) field.change(box.GetValue());
    return Result();
  };
  bindings_[id] = {show, take};
}

void BoundFields::bind(int id, framework::ChoiceField field) {
  CComboBox& box = *dialog_.GetDlgItem<CComboBox>(id);
  if (field.sample) box.SetSamples(field.sample);
  const auto shown = std::make_shared<std::optional<std::string>>();
  const auto fill = [=, &box] {
    const std::string now = field.shown().text;
    const std::vector<Choice> choices = field.choices();
    std::vector<std::string> texts;
    for (const Choice& choice : choices) texts.push_back(choice.text);
    box.SetStrings(texts);
    for (int place = 0; place < int(choices.size()); ++place) {
      if (!choices[place].icon.empty()) box.SetItemIcon(place, choices[place].icon);
    }
    // A text that isn't among the choices clears the selection. Where typing is allowed, the next
    // line still puts it into the box.
    box.SetCurSel(box.FindStringExact(now));
    if (field.type) box.SetWindowText(now);
    *shown = now;
  };
  const auto show = [=, &box] {
    // An open list is left alone, as filling it would change the entries under the user's hand.
    if (*shown != field.shown().text && !box.GetDroppedState()) fill();
  };
  const auto take = [=, &box] {
    const int place = box.GetCurSel();
    const std::string text = field.type || place < 0 ? box.GetWindowText() : box.GetLBText(place);
    // Losing the focus also leads here, so an unchanged text must not count as a choice. Nothing
    // is taken before the first fill either.
    if (!*shown || text == **shown) return Result();
    shown->reset();
    const auto choices = field.choices();
    // The choices are asked for again and searched by text, since places may have shifted after
    // the box was filled.
    const auto listed = std::ranges::find(choices, text, &Choice::text);
    if (listed == choices.end()) {
      Result typed = field.type ? field.type(text) : Result();
      // What can't be taken doesn't stand there as if it were so.
      if (!typed) fill();
      return typed;
    }
    field.choose(std::size_t(listed - choices.begin()));
    return Result();
  };
  bindings_[id] = {show, take, fill};
}

void BoundFields::bind(int id, SwitchField field) {
  CButton& box = *dialog_.GetDlgItem<CButton>(id);
  const auto show = [=, &box] {
    const int check = field.value().value_or(false) ? BST_CHECKED : BST_UNCHECKED;
    if (box.GetCheck() != check) box.SetCheck(check);
  };
  const auto take = [=] {
    // Turns the field's own value round and doesn't ask the button. Where the objects differ, the
    // value counts as off, so all are switched on.
    field.change(!field.value().value_or(false));
    return Result();
  };
  bindings_[id] = {show, take};
}

void BoundFields::show() const {
  for (const auto& [id, binding] : bindings_) binding.show();
}

Result BoundFields::take(int id) const {
  const auto found = bindings_.find(id);
  // An id without a binding counts as success.
  return found == bindings_.end() ? Result() : found->second.take();
}

Result BoundFields::takeTyped() const {
  for (const auto& [id, binding] : bindings_) {
    // Among the bindings just the lists have a `fill`, which is how they are told apart here. The
    // first text that can't be taken ends the round, and lists with higher ids aren't taken.
    if (!binding.fill) continue;
    if (const Result taken = binding.take(); !taken) return taken;
  }
  return {};
}

void BoundFields::fill(int id) const {
  const auto found = bindings_.find(id);
  if (found != bindings_.end() && found->second.fill) found->second.fill();
}

}  // namespace panels
