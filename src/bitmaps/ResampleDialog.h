// Asks how many pixels a bitmap shall have. It stays as large as it is on the page, so pixels and
// resolution follow each other.
#pragma once

#include "document/operations/BitmapPixels.h"
#include "names/dialogs/Resample.h"
#include "windows/dialogs/CDialog.h"

class ResampleDialog : public CDialog {
 public:
  using enum dialogs::Resample::Control;

  explicit ResampleDialog(const document::Node& bitmap);

  IDrawBitmapResampleData data;

 protected:
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  void OnOK() override;

 private:
  /// Takes the value of a box over, if it is a new one.
  void take(int control);
  double valueOf(int control) const;

  const RealPoint inches_;
  const PixelSize original_;
};
