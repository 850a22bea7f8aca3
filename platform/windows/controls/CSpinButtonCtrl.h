// A field for whole numbers with two arrows. Measured values have WSpinCtrl.
#pragma once

#include "windows/CWnd.h"

/// Tells EN_CHANGE, like any field.
class CSpinButtonCtrl : public CWnd {
 public:
  void SetRange(int lowest, int highest);
  void SetPos(int position);
  int GetPos() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
