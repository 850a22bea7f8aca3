// What the panels for position and size have in common: two values that wait until they are
// applied, and the place of the selection that they refer to.
#pragma once

#include <optional>

#include "module/technical/FieldPanel.h"

class WVGDoc;

class PlacePanel : public FieldPanel {
 protected:
  using FieldPanel::FieldPanel;

  void Refresh() override;
  void apply() final { applyTo(false); }
  void onButton(UINT control) override;

  /// Anchors are counted row by row from the upper left corner, from 1 to 9; 0 is none.
  void bindAnchors(int& anchor, std::function<void()> whenChosen = {});
  /// Values that the user has typed stay until something else is selected.
  void bindLength(int control, double RealPoint::*part, std::function<void()> whenTyped = {});

  /// What the selection has now, or what is offered for it.
  virtual RealPoint present(const WVGDoc& document) const = 0;
  virtual Result carryOut(WVGDoc& document, RealPoint wanted, bool leavesOriginals) = 0;

  RealPoint shown() const;
  void show(std::optional<RealPoint> typed) { typed_ = typed; }

 private:
  void applyTo(bool copy);

  std::optional<RealPoint> typed_;
  std::uint64_t selection_ = 0;
};
