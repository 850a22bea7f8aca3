/*
 * Paints a sheet of paper in proportion, centred in its window, with whatever its user wants drawn
 * on it. The size and the drawing function are stored first and a repaint is asked for; each paint
 * then works out the place of the paper afresh from the window's present size. The second part
 * makes such a drawing function for label sheets, which scales the places of the labels to the
 * paper it is given.
 */
#include "module/options/PaperPreview.h"

#include <algorithm>
#include <cmath>

#include "document/LabelTemplates.h"
#include "windows/PaintDC.h"

namespace {

constexpr COLORREF white = RGB(255, 255, 255), black = RGB(0, 0, 0), grey = RGB(127, 127, 127);
constexpr int margin = 16, shadow = 3;
/// Paper of this width or more fills the room across.
constexpr double widest = 17 * unitsPerInch;

}  // namespace

const MessageMap& PaperPreview::GetMessageMap() const {
  static const auto map =
      MessageMapOf<PaperPreview>(CWnd::GetMessageMap()).message(WM_PAINT, &PaperPreview::OnPaint);
  return map;
}

// The contents are kept and called again at each paint, so whatever they refer to has to live as
// long as they are shown. Leaving them out gives blank paper.
void PaperPreview::show(double width, double height, Contents contents) {
  width_ = width;
  height_ = height;
  contents_ = std::move(contents);
  Invalidate();
}

// Width decides first: with 200 by 200 pixels of room, paper of 8.5 by 11 inches gets half the
// width, 100, and a height of 129. Only if that height is too large are both reduced in
// proportion. The callers must rule out a width of zero, by which this divides.
PixelRect PaperPreview::paperIn(const PixelRect& room) const {
  double width = room.width() * std::min(1.0, width_ / widest);
  double height = width * height_ / width_;
  if (height > room.height()) {
    width *= room.height() / height;
    height = room.height();
  }
  const int left = (room.left + room.right - int(width)) / 2;
  const int top = (room.top + room.bottom - int(height)) / 2;
  // Very narrow paper still gets one pixel each way.
  return {left, top, left + std::max(1, int(width)), top + std::max(1, int(height))};
}

void PaperPreview::OnPaint() {
  CPaintDC dc(*this);
  const surface::Palette& colours = surface::Palette::current();
  const PixelRect room = GetClientRect();
  dc.FillSolidRect(room, colours.desktop);
  dc.FrameRect(room, colours.border);
  if (width_ <= 0 || height_ <= 0 || !IsWindowEnabled()) return;
  const PixelRect paper = paperIn(room.grown(-margin));
  // The shadow goes first, as the paper covers all of it but the edge at the right and bottom.
  dc.FillSolidRect(paper.moved(shadow, shadow), colours.border);
  dc.FillSolidRect(paper, white);
  if (contents_) {
    const auto selected = dc.select(CPen{PS_SOLID, 1, grey}, NULL_BRUSH);
    // Keeps the contents from drawing over the shadow and the surroundings.
    dc.IntersectClipRect(paper);
    contents_(dc, paper);
  }
  // Comes last, so that the contents can't hide the edge.
  dc.FrameRect(paper, black);
}

PaperPreview::Contents drawingOf(const LabelTemplate& label) {
  // The label is copied, because the function runs at later paints, when the caller's label may
  // have changed or gone.
  return [label](CDC& dc, const PixelRect& paper) {
    const LabelSheet& sheet = label.sheet;
    if (sheet.width <= 0 || sheet.height <= 0) return;
    const auto x = [&](std::int64_t place) {
      return paper.left + int(double(place) * paper.width() / sheet.width);
    };
    const auto y = [&](std::int64_t place) {
      return paper.top + int(double(place) * paper.height() / sheet.height);
    };
    constexpr int corner = 3;
    for (int row = 0; row < sheet.rows; ++row) {
      for (int column = 0; column < sheet.columns; ++column) {
        // Reckoned in 64 bits, since the sum over many columns may exceed 32. Edges are scaled
        // from their full position, so rounding doesn't add up from label to label.
        const std::int64_t left =
            sheet.left + column * (std::int64_t(label.width) + sheet.gapAcross);
        const std::int64_t top = sheet.top + row * (std::int64_t(label.height) + sheet.gapDown);
        const PixelRect place{x(left), y(top), x(left + label.width), y(top + label.height)};
        sheet.isRounded ? dc.RoundRect(place, corner) : dc.Rectangle(place);
      }
    }
  };
}
