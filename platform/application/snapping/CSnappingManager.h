// The snapping of one view: finds the place that the pointer means there, and shows why.
#pragma once

#include <string>

#include "application/snapping/SnapMark.h"

class CZozivorView;

class CSnappingManager {
 public:
  explicit CSnappingManager(CZozivorView& view);
  ~CSnappingManager();

  struct How {
    /// Where a line begins that is being drawn.
    std::optional<RealPoint> anchor{};
    /// Whether an object counts; without it all do.
    std::function<bool(const document::Node&)> counts{};
    /// The box that moves with the pointer.
    std::optional<Rect> dragged{};
    /// Nodes, centres and the like: neither lines nor the grid.
    bool onlyPoints = false;
    bool showsMark = true;
  };
  /// Where the pointer is meant to be: its own place when nothing is near.
  RealPoint Snap(RealPoint pointer, const How& how);
  RealPoint Snap(RealPoint pointer) { return Snap(pointer, {}); }
  /// Takes the mark away, as when the pointer leaves the view.
  void hideMark();

  /// Null when the last snap found nothing.
  const document::Snapped* last() const { return finder_.last(); }
  /// What the pointer has snapped to, in a few words; empty for nothing.
  std::string GetSnapHint() const;

  /// A guide that stays until the data are reset.
  void AddDynamicGuide(Point place, Point through) { finder_.addGuide(place, through); }
  void ResetSnappingData();

 private:
  CZozivorView& view_;
  document::SnapFinder finder_;
  Tarmis::SnapMark mark_;
};
