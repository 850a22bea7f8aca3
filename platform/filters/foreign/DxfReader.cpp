#include "filters/foreign/DxfReader.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/dxf/Colours.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/dxf/Entities.h"
#include "filters/foreign/pdf/GlyphNames.h"
#include "geometry/Segment.h"

namespace foreign {

namespace {

using dxf::Entity;
using dxf::Pair;
using dxf::Vertex;
using geometry::Path;

constexpr double degree = std::numbers::pi / 180;
constexpr double turn = 2 * std::numbers::pi;
/// Blocks can hold each other, so that a small file draws without end.
constexpr int mostEntities = 3'000'000;
constexpr int deepest = 24;
/// The height of capitals, which is what the file tells, in parts of the type size.
constexpr double capitalHeight = 0.7;
/// Larger drawings are made smaller by powers of ten.
constexpr double largestSide = 40'000.0 * unitsPerMillimetre;

/// Older files are written in the characters of Windows.
std::string utf8(std::string_view text) {
  if (isUtf8(text)) return std::string(text);
  std::u16string characters;
  for (const char byte : text) {
    const auto code = static_cast<unsigned char>(byte);
    characters +=
        static_cast<char16_t>(code < 32 ? ' ' : pdf::characterOfCode(pdf::Encoding::windows, code));
  }
  return toUtf8(characters);
}

/// A text without the codes that format it. Each of its lines is one.
std::vector<std::string> linesOf(std::string_view text) {
  std::vector<std::string> lines(1);
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    std::string& line = lines.back();
    if (c == '\\' && i + 1 < text.size()) {
      const char code = text[++i];
      if (code == 'P') {
        lines.emplace_back();
      } else if (code == '~') {
        line += ' ';
      } else if (code == '\\' || code == '{' || code == '}') {
        line += code;
      } else if (code == 'U' && i + 5 < text.size() && text[i + 1] == '+') {
        unsigned character = 0;
        std::from_chars(text.data() + i + 2, text.data() + i + 6, character, 16);
        line += toUtf8(std::u16string(1, static_cast<char16_t>(character)));
        i += 5;
      } else if (std::string_view("fFHCcWATQpS").find(code) != std::string_view::npos) {
        // Fractions keep their characters, all other codes go with their values.
        const std::size_t end = std::min(text.find(';', i), text.size());
        for (std::size_t k = i + 1; code == 'S' && k < end; ++k) {
          line += text[k] == '^' || text[k] == '#' ? '/' : text[k];
        }
        i = end;
      }
    } else if (c == '%' && i + 2 < text.size() && text[i + 1] == '%') {
      const char code = static_cast<char>(text[i + 2] | 32);
      line += code == 'c' ? "Ø" : code == 'd' ? "°" : code == 'p' ? "±" : "";
      i += 2;
    } else if (c != '{' && c != '}') {
      line += c;
    }
  }
  return lines;
}

/// Finds out how large a drawing is.
class Measure : public Port {
 public:
  void shape(const Shape& shape) override { box.include(geometry::Box(shape.path->pointBox())); }
  void picture(const Picture&) override {}
  void text(const Text& text) override { box.include(RealPoint{text.matrix.c, text.matrix.f}); }

  geometry::Box box;
};

class Reader {
 public:
  Reader(const dxf::File& file, Port& port) : file_(file), port_(port) {}

  /// True unless there was too much to draw.
  bool draw(const Matrix& toPage);

 private:
  struct Look {
    colour::Colour colour;
    double width = 0;
    std::string_view lineType;
  };

  void drawAll(const std::vector<Entity>& entities, const Matrix& toPage, const Look& block,
               int depth);
  void drawText(const Entity& entity, const Matrix& toPage, const Look& look);
  void drawBlock(const Entity& entity, const Matrix& toPage, const Look& look, int depth);
  void show(Path path, const Look& look, const Matrix& toPage, bool isFilled);
  Path hatchOf(const Entity& entity, const Matrix& toPage);
  Look lookOf(const Entity& entity, const Look& block) const;
  std::vector<double> dashesOf(std::string_view lineType, double scale) const;
  void enterLayer(std::string_view name);

