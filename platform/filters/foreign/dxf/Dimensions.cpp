#include "filters/foreign/dxf/Dimensions.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <numeric>

#include "base/Rounding.h"
#include "base/Text.h"
#include "filters/foreign/dxf/Texts.h"
#include "filters/foreign/dxf/Units.h"

namespace foreign::dxf {

namespace {

constexpr std::string_view measure = "<>";

/// What the lowest bits of code 70 say.
enum Type { turned, aligned, angle, diameter, radius, angleOfThree, coordinate };

Type typeOf(const Entity& dimension) {
  return Type(dimension.whole(70) & 7);
}

RealPoint along(double degrees) {
  return {std::cos(degrees * degree), std::sin(degrees * degree)};
}

/// Where two lines cross; the first point of the first one for parallel lines.
RealPoint crossing(RealPoint a, RealPoint b, RealPoint c, RealPoint d) {
  const double size = cross(b - a, d - c);
  return size == 0 ? a : a + (b - a) * (cross(c - a, d - c) / size);
}

RealPoint farther(RealPoint from, RealPoint a, RealPoint b) {
  return length(a - from) > length(b - from) ? a : b;
}

/// The way in which a dimension line runs, and a text along it.
RealPoint directionOf(const Entity& entity, const Dimension& d) {
  const RealPoint ends = d.end - d.start;
  if (typeOf(entity) == turned) return along(entity.number(50));
  return length(ends) > 0 ? ends * (1 / length(ends)) : RealPoint{1, 0};
}

/// The ends of the dimension line, those of the legs for an angle.
std::pair<RealPoint, RealPoint> lineOf(const Entity& entity, const Dimension& d) {
  if (typeOf(entity) != turned && typeOf(entity) != aligned) return {d.start, d.end};
  const RealPoint way = directionOf(entity, d);
  const auto foot = [&](RealPoint end) { return d.line + way * dot(end - d.line, way); };
  return {foot(d.start), foot(d.end)};
}

/// Its style, with what the dimension itself says otherwise: each value there follows the code
/// under which a style would have it.
Entity styleOf(const Entity& entity, const File& file) {
  constexpr int text = 1000, brace = 1002, code = 1070;
  Entity style = entryOf(file.dimensionStyles, entity.text(3));
  auto pair = std::ranges::find_if(
      entity.pairs, [](const Pair& each) { return each.code == text && each.value == "DSTYLE"; });
  std::vector<Pair> own;
  for (; pair != entity.pairs.end() && std::next(pair) != entity.pairs.end(); ++pair) {
    if (pair->code == brace && pair->value != "{") break;
    if (pair->code != code) continue;
    own.push_back(*std::next(pair));
    own.back().code = pair->whole();
    ++pair;
  }
  style.pairs.insert(style.pairs.begin(), own.begin(), own.end());
  return style;
}

/// What a style says in units of the file.
struct Sizes {
  Sizes(const Entity& entity, const File& file) : style(styleOf(entity, file)) {
    const double usual = 2.5 * unitsPerMillimetre / unitOf(file);
    const double scale = style.number(40, 1) > 0 ? style.number(40, 1) : 1;
    text = style.number(140, usual) * scale;
    arrow = style.number(41, usual) * scale;
    tick = style.number(142) * scale;
    gap = std::abs(style.number(147, usual / 4)) * scale;
    before = style.number(42, usual / 4) * scale;
    beyond = style.number(44, usual / 2) * scale;
  }
  const Entity style;
  double text = 0;
  double arrow = 0;
  double tick = 0;
  double gap = 0;
  /// Where extension lines begin and end, from what is measured and from the line.
  double before = 0;
  double beyond = 0;
};

/// In units of the file, all but the place of the words.
Dimension placesOf(const Entity& entity) {
  Dimension d;
  d.line = entity.point(10);
  d.start = entity.point(13);
  d.end = entity.point(14);
  const Type type = typeOf(entity);
  if (type == angleOfThree) {
    d.kind = Dimension::Kind::angular;
    d.vertex = entity.point(15);
  } else if (type == angle) {
    d.kind = Dimension::Kind::angular;
    d.vertex = crossing(d.start, d.end, entity.point(15), entity.point(10));
    d.start = farther(d.vertex, d.start, d.end);
    d.end = farther(d.vertex, entity.point(15), entity.point(10));
    d.line = entity.point(16);
  } else if (type == diameter || type == radius) {
    d.start = entity.point(10);
    d.end = entity.point(15);
  }
  return d;
}

/// In units of the file, or in degrees.
double valueOf(const Entity& entity, const Dimension& places) {
  if (typeOf(entity) == turned)
    return std::abs(dot(places.end - places.start, along(entity.number(50))));
  if (typeOf(entity) == coordinate) {
    constexpr int isAcross = 64;
    const RealPoint fromZero = places.start - places.line;
    return std::abs(entity.whole(70) & isAcross ? fromZero.x : fromZero.y);
  }
  if (places.kind != Dimension::Kind::angular) return length(places.end - places.start);
  const RealPoint a = places.start - places.vertex, b = places.end - places.vertex;
  const RealPoint arc = places.line - places.vertex;
  const double turn = cross(a, b), inner = std::abs(std::atan2(turn, dot(a, b))) / degree;
  const bool isOuter = cross(a, arc) * turn < 0 || cross(arc, b) * turn < 0;
  return isOuter && typeOf(entity) == angleOfThree ? 360 - inner : inner;
}

/// What a style says on numbers. A file without styles shows no more digits than it needs.
struct Digits {
  int decimals = 2;
  bool keepsZeros = false;
  bool hidesLeadingZero = false;
  char point = '.';
};

Digits digitsOf(const Entity& style, bool isAngle) {
  const bool isKnown = !style.type.empty();
  const int zeros = style.whole(isAngle ? 79 : 78, isKnown ? 0 : 0xFF);
  const int decimals = style.whole(271, isAngle ? 0 : 2), ofAngles = style.whole(179, 0);
  const int point = style.whole(278, '.');
  return {isAngle && ofAngles >= 0 ? ofAngles : decimals, (zeros & (isAngle ? 2 : 8)) == 0,
          (zeros & (isAngle ? 1 : 4)) != 0 && isKnown, point == ',' ? ',' : '.'};
}

std::string written(double value, const Digits& digits) {
  char places[400];
  const int decimals = std::clamp(digits.decimals, 0, 8);
  char* end = std::to_chars(places, std::end(places), withWholeHalves(value, decimals),
                            std::chars_format::fixed, decimals)
                  .ptr;
  std::string text(places, end);
  const std::size_t point = text.find('.');
  if (point == text.npos) return text;
  text[point] = digits.point;
  if (!digits.keepsZeros) {
    text.erase(text.find_last_not_of('0') + 1);
    if (text.size() == point + 1) text.pop_back();
  }
  if (digits.hidesLeadingZero && text.size() > 1 && text[0] == '0') text.erase(0, 1);
  return text;
}

/// Of an inch, in halvings.
constexpr int finestFraction = 8;

/// Whole units and the nearest fraction, each half of which is finer by one decimal place.
std::string writtenAsFraction(double value, int decimals) {
  const std::int64_t parts = std::int64_t(1) << std::clamp(decimals, 0, finestFraction);
  const std::int64_t all = std::llround(std::min(value, 1e15) * double(parts)), rest = all % parts;
  const std::string whole = std::to_string(all / parts);
  if (rest == 0) return whole;
  const std::int64_t common = std::gcd(rest, parts);
  return (all < parts ? "" : whole + " ") + std::to_string(rest / common) + "/" +
         std::to_string(parts / common);
}

/// A length, as the style wants it.
std::string lengthIn(const Entity& style, double value) {
  enum Units { decimal = 2, feetAndDecimals = 3, feetAndFractions = 4, fractions = 5 };
  const Digits digits = digitsOf(style, false);
  const int units = style.whole(277, decimal);
  if (units == fractions) return writtenAsFraction(value, digits.decimals);
  if (units != feetAndDecimals && units != feetAndFractions) return written(value, digits);
  constexpr double inches = 12;
  // What is nearly a foot more is one.
  const int places = std::clamp(digits.decimals, 0, finestFraction);
  const double parts = units == feetAndFractions ? std::exp2(places) : std::pow(10, places);
  value = std::round(value * parts) / parts;
  const double feet = std::floor(value / inches), rest = value - feet * inches;
  const std::string behind =
      (units == feetAndFractions ? writtenAsFraction(rest, places) : written(rest, digits)) + '"';
  if (feet == 0) return behind;
  const std::string whole = written(feet, {.decimals = 0}) + "'";
  return rest == 0 ? whole : whole + "-" + behind;
}

/// A style tells that of its letters by its handle.
std::string_view textStyleOf(const Entity& style, const File& file) {
  const std::string_view handle = style.text(340);
  const auto found = std::ranges::find_if(
      file.textStyles, [&](const auto& each) { return each.second.text(5) == handle; });
  return handle.empty() || found == file.textStyles.end() ? std::string_view() : found->first;
}

/// The measure as the style writes it, and what stands around it.
std::string wordsOf(const Entity& entity, const Entity& style, const Dimension& places) {
  const Type type = typeOf(entity);
  const bool isAngle = places.kind == Dimension::Kind::angular;
  const double value = valueOf(entity, places) * (isAngle ? 1 : style.number(144, 1));
  std::string shown = isAngle ? written(value, digitsOf(style, true)) : lengthIn(style, value);
  if (isAngle) shown += "%%d";
  if (type == diameter) shown = "%%c" + shown;
  if (type == radius) shown = "R" + shown;
  // The style says what stands around each measure, or behind it.
  if (std::string around(style.text(3)); !around.empty()) {
    const std::size_t place = around.find(measure);
    shown = place == around.npos ? shown + around : around.replace(place, measure.size(), shown);
  }
  std::string words(entity.text(1));
  if (words.empty()) words = measure;
  if (const std::size_t place = words.find(measure); place != words.npos)
    words.replace(place, measure.size(), shown);
  return words;
}

/// What is known of a dimension once its words are.
struct Layout {
  Dimension places;
  std::string words;
  /// The way in which the words run.
  RealPoint way{1, 0};
  /// The arc of an angle, to the left.
  double from = 0;
  double span = 0;
  double arcRadius = 0;
  /// Arrowheads point inwards from outside: at both ends, but only at the last one of diameters.
  bool isOutside = false;
  /// How far the line goes on there.
  double tail = 0;

