// Two boxes of a page that tell how densely lines lie across and down: by their distance, or by how
// many there are for each unit of the rulers. In pixels only distances make sense.
#pragma once

#include "base/Geometry.h"
#include "document/preferences/WPrefsDoc.h"

class CDialog;

class StepBoxes {
 public:
  struct Controls {
    int across, down;
    int byDistance, byFrequency;
  };
  StepBoxes(CDialog& page, Controls controls) : page_(page), controls_(controls) {}

  /// In lines for each unit.
  void show(const WPrefsDoc& preferences, RealPoint frequency, bool isByFrequency);
  RealPoint frequency() const;
  /// The user has chosen the other way.
  void changeMode() { fill(frequency(), isFrequencyChosen()); }
  bool isByFrequency() const { return isByFrequency_; }

 private:
  bool isFrequencyChosen() const;
  void fill(RealPoint frequency, bool isByFrequency);

  CDialog& page_;
  Controls controls_;
  struct Axis {
    Unit unit = Unit::millimetre;
    /// In document units.
    double size = 1;
  };
  Axis across_;
  Axis down_;
  bool isByFrequency_ = false;
};
