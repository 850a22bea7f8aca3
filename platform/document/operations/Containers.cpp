#include "document/operations/Containers.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/LinkPlaces.h"
#include "document/Making.h"
#include "document/NumberedProperties.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/Succession.h"
#include "document/TransactionTable.h"
#include "document/operations/Objects.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Symbols.h"
#include "document/operations/TimeLines.h"
#include "document/operations/shapes/Ties.h"
#include "geometry/Path.h"
#include "names/texts/operations.h"

using document::Subject;

Result LogInsetraPlaceInside(const Subject& objects, WNodeHandle container, bool centres) {
  IDrawInsetraPlaceInsideData data{container, centres};
  return document::log(objects, document::Operation::placeInContainer, data);
}

Outcome<document::Nodes> LogInsetraExtract(const Subject& document, WNodeHandle container) {
  IDrawInsetraExtractData data{container};
  return document::make(document, document::Operation::takeOutContents, data);
}

Result LogInsetraStartEdit(const Subject& document, WNodeHandle container) {
  IDrawInsetraEditData data{container};
  return document::log(document, document::Operation::editContents, data);
}

Result LogInsetraStopEdit(const Subject& document) {
  IDrawInsetraEditData data;
  return document::log(document, document::Operation::finishContents, data);
}

int depthInContainers(const ZAdadTransDoc& document) {
  return int(document.version().data().openContainers.size()) - 1;
}

bool contentsFollow(WNodeHandle container) {
  if (!container) return false;
  return takesChildrenAlong(*container.GetDocument()->version().find(container.GetStaticID()));
}

Result setContentsFollow(const Subject& containers, bool follows) {
  const auto set = [follows](document::Draft& draft, document::NodeId id) {
    draft.changeDetails(id, [follows](document::Details& details) {
      details.properties.erase(document::contentsStayProperty);
      if (!follows) details.properties[document::contentsStayProperty] = std::int64_t(1);
    });
  };
  return document::changeEach(containers, document::Operation::replaceObject, set);
}

