/*
 * Puts a window over the ruler along which the edited text runs, and lets the indents, tab stops
 * and columns be changed there. look is the centre: it finds the column of the caret, copies the
 * paragraph's values, places the windows and tells the rulers what is covered. A drag changes just
 * those copies; on release apply writes to the document and look reads it again. Positions are
 * along the line, and turned swaps x and y so that both rulers share the same code. create must
 * come before follow, as look uses what it makes.
 */
#include "module/display/TextRuler.h"

#include <algorithm>
#include <cmath>

#include "application/RulerFormat.h"
#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "module/app/Messages.h"
#include "module/display/ColumnGutters.h"
#include "module/display/PulledLines.h"
#include "module/docview/WVGView.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/macro-text.h"
#include "names/texts/text.h"
#include "names/texts/view.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"
#include "windows/menus/CMenu.h"

using text::TabAlignment;
using text::TabStop;

namespace {

/// Beside the column, for marks at its edges.
constexpr int rim = 6;
constexpr int half = 5;
constexpr int markHeight = 6;
constexpr int tabHeight = 7;
constexpr int tremble = 3;
/// Ways end at so many parts of the distance between two written values.
constexpr double parts = 20;

// The corner counts through the alignments by the size of this table, so their values must run
// from 0 without a gap.
constexpr std::pair<TabAlignment, TextId> kinds[] = {{TabAlignment::left, texts::textLeft},
                                                     {TabAlignment::right, texts::textRight},
                                                     {TabAlignment::centre, texts::textCentre},
                                                     {TabAlignment::decimal, texts::textDecimal}};

/// Letters stand on the side of the foot; a decimal one has a dot there too.
std::vector<PixelRect> signOfTab(TabAlignment kind, int x, int bottom) {
  // A left stop at pixel 100 has its foot from 100 to 105, a right one from 95 to 100, and the
  // others from 95 to 105.
  const int left = kind == TabAlignment::left ? x : x - half;
  const int right = kind == TabAlignment::right ? x : x + half;
  std::vector<PixelRect> sign{{x - 1, bottom - tabHeight, x + 1, bottom},
                              {left, bottom - 2, right, bottom}};
  if (kind == TabAlignment::decimal) sign.push_back({x + 3, bottom - 6, x + 5, bottom - 4});
  return sign;
}

}  // namespace

/// Where the rulers meet: which kind of tab stop a click adds.
class TextRuler::Corner : public CWnd {
 public:
  explicit Corner(TextRuler& ruler) : ruler_(ruler) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<Corner>(CWnd::GetMessageMap())
                                .message(WM_PAINT, &Corner::OnPaint)
                                .message(WM_LBUTTONDOWN, &Corner::OnLButtonDown)
                                .message(WM_TOOLTIP, [](Corner&, ToolTip& tip) {
                                  tip.text = loadString(texts::rulerNextTab);
                                });
    return map;
  }
  void OnPaint() {
    CPaintDC dc(*this);
    const surface::Palette& colours = surface::Palette::current();
    dc.FillSolidRect(GetClientRect(), colours.base);
    dc.FrameRect(GetClientRect(), colours.border);
    for (const PixelRect& part :
         signOfTab(ruler_.kind_, GetClientRect().width() / 2, GetClientRect().height() - 6)) {
      dc.FillSolidRect(part, colours.text);
    }
  }
  void OnLButtonDown() {
    ruler_.kind_ = TabAlignment((int(ruler_.kind_) + 1) % int(std::size(kinds)));
    Invalidate();
    ruler_.view_.SetFocus();
  }

 private:
  TextRuler& ruler_;
};

TextRuler::TextRuler(WVGView& view, RulerWnd& acrossBelow, RulerWnd& downBelow)
    : view_(view), acrossBelow_(acrossBelow), downBelow_(downBelow) {}
TextRuler::~TextRuler() = default;

bool TextRuler::create(CWnd& parent) {
  kindButton_ = std::make_unique<Corner>(*this);
  gutters_ = std::make_unique<ColumnGutters>(
      parent,
      [this](const text::Columns& columns) {
        apply(Each<TXT_Attributes>(
            [](TXT_Attributes& own, const text::Columns& wanted) { own.columns = wanted; },
            columns));
      },
      [this] { view_.SetFocus(); });
  // From here on a change of the text calls look, which needs the corner and the gutters to be
  // there.
  textChanged_ = onscreenTextChanged().listen([this] { look(); });
  return Create(&parent, {}, 0, WS_CHILD) && kindButton_->Create(&parent, {}, 0, WS_CHILD);
}

