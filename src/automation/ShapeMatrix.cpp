// How a shape is transformed, what it was before that, and what lies at a place.
#include <numbers>

#include "document/EffectGroups.h"
#include "document/Measure.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "document/operations/Transforms.h"
#include "fills/Relaying.h"
#include "geometry/Bounds.h"
#include "geometry/Hits.h"
#include "geometry/Path.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/texts/macros.h"

namespace {

enum Hit { outside, onOutline, inside };

Hit hitOf(const document::Version& version, const document::Node& object, Point place,
          double within) {
  if (!version.paintedBox(object).grown(within).contains(place)) return outside;
  if (!object.path || isText(object) || !object.transformation.isInvertible()) {
    const Rect& box = version.box(object);
    if (!box.grown(within).contains(place)) return outside;
    return box.contains(place) ? inside : onOutline;
  }
  const RealPoint inPath = object.transformation.inverted().map(RealPoint(place));
  const double ink = fills::widthOnPage(object.outline, object.transformation) / 2;
  if (geometry::nearestPlace(*object.path, place, within + ink, object.transformation))
    return onOutline;
  return geometry::isInFill(*object.path, inPath) ? inside : outside;
}

}  // namespace

// ---- Transformation

std::vector<document::NodeId> coVGShape::transformed() const {
  // A placed symbol has a transformation, and a group only those of its members.
  using document::Node, document::TreeNodeType;
  const document::Version& version = document().version();
  std::vector<document::NodeId> members = document::objectsMeant(version, ids(), {});
  const auto addSymbols = [&](const auto& self, const Node& node) -> void {
    if (node.treeNodeType == TreeNodeType::symbolInstance) members.push_back(node.id);
    if (node.treeNodeType != TreeNodeType::group) return;
    version.forEachChild(node, [&](const Node& child) { self(self, child); });
  };
  for (const document::NodeId id : ids()) addSymbols(addSymbols, *version.find(id));
  return members;
}
const Matrix& coVGShape::matrix() const {
  static const Matrix none;
  const auto objects = transformed();
  return objects.empty() ? none : document().version().find(objects.front())->transformation;
}
double coVGShape::scaleX() const {
  return matrix().xScale();
}
double coVGShape::scaleY() const {
  return std::hypot(matrix().b, matrix().e);
}
double coVGShape::skewAngle() const {
  const Matrix& m = matrix();
  const double angle = (std::atan2(m.e, m.b) - std::atan2(m.d, m.a)) * 180 / std::numbers::pi - 90;
  return std::abs(angle) < 1e-14 ? 0 : angle;
}
void coVGShape::getMatrix(double& d11, double& d12, double& d21, double& d22, double& tx,
                          double& ty) const {
  const Matrix& m = matrix();
  d11 = m.a, d12 = m.b, d21 = m.d, d22 = m.e, tx = m.c, ty = m.f;
}

void coVGShape::transform(double d11, double d12, double d21, double d22, double tx, double ty,
                          bool isOnTop) {
  needFinite({d11, d12, d21, d22, tx, ty});
  const Matrix matrix{d11, d12, tx, d21, d22, ty};
  if (!matrix.isInvertible()) com::fail(E_INVALIDARG, texts::automationFlattens);
  place([&](const document::Subject& objects) {
    const std::vector<document::NodeId> members = transformed();
    if (isOnTop) return LogDistortMatrix(objects, matrix);
    if (members.size() == 1)
      return LogDistortMatrix({document(), document().handles(members)}, matrix, false);
    // It is told by the first of them: the others go along.
    return LogDistortMatrix(objects, then(this->matrix().inverted(), matrix));
  });
}
void coVGShape::setMatrix(double d11, double d12, double d21, double d22, double tx, double ty) {
  transform(d11, d12, d21, d22, tx, ty, false);
}
void coVGShape::transformMatrix(double d11, double d12, double d21, double d22, double tx,
                                double ty) {
  transform(d11, d12, d21, d22, tx, ty, true);
}

Rect coVGShape::untransformed() const {
  const document::Nodes objects = subject();
  if (objects.size() != 1) return box();
  const document::Node& object = data();
  if (object.treeNodeType != document::TreeNodeType::object) return box();
  if (object.path) return geometry::exactBounds(*object.path, {}).outer();
  document::Node flat = object;
  flat.transformation = {};
  document::Extent extent;
  return document::measure(flat, extent) ? extent.shape : box();
}
com::Width coVGShape::untransformedWidth() const {
  return inRange(untransformed().width());
}
com::Height coVGShape::untransformedHeight() const {
  return inRange(untransformed().height());
}

// ---- What lies at a place

int coVGShape::hitTest(com::X x, com::Y y, double tolerance) const {
  const double within = hitReach(*this, &document(), tolerance);
  const document::Version& version = document().version();
  Hit best = outside;
  for (const document::NodeId id : ids()) {
    // What lies in the shape of a body is seen on the top of that, and nowhere else.
    const Matrix way = wayFromFoot(version, version.parent(*version.find(id)));
    const Point place = rounded(way.inverted().map(RealPoint(Point{x, y})));
    for (const document::Node* const piece : piecesOf(version, {id}, {})) {
      // Of a part that is drawn of lines none encloses the place alone.
      const Hit hit = hitOf(version, *piece, place, within);
      const bool isAmid = hit == inside && piece->id != id && isOpenLine(*piece);
      if (!isAmid) best = std::max(best, hit);
    }
    forEachWithin(version, *version.find(id), [&](const document::Node& part) {
      if (best == outside && !linesAround(version, part, place).empty()) best = inside;
    });
  }
  return best;
}

std::vector<com::Row> coVGShape::matrixRows() {
  using S = coVGShape;
  using com::method;
  using com::property;
  constexpr auto matrix = "D11, D12, D21, D22, TX, TY";
  return {
      property("RotationAngle", &S::rotationAngle, &S::setRotationAngle),
      property("TransformScaleX", &S::scaleX),
      property("TransformScaleY", &S::scaleY),
      property("TransformSkewAngle", &S::skewAngle),
      method("GetMatrix", &S::getMatrix, matrix),
      method("SetMatrix", &S::setMatrix, matrix),
      method("TransformMatrix", &S::transformMatrix, matrix),
      method("TransformAroundPoint", &S::transformAbout, "D11, D12, D21, D22, CenterX, CenterY"),
      property("UntransformedWidth", &S::untransformedWidth),
      property("UntransformedHeight", &S::untransformedHeight),
      method("FitToBox", &S::fitInto, "X, Y, Width, Height, KeepAspect=True, ReferencePoint=9"),
      method("SetBoundingBox", &S::setBoundingBox, "X, Y, Width, Height"),
      method("HitTestPoint", &S::hitTest, "X, Y, Tolerance=-1"),
  };
}
