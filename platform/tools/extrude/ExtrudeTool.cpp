#include "tools/extrude/ExtrudeTool.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "names/texts/tools.h"
#include "tools/base/Constraints.h"
#include "tools/base/Creation.h"
#include "tools/base/EffectTool.h"
#include "tools/base/Pointing.h"
#include "tools/base/Readouts.h"

namespace {

using document::Node;
using effects::Extrusion;
using tools::EffectHandle;
using tools::Pointer;

constexpr tools::ToolId id{.number = 75,
                           .distinct = 0xC3,
                           .command = cmd::extrudeTool,
                           .group = cmd::effectTools,
                           .bar = "Extrusion",
                           .barName = texts::barExtrusion,
                           .staysWhenAllIsSelected = true};

/// The length of the rod that stands on a turned shape: pulling at its end turns the body.
double rodOf(const effects::TurnedShape& shape) {
  const Rect box = shape.outlines.pointBox();
  return std::max({1.0, box.width() * 0.6, box.height() * 0.6});
}

geometry::Vector3 lookOf(const effects::TurnedShape& shape) {
  return shape.body.turned({0, 0, 1});
}

/// Drag from the object to its vanishing point, or as far as parallel edges shall run; the slider
/// on the line to the point says how deep the body is.
class ExtrudeTool : public tools::EffectTool {
 public:
  ExtrudeTool() : EffectTool(id, texts::promptExtrude) {}

 protected:
  enum Handle : std::size_t { point, depth };

  void collect(const document::Version& version, const Node& object,
               tools::EffectHandles& handles) const override {
    const auto extrusion = effects::extrusionOf(version, object);
    if (!extrusion || extrusion->isOnlyBevel) return;
    if (const auto turned = effects::turnedBodyOf(version, object)) {
      const geometry::Vector3 look = lookOf(*turned);
      const RealPoint tip = RealPoint{look.x, look.y} * rodOf(*turned);
      const bool isInFront = turned->body.height > 0;
      const RealPoint end = turned->body.cutAt(isInFront ? 0 : -turned->body.depth)(RealPoint());
      handles.line(turned->toPage.map(end), turned->toPage.map(tip));
      handles.add(turned->toPage.map(tip), EffectHandle::Look::round);
      handles.add(turned->toPage.map(end), EffectHandle::Look::slider);
      return;
    }
    const RealPoint centre = version.box(object).centre();
    const RealPoint end = effects::vanishingPointOf(version, object);
    handles.line(centre, end);
    handles.add(end, EffectHandle::Look::round);
    // Parallel edges run all the way.
    if (extrusion->isParallel()) return;
    handles.add(centre + (end - centre) * (extrusion->depth / 100.0), EffectHandle::Look::slider);
  }

  /// The hand takes the shape by one of its points, or wherever it is.
  void press(CZozivorView& view, const Pointer& at) override {
    EffectTool::press(view, at);
    drawn_ = tools::newExtrusion();
    if (const Node* const pressed = object(*view.GetDocument())) {
      const auto own = effects::extrusionOf(view.GetDocument()->version(), *pressed);
      if (own && !own->isOnlyBevel) drawn_ = *own;
    }
    if (isPulling() || !isWay(drawn_)) return;
    const auto points = tools::pointsOfSelection(*view.GetDocument());
    holdBy(view, view.GetSnappingMgr().Snap(at.place, points));
    isHeldByPoint_ = view.GetSnappingMgr().last();
  }

  /// A body is as deep as the hand has gone; edges that meet do so where it is.
  Result dragOut(const document::Subject& object, const Pointer& from, const Pointer& to,
                 double tolerance) override {
    return setPoint(object, drawn_, isWay(drawn_) ? std::optional(from.place) : std::nullopt, to,
                    tolerance);
  }

  /// Not to the object and its body, which goes with the pointer.
  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override {
    auto how = EffectTool::snapping(view, at);
    const document::Version& version = view.GetDocument()->version();
    const Node* const shape = object(*view.GetDocument());
    if (!how || !shape) return how;
    const Extrusion now = isPulling() ? *effects::extrusionOf(version, *shape) : drawn_;
    const bool isLed = !isPulling() && isWay(now);
    const RealPoint start = isLed ? RealPoint(*pressedPlace()) : version.box(*shape).centre();
    const document::NodeId body = effectFor(version, *shape, document::PathType::extrude);
    // Nothing beside a spot amid the shape says how deep that is to become.
    const bool isAmid = isLed && !isHeldByPoint_;
    how->counts = [&version, isAmid, body, own = shape->id](const Node& node) {
      return !isAmid && node.id != own && !version.isWithin(node, body);
    };
    how->isHeldByPoint = isLed && isHeldByPoint_;
    if (at.keepsWay()) how->anchor = start;
    if (at.keepsWay() && view.activePlane() != EDrawingPlane::flat) {
      how->steps = {start, tools::planeOfWay(view)};
    } else if (at.keepsWay() || isWay(now)) {
      how->steps = {start,
                    tools::planeOutOf(effects::faceOf(version, *shape, view.activePlane()), view)};
    }
    how->moves = true;
    return how;
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    EffectTool::drag(view, from, to);
    tell(view, to, isHidden(view) ? loadString(texts::extrudeHidden) : depthText(view));
  }
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    EffectTool::release(view, from, to);
    if (isHidden(view)) StatusSetMessageText(loadString(texts::extrudeHidden));
  }

