#include "filters/foreign/dxf/Dimensions.h"

#include <charconv>
#include <cmath>
#include <numbers>

#include "filters/foreign/dxf/Texts.h"
#include "filters/foreign/dxf/Units.h"

namespace foreign::dxf {

namespace {

constexpr std::string_view measure = "<>";
constexpr double degree = std::numbers::pi / 180;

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

/// In units of the file.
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
  d.text = entity.has(11) ? entity.point(11) : d.line;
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

std::string written(double value, int decimals) {
  char digits[400];
  char* end = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed,
                            std::clamp(decimals, 0, 8))
                  .ptr;
  std::string text(digits, end);
  if (text.find('.') == text.npos) return text;
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

}  // namespace

std::shared_ptr<const Dimension> measureOf(const Entity& entity, const Matrix& toPage) {
  const Type type = typeOf(entity);
  if (type == radius || type >= coordinate || !toPage.isInvertible()) return nullptr;
  Dimension d = placesOf(entity);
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
  const Entity& style = entryOf(file.dimensionStyles, entity.text(3));
  const double millimetre = unitsPerMillimetre / unitOf(file);
  const double scale = style.number(40, 1) > 0 ? style.number(40, 1) : 1;
  const Dimension places = placesOf(entity);
  const bool isAngle = places.kind == Dimension::Kind::angular;

  PlainDimension plain;
  plain.arrow = style.number(41, 2.5 * millimetre) * scale;
  if (isAngle) {
    plain.line = {places.start, places.vertex, places.end};
  } else if (typeOf(entity) == diameter || typeOf(entity) == radius) {
    plain.line = {places.end, places.start};
  } else if (typeOf(entity) != coordinate) {
    const RealPoint ends = places.end - places.start;
    const RealPoint way = typeOf(entity) == turned || length(ends) == 0 ? along(entity.number(50))
                                                                        : ends * (1 / length(ends));
    const auto foot = [&](RealPoint end) {
      return places.line + way * dot(end - places.line, way);
    };
    plain.line = {foot(places.start), foot(places.end)};
  } else {
    plain.line = {places.start, places.end};
  }

  const double value = valueOf(entity, places) * (isAngle ? 1 : style.number(144, 1));
  std::string shown = written(value, isAngle ? style.whole(179, 0) : style.whole(271, 2));
  if (isAngle) shown += "%%d";
  if (typeOf(entity) == diameter) shown = "%%c" + shown;
  if (typeOf(entity) == radius) shown = "R" + shown;
  // The style says what stands around each measure, or behind it.
  if (std::string around(style.text(3)); !around.empty()) {
    const std::size_t place = around.find(measure);
    shown = place == around.npos ? shown + around : around.replace(place, measure.size(), shown);
  }
  plain.words = entity.text(1);
  if (plain.words.empty()) plain.words = measure;
  if (const std::size_t place = plain.words.find(measure); place != plain.words.npos)
    plain.words.replace(place, measure.size(), shown);

  const RealPoint middle =
      entity.has(11) ? entity.point(11) : (plain.line.front() + plain.line.back()) * 0.5;
  plain.text = {"MTEXT",
                {{10, {}, middle.x},
                 {20, {}, middle.y},
                 {40, {}, style.number(140, 2.5 * millimetre) * scale},
                 {71, {}, 5},
                 {7, style.text(7)}}};
  return plain;
}

}  // namespace foreign::dxf
