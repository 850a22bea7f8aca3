// The points of objects that others can be laid on or tied to.
#pragma once

#include <functional>

#include "document/Version.h"
#include "document/snapping/SnapPoint.h"

namespace document {

/// Whether it is a line or the text of a dimension or a callout. These tell about the drawing:
/// nothing is measured from them, and nothing is laid on their lines.
bool isPartOfDimension(const Version& version, const Node& object);

/// Places that are no further apart are one: files of other programs round them, and nobody sees
/// it.
constexpr double samePlace = unitsPerMillimetre / 50.0;
inline bool isSamePlace(RealPoint a, RealPoint b) {
  return length(a - b) <= samePlace;
}
inline bool areAsLarge(const Rect& one, const Rect& other) {
  return isSamePlace({double(one.width()), double(one.height())},
                     {double(other.width()), double(other.height())});
}

/// Whether it is a regular polygon, as the heads of bolts are, or the end of a body that looks like
/// one or like a gear. Its middle is seen like that of a hole.
bool isNut(const Version& version, const Node& object);

/// All that is drawn at a place of a page, or whose box reaches there.
std::vector<const Node*> drawnAt(const Version& version, const Node& page, RealPoint place);

/// The lines and curves of an object's outline, as they lie on the page.
std::vector<geometry::Segment> sidesOf(const Node& object);
/// The one that leads there.
std::optional<geometry::Segment> sideThrough(const Node& object, RealPoint place,
                                             double within = samePlace);
inline bool runsThrough(const Node& object, RealPoint place) {
  return sideThrough(object, place).has_value();
}

/// Of a closed shape; endless for lines and words. Where several objects share a place, the
/// smallest is meant: the hole and not its plate.
double surroundedArea(const Version& version, const Node& object);

/// Calls `found` for each point of an object that lies within reach of a place. Lines, and what
/// follows from them, are not its business.
void findObjectPoints(const Version& version, const Node& object, SnapKinds kinds, RealPoint place,
                      double reach, const std::function<void(SnapPoint)>& found);

/// Where a line that comes from somewhere touches an object, near the place where it touches the
/// curve drawn for that. A curve strays from its ellipse by little, but runs there where that has
/// another direction.
RealPoint touchingPlace(const Node& object, RealPoint from, RealPoint onCurve);

/// Where the point of that index lies on the page; none when the object has no such point.
std::optional<RealPoint> objectPoint(const Version& version, const Node& object, int index);

}  // namespace document
