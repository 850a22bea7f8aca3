/*
 * Finds out which object a click, a frame or a step to the next one means, and changes the
 * selection to match. A click first yields the object hit; the chain of groups around it and what
 * is selected already then decide which level is meant. Frames and steps gather candidates from
 * the page and sort out guidelines, locked objects and, where others are found, what all pages
 * share. New selections are built as lists of ids and handed over whole to selectOnly.
 */
#include "tools/pick/Picking.h"

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "fills/Fill.h"
#include "geometry/Hits.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

using document::Node;
using document::NodeId;
using document::Version;

bool isLocked(const Version& version, const Node& node) {
  return !isFree(version, lockedOrItself(version, node), document::toChange);
}

/// Guidelines and locked objects are only selected by a click on them.
bool goesWithOthers(const Version& version, const Node& node) {
  return node.pathType != document::PathType::guideline && !isLocked(version, node);
}

/// What all pages share is only meant where nothing else is.
void leaveToAllPages(const Version& version, std::vector<const Node*>& nodes) {
  const auto isLeft = [&](const Node* node) { return isLeftToAllPages(version, *node); };
  // If all candidates are shared by the pages they all stay; one that is not shared is enough to
  // drop the others. An empty list passes unchanged.
  if (!std::ranges::all_of(nodes, isLeft)) std::erase_if(nodes, isLeft);
}

/// From what lies on the layer down to an object. Dimensions and effects are not taken apart.
std::vector<const Node*> wayDownTo(const Version& version, const Node& object) {
  const Node& top = document::outermost(version, object);
  std::vector<const Node*> way{&wholeOf(version, object)};
  // Parents go in at the front, so index 0 is the outermost object and the last index the one that
  // was hit. The climb also ends where there is no parent.
  while (way.front() != &top && version.parent(*way.front())) {
    way.insert(way.begin(), version.parent(*way.front()));
  }
  // The outermost stays even if it is a holder, because meantBy falls back on the front of the
  // list.
  std::erase_if(way, [&](const Node* node) { return node != &top && isHolder(version, *node); });
  return way;
}

/// What an effect is made from, or what is made of an object alone. Who takes one means both.
std::vector<NodeId> madeWith(const Version& version, const Node& object) {
  return isEffectGroup(object) ? controlsOf(object) : effectsOnAlone(version, object);
}

const Node& meantBy(const CZozivorDoc& document, const Node& object, bool goesDeeper) {
  const auto way = wayDownTo(document.version(), object);
  const auto isSelected = [&](NodeId id) { return document.selection().contains(id); };
  // The search runs from the outside in, so with several selected levels the outermost counts. A
  // level also counts if what madeWith finds for it is selected.
  const auto selected = std::ranges::find_if(way, [&](const Node* node) {
    return isSelected(node->id) ||
           std::ranges::any_of(madeWith(document.version(), *node), isSelected);
  });
  if (!goesDeeper) return selected != way.end() ? **selected : *way.front();
  // One level below the selected one, or the first below the top. For a group, a subgroup and a
  // rectangle this gives 1, the subgroup, if none is selected; with the subgroup selected it gives
  // 2, the rectangle. With the rectangle selected it gives 3, which the next line caps at 2.
  const std::size_t level = selected == way.end() ? 1 : std::size_t(selected - way.begin()) + 1;
  const Node& deeper = *way[std::min(level, way.size() - 1)];
  // A locked outermost object is taken as a whole, however deep the click was to go.
  return isLocked(document.version(), *way.front()) ? *way.front() : deeper;
}

/// The box of a long slanted line, or of a large empty frame, touches much that it does not.
bool touches(const Version& version, const Node& node, const Rect& frame) {
  if (!version.box(node).touches(frame)) return false;
  if (frame.contains(version.box(node))) return true;
  if (!node.path) {
    // Something with neither path nor children has nothing finer to test, so the touching box
    // decides. Otherwise one touched child is enough.
    bool any = node.children.isEmpty();
    version.forEachChild(node,
                         [&](const Node& child) { any = any || touches(version, child, frame); });
    return any;
  }
  // A copy, as transform changes the path in place while the node's own is to stay untransformed.
  geometry::Path path = *node.path;
  path.transform(node.transformation);
  const bool isSolid =
      node.pathType == document::PathType::bitmap || (node.fill && !node.fill->isNone());
  // A frame drawn wholly inside a rectangle without fill misses its outline and so doesn't touch
  // it; with a fill it does.
  return isSolid ? geometry::touchesFill(path, frame) : geometry::touchesOutline(path, frame);
}

}  // namespace

