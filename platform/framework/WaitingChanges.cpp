/*
 * Wraps fields so that their changes can be held back under a number for each field. The wrapped
 * getters show a held change before the real value, and the wrapped setters hand theirs to take,
 * which stores it or carries it out, depending on isOn. Then apply runs what is stored. The
 * wrappers keep a pointer to this object.
 */
#include "framework/WaitingChanges.h"

#include <utility>

namespace framework {

namespace {

/// Whose field has opened something.
struct {
  // Filled only while the open function of a wrapped choice field runs. It tells the static
  // carryOut which field a choice belongs to; when empty, the change happens at once.
  std::function<void(Choice shown, std::function<void()> change)> take;
} opened;

}  // namespace

Field WaitingChanges::letWait(const Field& field) {
  // Every call gives a new number, so a field wrapped twice has two independent changes.
  const int id = ++fields_;
  return std::visit([&](const auto& each) -> Field { return wrapped(each, id); }, field);
}

void WaitingChanges::apply() {
  // The store is emptied before the first change runs. Fields then show real values again, and a
  // change taken meanwhile does not disturb the loop.
  for (const auto& [id, change] : std::exchange(changes_, {})) change.carryOut();
}

void WaitingChanges::carryOut(Choice shown, std::function<void()> change) {
  opened.take ? opened.take(std::move(shown), std::move(change)) : change();
}

const WaitingChanges::Change* WaitingChanges::find(int id) const {
  const auto found = changes_.find(id);
  return found == changes_.end() ? nullptr : &found->second;
}

void WaitingChanges::take(int id, Change change) {
  // One change is kept for each field: after 8 and then 9, only 9 is carried out.
  if (isOn)
    changes_[id] = std::move(change);
  else
    change.carryOut();
}

NumberField WaitingChanges::wrapped(NumberField field, int id) {
  field.value = [this, id, value = std::move(field.value)] {
    const Change* const waiting = find(id);
    return waiting ? waiting->number : value();
  };
  field.change = [this, id, change = std::move(field.change)](double number) {
    take(id, {[=] { change(number); }, number});
  };
  return field;
}

ChoiceField WaitingChanges::wrapped(ChoiceField field, int id) {
  field.shown = [this, id, shown = std::move(field.shown)] {
    const Change* const waiting = find(id);
    return waiting ? waiting->shown : shown();
  };
  // The keyboard has left the field long before its change is carried out.
  const auto settle = [settle = field.settle] {
    if (settle) settle(true);
  };
  field.choose = [=, this, choices = field.choices,
                  choose = std::move(field.choose)](std::size_t place) {
    if (!isOn) return choose(place);
    const auto carryOut = [=] {
      choose(place);
      settle();
    };
    // The choice is looked up now, for display; carrying it out uses the place.
    take(id, {carryOut, {}, choices().at(place)});
  };
  if (field.type) {
    field.type = [=, this, type = std::move(field.type)](const std::string& text) {
      if (!isOn) return type(text);
      const auto carryOut = [=] {
        // A waiting text is judged only here, and the field settles only if it is accepted. Until
        // then the caller gets an empty Result.
        if (type(text)) settle();
      };
      take(id, {carryOut, {}, Choice{text, ""}});
      return Result();
    };
  }
  if (field.open) {
    field.open = [this, id, open = std::move(field.open)](const PixelRect& box) {
      opened.take = [this, id](Choice shown, std::function<void()> change) {
        take(id, {std::move(change), {}, std::move(shown)});
      };
      open(box);
      opened.take = {};
    };
  }
  return field;
}

TextField WaitingChanges::wrapped(TextField field, int id) {
  field.text = [this, id, text = std::move(field.text)] {
    const Change* const waiting = find(id);
    return waiting ? waiting->shown.text : text();
  };
  field.change = [this, id, change = std::move(field.change)](const std::string& text) {
    take(id, {[=] { change(text); }, {}, Choice{text, ""}});
  };
  return field;
}

SliderField WaitingChanges::wrapped(SliderField field, int id) {
  using Step = SliderField::Step;
  field.value = [this, id, value = std::move(field.value)] {
    const Change* const waiting = find(id);
    return waiting ? int(waiting->number.value_or(0)) : value();
  };
  field.follow = [this, id, follow = std::move(field.follow)](Step step, int value) {
    if (!isOn) return follow(step, value);
    // Steps in between are dropped while changes wait. A drag from 10 to 40 stores 40 on release
    // and later passes it on as typed, as a single step.
    if (step == Step::released || step == Step::typed)
      take(id, {[=] { follow(Step::typed, value); }, value});
  };
  return field;
}

}  // namespace framework
