// Where shapes are, and how large.
#include "document/EffectGroups.h"
#include "document/Log.h"
#include "document/MeasuringGround.h"
#include "document/Node.h"
#include "document/NodeIds.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/SharedPlane.h"
#include "document/TextShapes.h"
#include "document/operations/Transforms.h"
#include "module/automation/ShapeMembers.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace {

using document::referencePoint;

Rect boxOf(const document::Nodes& objects) {
  if (objects.empty()) return {};
  const document::Version& version = objects.front().GetDocument()->version();
  return document::wholeBoxIn({}, version, document::idsOf(objects));
}

/// The originals, or the copies that were made of them. Both ends of a blend are copied together.
document::Subject stretchedBy(const IDrawStretchData& data, const document::Subject& objects) {
  if (!data.leavesOriginals) return objects;
  const ZAdadTransDoc& document = objects.document();
  return {objects.document(),
          document.handles(document::nodesMeant(document.version(), document::idsOf(data.copies),
                                                {}, document::Partners::effects))};
}

}  // namespace

Rect ShapeMembers::extent() const {
  return boxOf(subject());
}
Rect ShapeMembers::box() const {
  const document::Nodes all = subject();
  if (all.size() < 2) return boxOf(all);
  const std::vector<document::NodeId> placed = document::nodesMeant(
      document().version(), ids(), document::toMove, document::Partners::controls);
  return boxOf(placed.empty() ? all : document().handles(placed));
}

bool ShapeMembers::hasFromOthers(Given what) const {
  if (!isSingle()) return false;
  const document::Node& node = *document().version().find(ids().front());
  const std::vector<document::NodeId> others = controlsOf(node);
  const document::Selection& selection = document().selection();
  const auto isSelected = [&](document::NodeId id) { return selection.contains(id); };
  if (isFromSelection() && isSelected(node.id) && std::ranges::none_of(others, isSelected))
    return false;
  if (document::isEffectGroup(node)) return what != Given::look || !isMeantItself();
  if (document::shapeFilledBy(node) != document::noNode) return what != Given::look;
  return what == Given::size && node.pathType == document::PathType::dimension &&
         others.size() == 1;
}
void ShapeMembers::place(const Operation& operation) {
  if (!hasNothing() && !hasFromOthers(Given::place)) need(operation(operands()));
}

bool ShapeMembers::leavesOriginals() const {
  return drawing()->settings.get().transformFlag;
}

Point ShapeMembers::reference() const {
  const Rect around = box();
  if (!around.isEmpty()) return referencePoint(around, drawing()->settings.get().referencePoint);
  const com::Units own = units();
  return {own.origin[0], own.origin[1]};
}

// ---- Place

com::X ShapeMembers::positionX() const {
  return reference().x;
}
com::Y ShapeMembers::positionY() const {
  return reference().y;
}
void ShapeMembers::getPosition(com::X& x, com::Y& y) const {
  const Point place = reference();
  x = place.x;
  y = place.y;
}

void ShapeMembers::moveBy(std::int64_t dx, std::int64_t dy) {
  const Point offset{inRange(dx), inRange(dy)};
  if (offset == Point()) return;
  place([&](const document::Subject& objects) {
    return LogDistortMove(objects, offset, leavesOriginals());
  });
}
void ShapeMembers::setPositionX(com::X x) {
  moveBy(std::int64_t(x) - reference().x, 0);
}
void ShapeMembers::setPositionY(com::Y y) {
  moveBy(0, std::int64_t(y) - reference().y);
}
void ShapeMembers::setPosition(com::X x, com::Y y) {
  const Point now = reference();
  moveBy(std::int64_t(x) - now.x, std::int64_t(y) - now.y);
}
void ShapeMembers::move(com::Width dx, com::Height dy) {
  moveBy(dx, dy);
}

// ---- Size

com::Width ShapeMembers::width() const {
  return inRange(box().width());
}
com::Height ShapeMembers::height() const {
  return inRange(box().height());
}
void ShapeMembers::getSize(com::Width& width, com::Height& height) const {
  const Rect around = box();
  width = inRange(around.width());
  height = inRange(around.height());
}
void ShapeMembers::getBoundingBox(com::X& x, com::Y& y, com::Width& width, com::Height& height,
                                  bool isPainted) const {
  Rect around;
  if (isPainted) {
    for (const WNodeHandle& object : subject()) around.include(object.GetPreviewBBox());
  } else {
    around = box();
  }
  if (around.isEmpty()) return;
  x = around.left;
  y = around.bottom;
  width = inRange(around.width());
  height = inRange(around.height());
}

