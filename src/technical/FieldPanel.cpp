/*
 * Passes a changed control to the field bound to it, then to the panel's onButton(), and shows the
 * fields again. pick() starts a pick in the drawing, and Refresh() keeps its button pressed while
 * it runs.
 */
#include "module/technical/FieldPanel.h"

#include "module/docview/WVGView.h"
#include "tools/base/Creation.h"
#include "windows/controls/CButton.h"

const MessageMap& FieldPanel::GetMessageMap() const {
  // Built once, by the first panel that asks, and shared by the later ones.
  static const auto map = [this] {
    MessageMapOf<FieldPanel> made(CDialog::GetMessageMap());
    constexpr UINT firstControl = 3, lastControl = 1100;
    panels::BoundFields::listen(made, firstControl, lastControl, &FieldPanel::OnChange,
                                &FieldPanel::OnOpen);
    made.message(WM_SHOWWINDOW, &FieldPanel::OnShow);
    return made;
  }();
  return map;
}

void FieldPanel::OnChange(UINT control) {
  // A click on the button of a running pick just ends it; onButton() would start it again. Without
  // a pick the number is 0.
  const bool hasEndedPick = technical::endPagePick() == int(control);
  tools::report(fields_.take(static_cast<int>(control)));
  if (!hasEndedPick) onButton(control);
  Refresh();
}

void FieldPanel::showPick(int control, const char* icon) {
  auto& button = *GetDlgItem<CButton>(control);
  button.SetIcon(icon);
  picks_.push_back(control);
}

void FieldPanel::Refresh() {
  for (const int control : picks_) CheckDlgButton(control, control == technical::runningPagePick());
  fields_.show();
}

void FieldPanel::returnToDrawing() {
  if (WVGView* view = GetActiveVGView()) view->SetFocus();
}

void FieldPanel::pick(technical::PagePick pick) {
  pick.done = [window = GetSafeHwnd(), done = std::move(pick.done)](RealPoint from, RealPoint to) {
    // The panel may have been closed meanwhile.
    auto* const panel = FromHandle<FieldPanel>(window);
    if (!panel) return;
    done(from, to);
    panel->Refresh();
  };
  pick.panel = this;
  technical::startPagePick(std::move(pick));
}
