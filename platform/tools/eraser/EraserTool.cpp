/*
 * Rubs out of objects what a nib passes over. press() begins a way, drag() adds places to it, and
 * release() or click() turns it into an area that is cut from the objects it meets. What shows
 * only lines is cut along these, and the rest is trimmed as a shape. Trail is just the picture of
 * this on the screen, while the cut is worked out from way_.
 */
#include "tools/eraser/EraserTool.h"

#include <optional>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/CoveredAreas.h"
#include "document/OneStep.h"
#include "document/operations/Containers.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/operations/shapes/Parting.h"
#include "document/preferences/WPrefsApp.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Areas.h"
#include "geometry/Crossings.h"
#include "geometry/Nodes.h"
#include "geometry/Shapes.h"
#include "geometry/Stroke.h"
#include "geometry/Subpaths.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/ToolboxTool.h"

namespace {

using tools::Pointer;

constexpr tools::ToolId id{.number = 68,
                           .distinct = 0xC4,
                           .command = cmd::eraserTool,
                           .cursor = Cursor::eraser,
                           .group = cmd::nodeTools,
                           .bar = "Eraser",
                           .barName = texts::barEraser};
constexpr display::Pixel trailColour = display::pixel(0x0B, 0x72, 0x85, 70);

/// What the eraser covers on its way; outlines may overlap. It lies on the drawing plane and has
/// its width there.
struct Way {
  // There must be at least one place, as end() takes the last.
  std::vector<Point> places;
  Matrix plane;

  geometry::Path trail() const;
  Way end() const { return {{places.back()}, plane}; }
};

geometry::Path flatTrail(const std::vector<Point>& way) {
  const double width = tools::preferences().GetEraserWidth();
  const bool isSquare = tools::preferences().GetEraserIsSquare();
  // A click leaves a single place, which has no line to stroke, so the nib itself is the trail. A
  // width of 20 at (100, 100) gives a box from 90 to 110 both ways.
  if (way.size() == 1) {
    const Rect box = Rect::between(way[0], way[0]).grown(width / 2);
    return isSquare ? geometry::rectangle(box) : geometry::ellipse(box);
  }
  geometry::Path line;
  for (const Point& point : way) line.isEmpty() ? line.moveTo(point) : line.lineTo(point);
  return geometry::stroke(line, {.width = width,
                                 .cap = isSquare ? geometry::Cap::square : geometry::Cap::round,
                                 .join = geometry::Join::round});
}

geometry::Path Way::trail() const {
  // Places are brought onto the flat plane, stroked there and put back. Stroked on the page, the
  // nib would have the same width in all directions, however slanted the plane is.
  const Matrix toFlat = plane.inverted();
  std::vector<Point> flat;
  for (const Point place : places) flat.push_back(toFlat.map(place));
  geometry::Path trail = flatTrail(flat);
  trail.transform(plane);
  return trail;
}

/// The eraser itself, and what it has gone over.
class Trail : public Tarmis::CBaseTransientObject {
 public:
  void show(const Way& way, bool rubs) {
    // The nib is drawn at the last place only, and the rubbed area is emptied when nothing is
    // being rubbed out.
    nib_ = way.end().trail();
    rubbed_ = rubs ? way.trail() : geometry::Path();
    changed();
  }
  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.DrawCurve(nib_);
    // The nib above is drawn in the style the surface has already. These two hold for the rubbed
    // area and are taken off again in reverse order.
    surface.PushPenStyle({.colour = display::clearPixel});
    surface.PushBrushStyle({trailColour});
    surface.DrawCurve(rubbed_);
    surface.PopBrushStyle();
    surface.PopPenStyle();
  }

 private:
  geometry::Path nib_;
  geometry::Path rubbed_;
};

/// Rubs out what it is drawn over: of the selected objects, or else of all. Constrained it goes
/// straight.
class EraserTool : public tools::ToolboxTool {
 public:
  EraserTool() : ToolboxTool(id) {}

 protected:
  void end(CZozivorView& view) override { cancel(view); }
  void hideHover(CZozivorView& view) override { cancel(view); }

  void hover(CZozivorView& view, const Pointer& at) override {
    // A way of its own is shown here and way_ is left alone, so release() can call this before it
    // erases.
    trail_.show({{at.place}, at.plane}, false);
    view.GetTransientObjectMgr().AddObject(trail_);
  }

