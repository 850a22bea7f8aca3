#include "filters/foreign/DxfWriter.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>
#include <span>
#include <unordered_map>
#include <utility>

#include "base/Text.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/ReadingOrder.h"
#include "filters/foreign/dxf/Arcs.h"
#include "filters/foreign/dxf/Colours.h"
#include "filters/foreign/dxf/Texts.h"
#include "geometry/Areas.h"
#include "geometry/Flatten.h"
#include "geometry/Subpaths.h"

namespace foreign {

namespace {

/// How far the edges of fills may lie from their curves.
constexpr double tolerance = unitsPerMillimetre / 100.0;

/// Pairs of codes and values.
class Pairs {
 public:
  /// Of what lies on the page, in lengths of the drawing; a thing may be larger than it is drawn.
  explicit Pairs(double millimetre = unitsPerMillimetre) : millimetre_(millimetre) {}

  Pairs& add(int code, std::string_view value) {
    text_ += std::to_string(code);
    text_ += '\n';
    text_ += value;
    text_ += '\n';
    return *this;
  }
  Pairs& add(int code, int value) { return add(code, std::to_string(value)); }
  Pairs& add(int code, double value, int decimals = 6) {
    char digits[400];
    if (!std::isfinite(value)) value = 0;
    char* end =
        std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, decimals).ptr;
    while (end[-1] == '0' && end[-2] != '.') --end;
    return add(code, std::string_view(digits, static_cast<std::size_t>(end - digits)));
  }
  /// A place on the page; the codes of x and y are ten apart.
  Pairs& place(int code, RealPoint p) { return length(code, p.x).length(code + 10, p.y); }
  Pairs& length(int code, double length) { return add(code, length / millimetre_); }
  /// With a height, which is always 0.
  Pairs& place3(int code, RealPoint p) { return place(code, p).add(code + 20, 0.0); }

  const std::string& text() const { return text_; }
  std::string& text() { return text_; }

 private:
  double millimetre_;
  std::string text_;
};

/// Names of layers and line types may not have these signs.
std::string nameOf(std::string_view name) {
  std::string result;
  for (const char c : name) {
    const bool isForbidden = std::string_view("<>/\\\":;?*|=`,").find(c) != std::string_view::npos;
    result += isForbidden || static_cast<unsigned char>(c) < ' ' ? '_' : c;
  }
  return result.empty() ? "0" : result;
}

/// A caret alone begins a code. Few fonts have the sign for diameters, in whose place programs show
/// a box, which means a square; but they know it in all fonts by a code.
std::string coded(std::string words) {
  constexpr std::pair<std::string_view, std::string_view> codes[] = {{"^", "^ "}, {"⌀", "%%c"}};
  for (const auto& [sign, code] : codes) {
    for (std::size_t at = 0; (at = words.find(sign, at)) != words.npos; at += code.size())
      words.replace(at, sign.size(), code);
  }
  return words;
}

/// Words in which a backslash and braces have a meaning, and which may have several lines.
std::string formatted(std::string_view words) {
  std::string result;
  for (const char c : words) {
    if (c == '\n' || c == '\v') {
      result += "\\P";
      continue;
    }
    if (c == '\\' || c == '{' || c == '}') result += '\\';
    result += static_cast<unsigned char>(c) < ' ' ? ' ' : c;
  }
  return coded(std::move(result));
}

/// Whether a full turn to the left meets three ways in this order.
bool isLeftTurn(RealPoint first, RealPoint second, RealPoint third) {
  return (cross(first, second) > 0) + (cross(second, third) > 0) + (cross(third, first) > 0) >= 2;
}

/// Only these widths, in hundredths of a millimetre, are known.
int lineWeight(double width) {
  constexpr int known[] = {0,  5,  9,  13, 15, 18,  20,  25,  30,  35,  40,  50,
                           53, 60, 70, 80, 90, 100, 106, 120, 140, 158, 200, 211};
  const double wanted = width * 100 / unitsPerMillimetre;
  return *std::ranges::min_element(known, {}, [&](int each) { return std::abs(each - wanted); });
}

/// What is a little wider than the widest of them is still seen as such.
constexpr double widestLine = 2.5 * unitsPerMillimetre;

struct UsualLineType {
  const char* name;
  /// Of its dashes and gaps together, in millimetres.
  double length;
};

/// By the dashes after the first one, which are dots where they are shorter than their gaps.
UsualLineType usualLineType(const std::vector<double>& dashes) {
  const auto isDot = [&](std::size_t dash) { return dashes[2 * dash] < dashes[2 * dash + 1] / 2; };
  switch (dashes.size() / 2) {
    case 0:
    case 1:
      if (dashes.size() > 1 && isDot(0)) return {"DOT", 6.35};
      return {"DASHED", 19.05};
    case 2:
      if (isDot(1)) return {"DASHDOT", 25.4};
      return {"CENTER", 50.8};
    default:
      if (isDot(1) || !isDot(2)) return {"DIVIDE", 31.75};
      return {"BORDER", 44.45};
  }
}

/// Drawings keep dashes as small multiples of one length, which may change them a little.
bool areAlike(const std::vector<double>& dashes, const std::vector<double>& others) {
  const double most = std::accumulate(dashes.begin(), dashes.end(), 0.0) / 100;
  return std::ranges::equal(dashes, others,
                            [&](double a, double b) { return std::abs(a - b) <= most; });
}

/// By names, which may not differ by capitals alone: up to where numbers behind them are taken.
using LastNumbers = std::map<std::string, int>;

std::string freeName(LastNumbers& lastNumbers, const std::string& name) {
  const auto [known, isNew] = lastNumbers.try_emplace(toLower(name), 1);
  if (isNew) return name;
  std::string free;
  do {
    free = name + '_' + std::to_string(++known->second);
  } while (!lastNumbers.try_emplace(toLower(free), 1).second);
  return free;
}

class DxfWriter : public Writer {
 public:
  explicit DxfWriter(const DxfOptions& options)
      : options_(options), millimetre_(unitsPerMillimetre / options.worldScale) {}

