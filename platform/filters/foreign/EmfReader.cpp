#include "filters/foreign/EmfReader.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <map>
#include <numbers>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/emf/Records.h"
#include "raster/Dib.h"

namespace foreign {

namespace {

using emf::Kind;
using geometry::Path;

colour::Colour colourOf(std::uint32_t c) {
  return colour::Colour::rgb(int(c & 255), int(c >> 8 & 255), int(c >> 16 & 255));
}

/// A record whose fields are read by their places; what lies outside counts as 0.
class Record {
 public:
  explicit Record(std::string_view bytes) : bytes_(bytes) {}

  std::uint32_t at(std::size_t place) const {
    return place + 4 <= bytes_.size() ? numberAt<std::uint32_t>(bytes_, place) : 0;
  }
  double number(std::size_t place) const { return static_cast<std::int32_t>(at(place)); }
  double real(std::size_t place) const {
    const double value = std::bit_cast<float>(at(place));
    return std::isfinite(value) ? value : 0;
  }
  RealPoint point(std::size_t place) const { return {number(place), number(place + 4)}; }
  RealPoint shortPoint(std::size_t place) const {
    if (place + 4 > bytes_.size()) return {};
    return {double(numberAt<std::int16_t>(bytes_, place)),
            double(numberAt<std::int16_t>(bytes_, place + 2))};
  }
  std::string_view bytes(std::size_t place, std::size_t size) const {
    return place <= bytes_.size() && size <= bytes_.size() - place ? bytes_.substr(place, size)
                                                                   : std::string_view();
  }
  std::size_t size() const { return bytes_.size(); }

 private:
  std::string_view bytes_;
};

struct Font {
  std::string family = "sans-serif";
  fonts::Style style;
  double height = 12;
  double degrees = 0;
};

/// What can be chosen for drawing.
struct Tool {
  enum class Kind { none, pen, brush, font } kind = Kind::none;
  Line line;
  colour::Colour fill;
  Font font;
};

struct State {
  Matrix world;
  RealPoint windowOrigin, windowExtent{1, 1};
  RealPoint viewportOrigin, viewportExtent{1, 1};
  Line line{.pen = {.dashes = {}}, .colour = colour::Colour::rgb(0, 0, 0)};
  colour::Colour fill = colour::Colour::rgb(255, 255, 255);
  Font font;
  colour::Colour textColour = colour::Colour::rgb(0, 0, 0);
  geometry::FillRule rule = geometry::FillRule::evenOdd;
  std::uint32_t align = 0;
  RealPoint place;
  std::vector<std::shared_ptr<const Path>> clips;
};

class Reader {
 public:
  explicit Reader(Port& port) : port_(port) {}

  Result read(std::string_view file);

 private:
  void readHeader(const Record& record);
  void play(Kind kind, const Record& record);
  void drawCurves(Kind kind, const Record& record);
  void drawSeveral(const Record& record, bool isShort, bool areAreas);
  void drawRound(Kind kind, const Record& record);
  void drawText(const Record& record, bool isWide);
  void drawPicture(const Record& record);
  void choose(std::uint32_t number);
  void create(Kind kind, const Record& record);

  Matrix toPage() const;
  Point at(RealPoint p) const { return rounded(toPage().map(p)); }
  /// Adds to the path that is being made, or draws at once.
  void show(Path path, bool fills, bool draws);
  void paint(const Path& path, bool fills, bool draws);
  void enterClips();

