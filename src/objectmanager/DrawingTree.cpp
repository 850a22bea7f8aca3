/*
 * Presents a version of the drawing as rows of a tree and works out what a new version changes in
 * it. show() stores version and view, compares with the earlier version and returns either the
 * whole tree or the branches to list again; the other methods answer from what it stored. Texts
 * and effects can stand below a host instead of among their siblings, so rowsIn() and parentOf()
 * must agree on where a row belongs. With a filter, the counts in matching_ decide which rows
 * stay.
 */
#include "module/objectmanager/DrawingTree.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/TimeLine.h"
#include "document/operations/Behaviours.h"
#include "document/operations/Containers.h"
#include "document/operations/Sounds.h"
#include "module/docview/RolloverStates.h"
#include "module/docview/ShowingObjects.h"
#include "names/texts/objectmanager.h"
#include "panels/Swatch.h"

using document::MouseState;
using document::Node;
using document::NodeId;
using document::TreeNodeType;

namespace {

bool hasSameChildren(const Node& a, const Node& b) {
  return a.children.tree().isSameAs(b.children.tree());
}

bool hasAnyRemark(const Node& node) {
  for (int i = 0; i < remarkCount; ++i) {
    if (hasRemark(node, i)) return true;
  }
  return false;
}

/// False for a sound that is switched off.
bool isHeard(const Node& node) {
  return !document::soundRecipeOf(node) || GetObjectAudioMode(node) != AUDIOSETTINGS::Mode::off;
}

// Hidden are blends of key frames and key frames other than the main one. The version is an
// argument because show() asks about the earlier one, too.
bool isHiddenIn(const document::Version& version, const Node& node) {
  if (!node.details || node.details->links.isEmpty()) return false;
  return isKeyFrameBlend(version, node) || mainKeyFrame(version, node) != node.id;
}

bool hasSameRemarks(const Node& a, const Node& b) {
  if (a.details == b.details) return true;
  for (int i = 0; i < remarkCount; ++i) {
    if (hasRemark(a, i) != hasRemark(b, i)) return false;
  }
  return true;
}

}  // namespace

DrawingTree::Changed DrawingTree::show(std::optional<document::Version> version, const View& view) {
  // Both members are replaced before anything is compared, because the helpers called below read
  // version_ and view_.
  const std::optional<document::Version> before = std::exchange(version_, std::move(version));
  const View shown = std::exchange(view_, view);
  const auto isAnother = [&] {
    elsewhere_.clear();
    search();
    return Changed{.all = true};
  };
  if (!before || !version_ || !(shown == view)) return isAnother();
  const bool isOfActivePage = view.layersOnly || view.activePageOnly;
  if (before->data().openContainers != version_->data().openContainers ||
      (isOfActivePage && before->data().activePage != version_->data().activePage)) {
    return isAnother();
  }

  std::unordered_set<RowId> branches;
  const std::vector<document::Change> changes = diff(*before, *version_);
  for (const document::Change& change : changes) {
    const Node& node = change.after ? *change.after : *change.before;
    const bool isNewOrGone = !change.before || !change.after;
    const bool isOfTree = isStructural(node.treeNodeType);
    // Listing the whole tree again is kept for structural nodes. New objects on a layer don't
    // cause it, but a layer with the master flag that becomes empty or gets its first child does,
    // since layersIn() lists it on a page by that.
    if (isOfTree &&
        (isNewOrGone || change.before->flags.master != node.flags.master ||
         (node.treeNodeType == TreeNodeType::layer
              ? node.flags.master && change.before->children.isEmpty() != node.children.isEmpty()
              : !hasSameChildren(*change.before, node)))) {
      return isAnother();
    }
    if (const auto known = elsewhere_.find(node.parent); known != elsewhere_.end()) {
      // Holders that were never listed have no entry here; listObjects() works theirs out when it
      // first needs it.
      known->second.erase(node.id);
      if (change.after && hostOf(node) != document::noNode) known->second.insert(node.id);
    }
    const NodeId host = hostOf(node);
    // One host may lose the row and the other get it, so both are listed again. The earlier link
    // is looked up in the new version, so a host that is gone counts as none.
    const NodeId hostBefore = change.before ? hostOf(*change.before) : host;
    for (const NodeId each : {host, hostBefore})
      if (each != document::noNode) branches.insert(each);
    if (host != hostBefore) branches.insert(node.parent);
    // In the timeline, an object that stops being the main key frame leaves its parent's list
    // although the parent's children are the same.
    if (view_.activePageOnly && !isNewOrGone && change.before->details != node.details &&
        isHiddenInTime(node) != isHiddenIn(*before, *change.before)) {
      branches.insert(node.parent);
    }
    if (isNewOrGone || !hasSameChildren(*change.before, node)) {
      // The group inside a container has no row, so a change of its children is a change of the
      // container's branch.
      const Node* parent = version_->parent(node);
      const bool isContents = parent && groupInside(*version_, *parent) == &node;
      branches.insert(isContents ? parent->id : node.id);
    } else if (!hasSameRemarks(*change.before, node)) {
      branches.insert(node.id);
    }
  }
  if (hasFilter()) searchChanged(*before, changes, branches);
  // While a container or a symbol is edited, what lies in it stands at the top.
  const Node* const contents =
      view_.contentsOnly ? version_->find(document::openContents(*version_)) : nullptr;
  // Opened contents are listed at the top and not below a row of their own, so a change to them
  // means listing the whole tree again.
  const bool isOfContents =
      contents && (branches.contains(contents->id) || branches.contains(contents->parent));
  if (isOfContents || branches.contains(topRow)) return {.all = true};
  std::erase_if(branches, [this](RowId row) { return !find(row); });
  return {.branches = {branches.begin(), branches.end()}};
}

