#include "document/Clones.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "document/Bends.h"
#include "document/ColourMasks.h"
#include "document/MeasuringPlane.h"
#include "document/NumberedProperties.h"
#include "document/Recipe.h"
#include "document/TextFrames.h"
#include "fills/Lens.h"
#include "fills/Outline.h"

namespace document {

namespace {

template <class Value>
bool isSame(const std::shared_ptr<const Value>& a, const std::shared_ptr<const Value>& b) {
  return a == b || (a && b && *a == *b);
}

/// Hidden colours are a part of their own.
bool hasSamePicture(const Details& a, const Details& b) {
  if (a.image == b.image) return true;
  return a.image && b.image && a.image->row(0) == b.image->row(0) &&
         a.image->palette() == b.image->palette();
}

bool hasSameShape(const Node& a, const Node& b) {
  static const Details none;
  const Details& first = a.details ? *a.details : none;
  const Details& second = b.details ? *b.details : none;
  return isSame(a.path, b.path) && !first.bends == !second.bends &&
         isSame(first.recipe, second.recipe) && hasSamePicture(first, second) &&
         first.story == second.story;
}

/// Whether a path has just been made of what bends had left of the object. It keeps the coordinates
/// of the bent one.
bool isMadeOfBent(const Draft& draft, const Node& object) {
  const Node* const before = draft.before().find(object.id);
  const Bends* const bends = before && before->details ? before->details->bends.get() : nullptr;
  return bends && !object.details->bends && !isText(object) && object.path != bends->source;
}

/// Where the master's path lies for a clone that takes it: the master may have been bent since, and
/// its path have other coordinates than before.
Matrix placeBeside(const Draft& draft, const Node& clone, const Node& master) {
  if (isMadeOfBent(draft, master)) return clone.transformation;
  const Matrix old = frameOfBends(clone), now = frameOfBends(master);
  if (now == old || !now.isInvertible()) return clone.transformation;
  const Matrix place = then(then(now.inverted(), old), clone.transformation);
  const Matrix& turn = master.transformation;
  constexpr double exact = 1e-9;
  const bool isAlike = std::abs(place.a - turn.a) < exact && std::abs(place.b - turn.b) < exact &&
                       std::abs(place.d - turn.d) < exact && std::abs(place.e - turn.e) < exact;
  return isAlike ? Matrix{turn.a, turn.b, place.c, turn.d, turn.e, place.f} : place;
}

bool isTurnedAlike(const Matrix& a, const Matrix& b) {
  return a.a == b.a && a.b == b.b && a.d == b.d && a.e == b.e;
}

void linkToMaster(Draft& draft, NodeId clone, NodeId master) {
  draft.link(clone, {{LinkRole::master, master}});
  std::vector<NodeId> clones;
  std::vector<NodeId> masters;
  draft.find(clone)->children.fromBack([&](NodeId id) { clones.push_back(id); });
  draft.find(master)->children.fromBack([&](NodeId id) { masters.push_back(id); });
  for (std::size_t i = 0; i < clones.size(); ++i) linkToMaster(draft, clones[i], masters[i]);
}

/// Whether a node is made from another one: contains it, or a clone of what contains it.
bool isMadeFrom(const Draft& draft, NodeId node, NodeId other, std::unordered_set<NodeId>& seen) {
  if (node == other) return true;
  if (node == noNode || !seen.insert(node).second) return false;
  const Node& here = *draft.find(node);
  bool isMade =
      here.details && isMadeFrom(draft, here.details->links.find(LinkRole::master), other, seen);
  here.children.fromBack([&](NodeId id) { isMade = isMade || isMadeFrom(draft, id, other, seen); });
  return isMade;
}

/// Members that were added to the master group or taken out of it.
void rebuildMembers(Draft& draft, NodeId clone, NodeId master) {
  std::vector<NodeId> masters;
  std::vector<NodeId> clones;
  std::vector<NodeId> mastersOfClones;
  draft.find(master)->children.fromBack([&](NodeId id) { masters.push_back(id); });
  draft.find(clone)->children.fromBack([&](NodeId id) {
    const Node& member = *draft.find(id);
    clones.push_back(id);
    mastersOfClones.push_back(member.details ? member.details->links.find(LinkRole::master)
                                             : noNode);
  });
  if (masters == mastersOfClones) return;
  // A clone that was put into its own master would grow without end, and one into which its master
  // was put would be replaced together with that.
  std::unordered_set<NodeId> seen;
  if (draft.version().isWithin(*draft.find(master), clone) ||
      isMadeFrom(draft, master, clone, seen)) {
    draft.link(clone, {});
    return;
  }

  const RealPoint from = draft.version().box(*draft.find(master)).centre();
  const RealPoint to = draft.version().box(*draft.find(clone)).centre();
  const Point offset = rounded(to - from);
  for (const NodeId id : clones) draft.remove(id);
  for (const NodeId id : masters) {
    const NodeId member = addClone(draft, id, Spot::frontOf(clone));
    draft.shift(member, offset.x, offset.y);
  }
}

}  // namespace

NodeId masterOf(const Node& node) {
  return node.details ? node.details->links.find(LinkRole::master) : noNode;
}

std::vector<NodeId> clonesOf(const Version& version, const Node& master) {
  if (!master.details) return {};
  std::vector<NodeId> clones = master.details->links.followers;
  std::erase_if(clones, [&](NodeId id) { return masterOf(*version.find(id)) != master.id; });
  return clones;
}

bool canBeCloned(const Version& version, const Node& node) {
  constexpr PathType never[] = {PathType::paragraphText, PathType::embedded, PathType::guideline,
                                PathType::object3D};
  if (masterOf(node) != noNode || std::ranges::count(never, node.pathType) > 0) return false;
  bool holdsControl = false;
  if (node.treeNodeType == TreeNodeType::group) {
    version.forEachChild(node, [&](const Node& member) {
      if (!member.details) return;
      for (const NodeId follower : member.details->links.followers) {
        holdsControl |= version.find(follower)->details->links.find(LinkRole::control) == member.id;
      }
    });
  }
  return !holdsControl;
}

NodeId addClone(Draft& draft, NodeId master, const Spot& spot) {
  const NodeId clone = draft.copy(master, spot);
  linkToMaster(draft, clone, master);
  return clone;
}

OwnOfClone ownOfClone(const Node& before, const Node& after, const Node& master) {
  OwnOfClone own = after.details->links.own;
  own.fill |= !isSame(before.fill, after.fill) && !isSame(after.fill, master.fill);
  own.outline |= !isSame(before.outline, after.outline) && !isSame(after.outline, master.outline);
  own.shape |= !hasSameShape(before, after) && !hasSameShape(after, master);
  own.transformation |= !isTurnedAlike(before.transformation, after.transformation) &&
                        !isTurnedAlike(after.transformation, master.transformation);
  own.colourMask |= !hasSameColourMask(before, after) && !hasSameColourMask(after, master);
  return own;
}

void rebuildClone(Draft& draft, NodeId clone) {
  const Node* now = draft.find(clone);
  const Node* master = draft.find(now->details->links.find(LinkRole::master));
  if (!master) {
    draft.link(clone, {});
    return;
  }
  if (master->treeNodeType != TreeNodeType::object) {
    rebuildMembers(draft, clone, master->id);
    return;
  }
  const OwnOfClone own = now->details->links.own;
  const bool takesShape = !own.shape && !hasSameShape(*now, *master);
  const bool takesFill = !own.fill && !isSame(now->fill, master->fill);
  const bool takesOutline = !own.outline && !isSame(now->outline, master->outline);
  const bool takesMask = !own.colourMask && !hasSameColourMask(*now, *master);
  const Matrix place = takesShape ? placeBeside(draft, *now, *master) : now->transformation;
  const bool takesTurn = !own.transformation && !isTurnedAlike(place, master->transformation);
  if (!takesShape && !takesFill && !takesOutline && !takesTurn && !takesMask) return;

  const Node source = *master;
  const RealPoint centre = draft.version().box(*now).centre();
  const auto mask = colourMaskOf(own.colourMask ? *now : source);
  // All at once: a bent object is bent anew when only its path or only its bends are others.
  draft.change(clone, [&](Node& node) {
    auto details = std::make_shared<Details>(*node.details);
    if (takesShape && source.details) {
      details->recipe = source.details->recipe;
      details->bends = source.details->bends;
      details->image = source.details->image;
      details->imageBox = source.details->imageBox;
      setTextProperty(*details, colourMaskProperty,
                      propertyOf<std::string>(source, colourMaskProperty));
    }
    if (details->image && (takesMask || (takesShape && own.colourMask))) {
      // Without memory for it the picture is seen whole.
      (void)setColourMask(*details, mask, *colour::Conversion::plain());
    }
    node.details = std::move(details);
    if (takesShape) node.path = source.path;
    if (takesFill) node.fill = source.fill;
    if (takesOutline) node.outline = source.outline;
    node.transformation = place;
    if (takesTurn) {
      node.transformation = source.transformation;
      node.transformation.c = place.c;
      node.transformation.f = place.f;
    }
  });
  if (takesShape && source.details && source.details->story) {
    setStory(draft, clone, source.details->story);
  }
  if (takesTurn) {
    const Point back = rounded(centre - draft.version().box(*draft.find(clone)).centre());
    draft.shift(clone, back.x, back.y);
  }
}

}  // namespace document
