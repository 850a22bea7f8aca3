// What clones are to take over from their originals again.
#pragma once

#include "document/Links.h"
#include "names/dialogs/CloneRevert.h"
#include "windows/dialogs/CDialog.h"

class CloneRevertDialog : public CDialog {
 public:
  /// Only what the clones keep for themselves can be chosen.
  explicit CloneRevertDialog(document::OwnOfClone own) : CDialog(dialogs::cloneRevert), own_(own) {}

  document::OwnOfClone chosen() const;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  document::OwnOfClone own_;
};