bool DrawingTree::isHiddenInTime(const Node& node) const {
  return isHiddenIn(*version_, node);
}

bool DrawingTree::isClosed(const Node& node) const {
  return node.treeNodeType == TreeNodeType::linkGroup ||
         (node.treeNodeType == TreeNodeType::symbolInstance && !isOpenSymbol(*version_, node));
}

// The object below which a text or an effect is shown, or none when it stands among its siblings.
// A group with controls 7 and 9 goes below 7; if 7 is not found, it has no host, even with 9
// there.
NodeId DrawingTree::hostOf(const Node& node) const {
  if (document::isText(node)) {
    const NodeId shape = node.details->links.find(document::LinkRole::control);
    return find(shape) ? shape : document::noNode;
  }
  if (node.treeNodeType != TreeNodeType::linkGroup || !document::isEffectGroup(node)) {
    return document::noNode;
  }
  const std::vector<NodeId> controls = document::controlsOf(node);
  return controls.empty() || !find(controls.front()) ? document::noNode : controls.front();
}

// A match adds one to its own row and to those above it, so matching_ holds the matches at or
// below a row: one match in a group on a layer gives 1 to object, group and layer. found_ stops at
// 100 ids, while the counts go on.
void DrawingTree::search() {
  matching_.clear();
  meant_.clear();
  found_.clear();
  if (!version_ || view_.filter.empty()) return;
  constexpr std::size_t mostShown = 100;
  // Pages and layers have rows, too.
  const auto look = [&](const auto& self, const Node& node) -> void {
    if (isMeant(node)) {
      if (found_.size() < mostShown) found_.push_back(node.id);
      meant_.insert(node.id);
      // The climb goes by parentOf(), not by the node's own parent, so a text counts for the shape
      // it is shown below.
      for (RowId row = node.id; row != topRow; row = parentOf(row)) ++matching_[row];
    }
    if (isClosed(node)) return;
    version_->forEachChild(node, [&](const Node& child) { self(self, child); });
  };
  for (const NodeId root : {document::pagesRoot, document::masterRoot}) look(look, *find(root));
}

bool DrawingTree::isMeant(const Node& node) const {
  return node.id > document::selector &&
         toLower(wordsOf(*version_, node)).find(toLower(view_.filter)) != std::string::npos;
}

// This must accept the nodes that search() reaches; otherwise the counts kept by searchChanged()
// would drift from those of a fresh search.
bool DrawingTree::isInSight(const Node& node) const {
  for (const Node* above = version_->parent(node); above; above = version_->parent(*above))
    if (isClosed(*above)) return false;
  return version_->pageOf(node) != nullptr;
}