  void beginPage(const Page& page) override {
    if (++pages_ > 1) return;
    const Point zero = options_.zero.value_or(Point{page.area.left, page.area.bottom});
    toSheet_ = Matrix::translation(-double(zero.x), -double(zero.y));
  }
  void beginLayer(const Layer& layer) override {
    std::string& name = layerNames_[layer.name];
    if (name.empty()) {
      name = freeName(lastLayers_, nameOf(layer.name));
      layers_.emplace(name, layer).first->second.lineType = lineTypeOf(layer);
    }
    layer_ = name;
  }
  void endLayer() override { layer_ = "0"; }
  void beginGroup(const Group& group) override;
  void endGroup() override;
  void shape(const Shape& shape) override;
  void picture(const Picture&) override {}
  void text(const Text& text) override;
  void add(Text text);
  Result finish(const Sink& sink) override;

 private:
  /// What a dimension looks like, which programs draw anew when they change it; or a group that has
  /// a name, and stays one object there.
  struct Block {
    std::string name;
    std::string number;
    Pairs entities;
  };

  bool isClipped() const {
    return std::ranges::any_of(groups_, [](const Group& group) { return group.clip != nullptr; });
  }
  /// Whether the last group becomes a block.
  bool isBlock() const;
  void writeDimension(const Dimension& dimension, const Block& block);

  /// An entity with its number, layer and colour.
  Pairs& begin(const char* type, const colour::Colour& colour);
  /// One colour for a fill; of gradients the one between their ends.
  colour::Colour plain(const Paint& fill) const {
    if (!fill.gradient || fill.gradient->stops.empty()) return fill.colour;
    const auto& stops = fill.gradient->stops;
    return options_.colours->mix(stops.front().colour, stops.back().colour, 50);
  }
  /// The format has no clips: what they hide is cut off. The path comes out on the sheet.
  geometry::Path seenOf(geometry::Path path);
  /// Both as one, where other programs find the signs themselves that a font lacks.
  std::optional<Text> joinedWithLast(const Text& text) const;
  /// Whether it is the next line of a text that one entity holds.
  bool goesOnBelow(const Text& text) const;
  void writeLine(const Text& text);
  void writeLines(const std::vector<Text>& lines);
  /// In how far the drawing reaches.
  void includeRoomOf(const Text& text);
  const std::string& styleOf(const Text& text);
  void drawLines(const geometry::Path& path, const Line& line);
  static void drawSpline(std::span<const geometry::Segment> segments, Pairs& entity);
  void fill(const geometry::Path& path, const colour::Colour& colour);
  std::string lineType(const std::vector<double>& dashes);
  /// Under the name that the layer has for it, if no other one has that.
  std::string lineTypeOf(const Layer& layer);
  std::string handle() {
    char digits[16];
    return {digits, std::to_chars(digits, std::end(digits), ++handles_, 16).ptr};
  }
  std::string tables();
  static constexpr int usualDecimals = 2;
  /// What dimensions look like: calls `see(const char* variable, int code, value)`.
  void forEachOfDimensions(const auto& see) const {
    see("$DIMSCALE", 40, options_.worldScale);
    see("$DIMASZ", 41, 3.0);
    see("$DIMEXO", 42, 1.0);
    see("$DIMEXE", 44, 1.5);
    see("$DIMTXT", 140, dimensionLetters_);
    see("$DIMGAP", 147, 0.9);
    see("$DIMTIH", 73, 0);
    see("$DIMTOH", 74, 0);
    see("$DIMTAD", 77, 1);
    see("$DIMZIN", 78, 8);
    see("$DIMDEC", 271, usualDecimals);
  }