  Port& port_;
  Matrix device_;
  State state_;
  std::vector<State> states_;
  std::map<std::uint32_t, Tool> tools_;
  Path path_;
  bool isMakingPath_ = false;
  std::vector<std::shared_ptr<const Path>> open_;
};

Matrix Reader::toPage() const {
  const State& s = state_;
  const double x = s.windowExtent.x == 0 ? 1 : s.viewportExtent.x / s.windowExtent.x;
  const double y = s.windowExtent.y == 0 ? 1 : s.viewportExtent.y / s.windowExtent.y;
  const Matrix window{x, 0, s.viewportOrigin.x - s.windowOrigin.x * x,
                      0, y, s.viewportOrigin.y - s.windowOrigin.y * y};
  return then(then(s.world, window), device_);
}

void Reader::readHeader(const Record& record) {
  // The picture's frame in hundredths of a millimetre, and the screen that it was made for.
  constexpr double step = unitsPerMillimetre / 100.0;
  const double left = record.number(24) * step, top = record.number(28) * step;
  const double right = record.number(32) * step, bottom = record.number(36) * step;
  const double width = std::max(right - left, step), height = std::max(bottom - top, step);
  const auto pixel = [&](std::size_t pixels, std::size_t millimetres) {
    const double count = record.number(pixels);
    return count > 0 && record.number(millimetres) > 0
               ? record.number(millimetres) * unitsPerMillimetre / count
               : unitsPerInch / 96.0;
  };
  const double x = pixel(72, 80), y = pixel(76, 84);
  device_ = {x, 0, -left - width / 2, 0, -y, top + height / 2};
  port_.beginPage(
      {Rect{toUnit(-width / 2), toUnit(height / 2), toUnit(width / 2), toUnit(-height / 2)}, {}});
}

Result Reader::read(std::string_view file) {
  constexpr std::size_t header = 88;
  if (file.size() < header || numberAt<std::uint32_t>(file, 0) != std::uint32_t(Kind::header)) {
    return Result::failure(loadString("import.damaged"));
  }
  readHeader(Record(file));
  bool isWhole = false;
  for (std::size_t place = 0; place + 8 <= file.size() && !isWhole;) {
    const auto kind = static_cast<Kind>(numberAt<std::uint32_t>(file, place));
    const std::size_t size = numberAt<std::uint32_t>(file, place + 4);
    if (size < 8 || size > file.size() - place) break;
    isWhole = kind == Kind::end;
    play(kind, Record(file.substr(place, size)));
    place += size;
  }
  state_.clips.clear();
  enterClips();
  port_.endPage();
  return isWhole ? Result() : Result::failure(loadString("import.damaged"));
}

/// Groups that cut out stay open as long as they hold.
void Reader::enterClips() {
  std::size_t same = 0;
  while (same < open_.size() && same < state_.clips.size() && open_[same] == state_.clips[same])
    ++same;
  for (; open_.size() > same; open_.pop_back()) port_.endGroup();
  for (; open_.size() < state_.clips.size(); open_.push_back(state_.clips[open_.size()])) {
    Group group;
    group.clip = state_.clips[open_.size()];
    port_.beginGroup(group);
  }
}

void Reader::paint(const Path& path, bool fills, bool draws) {
  Shape shape;
  shape.rule = state_.rule;
  if (fills) shape.fill.colour = state_.fill;
  if (draws) {
    shape.line = state_.line;
    shape.line.pen.width = std::max(shape.line.pen.width * toPage().meanScale(), 762.0);
    for (double& dash : shape.line.pen.dashes) dash *= shape.line.pen.width;
  }
  if (path.points.size() < 2 || (shape.fill.isNone() && shape.line.isNone())) return;
  enterClips();
  shape.path = std::make_shared<Path>(path);
  port_.shape(shape);
}

void Reader::show(Path path, bool fills, bool draws) {
  if (isMakingPath_) {
    path_.append(path);
  } else {
    paint(path, fills, draws);
  }
}

void Reader::drawCurves(Kind kind, const Record& record) {
  const bool isShort = kind >= Kind::polyBezier16;
  const auto plain = isShort ? static_cast<Kind>(std::uint32_t(kind) - 83) : kind;
  const std::size_t step = isShort ? 4 : 8;
  const std::size_t count = std::min<std::size_t>(record.at(24), (record.size() - 28) / step);
  std::vector<Point> points;
  for (std::size_t i = 0; i < count; ++i) {
    const std::size_t place = 28 + i * step;
    state_.place = isShort ? record.shortPoint(place) : record.point(place);
    points.push_back(at(state_.place));
  }
  if (points.empty()) return;
  const bool goesOn = plain == Kind::polyBezierTo || plain == Kind::polylineTo;
  const bool isCurved = plain == Kind::polyBezier || plain == Kind::polyBezierTo;
  Path single;
  Path& path = isMakingPath_ ? path_ : single;
  std::size_t i = 0;
  if (!goesOn) {
    path.moveTo(points[i++]);
  } else if (path.isEmpty()) {
    path.moveTo(points[i++]);
  }
  for (; i + (isCurved ? 3 : 1) <= points.size(); i += isCurved ? 3 : 1) {
    if (isCurved) {
      path.curveTo(points[i], points[i + 1], points[i + 2]);
    } else {
      path.lineTo(points[i]);
    }
  }
  if (plain == Kind::polygon) path.close();
  if (!isMakingPath_) paint(single, plain == Kind::polygon, true);
}

void Reader::drawSeveral(const Record& record, bool isShort, bool areAreas) {
  const std::size_t lines = std::min<std::size_t>(record.at(24), record.size() / 4);
  const std::size_t step = isShort ? 4 : 8;
  std::size_t place = 32 + 4 * lines;
  Path path;
  for (std::size_t line = 0; line < lines; ++line) {
    const std::size_t count = record.at(32 + 4 * line);
    for (std::size_t i = 0; i < count && place + step <= record.size(); ++i, place += step) {
      const Point p = at(isShort ? record.shortPoint(place) : record.point(place));
      i == 0 ? path.moveTo(p) : path.lineTo(p);
    }
    if (areAreas) path.close();
  }
  show(std::move(path), areAreas, true);
}

void Reader::drawRound(Kind kind, const Record& record) {
  const RealPoint a = record.point(8), b = record.point(16);
  const RealPoint centre = (a + b) * 0.5, radius = (b - a) * 0.5;
  const Matrix circle = then({radius.x, 0, centre.x, 0, radius.y, centre.y}, toPage());
  Path path;
  if (kind == Kind::rectangle || kind == Kind::roundRectangle) {
    for (const RealPoint corner : {a, RealPoint{b.x, a.y}, b, RealPoint{a.x, b.y}}) {
      path.isEmpty() ? path.moveTo(at(corner)) : path.lineTo(at(corner));
    }
    path.close();
    return show(std::move(path), true, true);
  }
  if (kind == Kind::ellipse) {
    dxf::appendArc(path, circle, 0, 2 * std::numbers::pi, true);
    path.close();
    return show(std::move(path), true, true);
  }
  // Against the hands of a clock, while y runs down.
  const auto angle = [&](std::size_t place) {
    const RealPoint arm = record.point(place) - centre;
    return std::atan2(arm.y / (radius.y == 0 ? 1 : radius.y),
                      arm.x / (radius.x == 0 ? 1 : radius.x));
  };
  const double from = angle(24);
  double to = angle(32);
  if (to >= from) to -= 2 * std::numbers::pi;
  dxf::appendArc(path, circle, from, to, true);
  if (kind == Kind::pie) path.lineTo(at(centre));
  const bool isArea = kind == Kind::pie || kind == Kind::chord;
  if (isArea) path.close();
  show(std::move(path), isArea, true);
}

void Reader::create(Kind kind, const Record& record) {
  Tool tool;
  if (kind == Kind::createBrush) {
    constexpr std::uint32_t hollow = 1;
    tool.kind = Tool::Kind::brush;
    if (record.at(12) != hollow) tool.fill = colourOf(record.at(16));
  } else if (kind == Kind::createFont) {
    tool.kind = Tool::Kind::font;
    tool.font.height = std::abs(record.number(12));
    tool.font.degrees = record.number(20) / 10;
    tool.font.style.weight = std::clamp(int(record.number(28)) / 100 * 100, 100, 900);
    if (record.at(28) == 0) tool.font.style.weight = 400;
    tool.font.style.italic = (record.at(32) & 255) != 0;
    std::u16string family;
    const std::string_view name = record.bytes(40, 64);
    for (std::size_t i = 0; i + 2 <= name.size(); i += 2) {
      const auto unit = numberAt<std::uint16_t>(name, i);
      if (unit == 0) break;
      family += static_cast<char16_t>(unit);
    }
    if (!family.empty()) tool.font.family = toUtf8(family);
  } else {
    const bool isExtended = kind == Kind::createExtendedPen;
    const std::uint32_t style = record.at(isExtended ? 28 : 12);
    tool.kind = Tool::Kind::pen;
    constexpr std::uint32_t invisible = 5;
    if ((style & 15) != invisible) tool.line.colour = colourOf(record.at(isExtended ? 40 : 24));
    tool.line.pen.width = record.number(isExtended ? 32 : 16);
    constexpr geometry::Cap caps[] = {geometry::Cap::round, geometry::Cap::square,
                                      geometry::Cap::flat};
    constexpr geometry::Join joins[] = {geometry::Join::round, geometry::Join::bevelled,
                                        geometry::Join::mitred};
    tool.line.pen.cap = caps[std::min(style >> 8 & 15, 2u)];
    tool.line.pen.join = joins[std::min(style >> 12 & 15, 2u)];
    // In widths of the pen.
    const std::vector<double> dashes[] = {{}, {3, 1}, {1, 1}, {3, 1, 1, 1}, {3, 1, 1, 1, 1, 1}};
    if ((style & 15) < std::size(dashes)) tool.line.pen.dashes = dashes[style & 15];
    constexpr std::uint32_t own = 7;
    for (std::uint32_t i = 0; isExtended && (style & 15) == own && i < std::min(record.at(48), 16u);
         ++i) {
      tool.line.pen.dashes.push_back(record.number(52 + 4 * i) /
                                     std::max(tool.line.pen.width, 1.0));
    }
  }
  tools_[record.at(8)] = std::move(tool);
}

void Reader::choose(std::uint32_t number) {
  if (number & emf::stockObject) {
    number &= ~emf::stockObject;
    constexpr std::uint32_t greys[] = {0xFFFFFF, 0xC0C0C0, 0x808080, 0x404040, 0};
    if (number < std::size(greys)) state_.fill = colourOf(greys[number]);
    if (number == emf::stockNullBrush) state_.fill = {};
    if (number == emf::stockNullPen) state_.line.colour = {};
    if (number == 6 || number == emf::stockBlackPen) {
      state_.line = {.pen = {.dashes = {}}, .colour = colourOf(number == 6 ? 0xFFFFFF : 0)};
    }
    return;
  }
  const auto tool = tools_.find(number);
  if (tool == tools_.end()) return;
  if (tool->second.kind == Tool::Kind::pen) state_.line = tool->second.line;
  if (tool->second.kind == Tool::Kind::brush) state_.fill = tool->second.fill;
  if (tool->second.kind == Tool::Kind::font) state_.font = tool->second.font;
}

void Reader::drawText(const Record& record, bool isWide) {
  const std::size_t count = record.at(44);
  const std::string_view bytes = record.bytes(record.at(48), isWide ? 2 * count : count);
  if (bytes.empty()) return;
  std::u16string characters;
  for (std::size_t i = 0; i < count; ++i) {
    characters += isWide ? static_cast<char16_t>(numberAt<std::uint16_t>(bytes, 2 * i))
                         : static_cast<char16_t>(static_cast<unsigned char>(bytes[i]));
  }
  constexpr std::uint32_t updatesPlace = 1, centred = 6, right = 2, baseline = 24, bottom = 8;
  const RealPoint place = state_.align & updatesPlace ? state_.place : record.point(36);
  const Matrix page = toPage();
  const double scale = page.meanScale();
  const double height = state_.font.height;
  if (scale <= 0 || height <= 0) return;
  Text text;
  text.characters = toUtf8(characters);
  text.family = state_.font.family;
  text.style = state_.font.style;
  text.size = height * scale;
  text.fill.colour = state_.textColour;
  text.anchor = (state_.align & centred) == centred ? Text::Anchor::middle
                : state_.align & right              ? Text::Anchor::end
                                                    : Text::Anchor::start;
  const std::size_t distances = record.at(72);
  for (std::size_t i = 0; distances != 0 && i < count; ++i) {
    text.width += record.number(distances + 4 * i) * scale;
  }
  const double down = (state_.align & baseline) == baseline ? 0
                      : state_.align & bottom               ? -height * 0.2
                                                            : height * 0.9;
  const Matrix upright =
      then({1 / scale, 0, 0, 0, -1 / scale, down}, Matrix::rotation(-state_.font.degrees));
  text.matrix = then(then(upright, Matrix::translation(place.x, place.y)), page);
  enterClips();
  port_.text(text);
}

void Reader::drawPicture(const Record& record) {
  // The picture's head and its pixels stand at places of their own.
  const std::string bytes = std::string(record.bytes(record.at(48), record.at(52))) +
                            std::string(record.bytes(record.at(56), record.at(60)));
  const auto image = raster::fromDib(bytes);
  if (!image) return port_.lost(Loss::damagedPicture);
  const RealPoint corner = record.point(24);
  const RealPoint size = record.point(72);
  enterClips();
  port_.picture(
      {*image, then(Matrix{size.x, 0, corner.x, 0, -size.y, corner.y + size.y}, toPage())});
}

void Reader::play(Kind kind, const Record& record) {
  switch (kind) {
    case Kind::polyBezier:
    case Kind::polygon:
    case Kind::polyline:
    case Kind::polyBezierTo:
    case Kind::polylineTo:
    case Kind::polyBezier16:
    case Kind::polygon16:
    case Kind::polyline16:
    case Kind::polyBezierTo16:
    case Kind::polylineTo16:
      if (record.size() >= 28) drawCurves(kind, record);
      break;
    case Kind::polyPolyline:
    case Kind::polyPolygon:
      drawSeveral(record, false, kind == Kind::polyPolygon);
      break;
    case Kind::polyPolyline16:
    case Kind::polyPolygon16:
      drawSeveral(record, true, kind == Kind::polyPolygon16);
      break;
    case Kind::ellipse:
    case Kind::rectangle:
    case Kind::roundRectangle:
    case Kind::arc:
    case Kind::arcTo:
    case Kind::chord:
    case Kind::pie:
      drawRound(kind, record);
      break;
    case Kind::setWindowExtent:
      state_.windowExtent = record.point(8);
      break;
    case Kind::setWindowOrigin:
      state_.windowOrigin = record.point(8);
      break;
    case Kind::setViewportExtent:
      state_.viewportExtent = record.point(8);
      break;
    case Kind::setViewportOrigin:
      state_.viewportOrigin = record.point(8);
      break;
    case Kind::setFillMode:
      state_.rule = record.at(8) == 1 ? geometry::FillRule::evenOdd : geometry::FillRule::nonZero;
      break;
    case Kind::setTextAlign:
      state_.align = record.at(8);
      break;
    case Kind::setTextColour:
      state_.textColour = colourOf(record.at(8));
      break;
    case Kind::moveTo:
      state_.place = record.point(8);
      if (isMakingPath_) path_.moveTo(at(state_.place));
      break;
    case Kind::lineTo: {
      Path path;
      path.moveTo(at(state_.place));
      state_.place = record.point(8);
      path.lineTo(at(state_.place));
      if (!isMakingPath_) {
        paint(path, false, true);
      } else if (path_.isEmpty()) {
        path_ = path;
      } else {
        path_.lineTo(path.points.back());
      }
      break;
    }
    case Kind::saveContext:
      if (states_.size() < 1000) states_.push_back(state_);
      break;
    case Kind::restoreContext: {
      // Counted back from the last one that was saved.
      const auto steps = static_cast<std::size_t>(std::clamp(-record.number(8), 1.0, 1e3));
      if (steps > states_.size()) break;
      state_ = states_[states_.size() - steps];
      states_.resize(states_.size() - steps);
      break;
    }
    case Kind::setWorldTransform:
    case Kind::modifyWorldTransform: {
      const Matrix given{record.real(8),  record.real(16), record.real(24),
                         record.real(12), record.real(20), record.real(28)};
      const std::uint32_t mode = kind == Kind::setWorldTransform ? 4 : record.at(32);
      state_.world = mode == 1   ? Matrix()
                     : mode == 2 ? then(given, state_.world)
                     : mode == 3 ? then(state_.world, given)
                                 : given;
      break;
    }
    case Kind::selectObject:
      choose(record.at(8));
      break;
    case Kind::createPen:
    case Kind::createBrush:
    case Kind::createFont:
    case Kind::createExtendedPen:
      create(kind, record);
      break;
    case Kind::deleteObject:
      tools_.erase(record.at(8));
      break;
    case Kind::beginPath:
      isMakingPath_ = true;
      path_ = {};
      break;
    case Kind::endPath:
      isMakingPath_ = false;
      break;
    case Kind::abortPath:
      isMakingPath_ = false;
      path_ = {};
      break;
    case Kind::closeFigure:
      path_.close();
      break;
    case Kind::fillPath:
      paint(path_, true, false);
      break;
    case Kind::strokeAndFillPath:
      paint(path_, true, true);
      break;
    case Kind::strokePath:
      paint(path_, false, true);
      break;
    case Kind::selectClipPath: {
      constexpr std::uint32_t replace = 5;
      if (record.at(8) == replace) state_.clips.clear();
      if (!path_.isEmpty()) state_.clips.push_back(std::make_shared<Path>(path_));
      break;
    }
    case Kind::intersectClipRect: {
      Path path;
      const RealPoint a = record.point(8), b = record.point(16);
      for (const RealPoint corner : {a, RealPoint{b.x, a.y}, b, RealPoint{a.x, b.y}}) {
        path.isEmpty() ? path.moveTo(at(corner)) : path.lineTo(at(corner));
      }
      path.close();
      state_.clips.push_back(std::make_shared<Path>(std::move(path)));
      break;
    }
    case Kind::extendedSelectClipRegion:
      // Without a region nothing is cut out any more.
      if (record.at(8) == 0) state_.clips.clear();
      break;
    case Kind::stretchDIBits:
      drawPicture(record);
      break;
    case Kind::text:
    case Kind::textAnsi:
      drawText(record, kind == Kind::text);
      break;
    case Kind::bitBlt:
    case Kind::stretchBlt:
      if (record.size() > 100) port_.lost(Loss::unknownObject);
      break;
    default:
      break;
  }
}

}  // namespace

Result readEmf(std::string_view file, Port& port) {
  return Reader(port).read(file);
}

}  // namespace foreign
