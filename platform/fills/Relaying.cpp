/*
 * Tells fills and pens anew when their object changes, so that they look the same on the page or
 * move along in a chosen way. A fill is read in the frame it had, carried by a matrix on the page,
 * and written in the frame it gets: fountains by their arrow, meshes by their nodes, tiles and
 * hatches by untying them from the object. Pens are converted between the object's measure and the
 * page's. Fills and strands may be shared, so changes are made to copies, and where nothing has to
 * change the pointer that came in is returned.
 */
#include "fills/Relaying.h"

#include <algorithm>

#include "fills/Lens.h"
#include "fills/WideLine.h"

namespace fills {

namespace {

void lay(Fountain& fountain, const Frame& own, const Frame& other) {
  // The light is told across the arrow too, and that side changes when just one of the frames is
  // mirrored. Once `setArrow` succeeds there is a span to correct; a refused arrow leaves all as
  // it was.
  const bool isTurnedOver = own.toPage.determinant() * other.toPage.determinant() < 0;
  if (setArrow(fountain, arrowOf(fountain, own), other) && isTurnedOver)
    fountain.span->light.y = -fountain.span->light.y;
}

bool liesAlike(const Fountain& fountain, const Frame& a, const Frame& b) {
  constexpr double rounding = 10;
  const FountainSpan one = arrowOf(fountain, a), other = arrowOf(fountain, b);
  // A span also has breadth and light, which the arrow does not show, so such fountains never
  // count as alike.
  return !fountain.span && length(one.start - other.start) < rounding &&
         length(one.end - other.end) < rounding;
}

/// What of a fill goes along with its object.
struct Following {
  explicit Following(const FillPtr& fill) {
    const Tiling* const tiling = fill ? fill->tiling() : nullptr;
    const Hatch* const hatch = fill ? fill->as<Hatch>() : nullptr;
    whole = tiling ? tiling->followsObject : hatch && hatch->followsObject;
    lines = hatch && hatch->linesFollowObject;
  }
  bool isAny() const { return whole || lines; }