  DxfOptions options_;
  /// One of the thing, as long as it is on the page.
  double millimetre_;
  Pairs entities_{millimetre_};
  /// What the entities belong to: the drawing, or a block.
  std::string owner_ = "1F";
  std::vector<Block> blocks_;
  /// Groups of one name that differ by their place alone share a block.
  struct Like {
    std::string block;
    RealPoint base;
  };
  std::unordered_map<std::string, Like> likes_;
  LastNumbers lastBlocks_;
  /// What the blocks that are being written interrupt.
  std::vector<Block> before_;
  std::vector<Group> groups_;
  /// Of the last text: the height of its capitals on the sheet.
  double letterHeight_ = 0;
  /// Of the last dimension, on paper and in millimetres.
  double dimensionLetters_ = 3.5;
  /// It may go on with signs that its font lacks, or begin with them.
  struct Written {
    /// Below each other.
    std::vector<Text> lines;
    std::string layer;
    std::size_t begin = 0;
    std::size_t end = 0;
  };
  std::optional<Written> lastText_;
  geometry::Box painted_;
  std::map<std::string, Layer> layers_;
  /// What those of the drawing are called in the file.
  std::map<std::string, std::string> layerNames_;
  LastNumbers lastLayers_;
  struct LineType {
    std::string name;
    std::vector<double> dashes;
  };
  std::vector<LineType> lineTypes_;
  std::map<std::vector<double>, std::string> namesOfDashes_;
  /// By their family, and the flags for bold and italic.
  std::map<std::pair<std::string, int>, std::string> styles_;
  std::string layer_ = "0";
  Matrix toSheet_;
  int pages_ = 0;
  unsigned handles_ = 0x100;
};

Pairs& DxfWriter::begin(const char* type, const colour::Colour& colour) {
  const colour::Rgb c = options_.colours->rgb(colour);
  entities_.add(0, type).add(5, handle()).add(330, owner_).add(100, "AcDbEntity").add(8, layer_);
  const auto layer = layers_.find(layer_);
  if (layer != layers_.end() && options_.colours->rgb(layer->second.colour) == c) return entities_;
  // Black is the colour that shows on any screen.
  const bool isBlack = c == colour::Rgb{};
  entities_.add(62, isBlack ? 7 : dxf::nearest(c));
  // Some programs take pure white for the same, and draw it black on paper.
  constexpr int white = 0xFFFFFF, nearlyWhite = 0xFEFEFE;
  const int rgb = c.red << 16 | c.green << 8 | c.blue;
  if (!isBlack) entities_.add(420, rgb == white ? nearlyWhite : rgb);
  return entities_;
}

std::string DxfWriter::lineTypeOf(const Layer& layer) {
  if (layer.dashes.empty()) return "Continuous";
  const std::string name = nameOf(layer.lineType);
  const auto known = std::ranges::find_if(
      lineTypes_, [&](const LineType& type) { return equalsIgnoringCase(type.name, name); });
  if (known != lineTypes_.end())
    return known->dashes == layer.dashes ? known->name : lineType(layer.dashes);
  lineTypes_.push_back({name, layer.dashes});
  return name;
}

std::string DxfWriter::lineType(const std::vector<double>& dashes) {
  if (dashes.empty()) return "Continuous";
  std::string& name = namesOfDashes_[dashes];
  if (!name.empty()) return name;
  // Some programs know line types only by the usual names, whatever the file says about them: the
  // name of the nearest size that is free.
  const UsualLineType usual = usualLineType(dashes);
  const double length = std::accumulate(dashes.begin(), dashes.end(), 0.0) / millimetre_;
  UsualLineType sizes[] = {{"TINY", 0.17}, {"2", 0.5}, {"", 1}, {"X2", 2}};
  std::ranges::sort(sizes, {}, [&](const UsualLineType& size) {
    return std::abs(std::log(length / (usual.length * size.length)));
  });
  for (const UsualLineType& size : sizes) {
    const std::string sized = std::string(usual.name) + size.name;
    const auto isIt = [&](const LineType& type) { return equalsIgnoringCase(type.name, sized); };
    if (name.empty() && std::ranges::none_of(lineTypes_, isIt)) name = sized;
  }
  if (name.empty()) name = "DASHES" + std::to_string(lineTypes_.size());
  lineTypes_.push_back({name, dashes});
  return name;
}

void DxfWriter::drawLines(const geometry::Path& path, const Line& line) {
  const auto layer = layers_.find(layer_);
  const bool isAsLayer = layer != layers_.end() && areAlike(line.pen.dashes, layer->second.dashes);
  const auto look = [&](const char* type) -> Pairs& {
    Pairs& entity = begin(type, line.colour);
    if (!isAsLayer) entity.add(6, lineType(line.pen.dashes));
    return entity.add(370, lineWeight(line.pen.width));
  };
  for (const geometry::Subpath& subpath : geometry::subpathsOf(path)) {
    const geometry::Path part = geometry::extracted(path, subpath);
    std::vector<geometry::Segment> segments;
    for (const geometry::SegmentPlace place : geometry::segmentsOf(part)) {
      const geometry::Segment segment = place.segment();
      // A slot has sides without length, at which cutters would halt; but a dot is drawn.
      const bool isPoint = segment.isLine && segment.start == segment.end;
      if (!isPoint || (segments.empty() && place.endsSubpath())) segments.push_back(segment);
    }
    if (segments.empty()) continue;
    const std::optional<dxf::Arc> arc = dxf::arcOf(segments);
    const bool isWhole = arc && std::abs(arc->sweep) > 2 * std::numbers::pi - 0.01;
    const std::vector<double> bulges = dxf::bulgesOf(segments);
    if (arc && (isWhole || !subpath.closed)) {
      look(isWhole ? "CIRCLE" : "ARC")
          .add(100, "AcDbCircle")
          .place3(10, arc->centre)
          .length(40, arc->radius);
      if (isWhole) continue;
      // They always run to the left.
      const double to = arc->from + arc->sweep;
      const auto degrees = [](double angle) {
        const double turned = std::fmod(angle * 180 / std::numbers::pi, 360);
        return turned < 0 ? turned + 360 : turned;
      };
      entities_.add(100, "AcDbArc")
          .add(50, degrees(arc->sweep > 0 ? arc->from : to))
          .add(51, degrees(arc->sweep > 0 ? to : arc->from));
    } else if (!bulges.empty()) {
      look("LWPOLYLINE")
          .add(100, "AcDbPolyline")
          .add(90, static_cast<int>(segments.size() + !subpath.closed))
          .add(70, subpath.closed ? 1 : 0);
      for (std::size_t i = 0; i < segments.size(); ++i) {
        entities_.place(10, segments[i].start);
        if (bulges[i] != 0) entities_.add(42, bulges[i]);
      }
      if (!subpath.closed) entities_.place(10, segments.back().end);
    } else if (const auto ellipse = subpath.closed ? dxf::ellipseOf(segments) : std::nullopt) {
      const Axes axes = Axes::of(*ellipse);
      const RealPoint longer = Matrix::rotation(axes.degrees).mapVector({axes.longer, 0});
      look("ELLIPSE")
          .add(100, "AcDbEllipse")
          .place3(10, {ellipse->c, ellipse->f})
          .place3(11, longer)
          .add(40, axes.shorter / axes.longer)
          .add(41, 0.0)
          .add(42, 2 * std::numbers::pi);
    } else {
      drawSpline(segments, look("SPLINE"));
    }
  }
}

void DxfWriter::drawSpline(std::span<const geometry::Segment> segments, Pairs& entity) {
  const int curves = static_cast<int>(segments.size());
  entity.add(100, "AcDbSpline")
      .add(70, 8)
      .add(71, 3)
      .add(72, 3 * curves + 5)
      .add(73, 3 * curves + 1)
      .add(74, 0);
  for (int i = 0; i <= curves; ++i) {
    for (int k = 0; k < (i == 0 || i == curves ? 4 : 3); ++k) entity.add(40, double(i));
  }
  entity.place3(10, segments.front().start);
  for (const geometry::Segment& segment : segments) {
    for (const RealPoint control : {segment.control1, segment.control2, segment.end})
      entity.place3(10, control);
  }
}

void DxfWriter::fill(const geometry::Path& path, const colour::Colour& colour) {
  geometry::Polylines lines;
  geometry::flatten(path, {}, tolerance, lines);
  std::size_t loops = 0;
  for (std::size_t i = 0; i < lines.size(); ++i) loops += lines[i].size() > 2;
  if (loops == 0) return;
  begin("HATCH", colour)
      .add(100, "AcDbHatch")
      .place3(10, {})
      .add(210, 0.0)
      .add(220, 0.0)
      .add(230, 1.0)
      .add(2, "SOLID")
      .add(70, 1)
      .add(71, 0)
      .add(91, static_cast<int>(loops));
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto line = lines[i];
    if (line.size() < 3) continue;
    const std::size_t count = line.size() - (line.front() == line.back() ? 1 : 0);
    entities_.add(92, 3).add(72, 0).add(73, 1).add(93, static_cast<int>(count));
    for (std::size_t k = 0; k < count; ++k) entities_.place(10, line[k]);
    entities_.add(97, 0);
  }
  entities_.add(75, 0).add(76, 1).add(98, 0);
}

