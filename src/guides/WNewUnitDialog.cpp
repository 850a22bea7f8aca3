/*
 * Asks for the name, abbreviation and length of a unit and defines it. OnOK() sets made_ once
 * units::define() has accepted the input, then stores the custom units as text in the
 * application's preferences. readCustomUnits() sets the units from that text again.
 */
#include "module/guides/WNewUnitDialog.h"

#include "base/Text.h"
#include "document/preferences/CustomUnits.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/WVGApp.h"
#include "tools/base/Creation.h"
#include "windows/controls/WNumbox.h"

namespace ui = dialogs::NewUnit;

namespace {

void keepCustomUnits() {
  document::setOwnPreference(g_pVGApp->GetAppPrefs(), document::customUnitsPreference,
                             document::customUnitsText());
}

/// Signs that part the fields of a line have no place in a name.
std::string nameIn(const CDialog& dialog, int control) {
  std::string name(trimmed(dialog.GetDlgItemText(control)));
  // Where char is signed, the bytes of letters beyond ASCII are negative; the first test keeps
  // them from being erased as control characters.
  std::erase_if(name, [](char sign) { return sign >= 0 && sign < ' '; });
  return name;
}

}  // namespace

std::optional<Unit> askForNewUnit(Unit like) {
  WNewUnitDialog dialog(like);
  return dialog.DoModal() == IDOK ? dialog.made() : std::nullopt;
}

void readCustomUnits() {
  (void)units::setCustomUnits(document::customUnitsFrom(
      document::ownPreference(g_pVGApp->GetAppPrefs(), document::customUnitsPreference)));
}

bool WNewUnitDialog::OnInitDialog() {
  constexpr units::Range lengths{1, 1e13};
  GetDlgItem<WNumbox>(ui::length)
      ->Initialize({.range = lengths, .unit = like_, .units = units::lengths()},
                   units::toBase(1, like_));
  return CDialog::OnInitDialog();
}

void WNewUnitDialog::OnOK() {
  WNumbox& box = *GetDlgItem<WNumbox>(ui::length);
  // The unit shown in the box counts, not like_. GetValue() is in base units, so the length is
  // turned back into so many of that unit.
  const Unit of = box.format().unit;
  const auto made = units::define({.name = nameIn(*this, ui::name),
                                   .abbreviation = nameIn(*this, ui::abbreviation),
                                   .amount = units::fromBase(box.GetValue(), of),
                                   .of = of});
  // A refused unit leaves the dialog open with what was typed.
  if (!made) return tools::report(made.result());
  made_ = *made;
  keepCustomUnits();
  CDialog::OnOK();
}