const MessageMap& TextRuler::GetMessageMap() const {
  static const auto map = MessageMapOf<TextRuler>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &TextRuler::OnPaint)
                              .message(WM_LBUTTONDOWN, &TextRuler::OnLButtonDown)
                              .message(WM_LBUTTONUP, &TextRuler::OnLButtonUp)
                              .message(WM_MOUSEMOVE, &TextRuler::OnMouseMove)
                              .message(WM_CAPTURECHANGED, &TextRuler::OnCaptureChanged)
                              .message(WM_CONTEXTMENU, &TextRuler::OnContextMenu)
                              .message(WM_TOOLTIP, &TextRuler::OnToolTip);
  return map;
}

void TextRuler::follow(const PixelRect& across, const PixelRect& down, const PixelRect& corner) {
  across_ = across;
  down_ = down;
  corner_ = corner;
  look();
}

/// Only where the lines of the text run along a ruler.
std::optional<TextRuler::Column> TextRuler::editedColumn(ShownColumns& all) const {
  const WVGDoc* const document = view_.GetDocument();
  const OnscreenText* const edited = document ? OnscreenText::of(*document) : nullptr;
  // Of several views of one drawing, only the active one shows the text's marks.
  if (!edited || !edited->isThere() || GetActiveVGView() != &view_) return std::nullopt;
  const document::Node* const node = document->version().find(edited->frame().GetStaticID());
  if (!node || !isText(*node)) return std::nullopt;
  const text::Frame& frame = frameOf(*node);
  const Matrix& place = node->transformation;
  const bool isVertical = edited->stream().IsVerticalText();
  // The direction of the lines on the page counts, not that in the frame: text across in a frame
  // turned by 90 degrees gets the upright ruler. Text at a slant gets no column.
  const RealPoint way = place.mapVector(isVertical ? RealPoint{0, -1} : RealPoint{1, 0});
  const bool isUpright = std::abs(way.x) < 1e-6;
  if (frame.kind != text::Frame::Kind::box || (!isUpright && std::abs(way.y) >= 1e-6)) {
    return std::nullopt;
  }

  const auto layout = edited->stream().layout();
  const auto caret = layout->caretLine(edited->stream().caret());
  text::Columns own = caret ? layout->columns(caret->frame) : text::Columns();
  // A frame without columns of its own counts as a single one, so that an index into them is valid
  // below.
  if (own.columns.empty()) own.columns = {{isVertical ? frame.height : frame.width, 0}};
  std::size_t with = 0;
  double left = 0;
  if (caret) {
    const double along = isVertical ? -caret->foot.y : caret->foot.x;
    // The middle of a gutter parts two columns. With a width of 100 and a gutter of 20, a caret at
    // 105 is in the first column and one at 115 in the second, which begins at 120. Beyond the
    // last column the last one is taken.
    for (; with + 1 < own.columns.size(); ++with) {
      const text::Columns::Column& column = own.columns[with];
      if (along <= left + column.width + column.gutter / 2.0) break;
      left += column.width + column.gutter;
    }
  }
  // The view begins where the rulers do.
  const auto pixelOf = [&](double along) {
    const RealPoint inFrame = isVertical ? RealPoint{0, -along} : RealPoint{along, 0};
    const RealPoint seen = view_.zoom().toExactPixels(place.map(inFrame));
    return isUpright ? down_.top + seen.y : across_.left + seen.x;
  };
  const double first = pixelOf(left), last = pixelOf(left + own.columns[with].width);
  all.columns = measuredOnPage(own, *node);
  // The width is as measured on the page while the pixels come from the frame, so the quotient
  // turns page measures into pixels. A width of 0 counts as 1 to keep the division possible.
  const std::int32_t width = all.columns.columns[with].width;
  all.start = pixelOf(0);
  all.pixelsPerUnit = (last - first) / std::max(width, 1);
  all.isUpright = isUpright;
  const bool isRightToLeft = edited->stream().GetSelectionAttributes().paragraph.isRightToLeft;
  // The start is the smaller pixel and the factor is not negative; the direction is kept in
  // isReversed alone. Text from right to left in a mirrored frame is turned round twice and so
  // isn't reversed.
  return Column{.start = std::min(first, last),
                .pixelsPerUnit = std::abs(last - first) / std::max(width, 1),
                .width = width,
                .isReversed = isRightToLeft != (last < first),
                .isUpright = isUpright};
}

