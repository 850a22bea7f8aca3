#include "module/automation/coVGLayer.h"

#include "document/CreatedObjects.h"
#include "document/Draft.h"
#include "document/Dressing.h"
#include "document/PageTree.h"
#include "module/docview/WVGDoc.h"
#include "tools/base/Creation.h"

namespace {

/// Smaller boxes are nothing that anybody could see or select.
constexpr std::int32_t smallest = 2;

}  // namespace

std::string coVGLayer::name() const {
  return node().GetName();
}

void coVGLayer::activate() {
  document().SetActiveLayer(node());
}

ComPtr<coVGShape> coVGLayer::create(document::Node node) {
  WVGDoc& drawing = document();
  if (data().pathType == document::PathType::gridLayer) com::fail(E_FAIL, "automation.grid-layer");
  activate();
  need(document::checkActiveLayer(drawing.version()));
  document::dress(node, drawing.version());
  document::NodeId id = document::noNode;
  need(drawing.edit([&](document::Draft& draft) {
    id = draft.add(std::move(node), document::Spot::frontOf(document::holderOf(data())));
    return Result();
  }));
  need(SelectAndLogNewObject(drawing, drawing.handle(id)));
  return boundTo<coVGShape>(this->drawing(), drawing.handle(id));
}

ComPtr<coVGShape> coVGLayer::makeRectangle(Rect box, std::array<std::int32_t, 4> radii) {
  if (box.width() < smallest || box.height() < smallest)
    com::fail(E_INVALIDARG, "automation.too-small");
  if (box.width() > INT32_MAX || box.height() > INT32_MAX) throw com::Error(DISP_E_OVERFLOW);
  document::RectangleRecipe recipe{std::int32_t(box.width()), std::int32_t(box.height())};
  recipe.corners = radii;
  return create(tools::shapeOf(document::PathType::rectangle, document::Recipe(recipe),
                               Matrix::translation(box.left, box.bottom)));
}

ComPtr<coVGShape> coVGLayer::rectangle(com::X left, com::Y top, com::X right, com::Y bottom,
                                       int lowerLeft, int upperLeft, int upperRight,
                                       int lowerRight) {
  const Rect box = Rect::between({left, top}, {right, bottom});
  const double half = std::min(box.width(), box.height()) / 2.0;
  const auto radius = [half](int percent) {
    return std::int32_t(std::lround(half * std::clamp(percent, 0, 100) / 100));
  };
  return makeRectangle(
      box, {radius(lowerLeft), radius(upperLeft), radius(upperRight), radius(lowerRight)});
}

ComPtr<coVGShape> coVGLayer::rectangle2(com::X x, com::Y y, com::Width width, com::Height height,
                                        com::Width lowerLeft, com::Width upperLeft,
                                        com::Width upperRight, com::Width lowerRight) {
  const std::array<std::int32_t, 4> radii{lowerLeft, upperLeft, upperRight, lowerRight};
  if (width < smallest || height < smallest) com::fail(E_INVALIDARG, "automation.too-small");
  for (const std::int32_t radius : radii) {
    if (radius < 0 || radius > std::min<std::int32_t>(width, height) / 2)
      com::fail(E_INVALIDARG, "automation.radius");
  }
  return makeRectangle(Rect::between({x, y}, {x + width, y + height}), radii);
}

const com::Class& coVGLayer::type() {
  using L = coVGLayer;
  static const com::Class type(
      "Layer",
      {
          com::property("Name", &L::name),
          com::method("Activate", &L::activate),
          com::method("CreateRectangle", &L::rectangle,
                      "Left, Top, Right, Bottom, CornerUL=0, CornerUR=0, CornerLR=0, CornerLL=0"),
          com::method("CreateRectangle2", &L::rectangle2,
                      "X, Y, Width, Height, RadiusUL=0, RadiusUR=0, RadiusLR=0, RadiusLL=0"),
      });
  return type;
}
