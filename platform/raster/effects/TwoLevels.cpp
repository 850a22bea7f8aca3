// Estimates the light of the paper from the lightest and darkest pixels of small blocks, and calls
// black what is clearly darker.
#include <numeric>
#include <vector>

#include "raster/Convert.h"
#include "raster/effects/Filters.h"
#include "raster/effects/Threshold.h"

namespace raster::effects {

namespace {

/// The darkest and lightest pixel of a block.
struct Range {
  int low = 255;
  int high = 0;

  void include(const Range& other) {
    low = std::min(low, other.low);
    high = std::max(high, other.high);
  }
};

/// The paper's light that a lightest pixel speaks for.
int paperOf(int lightest) {
  constexpr struct {
    int below;
    int paper;
  } steps[] = {{96, 32},  {112, 40}, {128, 44},  {144, 48},
               {160, 64}, {176, 80}, {192, 120}, {208, 128}};
  for (const auto& step : steps) {
    if (lightest < step.below) return step.paper;
  }
  return 132;
}

std::vector<Range> rangesOf(const std::uint8_t* row, int width, int blockWidth) {
  std::vector<Range> ranges;
  for (int x = 0; x < width; x += blockWidth) {
    const auto [low, high] = std::minmax_element(row + x, row + std::min(width, x + blockWidth));
    ranges.push_back({*low, *high});
  }
  return ranges;
}

/// The paper below a block, told by the block, its left neighbour and both above them. White paper
/// without anything on it counts as lighter.
int paperAt(std::size_t i, const std::vector<Range>& row, const std::vector<Range>& above,
            int emptyLift) {
  Range around = row[i];
  around.include(above[i]);
  if (i > 0) {
    around.include(row[i - 1]);
    around.include(above[i - 1]);
  }
  const int paper = paperOf(around.high);
  if (around.low < 176) return paper;
  return paper == 132 ? paper + emptyLift : paper == 128 ? paper + emptyLift + 4 : paper;
}

int biased(int threshold, int bias) {
  if (bias <= 0) return 256;
  if (bias >= 100) return -1;
  const int shift = 50 - bias;
  threshold = std::clamp(threshold + shift, 0, 255);
  if (shift > 25) threshold += (255 - threshold) * (shift - 25) / 25;
  if (shift < -25) threshold += (shift + 25) * threshold / 25;
  return std::clamp(threshold, 0, 255);
}

/// One threshold for all of a picture.
int thresholdOf(const Image& grey) {
  constexpr int blockWidth = 16;
  std::array<std::int64_t, 170> papers{};
  std::vector<Range> above;
  for (int y = 0; y < grey.height(); ++y) {
    const auto row = rangesOf(grey.row(y), grey.width(), blockWidth);
    if (above.empty()) above = row;
    for (std::size_t i = 0; i < row.size(); ++i) ++papers[std::size_t(paperAt(i, row, above, 28))];
    above = row;
  }
  const auto total = std::accumulate(papers.begin(), papers.end(), std::int64_t(0));
  const auto dark = std::accumulate(papers.begin(), papers.begin() + 65, std::int64_t(0));
  if (dark * 100 >= total && (papers[80] + dark) * 10 >= total) return 50;

  const auto takeMostFrequent = [&] {
    int best = 160;
    for (const int paper : {132, 128, 120}) {
      if (papers[std::size_t(paper)] > papers[std::size_t(best)]) best = paper;
    }
    papers[std::size_t(best)] = 0;
    return best;
  };
  const int first = takeMostFrequent();
  const int second = takeMostFrequent();
  return (first < second ? first : (first + second) / 2) - 20;
}

Result sharpenAndCut(const Image& grey, Builder& target, int threshold, const Run& run) {
  return onStripes(run, grey.size(), [&](int first, int last) {
    const Margins<std::uint8_t> rows(gridOf<std::uint8_t>(grey), first, last, 1);
    for (int y = first; y < last; ++y) {
      for (int x = 0; x < grey.width(); ++x) {
        int sum = 0;
        for (int down = -1; down <= 1; ++down) {
          const std::uint8_t* at = rows.row(y + down) + x;
          sum += at[-1] + at[0] + at[1];
        }
        const int level = rows.row(y)[x];
        const int sharp = std::clamp(level - 2 * (sum - 9 * level) / 25, 0, 255);
        target.row(y)[x] = sharp <= threshold ? 0 : 255;
      }
    }
  });
}

/// Less noise, and edges as steep as before.
Result smooth(const Image& grey, Builder& target, const Run& run) {
  constexpr int weights[5][5] = {{-8, -25, -28, -25, -8},
                                 {-25, 70, 111, 70, -25},
                                 {-28, 111, 205, 111, -28},
                                 {-25, 70, 111, 70, -25},
                                 {-8, -25, -28, -25, -8}};
  return onStripes(run, grey.size(), [&](int first, int last) {
    const Margins<std::uint8_t> rows(gridOf<std::uint8_t>(grey), first, last, 2);
    std::vector<int> sums(std::size_t(grey.width()));
    for (int y = first; y < last; ++y) {
      std::ranges::fill(sums, 0);
      for (int down = -2; down <= 2; ++down) {
        for (int across = -2; across <= 2; ++across) {
          const int weight = weights[down + 2][across + 2];
          const std::uint8_t* from = rows.row(y + down) + across;
          for (std::size_t x = 0; x < sums.size(); ++x) sums[x] += weight * from[x];
        }
      }
      for (std::size_t x = 0; x < sums.size(); ++x) {
        target.row(y)[x] = std::uint8_t(std::clamp(sums[x] / 585, 0, 255));
      }
    }
  });
}

/// Follows the paper from block to block. A darker one is believed only where the picture to the
/// right and below is dark too.
class PaperFollower {
 public:
  PaperFollower(const Image& grey, Builder& target, int bias)
      : grey_(grey), target_(target), bias_(bias) {}

