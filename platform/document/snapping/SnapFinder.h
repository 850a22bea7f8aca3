// Finds the place that a pointer means among all that it can snap to: objects, guidelines, the
// grid, and guides through places where it has been before.
//
//   if (const Snapped* snap = finder.find(version, page, settings, {.pointer = p, .pixel = 2646}))
//     place = snap->place;
#pragma once

#include "document/Version.h"
#include "document/snapping/CDynamicGuideManager.h"
#include "document/snapping/DocumentGrid.h"
#include "document/snapping/Surroundings.h"

namespace document {

struct SnapSettings {
  /// How near the pointer has to come, in pixels.
  double radius = 10;
  SnapKinds ofObjects{SnapKind::quadrant, SnapKind::node,     SnapKind::centre,
                      SnapKind::crossing, SnapKind::midpoint, SnapKind::edge};
  SnapKinds ofGuidelines{SnapKind::edge, SnapKind::crossing};
  std::optional<DocumentGrid> grid{};

  /// Guides through places where the pointer has been.
  bool showsGuides = false;
  /// In degrees on the drawing plane.
  std::vector<double> guideAngles{0, 90};
  bool prolongsLines = true;
  /// A new line keeps to the direction of one that it was led along.
  bool makesParallels = true;
  /// Between marks on guides; 0 for none.
  double tickSpacing = 0;

  bool isOff() const {
    return ofObjects.isEmpty() && ofGuidelines.isEmpty() && !grid && !showsGuides;
  }
};

/// Of a box that may lie on a plane: lower left, upper left, lower right, upper right.
using BoxCorners = std::array<RealPoint, 4>;
BoxCorners cornersOf(const Rect& box, const Matrix& place = {});

struct SnapRequest {
  RealPoint pointer;
  /// Where the hand is that pulls a place beside it: what either of the two comes near is meant.
  std::optional<RealPoint> hand{};
  /// Its width in the drawing.
  double pixel = 0;
  /// Where a line begins that is being drawn.
  std::optional<RealPoint> anchor{};
  /// Where a way begins that ends after whole steps of the grid, and the plane that holds it.
  struct Steps {
    RealPoint from;
    Matrix plane;
  };
  std::optional<Steps> steps{};
  /// Which way a line runs, or a side, that is dragged: it lies on the grid wherever it is held.
  std::optional<RealPoint> along{};
  /// Where a box begins that is being drawn: its other corner doesn't snap back to that.
  std::optional<RealPoint> boxFrom{};
  /// Whether an object counts; without it all do.
  std::function<bool(const Node&)> counts{};
  /// The box that moves with the pointer: its sides snap to guidelines, and a corner or its centre
  /// keeps to the grid. Without one the pointer does.
  std::optional<BoxCorners> dragged{};
  /// That is held by a point, which is laid on those of others rather than on the grid.
  bool isHeldByPoint = false;
  /// No lines: but who points at one means none of the points far beside the pointer.
  bool onlyPoints = false;
  /// For a dimension: round corners count where their sides would meet, and of a hole as small
  /// as a dot the centre, and never its rim.
  bool measures = false;
  /// Maps flat distances onto the page.
  Matrix plane{};
  /// Frames on the page whose sides count as edges, such as what the printer reaches.
  std::span<const Rect> frames{};
};

struct Snapped : SnapPoint {
  /// What it lies on besides edges of objects: guides, lines of text, guidelines at the sides of a
  /// dragged box. They are worth showing.
  std::vector<SnapLine> shown;
};

class SnapFinder {
 public:
  /// Null when nothing is near enough. Good until the next call.
  const Snapped* find(const Version& version, const Node& page, const SnapSettings& settings,
                      const SnapRequest& wanted);
  /// What the last call found.
  const Snapped* last() const { return last_ ? &*last_ : nullptr; }

  /// A guide that stays until reset().
  void addGuide(RealPoint place, RealPoint through) { lasting_.add(place, {through}); }
  /// Forgets all guides and where the pointer has been.
  void reset();

 private:
  Surroundings surroundings(const Version& version, const Node& page, const SnapSettings& settings,
                            const SnapRequest& request, double reach) const;
  void learn(const Version& version, const SnapSettings& settings, const SnapRequest& request,
             const Surroundings& around);

  std::optional<Snapped> last_;
  CDynamicGuideManager visited_;
  /// Those that were asked for, and parallels through anchors.
  CDynamicGuideManager lasting_;
};

}  // namespace document
