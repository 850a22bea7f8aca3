/*
 * Turns an enhanced metafile, or an older Windows one converted first, into drawing calls on a
 * Port. The header fixes the page and the size of a screen pixel, which all later mapping needs,
 * so it is read first. Then each record is offered to set, which changes the drawing state, then
 * to cut, which changes the clip, and last to draw. Coordinates are mapped with the state of that
 * moment. Shapes go through put and most pictures through join, and both may hold something back
 * until they know what follows it.
 */
#include "filters/foreign/EmfReader.h"

#include <unicode/unistr.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <map>
#include <numbers>
#include <utility>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/CharacterSets.h"
#include "filters/foreign/Composer.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/Signs.h"
#include "filters/foreign/Unpack.h"
#include "filters/foreign/dxf/Curves.h"
#include "filters/foreign/emf/Tools.h"
#include "filters/foreign/emf/WindowsMetafile.h"
#include "geometry/Subpaths.h"
#include "names/texts/drawing.h"
#include "names/texts/exchange.h"
#include "raster/Transform.h"

namespace foreign {

namespace {

using emf::Kind;
using emf::Record;
using geometry::Box;
using geometry::FillRule;
using geometry::Path;

constexpr double pi = std::numbers::pi;

// How the units of the file become those of its screen.
constexpr std::uint32_t inPixels = 1;
// Modes 2 to 6 have units of fixed length, 7 scales both axes alike, and a higher mode scales each
// axis by itself. toPage tells them apart by comparing, so the order of these numbers matters.
constexpr std::uint32_t isotropic = 7;

// Takes 16 bytes, two corners of 8 each. They may come in either order, because the box grows to
// include both. Its top is the larger y, which is the lower edge where y runs down.
Box boxAt(const Record& record, std::size_t place) {
  Box box;
  box.include(record.point(place));
  box.include(record.point(place + 8));
  return box;
}

/// What stands there up to the end of the record, as regions do.
Path boxesFrom(const Record& record, std::size_t place, const Matrix& matrix) {
  // Each box is mapped by itself, so a turned matrix gives turned boxes and not one upright box
  // around them. A rest of fewer than 16 bytes at the end is left out.
  Path path;
  for (; place + 16 <= record.size(); place += 16)
    path.append(pathOf(boxAt(record, place), matrix));
  return path;
}

/// Whether a comment says that all is told by records of both kinds.
bool tellsBoth(const Record& comment) {
  // The mask keeps the 16 bits of the kind and the lowest flag above them, so this matches a
  // record of kind 0x4001 only if that flag is set.
  constexpr std::uint32_t headOfBoth = 0x14001;
  return comment.bytes(12, 4) == "EMF+" && (comment.at(16) & 0x1FFFF) == headOfBoth;
}

/// Whether something is drawn by the records of the newer kind that a comment holds.
bool drawsNewly(const Record& comment) {
  // The inner records begin behind the signature at 16. Each has a head of 12 bytes, with its kind
  // in the low half of the first number and its whole size in the second.
  constexpr std::size_t start = 16, head = 12;
  if (comment.bytes(12, 4) != "EMF+") return false;
  for (std::size_t place = start; place + head <= comment.size();) {
    const std::uint32_t kind = comment.at(place) & 0xFFFF, size = comment.at(place + 4);
    constexpr std::uint32_t fillRects = 0x400A, drawString = 0x401C, drawLetters = 0x4036,
                            strokeAndFill = 0x4037;
    if ((kind >= fillRects && kind <= drawString) || kind == drawLetters || kind == strokeAndFill)
      return true;
    // A size below the head, above all 0, would keep the loop in one place, and one beyond the
    // comment would lead out of it. What was passed before has drawn nothing, so the answer is
    // false.
    if (size < head || size > comment.size() - place) return false;
    place += size;
  }
  return false;
}

/// What a comment says of the areas behind it, which older programs cannot let show through.
double opacityIn(const Record& comment) {
  // Looks at the first inner record only. The top bit of its flags says that a colour stands in
  // the record itself, and the top byte of that colour is its opacity: 0x80 gives 128 / 255, about
  // 0.5. In all other cases the answer is 1. The caller must have checked the signature already.
  constexpr std::uint32_t rectangles = 0x400A, polygon = 0x400C, ellipse = 0x400E, path = 0x4014;
  const std::uint32_t kind = comment.at(16) & 0xFFFF;
  const bool isArea = kind == rectangles || kind == polygon || kind == ellipse || kind == path;
  const bool hasColour = (comment.at(16) & 0x80000000) != 0;
  return isArea && hasColour ? (comment.at(28) >> 24) / 255.0 : 1;
}

// All that saveContext copies and restoreContext brings back. The tools, the path being made, the
// waiting mask and the opacity belong to the Reader instead, and a restore leaves them as they
// are.
struct State {
  Matrix world;
  std::uint32_t mapMode = inPixels;
  // The extents start at 1, so a file that chooses a scaling mode without giving extents gets a
  // scale of 1.
  RealPoint windowOrigin, windowExtent{1, 1};
  RealPoint viewportOrigin, viewportExtent{1, 1};
  Line line{.pen = {}, .colour = emf::colourOf(0)};
  emf::Brush brush;
  emf::Font font;
  colour::Colour textColour = emf::colourOf(0);
  /// Between the lines of hatches.
  colour::Colour background = emf::colourOf(0xFFFFFF);
  bool hasBackground = true;
  FillRule rule = FillRule::evenOdd;
  // An angle in degrees, not the ratio that the file gives; setMitreLimit converts it.
  double sharpestMitre = geometry::Pen().sharpestMitre;
  bool turnsClockwise = false;
  bool invertsPixels = false;
  std::uint32_t align = 0;
  // Kept in the units of the file and mapped only when it is used, so a change of the mapping
  // between two records also moves the point from which the next line starts.
  RealPoint place;
  Clip clip;
};

// One object reads one file. Nothing resets the state, the tools or the mask between calls of
// read, so readEmf makes a new Reader each time.
class Reader {
 public:
  explicit Reader(Port& port) : port_(port) {}

  Result read(std::string_view file);

