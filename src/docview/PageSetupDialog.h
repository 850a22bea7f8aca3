// How the pages of a drawing are laid out, and what lies behind everything on them.
#pragma once

#include "document/operations/Pages.h"
#include "module/docview/PageDialogs.h"
#include "names/dialogs/PageBackground.h"
#include "names/dialogs/PageSetup.h"

class WPageSetupDialog : public WResizePageDialog {
 public:
  explicit WPageSetupDialog(const IDrawPageSetupData& setup)
      : WResizePageDialog(dialogs::pageSetup, setup.width, setup.height, setup.horizontalUnits),
        setup(setup) {}
  // A copy that changes in OnOK alone, so after a cancelled dialog it still holds what was handed
  // in.
  IDrawPageSetupData setup;
  bool addsFrame = false;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnFacing();
};

// Edits its own copy of the background while the dialog is open. After a cancelled dialog that
// copy may already differ from what was handed in, so it counts only when the dialog was
// confirmed.
class WPageBackgroundDialog : public CDialog {
 public:
  WPageBackgroundDialog(const document::PageBackground& background, bool isPrinted, Unit unit)
      : CDialog(dialogs::pageBackground),
        background(background),
        isPrinted(isPrinted),
        unit_(unit) {}
  document::PageBackground background;
  bool isPrinted;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnKind(UINT button);
  void OnChooseColour();
  void OnChooseImage();
  void show();
  void showImageSize();

  // The unit in which both image sides are shown; the sides themselves are stored in base units.
  Unit unit_;
};
