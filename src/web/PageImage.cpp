/*
 * Finds what is drawn in a rendered page by comparing its pixels with the background value, and
 * cuts rectangles out of it. partsOf() splits an area by turns at empty rows and empty columns,
 * with contentOf() trimming each piece before it is searched for gaps.
 */
#include "module/web/PageImage.h"

#include <algorithm>

#include "raster/Convert.h"

namespace web {

PixelRect PageImage::contentOf(const PixelRect& wanted) const {
  const PixelRect within = wanted.intersected(area());
  // Starts inside out, with left at the right edge and top at the bottom, so that the first drawn
  // row sets the bounds through min and max.
  PixelRect content{within.right, within.bottom, within.left, within.top};
  for (int y = within.top; y < within.bottom; ++y) {
    const std::uint32_t* const row = picture_.row(y);
    const auto isDrawn = [this](std::uint32_t pixel) { return pixel != background_; };
    const auto* const first = std::find_if(row + within.left, row + within.right, isDrawn);
    if (first == row + within.right) continue;
    content.top = std::min(content.top, y);
    content.bottom = y + 1;
    content.left = std::min(content.left, int(first - row));
    // The search from the right stops at the widest edge found so far, as a shorter row can't move
    // it.
    int last = within.right;
    while (last > content.right && !isDrawn(row[last - 1])) --last;
    content.right = std::max(content.right, last);
  }
  return content.isEmpty() ? PixelRect() : content;
}

std::vector<PixelRect> PageImage::partsOf(const PixelRect& area, int space, int edge) const {
  std::vector<PixelRect> parts;
  // A space of 0 would count as a gap before each used line, so at least 1 is needed.
  part(area, std::max(space, 1), edge, true, true, parts);
  return parts;
}

void PageImage::part(const PixelRect& wanted, int space, int edge, bool isByRows, bool isFirst,
                     std::vector<PixelRect>& parts) const {
  const PixelRect content = contentOf(wanted);
  if (content.isEmpty()) return;
  const int begin = isByRows ? content.top : content.left;
  const int end = isByRows ? content.bottom : content.right;
  std::vector<bool> isUsed(std::size_t(end - begin));
  for (int y = content.top; y < content.bottom; ++y) {
    const std::uint32_t* const row = picture_.row(y);
    for (int x = content.left; x < content.right; ++x) {
      if (row[x] == background_) continue;
      isUsed[std::size_t((isByRows ? y : x) - begin)] = true;
      // One drawn pixel settles a row, but for columns the rest of the row matters too.
      if (isByRows) break;
    }
  }
  std::vector<PixelRect> found;
  int start = begin, empty = 0;
  const auto add = [&](int last) {
    PixelRect one = content;
    (isByRows ? one.top : one.left) = start;
    (isByRows ? one.bottom : one.right) = last;
    found.push_back(one);
  };
  for (int i = begin; i < end; ++i) {
    if (!isUsed[std::size_t(i - begin)]) {
      ++empty;
      continue;
    }
    if (empty >= space) {
      add(i - empty);
      start = i;
    }
    empty = 0;
  }
  add(end);
  // The first pass, by rows, goes on to columns even if it finds no gap. In later passes a single
  // piece means that neither direction parts it.
  if (found.size() == 1 && !isFirst) {
    PixelRect whole = content;
    // With an edge of 3, an empty margin of 3 pixels stays and one of 4 is cut off.
    if (content.left - wanted.left <= edge) whole.left = wanted.left;
    if (content.top - wanted.top <= edge) whole.top = wanted.top;
    if (wanted.right - content.right <= edge) whole.right = wanted.right;
    if (wanted.bottom - content.bottom <= edge) whole.bottom = wanted.bottom;
    parts.push_back(whole);
    return;
  }
  // One that could not be parted in this direction may be in the other.
  for (const PixelRect& each : found) part(each, space, edge, !isByRows, false, parts);
}

Outcome<raster::ImagePtr> PageImage::cut(const PixelRect& wanted, bool isClear) const {
  const PixelRect within = wanted.intersected(area());
  raster::Picture piece{within.width(), within.height(), {}};
  piece.pixels.reserve(std::size_t(piece.width) * std::size_t(piece.height));
  for (int y = within.top; y < within.bottom; ++y) {
    const std::uint32_t* const row = picture_.row(y);
    piece.pixels.insert(piece.pixels.end(), row + within.left, row + within.right);
  }
  if (isClear) std::ranges::replace(piece.pixels, background_, display::clearPixel);
  return raster::imageOf(piece);
}

}  // namespace web