geometry::Path DxfWriter::seenOf(geometry::Path path) {
  for (const Group& group : groups_) {
    if (group.clip && !path.isEmpty())
      path = geometry::intersect(path, *group.clip, group.clipRule);
  }
  path.transform(toSheet_);
  painted_.include(geometry::Box(path.pointBox()));
  return path;
}

void DxfWriter::shape(const Shape& shape) {
  if (pages_ > 1 || !shape.path || shape.path->isEmpty()) return;
  geometry::Path path = *shape.path;
  path.transform(shape.matrix);
  if (!shape.fill.isNone()) fill(seenOf(path), plain(shape.fill));
  if (shape.line.isNone()) return;
  Line line = shape.line;
  // No line is as wide there: the roads of a map would lose their edges.
  if (line.pen.width > widestLine)
    return fill(
        seenOf(geometry::cleaned(geometry::stroke(path, line.pen), geometry::FillRule::nonZero)),
        line.colour);
  if (isClipped()) {
    // The edge of a clip must neither become a part of the line nor move its dashes.
    if (!line.pen.dashes.empty())
      path = geometry::dashed(path, std::exchange(line.pen.dashes, {}), line.pen.dashOffset);
    for (geometry::NodeType& type : path.types) type.setClosed(false);
  }
  drawLines(seenOf(std::move(path)), line);
}

std::optional<Text> DxfWriter::joinedWithLast(const Text& text) const {
  if (!lastText_ || lastText_->end != entities_.text().size() || lastText_->layer != layer_)
    return std::nullopt;
  const Text& last = lastText_->lines.back();
  const Matrix &m = last.matrix, &n = text.matrix;
  if (!last.face || !text.face || !m.isInvertible() || m.a != n.a || m.b != n.b || m.d != n.d ||
      m.e != n.e || last.size != text.size || plain(last.fill) != plain(text.fill))
    return std::nullopt;
  const RealPoint gap = m.inverted().map(RealPoint{n.c, n.f}) - RealPoint{last.width, 0};
  if (length(gap) > 0.02 * text.size) return std::nullopt;
  // Another font stands in for signs that the text's own lacks.
  const auto standsIn = [](const Text& other, const Text& main) {
    return std::ranges::none_of(toUtf32(other.characters), [&](char32_t sign) {
      return sign != U' ' && main.face->has(sign);
    });
  };
  const bool mayStay = standsIn(text, last);
  if (text.face != last.face && !mayStay && !standsIn(last, text)) return std::nullopt;
  // Where both lack the other's signs, the font of a far script or of signs alone has no figures.
  const bool isMain = !mayStay || (standsIn(last, text) && text.face->has(U'0'));
  const Text& main = isMain ? text : last;
  Text joined = last;
  joined.characters += text.characters;
  joined.width += text.width;
  joined.family = main.family;
  joined.style = main.style;
  joined.face = main.face;
  return joined;
}

