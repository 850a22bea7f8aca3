/*
 * Turns a HATCH into a shape: its boundary loops become one path, and its fill a colour, a
 * gradient or families of parallel lines. One cursor runs through the pairs from the loops to the
 * pattern and never goes back, so the reads must keep the order of the file. Values that do not
 * depend on that order are asked of the entity itself, which leaves the cursor where it is.
 */
#include "filters/foreign/dxf/Hatches.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Text.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/dxf/Colours.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/dxf/Units.h"
#include "geometry/Areas.h"

namespace foreign::dxf {

namespace {

using geometry::Path;

// Bounds the work, as the number of families comes from the file.
constexpr std::size_t mostFamilies = 100;

/// In a hatch the same codes come again and again, so that their order counts.
class Cursor {
 public:
  explicit Cursor(const Entity& entity) : pairs_(entity.pairs) {}

  bool isAt(int code) const { return at_ < pairs_.size() && pairs_[at_].code == code; }
  bool atEnd() const { return at_ == pairs_.size(); }
  // Passes over everything before the code. If it does not come again, the cursor ends up behind
  // the last pair and all later reads give 0, so codes that may be missing need `isAt` first.
  double next(int code) {
    while (!atEnd() && !isAt(code)) ++at_;
    return atEnd() ? 0 : pairs_[at_++].number();
  }
  int whole(int code) { return toUnit(next(code)); }
  // Braces evaluate from left to right, so x is read before y.
  RealPoint point(int code) { return {next(code), next(code + 10)}; }

