// Two parts with a border that the user can move: "QSplitter" in Qt Designer. They stand side by
// side where there is room for that, else one above the other.
#pragma once

#include "windows/CWnd.h"

class CSplitterCtrl : public CWnd {
 public:
  /// How much of the whole the first part takes, in hundredths. While one of them is hidden it is
  /// what it was before.
  void SetShare(int share);
  int GetShare() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
