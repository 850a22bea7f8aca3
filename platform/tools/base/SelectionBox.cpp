/*
 * Measures the selection and draws the frame, handles, marks and tabs that belong to it. Changes
 * in the document only flag the box as outdated; current() measures again, so whoever needs fresh
 * values goes through it first. measure() chooses the plane, gathers what is visible and hands
 * box, contents and abilities to HandleBox. A single guideline takes a path of its own, with two
 * arrows and a centre but an empty box. During a drag preview() holds the outlines as they were,
 * and Draw() shows these moved in place of the rest.
 */
#include "tools/base/SelectionBox.h"

#include <numbers>

#include "application/CZozivorApp.h"
#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/TextMarks.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringGround.h"
#include "document/MeasuringPlane.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Recipe.h"
#include "document/SharedPlane.h"
#include "document/TUSR.h"
#include "geometry/Bounds.h"
#include "geometry/Shapes.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"

namespace tools {

namespace {

/// As it is seen, in pixels.
constexpr double halfHandle = 3.5;

using document::Node;
using document::PathType;
using document::Version;

/// Outlines with so many points are shown as they are, larger selections only by their frame.
constexpr std::size_t mostPoints = 2500;
/// Up to so many selected objects are marked one by one.
constexpr std::size_t mostMarks = 500;

// In pixels.
constexpr double arrowsInside = 24;
constexpr int arrowReach = 10;
constexpr double tabAside = 16;
constexpr int tabSize = 10;

template <class Content>
const Content* recipeOf(const Node& node) {
  return node.details && node.details->recipe ? node.details->recipe->as<Content>() : nullptr;
}

// Measured through the inverse of the plane, so the box lies flat in the plane's own coordinates.
// To show it on the page it has to be mapped with the plane again.
Rect boxOn(const Version& version, const std::vector<const Node*>& nodes, const Matrix& plane) {
  std::vector<document::NodeId> ids;
  for (const Node* node : nodes) {
    ids.push_back(node->id);
    // The sides of a body without a fill don't reach round its face.
    if (node->pathType == PathType::extrude && plane.isIdentity())
      std::ranges::copy(document::controlsOf(*node), std::back_inserter(ids));
  }
  return document::wholeBoxIn(plane.inverted(), version, ids);
}

double areaOf(const Rect& box) {
  return double(box.width()) * double(box.height());
}

/// Things turn about their middle, in which a housing has its cover above it and not beside it. How
/// high all lies takes longer to find out than where it is seen.
Rect boxToTurn(const Version& version, const std::vector<const Node*>& nodes, const Matrix& plane) {
  const CDrawingProfile& profile = version.data().drawingProfile;
  // Only the matrix is at hand, so the plane is found by comparing it with those of the slanting
  // planes.
  const auto ground = std::ranges::find(slantingPlanes, plane,
                                        [&](EDrawingPlane each) { return profile.matrixOf(each); });
  if (plane.isIdentity() || ground == std::end(slantingPlanes)) return boxOn(version, nodes, plane);
  std::vector<document::NodeId> ids;
  std::ranges::transform(nodes, std::back_inserter(ids), &Node::id);
  return document::MeasuringGround(profile, *ground).wholeBoxOf(version, ids);
}

// Goes down into the children of nodes without a path. Once the limit is passed it adds no more,
// and outlines() throws the whole away. A single path with too many points is replaced by its box.
void addOutlines(const Version& version, const Node& node, geometry::Path& all) {
  if (all.points.size() > mostPoints) return;
  if (node.path && node.path->points.size() <= mostPoints) {
    geometry::Path outline = *node.path;
    outline.transform(node.transformation);
    all.append(outline);
  } else if (node.path || node.children.isEmpty()) {
    if (!version.box(node).isEmpty()) all.append(geometry::rectangle(version.box(node)));
  } else {
    version.forEachChild(node, [&](const Node& child) { addOutlines(version, child, all); });
  }
}

/// Dimensions are never skewed; those that are tied to objects turn only with these.
HandleBox::Abilities abilitiesOf(const Node& node) {
  if (node.pathType == PathType::object3D) return {.turns = false};
  const auto* dimension = recipeOf<document::DimensionRecipe>(node);
  if (!dimension) return {};
  // Holds for a dimension without any links as well.
  const bool isFloating =
      std::ranges::all_of(node.details->links.to,
                          [](const document::Link& tie) { return tie.node == document::noNode; });
  return {.turns = isFloating && dimension->kind == document::DimensionRecipe::Kind::slanted,
          .skews = false};
}

}  // namespace

SelectionBox::SelectionBox(CZozivorView& view, Use use) : HandleBox(view), use_(use) {
  CZozivorDoc& document = *view.GetDocument();
  followMode();
  handlesChanged_ = document.handlesChanged.listen([this] {
    followMode();
    outdate();
  });
  documentChanged_ = document.changed.listen([this](const ZAdadTransDoc::Changed&) { outdate(); });
  if (use_ != Use::measuring) view.GetTransientObjectMgr().AddObject(*this);
}

// Has to mirror the constructor, or the manager would keep a box that is gone.
SelectionBox::~SelectionBox() {
  if (use_ != Use::measuring) view().GetTransientObjectMgr().RemoveObject(*this);
}

// The mode is kept in the document; followMode() reads it back when that reports a change of the
// handles.
void SelectionBox::setMode(Mode mode) {
  view().GetDocument()->SetDistortMode(mode == Mode::turn ? EDistortMode::turn
                                                          : EDistortMode::stretch);
}

void SelectionBox::followMode() {
  const bool turns =
      use_ != Use::drawing && view().GetDocument()->GetDistortMode() == EDistortMode::turn;
  HandleBox::setMode(turns ? Mode::turn : Mode::stretch);
}

void SelectionBox::outdate() {
  // Only the first change after a measurement posts a message; later ones find the flag set until
  // current() clears it.
  if (!std::exchange(isOutdated_, true)) view().PostMessage(Tarmis::WM_UPDATE_FEEDBACK);
}

bool SelectionBox::IsDirty() const {
  return HandleBox::IsDirty() || isOutdated_ || measuredOn_ != view().drawingPlane();
}

SelectionBox& SelectionBox::current() {
  // The flag is cleared before measuring, so that a change which comes while measure() runs, as
  // when it stores a centre, can set it again and isn't lost.
  if (std::exchange(isOutdated_, false) || measuredOn_ != view().drawingPlane()) measure();
  return *this;
}

void SelectionBox::measure() {
  CZozivorDoc& document = *view().GetDocument();
  const Version& version = document.version();
  // Noted before the early return for guidelines, or these would keep counting as outdated.
  measuredOn_ = view().drawingPlane();
  const Node* only = onlySelected(document);
  isGuideline_ = only && recipeOf<document::GuidelineRecipe>(*only);
  if (isGuideline_) return measureGuideline(*only);

  // Text flows in an upright frame, on whatever plane the user draws. Other things are held by the
  // plane on which they were drawn.
  const EDrawingPlane active = view().activePlane();
  // textFrame() finds one only for a single selected object, so `only` isn't null behind it. Text
  // that was just moved is still upright.
  const bool isUpright =
      active == EDrawingPlane::flat || (textFrame() && only->transformation.isTranslation());
  Matrix plane = isUpright ? Matrix()
                           : version.data().drawingProfile.matrixOf(document::planeOfAll(
                                 version, document::selectedNow(document), active));
  std::vector<const Node*> shown;
  bool isLocked = false, hasMembers = false, areSymbols = true, has3D = false;
  for (const document::NodeId id : document.selection().ids()) {
    const Node* node = version.find(id);
    if (!node || node->pathType == PathType::guideline) continue;
    const document::Bars bars = barsOf(version, *node);
    // A locked part that flies stands for itself on its way, too.
    isLocked |= bars.has(document::Bar::locked);
    // What isn't seen adds nothing to the frame, though its lock has been counted already.
    if (bars.hasAny(document::toSee)) continue;
    if (isKeyFrameBlend(version, *node)) {
      for (const document::NodeId step : shownBetween(version, *node))
        shown.push_back(version.find(step));
    } else {
      shown.push_back(node);
    }
    isLocked |= bars.hasAny(document::toMove);
    hasMembers |= &document::outermost(version, *node) != node;
    areSymbols &= node->treeNodeType == document::TreeNodeType::symbolInstance;
    has3D |= node->pathType == PathType::object3D;
  }
  // A single object has abilities of its own; several turn unless a 3D object is among them. A
  // lock takes the turning away in either case.
  Abilities abilities = only ? abilitiesOf(*only) : Abilities{.turns = !has3D};
  abilities.moves = use_ != Use::drawing;
  abilities.turns &= !isLocked;
  // The order decides: a single locked object makes the whole selection locked, and a single
  // member outweighs symbols, which count only if nothing else is shown.
  setContents(isLocked     ? Holds::locked
              : hasMembers ? Holds::members
              : areSymbols ? Holds::symbols
                           : Holds::objects,
              abilities);

  if (!only && !plane.isIdentity() &&
      document::areFreeLines(version, document::selectedNow(document), active)) {
    // They may have been drawn on the page: a frame on the plane would lie far around them.
    double upright = 0, onPlane = 0;
    // The determinant turns an area on the plane into one on the page, or the two could not be
    // compared. A box of 100 by 100 on a plane with the determinant 0.5 covers 5000 there, so an
    // upright one of 4000 wins.
    for (const Node* node : shown) {
      upright += areaOf(version.box(*node));
      onPlane += areaOf(boxOn(version, {node}, plane)) * std::abs(plane.determinant());
    }
    if (upright < onPlane) plane = {};
  }
  setBox(mode() == Mode::turn ? boxToTurn(version, shown, plane) : boxOn(version, shown, plane),
         plane);
  // Panels are to know what the handles really do.
  if (!abilities.turns && isTurning()) setMode(Mode::stretch);
  // A single object has a centre of its own; several keep the one that the user gave them until he
  // is done with turning them.
  if (document.selectionCentre() && mode() == Mode::turn) {
    moveCentre(*document.selectionCentre());
  } else if (only) {
    if (const auto own = ownCentreOf(version, *only)) moveCentre(*own);
  } else if (mode() == Mode::turn) {
    // The middle is stored at once. Otherwise each turn would change the box and with it the
    // centre, and the next turn would go about another place.
    document.setSelectionCentre(centre());
  }
}

// The box stays empty, as only the centre and the arrows matter. A centre set for the selection
// comes first, then the guideline's own or `through` if that is in view, and else the middle of
// the visible piece.
void SelectionBox::measureGuideline(const Node& guideline) {
  const auto& recipe = *recipeOf<document::GuidelineRecipe>(guideline);
  setBox({}, {});
  const bool isLocked = !isFree(view().GetDocument()->version(), guideline, document::toMove);
  setContents(isLocked ? Holds::locked : Holds::objects, {.turns = recipe.canTurn && !isLocked});
  const Point centre = guideline.details->centre.value_or(recipe.through);
  if (const auto& moved = view().GetDocument()->selectionCentre()) return moveCentre(*moved);
  const auto ends = guidelineEnds();
  const bool isSeen = view().zoom().GetCurrentZoomRect().contains(centre);
  moveCentre(isSeen || !ends ? RealPoint(centre) : ((*ends)[0] + (*ends)[1]) * 0.5);
}

// Makes the line turn about the arrow that isn't held. A centre that was set, on the guideline or
// for the selection, stays.
void SelectionBox::holdGuideline(PixelPoint arrow) {
  const Node* only = isGuideline_ ? onlySelected(*view().GetDocument()) : nullptr;
  if (!only || only->details->centre || view().GetDocument()->selectionCentre()) return;
  const auto ends = guidelineEnds();
  if (ends) moveCentre((*ends)[isNear((*ends)[0], arrow, arrowReach) ? 1 : 0]);
}

// Returns by how many degrees the line has to turn to pass through the pointer. Zero if the
// pointer lies right on the centre, where it shows no direction.
double SelectionBox::guidelineTurn(RealPoint held, RealPoint to, bool isInSteps) const {
  constexpr double degree = std::numbers::pi / 180;
  const Node* only = onlySelected(*view().GetDocument());
  const auto* guideline = only ? recipeOf<document::GuidelineRecipe>(*only) : nullptr;
  const RealPoint reach = to - centre();
  if (!guideline || length(reach) == 0) return 0;
  // Its distance from a centre that the user gave it stays.
  const double before = toDegrees(guideline->angle);
  const RealPoint way{std::cos(before * degree), std::sin(before * degree)}, arm = held - centre();
  const double aside = dot(RealPoint{-way.y, way.x}, arm) / length(reach);
  // A pointer nearer to the centre than the line is would give a sine beyond 1. Clamped, the line
  // stands square to the way to the pointer.
  const double lean = std::asin(std::clamp(aside, -1.0, 1.0)) / degree;
  const double pointed = std::atan2(reach.y, reach.x) / degree;
  // Take the centre (0, 0), a line of angle 0 at height 3 held at (4, 3), and the pointer at (0,
  // 5): aside is 3 / 5, lean 36.9 and pointed 90, so the line goes to 53.1 degrees. Held at (-4,
  // 3), the arm points against the line, hence the half turn.
  double wanted = dot(way, arm) >= 0 ? pointed - lean : pointed + lean - 180;
  // The steps apply to the angle of the line, not to the turn, so it ends on a step whatever angle
  // it had before.
  if (isInSteps) wanted = std::round(wanted / constrainDegrees()) * constrainDegrees();
  // Takes the short way round: 190 becomes -170.
  return std::remainder(wanted - before, 360);
}

// Cuts the endless line down to the part in view, a little inside the border so that the arrows
// are in sight. `from` and `to` count along it from `through`. Empty without a single selected
// guideline, or if the line misses that area.
std::optional<std::array<RealPoint, 2>> SelectionBox::guidelineEnds() const {
  const Node* only = onlySelected(*view().GetDocument());
  const auto* guideline = only ? recipeOf<document::GuidelineRecipe>(*only) : nullptr;
  if (!guideline) return std::nullopt;
  const Rect seen =
      view().zoom().GetCurrentZoomRect().grown(-view().zoom().pixelsInDrawing(arrowsInside));
  const double angle = toDegrees(guideline->angle) * std::numbers::pi / 180;
  const RealPoint through = guideline->through, way{std::cos(angle), std::sin(angle)};
  double from = -HUGE_VAL, to = HUGE_VAL;
  const auto keepBetween = [&](double place, double step, double low, double high) {
    // A line parallel to these borders lies between them throughout or not at all, and dividing by
    // almost nothing is avoided.
    if (std::abs(step) < 1e-9) return place >= low && place <= high;
    // A negative step swaps the borders, so the smaller and larger value are picked anew. From a
    // place of 0, a step of 0.5 meets borders at 10 and 110 at 20 and 220.
    from = std::max(from, std::min((low - place) / step, (high - place) / step));
    to = std::min(to, std::max((low - place) / step, (high - place) / step));
    return from < to;
  };
  if (!keepBetween(through.x, way.x, seen.left, seen.right) ||
      !keepBetween(through.y, way.y, seen.bottom, seen.top)) {
    return std::nullopt;
  }
  return std::array{through + way * from, through + way * to};
}

bool SelectionBox::hasHandles() const {
  // While drawing there are handles even if the document has them switched off.
  return use_ == Use::drawing || view().GetDocument()->GetDistortMode() != EDistortMode::none;
}

Handle SelectionBox::handleAt(PixelPoint place, int reach) const {
  if (!hasHandles()) return Handle::none;
  if (!isGuideline_) return HandleBox::handleAt(place, reach);
  const auto ends = guidelineEnds();
  if (!ends || mode() != Mode::turn) return Handle::none;
  // The centre goes before the arrows, because holdGuideline() may have put it right on one of
  // them.
  if (isNear(centre(), place, reach)) return Handle::centre;
  const bool isOnArrow =
      isNear((*ends)[0], place, 2 * reach) || isNear((*ends)[1], place, 2 * reach);
  return isOnArrow ? Handle::turn : Handle::none;
}

RealPoint SelectionBox::nearestHold(RealPoint to) const {
  const RealPoint onBox = HandleBox::nearestHold(to);
  using document::SnapKind;
  constexpr document::SnapKinds points{SnapKind::node, SnapKind::quadrant, SnapKind::midpoint};
  constexpr document::SnapKinds alsoSides{SnapKind::node, SnapKind::quadrant, SnapKind::midpoint,
                                          SnapKind::edge};
  // A handle may lie on a side, as where a body leads away from its face: there the handle is
  // meant.
  bool isOnHandle = false;
  for (int number = int(Handle::bottomLeft); number <= int(Handle::left); ++number)
    isOnHandle |= length(shownAt(Handle(number)) - to) < view().zoom().pixelsInDrawing(halfHandle);
  // With a handle under the pointer sides are left out, as a place on one could be nearer than the
  // handle and win. Nodes, quadrants and midpoints still can.
  const auto own = placeOnSelection(view(), rounded(to), isOnHandle ? points : alsoSides);
  return own && length(own->place - to) < length(onBox - to) ? own->place : onBox;
}

const Node* SelectionBox::textFrame() const {
  const Node* only = onlySelected(*view().GetDocument());
  return only && only->pathType == PathType::paragraphText ? only : nullptr;
}

// For text that runs down, the tabs lie below the side handles, with the inlet on the right.
// Otherwise they lie to the right of the top and bottom handles.
RealPoint SelectionBox::tabOf(const Node& frame, bool isOutlet) const {
  const double aside = view().zoom().pixelsInDrawing(tabAside);
  if (runsDown(view().GetDocument()->handle(frame))) {
    return shownAt(isOutlet ? Handle::left : Handle::right) - RealPoint{0, aside};
  }
  return shownAt(isOutlet ? Handle::bottom : Handle::top) + RealPoint{aside, 0};
}

bool SelectionBox::isOutletAt(PixelPoint place) const {
  const Node* frame = textFrame();
  // Half the tab and one more make a reach of 6 pixels. It counts only in stretch mode, the one in
  // which tabs are drawn.
  return frame && use_ == Use::picking && holds() != Holds::locked && mode() == Mode::stretch &&
         isNear(tabOf(*frame, true), place, tabSize / 2 + 1);
}

// Gives all or nothing: with too many objects or points the path is empty, since one cut short
// would look like the whole.
geometry::Path SelectionBox::outlines() const {
  const CZozivorDoc& document = *view().GetDocument();
  geometry::Path all;
  if (document.selection().size() > mostPoints) return all;
  for (const document::NodeId id : document::selectedNow(document)) {
    if (const Node* node = document.version().find(id)) addOutlines(document.version(), *node, all);
  }
  return all.points.size() > mostPoints ? geometry::Path() : all;
}

void SelectionBox::preview(const Matrix& change) {
  // Taken once, on the first call of a drag, because `change` is applied to where the things lay
  // at the start and not to the last step.
  if (!change_) {
    if (preferences().GetShowObjectsWhenMoving()) held_ = outlines();
    // The frame stands in if outlines aren't wanted or there are too many points. It lies flat, so
    // the plane brings it onto the page.
    if (held_.isEmpty() && !isEmpty()) {
      held_ = geometry::rectangle(box());
      held_.transform(plane());
    }
  }
  if (std::exchange(change_, change) != change) changed();
}

void SelectionBox::endPreview() {
  // Does nothing if no preview was going on. A guideline is measured again, as holdGuideline() may
  // have moved its centre; for other things drawing anew is enough.
  if (std::exchange(change_, std::nullopt)) isGuideline_ ? outdate() : changed();
  held_ = {};
}

void SelectionBox::drawGuideline(Tarmis::IDrawingSurface& surface) const {
  const auto ends = guidelineEnds();
  if (!ends) return;
  const RealPoint way = (*ends)[1] - (*ends)[0];
  // The ends lie inside the view, so the line is drawn on by its own length on either side.
  surface.DrawPolyline(std::array{rounded((*ends)[0] - way), rounded((*ends)[1] + way)});
  if (mode() != Mode::turn) return;
  drawArrow(surface, (*ends)[0], {-way.y, way.x}, way * -1);
  drawArrow(surface, (*ends)[1], {-way.y, way.x}, way);
  drawCentre(surface);
}

/// Which of the objects inside the frame are meant, and the nodes that can be pulled while drawing.
void SelectionBox::drawMarks(Tarmis::IDrawingSurface& surface) const {
  const CZozivorDoc& document = *view().GetDocument();
  // Who asks for each new picture sees at least so where the objects have gone.
  if (preferences().GetOutlineSelectedObjects() || preferences().GetManualRefresh()) {
    surface.DrawCurve(outlines());
  }
  if (document.selection().size() > mostMarks) return;
  const bool areSeveral = document.selection().size() > 1;
  const bool showsNodes = !areSeveral && use_ == Use::drawing && preferences().GetNodeTracking();
  if (!areSeveral && !showsNodes) return;
  const Rect seen = surface.GetVisibleBounds();
  const auto mark = [&](Point place) {
    if (seen.contains(place)) surface.DrawRectangleOnPoint(place, {4, 4});
  };
  surface.PushBrushStyle({areSeveral ? Tarmis::accent : display::white});
  for (const document::NodeId id : document.selection().ids()) {
    const Node* node = document.version().find(id);
    if (!node || isKeyFrameBlend(document.version(), *node) ||
        !isFree(document.version(), *node, document::toSee))
      continue;
    if (node->path && !node->path->isEmpty()) {
      // A single object shows its nodes, while several show just the first point of each. Points
      // that aren't nodes get no mark.
      const std::size_t count = showsNodes ? std::min(node->path->points.size(), mostPoints) : 1;
      for (std::size_t i = 0; i < count; ++i) {
        if (node->path->types[i].isNode()) mark(node->transformation.map(node->path->points[i]));
      }
    } else if (areSeveral) {
      mark({document.version().box(*node).left, document.version().box(*node).top});
    }
  }
  surface.PopBrushStyle();
}

/// A tab with a dot is linked to another frame; a full one tells that text finds no room.
void SelectionBox::drawTabs(Tarmis::IDrawingSurface& surface, const Node& frame) const {
  const WNodeHandle text = view().GetDocument()->handle(frame);
  for (const bool isOutlet : {false, true}) {
    const bool isLinked = bool(isOutlet ? nextFrameOf(text) : previousFrameOf(text));
    // Text without room is told only at an outlet that leads nowhere; a linked one passes it on to
    // the next frame.
    const bool isFull = isOutlet && !isLinked && !fitsItsFrame(text);
    const Point at = rounded(tabOf(frame, isOutlet));
    if (isFull) {
      drawOverflow(surface, at);
      continue;
    }
    surface.PushBrushStyle({display::white});
    surface.DrawRectangleOnPoint(at, {tabSize, tabSize});
    if (isLinked) surface.DrawEllipseOnPoint(at, {3, 3});
    surface.PopBrushStyle();
  }
}

void SelectionBox::Draw(Tarmis::IDrawingSurface& surface) {
  current();
  // Marks and handles are left out during a drag, as they would still show the old place.
  if (change_) {
    geometry::Path moved = held_;
    moved.transform(*change_);
    surface.DrawCurve(moved);
    if (mode() == Mode::turn) drawCentre(surface);
    return;
  }
  if (isGuideline_) return drawGuideline(surface);
  // Marks go first, so that the handles lie on top of them.
  drawMarks(surface);
  if (!hasHandles()) return;
  HandleBox::Draw(surface);
  const Node* frame = textFrame();
  if (frame && !isEmpty() && mode() == Mode::stretch) drawTabs(surface, *frame);
}

// A press on a selected object or on the middle handle gives the first object of the selection.
// Elsewhere it gives the shape meant by the outermost object that was hit, or null if nothing was.
const Node* FindObjectUnderRightPress(CZozivorView& view, PixelPoint at) {
  const CZozivorDoc& document = *view.GetDocument();
  const Node* hit = clickedAt(view, view.zoom().toDrawing(at));
  const document::Version& version = document.version();
  const Node* const object =
      hit ? &shapeMeantBy(version, document::outermost(version, *hit)) : nullptr;
  // This box lives for the one expression and isn't drawn. current() has to come before
  // handleAt(), or a box that was not measured yet would be asked.
  if ((hit && isSelected(document, *hit)) ||
      SelectionBox(view, SelectionBox::Use::measuring).current().handleAt(at) == Handle::middle) {
    return version.find(document.selection().first());
  }
  return object;
}

}  // namespace tools
