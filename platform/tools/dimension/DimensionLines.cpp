#include "tools/dimension/DimensionLines.h"

#include <numbers>
#include <numeric>

#include "base/Units.h"
#include "geometry/Arcs.h"
#include "geometry/Shapes.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using Kind = DimensionRecipe::Kind;
using TextPlace = DimensionRecipe::TextPlace;

/// Between what is measured and the extension line, and from there beyond the dimension line.
constexpr double gap = unitsPerMillimetre;
constexpr double overshoot = 1.5 * unitsPerMillimetre;
/// Where there is less room than this between the arrowheads, they point inwards from outside.
constexpr double leastInside = 8 * unitsPerMillimetre;
constexpr double outside = 6 * unitsPerMillimetre;
/// Between the line and a text above or below it.
constexpr double besideLine = 0.9 * unitsPerMillimetre;
/// The radius of a balloon in heights of its text.
constexpr double leastBalloon = 1.3;

std::string asFraction(double value, int precision) {
  const std::int64_t parts = std::int64_t(1) << std::clamp(precision, 0, 10);
  const std::int64_t all = std::llround(value * double(parts)), rest = all % parts;
  const std::string whole = std::to_string(all / parts);
  if (rest == 0) return whole;
  const std::int64_t common = std::gcd(rest, parts);
  return (all < parts ? "" : whole + " ") + std::to_string(rest / common) + "/" +
         std::to_string(parts / common);
}

RealPoint unit(RealPoint way) {
  const double size = length(way);
  return size > 0 ? way * (1 / size) : RealPoint{1, 0};
}
RealPoint turnedLeft(RealPoint way) {
  return {-way.y, way.x};
}
double angleOf(RealPoint way) {
  return std::atan2(way.y, way.x);
}

/// Works on the drawing plane with the first point at the origin, and brings what it draws onto the
/// page.
class Maker {
 public:
  Maker(const DimensionRecipe& dimension, double textWidth, double textHeight)
      : dimension_(dimension), textWidth_(textWidth), textHeight_(textHeight) {
    const Matrix inverse = dimension.plane.inverted();
    const auto flat = [&](Point place) {
      return inverse.mapVector(RealPoint(place) - RealPoint(dimension.start));
    };
    end_ = flat(dimension.end);
    vertex_ = flat(dimension.vertex);
    text_ = flat(dimension.text);
    toPage_ = then(dimension.plane, Matrix::translation(dimension.start.x, dimension.start.y));
  }

  DimensionLines make() {
    switch (dimension_.kind) {
      case Kind::horizontal:
        measureAlong({1, 0});
        break;
      case Kind::vertical:
        measureAlong({0, 1});
        break;
      case Kind::angular:
        measureAngle();
        break;
      case Kind::leader:
        lead();
        break;
      default:
        measureAlong(unit(end_));
    }
    return std::move(lines_);
  }

 private:
  Point onPage(RealPoint flat) const { return rounded(toPage_.map(flat)); }

  static void add(geometry::Path& path, Point from, Point to) {
    path.moveTo(from);
    path.lineTo(to);
  }

  void extend(RealPoint from, RealPoint to) {
    const RealPoint way = to - from;
    if (length(way) <= gap) return;
    add(lines_.extensions, onPage(from + unit(way) * gap), onPage(to + unit(way) * overshoot));
  }

  void placeText(RealPoint at, RealPoint along) {
    if (dimension_.isTextHorizontal) along = {1, 0};
    // Nobody wants to read upside down.
    if (along.x < -1e-9 || (std::abs(along.x) <= 1e-9 && along.y < 0)) along = along * -1;
    const double aside = dimension_.textPlace == TextPlace::above   ? besideLine
                         : dimension_.textPlace == TextPlace::below ? -besideLine - textHeight_
                                                                    : -textHeight_ / 2;
    const RealPoint foot = at + turnedLeft(along) * aside;
    const Matrix turned{along.x, -along.y, foot.x, along.y, along.x, foot.y};
    lines_.text = then(turned, toPage_);
  }