// Brings matching_ and meant_ up to date for the changed nodes without walking the drawing. Counts
// are taken off the old rows above under the earlier version, then the nodes' own matches are
// corrected, then the counts are added to the new rows above. Parents whose filtered rows may
// differ go into branches.
void DrawingTree::searchChanged(const document::Version& before,
                                const std::vector<document::Change>& changes,
                                std::unordered_set<RowId>& branches) {
  struct Place {
    NodeId id;
    bool isMeant;
    std::optional<RowId> parent;
  };
  std::vector<Place> moved;
  for (const document::Change& change : changes) {
    const NodeId id = (change.after ? change.after : change.before)->id;
    const bool isThere = change.after && isInSight(*change.after);
    moved.push_back({id, isThere && isMeant(*change.after),
                     isThere ? std::optional(parentOf(id)) : std::nullopt});
  }

  // Each is taken out with all that stands below it, and put in where it stands now. What lies in
  // one that is out is counted there alone, so that their order doesn't matter.
  std::unordered_set<RowId> out;
  // more is negative when taking out. A row whose count reaches 0 vanishes; one whose count equals
  // more was at 0 before, as when 0 becomes 2 by adding 2, and appears. Either way its parent must
  // be listed again.
  const auto count = [&](RowId row, int more) {
    branches.insert(parentOf(row));
    for (row = parentOf(row); row != topRow; row = parentOf(row)) {
      int& matches = matching_[row];
      matches += more;
      if (matches == 0 || matches == more) branches.insert(parentOf(row));
      // Say a layer has 3 matches, 2 of them in a group, 1 of these an object that moves along
      // with the group. Group first: the layer drops to 1, and the object's climb ends at the
      // group. Object first: the layer drops to 2, then to 1. Both ways the group keeps 1.
      if (out.contains(row)) return;
    }
  };
  // parentOf() reads version_, so the earlier version is put back until the old rows above have
  // been dealt with. Leaving before it is restored would make the tree show the earlier drawing.
  const std::optional<document::Version> now = std::exchange(version_, before);
  std::erase_if(moved, [&](const Place& place) {
    const std::optional<RowId> parent =
        before.find(place.id) ? std::optional(parentOf(place.id)) : std::nullopt;
    const bool isNamedSo = place.isMeant == meant_.contains(place.id);
    // Left alone are nodes that match as before and either keep their parent row or have no counts
    // to move.
    return isNamedSo && (parent == place.parent || !matching_.contains(place.id));
  });
  for (const Place& place : moved) {
    const auto matches = matching_.find(place.id);
    if (matches != matching_.end() && matches->second > 0) count(place.id, -matches->second);
    out.insert(place.id);
  }
  version_ = now;
  for (const Place& place : moved) {
    if (place.isMeant == meant_.contains(place.id)) continue;
    if (place.isMeant)
      meant_.insert(place.id);
    else
      meant_.erase(place.id);
    matching_[place.id] += place.isMeant ? 1 : -1;
  }
  for (const Place& place : moved) {
    // The node counts as in place again before its matches climb, so a later one from below it
    // goes on to the rows above.
    out.erase(place.id);
    const int matches = matching_[place.id];
    if (place.parent && matches > 0) count(place.id, matches);
    if (!place.parent || matches == 0) matching_.erase(place.id);
  }
}

std::vector<NodeId> DrawingTree::textsOn(const Node& shape) const {
  std::vector<NodeId> texts;
  if (!shape.details) return texts;
  for (const NodeId id : shape.details->links.followers)
    if (const Node* const text = find(id); isText(*text) && hostOf(*text) == shape.id)
      texts.push_back(id);
  return texts;
}

std::vector<RowId> DrawingTree::layersIn(const Node& page) const {
  std::vector<RowId> rows;
  page.children.fromFront([&](NodeId id) {
    const Node& layer = *find(id);
    // A page may have kept something of its own on a layer that is on every page now.
    const bool isListed = layer.flags.master
                              ? page.id == document::masterPage || !layer.children.isEmpty()
                              : page.id != document::masterPage;
    if (view_.layersOnly || isListed) rows.push_back(id);
  });
  return rows;
}

void DrawingTree::listObjects(const Node& holder, std::vector<RowId>& rows) const {
  // The children with a host are collected once for a holder; after that show() keeps the set up
  // to date, so listing a large layer again need not ask hostOf() about each child.
  const auto [known, isNew] = elsewhere_.try_emplace(holder.id);
  std::unordered_set<NodeId>& elsewhere = known->second;
  if (isNew) {
    version_->forEachChild(holder, [&](const Node& child) {
      if (hostOf(child) != document::noNode) elsewhere.insert(child.id);
    });
  }
  rows.reserve(rows.size() + holder.children.size());
  const bool isInTime = view_.activePageOnly && version_->data().timeLineEnds;
  holder.children.fromFront([&](NodeId id) {
    if (!elsewhere.empty() && elsewhere.contains(id)) return;
    if (!isInTime || !isHiddenInTime(*find(id))) rows.push_back(id);
  });
}

