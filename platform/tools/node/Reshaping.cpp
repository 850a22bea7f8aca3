/*
 * Turns a pull at a rectangle, an ellipse or a polygon into new measures, writes them to the
 * document and puts them into words. The geometry works on copies; logShape alone changes a
 * document, storing the recipe together with the outline made from it. Rectangles and ellipses go
 * through reshaped, polygons through notchOf and sharpened.
 */
#include "tools/node/Reshaping.h"

#include <algorithm>
#include <numbers>
#include <ranges>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/StatusTexts.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/Step.h"
#include "document/operations/shapes/Ties.h"
#include "names/texts/tools.h"
#include "tools/base/Readouts.h"

namespace tools {

namespace {

using document::EllipseRecipe;
using document::PolygonRecipe;
using document::RectangleRecipe;

// The radius is the larger of the two distances that the place lies inwards from the node's
// corner, up to half the shorter side. In a shape of 100 by 60, pulling (100, 60) to (90, 40)
// gives distances of 10 and 20, so corner 2 gets 20.
RectangleRecipe rounded(RectangleRecipe shape, RealPoint node, RealPoint place, bool alone) {
  // Corners are counted from the lower left one, clockwise.
  const bool isRight = node.x > shape.width / 2.0, isUpper = node.y > shape.height / 2.0;
  const int corner = isRight ? (isUpper ? 2 : 3) : (isUpper ? 1 : 0);
  const RealPoint at{isRight ? double(shape.width) : 0, isUpper ? double(shape.height) : 0};
  const double greatest = std::min(shape.width, shape.height) / 2.0;
  const double radius =
      std::clamp(std::max(isRight ? at.x - place.x : place.x, isUpper ? at.y - place.y : place.y),
                 0.0, greatest);
  if (alone) {
    shape.corners[corner] = toUnit(radius);
  } else {
    shape.corners.fill(toUnit(radius));
  }
  return shape;
}

/// Pulled inside it becomes a pie, outside an arc.
EllipseRecipe opened(EllipseRecipe shape, RealPoint node, RealPoint place, double steps) {
  // Dividing by the full size puts the rim at 0.5 whatever the proportions, so angles are those of
  // the unstretched circle. The 1 keeps a flat shape from dividing by zero.
  const auto onCircle = [&](RealPoint p) {
    return RealPoint{(p.x - shape.width / 2.0) / std::max(shape.width, 1),
                     (p.y - shape.height / 2.0) / std::max(shape.height, 1)};
  };
  const auto angleOf = [&](RealPoint p) {
    const RealPoint way = onCircle(p);
    return toAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi);
  };
  const auto apart = [](Angle a, Angle b) {
    return std::abs(toAngle(toDegrees(a) - toDegrees(b)));
  };
  // The corner of a pie stays.
  if (length(onCircle(node)) < 0.25) return shape;
  const Angle from = angleOf(node);
  const Angle to =
      steps > 0 ? toAngle(std::round(toDegrees(angleOf(place)) / steps) * steps) : angleOf(place);
  // Equal angles mean a whole ellipse, which opens from the node to the place. Otherwise the end
  // nearer to the node moves.
  if (shape.start == shape.end) {
    shape.start = from;
    shape.end = to;
  } else {
    (apart(from, shape.start) < apart(from, shape.end) ? shape.start : shape.end) = to;
  }
  shape.isPie = length(onCircle(place)) < 0.5;
  return shape;
}

}  // namespace

std::optional<document::Recipe> reshaped(const document::Recipe& shape, RealPoint node,
                                         RealPoint place, bool alone, double steps) {
  if (const auto* rectangle = shape.as<RectangleRecipe>()) {
    return document::Recipe(rounded(*rectangle, node, place, alone));
  }
  if (const auto* ellipse = shape.as<EllipseRecipe>()) {
    return document::Recipe(opened(*ellipse, node, place, steps));
  }
  return std::nullopt;
}

namespace {

/// A line from a corner to its middle, which lies `toMiddle` further around, and the ray halfway to
/// the next corner, on which all notches lie.
struct NotchedLine {
  // The upper limit keeps toMiddle below a right angle, so its cosine can be divided by; it needs
  // at least three corners. Five corners with step 2 give 36 and 72 degrees.
  explicit NotchedLine(const PolygonRecipe& polygon)
      : ray(std::numbers::pi / polygon.corners),
        toMiddle(ray * std::clamp(polygon.step, 1, (polygon.corners - 1) / 2)) {}