  void measureAlong(RealPoint along) {
    const RealPoint across = turnedLeft(along);
    const double height = dot(text_, across);
    const RealPoint a = across * height;
    const RealPoint b = end_ + across * (height - dot(end_, across));
    lines_.value = length(b - a);
    extend({}, a);
    extend(end_, b);

    const RealPoint from = dot(b - a, along) < 0 ? b : a, to = from == a ? b : a;
    const double middle = lines_.value / 2;
    const double textAt = dimension_.isTextCentred ? middle : dot(text_ - from, along);
    const bool isTextInside = textAt > 0 && textAt < lines_.value;
    const double room = dimension_.textPlace == TextPlace::within && isTextInside ? textWidth_ : 0;
    // The line goes on to a text that stands beside what is measured.
    const double under =
        dimension_.textPlace == TextPlace::within ? -textWidth_ / 2 : textWidth_ / 2;
    const double before = textAt < 0 ? -textAt + under : 0;
    const double behind = textAt > lines_.value ? textAt - lines_.value + under : 0;
    if (lines_.value >= leastInside + room) {
      if (before > 0) add(lines_.extensions, onPage(from), onPage(from - along * before));
      if (behind > 0) add(lines_.extensions, onPage(to), onPage(to + along * behind));
      if (room > 0) {
        add(lines_.line, onPage(from + along * (textAt - room / 2)), onPage(from));
        add(lines_.line, onPage(from + along * (textAt + room / 2)), onPage(to));
        lines_.hasStartArrow = false;
      } else {
        add(lines_.line, onPage(from), onPage(to));
      }
    } else {
      add(lines_.line, onPage(from - along * std::max(outside, before)), onPage(from));
      add(lines_.line, onPage(to + along * std::max(outside, behind)), onPage(to));
      if (room == 0) add(lines_.extensions, onPage(from), onPage(to));
      lines_.hasStartArrow = false;
    }
    placeText(from + along * textAt, along);
  }

  void measureAngle() {
    const RealPoint first = RealPoint{} - vertex_, second = end_ - vertex_;
    const double radius = std::max(length(text_ - vertex_), 1.0);
    constexpr double turn = 2 * std::numbers::pi;
    const auto between = [](double from, double to) {
      const double angle = std::fmod(to - from, turn);
      return angle < 0 ? angle + turn : angle;
    };
    // The text says on which side the angle is meant.
    double start = angleOf(first), span = between(start, angleOf(second));
    if (between(start, angleOf(text_ - vertex_)) > span) {
      start = angleOf(second);
      span = turn - span;
    }
    lines_.value = span * 180 / std::numbers::pi;
    const auto at = [&](double angle) {
      return vertex_ + RealPoint{std::cos(angle), std::sin(angle)} * radius;
    };
    extend({}, vertex_ + unit(first) * radius);
    extend(end_, vertex_ + unit(second) * radius);

    std::vector<geometry::Segment> arc;
    geometry::appendArc(arc, at(start), vertex_, span);
    lines_.line.moveTo(onPage(at(start)));
    for (const geometry::Segment& segment : arc) {
      appendSegment(lines_.line, segment.mapped(toPage_));
    }
    const double textAt = dimension_.isTextCentred ? start + span / 2 : angleOf(text_ - vertex_);
    placeText(at(textAt), turnedLeft({std::cos(textAt), std::sin(textAt)}));
  }

  /// From the text to what it tells about. The text is never projected: it is no part of the thing.
  void lead() {
    const RealPoint tip = dimension_.start, elbow = dimension_.vertex, text = dimension_.text;
    const bool bends = elbow != text && elbow != tip;
    const RealPoint next = bends ? elbow : tip;
    RealPoint start = text, middle = text;
    if (dimension_.hasBalloon) {
      const double radius = std::max(leastBalloon * textHeight_, textWidth_ / 2 + gap);
      start = text + unit(next - text) * std::min(radius, length(next - text));
      lines_.extensions =
          geometry::ellipse(Rect::between(dimension_.text, dimension_.text).grown(radius));
    } else {
      middle.x += (text.x < next.x ? -1 : 1) * textWidth_ / 2;
    }
    lines_.line.moveTo(rounded(start));
    if (bends) lines_.line.lineTo(dimension_.vertex);
    lines_.line.lineTo(dimension_.start);
    lines_.hasStartArrow = false;
    lines_.text = Matrix::translation(middle.x, middle.y - textHeight_ / 2);
  }

  const DimensionRecipe& dimension_;
  double textWidth_;
  double textHeight_;
  Matrix toPage_;
  RealPoint end_;
  RealPoint vertex_;
  RealPoint text_;
  DimensionLines lines_;
};

}  // namespace

DimensionLines linesOf(const DimensionRecipe& dimension, double textWidth, double textHeight) {
  return Maker(dimension, textWidth, textHeight).make();
}

std::string textOf(const DimensionRecipe& dimension, double value, double worldScale) {
  const bool isAngle = dimension.kind == Kind::angular;
  const Unit unit = isAngle                                  ? Unit::degree
                    : units::isLength(Unit(dimension.units)) ? Unit(dimension.units)
                                                             : Unit::millimetre;
  if (!isAngle) value *= worldScale;
  if (!isAngle && dimension.style == fractionStyle) {
    return dimension.prefix + asFraction(units::fromBase(value, unit), dimension.precision) +
           (dimension.showsUnits ? " " + units::name(unit) : "") + dimension.suffix;
  }
  std::string text = units::format(
      value, unit, {.decimals = dimension.precision, .withName = isAngle || dimension.showsUnits});
  if (!dimension.showsLeadingZero && text.size() > 1 && text[0] == '0' && !std::isdigit(text[1])) {
    text.erase(0, 1);
  }
  return dimension.prefix + text + dimension.suffix;
}

}  // namespace tools
