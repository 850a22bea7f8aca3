#include "raster/Palettes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

#include "raster/Rows.h"

namespace raster {

namespace {

Rgb grey(int level) {
  const auto byte = static_cast<std::uint8_t>(level);
  return {byte, byte, byte};
}

PalettePtr made(std::vector<Rgb> colours) {
  return std::make_shared<const Palette>(std::move(colours));
}

/// Adds every combination of so many levels of red, green and blue.
void addCube(std::vector<Rgb>& colours, int reds, int greens, int blues) {
  const auto level = [](int step, int steps) {
    return static_cast<std::uint8_t>(step * 255 / (steps - 1));
  };
  for (int red = 0; red < reds; ++red) {
    for (int green = 0; green < greens; ++green) {
      for (int blue = 0; blue < blues; ++blue) {
        colours.push_back({level(red, reds), level(green, greens), level(blue, blues)});
      }
    }
  }
}

/// All pixels that have nearly the same colour.
struct Spot {
  std::array<double, 3> colour{};
  double weight = 0;
};

/// A part of the spots that gets one colour.
class Box {
 public:
  explicit Box(std::vector<Spot> spots) : spots_(std::move(spots)) {
    std::array<double, 3> squares{};
    for (const Spot& spot : spots_) {
      weight_ += spot.weight;
      for (std::size_t i = 0; i < 3; ++i) {
        mean_[i] += spot.weight * spot.colour[i];
        squares[i] += spot.weight * spot.colour[i] * spot.colour[i];
      }
    }
    for (std::size_t i = 0; i < 3; ++i) {
      mean_[i] /= weight_;
      const double spread = squares[i] - weight_ * mean_[i] * mean_[i];
      spread_ += spread;
      if (spread > widest_) {
        widest_ = spread;
        axis_ = i;
      }
    }
  }

  /// How far the pixels are from the box's colour, all in all.
  double spread() const { return spots_.size() > 1 ? spread_ : 0; }
  Rgb colour() const {
    const auto byte = [this](std::size_t i) {
      return static_cast<std::uint8_t>(std::clamp(std::lround(mean_[i]), 0L, 255L));
    };
    return {byte(0), byte(1), byte(2)};
  }

  /// Keeps the lower part and gives the upper one, cut where both together are the tightest.
  Box split() {
    std::ranges::sort(spots_, {}, [this](const Spot& spot) { return spot.colour[axis_]; });
    const double all = mean_[axis_] * weight_;
    double below = 0;
    double weight = 0;
    double best = -1;
    std::size_t cut = 1;
    for (std::size_t i = 0; i + 1 < spots_.size(); ++i) {
      weight += spots_[i].weight;
      below += spots_[i].weight * spots_[i].colour[axis_];
      const double above = all - below;
      const double gain = below * below / weight + above * above / (weight_ - weight);
      if (gain > best) {
        best = gain;
        cut = i + 1;
      }
    }
    const auto middle = spots_.begin() + static_cast<std::ptrdiff_t>(cut);
    Box upper(std::vector<Spot>(middle, spots_.end()));
    spots_.erase(middle, spots_.end());
    *this = Box(std::move(spots_));
    return upper;
  }