/// How high its capitals are, in parts of its size.
double capitalsOf(const Text& text) {
  const int ofFont = text.face ? text.face->metrics().capitalHeight : 0;
  return ofFont > 0 ? double(ofFont) / fonts::em : dxf::capitalHeight;
}

double startOf(const Text& text) {
  return text.letters.empty() ? 0 : text.letters.front().x;
}

/// From baseline to baseline.
double stepBetween(const Text& upper, const Text& lower) {
  return -upper.matrix.inverted().map(RealPoint{lower.matrix.c, lower.matrix.f}).y;
}

/// Where the lines have their common edge: 0 at the left, 1 in the middle, 2 at the right.
std::optional<int> alignmentOf(std::span<const Text> lines, const Text& last) {
  const Text& first = lines.front();
  const Matrix toFirst = first.matrix.inverted();
  for (int edge = 0; edge < 3; ++edge) {
    const auto placeOf = [&](const Text& line) {
      return toFirst.map(line.matrix.map(RealPoint{line.width * edge / 2, 0})).x;
    };
    const auto isThere = [&](const Text& line) {
      return std::abs(placeOf(line) - placeOf(first)) < 0.05 * first.size;
    };
    if (isThere(last) && std::ranges::all_of(lines, isThere)) return edge;
  }
  return std::nullopt;
}

void DxfWriter::text(const Text& text) {
  if (pages_ > 1 || text.characters.empty()) return;
  if (options_.textAsCurves) return drawLetters(withLetters(text), *this);
  for (Text& part : placedFromLeft(text))
    part.characters.empty() ? drawLetters(part, *this) : add(std::move(part));
}

void DxfWriter::add(Text text) {
  if (!then(text.matrix, toSheet_).isInvertible() || text.size <= 0) return;
  std::vector<Text> lines;
  if (auto joined = joinedWithLast(text)) {
    lines = std::move(lastText_->lines);
    lines.back() = *std::move(joined);
  } else if (goesOnBelow(text)) {
    lines = std::move(lastText_->lines);
    lines.push_back(std::move(text));
  } else {
    lines.push_back(std::move(text));
    lastText_.reset();
  }
  if (lastText_) entities_.text().resize(lastText_->begin);
  const std::size_t start = entities_.text().size();
  lines.size() > 1 ? writeLines(lines) : writeLine(lines.front());
  lastText_ = {std::move(lines), layer_, start, entities_.text().size()};
}

bool DxfWriter::goesOnBelow(const Text& text) const {
  // Each one writes those above it again.
  constexpr std::size_t mostLines = 200;
  if (!text.beginsNextLine || !lastText_ || lastText_->end != entities_.text().size() ||
      lastText_->layer != layer_ || lastText_->lines.size() >= mostLines)
    return false;
  const Text &first = lastText_->lines.front(), &last = lastText_->lines.back();
  const Matrix &m = first.matrix, &n = text.matrix;
  const double step = stepBetween(last, text);
  const bool isEven = lastText_->lines.size() < 2 ||
                      std::abs(step - stepBetween(first, lastText_->lines[1])) < 0.01 * text.size;
  // Such texts neither lean nor are they stretched.
  const bool isUpright = std::abs(m.a - m.e) < 1e-6 && std::abs(m.b + m.d) < 1e-6;
  return isEven && isUpright && step > 0.5 * text.size && step < 4 * text.size && m.a == n.a &&
         m.b == n.b && m.d == n.d && m.e == n.e && text.size == first.size &&
         text.family == first.family && text.style == first.style &&
         plain(text.fill) == plain(first.fill) && alignmentOf(lastText_->lines, text);
}

void DxfWriter::includeRoomOf(const Text& text) {
  const Matrix m = then(text.matrix, toSheet_);
  const double start = startOf(text), below = -text.size / 4;
  for (const double x : {start, start + text.width})
    for (const double y : {below, text.size}) painted_.include(m.map(RealPoint{x, y}));
}

void DxfWriter::writeLines(const std::vector<Text>& lines) {
  const Text& first = lines.front();
  const Matrix m = then(first.matrix, toSheet_);
  const int alignment = alignmentOf(lines, lines.back()).value_or(0);
  const double capitals = capitalsOf(first);
  letterHeight_ = first.size * m.xScale() * capitals;
  std::string words;
  double room = 0;
  for (const Text& line : lines) {
    if (!line.letters.empty())
      room += roomBehind(*line.face, line.letters.back().glyph) * line.size / fonts::em;
    if (!words.empty()) words += "\\P";
    words += formatted(line.characters);
    includeRoomOf(line);
  }
  const double width = first.width - room / double(lines.size());
  begin("MTEXT", first.fill.isNone() ? first.line.colour : plain(first.fill))
      .add(100, "AcDbMText")
      .place3(10, m.map(RealPoint{startOf(first) + width * alignment / 2, first.size * capitals}))
      .length(40, letterHeight_)
      .add(41, 0.0)
      .add(71, alignment + 1)
      .add(72, 1);
  constexpr std::size_t longest = 250;
  std::string_view rest = words;
  while (rest.size() > longest) {
    std::size_t end = longest;
    while ((rest[end] & 0xC0) == 0x80) --end;
    entities_.add(3, rest.substr(0, end));
    rest.remove_prefix(end);
  }
  // Lines of letters 3 high are 5 apart.
  const double usual = first.size * capitals * 5 / 3;
  entities_.add(1, rest)
      .add(7, styleOf(first))
      .add(11, m.a / m.xScale())
      .add(21, m.d / m.xScale())
      .add(31, 0.0)
      .add(73, 2)
      .add(44, std::clamp(stepBetween(first, lines[1]) / usual, 0.25, 4.0));
}

