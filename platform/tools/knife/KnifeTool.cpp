/*
 * Cuts outlines in two, either from one place of an outline to another or straight across several
 * objects. press() looks for an outline under the pointer and keeps it in from_ and outline_;
 * click() and release() then choose the kind of cut from tools/knife/Cut.h. Without such a contact
 * a drag becomes cutAcross(). Outlines are cut where they are seen on the page, and the static
 * part() takes the pieces back through the inverse matrix before they replace the object.
 */
#include "tools/knife/KnifeTool.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/EffectGroups.h"
#include "document/OneStep.h"
#include "document/Pick.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Stroke.h"
#include "geometry/Subpaths.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/RubberBand.h"
#include "tools/base/ToolboxTool.h"
#include "tools/knife/Cut.h"
#include "windows/Keys.h"

namespace {

using tools::Pointer;

constexpr tools::ToolId id{.number = 64,
                           .distinct = 0xD4,
                           .command = cmd::knifeTool,
                           .cursor = Cursor::knife,
                           .group = cmd::nodeTools};
/// How near to a line one has to point, in pixels.
constexpr double nearness = 6;

/// Where the knife meets an outline.
struct Contact {
  tools::Cuttable outline;
  geometry::PathPlace place;
};

/// Cuts from one place of an outline to another: between two clicks straight, dragged along the
/// hand's way. A click cuts a line that is open. A drag that begins beside all outlines is a
/// straight cut through the selected objects, or else through all.
class KnifeTool : public tools::ToolboxTool {
 public:
  KnifeTool() : ToolboxTool(id) {}

 protected:
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return CSnappingManager::How();
  }

  void end(CZozivorView& view) override { cancel(view); }