void TextRuler::look() {
  ShownColumns all;
  column_ = across_.isEmpty() ? std::nullopt : editedColumn(all);
  // During a drag the copies hold what the hand has set and must not be read anew.
  if (column_ && !pressed_) {
    const text::ParagraphFormat& now = GetCurrentTextAttributes(*view_.GetDocument()).paragraph;
    indents_ = now.indents;
    tabs_ = now.tabs;
    hasBullet_ = now.bullet.isOn;
  }
  ShowWindow(column_ ? SW_SHOW : SW_HIDE);
  kindButton_->ShowWindow(column_ && !corner_.isEmpty() ? SW_SHOW : SW_HIDE);
  if (!column_) {
    gutters_->follow({}, {});
    return tellCovered();
  }
  const PixelRect room = turned(ruler());
  const double end = column_->start + column_->width * column_->pixelsPerUnit;
  // At a high zoom the column may end far beyond the ruler, further than an int can hold. 10000
  // pixels past the ruler are enough, as the rest is cut off.
  const auto near = [&](double x) { return int(std::clamp(x, room.left - 1e4, room.right + 1e4)); };
  MoveWindow(turned(
      PixelRect{near(column_->start) - rim, room.top, near(end) + rim, room.bottom}.intersected(
          room)));
  kindButton_->MoveWindow(corner_);
  BringWindowToTop();
  kindButton_->BringWindowToTop();
  // The gutters go first, as tellCovered reads their new places.
  gutters_->follow(std::move(all), ruler());
  tellCovered();
  Invalidate();
}

void TextRuler::tellCovered() {
  std::vector<CoveredPart> parts;
  if (column_) {
    parts = gutters_->places();
    parts.push_back({start(), start() + turned(GetClientRect()).width()});
    const int first = turned(ruler()).left;
    for (CoveredPart& part : parts) part = {part.from - first, part.to - first};
  }
  // Both rulers are told, so that nothing stays covered on the one that the text has left. Without
  // a column neither has a covered part.
  const bool isUpright = column_ && column_->isUpright;
  (isUpright ? acrossBelow_ : downBelow_).setCovered({});
  (isUpright ? downBelow_ : acrossBelow_).setCovered(std::move(parts));
}

// Positions count from the edge where lines begin.

PixelPoint TextRuler::turned(PixelPoint place) const {
  // Swapping twice gives the place back, so the same call leads from the window to the line and
  // back.
  return column_ && column_->isUpright ? PixelPoint{place.y, place.x} : place;
}

PixelRect TextRuler::turned(const PixelRect& area) const {
  return column_ && column_->isUpright ? PixelRect{area.top, area.left, area.bottom, area.right}
                                       : area;
}

int TextRuler::start() const {
  // Where the column begins outside the ruler, the window begins at the ruler's edge, so its place
  // is asked and not derived from the column.
  const PixelRect window = GetWindowRect();
  return turned(GetParent()->ScreenToClient({window.left, window.top})).x;
}

double TextRuler::pixelAt(double position) const {
  // In a column 1000 wide at 0.5 pixels a unit, position 200 is 100 pixels from its start, or 400
  // when reversed. The result counts from the window's edge.
  const double way = column_->isReversed ? column_->width - position : position;
  return column_->start + way * column_->pixelsPerUnit - start();
}

double TextRuler::positionAt(int pixel) const {
  // Undoes pixelAt: in the reversed column of that example position 0 is at pixel 500, so pixel
  // 400 gives a way of -200 and a position of 200.
  const double way = (pixel - pixelAt(0)) / column_->pixelsPerUnit;
  return column_->isReversed ? -way : way;
}

std::int32_t TextRuler::markedPosition(Part part) const {
  return part == Part::first    ? indents_.first
         : part == Part::bullet ? indents_.bullet
         : part == Part::right  ? column_->width - indents_.right
                                : indents_.left;
}

