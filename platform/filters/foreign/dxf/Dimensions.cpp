#include "filters/foreign/dxf/Dimensions.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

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

/// What a style says in units of the file.
struct Sizes {
  Sizes(const Entity& entity, const File& file)
      : style(entryOf(file.dimensionStyles, entity.text(3))) {
    const double usual = 2.5 * unitsPerMillimetre / unitOf(file);
    const double scale = style.number(40, 1) > 0 ? style.number(40, 1) : 1;
    text = style.number(140, usual) * scale;
    arrow = style.number(41, usual) * scale;
    tick = style.number(142) * scale;
    gap = std::abs(style.number(147, usual / 4)) * scale;
    before = style.number(42, usual / 4) * scale;
    beyond = style.number(44, usual / 2) * scale;
  }
  const Entity& style;
  double text = 0;
  double arrow = 0;
  double tick = 0;
  double gap = 0;
  /// Where extension lines begin and end, from what is measured and from the line.
  double before = 0;
  double beyond = 0;
};

/// In units of the file.
Dimension placesOf(const Entity& entity, const File& file) {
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
  if (entity.has(11)) {
    d.text = entity.point(11);
  } else if (d.kind == Dimension::Kind::angular) {
    d.text = d.line;
  } else {
    const auto [from, to] = lineOf(entity, d);
    const Sizes sizes(entity, file);
    RealPoint way = directionOf(entity, d);
    if (way.x < 0 || (way.x == 0 && way.y < 0)) way = way * -1;
    const double above = sizes.style.whole(77, 1) == 0 ? 0 : sizes.text / 2 + sizes.gap;
    d.text = (from + to) * 0.5 + RealPoint{-way.y, way.x} * above;
  }
  return d;
}

/// In units of the file, or in degrees.
double valueOf(const Entity& entity, const Dimension& places) {
  if (typeOf(entity) == turned)
    return std::abs(dot(places.end - places.start, along(entity.number(50))));
  if (places.kind != Dimension::Kind::angular) return length(places.end - places.start);
  const RealPoint a = places.start - places.vertex, b = places.end - places.vertex;
  return std::abs(std::atan2(cross(a, b), dot(a, b))) / degree;
}

/// What a style says on numbers. A file without styles shows no more digits than it needs.
struct Digits {
  int decimals = 2;
  bool keepsZeros = false;
  bool hidesLeadingZero = false;
  char point = '.';
};

Digits digitsOf(const Entity& style, bool isAngle) {
  const int zeros = style.pairs.empty() ? 0xFF : style.whole(isAngle ? 79 : 78, 0);
  const int decimals = style.whole(271, isAngle ? 0 : 2), ofAngles = style.whole(179, 0);
  const int point = style.whole(278, '.');
  return {isAngle && ofAngles >= 0 ? ofAngles : decimals, (zeros & (isAngle ? 2 : 8)) == 0,
          (zeros & (isAngle ? 1 : 4)) != 0 && !style.pairs.empty(), point == ',' ? ',' : '.'};
}

std::string written(double value, const Digits& digits) {
  char places[400];
  char* end = std::to_chars(places, std::end(places), value, std::chars_format::fixed,
                            std::clamp(digits.decimals, 0, 8))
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

/// A style tells that of its letters by its handle.
std::string_view textStyleOf(const Entity& style, const File& file) {
  const std::string_view handle = style.text(340);
  const auto found = std::ranges::find_if(
      file.textStyles, [&](const auto& each) { return each.second.text(5) == handle; });
  return handle.empty() || found == file.textStyles.end() ? std::string_view() : found->first;
}

}  // namespace

std::shared_ptr<const Dimension> measureOf(const Entity& entity, const File& file,
                                           const Matrix& toPage) {
  const Type type = typeOf(entity);
  if (type == radius || type >= coordinate || !toPage.isInvertible()) return nullptr;
  Dimension d = placesOf(entity, file);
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
  const Entity& style = sizes.style;
  const Dimension places = placesOf(entity, file);
  const Type type = typeOf(entity);
  const bool isAngle = places.kind == Dimension::Kind::angular;

  PlainDimension plain;
  plain.arrow = type == coordinate ? 0 : sizes.arrow;
  plain.tick = type == turned || type == aligned ? sizes.tick : 0;
  const auto [from, to] = lineOf(entity, places);
  plain.line = {from, to};
  if (type == turned || type == aligned) {
    for (const auto& [start, end] : {std::pair(places.start, from), std::pair(places.end, to)}) {
      const double size = length(end - start);
      if (size <= sizes.before) continue;
      const RealPoint way = (end - start) * (1 / size);
      plain.extensions.emplace_back(start + way * sizes.before, end + way * sizes.beyond);
    }
  }
  if (isAngle) plain.line.insert(plain.line.begin() + 1, places.vertex);
  if (type == radius) plain.line = {to, from};
  plain.hasTwoArrows = type != radius;

  const double value = valueOf(entity, places) * (isAngle ? 1 : style.number(144, 1));
  std::string shown = written(value, digitsOf(style, isAngle));
  if (isAngle) shown += "%%d";
  if (type == diameter) shown = "%%c" + shown;
  if (type == radius) shown = "R" + shown;
  // The style says what stands around each measure, or behind it.
  if (std::string around(style.text(3)); !around.empty()) {
    const std::size_t place = around.find(measure);
    shown = place == around.npos ? shown + around : around.replace(place, measure.size(), shown);
  }
  plain.words = entity.text(1);
  if (plain.words.empty()) plain.words = measure;
  if (const std::size_t place = plain.words.find(measure); place != plain.words.npos)
    plain.words.replace(place, measure.size(), shown);

  const RealPoint way =
      isAngle || type == coordinate ? RealPoint{1, 0} : directionOf(entity, places);
  const double turned = std::remainder(std::atan2(way.y, way.x) / degree, 180);
  plain.text = {"MTEXT",
                {{10, {}, places.text.x},
                 {20, {}, places.text.y},
                 {40, {}, sizes.text},
                 {50, {}, turned},
                 {71, {}, 5},
                 {7, textStyleOf(style, file)}}};
  return plain;
}

}  // namespace foreign::dxf