 private:
  void readHeader(const Record& record);
  bool set(Kind kind, const Record& record);
  bool cut(Kind kind, const Record& record);
  void draw(Kind kind, const Record& record);
  void drawCurves(Kind kind, const Record& record);
  void drawMixed(const Record& record, bool isShort);
  void drawSeveral(const Record& record, bool isShort, bool areAreas);
  void drawBox(Kind kind, const Record& record);
  void drawArc(Kind kind, const Record& record);
  void drawRegion(Kind kind, const Record& record);
  void drawPixel(const Record& record);
  void drawText(Kind kind, const Record& record);
  void drawPicture(Kind kind, const Record& record);
  struct JoinedPicture {
    Picture picture;
    emf::Joining joining = emf::Joining::replacing;
    Clip clip;
  };
  void join(JoinedPicture next);
  void show(const JoinedPicture& joined);
  /// Of which nothing followed that it is for.
  void showMask();
  void drawGradients(const Record& record);
  void choose(std::uint32_t number);

  Matrix toPage() const;
  Point at(RealPoint p) const { return rounded(toPage().map(p)); }
  /// Adds to the path that is being made, or draws at once.
  void show(Path path, bool fills);
  /// The same for a line that begins where the last one has ended.
  void goOn(const Path& line);
  void paint(const Path& path, bool fills, bool draws);
  /// What the brush and the pen make of a shape.
  Shape inkedShape(bool fills, bool draws) const;
  void paintPath(bool fills, bool draws);
  void fill(const Path& area, const colour::Colour& colour);
  colour::Colour colourOf(const emf::Brush& brush) const;
  void put(const Shape& shape);

