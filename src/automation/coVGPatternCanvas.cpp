/*
 * Lets macros draw patterns of black and white dots and manage those in the program's library. The
 * type table sends each change through drawn, which refuses fixed canvases, runs the drawing
 * method and writes the dots back if they differ; the methods themselves check none of this.
 * Points, lines and areas drop what lies outside the canvas. x_ and y_ are a pen that plotPoint
 * and drawLine read and move, so relative places depend on earlier calls.
 */
#include "module/automation/coVGPatternCanvas.h"

#include "fills/Library.h"
#include "module/automation/Bound.h"
#include "module/automation/CanvasText.h"
#include "names/texts/macros.h"
#include "panels/UserLibrary.h"

namespace {

/// What the flags of PlotPoint and DrawLine mean. Places are told from the last one that was drawn.
enum Drawing {
  // In drawLine this concerns the start, and only together with hasStart.
  isRelative = 1,
  // Without it State is ignored and the dots are black.
  hasColour = 2,
  hasStart = 4,
  // Counts from the start of the line, not from the pen.
  isEndRelative = 8,
  isBox = 16,
  // Wins over isBox when both are set.
  isFilled = 32,
};

constexpr int sides[] = {16, 32, 64};

// A reference to the library's own list, so changes made through it need no copying back.
std::vector<fills::DotPattern::Dots>& known() {
  return fills::Library::ofProgram().dotPatterns();
}

}  // namespace

// The method is a template argument, so one wrapper serves the whole table. A call that changes no
// dot writes nothing, and one that fails leaves by its exception before the write.
template <auto draw, class... Arguments>
void coVGPatternCanvas::drawn(Arguments... arguments) {
  if (isFixed_) com::fail(E_FAIL, texts::automationReadOnly);
  const Dots before = dots_;
  (this->*draw)(std::move(arguments)...);
  if (pattern_.write && dots_ != before) pattern_.write(dots_);
}
// Each part starts with the pen where it was at the beginning, so relative lines come out the same
// in all of them. Without parts the call runs once.
void coVGPatternCanvas::forEachPart(const std::function<void()>& call) {
  if (!pattern_.forEachPart) return call();
  pattern_.forEachPart([&, x = x_, y = y_] {
    checkAlive();
    x_ = x;
    y_ = y;
    call();
  });
}
void coVGPatternCanvas::plot(int x, int y, bool isBlack) {
  if (isInside(x, y)) dots_.set(x, y, isBlack);
}

// ---- Size and content

int coVGPatternCanvas::size() const {
  // 16, 32 and 64 give 0, 1 and 2. Other canvases, such as 48 by 48 or 16 by 32, give 3, which
  // setSize does not accept.
  const auto side = std::ranges::find(sides, width());
  return width() == height() ? int(side - std::begin(sides)) : int(std::size(sides));
}
void coVGPatternCanvas::setSize(int size) {
  needWithin("Size", size, 0, int(std::size(sides)) - 1);
  dots_ = Dots(sides[size], sides[size]);
}
// The canvas is made anew just as in clear, so the drawing is lost; setHeight and setSize do the
// same.
void coVGPatternCanvas::setWidth(int width) {
  needWithin("Width", width, 1, widestCanvas);
  dots_ = Dots(width, height());
}
void coVGPatternCanvas::setHeight(int height) {
  needWithin("Height", height, 1, widestCanvas);
  dots_ = Dots(width(), height);
}
// Reading outside the canvas is an error, while setPixel ignores such places.
bool coVGPatternCanvas::pixel(int x, int y) const {
  needWithin("X", x, 0, width() - 1);
  needWithin("Y", y, 0, height() - 1);
  return dots_.at(x, y);
}
void coVGPatternCanvas::setPixel(int x, int y, bool isBlack) {
  plot(x, y, isBlack);
}
int coVGPatternCanvas::index() const {
  const auto found = std::ranges::find(known(), dots_);
  return found == known().end() ? 0 : int(found - known().begin()) + 1;
}
std::string coVGPatternCanvas::data() const {
  return textOfCanvas(dots_);
}
// The text is read completely before dots_ is replaced, so a bad one leaves the drawing as it was.
void coVGPatternCanvas::setData(const std::string& text) {
  auto dots = canvasOfText(text);
  if (!dots) com::fail(E_FAIL, texts::automationBadCanvas);
  dots_ = std::move(*dots);
}
void coVGPatternCanvas::clear() {
  dots_ = Dots(width(), height());
}
void coVGPatternCanvas::copyFrom(ComPtr<coVGPatternCanvas> other) {
  if (!other) throw com::Error(E_INVALIDARG);
  dots_ = other->dots_;
}
void coVGPatternCanvas::loadPattern(int index) {
  if (index < 1 || index > int(known().size()))
    com::fail(E_FAIL, texts::automationNoPattern, {std::to_string(index)});
  dots_ = known()[std::size_t(index - 1)];
}

// ---- Areas

