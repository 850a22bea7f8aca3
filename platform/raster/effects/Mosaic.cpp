/*
 * Covers a picture with tiles of one colour, either blocks or pieces of rings. The original is
 * read through a Painter, which also writes the copy, so tiles already painted don't influence
 * later ones. Blocks take the mean of all their seen pixels; ring pieces take three samples and
 * are blended where their borders cross a pixel. A Tile carries colour and alpha between these
 * steps and notes whether it has any colour at all. The painter must outlive the Rings, which keep
 * a reference to it.
 */
#include "raster/effects/Mosaic.h"

#include <array>
#include <cmath>
#include <numbers>

#include "raster/effects/Filters.h"

namespace raster::effects {

namespace {

struct Tile {
  std::array<int, mostPlanes> colour{};
  int alpha = 0;
  bool isSeen = false;  ///< whether it has a colour

  /// A mix of two; one that isn't seen leaves its part to the other. `part` is the other's, of 256.
  Tile mixed(const Tile& other, int part, int planes) const {
    if (part == 0) return *this;
    Tile mix{{}, (alpha * (256 - part) + other.alpha * part) >> 8, isSeen || other.isSeen};
    // Only the colour is shared out this way; alpha is always mixed by `part`. A seen tile of
    // alpha 255 with 64 parts of an unseen one of alpha 0 keeps its colour and gets alpha 191.
    const int share = !other.isSeen ? 0 : !isSeen ? 256 : part;
    for (std::size_t i = 0; i < std::size_t(planes); ++i) {
      mix.colour[i] = int(
          (std::int64_t(colour[i]) * (256 - share) + std::int64_t(other.colour[i]) * share) >> 8);
    }
    return mix;
  }
};

/// The picture that is read, and the one that gets the tiles.
template <class Sample>
class Painter {
 public:
  // Keeps pointers into the image and the copy, so both must outlive the painter. The weight is of
  // 256: an opacity of 100 gives 256, which replaces the old value exactly, and 50 gives 128.
  Painter(const Image& image, Copy& copy, int opacity)
      : from_(gridOf<Sample>(image)),
        to_(gridOf<Sample>(copy.pixels)),
        seen_(image.alpha()),
        alpha_(copy.alpha ? &*copy.alpha : nullptr),
        weight_(std::clamp(opacity, 1, 100) * 256 / 100) {}

  int planes() const { return from_.planes; }
  PixelSize size() const { return from_.size; }
  int alphaAt(int x, int y) const { return seen_ ? seen_->row(y)[x] : 255; }
  const Sample* at(int x, int y) const { return from_.row(y) + x * planes(); }

  void paint(int x, int y, const Tile& tile) const {
    const Sample* before = at(x, y);
    Sample* after = to_.row(y) + x * planes();
    const std::int64_t seen = alphaAt(x, y);
    for (int i = 0; i < planes(); ++i) {
      const std::int64_t colour = tile.colour[std::size_t(i)];
      // Where the picture shows through there is only the tile.
      const std::int64_t own = ((255 - seen) * colour + seen * before[i]) / 255;
      after[i] = tile.isSeen ? Sample((own * (256 - weight_) + colour * weight_) >> 8) : before[i];
    }
    if (alpha_) {
      alpha_->row(y)[x] = std::uint8_t((seen * (256 - weight_) + tile.alpha * weight_) >> 8);
    }
  }

