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
    const std::lock_guard lock(mutex);
    // One message is enough for all that is finished before the window looks.
    if (part.isEmpty()) ::PostMessage(window, ready);
    part = part.united(finished);
  }
  PixelRect take() {
    const std::lock_guard lock(mutex);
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
  window_->InvalidateRect({int(std::floor(part.left / scale)), int(std::floor(part.top / scale)),
                           int(std::ceil(part.right / scale)),
                           int(std::ceil(part.bottom / scale))});
}

void LivePicture::paint(const CPaintDC& dc) const {
  surface::Surface* const screen = window_->GetPicture();
  if (!screen) return;
  renderer_->read([&](const display::Pixels& picture) {
    const PixelRect part = onScreen(dc.invalid(), window_->GetScale())
                               .intersected({0, 0, picture.size.width, picture.size.height});
    if (part.isEmpty()) return;
    CZozivorApp* const app = DRAWGetAppInterface();
    const colour::PixelConversion* correction =
        app ? app->GetAppColorInfo().screen().get() : nullptr;
    if (!correction)
      return screen->put(part, picture.row(part.top) + part.left, picture.size.width);
    std::vector<std::uint32_t> corrected(std::size_t(part.width()) * part.height());
    for (int y = 0; y < part.height(); ++y) {
      std::uint32_t* const row = corrected.data() + std::size_t(y) * part.width();
      std::copy_n(picture.row(part.top + y) + part.left, part.width(), row);
      correction->row(row, row, part.width());
    }
    screen->put(part, corrected);
  });
}

PixelRect LivePicture::onScreen(const PixelRect& part, double scale) {
  return {int(std::floor(part.left * scale)), int(std::floor(part.top * scale)),
          int(std::ceil(part.right * scale)), int(std::ceil(part.bottom * scale))};
}
