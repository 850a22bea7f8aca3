/*
 * Lets macros walk and rearrange the tree of a drawing. A node object holds an id and, once it is
 * unlinked or made as a backup, a snapshot of the version in which that id is to be looked up;
 * reading goes through version(), which picks the snapshot or the live drawing. Insertions and
 * moves end in put(), which moves a live node together with its effects, or copies one from a
 * snapshot back into the drawing and then ties the object to the copy. The manager and the
 * document hand out such objects and handle selection and groups.
 */
#include "module/automation/TreeNodes.h"

#include <map>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Insertion.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/operations/Arranging.h"
#include "document/operations/Objects.h"
#include "module/automation/coVGDocument.h"
#include "module/automation/coVGLayer.h"
#include "module/automation/coVGShapeRange.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"
#include "names/texts/operations.h"

using document::Draft;
using document::Node;
using document::NodeId;
using document::noNode;
using document::Spot;
using document::TreeNodeType;

namespace {

[[noreturn]] void failAsOtherKind() {
  com::fail(E_NOINTERFACE, texts::automationWrongKind);
}

/// Objects that effects make, and those of symbols, stay where they are.
bool canTakeObjects(const document::Version& version, const Node& node) {
  // A layer passes even when it is locked, since put() tests that by itself. A group has to be
  // free to change, with the holder bar left out of the test.
  return node.treeNodeType == TreeNodeType::layer ||
         (node.treeNodeType == TreeNodeType::group &&
          isFree(version, node, document::toChange - document::Bars{document::Bar::holder}));
}
bool isOnLockedLayer(const document::Version& version, const Node& node) {
  const Node* const layer = layerInUse(version, node);
  // Without a layer nothing counts as locked.
  return layer && layer->flags.isLockedItself;
}

/// Brings nodes back from an earlier state of the drawing, tied to all that they were tied to and
/// that is there now.
class Return {
 public:
  // Keeps references only, so the draft and the earlier version must outlive it.
  Return(Draft& draft, const document::Version& from) : draft_(draft), from_(from) {}

  NodeId putBack(const Node& top, const Spot& spot) {
    // The node itself comes first, which is why copies.front() is the result and the last loop
    // starts at 1.
    std::vector<NodeId> nodes = {top.id};
    for (const NodeId effect : effectsOn(from_, top))
      if (comesAlong(effect, top.id)) nodes.push_back(effect);
    const std::vector<NodeId> copies =
        draft_.copyFrom(from_, nodes, [&](const Node&) { return spot; });
    // All pairs of original and copy must be known before the first link is tied, as one copy may
    // link to another.
    for (std::size_t i = 0; i < nodes.size(); ++i) match(*from_.find(nodes[i]), copies[i]);
    for (const auto& [original, copy] : copyOf_) tie(*from_.find(original), copy);
    // The effects were copied to the same spot as the node. With their links tied they can go to
    // where they belong beside their controls.
    for (std::size_t i = 1; i < copies.size(); ++i)
      draft_.move(copies[i], spotOfEffect(draft_.version(), *draft_.find(copies[i])));
    return copies.front();
  }

