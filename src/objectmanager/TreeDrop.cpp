/*
 * Works out what a drag over the drawing's tree would do and carries it out. While dragging and
 * again on dropping, the mouse position becomes a TreeDrop, and canDrop decides whether it is
 * possible. A clear drop goes on to carryOut, which picks the operation by the kind of what is
 * dragged and of the target. An open one is kept in `pending` while a message asks the window
 * around the tree for a menu, and the command chosen there takes it out again. Moves of objects
 * run through moveObjects, which takes them out of their groups and then follows them to the page
 * of the target.
 */
#include "module/objectmanager/TreeDrop.h"

#include <map>

#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/LayerData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/TextShapes.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/InsetraCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShowingObjects.h"
#include "module/frame/CMainFrame.h"
#include "module/objectmanager/DrawingTree.h"
#include "module/states/SelectionDrag.h"
#include "names/commands.h"
#include "names/texts/operations.h"
#include "tools/base/Creation.h"

namespace objectmanager {

using document::MouseState;
using document::Node;
using document::Nodes;
using document::Subject;
using document::TreeNodeType;
using Side = RowSpot::Side;

namespace {

constexpr std::string_view rowsFormat = "Nubix Tree Rows";

/// The one that the menu is about.
TreeDrop pending;

// Null for a handle without a document and for a node that the current version no longer has. The
// functions below that use the result unchecked rely on canDrop having been asked first.
const Node* find(const WNodeHandle& node) {
  const ZAdadTransDoc* document = node.GetDocument();
  return document ? document->version().find(node.GetStaticID()) : nullptr;
}

bool isPlainGroup(const WNodeHandle& node) {
  const Node* group = find(node);
  return group && isUngroupable(node.GetDocument()->version(), *group);
}

/// Where he has dropped objects the user goes on with them. What lies on every page is there
/// already.
void goToPage(WVGDoc& document, const WNodeHandle& page, const Nodes& objects) {
  if (find(page)->flags.master || page.GetStaticID() == document.version().data().activePage) {
    return;
  }
  document.SetActivePage(page);
  // Locked ones have stayed where they were.
  selection::choose(document, objects);
}

/// What has gone into it is not taken hold of by itself any more. A group may have gone with its
/// last members.
void selectHolder(WVGDoc& document, const WNodeHandle& holder) {
  selection::choose(document, {holder});
}

/// The step ends on the page of the target, so that redoing it leads there too.
Result moveObjects(WVGDoc& document, const Nodes& objects, const WNodeHandle& target,
                   const std::function<Result(const Subject&)>& move) {
  // Looked up before anything moves: the target can be the very group that the objects leave, and
  // that may vanish with its last member.
  const WNodeHandle page = document.handle(*document.version().pageOf(*find(target)));
  return document::allOrNothing(document, [&] {
    // The move runs as a callback, in the middle of taking the objects out of their groups. The
    // page is changed only after both have succeeded, but still inside the step.
    const Result moved = takeOutOfGroups(document, objects, [&] {
      return move({document, objects});
    });
    if (moved) goToPage(document, page, objects);
    return moved;
  });
}

// The first object decides for all of them whether this is a move between layers or one between
// pages.
Result logMoveToLayer(const Subject& objects, const WNodeHandle& layer) {
  const document::Version& version = layer.GetDocument()->version();
  const Node& first = *find(objects.nodes().front());
  const document::NodeId page = find(layer)->parent;
  // The page where the object is seen counts as well as the one that holds it, so something seen
  // on the target's page is moved there as between layers even if it belongs to another page.
  const bool isHere = version.pageOf(first)->id == page || pageWhereSeen(version, first) == page;
  return isHere ? LogLayerMoveTo(objects, layer) : LogPageMoveTo(objects, layer);
}

Result moveToLayer(WVGDoc& document, const Nodes& objects, const WNodeHandle& layer) {
  return moveObjects(document, objects, layer,
                     [&](const Subject& subject) { return logMoveToLayer(subject, layer); });
}

/// What comes onto a page goes to the layer there that it lies on here.
const Node* layerFor(const document::Version& version, const Node& object, const Node& page) {
  // Null when the object lies on no layer or when the page is the one for all pages. canDrop
  // refuses such a drop, which is why moveToPage can use the result without a test.
  const Node* const layer = version.layerOf(object);
  return layer && !page.flags.master
             ? layerOnPage(version, page, layer->details->layer->onMasterPage)
             : nullptr;
}

Result moveToPage(WVGDoc& document, const Nodes& objects, const WNodeHandle& page) {
  // Sorted by the layer of arrival, as one drag may hold objects from several layers. Three
  // objects, two from one layer and one from another, make two entries and so two moves. Within an
  // entry they keep the order in which they were dragged.
  std::map<document::NodeId, Nodes> layers;
  for (const WNodeHandle& each : objects) {
    const Node& object = *find(each);
    // What may not be changed is left out here. If nothing remains, the map stays empty and the
    // move below is refused with a reason instead of passing as a success.
    if (!isFree(document.version(), object, document::toChange)) continue;
    layers[layerFor(document.version(), object, *find(page))->id].push_back(each);
  }
  return moveObjects(document, objects, page, [&](const Subject&) {
    Result moved = layers.empty() ? document::refused(texts::operationNoObject) : Result();
    for (const auto& [layer, those] : layers) {
      // After a first failure the remaining layers are skipped, and the failed result makes
      // allOrNothing drop the moves already made.
      if (moved) moved = logMoveToLayer({document, those}, document.handle(layer));
    }
    return moved;
  });
}

/// Beside one that is on every page a layer is so too. What all pages had on it comes to the page
/// onto which it is dropped.
Result moveLayer(WVGDoc& document, const TreeDrop& drop) {
  const document::Version& version = document.version();
  const Node& target = *find(drop.target);
  const bool isMaster = target.flags.master;
  // Beside a layer of a single page it is not the dragged row that moves, but the layer on the
  // target's page that belongs to the same layer of the master page. Only if there is none is the
  // dragged one taken.
  const Node* const there =
      isMaster ? nullptr
               : layerOnPage(version, *version.pageOf(target),
                             find(drop.dragged.front())->details->layer->onMasterPage);
  const WNodeHandle layer = there ? document.handle(*there) : drop.dragged.front();
  return document::allOrNothing(document, [&] {
    // Switched before it is placed. An ordinary layer dropped above one that is on every page has
    // false here against true, so it is first put on all pages and then moved above the target.
    if (find(layer)->flags.master != isMaster) {
      if (const Result made = LogLayerOnAllPages(document, layer, isMaster); !made) return made;
    }
    // A page offers no neighbour to go above or below, so the switch was all there was to do.
    if (target.treeNodeType == TreeNodeType::page) return Result();
    return LogLayerMove(document, drop.target, layer, drop.side == Side::above);
  });
}

Result besideObject(WVGDoc& document, const Nodes& objects, const WNodeHandle& target,
                    bool isInFront) {
  // canDrop has looked only at the row of the drop, while the target here can be another node: a
  // member of that group, or the group around the dragged objects. So it is tested once more.
  if (!canGoTo(document.version(), *find(target))) {
    return document::refused(texts::operationLayerLocked);
  }
  return moveObjects(document, objects, target, [&](const Subject& subject) {
    return isInFront ? LogArrangeBeforeObject(subject, target)
                     : LogArrangeAfterObject(subject, target);
  });
}

Result groupWith(WVGDoc& document, const Nodes& objects, const WNodeHandle& target) {
  // A group takes the objects in as further members, in front of the one that GetBelow gives, and
  // no new group is put around it. A group without members has no such neighbour and is grouped
  // like a single object.
  if (isPlainGroup(target) && target.GetBelow()) {
    return besideObject(document, objects, target.GetBelow(), true);
  }
  return document::allOrNothing(document, [&] {
    // Names the whole step as a grouping, although a move may be logged in it first.
    document.GetTransactionMgr()->NameStep(document::Operation::group);
    // The group lies where its target lay. Words and the shape that they fill are there already.
    Nodes others = objects;
    // Words dropped on the shape that they fill, or that shape dropped on its words, need no move.
    // If they were all that was dragged, `others` is empty and only the grouping is left.
    std::erase_if(others, [&](const WNodeHandle& each) {
      return shapeFilledBy(*find(each)) == target.GetStaticID() ||
             shapeFilledBy(*find(target)) == each.GetStaticID();
    });
    const Result beside = others.empty() ? Result() : besideObject(document, others, target, false);
    if (!beside) return beside;
    // Built from the full list and not from `others`, so that those spared the move still become
    // members.
    Nodes all = objects;
    all.push_back(target);
    return LogGroup({document, all}).result();
  });
}

Result placeInState(WVGDoc& document, const TreeDrop& drop) {
  return document::allOrNothing(document, [&] {
    const Result placed = moveObjects(
        document, drop.dragged, drop.target,
        [&](const Subject& subject) { return LogROContents(subject, drop.target, drop.state); });
    // In the state that is shown it can still be seen.
    if (placed && shownStateOf(*find(drop.target)) != drop.state)
      selectHolder(document, drop.target);
    return placed;
  });
}

// The parts are a template argument so that each combination is a plain function that fits into
// the command table. Only the first dragged node gives its looks, and the target receives them.
template <int parts>
Result copyLooks(WVGDoc& document, const TreeDrop& drop) {
  return LogCopyStyle({document, {drop.target}}, drop.dragged.front(), parts);
}

// False for an empty handle too, so it can be asked before the target is known to exist.
bool isObject(const WNodeHandle& node) {
  return node && !isStructural(node.GetTreeNodeType());
}

PlaceInsideTarget containerFor(const TreeDrop& drop) {
  // The cast holds because dropAt takes the target from a WVGDoc. A TreeDrop built in another way
  // has to keep to that.
  const auto* const document = static_cast<const WVGDoc*>(drop.target.GetDocument());
  return GetPlaceInsideTargetOfRow(*document, drop.target, drop.dragged);
}

Result placeInside(WVGDoc& document, const TreeDrop& drop) {
  // The container may be another node than the target. The page to go to follows from the target,
  // while the objects go into the container, which is selected afterwards.
  const WNodeHandle container = containerFor(drop).container;
  return document::allOrNothing(document, [&] {
    const Result placed =
        moveObjects(document, drop.dragged, drop.target,
                    [&](const Subject& subject) { return PlaceInside(subject, container); });
    if (placed) selectHolder(document, container);
    return placed;
  });
}

/// Of the tree's rows, or of what is dragged out of the drawing.
Nodes draggedNodes(const WVGDoc& document, const COleDataObject& data) {
  // Rows come first, and the drawing's selection is asked only when the data holds none. Neither
  // gives an empty list, which canDrop refuses.
  if (data.IsDataAvailable(rowsFormat)) {
    const std::any rows = data.attached();
    if (const auto* nodes = std::any_cast<Nodes>(&rows)) return *nodes;
  }
  return isDraggedFrom(document) ? document.handles(document::selectedNow(document)) : Nodes();
}

/// `marked` is the row where the tree shows it.
TreeDrop dropAt(CWnd& window, const COleDataObject& data, PixelPoint at, RowId& marked) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  auto* const tree = dynamic_cast<CRowsCtrl*>(&window);
  // An early return leaves `marked` untouched, so callers have to set it beforehand.
  if (!document || !tree) return {};
  TreeDrop drop{.dragged = draggedNodes(*document, data)};
  const bool isOfObjects = !drop.dragged.empty() && isObject(drop.dragged.front());
  const RowSpot spot = tree->GetSpot(at, !isOfObjects);
  marked = DrawingTree::nodeOf(spot.row);
  drop.target = document->handle(marked);
  drop.side = spot.side;
  drop.state = DrawingTree::emptyStateOf(spot.row);
  // A state can be meant in two ways. A state without contents has a row of its own, which is
  // marked while the target is the node behind it. A state with contents shows as a group; then
  // that row stays marked, but the target becomes the rollover that contains it.
  if (drop.state != MouseState::none) {
    marked = spot.row;
  } else if (const Node* const group = find(drop.target)) {
    drop.state = stateOfGroup(*group);
    if (drop.state != MouseState::none)
      drop.target = document->handle(*containerOf(document->version(), *group));
  }
  // Above and below mean nothing for a state, so the whole row is marked wherever in it the mouse
  // is.
  if (drop.state != MouseState::none) drop.side = Side::on;
  return drop;
}

}  // namespace

