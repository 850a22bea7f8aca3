// Places that count as one when they lie close together, such as the ends of lines that meet.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "base/Geometry.h"

namespace geometry {

class Places {
 public:
  explicit Places(double closeness) : closeness_(closeness) {}

  void reserve(std::size_t count) {
    places_.reserve(count);
    cells_.reserve(count);
  }
  /// The number of the place there, from 0; a new one where none is close.
  std::size_t numberAt(RealPoint place);

  std::size_t size() const { return places_.size(); }
  /// The first that was asked for there.
  RealPoint operator[](std::size_t number) const { return places_[number]; }

 private:
  double closeness_;
  std::vector<RealPoint> places_;
  /// By the square that a place lies in: the newest there, and the one before it.
  std::unordered_map<std::uint64_t, std::size_t> cells_;
  std::vector<std::size_t> previous_;
};

}  // namespace geometry