  double ray;
  double toMiddle;
};

/// A star that is no polygon with longer lines stays what it is, with its notch at the place.
PolygonRecipe notched(PolygonRecipe polygon, RealPoint place) {
  const NotchedLine line(polygon);
  const RealPoint out{2 * place.x / polygon.width - 1, 2 * place.y / polygon.height - 1};
  // Only the pull along the ray counts, kept off the centre and within the circle through the
  // corners.
  const double way = std::clamp(out.x * std::sin(line.ray) + out.y * std::cos(line.ray), 0.01, 1.0);
  const double middle = way * std::sin(line.ray) /
                        (std::sin(line.toMiddle) - way * std::sin(line.toMiddle - line.ray));
  // Counted in millionths: 0 leaves the middle on the straight line, 500000 halves its distance
  // from the centre, and a negative value pushes it out.
  polygon.notch = toUnit((1 - middle / std::cos(line.toMiddle)) * 1e6);
  return polygon;
}

}  // namespace

RealPoint notchOf(const PolygonRecipe& polygon) {
  const NotchedLine line(polygon);
  const double middle = std::cos(line.toMiddle) * (1 - polygon.notch / 1e6);
  // The ray splits the triangle of centre, corner and middle in two, whose areas add up to the
  // whole. Five corners with step 2 and no notch give about 0.38 of the radius.
  const double way = middle * std::sin(line.toMiddle) /
                     (middle * std::sin(line.toMiddle - line.ray) + std::sin(line.ray));
  return {polygon.width / 2.0 * (1 + way * std::sin(line.ray)),
          polygon.height / 2.0 * (1 + way * std::cos(line.ray))};
}

PolygonRecipe sharpened(PolygonRecipe polygon, RealPoint place) {
  if (polygon.notch != 0) return notched(polygon, place);
  const auto miss = [polygon, place](int step) mutable {
    polygon.step = step;
    return length(notchOf(polygon) - place);
  };
  // Without a notch only whole steps are possible, so the one whose notch lies nearest wins, the
  // smaller on a tie. Seven corners offer 1 to 3, a triangle only 1.
  const auto steps = std::views::iota(1, (polygon.corners - 1) / 2 + 1);
  polygon.step = *std::ranges::min_element(steps, {}, miss);
  return polygon;
}

Result logShape(WNodeHandle object, const document::Recipe& shape) {
  const auto operation = shape.as<PolygonRecipe>() ? document::Operation::editPolygon
                                                   : document::Operation::replaceObject;
  const auto change = [&shape](document::Draft& draft, document::NodeId id) {
    // Taken ahead of both changes, as the ties are kept last, once the new path is in.
    const document::Version before = draft.version();
    draft.changeDetails(id, [&](document::Details& details) {
      details.recipe = std::make_shared<const document::Recipe>(shape);
    });
    draft.change(id, [&](document::Node& node) {
      node.path = std::make_shared<const geometry::Path>(outlineOf(shape));
    });
    keepTiesToNodes(draft, before, id);
  };
  return document::changeEach({*object.GetDocument(), {object}}, operation, change);
}

Readout measuresReadout(const CZozivorView& view, const document::Recipe& shape,
                        const document::Recipe& before) {
  const Measures measures(view.GetDocument()->version());
  // Adding 720 keeps the remainder from being negative: from 350 to 10 degrees gives 20.
  if (const auto* ellipse = shape.as<EllipseRecipe>()) {
    return {angleText(std::fmod(toDegrees(ellipse->end) - toDegrees(ellipse->start) + 720, 360)),
            status::ellipseAngles(measures, ellipse->start, ellipse->end),
            {}};
  }
  if (const auto* polygon = shape.as<PolygonRecipe>()) {
    if (polygon->notch != 0) return {};
    const std::string sharpness =
        filled(loadString(texts::readoutSharpness), {std::to_string(polygon->step - 1)});
    return {sharpness, sharpness, {}};
  }
  if (!shape.as<RectangleRecipe>()) return {};
  const auto& [width, height, corners] = *shape.as<RectangleRecipe>();
  // Shows the first corner that differs from before, or the lower left one if none does. Both
  // recipes have to be rectangles.
  const auto changed = std::ranges::mismatch(corners, before.as<RectangleRecipe>()->corners).in1;
  const std::int32_t radius = changed == corners.end() ? corners[0] : *changed;
  return {filled(loadString(texts::readoutRadius), {distanceText(view, radius)}),
          status::rectangleCorner(measures, width, height, radius),
          {}};
}

}  // namespace tools
