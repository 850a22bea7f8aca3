// A hand that draws at random, and misses what it points at by some pixels.
#pragma once

#include <random>
#include <vector>

#include "src/states/Hand.h"

class UnsteadyHand : public Hand {
 public:
  UnsteadyHand(RunningProgram& program, int seed) : Hand(program), random_(unsigned(seed)) {}

  int number(int below) { return int(random_() % unsigned(below)); }
  template <class Value>
  Value oneOf(const std::vector<Value>& all) {
    return all[std::size_t(number(int(all.size())))];
  }

  /// From near or far, so that both places are in view.
  void look(RealPoint from, RealPoint to) {
    const double side = std::max(length(to - from) * 0.7,
                                 oneOf(std::vector{25.0, 50.0, 80.0}) * unitsPerMillimetre);
    const RealPoint middle = (from + to) * 0.5, half{side, side};
    program_.view().ZoomMgr()->ZoomToRect(
        Rect::between(rounded(middle - half), rounded(middle + half)));
  }

  Point near(RealPoint place) {
    const int ways = 2 * misses + 1, right = number(ways) - misses, up = number(ways) - misses;
    return beside(rounded(place), right, up);
  }
  void clickNear(RealPoint place) { click(near(place)); }
  void dragNear(RealPoint from, RealPoint to) {
    const Point start = near(from), end = near(to);
    drag(start, end);
  }

  /// At most by so many pixels.
  int misses = 2;

 private:
  std::mt19937 random_;
};
