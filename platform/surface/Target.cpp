/*
 * Keeps the seen pixels equal to the picture exclusive-or the feedback, through painting,
 * scrolling and resizing. Where there is no feedback layer, its vector is empty, and that alone
 * tells the two kinds of target apart. Whatever alters seen pixels for good also records the area
 * in changes_, and the listener is called only when that record goes from empty to not empty.
 */
#include "surface/Target.h"

#include <bit>
#include <cstring>

#include "surface/Stencil.h"

namespace surface {
namespace {

/// Calls `each` for the place of every set bit; whole words go in one run, which the compiler can
/// do several pixels at a time.
template <class Each>
void forEachBit(std::uint64_t bits, Each each) {
  if (bits == ~std::uint64_t(0)) {
    for (int i = 0; i < 64; ++i) each(i);
  } else {
    for (; bits; bits &= bits - 1) each(std::countr_zero(bits));
  }
}

}  // namespace

Target::Target(PixelSize size, double scale, Feedback feedback) : scale_(scale) {
  // One element is enough to mark the layer as present; resize() then gives it its real size.
  if (feedback == Feedback::above) feedback_.resize(1);
  resize(size, scale);
}

void Target::resize(PixelSize size, double scale) {
  size = {std::max(size.width, 0), std::max(size.height, 0)};
  const std::size_t count = std::size_t(size.width) * size.height;
  const PixelSize common{std::min(size.width, size_.width), std::min(size.height, size_.height)};
  // Copies the common top left part row by row, since the row width may differ. It reads the old
  // width from size_, which therefore is set only after both layers have moved.
  const auto moved = [&](const std::vector<std::uint32_t>& from, std::uint32_t blank) {
    std::vector<std::uint32_t> to(count, blank);
    for (int y = 0; y < common.height; ++y) {
      std::copy_n(from.data() + std::size_t(y) * size_.width, common.width,
                  to.data() + std::size_t(y) * size.width);
    }
    return to;
  };
  seen_ = moved(seen_, alphaBits);
  if (!feedback_.empty()) {
    feedback_ = moved(feedback_, 0);
    // A picture without pixels still remembers that it has a layer for feedback.
    if (feedback_.empty()) feedback_.resize(1);
  }
  size_ = size;
  scale_ = scale;
  changes_.resize(size);
  changed(bounds());
}

void Target::fill(const PixelRect& area, Mix mix) {
  for (int y = area.top; y < area.bottom; ++y) {
    std::uint32_t* const seen = row(y);
    std::uint32_t* const feedback = feedbackRow(y);
    if (!feedback) {
      for (int x = area.left; x < area.right; ++x) seen[x] = mix(seen[x]);
    } else if (mix.onlyFlips()) {
      // Flipping both layers leaves the picture as it was: with picture 0x0F, no feedback and flip
      // 0xFF, seen becomes 0xF0 and feedback 0xFF, and 0xF0 ^ 0xFF is 0x0F again.
      for (int x = area.left; x < area.right; ++x) seen[x] ^= mix.flip;
      for (int x = area.left; x < area.right; ++x) feedback[x] ^= mix.flip;
    } else {
      for (int x = area.left; x < area.right; ++x) {
        // Other mixes depend on the pixel below, so the feedback is taken out, the plain picture
        // mixed, and the feedback laid over it again.
        seen[x] = mix(seen[x] ^ feedback[x]) ^ feedback[x];
      }
    }
  }
  changed(area);
}

void Target::fill(const Stencil& stencil, const PixelRect& area, Mix mix) {
  // Has to be asked before the loop, which adds to changes_ word by word.
  const bool first = changes_.isEmpty();
  std::uint32_t* const seen = seen_.data();
  std::uint32_t* const feedback = feedback_.data();
  const std::size_t width = std::size_t(size_.width);
  const auto fillWith = [&](auto fillPixel) {
    stencil.forEach(area, [&](int y, int column, std::uint64_t pixels) {
      // Bit 0 of a column lies at a multiple of the tile width, so tiles must be as wide as the
      // stencil's columns of 64 pixels.
      const std::size_t start = y * width + std::size_t(column) * Changes::tileWidth;
      forEachBit(pixels, [&](int i) { fillPixel(start + i); });
      changes_.add(y, column, pixels);
    });
  };
  if (feedback_.empty()) {
    fillWith([&](std::size_t i) { seen[i] = mix(seen[i]); });
  } else if (mix.onlyFlips()) {
    fillWith([&](std::size_t i) { seen[i] ^= mix.flip, feedback[i] ^= mix.flip; });
  } else {
    fillWith([&](std::size_t i) { seen[i] = mix(seen[i] ^ feedback[i]) ^ feedback[i]; });
  }
  // The stencil may have had no pixels within the area, and then nobody is told.
  if (first && !changes_.isEmpty() && listener_) listener_();
}

void Target::toggleFeedback(const PixelRect& area) {
  if (feedback_.empty()) return;
  for (int y = area.top; y < area.bottom; ++y) {
    std::uint32_t* const seen = row(y);
    const std::uint32_t* const feedback = feedbackRow(y);
    for (int x = area.left; x < area.right; ++x) seen[x] ^= feedback[x];
  }
}

void Target::clearFeedback(const PixelRect& area) {
  if (feedback_.empty() || area.isEmpty()) return;
  // Must come before the layer is zeroed, as its values are what takes the feedback out of the
  // seen pixels.
  toggleFeedback(area);
  for (int y = area.top; y < area.bottom; ++y) {
    std::fill_n(feedbackRow(y) + area.left, area.width(), 0);
  }
  changed(area);
}

void Target::scroll(const PixelRect& area, int dx, int dy) {
  // Only places whose source also lies in the area are written: columns 0 to 100 moved by 10 fill
  // 10 to 100, read from 0 on.
  const PixelRect to = area.moved(dx, dy).intersected(area);
  if (to.isEmpty()) return;
  const auto move = [&](std::vector<std::uint32_t>& pixels) {
    for (int i = 0; i < to.height(); ++i) {
      // Rows are taken in the order in which none is overwritten before it was moved.
      const int y = dy > 0 ? to.bottom - 1 - i : to.top + i;
      std::uint32_t* const target = pixels.data() + std::size_t(y) * size_.width + to.left;
      const std::uint32_t* const source =
          pixels.data() + std::size_t(y - dy) * size_.width + to.left - dx;
      // With dy = 0 source and target share a row and may overlap, which memmove allows and memcpy
      // does not.
      std::memmove(target, source, to.width() * sizeof *target);
    }
  };
  move(seen_);
  if (!feedback_.empty()) move(feedback_);
  changed(to);
}

void Target::changed(const PixelRect& area) {
  if (area.isEmpty()) return;
  const bool first = changes_.isEmpty();
  changes_.add(area);
  if (first && listener_) listener_();
}

}  // namespace surface
