// Lets what the user sets in the fields of a panel wait until he applies it. Until then the fields
// show what he has set, and the drawing stays as it is.
#pragma once

#include <map>

#include "framework/Fields.h"

namespace framework {

class WaitingChanges {
 public:
  /// Off, changes take effect at once.
  bool isOn = false;

  /// A field that does the same and obeys the switch. This has to outlive it.
  Field letWait(const Field& field);

  bool isEmpty() const { return changes_.empty(); }
  /// In the order in which they were made first.
  void apply();
  void drop() { changes_.clear(); }

  /// For a field that opens something of its own: what is chosen there, and how the field shows it
  /// while it waits.
  static void carryOut(Choice shown, std::function<void()> change);

 private:
  struct Change {
    std::function<void()> carryOut;
    std::optional<double> number = {};
    Choice shown = {};
  };

  NumberField wrapped(NumberField field, int id);
  ChoiceField wrapped(ChoiceField field, int id);
  TextField wrapped(TextField field, int id);
  SliderField wrapped(SliderField field, int id);
  template <class Other>
  Other wrapped(Other field, int) {
    return field;
  }

  const Change* find(int id) const;
  void take(int id, Change change);

  std::map<int, Change> changes_;
  int fields_ = 0;
};

}  // namespace framework