 private:
  /// An effect that has gone with the node, and all else that it is made from is there.
  bool comesAlong(NodeId effect, NodeId top) const {
    const std::vector<NodeId> controls = controlsOf(*from_.find(effect));
    // An effect of this node alone always comes. One with several controls comes only if it is
    // gone itself and the others are still there: a blend of A and B returns with A while B is in
    // the drawing, but not when B has gone too.
    return controls.size() == 1 ||
           (!draft_.find(effect) && std::ranges::all_of(controls, [&](NodeId control) {
             return control == top || draft_.find(control);
           }));
  }
  void match(const Node& original, NodeId copy) {
    // Walks both trees side by side and pairs children by position, so the copy must have the same
    // children in the same order as the original.
    copyOf_.emplace(original.id, copy);
    std::vector<NodeId> inside;
    draft_.version().forEachChild(*draft_.find(copy),
                                  [&](const Node& child) { inside.push_back(child.id); });
    std::size_t next = 0;
    from_.forEachChild(original, [&](const Node& child) { match(child, inside[next++]); });
  }
  void tie(const Node& original, NodeId copy) {
    // An effect is made from its control once: that of a copy stays apart.
    if (!original.details || (isEffectGroup(original) && draft_.find(original.id))) return;
    // A copied node stands for its original even where the original still exists, as with a
    // backup. Other nodes keep their id while they are in the drawing, and what is gone becomes
    // noNode.
    const auto now = [&](NodeId id) {
      const auto found = copyOf_.find(id);
      return found != copyOf_.end() ? found->second : draft_.find(id) ? id : noNode;
    };
    std::vector<document::Link> links = original.details->links.to;
    // A lost target leaves an empty link instead of being taken out, so the later links keep their
    // positions.
    for (document::Link& link : links) link.node = now(link.node);
    draft_.link(copy, std::move(links));
    // Followers that were copied too get their links from their own turn in putBack(); here only
    // those that stayed in the drawing are mended.
    for (const NodeId id : original.details->links.followers) {
      if (!copyOf_.contains(id) && draft_.find(id)) tieAgain(id, original.id, copy);
    }
  }
  /// What has stayed without it, such as a dimension.
  void tieAgain(NodeId follower, NodeId original, NodeId copy) {
    const std::vector<document::Link>& before = from_.find(follower)->details->links.to;
    std::vector<document::Link> links = draft_.find(follower)->details->links.to;
    // Links are compared by position, which means nothing if their number has changed since.
    if (links.size() != before.size()) return;
    // Only a link that is empty now and led to the original before is filled. A follower that had
    // A and B and now has none and B gets the copy of A and B; a link that has been tied elsewhere
    // since is left alone.
    for (std::size_t i = 0; i < links.size(); ++i)
      if (links[i].node == noNode && before[i].node == original) links[i].node = copy;
    draft_.link(follower, std::move(links));
  }

  Draft& draft_;
  // The state in which the originals are looked up. It is never changed.
  const document::Version& from_;
  // From the id of each original, children included, to that of its copy.
  std::map<NodeId, NodeId> copyOf_;
};

/// All that makes it look as it does.
void takeLook(Draft& draft, NodeId id, const Node& from) {
  draft.change(id, [&](Node& node) {
    // A fresh copy, because the details are held by a shared pointer and the source goes on using
    // its own.
    auto details =
        std::make_shared<document::Details>(from.details ? *from.details : document::Details());
    // Links belong to the node's place among the others and not to its look, so it keeps those it
    // had.
    details->links = node.details ? node.details->links : document::Links();
    node.details = std::move(details);
    node.pathType = from.pathType;
    node.transformation = from.transformation;
    node.path = from.path;
    node.fill = from.fill;
    node.outline = from.outline;
  });
}
/// What others rule keeps its form from them, and what follows a text needs one.
bool canSwap(const Node& a, const Node& b) {
  const auto linksOf = [](const Node& node) {
    return node.details ? node.details->links : document::Links();
  };
  const auto hasText = [](const Node& node) { return node.details && node.details->story; };
  const bool areObjects =
      a.treeNodeType == TreeNodeType::object && b.treeNodeType == TreeNodeType::object;
  // Neither may be made from other nodes. A text and a plain shape can change places only if
  // nothing follows either of them, while two texts, or two shapes without text, may have
  // followers.
  return areObjects && linksOf(a).to.empty() && linksOf(b).to.empty() &&
         (hasText(a) == hasText(b) || (linksOf(a).isEmpty() && linksOf(b).isEmpty()));
}

/// Effects that are made of it alone stay where they belong beside it.
void moveWithEffects(Draft& draft, NodeId node, const Spot& spot) {
  // Read before the move, since afterwards the node may lie on another page and the old paper
  // could not be found from it.
  const Rect paper = paperOf(draft.version(), *draft.find(node));
  draft.move(node, spot);
  changePaper(draft, node, paper);
  // Looked up after the move, so that the effects find their spots by the node's new place. An
  // effect can carry effects of its own, hence the recursion.
  for (const NodeId effect : effectsOnAlone(draft.version(), *draft.find(node)))
    moveWithEffects(draft, effect, spotOfEffect(draft.version(), *draft.find(effect)));
}

}  // namespace

