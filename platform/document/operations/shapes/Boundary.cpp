#include "document/operations/shapes/Boundary.h"

#include "document/Dressing.h"
#include "document/EffectGroups.h"
#include "document/Log.h"
#include "document/Pick.h"
#include "document/Stacking.h"
#include "document/Succession.h"
#include "document/TransactionTable.h"
#include "document/operations/Containers.h"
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
  return hasPath(object) && object.pathType != PathType::bitmap && !isText(object) &&
         (bodyAround(version, object) || canBeShaped(version, object));
}

/// Whether it is a side of a body, or of a part of a machine, whose group has further ones. What
/// lies behind these isn't seen; flat shapes enclose an area also where they overlap.
bool isOfPart(const Version& version, const Node& object) {
  const auto groupAround = [&](const Node* node) {
    const Node* const parent = node ? version.parent(*node) : nullptr;
    return parent && parent->treeNodeType == TreeNodeType::group ? parent : nullptr;
  };
  return bodyAround(version, object) || groupAround(groupAround(&object));
}

/// Of a node the lines that were taken; what is no line stays, and so does what holds any.
/// True when nothing of it is left.
bool takeLines(Work& work, const Version& before, NodeId id, NodeId made) {
  const Node& node = *before.find(id);
  const auto isLine = [&](const Node* piece) { return isBorder(before, *piece); };
  if (node.treeNodeType == TreeNodeType::group) {
    const Children members = node.children;
    bool isTaken = true;
    members.fromBack(
        [&](NodeId member) { isTaken = takeLines(work, before, member, made) && isTaken; });
    if (!isTaken) return false;
  } else if (contentsOf(before, node) || !isFree(before, node, toChange | toJoinShapes) ||
             !std::ranges::all_of(piecesOf(before, {id}, {}), isLine)) {
    return false;
  }
  giveWay(work.draft, id, made, Succession::joined);
  return true;
}

}  // namespace

Result makeBoundary(Work& work, IDrawBoundaryData& data) {
  data.sources = work.document.handles(inStackingOrder(work.version(), work.given));
  const std::vector<NodeId> sources =
      inStackingOrder(work.version(), withBodies(work.version(), work.given));
  std::vector<geometry::Path> outlines;
  for (const Node* const object : piecesOf(work.version(), sources, toJoinShapes)) {
    if (!isBorder(work.version(), *object)) continue;
    // The outline of what hides them runs around the place, too.
    if (isOfPart(work.version(), *object) && covers(work.version(), *object, data.place))
      outlines.clear();
    outlines.push_back(pathOnPage(work.version(), *object));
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
  const std::vector<NodeId> fromFront(sources.rbegin(), sources.rend());
  const Node& beside = whole(placeOfWhole(work.version(), data.isInFront ? sources : fromFront));
  const NodeId made =
      work.draft.add(std::move(boundary), data.isInFront ? Spot::directlyInFrontOf(beside)
                                                         : Spot::directlyBehind(beside));
  data.result = work.document.handle(made);
  data.hasLockedSources = work.nodes.size() < data.sources.size();
  if (data.deletesSources) {
    const Version before = work.version();
    for (const NodeId id : work.nodes) takeLines(work, before, id, made);
    work.result = {made};
  }
  work.nodes = {made};
  return appearNow(work);
}

}  // namespace document::operations

bool IsNodeUsableForBoundary(WNodeHandle node) {
  if (!node) return false;
  const document::Version& version = node.GetDocument()->version();
  return std::ranges::any_of(piecesOf(version, {node.GetStaticID()}, {}),
                             [&](const document::Node* object) {
                               return document::operations::isBorder(version, *object);
                             });
}
