#include "document/Recipe.h"

#include <cmath>
#include <numbers>
#include <numeric>

#include "document/Effect.h"
#include "document/RecordFields.h"

namespace document {

namespace {

using geometry::Path;

/// Length of the control lines of a quarter circle, in radii.
constexpr double quarter = 0.5522847498307936;

Path outlineOf(const std::monostate&) {
  return {};
}

Path outlineOf(const DimensionRecipe&) {
  return {};
}

Path outlineOf(const EffectRecipe&) {
  return {};
}

Path outlineOf(const SoundRecipe&) {
  return {};
}

Path outlineOf(const RectangleRecipe& rectangle) {
  const double w = rectangle.width;
  const double h = rectangle.height;
  // Too large ones share the sides.
  const double most = std::min(std::abs(w), std::abs(h)) / 2;
  struct Corner {
    RealPoint place;
    /// The ways in which the outline arrives and departs.
    RealPoint in;
    RealPoint out;
  };
  const double right = w < 0 ? -1 : 1;
  const double up = h < 0 ? -1 : 1;
  const std::array<Corner, 4> corners = {{{{0, 0}, {-right, 0}, {0, up}},
                                          {{0, h}, {0, up}, {right, 0}},
                                          {{w, h}, {right, 0}, {0, -up}},
                                          {{w, 0}, {0, -up}, {-right, 0}}}};
  Path path;
  const auto round =
      std::ranges::count_if(rectangle.corners, [](auto radius) { return radius > 0; });
  path.points.reserve(std::size_t(5 + 3 * round));
  path.types.reserve(std::size_t(5 + 3 * round));
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Corner& corner = corners[i];
    const double radius = std::clamp<double>(rectangle.corners[i], 0, most);
    const Point begin = rounded(corner.place - corner.in * radius);
    if (i == 0) {
      path.moveTo(begin);
    } else {
      path.lineTo(begin);
    }
    if (radius == 0) continue;
    const double handle = radius * (1 - quarter);
    path.curveTo(rounded(corner.place - corner.in * handle),
                 rounded(corner.place + corner.out * handle),
                 rounded(corner.place + corner.out * radius));
  }
  path.close();
  return path;
}

Path outlineOf(const EllipseRecipe& ellipse) {
  const RealPoint radius{ellipse.width / 2.0, ellipse.height / 2.0};
  const auto at = [&](RealPoint onCircle) {
    return rounded({radius.x * (1 + onCircle.x), radius.y * (1 + onCircle.y)});
  };
  const double start = toDegrees(ellipse.start) * std::numbers::pi / 180;
  double sweep = toDegrees(ellipse.end) * std::numbers::pi / 180 - start;
  while (sweep <= 0) sweep += 2 * std::numbers::pi;
  const bool isWhole = ellipse.start == ellipse.end;
  const int pieces = isWhole ? 4 : int(std::ceil(sweep / (std::numbers::pi / 2) - 1e-9));
  const double piece = sweep / pieces;
  const double handle = 4.0 / 3 * std::tan(piece / 4);

  Path path;
  const Point begin = at({std::cos(start), std::sin(start)});
  path.moveTo(begin);
  for (int i = 0; i < pieces; ++i) {
    const double from = start + i * piece;
    const double to = from + piece;
    const RealPoint a{std::cos(from), std::sin(from)};
    const RealPoint b{std::cos(to), std::sin(to)};
    // Rounded, the end of a whole turn might lie beside its begin.
    const bool isBack = isWhole && i + 1 == pieces;
    path.curveTo(at(a + RealPoint{-a.y, a.x} * handle), at(b - RealPoint{-b.y, b.x} * handle),
                 isBack ? begin : at(b));
  }
  if (isWhole) {
    path.close();
  } else if (ellipse.isPie) {
    path.lineTo(at({0, 0}));
    path.close();
  }
  return path;
}

Path outlineOf(const PolygonRecipe& polygon) {
  const int corners = std::max(polygon.corners, 3);
  const int step = std::clamp(polygon.step, 1, (corners - 1) / 2);
  const auto at = [&](double place, double way) {
    const double angle = 2 * std::numbers::pi * place / corners;
    return rounded({polygon.width / 2.0 * (1 + way * std::sin(angle)),
                    polygon.height / 2.0 * (1 + way * std::cos(angle))});
  };
  const double middle = std::cos(std::numbers::pi * step / corners) * (1 - polygon.notch / 1e6);
  Path path;
  // A star whose step divides its corners is made of several polygons.
  for (int first = 0; first < std::gcd(corners, step); ++first) {
    path.moveTo(at(first, 1));
    int i = first;
    do {
      if (polygon.notch != 0) path.lineTo(at(i + step / 2.0, middle));
      i = (i + step) % corners;
      path.lineTo(at(i, 1));
    } while (i != first);
    path.close();
  }
  return path;
}

Path outlineOf(const GuidelineRecipe& guideline) {
  const double angle = toDegrees(guideline.angle) * std::numbers::pi / 180;
  const RealPoint way = RealPoint{std::cos(angle), std::sin(angle)} * GuidelineRecipe::reach;
  Path path;
  path.moveTo(rounded(guideline.through - way));
  path.lineTo(rounded(guideline.through + way));
  return path;
}

// What each recipe stores. Numbers of fields that were ever written keep their meaning for good.

template <class Recipe, class Visit>
requires std::is_same_v<std::remove_const_t<Recipe>, RectangleRecipe>
void visitFields(Recipe& r, Visit visit) {
  visit(1, r.width);
  visit(2, r.height);
  for (std::uint32_t i = 0; i < r.corners.size(); ++i) visit(3 + i, r.corners[i]);
}

template <class Recipe, class Visit>
requires std::is_same_v<std::remove_const_t<Recipe>, EllipseRecipe>
void visitFields(Recipe& r, Visit visit) {
  visit(1, r.width);
  visit(2, r.height);
  visit(3, r.start);
  visit(4, r.end);
  visit(5, r.isPie);
}

template <class Recipe, class Visit>
requires std::is_same_v<std::remove_const_t<Recipe>, PolygonRecipe>
void visitFields(Recipe& r, Visit visit) {
  visit(1, r.width);
  visit(2, r.height);
  visit(3, r.corners);
  visit(4, r.step);
  visit(5, r.notch);
}

template <class Recipe, class Visit>
requires std::is_same_v<std::remove_const_t<Recipe>, GuidelineRecipe>
void visitFields(Recipe& r, Visit visit) {
  visit(1, r.angle);
  visit(2, r.through.x);
  visit(3, r.through.y);
  visit(4, r.canTurn);
  visit(5, r.isPreset);
}

template <class Recipe, class Visit>
requires std::is_same_v<std::remove_const_t<Recipe>, DimensionRecipe>
void visitFields(Recipe& r, Visit visit) {
  visit(1, r.kind);
  std::uint32_t field = 2;
  for (auto* point : {&r.start, &r.end, &r.vertex, &r.text}) {
    visit(field++, point->x);
    visit(field++, point->y);
  }
  visit(10, r.textPlace);
  visit(11, r.isTextCentred);
  visit(12, r.isTextHorizontal);
  visit(13, r.isDynamic);
  visit(14, r.showsUnits);
  visit(15, r.showsLeadingZero);
  visit(16, r.style);
  visit(17, r.units);
  visit(18, r.precision);
  visit(19, r.prefix);
  visit(20, r.suffix);
  field = 21;
  for (auto* number : {&r.plane.a, &r.plane.b, &r.plane.d, &r.plane.e}) visit(field++, *number);
  visit(25, r.hasBalloon);
}

template <class Recipe, class Visit>
requires std::is_same_v<std::remove_const_t<Recipe>, LiveShapeRecipe>
void visitFields(Recipe& r, Visit visit) {
  visit(1, r.kind);
  visit(2, r.width);
  visit(3, r.height);
  std::uint32_t field = 4;
  for (auto& control : r.controls) {
    visit(field++, control.x);
    visit(field++, control.y);
  }
}

void write(wire::Writer& out, std::uint32_t field, const SoundRecipe& sound) {
  out.message(field, [&] {
    out.text(1, *sound.file);
    for (std::uint32_t i = 0; i < sound.edits.size(); ++i) out.integer(2 + i, sound.edits[i]);
  });
}

SoundRecipe readSound(wire::Reader& outer) {
  SoundRecipe sound{std::make_shared<const std::string>()};
  wire::Reader in(outer.bytes());
  while (in.next()) {
    if (in.field() == 1) {
      sound.file = std::make_shared<const std::string>(in.bytes());
    } else if (in.field() - 2 < sound.edits.size()) {
      sound.edits[in.field() - 2] = in.integer<std::uint32_t>();
    }
  }
  if (!in.ok()) outer.fail();
  return sound;
}

template <class Content>
void readContent(wire::Reader& outer, Recipe& recipe) {
  Content content;
  wire::Reader in(outer.bytes());
  while (in.next()) visitFields(content, FieldReader{in});
  if (!in.ok()) outer.fail();
  recipe.content = std::move(content);
}

}  // namespace