// ---- What it is

const document::Version& coVGTreeNode::version() const {
  // The same id can be in both, so every lookup of this node has to go through here.
  return apart_ ? apart_->version : document().version();
}
const Node* coVGTreeNode::find() const {
  // The drawing is asked first: once its document is gone, a node from a snapshot counts as gone
  // as well.
  return drawing()->document ? version().find(node_) : nullptr;
}
void coVGTreeNode::checkAlive() const {
  if (!find()) failAsGone();
}
ComPtr<coVGTreeNode> coVGTreeNode::nodeOf(NodeId node) const {
  // Passes the snapshot on, so the neighbours of a node that is apart are read from the same
  // state. An end of a list comes as noNode and gives null.
  return node == noNode ? nullptr : makeCom<coVGTreeNode>(drawing(), node, apart_);
}
void coVGTreeNode::needInDrawing() const {
  // For what needs a handle in the live document, which a snapshot cannot give.
  if (apart_) com::fail(E_FAIL, texts::automationNodeApart);
}
void coVGTreeNode::needHere(const ComPtr<coVGTreeNode>& other) const {
  // Ids mean something only within one drawing, so a node of another is refused before its id is
  // used.
  if (!other || other->drawing() != drawing()) throw com::Error(E_INVALIDARG);
  other->checkAlive();
}

kvtShapeType coVGTreeNode::shapeType() const {
  if (isStructural(data().treeNodeType)) failAsOtherKind();
  return shapeTypeOf(data());
}
ComPtr<coVGShape> coVGTreeNode::shape() const {
  needInDrawing();
  if (isStructural(data().treeNodeType)) failAsOtherKind();
  return boundTo<coVGShape>(drawing(), document().handle(node_));
}
ComPtr<coVGPage> coVGTreeNode::page() const {
  needInDrawing();
  const Node* const page = version().pageOf(data());
  if (!page) failAsOtherKind();
  return boundTo<coVGPage>(drawing(), document().handle(*page));
}
ComPtr<coVGLayer> coVGTreeNode::layer() const {
  needInDrawing();
  const Node* const layer = version().layerOf(data());
  if (!layer) failAsOtherKind();
  return boundTo<coVGLayer>(drawing(), document().handle(*layer));
}
ComPtr<coVGDocument> coVGTreeNode::parentDocument() const {
  return documentObject(document());
}

std::string coVGTreeNode::name() const {
  const Node* const node = find();
  // A node that is gone has an empty name instead of failing, in keeping with the unchecked row in
  // type().
  return node ? node->name() : std::string();
}
void coVGTreeNode::setName(const std::string& name) {
  // The row is unchecked, so the test has to be made here before data() is used.
  checkAlive();
  needInDrawing();
  if (data().treeNodeType == TreeNodeType::page) return page()->setName(name);
  if (data().treeNodeType == TreeNodeType::layer) return layer()->setName(name);
  shape()->setName(name);
}
bool coVGTreeNode::isInGroup() const {
  const Node* const above = isTop() ? nullptr : version().parent(data());
  return above && above->treeNodeType == TreeNodeType::group;
}
bool coVGTreeNode::isSelected() const {
  // A backup has the id of the node it was made from. Without the first test it would count as
  // selected along with that node.
  return !apart_ && document().selection().contains(node_);
}
bool coVGTreeNode::isDescendantOf(ComPtr<coVGTreeNode> other) const {
  needHere(other);
  // Both must share one snapshot, or both be in the drawing, for their ids to be comparable. A
  // node is not its own descendant.
  return other->apart_ == apart_ && other->node_ != node_ &&
         version().isWithin(data(), other->node_);
}

// ---- Neighbours

