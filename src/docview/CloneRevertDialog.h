// What clones are to take over from their originals again.
#pragma once

#include "document/Links.h"
#include "names/dialogs/CloneRevert.h"
#include "windows/dialogs/WTrackingDlg.h"

class CloneRevertDialog : public WTrackingDlg {
 public:
  /// Only what the clones keep for themselves can be chosen.
  explicit CloneRevertDialog(document::OwnOfClone own)
      : WTrackingDlg(dialogs::cloneRevert), own_(own) {}

  document::OwnOfClone chosen() const;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  document::OwnOfClone own_;
};
