// The dialog for outlines.
#pragma once

#include "panels/OutlinePage.h"

class OutlineDialog : public OutlinePage {
 public:
  OutlineDialog(fills::Outline outline, Unit unit)
      : OutlinePage(dialogs::outline, std::move(outline), unit, {560, 96}) {}

  /// The part of the screen that shows it, which the dialog leaves free.
  PixelRect subjectOnScreen;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;
};
