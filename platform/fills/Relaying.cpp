#include "fills/Relaying.h"

#include <algorithm>

#include "fills/WideLine.h"

namespace fills {

namespace {

void lay(Fountain& fountain, const Frame& own, const Frame& other) {
  const bool isTurnedOver = own.toPage.determinant() * other.toPage.determinant() < 0;
  if (setArrow(fountain, arrowOf(fountain, own), other) && isTurnedOver)
    fountain.span->light.y = -fountain.span->light.y;
}

/// From parts of the box to the page.
Matrix meshToPage(const Frame& frame) {
  return then(then(Matrix::scaling(double(frame.box.width()), double(frame.box.height())),
                   Matrix::translation(frame.box.left, frame.box.bottom)),
              frame.toPage);
}

void lay(Mesh& mesh, const Frame& own, const Frame& other) {
  const Matrix toPage = meshToPage(other);
  if (!toPage.isInvertible()) return;
  const Matrix change = then(meshToPage(own), toPage.inverted());
  Mesh laid = mesh;
  for (MeshNode& node : laid.nodes) {
    node.place = change.map(node.place);
    for (RealPoint& way : node.ways) way = change.mapVector(way);
  }
  if (laid.isValid()) mesh = std::move(laid);
}

RealPoint originOf(const Fill& fill, const Frame& frame) {
  return (fill.tiling() ? tileToPage(fill, frame) : hatchToPage(fill, frame)).map(RealPoint());
}

/// Tiles and hatches. While these follow their object, the way carries them along.
void layRepeated(Fill& fill, const Frame& own, const Frame& moved, const Matrix& way,
                 const Frame& other) {
  if (Hatch* const hatch = fill.as<Hatch>()) {
    if (hatch->scalesLineWidths) hatch->lineWidthScale *= hatchToPage(fill, own).meanScale();
    hatch->lineWidthScale *= way.meanScale();
    hatch->scalesLineWidths = false;
  }
  if (!way.isIdentity()) setFollowsObject(fill, true, own);
  setFollowsObject(fill, false, moved);
  setLinesFollowObject(fill, false, moved);
  const RealPoint shift = originOf(fill, moved) - originOf(fill, other);
  fill.placement.c += shift.x;
  fill.placement.f += shift.y;
}

}  // namespace

FillPtr laidOn(const Frame& other, const FillPtr& fill, const Frame& own, const Matrix& way) {
  if (!fill || fill->kind() <= FillKind::uniform) return fill;
  const Frame moved{own.box, then(own.toPage, way)};
  auto laid = std::make_shared<Fill>(*fill);
  if (auto* const fountain = laid->as<Fountain>()) {
    lay(*fountain, moved, other);
  } else if (auto* const mesh = laid->as<Mesh>()) {
    lay(*mesh, moved, other);
  } else if (laid->tiling() || laid->as<Hatch>()) {
    layRepeated(*laid, own, moved, way, other);
  }
  return laid;
}

FillPtr laidAlike(const Matrix& other, const FillPtr& fill, const Matrix& own) {
  const Tiling* const tiling = fill ? fill->tiling() : nullptr;
  const Hatch* const hatch = fill ? fill->as<Hatch>() : nullptr;
  // Tiles that are told in parts of the object grow with that.
  const bool isWhole =
      tiling ? tiling->followsObject && !tiling->isRelative() : hatch && hatch->followsObject;
  const bool areLines = hatch && hatch->linesFollowObject;
  if (!isWhole && !areLines) return fill;
  auto laid = std::make_shared<Fill>(*fill);
  setFollowsObject(*laid, false, {{}, own});
  setLinesFollowObject(*laid, false, {{}, own});
  setLinesFollowObject(*laid, areLines, {{}, other});
  setFollowsObject(*laid, isWhole, {{}, other});
  return laid;
}

void enlarge(Outline& outline, double factor) {
  for (std::int32_t* const length : {&outline.width, &outline.dotLength, &outline.dashOffset})
    *length = toUnit(*length * factor);
  if (!outline.wideLine) return;
  auto strands = std::make_shared<WideLine>(*outline.wideLine);
  strands->penWidth = toUnit(strands->penWidth * factor);
  outline.wideLine = std::move(strands);
}

}  // namespace fills
