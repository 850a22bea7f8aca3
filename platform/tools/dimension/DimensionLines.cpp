#include "tools/dimension/DimensionLines.h"

#include <functional>
#include <numbers>
#include <numeric>

#include "base/Directions.h"
#include "base/Units.h"
#include "document/MeasuringPlane.h"
#include "geometry/Arcs.h"
#include "geometry/Shapes.h"

namespace tools {

namespace {

using document::DimensionRecipe;
using Kind = DimensionRecipe::Kind;
using TextPlace = DimensionRecipe::TextPlace;

/// Where there is less room than this between the arrowheads, they point inwards from outside.
constexpr double leastInside = 8 * unitsPerMillimetre;
constexpr double outside = 6 * unitsPerMillimetre;
/// What an arrowhead takes of the line.
constexpr double arrow = 3 * unitsPerMillimetre;
/// Between the text of a callout and its balloon.
constexpr double withinBalloon = unitsPerMillimetre;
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

/// By how much a length can differ from what was drawn, as both ends lie on whole units.
double blurOn(const Matrix& plane) {
  const Matrix flat = plane.inverted();
  return std::max(length(flat.mapVector({1, 1})), length(flat.mapVector({1, -1})));
}

/// The roundest value that a blurred one can stand for, up to a five behind the last digit shown:
/// that one decides it.
double roundestNear(double value, double blur, int decimals) {
  for (int i = 0; i <= decimals + 1; ++i) {
    const double parts = std::pow(10, i), rounder = std::round(value * parts) / parts;
    // Parts drawn to the corners of others and then moved miss a whole number by more.
    if (std::abs(rounder - value) <= (i == 0 ? 4 * blur : blur)) return rounder;
  }
  return value;
}

double angleOf(RealPoint way) {
  return std::atan2(way.y, way.x);
}

/// Works on the drawing plane with the first point at the origin, and brings what it draws onto the
/// page.
class Maker {
 public:
  Maker(const DimensionRecipe& dimension, double textWidth, double textHeight,
        const DimensionGaps& gaps, const DimensionScale& scale)
      : dimension_(dimension),
        textWidth_(textWidth),
        textHeight_(textHeight),
        gap_(gaps.extension * scale.text),
        overshoot_(gaps.overshoot * scale.text),
        besideLine_(gaps.words * scale.text),
        staysBetween_(gaps.areOfOthers),
        outsideUpTo_{gaps.outside[0] * scale.text, gaps.outside[1] * scale.text},
        withinBalloon_(withinBalloon * scale.text),
        leastInside_(leastInside * scale.arrows),
        outside_(outside * scale.arrows),
        arrow_(arrow * scale.arrows),
        letters_(Matrix::scaling(scale.text, scale.text)) {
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
        measureAlong(unitOrRight(end_));
    }
    lines_.text = then(letters_, lines_.text);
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
    if (length(way) <= gap_) return;
    add(lines_.extensions, onPage(from + unitOrRight(way) * gap_),
        onPage(to + unitOrRight(way) * overshoot_));
  }

  /// How a text stands at a line, in directions of unit length.
  struct Stand {
    /// From the line towards the text.
    RealPoint aside;
    RealPoint along;
    RealPoint up;
  };

  /// The way in which a text runs that nobody has to read upside down, wherever the plane has been
  /// turned to: from below or from the right.
  RealPoint legible(RealPoint way) const {
    return document::isUpsideDown(toPage_.mapVector(way)) ? way * -1 : way;
  }

  /// To the left for who reads it: some planes are seen from behind.
  RealPoint leftOf(RealPoint way) const {
    return turnedLeft(way) * (toPage_.determinant() < 0 ? -1 : 1);
  }

  Stand standAt(RealPoint line) const {
    line = legible(line);
    const RealPoint along = dimension_.isTextHorizontal ? legible({1, 0}) : line;
    return {leftOf(line) * (dimension_.textPlace == TextPlace::below ? -1 : 1), along,
            leftOf(along)};
  }

  /// The room that the text takes in a direction.
  double extent(const Stand& stand, RealPoint way) const {
    if (textWidth_ == 0) return 0;
    return textWidth_ * std::abs(dot(stand.along, way)) +
           textHeight_ * std::abs(dot(stand.up, way));
  }

  /// `bulge` is the room that a curved line needs there.
  void placeText(RealPoint at, RealPoint line, double bulge = 0) {
    const Stand stand = standAt(line);
    const double away =
        dimension_.textPlace == TextPlace::within
            ? 0
            : besideLine_ + bulge + std::max(extent(stand, stand.aside), textHeight_) / 2;
    const RealPoint foot = at + stand.aside * away - stand.up * (textHeight_ / 2);
    const Matrix turned{stand.along.x, stand.up.x, foot.x, stand.along.y, stand.up.y, foot.y};
    lines_.text = then(turned, toPage_);
  }