  RealPoint onArc(double angle) const {
    return places.vertex + RealPoint{std::cos(angle), std::sin(angle)} * arcRadius;
  }
};

Layout layoutOf(const Entity& entity, const File& file) {
  Layout layout;
  Dimension& d = layout.places = placesOf(entity);
  const Type type = typeOf(entity);
  const Sizes sizes(entity, file);
  layout.words = wordsOf(entity, sizes.style, d);
  // Their font is not known here: letters are about as wide as high. Signs may be written with
  // three.
  double signs = double(toUtf32(utf8(layout.words)).size());
  for (std::size_t i = 0; (i = layout.words.find("%%", i)) != std::string::npos; i += 3) signs -= 2;
  const double room = sizes.text * signs + 2 * sizes.gap;
  const bool isWithin = sizes.style.whole(77, 1) == 0;
  const double above = isWithin ? 0 : sizes.text / 2 + sizes.gap;

  if (d.kind == Dimension::Kind::angular) {
    constexpr double turn = 2 * std::numbers::pi;
    const auto angleTo = [&](RealPoint place) {
      return std::atan2(place.y - d.vertex.y, place.x - d.vertex.x);
    };
    const auto between = [](double from, double to) {
      return std::remainder(to - from - turn / 2, turn) + turn / 2;
    };
    layout.from = angleTo(d.start);
    layout.span = between(layout.from, angleTo(d.end));
    if (between(layout.from, angleTo(d.line)) > layout.span) {
      std::swap(d.start, d.end);
      layout.from = angleTo(d.start);
      layout.span = turn - layout.span;
    }
    layout.arcRadius = length(d.line - d.vertex);
    layout.isOutside = layout.span * layout.arcRadius < room + 2 * sizes.arrow;
    layout.tail = 2 * sizes.arrow;
    const double middle = layout.from + layout.span / 2;
    const RealPoint out{std::cos(middle), std::sin(middle)};
    layout.way = {-out.y, out.x};
    // Words that are longer than the arc stand clear of the extension lines.
    const bool isWide = !isWithin && layout.span * layout.arcRadius < room;
    d.text = layout.onArc(middle) + out * (above + (isWide ? sizes.beyond : 0));
  } else {
    const auto [from, to] = lineOf(entity, d);
    const RealPoint line = directionOf(entity, d);
    if (type != coordinate) layout.way = line;
    const RealPoint up = line.x < 0 || (line.x == 0 && line.y < 0) ? RealPoint{line.y, -line.x}
                                                                   : RealPoint{-line.y, line.x};
    // Those of circles stand beside them, unless the style keeps them inside.
    const bool isOfCircle = type == radius || type == diameter;
    const bool standsBeside = isOfCircle && sizes.style.whole(174) == 0;
    const RealPoint foot = standsBeside ? to + line * (sizes.arrow + room / 2) : (from + to) * 0.5;
    d.text = foot + up * above;
    if (entity.has(11)) d.text = entity.point(11);
    const double beyond = dot(d.text - to, line);
    layout.isOutside = isOfCircle && beyond > 0;
    layout.tail = std::max(beyond + (isWithin ? -room : room) / 2, sizes.arrow);
  }
  if (entity.has(11)) d.text = entity.point(11);
  return layout;
}

}  // namespace

std::shared_ptr<const Dimension> measureOf(const Entity& entity, const File& file,
                                           const Matrix& toPage) {
  const Type type = typeOf(entity);
  if (type == radius || type >= coordinate || !toPage.isInvertible()) return nullptr;
  Dimension d = layoutOf(entity, file).places;
  for (RealPoint* const place : {&d.start, &d.end, &d.vertex, &d.line, &d.text})
    *place = toPage.map(*place);
  if (type == turned) {
    RealPoint way = toPage.mapVector(along(entity.number(50)));
    way = way * (1 / length(way));
    constexpr double straight = 1e-4;
    const bool isBesideEnds =
        std::abs(cross(way, d.end - d.start)) < straight * length(d.end - d.start);
    if (std::abs(way.y) < straight) {
      d.kind = Dimension::Kind::horizontal;
    } else if (std::abs(way.x) < straight) {
      d.kind = Dimension::Kind::vertical;
    } else if (!isBesideEnds) {
      return nullptr;
    }
  }
  if (entity.has(1) && !entity.text(1).empty()) d.words = utf8(entity.text(1));
  return std::make_shared<const Dimension>(std::move(d));
}

PlainDimension plainOf(const Entity& entity, const File& file) {
  const Sizes sizes(entity, file);
  const Layout layout = layoutOf(entity, file);
  const Dimension& places = layout.places;
  const Type type = typeOf(entity);
  const bool isAngle = places.kind == Dimension::Kind::angular;

  PlainDimension plain;
  auto [from, to] = lineOf(entity, places);
  const auto extend = [&](RealPoint start, RealPoint end) {
    const double size = length(end - start);
    if (size <= sizes.before) return;
    const RealPoint way = (end - start) * (1 / size);
    plain.extensions.emplace_back(start + way * sizes.before, end + way * sizes.beyond);
  };
  if (isAngle) {
    const double last = layout.from + layout.span;
    const double arrow = sizes.arrow / std::max(layout.arcRadius, 1e-9);
    const double inwards = layout.isOutside ? -arrow : arrow;
    from = layout.onArc(layout.from);
    to = layout.onArc(last);
    plain.arrows = {{from, layout.onArc(layout.from + inwards)},
                    {to, layout.onArc(last - inwards)}};
    plain.line = {{from, std::tan(layout.span / 4)}, {to}};
  } else {
    const RealPoint way = directionOf(entity, places);
    plain.line = {{from}, {to}};
    if (layout.isOutside) plain.line.push_back({to + way * layout.tail});
    plain.arrows = {{to, layout.isOutside ? to + way : from}};
    if (type != radius) plain.arrows.emplace_back(from, to);
  }
  if (isAngle || type == turned || type == aligned) {
    extend(places.start, from);
    extend(places.end, to);
  }
  plain.tick = type == turned || type == aligned ? sizes.tick : 0;
  plain.arrow = sizes.arrow;
  if (type == coordinate || plain.tick > 0) plain.arrows.clear();

  plain.words = layout.words;
  const double turned = std::remainder(std::atan2(layout.way.y, layout.way.x) / degree, 180);
  plain.text = {"MTEXT",
                {{10, {}, places.text.x},
                 {20, {}, places.text.y},
                 {40, {}, sizes.text},
                 {50, {}, turned},
                 {71, {}, 5},
                 {7, textStyleOf(sizes.style, file)}}};
  return plain;
}

double arrowOf(const Entity& leader, const File& file) {
  return Sizes(leader, file).arrow;
}

}  // namespace foreign::dxf
