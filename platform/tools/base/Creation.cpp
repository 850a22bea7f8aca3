#include "tools/base/Creation.h"

#include <cmath>

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/CreatedObjects.h"
#include "document/DocumentData.h"
#include "document/Dressing.h"
#include "document/PageTree.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/PagePaths.h"
#include "fills/Outline.h"
#include "tools/base/Constraints.h"
#include "tools/base/Pointing.h"
#include "windows/CWinApp.h"

namespace tools {

WPrefsApp& preferences() {
  return DRAWGetAppInterface()->GetAppPrefs();
}

double constrainDegrees() {
  return toDegrees(preferences().GetConstrainAngle());
}

Point atSteps(Point from, const Pointer& to) {
  return constraints().Constrain(from, to);
}

Result create(CZozivorView& view, document::Node node) {
  document::dress(node, view.GetDocument()->version());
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

Result createAll(
    CZozivorView& view,
    const std::function<document::NodeId(document::Draft&, const document::Spot&)>& add,
    Result (*log)(const document::Subject&)) {
  CZozivorDoc& document = *view.GetDocument();
  document::NodeId id = document::noNode;
  const auto place = placeOfNewObjects(document.version());
  if (!place) return place.result();
  const Result added = document.edit([&](document::Draft& draft) {
    id = add(draft, document::Spot::frontOf(*place));
    return Result();
  });
  if (!added) return added;
  return SelectAndLogNewObject(document, document.handle(id), true, {}, log);
}

Result part(CZozivorDoc& document, document::NodeId object,
            const std::vector<geometry::Path>& parts) {
  std::vector<document::NodeId> made{object};
  const Result parted = document.edit([&](document::Draft& draft) {
    while (made.size() < parts.size()) {
      made.push_back(
          draft.copy(object, document::Spot::directlyInFrontOf(*draft.find(made.back()))));
    }
    for (std::size_t i = 0; i < parts.size(); ++i)
      document::setPathOnPage(draft, made[i], parts[i]);
    return Result();
  });
  if (!parted) return parted;
  std::ranges::reverse(made);
  selectOnly(document, made);
  return LogObjectReplace({document, document.handles(made)});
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