Result moveSelectionToLayer(WVGDoc& document, const WNodeHandle& layer) {
  // Who clicks into a shape selects the words there, and means both. Their row is theirs alone.
  const Nodes objects =
      document.handles(nodesMeant(document.version(), document::selectedNow(document),
                                  document::toChange, document::Partners::together));
  // An empty list has to stop here, since the choice between layer and page move looks at the
  // first object.
  return objects.empty() ? document::refused(texts::operationNoObject)
                         : moveToLayer(document, objects, layer);
}

bool TreeDrop::isOpen() const {
  // An object let go on the row of a rectangle is open, as it could be grouped with it, put inside
  // or give its looks. Let go between two rows, or on a plain group, it has one meaning and is
  // carried out at once.
  return isAsked || (side == Side::on && state == MouseState::none && isObject(target) &&
                     !isPlainGroup(target));
}

bool canDrop(const TreeDrop& drop) {
  const Node* target = find(drop.target);
  // A macro may have deleted some on the way.
  if (!target || drop.dragged.empty() ||
      !std::ranges::all_of(drop.dragged, &WNodeHandle::NodeInUse))
    return false;
  const document::Version& version = drop.target.GetDocument()->version();
  // The first dragged node stands for the kind of all: pages, layers and objects are not mixed in
  // one drag.
  const Node& first = *find(drop.dragged.front());
  if (first.treeNodeType == TreeNodeType::page) {
    // The master page neither moves nor serves as a neighbour, and a page cannot be put beside
    // itself.
    return target->treeNodeType == TreeNodeType::page && target->id != first.id &&
           target->id != document::masterPage && first.id != document::masterPage;
  }
  if (first.treeNodeType == TreeNodeType::layer) {
    if (target->treeNodeType == TreeNodeType::page) return isOrdinaryLayer(first);
    // Two layers that belong to the same layer of the master page are the same row to the user, so
    // one cannot go beside the other. A layer that is not ordinary may only go beside one of its
    // own kind, because moveLayer would otherwise switch it.
    return target->treeNodeType == TreeNodeType::layer &&
           target->details->layer->onMasterPage != first.details->layer->onMasterPage &&
           (isOrdinaryLayer(first) || first.flags.master == target->flags.master);
  }
  // The rollover that is being edited can be given more in its other states too.
  const bool isEdited = drop.state != MouseState::none && openRollover(version) == target;
  return std::ranges::all_of(drop.dragged, [&](const WNodeHandle& each) {
    const Node& object = *find(each);
    const Node* const place =
        target->treeNodeType == TreeNodeType::page ? layerFor(version, object, *target) : target;
    const bool isRollover = shownStateOf(object) != MouseState::none;
    // One object that cannot go there refuses the whole drop. That is so if the page has no layer
    // for it, if the place is locked, if a rollover would land in the state of a rollover, or if
    // the target lies within the object itself.
    return place && (isEdited || canGoTo(version, *place)) &&
           !(isRollover && drop.state != MouseState::none) && !version.isWithin(*target, object.id);
  });
}