ComPtr<coVGTreeNode> coVGTreeNode::next() const {
  const Node* const above = isTop() ? nullptr : version().parent(data());
  // Children run from front to back, so the next one lies behind.
  return above ? nodeOf(above->children.behind(data().place)) : nullptr;
}
ComPtr<coVGTreeNode> coVGTreeNode::previous() const {
  const Node* const above = isTop() ? nullptr : version().parent(data());
  return above ? nodeOf(above->children.inFrontOf(data().place)) : nullptr;
}
ComPtr<coVGTreeNode> coVGTreeNode::parent() const {
  return isTop() ? nullptr : nodeOf(data().parent);
}
ComPtr<coVGTreeNode> coVGTreeNode::nextSelected() const {
  return isSelected() ? nodeOf(document().selection().next(node_)) : nullptr;
}
ComPtr<coVGTreeNodes> coVGTreeNode::children() {
  // The list holds this object and so keeps it alive.
  return makeCom<coVGTreeNodes>(ComPtr<coVGTreeNode>(this));
}

// ---- Where it lies

void coVGTreeNode::edit(const std::function<void(Draft&)>& change,
                        const coVGTreeNode* other) const {
  // Nothing of it happens where one is locked.
  if (other && !isFree(version(), other->data(), document::toChange))
    need(document::refused(texts::operationNoObject));
  // Started for this node alone. The id is dropped because the change names the nodes it touches
  // by itself, the other one included.
  need(document::changeEach(subject(), document::Operation::replaceObject,
                            [&](Draft& draft, NodeId) { change(draft); }));
}
bool coVGTreeNode::canMove() const {
  if (isStructural(data().treeNodeType)) return false;
  // No lock in the drawing holds a node that is apart.
  return apart_ || isFree(version(), data(), document::toMove);
}
bool coVGTreeNode::put(const Spot& spot) {
  // The spot lies in the drawing even when this node is apart, so this is the document's version
  // and not version().
  const document::Version& now = document().version();
  const Node* const parent = now.find(spot.parent);
  if (!canMove() || !parent || !canTakeObjects(now, *parent)) return false;
  // A move within one layer is no matter for that layer's lock here; only what comes from another
  // layer or from a snapshot is kept out by it.
  const bool isHere = !apart_ && now.layerOf(data()) == now.layerOf(*parent);
  if (!isHere && isOnLockedLayer(now, *parent)) return false;
  if (!apart_) {
    // A node cannot be placed beside itself or inside its own subtree, which would cut the branch
    // off from the tree.
    if (spot.sibling == node_ || now.isWithin(*parent, node_)) return false;
    const auto effects = effectsOnAlone(now, data());
    // They lie where it lies.
    if (std::ranges::count(effects, spot.sibling) > 0) return false;
    edit([&](Draft& draft) { moveWithEffects(draft, node_, spot); });
    return true;
  }
  const auto back = document::addObjects(
      document(), document::Operation::createObject, document::Selects::nothing,
      [&](Draft& draft) -> Outcome<std::vector<NodeId>> {
        return std::vector{Return(draft, apart_->version).putBack(data(), spot)};
      });
  // Must come before the two assignments, so that a failure leaves the node apart and able to be
  // put back later.
  need(back.result());
  // The copy has an id of its own. Objects for its children that were fetched earlier still hold
  // the snapshot and are not moved over.
  node_ = back->front().GetStaticID();
  apart_ = nullptr;
  return true;
}

