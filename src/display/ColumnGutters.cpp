#include "module/display/ColumnGutters.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "names/texts/view.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace {

/// In pixels; a gutter may become as narrow as nothing.
constexpr int narrowestColumn = 24;
constexpr int narrowestHandle = 8;

enum class Part { start, whole, end };

/// Moves a part of a gutter by so much. Nothing gets narrower than `least` or nothing.
text::Columns moved(text::Columns columns, std::size_t gutter, Part part, double way,
                    std::int32_t least) {
  auto& all = columns.columns;
  const auto clamped = [](double way, double lowest, double highest) {
    return toUnit(std::clamp(way, std::min(lowest, 0.0), std::max(highest, 0.0)));
  };
  if (columns.areEqual) {
    // All gutters grow by as much as this one does at both edges, at the cost of all columns.
    const double count = double(all.size());
    const double share = (count - 1) / count;
    const std::int32_t growth = clamped((part == Part::start ? -2 : 2) * way, -all.front().gutter,
                                        (all.front().width - least) / share);
    const std::int32_t cost = toUnit(growth * share);
    for (text::Columns::Column& column : all) {
      column.gutter += growth;
      column.width -= cost;
    }
    return columns;
  }
  text::Columns::Column& before = all[gutter];
  text::Columns::Column& after = all[gutter + 1];
  const double toStart = least - before.width, toEnd = after.width - least;
  switch (part) {
    case Part::start: {
      const std::int32_t step = clamped(way, toStart, before.gutter);
      before.width += step;
      before.gutter -= step;
      break;
    }
    case Part::end: {
      const std::int32_t step = clamped(way, -before.gutter, toEnd);
      before.gutter += step;
      after.width -= step;
      break;
    }
    case Part::whole: {
      const std::int32_t step = clamped(way, toStart, toEnd);
      before.width += step;
      after.width -= step;
    }
  }
  return columns;
}

}  // namespace

class ColumnGutters::Gutter : public CWnd {
 public:
  Gutter(ColumnGutters& all, std::size_t number) : all_(all), number_(number) {}

  bool PreTranslateMessage(MSG& message) override {
    if (!pressed_ || message.message != WM_KEYDOWN) return CWnd::PreTranslateMessage(message);
    if (message.wParam.number() == VK_ESCAPE) {
      ReleaseCapture();
      all_.leave_();
    }
    return true;
  }

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<Gutter>(CWnd::GetMessageMap())
                                .message(WM_PAINT, &Gutter::OnPaint)
                                .message(WM_LBUTTONDOWN, &Gutter::OnLButtonDown)
                                .message(WM_MOUSEMOVE, &Gutter::OnMouseMove)
                                .message(WM_LBUTTONUP, &Gutter::OnLButtonUp)
                                .message(WM_CAPTURECHANGED, &Gutter::OnCaptureChanged);
    return map;
  }

 private:
  int along(PixelPoint place) const { return all_.shown_.isUpright ? place.y : place.x; }
  int size() const {
    return all_.shown_.isUpright ? GetClientRect().height() : GetClientRect().width();
  }

  void OnPaint() {
    CPaintDC dc(*this);
    const surface::Palette& colours = surface::Palette::current();
    dc.FillSolidRect(GetClientRect(), colours.selected);
    dc.FrameRect(GetClientRect(), colours.highlight);
  }

  Part partAt(PixelPoint place) const {
    const int edge = all_.shown_.columns.areEqual ? size() / 2 : std::max(2, size() / 5);
    const bool isFirst = along(place) < edge, isLast = along(place) >= size() - edge;
    const bool isMirrored = all_.shown_.pixelsPerUnit < 0;
    return isFirst  ? (isMirrored ? Part::end : Part::start)
           : isLast ? (isMirrored ? Part::start : Part::end)
                    : Part::whole;
  }

  void OnLButtonDown(WPARAM, LPARAM place) {
    pressed_ = along(ClientToScreen(place.point()));
    part_ = partAt(place.point());
    before_ = all_.shown_.columns;
    all_.isDragged_ = true;
    SetCapture();
  }

  void OnMouseMove(WPARAM, LPARAM place) {
    SetCursor(all_.shown_.isUpright ? Cursor::vertical : Cursor::horizontal);
    if (!pressed_) return;
    const double scale = all_.shown_.pixelsPerUnit;
    const double way = (along(ClientToScreen(place.point())) - *pressed_) / scale;
    all_.shown_.columns =
        moved(before_, number_, part_, way, toUnit(narrowestColumn / std::abs(scale)));
    all_.place();
  }

  void OnLButtonUp() {
    if (!pressed_) return;
    pressed_.reset();
    all_.isDragged_ = false;
    ReleaseCapture();
    // It may end this window.
    if (all_.shown_.columns != before_) return all_.apply_(text::Columns(all_.shown_.columns));
    all_.leave_();
  }

  void OnCaptureChanged() {
    if (!pressed_) return;
    pressed_.reset();
    all_.isDragged_ = false;
    all_.shown_.columns = before_;
    all_.place();
  }

  ColumnGutters& all_;
  std::size_t number_;
  std::optional<int> pressed_;
  Part part_ = Part::whole;
  text::Columns before_;
};

ColumnGutters::ColumnGutters(CWnd& parent, Apply apply, std::function<void()> leave)
    : parent_(parent), apply_(std::move(apply)), leave_(std::move(leave)) {}
ColumnGutters::~ColumnGutters() = default;

void ColumnGutters::follow(ShownColumns shown, const PixelRect& ruler) {
  if (isDragged_) return;
  shown_ = std::move(shown);
  ruler_ = ruler;
  const std::size_t count = std::max<std::size_t>(shown_.columns.columns.size(), 1) - 1;
  while (gutters_.size() < count) {
    gutters_.push_back(std::make_unique<Gutter>(*this, gutters_.size()));
    gutters_.back()->Create(&parent_, {}, 0, WS_CHILD);
    gutters_.back()->SetToolTip(loadString(texts::rulerGutter));
  }
  // Those that are left over wait for the next text: one of them may be telling its drag.
  for (std::size_t i = 0; i < gutters_.size(); ++i)
    gutters_[i]->ShowWindow(i < count ? SW_SHOW : SW_HIDE);
  place();
}

void ColumnGutters::place() {
  places_.clear();
  double left = shown_.start;
  const auto& columns = shown_.columns.columns;
  for (std::size_t i = 0; i + 1 < columns.size(); ++i) {
    const double first = left + columns[i].width * shown_.pixelsPerUnit;
    left = first + columns[i].gutter * shown_.pixelsPerUnit;
    const double middle = (first + left) / 2;
    const double half = std::max(std::abs(left - first), double(narrowestHandle)) / 2;
    const int from = int(std::lround(middle - half)), to = int(std::lround(middle + half));
    places_.push_back({from, to});
    const PixelRect place = shown_.isUpright ? PixelRect{ruler_.left, from, ruler_.right, to}
                                             : PixelRect{from, ruler_.top, to, ruler_.bottom};
    gutters_[i]->MoveWindow(place.intersected(ruler_));
    gutters_[i]->BringWindowToTop();
    gutters_[i]->Invalidate();
  }
}