 private:
  const std::vector<Pair>& pairs_;
  std::size_t at_ = 0;
};

Path arcOf(Cursor& cursor, bool isEllipse, const Matrix& toPage) {
  const RealPoint centre = cursor.point(10);
  // Code 40 is the radius of a circle, but the ratio of the axes of an ellipse.
  const RealPoint axis = isEllipse ? cursor.point(11) : RealPoint{cursor.next(40), 0};
  const double ratio = isEllipse ? cursor.next(40) : 1;
  // From the angle as seen to the parameter of the ellipse: at a ratio of 0.5, 45 degrees become
  // about 63.4. For circles nothing changes but the range, which is that of `atan2`.
  const auto angle = [&](double degrees) {
    return std::atan2(std::sin(degrees * degree) / ratio, std::cos(degrees * degree));
  };
  const double from = angle(cursor.next(50));
  double to = angle(cursor.next(51));
  // An arc from 0 to 360 degrees has both ends at about 0 here, and becomes a full turn.
  if (to <= from + 1e-9) to += 2 * std::numbers::pi;
  // Angles of an arc that runs clockwise count clockwise.
  const double sense = cursor.next(73) != 0 ? 1 : -1;
  Path arc;
  // The matrix takes the unit circle to the ellipse: its columns are the axis, the axis turned by
  // 90 degrees and shortened by the ratio, and the centre.
  appendArc(arc,
            then({axis.x, -axis.y * ratio, centre.x, axis.y, axis.x * ratio, centre.y}, toPage),
            sense * from, sense * to, true);
  return arc;
}

Path splineOf(Cursor& cursor, const Matrix& toPage) {
  Spline spline;
  spline.degree = cursor.whole(94);
  // Passes the counts, so that the cursor stands at the knots. Knots and controls are then read
  // for as long as they come, whatever the counts say.
  cursor.next(96);
  while (cursor.isAt(40)) spline.knots.push_back(cursor.next(40));
  while (cursor.isAt(10)) {
    spline.controls.push_back(cursor.point(10));
    if (cursor.isAt(42)) spline.weights.push_back(cursor.next(42));
  }
  return pathOf(spline, toPage);
}

Path loopOf(Cursor& cursor, const Matrix& toPage) {
  enum Edge { straight = 1, circular, elliptic, spline };
  Path loop;
  const bool isPolyline = (cursor.whole(92) & 2) != 0;
  // For a polyline this counts corners, otherwise edges. It is not trusted alone: the loops also
  // stop at the end of the pairs.
  int count = cursor.whole(93);
  if (isPolyline) {
    std::vector<Vertex> corners;
    for (; count > 0 && !cursor.atEnd(); --count) {
      // The bulge may be missing, and looking for it with `next` would run on into later corners.
      corners.push_back({cursor.point(10), cursor.isAt(42) ? cursor.next(42) : 0});
    }
    appendPolyline(loop, toPage, corners, true);
    return loop;
  }
  for (; count > 0 && !cursor.atEnd(); --count) {
    const int kind = cursor.whole(72);
    Path edge;
    if (kind == straight)
      appendPolyline(edge, toPage, {{cursor.point(10)}, {cursor.point(11)}}, false);
    if (kind == circular || kind == elliptic) edge = arcOf(cursor, kind == elliptic, toPage);
    if (kind == spline) edge = splineOf(cursor, toPage);
    // Edges of an unknown kind or without points leave no trace.
    if (edge.isEmpty()) continue;
    if (loop.isEmpty()) loop.moveTo(edge.points.front());
    // Edges may not meet exactly. A line closes the gap, so that the loop stays one outline and
    // can be filled.
    if (loop.points.back() != edge.points.front()) loop.lineTo(edge.points.front());
    for (const geometry::SegmentPlace place : geometry::segmentsOf(edge))
      appendSegment(loop, place.segment());
  }
  loop.close();
  return loop;
}

/// How many loops lie around each one.
std::vector<int> depthsOf(const std::vector<Path>& loops) {
  std::vector<int> depths(loops.size());
  for (std::size_t i = 0; i < loops.size(); ++i) {
    const Rect own = loops[i].pointBox();
    for (std::size_t k = 0; k < loops.size(); ++k) {
      // The boxes are compared first. Of two equal boxes neither is around the other, and the
      // areas must also meet, since a loop can lie in the notch of another without being inside
      // it.
      const bool isAround = k != i && isInside(own, loops[k].pointBox()) &&
                            !isInside(loops[k].pointBox(), own) &&
                            !geometry::intersect(loops[i], loops[k]).isEmpty();
      depths[i] += isAround;
    }
  }
  return depths;
}

HatchLines linesOf(double degrees, RealPoint origin, RealPoint step,
                   const std::vector<double>& dashes, Line line, const Matrix& toPage) {
  // Not of length 1: its length is the scale from the pattern to the page, which the dashes need
  // as well.
  const RealPoint along = toPage.mapVector(Matrix::rotation(degrees).mapVector({1, 0}));
  // A pen begins with a dash.
  const auto first = std::ranges::find_if(dashes, [](double dash) { return dash >= 0; });
  origin = toPage.map(origin);
  // Gaps are negative, so this moves the origin forward: a leading -2 shifts it by 2 along the
  // line, to where the first dash begins.
  for (auto gap = dashes.begin(); gap != first; ++gap) origin = origin - along * *gap;
  line.pen.dashes = dashesOf(dashes, length(along));
  return {origin, std::atan2(along.y, along.x) / degree, toPage.mapVector(step), std::move(line)};
}

std::shared_ptr<const Gradient> gradientOf(const Entity& hatch, const Rect& box) {
  std::vector<colour::Colour> colours;
  for (const double rgb : hatch.numbers(421)) colours.push_back(trueColourOf(toUnit(rgb)));
  // The caller has set a plain colour already, which then stays.
  if (colours.empty()) return nullptr;
  // A single colour runs to white; more than two are cut to two.
  colours.resize(2, colour::Colour::rgb(255, 255, 255));
  const std::string name = toUpper(hatch.text(470));
  if (name.starts_with("INV")) std::swap(colours[0], colours[1]);
  auto gradient = std::make_shared<Gradient>();
  gradient->isRadial = name.ends_with("SPHERICAL");
  // The flag serves as an index: a radial gradient has the second colour at offset 0, a linear one
  // the first.
  gradient->stops = {{0, colours[gradient->isRadial]}, {1, colours[!gradient->isRadial]}};
  if (name.ends_with("CYLINDER"))
    gradient->stops = {{0, colours[0]}, {0.5, colours[1]}, {1, colours[0]}};
  const Matrix turn = Matrix::rotation(hatch.number(460) / degree, box.centre());
  // The box is turned back and its bounds are turned forward again, so that the gradient covers
  // all of it at any angle. At a quarter turn, 40 by 20 is measured as 20 by 40.
  const geometry::Box turned = mapped(box, turn.inverted());
  // Half the diagonal reaches the corners: 25 for a box of 30 by 40.
  const double radius = std::hypot(box.width(), box.height()) / 2;
  gradient->toPage = gradient->isRadial
                         ? Matrix{radius, 0, box.centre().x, 0, radius, box.centre().y}
                         : then(onto(turned), turn);
  return gradient;
}

}  // namespace

Shape shapeOfHatch(const Entity& hatch, const Line& line, const Matrix& toPage, double millimetre,
                   Port& port) {
  Cursor cursor(hatch);
  std::vector<Path> loops;
  for (int count = cursor.whole(91); count > 0 && !cursor.atEnd(); --count)
    loops.push_back(loopOf(cursor, toPage));
  // Islands in islands are filled again, or only the outermost area, or all of it.
  enum Islands { inTurn, onlyOutermost, none };
  const int islands = hatch.whole(75);
  constexpr std::size_t mostCompared = 100;
  // Each loop is compared with every other, which grows with the square of their number. From a
  // hundred on all are kept, as if they were filled in turn.
  if (islands != inTurn && loops.size() < mostCompared) {
    const std::vector<int> depths = depthsOf(loops);
    // From the end, so that erasing does not shift the loops that `depths` is still to be asked
    // for.
    for (std::size_t i = loops.size(); i-- > 0;) {
      // An outline has depth 0, its island 1, an island in that 2. `onlyOutermost` drops from 2
      // on, `none` from 1 on.
      if (depths[i] > (islands == none ? 0 : 1)) loops.erase(loops.begin() + std::ptrdiff_t(i));
    }
  }
  auto path = std::make_shared<Path>();
  for (const Path& loop : loops) path->append(loop);
  Shape shape{.path = path};
  if (path->isEmpty()) return shape;
  if (hatch.whole(70) == 1) {
    shape.fill.colour = line.colour;
    shape.fill.opacity = line.opacity;
    if (hatch.whole(450) == 1) shape.fill.gradient = gradientOf(hatch, path->pointBox());
    return shape;
  }
  std::vector<HatchLines>& families = shape.fill.hatch;
  // Without code 78 the count is 0, and the plain lines below take over.
  for (int count = cursor.whole(78); count > 0 && !cursor.atEnd() && families.size() < mostFamilies;
       --count) {
    const double degrees = cursor.next(53);
    const RealPoint origin{cursor.next(43), cursor.next(44)},
        step{cursor.next(45), cursor.next(46)};
    // Only passes the number of dashes, which are counted by their own code.
    cursor.next(79);
    std::vector<double> dashes;
    while (cursor.isAt(49)) dashes.push_back(cursor.next(49));
    families.push_back(linesOf(degrees, origin, step, dashes, line, toPage));
  }
  if (!families.empty()) return shape;

  // Some programs write only the name. Most hatches are the plain one of sections, or its cross.
  const std::string name = toUpper(hatch.text(2));
  if (name != "ANSI31" && name != "ANSI37") port.lost(Loss::pattern);
  // In millimetres on the page times the scale of the pattern: a scale of 2 gives 6.35.
  const double spacing = 3.175 * millimetre * hatch.number(41, 1);
  for (int i = 0; i < (name == "ANSI37" ? 2 : 1); ++i) {
    // The cross is a second family at 135 degrees, both turned by the angle of the hatch. The step
    // is at right angles to the lines.
    const double degrees = hatch.number(52) + 45 + 90 * i;
    families.push_back(
        linesOf(degrees, {}, Matrix::rotation(degrees).mapVector({0, spacing}), {}, line, toPage));
  }
  return shape;
}

}  // namespace foreign::dxf
