/*
 * Lays objects onto a drawing plane or takes them back from it, and sets the document's drawing
 * profile. Both directions share IDrawProjectData and end in project(), where isBack picks the
 * plane's matrix or its inverse. project() also keeps the origin as a share of the objects' box,
 * so that the same data can be run again on objects elsewhere.
 */
#include "document/operations/Projection.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/Making.h"
#include "document/StandingBodies.h"
#include "document/TransactionTable.h"
#include "document/operations/Targets.h"
#include "names/texts/operations.h"
#include "names/texts/technical.h"

Result LogDrawingProfile(const document::Subject& document, CDrawingProfile profile) {
  IDrawProfileData data{std::move(profile)};
  return document::log(document, document::Operation::drawingProfile, data);
}

Outcome<document::Nodes> LogDistortProject(const document::Subject& objects,
                                           const CDrawingPlane& plane, Point origin,
                                           bool leavesOriginals) {
  IDrawProjectData data{plane, origin, false, leavesOriginals, {}};
  return document::make(objects, document::Operation::project, data);
}

Result LogDistortUnproject(const document::Subject& objects, const CDrawingPlane& plane,
                           Point origin, bool leavesOriginals) {
  IDrawProjectData data{plane, origin, true, leavesOriginals, {}};
  return document::log(objects, document::Operation::clearProjection, data);
}

namespace document {

void TransformPathByPlane(Draft& draft, NodeId node, const CDrawingPlane& plane, Point origin) {
  draft.transform(node, plane.ComposePlaneMatrix({}, origin));
}

void TransformPathByInverse(Draft& draft, NodeId node, const CDrawingPlane& plane, Point origin) {
  draft.transform(node, plane.ComposeInverseMatrix({}, origin));
}

}  // namespace document

namespace document::operations {

Result project(Work& work, IDrawProjectData& data) {
  if (!data.plane.isValid()) return refused(texts::operationNoPlane);
  // Measured before anything is transformed, as the origin is tied to the box in its old state.
  Rect box;
  for (const NodeId id : work.nodes) box.include(work.version().box(work.node(id)));
  // A share from an earlier run wins over the stored origin. An origin at 150 in a box from 100 to
  // 300 is kept as 0.25; in a box from 0 to 400 it then becomes 100.
  if (data.originInBox) {
    data.origin = rounded({box.left + data.originInBox->x * double(box.width()),
                           box.bottom + data.originInBox->y * double(box.height())});
  } else if (!data.leavesOriginals && box.contains(data.origin)) {
    const auto part = [](double way, std::int64_t size) {
      // A box without width or height would otherwise mean dividing by zero.
      return size == 0 ? 0 : way / double(size);
    };
    data.originInBox = {part(double(data.origin.x) - box.left, box.width()),
                        part(double(data.origin.y) - box.bottom, box.height())};
  }
  const std::vector<NodeId> nodes = targets(work, data);
  // Worked out while the nodes still lie where they were; the moves it gives are applied only
  // after all of them have been projected.
  const auto further = furtherOnceLaid(work.version(), nodes, data.plane, data.isBack);
  for (const NodeId id : nodes) {
    data.isBack ? TransformPathByInverse(work.draft, id, data.plane, data.origin)
                : TransformPathByPlane(work.draft, id, data.plane, data.origin);
  }
  for (const auto& [id, way] : further) work.draft.transform(id, Matrix::translation(way.x, way.y));
  return {};
}

Result setDrawingProfile(Work& work, IDrawProfileData& data) {
  // An invalid profile is refused before the draft is touched, so the old one stays.
  if (!data.profile.isValid()) return Result::failure(texts::profileNoPlanes);
  work.draft.data().drawingProfile = data.profile;
  return {};
}

}  // namespace document::operations
