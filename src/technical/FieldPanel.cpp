#include "module/technical/FieldPanel.h"

#include "tools/base/Creation.h"

const MessageMap& FieldPanel::GetMessageMap() const {
  static const auto map = [this] {
    MessageMapOf<FieldPanel> made(CDialog::GetMessageMap());
    constexpr UINT firstControl = 3, lastControl = 1100;
    panels::BoundFields::listen(made, firstControl, lastControl, &FieldPanel::OnChange,
                                &FieldPanel::OnOpen);
    return made;
  }();
  return map;
}

void FieldPanel::OnChange(UINT control) {
  tools::report(fields_.take(static_cast<int>(control)));
  onButton(control);
  Refresh();
}