Result carryOut(WVGDoc& document, const TreeDrop& drop) {
  // The empty result passes for a success, so a caller that must know whether anything happened
  // has to ask canDrop and isOpen itself, as OnDrop does.
  if (!canDrop(drop) || drop.isOpen()) return {};
  const TreeNodeType type = drop.dragged.front().GetTreeNodeType();
  if (type == TreeNodeType::page) {
    return LogPageMove(document, drop.dragged.front(), drop.target, drop.side == Side::above);
  }
  if (type == TreeNodeType::layer) return moveLayer(document, drop);
  // Tested before the layer and page targets and before the side, since a state gives the drop its
  // whole meaning.
  if (drop.state != MouseState::none) return placeInState(document, drop);
  if (drop.target.IsLayer()) return moveToLayer(document, drop.dragged, drop.target);
  if (drop.target.IsPage()) return moveToPage(document, drop.dragged, drop.target);
  // Only plain groups come this far: any other object hit on its row has been turned away above as
  // open.
  if (drop.side == Side::on) return groupWith(document, drop.dragged, drop.target);
  return besideObject(document, drop.dragged, drop.target, drop.side == Side::above);
}

void leaveOpen(TreeDrop drop) {
  // There is one place for it, so a later drop replaces one that was never answered.
  pending = std::move(drop);
}

