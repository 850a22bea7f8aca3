// All that lies around the pointer and can be snapped to: nodes, centres, midpoints and quadrants
// of objects, their edges, and where those cross or are touched by a line from an anchor. A page
// that faces the one in use belongs to it, with its objects where they are seen.
//
//   Surroundings around(version, page, {.pointer = p, .reach = 26000});
//   SnapChoice choice(p, 26000, pixel);
//   for (const SnapPoint& point : around.points()) choice.consider(point);
//   if (const SnapPoint* best = choice.best()) ...
#pragma once

#include <functional>

#include "document/Version.h"
#include "document/snapping/SnapPoint.h"

namespace document {

struct SnapQuery {
  RealPoint pointer;
  /// How far from the pointer things count, on the page.
  double reach = 0;
  SnapKinds kinds = SnapKinds::all();
  /// What guidelines offer: their line, and where it crosses others.
  SnapKinds ofGuidelines = SnapKinds::all();
  /// Where a line begins that is being drawn.
  std::optional<RealPoint> anchor{};
  /// Whether an object counts; without it all do. Those that are being moved don't.
  std::function<bool(const Node&)> counts{};
  /// On which angles are right: maps flat places onto the page.
  Matrix plane{};
};

/// Who draws over a locked template means what he has drawn.
bool isTemplate(const Version& version, const Node& object);

/// The place of a line, or beyond its ends where it is endless, that is nearest to a point.
RealPoint nearestOn(const SnapLine& line, RealPoint p);

class Surroundings {
 public:
  /// Looks at what is shown there beside the page in use, too.
  Surroundings(const Version& version, const Node& page, SnapQuery query);

  /// Adds a line of the caller's own, as the border of the page or a guide, if it is within reach.
  void add(SnapLine line);
  const std::vector<SnapLine>& lines() const { return lines_; }

  /// All points within reach, in no order.
  std::vector<SnapPoint> points() const;

 private:
  /// What a page shows that is seen so far to the right.
  void look(const Node& page, std::int32_t aside);
  void addLinesOf(const Node& object, std::int32_t aside);
  SnapKinds kindsOn(const SnapLine& line) const;

  const Version& version_;
  SnapQuery query_;
  std::vector<SnapLine> lines_;
  std::vector<SnapPoint> objectPoints_;
};

/// Finds the point that the user means: near ones before far ones, points before lines.
class SnapChoice {
 public:
  /// Points closer together than a pixel count as equally near.
  SnapChoice(RealPoint pointer, double reach, double pixel)
      : pointer_(pointer), reach_(reach * reach), pixel_(pixel * pixel) {}

  void consider(const SnapPoint& point) { consider(point, point.place - pointer_); }
  /// The same for one that counts as so far away.
  void consider(const SnapPoint& point, RealPoint way);
  /// Null when nothing is near enough.
  const SnapPoint* best() const { return best_ && distance_ <= reach_ ? &*best_ : nullptr; }
  /// Squared, and four times that for lines.
  double distance() const { return distance_; }

 private:
  bool isBetter(const SnapPoint& point, double distance);

  RealPoint pointer_;
  double reach_;
  double pixel_;
  std::optional<SnapPoint> best_;
  double distance_ = HUGE_VAL;
};

}  // namespace document