bool coVGTreeNode::unlink() {
  if (isTop() || !canMove()) return false;
  // Taken before the removal, after which the drawing's version no longer has the node. For a
  // child of something already apart, the same version is kept with this child, and the drawing is
  // not touched.
  const auto apart = std::make_shared<const Apart>(version(), node_);
  if (!apart_) {
    // What it was tied to stays.
    need(document::changeDrawing(document(), document::Operation::deleteObjects,
                                 [&](Draft& draft) { return draft.remove(node_), Result(); }));
  }
  // Set only once the removal has succeeded, or the node would count as apart while still in the
  // drawing.
  apart_ = apart;
  return true;
}
bool coVGTreeNode::putInFrontOf(ComPtr<coVGTreeNode> target) {
  needHere(target);
  // Nothing can be inserted beside a node that is apart; that gives false, while a null or foreign
  // target fails.
  return !target->apart_ && put(Spot::directlyInFrontOf(target->data()));
}
bool coVGTreeNode::putBehind(ComPtr<coVGTreeNode> target) {
  needHere(target);
  return !target->apart_ && put(Spot::directlyBehind(target->data()));
}
bool coVGTreeNode::putInto(ComPtr<coVGTreeNode> target) {
  needHere(target);
  if (target->apart_) return false;
  const Node& holder = target->data();
  // A layer is not used as the parent directly: holderOf() names the node that takes its objects.
  // The node becomes the first child.
  return put(Spot::frontOf(holder.treeNodeType == TreeNodeType::layer ? document::holderOf(holder)
                                                                      : holder.id));
}
// The spot is made from the present parent, so the node goes to the front or back among its
// siblings.
template <auto end>
bool coVGTreeNode::moveTo() {
  return !apart_ && put(end(data().parent));
}
void coVGTreeNode::remove() {
  if (isStructural(data().treeNodeType)) failAsOtherKind();
  // For a node that is apart only the snapshot is let go and the drawing stays as it is. Either
  // way this object is dead afterwards.
  if (!apart_) shape()->remove();
  apart_ = nullptr;
  node_ = noNode;
}
bool coVGTreeNode::ungroup() {
  // The group must have a child, which cleanUpGroup() makes sure of before it calls.
  if (apart_ || !canMove() || !firstChild()->canMove() || !isUngroupable(version(), data()))
    return false;
  need(LogUngroup(subject()).result());
  return true;
}
ComPtr<coVGTreeNode> coVGTreeNode::backup() const {
  if (isStructural(data().treeNodeType)) failAsOtherKind();
  // Keeps the id and adds the snapshot, so later changes to the live node do not show in the
  // backup.
  return makeCom<coVGTreeNode>(drawing(), node_, std::make_shared<const Apart>(version(), node_));
}

void coVGTreeNode::swapObjectData(ComPtr<coVGTreeNode> other) {
  needHere(other);
  if (!canSwap(data(), other->data())) failAsOtherKind();
  // With both apart there is nothing to change in the drawing; the two objects just trade what
  // they refer to.
  if (apart_ && other->apart_) {
    std::swap(node_, other->node_);
    std::swap(apart_, other->apart_);
    return;
  }
  // Turned round, so that from here on this node is the live one and only the other may be apart.
  if (apart_) return other->swapObjectData(ComPtr<coVGTreeNode>(this));
  // Both stay readable in the versions that hold them.
  const document::Version before = version(), others = other->version();
  edit(
      [&](Draft& draft) {
        takeLook(draft, node_, *others.find(other->node_));
        // Read from the earlier version, because the line above has already given this node its
        // new look.
        if (!other->apart_) takeLook(draft, other->node_, *before.find(node_));
      },
      other->apart_ ? nullptr : &*other);
  if (!other->apart_) return;
  // The other object now shows this node as it was before the swap. Swapping again brings the old
  // look back.
  other->apart_ = std::make_shared<const Apart>(before, node_);
  other->node_ = node_;
}
void coVGTreeNode::swapGroupData(ComPtr<coVGTreeNode> other) {
  needHere(other);
  needInDrawing();
  other->needInDrawing();
  // A copy, because the lists of children below must stay as they were while the draft moves them.
  const document::Version before = version();
  const Node &here = *before.find(node_), &there = *before.find(other->node_);
  if (here.treeNodeType != TreeNodeType::group || there.treeNodeType != TreeNodeType::group)
    failAsOtherKind();
  // A group moved into its own subtree would form a loop.
  if (before.isWithin(here, there.id) || before.isWithin(there, here.id))
    throw com::Error(E_INVALIDARG);
  edit(
      [&](Draft& draft) {
        // Going from the front and adding at the back keeps the order. With 1, 2 here and 3 there,
        // the other group first has 3, 1, 2; then 3 alone goes over, since the list read is the
        // old one, and 1, 2 remain.
        here.children.fromFront([&](NodeId child) { draft.move(child, Spot::backOf(there.id)); });
        there.children.fromFront([&](NodeId child) { draft.move(child, Spot::backOf(here.id)); });
      },
      &*other);
}

// ---- Lists and the drawing

