#include "raster/effects/Hues.h"

#include <cstring>
#include <memory>

#include "raster/effects/Hls.h"
#include "raster/effects/Pixels.h"

namespace raster::effects {

namespace {

/// Four entries for each of the 1024 steps between two neighbouring hues would be one for each hue.
constexpr int huesInTable = fullTurn / 4;

/// Goes evenly from each of six values to the next.
template <class Value, class Finish>
std::array<int, huesInTable> aroundTheCircle(const Value& valueOf, Finish finish) {
  std::array<int, huesInTable> table;
  for (int i = 0; i < huesInTable; ++i) {
    const int hue = i / 256;
    const int way = i % 256;
    table[std::size_t(i)] = finish(way * valueOf((hue + 1) % 6) + (256 - way) * valueOf(hue));
  }
  return table;
}

/// Calls change(pixel) for each pixel, whose samples stand as numbers in memory order. In pictures
/// many neighbours are alike, and they are computed once.
template <class Sample, std::size_t planes, class Change>
void changeEach(const std::uint8_t* from, std::uint8_t* to, int pixels, Change change) {
  constexpr std::size_t bytes = planes * sizeof(Sample);
  std::array<Sample, planes> last{}, result{};
  for (int x = 0; x < pixels; ++x, from += bytes, to += bytes) {
    if (x == 0 || std::memcmp(from, last.data(), bytes) != 0) {
      std::memcpy(last.data(), from, bytes);
      std::array<int, planes> pixel;
      std::copy(last.begin(), last.end(), pixel.begin());
      change(pixel);
      for (std::size_t i = 0; i < planes; ++i) result[i] = Sample(pixel[i]);
    }
    std::memcpy(to, result.data(), bytes);
  }
}

/// `rgb(pixel, full)` and `cmyk(pixel)` do the work. Lab becomes RGB and back; greys have no hue.
template <class RgbWork, class CmykWork>
Outcome<ImagePtr> changeColours(const Image& image, const Run& run, RgbWork rgb, CmykWork cmyk) {
  if (image.planes() == 1 && !image.palette()) return unsuitable();
  if (image.kind() == Kind::lab) {
    return eachRgbPixel(image, run, [&](const std::uint8_t* from, std::uint8_t* to, int pixels) {
      changeEach<std::uint8_t, 3>(from, to, pixels, [&](auto& pixel) { rgb(pixel, 255); });
    });
  }
  return eachPixel(
      image, run, [&](Kind kind, const std::uint8_t* from, std::uint8_t* to, int pixels) {
        if (kind == Kind::cmyk) {
          changeEach<std::uint8_t, 4>(from, to, pixels, cmyk);
        } else if (kind == Kind::rgb16) {
          changeEach<std::uint16_t, 3>(from, to, pixels, [&](auto& pixel) { rgb(pixel, 65535); });
        } else {
          changeEach<std::uint8_t, 3>(from, to, pixels, [&](auto& pixel) { rgb(pixel, 255); });
        }
      });
}

/// What inks look like on paper: each lets through a part of the light that the others leave.
RgbLevels lightOf(const std::array<int, 4>& ink) {
  const auto left = [&](int part) { return ((255 - part) * (255 - ink[3]) + 127) / 255; };
  return {left(ink[0]), left(ink[1]), left(ink[2])};
}

/// Towards the end that the sign names, by so much of 1024.
int moved(int value, int by) {
  return value + (by > 0 ? (fullPart - value) * by : value * by) / fullPart;
}

/// How far a colour is more than what is chance in greys, of 1024. What hues ask for counts as
/// much.
int colourIn(const Hls& hls) {
  const int spread = hls.saturation * (512 - std::abs(hls.lightness - 512)) / 512;
  return std::clamp((spread - greySpread * fullPart / 255) * 8, 0, fullPart);
}

int between(int ofGrey, int ofHue, int colourful) {
  return ofGrey + int(std::int64_t(ofHue - ofGrey) * colourful / fullPart);
}

class HueChange {
 public:
  explicit HueChange(const HueSaturation& change) {
    const auto within = [](const ByHue& values, int limit) {
      return [&values, limit](int i) { return std::clamp(values[std::size_t(i)], -limit, limit); };
    };
    const auto hue = within(change.hue, 180);
    hues_ = aroundTheCircle([&](int i) { return hue(i + 1); },
                            [&](int value) {
                              return std::clamp((value + 768 * hue(0)) * 4 / 180, -fullTurn / 2,
                                                fullTurn / 2);
                            });
    const auto parts = [&](const ByHue& values) {
      const auto part = within(values, 100);
      return aroundTheCircle([&](int i) { return part(i + 1); },
                             [&](int value) {
                               return std::clamp((value + 256 * part(0)) * fullPart / 25600,
                                                 -fullPart, fullPart);
                             });
    };
    saturations_ = parts(change.saturation);
    lightnesses_ = parts(change.lightness);

    greyHue_ = hue(7) * (fullTurn / 2) / 180 + fullTurn / 2;
    greySaturation_ = std::max(within(change.saturation, 100)(7), 0) * fullPart / 100;
    const auto light = within(change.lightness, 100);
    greyLightness_ = std::clamp((light(7) + light(0)) * fullPart / 100, -fullPart, fullPart);
    keepsGreys_ = hue(7) == 0 && greySaturation_ == 0 && greyLightness_ == 0;
  }

