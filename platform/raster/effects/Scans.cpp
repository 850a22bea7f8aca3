#include "raster/effects/Scans.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "raster/Convert.h"
#include "raster/Transform.h"
#include "raster/effects/Filters.h"
#include "raster/effects/Page.h"
#include "raster/effects/Ranks.h"
#include "raster/effects/Sampling.h"
#include "raster/effects/TextLines.h"

namespace raster::effects {

namespace {

Outcome<ImagePtr> withoutDust(const Image& grey, int radius, const Run& run) {
  return median(grey, {radius}, run);
}

/// Tells from the rim of the paper near one corner how crooked it lies. Other corners are asked by
/// mirroring the page.
class Corner {
 public:
  /// The page has only black and white; `edges` lie around the paper.
  Corner(const Page& page, const Edges& edges) : page_(page), edges_(edges) {
    acrossEnd_ = darkeningAlong(edges.right - edges.left,
                                [&](int i) { return page.at(edges.left + i, edges.top); });
    downEnd_ = darkeningAlong(edges.bottom - edges.top,
                              [&](int i) { return page.at(edges.left, edges.top + i); });
  }

  std::optional<int> angle() const {
    if (downEnd_ < 4 || acrossEnd_ < 4) return {};
    bool isBroken = false;
    const auto down = meanAngle(downEnd_, isBroken, [&](int i) { return PixelPoint{0, i}; });
    const auto across = meanAngle(acrossEnd_, isBroken, [&](int i) { return PixelPoint{i, 0}; });
    if (isBroken || (!down && !across)) return {};
    if (!down || !across) return down ? down : across;
    if (std::abs(*down - *across) >= 4) return {};
    return (*down + *across) / 2;
  }

 private:
  /// How far it is to the place where a line turns dark; 0 where it doesn't.
  template <class At>
  static int darkeningAlong(int length, At at) {
    for (int i = 1; i <= length; ++i) {
      if (at(i) < at(i - 1)) return i;
    }
    return 0;
  }

  /// Of six places along one side.
  template <class Place>
  std::optional<int> meanAngle(int length, bool& isBroken, Place place) const {
    const int step = length / 8;
    if (step <= 1) return {};
    int sum = 0, low = 360, high = -360;
    for (int i = 1; i <= 6; ++i) {
      const std::optional<int> angle = angleAt(place(i * step));
      if (!angle) {
        isBroken = true;
        return {};
      }
      sum += *angle;
      low = std::min(low, *angle);
      high = std::max(high, *angle);
    }
    if (high - low > 3) return {};
    return sum / 6;
  }

  /// From a place beside the paper, across and down to its rim.
  std::optional<int> angleAt(PixelPoint from) const {
    const int x = edges_.left + from.x, y = edges_.top + from.y;
    const int across = darkeningAlong(std::min(acrossEnd_ + 4, edges_.right - edges_.left) - from.x,
                                      [&](int i) { return page_.at(x + i, y); });
    const int down = darkeningAlong(std::min(downEnd_ + 4, edges_.bottom - edges_.top) - from.y,
                                    [&](int i) { return page_.at(x, y + i); });
    if (across == 0 || down == 0) return {};
    const int degrees =
        int(std::lround(std::atan2(double(down), double(across)) * 180 / std::numbers::pi));
    return degrees < 45 ? degrees : degrees - 90;
  }

  const Page& page_;
  Edges edges_;
  int acrossEnd_;
  int downEnd_;
};

std::optional<int> skewOfPaper(const Page& page, const Edges& edges) {
  for (const bool upsideDown : {false, true}) {
    for (const bool leftToRight : {false, true}) {
      Page seen = page;
      Edges around = edges;
      if (leftToRight) {
        seen = seen.mirrored(true);
        around.left = page.width() - 1 - edges.right;
        around.right = page.width() - 1 - edges.left;
      }
      if (upsideDown) {
        seen = seen.mirrored(false);
        around.top = page.height() - 1 - edges.bottom;
        around.bottom = page.height() - 1 - edges.top;
      }
      if (const auto angle = Corner(seen, around).angle()) {
        return leftToRight == upsideDown ? *angle : -*angle;
      }
    }
  }
  return {};
}

/// The mirrored page must say the same.
int skewOfText(const Page& page, double dotsPerInch) {
  const auto angle = directionOfText(page, dotsPerInch);
  const auto mirrored = angle ? directionOfText(page.mirrored(true), dotsPerInch) : angle;
  if (!mirrored || std::abs(*angle + *mirrored) >= 5) return 0;
  return (*mirrored - *angle) / 2;
}

/// Frames, tables and lines of text, seen along them, give few and dark rows.
class Lines {
 public:
  explicit Lines(const Page& page) : page_(page) {
    std::array<int, 256> levels{};
    for (int y = 0; y < page.height(); ++y) {
      for (int x = 0; x < page.width(); ++x) ++levels[page.at(x, y)];
    }
    paper_ = int(std::ranges::max_element(levels) - levels.begin());
  }

