#include "import3d/Stacking.h"

#include <BRepBndLib.hxx>
#include <Bnd_Box.hxx>
#include <Bnd_Box2d.hxx>
#include <algorithm>
#include <cmath>
#include <gp_Ax3.hxx>
#include <limits>

#include "import3d/Mesh.h"

namespace import3d {

namespace {

/// From where to where a solid reaches along one axis, over the cells of a grid across that.
class Relief {
 public:
  struct Reach {
    double from = std::numeric_limits<double>::infinity();
    double to = -std::numeric_limits<double>::infinity();

    bool isEmpty() const { return from > to; }
  };

  Relief(const Solid& solid, const Bnd_Box& box, int axis, double cell)
      : along_(axis), cell_(cell) {
    const gp_XYZ low = box.CornerMin().XYZ(), high = box.CornerMax().XYZ();
    for (int i = 0; i < 2; ++i) {
      first_[i] = int(std::floor(across(low, i) / cell));
      count_[i] = int(std::floor(across(high, i) / cell)) - first_[i] + 1;
    }
    cells_.resize(std::size_t(count_[0]) * std::size_t(count_[1]));
    forEachTriangle(solid, [this](const Triangle& triangle) { add(triangle); });
  }

  /// For how much of the smaller one this one lies beyond the other. Less than 0 where it is the
  /// other way round, and 0 where neither comes off the other along the axis.
  double beyond(const Relief& other, double closeness) const {
    int both = 0, here = 0, there = 0;
    const auto first = [&](int i) { return std::max(first_[i], other.first_[i]); };
    const auto end = [&](int i) {
      return std::min(first_[i] + count_[i], other.first_[i] + other.count_[i]);
    };
    for (int y = first(1); y < end(1); ++y) {
      for (int x = first(0); x < end(0); ++x) {
        const Reach &a = cells_[placeOf(x, y)], &b = other.cells_[other.placeOf(x, y)];
        if (a.isEmpty() || b.isEmpty()) continue;
        ++both;
        here += a.from >= b.to - closeness;
        there += b.from >= a.to - closeness;
      }
    }
    // Threads and tight fits reach into each other, and not every model has the holes for its
    // screws.
    constexpr double most = 0.5;
    const double smaller = std::min(filled_, other.filled_);
    return here > most * both ? here / smaller : there > most * both ? -there / smaller : 0;
  }

 private:
  double across(const gp_XYZ& place, int i) const { return place.Coord((along_ + 1 + i) % 3 + 1); }
  std::size_t placeOf(int x, int y) const {
    return std::size_t(y - first_[1]) * std::size_t(count_[0]) + std::size_t(x - first_[0]);
  }

  /// Looks at the middles of the cells.
  void add(const Triangle& triangle) {
    const auto x = [&](int i) { return across(triangle[i], 0) / cell_ - 0.5; };
    const auto y = [&](int i) { return across(triangle[i], 1) / cell_ - 0.5; };
    const double area = (x(1) - x(0)) * (y(2) - y(0)) - (x(2) - x(0)) * (y(1) - y(0));
    if (std::abs(area) < 1e-9) return;
    const auto [left, right] = std::minmax({x(0), x(1), x(2)});
    const auto [bottom, top] = std::minmax({y(0), y(1), y(2)});
    for (int row = int(std::ceil(bottom)); row <= top; ++row) {
      for (int column = int(std::ceil(left)); column <= right; ++column) {
        const auto share = [&](int a, int b) {
          return ((x(a) - column) * (y(b) - row) - (x(b) - column) * (y(a) - row)) / area;
        };
        const double first = share(1, 2), second = share(2, 0), third = 1 - first - second;
        if (std::min({first, second, third}) < 0) continue;
        const double place = first * triangle[0].Coord(along_ + 1) +
                             second * triangle[1].Coord(along_ + 1) +
                             third * triangle[2].Coord(along_ + 1);
        Reach& reach = cells_[placeOf(column, row)];
        filled_ += reach.isEmpty();
        reach.from = std::min(reach.from, place);
        reach.to = std::max(reach.to, place);
      }
    }
  }

  int along_;
  double cell_;
  std::array<int, 2> first_{}, count_{};
  std::vector<Reach> cells_;
  int filled_ = 0;
};

}  // namespace

std::vector<const Solid*> stacked(const Model& model, const gp_Dir& eye) {
  const std::size_t count = model.size();
  std::vector<Bnd_Box> boxes(count);
  Bnd_Box all;
  for (std::size_t i = 0; i < count; ++i) {
    BRepBndLib::Add(model[i].shape, boxes[i]);
    all.Add(boxes[i]);
  }
  const double size = std::sqrt(all.SquareExtent());

  // As they are seen: those beside each other would only make circles among the others.
  const gp_Ax3 page(gp::Origin(), eye);
  std::vector<Bnd_Box2d> seen(count);
  for (std::size_t i = 0; i < count; ++i)
    forEachTriangle(model[i], [&](const Triangle& triangle) {
      for (const gp_XYZ& corner : triangle)
        seen[i].Add(
            gp_Pnt2d(corner.Dot(page.XDirection().XYZ()), corner.Dot(page.YDirection().XYZ())));
    });

  /// How clearly one lies before another; the other way round it is as much less than 0.
  std::vector<double> before(count * count);
  for (int axis = 0; axis < 3; ++axis) {
    // However flat one looks onto a cover, its screws lie before it.
    constexpr double sideways = 1e-3;
    const double along = eye.XYZ().Coord(axis + 1);
    const int towards = (along > sideways) - (along < -sideways);
    if (towards == 0) continue;
    std::vector<Relief> reliefs;
    for (std::size_t i = 0; i < count; ++i)
      reliefs.emplace_back(model[i], boxes[i], axis, size / 256);
    for (std::size_t i = 0; i < count; ++i) {
      for (std::size_t k = 0; k < i; ++k) {
        if (seen[i].IsOut(seen[k])) continue;
        const double beyond = reliefs[i].beyond(reliefs[k], size / 1000) * towards;
        before[i * count + k] += beyond;
        before[k * count + i] -= beyond;
      }
    }
  }

  struct Place {
    std::size_t solid;
    double nearness;
    /// How clearly it lies before the one of which that is clearest.
    double clearest = 0;
  };
  std::vector<Place> rest;
  for (std::size_t i = 0; i < count; ++i) {
    const gp_XYZ middle = (boxes[i].CornerMin().XYZ() + boxes[i].CornerMax().XYZ()) / 2;
    rest.push_back({i, middle.Dot(eye.XYZ())});
  }
  const auto compare = [&](Place& place) {
    place.clearest = 0;
    for (const Place& other : rest)
      place.clearest = std::max(place.clearest, before[place.solid * count + other.solid]);
  };
  std::ranges::for_each(rest, compare);
  std::vector<const Solid*> order;
  while (!rest.empty()) {
    // Where they go round in a circle, as a shaft before a screw before a cover before that shaft,
    // the least clear one is given up.
    const auto next = std::ranges::min_element(
        rest, {}, [](const Place& each) { return std::pair(each.clearest, each.nearness); });
    const std::size_t solid = next->solid;
    order.push_back(&model[solid]);
    rest.erase(next);
    for (Place& each : rest)
      if (each.clearest > 0 && before[each.solid * count + solid] == each.clearest) compare(each);
  }
  return order;
}

}  // namespace import3d
