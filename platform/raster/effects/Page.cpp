/*
 * Prepares a small grey copy of a scan and finds the rows and columns between which its content
 * lies. reducedPage makes the grey picture, Page holds its levels without alpha, and edgesOf
 * passes rows and then columns through LineLevels, which judges each by its darkest and lightest
 * levels.
 */
#include "raster/effects/Page.h"

#include "raster/Convert.h"
#include "raster/Transform.h"

namespace raster::effects {

Page::Page(const Image& grey) : width_(grey.width()), height_(grey.height()) {
  constexpr int mostlyHidden = 128;
  for (int y = 0; y < height_; ++y) {
    // Only `width_` bytes of each row are taken, so the levels lie without gaps, as at() expects.
    pixels_.insert(pixels_.end(), grey.row(y), grey.row(y) + width_);
    if (!grey.alpha()) continue;
    // What is hidden may have any colour, and is paper.
    for (int x = 0; x < width_; ++x) {
      if (grey.alpha()->row(y)[x] < mostlyHidden) pixels_[std::size_t(y * width_ + x)] = 255;
    }
  }
}

Page Page::mirrored(bool leftToRight) const {
  Page page = *this;
  for (int y = 0; y < height_; ++y) {
    for (int x = 0; x < width_; ++x) {
      // Reads from this page and writes to the copy, so no level is overwritten before it is
      // needed.
      page.pixels_[std::size_t(y * width_ + x)] =
          leftToRight ? at(width_ - 1 - x, y) : at(x, height_ - 1 - y);
    }
  }
  return page;
}

void Page::cut(int threshold) {
  for (std::uint8_t& level : pixels_) level = level > threshold ? 255 : 0;
}

Outcome<ImagePtr> reducedPage(const Image& image, const Run& run) {
  const auto grey = converted(image, Kind::grey, run.conversion);
  if (!grey) return grey;
  constexpr double most = 50;
  const double across = image.properties().horizontal.perInch();
  const double down = image.properties().vertical.perInch();
  if (across <= most && down <= most) return grey;
  const auto reduced = [](int length, double resolution) {
    return std::max(1, int(length * most / std::max(resolution, 1.0)));
  };
  // Each side has its own resolution: 2480 pixels at 300 dots per inch become 413. If only one
  // side is above 50, the other is brought to 50 too, and may grow.
  return resized(**grey, {reduced(image.width(), across), reduced(image.height(), down)});
}

void LineLevels::add(int level) {
  if (level < low_) {
    low_ = level;
  } else {
    // A level equal to the lowest lands here as well, so two equally dark pixels confirm each
    // other.
    nextLow_ = std::min(nextLow_, level);
  }
  if (level > high_) {
    high_ = level;
  } else {
    nextHigh_ = std::max(nextHigh_, level);
  }
}

bool LineLevels::hasContent(int darkestPaper) const {
  // A single pixel far from all others says little.
  const int light = high_ - nextHigh_ > 50 ? nextHigh_ : (high_ + nextHigh_) / 2;
  // A sum of two levels, so `dark`, `ink` and the ink limits count double.
  const int dark = nextLow_ - low_ > 50 ? 2 * nextLow_ : low_ + nextLow_;
  const int paper = light - 30;
  const int ink = std::max(dark - 60, 0);
  // The lighter the paper, the lighter may be what stands on it.
  constexpr struct {
    int paper;
    int ink;
  } limits[] = {{208, 320}, {192, 280}, {176, 256}, {160, 160},
                {144, 128}, {128, 96},  {112, 90},  {96, 80}};
  for (const auto& limit : limits) {
    // The first limit below the paper decides, so the table must fall. For paper 215, dark levels
    // of 180 and 190 give ink 310, which is content; 180 and 200 give 320, which isn't.
    if (paper > limit.paper) return ink < limit.ink;
  }
  return paper > darkestPaper && ink < 64;
}

Edges edgesOf(const Page& page, int darkestPaper) {
  constexpr int top = 8, left = 20;  // scanners darken the rim
  const int width = page.width(), height = page.height();
  const auto rowHasContent = [&](int y) {
    LineLevels levels;
    for (int x = left; x < width; ++x) levels.add(page.at(x, y));
    return levels.hasContent(darkestPaper);
  };
  /// The first line from `from` on, before `end`; -1 without one.
  const auto search = [](int from, int end, int step, auto hasContent) {
    for (int i = from; step > 0 ? i < end : i > end; i += step) {
      // The ranges of the calls below leave room for this look three lines ahead.
      if (hasContent(i) && hasContent(i + 3 * step)) return i;
    }
    return -1;
  };
  Edges edges;
  edges.top = search(top, height - 8, 1, rowHasContent);
  edges.bottom = search(height - 9, top, -1, rowHasContent);
  // Columns are measured between these rows only, so without them there is nothing to search.
  if (edges.top < 0 || edges.bottom < edges.top) return edges;

  const auto columnHasContent = [&](int x) {
    LineLevels levels;
    for (int y = edges.top; y <= edges.bottom; ++y) levels.add(page.at(x, y));
    return levels.hasContent(darkestPaper);
  };
  edges.left = search(left, width - 8, 1, columnHasContent);
  edges.right = search(width - 1, left, -1, columnHasContent);
  edges.areFound = edges.left >= 0 && edges.right >= edges.left;
  return edges;
}

}  // namespace raster::effects
