/*
 * Collects pixels as bits on two levels: one bit a pixel, and above it one bit for each word that
 * was touched. Adding marks both levels, and clearing follows the upper one, so it costs only what
 * was drawn. begin() zeroes no old words, so clear() must come before it, while the row width
 * still matches.
 */
#include "surface/Stencil.h"

#include <algorithm>

namespace surface {

void Stencil::begin(const PixelRect& box) {
  box_ = box;
  columns_ = (box.right + 63) >> 6;
  usedColumns_ = (columns_ + 63) >> 6;
  const std::size_t rows = std::max(box.height(), 0);
  if (words_.size() < rows * columns_) words_.resize(rows * columns_, 0);
  if (used_.size() < rows * usedColumns_) used_.resize(rows * usedColumns_, 0);
}

void Stencil::clear() {
  for (int y = top_; y < bottom_; ++y) {
    Word* const words = words_.data() + rowStart(y);
    Word* const used = used_.data() + usedStart(y);
    for (int group = 0; group < usedColumns_; ++group) {
      for (; used[group]; used[group] &= used[group] - 1) {
        words[group * 64 + std::countr_zero(used[group])] = 0;
      }
    }
  }
  top_ = std::numeric_limits<int>::max();
  bottom_ = 0;
}

// Both ends are included: 60 to 130 sets bits 60 to 63 of word 0, all of word 1 and bits 0 to 2 of
// word 2.
void Stencil::set(Word* words, int stride, int rows, int first, int last) {
  const int from = first >> 6, to = last >> 6;
  const Word inFrom = bitsFrom(first) & (from == to ? bitsTo(last) : ~Word(0));
  for (; rows > 0; --rows, words += stride) {
    words[from] |= inFrom;
    if (from == to) continue;
    std::fill(words + from + 1, words + to, ~Word(0));
    words[to] |= bitsTo(last);
  }
}

void Stencil::add(const PixelRect& pixels) {
  const PixelRect part = pixels.intersected(box_);
  if (part.isEmpty()) return;
  top_ = std::min(top_, part.top);
  bottom_ = std::max(bottom_, part.bottom);
  const int first = part.left, last = part.right - 1;
  set(words_.data() + rowStart(part.top), columns_, part.height(), first, last);
  set(used_.data() + usedStart(part.top), usedColumns_, part.height(), first >> 6, last >> 6);
}

// The bits in used_ stay set, so clear() still visits these words; forEach() skips those left
// empty.
void Stencil::remove(const Stencil& other) {
  other.forEach(
      box_, [this](int y, int column, Word pixels) { words_[rowStart(y) + column] &= ~pixels; });
}

}  // namespace surface
