// A slider with a field beside it that shows its place and lets the user type another one:
// "ValueSlider" in Qt Designer. The dialog hears of each change by the command of its id, code 0.
#pragma once

#include "windows/CWnd.h"

class WOldSlider : public CWnd {
 public:
  /// Marks stand at the quarters.
  void SetRange(int minimum, int maximum, int pageSize, int position);
  int GetPos() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