document::MeasuringGround ShapeMembers::ground(int onPlane) const {
  needWithin("OnPlane", onPlane, -1, int(slantingPlanes.size()));
  if (onPlane == 0) return {};
  const document::Version& version = document().version();
  EDrawingPlane inUse = onPlane > 0 ? EDrawingPlane(onPlane) : planeInUse(document());
  // Who draws flat changes whole pictures on the page, but here their plane is asked for.
  if (inUse == EDrawingPlane::flat && !areFreeLines(version, ids(), slantingPlanes.front()))
    inUse = slantingPlanes.front();
  return document::MeasuringGround::of(version, ids(), inUse);
}

void ShapeMembers::stretchFrom(double x, double y, int referencePoint, bool stretchesText,
                               const document::MeasuringGround& ground) {
  if ((x == 1 && y == 1) || hasFromOthers(Given::size)) return;
  place([&](const document::Subject& objects) {
    IDrawStretchData data{x, y, referencePoint, stretchesText, leavesOriginals(), {}, ground};
    return document::log(objects, document::Operation::stretch, data);
  });
}

void ShapeMembers::setWidth(com::Width width) {
  if (width == 0) com::fail(E_INVALIDARG, texts::automationTooSmall);
  if (hasNothing()) return;
  stretchFrom(factorOf(width, box().width()), 1, drawing()->settings.get().referencePoint);
}
void ShapeMembers::setHeight(com::Height height) {
  if (height == 0) com::fail(E_INVALIDARG, texts::automationTooSmall);
  if (hasNothing()) return;
  stretchFrom(1, factorOf(height, box().height()), drawing()->settings.get().referencePoint);
}

RealPoint ShapeMembers::factorsTo(std::int32_t width, std::int32_t height,
                                  const document::MeasuringGround& ground) const {
  if (width == 0 && height == 0) com::fail(E_INVALIDARG, texts::automationTooSmall);
  const Rect around = box();
  const RealPoint now = ground.isPage() ? RealPoint{double(around.width()), double(around.height())}
                                        : ground.sizeOf(document().version(), ids());
  const double x = width == 0 ? 0 : factorOf(width, std::llround(now.x));
  const double y = height == 0 ? 0 : factorOf(height, std::llround(now.y));
  return {width == 0 ? y : x, height == 0 ? x : y};
}
void ShapeMembers::setSize(com::Width width, com::Height height, int onPlane, bool keepsAspect) {
  if (hasNothing()) return;
  const document::MeasuringGround ground = this->ground(onPlane);
  RealPoint factors = factorsTo(width, height, ground);
  if (!keepsAspect && width == 0) factors.x = 1;
  if (!keepsAspect && height == 0) factors.y = 1;
  stretchFrom(factors.x, factors.y, drawing()->settings.get().referencePoint, false, ground);
}

void ShapeMembers::setSizeAbout(com::X x, com::Y y, com::Width width, com::Height height) {
  if (hasNothing()) return;
  const RealPoint factors = factorsTo(width, height);
  stretchAbout(x, y, factors.x, factors.y, false);
}