const std::string& DxfWriter::styleOf(const Text& text) {
  const int flags =
      (text.style.weight >= 600 ? dxf::boldFont : 0) | (text.style.italic ? dxf::italicFont : 0);
  std::string& style = styles_[{text.family, flags}];
  if (style.empty()) {
    style = nameOf(text.family) + (flags & dxf::boldFont ? " bold" : "") +
            (flags & dxf::italicFont ? " italic" : "");
  }
  return style;
}

void DxfWriter::writeLine(const Text& text) {
  const Matrix m = then(text.matrix, toSheet_);
  // Letters stand on the baseline as high as their own axis rises above it, and lean by the rest.
  const RealPoint along = RealPoint{m.a, m.d} * (1 / m.xScale()), up{m.b, m.e};
  const double height = std::abs(cross(along, up));
  letterHeight_ = text.size * height * capitalsOf(text);
  const RealPoint place = m.map(RealPoint{startOf(text), 0});
  includeRoomOf(text);
  std::string characters;
  for (const char c : text.characters) characters += static_cast<unsigned char>(c) < ' ' ? ' ' : c;
  const colour::Colour colour = text.fill.isNone() ? text.line.colour : plain(text.fill);
  begin("TEXT", colour)
      .add(100, "AcDbText")
      .place3(10, place)
      .length(40, letterHeight_)
      .add(1, coded(std::move(characters)))
      .add(50, std::atan2(m.d, m.a) * 180 / std::numbers::pi)
      .add(41, m.xScale() / height)
      .add(51, std::atan2(dot(along, up), height) * 180 / std::numbers::pi)
      .add(7, styleOf(text))
      .add(71, cross(along, up) < 0 ? 4 : 0)
      .add(100, "AcDbText");
}

void DxfWriter::beginGroup(const Group& group) {
  lastText_.reset();
  groups_.push_back(group);
  if (!isBlock()) return;
  letterHeight_ = 0;
  before_.push_back(
      {{}, std::exchange(owner_, handle()), std::exchange(entities_, Pairs(millimetre_))});
}

bool DxfWriter::isBlock() const {
  const Group& last = groups_.back();
  const bool isPart = std::any_of(groups_.begin(), groups_.end() - 1,
                                  [](const Group& group) { return group.dimension != nullptr; });
  return (last.dimension || !last.name.empty()) && !isPart && !isClipped() && pages_ == 1;
}

/// What the same entities at another place have in common.
struct Likeness {
  std::string entities;
  RealPoint base;
};

Likeness likenessOf(std::string_view pairs) {
  Likeness alike;
  bool hasBase = false;
  std::string_view type;
  bool hasHeight = false;
  const auto nextLine = [&pairs] {
    const std::string_view line = pairs.substr(0, pairs.find('\n'));
    pairs.remove_prefix(std::min(line.size() + 1, pairs.size()));
    return line;
  };
  while (!pairs.empty()) {
    const std::string_view code = nextLine(), value = nextLine();
    int number = 0;
    std::from_chars(code.data(), code.data() + code.size(), number);
    constexpr int ownNumber = 5, ownerNumber = 330;
    if (number == ownNumber || number == ownerNumber) continue;
    if (number == 0) {
      type = value;
      hasHeight = false;
    }
    hasHeight = hasHeight || number == 30;
    alike.entities += code;
    alike.entities += ' ';
    if (number < 10 || number >= 60) {
      alike.entities += value;
    } else {
      double length = 0;
      std::from_chars(value.data(), value.data() + value.size(), length);
      // Some are no places, but ways; the first one of a hatch only tells its height.
      const bool isWay = (type == "ELLIPSE" || type == "MTEXT") && (number == 11 || number == 21);
      const bool isPlace = number < 30 && !isWay && (type != "HATCH" || hasHeight);
      if (isPlace && !hasBase) (number < 20 ? alike.base.x : alike.base.y) = length;
      hasBase = hasBase || (isPlace && number >= 20);
      if (isPlace) length -= number < 20 ? alike.base.x : alike.base.y;
      // Most lie on a grid ten times as fine. Its points must not fall where numbers are rounded
      // up or down by chance.
      alike.entities += std::to_string(std::llround(length * 1000 + 0.05));
    }
    alike.entities += '\n';
  }
  return alike;
}

void DxfWriter::endGroup() {
  lastText_.reset();
  const bool endsBlock = isBlock();
  const Group group = std::move(groups_.back());
  groups_.pop_back();
  if (!endsBlock) return;
  Block block = std::move(before_.back());
  before_.pop_back();
  std::swap(block.number, owner_);
  std::swap(block.entities, entities_);
  if (block.entities.text().empty()) return;
  if (group.dimension) {
    block.name = "*D" + std::to_string(blocks_.size() + 1);
    writeDimension(*group.dimension, block);
  } else {
    const Likeness alike = likenessOf(block.entities.text());
    const auto [known, isNew] =
        likes_.try_emplace(group.name + '\n' + alike.entities, Like{{}, alike.base});
    const Like& first = known->second;
    if (isNew) known->second.block = freeName(lastBlocks_, nameOf(group.name));
    begin("INSERT", colour::Colour::black())
        .add(100, "AcDbBlockReference")
        .add(2, first.block)
        .add(10, alike.base.x - first.base.x)
        .add(20, alike.base.y - first.base.y)
        .add(30, 0.0);
    if (!isNew) return;
    block.name = first.block;
  }
  blocks_.push_back(std::move(block));
}

