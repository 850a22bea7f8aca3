/*
 * Joins the renderer's background drawing to the window that shows it. Finished parts are united
 * into one rectangle behind a mutex, and a posted message brings the window to paintFinished(),
 * which takes that rectangle and invalidates the matching area. paint() then copies what is drawn
 * to the window's surface through read(), which applies the screen's colour correction.
 * setWindow() has to come before paintFinished() and paint(), as both use the window without
 * asking for it.
 */
#include "application/LivePicture.h"

#include <cmath>
#include <mutex>

#include "application/CZozivorApp.h"
#include "colour/WAppColorInfo.h"

struct LivePicture::Finished {
  std::mutex mutex;
  HWND window;
  PixelRect part;

  void add(const PixelRect& finished) {
    // The message goes out before the part is added, but take() waits for this lock and so finds
    // the part.
    const std::lock_guard lock(mutex);
    // One message is enough for all that is finished before the window looks.
    if (part.isEmpty()) ::PostMessage(window, ready);
    part = part.united(finished);
  }
  PixelRect take() {
    const std::lock_guard lock(mutex);
    // Leaves an empty rectangle behind, which makes the next add() post again.
    return std::exchange(part, {});
  }
};

LivePicture::LivePicture()
    : finished_(std::make_shared<Finished>()),
      renderer_(std::make_unique<display::Renderer>(
          [finished = finished_](const PixelRect& part) { finished->add(part); })) {}

LivePicture::~LivePicture() = default;

void LivePicture::setWindow(CWnd& window) {
  window_ = &window;
  const std::lock_guard lock(finished_->mutex);
  finished_->window = window.GetSafeHwnd();
}

void LivePicture::paintFinished() {
  const PixelRect part = finished_->take();
  const double scale = window_->GetScale();
  // Rounded outward, so that no edge stays unpainted: at a scale of 1.5, pixels 10 to 20 become 6
  // to 14.
  window_->InvalidateRect({int(std::floor(part.left / scale)), int(std::floor(part.top / scale)),
                           int(std::ceil(part.right / scale)),
                           int(std::ceil(part.bottom / scale))});
}

void LivePicture::read(std::span<const PixelRect> parts, const See& see) const {
  CZozivorApp* const app = DRAWGetAppInterface();
  const colour::PixelConversion* correction = app ? app->GetAppColorInfo().screen().get() : nullptr;
  renderer_->read([&](const display::Pixels& picture) {
    std::vector<display::Pixel> corrected;
    for (const PixelRect& each : parts) {
      const PixelRect part = each.intersected({0, 0, picture.size.width, picture.size.height});
      if (part.isEmpty()) continue;
      if (!correction) {
        // Points straight into the renderer's picture, so a row is as wide as the whole picture; a
        // corrected copy is only as wide as the part.
        see(part, picture.row(part.top) + part.left, picture.size.width);
        continue;
      }
      const std::size_t width = part.width();
      corrected.resize(width * part.height());
      for (int y = 0; y < part.height(); ++y) {
        display::Pixel* const row = corrected.data() + y * width;
        std::copy_n(picture.row(part.top + y) + part.left, width, row);
        correction->row(row, row, width);
      }
      // The next part overwrites this buffer, so `see` may use the pointer only during the call.
      see(part, corrected.data(), width);
    }
  });
}

void LivePicture::paint(const CPaintDC& dc) const {
  surface::Surface* const screen = window_->GetPicture();
  if (!screen) return;
  const PixelRect parts[] = {onScreen(dc.invalid(), window_->GetScale())};
  read(parts, [screen](const PixelRect& part, const display::Pixel* first, std::size_t stride) {
    screen->put(part, first, stride);
  });
}

PixelRect LivePicture::onScreen(const PixelRect& part, double scale) {
  return {int(std::floor(part.left * scale)), int(std::floor(part.top * scale)),
          int(std::ceil(part.right * scale)), int(std::ceil(part.bottom * scale))};
}
