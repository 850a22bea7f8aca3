#include "filters/foreign/SvgReader.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/Tiles.h"
#include "filters/foreign/svg/Gradients.h"
#include "filters/foreign/svg/Shapes.h"
#include "filters/foreign/svg/TextLines.h"
#include "filters/foreign/svg/Values.h"
#include "raster/Files.h"

namespace foreign {

namespace {

using geometry::Box;
using geometry::Path;
using svg::Element;
using svg::Style;

constexpr double unitsPerPixel = unitsPerInch / 96.0;
/// References can make a small file draw more than any computer could.
constexpr int mostElements = 3'000'000;
constexpr int deepest = 600;

std::string fromBase64(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() * 3 / 4);
  std::uint32_t bits = 0;
  int count = 0;
  for (const char c : text) {
    const int digit = c >= 'A' && c <= 'Z'   ? c - 'A'
                      : c >= 'a' && c <= 'z' ? c - 'a' + 26
                      : c >= '0' && c <= '9' ? c - '0' + 52
                      : c == '+'             ? 62
                      : c == '/'             ? 63
                                             : -1;
    if (digit < 0) continue;
    bits = bits << 6 | static_cast<std::uint32_t>(digit);
    count += 6;
    if (count >= 8) bytes += static_cast<char>(bits >> (count -= 8));
  }
  return bytes;
}

class Reader {
 public:
  Reader(const svg::Tree& tree, Port& port);

  Result read();

 private:
  void draw(const Element& element, const Style& parent, const Matrix& toPage);
  void drawChildren(const Element& element, const Style& style, const Matrix& toPage);
  void drawGroup(const Element& element, const Style& style, const Matrix& toPage);
  void drawShape(const Element& element, const Style& style, const Matrix& toPage);
  void drawUse(const Element& element, const Style& style, const Matrix& toPage);
  void drawPicture(const Element& element, const Matrix& toPage);
  void drawText(const Element& element, const Style& style, const Matrix& toPage);
  void drawMarkers(const Path& path, const Style& style, const Matrix& toPage);
  void drawPattern(const Shape& shape, const Style& style, const Matrix& toPage, const Box& box);

  Path pathOf(const Element& element, const Style& style, const Matrix& toPage) const {
    return svg::pathOf(element, style, {view_.right - view_.left, view_.top - view_.bottom},
                       toPage);
  }
  void addClip(const Element& element, const Style& parent, const Matrix& toPage, Path& clip,
               geometry::FillRule& rule);
  /// What the element as a whole is put through.
  Group groupOf(const Style& style, const Matrix& toPage);
  void fadeBy(Group& group, const Element& mask, const Matrix& toPage);

  Paint paint(const svg::PaintSource& source, double opacity, const Matrix& toPage, const Box& box);
  foreign::Line line(const Style& style, const Matrix& toPage) const;
  double measure(const Element& element, std::string_view name, const Style& style,
                 double whole) const {
    return svg::length(element.attribute(name), {whole, style.fontSize}).value_or(0);
  }