  /// Where on a line of some length the middle of the text stands: as near to where it is wanted as
  /// the extension lines leave room for it, and clear of the arrowheads if it can be.
  double textAt(double size, double wanted, double room) const {
    if (room == 0) return wanted;
    if (wanted > 0 && wanted < size && (size >= room || staysBetween_)) {
      const double least = room / 2 + std::min(arrow_, (size - room) / 2);
      return std::clamp(wanted, least, std::max(least, size - least));
    }
    const double away = room / 2 + (dimension_.textPlace == TextPlace::within ? outside_ : arrow_);
    return wanted < size / 2 ? std::min(wanted, -away) : std::max(wanted, size + away);
  }

  /// The dimension line and its arrowheads. `draw` adds the part between two distances from the
  /// line's start to a path.
  void drawLine(double size, double textAt, double textRoom,
                const std::function<void(geometry::Path&, double from, double to)>& draw) {
    const bool isInLine = dimension_.textPlace == TextPlace::within;
    const double half = textRoom / 2;
    const double room = isInLine && textAt > 0 && textAt < size ? textRoom : 0;
    // The line goes on to a text that stands beside what is measured.
    const double under = isInLine ? -half : half;
    const double before = textAt < 0 ? under - textAt : 0;
    const double behind = textAt > size ? textAt - size + under : 0;
    const bool isNarrow = size < leastInside_ + room;
    const bool startsOutside = isNarrow || size < outsideUpTo_[0];
    const bool endsOutside = isNarrow || size < outsideUpTo_[1];
    if (startsOutside) {
      draw(lines_.line, -std::max(outside_, before), 0);
    } else if (before > 0) {
      draw(lines_.extensions, 0, -before);
    }
    if (endsOutside) {
      draw(lines_.line, size + std::max(outside_, behind), size);
    } else if (behind > 0) {
      draw(lines_.extensions, size, size + behind);
    }
    // Each part of the line has its arrowhead at its end.
    lines_.hasStartArrow = !startsOutside && !endsOutside && room == 0;
    if (lines_.hasStartArrow) return draw(lines_.line, 0, size);
    if (startsOutside && endsOutside) {
      if (room == 0) draw(lines_.extensions, 0, size);
      return;
    }
    if (!startsOutside || room > 0) {
      draw(startsOutside ? lines_.extensions : lines_.line, room > 0 ? textAt - half : size, 0);
    }
    if (!endsOutside || room > 0)
      draw(endsOutside ? lines_.extensions : lines_.line, room > 0 ? textAt + half : 0, size);
  }

  void measureAlong(RealPoint along) {
    const RealPoint across = turnedLeft(along);
    const double height = dot(text_, across);
    const RealPoint a = across * height;
    const RealPoint b = end_ + across * (height - dot(end_, across));
    lines_.value = length(b - a);
    extend({}, a);
    extend(end_, b);

    const bool isBackwards = dot(b - a, along) < 0;
    const RealPoint start = isBackwards ? b : a;
    if (isBackwards) std::swap(outsideUpTo_[0], outsideUpTo_[1]);
    const double room = extent(standAt(along), along);
    const double wanted = dimension_.isTextCentred ? lines_.value / 2 : dot(text_ - start, along);
    const double middle = textAt(lines_.value, wanted, room);
    drawLine(lines_.value, middle, room, [&](geometry::Path& path, double from, double to) {
      add(path, onPage(start + along * from), onPage(start + along * to));
    });
    placeText(start + along * middle, along);
  }

