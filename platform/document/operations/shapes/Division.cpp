#include "document/operations/shapes/Division.h"

#include "document/DocumentData.h"
#include "document/Making.h"
#include "document/MeasuringPlane.h"
#include "document/Succession.h"
#include "document/TransactionTable.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Dividing.h"
#include "names/texts/operations.h"

using document::Node;
using document::PathType;

namespace {

/// A rollover has no shape but those of its states.
bool isDivisible(const document::Version& version, const Node& node) {
  return node.treeNodeType == document::TreeNodeType::object &&
         document::shownStateOf(node) == document::MouseState::none &&
         document::canBeShaped(version, node) && node.pathType != PathType::bitmap &&
         node.pathType != PathType::artisticText && node.pathType != PathType::paragraphText;
}

}  // namespace

Outcome<document::Nodes> LogDivideIntoSegments(const document::Subject& objects,
                                               IDrawDivisionData data) {
  return document::make(objects, document::Operation::divide, data);
}

bool IsNodeDivisible(WNodeHandle node) {
  if (!node) return false;
  const document::Version& version = node.GetDocument()->version();
  return isDivisible(version, *version.find(node.GetStaticID()));
}

Matrix document::planeOfDivision(const Node& shape, const CDrawingProfile& profile,
                                 EDrawingPlane inUse) {
  return ownPlaneOf(shape, profile).value_or(profile.matrixOf(inUse));
}

namespace document::operations {

Result divide(Work& work, IDrawDivisionData& data) {
  std::vector<NodeId> made;
  for (const NodeId id : work.nodes) {
    if (!isDivisible(work.version(), work.node(id))) continue;
    // What was drawn on a plane has its true lengths there.
    const Matrix plane =
        planeOfDivision(work.node(id), work.version().data().drawingProfile, data.planeInUse);
    geometry::Path outline = pathOnPage(work.version(), work.node(id));
    outline.transform(plane.inverted());
    std::vector<geometry::Path> stretches = geometry::divided(outline, data.count, data.gap);
    if (stretches.empty()) return refused(texts::operationGapsTooLong);
    for (geometry::Path& stretch : stretches) stretch.transform(plane);
    if (data.combines) {
      for (std::size_t i = 1; i < stretches.size(); ++i) stretches.front().append(stretches[i]);
      stretches.resize(1);
    }
    std::vector<NodeId> parts;
    for (geometry::Path& stretch : stretches) {
      const NodeId behind = parts.empty() ? id : parts.back();
      parts.push_back(addLike(work.draft, id, behind, std::move(stretch)));
      keepArrowheads(work.draft, parts.back(), work.node(id));
      // A line holds nothing.
      if (const Node* contents = contentsOf(work.version(), work.node(parts.back())))
        work.draft.remove(contents->id);
    }
    if (data.deletesSources) {
      if (const Node* contents = contentsOf(work.version(), work.node(id))) {
        const Children objects = contents->children;
        objects.fromBack([&](NodeId object) {
          work.draft.move(object, Spot::directlyBehind(work.node(parts.front())));
        });
      }
      giveWay(work.draft, id, parts);
    } else {
      tellOnce(work.draft, id, parts);
    }
    made.insert(made.end(), parts.begin(), parts.end());
  }
  if (made.empty()) return refused(texts::operationNothingToDivide);
  work.result = data.groups ? std::vector{asOne(work.draft, made)} : made;
  return {};
}

}  // namespace document::operations
