// Places that an outline has although it doesn't run there: corners that were rounded or cut off,
// and the middles of holes and of round ends. What was tied there before the outline became what it
// is goes on with them.
#pragma once

#include <optional>
#include <vector>

#include "document/Version.h"
#include "document/snapping/SnapPoint.h"
#include "geometry/Segment.h"

namespace document {

namespace snapIndex {
/// All that are less name such places.
constexpr int firstHidden = -250'000'000;
/// Before it stand the middles of round ends and corners.
constexpr int firstHole = -500'000'000;
constexpr int firstCutCorner = -1'000'000'000;
constexpr bool isMiddleOfArc(int index) {
  return index <= firstHidden && index > firstHole;
}
}  // namespace snapIndex

/// Where it lies on the page; none when the object has no such place.
std::optional<RealPoint> hiddenPoint(const Node& object, int index);

/// Corners in whose place one line or arc runs now, or several of them.
enum class CutCorners : std::uint8_t { none, once, all };
/// The index of the one that lies there; snapIndex::none for none. Middles come before corners.
int hiddenPointAt(const Node& object, RealPoint place, CutCorners corners = CutCorners::all);
/// Whether a corner was rounded, hollowed out or cut off there.
bool hasCutCornerAt(const Node& object, RealPoint place);
/// All of them, on the page.
std::vector<RealPoint> cutCornersOf(const Node& object);

/// What can have one within that distance from a place, the frontmost last: on a slanting plane
/// sides meet beside the box of their object.
std::vector<const Node*> drawnAround(const Version& version, const Node& page, RealPoint place,
                                     double within);

/// The corner that a round one would have, or the middle of a hole or of a round end.
struct HiddenPlace : SnapPoint {
  /// The ends of the arc in the place of the corner, or of one around the hole. For the middle of a
  /// slot both are that of its round end.
  RealPoint arcStart = place, arcEnd = place;
};
std::vector<HiddenPlace> hiddenPlacesNear(const Version& version, const Node& object,
                                          RealPoint place, double within);

/// The middles of its round corners, or that of a lone arc, where nothing is seen.
std::vector<SnapPoint> middlesOfCornersNear(const Version& version, const Node& object,
                                            RealPoint place, double within);

/// A corner that was rounded, and on the page the arc in its place.
struct RoundCorner {
  SnapPoint point;
  geometry::Segment arc;
};
/// The one that a place is, or on whose arc it lies.
std::optional<RoundCorner> roundCornerAt(const Node& object, RealPoint place);

}  // namespace document
