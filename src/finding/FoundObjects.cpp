#include "module/finding/FoundObjects.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/Reach.h"
#include "effects/lens/Lens.h"
#include "module/selection/NodeTests.h"

using document::Bar;
using document::Node;
using document::NodeId;
using document::PathType;
using document::Version;

namespace finding {

namespace {

/// What a frozen lens keeps is only its picture.
void leaveOutFrozen(const Version& version, std::vector<const Node*>& nodes) {
  const Node* frozen = nullptr;
  std::erase_if(nodes, [&](const Node* node) {
    if (frozen && version.isWithin(*node, frozen->id)) return true;
    const bool isFrozen = effects::isFrozenLens(*node) || effects::isFrozenTransparency(*node);
    frozen = isFrozen ? node : nullptr;
    return false;
  });
}

/// The frontmost first. A dimension is one object, and guidelines are none.
std::vector<const Node*> searchedIn(const Version& version, const std::vector<NodeId>& nodes) {
  std::vector<const Node*> objects = everythingIn(version, nodes);
  leaveOutFrozen(version, objects);
  std::erase_if(objects, [&](const Node* node) {
    return node->pathType == PathType::guideline || !isFree(version, *node, {Bar::figure});
  });
  std::ranges::reverse(objects);
  return objects;
}

/// Those that nobody can work on now are only counted.
void add(const Version& version, const Node& node, FoundObjects& found) {
  const Node* const seen = selection::seenAs(version, node);
  // A symbol that was never placed.
  if (!seen) return;
  const document::Bars bars = barsOf(version, *seen);
  if (bars.has(Bar::outside)) {
    ++found.outsideContainer;
  } else if (bars.hasAny({Bar::hiddenLayer, Bar::lockedLayer, Bar::otherLayer})) {
    ++found.onClosedLayers;
  } else if (bars.has(Bar::hidden) || !isFree(version, node, {Bar::hidden})) {
    ++found.hidden;
  } else {
    found.objects.push_back(node.id);
  }
}

}  // namespace

FoundObjects GatherFoundObjects(const Version& version, const ObjectTest& test,
                                const std::vector<NodeId>* within) {
  FoundObjects found;
  const auto look = [&](const std::vector<NodeId>& nodes) {
    for (const Node* const node : searchedIn(version, nodes))
      if (test(*node)) add(version, *node, found);
  };
  if (within) {
    // Who clicks what an effect has made means what it is made from.
    look(nodesMeant(version, *within, {}, document::Partners::controls));
  } else {
    for (const Node* const page : version.pages()) look({page->id});
    look({document::masterRoot});
    look({document::symbolRoot});
  }
  return found;
}

Version withOpenContainers(const Version& version, std::size_t count) {
  if (version.data().openContainers.size() <= count) return version;
  document::Draft draft(version);
  draft.data().openContainers.resize(count);
  return draft.version();
}

}  // namespace finding
