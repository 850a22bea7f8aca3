#include "filters/exchange/Dimensions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "base/Directions.h"
#include "base/Units.h"
#include "document/Masters.h"
#include "document/MeasuringPlane.h"
#include "document/NumberedProperties.h"
#include "document/TextFrames.h"
#include "document/preferences/WPrefsDoc.h"
#include "document/snapping/ObjectPoints.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Stroke.h"
#include "text/Story.h"

namespace filters {
namespace {

using document::DimensionRecipe;
using document::Node;
using document::NodeId;
using foreign::Dimension;
using Kind = DimensionRecipe::Kind;

constexpr std::string_view measure = "<>";
constexpr std::string_view digits = "0123456789";
constexpr std::string_view degreeSign = "°";

/// Files of other programs have rounded their places.
constexpr double reach = unitsPerMillimetre / 100.0;

constexpr std::pair<Kind, Dimension::Kind> kinds[] = {
    {Kind::horizontal, Dimension::Kind::horizontal},
    {Kind::vertical, Dimension::Kind::vertical},
    {Kind::slanted, Dimension::Kind::slanted},
    {Kind::angular, Dimension::Kind::angular}};

FindMeasured findMeasured = nullptr;

/// The way in which a text runs along a line.
RealPoint legible(RealPoint way) {
  constexpr double upright = 1e-3;
  return way.x < -upright || (way.x <= upright && way.y < 0) ? way * -1 : way;
}

RealPoint directionOf(const Dimension& dimension) {
  if (dimension.kind == Dimension::Kind::horizontal) return {1, 0};
  if (dimension.kind == Dimension::Kind::vertical) return {0, 1};
  return unitOrRight(dimension.end - dimension.start);
}

/// In degrees, to the left from where an angle starts.
double turnTo(const Dimension& dimension, RealPoint place) {
  const RealPoint from = dimension.start - dimension.vertex, to = place - dimension.vertex;
  const double turn = std::atan2(cross(from, to), dot(from, to)) * 180 / std::numbers::pi;
  return turn > 0 ? turn : turn + 360;
}

/// The inner angle or the outer one, whichever holds a place.
double angleAround(const Dimension& dimension, RealPoint place) {
  const double span = turnTo(dimension, dimension.end);
  return turnTo(dimension, place) > span ? 360 - span : span;
}

/// An end of the dimension line, with the way in which the line comes to it.
struct LineEnd {
  RealPoint place;
  RealPoint way;
};

std::array<LineEnd, 2> endsOf(const Dimension& dimension) {
  if (dimension.kind == Dimension::Kind::angular) {
    const double radius = length(dimension.line - dimension.vertex);
    const RealPoint from = unitOrRight(dimension.start - dimension.vertex),
                    to = unitOrRight(dimension.end - dimension.vertex);
    const bool runsLeft = turnTo(dimension, dimension.line) <= turnTo(dimension, dimension.end);
    const double sense = runsLeft ? 1 : -1;
    return {{{dimension.vertex + from * radius, turnedLeft(from) * -sense},
             {dimension.vertex + to * radius, turnedLeft(to) * sense}}};
  }
  const RealPoint way = directionOf(dimension);
  const auto foot = [&](RealPoint end) {
    return dimension.line + way * dot(end - dimension.line, way);
  };
  const RealPoint start = foot(dimension.start), end = foot(dimension.end);
  const RealPoint out = dot(end - start, way) < 0 ? way * -1 : way;
  return {{{start, out * -1}, {end, out}}};
}

/// On the page, or in degrees.
double valueOf(const Dimension& dimension) {
  if (dimension.kind == Dimension::Kind::angular) return angleAround(dimension, dimension.line);
  return std::abs(dot(dimension.end - dimension.start, directionOf(dimension)));
}

/// Words that have no room stand beside the angle that they tell.
bool isBesideAngle(const Dimension& dimension) {
  return dimension.kind == Dimension::Kind::angular &&
         angleAround(dimension, dimension.text) != valueOf(dimension);
}

/// Nobody sees that words lean by less than three degrees.
constexpr double straight = 0.05;

bool isLevel(RealPoint run) {
  return std::abs(run.y) < straight * length(run);
}
/// Whether words are read along their line, seen from which `aside` leads to them.
bool runsAlong(RealPoint run, RealPoint aside) {
  return std::abs(dot(run, aside)) < straight * length(run);
}

/// Where a text writes the measure.
struct Number {
  std::size_t begin = 0;
  std::size_t end = 0;
  double value = 0;
  int decimals = 0;
  /// Of a fraction: how often the unit was halved.
  int halvings = 0;
};

/// Whole units and a fraction whose denominator is a power of 2, as it may stand at a place.
void takeFraction(const std::string& words, Number& number) {
  const auto wholeFrom = [&](std::size_t begin) {
    const std::size_t end = std::min(words.find_first_not_of(digits, begin), words.size());
    return std::pair(end, std::strtod(words.substr(begin, end - begin).c_str(), nullptr));
  };
  double whole = number.value;
  std::size_t upper = number.end + 1;
  if (number.end < words.size() && words[number.end] == '/') {
    whole = 0;
    upper = number.begin;
  } else if (number.end >= words.size() || words[number.end] != ' ') {
    return;
  }
  const auto [slash, above] = wholeFrom(upper);
  if (slash == upper || slash + 1 >= words.size() || words[slash] != '/') return;
  const auto [end, below] = wholeFrom(slash + 1);
  const int halvings = below > 1 ? std::ilogb(below) : 0;
  if (end == slash + 1 || halvings == 0 || halvings > 10 || std::exp2(halvings) != below) return;
  number.end = end;
  number.value = whole + above / below;
  number.halvings = halvings;
}

/// Feet with inches behind them tell so many inches.
std::optional<Number> numberIn(const std::string& words, std::size_t from, bool hasFeet = true) {
  Number number;
  number.begin = words.find_first_of(digits, from);
  if (number.begin == words.npos) return std::nullopt;
  number.end = std::min(words.find_first_not_of(digits, number.begin), words.size());
  std::string text = words.substr(number.begin, number.end - number.begin);
  const bool hasDecimals = number.end + 1 < words.size() &&
                           (words[number.end] == '.' || words[number.end] == ',') &&
                           digits.find(words[number.end + 1]) != digits.npos;
  if (hasDecimals) {
    const std::size_t point = number.end;
    number.end = std::min(words.find_first_not_of(digits, point + 1), words.size());
    number.decimals = int(number.end - point) - 1;
    text += '.' + words.substr(point + 1, number.end - point - 1);
  }
  number.value = std::strtod(text.c_str(), nullptr);
  constexpr std::string_view feet = "'-";
  const std::size_t behind = number.end + feet.size();
  if (hasFeet && words.compare(number.end, feet.size(), feet) == 0 &&
      words.find_first_of(digits, behind) == behind) {
    Number inches = *numberIn(words, behind, false);
    inches.begin = number.begin;
    inches.value += 12 * number.value;
    // Whole ones are told as fractions, too.
    if (inches.decimals == 0) inches.halvings = std::max(inches.halvings, 1);
    return inches;
  }
  if (!hasDecimals) takeFraction(words, number);
  return number;
}

/// The unit in which a number tells the measure, if it does.
std::optional<Unit> unitOf(const Number& number, const Dimension& dimension, double worldScale) {
  const double value = valueOf(dimension);
  const double rounding =
      0.501 * (number.halvings > 0 ? std::exp2(-number.halvings) : std::pow(10, -number.decimals));
  if (dimension.kind == Dimension::Kind::angular)
    return std::abs(value - number.value) <= rounding ? std::optional(Unit::degree) : std::nullopt;
  for (const Unit each :
       {Unit::millimetre, Unit::inch, Unit::centimetre, Unit::metre, Unit::foot}) {
    const double shown = units::fromBase(value * worldScale, each);
    // Large drawings are less exact.
    if (std::abs(shown - number.value) <= rounding + 1e-6 * shown) return each;
  }
  return std::nullopt;
}

/// As it comes from the left to the end of its line, which lies at the zero point.
struct DrawnHead {
  geometry::Path path;
  /// It points inwards from outside.
  bool isOutside = false;
};

std::optional<DrawnHead> headAt(const LineEnd& end,
                                const std::vector<document::Shared<Node>>& drawn) {
  constexpr double largest = fills::Arrowhead::greatestSize, near = unitsPerMillimetre / 10.0;
  const Matrix toHead = {end.way.x,  end.way.y, -dot(end.place, end.way),
                         -end.way.y, end.way.x, -cross(end.way, end.place)};
  for (const document::Shared<Node>& each : drawn) {
    if (!each->path) continue;
    geometry::Path path = *each->path;
    path.transform(then(each->transformation, toHead));
    const Rect box = path.pointBox();
    if (box.width() > largest || box.height() > largest || box.height() < near || box.left > near ||
        box.right < -near || box.top < -near || box.bottom > near)
      continue;
    if (!each->fill || each->fill->isNone()) {
      // A tick crosses the line at its end; extension lines run across it.
      const bool isTick = each->outline && path.points.size() == 2 && box.width() > near &&
                          std::abs(double(box.left) + box.right) < near &&
                          std::abs(double(box.top) + box.bottom) < near;
      if (!isTick) continue;
      path = geometry::stroke(path, {.width = double(each->outline->width)});
    }
    return DrawnHead{std::move(path), box.right > near && box.left > -near};
  }
  return std::nullopt;
}

/// How others name what is measured on the page, maybe turned with its part. Along a slanting line
/// that it doesn't follow itself nobody else measures.
std::optional<Dimension::Kind> kindOf(const DimensionRecipe& recipe) {
  const auto kind = std::ranges::find(kinds, recipe.kind, &std::pair<Kind, Dimension::Kind>::first);
  if (kind == std::end(kinds) || !document::isTurned(recipe.plane, {})) return std::nullopt;
  // Some drawing planes only scale.
  constexpr double tolerance = 1e-4;
  if (std::abs(recipe.plane.determinant() - 1) > tolerance) return std::nullopt;
  if (recipe.kind != Kind::horizontal && recipe.kind != Kind::vertical) return kind->second;
  const RealPoint way = unitOrRight(
      recipe.plane.mapVector(recipe.kind == Kind::horizontal ? RealPoint{1, 0} : RealPoint{0, 1}));
  constexpr double straight = 1e-6;
  if (std::abs(way.y) < straight) return Dimension::Kind::horizontal;
  if (std::abs(way.x) < straight) return Dimension::Kind::vertical;
  const bool follows = std::abs(cross(way, RealPoint(recipe.end) - recipe.start)) < reach;
  return follows ? std::optional(Dimension::Kind::slanted) : std::nullopt;
}

}  // namespace

std::shared_ptr<const Dimension> measureOf(const document::Version& version, const Node& group) {
  const auto* const recipe = group.details && group.details->recipe
                                 ? group.details->recipe->as<DimensionRecipe>()
                                 : nullptr;
  const auto kind = recipe ? kindOf(*recipe) : std::nullopt;
  if (!kind) return nullptr;
  Dimension dimension{*kind,        recipe->start, recipe->end,  recipe->vertex,
                      recipe->text, recipe->text,  std::string()};
  // Halves of an inch have as many places as they were halved.
  dimension.decimals = recipe->precision;
  dimension.hasAllDecimals = group.details->properties.contains(document::allDecimalsProperty);
  version.forEachChild(group, [&](const Node& member) {
    if (!member.details || !member.details->story) return;
    dimension.text = version.box(member).centre();
    dimension.words = member.details->story->text();
  });
  if (units::isLength(Unit(recipe->units))) {
    dimension.perMillimetre =
        units::convert(1, Unit::millimetre, Unit(recipe->units),
                       Resolution::perKilometre(version.preferences().GetHPixelResolution()));
  }
  // Others know nothing of the original whose size an enlarged detail tells.
  const bool isOwn = recipe->isDynamic && !document::tellsOtherSize(version, group.id);
  if (isOwn && dimension.words.starts_with(recipe->prefix) &&
      dimension.words.ends_with(recipe->suffix)) {
    const std::size_t begin = recipe->prefix.size();
    const std::size_t end = dimension.words.size() - recipe->suffix.size();
    const std::size_t last = dimension.words.substr(0, end).find_last_of(digits);
    if (last != std::string::npos && last >= begin) {
      dimension.words.replace(begin, last + 1 - begin, measure);
      // Programs write the sign of an angle themselves.
      const std::size_t behind = begin + measure.size();
      if (dimension.kind == Dimension::Kind::angular &&
          dimension.words.compare(behind, degreeSign.size(), degreeSign) == 0)
        dimension.words.erase(behind, degreeSign.size());
    }
  }
  return std::make_shared<const Dimension>(std::move(dimension));
}

Dimension asTold(Dimension dimension, const std::string& words) {
  if (!isBesideAngle(dimension)) return dimension;
  const RealPoint out = unitOrRight(dimension.text - dimension.vertex);
  Dimension other = dimension;
  other.line = dimension.vertex + out * length(dimension.line - dimension.vertex);
  const auto number = numberIn(words, 0);
  return number && unitOf(*number, other, 1) ? other : dimension;
}

DimensionRecipe recipeOf(const Dimension& dimension, const std::string& words, RealPoint run,
                         double worldScale) {
  DimensionRecipe recipe;
  recipe.kind =
      std::ranges::find(kinds, dimension.kind, &std::pair<Kind, Dimension::Kind>::second)->first;
  const bool isAngle = recipe.kind == Kind::angular;
  recipe.start = rounded(dimension.start);
  recipe.end = rounded(dimension.end);
  recipe.vertex = isAngle ? rounded(dimension.vertex) : recipe.end;

  // How far the words stand beside the line, and which way that is up.
  RealPoint place, aside, way;
  if (isAngle) {
    const RealPoint out = unitOrRight(dimension.text - dimension.vertex);
    place = dimension.vertex + out * length(dimension.line - dimension.vertex);
    aside = turnedLeft(legible(turnedLeft(out)));
  } else {
    way = directionOf(dimension);
    place = dimension.line + way * dot(dimension.text - dimension.line, way);
    aside = turnedLeft(legible(way));
    const RealPoint middle = (dimension.start + dimension.end) * 0.5;
    recipe.isTextCentred = std::abs(dot(place - middle, way)) < unitsPerMillimetre / 2.0;
  }
  recipe.text = rounded(isBesideAngle(dimension) ? dimension.line : place);
  recipe.isTextHorizontal = isLevel(run) && !runsAlong(run, aside);
  const double away = dot(dimension.text - place, aside);
  using TextPlace = DimensionRecipe::TextPlace;
  recipe.textPlace = std::abs(away) < unitsPerMillimetre / 2.0 ? TextPlace::within
                     : away > 0                                ? TextPlace::above
                                                               : TextPlace::below;

  // Other numbers may stand before the measure, such as that of the holes.
  const std::string before = dimension.words.substr(0, dimension.words.find(measure));
  auto number = numberIn(words, words.starts_with(before) ? before.size() : 0);
  std::optional<Unit> unit;
  while (number && !(unit = unitOf(*number, dimension, worldScale)))
    number = numberIn(words, number->end);
  recipe.isDynamic = unit && dimension.isMeasured();
  if (!recipe.isDynamic) return recipe;
  recipe.units = int(*unit);
  recipe.showsUnits = false;
  recipe.prefix = words.substr(0, number->begin);
  recipe.suffix = words.substr(number->end);
  // An angle says its sign itself.
  if (isAngle && recipe.suffix.starts_with(degreeSign)) recipe.suffix.erase(0, degreeSign.size());
  // Those that are left out may be needed when the thing has changed.
  if (number->halvings > 0) {
    // Fractions: see DimensionRecipe.
    recipe.style = 1;
    recipe.precision = number->halvings;
    // As fine as it can have been without saying anything else.
    const double measured = units::fromBase(valueOf(dimension) * worldScale, *unit);
    constexpr int finest = 6;
    const auto rounded = [&](int halvings) {
      return std::round(measured * std::exp2(halvings)) / std::exp2(halvings);
    };
    while (recipe.precision < finest && rounded(recipe.precision + 1) == number->value)
      ++recipe.precision;
    return recipe;
  }
  const bool endsInZero = number->decimals > 0 && words[number->end - 1] == '0';
  recipe.precision = std::max(number->decimals, isAngle || endsInZero ? 0 : 2);
  if (isAngle) return recipe;
  const double shown = units::fromBase(valueOf(dimension) * worldScale, *unit);
  // Both ends lie on whole places of the page.
  const double blur = units::fromBase(std::numbers::sqrt2 * worldScale, *unit);
  if (std::abs(shown - number->value) > std::max(0.5 * std::pow(10, -recipe.precision), blur))
    recipe.precision = number->decimals;
  return recipe;
}

void keepZeros(document::Details& details, const std::string& words) {
  const auto& recipe = *details.recipe->as<DimensionRecipe>();
  if (!recipe.isDynamic) return;
  const std::string number = words.substr(
      recipe.prefix.size(), words.size() - recipe.prefix.size() - recipe.suffix.size());
  const std::size_t point = number.find_first_of(".,"), last = number.find_last_of(digits);
  if (point < last && last != number.npos && number[last] == '0')
    details.properties[document::allDecimalsProperty] = std::int64_t(1);
}

std::shared_ptr<const fills::Arrowhead> headOf(const Dimension& dimension,
                                               const std::vector<document::Shared<Node>>& drawn,
                                               double width) {
  const double scale =
      fills::Arrowhead::penWidth / std::max(width, double(fills::Arrowhead::thinnestPen));
  for (const LineEnd& end : endsOf(dimension)) {
    std::optional<DrawnHead> drawnHead = headAt(end, drawn);
    if (!drawnHead) continue;
    auto head = std::make_shared<fills::Arrowhead>();
    head->path = std::move(drawnHead->path);
    head->path.transform(Matrix::scaling(drawnHead->isOutside ? -scale : scale, scale));
    head->lineEnd = fills::lineEndIn(head->path, 0);
    return head;
  }
  return nullptr;
}

void keepGaps(document::Details& details, const Dimension& dimension,
              const std::vector<document::Shared<Node>>& drawn, const Node& text) {
  if (isBesideAngle(dimension)) return;
  constexpr double widest = fills::Arrowhead::greatestSize;
  const auto keep = [&](document::PropertyNumber number, double gap) {
    if (gap >= -reach && gap < widest) details.properties[number] = std::max(gap, 0.0);
  };
  const std::array<LineEnd, 2> ends = endsOf(dimension);
  const double size =
      dimension.kind == Dimension::Kind::angular
          ? valueOf(dimension) * std::numbers::pi / 180 * length(dimension.line - dimension.vertex)
          : valueOf(dimension);
  for (const auto& [number, end] : {std::pair(document::outsideStartProperty, ends[0]),
                                    {document::outsideEndProperty, ends[1]}}) {
    const std::optional<DrawnHead> head = headAt(end, drawn);
    if (head && head->isOutside) details.properties[number] = size + reach;
  }
  for (const auto& [measured, end] :
       {std::pair(dimension.start, ends[0]), std::pair(dimension.end, ends[1])}) {
    if (length(end.place - measured) < reach) continue;
    const RealPoint way = unitOrRight(end.place - measured);
    for (const document::Shared<Node>& each : drawn) {
      if (each->path->points.size() != 2) continue;
      RealPoint from = each->transformation.map(RealPoint(each->path->points[0]));
      RealPoint to = each->transformation.map(RealPoint(each->path->points[1]));
      if (dot(to - from, way) < 0) std::swap(from, to);
      const bool liesOn = std::abs(cross(way, from - measured)) < reach &&
                          std::abs(cross(way, to - measured)) < reach;
      if (!liesOn || dot(end.place - from, way) <= 0) continue;
      keep(document::extensionGapProperty, dot(from - measured, way));
      keep(document::overshootProperty, dot(to - end.place, way));
    }
  }
  RealPoint line = dimension.line, up = turnedLeft(legible(directionOf(dimension)));
  if (dimension.kind == Dimension::Kind::angular) {
    const RealPoint out = unitOrRight(dimension.text - dimension.vertex);
    line = dimension.vertex + out * length(dimension.line - dimension.vertex);
    up = turnedLeft(legible(turnedLeft(out)));
    // Within an arc the gap depends on how long the words are.
    if (dot(up, out) < 0) return;
  }
  if (!runsAlong(text.transformation.mapVector({1, 0}), up)) return;
  // Above the line it is the baseline that stays away from it, below it the capitals.
  constexpr double capitalHeight = 0.7;
  const double away = dot(text.transformation.map(RealPoint()) - line, up);
  const double height = text.details->story->typingFormat(0)->types[0].size * capitalHeight;
  keep(document::wordsGapProperty, away > -height / 2 ? away : -away - height);
}

void findMeasuredBy(FindMeasured find) {
  findMeasured = find;
}

void tieDimension(document::Draft& draft, NodeId id) {
  using document::LinkRole;
  using document::SnapKind;
  const Node& dimension = *draft.find(id);
  const DimensionRecipe recipe = *dimension.details->recipe->as<DimensionRecipe>();
  const Node* const page = draft.version().pageOf(dimension);
  std::vector<document::Link> ties;
  const auto tie = [&](LinkRole role, Point place) {
    document::Link link{role};
    // What lies in the middle of another part is meant.
    std::pair least(HUGE_VAL, reach);
    const Rect around = Rect::between(place, place).grown(std::int32_t(reach));
    for (const Node* const object : draft.version().drawn(*page, around)) {
      if (isPartOfDimension(draft.version(), *object) || document::isText(*object)) continue;
      // Also anywhere on a side.
      if (link.node == document::noNode && runsThrough(*object, place)) link.node = object->id;
      findObjectPoints(draft.version(), *object,
                       {SnapKind::quadrant, SnapKind::node, SnapKind::centre}, place, reach,
                       [&](const document::SnapPoint& point) {
                         const std::pair rank(surroundedArea(draft.version(), *object),
                                              length(point.place - RealPoint(place)));
                         if (point.index == document::snapIndex::none || rank >= least) return;
                         least = rank;
                         link.node = object->id;
                         link.point = point.index;
                       });
    }
    if (link.node != document::noNode) ties.push_back(link);
  };
  tie(LinkRole::start, recipe.start);
  tie(LinkRole::end, recipe.end);
  if (recipe.kind == Kind::angular) tie(LinkRole::vertex, recipe.vertex);
  if (!ties.empty()) {
    if (findMeasured) findMeasured(draft.version().atPage(*page), recipe, ties);
    draft.link(id, std::move(ties));
  }
  document::rebuild(draft, id);
}

}  // namespace filters