ComPtr<coVGTreeNode> coVGTreeNodes::item(int index) const {
  // Macros count from 1, the children from 0.
  needWithin("Index", index, 1, count());
  return parent_->child(std::size_t(index - 1));
}
ComPtr<com::Items> coVGTreeNodes::each() const {
  return com::itemsOf(*this);
}

ComPtr<coVGLayer> coVGTreeManager::activeLayer() const {
  // Made with an empty handle; no layer is looked up here.
  return makeCom<coVGLayer>(drawing(), WNodeHandle());
}
int coVGTreeManager::selectionCount() const {
  return int(document().selection().size());
}
ComPtr<coVGTreeNode> coVGTreeManager::firstSelected() const {
  const WNodeHandle first = document().TreeMgr()->FirstSelected();
  // Null when nothing is selected.
  return first ? makeCom<coVGTreeNode>(drawing(), first.GetStaticID()) : nullptr;
}
ComPtr<coVGTreeNode> coVGTreeManager::createGroup() const {
  const auto made = document::addObjects(
      document(), document::Operation::createObject, document::Selects::nothing,
      [&](Draft& draft) -> Outcome<std::vector<NodeId>> {
        const auto place = placeOfNewObjects(draft.version());
        // Without a place for new objects the reason is passed on and no group is made.
        if (!place) return place.result();
        Node group;
        group.treeNodeType = TreeNodeType::group;
        // The group starts empty and is not selected; macros fill it by inserting nodes into it.
        return std::vector{draft.add(std::move(group), Spot::frontOf(*place))};
      });
  need(made.result());
  return makeCom<coVGTreeNode>(drawing(), made->front().GetStaticID());
}
ComPtr<coVGTreeNode> coVGTreeManager::cleanUpGroup(ComPtr<coVGTreeNode> group) const {
  if (!group) throw com::Error(E_POINTER);
  group->checkAlive();
  if (group->kind() != int(TreeNodeType::group)) failAsOtherKind();
  if (group->data().children.size() >= 2) return group;
  // Fetched before ungrouping, when the group can still be asked for it.
  const ComPtr<coVGTreeNode> only = group->firstChild();
  // A group that cannot be dissolved, such as one that is apart, is returned with its single child
  // still in it.
  if (only) return group->ungroup() ? only : group;
  // An empty group is deleted, and the caller's own object for it is dead from then on.
  group->remove();
  return nullptr;
}

// ---- Names

const com::Class& coVGTreeNode::type() {
  using N = coVGTreeNode;
  using com::method;
  using com::property;
  // Several names lead to one method, so a change to it shows under all of them. The unchecked
  // rows can be called for a node that is gone, and their methods must cope with that.
  static const com::Class type(
      "TreeNode",
      {property("Type", &N::kind), property("ShapeType", &N::shapeType),
       property("Shape", &N::shape), property("UncachedShape", &N::shape),
       property("Page", &N::page), property("Layer", &N::layer),
       property("Document", &N::parentDocument), property("Next", &N::next),
       property("Previous", &N::previous), property("Parent", &N::parent),
       property("FirstChild", &N::firstChild), property("LastChild", &N::lastChild),
       property("Children", &N::children), property("InGroup", &N::isInGroup),
       property("Selected", &N::isSelected), property("Aux", &N::nextSelected),
       method("Unlink", &N::unlink), method("InsertBefore", &N::putInFrontOf, "Target"),
       method("InsertAfter", &N::putBehind, "Target"), method("InsertInto", &N::putInto, "Target"),
       method("MoveToFirst", &N::moveTo<&Spot::frontOf>),
       method("MoveToLast", &N::moveTo<&Spot::backOf>),
       method("MoveBefore", &N::putInFrontOf, "Target"),
       method("MoveAfter", &N::putBehind, "Target"),
       method("IsDescendantOf", &N::isDescendantOf, "Other"), method("Delete", &N::remove),
       method("Backup", &N::backup), method("SwapObjectData", &N::swapObjectData, "Other"),
       method("SwapGroupData", &N::swapGroupData, "Other"),
       property("Handle", &N::number, "", com::unchecked),
       property("Name", &N::name, &N::setName, "", com::unchecked),
       // Scripts know some of them by a second name.
       method("LinkBefore", &N::putInFrontOf, "Target"),
       method("LinkAfter", &N::putBehind, "Target"),
       method("IsDescendentOf", &N::isDescendantOf, "Other"),
       method("SwapData", &N::swapObjectData, "Other"),
       property("NodeHandle", &N::number, "", com::unchecked)});
  return type;
}

