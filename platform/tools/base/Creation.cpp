#include "tools/base/Creation.h"

#include <cmath>
#include <numbers>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/PageTree.h"
#include "document/operations/Objects.h"
#include "fills/Outline.h"
#include "windows/CWinApp.h"

namespace tools {

Point atSteps(Point from, const Pointer& to) {
  if (!to.control) return to.place;
  constexpr double step = std::numbers::pi / 12;
  const RealPoint way = to.plane.inverted().mapVector(RealPoint(to.place) - RealPoint(from));
  const double angle = std::round(std::atan2(way.y, way.x) / step) * step;
  const RealPoint direction{std::cos(angle), std::sin(angle)};
  return rounded(RealPoint(from) + to.plane.mapVector(direction * dot(way, direction)));
}

Result create(CZozivorView& view, document::Node node) {
  if (!node.outline) node.outline = std::make_shared<fills::Outline>();
  return createAll(view, [&](document::Draft& draft, const document::Spot& spot) {
    return draft.add(std::move(node), spot);
  });
}

Result createCurve(CZozivorView& view, geometry::Path path) {
  document::Node node;
  node.pathType = document::PathType::curve;
  node.path = std::make_shared<geometry::Path>(std::move(path));
  return create(view, std::move(node));
}

void report(const Result& result) {
  // Who has stopped something himself knows it.
  if (!result && result.systemError() != ECANCELED) AfxMessageBox(result.reason(), MB_OK | MB_ICONEXCLAMATION);
}

Result createAll(
    CZozivorView& view,
    const std::function<document::NodeId(document::Draft&, const document::Spot&)>& add) {
  CZozivorDoc& document = *view.GetDocument();
  document::NodeId id = document::noNode;
  const Result added = document.edit([&](document::Draft& draft) {
    id = add(draft, document::Spot::frontOf(placeOfNewObjects(draft.version())));
    return Result();
  });
  if (!added) return added;
  const WNodeHandle made = document.handle(id);
  document.TreeMgr()->ClearSel();
  document.TreeMgr()->SelectNode(made);
  return LogObjectCreate({document, {made}});
}

document::Node shapeOf(document::PathType type, const document::Recipe& recipe,
                       const Matrix& placement) {
  document::Node node;
  node.pathType = type;
  node.path = std::make_shared<geometry::Path>(document::outlineOf(recipe));
  node.transformation = placement;
  auto details = std::make_shared<document::Details>();
  details->recipe = std::make_shared<document::Recipe>(recipe);
  node.details = std::move(details);
  return node;
}

}  // namespace tools