  void row(int y) {
    const auto row = rangesOf(grey_.row(y), grey_.width(), blockWidth);
    if (above_.empty()) above_ = row;
    // Edges of filled areas are soft over a few rows, while shadows come slowly.
    const auto near = std::min<std::ptrdiff_t>(std::ssize(firsts_), blockWidth);
    last_ = near > 0 ? *std::max_element(firsts_.end() - near, firsts_.end()) : 0;
    int probe = 0;
    for (std::size_t i = 0; i < row.size(); ++i) {
      const int x = int(i) * blockWidth;
      if (x + 4 < grey_.width() - 1) probe = x + 4;
      int paper = paperAt(i, row, above_, 12);
      if (paper < last_ && paper < 120) {
        const int around = paperAround(probe, y);
        // Of the block where a filled area begins, the paper beside it may have but a soft edge.
        const int darker = std::min(paper, around);
        const bool isInk = darker <= darkest && last_ - darker >= 16;
        if (isInk || around - paper > 16) {
          paper = last_;
        } else {
          cut(y, std::max(0, x - 59), x + 1, 50 - bias_ + paper);
        }
      }
      last_ = paper;
      if (i == 0) firsts_.push_back(paper);
      cut(y, x, std::min(grey_.width(), x + blockWidth), biased(paper, bias_));
    }
    above_ = row;
  }

 private:
  static constexpr int blockWidth = 30;
  /// Paper gets so dark in a corner without light, little by little. Beside lighter paper it is a
  /// filled area.
  static constexpr int darkest = 32;

  void cut(int y, int first, int last, int threshold) {
    for (int x = first; x < last; ++x) target_.row(y)[x] = grey_.row(y)[x] <= threshold ? 0 : 255;
  }

  int paperAround(int x, int y) const {
    const std::uint8_t* row = grey_.row(y);
    Range range{row[x], row[x]};
    const int across = std::clamp(grey_.width() - x - 2, 0, 60);
    const int down = std::clamp(grey_.height() - y - 2, 0, 30);
    for (int i = 0; i < across; ++i) range.include({row[x + i], row[x + i]});
    for (int i = 0; i < down; ++i) {
      const int level = grey_.row(y + i)[x + std::min(i, std::max(across - 1, 0))];
      range.include({level, level});
    }
    const bool isEmpty = range.low > 96;
    if (range.high >= 209) return isEmpty ? 144 : 132;
    if (range.high >= 193) return isEmpty ? 144 : 128;
    if (range.high >= 177) return isEmpty ? 128 : 120;
    if (range.high >= 161) return 80;
    if (range.high >= 145) return 64;
    if (range.high >= 129) return 48;
    if (range.high >= 113) return 44;
    return range.high > 96 ? 40 : 32;
  }

  const Image& grey_;
  Builder& target_;
  int bias_;
  std::vector<Range> above_;
  std::vector<int> firsts_;  ///< the papers at the left edge of all rows
  int last_ = 0;
};

}  // namespace

Outcome<ImagePtr> inTwoLevels(const Image& image, const TwoLevels& levels, const Run& run) {
  const auto grey = converted(image, Kind::grey, run.conversion);
  if (!grey) return grey;
  auto target = emptyLike(**grey);
  if (!target) return target.result();
  const int bias = std::clamp(levels.bias, 0, 100);
  if (levels.isGlobal) {
    const Result done = sharpenAndCut(**grey, *target, biased(thresholdOf(**grey), bias), run);
    if (!done) return done;
    return target->finish();
  }
  auto smoothed = emptyLike(**grey);
  if (!smoothed) return smoothed.result();
  const Result done = smooth(**grey, *smoothed, run);
  if (!done) return done;
  const ImagePtr plain = smoothed->finish();
  PaperFollower follower(*plain, *target, bias);
  for (int y = 0; y < plain->height() && !run.isCancelled(); ++y) follower.row(y);
  if (run.isCancelled()) return Result::cancelled();
  return target->finish();
}

}  // namespace raster::effects
