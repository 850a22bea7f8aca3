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
    /// Where the hand is that pulls a place beside it.
    std::optional<RealPoint> hand{};
    /// Where a line begins that is being drawn, or a place from which it is moved.
    std::optional<RealPoint> anchor{};
    /// Where a way begins that ends after whole steps of the grid, and the plane that holds it.
    std::optional<document::SnapRequest::Steps> steps{};
    /// Which way a line runs, or a side, that is dragged: it lies on the grid wherever it is held.
    std::optional<RealPoint> along{};
    /// The way from the anchor leaves no line, so that nothing is touched by one.
    bool moves = false;
    /// Where a box begins that is being drawn: its other corner doesn't snap back to that.
    std::optional<RealPoint> boxFrom{};
    /// Whether an object counts; without it all do.
    std::function<bool(const document::Node&)> counts{};
    /// The box that moves with the pointer. A corner or its centre keeps to the grid, and not that.
    std::optional<document::BoxCorners> dragged{};
    /// That is held by a point, which is laid on those of others rather than on the grid.
    bool isHeldByPoint = false;
    /// Nodes, centres and the like: neither lines nor the grid.
    bool onlyPoints = false;
    /// What is drawn is tied to nodes and centres: they count whatever the switches say.
    bool wantsTies = false;
    /// The same, and neither quadrants nor midpoints count.
    bool onlyTies = false;
    /// The grid counts whatever the switches say.
    bool wantsGrid = false;
    /// For a dimension: round corners count where their sides would meet, and of a hole as small
    /// as a dot the centre, and never its rim.
    bool measures = false;
    /// Guides through places where the pointer has been help to draw, not to move a ruler.
    bool findsGuides = true;
    bool showsMark = true;
  };
  /// Where the pointer is meant to be: its own place when nothing is near.
  RealPoint Snap(RealPoint pointer, const How& how);
  RealPoint Snap(RealPoint pointer) { return Snap(pointer, {}); }
  /// Takes the mark away, as when the pointer leaves the view.
  void hideMark();
  const Tarmis::CSnapTip& lastTip() const { return mark_.lastTip(); }

  /// Null when the last snap found nothing, and for a place that was meant exactly.
  const document::Snapped* last() const { return finder_.last(); }
  /// The same, but null too once the mark was taken away: the pointer has gone on unsnapped.
  const document::Snapped* current() const { return isCurrent_ ? last() : nullptr; }
  /// Where the pointer has snapped to last, even if it has gone on since.
  std::optional<RealPoint> GetLastSnapPoint() const { return lastPlace_; }
  /// What the pointer has snapped to, in a few words; empty for nothing.
  std::string GetSnapHint() const;

  /// A guide that stays until the data are reset.
  void AddDynamicGuide(RealPoint place, RealPoint through);
  void ResetSnappingData();

 private:
  document::SnapSettings settingsFor(const How& how) const;

  CZozivorView& view_;
  document::SnapFinder finder_;
  std::optional<RealPoint> lastPlace_;
  bool isCurrent_ = false;
  /// The key is held that makes each place the one that is meant.
  bool isExact_ = false;
  Tarmis::SnapMark mark_;
  Tarmis::LastingGuides guides_;
};