  void hover(CZozivorView& view, const Pointer& at) override {
    if (from_) show(view, rounded(from_->place.point), at);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    way_.clear();
    // The object may have changed or gone since the first click, and the kept place would then
    // point into a path that no longer exists. For a missing object pathOf() gives an empty path,
    // which differs too.
    if (from_ && pathOf(view, from_->outline) != outline_) cancel(view);
    // A contact from an earlier click stays, so this press leads to the second end of the cut.
    if (from_) return;
    from_ = contactAt(view, at);
    if (from_) outline_ = pathOf(view, from_->outline);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    if (!from_) return;
    // The first click also comes here, with its own press as the contact. Both places are then
    // less than a pixel apart: an open line is cut at once, while on a closed one nothing happens
    // and from_ waits for the second click.
    const auto here =
        geometry::nearestPlace(outline_, at.place, view.zoom().pixelsInDrawing(nearness));
    if (!here) return;
    if (length(here->point - from_->place.point) > view.zoom().pixelsInDrawing(1)) {
      part(view, tools::cut(outline_, from_->place, *here, {}));
    } else if (!geometry::subpathAt(outline_, here->last).closed) {
      part(view, tools::cutOpen(outline_, from_->place));
    }
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (to.constrains()) {
      // Constraining the drag forgets the hand's way, which makes the cut straight from the
      // contact on.
      way_.clear();
    } else if (from_) {
      way_.push_back(view.zoom().toDrawing(to.pixel));
    }
    show(view, from_ ? rounded(from_->place.point) : from.place, to);
  }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    const Point end = tools::atSteps(from.place, to);
    if (!from_) return cutAcross(view, from.place, end);
    const auto here = geometry::nearestPlace(outline_, end, view.zoom().pixelsInDrawing(nearness));
    // With no outline near the end, a straight drag still cuts across everything it meets, but a
    // way drawn by hand is given up.
    if (!here) return way_.empty() ? cutAcross(view, from.place, end) : cancel(view);
    // The hand's last steps lie beside the place that it has snapped to.
    while (!way_.empty() &&
           length(way_.back() - here->point) < view.zoom().pixelsInDrawing(2 * nearness)) {
      // Goes on back to the last point that is at least 12 pixels, twice nearness, from the end.
      way_.pop_back();
    }
    part(view, tools::cut(outline_, from_->place, *here, way_));
  }

  void cancel(CZozivorView& view) override {
    // outline_ keeps its old value; it counts only while from_ is set.
    from_.reset();
    way_.clear();
    view.GetTransientObjectMgr().RemoveObject(line_);
    tellNothing(view);
  }

  bool key(CZozivorView& view, int key) override {
    if (key != VK_ESCAPE || !from_) return false;
    cancel(view);
    return true;
  }

 private:
  /// A label beside the outline is not in the way.
  static std::optional<Contact> contactAt(const CZozivorView& view, const Pointer& at) {
    const document::Version& version = view.GetDocument()->version();
    for (const document::Node* object : tools::objectsAt(view, at.place, nearness)) {
      if (isText(*object)) continue;
      // Asked before object is exchanged for the body below, since it is the object pointed at
      // that hides what lies behind.
      const bool isHiding = covers(version, *object, at.place);
      Matrix way;
      if (isLid(version, *object)) {
        // For a lid the shape of the body is cut instead, and way carries that shape's path to
        // where it is seen.
        object = version.find(shapeOfBody(version, object->id));
        way = wayToSight(version, *object);
      }
      const tools::Cuttable outline{object->id, way};
      const auto place = tools::canReshape(version, *object)
                             ? geometry::nearestPlace(pathOf(view, outline), at.place,
                                                      view.zoom().pixelsInDrawing(nearness))
                             : std::nullopt;
      if (place) return Contact{outline, *place};
      // The search ends at an object that covers the place, even if it can't be cut itself, so
      // nothing hidden is cut by surprise.
      if (isHiding) break;
    }
    return std::nullopt;
  }

  /// Where it is seen.
  static geometry::Path pathOf(const CZozivorView& view, const tools::Cuttable& outline) {
    const document::Version& version = view.GetDocument()->version();
    const document::Node* object = version.find(outline.object);
    if (!object) return {};
    geometry::Path path = document::pathOnPage(version, *object);
    path.transform(outline.way);
    return path;
  }

  static Result part(CZozivorDoc& document, const tools::Cuttable& outline,
                     std::vector<geometry::Path> parts) {
    // pathOf() applied this matrix before the cut; its inverse puts the pieces back where the
    // object really lies.
    for (geometry::Path& each : parts) each.transform(outline.way.inverted());
    return tools::part(document, outline.object, parts);
  }

  void show(CZozivorView& view, Point from, const Pointer& to) {
    geometry::Path line;
    line.moveTo(from);
    for (const RealPoint& point : way_) line.lineTo(rounded(point));
    line.lineTo(tools::atSteps(from, to));
    // Only a straight cut has a readout. It must come before the line is moved into the band.
    if (way_.empty()) tell(view, to, tools::lineText(view, from, line.points.back()));
    line_.show(std::move(line));
    view.GetTransientObjectMgr().AddObject(line_);
  }

  void part(CZozivorView& view, std::vector<geometry::Path> parts) {
    // Copied first, because cancel() empties from_. The contact ends even when there are no parts.
    const tools::Cuttable outline = from_->outline;
    cancel(view);
    if (!parts.empty()) tools::report(part(*view.GetDocument(), outline, std::move(parts)));
  }

  void cutAcross(CZozivorView& view, Point from, Point to) {
    cancel(view);
    CZozivorDoc& document = *view.GetDocument();
    geometry::Path blade;
    blade.moveTo(from);
    blade.lineTo(to);
    // The blade gets an area one pixel wide for finding the objects; the cut itself runs along the
    // bare line between the two points.
    blade = geometry::stroke(blade, {.width = view.zoom().pixelsInDrawing(1)});
    tools::report(document::allOrNothing(document, [&]() -> Result {
      std::vector<document::NodeId> made;
      for (const tools::Cuttable& outline : tools::cuttableIn(document, blade)) {
        auto parts = tools::cutAcross(pathOf(view, outline), from, to);
        if (parts.empty()) continue;
        // The first failure leaves the loop and becomes the result of the whole step.
        if (Result done = part(document, outline, std::move(parts)); !done) return done;
        // The pieces are read from the selection after each cut and gathered, so that all of them
        // can be selected at the end.
        for (const document::NodeId each : document.selection().ids()) made.push_back(each);
      }
      // When nothing was cut, the selection stays as it is.
      if (!made.empty()) tools::selectOnly(document, made);
      return {};
    }));
  }

  /// That of the object where the cut begins.
  geometry::Path outline_;
  std::optional<Contact> from_;
  std::vector<RealPoint> way_;
  tools::RubberBand line_;
};

}  // namespace

void InitializeKnifeTool() {
  tools::registerTool<KnifeTool>(id);
}
