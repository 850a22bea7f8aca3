// The panel that mixes colours for fills and outlines.
#pragma once

#include "framework/WMultiPageDialog.h"
#include "module/colours/Recolouring.h"
#include "panels/ColourPage.h"
#include "panels/ColourUser.h"

class WColorDockWnd : public WMultiPageDialog {
 public:
  WColorDockWnd();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  panels::ColourPage& mixer() const;
  void OnMixed();
  void OnPart(UINT control);
  void OnAtOnce();
  void OnApply();
  void OnNone();
  void OnShowColour(WPARAM, LPARAM colour);

  /// Takes colours that are dragged out of the panel.
  class Dragging;
  std::unique_ptr<panels::ColourUser> dragging_;
  Recolouring recolouring_;
  Recolouring::Part part_ = Recolouring::Part::fill;
  /// As the user left it, or it was shown to him.
  colour::Colour known_;
  /// While it shows what is selected, nobody has mixed anything.
  bool isShowing_ = false;
};
