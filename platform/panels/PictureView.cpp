/*
 * Paints a picture at any zoom and lets the mouse move it, zoom it, pick colours or mark a point.
 * Everything hangs on zoom_ and origin_, which map picture pixels to window pixels; whatever
 * changes them then calls keepInSight() and Invalidate(). OnPaint() reduces the visible part by
 * halvings, passes it through the look and keeps the result in painted_. The mouse handlers share
 * pressed_ and isDragging_ to tell a click from a drag.
 */
#include "panels/PictureView.h"

#include <algorithm>
#include <cmath>

#include "panels/Swatch.h"
#include "raster/Convert.h"
#include "raster/Profiles.h"
#include "raster/Transform.h"
#include "windows/Keys.h"
#include "windows/PaintDC.h"

namespace panels {

namespace {

// Must rise from left to right: zoomIn() takes the first larger step, zoomOut() counts the smaller
// ones, and the last is the limit for zoomTo().
constexpr double steps[] = {0.1, 0.25, 1 / 3.0, 0.5, 1, 2, 3, 4, 6, 16};
/// A press that moves less is a click.
constexpr int slack = 3;

// A zoom that equals a step but for rounding must not count as below or above it, or a click would
// seem to do nothing.
bool isNear(double a, double b) {
  return std::abs(a - b) < 1e-6;
}

/// Squares as paper behind what is clear.
std::uint32_t paperAt(int x, int y) {
  // The coordinates are those of the window, so the squares stand still while the picture moves
  // over them.
  constexpr int side = 8;
  return (x / side + y / side) % 2 == 0 ? 0xffffffff : 0xffd0d0d0;
}

// The pixel's colours are already multiplied by its alpha, so only the paper is weighted.
// Half-clear red 0x80800000 on white leaves a rest of 127: red is 128 + 127 = 255, green and blue
// are 127. The limit of 255 stops a channel from running into the next.
std::uint32_t over(std::uint32_t pixel, std::uint32_t paper) {
  const std::uint32_t rest = 255 - (pixel >> 24);
  if (rest == 0) return pixel;
  std::uint32_t mixed = 0xff000000;
  for (const int shift : {0, 8, 16}) {
    const std::uint32_t part = (pixel >> shift & 255) + (paper >> shift & 255) * rest / 255;
    mixed |= std::min(part, 255u) << shift;
  }
  return mixed;
}

Outcome<raster::ImagePtr> reduced(const raster::ImagePtr& image, int halvings,
                                  const colour::Conversion& colours) {
  return halvings == 0 ? Outcome<raster::ImagePtr>(image)
                       : raster::imageOf(*image->picture(halvings, colours));
}

}  // namespace

const MessageMap& PictureView::GetMessageMap() const {
  static const auto map = MessageMapOf<PictureView>(CWnd::GetMessageMap())
                              .message(WM_PAINT, &PictureView::OnPaint)
                              .message(WM_SIZE, &PictureView::OnSize)
                              .message(WM_LBUTTONDOWN, &PictureView::OnPress)
                              .message(WM_LBUTTONDBLCLK, &PictureView::OnPress)
                              .message(WM_MOUSEMOVE, &PictureView::OnMouseMove)
                              .message(WM_LBUTTONUP, &PictureView::OnRelease)
                              .message(WM_RBUTTONUP, &PictureView::OnRightRelease)
                              .message(WM_MOUSEWHEEL, &PictureView::OnWheel);
  return map;
}

void PictureView::setImage(raster::ImagePtr image, Look look, bool looksAtPixels) {
  image_ = std::move(image);
  look_ = std::move(look);
  looksAtPixels_ = looksAtPixels;
  // The test in OnPaint() compares only the part and the halvings, so a new image or look has to
  // empty this by hand.
  painted_ = {};
  zoomToFit();
}

void PictureView::lookAgain() {
  painted_ = {};
  Invalidate();
}

void PictureView::setMode(Mode mode) {
  mode_ = mode;
  // A press that began in one mode must not end as a click or drag in another.
  pressed_.reset();
  SetCursor(mode == Mode::pick   ? Cursor::eyedropper
            : mode == Mode::mark ? Cursor::cross
                                 : Cursor::grab);
}

void PictureView::keepInSight() {
  if (!image_) return;
  // A picture of 300 in a window of 500 starts at 100, in the middle. One of 800 may start
  // anywhere from -300 to 0, so no gap opens at either edge.
  const auto kept = [](double origin, double length, double room) {
    return length <= room ? std::floor((room - length) / 2)
                          : std::clamp(origin, room - length, 0.0);
  };
  const PixelRect window = GetClientRect();
  origin_ = {kept(origin_.x, image_->width() * zoom_, window.width()),
             kept(origin_.y, image_->height() * zoom_, window.height())};
}

void PictureView::zoomTo(double zoom, PixelPoint around) {
  // Taken with the old zoom, before it changes. With the origin at 0, going from 1 to 2 around 100
  // moves the origin to -100, so picture point 100 stays under the pointer unless keepInSight()
  // has to shift it.
  const RealPoint place{(around.x - origin_.x) / zoom_, (around.y - origin_.y) / zoom_};
  zoom_ = std::clamp(zoom, 0.001, steps[std::size(steps) - 1]);
  origin_ = {around.x - place.x * zoom_, around.y - place.y * zoom_};
  // From now on a change of the window's size keeps this zoom.
  fits_ = false;
  keepInSight();
  Invalidate();
}

void PictureView::zoomToFit() {
  if (!image_) return Invalidate();
  const PixelRect window = GetClientRect();
  // The 1.0 keeps small pictures from being enlarged.
  zoom_ = std::min(
      {1.0, window.width() / double(image_->width()), window.height() / double(image_->height())});
  // A window without width or height would give 0, and other methods divide by the zoom.
  zoom_ = std::max(zoom_, 0.001);
  fits_ = true;
  keepInSight();
  Invalidate();
}

void PictureView::zoomIn(PixelPoint around) {
  const auto* const next = std::ranges::find_if(
      steps, [&](double step) { return step > zoom_ && !isNear(step, zoom_); });
  if (next != std::end(steps)) zoomTo(*next, around);
}

void PictureView::zoomOut(PixelPoint around) {
  const auto isSmaller = [&](double step) { return step < zoom_ && !isNear(step, zoom_); };
  // As the steps rise, the count leads to the largest smaller one: at 0.4 three are smaller, and
  // steps[2] is a third. Where none is left, the picture is fitted to the window.
  const auto count = std::ranges::count_if(steps, isSmaller);
  count > 0 ? zoomTo(steps[count - 1], around) : zoomToFit();
}

PixelPoint PictureView::imagePointAt(PixelPoint window) const {
  // Rounds down rather than toward zero, so a point just left of or above the picture gives -1 and
  // not its first pixel.
  return {int(std::floor((window.x - origin_.x) / zoom_)),
          int(std::floor((window.y - origin_.y) / zoom_))};
}

PixelRect PictureView::visible() const {
  if (!image_) return {};
  const PixelRect window = GetClientRect();
  const PixelPoint first = imagePointAt({0, 0});
  // The window's last pixel is one before its right and bottom edges; the 1 added below makes the
  // end exclusive again.
  const PixelPoint last = imagePointAt({window.right - 1, window.bottom - 1});
  return PixelRect{first.x, first.y, last.x + 1, last.y + 1}.intersected(image_->area());
}

void PictureView::setPoint(std::optional<PixelPoint> point) {
  point_ = point;
  Invalidate();
}

void PictureView::OnPaint() {
  CPaintDC dc(*this);
  const PixelRect window = GetClientRect();
  dc.FillSolidRect(window, surface::Palette::current().desktop);
  const PixelRect part = visible();
  if (part.isEmpty()) return;

  const colour::Conversion& colours = swatches::conversion();
  // The number of whole halvings that still leave at least the wanted size: 2 for a zoom of 0.25,
  // 1 for a third, 0 from 1 upward. The small addend catches logarithms that fall just short of a
  // whole number.
  const int halvings = std::max(0, int(std::floor(std::log2(1 / zoom_) + 1e-6)));
  if (!painted_.image || painted_.part != part || painted_.halvings != halvings) {
    // A look at pixels gets the part unreduced if it is small enough. Otherwise it is halved only
    // as often as needed: 12000 by 8000 is 96 million pixels, and one halving brings it to 24
    // million. The halvings left over follow after the look.
    int before = looksAtPixels_ ? 0 : halvings;
    while (before < halvings &&
           std::int64_t(part.width() >> before) * (part.height() >> before) > pixelsAtOnce)
      ++before;
    const int after = halvings - before;
    auto source = reduced(image_, before, colours);
    const int step = 1 << halvings;
    if (source) {
      // The edges go outward to whole steps, so that the later halvings come out even. With 2
      // halvings, 1 of them after the look, picture pixels 10 to 21 become 4 to 12 in the
      // half-sized image, which covers 8 to 24.
      source = raster::cropped(**source, {part.left / step << after, part.top / step << after,
                                          (part.right + step - 1) / step << after,
                                          (part.bottom + step - 1) / step << after});
    }
    // Where this fails the image is null, so only the background shows and the next paint tries
    // again.
    painted_ = {part, halvings, source ? *source : nullptr};
    if (painted_.image && look_) painted_.image = look_(painted_.image);
    if (!painted_.image) return;
    const auto seen = reduced(painted_.image, after, colours);
    painted_.image = seen ? *seen : nullptr;
  }
  if (!painted_.image) return;

  const auto picture = painted_.image->picture(0, colours);
  // What is left to scale after the halvings: a third with one halving gives two thirds.
  const double scale = zoom_ * (1 << halvings);
  const int step = 1 << halvings;
  // Divides in whole numbers as the crop did, so the image lies where its widened edge belongs.
  const RealPoint corner{origin_.x + part.left / step * scale, origin_.y + part.top / step * scale};
  const PixelRect target = PixelRect{int(std::lround(corner.x)), int(std::lround(corner.y)),
                                     int(std::lround(corner.x + picture->width * scale)),
                                     int(std::lround(corner.y + picture->height * scale))}
                               .intersected(window);
  if (target.isEmpty()) return;
  std::vector<std::uint32_t> pixels;
  pixels.reserve(std::size_t(target.width()) * std::size_t(target.height()));
  for (int y = target.top; y < target.bottom; ++y) {
    // Looks up the nearest pixel from the middle of the window's pixel; the limits catch rounding
    // at the edges.
    const int row = std::clamp(int((y + 0.5 - corner.y) / scale), 0, picture->height - 1);
    for (int x = target.left; x < target.right; ++x) {
      const int column = std::clamp(int((x + 0.5 - corner.x) / scale), 0, picture->width - 1);
      pixels.push_back(over(picture->row(row)[column], paperAt(x, y)));
    }
  }
  dc.DrawTransparent(target, {target.size(), pixels});

  if (!point_) return;
  // The half puts the cross on the middle of the marked pixel, which shows when zoomed in.
  const PixelPoint mark{int(origin_.x + (point_->x + 0.5) * zoom_),
                        int(origin_.y + (point_->y + 0.5) * zoom_)};
  constexpr int reach = 8;
  const auto cross = [&](int grown, COLORREF colour) {
    dc.FillSolidRect({mark.x - reach, mark.y - grown, mark.x + reach + 1, mark.y + grown + 1},
                     colour);
    dc.FillSolidRect({mark.x - grown, mark.y - reach, mark.x + grown + 1, mark.y + reach + 1},
                     colour);
  };
  // The wide white cross comes first and the thin black one on top, so the mark has an outline and
  // shows on dark and light pictures.
  cross(1, RGB(255, 255, 255));
  cross(0, RGB(0, 0, 0));
}

void PictureView::OnSize() {
  if (fits_) return zoomToFit();
  keepInSight();
  Invalidate();
}

LRESULT PictureView::OnPress(WPARAM, LPARAM point) {
  pressed_ = point.point();
  isDragging_ = false;
  if (mode_ == Mode::mark) mark(*pressed_);
  return 0;
}

LRESULT PictureView::OnMouseMove(WPARAM keys, LPARAM point) {
  const PixelPoint at = point.point();
  if (!image_) return 0;
  if (mode_ == Mode::pick) {
    const colour::Colour colour = colourAt(imagePointAt(at));
    if (onHover && !colour.isNone()) onHover(colour);
  }
  // If the button was let go outside the window, pressed_ may still be set; the key state then
  // stops the picture from following the pointer.
  if (!pressed_ || !(keys.low() & MK_LBUTTON)) return 0;
  if (mode_ == Mode::mark) mark(at);
  if (mode_ != Mode::pan) return 0;
  const PixelPoint way{at.x - pressed_->x, at.y - pressed_->y};
  // Until the drag begins pressed_ stays put, so slow movement adds up: 3 pixels each way is still
  // a click, 4 in one direction is a drag. The first step then covers the whole way.
  if (!isDragging_ && std::abs(way.x) <= slack && std::abs(way.y) <= slack) return 0;
  isDragging_ = true;
  SetCursor(Cursor::grabbing);
  origin_ = {origin_.x + way.x, origin_.y + way.y};
  pressed_ = at;
  keepInSight();
  Invalidate();
  return 0;
}

LRESULT PictureView::OnRelease(WPARAM keys, LPARAM point) {
  if (!pressed_ || !image_) return 0;
  pressed_.reset();
  const PixelPoint at = point.point();
  if (mode_ == Mode::pick) {
    const colour::Colour colour = colourAt(imagePointAt(at));
    if (onPick && !colour.isNone()) onPick(colour);
  } else if (mode_ == Mode::pan && !isDragging_) {
    keys.low() & MK_SHIFT ? zoomOut(at) : zoomIn(at);
  } else if (mode_ == Mode::pan) {
    SetCursor(Cursor::grab);
  }
  return 0;
}

colour::Colour PictureView::colourAt(PixelPoint point) const {
  // Needs an image; both callers check for one first.
  return raster::seenColourAt(*image_, point, swatches::conversion());
}

LRESULT PictureView::OnRightRelease(WPARAM, LPARAM point) {
  if (mode_ == Mode::pan) zoomOut(point.point());
  return 0;
}

LRESULT PictureView::OnWheel(WPARAM turn, LPARAM point) {
  // The wheel message gives its point on the screen, unlike the other mouse messages.
  const PixelPoint at = ScreenToClient(point.point());
  turn.high() > 0 ? zoomIn(at) : zoomOut(at);
  return 0;
}

void PictureView::mark(PixelPoint window) {
  if (!image_) return;
  const PixelPoint at = imagePointAt(window);
  // A drag beyond the picture marks the nearest pixel at its edge.
  const PixelPoint inside{std::clamp(at.x, 0, image_->width() - 1),
                          std::clamp(at.y, 0, image_->height() - 1)};
  // Movement within one pixel is not reported again.
  if (point_ == inside) return;
  setPoint(inside);
  if (onMark) onMark(inside);
}

}  // namespace panels
