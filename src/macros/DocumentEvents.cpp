/*
 * Translates what a step did to a drawing into the events that macros hear. Two sources feed one
 * list: the difference between the drawing before and after the step shows what came, went or
 * changed, and the step's transactions show how shapes were handled. A transaction is matched by
 * its operation against a table and, where the operation alone says too little, by its own
 * versions or data. The caller's isHeard decides which events are looked for, which saves most of
 * the work when nobody listens.
 */
#include "module/macros/DocumentEvents.h"

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/PageTree.h"
#include "document/TextFrames.h"
#include "document/Transaction.h"
#include "document/TransactionTable.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "module/macros/ProgramEvents.h"

namespace macros {
namespace {

using document::Node;
using document::Operation;
using document::TreeNodeType;

/// How an object was changed, as the handler is told.
enum Change {
  // Single bits, so that one news can carry several: a new fill and a new outline together make 1
  // + 2 = 3.
  fill = 1,
  outline = 2,
  lens = 4,
  effect = 8,
  link = 16,
  lock = 32,
  style = 64,
  text = 128
};

// One operation and the event it stands for; change holds bits of Change and stays 0 for events
// other than shapeChange.
struct Row {
  Operation operation;
  int event;
  int change = 0;
};
// An operation without a row isn't told of from here, but tellOfEffects(), tellOfLooks() or
// tellOfParts() may still pick it up.
constexpr Row rows[] = {
    {Operation::takeOutContents, shapeReorder},
    {Operation::placeInside, shapeReorder},
    {Operation::move, shapeReorder},
    {Operation::align, shapeReorder},
    {Operation::toFront, shapeReorder},
    {Operation::toBack, shapeReorder},
    {Operation::forwardOne, shapeReorder},
    {Operation::backOne, shapeReorder},
    {Operation::reverseOrder, shapeReorder},
    {Operation::moveToLayer, shapeReorder},
    {Operation::putInFront, shapeReorder},
    {Operation::putBehind, shapeReorder},
    {Operation::moveTo, shapeReorder},
    {Operation::moveToPage, shapeReorder},
    {Operation::stretch, shapeTransform},
    {Operation::rotate, shapeTransform},
    {Operation::skew, shapeTransform},
    {Operation::clearTransformations, shapeTransform},
    {Operation::stretchTo, shapeTransform},
    {Operation::transform, shapeTransform},
    {Operation::project, shapeTransform},
    {Operation::changeObject, shapeConvert},
    {Operation::editCurve, shapeConvert},
    {Operation::editPolygon, shapeConvert},
    {Operation::closeCurves, shapeConvert},
    {Operation::openCurves, shapeConvert},
    {Operation::envelope, shapeConvert},
    {Operation::clearEnvelope, shapeConvert},
    {Operation::perspective, shapeConvert},
    {Operation::clearPerspective, shapeConvert},
    {Operation::convertToCurves, shapeConvert},
    {Operation::distortion, shapeConvert},
    {Operation::clearDistortion, shapeConvert},
    {Operation::replaceObjects, shapeConvert},
    {Operation::cutCorners, shapeConvert},
    {Operation::fill, shapeChange, fill},
    {Operation::outlineColour, shapeChange, outline},
    {Operation::outlineWidth, shapeChange, outline},
    {Operation::outline, shapeChange, outline},
    {Operation::lens, shapeChange, lens},
    {Operation::cropBitmaps, shapeChange, effect},
    {Operation::resizeCanvas, shapeChange, effect},
    {Operation::maskColours, shapeChange, effect},
    {Operation::bitmapEffect, shapeChange, effect},
    {Operation::convertColours, shapeChange, effect},
    {Operation::changePicture, shapeChange, effect},
    {Operation::colourMode, shapeChange, effect},
    {Operation::resampleBitmaps, shapeChange, effect},
    {Operation::bitmapFilter, shapeChange, effect},
    {Operation::linkAddress, shapeChange, link},
    {Operation::bookmark, shapeChange, link},
    {Operation::targetFrame, shapeChange, link},
    {Operation::lock, shapeChange, lock},
    {Operation::applyStyle, shapeChange, style},
    {Operation::revertToStyle, shapeChange, style},
};

/// Operations that make the group of an effect, or change it.
constexpr Operation ofEffects[] = {Operation::extrude, Operation::blend, Operation::contour,
                                   Operation::dropShadow};

bool isShape(const Node& node) {
  return !document::isStructural(node.treeNodeType);
}

/// What came, or went, together with what it lies in is not told of.
bool isWhole(const Node& node, const document::Version& other) {
  // The parent is sought in the version where the node itself is missing. For a new group of three
  // shapes, the group's parent was there before but the group wasn't, so one creation is told of,
  // not four.
  return other.find(node.parent) != nullptr;
}

/// A layer stands on every page, and is told of once.
bool isShown(const Node& layer, const document::Version& version) {
  // An ordinary layer passes only if its parent is the active page of the given version; layers of
  // other kinds pass in any case.
  return !document::isOrdinaryLayer(layer) || layer.parent == version.data().activePage;
}

/// Whether a page or a layer is another one itself, whatever lies on it.
bool isChanged(const Node& before, const Node& after) {
  return before.flags != after.flags || before.place != after.place ||
         before.details != after.details;
}

// Serves a single call: it keeps references to the caller's step and isHeard, and find() moves the
// news out of it.
class Finder {
 public:
  Finder(const document::StepNews& step, const std::function<bool(int event)>& isHeard)
      : step_(step), isHeard_(isHeard) {}

