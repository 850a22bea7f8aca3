/*
 * Turns finished drawings into objects of the document, each as one undoable step. A path becomes
 * a node in createCurve(), create() dresses it, and createAll() finds its place and leaves the
 * adding and selecting to addObjects(). shapeOf() only builds a node, which the caller still has
 * to add. A failure on the way comes back as a Result and skips the steps after it.
 */
#include "tools/base/Creation.h"

#include <cmath>

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/DocumentData.h"
#include "document/Dressing.h"
#include "document/PageTree.h"
#include "document/Step.h"
#include "document/operations/shapes/Parting.h"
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
  // The lambda moves the node into the draft, so it may run only once for each call.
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
    const std::function<Outcome<document::NodeId>(document::Draft&, const document::Spot&)>& add,
    document::Operation operation) {
  const auto put = [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
    // Asked of the draft itself, so that the place fits the version that the object is added to.
    const auto place = placeOfNewObjects(draft.version());
    if (!place) return place.result();
    const auto made = add(draft, document::Spot::frontOf(*place));
    if (!made) return made.result();
    return std::vector{*made};
  };
  return addObjects(*view.GetDocument(), operation, document::Selects::added, put).result();
}

Result part(CZozivorDoc& document, document::NodeId object,
            const std::vector<geometry::Path>& parts) {
  return document::part(document, object, parts, document::Selects::added).result();
}

document::Node shapeOf(document::PathType type, const document::Recipe& recipe,
                       const Matrix& placement) {
  document::Node node;
  node.pathType = type;
  // The outline comes from the recipe alone and the placement stays apart in the transformation,
  // so the measures in the recipe hold wherever the object is put.
  node.path = makePooled<geometry::Path>(document::outlineOf(recipe));
  node.transformation = placement;
  auto details = makePooled<document::Details>();
  details->recipe = makePooled<document::Recipe>(recipe);
  node.details = std::move(details);
  return node;
}

}  // namespace tools
