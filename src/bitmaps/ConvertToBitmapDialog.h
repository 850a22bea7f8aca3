// Asks what a bitmap made of the selected objects shall be like, and says how much room it takes.
#pragma once

#include "document/operations/BitmapMaking.h"
#include "windows/dialogs/CDialog.h"

class ConvertToBitmapDialog : public CDialog {
 public:
  /// `area` is what the objects take on the page.
  ConvertToBitmapDialog(const Rect& area, IDrawConvertToBitmapData data);

  IDrawConvertToBitmapData data;

 protected:
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  void OnOK() override;

 private:
  std::uint64_t bytes() const;
  /// Options that the colour mode has no use for are off, and come back with another mode.
  void read();

  const Rect area_;
};