void addDropCommands(DocumentCommands& map) {
  struct Row {
    UINT command;
    Result (*run)(WVGDoc& document, const TreeDrop& drop);
    bool (*isPossible)(const TreeDrop& drop) = [](const TreeDrop& drop) {
      return isObject(drop.target);
    };
  };
  using Copy = IDrawCopyStyleData;
  // The plus sign where this is used turns the lambda into the plain function pointer that a row
  // holds.
  constexpr auto isOfLayers = [](const TreeDrop& drop) {
    return drop.dragged.front().IsLayer() && drop.target.IsLayer();
  };
  // Static, because the handlers registered below keep references to the rows after this function
  // has returned.
  static constexpr Row rows[] = {
      {cmd::dropInFront,
       [](WVGDoc& document, const TreeDrop& drop) {
         return besideObject(document, drop.dragged, drop.target, true);
       }},
      {cmd::dropBehind,
       [](WVGDoc& document, const TreeDrop& drop) {
         return besideObject(document, drop.dragged, drop.target, false);
       }},
      {cmd::groupWithObject,
       [](WVGDoc& document, const TreeDrop& drop) {
         return groupWith(document, drop.dragged, drop.target);
       }},
      {cmd::takeOutOfGroup,
       [](WVGDoc& document, const TreeDrop& drop) {
         // The objects land in front of the group that holds the first of them.
         const WNodeHandle group = drop.dragged.front().GetAbove();
         return besideObject(document, drop.dragged, group, true);
       },
       [](const TreeDrop& drop) { return isPlainGroup(drop.dragged.front().GetAbove()); }},
      {cmd::dropInsideObject, &placeInside,
       [](const TreeDrop& drop) {
         return containerFor(drop).answer == PlaceInsideTarget::Answer::accepted;
       }},
      {cmd::placeInRolloverState, &placeInState},
      {cmd::dropOnLayer,
       [](WVGDoc& document, const TreeDrop& drop) {
         return moveToLayer(document, drop.dragged, drop.target);
       },
       [](const TreeDrop& drop) {
         return isObject(drop.dragged.front()) && drop.target.IsLayer();
       }},
      {cmd::copyFillHere, &copyLooks<Copy::fill>},
      {cmd::copyOutlineHere, &copyLooks<Copy::pen | Copy::outlineColour>},
      {cmd::copyAllPropertiesHere,
       &copyLooks<Copy::pen | Copy::outlineColour | Copy::fill | Copy::textAttributes>},
      {cmd::dropLayerAbove,
       [](WVGDoc& document, const TreeDrop& drop) {
         // A new drop is made with the side that the command names, whatever side the mouse was
         // on.
         return moveLayer(document, {drop.dragged, drop.target, Side::above});
       },
       +isOfLayers},
      {cmd::dropLayerBelow,
       [](WVGDoc& document, const TreeDrop& drop) {
         return moveLayer(document, {drop.dragged, drop.target, Side::below});
       },
       +isOfLayers},
      {cmd::switchLayerOnEveryPage,
       [](WVGDoc& document, const TreeDrop& drop) {
         const WNodeHandle& layer = drop.dragged.front();
         // The negated flag makes this a switch both ways: a layer of one page goes onto all, and
         // one on all pages goes back to one.
         return LogLayerOnAllPages(document, layer, !find(layer)->flags.master);
       },
       [](const TreeDrop& drop) {
         const Node* layer = find(drop.dragged.front());
         return layer->treeNodeType == TreeNodeType::layer && isOrdinaryLayer(*layer);
       }},
  };
  for (const Row& row : rows) {
    map.command(row.command,
                [&row](WVGDoc& document) {
                  // Emptied before it runs, so each drop is used once. A second command finds
                  // nothing dragged and does nothing.
                  const TreeDrop drop = std::exchange(pending, {});
                  // Asked again, because the drawing may have changed while the menu was open.
                  if (canDrop(drop)) tools::report(row.run(document, drop));
                })
        .update(row.command, [&row](WVGDoc& document, CCmdUI& ui) {
          const bool isForState = pending.state != MouseState::none;
          // The order matters: canDrop makes sure that there is a target and something dragged,
          // which the tests of the rows use unchecked. When a state was meant, only
          // placeInRolloverState passes the comparison; without one, that command is the only one
          // to fail it.
          ui.Enable(canDrop(pending) && pending.target.GetDocument() == &document &&
                    isForState == (row.command == cmd::placeInRolloverState) &&
                    row.isPossible(pending));
        });
  }
}

