// Random hills, dots and cells on a square whose edges fit each other.
#pragma once

#include <cstdint>

namespace fills {

class Noise {
 public:
  /// The same seed gives the same noise on every machine.
  explicit Noise(std::uint32_t seed) : seed_(seed) {}

  /// A number from 0 to 1 that belongs to a pair of whole numbers.
  double random(int i, int k) const;

  /// Smooth hills from -0.5 to 0.5; `cells` and `cellsDown` of them side by side. The square
  /// reaches from 0 to 1 in both directions, and repeats.
  double at(double x, double y, int cells) const { return at(x, y, cells, cells); }
  double at(double x, double y, int cells, int cellsDown) const;
  /// Hills with ever smaller hills on them.
  double layered(double x, double y, int cells, int layers) const;

  /// Distance to the nearest of a number of dots, one in each cell, in widths of a cell.
  double nearest(double x, double y, int cells) const;
  /// How much farther the second nearest dot is: 0 on the border between two dots.
  double border(double x, double y, int cells) const;

 private:
  void nearestTwo(double x, double y, int cells, double& first, double& second) const;

  std::uint32_t seed_;
};

}  // namespace fills
