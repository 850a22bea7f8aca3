#include "document/operations/Transforms.h"

#include "document/Log.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "text/Layout.h"

using document::Subject;

Result LogDistortMove(const Subject& objects, Point offset, bool leavesOriginals) {
  IDrawMoveData data{offset, leavesOriginals, {}};
  return document::log(objects, 48, data);
}

Result LogDistortMoveAbsolute(const Subject& objects, Point offset, bool leavesOriginals) {
  IDrawMoveData data{offset, leavesOriginals, {}};
  return document::log(objects, 275, data);
}

Result LogDistortStretch(const Subject& objects, double x, double y, int referencePoint,
                         bool leavesOriginals) {
  IDrawStretchData data{x, y, referencePoint, false, leavesOriginals, {}};
  return document::log(objects, 49, data);
}

Result LogDistortStretchAbsolute(const Subject& objects, double x, double y, int referencePoint,
                                 bool leavesOriginals) {
  IDrawStretchData data{x, y, referencePoint, false, leavesOriginals, {}};
  return document::log(objects, 276, data);
}

Result LogDistortRotate(const Subject& objects, Angle angle, Point centre, bool leavesOriginals) {
  IDrawRotateData data{centre, angle, leavesOriginals, {}};
  return document::log(objects, 50, data);
}

Result LogDistortSkew(const Subject& objects, Angle x, Angle y, int referencePoint,
                      bool leavesOriginals) {
  IDrawSkewData data{x, y, referencePoint, leavesOriginals, {}};
  return document::log(objects, 51, data);
}

Result LogDistortMatrix(const Subject& objects, const Matrix& matrix, bool isRelative) {
  IDrawMatrixData data{matrix, isRelative, false, {}};
  return document::log(objects, 322, data);
}

Result LogDistortResetTransfo(const Subject& objects) {
  return document::log(objects, 52);
}

namespace document {

Point referencePoint(const Rect& box, int number) {
  const Point middle = rounded(box.centre());
  const bool isLeft = number >= 3 && number <= 5;
  const bool isRight = number == 1 || number == 7 || number == 8;
  const bool isTop = number >= 1 && number <= 3;
  const bool isBottom = number >= 5 && number <= 7;
  return {isLeft    ? box.left
          : isRight ? box.right
                    : middle.x,
          isTop      ? box.top
          : isBottom ? box.bottom
                     : middle.y};
}

namespace operations {

namespace {

/// What is to be transformed: the objects, or copies of them.
template <class Data>
std::vector<NodeId> targets(Work& work, Data& data) {
  if (!data.leavesOriginals) return work.nodes;
  auto copies = work.draft.copy(
      work.stacked(), [](const Node& original) { return Spot::frontOf(original.parent); });
  data.copies = work.document.handles(copies);
  work.result = copies;
  return copies;
}

Rect boxOf(const Version& version, const std::vector<NodeId>& nodes) {
  Rect box;
  for (const NodeId id : nodes) box.include(version.box(*version.find(id)));
  return box;
}

template <class Data>
Result transform(Work& work, Data& data, const Matrix& matrix) {
  if (!matrix.isInvertible()) return refused("no-size");
  for (const NodeId id : targets(work, data)) work.draft.transform(id, matrix);
  return {};
}

/// A box of text that stands upright gets another size, and its text flows anew.
bool resizeFrame(Draft& draft, NodeId id, const Matrix& scaling) {
  const Node& node = *draft.find(id);
  if (node.pathType != PathType::paragraphText || !node.transformation.isTranslation() ||
      scaling.a <= 0 || scaling.e <= 0) {
    return false;
  }
  text::Frame frame = node.details->layout->frames()[node.details->frame];
  if (frame.kind != text::Frame::Kind::box) return false;
  const RealPoint corner{node.transformation.c, node.transformation.f};
  const RealPoint place = scaling.map(corner);
  frame.width = toUnit(frame.width * scaling.a);
  frame.height = toUnit(frame.height * scaling.e);
  frame.slant = toUnit(frame.slant * scaling.a);
  setFrame(draft, id, std::move(frame));
  draft.transform(id, Matrix::translation(place.x - corner.x, place.y - corner.y));
  return true;
}

}  // namespace

Result move(Work& work, IDrawMoveData& data) {
  for (const NodeId id : targets(work, data)) {
    work.draft.shift(id, data.offset.x, data.offset.y);
  }
  return {};
}

Result stretch(Work& work, IDrawStretchData& data) {
  const RealPoint fixed = referencePoint(boxOf(work.version(), work.nodes), data.referencePoint);
  const Matrix matrix = Matrix::scaling(data.x, data.y, fixed);
  if (!matrix.isInvertible()) return refused("no-size");
  for (const NodeId id : targets(work, data)) {
    if (!data.stretchesText && resizeFrame(work.draft, id, matrix)) continue;
    work.draft.transform(id, matrix);
  }
  return {};
}

Result rotate(Work& work, IDrawRotateData& data) {
  return transform(work, data, Matrix::rotation(toDegrees(data.angle), data.centre));
}

Result skew(Work& work, IDrawSkewData& data) {
  const RealPoint fixed = referencePoint(boxOf(work.version(), work.nodes), data.referencePoint);
  return transform(work, data, Matrix::skewing(toDegrees(data.x), toDegrees(data.y), fixed));
}

Result applyMatrix(Work& work, IDrawMatrixData& data) {
  if (data.isRelative) return transform(work, data, data.matrix);
  if (!data.matrix.isInvertible()) return refused("no-size");
  for (const NodeId id : targets(work, data)) {
    if (work.node(id).treeNodeType != TreeNodeType::object) continue;
    work.draft.transform(id, then(work.node(id).transformation.inverted(), data.matrix));
  }
  return {};
}

Result clearTransformations(Work& work) {
  for (const NodeId id : work.nodes) {
    const Node& node = work.node(id);
    if (node.treeNodeType != TreeNodeType::object || node.transformation.isTranslation()) continue;
    const RealPoint centre = work.version().box(node).centre();
    work.draft.change(id, [](Node& object) {
      object.transformation = Matrix::translation(object.transformation.c, object.transformation.f);
    });
    const Point back = rounded(centre - work.version().box(work.node(id)).centre());
    work.draft.shift(id, back.x, back.y);
  }
  return {};
}

}  // namespace operations

}  // namespace document
