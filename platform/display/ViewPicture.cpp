#include "display/ViewPicture.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>

namespace display {

void ViewPicture::scroll(int dx, int dy, Pixel background) {
  if (blank_) return stretch({}, size_, background);
  const PixelRect view{0, 0, size_.width, size_.height};
  const PixelRect kept = view.intersected(view.moved(dx, dy));
  if (kept.isEmpty()) {
    std::fill(pixels_.begin(), pixels_.end(), background);
    return;
  }
  // Rows that are still needed must not be written over.
  for (int i = 0; i < kept.height(); ++i) {
    const int y = dy > 0 ? kept.bottom - 1 - i : kept.top + i;
    std::memmove(row(y) + kept.left, row(y - dy) + (kept.left - dx),
                 std::size_t(kept.width()) * sizeof(Pixel));
    std::fill(row(y), row(y) + kept.left, background);
    std::fill(row(y) + kept.right, row(y) + size_.width, background);
  }
  std::fill(row(0), row(kept.top), background);
  std::fill(row(kept.bottom), row(size_.height), background);
}

void ViewPicture::stretch(const Matrix& change, PixelSize size, Pixel background) {
  if (pixels_.empty() || blank_) {
    // While a window is being laid out it takes one size after the other.
    if (size != size_ || blank_ != background)
      pixels_.assign(std::size_t(size.width) * size.height, background);
    size_ = size;
    blank_ = background;
    return;
  }
  blank_.reset();
  const Matrix back = change.inverted();
  const bool isKept = back.b == 0 && back.d == 0 && change.isInvertible();
  // Each column is looked up once for all rows.
  std::vector<int> columns;
  int first = 0;
  for (int x = 0; x < size.width && isKept; ++x) {
    const double from = std::floor(back.a * (x + 0.5) + back.c);
    if (!(from >= 0 && from < size_.width)) continue;
    if (columns.empty()) first = x;
    columns.push_back(int(from));
  }
  next_.clear();
  next_.reserve(std::size_t(size.width) * size.height);
  for (int y = 0; y < size.height; ++y) {
    const auto begin = next_.insert(next_.end(), std::size_t(size.width), background);
    const double from = std::floor(back.e * (y + 0.5) + back.f);
    if (columns.empty() || !(from >= 0 && from < size_.height)) continue;
    Pixel* const now = std::to_address(begin) + first;
    const Pixel* const old = row(int(from));
    for (std::size_t i = 0; i < columns.size(); ++i) now[i] = old[columns[i]];
  }
  pixels_.swap(next_);
  size_ = size;
}

void ViewPicture::put(const Canvas& canvas, PixelPoint shift) {
  blank_.reset();
  const PixelRect& area = canvas.area();
  const PixelRect place =
      area.moved(shift.x, shift.y).intersected({0, 0, size_.width, size_.height});
  for (int y = place.top; y < place.bottom; ++y) {
    const Pixel* const from = canvas.row(y - shift.y) + (place.left - shift.x - area.left);
    std::copy(from, from + place.width(), row(y) + place.left);
  }
}

}  // namespace display
