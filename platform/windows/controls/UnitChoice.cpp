/*
 * Fills a combo box with unit names and reads the chosen unit back from the number stored with
 * each entry.
 */
#include "windows/controls/UnitChoice.h"

void fillWithUnits(CComboBox& box, const std::vector<Unit>& units, Unit chosen) {
  box.ResetContent();
  for (const Unit unit : units) {
    const int place = box.AddString(units::name(unit, units::Form::full));
    box.SetItemData(place, unit);
    if (unit == chosen) box.SetCurSel(place);
  }
}

Unit chosenUnit(const CComboBox& box, Unit otherwise) {
  const int place = box.GetCurSel();
  // A negative place means no selection.
  return place < 0 ? otherwise : static_cast<Unit>(box.GetItemData(place).number());
}