void DxfWriter::writeDimension(const Dimension& d, const Block& block) {
  using Kind = Dimension::Kind;
  const auto onSheet = [this](RealPoint p) { return toSheet_.map(p); };
  RealPoint along = d.kind == Kind::horizontal ? RealPoint{1, 0}
                    : d.kind == Kind::vertical ? RealPoint{0, 1}
                                               : d.end - d.start;
  along = along * (1 / std::max(length(along), 1.0));
  // It tells its line by the place where that ends.
  const RealPoint end =
      d.kind == Kind::angular ? d.line : d.line + along * dot(d.end - d.line, along);
  constexpr int turned = 0, aligned = 1, angleOfThree = 5, hasOwnBlock = 32;
  const int type = d.kind == Kind::angular   ? angleOfThree
                   : d.kind == Kind::slanted ? aligned
                                             : turned;
  begin("DIMENSION", colour::Colour::black())
      .add(100, "AcDbDimension")
      .add(2, block.name)
      .place3(10, onSheet(end))
      .place3(11, onSheet(d.text))
      .add(70, type | hasOwnBlock)
      .add(71, 5)
      .add(1, d.words == "<>" ? "" : formatted(d.words))
      .add(3, "Standard");
  if (d.kind == Kind::angular) {
    // Programs measure from the first leg to the left.
    const bool isToLeft = isLeftTurn(d.start - d.vertex, d.line - d.vertex, d.end - d.vertex);
    entities_.add(100, "AcDb3PointAngularDimension")
        .place3(13, onSheet(isToLeft ? d.start : d.end))
        .place3(14, onSheet(isToLeft ? d.end : d.start))
        .place3(15, onSheet(d.vertex));
  } else {
    entities_.add(100, "AcDbAlignedDimension")
        .place3(13, onSheet(d.start))
        .place3(14, onSheet(d.end));
    if (d.kind != Kind::slanted)
      entities_.add(50, d.kind == Kind::vertical ? 90.0 : 0.0).add(100, "AcDbRotatedDimension");
  }
  // What differs from the style: its letters may have any height, and lengths any unit.
  constexpr int textHeight = 140, lengthFactor = 144, decimals = 271, decimalsOfAngles = 179,
                zeros = 78, zerosOfAngles = 79;
  const bool isAngle = d.kind == Kind::angular;
  const bool hasOwnUnit = !isAngle && d.perMillimetre != 1;
  const bool hasOwnDecimals = d.decimals != (isAngle ? 0 : usualDecimals);
  if (letterHeight_ == 0 && !hasOwnUnit && !hasOwnDecimals && !d.hasAllDecimals) return;
  entities_.add(1001, "ACAD").add(1000, "DSTYLE").add(1002, "{");
  if (letterHeight_ != 0) {
    dimensionLetters_ = letterHeight_ / unitsPerMillimetre;
    entities_.add(1070, textHeight).add(1040, dimensionLetters_);
  }
  if (hasOwnDecimals)
    entities_.add(1070, isAngle ? decimalsOfAngles : decimals).add(1070, d.decimals);
  if (d.hasAllDecimals) entities_.add(1070, isAngle ? zerosOfAngles : zeros).add(1070, 0);
  if (hasOwnUnit) entities_.add(1070, lengthFactor).add(1040, d.perMillimetre, 12);
  entities_.add(1002, "}");
}