  /// Answers how much lighter the colour has become, of 1024; nothing for greys that stay.
  bool apply(Hls& hls, int& lighter) const {
    if (hls.saturation == 0 || (greySaturation_ > 0 && colourIn(hls) == 0)) {
      if (keepsGreys_) return false;
      hls.hue = greyHue_;
      hls.saturation = greySaturation_;
      lighter = greyLightness_;
    } else {
      const std::size_t i = std::size_t(std::min(hls.hue / 4, huesInTable - 1));
      const int colourful = colourIn(hls);
      lighter = between(greyLightness_, lightnesses_[i], colourful);
      hls.hue += hues_[i];
      if (hls.hue > fullTurn) hls.hue -= fullTurn;
      if (hls.hue < 0) hls.hue += fullTurn;
      // Next to black and white there is little colour to strengthen.
      constexpr int rim = 102;
      const int inside = 512 - std::abs(hls.lightness - 512);
      int most = fullPart;
      if (inside < rim) {
        hls.saturation = hls.saturation * inside / rim;
        most = inside * fullPart / rim;
      }
      const int by = saturations_[i];
      const int room = (most - hls.saturation) * colourful / fullPart;
      hls.saturation += (by > 0 ? room : hls.saturation) * by / fullPart;
    }
    hls.lightness = moved(hls.lightness, lighter);
    return true;
  }

