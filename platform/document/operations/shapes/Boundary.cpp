#include "document/operations/shapes/Boundary.h"

#include "document/Dressing.h"
#include "document/Log.h"
#include "document/Stacking.h"
#include "document/Succession.h"
#include "document/TransactionTable.h"
#include "document/operations/Properties.h"
#include "document/operations/TimeLines.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Regions.h"
#include "names/texts/operations.h"

Outcome<WNodeHandle> LogBoundary(const document::Subject& objects, Point place, bool isInFront,
                                 bool deletesSources) {
  IDrawBoundaryData data{place, isInFront, deletesSources, {}};
  const Result logged = document::log(objects, document::Operation::drawBoundary, data);
  return logged ? Outcome<WNodeHandle>(data.result) : Outcome<WNodeHandle>(logged);
}

namespace document::operations {

namespace {

/// Lines that miss another one by no more than this meet it.
constexpr double gap = 0.5 * unitsPerMillimetre;

bool isBorder(const Version& version, const Node& object) {
  return canBeShaped(version, object) && object.pathType != PathType::bitmap &&
         object.pathType != PathType::artisticText && object.pathType != PathType::paragraphText;
}

}  // namespace

Result makeBoundary(Work& work, IDrawBoundaryData& data) {
  const std::vector<NodeId> sources = inStackingOrder(work.version(), work.given);
  data.sources = work.document.handles(sources);
  std::vector<geometry::Path> outlines;
  for (const NodeId id : objectsBelow(work.version(), sources)) {
    const Node& object = work.node(id);
    if (isBorder(work.version(), object)) outlines.push_back(pathOnPage(work.version(), object));
  }
  Node boundary;
  boundary.pathType = PathType::curve;
  auto region = geometry::regionAround(outlines, data.place, gap);
  if (region.isEmpty()) return refused(texts::operationNoRegion);
  boundary.path = std::make_shared<const geometry::Path>(std::move(region));
  dress(boundary, work.version());
  // Not in one of them: it would go with that.
  const auto whole = [&](NodeId source) -> const Node& {
    const Node* outermost = &work.node(source);
    for (const Node* each = outermost; each; each = work.version().parent(*each))
      if (std::ranges::count(sources, each->id) > 0) outermost = each;
    return *outermost;
  };
  const NodeId made = work.draft.add(std::move(boundary),
                                     data.isInFront ? Spot::directlyInFrontOf(whole(sources.back()))
                                                    : Spot::directlyBehind(whole(sources.front())));
  data.result = work.document.handle(made);
  data.hasLockedSources = work.nodes.size() < sources.size();
  if (data.deletesSources) {
    for (const NodeId id : work.nodes) giveWay(work.draft, id, made, Succession::joined);
    work.result = {made};
  }
  work.nodes = {made};
  return appearNow(work);
}

}  // namespace document::operations

bool IsNodeUsableForBoundary(WNodeHandle node) {
  if (!node) return false;
  const document::Version& version = node.GetDocument()->version();
  return std::ranges::any_of(document::objectsBelow(version, {node.GetStaticID()}),
                             [&](document::NodeId id) {
                               return document::operations::isBorder(version, *version.find(id));
                             });
}