void coVGPatternCanvas::fillArea(int x1, int y1, int x2, int y2, bool isBlack) {
  // Corners may come in any order. Cutting them to the canvas bounds the loops: at width 16, x
  // from 20 to 30 gives left 20 and right 15, so nothing is drawn.
  const int right = std::min(std::max(x1, x2), width() - 1);
  const int bottom = std::min(std::max(y1, y2), height() - 1);
  for (int y = std::max(std::min(y1, y2), 0); y <= bottom; ++y)
    for (int x = std::max(std::min(x1, x2), 0); x <= right; ++x) dots_.set(x, y, isBlack);
}
// The dot at x1, y1 lands on x, y and the rest follows towards x2, y2, so swapped corners mirror
// the copy. Reading from a copy keeps overlapping areas intact. With x at -3 the first column
// taken is 3. Distances are counted in 64 bits, as x2 - x1 may not fit an int.
void coVGPatternCanvas::copyArea(int x1, int y1, int x2, int y2, int x, int y) {
  const coVGPatternCanvas before(dots_);
  const int across = x2 < x1 ? -1 : 1, down = y2 < y1 ? -1 : 1;
  // Only what comes to lie on the canvas is looked at, however large the area is.
  for (int j = std::max(0, -y);
       j < height() - y && std::int64_t(j) <= std::abs(std::int64_t(y2) - y1); ++j)
    for (int i = std::max(0, -x);
         i < width() - x && std::int64_t(i) <= std::abs(std::int64_t(x2) - x1); ++i)
      plot(x + i, y + j, before.isBlack(x1 + i * across, y1 + j * down));
}
// Flips by handing copyArea swapped corners, across for 1, down for 2, both for 3. Across from 2
// to 5, columns 5, 4, 3, 2 land on 2, 3, 4, 5.
void coVGPatternCanvas::flipArea(int x1, int y1, int x2, int y2, kvtFlipAxes axes) {
  const auto [left, right] = std::minmax(x1, x2);
  const auto [top, bottom] = std::minmax(y1, y2);
  const bool isAcross = int(axes) & 1, isDown = int(axes) & 2;
  copyArea(isAcross ? right : left, isDown ? bottom : top, isAcross ? left : right,
           isDown ? top : bottom, left, top);
}
void coVGPatternCanvas::rotateArea(int x1, int y1, int x2, int y2, double angle) {
  needFinite({angle});
  // Rounds to quarter turns: 44 gives 0, 45 gives 1, -90 becomes 270 and gives 3, and 350 gives 4,
  // which is 0 again.
  const int degrees = (int(std::fmod(angle, 360)) + 360) % 360;
  const int turns = (degrees + 45) / 90 % 4;
  if (turns == 0) return;
  // The loops below visit the whole area, even outside the canvas, so its size has to be limited.
  for (const int place : {x1, x2}) needWithin("X", place, -widestCanvas, 2 * widestCanvas);
  for (const int place : {y1, y2}) needWithin("Y", place, -widestCanvas, 2 * widestCanvas);
  const coVGPatternCanvas before(dots_);
  const int left = std::min(x1, x2), top = std::min(y1, y2);
  const int w = std::abs(x2 - x1) + 1, h = std::abs(y2 - y1) + 1;
  // The turned block is h wide and w high, around the same middle: one of 5 by 3 starts a column
  // further right and a row higher.
  const int x = left + (w - h) / 2, y = top + (h - w) / 2;
  for (int j = 0; j < h; ++j) {
    for (int i = 0; i < w; ++i) {
      const bool isBlack = before.isBlack(left + i, top + j);
      // One turn is anticlockwise: the right end of the top row goes to the top left. Three turns
      // go the other way.
      if (turns == 1) plot(x + j, y + w - 1 - i, isBlack);
      if (turns == 2) plot(left + w - 1 - i, top + h - 1 - j, isBlack);
      if (turns == 3) plot(x + h - 1 - j, y + i, isBlack);
    }
  }
}

// ---- Lines

void coVGPatternCanvas::plotPoint(int flags, int x, int y, bool isBlack) {
  // The pen moves even when the place is off the canvas. From 5, 5 with flags 1, the point 2, -1
  // is drawn at 7, 4.
  x_ = inRange(std::int64_t(x) + (flags & isRelative ? x_ : 0));
  y_ = inRange(std::int64_t(y) + (flags & isRelative ? y_ : 0));
  plot(x_, y_, isBlack || !(flags & hasColour));
}
void coVGPatternCanvas::drawLine(int flags, int x1, int y1, int x2, int y2, bool isBlack) {
  const bool isOn = isBlack || !(flags & hasColour);
  std::int64_t x = x_, y = y_;
  // Without hasStart the line goes on from the pen. With the pen at 10, 10 and flags 13, x1 = 2
  // and x2 = 5 run from 12 to 17.
  if (flags & hasStart) {
    x = x1 + (flags & isRelative ? x : 0);
    y = y1 + (flags & isRelative ? y : 0);
  }
  const std::int64_t endX = x2 + (flags & isEndRelative ? x : 0);
  const std::int64_t endY = y2 + (flags & isEndRelative ? y : 0);
  // Lines that begin far outside would take long to draw.
  for (const std::int64_t place : {x, y, endX, endY})
    needWithin("X", inRange(place), -0x8000, 0x8000);
  const int fromX = int(x), fromY = int(y);
  // The pen moves before the drawing, as the branches below return early, but after the check, so
  // a refused line leaves it alone.
  x_ = int(endX);
  y_ = int(endY);
  if (flags & isFilled) return fillArea(fromX, fromY, x_, y_, isOn);
  if (flags & isBox) {
    fillArea(fromX, fromY, x_, fromY, isOn);
    fillArea(fromX, y_, x_, y_, isOn);
    fillArea(fromX, fromY, fromX, y_, isOn);
    return fillArea(x_, fromY, x_, y_, isOn);
  }
  // One step for each dot of the longer side, and at least 1 so that a single point does not
  // divide by zero. From 0, 0 to 4, 2 the rows are 0, 1, 1, 2, 2.
  const int steps = std::max({std::abs(x_ - fromX), std::abs(y_ - fromY), 1});
  for (int i = 0; i <= steps; ++i) {
    plot(int(std::lround(fromX + (x_ - fromX) * double(i) / steps)),
         int(std::lround(fromY + (y_ - fromY) * double(i) / steps)), isOn);
  }
}

