// Which points are meant, above all by dimensions: hands miss by some pixels, and a wrong figure
// looks like a right one.
#pragma once

#include <vector>

#include "document/snapping/HiddenPoints.h"
#include "document/snapping/SnapFinder.h"

namespace document {

/// Whether an object is a mere colour, and lines are drawn wherever that ends around a pointer.
/// They are measured then: what hides others behind a part of a model has its corners beside
/// theirs.
bool isColourBelowLines(const Version& version, const Node& page, const Node& object,
                        RealPoint pointer, double pixel);

/// Whether solid parts in front leave nothing to be seen of an object at a place. Without `counts`
/// all can hide it.
bool isPaintedOver(const Version& version, const Node& page, const Node& object, RealPoint place,
                   const std::function<bool(const Node&)>& counts = {});

class MeasuredPoints {
 public:
  MeasuredPoints(const Version& version, const Node& page, const SnapRequest& request,
                 double reach);

  /// Between them a plate has its size, and its holes their distances.
  const std::vector<HiddenPlace>& hidden() const { return hidden_; }

  /// A radius is measured from there, though nothing is seen: where anything else is, that is
  /// meant.
  std::vector<SnapPoint> middlesOfCorners(double reach) const;

  /// The one that is meant where a pointer is nearest to `best`, of all that lie around.
  SnapPoint meantBy(const SnapPoint& best, const std::vector<SnapPoint>& points,
                    const Surroundings& around) const;

  bool isPaintedOver(NodeId id, RealPoint place) const;

 private:
  bool isUnseenMiddle(const SnapPoint& point) const;
  bool isRimNearer(const SnapPoint& middle, const std::vector<SnapPoint>& points,
                   const Surroundings& around) const;
  SnapPoint seenFor(const SnapPoint& middle, const std::vector<SnapPoint>& points,
                    const Surroundings& around) const;
  const SnapPoint& cornerInFront(const SnapPoint& best, const std::vector<SnapPoint>& points,
                                 const Surroundings& around) const;
  const SnapPoint& middleFor(const SnapPoint& farRim, const std::vector<SnapPoint>& points) const;
  const SnapPoint& centreOfDot(const SnapPoint& rim, const std::vector<SnapPoint>& points) const;
  double widestDot(RealPoint centre) const;
  const SnapPoint& hiddenFor(const SnapPoint& end) const;

  const Version& version_;
  const Node& page_;
  const SnapRequest& request_;
  std::vector<HiddenPlace> hidden_;
};

}  // namespace document
