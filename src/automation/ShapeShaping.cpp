// New outlines made of those of several shapes.
#include "document/DocumentData.h"
#include "document/Paper.h"
#include "document/operations/Projection.h"
#include "document/operations/shapes/Boundary.h"
#include "document/operations/shapes/Division.h"
#include "module/automation/coVGShapeRange.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShapingCommands.h"
#include "module/docview/WVGDoc.h"

using Shaping = IDrawShapingData::Kind;

template <int operation>
ComPtr<coVGShape> coVGShape::shapeWith(ComPtr<coVGShape> target, bool leavesSource,
                                       bool leavesTarget) {
  needHere(target.get());
  IDrawShapingData data{
      .kind = Shaping(operation), .keepsTarget = leavesTarget, .keepsSources = leavesSource};
  // The target may be the selection, which the command replaces by its own.
  const document::Nodes others = target->subject();
  // The result lies where the sources did.
  if (!hasNothing()) need(RunShapingOnObjects(document(), data, subject(), others));
  return boundTo<coVGShape>(drawing(), data.result);
}

// ---- What only drawings of technical things need

ComPtr<coVGShape> ShapeMembers::createBoundary(com::X x, com::Y y, bool isInFront,
                                               bool deletesSources) {
  const document::Nodes objects = subject();
  if (objects.empty()) return nullptr;
  // No region around the place is an answer, too.
  const auto made = LogBoundary({document(), objects}, {x, y}, isInFront, deletesSources);
  if (!made) return nullptr;
  selection::choose(document(), {*made});
  return shapeOf({*made});
}

ComPtr<coVGShapeRange> ShapeMembers::dividePath(int pieces, com::Width gap, bool groups,
                                                bool combines, bool deletesSource) {
  constexpr int most = 360;
  const IDrawDivisionData data{
      .count = std::clamp(pieces, 2, most),
      .gap = gap >= 0 ? gap.internal : IDrawDivisionData().gap,
      .combines = combines,
      .groups = groups,
      .deletesSources = deletesSource,
  };
  return rangeOf(
      make([&](const document::Subject& objects) { return LogDivideIntoSegments(objects, data); },
           Afterwards::showsResult));
}

document::Nodes ShapeMembers::projected(int plane, bool leavesOriginals) {
  needWithin("Plane", plane, 0, 2);
  if (hasFromOthers(Given::place)) return leavesOriginals ? document::Nodes() : subject();
  return make(
      [&](const document::Subject& objects) {
        // The same for all parts of a thing, which so fit together there too.
        const com::Units own = units();
        const auto& profile = document().version().data().drawingProfile;
        return LogDistortProject(objects, profile.planeOf(slantingPlanes[std::size_t(plane)]),
                                 {own.origin[0], own.origin[1]}, leavesOriginals);
      },
      parted());
}
ComPtr<coVGShape> ShapeMembers::projectToPlane(int plane, int, bool leavesOriginals) {
  return shapeOf(projected(plane, leavesOriginals));
}
ComPtr<coVGShapeRange> ShapeMembers::projectAllToPlane(int plane, int, bool leavesOriginals) {
  return rangeOf(projected(plane, leavesOriginals));
}

std::vector<com::Row> ShapeMembers::technicalRows() {
  using S = ShapeMembers;
  using com::method;
  return {
      method("CreateBoundary", &S::createBoundary, "X, Y, InFront=True, DeleteSource=False"),
      method("DividePath", &S::dividePath,
             "Pieces, Gap=-1, Group=False, Combine=True, DeleteSource=True"),
  };
}
std::vector<com::Row> coVGShape::shapingRows() {
  using S = coVGShape;
  using com::method;
  constexpr auto projection = "Plane, Kind=0, ApplyToDuplicate=False";
  constexpr auto with = "TargetShape, LeaveSource=False, LeaveTarget=False";
  return {
      method("Weld", &S::shapeWith<int(Shaping::weld)>, with),
      method("Trim", &S::shapeWith<int(Shaping::trim)>, with),
      method("Intersect", &S::shapeWith<int(Shaping::intersect)>, with),
      method("ProjectToPlane", &S::projectToPlane, projection),
  };
}