const com::Class& coVGPatternCanvas::type() {
  using C = coVGPatternCanvas;
  using com::method;
  using com::property;
  using Canvas = ComPtr<coVGPatternCanvas>;
  // Reading goes straight to the methods, so it works on fixed canvases too.
  static const com::Class type(
      "PatternCanvas",
      {
          property("Size", &C::size, &C::drawn<&C::setSize, int>),
          property("Width", &C::width, &C::drawn<&C::setWidth, int>),
          property("Height", &C::height, &C::drawn<&C::setHeight, int>),
          property("Pixel", &C::pixel, &C::drawn<&C::setPixel, int, int, bool>, "X, Y"),
          property("Index", &C::index),
          property("Data", &C::data, &C::drawn<&C::setData, std::string>),
          method("Clear", &C::drawn<&C::clear>),
          method("CopyFrom", &C::drawn<&C::copyFrom, Canvas>, "Source"),
          method("LoadPattern", &C::drawn<&C::loadPattern, int>, "Index"),
          method("FillArea", &C::drawn<&C::fillArea, int, int, int, int, bool>,
                 "X1, Y1, X2, Y2, State=True"),
          method("CopyArea", &C::drawn<&C::copyArea, int, int, int, int, int, int>,
                 "X1, Y1, X2, Y2, X, Y"),
          method("FlipArea", &C::drawn<&C::flipArea, int, int, int, int, kvtFlipAxes>,
                 "X1, Y1, X2, Y2, Axes"),
          method("RotateArea", &C::drawn<&C::rotateArea, int, int, int, int, double>,
                 "X1, Y1, X2, Y2, Angle"),
          method("PlotPoint", &C::drawn<&C::plotPoint, int, int, int, bool>,
                 "Flags, X, Y, State=True"),
          method("DrawLine", &C::drawn<&C::drawLine, int, int, int, int, int, bool>,
                 "Flags, X1, Y1, X2, Y2, State=True"),
      });
  return type;
}

// ---- Those of the program

ComPtr<coVGPatternCanvas> coVGPatternCanvases::item(int index) const {
  needWithin("Index", index, 1, count());
  return makeCom<coVGPatternCanvas>(known()[std::size_t(index - 1)], true);
}
// An index past the end adds the canvas there instead of failing.
void coVGPatternCanvases::setItem(int index, ComPtr<coVGPatternCanvas> canvas) {
  if (!canvas) throw com::Error(E_INVALIDARG);
  if (index < 1) throw com::Error(E_FAIL);
  if (index > count()) {
    add(canvas);
    return;
  }
  known()[std::size_t(index - 1)] = canvas->dots();
  need(panels::saveUserLibrary());
}
ComPtr<com::Items> coVGPatternCanvases::each() const {
  return com::itemsOf(known(),
                      [&](const auto& dots) { return makeCom<coVGPatternCanvas>(dots, true); });
}
int coVGPatternCanvases::count() const {
  return int(known().size());
}
// The count returned is also the index of the new pattern.
int coVGPatternCanvases::add(ComPtr<coVGPatternCanvas> canvas) {
  constexpr int most = 200;
  if (!canvas) throw com::Error(E_INVALIDARG);
  if (count() >= most) throw com::Error(E_FAIL);
  known().push_back(canvas->dots());
  need(panels::saveUserLibrary());
  return count();
}
// Later patterns move down by one, so their indexes change.
void coVGPatternCanvases::remove(int index) {
  needWithin("Index", index, 1, count());
  known().erase(known().begin() + index - 1);
  need(panels::saveUserLibrary());
}

const com::Class& coVGPatternCanvases::type() {
  using C = coVGPatternCanvases;
  using com::method;
  using com::property;
  static const com::Class type("PatternCanvases",
                               {
                                   property("Item", &C::item, &C::setItem, "Index", com::isDefault),
                                   property("_NewEnum", &C::each),
                                   property("Count", &C::count),
                                   method("Add", &C::add, "Canvas"),
                                   method("Remove", &C::remove, "Index"),
                               });
  return type;
}
