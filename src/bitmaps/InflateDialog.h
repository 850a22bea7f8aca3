// Asks how much room a bitmap shall have, for effects that need some around the picture. It only
// grows.
#pragma once

#include "names/dialogs/EnlargeBitmap.h"
#include "windows/dialogs/CDialog.h"

class InflateDialog : public CDialog {
 public:
  explicit InflateDialog(PixelSize before)
      : CDialog(dialogs::enlargeBitmap), size(before), before_(before) {}

  PixelSize size;

 protected:
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  void OnOK() override;

 private:
  double valueOf(int control) const;
  /// Takes the value of a box over, if it is a new one.
  void take(int control);
  void grow(double factor);

  const PixelSize before_;
  bool isWidthLast_ = true;
};
