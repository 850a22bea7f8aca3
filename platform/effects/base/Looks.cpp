/*
 * Works out what the parts of effects look like: fills and outlines read from objects, mixed,
 * recoloured or laid anew, and the areas that objects cover on the page. looksOf() and
 * attitudeOf() read a node, and a part made by partLying() with that attitude shows the fill
 * turned as the object is. Fills and outlines are shared between nodes, so changes are made on
 * copies. For an area the tree is first collected into pieces, which are then welded, and each
 * thread keeps its last result.
 */
#include "effects/base/Looks.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "colour/Conversion.h"
#include "display/Play.h"
#include "document/Effect.h"
#include "document/operations/shapes/PagePaths.h"
#include "fills/Ink.h"
#include "fills/Relaying.h"
#include "geometry/Areas.h"
#include "geometry/Bounds.h"
#include "geometry/Segment.h"
#include "geometry/Subpaths.h"
#include "text/Layout.h"

namespace effects {

namespace {

using colour::Colour;
using document::Node;
using document::Version;

/// The same colours with one in each place where a fountain has one. Other fills stay as they are.
fills::FillPtr withStopsOf(const fills::FillPtr& other, const fills::FillPtr& fill) {
  const auto* const wanted = other->as<fills::Fountain>();
  const auto* const plain = fill->as<fills::Uniform>();
  if (!wanted || !(plain || fill->as<fills::Fountain>())) return fill;
  // A uniform fill borrows the other's fountain and puts its own colour in the stops. A fountain
  // keeps its own shape and gains the stops that it lacks.
  auto told = std::make_shared<fills::Fill>(plain ? *other : *fill);
  auto& run = *told->as<fills::Fountain>();
  for (const fills::Stop& stop : wanted->stops) {
    const auto next =
        std::ranges::lower_bound(run.stops, stop.position, {}, &fills::Stop::position);
    if (plain) {
      next->colour = plain->colour;
    } else if (next->position != stop.position) {
      // The run has to reach at least as far as the wanted stops at both ends, as a neighbour is
      // read on either side. Between stops at 0 and 100 a wanted one at 25 gets the colour a
      // quarter of the way.
      const fills::Stop &before = next[-1], &after = *next;
      run.setColour(stop.position, fills::between(before.colour, after.colour, run.blend,
                                                  double(stop.position - before.position) /
                                                      (after.position - before.position)));
    }
  }
  return told;
}

/// Lets the colours run in a way between those of two fountains, where both are told alike.
void lead(fills::Fountain& run, const fills::Fountain& other, double part) {
  const auto mean = [part](auto a, auto b) { return a + (b - a) * part; };
  const auto whole = [&](int a, int b) { return int(std::lround(mean(double(a), double(b)))); };
  // Fountains of different types, or of which only one has a span, offer nothing to go between:
  // run keeps its own geometry and only the colours are mixed.
  if (run.type != other.type || run.span.has_value() != other.span.has_value()) return;
  run.midPoint = whole(run.midPoint, other.midPoint);
  run.edgePad = whole(run.edgePad, other.edgePad);
  if (!run.span) {
    // The remainder picks the shorter way round: from 350 to 10 degrees it is 20, not -340, so
    // halfway lies 360.
    run.angle = toAngle(toDegrees(run.angle) +
                        std::remainder(toDegrees(other.angle - run.angle), 360) * part);
    run.centreX = whole(run.centreX, other.centreX);
    run.centreY = whole(run.centreY, other.centreY);
    return;
  }
  const fills::FountainSpan first = *run.span, last = *other.span;
  const RealPoint way = first.end - first.start, lastWay = last.end - last.start;
  // The direction turns, while length and place are mixed apart from it. Mixing only the two ends
  // could shrink the span to nothing halfway between opposite directions.
  const double turn = std::atan2(cross(way, lastWay), dot(way, lastWay)) * part;
  const RealPoint now = Matrix::rotation(turn * 180 / std::numbers::pi).mapVector(way) *
                        (mean(length(way), length(lastWay)) / length(way));
  // Only linear ones don't begin in their centre.
  const double before = run.type == fills::FountainType::linear ? 0.5 : 0;
  // Linear ones are led by their middle: from (0, 0)-(10, 0) to (0, 10)-(0, 20) it is at (2.5,
  // 7.5) halfway, with the span turned by 45 degrees and still 10 long.
  run.span->start = mean(first.start + way * before, last.start + lastWay * before) - now * before;
  run.span->end = run.span->start + now;
  run.span->breadth = mean(first.breadth, last.breadth);
  run.span->light = mean(first.light, last.light);
}

fills::FillPtr between(const fills::FillPtr& from, const fills::FillPtr& to, double part,
                       fills::FountainBlend way) {
  if (from == to) return from;
  // Nothing can be mixed with a missing fill, so the look changes over at the half; a part of
  // exactly 0.5 takes the second.
  if (!from || !to || from->isNone() || to->isNone()) return part < 0.5 ? from : to;
  const fills::FillPtr first = withStopsOf(to, from), last = withStopsOf(from, to);
  if (first->kind() != last->kind() || first->colours().size() != last->colours().size())
    return part < 0.5 ? from : to;
  auto mixed = std::make_shared<fills::Fill>(*first);
  for (std::size_t i = 0; i < first->colours().size(); ++i) {
    *mixed->colour(i) = fills::between(*first->colours()[i], *last->colours()[i], way, part);
    mixed->setStyleOf(i, 0);
  }
  if (auto* const run = mixed->as<fills::Fountain>())
    lead(*run, *last->as<fills::Fountain>(), part);
  return mixed;
}

fills::OutlinePtr between(const fills::OutlinePtr& from, const fills::OutlinePtr& to, double part,
                          fills::FountainBlend way) {
  if (from == to) return from;
  if (!from || !to || from->isNone() || to->isNone()) return part < 0.5 ? from : to;
  // Whatever else an outline has comes from the nearer end and jumps at the half; only width and
  // colour flow.
  auto mixed = std::make_shared<fills::Outline>(part < 0.5 ? *from : *to);
  mixed->width = std::int32_t(std::lround(from->width + (to->width - from->width) * part));
  mixed->colour = fills::between(from->colour, to->colour, way, part);
  mixed->colourStyle = 0;
  return mixed;
}

/// Of one object, what its area is made from.
struct Piece {
  geometry::Path path;  // on the page
  double width;         // of its outline
  friend bool operator==(const Piece&, const Piece&) = default;
};

void collectPieces(const Version& version, const Node& node, std::vector<Piece>& pieces) {
  if (node.pathType == document::PathType::dropShadow) return;
  if (node.treeNodeType != document::TreeNodeType::object) {
    return version.forEachChild(node, [&](const Node& c) { collectPieces(version, c, pieces); });
  }
  pieces.push_back({pathOnPage(version, node), widthOnPage(node.outline, node.transformation)});
}

/// Without the object's size: what is given in these coordinates is as large as on the page.
Matrix attitudeIn(const Matrix& toPage) {
  // A mirrored object isn't upright, as one of its scales is negative. One that can't be inverted
  // gets no attitude, because partLying() has to undo it.
  const bool isUpright = toPage.b == 0 && toPage.d == 0 && toPage.a > 0 && toPage.e > 0;
  const double size = toPage.meanScale();
  if (isUpright || !toPage.isInvertible()) return {};
  // An object turned by 90 degrees and three times as large keeps only the turn. Its shift is
  // dropped too.
  const Matrix attitude{toPage.a / size, toPage.b / size, 0, toPage.d / size, toPage.e / size, 0};
  // Whole units are too coarse in the coordinates of what was all but flattened.
  constexpr double flattest = 20;
  return std::max(attitude.xScale(), std::hypot(attitude.b, attitude.e)) < flattest ? attitude
                                                                                    : Matrix();
}

bool isFilled(const Node& node) {
  return node.fill && !node.fill->isNone();
}

/// The hindmost object that has a fill; null for none.
const Node* firstFilled(const Version& version, const Node& node) {
  if (node.treeNodeType == document::TreeNodeType::object) return isFilled(node) ? &node : nullptr;
  const Node* found = nullptr;
  version.forEachChild(node, [&](const Node& child) {
    if (!found) found = firstFilled(version, child);
  });
  return found;
}

/// A line may run over itself hundreds of times, as a narrow spiral does. In parts that is welded
/// at once; together it would take minutes.
std::vector<geometry::Path> partsOf(const geometry::Path& line) {
  constexpr std::size_t mostSegments = 8;
  std::vector<geometry::Path> parts;
  std::size_t first = 0, segments = 0;
  for (const geometry::SegmentPlace segment : geometry::segmentsOf(line)) {
    if (segments++ == 0) first = segment.first();
    // A line of 20 segments gives the parts 1 to 8, 8 to 15 and 15 to 20.
    if (segments < mostSegments && !segment.endsSubpath()) continue;
    const auto end = std::ptrdiff_t(segment.last() + 1);
    geometry::Path& part = parts.emplace_back();
    part.points.assign(line.points.begin() + std::ptrdiff_t(first), line.points.begin() + end);
    part.types.assign(line.types.begin() + std::ptrdiff_t(first), line.types.begin() + end);
    part.types.front() = geometry::NodeType(geometry::PointKind::start);
    // The next one begins with it too, and so has the corner between them.
    first = segment.first();
    segments = segment.endsSubpath() ? 0 : 1;
  }
  return parts;
}

geometry::Path areaOf(const std::vector<Piece>& pieces) {
  std::vector<geometry::Path> areas;
  for (const auto& [path, width] : pieces) {
    // A path may have both kinds of subpaths. Closed ones count with what they enclose, open ones
    // only with the ink of their line, which is made at least 100 wide so that the thinnest still
    // has an area.
    const geometry::Path closed = subpathsThatAre(true, path), open = subpathsThatAre(false, path);
    if (!closed.isEmpty()) areas.push_back(geometry::cleaned(closed));
    if (open.isEmpty()) continue;
    constexpr double thinnest = 100;
    geometry::Pen pen;
    pen.width = std::max(width, thinnest);
    std::vector<geometry::Path> inked;
    for (const geometry::Path& part : partsOf(open)) inked.push_back(stroke(part, pen));
    areas.push_back(geometry::weld(inked, geometry::FillRule::nonZero));
  }
  return areas.size() == 1 ? std::move(areas.front())
                           : geometry::weld(areas, geometry::FillRule::nonZero);
}

}  // namespace

Looks Looks::coloured(const Colour& fillColour, const Colour& fillTo,
                      const Colour& outlineColour) const {
  Looks looks = *this;
  if (fill && !fill->isNone()) {
    auto changed = std::make_shared<fills::Fill>(*fill);
    const std::size_t count = changed->colours().size();
    // Of three colours the first two become fillColour and the last fillTo; a single one becomes
    // fillColour.
    for (std::size_t i = 0; i < count; ++i) {
      // Between the lines of a hatching paper may be seen.
      if (changed->colour(i)->isNone()) continue;
      *changed->colour(i) = i + 1 == count && count > 1 ? fillTo : fillColour;
      changed->setStyleOf(i, 0);
    }
    looks.fill = std::move(changed);
  }
  if (outline && !outline->isNone()) {
    auto changed = std::make_shared<fills::Outline>(*outline);
    changed->colour = outlineColour;
    changed->colourStyle = 0;
    looks.outline = std::move(changed);
  }
  return looks;
}

void Looks::giveTo(Node& part) const {
  part.fill = fill;
  part.outline = outline;
}

Looks looksOf(const Version& version, const Node& node) {
  Looks looks{node.fill, node.outline};
  if (node.treeNodeType == document::TreeNodeType::object) {
    const Matrix& toPage = node.transformation;
    const Matrix attitude = attitudeIn(toPage);
    // Parts are given in the size of the page, so the fill is laid again for coordinates that keep
    // only the object's attitude.
    looks.fill = laidAlike(attitude, node.fill, toPage);
    if (node.outline && node.outline->scalesWithObject && toPage.meanScale() != 1)
      looks.outline = std::make_shared<const fills::Outline>(
          penInObject(penOnPage(*node.outline, toPage), attitude));
    return looks;
  }
  version.forEachChild(node, [&](const Node& child) {
    const Looks its = looksOf(version, child);
    // Fill and outline are looked for separately and may come from different children.
    // firstFilled() goes through them in the same order, so attitudeOf() suits the fill found
    // here.
    if (!looks.fill || looks.fill->isNone()) looks.fill = its.fill;
    if (!looks.outline || looks.outline->isNone()) looks.outline = its.outline;
  });
  return looks;
}

Matrix attitudeOf(const Version& version, const Node& node) {
  const bool isObject = node.treeNodeType == document::TreeNodeType::object;
  const Node* const model = isObject ? &node : firstFilled(version, node);
  return model ? attitudeIn(model->transformation) : Matrix();
}

Node partLying(geometry::Path onPage, const Matrix& attitude) {
  if (attitude.isIdentity()) return document::effectPart(std::move(onPage));
  // Path and transformation cancel out: the part is seen where onPage was, while its fill lies in
  // the turned coordinates.
  onPage.transform(attitude.inverted());
  Node part = document::effectPart(std::move(onPage));
  part.transformation = attitude;
  return part;
}

std::shared_ptr<const fills::Transparency> laidOnParts(
    const document::Making& making, const std::shared_ptr<const fills::Transparency>& ofControl,
    const std::vector<Node>& parts) {
  const Node& control = *making.control();
  if (!ofControl->levels || !control.transformation.isInvertible()) return ofControl;
  const Matrix toControl = control.transformation.inverted();
  Rect box;
  // The box is gathered in the control's coordinates, since it is handed to laidOn() together with
  // the control's transformation.
  for (const Node& part : parts)
    if (part.path)
      box.include(then(part.transformation, toControl).mapBox(geometry::bounds(*part.path)));
  auto clearness = std::make_shared<fills::Transparency>(*ofControl);
  clearness->levels = fills::laidOn({box, control.transformation}, ofControl->levels,
                                    display::frameOf(making.version, control));
  return clearness;
}

Looks between(const Looks& from, const Looks& to, double part, fills::FountainBlend way) {
  return {between(from.fill, to.fill, part, way), between(from.outline, to.outline, part, way)};
}

double accelerated(double part, int acceleration) {
  // 0 and 1 stay where they are. An acceleration of 4 gives the exponent 1.3, so 0.5 becomes about
  // 0.41; with -4 it becomes about 0.59.
  return acceleration == 0 ? part : std::pow(part, std::pow(1.3, acceleration / 4.0));
}

geometry::Path areaOf(const Version& version, const Node& node) {
  std::vector<Piece> pieces;
  collectPieces(version, node, pieces);
  // While an effect is dragged it is made anew at every move, from the same objects.
  thread_local std::vector<Piece> last;
  thread_local geometry::Path area;
  if (pieces != last) {
    // The area is replaced before the pieces it was made from, so that a failure in between leaves
    // the old pair matching.
    area = areaOf(pieces);
    last = std::move(pieces);
  }
  return area;
}

bool hasColouredLetters(const Node& object) {
  if (!isText(object)) return false;
  const text::Contents contents = object.details->layout->contents(object.details->frame);
  return std::ranges::any_of(contents.glyphs, [&](const text::PlacedGlyph& letter) {
    const auto* const own = letter.format ? letter.format->fill.get() : nullptr;
    // An own fill that equals the object's doesn't count, even when it is another copy.
    return own && own != object.fill.get() && !(object.fill && *own == *object.fill);
  });
}

std::vector<FilledArea> filledAreasOf(const Version& version, const Node& object) {
  // The whole is one area unless letters differ from the text in fill. Then there is one for each
  // entry of lettersOf(), brought from the text's coordinates onto the page.
  if (!hasColouredLetters(object)) return {{object.fill, areaOf(version, object)}};
  std::vector<FilledArea> areas;
  for (document::Letters& letters : lettersOf(object)) {
    letters.path.transform(object.transformation);
    areas.push_back({std::move(letters.fill), std::move(letters.path)});
  }
  return areas;
}

}  // namespace effects
