/*
 * Answers what a place on the active page means to the user and what the selection holds. The
 * searches turn pixels into drawing lengths by the view's zoom and find nothing while there is no
 * active page. clickedAt weighs the object that was hit against the smallest outline around the
 * place, and isMeantBeside weighs a point or side of the selection against another object. The
 * answers are worked out anew from the document, which selectOnly alone changes here.
 */
#include "tools/base/Pointing.h"

#include <unordered_set>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "base/Directions.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/PageData.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/preferences/WPrefsApp.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Hits.h"
#include "geometry/Subpaths.h"
#include "tools/base/Creation.h"

namespace tools {

namespace {

/// A frame around most of the page. Who clicks within it means the paper.
bool isBorder(const document::Version& version, const document::Node& frame) {
  // Both sides must exceed this share: on a page of 1000 by 800 a frame of 750 by 500 is no
  // border, as 500 is less than 560. The active page is not checked for null, so a caller must
  // have found something on it first.
  constexpr double most = 0.7;
  const Rect page = activePage(version)->details->page->area(), box = version.box(frame);
  return double(box.width()) > most * double(page.width()) &&
         double(box.height()) > most * double(page.height());
}

/// That of such places of certain objects which a pointer there means, if any.
std::optional<document::Snapped> placeOn(const CZozivorView& view, Point near,
                                         document::SnapKinds kinds,
                                         const std::function<bool(const document::Node&)>& counts) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* const page = activePage(version);
  if (!page) return std::nullopt;
  document::SnapFinder finder;
  const document::Snapped* const found =
      finder.find(version, *page, {.ofObjects = kinds, .ofGuidelines = {}},
                  {.pointer = near, .pixel = view.zoom().pixelsInDrawing(1), .counts = counts});
  // The result is copied out, because the finder that gave the pointer ends with this function.
  return found ? std::optional(*found) : std::nullopt;
}

/// And no words, nor a picture of something else.
bool hasOwnOutline(const document::Node& object) {
  return object.path && object.flags.nodeEditable && !document::isText(object) &&
         object.pathType != document::PathType::guideline;
}

}  // namespace

const document::Node* objectAt(const CZozivorView& view, Point place, double pixels) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* page = activePage(version);
  const double within = view.zoom().pixelsInDrawing(pixels);
  return page ? document::objectAt(version, *page, place, within) : nullptr;
}

std::vector<const document::Node*> objectsAt(const CZozivorView& view, Point place, double pixels) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* page = activePage(version);
  if (!page) return {};
  return document::objectsAt(version, *page, place, view.zoom().pixelsInDrawing(pixels));
}

const document::Node* outlineAround(const CZozivorView& view, Point place, document::Bars to) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* page = activePage(version);
  if (!page) return nullptr;
  // This is the area of the bounding box, not of the outline, so a thin diagonal shape counts as a
  // large one. The factors become doubles before they are multiplied, which keeps big boxes from
  // overflowing.
  const auto areaOf = [&](const document::Node* node) {
    return double(version.box(*node).width()) * double(version.box(*node).height());
  };
  const document::Node* smallest = nullptr;
  for (const document::Node* node : version.drawn(*page, Rect::between(place, place))) {
    if (!hasOwnOutline(*node) || !isFree(version, *node, to) || isCutOff(version, *node, place) ||
        !node->transformation.isInvertible())
      continue;
    // An equal area does not skip the node, so of two outlines of the same size the later one in
    // drawing order is returned. The cheap comparison also saves the fill test for larger ones.
    if (smallest && areaOf(node) > areaOf(smallest)) continue;
    // The place is taken into the object's own coordinates, where its path lies; hence the test
    // for an invertible transformation above.
    if (geometry::isInFill(geometry::subpathsThatAre(true, *node->path),
                           node->transformation.inverted().map(RealPoint(place)))) {
      smallest = node;
    }
  }
  return smallest;
}

const document::Node* clickedAt(const CZozivorView& view, Point place) {
  const document::Node* const hit = objectAt(view, place);
  if (!preferences().GetEasyUnfillSelection()) return hit;
  const document::Node* const frame = outlineAround(view, place);
  const document::Version& version = view.GetDocument()->version();
  if (!frame || frame == hit || isBorder(version, *frame)) return hit;
  // The outline wins if nothing was hit, if isMeantBefore prefers it, or if the hit lies behind it
  // and has a box that contains the outline's. So a click inside an empty rectangle on a large
  // filled panel takes the rectangle, not the panel.
  const bool isMeant =
      !hit || isMeantBefore(version, *frame, *hit, place) ||
      (version.isBehind(*hit, *frame) && version.box(*hit).contains(version.box(*frame)));
  return isMeant ? frame : hit;
}

const document::Node* activePage(const document::Version& version) {
  return version.find(version.data().activePage);
}

