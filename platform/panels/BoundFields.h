// Ties the controls of a dialog to fields, as bars have them: each shows its value, and a change
// takes effect at once.
#pragma once

#include <map>

#include "framework/Fields.h"
#include "windows/MessageMap.h"
#include "windows/controls/CComboBox.h"

namespace panels {

/// Something that is on or off; neither where the objects differ.
struct SwitchField {
  std::function<std::optional<bool>()> value;
  std::function<void(bool)> change;
};

class BoundFields {
 public:
  explicit BoundFields(CWnd& dialog) : dialog_(dialog) {}

  void bind(int id, framework::NumberField field);
  void bind(int id, framework::ChoiceField field);
  void bind(int id, SwitchField field);
  /// To controls that count on from one.
  template <class... Fields>
  void bindFrom(int id, Fields... fields) {
    (bind(id++, std::move(fields)), ...);
  }

  /// Lets the dialog hear these controls; its handlers call take() and fill().
  template <class Dialog>
  static void listen(MessageMapOf<Dialog>& map, UINT first, UINT last,
                     void (Dialog::*onChange)(UINT), void (Dialog::*onOpen)(UINT)) {
    for (UINT id = first; id <= last; ++id) {
      map.command(id, onChange)
          .control(NBN_CHANGE, id, onChange)
          .control(CBN_SELENDOK, id, onChange)
          .control(CBN_KILLFOCUS, id, onChange)
          .control(CBN_DROPDOWN, id, onOpen);
    }
  }

  /// A control is only written to when its value has changed, so that nobody is disturbed in
  /// typing.
  void show() const;
  /// A value that cannot be taken is answered by the reason.
  Result take(int id) const;
  /// What is typed into any of the lists.
  Result takeTyped() const;
  /// Before a list opens.
  void fill(int id) const;

 private:
  struct Binding {
    std::function<void()> show;
    std::function<Result()> take;
    std::function<void()> fill = {};
  };

  CWnd& dialog_;
  std::map<int, Binding> bindings_;
};

}  // namespace panels
