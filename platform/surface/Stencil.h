// A set of pixels that are to be painted at once, so that no pixel is turned over twice where the
// strokes of one shape meet.
#pragma once

#include <bit>
#include <cstdint>
#include <limits>
#include <vector>

#include "base/Geometry.h"

namespace surface {

/// One bit a pixel, in words of 64, and one bit a word that tells whether it is empty: an outline
/// costs as much as its line, however large it is. Use it from begin() to clear(); its memory is
/// kept for the next shape.
class Stencil {
 public:
  /// Takes pixels inside `box`, which has no negative places.
  void begin(const PixelRect& box);
  void clear();

  const PixelRect& box() const { return box_; }

  /// What is outside the box is left out.
  void add(const PixelRect& pixels);
  void remove(const Stencil& other);

  /// Calls `each(y, column, pixels)` for every word that has pixels within `area`. Columns are 64
  /// pixels wide and bit 0 is the leftmost.
  template <class Each>
  void forEach(const PixelRect& area, Each each) const;

 private:
  using Word = std::uint64_t;

  static Word bitsFrom(int place) { return ~Word(0) << (place & 63); }
  static Word bitsTo(int place) { return ~Word(0) >> (63 - (place & 63)); }
  /// Sets some bits in each of several rows.
  static void set(Word* words, int stride, int rows, int first, int last);

  std::size_t rowStart(int y) const { return std::size_t(y - box_.top) * columns_; }
  std::size_t usedStart(int y) const { return std::size_t(y - box_.top) * usedColumns_; }

  PixelRect box_;
  int columns_ = 0;
  int usedColumns_ = 0;
  // The rows that may have pixels.
  int top_ = std::numeric_limits<int>::max();
  int bottom_ = 0;
  // Between two shapes all are empty, so that nothing has to be prepared.
  std::vector<Word> words_;
  std::vector<Word> used_;
};

template <class Each>
void Stencil::forEach(const PixelRect& area, Each each) const {
  const PixelRect part = area.intersected({box_.left, top_, box_.right, bottom_});
  if (part.isEmpty()) return;
  const int first = part.left >> 6, last = (part.right - 1) >> 6;
  const Word fromFirst = bitsFrom(part.left), toLast = bitsTo(part.right - 1);
  for (int y = part.top; y < part.bottom; ++y) {
    const Word* const words = words_.data() + rowStart(y);
    const Word* const used = used_.data() + usedStart(y);
    for (int group = first >> 6; group <= last >> 6; ++group) {
      for (Word left = used[group]; left; left &= left - 1) {
        const int column = group * 64 + std::countr_zero(left);
        if (column < first || column > last) continue;
        Word pixels = words[column];
        if (column == first) pixels &= fromFirst;
        if (column == last) pixels &= toLast;
        if (pixels) each(y, column, pixels);
      }
    }
  }
}

}  // namespace surface
