// Two boxes of a page that tell how densely lines lie across and down: by their distance, or by how
// many there are for each unit of the rulers. In pixels only distances make sense.
#pragma once

#include "module/display/CRulerGridBehavior.h"

class CDialog;

class StepBoxes {
 public:
  struct Controls {
    int across, down;
    int byDistance, byFrequency;
  };
  StepBoxes(CDialog& page, Controls controls) : page_(page), controls_(controls) {}

  /// The distances on paper, told as the rulers tell them.
  void show(const CRulerGridBehavior& rulers, RealPoint steps, bool isByFrequency);
  RealPoint steps() const;
  /// The user has chosen the other way.
  void changeMode() { fill(steps(), isFrequencyChosen()); }
  bool isByFrequency() const { return isByFrequency_; }
  bool canBeByFrequency() const;

 private:
  bool isFrequencyChosen() const;
  void fill(RealPoint steps, bool isByFrequency);

  CDialog& page_;
  Controls controls_;
  CRulerGridBehavior rulers_;
  bool isByFrequency_ = false;
};