const com::Class& coVGTreeNodes::type() {
  using N = coVGTreeNodes;
  using com::property;
  // As the default, Item can be left out by scripts, and _NewEnum is what their For Each loops ask
  // for.
  static const com::Class type("TreeNodes",
                               {property("Item", &N::item, "Index", com::isDefault),
                                property("Count", &N::count), property("_NewEnum", &N::each)});
  return type;
}

const com::Class& coVGTreeManager::type() {
  using M = coVGTreeManager;
  using com::property;
  static const com::Class type(
      "TreeManager",
      {property("ActiveLayer", &M::activeLayer), property("SelectionCount", &M::selectionCount),
       property("FirstSelected", &M::firstSelected), com::method("CreateGroup", &M::createGroup),
       com::method("CleanUpGroup", &M::cleanUpGroup, "Group")});
  return type;
}

// ---- Where macros find them

ComPtr<coVGTreeNode> coVGDocument::treeRoot() const {
  return makeCom<coVGTreeNode>(drawing(), document::pagesRoot);
}
ComPtr<coVGTreeManager> coVGDocument::treeManager() const {
  return makeCom<coVGTreeManager>(drawing());
}
ComPtr<coVGShape> coVGDocument::logShape(ComPtr<coVGShape> shape) {
  if (!shape || shape->isSelection()) throw com::Error(E_FAIL);
  shape->checkAlive();
  // Nothing is recorded: the shape becomes the whole selection. Clearing comes after the checks,
  // so a failed call leaves the selection alone.
  document().TreeMgr()->ClearSel();
  document().TreeMgr()->SelectNode(shape->node());
  return shape;
}
ComPtr<coVGShapeRange> coVGDocument::logShapes(ComPtr<coVGShapeRange> range) {
  // An empty range fails instead of just clearing the selection.
  if (!range || range->count() == 0) throw com::Error(E_FAIL);
  range->checkAlive();
  document().TreeMgr()->ClearSel();
  for (const WNodeHandle& shape : range->subject()) document().TreeMgr()->SelectNode(shape);
  return range->all();
}
std::vector<com::Row> coVGDocument::treeRows() {
  using D = coVGDocument;
  using com::method;
  using com::property;
  return {property("TreeRoot", &D::treeRoot), property("TreeManager", &D::treeManager),
          method("LogShapeCreation", &D::logShape, "Shape"),
          method("LogShapeRangeCreation", &D::logShapes, "ShapeRange")};
}

ComPtr<coVGTreeNode> ShapeHolder::treeNode() const {
  return makeCom<coVGTreeNode>(drawing(), node().GetStaticID());
}
std::vector<com::Row> ShapeHolder::nodeRows() {
  return {com::property("TreeNode", &ShapeHolder::treeNode)};
}

ComPtr<coVGTreeNode> coVGShape::treeNode() const {
  // A shape object can also stand for a selection, which has no single node to give.
  needSingle();
  return makeCom<coVGTreeNode>(drawing(), node().GetStaticID());
}
void coVGShape::replaceWith(ComPtr<coVGShape> other) {
  needSingle();
  needHere(other.get());
  const document::Version& version = document().version();
  // Neither may lie within the other, as replacing one would then take away the other or put it
  // inside itself.
  if (other->isSelection() || version.isWithin(other->data(), data().id) ||
      version.isWithin(data(), other->data().id))
    throw com::Error(E_FAIL);
  need(LogObjectReplaceBy(operands(), other->operands().nodes().front()));
}
std::vector<com::Row> coVGShape::treeRows() {
  using S = coVGShape;
  return {com::property("TreeNode", &S::treeNode),
          com::method("ReplaceWith", &S::replaceWith, "Shape")};
}