 private:
  Grid<const Sample> from_;
  Grid<Sample> to_;
  const Image* seen_;
  Builder* alpha_;
  int weight_;
};

/// The mean of all pixels that are seen.
template <class Sample>
Tile meanOf(const Painter<Sample>& painter, const PixelRect& area) {
  // Colour and alpha have different divisors: colour is averaged over the pixels that are seen,
  // each counting alike however faint, alpha over the whole area. Two pixels of 100 and 200 with
  // alpha 255 beside two hidden ones give colour 150 and alpha 127. The area must not be empty.
  std::array<std::int64_t, mostPlanes> sums{};
  std::int64_t count = 0;
  std::int64_t alpha = 0;
  for (int y = area.top; y < area.bottom; ++y) {
    for (int x = area.left; x < area.right; ++x) {
      const int seen = painter.alphaAt(x, y);
      if (seen == 0) continue;
      alpha += seen;
      ++count;
      const Sample* pixel = painter.at(x, y);
      for (int i = 0; i < painter.planes(); ++i) sums[std::size_t(i)] += pixel[i];
    }
  }
  Tile tile{{}, int(alpha / (std::int64_t(area.width()) * area.height())), count > 0};
  for (std::size_t i = 0; i < sums.size() && count > 0; ++i) tile.colour[i] = int(sums[i] / count);
  return tile;
}

template <class Sample>
Result paintBlocks(const Painter<Sample>& painter, int width, int height, const Run& run) {
  const PixelSize size = painter.size();
  width = std::min(width, size.width);
  height = std::min(height, size.height);
  const std::size_t pixels = std::size_t(size.width) * std::size_t(size.height);
  // Rounded up, so that the rest at the top gets a row of its own. With 25 lines and tiles of 10
  // there are 3 rows with their bottoms at 25, 15 and 5; the last is only 5 high. No two rows
  // share a line.
  return inParts(run, (size.height + height - 1) / height, pixels, [&](int row) {
    // The tiles begin at the lower left.
    const int bottom = size.height - row * height;
    for (int left = 0; left < size.width; left += width) {
      const PixelRect area{left, std::max(bottom - height, 0), std::min(left + width, size.width),
                           bottom};
      const Tile tile = meanOf(painter, area);
      for (int y = area.top; y < area.bottom; ++y) {
        for (int x = area.left; x < area.right; ++x) painter.paint(x, y, tile);
      }
    }
  });
}

/// Rings around a centre, cut into pieces of one angle.
template <class Sample>
class Rings {
 public:
  // The width becomes degrees by the factor 0.8, at least 1, so 10 pixels mean 8 degrees.
  Rings(const Painter<Sample>& painter, int width, int height, PixelPoint centre)
      : painter_(painter),
        centre_(centre),
        step_(std::min(height, painter.size().height)),
        angle_(angleFor(std::clamp(width * 8 / 10, 1, std::max(painter.size().width, 1)))) {}

  void paintRow(int y) const {
    // Kept apart for the three corners, since they often lie in different pieces and would push
    // each other out. They belong to this call, so calls for other lines share nothing that
    // changes.
    Known known[3];
    // The pixel takes the tile of its upper left corner and mixes in those of the corners to the
    // right and below. The right corners of one pixel are the left ones of the next and are handed
    // on instead of computed again.
    Corner here = cornerAt(0, y);
    Corner below = cornerAt(0, y + 1);
    for (int x = 0; x < painter_.size().width; ++x) {
      const Corner next = cornerAt(x + 1, y);
      const Corner nextBelow = cornerAt(x + 1, y + 1);
      // How much of the pixel's edges lies in the neighbouring pieces.
      const int across = beyond(here, next);
      int down = beyond(here, below);
      if (down == 0 && across > 0) down = beyond(next, nextBelow);
      Tile tile = known[0].get(here, *this);
      if (across > 0) tile = tile.mixed(known[1].get(next, *this), across, painter_.planes());
      if (down > 0) tile = tile.mixed(known[2].get(below, *this), down, painter_.planes());
      painter_.paint(x, y, tile);
      here = next;
      below = nextBelow;
    }
  }

 private:
  struct Corner {
    double x;
    double y;
    int ring;
    int piece;
  };

  /// The last piece that was asked for.
  struct Known {
    // No corner has this ring, so the first request takes samples.
    int ring = -1;
    int piece = 0;
    Tile tile;

    const Tile& get(const Corner& corner, const Rings& rings) {
      if (ring != corner.ring || piece != corner.piece) {
        ring = corner.ring;
        piece = corner.piece;
        tile = rings.sampled(ring, piece);
      }
      return tile;
    }
  };

  static double angleFor(int degrees) {
    using std::numbers::pi;
    // Half a turn holds a rounded number of pieces, less a hundredth. For 8 degrees that is 22.99,
    // so an angle of exactly pi still falls into piece 22 rather than opening a piece 23 for one
    // line of corners.
    return pi / (int(180.0 / degrees + 0.5) - 0.01);
  }

  Corner cornerAt(int column, int row) const {
    const double x = column - centre_.x;
    const double y = row - centre_.y;
    const int ring = int(std::hypot(x, y) / step_);
    // The innermost ring is one piece.
    return {x, y, ring, ring == 0 ? 0 : int(std::floor(std::atan2(y, x) / angle_))};
  }

