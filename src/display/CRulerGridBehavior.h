// How a drawing is measured: units and scale, rulers, grid and the steps of the arrow keys, to be
// looked at and changed together.
#pragma once

#include <memory>

#include "base/Geometry.h"
#include "base/Result.h"
#include "base/Units.h"

class WPrefsDoc;
class WVGView;

struct CRulerGridBehavior {
  /// Lengths are those on paper.
  struct Axis {
    Unit unit = Unit::millimetre;
    /// Of pixels, in thousandths of dots per metre.
    double dots = 11811024;
    /// The zero point, from the lower left corner of the page.
    double origin = 0;
    double gridStep = 50'000;

    double sizeOfUnit() const;

    friend bool operator==(const Axis&, const Axis&) = default;
  };
  Axis across;
  Axis down;
  /// So long are things in reality as they are on paper, times this.
  double worldScale = 1;
  /// In which lengths on paper are told beside those in reality.
  Unit worldPageUnit = Unit::millimetre;
  /// 0 for as many as the unit has.
  int minorTicks = 0;
  bool showsFractions = true;
  bool showsRulers = true;

  bool isGridByFrequency = false;
  bool isGridOfLines = true;
  bool showsGrid = false;
  bool snapsToGrid = false;

  int nudge = 10'000;
  int superNudge = 10;
  int microNudge = 10;
  Unit nudgeUnit = Unit::millimetre;
  /// The unit for nudging is that of the horizontal ruler.
  bool isNudgeInRulerUnit = true;

  void LoadSettings(const WVGView& view);
  /// What is as it was loaded leaves the drawing alone. Only another scale is a step of the
  /// history, together with the dimensions that tell it.
  Result ApplySettings(WVGView& view) const;

 private:
  WPrefsDoc writtenTo(WPrefsDoc preferences) const;

  std::shared_ptr<const CRulerGridBehavior> loaded_;
};

/// What the pages of an open sheet know together, so that each follows what is chosen on another.
std::shared_ptr<CRulerGridBehavior> rulersOfSheet(const WVGView& view);