 private:
  std::array<int, huesInTable> hues_, saturations_, lightnesses_;
  int greyHue_, greySaturation_, greyLightness_;
  bool keepsGreys_;
};

}  // namespace

Outcome<ImagePtr> recoloured(const Image& image, const HueSaturation& settings, const Run& run) {
  const bool isNothing =
      settings.hue == ByHue{} && settings.saturation == ByHue{} && settings.lightness == ByHue{};
  if (isNothing) return image.with(image.properties());
  const auto change = std::make_unique<const HueChange>(settings);
  return changeColours(
      image, run,
      [&](std::array<int, 3>& pixel, int full) {
        Hls hls = toHls({pixel[2], pixel[1], pixel[0]}, full);
        int lighter = 0;
        if (!change->apply(hls, lighter)) return;
        const auto [red, green, blue] = toRgb(hls, full);
        pixel = {blue, green, red};
      },
      [&](std::array<int, 4>& pixel) {
        const int key = pixel[3];
        Hls hls = toHls(lightOf(pixel), 255);
        int lighter = 0;
        if (!change->apply(hls, lighter)) return;
        const RgbLevels rgb = toRgb(hls, 255);
        const int wanted =
            std::clamp(key - (lighter > 0 ? lighter * key : 255 * lighter) / fullPart, 0, 255);
        pixel[3] = std::min({wanted, 255 - rgb[0], 255 - rgb[1], 255 - rgb[2]});
        const int left = 255 - pixel[3];
        if (left == 0) return;  // black with any other inks
        for (std::size_t i = 0; i < 3; ++i) pixel[i] = 255 - (rgb[i] * 255 + left / 2) / left;
      });
}

Outcome<ImagePtr> selectivelyInked(const Image& image, const SelectiveColour& settings,
                                   const Run& run) {
  const SelectiveColour::Inks none{};
  const bool isNothing = settings.cyan == none && settings.magenta == none &&
                         settings.yellow == none && settings.black == none;
  if (isNothing) return image.with(image.properties());
  /// For each ink the amounts by hue, then by grey level.
  struct Amounts {
    std::array<int, huesInTable> byHue;
    std::array<int, 256> byGrey;
  };
  const int full = image.kind() == Kind::rgb16 ? 65535 : 255;
  const SelectiveColour::Inks* const inks[] = {&settings.cyan, &settings.magenta, &settings.yellow,
                                               &settings.black};
  std::vector<Amounts> amounts;
  for (const SelectiveColour::Inks* ink : inks) {
    const auto value = [&](int i) { return std::clamp((*ink)[std::size_t(i)], -100, 100); };
    Amounts& made = amounts.emplace_back();
    made.byHue =
        aroundTheCircle(value, [&](int sum) { return int(std::int64_t(sum) * full / 25600); });
    for (int grey = 0; grey < 256; ++grey) {
      const std::int64_t sum = grey <= 128 ? (128 - grey) * value(6) + grey * value(7)
                                           : (grey - 128) * value(8) + (255 - grey) * value(7);
      made.byGrey[std::size_t(grey)] = int(sum * full / 12800);
    }
  }

  /// Adds ink to the four inks of a pixel that looks so.
  const auto change = [&](std::array<int, 4>& ink, const RgbLevels& rgb, int highest) {
    const Hls hls = toHls(rgb, highest);
    const std::size_t hue = std::size_t(std::min(hls.hue / 4, huesInTable - 1));
    const std::size_t grey = std::size_t(rgb[0] / (highest / 255));
    const int colourful = colourIn(hls);
    for (std::size_t i = 0; i < 4; ++i) {
      const int by = between(amounts[i].byGrey[grey], amounts[i].byHue[hue], colourful);
      const std::int64_t more =
          settings.isRelative ? std::int64_t(ink[i]) * by / (highest + 1) : by;
      ink[i] = int(std::clamp<std::int64_t>(ink[i] + more, 0, highest));
    }
  };
  return changeColours(
      image, run,
      [&](std::array<int, 3>& pixel, int highest) {
        const auto [blue, green, red] = pixel;
        const int key = highest - std::max({red, green, blue});
        std::array<int, 4> ink{highest - red - key, highest - green - key, highest - blue - key,
                               key};
        change(ink, {red, green, blue}, highest);
        for (std::size_t i = 0; i < 3; ++i) pixel[2 - i] = std::max(0, highest - ink[3] - ink[i]);
      },
      [&](std::array<int, 4>& pixel) { change(pixel, lightOf(pixel), 255); });
}

Outcome<ImagePtr> withoutColour(const Image& image, const Run& run) {
  const auto greyOf = [](int high, int low, int full) {
    const int lightness = ((high + low) * 512 + 127) / full;
    return int((512 + std::int64_t(full) * lightness) / fullPart);
  };
  return changeColours(
      image, run,
      [&](std::array<int, 3>& pixel, int full) {
        pixel.fill(greyOf(std::ranges::max(pixel), std::ranges::min(pixel), full));
      },
      [&](std::array<int, 4>& pixel) {
        const RgbLevels light = lightOf(pixel);
        pixel = {0, 0, 0, 255 - greyOf(std::ranges::max(light), std::ranges::min(light), 255)};
      });
}

}  // namespace raster::effects