bool operator==(const EffectRecipe& a, const EffectRecipe& b) {
  return isSame(a.effect, b.effect);
}

bool isOnPage(const Recipe& recipe) {
  return recipe.as<GuidelineRecipe>() || recipe.as<DimensionRecipe>();
}

Recipe mapped(Recipe recipe, const Matrix& matrix) {
  if (auto* guideline = std::get_if<GuidelineRecipe>(&recipe.content)) {
    const double angle = toDegrees(guideline->angle) * std::numbers::pi / 180;
    const RealPoint way = matrix.mapVector({std::cos(angle), std::sin(angle)});
    guideline->through = matrix.map(guideline->through);
    // Who moves one keeps it there.
    guideline->isPreset = false;
    if (!matrix.isTranslation()) {
      guideline->angle = toAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi);
    }
  } else if (auto* dimension = std::get_if<DimensionRecipe>(&recipe.content)) {
    for (Point* point :
         {&dimension->start, &dimension->end, &dimension->vertex, &dimension->text}) {
      *point = matrix.map(*point);
    }
  }
  return recipe;
}

geometry::Path outlineOf(const Recipe& recipe) {
  return std::visit([](const auto& content) { return outlineOf(content); }, recipe.content);
}

void write(wire::Writer& out, std::uint32_t field, const Recipe& recipe) {
  out.message(field, [&] {
    std::visit(
        [&]<class Content>(const Content& content) {
          if constexpr (std::is_same_v<Content, EffectRecipe>) {
            write(out, std::uint32_t(recipe.content.index()), *content.effect);
          } else if constexpr (std::is_same_v<Content, SoundRecipe>) {
            write(out, std::uint32_t(recipe.content.index()), content);
          } else if constexpr (!std::is_same_v<Content, std::monostate>) {
            out.message(std::uint32_t(recipe.content.index()),
                        [&] { visitFields(content, FieldWriter{out}); });
          }
        },
        recipe.content);
    out.kept(recipe.unknown);
  });
}

void read(wire::Reader& outer, Recipe& recipe) {
  recipe = {};
  wire::Reader in(outer.bytes());
  while (in.next()) {
    switch (in.field()) {
      case 1:
        readContent<RectangleRecipe>(in, recipe);
        break;
      case 2:
        readContent<EllipseRecipe>(in, recipe);
        break;
      case 3:
        readContent<PolygonRecipe>(in, recipe);
        break;
      case 4:
        readContent<GuidelineRecipe>(in, recipe);
        break;
      case 5:
        readContent<DimensionRecipe>(in, recipe);
        break;
      case 6:
        recipe.content = EffectRecipe{readEffect(in), 0, nullptr};
        break;
      case 7:
        readContent<LiveShapeRecipe>(in, recipe);
        break;
      case 8:
        recipe.content = readSound(in);
        break;
      default:
        in.keep(recipe.unknown);
    }
  }
  if (!in.ok()) outer.fail();
}

}  // namespace document