  void measureAngle() {
    const RealPoint first = RealPoint{} - vertex_, second = end_ - vertex_;
    const double radius = std::max(length(text_ - vertex_), 1.0);
    constexpr double turn = 2 * std::numbers::pi;
    const auto between = [](double from, double to) {
      const double angle = std::fmod(to - from, turn);
      return angle < 0 ? angle + turn : angle;
    };
    // The text says on which side the angle is meant. On a leg it means the smaller one, however
    // its place was rounded.
    const double hair = 2 / radius;
    const auto textFrom = [&](double leg) {
      return between(leg - hair, angleOf(text_ - vertex_)) - hair;
    };
    double start = angleOf(first), span = between(start, angleOf(second));
    const bool isOnLeg = textFrom(start) < hair || std::abs(textFrom(start) - span) < hair;
    if (isOnLeg ? span > turn / 2 : textFrom(start) > span) {
      start = angleOf(second);
      span = turn - span;
      std::swap(outsideUpTo_[0], outsideUpTo_[1]);
    }
    lines_.value = span * 180 / std::numbers::pi;
    const auto outwards = [&](double along) {
      return RealPoint{std::cos(start + along / radius), std::sin(start + along / radius)};
    };
    extend({}, vertex_ + unitOrRight(first) * radius);
    extend(end_, vertex_ + unitOrRight(second) * radius);

    const double wanted = (dimension_.isTextCentred ? span / 2 : textFrom(start)) * radius;
    double middle = wanted, room = 0, bulge = 0;
    // The room depends on where the text stands, and that on the room.
    for (int round = 0; round < 4; ++round) {
      const RealPoint out = outwards(middle);
      const Stand stand = standAt(turnedLeft(out));
      const double half = std::min(extent(stand, turnedLeft(out)) / 2, radius * 0.9);
      const bool isInLine = dimension_.textPlace == TextPlace::within;
      const bool isInner = !isInLine && dot(stand.aside, out) < 0;
      // Seen from within, the arc comes nearer towards the ends of the text.
      bulge = isInner ? radius - std::sqrt(radius * radius - half * half) : 0;
      const double depth = extent(stand, out);
      const double nearest = radius - (isInLine  ? depth / 2
                                       : isInner ? besideLine_ + bulge + depth
                                                 : 0);
      room = std::max(room, 2 * radius * std::atan2(half, std::max(nearest, radius * 0.1)));
      middle = textAt(span * radius, wanted, room);
    }
    drawLine(span * radius, middle, room, [&](geometry::Path& path, double from, double to) {
      std::vector<geometry::Segment> arc;
      const RealPoint begin = vertex_ + outwards(from) * radius;
      geometry::appendArc(arc, begin, vertex_, (to - from) / radius);
      path.moveTo(onPage(begin));
      for (const geometry::Segment& segment : arc) appendSegment(path, segment.mapped(toPage_));
    });
    placeText(vertex_ + outwards(middle) * radius, turnedLeft(outwards(middle)), bulge);
  }

  /// From the text to what it tells about. The text is never projected: it is no part of the thing.
  void lead() {
    const RealPoint tip = dimension_.start, elbow = dimension_.vertex, text = dimension_.text;
    const double radius = std::max(leastBalloon * textHeight_, textWidth_ / 2 + withinBalloon_);
    // Within its circle a line can't bend.
    const bool isHidden = dimension_.hasBalloon && length(elbow - text) <= radius;
    const bool bends = elbow != text && elbow != tip && !isHidden;
    const RealPoint next = bends ? elbow : tip;
    RealPoint start = text, middle = text;
    if (dimension_.hasBalloon) {
      start = text + unitOrRight(next - text) * std::min(radius, length(next - text));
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
  double gap_, overshoot_, besideLine_;
  bool staysBetween_;
  /// At the start and the end of the line.
  std::array<double, 2> outsideUpTo_;
  double withinBalloon_;
  double leastInside_, outside_, arrow_;
  Matrix letters_;
  Matrix toPage_;
  RealPoint end_;
  RealPoint vertex_;
  RealPoint text_;
  DimensionLines lines_;
};

}  // namespace

DimensionLines linesOf(const DimensionRecipe& dimension, double textWidth, double textHeight,
                       const DimensionGaps& gaps, const DimensionScale& scale) {
  return Maker(dimension, textWidth, textHeight, gaps, scale).make();
}

std::string textOf(const DimensionRecipe& dimension, double value, double worldScale,
                   Resolution resolution, bool hasAllDecimals) {
  const bool isAngle = dimension.kind == Kind::angular;
  const Unit unit = isAngle                                  ? Unit::degree
                    : units::isLength(Unit(dimension.units)) ? Unit(dimension.units)
                                                             : Unit::millimetre;
  if (!isAngle) {
    // At 1:100 a wall of 3850 mm would read 3850.01.
    const auto own = [&](double length) {
      return units::fromBase(length * worldScale, unit, resolution);
    };
    value =
        units::toBase(roundestNear(own(value), own(blurOn(dimension.plane)), dimension.precision),
                      unit, resolution);
  }
  if (!isAngle && dimension.style == fractionStyle) {
    return dimension.prefix +
           asFraction(units::fromBase(value, unit, resolution), dimension.precision) +
           (dimension.showsUnits ? " " + units::name(unit) : "") + dimension.suffix;
  }
  std::string text = units::format(value, unit,
                                   {.decimals = dimension.precision,
                                    .withName = isAngle || dimension.showsUnits,
                                    .padded = hasAllDecimals},
                                   resolution);
  if (!dimension.showsLeadingZero && text.size() > 1 && text[0] == '0' && !std::isdigit(text[1])) {
    text.erase(0, 1);
  }
  return dimension.prefix + text + dimension.suffix;
}

}  // namespace tools