namespace document {

bool canHoldObjects(const Node& node) {
  return node.treeNodeType == TreeNodeType::object && node.path && !node.path->isEmpty() &&
         node.pathType != PathType::guideline && node.pathType != PathType::bitmap;
}

const Node* contentsOf(const Version& version, const Node& node) {
  if (node.treeNodeType != TreeNodeType::object) return nullptr;
  return version.find(node.children.front());
}

bool takesChildrenAlong(const Node& node) {
  return !node.details || !node.details->properties.contains(contentsStayProperty);
}

const Node* containerOf(const Version& version, const Node& node) {
  const Node* container = version.parent(node);
  while (container && container->treeNodeType != TreeNodeType::object &&
         container->treeNodeType != TreeNodeType::symbolInstance) {
    container = version.parent(*container);
  }
  return container;
}

void closeContainer(Draft& draft) {
  const NodeId id = draft.version().data().openContainers.back();
  draft.data().openContainers.pop_back();
  const Node& node = *draft.find(id);
  const Node* const contents = groupInside(draft.version(), node);
  if (node.details && node.details->properties.contains(onlyForEditingProperty)) {
    draft.remove(id);
  } else if (contents && contents->children.isEmpty()) {
    draft.remove(contents->id);
  } else if (shownStateOf(node) != MouseState::none) {
    finishRollover(draft, id);
  }
}

namespace operations {

namespace {

/// The group for what lies in a container, which is made when there is none.
NodeId openContents(Draft& draft, NodeId container) {
  const Node& node = *draft.find(container);
  if (const MouseState shown = shownStateOf(node); shown != MouseState::none) {
    if (!stateOf(draft.version(), node, shown)) showState(draft, container, shown);
    return stateOf(draft.version(), *draft.find(container), shown)->id;
  }
  if (const Node* present = groupInside(draft.version(), node)) return present->id;
  Node group;
  group.treeNodeType = TreeNodeType::group;
  return draft.add(std::move(group), Spot::frontOf(container));
}

}  // namespace

namespace {

/// A group holds objects in each of its shapes that are still empty.
void addHolders(const Version& version, const Node& node, std::vector<NodeId>& holders) {
  if (node.treeNodeType == TreeNodeType::group) {
    version.forEachChild(node, [&](const Node& member) { addHolders(version, member, holders); });
  } else if (canHoldObjects(node) && !contentsOf(version, node)) {
    holders.push_back(node.id);
  }
}

std::vector<NodeId> holdersOf(const Version& version, const Node& container) {
  if (canHoldObjects(container)) return {container.id};
  std::vector<NodeId> holders;
  addHolders(version, container, holders);
  return holders;
}

void centreIn(Draft& draft, const std::vector<NodeId>& objects, const Rect& frame) {
  Rect box;
  for (const NodeId object : objects) box.include(draft.version().box(*draft.find(object)));
  const Point offset = rounded(frame.centre() - box.centre());
  for (const NodeId object : objects) draft.shift(object, offset.x, offset.y);
}

/// What lies in a shape is seen on the top of the body that was pulled up from it, and stays there.
void takeAlong(Draft& draft, const std::vector<NodeId>& objects, const Matrix& way) {
  if (way.isIdentity()) return;
  for (const NodeId object : objects) draft.transform(object, way);
}

}  // namespace

Result placeInside(Work& work, IDrawInsetraPlaceInsideData& data) {
  const Node* container = work.find(data.container);
  if (!container || work.isMoving(*container) || !isFree(work.version(), *container, toChange)) {
    return refused(texts::operationNoContainer);
  }
  work.nodes = nodesMeant(work.version(), work.nodes, work.bars, Partners::together);
  // Its own words can lie in it, too.
  std::erase_if(work.nodes,
                [&](NodeId id) { return &sourceOf(work.version(), work.node(id)) == container; });
  std::vector<NodeId> holders = holdersOf(work.version(), *container);
  // A member of the group that is to come inside can't hold itself.
  std::erase_if(holders, [&work](NodeId id) {
    return work.isMoving(work.node(id)) || !isFree(work.version(), work.node(id), toChange);
  });
  if (holders.empty()) return refused(texts::operationNoContainer);
  const NodeId id = container->id;
  const Matrix way = wayToSight(work.version(), *container);
  const std::vector<NodeId> objects = work.stacked();
  for (const NodeId holder : holders) {
    // Each shape of a group shows them in its own middle.
    if (data.centres)
      centreIn(work.draft, objects, way.mapBox(work.version().box(work.node(holder))));
    const Spot inside = Spot::frontOf(openContents(work.draft, holder));
    if (holder != holders.back()) {
      const std::vector<NodeId> copies =
          work.draft.copy(objects, [&inside](const Node&) { return inside; });
      forgetBookmarks(work.draft, copies);
      takeAlong(work.draft, copies, way.inverted());
      continue;
    }
    const auto moveInside = [&] {
      for (const NodeId object : objects) {
        work.draft.move(object, inside);
        settleTimes(work.draft, object);
      }
      takeAlong(work.draft, objects, way.inverted());
    };
    if (way.isIdentity()) {
      moveInside();
      continue;
    }
    // Lines that are tied to them follow them into the middle first.
    if (data.centres) work.draft.beginNextStep();
    tieAnew(work.draft, linesOn(work.version(), objects), {}, moveInside, [&](NodeId object) {
      const NodeId image = imageOnTop(work.version(), work.node(object));
      return image == noNode ? object : image;
    });
  }
  work.result = std::vector{id};
  return {};
}

Result extract(Work& work, IDrawInsetraExtractData& data) {
  const Node* container = work.find(data.container);
  const Node* contents = container ? contentsOf(work.version(), *container) : nullptr;
  if (!contents || !isFree(work.version(), *container, toChange)) {
    return refused(texts::operationNoContainer);
  }
  if (shownStateOf(*container) != MouseState::none) {
    work.nodes = {container->id};
    IDrawROStateData apart{.change = IDrawROStateData::Change::breakApart};
    const Result done = changeRollover(work, apart);
    if (done) work.nodes = *work.result;
    return done;
  }
  const NodeId id = container->id;
  const NodeId group = contents->id;
  std::vector<NodeId> objects;
  contents->children.fromFront([&](NodeId object) { objects.push_back(object); });
  const auto takeOut = [&] {
    takeAlong(work.draft, objects, wayToSight(work.version(), work.node(id)));
    stayClear(work.draft, id, objects);
    for (const NodeId object : objects) {
      takeTimesAlong(work.draft, object, id);
      work.draft.move(object, Spot::directlyInFrontOf(work.node(id)));
    }
    work.draft.remove(group);
  };
  const Version before = work.version();
  const Node* const body = pulledUpFrom(before, *before.find(id));
  const std::vector<NodeId> lines =
      body ? linesOn(before, partsOf(before, lidOf(before, *body)->id)) : std::vector<NodeId>();
  tieAnew(work.draft, lines, {}, takeOut, [&](NodeId piece) {
    const NodeId model = modelOf(before, piece);
    return before.isWithin(*before.find(model), group) ? model : piece;
  });
  work.nodes = objects;
  work.result = std::move(objects);
  return {};
}

Result startEditing(Work& work, IDrawInsetraEditData& data) {
  const auto& open = work.version().data().openContainers;
  const Node* container = work.find(data.container);
  const bool isSymbol = container && work.version().find(definitionOf(*container)) &&
                        container->transformation.isInvertible();
  // What lies in a closed symbol is edited with that. A lock keeps the container, and not what it
  // holds.
  if (!container || !(isSymbol || contentsOf(work.version(), *container)) ||
      !isFree(work.version(), *container, {Bar::copy}) || open.size() == mostOpenContainers ||
      (!open.empty() && containerOf(work.version(), *container) != work.draft.find(open.back()))) {
    return refused(texts::operationNoContainer);
  }
  const NodeId id = container->id;
  openContents(work.draft, id);
  work.draft.data().openContainers.push_back(id);
  work.result.emplace();
  return {};
}

Result stopEditing(Work& work, IDrawInsetraEditData& data) {
  if (work.version().data().openContainers.empty()) return refused(texts::operationNoContainer);
  const NodeId id = work.version().data().openContainers.back();
  const Node* contents = groupInside(work.version(), work.node(id));
  const bool isSymbol = work.node(id).treeNodeType == TreeNodeType::symbolInstance;
  if (isSymbol && contents && contents->children.isEmpty()) {
    return refused(texts::operationEmptySymbol);
  }
  data.container = work.document.handle(id);
  const NodeId definition = isSymbol ? definitionOf(work.node(id)) : noNode;
  if (definition != noNode) {
    work.draft.changeDetails(definition, [](Details& details) {
      details.properties[symbolTimeProperty] = secondsNow();
    });
  }
  closeContainer(work.draft);
  work.result = work.draft.find(id) ? std::vector{id} : std::vector<NodeId>();
  return {};
}

}  // namespace operations

}  // namespace document
