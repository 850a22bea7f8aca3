/*
 * Computes the numbered colours by rule and looks them up both ways. The table is filled from
 * `made` at first use and then serves `colourOf` and `nearest`, which both pass over entry 0.
 */
#include "filters/foreign/dxf/Colours.h"

#include <array>
#include <cmath>

#include "raster/Palette.h"

namespace foreign::dxf {

namespace {

/// From 10 on, each ten are one hue: five brightnesses, each full and half as strong.
colour::Rgb made(int number) {
  constexpr colour::Rgb first[] = {{0, 0, 0},       {255, 0, 0},    {255, 255, 0}, {0, 255, 0},
                                   {0, 255, 255},   {0, 0, 255},    {255, 0, 255}, {0, 0, 0},
                                   {128, 128, 128}, {192, 192, 192}};
  constexpr std::uint8_t greys[] = {51, 80, 105, 130, 190, 255};
  if (number < 10) return first[number];
  if (number >= 250) return {greys[number - 250], greys[number - 250], greys[number - 250]};
  constexpr double brightness[] = {1, 0.65, 0.5, 0.3, 0.15};
  // In sixths of a turn, 15 degrees for each ten. Number 30 gives 0.5: red is full, green half and
  // blue none, so 255, 128, 0. The odd 31 starts from half the brightness instead of 0: 255, 191,
  // 128.
  const double hue = (number / 10 - 1) * 15 / 60.0;
  const double value = brightness[number % 10 / 2];
  const double weak = number % 2 == 1 ? value / 2 : 0;
  const auto part = [&](double shift) {
    const double place = std::fmod(shift + hue, 6.0);
    const double strength = std::clamp(std::min(place, 4 - place), 0.0, 1.0);
    return static_cast<std::uint8_t>(std::lround((weak + (value - weak) * strength) * 255));
  };
  return {part(2), part(0), part(4)};
}

const std::array<colour::Rgb, 256>& table() {
  static const auto colours = [] {
    std::array<colour::Rgb, 256> all;
    for (int i = 0; i < 256; ++i) all[static_cast<std::size_t>(i)] = made(i);
    return all;
  }();
  return colours;
}

}  // namespace

colour::Colour colourOf(int number) {
  if (number < 1 || number > 255 || number == 7) return colour::Colour::black();
  const colour::Rgb c = table()[static_cast<std::size_t>(number)];
  return colour::Colour::rgb(c.red, c.green, c.blue);
}

int nearest(colour::Rgb colour) {
  // A later number must be strictly closer to win, so of equal colours the lower is taken: red is
  // 1, not 10. Black stays 7.
  std::size_t best = 7;
  for (std::size_t i = 1; i < 256; ++i) {
    if (raster::distanceBetween(table()[i], colour) <
        raster::distanceBetween(table()[best], colour))
      best = i;
  }
  return static_cast<int>(best);
}

}  // namespace foreign::dxf