COleDataSource offerRows(Nodes nodes) {
  COleDataSource data;
  // Without this entry draggedNodes would not look at the attached nodes at all.
  data.CacheData(rowsFormat, "");
  data.Attach(std::move(nodes));
  return data;
}

unsigned TreeDropTarget::OnDragOver(CWnd& tree, const COleDataObject& data, UINT keys,
                                    PixelPoint at) {
  // Remembered here because OnDrop is not told the keys, and the button is up by then.
  isByRightButton_ = keys & MK_RBUTTON;
  RowId marked = topRow;
  const TreeDrop drop = dropAt(tree, data, at, marked);
  const bool isPossible = canDrop(drop);
  // The marked row is shown and not the target, as the two differ for the states of a rollover. An
  // impossible drop clears the mark left by the last position.
  dynamic_cast<CRowsCtrl&>(tree).ShowSpot(isPossible ? std::optional(RowSpot{marked, drop.side})
                                                     : std::nullopt);
  return isPossible ? DROPEFFECT_MOVE : DROPEFFECT_NONE;
}

void TreeDropTarget::OnDragLeave(CWnd& tree) {
  dynamic_cast<CRowsCtrl&>(tree).ShowSpot(std::nullopt);
}

bool TreeDropTarget::OnDrop(CWnd& tree, const COleDataObject& data, unsigned, PixelPoint at) {
  OnDragLeave(tree);
  RowId marked = topRow;
  // Worked out anew for the point of the drop, not taken over from the last movement.
  TreeDrop drop = dropAt(tree, data, at, marked);
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document || !canDrop(drop)) return false;
  keepDragged();
  // Pages never ask, even by the right button, as none of the menu's commands is meant for them.
  drop.isAsked = isByRightButton_ && !drop.dragged.front().IsPage();
  if (!drop.isOpen()) {
    // True is returned even if the operation was refused: the drop has been dealt with, and the
    // report carries the reason.
    tools::report(carryOut(*document, drop));
    return true;
  }
  // The drag has to be over before a menu can open.
  leaveOpen(drop);
  tree.GetParent()->PostMessage(askAfterDrop, {}, tree.ClientToScreen(at));
  return true;
}

}  // namespace objectmanager