  const svg::Tree& tree_;
  Port& port_;
  Box view_;
  Matrix toPage_;
  Rect page_;
  svg::StyleSheet sheet_;
  svg::Gradients gradients_;
  int elements_ = 0;
  int depth_ = 0;
  int layers_ = 0;
};

Box viewOf(const Element& root) {
  if (const auto box = svg::viewBox(root.attribute("viewBox"))) return *box;
  const auto side = [&](std::string_view name, double usual) {
    const auto length = svg::length(root.attribute(name), {usual, 16});
    return length && *length > 0 ? *length : usual;
  };
  return {0, 0, side("width", 800), side("height", 600)};
}

Reader::Reader(const svg::Tree& tree, Port& port)
    : tree_(tree),
      port_(port),
      view_(viewOf(tree.root())),
      sheet_(tree, std::hypot(view_.right - view_.left, view_.top - view_.bottom) / std::sqrt(2)),
      gradients_(tree, sheet_, view_) {
  const Element& root = tree.root();
  const auto side = [&](std::string_view name, double usual) {
    const auto length = svg::length(root.attribute(name), {usual, 16});
    return (length && *length > 0 ? *length : usual) * unitsPerPixel;
  };
  const double width = side("width", view_.right - view_.left);
  const double height = side("height", view_.top - view_.bottom);
  page_ = Rect::between(rounded(RealPoint{-width / 2, -height / 2}),
                        rounded(RealPoint{width / 2, height / 2}));
  const Matrix upright{1, 0, -width / 2, 0, -1, height / 2};
  toPage_ = then(svg::fitted(view_, {0, 0, width, height}, root.attribute("preserveAspectRatio")),
                 upright);
}

Result Reader::read() {
  const Element& root = tree_.root();
  if (root.name != "svg") return Result::failure(loadString("import.damaged"));
  port_.beginPage({page_, {}});
  drawChildren(root, sheet_.styleOf(root, Style()), toPage_);
  port_.endPage();
  if (elements_ > mostElements) return Result::failure(loadString("import.too-many"));
  return {};
}

void Reader::drawChildren(const Element& element, const Style& style, const Matrix& toPage) {
  for (const Element* child : element.children) {
    draw(*child, style, toPage);
    if (element.name == "switch" && !child->name.empty()) break;
  }
}

void Reader::draw(const Element& element, const Style& parent, const Matrix& outer) {
  const std::string_view name = element.name;
  if (name.empty() || depth_ >= deepest || ++elements_ > mostElements) return;
  if (name == "defs" || name == "symbol" || name == "clipPath" || name == "mask" ||
      name == "marker" || name == "pattern" || name == "style" || name == "title" ||
      name == "desc" || name == "metadata" || name.ends_with("Gradient")) {
    return;
  }
  const Style style = sheet_.styleOf(element, parent);
  if (!style.isShown && element.attribute("groupmode") != "layer") return;
  if (!style.filter.empty()) port_.lost(Loss::filterEffect);
  const Matrix toPage = element.has("transform")
                            ? then(svg::transformation(element.attribute("transform")), outer)
                            : outer;
  ++depth_;
  if (name == "g" || name == "a" || name == "switch" || name == "svg") {
    drawGroup(element, style, toPage);
  } else {
    const Group group = groupOf(style, toPage);
    const bool isGroup = group.clip || group.isTransparent();
    if (isGroup) port_.beginGroup(group);
    if (name == "use") {
      drawUse(element, style, toPage);
    } else if (name == "image") {
      if (style.isVisible) drawPicture(element, toPage);
    } else if (name == "text") {
      drawText(element, style, toPage);
    } else if (name.starts_with("animate") || name == "set") {
      port_.lost(Loss::animation);
    } else if (name == "foreignObject") {
      port_.lost(Loss::unknownObject);
    } else if (style.isVisible) {
      drawShape(element, style, toPage);
    }
    if (isGroup) port_.endGroup();
  }
  --depth_;
}

void Reader::drawGroup(const Element& element, const Style& style, const Matrix& outer) {
  Matrix toPage = outer;
  if (element.name == "svg") {
    const double width = view_.right - view_.left;
    const double height = view_.top - view_.bottom;
    const double x = measure(element, "x", style, width);
    const double y = measure(element, "y", style, height);
    toPage = then(Matrix::translation(x, y), toPage);
    if (const auto box = svg::viewBox(element.attribute("viewBox"))) {
      const auto side = [&](std::string_view name, double whole) {
        return svg::length(element.attribute(name), {whole, style.fontSize}).value_or(whole);
      };
      toPage = then(svg::fitted(*box, {0, 0, side("width", width), side("height", height)},
                                element.attribute("preserveAspectRatio")),
                    toPage);
    }
  }
  const std::string_view label = element.attribute("label");
  const std::string name(label.empty() ? element.attribute("id") : label);
  Group group = groupOf(style, toPage);
  group.name = name;
  // Layers lie side by side; those within others are groups.
  if (element.attribute("groupmode") == "layer" && layers_ == 0) {
    ++layers_;
    port_.beginLayer({name, style.isShown, style.isShown});
    const bool isGroup = group.clip || group.isTransparent();
    if (isGroup) port_.beginGroup(group);
    drawChildren(element, style, toPage);
    if (isGroup) port_.endGroup();
    port_.endLayer();
    --layers_;
    return;
  }
  if (!style.isShown) return;
  const bool isGroup =
      group.clip || group.isTransparent() || (element.name == "g" && element.children.size() > 1);
  if (isGroup) port_.beginGroup(group);
  drawChildren(element, style, toPage);
  if (isGroup) port_.endGroup();
}

Group Reader::groupOf(const Style& style, const Matrix& toPage) {
  Group group;
  group.opacity = style.opacity;
  group.mergeMode = style.mergeMode;
  if (!style.clip.empty()) {
    if (const Element* clip = tree_.find(style.clip)) {
      auto path = std::make_shared<Path>();
      if (clip->attribute("clipPathUnits") == "objectBoundingBox") {
        port_.lost(Loss::mask);
      } else {
        addClip(*clip, Style(), toPage, *path, group.clipRule);
        group.clip = std::move(path);
      }
    }
  }
  const Element* mask = style.mask.empty() ? nullptr : tree_.find(style.mask);
  if (mask) fadeBy(group, *mask, toPage);
  return group;
}

void Reader::addClip(const Element& element, const Style& parent, const Matrix& outer, Path& clip,
                     geometry::FillRule& rule) {
  if (depth_ >= deepest || ++elements_ > mostElements) return;
  ++depth_;
  const Style style = sheet_.styleOf(element, parent);
  const Matrix toPage = then(svg::transformation(element.attribute("transform")), outer);
  if (element.name == "use") {
    const Element* target = tree_.find(element.attribute("href"));
    const Matrix moved =
        then(Matrix::translation(measure(element, "x", style, 0), measure(element, "y", style, 0)),
             toPage);
    if (target) addClip(*target, style, moved, clip, rule);
  } else if (element.name == "clipPath") {
    for (const Element* child : element.children) addClip(*child, style, toPage, clip, rule);
  } else {
    clip.append(pathOf(element, style, toPage));
    rule = style.clipRule;
  }
  --depth_;
}

/// A mask that is one area makes what it covers as visible as it is bright.
void Reader::fadeBy(Group& group, const Element& mask, const Matrix& toPage) {
  if (mask.children.size() != 1) return port_.lost(Loss::mask);
  const Element& area = *mask.children.front();
  const Style style = sheet_.styleOf(area, sheet_.styleOf(mask, Style()));
  const Matrix areaToPage = then(svg::transformation(area.attribute("transform")), toPage);
  const Path path = pathOf(area, style, {1000, 0, 0, 0, 1000, 0});
  Box box(path.pointBox());
  box = {box.left / 1000, box.bottom / 1000, box.right / 1000, box.top / 1000};
  const Paint fill = paint(style.fill, style.fillOpacity * style.opacity, areaToPage, box);
  const auto brightness = [](const colour::Colour& colour) {
    const colour::Rgb c = colour::Conversion::plain()->rgb(colour);
    return (2126 * c.red + 7152 * c.green + 722 * c.blue) / 2550000.0;
  };
  if (path.isEmpty() || fill.isNone()) {
    port_.lost(Loss::mask);
  } else if (fill.gradient) {
    auto fading = std::make_shared<Gradient>(*fill.gradient);
    for (Stop& stop : fading->stops) {
      stop.opacity *= brightness(stop.colour) * fill.opacity;
      stop.colour = colour::Colour::black();
    }
    group.fading = std::move(fading);
  } else {
    group.opacity *= brightness(fill.colour) * fill.opacity;
  }
}

Paint Reader::paint(const svg::PaintSource& source, double opacity, const Matrix& toPage,
                    const Box& box) {
  Paint paint;
  paint.colour = source.colour;
  paint.opacity = opacity;
  if (source.reference.empty()) return paint;
  paint.gradient = gradients_.find(source.reference, toPage, box);
  if (paint.gradient && paint.gradient->stops.size() == 1) {
    const Stop stop = paint.gradient->stops.front();
    paint = {.colour = stop.colour, .opacity = opacity * stop.opacity};
  }
  return paint;
}

foreign::Line Reader::line(const Style& style, const Matrix& toPage) const {
  foreign::Line line;
  if (style.stroke.colour.isNone() && style.stroke.reference.empty()) return line;
  if (style.strokeWidth <= 0) return line;
  const double scale = toPage.meanScale();
  line.colour = style.stroke.colour;
  line.opacity = style.strokeOpacity;
  line.pen.width = style.strokeWidth * scale;
  line.pen.cap = style.cap;
  line.pen.join = style.join;
  line.pen.sharpestMitre = 2 * std::asin(1 / style.mitreLimit) * 180 / std::numbers::pi;
  for (const double dash : style.dashes) line.pen.dashes.push_back(dash * scale);
  line.pen.dashOffset = line.pen.dashes.empty() ? 0 : style.dashOffset * scale;
  return line;
}

void Reader::drawShape(const Element& element, const Style& style, const Matrix& toPage) {
  auto path = std::make_shared<Path>(pathOf(element, style, toPage));
  if (path->points.size() < 2) return;
  Box box;
  if (!style.fill.reference.empty() || !style.stroke.reference.empty()) {
    const Matrix back = toPage.inverted();
    for (const geometry::SegmentPlace place : geometry::segmentsOf(*path)) {
      box.include(place.segment().mapped(back).box());
    }
  }
  Shape shape;
  shape.rule = style.fillRule;
  shape.fill = paint(style.fill, style.fillOpacity, toPage, box);
  shape.line = line(style, toPage);
  if (!style.stroke.reference.empty() && shape.line.pen.width > 0) {
    Shape ink;
    ink.rule = geometry::FillRule::nonZero;
    ink.fill = paint(style.stroke, style.strokeOpacity, toPage, box);
    if (ink.fill.gradient) {
      // Outlines have one colour, but areas can have gradients.
      shape.path = path;
      shape.line = {};
      if (!shape.fill.isNone()) port_.shape(shape);
      ink.path = std::make_shared<Path>(geometry::stroke(*path, line(style, toPage).pen));
      port_.shape(ink);
      return;
    }
    shape.line.colour = ink.fill.colour;
    shape.line.opacity = ink.fill.opacity;
  }
  shape.path = path;
  if (!style.fill.reference.empty() && !shape.fill.gradient) drawPattern(shape, style, toPage, box);
  if (!shape.fill.isNone() || !shape.line.isNone()) port_.shape(shape);
  if (!(style.startMarker.empty() && style.middleMarker.empty() && style.endMarker.empty()) &&
      element.name != "rect" && element.name != "circle" && element.name != "ellipse") {
    drawMarkers(*path, style, toPage);
  }
}

/// Fills the shape with a drawing that is repeated; its line is left for afterwards.
void Reader::drawPattern(const Shape& shape, const Style& style, const Matrix& toPage,
                         const Box& box) {
  const Element* pattern = tree_.find(style.fill.reference);
  if (!pattern || pattern->name != "pattern" || depth_ >= deepest) return;
  const Element* source = tree_.withChild(*pattern, "");
  if (!source) return;
  const bool isInBox = tree_.inherited(*pattern, "patternUnits") != "userSpaceOnUse";
  const RealPoint whole =
      isInBox ? RealPoint{1, 1} : RealPoint{view_.right - view_.left, view_.top - view_.bottom};
  const auto measure = [&](std::string_view name, double whole) {
    return svg::length(tree_.inherited(*pattern, name), {whole, style.fontSize}).value_or(0);
  };
  RealPoint place{measure("x", whole.x), measure("y", whole.y)};
  RealPoint size{measure("width", whole.x), measure("height", whole.y)};
  const RealPoint boxSize{box.right - box.left, box.top - box.bottom};
  if (isInBox) {
    place = {box.left + place.x * boxSize.x, box.bottom + place.y * boxSize.y};
    size = {size.x * boxSize.x, size.y * boxSize.y};
  }
  // What is drawn in a tile has the coordinates of the shape, unless it says otherwise.
  Matrix inTile = Matrix::translation(-place.x, -place.y);
  if (const auto view = svg::viewBox(tree_.inherited(*pattern, "viewBox"))) {
    inTile = svg::fitted(*view, {0, 0, size.x, size.y},
                         tree_.inherited(*pattern, "preserveAspectRatio"));
  } else if (tree_.inherited(*pattern, "patternContentUnits") == "objectBoundingBox") {
    inTile = Matrix::scaling(boxSize.x, boxSize.y);
  }
  const Matrix laid = then(then(Matrix::translation(place.x, place.y),
                                svg::transformation(tree_.inherited(*pattern, "patternTransform"))),
                           toPage);
  Group group;
  group.clip = shape.path;
  group.clipRule = shape.rule;
  group.opacity = style.fillOpacity;
  port_.beginGroup(group);
  ++depth_;
  const Style own = sheet_.styleOf(*source, Style());
  const bool isDrawn =
      forEachTile(Box(shape.path->pointBox()), size, laid,
                  [&](const Matrix& tile) { drawChildren(*source, own, then(inTile, tile)); });
  --depth_;
  port_.endGroup();
  if (!isDrawn) port_.lost(Loss::pattern);
}

/// Arrowheads and the like: drawings at the nodes of a path, turned along it.
void Reader::drawMarkers(const Path& path, const Style& style, const Matrix& toPage) {
  std::vector<geometry::Segment> segments;
  for (const geometry::SegmentPlace place : geometry::segmentsOf(path)) {
    segments.push_back(place.segment());
  }
  if (segments.empty()) return;
  const double scale = toPage.meanScale();
  const auto put = [&](std::string_view name, RealPoint place, RealPoint direction, bool isStart) {
    const Element* marker = name.empty() ? nullptr : tree_.find(name);
    if (!marker || marker->name != "marker") return;
    const Style own = sheet_.styleOf(*marker, Style());
    const std::string_view orient = marker->attribute("orient");
    double degrees = svg::Scanner(orient).number().value_or(0);
    if (orient.starts_with("auto")) {
      if (orient == "auto-start-reverse" && isStart) direction = direction * -1;
      // The page has y upwards, the marker downwards.
      degrees = -std::atan2(direction.y, direction.x) * 180 / std::numbers::pi;
    }
    const auto side = [&](std::string_view name) {
      return svg::length(marker->attribute(name), {3, 16}).value_or(3);
    };
    const double size =
        marker->attribute("markerUnits") == "userSpaceOnUse" ? 1 : style.strokeWidth;
    Matrix laid;
    if (const auto box = svg::viewBox(marker->attribute("viewBox"))) {
      laid = svg::fitted(*box, {0, 0, side("markerWidth"), side("markerHeight")}, "");
    }
    const RealPoint origin =
        laid.map(RealPoint{measure(*marker, "refX", own, 0), measure(*marker, "refY", own, 0)});
    laid = then(laid, Matrix::translation(-origin.x, -origin.y));
    laid = then(laid, Matrix::scaling(size * scale, size * scale));
    laid = then(laid, Matrix::rotation(degrees));
    laid = then(laid, {1, 0, place.x, 0, -1, place.y});
    ++depth_;
    if (depth_ < deepest) drawChildren(*marker, own, laid);
    --depth_;
  };
  put(style.startMarker, segments.front().start, segments.front().tangent(0), true);
  for (std::size_t i = 1; i < segments.size() && !style.middleMarker.empty(); ++i) {
    put(style.middleMarker, segments[i].start, segments[i - 1].tangent(1) + segments[i].tangent(0),
        false);
  }
  put(style.endMarker, segments.back().end, segments.back().tangent(1), false);
}

void Reader::drawUse(const Element& element, const Style& style, const Matrix& outer) {
  const std::string_view address = element.attribute("href");
  if (!address.starts_with('#')) return port_.lost(Loss::linkedFile);
  const Element* target = tree_.find(address);
  if (!target) return;
  const double width = view_.right - view_.left;
  const double height = view_.top - view_.bottom;
  const Matrix toPage = then(Matrix::translation(measure(element, "x", style, width),
                                                 measure(element, "y", style, height)),
                             outer);
  if (target->name != "symbol") return draw(*target, style, toPage);
  Matrix laid = toPage;
  if (const auto box = svg::viewBox(target->attribute("viewBox"))) {
    const auto side = [&](std::string_view name, double usual) {
      return svg::length(element.attribute(name), {usual, 16}).value_or(usual);
    };
    laid = then(svg::fitted(*box, {0, 0, side("width", width), side("height", height)},
                            target->attribute("preserveAspectRatio")),
                toPage);
  }
  drawChildren(*target, sheet_.styleOf(*target, style), laid);
}

void Reader::drawPicture(const Element& element, const Matrix& toPage) {
  const std::string_view address = element.attribute("href");
  const std::size_t comma = address.find(',');
  if (!address.starts_with("data:") || comma == std::string_view::npos) {
    return port_.lost(Loss::linkedFile);
  }
  const auto image = raster::read(fromBase64(address.substr(comma + 1)));
  if (!image) return port_.lost(Loss::damagedPicture);
  const double width = (*image)->width(), height = (*image)->height();
  const Style style;
  const auto side = [&](std::string_view name, double whole, double usual) {
    return svg::length(element.attribute(name), {whole, 16}).value_or(usual);
  };
  const double x = measure(element, "x", style, view_.right - view_.left);
  const double y = measure(element, "y", style, view_.top - view_.bottom);
  const Box area(x, y, x + side("width", view_.right - view_.left, width),
                 y + side("height", view_.top - view_.bottom, height));
  const Matrix laid =
      svg::fitted({0, 0, width, height}, area, element.attribute("preserveAspectRatio"));
  port_.picture({*image, then(then(Matrix{width, 0, 0, 0, -height, height}, laid), toPage)});
}

void Reader::drawText(const Element& element, const Style& style, const Matrix& toPage) {
  const double scale = toPage.meanScale();
  if (scale <= 0) return;
  const RealPoint view{view_.right - view_.left, view_.top - view_.bottom};
  for (const svg::TextLine& line : svg::linesOf(element, style, view, sheet_)) {
    bool isFirst = true;
    for (const svg::TextLine::Run& run : line.runs) {
      Text text;
      text.characters = run.characters;
      text.family = run.style.family;
      text.style = run.style.font;
      text.size = run.style.fontSize * scale;
      text.width = run.width * scale;
      text.anchor = line.runs.front().style.anchor;
      text.continuesLine = !isFirst;
      // Letters stand upright, and are as large as the size says.
      text.matrix = then(Matrix{1 / scale, 0, line.place.x, 0, -1 / scale, line.place.y}, toPage);
      const Box box(line.place.x, line.place.y - run.style.fontSize,
                    line.place.x + run.style.fontSize * 5, line.place.y);
      text.fill = paint(run.style.fill, run.style.fillOpacity, toPage, box);
      text.line = this->line(run.style, toPage);
      if (!text.fill.isNone() || !text.line.isNone()) port_.text(text);
      isFirst = false;
    }
  }
}

}  // namespace

Result readSvg(std::string_view file, Port& port) {
  const auto tree = svg::Tree::read(file);
  if (!tree) return tree.result();
  return Reader(**tree, port).read();
}

}  // namespace foreign