  std::vector<DocumentNews> find() {
    constexpr int found[] = {layerCreate, layerDelete, layerChange, pageCreate,
                             pageDelete,  pageChange,  shapeCreate, shapeDelete};
    if (std::ranges::any_of(found, isHeard_)) compare();
    constexpr int done[] = {shapeReorder, shapeTransform, shapeConvert, shapeChange};
    if (!std::ranges::any_of(done, isHeard_)) return std::move(news_);
    // News from compare() already stand in the list; these follow in the order of the
    // transactions, so a shape moved and then filled gets shapeReorder before shapeChange.
    for (const auto& transaction : step_.transactions) {
      const Operation operation = document::transactionType(transaction->operation()).operation;
      for (const Row& row : rows) {
        if (row.operation == operation) tellOfNodes(*transaction, row.event, row.change);
      }
      if (std::ranges::count(ofEffects, operation) > 0) tellOfEffects(*transaction);
      // What a search has found was given another look.
      if (operation == Operation::changeLook) tellOfLooks(*transaction);
      // Goes by the kind of data and not by the operation, so every transaction is asked.
      tellOfParts(*transaction);
    }
    return std::move(news_);
  }

 private:
  void tell(int event, document::NodeId node, int number = 0) {
    if (isHeard_(event)) news_.push_back({event, node, number});
  }
  void tellOfNodes(const IDrawTransaction& transaction, int event, int change = 0) {
    if (!isHeard_(event)) return;
    for (const WNodeHandle& handle : transaction.nodes()) {
      // Looked up at the end of the whole step, not of the transaction: a shape that a later
      // transaction deleted, or one that lies on no page, gets no news.
      const Node* const node = step_.after.find(handle.GetStaticID());
      if (node && isShape(*node) && step_.after.pageOf(*node)) tell(event, node->id, change);
    }
  }

  void tellOfEffects(const IDrawTransaction& transaction) {
    if (!isHeard_(shapeChange)) return;
    // A group that the transaction has only just made has no node before, and is left to compare()
    // as a new shape.
    for (const auto& [before, after] : diff(transaction.before(), transaction.after())) {
      if (before && after && document::isEffectGroup(*after) &&
          document::effectOf(*before) != document::effectOf(*after))
        tell(shapeChange, after->id, effect);
    }
  }

