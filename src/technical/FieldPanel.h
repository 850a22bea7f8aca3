// A panel whose controls are fields, as bars have them: what the user sets takes effect at once,
// and the panel follows the drawing.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "panels/BoundFields.h"

class FieldPanel : public WDrawDockPPage {
 protected:
  using WDrawDockPPage::WDrawDockPPage;

  const MessageMap& GetMessageMap() const override;
  void Refresh() override { fields_.show(); }
  /// The button that does the panel's work, and Enter.
  virtual void apply() {}
  void OnOK() override { apply(); }
  virtual void onButton(UINT /*control*/) {}

  panels::BoundFields fields_{*this};

 private:
  void OnChange(UINT control);
  void OnOpen(UINT control) { fields_.fill(static_cast<int>(control)); }
};