TextRuler::Mark TextRuler::HitTest(PixelPoint at) const {
  const PixelPoint place = turned(at);
  const auto isNear = [&](double position) {
    return std::abs(place.x - pixelAt(position)) <= half;
  };
  const int height = turned(GetClientRect()).height();
  // The order decides where marks overlap: indents come before the tab stops, and of stops close
  // together the first in the list is taken.
  if (place.y <= markHeight + 1 && isNear(indents_.first)) return {Part::first};
  if (place.y >= height - 2 * markHeight) {
    if (isNear(indents_.left)) {
      // The lowest three pixels are the bar that paintMarks draws under the triangle; it moves
      // both indents.
      return {place.y >= height - markHeight / 2 ? Part::bothLeft : Part::left};
    }
    if (isNear(markedPosition(Part::right))) return {Part::right};
  }
  if (hasBullet_ && isNear(indents_.bullet)) return {Part::bullet};
  for (int i = 0; i < int(tabs_.stops.size()); ++i) {
    if (isNear(tabs_.stops[i].position)) return {Part::tab, i};
  }
  return {};
}

RulerPlace TextRuler::place() const {
  const WPrefsDoc& preferences = view_.GetDocument()->version().preferences();
  return {.unit = column_->isUpright ? preferences.GetYRulerUnits() : preferences.GetXRulerUnits(),
          .origin = pixelAt(0),
          .pixelsPerUnit = column_->isReversed ? -column_->pixelsPerUnit : column_->pixelsPerUnit,
          .worldScale = preferences.GetWorldScale(),
          .resolution = rulerResolution(preferences, column_->isUpright)};
}

void TextRuler::paintTab(CDC& dc, TabAlignment kind, int x, int bottom) const {
  for (const PixelRect& part : signOfTab(kind, x, bottom)) {
    dc.FillSolidRect(turned(part), surface::Palette::current().text);
  }
}

void TextRuler::paintTriangle(CDC& dc, int x, int base, int top) const {
  const COLORREF colour = surface::Palette::current().highlight;
  const auto look = dc.select(CPen{PS_SOLID, 1, colour}, CBrush{colour});
  dc.Polygon(std::array{turned(PixelPoint{x - half, base}), turned(PixelPoint{x + half, base}),
                        turned(PixelPoint{x, top})});
}

void TextRuler::paintMarks(CDC& dc) const {
  const int height = turned(GetClientRect()).height();
  const auto at = [this](double position) { return int(std::lround(pixelAt(position))); };
  for (const TabStop& stop : tabs_.stops) {
    paintTab(dc, stop.alignment, at(stop.position), height - 2);
  }
  const int left = at(indents_.left);
  paintTriangle(dc, at(indents_.first), 0, markHeight);
  paintTriangle(dc, left, height - 4, height - 4 - markHeight);
  dc.FillSolidRect(turned(PixelRect{left - half, height - 3, left + half + 1, height}),
                   surface::Palette::current().highlight);
  paintTriangle(dc, at(markedPosition(Part::right)), height - 1, height - 1 - markHeight);
  if (!hasBullet_) return;
  const int bullet = at(indents_.bullet), middle = height / 2;
  dc.FillSolidRect(turned(PixelRect{bullet - 2, middle - 2, bullet + 3, middle + 3}),
                   surface::Palette::current().highlight);
}

void TextRuler::OnPaint() {
  CPaintDC dc(*this);
  if (!column_) return;
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect client = GetClientRect();
  dc.FillSolidRect(client, colours.window);
  const auto [first, last] = std::minmax(int(pixelAt(0)), int(pixelAt(column_->width)));
  {
    const auto clipped = dc.select();
    dc.IntersectClipRect(turned(PixelRect{first, 0, last + 1, turned(client).bottom}));
    dc.FillSolidRect(client, colours.base);
    const int length = turned(client).width();
    std::vector<CoveredPart> covered{{-length, first}, {last + 1, 2 * length}};
    for (const CoveredPart& gutter : gutters_->places())
      covered.push_back({gutter.from - start(), gutter.to - start()});
    paintRuler(dc, place(), client, column_->isUpright, false, covered);
  }
  paintMarks(dc);
}

// The hand.