  void tellOfLooks(const IDrawTransaction& transaction) {
    // One of very many in a step doesn't tell what it has changed itself.
    const bool tells = !transaction.before().isSameAs(transaction.after());
    // The fallback compares the whole step, so the bits may then include what its other
    // transactions changed in the same object.
    const document::Version& from = tells ? transaction.before() : step_.before;
    const document::Version& to = tells ? transaction.after() : step_.after;
    for (const WNodeHandle& handle : transaction.nodes()) {
      const Node* const before = from.find(handle.GetStaticID());
      const Node* const after = to.find(handle.GetStaticID());
      if (!before || !after) continue;
      tell(shapeChange, after->id,
           (before->fill != after->fill ? fill : 0) |
               (before->outline != after->outline ? outline : 0) |
               (document::isText(*after) && before->details != after->details ? text : 0));
    }
  }

  // Creations and changes are told of one by one, but what is gone has no node left to name and is
  // only counted. Deleting two shapes and a page with five others tells pageDelete with 1 and
  // shapeDelete with 2, since the five went together with their parent.
  void compare() {
    int layers = 0, pages = 0, shapes = 0;
    for (const auto& [before, after] : step_.changes()) {
      const Node& node = after ? *after : *before;
      const bool isPage = node.treeNodeType == TreeNodeType::page;
      const bool isLayer = node.treeNodeType == TreeNodeType::layer;
      if (!isPage && !isLayer && !isShape(node)) continue;
      // Asked in the version that holds the layer: the later one or, for a deleted layer, the
      // earlier one.
      if (isLayer && !isShown(node, after ? step_.after : step_.before)) continue;
      if (before && after) {
        if ((isPage || isLayer) && isChanged(*before, *after))
          tell(isPage ? pageChange : layerChange, node.id);
      } else if (after && (isPage || isWhole(node, step_.before))) {
        tell(isPage ? pageCreate : isLayer ? layerCreate : shapeCreate, node.id);
      } else if (before && (isPage || isWhole(node, step_.after))) {
        ++(isPage ? pages : isLayer ? layers : shapes);
      }
    }
    for (const auto& [event, count] :
         {std::pair(layerDelete, layers), {pageDelete, pages}, {shapeDelete, shapes}}) {
      if (count > 0) tell(event, document::noNode, count);
    }
  }

  /// Where the operation's data says what was changed.
  void tellOfParts(IDrawTransaction& transaction) {
    if (const auto* overprint = transaction.data<IDrawOverprintData>()) {
      tellOfNodes(transaction, shapeChange, overprint->isFill ? fill : outline);
    } else if (const auto* copied = transaction.data<IDrawCopyStyleData>()) {
      using enum IDrawCopyStyleData::Part;
      // Pen and outline colour both end up as outline. In this block the plain name fill would
      // mean the part, so the bit is written Change::fill; copying pen and fill gives 2 + 1 = 3.
      const int parts = copied->parts;
      tellOfNodes(transaction, shapeChange,
                  (parts & (pen | outlineColour) ? outline : 0) |
                      (parts & IDrawCopyStyleData::fill ? Change::fill : 0) |
                      (parts & textAttributes ? text : 0));
    } else if (const auto* reverted = transaction.data<IDrawRevertToMasterData>()) {
      const document::OwnOfClone& parts = reverted->parts;
      // One revert can bring up to three news for an object: its look, its transformation and its
      // shape. Fill and colour mask together make 1 + 8 = 9.
      const int change = (parts.fill ? Change::fill : 0) | (parts.outline ? outline : 0) |
                         (parts.colourMask ? effect : 0);
      if (change) tellOfNodes(transaction, shapeChange, change);
      if (parts.transformation) tellOfNodes(transaction, shapeTransform);
      if (parts.shape) tellOfNodes(transaction, shapeConvert);
    }
  }

  const document::StepNews& step_;
  const std::function<bool(int event)>& isHeard_;
  std::vector<DocumentNews> news_;
};

}  // namespace

std::vector<DocumentNews> newsOf(const document::StepNews& step,
                                 const std::function<bool(int event)>& isHeard) {
  return Finder(step, isHeard).find();
}

}  // namespace macros
