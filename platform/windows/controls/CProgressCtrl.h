// A bar that shows how far a long task is.
#pragma once

#include "windows/CWnd.h"

class CProgressCtrl : public CWnd {
 public:
  /// Equal limits show that something goes on, but not how far.
  void SetRange(int lowest, int highest);
  void SetPos(int position);
  int GetPos() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