void ShapeMembers::fitInto(com::X x, com::Y y, com::Width width, com::Height height,
                           bool keepsProportions, int referencePoint) {
  if (hasNothing() || hasFromOthers(Given::place)) return;
  RealPoint factors = factorsTo(width, height);
  const Rect now = box();
  RealPoint free;
  if (keepsProportions) {
    // What has no height may become as wide as the box, and the other way round.
    const double least = now.height() == 0  ? factors.x
                         : now.width() == 0 ? factors.y
                                            : std::min(factors.x, factors.y);
    factors = {least, least};
    free = {width - now.width() * least, height - now.height() * least};
  }
  const bool isRight = referencePoint == 1 || referencePoint == 7 || referencePoint == 8;
  const bool isMiddle = referencePoint == 2 || referencePoint == 6 || referencePoint == 9;
  const bool isTop = referencePoint >= 1 && referencePoint <= 3;
  const bool isCentre = referencePoint == 4 || referencePoint == 8 || referencePoint == 9;
  const auto share = [](double room, bool isHalf, bool isAll) {
    return std::max(room, 0.0) * (isHalf ? 0.5 : isAll ? 1 : 0);
  };
  const Point place =
      rounded({x + share(free.x, isMiddle, isRight), y + share(free.y, isCentre, isTop)});
  const auto wayTo = [&place](const Rect& box) {
    return Point{inRange(std::int64_t(place.x) - box.left),
                 inRange(std::int64_t(place.y) - box.bottom)};
  };
  if (factors == RealPoint{1, 1}) return moveBy(wayTo(now).x, wayTo(now).y);
  const document::Subject objects = operands();
  need(document::allOrNothing(document(), [&] {
    IDrawStretchData data{factors.x, factors.y, document::lowerLeftOfBox, false, leavesOriginals()};
    const Result stretched = document::log(objects, document::Operation::stretch, data);
    if (!stretched) return stretched;
    const Point way = wayTo(data.leavesOriginals ? boxOf(data.copies) : box());
    return way == Point() ? Result() : LogDistortMove(stretchedBy(data, objects), way);
  }));
}
void ShapeMembers::setBoundingBox(com::X x, com::Y y, com::Width width, com::Height height) {
  fitInto(x, y, width, height, false, document::lowerLeftOfBox);
}

void ShapeMembers::needFactors(double& x, double& y) const {
  needFinite({x, y});
  if (x == 0) com::fail(E_INVALIDARG, texts::automationTooSmall);
  if (y == 0) y = x;
}
void ShapeMembers::stretch(double x, double y, bool stretchesText, int onPlane) {
  needFactors(x, y);
  if (!hasNothing())
    stretchFrom(x, y, drawing()->settings.get().referencePoint, stretchesText, ground(onPlane));
}
void ShapeMembers::stretchAbout(com::X x, com::Y y, double factorX, double factorY,
                                bool stretchesText) {
  needFactors(factorX, factorY);
  if (hasNothing() || hasFromOthers(Given::size) || (factorX == 1 && factorY == 1)) return;
  const Rect now = box();
  const Point offset =
      rounded({(double(now.left) - x) * (factorX - 1), (double(now.bottom) - y) * (factorY - 1)});
  const document::Subject objects = operands();
  need(document::allOrNothing(document(), [&] {
    IDrawStretchData data{factorX, factorY, document::lowerLeftOfBox, stretchesText,
                          leavesOriginals()};
    const Result stretched = document::log(objects, document::Operation::stretch, data);
    if (!stretched || offset == Point()) return stretched;
    return LogDistortMove(stretchedBy(data, objects), offset);
  }));
}
void ShapeMembers::flip(int axes) {
  if (!hasNothing()) stretchFrom(axes & 1 ? -1 : 1, axes & 2 ? -1 : 1, document::centreOfBox);
}

std::vector<com::Row> ShapeMembers::placeRows() {
  using S = ShapeMembers;
  using com::method;
  using com::property;
  return {
      property("PositionX", &S::positionX, &S::setPositionX),
      property("PositionY", &S::positionY, &S::setPositionY),
      method("GetPosition", &S::getPosition, "X, Y"),
      method("SetPosition", &S::setPosition, "X, Y"),
      method("Move", &S::move, "OffsetX, OffsetY=0"),
      property("SizeWidth", &S::width, &S::setWidth),
      property("SizeHeight", &S::height, &S::setHeight),
      method("GetSize", &S::getSize, "Width, Height"),
      method("SetSize", &S::setSize, "Width=0, Height=0, OnPlane=0, KeepAspect=True"),
      method("GetBoundingBox", &S::getBoundingBox, "X, Y, Width, Height, DisplayArea=False"),
      method("Stretch", &S::stretch, "StretchX, StretchY=0, StretchText=False, OnPlane=0"),
      method("StretchEx", &S::stretchAbout,
             "CenterX, CenterY, StretchX, StretchY=0, StretchText=False"),
      method("Flip", &S::flip, "Axes"),
  };
}
