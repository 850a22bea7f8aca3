/*
 * Sets up and reads numeric boxes that are named by dialog and id. Each call finds the box anew,
 * and one that is missing or of another class is passed over. Values are turned into base units on
 * the way in and back on the way out, with the resolution that the box's format holds at that
 * time. So the scale has to be right before values in units that depend on it are passed.
 */
#include "windows/controls/DlgNumbox.h"

namespace {

WNumbox* find(CWnd& dialog, int id) {
  return dynamic_cast<WNumbox*>(dialog.GetDlgItem(id));
}

template <class Change>
void changeFormat(CWnd& dialog, int id, Change change) {
  WNumbox* const box = find(dialog, id);
  if (!box) return;
  // Works on a copy and gives it back whole, so what `change` does not touch stays as it was.
  NumberFormat format = box->format();
  change(format);
  box->SetFormat(std::move(format));
}

void setScale(NumberFormat& format, NumboxScale which, double scale) {
  if (which == NumboxScale::shown) {
    format.scale = scale > 0 ? scale : 1;
  } else {
    // A scale of 0 or less takes an earlier resolution away instead of keeping it.
    format.resolution = scale > 0 ? Resolution::perKilometre(scale) : Resolution();
  }
}

}  // namespace

bool DlgNumboxInitialize(CWnd& dialog, int id, unsigned style, int caption, int unitLabel,
                         int unitChoice, WNumbox::Validator validator) {
  WNumbox* const box = find(dialog, id);
  if (!box) return false;
  box->SetStyle(style);
  box->SetCompanions({caption, unitLabel, unitChoice});
  box->SetValidator(std::move(validator));
  return true;
}

bool DlgNumboxSetRangeAndUnits(CWnd& dialog, int id, const NumboxSetup& setup) {
  WNumbox* const box = find(dialog, id);
  if (!box) return false;
  NumberFormat format = box->format();
  // This comes before the conversions below, which read the resolution from `format`: a range in
  // pixels would otherwise be reckoned with the old scale. If the style has both flags, NBS_SCALED
  // decides.
  if (setup.scale != 0 && box->style() & (NBS_SCALED | NBS_RESOLUTION)) {
    setScale(format, box->style() & NBS_SCALED ? NumboxScale::shown : NumboxScale::world,
             setup.scale);
  }
  const auto inBase = [&](double value) {
    return units::toBase(value, setup.givenIn, format.resolution);
  };
  format.range = {inBase(setup.range.lowest), inBase(setup.range.highest)};
  format.increment = inBase(setup.increment);
  format.units = setup.units;
  box->Initialize(format, inBase(setup.value));
  // Without a list of units only a whole number keeps its kind; any other `shownIn` becomes plain.
  const bool isPlain = setup.units.empty() && setup.shownIn != Unit::integer;
  const Unit unit = isPlain ? Unit::plain : setup.shownIn;
  box->SetDefaultUnit(unit);
  // Range and value are already set by now, so false for the unit does not undo them.
  return box->SetUnit(unit);
}

bool DlgNumboxSetValue(CWnd& dialog, int id, double value, Unit unit) {
  WNumbox* const box = find(dialog, id);
  if (box) box->SetValue(units::toBase(value, unit, box->format().resolution));
  return box != nullptr;
}

double DlgNumboxGetValue(CWnd& dialog, int id, Unit unit) {
  WNumbox* const box = find(dialog, id);
  return box ? units::fromBase(box->GetValue(), unit, box->format().resolution) : 0;
}

Unit DlgNumboxGetUnit(CWnd& dialog, int id) {
  const WNumbox* const box = find(dialog, id);
  return box ? box->format().unit : Unit{};
}

void DlgNumboxSetScale(CWnd& dialog, int id, NumboxScale which, double scale) {
  changeFormat(dialog, id, [&](NumberFormat& format) { setScale(format, which, scale); });
}

void DlgNumboxSetWorldScaleAndUnit(CWnd& dialog, int id, Unit unit, double worldScale) {
  // The scale goes first, so that the box already has the new resolution when it changes its unit.
  DlgNumboxSetScale(dialog, id, NumboxScale::world, worldScale);
  if (WNumbox* const box = find(dialog, id)) box->SetUnit(unit);
}

void DlgNumboxEnable(CWnd& dialog, int id, bool on) {
  if (WNumbox* const box = find(dialog, id)) box->EnableWindow(on);
}