  double clearnessAlong(double degrees) const {
    double clearness = 0;
    for (const double row : rowsAlong(degrees)) clearness += row * row;
    return clearness;
  }

  /// How sharply the rows end. Filled areas are as dark along angles close to each other.
  double sharpnessAlong(double degrees) const {
    double sharpness = 0, last = 0;
    for (const double row : rowsAlong(degrees)) {
      sharpness += (row - last) * (row - last);
      last = row;
    }
    return sharpness;
  }

 private:
  std::vector<double> rowsAlong(double degrees) const {
    constexpr int noise = 24;
    const double angle = degrees * std::numbers::pi / 180;
    const double across = std::sin(angle), down = std::cos(angle);
    const int first = page_.width();
    std::vector<double> rows(std::size_t(page_.width() + page_.height()) * 2);
    for (int y = 0; y < page_.height(); ++y) {
      for (int x = 0; x < page_.width(); ++x) {
        const int ink = paper_ - page_.at(x, y) - noise;
        if (ink > 0) rows[std::size_t(first + std::lround(x * across + y * down))] += ink;
      }
    }
    return rows;
  }

  const Page& page_;
  int paper_;
};

std::optional<int> skewOf(const Lines& lines) {
  constexpr int most = 18;
  std::array<double, 2 * most + 1> clearness{};
  for (int degrees = -most; degrees <= most; ++degrees)
    clearness[std::size_t(degrees + most)] = lines.clearnessAlong(degrees);
  // Lines of the part itself run in other directions and raise much around them, but no single
  // angle.
  constexpr int beside = 3;
  constexpr double isClear = 1.06;
  std::optional<int> found;
  double best = isClear;
  for (int i = beside; i + beside < int(clearness.size()); ++i) {
    const auto at = [&](int place) { return clearness[std::size_t(place)]; };
    const double peak = at(i) * 2 / (at(i - beside) + at(i + beside) + 1);
    if (peak > best) best = peak, found = i - most;
  }
  return found;
}

/// In hundredths of a degree, near the whole ones; none where no angle is `isClear` times better
/// than those one degree beside it.
template <class Measure>
std::optional<int> clearestNear(int degrees, double isClear, Measure along) {
  constexpr int step = 10, reach = 100;
  const int whole = degrees * 100;
  // Small pages look the same along angles close to each other.
  std::optional<int> first, last;
  double best = isClear * std::max(along(whole - reach), along(whole + reach));
  for (int angle = whole - reach, end = whole + reach; angle <= end; angle += step) {
    const double clearness = along(angle);
    if (clearness == 0 || clearness < best) continue;
    if (clearness > best) first = angle;
    best = clearness;
    last = angle;
  }
  return first ? std::optional((*first + *last) / 2) : std::nullopt;
}

/// In hundredths of a degree. Most pages lie crooked by less than one.
int refined(const Lines& lines, int degrees) {
  const auto clearness = [&](int angle) { return lines.clearnessAlong(angle / 100.0); };
  if (const auto angle = clearestNear(degrees, 1.1, clearness)) return *angle;
  // Photographs have sharp places too.
  const auto sharpness = [&](int angle) { return lines.sharpnessAlong(angle / 100.0); };
  return clearestNear(degrees, 2.2, sharpness).value_or(degrees * 100);
}

}  // namespace

Outcome<int> skewOf(const Image& image, const Run& run) {
  const auto reduced = reducedPage(image, run);
  if (!reduced) return reduced.result();
  const auto clean = withoutDust(**reduced, 1, run);
  if (!clean) return clean.result();
  const Page seen(**reduced);
  const Lines lines(seen);
  const Edges edges = edgesOf(Page(**clean), 32);
  if (edges.areFound) {
    const auto cleaner = withoutDust(**clean, 2, run);
    if (!cleaner) return cleaner.result();
    Page paper(**cleaner);
    paper.cut(190);
    if (const auto angle = skewOfPaper(paper, edges)) return refined(lines, *angle);
  }
  // Few words beside a drawing say less than its lines do.
  if (const auto angle = skewOf(lines)) return refined(lines, *angle);
  return refined(lines, skewOfText(seen, (*reduced)->properties().horizontal.perInch()));
}

Outcome<PixelRect> contentOf(const Image& image, const Run& run) {
  const auto reduced = reducedPage(image, run);
  if (!reduced) return reduced.result();
  const auto clean = withoutDust(**reduced, 1, run);
  if (!clean) return clean.result();
  const Page page(**clean);
  Edges edges = edgesOf(page, 40);
  if (!edges.areFound) return image.area();

  // Content that begins where the search did may begin further out.
  const auto before = [](int found, int first) {
    return found == first ? 0 : std::max(found - 4, 0);
  };
  edges.left = before(edges.left, 20);
  edges.top = before(edges.top, 8);
  edges.right = std::min(edges.right + 4, page.width() - 1);
  edges.bottom = edges.bottom == page.height() - 9 ? page.height() - 1
                                                   : std::min(edges.bottom + 4, page.height() - 1);
  const auto scaled = [](int place, int from, int to) {
    return int(std::int64_t(place) * to / from);
  };
  return PixelRect{scaled(edges.left, page.width(), image.width()),
                   scaled(edges.top, page.height(), image.height()),
                   scaled(edges.right + 1, page.width(), image.width()),
                   scaled(edges.bottom + 1, page.height(), image.height())};
}

Outcome<PixelRect> drawnArea(const Image& image, const Run& run) {
  const auto content = contentOf(image, run.part(2));
  const auto reduced = reducedPage(image, run.part(2));
  if (!content || !reduced) return content ? reduced.result() : content;
  const Page page(**reduced);
  std::array<std::size_t, 256> levels{};
  for (int y = 0; y < page.height(); ++y) {
    for (int x = 0; x < page.width(); ++x) ++levels[page.at(x, y)];
  }
  // Most of a page is paper.
  int paper = 0;
  for (std::size_t darker = 0; paper < 255; ++paper) {
    darker += levels[std::size_t(paper)];
    if (2 * darker > std::size_t(page.width()) * std::size_t(page.height())) break;
  }
  constexpr int contrast = 40;
  const auto isInk = [&](int x, int y) {
    return PixelRect{0, 0, page.width(), page.height()}.contains({x, y}) &&
           page.at(x, y) < paper - contrast;
  };
  PixelRect drawn;
  for (int y = 0; y < page.height(); ++y) {
    for (int x = 0; x < page.width(); ++x) {
      // A single dot is dust.
      if (!isInk(x, y)) continue;
      if (isInk(x + 1, y) || isInk(x, y + 1) || isInk(x + 1, y + 1) || isInk(x - 1, y + 1)) {
        drawn = drawn.united({x - 1, y, x + 2, y + 2});
      }
    }
  }
  if (drawn.isEmpty()) return content;
  constexpr int margin = 4;
  drawn = drawn.grown(margin);
  const auto scaled = [](int place, int from, int to) {
    return int(std::int64_t(place) * to / from);
  };
  const PixelRect area = PixelRect{scaled(drawn.left, page.width(), image.width()),
                                   scaled(drawn.top, page.height(), image.height()),
                                   scaled(drawn.right, page.width(), image.width()),
                                   scaled(drawn.bottom, page.height(), image.height())}
                             .intersected(image.area());
  // All of the page is the answer where there seems to be nothing.
  return *content == image.area() ? area : area.united(*content);
}

Outcome<ImagePtr> straightened(const Image& image, const Straighten& straighten, const Run& run) {
  if (straighten.cropsToContent) {
    const auto whole = straightened(image, {straighten.angle}, run.part(2));
    if (!whole) return whole;
    const auto content = drawnArea(**whole, run.part(2));
    return content ? cropped(**whole, *content) : Outcome<ImagePtr>(content.result());
  }
  if (image.kind() == Kind::blackWhite || image.kind() == Kind::palette) {
    // Among few colours there may be no white for the sheet.
    const Kind free = image.kind() == Kind::palette ? Kind::rgb : Kind::grey;
    const auto whole = converted(image, free, run.conversion);
    if (!whole) return whole;
    const auto turned = straightened(**whole, straighten, run);
    return turned ? converted(**turned, image.kind(), run.conversion) : turned;
  }
  const double angle = std::clamp(straighten.angle, -18000, 18000) * std::numbers::pi / 18000;
  const double sine = std::sin(angle), cosine = std::cos(angle);
  const auto room = [&](double length, double breadth) {
    return int(std::ceil(length * std::abs(cosine) + breadth * std::abs(sine) - 1e-6));
  };
  // The page in the middle of a white sheet that is large enough for both positions.
  const PixelSize size{std::max(room(image.width(), image.height()), image.width()),
                       std::max(room(image.height(), image.width()), image.height())};
  const int left = (image.width() - size.width) / 2;
  const int top = (image.height() - size.height) / 2;
  const auto sheet =
      extended(image, {left, top, left + size.width, top + size.height}, run.conversion);
  if (!sheet) return sheet;
  const RealPoint centre{size.width / 2.0, size.height / 2.0};
  return bent(**sheet, run, [=](RealPoint place) {
    const RealPoint at = place - centre;
    return centre + RealPoint{at.x * cosine + at.y * sine, at.y * cosine - at.x * sine};
  });
}

}  // namespace raster::effects