// Gives a row to each state the rollover lacks. Remarks use offsets 0 to remarkCount - 1, so a
// state with value 1 gets offset remarkCount. rowsOfNode has to exceed the largest offset, or a
// row would carry a number of the next node.
void DrawingTree::listEmptyStates(const Node& rollover, std::vector<RowId>& rows) const {
  if (view_.activePageOnly || shownStateOf(rollover) == MouseState::none) return;
  for (const MouseState state : document::mouseStates) {
    if (!stateOf(*version_, rollover, state))
      rows.push_back(firstRemark + rollover.id * rowsOfNode + remarkCount + int(state) - 1);
  }
}

// Below an object, effects come first, then texts, contents, missing states and remarks.
// parentOf() has to lead these rows back to the parent given here, because the filter's counts
// climb by it.
std::vector<RowId> DrawingTree::rowsIn(RowId parent) const {
  std::vector<RowId> rows;
  if (!version_) return rows;
  const Node* const node = find(parent);
  const NodeId contents = view_.contentsOnly ? document::openContents(*version_) : document::noNode;
  if (parent == topRow) {
    if (contents != document::noNode) {
      listObjects(*find(contents), rows);
    } else if (view_.layersOnly) {
      rows = layersIn(*find(version_->data().activePage));
    } else if (view_.activePageOnly) {
      rows = layersIn(*find(version_->data().activePage));
      std::ranges::copy_if(layersIn(*find(document::masterPage)), std::back_inserter(rows),
                           [this](RowId layer) { return isOrdinaryLayer(*find(layer)); });
    } else {
      for (const Node* page : version_->pages()) rows.push_back(page->id);
      rows.push_back(document::masterPage);
    }
  } else if (node && node->treeNodeType == TreeNodeType::page) {
    rows = layersIn(*node);
  } else if (node && node->treeNodeType != TreeNodeType::linkGroup) {
    for (const NodeId effect : effectsOn(*version_, *node)) {
      const Node& group = *find(effect);
      if (hostOf(group) == parent && !(view_.activePageOnly && isKeyFrameBlend(*version_, group)))
        rows.push_back(effect);
    }
    for (const NodeId text : textsOn(*node)) rows.push_back(text);
    const Node* const inside = isClosed(*node) ? nullptr : groupInside(*version_, *node);
    if (inside) {
      listObjects(*inside, rows);
      listEmptyStates(*node, rows);
    } else if (!isClosed(*node)) {
      listObjects(*node, rows);
    }
    for (int i = 0; i < remarkCount; ++i) {
      if (hasRemark(*node, i)) rows.push_back(firstRemark + node->id * rowsOfNode + i);
    }
  }
  if (hasFilter()) {
    std::erase_if(rows, [this](RowId row) {
      // Remarks are judged by their node, so they stay with it. An entry at 0 can remain after
      // matches were taken away, hence the second test.
      const auto matches = matching_.find(nodeOf(row));
      return matches == matching_.end() || matches->second == 0;
    });
  }
  return rows;
}

bool DrawingTree::hasRows(RowId row) const {
  const Node* const node = find(row);
  if (!node || view_.layersOnly || node->treeNodeType == TreeNodeType::linkGroup) return false;
  return (!isClosed(*node) && !node->children.isEmpty()) || hasAnyRemark(*node) ||
         !textsOn(*node).empty() ||
         std::ranges::any_of(effectsOn(*version_, *node), [this](NodeId effect) {
           return !view_.activePageOnly || !isKeyFrameBlend(*version_, *find(effect));
         });
}

bool DrawingTree::canChoose(RowId row) const {
  const Node* const node = find(row);
  return node && (isStructural(node->treeNodeType) || canGoTo(*version_, *node));
}

// Undoes rowsIn(). The host is asked for before the node's parent, because listObjects() leaves
// hosted nodes out of the parent's rows. Objects in the group inside a container belong to the
// container's row.
RowId DrawingTree::parentOf(RowId row) const {
  if (nodeOf(row) != row) return nodeOf(row);
  const Node* const node = find(row);
  if (!node || node->treeNodeType == TreeNodeType::page || view_.layersOnly) return topRow;
  if (const NodeId host = hostOf(*node)) return host;
  const Node* const parent = version_->parent(*node);
  if (view_.activePageOnly && node->treeNodeType == TreeNodeType::layer) return topRow;
  if (view_.contentsOnly && node->parent == document::openContents(*version_)) return topRow;
  const Node* const above = parent ? version_->parent(*parent) : nullptr;
  return above && groupInside(*version_, *above) == parent ? above->id : node->parent;
}