std::string DxfWriter::tables() {
  Pairs out(millimetre_);
  const auto table = [&](const char* name, const char* number, int count) {
    out.add(0, "TABLE")
        .add(2, name)
        .add(5, number)
        .add(330, "0")
        .add(100, "AcDbSymbolTable")
        .add(70, count);
  };
  const auto record = [&](const char* type, const char* owner, const char* kind,
                          std::string_view name) {
    out.add(0, type)
        .add(5, handle())
        .add(330, owner)
        .add(100, "AcDbSymbolTableRecord")
        .add(100, kind);
    out.add(2, name);
  };
  out.add(0, "SECTION").add(2, "TABLES");
  table("VPORT", "8", 0);
  out.add(0, "ENDTAB");
  table("LTYPE", "5", static_cast<int>(lineTypes_.size()) + 3);
  for (const char* name : {"ByBlock", "ByLayer", "Continuous"}) {
    record("LTYPE", "5", "AcDbLinetypeTableRecord", name);
    out.add(70, 0).add(3, "").add(72, 65).add(73, 0).add(40, 0.0);
  }
  for (const auto& [name, dashes] : lineTypes_) {
    record("LTYPE", "5", "AcDbLinetypeTableRecord", name);
    double sum = 0;
    for (const double dash : dashes) sum += dash;
    out.add(70, 0).add(3, "").add(72, 65).add(73, static_cast<int>(dashes.size())).length(40, sum);
    for (std::size_t i = 0; i < dashes.size(); ++i) {
      out.length(49, dashes[i] * (i % 2 == 0 ? 1 : -1)).add(74, 0);
    }
  }
  out.add(0, "ENDTAB");
  layers_.try_emplace("0");
  table("LAYER", "2", static_cast<int>(layers_.size()));
  for (const auto& [name, layer] : layers_) {
    record("LAYER", "2", "AcDbLayerTableRecord", name);
    const colour::Rgb c = options_.colours->rgb(layer.colour);
    const int number = c == colour::Rgb{} ? 7 : dxf::nearest(c);
    out.add(70, layer.isLocked ? 4 : 0).add(62, layer.isVisible ? number : -number);
    if (number != 7) out.add(420, c.red << 16 | c.green << 8 | c.blue);
    out.add(6, layer.dashes.empty() ? "Continuous" : layer.lineType)
        .add(290, layer.isPrinted ? 1 : 0);
    out.add(370, -3).add(390, "F");
  }
  out.add(0, "ENDTAB");
  table("STYLE", "3", static_cast<int>(styles_.size()) + 1);
  styles_.try_emplace({"txt", 0}, "Standard");
  for (const auto& [font, name] : styles_) {
    const auto& [family, flags] = font;
    record("STYLE", "3", "AcDbTextStyleTableRecord", name);
    out.add(70, 0)
        .add(40, 0.0)
        .add(41, 1.0)
        .add(50, 0.0)
        .add(71, 0)
        .add(42, 2.5)
        .add(3, family)
        .add(4, "");
    if (flags != 0) out.add(1001, "ACAD").add(1000, family).add(1071, flags);
  }
  out.add(0, "ENDTAB");
  table("VIEW", "6", 0);
  out.add(0, "ENDTAB");
  table("UCS", "7", 0);
  out.add(0, "ENDTAB");
  table("APPID", "9", 1);
  record("APPID", "9", "AcDbRegAppTableRecord", "ACAD");
  out.add(70, 0).add(0, "ENDTAB");
  table("DIMSTYLE", "A", 1);
  out.add(100, "AcDbDimStyleTable").add(71, 0);
  out.add(0, "DIMSTYLE").add(105, handle()).add(330, "A").add(100, "AcDbSymbolTableRecord");
  out.add(100, "AcDbDimStyleTableRecord").add(2, "Standard").add(70, 0);
  forEachOfDimensions([&out](const char*, int code, auto value) { out.add(code, value); });
  out.add(0, "ENDTAB");
  blocks_.insert(blocks_.begin(),
                 {{"*Model_Space", "1F", Pairs()}, {"*Paper_Space", "1B", Pairs()}});
  table("BLOCK_RECORD", "1", static_cast<int>(blocks_.size()));
  for (const Block& block : blocks_) {
    out.add(0, "BLOCK_RECORD").add(5, block.number).add(330, "1").add(100, "AcDbSymbolTableRecord");
    out.add(100, "AcDbBlockTableRecord").add(2, block.name);
  }
  out.add(0, "ENDTAB").add(0, "ENDSEC").add(0, "SECTION").add(2, "BLOCKS");
  for (const Block& block : blocks_) {
    const auto part = [&](const char* type) {
      out.add(0, type).add(5, handle()).add(330, block.number).add(100, "AcDbEntity").add(8, "0");
    };
    const bool isOfProgram = block.name.starts_with("*D");
    part("BLOCK");
    out.add(100, "AcDbBlockBegin").add(2, block.name).add(70, isOfProgram ? 1 : 0).place3(10, {});
    out.add(3, block.name).add(1, "");
    out.text() += block.entities.text();
    part("ENDBLK");
    out.add(100, "AcDbBlockEnd");
  }
  out.add(0, "ENDSEC");
  return out.text();
}

Result DxfWriter::finish(const Sink& sink) {
  const std::string tables = this->tables();
  const geometry::Box box = painted_.isEmpty() ? geometry::Box(0, 0, 1, 1) : painted_;
  Pairs header(millimetre_);
  header.add(0, "SECTION").add(2, "HEADER").add(9, "$ACADVER").add(1, "AC1021");
  // Texts are UTF-8 in this version, but some programs see that only where a code page is told,
  // too.
  header.add(9, "$DWGCODEPAGE").add(3, "ANSI_1252");
  header.add(9, "$HANDSEED").add(5, handle()).add(9, "$INSUNITS").add(70, 4);
  header.add(9, "$MEASUREMENT").add(70, 1);
  // Some programs know no styles, and draw all dimensions as this says.
  forEachOfDimensions([&header](const char* name, int, auto value) {
    header.add(9, name).add(std::is_same_v<decltype(value), int> ? 70 : 40, value);
  });
  header.add(9, "$EXTMIN").place3(10, {box.left, box.bottom});
  header.add(9, "$EXTMAX").place3(10, {box.right, box.top});
  header.add(0, "ENDSEC").add(0, "SECTION").add(2, "CLASSES").add(0, "ENDSEC");
  Pairs end;
  end.add(0, "ENDSEC").add(0, "SECTION").add(2, "OBJECTS");
  end.add(0, "DICTIONARY").add(5, "C").add(330, "0").add(100, "AcDbDictionary").add(281, 1);
  end.add(3, "ACAD_GROUP").add(350, "D");
  end.add(0, "DICTIONARY").add(5, "D").add(330, "C").add(100, "AcDbDictionary").add(281, 1);
  end.add(0, "ENDSEC").add(0, "EOF");
  for (const std::string_view part :
       {std::string_view(header.text()), std::string_view(tables),
        std::string_view("0\nSECTION\n2\nENTITIES\n"), std::string_view(entities_.text()),
        std::string_view(end.text())}) {
    if (Result written = sink(part); !written.ok()) return written;
  }
  return {};
}

}  // namespace

std::unique_ptr<Writer> makeDxfWriter(const DxfOptions& options) {
  return std::make_unique<DxfWriter>(options);
}

}  // namespace foreign