  void press(CZozivorView&, const Pointer& at) override { way_ = {{at.place}, at.plane}; }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    // Starting again from the first place at each move keeps one straight line: after (10, 0) and
    // (20, 0) the way is just the start and (20, 0).
    if (to.constrains()) way_.places = {from.place};
    // Places that repeat the last one are left out. press() has put in the first, so there is one
    // to compare with.
    if (const Point next = tools::atSteps(from.place, to); next != way_.places.back())
      way_.places.push_back(next);
    trail_.show(way_, true);
    view.GetTransientObjectMgr().AddObject(trail_);
  }

  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(trail_); }

  void release(CZozivorView& view, const Pointer&, const Pointer& to) override {
    // The rubbed area goes from the screen and the nib stays. What is erased is the way up to the
    // last drag.
    hover(view, to);
    erase(*view.GetDocument());
  }
  void click(CZozivorView& view, const Pointer&) override { erase(*view.GetDocument()); }
  void doubleClick(CZozivorView& view, const Pointer& at) override { click(view, at); }

 private:
  void erase(CZozivorDoc& document) {
    // A way that crosses itself has overlapping outlines. By the nonzero rule they become one area
    // without holes where they overlap.
    const geometry::Path area = geometry::cleaned(way_.trail(), geometry::FillRule::nonZero);
    tools::report(document::allOrNothing(document, [&]() -> Result {
      for (const auto& [object, way] : tools::cuttableIn(document, area)) {
        // A fresh copy for each object, or the mapping of one would carry over to the next.
        geometry::Path there = area;
        there.transform(way.inverted());
        // The first failure ends the loop and is handed to allOrNothing(), so that no object is
        // left cut while others are not.
        if (Result done = erase(document, object, there); !done) return done;
      }
      return {};
    }));
  }

  /// Whether more than a line around it can be seen.
  static bool isSeenInside(const document::Version& version, const document::Node& object) {
    return object.pathType == document::PathType::bitmap || document::isFilled(object) ||
           contentsOf(version, object) || (object.details && object.details->lens);
  }

  /// What is left of the lines: no new one runs around the gap. None where nothing is rubbed out.
  static std::optional<geometry::Path> linesBeside(const geometry::Path& area,
                                                   const geometry::Path& whole) {
    geometry::Path left;
    bool isErased = false;
    // Subpaths are handled one by one: of two rings of which one is hit, that one is opened and
    // the other stays closed.
    for (const geometry::Subpath& subpath : subpathsOf(whole)) {
      const geometry::Path line = extracted(whole, subpath);
      geometry::Path opened = line;
      if (subpath.closed) {
        // It begins at the gap, or a corner would come apart.
        const auto ends = crossings(line, area);
        // Where the outline of the area meets no part of the line, any node will do for the
        // opening, so it is the first.
        if (ends.empty())
          geometry::setEnabled(opened, 0);
        else
          geometry::addNode(opened, ends.front().last, ends.front().t);
        geometry::breakNodes(opened);
        // The marks were needed only for breaking and are cleared, so that they do not stay in
        // what is left.
        geometry::enableAll(opened, false);
      }
      const bool isCrossed = !geometry::intersect(opened, area).isEmpty();
      // What is not touched goes back as it was, still closed. The opened copy serves only for the
      // cut.
      left.append(isCrossed ? geometry::trim(opened, area) : line);
      isErased |= isCrossed;
    }
    // An empty path and none are different: a line that lies wholly in the area leaves an empty
    // path, one that was missed leaves none.
    return isErased ? std::optional(std::move(left)) : std::nullopt;
  }

  /// Arrowheads stay where they are: each piece of such a line becomes an object.
  static Result leavePieces(CZozivorDoc& document, document::NodeId id,
                            const geometry::Path& left) {
    std::vector<geometry::Path> pieces;
    for (const geometry::Subpath& piece : subpathsOf(left))
      pieces.push_back(extracted(left, piece));
    // Asked before the object is parted, while its id still stands for it in the selection.
    const bool isSelected = std::ranges::count(document.selection().ids(), id) > 0;
    const auto made = document::part(document, id, pieces, document::Selects::nothing);
    // Pieces are selected only if the whole was. Otherwise the next stroke would be held to them,
    // as the eraser keeps to selected objects.
    if (made && isSelected)
      for (const WNodeHandle& piece : *made) document.TreeMgr()->SelectNode(piece);
    return made.result();
  }

  static Result erase(CZozivorDoc& document, document::NodeId id, const geometry::Path& area) {
    const document::Node* object = document.version().find(id);
    // An object that is gone, or that is pressed flat so that nothing can be mapped back into it,
    // is passed over without failing the others.
    if (!object || !object->transformation.isInvertible()) return {};
    // The path is taken to the page, where the area lies, so that both can be compared.
    const geometry::Path whole = document::pathOnPage(document.version(), *object);
    std::optional<geometry::Path> left;
    if (!isSeenInside(document.version(), *object)) {
      left = linesBeside(area, whole);
    } else if (!geometry::intersect(whole, area).isEmpty()) {
      left = geometry::trim(whole, area);
    }
    // Nothing is logged for an object that was missed, so it stays what it was.
    if (!left) return {};
    const auto& pen = object->outline;
    // Cut within one object, an open line could get arrowheads at the gap too, hence the pieces.
    // They are handed over as they lie on the page.
    if (pen && (pen->startArrow || pen->endArrow) && hasOpenSubpath(*left))
      return leavePieces(document, id, *left);
    // The curve of an object is kept in its own coordinates, so what is left has to go back from
    // the page first.
    left->transform(object->transformation.inverted());
    return LogCurveCut(document.handle(id), *std::move(left));
  }

  // Set by press() and kept after the erasing, so each new way must begin there.
  Way way_;
  Trail trail_;
};

}  // namespace

void InitializeEraserTool() {
  tools::registerTool<EraserTool>(id);
}