RowCell DrawingTree::nameCell(const Node& node) const {
  const bool isObject = !isStructural(node.treeNodeType);
  // In a timeline the row says by itself when the object is seen.
  const bool isSeen = view_.activePageOnly ? node.flags.isVisibleItself : version_->isShown(node);
  const Node& meant = isHolder(*version_, node) ? *containerOf(*version_, node) : node;
  RowCell cell{.text = labelOf(*version_, node),
               .icon = treeIcon(node),
               .isFaint = !isSeen || !isHeard(node) || (isObject && !canGoTo(*version_, meant))};
  const std::string label = cell.text;
  // Each state of an object has a row of its own, but all have one name.
  if (isObject && !view_.activePageOnly && isKeyFrame(*version_, node)) {
    cell.text = filled(loadString(texts::objectsInFrame),
                       {label, std::to_string(spanOf(*version_, node).first)});
    cell.edited = label;
  }
  if (view_.showsLooks && isObject) cell.text += looksOf(node.id);
  cell.isEditable = isObject
                        ? node.treeNodeType != TreeNodeType::linkGroup &&
                              isFree(*version_, node, document::toSelect - document::elsewhere)
                        : node.id != document::masterPage &&
                              (node.treeNodeType != TreeNodeType::layer || isOrdinaryLayer(node));
  // A frame number or looks added to the text must not become part of the name, so editing starts
  // from the stored name where there is one.
  if (cell.text != node.name() && !node.name().empty()) cell.edited = node.name();
  const document::DocumentData& data = version_->data();
  if (node.treeNodeType == TreeNodeType::page) {
    cell.isAccented = node.id == data.activePage;
    // An unnamed page shows a label but is edited from nothing, so that the label isn't taken for
    // its name.
    if (node.name().empty()) cell.edited = "";
  } else if (node.treeNodeType == TreeNodeType::layer) {
    const Node* const active = find(data.activeLayer);
    cell.isBold = true;
    if (view_.layersOnly && node.flags.master && isOrdinaryLayer(node)) {
      cell.text = filled(loadString(texts::objectsLayerOnEveryPage), {cell.text});
      cell.edited = node.name();
    }
    cell.isAccented = active && (node.id == active->id || node.id == holderOf(*active));
  }
  return cell;
}

RowCell DrawingTree::layerCell(const Node& layer, int column) const {
  const auto button = [](bool isUsual, const char* usual, const char* other) {
    return RowCell{.icon = isUsual ? usual : other, .isButton = true};
  };
  const bool isGrid = layer.pathType == document::PathType::gridLayer;
  switch (column) {
    case visible:
      return button(layer.flags.isVisibleItself, "visible", "hidden");
    case printable:
      return isGrid ? RowCell() : button(layer.flags.isPrintableItself, "printed", "not-printed");
    case editable:
      return isGrid ? RowCell() : button(!layer.flags.isLockedItself, "unlocked", "locked");
    default: {
      constexpr PixelSize size{10, 10};
      return {.picture = swatches::ofColour(layer.details->layer->colour, size), .isButton = true};
    }
  }
}

RowCell DrawingTree::timeCell(const Node& object, int column) const {
  if (column == shownOrActive)
    return {.icon = doesSomething(*version_, object) ? "system-run" : ""};
  const auto timeLine = timeLineOf(object);
  // A sound gets no loop button even if it has a timeline.
  if (!timeLine || document::soundRecipeOf(object)) return {};
  return {.icon = timeLine->loop ? "media-repeat-all" : "media-repeat-none", .isButton = true};
}

RowCell DrawingTree::cell(RowId row, int column) const {
  // Empty states are tested first: nodeOf() differs from their row, too, and the next test would
  // take them for remarks with an index past the last.
  if (const MouseState state = emptyStateOf(row); state != MouseState::none)
    return column == name ? RowCell{.text = GetRolloverStateName(state), .isFaint = true}
                          : RowCell();
  if (nodeOf(row) != row) {
    // The remainder is the offset within the node's numbers: firstRemark + 5 * rowsOfNode + 2
    // gives remark 2.
    return column == name ? RowCell{.text = remarkText(int((row - firstRemark) % rowsOfNode))}
                          : RowCell();
  }
  const Node* const node = find(row);
  if (!node) return {};
  if (column == name) return nameCell(*node);
  if (column == visible && document::soundRecipeOf(*node))
    return {.icon = isHeard(*node) ? "visible" : "hidden", .isButton = true};
  const bool isLayer = node->treeNodeType == TreeNodeType::layer;
  if (view_.activePageOnly && !isLayer) return timeCell(*node, column);
  // Objects have returned by now, so this is a layer, which uses the shared column for its lock.
  if (view_.activePageOnly && column == editableOrLooping) column = editable;
  return isLayer ? layerCell(*node, column) : RowCell();
}