  Result pull(const document::Subject& object, std::size_t handle, const Pointer& to,
              double tolerance) override {
    const document::Version& version = object.document().version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    Extrusion extrusion = *effects::extrusionOf(version, node);
    if (const auto turned = effects::turnedBodyOf(version, node)) {
      if (!turned->toPage.isInvertible()) return {};
      const RealPoint place = turned->toPage.inverted().map(RealPoint(to.place));
      return set(object, pulled(extrusion, *turned, handle, place), tolerance);
    }
    if (handle == point) {
      // One that is shared is that of the first of them.
      const auto sharing = effects::sharingVanishingPoint(version, node);
      if (sharing.empty()) return setPoint(object, extrusion, {}, to, tolerance);
      const Node& first = *version.find(controlsOf(*version.find(sharing.front())).front());
      return setPoint({object.document(), {object.document().handle(first.id)}},
                      *effects::extrusionOf(version, first), {}, to, tolerance);
    }
    const RealPoint centre = version.box(node).centre();
    const RealPoint way = RealPoint(effects::vanishingPointOf(version, node)) - centre;
    const double part = dot(RealPoint(to.place) - centre, way) / std::max(dot(way, way), 1.0);
    extrusion.depth = std::clamp(int(std::lround(part * 100)), 1, 99);
    return set(object, extrusion, tolerance);
  }

 private:
  /// A body stays of its kind; others become what the bar tells for new ones.
  Extrusion drawn_;
  bool isHeldByPoint_ = false;

  /// `place` counts from the centre of the shape.
  static Extrusion pulled(Extrusion extrusion, const effects::TurnedShape& turned,
                          std::size_t handle, RealPoint place) {
    if (handle == point) {
      // Seen from the side, nothing of the shape would be left.
      constexpr double flattest = 0.98;
      RealPoint way = place * (1 / rodOf(turned));
      way = way * std::min(1.0, flattest / std::max(length(way), 1e-9));
      extrusion.turn = extrusion.turn.lookingTo({way.x, way.y, std::sqrt(1 - dot(way, way))});
      return extrusion;
    }
    geometry::Vector3 look = lookOf(turned);
    if (turned.body.height > 0) look = {-look.x, -look.y, -look.z};
    const RealPoint along{-look.x, -look.y};
    const double slant = length(along), eye = turned.body.eye.z;
    if (slant < 1e-3) return extrusion;
    const double way = std::max(0.0, dot(place, along) / slant);
    const double rest = slant * eye - way * look.z;
    return rest > 0 ? extrusion.withBodyDepth(std::max(1.0, way * eye / rest)) : extrusion;
  }

  /// Whether the whole body lies behind the object itself.
  bool isHidden(const CZozivorView& view) const {
    const document::Version& version = view.GetDocument()->version();
    const Node* node = object(*view.GetDocument());
    const auto extrusion = node ? effects::extrusionOf(version, *node) : std::nullopt;
    return extrusion && extrusion->type == Extrusion::Type::smallBack && !extrusion->isTurned() &&
           version.box(*node).contains(rounded(effects::vanishingPointOf(version, *node)));
  }

  /// How long the edges are that run to the back, and where to; of a turned body, how deep it is.
  std::string depthText(const CZozivorView& view) const {
    const document::Version& version = view.GetDocument()->version();
    const Node* node = object(*view.GetDocument());
    const auto extrusion = node ? effects::extrusionOf(version, *node) : std::nullopt;
    if (!extrusion) return {};
    if (const auto turned = effects::turnedBodyOf(version, *node)) {
      return tools::extrusionText(view, turned->body.depth, std::nullopt);
    }
    const RealPoint way =
        RealPoint(effects::vanishingPointOf(version, *node)) - version.box(*node).centre();
    const double part = extrusion->isParallel() ? 1 : extrusion->depth / 100.0;
    const EDrawingPlane inUse = view.activePlane();
    const Matrix plane = tools::isConstraintKeyDown() && inUse != EDrawingPlane::flat
                             ? tools::planeOfWay(view)
                             : effects::planeAlong(version, *node, way, inUse);
    const Matrix flat = plane.inverted();
    return tools::extrusionText(view, length(flat.mapVector(way)) * part,
                                std::atan2(way.y, way.x) * 180 / std::numbers::pi);
  }

  /// Whether its point says how far the shape goes, and not where edges meet.
  static bool isWay(const Extrusion& extrusion) {
    return extrusion.isParallel() && extrusion.pointKind != Extrusion::PointKind::onPage;
  }

  /// Counted from the centre where nothing else is given.
  static Result setPoint(const document::Subject& object, Extrusion extrusion,
                         std::optional<Point> from, const Pointer& to, double tolerance) {
    const document::Version& version = object.document().version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    const Point start = from.value_or(rounded(version.box(node).centre()));
    const Point place = tools::atSteps(start, to);
    // Only what lies flat has such a point.
    extrusion.turn = {};
    const bool isOnPage = extrusion.pointKind == Extrusion::PointKind::onPage;
    extrusion.point = isOnPage ? place : rounded(RealPoint(place) - RealPoint(start));
    return set(object, extrusion, tolerance);
  }
  static Result set(const document::Subject& object, const Extrusion& extrusion, double tolerance) {
    if (tolerance == 0) tools::newExtrusion() = extrusion;
    return LogExtrude(object, Each<Extrusion>::alike(extrusion), tolerance);
  }
};

}  // namespace

effects::Extrusion& tools::newExtrusion() {
  static Extrusion extrusion;
  return extrusion;
}

void InitializeExtrudeTool() {
  InitializeExtrusionEffect();
  tools::registerEffectTool<ExtrudeTool>(id);
}
