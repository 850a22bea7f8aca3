// A measuring unit of the user's own: its name, and how long it is. All drawings can use it.
#pragma once

#include "base/Units.h"
#include "names/dialogs/NewUnit.h"
#include "windows/dialogs/CDialog.h"

/// Nothing when the user has changed his mind. `like` is what the length is told in at first.
std::optional<Unit> askForNewUnit(Unit like);
/// Makes known what was defined in former runs.
void readCustomUnits();

class WNewUnitDialog : public CDialog {
 public:
  explicit WNewUnitDialog(Unit like) : CDialog(dialogs::newUnit), like_(like) {}

  std::optional<Unit> made() const { return made_; }

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  Unit like_;
  std::optional<Unit> made_;
};