  Port& port_;
  // Members are initialised in the order of their declaration, and this one is given port_, so it
  // has to stay below it.
  Composer composer_{port_};
  Rect page_;
  // From pixels of the file's screen to the page. Its a is the width of a pixel and its e the
  // height, negative because y runs down on the screen and up on the page.
  Matrix device_;
  State state_;
  std::vector<State> states_;
  // By the numbers that the file gives them. Choosing a tool copies it into the state, so one that
  // is deleted or replaced while chosen goes on drawing as before.
  std::map<std::uint32_t, emf::Tool> tools_;
  // Already in page coordinates: each piece is mapped when its record is read, and later changes
  // of the mapping do not move it. It outlives endPath, until it is painted, used as a clip, or
  // dropped by a new beginPath or an abortPath.
  Path path_;
  bool isMakingPath_ = false;
  /// Whose letters belong to the path.
  std::vector<Text> texts_;
  bool hasDrawn_ = false;
  // Told by the latest comment of the newer kind, and used for the fills of the older records that
  // follow until another such comment changes it.
  double opacity_ = 1;
  /// Without a clip, programs fill a shape so: they invert all around it, paint it black, and
  /// invert the same again.
  enum class Inverting { no, once, again } inverting_ = Inverting::no;
  Clip::Part invertedArea_ = {};
  /// It may be a mask for the picture that follows.
  std::optional<JoinedPicture> mask_;
};

// Maps in three steps: the world transform, then window to viewport, which ends in pixels, then
// device_ to the page. It is worked out anew at each call, because records may change any part of
// the state in between.
Matrix Reader::toPage() const {
  const State& s = state_;
  constexpr double lengths[] = {0.1 * unitsPerMillimetre, 0.01 * unitsPerMillimetre,
                                0.01 * unitsPerInch, 0.001 * unitsPerInch, unitsPerInch / 1440.0};
  RealPoint scale{1, 1};
  // An extent of 0 would divide by zero; the scale then stays 1.
  if (s.mapMode >= isotropic && s.windowExtent.x != 0 && s.windowExtent.y != 0) {
    scale = {s.viewportExtent.x / s.windowExtent.x, s.viewportExtent.y / s.windowExtent.y};
    // The smaller scale serves both axes, and each keeps its own sign so that mirroring survives.
    // A viewport of 100 by 100 on a window of 200 by 400 gives 0.5 and 0.25, and so 0.25 for both.
    const double both = std::min(std::abs(scale.x), std::abs(scale.y));
    if (s.mapMode == isotropic)
      scale = {std::copysign(both, scale.x), std::copysign(both, scale.y)};
  } else if (s.mapMode > inPixels && s.mapMode < isotropic) {
    // Divided by the pixel size because device_ multiplies by it again: a unit of 0.1 mm is 0.4 of
    // a pixel that is 0.25 mm wide. As device_.e is negative, y runs up in these modes.
    scale = {lengths[s.mapMode - 2] / device_.a, lengths[s.mapMode - 2] / device_.e};
  }
  // The window origin lands on the viewport origin. With a scale of 2, a window origin of 10 and a
  // viewport origin of 5, an x of 12 becomes 2 * 12 + 5 - 2 * 10 = 9.
  const Matrix window{scale.x, 0,       s.viewportOrigin.x - s.windowOrigin.x * scale.x,
                      0,       scale.y, s.viewportOrigin.y - s.windowOrigin.y * scale.y};
  return then(then(s.world, window), device_);
}

// Sets device_ and page_ and begins the page, so it has to come before any other record is handled
// and before anything is drawn.
void Reader::readHeader(const Record& record) {
  // The picture's frame in hundredths of a millimetre, and the screen that it was made for.
  constexpr double step = unitsPerMillimetre / 100.0;
  // The size of one pixel from the screen's size in pixels and in millimetres: 1920 pixels on 480
  // mm make 0.25 mm each. If either number is missing or not positive, 96 pixels to the inch are
  // taken.
  const auto pixel = [&](std::size_t pixels, std::size_t millimetres) {
    const double count = record.number(pixels);
    return count > 0 && record.number(millimetres) > 0
               ? record.number(millimetres) * unitsPerMillimetre / count
               : unitsPerInch / 96.0;
  };
  const double x = pixel(72, 80), y = pixel(76, 84);
  Box frame = mapped(boxAt(record, 24), Matrix::scaling(step, step));
  // Some programs leave it empty, and tell only which pixels are drawn.
  if (frame.left == frame.right || frame.bottom == frame.top)
    frame = mapped(boxAt(record, 8), Matrix::scaling(x, y));
  // At least a hundredth of a millimetre, so that the page has an area even if both the frame and
  // the bounds are empty.
  const double width = std::max(frame.right - frame.left, step),
               height = std::max(frame.top - frame.bottom, step);
  // Puts the middle of the frame at the origin of the page and turns y round. frame.bottom is the
  // smallest y, so the upper edge on the screen, and it lands at height / 2.
  device_ = {x, 0, -frame.left - width / 2, 0, -y, frame.bottom + height / 2};
  page_ = {toUnit(-width / 2), toUnit(height / 2), toUnit(width / 2), toUnit(-height / 2)};
  port_.beginPage({page_, {}});
}

// A file that breaks off, or has a record of impossible size, is drawn up to that place, and its
// page is ended properly, but the result is still a failure. Only the end record makes a file
// whole.
Result Reader::read(std::string_view file) {
  constexpr std::size_t header = 88;
  // Checked before the port is touched, so a file of another kind fails without having begun a
  // page.
  if (file.size() < header || numberAt<std::uint32_t>(file, 0) != std::uint32_t(Kind::header)) {
    return Result::failure(texts::importDamaged);
  }
  readHeader(Record(file));
  bool isWhole = false;
  bool hasNewerRecords = false, hasBoth = false;
  for (std::size_t place = 0; place + 8 <= file.size() && !isWhole;) {
    const auto kind = static_cast<Kind>(numberAt<std::uint32_t>(file, place));
    const std::size_t size = numberAt<std::uint32_t>(file, place + 4);
    // Every record has at least a kind and a size, 8 bytes. A smaller size could stop the loop
    // from moving on, and a larger one than the rest would read past the file.
    if (size < 8 || size > file.size() - place) break;
    const Record record(file.substr(place, size));
    isWhole = kind == Kind::end;
    hasNewerRecords = hasNewerRecords || (kind == Kind::comment && drawsNewly(record));
    hasBoth = hasBoth || (kind == Kind::comment && tellsBoth(record));
    if (kind == Kind::comment && record.bytes(12, 4) == "EMF+") opacity_ = opacityIn(record);
    // The order counts: a record goes on only if the step before it returned false, so draw sees
    // just what neither changes the state nor the clip.
    if (!set(kind, record) && !cut(kind, record)) draw(kind, record);
    place += size;
  }
  // A mask that still waits has no picture to follow it, so it is shown for itself, before the
  // composer finishes.
  showMask();
  // If the older records do not repeat what the newer ones draw, something is missing from the
  // page. If they drew nothing at all, the file fails below, even when it is whole.
  if (hasNewerRecords && !hasBoth) port_.lost(Loss::unknownObject);
  composer_.finish();
  port_.endPage();
  if (hasNewerRecords && !hasDrawn_) return Result::failure(texts::importOnlyEmfPlus);
  return isWhole ? Result() : Result::failure(texts::importDamaged);
}

// Follows the trick described at inverting_. A first inverting shape is not drawn and sets once.
// The next plain one is not drawn either, but kept as invertedArea_, and sets again. An inverting
// shape after that is drawn, cut to the kept area. The next plain shape is drawn as usual and goes
// back to no.
void Reader::put(const Shape& shape) {
  showMask();
  hasDrawn_ = true;
  if (state_.invertsPixels && inverting_ == Inverting::again) {
    // A copy, since the kept area must limit this one shape and not the clip of the state.
    Clip clip = state_.clip;
    clip.parts.push_back(invertedArea_);
    composer_.shape(shape, clip, {});
  } else if (state_.invertsPixels) {
    inverting_ = Inverting::once;
  } else if (inverting_ == Inverting::once) {
    inverting_ = Inverting::again;
    invertedArea_ = {shape.path, shape.rule};
  } else {
    inverting_ = Inverting::no;
    composer_.shape(shape, state_.clip, {});
  }
}

// For a brush in two colours, brush.colour holds no colour but the share of the background in each
// channel: 0 gives the text colour and 255 the background. Between 100 and 200, a share of 51
// gives 120. It is mixed at each use, so later changes of either colour count.
colour::Colour Reader::colourOf(const emf::Brush& brush) const {
  if (!brush.isInTwoColours) return brush.colour;
  const auto mixed = [&](std::size_t i) {
    return toUnit(std::lerp(double(state_.textColour[i]), double(state_.background[i]),
                            brush.colour[i] / 255.0));
  };
  return colour::Colour::rgb(mixed(0), mixed(1), mixed(2));
}

void Reader::fill(const Path& area, const colour::Colour& colour) {
  put({.path = std::make_shared<Path>(area), .fill = {colour}});
}

void Reader::paintPath(bool fills, bool draws) {
  // Takes the path out, so that the next one starts empty. The letters below are taken in the same
  // way.
  paint(std::exchange(path_, {}), fills, draws);
  const Shape inked = inkedShape(fills, draws);
  // Texts go straight to the composer and not through put, so a waiting mask has to be shown first
  // or it would end up above them. Without texts, put alone decides.
  if (!texts_.empty()) showMask();
  for (Text& text : std::exchange(texts_, {})) {
    text.fill = inked.fill;
    text.line = inked.line;
    hasDrawn_ = true;
    composer_.text(text, state_.clip, {}, text.size / 4);
  }
}

void Reader::paint(const Path& path, bool fills, bool draws) {
  Shape shape = inkedShape(fills, draws);
  // Returns before put, so an empty path or one without ink neither ends the wait of a mask nor
  // counts as something drawn.
  if (path.points.size() < 2 || (shape.fill.isNone() && shape.line.isNone())) return;
  // Fill and line share one path, so with a fill the pen also follows the edges that close open
  // figures.
  shape.path = std::make_shared<Path>(fills ? geometry::allClosed(path) : path);
  put(shape);
}

Shape Reader::inkedShape(bool fills, bool draws) const {
  Shape shape;
  shape.rule = state_.rule;
  const emf::Brush& brush = state_.brush;
  // Behind hatches the background is filled only in opaque mode; a brush without hatches fills
  // with its own colour whatever the mode.
  if (fills && (brush.degrees.empty() || state_.hasBackground)) {
    shape.fill.colour = brush.degrees.empty() ? colourOf(brush) : state_.background;
    shape.fill.opacity = opacity_;
  }
  for (const double degrees : fills ? brush.degrees : std::vector<double>()) {
    // Hatches do not grow with the units of the file: their lines lie 8 pixels apart at 96 to the
    // inch, a twelfth of an inch, and are one pixel wide.
    constexpr double spacing = 8 * unitsPerInch / 96.0;
    shape.fill.hatch.push_back({{},
                                degrees,
                                Matrix::rotation(degrees).mapVector({0, spacing}),
                                {.pen = {.width = spacing / 8}, .colour = brush.colour}});
  }
  if (draws) {
    shape.line = state_.line;
    geometry::Pen& pen = shape.line.pen;
    // Dashes count in widths of the pen. They are copied before the pen is mapped and set anew
    // from the final width, so that mapping does not scale them a second time. For a hairline the
    // unit is half a millimetre, and a dash of 3 becomes 1.5 mm.
    const std::vector<double> dashes = pen.dashes;
    pen = mapped(pen, toPage());
    pen.sharpestMitre = state_.sharpestMitre;
    // Thin lines have dashes that can be seen all the same.
    const double unit = pen.width > fills::Outline::hairline ? pen.width : unitsPerMillimetre / 2.0;
    pen.width = std::max(pen.width, double(fills::Outline::hairline));
    for (std::size_t i = 0; i < pen.dashes.size(); ++i)
      pen.dashes[i] = dashes[i % dashes.size()] * unit;
  }
  return shape;
}

void Reader::show(Path path, bool fills) {
  isMakingPath_ ? path_.append(path) : paint(path, fills, true);
}

void Reader::goOn(const Path& line) {
  // Within an open figure only the segments are added, without the move at their start. A second
  // move would split the figure, and closing it would then join the wrong points.
  if (!isMakingPath_ || path_.isEmpty() || path_.types.back().isClosed()) return show(line, false);
  for (const geometry::SegmentPlace place : geometry::segmentsOf(line))
    appendSegment(path_, place.segment());
}

void Reader::drawCurves(Kind kind, const Record& record) {
  const bool isShort = kind >= Kind::polyBezier16;
  // The kinds with 16-bit coordinates lie 83 above those with 32 bits, such as 85 and 2, so one
  // set of comparisons serves both. This holds for the ten kinds that draw sends here.
  const auto plain = isShort ? static_cast<Kind>(std::uint32_t(kind) - 83) : kind;
  const bool goesOn = plain == Kind::polyBezierTo || plain == Kind::polylineTo;
  const bool isCurved = plain == Kind::polyBezier || plain == Kind::polyBezierTo;
  const Matrix page = toPage();
  const std::size_t step = isShort ? 4 : 8;
  std::vector<Point> points;
  // The kinds that go on leave their first point out of the record, since it is the current place.
  // They also move that place to the last point read, which the other kinds do not.
  if (goesOn) points.push_back(rounded(page.map(state_.place)));
  // The count comes from the file, so the size of the record limits the loop too.
  for (std::size_t i = 0, place = 28; i < record.at(24) && place + step <= record.size();
       ++i, place += step) {
    const RealPoint point = isShort ? record.shortPoint(place) : record.point(place);
    points.push_back(rounded(page.map(point)));
    if (goesOn) state_.place = point;
  }
  if (points.empty()) return;
  Path path;
  path.moveTo(points.front());
  // A curve needs three points behind the one where it starts. Of 6 points, 1 to 3 make a curve,
  // and 4 and 5 are dropped because a third is missing.
  for (std::size_t i = 1; i + (isCurved ? 3 : 1) <= points.size(); i += isCurved ? 3 : 1) {
    isCurved ? path.curveTo(points[i], points[i + 1], points[i + 2]) : path.lineTo(points[i]);
  }
  if (plain == Kind::polygon) path.close();
  goesOn ? goOn(path) : show(std::move(path), plain == Kind::polygon);
}

/// Points, and behind them a byte for each that says what it is.
void Reader::drawMixed(const Record& record, bool isShort) {
  constexpr int closes = 1, line = 2, curve = 4;
  const std::size_t step = isShort ? 4 : 8;
  const std::string_view types = record.bytes(28 + step * record.at(24), record.at(24));
  // Reading a point also makes it the current place, so each point must be read once and in order.
  const auto next = [&](std::size_t i) {
    return at(state_.place =
                  isShort ? record.shortPoint(28 + i * step) : record.point(28 + i * step));
  };
  Path path;
  for (std::size_t i = 0; i < types.size(); ++i) {
    // Without the closing bit, 3 is a line like 2, and 5 a curve like 4. Whatever is neither a
    // line nor a curve with all its points begins a new figure.
    const int type = types[i] & ~closes;
    const bool draws = type == line || (type == curve && i + 2 < types.size());
    if (draws && (path.isEmpty() || path.types.back().isClosed())) path.moveTo(at(state_.place));
    if (!draws) {
      path.moveTo(next(i));
    } else if (type == line) {
      path.lineTo(next(i));
    } else {
      // Read in two declarations ahead of the call, because the order in which arguments are
      // evaluated is not fixed. Afterwards i stands at the third point of the curve, whose type
      // carries the closing bit tested below.
      const Point first = next(i++), second = next(i++);
      path.curveTo(first, second, next(i));
    }
    if (types[i] & closes) path.close();
  }
  show(std::move(path), false);
}

void Reader::drawSeveral(const Record& record, bool isShort, bool areAreas) {
  // Each figure has a count of 4 bytes, so there cannot be more of them than the record has room
  // for. This keeps a damaged number from making a very long loop.
  const std::size_t lines = std::min<std::size_t>(record.at(24), record.size() / 4);
  const std::size_t step = isShort ? 4 : 8;
  // All counts come first, then the points of all figures without gaps, so place runs on from one
  // figure to the next.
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
  show(std::move(path), areAreas);
}

// Treats all three kinds as a box with rounded corners: an ellipse has corners as large as the
// box, and a rectangle has none.
void Reader::drawBox(Kind kind, const Record& record) {
  const Box box = boxAt(record, 8);
  const RealPoint size{box.right - box.left, box.top - box.bottom};
  const RealPoint corner = kind == Kind::ellipse          ? size
                           : kind == Kind::roundRectangle ? record.point(24)
                                                          : RealPoint();
  // The record gives the whole width and height of the corner ellipse, and half of the box is the
  // most that fits. A box of 100 by 40 with corners of 60 by 60 gets radii of 30 and 20.
  const RealPoint radius{std::min(corner.x, size.x) / 2, std::min(corner.y, size.y) / 2};
  if (radius.x <= 0 || radius.y <= 0) return show(pathOf(box, toPage()), true);
  Path path;
  // Goes round by growing angle: right and top, left and top, left and bottom, right and bottom,
  // where top is the larger y. The angles fit these corners, so the order must not change.
  for (int quarter = 0; quarter < 4; ++quarter) {
    const RealPoint centre{quarter % 3 == 0 ? box.right - radius.x : box.left + radius.x,
                           quarter < 2 ? box.top - radius.y : box.bottom + radius.y};
    const Matrix circle = then({radius.x, 0, centre.x, 0, radius.y, centre.y}, toPage());
    const double from = quarter * pi / 2;
    const Point start = rounded(circle.map(RealPoint{std::cos(from), std::sin(from)}));
    // The straight side between two corners. The quarters of an ellipse meet in one point and need
    // none.
    if (quarter > 0 && kind != Kind::ellipse) path.lineTo(start);
    dxf::appendArc(path, circle, from, from + pi / 2, quarter == 0);
  }
  path.close();
  show(std::move(path), true);
}

void Reader::drawArc(Kind kind, const Record& record) {
  const Box box = boxAt(record, 8);
  // Takes the circle of radius 1 around the origin to the unit square, and from there onto the
  // box.
  Matrix circle = then({0.5, 0, 0.5, 0, 0.5, 0.5}, onto(box));
  const auto angle = [&](std::size_t place) {
    // Measured on the circle and not on the stretched ellipse. Only the direction from the centre
    // counts, so the points of the record need not lie on the curve.
    const RealPoint arm = circle.inverted().map(record.point(place));
    return std::atan2(arm.y, arm.x);
  };
  // Against the hands of a clock, while y runs down.
  double from = angle(24), to = angle(32);
  // Makes the angle run the way the state asks. Against the clock, from 0 to pi / 2 becomes 0 to
  // -3 pi / 2, three quarters of a turn. Equal angles become a whole turn, not an empty arc.
  if (state_.turnsClockwise ? to <= from : to >= from)
    to += state_.turnsClockwise ? 2 * pi : -2 * pi;
  if (kind == Kind::angleArc) {
    // This kind gives a centre, a radius and angles in degrees, and replaces all that was worked
    // out above. The signs turn because y runs down: a start of 90 and a sweep of 90 give -pi / 2
    // to -pi.
    circle = {record.number(16), 0, record.number(8), 0, record.number(16), record.number(12)};
    from = -record.real(20) * pi / 180;
    to = from - std::clamp(record.real(24), -360.0, 360.0) * pi / 180;
  }
  const bool goesOn = kind == Kind::arcTo || kind == Kind::angleArc;
  Path path;
  // A straight line leads from the current place to the start of the arc, and the end of the arc
  // becomes the new place. The old place must be used before it is overwritten.
  if (goesOn) {
    path.moveTo(at(state_.place));
    path.lineTo(at(circle.map(RealPoint{std::cos(from), std::sin(from)})));
    state_.place = circle.map(RealPoint{std::cos(to), std::sin(to)});
  }
  dxf::appendArc(path, then(circle, toPage()), from, to, !goesOn);
  if (goesOn) return goOn(path);
  // The origin of the circle is the centre of the ellipse, so closing afterwards draws the second
  // straight side.
  if (kind == Kind::pie) path.lineTo(at(circle.map(RealPoint())));
  if (kind != Kind::arc) path.close();
  show(std::move(path), kind != Kind::arc);
}

void Reader::choose(std::uint32_t number) {
  const auto made = tools_.find(number);
  // The file's own tools come first. The exclusive or takes the mark off a stock number, but puts
  // it on a number that lacks it, so that an unknown 0 is not taken for stock tool 0. An unknown
  // number leaves the state as it is.
  const std::optional<emf::Tool> tool =
      made != tools_.end() ? made->second : emf::stockTool(number ^ emf::stockObject);
  if (!tool) return;
  if (const auto* line = std::get_if<Line>(&*tool)) state_.line = *line;
  if (const auto* brush = std::get_if<emf::Brush>(&*tool)) state_.brush = *brush;
  if (const auto* font = std::get_if<emf::Font>(&*tool)) state_.font = *font;
}

void Reader::drawRegion(Kind kind, const Record& record) {
  const bool hasBrush = kind == Kind::fillRegion;
  const emf::Brush before = state_.brush;
  if (hasBrush) choose(record.at(28));
  // The number of the brush takes 4 bytes, which moves the boxes from 60 to 64. It serves for this
  // record only, so the brush chosen before is put back afterwards.
  paint(boxesFrom(record, hasBrush ? 64 : 60, toPage()), true, false);
  state_.brush = before;
}

/// One of the screen, however large the units are.
void Reader::drawPixel(const Record& record) {
  const RealPoint place = toPage().map(record.point(8));
  fill(pathOf({place.x, place.y + device_.e, place.x + device_.a, place.y}), record.colour(16));
}

void Reader::drawText(Kind kind, const Record& record) {
  constexpr std::uint32_t isOnBox = 2, areGlyphs = 0x10, hasNoBox = 0x100, areBytes = 0x200,
                          hasHeights = 0x2000;
  constexpr std::uint32_t updatesPlace = 1, centred = 6, right = 2, baseline = 24, bottom = 8;
  const bool isSmall = kind == Kind::smallText;
  const std::size_t count = record.at(isSmall ? 16 : 44);
  const std::uint32_t options = record.at(isSmall ? 20 : 52);
  // Small texts begin right behind their fixed part, or behind the box of 16 bytes if there is
  // one; the other kinds tell the place themselves.
  const std::size_t start = !isSmall ? record.at(48) : options & hasNoBox ? 36 : 52;
  // Programs fill boxes so, too, with no text at all.
  if ((options & isOnBox) && !(isSmall && (options & hasNoBox)))
    fill(pathOf(boxAt(record, isSmall ? 36 : 56), toPage()), state_.background);
  // Numbers of glyphs in a font that is not in the file.
  if (options & areGlyphs) return port_.lost(Loss::unknownObject);
  std::u16string characters;
  if (kind == Kind::textAnsi) {
    const std::string_view bytes = record.bytes(start, count);
    const icu::UnicodeString text(bytes.data(), int(bytes.size()),
                                  encodingOf(state_.font.characterSet));
    characters.assign(text.getBuffer(), std::size_t(text.length()));
  } else if (isSmall && (options & areBytes)) {
    // Each byte is one character from 0 to 255. Without the cast, a signed char such as 0xE9 would
    // widen to 0xFFE9.
    for (const char byte : record.bytes(start, count))
      characters += static_cast<unsigned char>(byte);
  } else {
    characters = record.characters(start, count);
  }
  const Matrix page = toPage();
  const double scale = page.meanScale();
  // Also stops a mapping that flattens everything, since the scale divides below.
  if (characters.empty() || !(scale > 0)) return;
  const emf::Font& font = state_.font;
  Text text;
  text.characters = toUtf8(characters);
  text.family = font.family;
  tellSigns(text.characters, text.family, "serif");
  text.style = font.style;
  text.size = font.size * scale;
  text.isUnderlined = font.isUnderlined;
  text.isStruckOut = font.isStruckOut;
  text.fill.colour = state_.textColour;
  // The bits of centred include the bit of right, as those of baseline include that of bottom
  // further down, so the larger pattern has to be compared first and as a whole.
  text.anchor = (state_.align & centred) == centred ? Text::Anchor::middle
                : state_.align & right              ? Text::Anchor::end
                                                    : Text::Anchor::start;
  const std::size_t distances = isSmall ? 0 : record.at(72);
  double width = 0;
  const std::size_t last = characters.find_last_not_of(u' ');
  // Adds up the distances to find where words and gaps lie. For "a b" with 10, 5 and 10 at a scale
  // of 1, the blank goes from 10 to 15, the last letter starts at 15 and the width is 25. Blanks
  // at the end count in the width but are not listed.
  for (std::size_t i = 0; distances != 0 && i < characters.size(); ++i) {
    const double from = width;
    text.lastLetter = from * scale;
    width += record.number(distances + (options & hasHeights ? 8 : 4) * i);
    if (characters[i] != u' ' || i > last) continue;
    if (i == 0 || characters[i - 1] != u' ') text.blanks.push_back({from * scale, 0});
    text.blanks.back().to = width * scale;
  }
  text.width = std::max(width * scale, 0.0);
  const RealPoint place =
      state_.align & updatesPlace ? state_.place : record.point(isSmall ? 8 : 36);
  // In the units of the file, like the place itself, and after this text has taken its own place
  // from it.
  if (state_.align & updatesPlace) state_.place.x += width;
  // How far the baseline lies below the given place, in font sizes: nothing for the baseline
  // itself, 0.2 above it for the bottom, and 0.9 below it for the top.
  const double down = (state_.align & baseline) == baseline ? 0
                      : state_.align & bottom               ? -0.2
                                                            : 0.9;
  // The size of the text already includes the scale of the page, so it is divided out here before
  // page applies it again. The shift to the baseline comes before the turn, so that slanted text
  // turns about its given place.
  const Matrix upright =
      then({1 / scale, 0, 0, 0, -1 / scale, down * font.size}, Matrix::rotation(-font.degrees));
  // Letters stand on their feet even where y runs up.
  const Matrix facing = Matrix::scaling(1, page.determinant() > 0 ? -1 : 1);
  text.matrix = then(then(then(upright, facing), Matrix::translation(place.x, place.y)), page);
  // Such letters wait without paint. paintPath gives them fill and line, or cut makes a clip of
  // them.
  if (isMakingPath_) return texts_.push_back(std::move(text));
  // White is what it is unless somebody has chosen it.
  if (state_.hasBackground && state_.background != emf::colourOf(0xFFFFFF) && text.width > 0) {
    // Relies on the anchors counting start, middle and end as 0, 1 and 2, which moves the box left
    // by nothing, half the width or all of it.
    const double left = -text.width * int(text.anchor) / 2;
    fill(pathOf({left, -0.2 * text.size, left + text.width, 0.9 * text.size}, text.matrix),
         state_.background);
  }
  showMask();
  hasDrawn_ = true;
  composer_.text(text, state_.clip, {}, text.size / 4);
}

void Reader::drawPicture(Kind kind, const Record& record) {
  // The kinds tell the same things in different places.
  const bool isDib = kind == Kind::stretchDIBits || kind == Kind::setDIBitsToDevice;
  const bool isSlanted = kind == Kind::slantedBlt;
  const RealPoint corner = record.point(24), from = record.point(isSlanted ? 48 : isDib ? 32 : 44);
  const RealPoint size = record.point(kind == Kind::stretchDIBits ? 72 : isDib ? 40 : 32);
  const RealPoint part = isSlanted              ? record.point(56)
                         : isDib                ? record.point(40)
                         : kind == Kind::bitBlt ? size
                                                : record.point(100);
  // Three corners, or one and the size.
  const RealPoint right = isSlanted ? record.point(32) - corner : RealPoint{size.x, 0};
  const RealPoint below = isSlanted ? record.point(40) : corner + RealPoint{0, size.y};
  const RealPoint up = corner - below;
  // Takes the unit square onto the picture: 0, 0 lands on its lower left corner and 0, 1 on the
  // upper left one. The third column is therefore below and not corner.
  Matrix place = then({right.x, up.x, below.x, right.y, up.y, below.y}, toPage());
  // As many pixels of the screen as it has itself, whatever the units are.
  if (kind == Kind::setDIBitsToDevice) {
    // device_.e is negative, so adding size.y of it goes down the page from the upper corner to
    // the foot, and the minus below makes the height positive.
    const RealPoint foot = toPage().map(corner) + RealPoint{0, size.y * device_.e};
    place = {size.x * device_.a, 0, foot.x, 0, -size.y * device_.e, foot.y};
  }
  const std::size_t image = isSlanted ? 96 : isDib ? 48 : 84;
  // No picture is in the record, so only an operation that needs none can draw: the brush, black
  // or white. Any other leaves the page as it is.
  if (record.at(image + 4) == 0) {
    constexpr std::uint32_t withBrush = 0x00F00021, black = 0x00000042, white = 0x00FF0062;
    const std::uint32_t operation = record.at(40);
    const Path box = pathOf({0, 0, 1, 1}, place);
    if (operation == withBrush) paint(box, true, false);
    if (operation == black || operation == white)
      fill(box, emf::colourOf(operation == black ? 0 : 0xFFFFFF));
    return;
  }
  const bool isBlended = kind == Kind::alphaBlend;
  // The lowest bit of the top byte says whether the pixels have an opacity of their own. The byte
  // below it is an opacity for the whole picture, used further down.
  raster::ImagePtr whole = emf::imageOf(record, image, isBlended && (record.at(40) >> 24 & 1));
  if (!whole) return port_.lost(Loss::damagedPicture);
  // These kinds count rows from the bottom. In a picture 100 high, a part of 30 from row 10 covers
  // rows 60 to 90 from the top.
  const double top = isDib ? whole->height() - from.y - part.y : from.y;
  const auto within = [](double value, int most) { return std::clamp(toUnit(value), 0, most); };
  const PixelRect area{within(from.x, whole->width()), within(top, whole->height()),
                       within(from.x + part.x, whole->width()),
                       within(top + part.y, whole->height())};
  // A part that comes out empty after clamping is passed over, and the whole picture is used.
  if (!area.isEmpty() && area != whole->area()) {
    if (const auto cropped = raster::cropped(*whole, area)) whole = *cropped;
  }
  const std::uint32_t operation = isSlanted ? std::uint32_t(emf::Joining::replacing)
                                            : record.at(kind == Kind::stretchDIBits ? 68 : 40);
  hasDrawn_ = true;
  if (isBlended) {
    // Blended pictures do not go through join, so a waiting mask is shown here to keep its place
    // beneath them.
    showMask();
    const Group look{.opacity = (operation >> 16 & 255) / 255.0};
    if (look.isTransparent()) composer_.beginGroup(look);
    composer_.picture({whole, place}, state_.clip, {});
    if (look.isTransparent()) composer_.end();
    return;
  }
  join({{whole, place}, static_cast<emf::Joining>(operation), state_.clip});
}

// Programs without transparent pictures draw a mask and then the picture in the same place. A
// picture that could be such a mask waits here for one step; the next one is either joined with
// it, or the mask is shown alone first.
void Reader::join(JoinedPicture next) {
  using emf::Joining;
  // The mask is taken out whatever happens next, so it cannot be drawn twice.
  const std::optional<JoinedPicture> mask = std::exchange(mask_, std::nullopt);
  // The two belong together only if their matrices are equal; pictures that merely overlap stay
  // apart.
  const bool isOnMask = mask && mask->picture.matrix == next.picture.matrix;
  if (isOnMask) {
    if (auto image = emf::seenThrough(*mask->picture.image, mask->joining, *next.picture.image,
                                      next.joining)) {
      composer_.picture({std::move(image), next.picture.matrix}, next.clip, {});
      return;
    }
  }
  // A picture that is joined by XOR before and after its mask is seen once.
  const bool comesAgain =
      isOnMask && mask->joining == Joining::byXor && next.joining == Joining::byAnd;
  if (mask && !comesAgain) show(*mask);
  const bool mayBeMask = next.joining == Joining::byAnd || next.joining == Joining::byOr ||
                         next.joining == Joining::byXor;
  if (!mayBeMask) return show(next);
  mask_ = std::move(next);
}

void Reader::show(const JoinedPicture& joined) {
  Group look;
  // Merge modes stand in for the operations on bits: multiplying with white leaves what is beneath
  // and with black makes it black, as AND does, while screen does the same the other way round, as
  // OR does. Other operations draw the picture plainly.
  if (joined.joining == emf::Joining::byAnd) look.mergeMode = fills::MergeMode::multiply;
  if (joined.joining == emf::Joining::byOr) look.mergeMode = fills::MergeMode::screen;
  if (look.isTransparent()) composer_.beginGroup(look);
  composer_.picture(joined.picture, joined.clip, {});
  if (look.isTransparent()) composer_.end();
}

// Has to run before anything reaches the composer by another way than join, or the mask would be
// drawn above what came after it. Without a mask it does nothing.
void Reader::showMask() {
  if (const auto mask = std::exchange(mask_, std::nullopt)) show(*mask);
}

/// Boxes between two corners, each of which has a colour.
void Reader::drawGradients(const Record& record) {
  constexpr std::uint32_t downwards = 1;
  constexpr std::size_t corners = 36, cornerSize = 16;
  // Modes above this one are made of triangles, not boxes.
  if (record.at(32) > downwards) return port_.lost(Loss::mesh);
  // The boxes stand behind all corners and name two of them by number, 4 bytes each.
  std::size_t place = corners + cornerSize * record.at(24);
  for (std::size_t i = 0; i < record.at(28) && place + 8 <= record.size(); ++i, place += 8) {
    const std::size_t from = corners + cornerSize * record.at(place),
                      to = corners + cornerSize * record.at(place + 4);
    const auto colourAt = [&](std::size_t corner) {
      const std::uint32_t redGreen = record.at(corner + 8);
      // Each channel has 16 bits, of which the upper 8 are kept. In 0xFF008000 red is 0x80 and
      // green is 0xFF.
      return colour::Colour::rgb(int(redGreen >> 8 & 255), int(redGreen >> 24),
                                 int(record.at(corner + 12) >> 8 & 255));
    };
    const RealPoint a = record.point(from), b = record.point(to);
    // The corners stay in the order of the record, so a box given from right to left is mirrored
    // and its first colour still lies at the first corner. Boxes without width or height are
    // passed over.
    const Matrix box = then(onto({a.x, a.y, b.x, b.y}), toPage());
    if (!box.isInvertible()) continue;
    Shape shape{.path = std::make_shared<Path>(pathOf({0, 0, 1, 1}, box))};
    // A gradient runs along x from 0 to 1. For the downward kind the matrix swaps x and y first,
    // so that it runs along the height of the box.
    shape.fill.gradient = std::make_shared<Gradient>(
        Gradient{.toPage = record.at(32) == downwards ? then({0, 1, 0, 1, 0, 0}, box) : box,
                 .stops = {{0, colourAt(from)}, {1, colourAt(to)}}});
    put(shape);
  }
}

void Reader::draw(Kind kind, const Record& record) {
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
      return drawCurves(kind, record);
    case Kind::polyDraw:
    case Kind::polyDraw16:
      return drawMixed(record, kind == Kind::polyDraw16);
    case Kind::polyPolyline:
    case Kind::polyPolygon:
      return drawSeveral(record, false, kind == Kind::polyPolygon);
    case Kind::polyPolyline16:
    case Kind::polyPolygon16:
      return drawSeveral(record, true, kind == Kind::polyPolygon16);
    case Kind::ellipse:
    case Kind::rectangle:
    case Kind::roundRectangle:
      return drawBox(kind, record);
    case Kind::angleArc:
    case Kind::arc:
    case Kind::arcTo:
    case Kind::chord:
    case Kind::pie:
      return drawArc(kind, record);
    case Kind::moveTo:
      state_.place = record.point(8);
      if (isMakingPath_) path_.moveTo(at(state_.place));
      return;
    case Kind::lineTo: {
      Path line;
      line.moveTo(at(state_.place));
      // The line has already begun at the old place when this assignment moves it.
      line.lineTo(at(state_.place = record.point(8)));
      return goOn(line);
    }
    case Kind::beginPath:
    case Kind::abortPath:
      // Both beginning and aborting drop what was gathered. endPath enters below this and keeps
      // it, for the record that paints it or cuts with it.
      path_ = {};
      texts_.clear();
      [[fallthrough]];
    case Kind::endPath:
      isMakingPath_ = kind == Kind::beginPath;
      return;
    case Kind::closeFigure:
      return path_.close();
    case Kind::fillPath:
    case Kind::strokeAndFillPath:
    case Kind::strokePath:
      return paintPath(kind != Kind::strokePath, kind != Kind::fillPath);
    case Kind::fillRegion:
    case Kind::paintRegion:
      return drawRegion(kind, record);
    case Kind::setPixel:
      return drawPixel(record);
    case Kind::text:
    case Kind::textAnsi:
    case Kind::smallText:
      return drawText(kind, record);
    case Kind::alphaBlend:
    case Kind::bitBlt:
    case Kind::setDIBitsToDevice:
    case Kind::slantedBlt:
    case Kind::stretchBlt:
    case Kind::stretchDIBits:
    case Kind::transparentBlt:
      return drawPicture(kind, record);
    case Kind::gradientFill:
      return drawGradients(record);
    case Kind::frameRegion:
    case Kind::maskBlt:
    case Kind::severalTexts:
    case Kind::severalTextsAnsi:
      return port_.lost(Loss::unknownObject);
    default:
      // Records that make a pen, brush or font end up here. A number may be used again, and then
      // the new tool replaces the old one.
      if (auto tool = toolOf(kind, record)) tools_.insert_or_assign(record.at(8), *std::move(tool));
  }
}

/// False for records that say nothing about the clip.
bool Reader::cut(Kind kind, const Record& record) {
  constexpr std::uint32_t both = 1, without = 4, replace = 5;
  Path area;
  std::uint32_t mode = kind == Kind::excludeClipRect ? without : both;
  if (kind == Kind::intersectClipRect || kind == Kind::excludeClipRect) {
    // Goes through the whole mapping of the file, unlike the regions below, which are given in
    // pixels and need device_ alone.
    area = pathOf(boxAt(record, 8), toPage());
  } else if (kind == Kind::selectClipPath) {
    mode = record.at(8);
    area = geometry::allClosed(std::exchange(path_, {}));
  } else if (kind == Kind::extendedSelectClipRegion) {
    // Boxes in pixels of the screen, behind a head. Without any nothing is cut out any more.
    mode = record.at(12);
    area = boxesFrom(record, 48, device_);
  } else {
    return false;
  }
  // Comes before the test for an empty area, so replacing the clip by nothing takes it away.
  if (mode == replace) state_.clip = {};
  if (kind == Kind::selectClipPath && !texts_.empty()) {
    std::vector<Text> letters = std::exchange(texts_, {});
    Box room;
    for (const Text& text : letters) {
      // A generous guess of the room: a full font size for each byte of UTF-8, of which there are
      // at least as many as letters. It reaches as far to the left as to the right, so it holds
      // for every anchor.
      const double width = std::max(text.width, text.size * double(text.characters.size()));
      room.include(mapped({-width, -text.size, width, text.size}, text.matrix));
    }
    state_.clip.parts.push_back({std::make_shared<Path>(pathOf(room)), FillRule::nonZero,
                                 std::make_shared<const std::vector<Text>>(std::move(letters))});
    return true;
  }
  if (area.isEmpty()) return true;
  if (mode == both || mode == replace) state_.clip.cut(area, state_.rule);
  if (mode == without) {
    // Leaves the area out by counting edges: a large box around the page is added, and with the
    // even-odd rule what lies in both is outside. The box reaches beyond the page by its width, so
    // that its own edge cuts nothing off there.
    area.append(pathOf(page_.grown(double(page_.width()))));
    state_.clip.cut(area, FillRule::evenOdd);
  }
  return true;
}

/// False for records that change nothing in how things are drawn.
bool Reader::set(Kind kind, const Record& record) {
  constexpr std::uint32_t opaque = 2, exclusiveOr = 7, clockwise = 2, alternating = 1;
  const std::uint32_t value = record.at(8);
  switch (kind) {
    case Kind::setMapMode:
      state_.mapMode = value;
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
      state_.rule = value == alternating ? FillRule::evenOdd : FillRule::nonZero;
      break;
    case Kind::setMitreLimit: {
      // Programs write it as a whole number, or as a float, which looks like a very large one.
      constexpr std::uint32_t leastFloat = 0x3F800000;
      // 0x3F800000 is 1.0 as a float. A value of 10 is taken as it is, and 0x41200000 is read as
      // the float 10.
      const double longest = value < leastFloat ? value : std::bit_cast<float>(value);
      // Turns the ratio of mitre length to line width into the sharpest angle that still gets a
      // mitre: 10 gives about 11.5 degrees. Ratios below 1 are ignored, since the arcsine has no
      // value for them.
      if (longest >= 1) state_.sharpestMitre = 2 * std::asin(1 / longest) * 180 / std::numbers::pi;
      break;
    }
    case Kind::setRasterOperation:
      state_.invertsPixels = value == exclusiveOr;
      break;
    case Kind::setArcDirection:
      state_.turnsClockwise = value == clockwise;
      break;
    case Kind::setBackgroundMode:
      state_.hasBackground = value == opaque;
      break;
    case Kind::setBackgroundColour:
      state_.background = record.colour(8);
      break;
    case Kind::setTextAlign:
      state_.align = value;
      break;
    case Kind::setTextColour:
      state_.textColour = record.colour(8);
      break;
    case Kind::saveContext:
      // The limit keeps a damaged file from filling the memory with states.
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
      // The file gives the matrix column by column and Matrix takes it row by row, hence the
      // crossed places.
      const Matrix given{record.real(8),  record.real(16), record.real(24),
                         record.real(12), record.real(20), record.real(28)};
      const std::uint32_t mode = kind == Kind::setWorldTransform ? 4 : record.at(32);
      // Mode 2 applies the given matrix before the present one and mode 3 after it, which differ
      // as soon as one of them turns or shifts. Setting the transform is the same as mode 4, which
      // replaces it.
      state_.world = mode == 1   ? Matrix()
                     : mode == 2 ? then(given, state_.world)
                     : mode == 3 ? then(state_.world, given)
                                 : given;
      break;
    }
    case Kind::selectObject:
      choose(value);
      break;
    case Kind::deleteObject:
      tools_.erase(value);
      break;
    default:
      return false;
  }
  return true;
}

}  // namespace

// The view may point into content from here on, so content has to live until read returns. If
// unpacking yields nothing, the packed bytes go on to read, which refuses them for lack of a
// header.
Result readEmf(std::string_view file, Port& port) {
  const std::string content = isGzip(file) ? unpacked(file) : "";
  if (!content.empty()) file = content;
  return emf::isWindowsMetafile(file) ? Reader(port).read(emf::enhanced(file))
                                      : Reader(port).read(file);
}

}  // namespace foreign
