// A panel whose controls are fields, as bars have them: what the user sets takes effect at once,
// and the panel follows the drawing.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/technical/PagePick.h"
#include "panels/BoundFields.h"

class FieldPanel : public WDrawDockPPage {
 public:
  ~FieldPanel() override { technical::endPagePickOf(this); }

 protected:
  using WDrawDockPPage::WDrawDockPPage;

  const MessageMap& GetMessageMap() const override;
  void Refresh() override;
  /// The button that does the panel's work, and Enter.
  virtual void apply() {}
  void OnOK() override { apply(); }
  virtual void onButton(UINT /*control*/) {}

  /// A button that lets the user show in the drawing what he could type.
  void showPick(int control, const char* icon);
  void pick(technical::PagePick pick);
  /// After work on the selection: the next keys are meant for the drawing.
  static void returnToDrawing();

  panels::BoundFields fields_{*this};

 private:
  void OnChange(UINT control);
  void OnOpen(UINT control) { fields_.fill(static_cast<int>(control)); }

  void OnShow(WPARAM isShown) {
    if (!isShown.number()) technical::endPagePickOf(this);
  }

  std::vector<int> picks_;
};