  bool whole;
  bool lines;
};

/// From parts of the box to the page.
Matrix meshToPage(const Frame& frame) {
  // Mesh places are parts of the box: (0.5, 0.5) is its middle.
  return then(then(Matrix::scaling(double(frame.box.width()), double(frame.box.height())),
                   Matrix::translation(frame.box.left, frame.box.bottom)),
              frame.toPage);
}

void lay(Mesh& mesh, const Frame& own, const Frame& other) {
  const Matrix toPage = meshToPage(other);
  // In a flattened frame no place can be told, and the mesh stays as it was.
  if (!toPage.isInvertible()) return;
  const Matrix change = then(meshToPage(own), toPage.inverted());
  Mesh laid = mesh;
  for (MeshNode& node : laid.nodes) {
    node.place = change.map(node.place);
    // Ways are directions from their node, so the move must not be added to them.
    for (RealPoint& way : node.ways) way = change.mapVector(way);
  }
  // Tried on a copy, so that a mesh that comes out invalid is dropped.
  if (laid.isValid()) mesh = std::move(laid);
}

RealPoint originOf(const Fill& fill, const Frame& frame) {
  return (fill.tiling() ? tileToPage(fill, frame) : hatchToPage(fill, frame)).map(RealPoint());
}

/// Tiles and hatches. While these follow their object, the way carries them along.
void layRepeated(Fill& fill, const Frame& own, const Frame& moved, const Matrix& way,
                 const Frame& other) {
  if (Hatch* const hatch = fill.as<Hatch>()) {
    // Once widths no longer scale by themselves, the present scale has to go into the number. With
    // a hatch at scale 2 and a way that enlarges by 1.5, a width scale of 1 becomes 3. This must
    // come before the placement changes.
    if (hatch->scalesLineWidths) hatch->lineWidthScale *= hatchToPage(fill, own).meanScale();
    hatch->lineWidthScale *= way.meanScale();
    hatch->scalesLineWidths = false;
  }
  // Tying moves nothing in the own frame and untying moves nothing in the moved one, so the step
  // between the two frames is what puts the way into the placement.
  if (!way.isIdentity()) setFollowsObject(fill, true, own);
  setFollowsObject(fill, false, moved);
  setLinesFollowObject(fill, false, moved);
  // The placement now counts from the corner of the object, and the other object has a different
  // one. If the corner goes from 100 to 300, the placement goes back by 200.
  const RealPoint shift = originOf(fill, moved) - originOf(fill, other);
  fill.placement.c += shift.x;
  fill.placement.f += shift.y;
}

}  // namespace

FillPtr laidOn(const Frame& other, const FillPtr& fill, const Frame& own, const Matrix& way) {
  // Relies on the order of FillKind: up to `uniform`, a fill looks the same wherever it lies.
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

FillPtr laidAnew(const Frame& now, const FillPtr& fill, const Frame& before) {
  const auto* const fountain = fill ? fill->as<Fountain>() : nullptr;
  // Most look the same as it is, and go on being told in angles.
  if (fountain && liesAlike(*fountain, now, before)) return fill;
  const FillPtr laid = laidOn(now, fill, before);
  // `laidOn` unties tiles and hatches, so the ties are taken from the fill as it came in and set
  // again in the present frame, where this moves nothing.
  const Following following(fill);
  if (!following.isAny()) return laid;
  auto same = std::make_shared<Fill>(*laid);
  setLinesFollowObject(*same, following.lines, now);
  setFollowsObject(*same, following.whole, now);
  return same;
}

FillPtr laidAlike(const Matrix& other, const FillPtr& fill, const Matrix& own) {
  const Following following(fill);
  // Tiles that are told in parts of the object grow with that.
  if (!following.isAny() || (fill->tiling() && fill->tiling()->isRelative())) return fill;
  auto laid = std::make_shared<Fill>(*fill);
  // Untied under one matrix and tied under the other, the fill keeps its look on the page. The
  // boxes can stay empty, because only relative tiles need them and those were returned above.
  setFollowsObject(*laid, false, {{}, own});
  setLinesFollowObject(*laid, false, {{}, own});
  setLinesFollowObject(*laid, following.lines, {{}, other});
  setFollowsObject(*laid, following.whole, {{}, other});
  return laid;
}

FillPtr tiedTo(const Frame& frame, const FillPtr& fill) {
  if (!fill || !(fill->tiling() || fill->as<Hatch>())) return fill;
  auto tied = std::make_shared<Fill>(*fill);
  if (!setFollowsObject(*tied, true, frame)) return fill;
  Hatch* const hatch = tied->as<Hatch>();
  if (hatch && !hatch->scalesLineWidths) {
    hatch->scalesLineWidths = true;
    // The reverse of what `layRepeated` does: at a scale of 2 a width scale of 1 becomes 0.5, and
    // the lines stay as wide as they were.
    hatch->lineWidthScale /= hatchToPage(*tied, frame).meanScale();
  }
  return tied;
}

void enlarge(Outline& outline, double factor) {
  for (std::int32_t* const length : {&outline.width, &outline.dotLength, &outline.dashOffset})
    *length = toUnit(*length * factor);
  if (!outline.wideLine) return;
  // A copied outline still shares its strands with the one it came from, hence the copy before the
  // change.
  auto strands = std::make_shared<WideLine>(*outline.wideLine);
  strands->penWidth = toUnit(strands->penWidth * factor);
  outline.wideLine = std::move(strands);
}

Outline penOnPage(Outline pen, const Matrix& toPage) {
  if (!pen.scalesWithObject) return pen;
  enlarge(pen, toPage.meanScale());
  pen.nibAngle = toAngle(toDegrees(pen.nibAngle) + toPage.rotationDegrees());
  return pen;
}

OutlinePtr penOnPage(const OutlinePtr& pen, const Matrix& toPage) {
  if (!pen || !pen->scalesWithObject || toPage.isTranslation()) return pen;
  return std::make_shared<const Outline>(penOnPage(*pen, toPage));
}

double widthOnPage(const OutlinePtr& pen, const Matrix& toPage) {
  if (!pen || pen->isNone()) return 0;
  // Not rounded, unlike the width that `penOnPage` gives: 3 at a scale of 1.5 is 4.5.
  return pen->scalesWithObject ? pen->width * toPage.meanScale() : pen->width;
}

Outline penInObject(Outline pen, const Matrix& toPage) {
  // An object shrunk to nothing has no scale to divide by.
  if (!pen.scalesWithObject || toPage.meanScale() <= 0) return pen;
  enlarge(pen, 1 / toPage.meanScale());
  pen.nibAngle = toAngle(toDegrees(pen.nibAngle) - toPage.rotationDegrees());
  return pen;
}

Outline penInObject(const Outline& now, const Outline& own, const Matrix& toPage) {
  Outline pen = penInObject(now, toPage);
  if (!now.scalesWithObject || !own.scalesWithObject) return pen;
  const Outline before = penOnPage(own, toPage);
  // Going to the page and back loses what is rounded away: a width of 14 at a scale of 0.1 is 1 on
  // the page and would come back as 10. Whatever still equals the old pen on the page therefore
  // gets its own number back.
  for (const auto length : {&Outline::width, &Outline::dotLength, &Outline::dashOffset})
    if (now.*length == before.*length) pen.*length = own.*length;
  if (now.nibAngle == before.nibAngle) pen.nibAngle = own.nibAngle;
  // Compared by content, as `enlarge` makes new strands each time.
  const bool hasSameStrands = now.wideLine && before.wideLine && *now.wideLine == *before.wideLine;
  if (hasSameStrands) pen.wideLine = own.wideLine;
  return pen;
}

std::shared_ptr<const Transparency> clearWithin(const Transparency& whole,
                                                const std::shared_ptr<const Transparency>& own) {
  Transparency both = own ? *own : whole;
  // What is left of 100 is multiplied: 50 within 50 gives 75, and 100 in either gives 100.
  // Everything but `start` stays as the object's own transparency has it.
  if (own) both.start = 100 - (100 - own->start) * (100 - whole.start) / 100;
  return std::make_shared<const Transparency>(std::move(both));
}

}  // namespace fills
