// The panel that aligns and distributes.
#pragma once

#include "module/arrange/AlignDistribute.h"
#include "module/technical/FieldPanel.h"

class AlignPanel : public FieldPanel {
 public:
  AlignPanel();

 protected:
  bool OnInitDialog() override;
  void Refresh() override;
  void apply() override;
  void onButton(UINT control) override;

 private:
  void bindSides();
  void bindLists();
  /// Texts that stand by a baseline are aligned by the place where it begins.
  void alignByBaseline() const;
};