void TextRuler::OnLButtonDown(WPARAM, LPARAM place) {
  pressed_ = HitTest(place.point());
  pressedAt_ = place.point();
  isDragged_ = false;
  // Moves outside the window must arrive too, as a tab stop is pulled off that way.
  SetCapture();
}

void TextRuler::OnMouseMove(WPARAM, LPARAM place) {
  if (!pressed_ || !column_ || pressed_->part == Part::none) return;
  // Once it is a drag this isn't asked again, so a mark can be brought back to where it was.
  if (!isDragged_ && std::abs(place.point().x - pressedAt_.x) <= tremble &&
      std::abs(place.point().y - pressedAt_.y) <= tremble) {
    return;
  }
  isDragged_ = true;
  move(place.point());
}

void TextRuler::move(PixelPoint to) {
  const std::int32_t position = roundedPosition(turned(to).x);
  // A stop more than 10 pixels outside the window is removed when it is let go.
  isOff_ = pressed_->part == Part::tab && !GetClientRect().grown(2 * half).contains(to);
  // The marks for the first line, the left edge and the bullet go no further than the right
  // indent. That may lie below 0 if the indent is wider than the column, so the limits are kept in
  // order for clamp.
  const std::int32_t end = column_->width - indents_.right;
  switch (pressed_->part) {
    case Part::none:
      return;
    case Part::first:
      indents_.first = std::clamp(position, 0, std::max(end, 0));
      break;
    case Part::bothLeft: {
      // They stay as far apart as they are.
      const std::int32_t apart = indents_.first - indents_.left;
      const std::int32_t least = std::max(-apart, 0);
      indents_.left = std::clamp(position, least, std::max(end - std::max(apart, 0), least));
      indents_.first = indents_.left + apart;
      break;
    }
    case Part::left:
      indents_.left = std::clamp(position, 0, std::max(end, 0));
      break;
    case Part::bullet:
      indents_.bullet = std::clamp(position, 0, std::max(end, 0));
      break;
    case Part::right:
      indents_.right =
          column_->width - std::clamp(position, std::max(indents_.first, indents_.left),
                                      std::max(column_->width, indents_.left));
      break;
    case Part::tab:
      tabs_.stops[pressed_->index].position = std::clamp(position, 0, column_->width);
  }
  if (!line_) line_ = std::make_unique<PulledLines>(view_);
  const int inView =
      turned(GetParent()->ScreenToClient(ClientToScreen(to))).x - turned(ruler()).left;
  line_->show(view_.zoom().toDrawing(turned(PixelPoint{inView, 0})),
              {column_->isUpright ? RealPoint{1, 0} : RealPoint{0, 1}});
  Invalidate();
}

/// To a value that the ruler could write.
std::int32_t TextRuler::roundedPosition(int pixel) const {
  const RulerPlace shown = place();
  // The ruler writes lengths as they are in reality, but positions are on paper, so the step is
  // divided by the scale. Numbers 10 mm apart at a scale of 1 give steps of 0.5 mm.
  const double step = units::toBase(RulerScale(shown).step(), shown.unit, shown.resolution) /
                      shown.worldScale / parts;
  const double position = positionAt(pixel);
  return toUnit(step > 0 ? std::round(position / step) * step : position);
}

void TextRuler::OnLButtonUp(WPARAM, LPARAM place) {
  // pressed_ is emptied before the capture is released, or OnCaptureChanged would take the release
  // for a broken drag and have look overwrite the dragged values.
  const std::optional<Mark> mark = std::exchange(pressed_, std::nullopt);
  const bool isDragged = std::exchange(isDragged_, false);
  ReleaseCapture();
  line_.reset();
  if (!mark || !column_) return;
  if (mark->part == Part::none) {
    if (GetClientRect().contains(place.point())) {
      AddTabStop(roundedPosition(turned(place.point()).x));
    }
  } else if (isDragged && mark->part == Part::tab) {
    const TabStop moved = tabs_.stops[mark->index];
    putTabStop(stopBefore(mark->index), isOff_ ? std::nullopt : std::optional(moved));
  } else if (isDragged) {
    applyIndents(mark->part);
  } else {
    view_.SetFocus();
  }
}

void TextRuler::apply(const Each<TXT_Attributes>& each) {
  tools::report(ApplyTextAttributes(*view_.GetDocument(), each));
  view_.SetFocus();
  // Reads the document again even if the change failed, so that no dragged value stays on the
  // ruler.
  look();
}