  /// How much of the line between two corners lies beyond the border that it crosses, of 256.
  int beyond(const Corner& a, const Corner& b) const {
    // Within one piece there is no border to look for.
    if (a.ring == b.ring && a.piece == b.piece) return 0;
    double first = 1;
    const auto consider = [&](double part) {
      // Keeps the nearest crossing on the line. Without one, `first` stays 1 and nothing is mixed
      // in.
      if (part >= 0 && part < first) first = part;
    };
    const double dx = b.x - a.x, dy = b.y - a.y;
    if (a.ring != b.ring) {
      // The border is the inner circle of the outer ring. The equation below relies on the corners
      // being one pixel apart. With a step of 10, the line from (7, 7) to (8, 7) crosses the
      // circle after 0.141, so 219 parts of 256 lie beyond.
      const double radius = double(std::max(a.ring, b.ring)) * step_;
      const double along = a.x * dx + a.y * dy;
      const double root = along * along - (a.x * a.x + a.y * a.y - radius * radius);
      if (root >= 0) {
        consider(-along - std::sqrt(root));
        consider(-along + std::sqrt(root));
      }
    }
    // Ring 0 isn't cut, so it has no borders between pieces.
    if (a.piece != b.piece && a.ring > 0 && b.ring > 0) {
      const double border = std::max(a.piece, b.piece) * angle_;
      const double sine = std::sin(border), cosine = std::cos(border);
      const double turn = dx * sine - dy * cosine;
      // At 0 the line runs along the direction of the border and has no single crossing.
      if (turn != 0) consider((a.y * cosine - a.x * sine) / turn);
    }
    return int((1 - first) * 256);
  }

  /// The mean of three pixels on a spiral through the piece.
  Tile sampled(int ring, int piece) const {
    Tile tile;
    std::array<std::int64_t, mostPlanes> sums{};
    std::int64_t total = 0;
    for (int i = 1; i <= 3; ++i) {
      // The samples lie at a quarter, half and three quarters of the angle and move outwards at
      // the same time. The quarter of the step is a whole number: with a step of 10 they lie 2, 4
      // and 6 beyond the inner circle.
      const double angle = piece * angle_ + i * angle_ / 4;
      const double radius = double(ring) * step_ + i * (step_ / 4);
      const PixelSize size = painter_.size();
      // Pieces can reach beyond the picture; their samples then come from its rim.
      const int x = std::clamp(centre_.x + int(radius * std::cos(angle)), 0, size.width - 1);
      const int y = std::clamp(centre_.y + int(radius * std::sin(angle)), 0, size.height - 1);
      const int seen = painter_.alphaAt(x, y);
      total += seen;
      const Sample* pixel = painter_.at(x, y);
      for (int plane = 0; plane < painter_.planes(); ++plane) {
        // Weighted by alpha, unlike the mean of a block, so a faint pixel adds little colour.
        sums[std::size_t(plane)] += std::int64_t(seen) * pixel[plane];
      }
    }
    tile.isSeen = total > 0;
    tile.alpha = int(total / 3);
    for (std::size_t i = 0; i < sums.size() && total > 0; ++i)
      tile.colour[i] = int(sums[i] / total);
    return tile;
  }

  const Painter<Sample>& painter_;
  PixelPoint centre_;
  int step_;      ///< from one ring to the next
  double angle_;  ///< of a piece
};

}  // namespace

Outcome<ImagePtr> tiled(const Image& image, const Mosaic& mosaic, const Run& whole) {
  const int width = std::clamp(mosaic.width, 1, 1000);
  const int height = std::clamp(mosaic.height, 1, 1000);
  return filtered(image, whole, [&](const Image& plain, const Run& run) -> Outcome<ImagePtr> {
    auto copy = Copy::like(plain);
    if (!copy) return copy.result();
    const Result done = forSamples(plain, [&]<class Sample>(Sample) {
      const Painter<Sample> painter(plain, *copy, mosaic.opacity);
      if (mosaic.shape != Mosaic::round) {
        // A square uses its width for both sides and ignores the height.
        return paintBlocks(painter, width, mosaic.shape == Mosaic::square ? width : height, run);
      }
      // Computed in 64 bits, since a length times the percentage could exceed an int.
      const PixelPoint centre{int(std::int64_t(plain.width()) * mosaic.centreX / 100),
                              int(std::int64_t(plain.height()) * mosaic.centreY / 100)};
      const Rings<Sample> rings(painter, width, height, centre);
      // Rings have no rows of tiles to divide the work by, so it is split into stripes of lines,
      // each line painted by itself.
      return onStripes(run, plain.size(), [&](int first, int last) {
        for (int y = first; y < last; ++y) rings.paintRow(y);
      });
    });
    if (!done) return done;
    return copy->finish();
  });
}

}  // namespace raster::effects
