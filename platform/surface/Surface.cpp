/*
 * Passes the calls of a window on to the shared Target, and cuts areas to its bounds first, since
 * Target does not check them. Without a target, questions get empty answers or a scale of 1, and
 * changes do nothing. Pixels go in and come out here as the plain picture, while the target stores
 * them with the feedback mixed in.
 */
#include "surface/Surface.h"

#include "surface/Target.h"

namespace surface {

Surface::Surface(PixelSize size, double scale, Feedback feedback)
    : target_(std::make_shared<Target>(size, scale, feedback)) {}

PixelSize Surface::size() const {
  return target_ ? target_->size() : PixelSize{};
}

double Surface::scale() const {
  return target_ ? target_->scale() : 1;
}

void Surface::resize(PixelSize size, double scale) {
  if (target_) target_->resize(size, scale);
}

std::span<const std::uint32_t> Surface::pixels() const {
  return target_ ? target_->seen() : std::span<const std::uint32_t>();
}

void Surface::put(const PixelRect& area, std::span<const std::uint32_t> pixels) {
  // Too few pixels for the whole area means that nothing is put, even if the visible part would
  // have had enough.
  if (area.isEmpty() || pixels.size() < std::size_t(area.width()) * area.height()) return;
  put(area, pixels.data(), area.width());
}

void Surface::put(const PixelRect& area, const std::uint32_t* first, std::size_t stride) {
  if (!target_) return;
  const PixelRect visible = area.intersected(target_->bounds());
  if (visible.isEmpty()) return;
  for (int y = visible.top; y < visible.bottom; ++y) {
    // Skips the rows and pixels cut off above and to the left: an area that begins at x = -3 is
    // read from its fourth pixel.
    const std::uint32_t* const from = first + (y - area.top) * stride + (visible.left - area.left);
    std::copy_n(from, visible.width(), target_->row(y) + visible.left);
  }
  // The copy has just overwritten the feedback in these rows. One exclusive-or with its layer,
  // which is unchanged, makes it visible again.
  target_->toggleFeedback(visible);
  target_->changed(visible);
}

// The result always has the size of `area`; places outside the picture stay 0.
std::vector<std::uint32_t> Surface::picture(const PixelRect& area) const {
  std::vector<std::uint32_t> result;
  if (!target_ || area.isEmpty()) return result;
  const PixelRect visible = area.intersected(target_->bounds());
  result.resize(std::size_t(area.width()) * area.height());
  for (int y = visible.top; y < visible.bottom; ++y) {
    const std::uint32_t* const seen = target_->row(y);
    const std::uint32_t* const feedback = target_->feedbackRow(y);
    std::uint32_t* const to = result.data() + std::size_t(y - area.top) * area.width() - area.left;
    for (int x = visible.left; x < visible.right; ++x) {
      to[x] = feedback ? seen[x] ^ feedback[x] : seen[x];
    }
  }
  return result;
}

void Surface::clearFeedback(const PixelRect& area) {
  if (target_) target_->clearFeedback(area.intersected(target_->bounds()));
}

void Surface::scroll(const PixelRect& area, int dx, int dy) {
  if (target_) target_->scroll(area.intersected(target_->bounds()), dx, dy);
}

void Surface::onChange(std::function<void()> listener) {
  if (target_) target_->onChange(std::move(listener));
}

std::vector<PixelRect> Surface::takeChanges() {
  return target_ ? target_->takeChanges() : std::vector<PixelRect>();
}

}  // namespace surface