void TextRuler::putTabStop(std::optional<TabStop> former, std::optional<TabStop> next) {
  // Without a former stop the next one is added, without a next one the former is removed, and
  // with both one takes the other's place.
  apply(eachTabStop(std::move(former), std::move(next)));
}

/// As it was before it was dragged.
TabStop TextRuler::stopBefore(int index) const {
  // tabs_ already has the dragged position, so the former stop comes from the document.
  return GetCurrentTextAttributes(*view_.GetDocument()).paragraph.tabs.stops[index];
}

void TextRuler::applyIndents(Part moved) {
  // Only the indent that was moved is set, so paragraphs that differ in the others keep them.
  const auto edit = [](TXT_Attributes& own, Part part, const text::Indents& wanted) {
    text::Indents& indents = own.paragraph.indents;
    if (part == Part::first) indents.first = wanted.first;
    if (part == Part::bullet) indents.bullet = wanted.bullet;
    if (part == Part::right) indents.right = wanted.right;
    if (part == Part::bothLeft)
      indents.first = std::max(indents.first + wanted.left - indents.left, 0);
    if (part == Part::left || part == Part::bothLeft) indents.left = wanted.left;
  };
  apply(Each<TXT_Attributes>(edit, moved, indents_));
}

void TextRuler::AddTabStop(std::int32_t position) {
  // A click on the rim beside the column adds nothing.
  if (position < 0 || position > column_->width) return view_.SetFocus();
  if (tabs_.stops.size() == text::Tabs::mostStops) {
    ShowWarningById(texts::macroTextTabsFull);
    return view_.SetFocus();
  }
  putTabStop({}, TabStop{.position = position, .alignment = kind_});
}

void TextRuler::OnCaptureChanged() {
  // Still set, it means that the capture was lost or Escape was pressed; look then brings back the
  // document's values, as pressed_ is empty by now.
  if (!std::exchange(pressed_, std::nullopt)) return;
  line_.reset();
  look();
}

bool TextRuler::PreTranslateMessage(MSG& message) {
  // While the button is down, keys are held back from the text. Escape releases the capture, and
  // OnCaptureChanged undoes the drag.
  if (!pressed_ || message.message != WM_KEYDOWN) return CWnd::PreTranslateMessage(message);
  if (message.wParam.number() == VK_ESCAPE) {
    ReleaseCapture();
    view_.SetFocus();
  }
  return true;
}

/// Of the tab stop there, or of the next one.
void TextRuler::OnContextMenu(WPARAM, LPARAM screenPlace) {
  if (pressed_ || !column_) return;
  const Mark mark = HitTest(ScreenToClient(screenPlace.point()));
  const bool isOfStop = mark.part == Part::tab;
  const TabAlignment kind = isOfStop ? tabs_.stops[mark.index].alignment : kind_;
  CMenu menu;
  for (const auto& [alignment, name] : kinds) {
    // An id is the alignment plus 1, because 0 stands for a menu left without a choice.
    menu.AppendMenu(UINT(alignment) + 1, loadString(name)).checked = alignment == kind;
  }
  const UINT chosen = menu.choose(*this, screenPlace.point());
  if (chosen == 0) return view_.SetFocus();
  if (isOfStop) {
    TabStop stop = tabs_.stops[mark.index];
    stop.alignment = TabAlignment(chosen - 1);
    return putTabStop(tabs_.stops[mark.index], stop);
  }
  kind_ = TabAlignment(chosen - 1);
  kindButton_->Invalidate();
  view_.SetFocus();
}

void TextRuler::OnToolTip(ToolTip& tip) {
  if (!column_) return;
  // Indexed by the part that HitTest returns, so the order must be that of Part.
  constexpr TextId names[] = {texts::rulerAddTab,   texts::rulerFirstLine, texts::rulerOtherLines,
                              texts::rulerAllLines, texts::rulerRightEdge, texts::rulerTab,
                              texts::rulerBullet};
  tip.text = loadString(names[int(HitTest(tip.at).part)]);
  const int x = turned(tip.at).x;
  tip.area = turned(PixelRect{x - 2, 0, x + 3, turned(GetClientRect()).height()});
}