  const dxf::File& file_;
  Port& port_;
  std::string_view layer_;
  bool hasLayer_ = false;
  int entities_ = 0;
};

bool Reader::draw(const Matrix& toPage) {
  drawAll(file_.entities, toPage, {colour::Colour::rgb(0, 0, 0), 0, {}}, 0);
  if (hasLayer_) port_.endLayer();
  return entities_ <= mostEntities;
}

void Reader::enterLayer(std::string_view name) {
  if (hasLayer_ && name == layer_) return;
  if (hasLayer_) port_.endLayer();
  const auto known = file_.layers.find(name);
  // A negative colour hides a layer, and so does a flag.
  const bool isVisible = known == file_.layers.end() ||
                         (known->second.whole(62, 7) >= 0 && (known->second.whole(70) & 1) == 0);
  port_.beginLayer(
      {utf8(name), isVisible, known == file_.layers.end() || known->second.whole(290, 1) != 0});
  layer_ = name;
  hasLayer_ = true;
}

Reader::Look Reader::lookOf(const Entity& entity, const Look& block) const {
  constexpr int byBlock = 0, byLayer = 256;
  const auto layer = file_.layers.find(entity.text(8));
  const Entity* const above = layer == file_.layers.end() ? nullptr : &layer->second;
  Look look;
  const auto colourOf = [](const Entity& from, int number) {
    if (from.has(420)) {
      const int rgb = from.whole(420);
      return colour::Colour::rgb(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
    }
    const colour::Rgb c = dxf::colourOf(std::abs(number));
    return colour::Colour::rgb(c.red, c.green, c.blue);
  };
  const int number = entity.whole(62, byLayer);
  if (entity.has(420) || (number != byBlock && number != byLayer)) {
    look.colour = colourOf(entity, number);
  } else {
    look.colour =
        number == byBlock || !above ? block.colour : colourOf(*above, above->whole(62, 7));
  }
  // In hundredths of a millimetre; below 0 it is told elsewhere.
  int width = entity.whole(370, -1);
  if (width == -1 && above) width = above->whole(370, -3);
  look.width = width == -2 ? block.width : width > 0 ? width * unitsPerMillimetre / 100.0 : 2500;
  look.lineType = entity.text(6);
  if ((look.lineType.empty() || equalsIgnoringCase(look.lineType, "BYLAYER")) && above) {
    look.lineType = above->text(6);
  }
  if (equalsIgnoringCase(look.lineType, "BYBLOCK")) look.lineType = block.lineType;
  return look;
}

std::vector<double> Reader::dashesOf(std::string_view lineType, double scale) const {
  const auto type = file_.lineTypes.find(lineType);
  std::vector<double> dashes;
  if (type == file_.lineTypes.end()) return dashes;
  const auto factor = file_.variables.find("$LTSCALE");
  if (factor != file_.variables.end()) scale *= std::max(factor->second.number(40, 1), 1e-6);
  // Above 0 is a dash, below 0 a gap, and 0 a dot.
  bool endsWithGap = true;
  for (const Pair& pair : type->second.pairs) {
    if (pair.code != 49) continue;
    const double length = pair.number();
    const bool isGap = length < 0;
    if (isGap == endsWithGap && !dashes.empty()) {
      dashes.back() += std::abs(length) * scale;
    } else if (!isGap || !dashes.empty()) {
      dashes.push_back(std::abs(length) * scale);
      endsWithGap = isGap;
    }
  }
  if (dashes.size() % 2 == 1) dashes.push_back(0);
  return dashes;
}

void Reader::show(Path path, const Look& look, const Matrix& toPage, bool isFilled) {
  if (path.points.size() < 2) return;
  Shape shape;
  shape.path = std::make_shared<Path>(std::move(path));
  if (isFilled) {
    shape.fill.colour = look.colour;
  } else {
    shape.line.colour = look.colour;
    shape.line.pen = {.width = look.width,
                      .cap = geometry::Cap::round,
                      .join = geometry::Join::round,
                      .dashes = dashesOf(look.lineType, toPage.meanScale())};
  }
  port_.shape(shape);
}

void Reader::drawAll(const std::vector<Entity>& entities, const Matrix& outer, const Look& block,
                     int depth) {
  for (std::size_t i = 0; i < entities.size(); ++i) {
    if (++entities_ > mostEntities) return;
    const Entity& entity = entities[i];
    const std::string_view type = entity.type;
    if (depth == 0) enterLayer(entity.text(8));
    const Look look = lookOf(entity, block);
    // Flat entities may be seen from behind.
    const bool isTurned = entity.number(230, 1) < 0 && type != "LINE" && type != "ELLIPSE";
    const Matrix toPage = isTurned ? then(Matrix::scaling(-1, 1), outer) : outer;
    const RealPoint place{entity.number(10), entity.number(20)};
    const double radius = entity.number(40);
    const auto at = [&](int x, int y) {
      return rounded(toPage.map(RealPoint{entity.number(x), entity.number(y)}));
    };
    const Matrix circle = then({radius, 0, place.x, 0, radius, place.y}, toPage);
    Path path;
    bool isFilled = false;
    if (type == "LINE") {
      path.moveTo(at(10, 20));
      path.lineTo(at(11, 21));
    } else if (type == "CIRCLE") {
      dxf::appendArc(path, circle, 0, turn, true);
      path.close();
    } else if (type == "ARC") {
      const double from = std::fmod(entity.number(50), 360) * degree;
      double to = std::fmod(entity.number(51), 360) * degree;
      if (to <= from) to += turn;
      dxf::appendArc(path, circle, from, to, true);
    } else if (type == "ELLIPSE") {
      const RealPoint axis{entity.number(11), entity.number(21)};
      const double ratio = entity.number(230, 1) < 0 ? -radius : radius;
      const double from = std::fmod(entity.number(41), turn);
      double to = std::fmod(entity.number(42, turn), turn);
      const bool isWhole = std::abs(entity.number(42, turn) - entity.number(41)) > turn - 1e-6;
      if (to <= from) to += turn;
      if (isWhole) to = from + turn;
      dxf::appendArc(
          path, then({axis.x, -axis.y * ratio, place.x, axis.y, axis.x * ratio, place.y}, toPage),
          from, to, true);
      if (isWhole) path.close();
    } else if (type == "LWPOLYLINE" || type == "POLYLINE") {
      std::vector<Vertex> corners;
      for (const Pair& pair : entity.pairs) {
        if (type == "POLYLINE") break;
        if (pair.code == 10) corners.push_back({{pair.number(), 0}, 0});
        if (corners.empty()) continue;
        if (pair.code == 20) corners.back().place.y = pair.number();
        if (pair.code == 42) corners.back().bulge = pair.number();
      }
      while (type == "POLYLINE" && i + 1 < entities.size() && entities[i + 1].type == "VERTEX") {
        const Entity& vertex = entities[++i];
        corners.push_back({{vertex.number(10), vertex.number(20)}, vertex.number(42)});
      }
      dxf::appendPolyline(path, toPage, corners, entity.whole(70) & 1);
    } else if (type == "SPLINE") {
      std::vector<double> knots;
      std::vector<RealPoint> controls;
      for (const Pair& pair : entity.pairs) {
        if (pair.code == 40) knots.push_back(pair.number());
        if (pair.code == 10) controls.push_back({pair.number(), 0});
        if (pair.code == 20 && !controls.empty()) controls.back().y = pair.number();
      }
      if (controls.empty()) continue;
      dxf::appendSpline(path, toPage, entity.whole(71), std::move(knots), std::move(controls));
      if ((entity.whole(70) & 1) != 0 || path.points.front() == path.points.back()) path.close();
    } else if (type == "SOLID" || type == "TRACE" || type == "3DFACE") {
      // The last two corners of areas stand crosswise.
      path.moveTo(at(10, 20));
      path.lineTo(at(11, 21));
      path.lineTo(type == "3DFACE" ? at(12, 22) : at(13, 23));
      path.lineTo(type == "3DFACE" ? at(13, 23) : at(12, 22));
      path.close();
      isFilled = type != "3DFACE";
    } else if (type == "POINT") {
      path.moveTo(at(10, 20));
      path.lineTo(at(10, 20));
    } else if (type == "HATCH") {
      path = hatchOf(entity, toPage);
      isFilled = entity.whole(70) == 1;
      // The lines of other hatches are not in the file: the edge tells where they would be.
      if (!isFilled) port_.lost(Loss::pattern);
    } else if (type == "TEXT" || type == "MTEXT" || type == "ATTRIB") {
      drawText(entity, toPage, look);
    } else if (type == "INSERT" || type == "DIMENSION") {
      drawBlock(entity, toPage, look, depth);
    } else if (type != "SEQEND" && type != "ATTDEF" && type != "VIEWPORT" && type != "VERTEX") {
      port_.lost(Loss::unknownObject);
    }
    show(std::move(path), look, toPage, isFilled);
  }
}

void Reader::drawBlock(const Entity& entity, const Matrix& toPage, const Look& look, int depth) {
  const auto block = file_.blocks.find(entity.text(2));
  if (block == file_.blocks.end() || depth >= deepest) return;
  const bool isDimension = entity.type == "DIMENSION";
  const int columns = isDimension ? 1 : std::clamp(entity.whole(70, 1), 1, 1000);
  const int rows = isDimension ? 1 : std::clamp(entity.whole(71, 1), 1, 1000);
  Group group;
  group.name = isDimension ? std::string() : utf8(block->first);
  for (int i = 0; i < columns * rows && entities_ <= mostEntities; ++i) {
    Matrix placed;
    if (!isDimension) {
      placed = Matrix::translation(-block->second.x, -block->second.y);
      placed = then(placed, Matrix::scaling(entity.number(41, 1), entity.number(42, 1)));
      placed = then(placed, Matrix::translation(i % columns * entity.number(44),
                                                i / columns * entity.number(45)));
      placed = then(placed, Matrix::rotation(entity.number(50)));
      placed = then(placed, Matrix::translation(entity.number(10), entity.number(20)));
    }
    port_.beginGroup(group);
    drawAll(block->second.entities, then(placed, toPage), look, depth + 1);
    port_.endGroup();
  }
}

void Reader::drawText(const Entity& entity, const Matrix& toPage, const Look& look) {
  const bool isLong = entity.type == "MTEXT";
  std::string content;
  for (const Pair& pair : entity.pairs) {
    if (pair.code == 3) content += pair.value;
  }
  content += entity.text(1);
  const double height = entity.number(40, 1) / capitalHeight;
  const double scale = toPage.meanScale();
  if (height <= 0 || scale <= 0) return;

  Text text;
  text.fill.colour = look.colour;
  text.size = height * scale;
  text.family = "sans-serif";
  const auto style = file_.textStyles.find(entity.text(7));
  if (style != file_.textStyles.end()) {
    std::string font = utf8(style->second.text(3));
    font = font.substr(0, font.find('.'));
    if (!font.empty() && font != "txt" && font != "simplex") text.family = font;
  }
  RealPoint place{entity.number(10), entity.number(20)};
  double turned = entity.number(50);
  double down = 0;
  const std::vector<std::string> lines = linesOf(utf8(content));
  const double lineHeight = height * capitalHeight * 5 / 3 * std::max(entity.number(44, 1), 0.1);
  if (isLong) {
    if (entity.has(11)) turned = std::atan2(entity.number(21), entity.number(11)) / degree;
    // Nine places of the text's box: from left to right, and from top to bottom.
    const int corner = std::clamp(entity.whole(71, 1) - 1, 0, 8);
    text.anchor = static_cast<Text::Anchor>(corner % 3);
    const double whole =
        lineHeight * static_cast<double>(lines.size() - 1) + height * capitalHeight;
    down = height * capitalHeight - whole * (corner / 3) / 2;
  } else {
    const int along = entity.whole(72), up = entity.whole(73);
    if ((along != 0 || up != 0) && along != 3 && along != 5)
      place = {entity.number(11), entity.number(21)};
    text.anchor = along == 1 || along == 4 ? Text::Anchor::middle
                  : along == 2             ? Text::Anchor::end
                                           : Text::Anchor::start;
    down = height * capitalHeight * (up == 3 ? 1 : up == 2 || along == 4 ? 0.5 : 0);
  }
  const Matrix laid =
      then(then(Matrix::rotation(turned), Matrix::translation(place.x, place.y)), toPage);
  for (const std::string& line : lines) {
    text.characters = line;
    const double stretch = isLong ? 1 : std::clamp(entity.number(41, 1), 0.01, 100.0);
    text.matrix = then({stretch / scale, 0, 0, 0, 1 / scale, -down}, laid);
    if (!line.empty()) port_.text(text);
    down += lineHeight;
  }
}

Path Reader::hatchOf(const Entity& entity, const Matrix& toPage) {
  Path path;
  std::size_t at = 0;
  const auto& pairs = entity.pairs;
  const auto next = [&](int code) {
    while (at < pairs.size() && pairs[at].code != code) ++at;
    return at < pairs.size() ? pairs[at++].number() : 0.0;
  };
  const int loops = static_cast<int>(std::clamp(next(91), 0.0, 1e5));
  for (int loop = 0; loop < loops && at < pairs.size(); ++loop) {
    const bool isPolyline = static_cast<int>(next(92)) & 2;
    if (isPolyline) {
      const bool hasBulges = next(72) != 0;
      next(73);
      const int count = static_cast<int>(std::clamp(next(93), 0.0, 1e6));
      std::vector<Vertex> corners;
      for (int i = 0; i < count && at < pairs.size(); ++i) {
        const double x = next(10), y = next(20);
        const bool bulges = hasBulges && at < pairs.size() && pairs[at].code == 42;
        corners.push_back({{x, y}, bulges ? pairs[at++].number() : 0});
      }
      dxf::appendPolyline(path, toPage, corners, true);
      continue;
    }
    const int edges = static_cast<int>(std::clamp(next(93), 0.0, 1e6));
    bool begins = true;
    const auto go = [&](RealPoint p) {
      const Point place = rounded(toPage.map(p));
      begins ? path.moveTo(place) : path.lineTo(place);
      begins = false;
    };
    for (int edge = 0; edge < edges && at < pairs.size(); ++edge) {
      const int kind = static_cast<int>(next(72));
      if (kind == 1) {
        const RealPoint from{next(10), next(20)};
        go(from);
        go({next(11), next(21)});
      } else if (kind == 2 || kind == 3) {
        const RealPoint centre{next(10), next(20)};
        RealPoint axis{1, 0};
        if (kind == 3) axis = {next(11), next(21)};
        const double radius = next(40);
        double from = std::fmod(next(50), 720) * degree, to = std::fmod(next(51), 720) * degree;
        if (next(73) == 0) from = -from, to = -to;
        const Matrix circle = kind == 2 ? Matrix{radius, 0, centre.x, 0, radius, centre.y}
                                        : Matrix{axis.x, -axis.y * radius, centre.x,
                                                 axis.y, axis.x * radius,  centre.y};
        go(circle.map(RealPoint{std::cos(from), std::sin(from)}));
        dxf::appendArc(path, then(circle, toPage), from, to, false);
      } else if (kind == 4) {
        const int order = static_cast<int>(next(94));
        next(73);
        next(74);
        const int knotCount = static_cast<int>(std::clamp(next(95), 0.0, 1e5));
        const int controlCount = static_cast<int>(std::clamp(next(96), 0.0, 1e5));
        std::vector<double> knots;
        std::vector<RealPoint> controls;
        for (int i = 0; i < knotCount && at < pairs.size(); ++i) knots.push_back(next(40));
        for (int i = 0; i < controlCount && at < pairs.size(); ++i) {
          const double x = next(10);
          controls.push_back({x, next(20)});
        }
        Path curve;
        dxf::appendSpline(curve, toPage, order, std::move(knots), std::move(controls));
        if (curve.isEmpty()) continue;
        if (begins) path.moveTo(curve.points.front());
        begins = false;
        if (path.points.back() != curve.points.front()) path.lineTo(curve.points.front());
        path.points.insert(path.points.end(), curve.points.begin() + 1, curve.points.end());
        path.types.insert(path.types.end(), curve.types.begin() + 1, curve.types.end());
      }
    }
    path.close();
  }
  return path;
}

/// Of one unit of the drawing, in ours.
double unitOf(const dxf::File& file) {
  const auto whole = [&](const char* name) {
    const auto variable = file.variables.find(name);
    return variable == file.variables.end() ? 0 : variable->second.whole(70);
  };
  constexpr double mm = unitsPerMillimetre;
  switch (whole("$INSUNITS")) {
    case 1:
      return 25.4 * mm;
    case 2:
      return 304.8 * mm;
    case 5:
      return 10 * mm;
    case 6:
      return 1000 * mm;
    case 4:
      return mm;
    default:
      return whole("$MEASUREMENT") == 0 && file.variables.contains("$MEASUREMENT") ? 25.4 * mm : mm;
  }
}

}  // namespace

Result readDxf(std::string_view bytes, Port& port) {
  const dxf::File file = dxf::File::read(bytes);
  if (file.entities.empty() && file.variables.empty()) {
    return Result::failure(loadString("import.damaged"));
  }
  // First in small, to see how large it is and where it lies.
  const double unit = unitOf(file);
  Measure measure;
  constexpr double small = 1e-3;
  Reader(file, measure).draw(Matrix::scaling(unit * small, unit * small));
  geometry::Box box = measure.box;
  if (box.isEmpty()) box = {0, 0, 210, 297};
  const RealPoint middle{(box.left + box.right) / 2 / small, (box.bottom + box.top) / 2 / small};
  const double side = std::max(box.right - box.left, box.top - box.bottom) / small;
  double scale = 1;
  while (side * scale > largestSide) scale /= 10;

  const Matrix toPage = then(Matrix::scaling(unit, unit),
                             Matrix{scale, 0, -middle.x * scale, 0, scale, -middle.y * scale});
  const double margin = side * scale / 50 + unitsPerMillimetre;
  const double width = (box.right - box.left) / small * scale + 2 * margin;
  const double height = (box.top - box.bottom) / small * scale + 2 * margin;
  port.beginPage(
      {Rect{toUnit(-width / 2), toUnit(height / 2), toUnit(width / 2), toUnit(-height / 2)}, {}});
  const bool isAll = Reader(file, port).draw(toPage);
  port.endPage();
  return isAll ? Result() : Result::failure(loadString("import.too-many"));
}

}  // namespace foreign
