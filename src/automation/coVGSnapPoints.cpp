/*
 * Lists the points of a shape that lines can hold on to and makes a coVGSnapPoint for the one that
 * is asked for. all() builds the list anew from the present version, as pairs of an object and a
 * point number, and at() looks up where such a pair lies now. item() counts in that list for
 * indexes above 0 and takes -1 to -9 from the box.
 */
#include "module/automation/coVGSnapPoints.h"

#include "document/NodeIds.h"
#include "document/Reach.h"
#include "document/snapping/ObjectPoints.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"

namespace snapIndex = document::snapIndex;

ComPtr<coVGPeer> coVGSnapPoints::application() const {
  return coVGPeer::instance();
}

std::vector<coVGSnapPoints::Place> coVGSnapPoints::all() const {
  const document::Version& version = shape_->document().version();
  std::vector<document::NodeId> shapes = document::idsOf(shape_->subject());
  std::vector<Place> places;
  for (const document::Node* const object : piecesOf(version, shapes, {})) {
    const geometry::Path* const path = object->path.get();
    for (std::size_t i = 0; path && i < path->points.size(); ++i) {
      // Points that are no nodes are skipped, but i still counts them, so numbers in the list can
      // have gaps.
      if (path->types[i].isNode()) places.push_back({object->id, int(i)});
    }
    // An object with 4 nodes gives 5 entries, a curve with 4 nodes just 4.
    if (object->pathType != document::PathType::curve)
      places.push_back({object->id, snapIndex::centre});
  }
  return places;
}

ComPtr<coVGSnapPoint> coVGSnapPoints::at(const Place& place) const {
  const document::Version& version = shape_->document().version();
  const auto point = objectPoint(version, *version.find(place.object), place.point);
  if (!point) failAsGone();
  return makeCom<coVGSnapPoint>(shape_->drawing(), rounded(*point), place.object,
                                shape_->document().handle(place.object), place.point);
}

ComPtr<coVGSnapPoint> coVGSnapPoints::item(int index) const {
  constexpr int centreOfBox = -9, lastNode = -11;
  std::vector<Place> places = all();
  // Steps back over centres at the end: with 4 nodes and a centre, 5 becomes 4. An empty list
  // leaves 0, which fails below.
  if (index == lastNode) {
    index = int(places.size());
    while (index > 1 && places[std::size_t(index - 1)].point == snapIndex::centre) --index;
  }
  // A curve has its middle behind its nodes, but doesn't count it.
  const document::NodeId only = shape_->target().GetStaticID();
  // Added after the last node was looked for, and not in all(): item(5) reaches the middle of a
  // curve with 4 nodes, while count() stays 4.
  if (shape_->subject().size() == 1 && !places.empty() && places.back().object == only &&
      places.back().point != snapIndex::centre)
    places.push_back({only, snapIndex::centre});
  // Takes in -10 and all below -11 as well, which then fail the range check.
  if (index > 0 || index < centreOfBox) {
    needWithin("Index", index, 1, int(places.size()));
    return at(places[index - 1]);
  }
  if (index == 0) needWithin("Index", index, 1, int(places.size()));
  // Around the box, each as the point that objects have there themselves.
  constexpr int around[] = {
      snapIndex::firstCorner,     snapIndex::firstSide,       snapIndex::firstCorner - 1,
      snapIndex::firstSide - 3,   snapIndex::firstCorner - 3, snapIndex::firstSide - 1,
      snapIndex::firstCorner - 2, snapIndex::firstSide - 2,   snapIndex::centre};
  // Corners and sides take turns here, and -1 reads entry 0, the upper left corner.
  if (shape_->subject().size() == 1) return at({only, around[-index - 1]});
  // Several that are selected have nothing in common that a line could hold on to.
  const Rect box = shape_->box();
  const RealPoint centre = box.centre();
  const double xs[] = {double(box.left), centre.x, double(box.right)};
  const double ys[] = {double(box.top), centre.y, double(box.bottom)};
  constexpr std::pair<int, int> places9[] = {{0, 0}, {1, 0}, {2, 0}, {2, 1}, {2, 2},
                                             {1, 2}, {0, 2}, {0, 1}, {1, 1}};
  const auto [column, row] = places9[-index - 1];
  // Made without a shape, so the point is free. Index -4 reads {2, 1}: the right edge at half
  // height.
  return makeCom<coVGSnapPoint>(shape_->drawing(), rounded(RealPoint{xs[column], ys[row]}), only);
}

ComPtr<com::Items> coVGSnapPoints::each() const {
  return com::itemsOf(all(), [&](const Place& place) { return at(place); });
}

const com::Class& coVGSnapPoints::type() {
  using S = coVGSnapPoints;
  using com::property;
  static const com::Class type("SnapPoints",
                               {
                                   property("Application", &S::application, "", com::unchecked),
                                   property("Parent", &S::parent),
                                   property("Item", &S::item, "Index", com::isDefault),
                                   property("_NewEnum", &S::each),
                                   property("Count", &S::count),
                               });
  return type;
}
