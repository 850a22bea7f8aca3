// Numeric boxes by their dialog and id, with values in any unit. Each function does nothing where
// the control is no such box, and answers false or 0.
#pragma once

#include "windows/controls/WNumbox.h"

/// `style` is made of NBS_ values.
bool DlgNumboxInitialize(CWnd& dialog, int box, unsigned style, int caption = 0, int unitLabel = 0,
                         int unitChoice = 0, WNumbox::Validator validator = {});

struct NumboxSetup {
  units::Range range = {};
  double value = 0;
  /// Without any the box holds a plain number, or a whole one.
  std::vector<Unit> units = {};
  Unit shownIn = Unit::plain;
  /// The style says what it is; 0 leaves it as it is.
  double scale = 0;
  double increment = 0;
  /// Of range, value and increment.
  Unit givenIn = Unit::base;
};
/// False too for a unit that does not exist.
bool DlgNumboxSetRangeAndUnits(CWnd& dialog, int box, const NumboxSetup& setup);

bool DlgNumboxSetValue(CWnd& dialog, int box, double value, Unit unit = Unit::base);
double DlgNumboxGetValue(CWnd& dialog, int box, Unit unit = Unit::base);
Unit DlgNumboxGetUnit(CWnd& dialog, int box);

enum class NumboxScale {
  /// The factor by which the value is shown; 0 counts as 1.
  shown = 30,
  /// Of pixels, per kilometre.
  world = 31
};
void DlgNumboxSetScale(CWnd& dialog, int box, NumboxScale which, double scale);
/// A unit that does not exist is passed over.
void DlgNumboxSetWorldScaleAndUnit(CWnd& dialog, int box, Unit unit, double worldScale);
void DlgNumboxEnable(CWnd& dialog, int box, bool on);
