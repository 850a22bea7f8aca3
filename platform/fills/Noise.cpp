/*
 * Makes repeatable noise by hashing whole-number grid places with the seed, without any stored
 * state that changes. Hills blend the hashed values of four grid corners, and dots take their
 * places within cells from two hashes. Both wrap cell numbers before hashing, which is what makes
 * opposite edges of the square fit.
 */
#include "fills/Noise.h"

#include <cmath>
#include <utility>

namespace fills {
namespace {

int wrapped(int i, int cells) {
  // The remainder has the sign of i: -1 % 4 is -1, which becomes 3.
  const int rest = i % cells;
  return rest < 0 ? rest + cells : rest;
}

double smooth(double t) {
  // The slope is 0 at 0 and 1, so hills meet without a crease at cell borders.
  return t * t * (3 - 2 * t);
}

}  // namespace

double Noise::random(int i, int k) const {
  std::uint32_t h =
      seed_ * 0x9E3779B9u + std::uint32_t(i) * 0x85EBCA6Bu + std::uint32_t(k) * 0xC2B2AE35u;
  h = (h ^ h >> 15) * 0x2C1B3C6Du;
  h = (h ^ h >> 12) * 0x297A2D39u;
  h ^= h >> 15;
  // Dividing by 2^32 keeps the result below 1.
  return h / 4294967296.0;
}

double Noise::at(double x, double y, int cells, int cellsDown) const {
  x *= cells;
  y *= cellsDown;
  const double column = std::floor(x);
  const double row = std::floor(y);
  const double u = smooth(x - column);
  const double v = smooth(y - row);
  const int left = wrapped(int(column), cells);
  // With 4 cells, x = 0.9 lies in column 3, and its right neighbour is column 0 again.
  const int right = wrapped(int(column) + 1, cells);
  const int lower = wrapped(int(row), cellsDown);
  const int upper = wrapped(int(row) + 1, cellsDown);
  const double below = std::lerp(random(left, lower), random(right, lower), u);
  const double above = std::lerp(random(left, upper), random(right, upper), u);
  return std::lerp(below, above, v) - 0.5;
}

double Noise::layered(double x, double y, int cells, int layers) const {
  double sum = 0;
  double height = 1;
  double heights = 0;
  for (int i = 0; i < layers; ++i, cells *= 2, height /= 2) {
    sum += height * at(x, y, cells);
    heights += height;
  }
  // Needs at least one layer. Three have heights of 1 + 0.5 + 0.25 = 1.75, and dividing by that
  // keeps the range of a single layer.
  return sum / heights;
}

void Noise::nearestTwo(double x, double y, int cells, double& first, double& second) const {
  x *= cells;
  y *= cells;
  const int column = int(std::floor(x));
  const int row = int(std::floor(y));
  first = second = HUGE_VAL;
  for (int i = column - 1; i <= column + 1; ++i) {
    for (int k = row - 1; k <= row + 1; ++k) {
      const int cell = wrapped(i, cells) * cells + wrapped(k, cells);
      // The hash takes the wrapped cell but the place the unwrapped one, so dots beyond an edge
      // are measured where they repeat.
      double distance = std::hypot(i + random(cell, 1) - x, k + random(cell, 2) - y);
      // The swap leaves the former nearest in distance, and the next line offers it as second: 0.3
      // after 0.4 and 0.7 gives 0.3 and 0.4.
      if (distance < first) std::swap(distance, first);
      if (distance < second) second = distance;
    }
  }
}

double Noise::nearest(double x, double y, int cells) const {
  double first;
  double second;
  nearestTwo(x, y, cells, first, second);
  return first;
}

double Noise::border(double x, double y, int cells) const {
  double first;
  double second;
  nearestTwo(x, y, cells, first, second);
  return second - first;
}

}  // namespace fills