 private:
  std::vector<Spot> spots_;
  double weight_ = 0;
  std::array<double, 3> mean_{};
  double spread_ = 0;
  double widest_ = -1;
  std::size_t axis_ = 0;
};

double importance(const Spot& spot, const Favourite& favourite,
                  const colour::Conversion& conversion) {
  using colour::Colour;
  using colour::Model;
  const auto lab = [&](const Colour& colour) { return conversion.convert(colour, Model::lab); };
  const Colour a =
      lab(Colour::rgb(static_cast<int>(spot.colour[0]), static_cast<int>(spot.colour[1]),
                      static_cast<int>(spot.colour[2])));
  const Colour b =
      lab(Colour::rgb(favourite.colour.red, favourite.colour.green, favourite.colour.blue));
  const int reach[] = {favourite.lightness, favourite.greenToRed, favourite.blueToYellow};
  double distance = 0;
  for (std::size_t i = 0; i < 3; ++i) {
    distance += std::pow((a[i] - b[i]) * 10.0 / std::max(reach[i], 1), 2);
  }
  const double nearness = std::max(0.0, 1 - std::sqrt(distance));
  return std::max(0.01, 1 + nearness * favourite.importance / 100.0);
}

}  // namespace

PalettePtr greyPalette() {
  static const PalettePtr palette = [] {
    std::vector<Rgb> colours;
    for (int level = 0; level < 256; ++level) colours.push_back(grey(level));
    return made(std::move(colours));
  }();
  return palette;
}

PalettePtr uniformPalette() {
  static const PalettePtr palette = [] {
    std::vector<Rgb> colours;
    addCube(colours, 6, 7, 6);
    return made(std::move(colours));
  }();
  return palette;
}

PalettePtr standardPalette() {
  static const PalettePtr palette = [] {
    std::vector<Rgb> colours = {{0, 0, 0},       {128, 0, 0},   {0, 128, 0},   {128, 128, 0},
                                {0, 0, 128},     {128, 0, 128}, {0, 128, 128}, {128, 128, 128},
                                {192, 192, 192}, {255, 0, 0},   {0, 255, 0},   {255, 255, 0},
                                {0, 0, 255},     {255, 0, 255}, {0, 255, 255}, {255, 255, 255}};
    addCube(colours, 6, 6, 6);
    for (int i = 1; i <= 24; ++i) colours.push_back(grey(i * 255 / 25));
    return made(std::move(colours));
  }();
  return palette;
}

PalettePtr heatPalette() {
  static const PalettePtr palette = [] {
    std::vector<Rgb> colours;
    const auto level = [](int step) {
      return static_cast<std::uint8_t>(std::clamp(3 * step, 0, 255));
    };
    for (int i = 0; i < 256; ++i) colours.push_back({level(i), level(i - 85), level(i - 170)});
    return made(std::move(colours));
  }();
  return palette;
}

PalettePtr webPalette(bool fromWhite) {
  std::vector<Rgb> colours;
  for (int i = 0; i < 216; ++i) {
    const auto level = [](int step) { return static_cast<std::uint8_t>(step % 6 * 51); };
    colours.push_back({level(i), level(i / 6), level(i / 36)});
  }
  if (fromWhite) std::ranges::reverse(colours);
  return made(std::move(colours));
}

PalettePtr optimisedPalette(const Image& image, int colours, const colour::Conversion& conversion,
                            const std::optional<Favourite>& favourite) {
  const auto most = static_cast<std::size_t>(std::clamp(colours, 2, 256));
  // Five bits of each channel tell one spot from the next.
  std::vector<Spot> spots(1 << 15);
  std::set<std::array<std::uint8_t, 3>> distinct;

  const Rows rows(image, colour::PixelFormat::rgb8, conversion);
  std::vector<std::uint8_t> row(std::size_t(image.width()) * 3);
  std::array<std::uint8_t, 3> last{};
  for (int y = 0; y < image.height(); ++y) {
    rows.read(y, 0, image.width(), row.data());
    const std::uint8_t* alpha = image.alpha() ? image.alpha()->row(y) : nullptr;
    for (int x = 0; x < image.width(); ++x) {
      if (alpha && alpha[x] == 0) continue;
      const std::uint8_t* pixel = &row[std::size_t(x) * 3];
      const std::array<std::uint8_t, 3> colour{pixel[2], pixel[1], pixel[0]};
      Spot& spot = spots[std::size_t(colour[0] >> 3 << 10 | colour[1] >> 3 << 5 | colour[2] >> 3)];
      for (std::size_t i = 0; i < 3; ++i) spot.colour[i] += colour[i];
      spot.weight += 1;
      if (distinct.size() <= most && (colour != last || distinct.empty())) distinct.insert(colour);
      last = colour;
    }
  }
  if (distinct.size() <= most) {
    std::vector<Rgb> exact;
    for (const auto& [red, green, blue] : distinct) exact.push_back({red, green, blue});
    return made(std::move(exact));
  }

  std::erase_if(spots, [](const Spot& spot) { return spot.weight == 0; });
  for (Spot& spot : spots) {
    for (double& part : spot.colour) part /= spot.weight;
    if (favourite) spot.weight *= importance(spot, *favourite, conversion);
  }
  std::vector<Box> boxes{Box(std::move(spots))};
  while (boxes.size() < most) {
    const auto widest = std::ranges::max_element(boxes, {}, &Box::spread);
    if (widest->spread() <= 0) break;
    boxes.push_back(widest->split());
  }
  std::vector<Rgb> result;
  for (const Box& box : boxes) result.push_back(box.colour());
  return made(std::move(result));
}

}  // namespace raster