const document::Node& wholeOf(const document::Version& version, const document::Node& object) {
  const document::Node* whole = &object;
  // The walk goes on to the root instead of stopping at the first match, so the outermost group or
  // instance wins. An open symbol is passed over, which leaves the objects inside it reachable by
  // themselves.
  for (const document::Node* at = &object; at; at = version.parent(*at)) {
    if (at->treeNodeType == document::TreeNodeType::linkGroup) whole = at;
    if (at->treeNodeType == document::TreeNodeType::symbolInstance && !isOpenSymbol(version, *at)) {
      whole = at;
    }
  }
  return *whole;
}

bool canReshape(const document::Version& version, const document::Node& object) {
  return hasOwnOutline(object) && isFree(version, object, document::toReshape);
}

std::vector<Cuttable> cuttableIn(const CZozivorDoc& document, const geometry::Path& area) {
  const document::Version& version = document.version();
  const document::Node* page = activePage(version);
  if (!page) return {};
  std::vector<Cuttable> all, selected;
  std::unordered_set<document::NodeId> known;
  for (const document::Node* node : version.drawn(*page, area.pointBox())) {
    // A lid stands for the shape of its body. Several drawn nodes can thus lead to the same shape,
    // and `known` keeps it from being cut twice.
    if (isLid(version, *node)) node = version.find(shapeOfBody(version, node->id));
    if (!canReshape(version, *node) || !known.insert(node->id).second) continue;
    const auto way = wayToCut(version, *node, area);
    if (!way) continue;
    all.push_back({node->id, *way});
    if (isSelected(document, *node)) selected.push_back(all.back());
  }
  // If three objects can be cut here and one of them is selected, only that one is returned.
  return selected.empty() ? all : selected;
}

bool isSelected(const CZozivorDoc& document, const document::Node& node) {
  const document::Version& version = document.version();
  for (const document::Node* at = &node; at; at = version.parent(*at)) {
    if (document.selection().contains(at->id)) return true;
    // An ancestor may stand for another shape, whose own ancestors then count as well. Comparing
    // the addresses keeps the recursion from starting again on the same node.
    const document::Node& shape = shapeMeantBy(version, *at);
    if (&shape != at && isSelected(document, shape)) return true;
  }
  return false;
}

CSnappingManager::How pointsOfSelection(const CZozivorDoc& document) {
  // The lambda holds the document by reference, so the result must not outlive it.
  return {.counts = [&document](const document::Node& node) { return isSelected(document, node); },
          .onlyPoints = true};
}

std::optional<document::Snapped> placeOnSelection(const CZozivorView& view, Point near,
                                                  document::SnapKinds kinds) {
  return placeOn(view, near, kinds, pointsOfSelection(*view.GetDocument()).counts);
}

// Compares how far the hand misses the held place with how far it is from the middle of the other
// object. With a miss of 3 and a middle 2 away the other object is meant; with the middle 10 away
// the selection can still win. All lengths are in drawing units, the pixel limit being converted
// by the zoom.
bool isMeantBeside(const CZozivorView& view, const document::Snapped& own,
                   const document::Node& other, Point pointed) {
  constexpr double mostMissed = 4;
  const document::Version& version = view.GetDocument()->version();
  // What the printer reaches has corners, too.
  const document::Node* const selected = version.find(own.object);
  const double missed = length(own.place - pointed);
  if (!selected || missed > view.zoom().pixelsInDrawing(mostMissed)) return false;
  const RealPoint toMiddle = RealPoint(version.box(other).centre()) - pointed;
  double distance = length(toMiddle);
  // A thin one is taken anywhere along its middle.
  if (own.kind == document::SnapKind::edge) {
    const auto side = document::sideThrough(*selected, own.place);
    // A curved side has no single direction to measure along, so it is not held this way.
    if (!side || !side->isLine) return false;
    // Nobody holds a side just where a corner of another object touches it: that is taken by it.
    const auto corner = placeOn(view, pointed, {document::SnapKind::node},
                                [&](const document::Node& node) { return node.id == other.id; });
    if (corner && length(corner->place - pointed) <= view.zoom().pixelsInDrawing(mostMissed))
      return false;
    // The cross product with a unit vector gives the distance across the side alone. For a level
    // side and a middle that lies 40 along and 3 across, the distance is 3 and not about 40.
    distance = std::abs(cross(unit(side->end - side->start), toMiddle));
  }
  // A tie goes to the selection, with a small tolerance. Even then an object that is not behind
  // the selected one, covers the pointed place and has no edge through the held place keeps the
  // click.
  return missed <= distance + document::samePlace &&
         (version.isBehind(other, *selected) || document::runsThrough(other, own.place) ||
          !document::covers(version, other, pointed));
}

const document::Node* onlySelected(const CZozivorDoc& document) {
  const document::Selection& selection = document.selection();
  // No tool takes hold of what another frame shows.
  return selection.size() == 1 && !document::selectedNow(document).empty()
             ? document.version().find(selection.first())
             : nullptr;
}

const document::Node* firstSelected(const CZozivorDoc& document) {
  const std::vector<document::NodeId> selected = document::selectedNow(document);
  return selected.empty() ? nullptr : document.version().find(selected.front());
}

void selectOnly(CZozivorDoc& document, const std::vector<document::NodeId>& nodes) {
  document.TreeMgr()->restore(document::Selection(nodes));
}

}  // namespace tools