const Node* pickedAt(const CZozivorView& view, const Pointer& at) {
  const CZozivorDoc& document = *view.GetDocument();
  const Point place = view.zoom().toDrawing(at.pixel);
  if (!at.alt) {
    const Node* object = clickedAt(view, place);
    if (!object) return nullptr;
    return &shapeMeantBy(
        document.version(),
        lockedOrItself(document.version(), meantBy(document, *object, at.control)));
  }
  std::vector<const Node*> stacked;
  for (const Node* object : objectsAt(view, place)) {
    const Node& whole = at.control ? wholeOf(document.version(), *object)
                                   : document::outermost(document.version(), *object);
    const Node* const meant =
        &shapeMeantBy(document.version(), lockedOrItself(document.version(), whole));
    // Neighbouring hits that lead to the same object count once, or a group hit through two of its
    // parts would need two clicks to get past.
    if (stacked.empty() || stacked.back() != meant) stacked.push_back(meant);
  }
  if (stacked.empty()) return nullptr;
  const auto selected = std::ranges::find(stacked, document.selection().first(), &Node::id);
  const std::size_t above = selected == stacked.end() ? 0 : std::size_t(selected - stacked.begin());
  // Goes one further than the selected one and wraps around. Of three, index 2 leads to (2 + 1) %
  // 3 = 0. If none of them is selected, above is 0 and the second is taken; a single one yields
  // itself.
  return stacked[(above + 1) % stacked.size()];
}

bool isOnSelection(const CZozivorView& view, Point place) {
  const CZozivorDoc& document = *view.GetDocument();
  if (document.selection().isEmpty()) return false;
  const Node* const clicked = clickedAt(view, place);
  // A selected object counts even if another one at the same place is what a click would hit.
  return (clicked && isSelected(document, *clicked)) ||
         std::ranges::any_of(objectsAt(view, place),
                             [&](const Node* object) { return isSelected(document, *object); });
}

void toggleSelected(CZozivorDoc& document, const Node& object) {
  if (document.selection().contains(object.id))
    return document.TreeMgr()->UnSelectNode(document.handle(object));
  const Version& version = document.version();
  std::vector<NodeId> selected{object.id};
  const bool isObjectLocked = isLocked(version, object);
  for (const NodeId id : document.selection().ids()) {
    const Node& other = *version.find(id);
    // What is selected with its group would be moved twice.
    const bool isRelated = version.isWithin(other, object.id) || version.isWithin(object, id);
    // Locked and free objects are not mixed: adding a locked one to two free ones drops both of
    // these.
    if (!isRelated && isLocked(version, other) == isObjectLocked) selected.push_back(id);
  }
  selectOnly(document, selected);
}

void selectInFrame(CZozivorDoc& document, const Rect& frame, bool touching) {
  const Version& version = document.version();
  const Node* page = activePage(version);
  if (!page) return;
  std::vector<const Node*> within = touching ? document::objectsTouching(version, *page, frame)
                                             : document::objectsInside(version, *page, frame);
  std::erase_if(within, [&](const Node* node) {
    return !goesWithOthers(version, *node) || (touching && !touches(version, *node, frame));
  });
  leaveToAllPages(version, within);
  document::Selection found;
  for (const Node* const node : within) found.add(shapeMeantBy(version, *node).id);
  std::vector<NodeId> selected = found.ids();
  for (const NodeId id : document.selection().ids()) {
    const Node& before = *version.find(id);
    // Earlier selected objects stay unless they are locked, are guidelines, or lie in an outermost
    // object that the frame has just found, which would take them twice.
    if (goesWithOthers(version, before) &&
        !found.contains(document::outermost(version, before).id)) {
      selected.push_back(id);
    }
  }
  selectOnly(document, selected);
}

void selectNext(CZozivorDoc& document, bool backwards) {
  const Version& version = document.version();
  const Node* page = activePage(version);
  if (!page) return;
  const Node* current = version.find(document.selection().first());
  std::vector<const Node*> all;
  // Inside a group the steps go round among its members and don't leave it.
  if (current && &document::outermost(version, *current) != current) {
    version.forEachChild(*version.parent(*current),
                         [&](const Node& member) { all.push_back(&member); });
  } else {
    // The painted boxes of this page and of the master page together make a frame wide enough to
    // reach the objects of both.
    Rect everywhere = version.paintedBox(*page);
    everywhere.include(version.paintedBox(version.masterPage()));
    all = document::objectsTouching(version, *page, everywhere);
  }
  // Members of a group may be hidden, or seen at other times. A body is taken with its shape.
  std::erase_if(all, [&](const Node* node) {
    return !goesWithOthers(version, *node) || !isFree(version, *node, document::toSee) ||
           isBody(*node);
  });
  leaveToAllPages(version, all);
  if (all.empty()) return;
  if (backwards) std::ranges::reverse(all);
  const auto selected = std::ranges::find(all, current);
  // Starts over at the front if the current object is last, or is not in the list, as when none is
  // selected. With A, B and C, C leads to A; backwards the list is C, B, A, so A leads to C. The
  // test for the end comes first, since selected + 1 would be invalid there.
  const bool beginsAnew = selected == all.end() || selected + 1 == all.end();
  selectOnly(document, {(beginsAnew ? all.front() : selected[1])->id});
}

}  // namespace tools
