// Real roots of polynomials between 0 and 1, found by halving: none is lost, none made up.
#pragma once

#include <array>
#include <cmath>
#include <cstddef>

namespace geometry {

/// A few numbers without an allocation.
template <std::size_t capacity>
class Numbers {
 public:
  const double* begin() const { return values_.data(); }
  const double* end() const { return values_.data() + size_; }
  std::size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }
  double operator[](std::size_t i) const { return values_[i]; }
  double back() const { return values_[size_ - 1]; }
  void add(double value) {
    if (size_ < capacity) values_[size_++] = value;
  }

 private:
  std::array<double, capacity> values_{};
  std::size_t size_ = 0;
};

/// A polynomial by its Bernstein coefficients: the first and last are its values at 0 and 1, and it
/// never leaves the range of them all.
template <std::size_t degree>
using Bernstein = std::array<double, degree + 1>;

namespace detail {

/// The only root between two values of opposite sign: Newton's steps, halving where they leave the
/// interval.
template <std::size_t degree>
double singleRoot(const Bernstein<degree>& c) {
  const bool rising = c.front() < 0;
  double low = 0, high = 1, t = c.front() / (c.front() - c.back());
  for (int i = 0; i < 60; ++i) {
    Bernstein<degree> d = c;
    double slope = 0;
    for (std::size_t n = degree; n > 0; --n) {
      slope = d[1] - d[0];
      for (std::size_t k = 0; k < n; ++k) d[k] += (d[k + 1] - d[k]) * t;
    }
    const double value = d[0];
    if (value == 0) break;
    ((value < 0) == rising ? low : high) = t;
    double next = t - value / (slope * degree);
    if (!(next > low && next < high)) next = (low + high) / 2;
    const double step = std::abs(next - t);
    t = next;
    if (step < 1e-15) break;
  }
  return t;
}

template <std::size_t degree>
void rootsWithin(const Bernstein<degree>& c, double from, double width, double zero,
                 Numbers<degree>& roots) {
  int changes = 0;
  bool flat = true;
  double previous = 0;
  for (const double value : c) {
    if (std::abs(value) <= zero) continue;
    flat = false;
    changes += previous * value < 0;
    previous = value;
  }
  const auto found = [&](double t) {
    const double root = from + width * t;
    if (roots.empty() || root - roots.back() > 4e-6) roots.add(root);
  };
  if (flat) {
    found(0.5);
  } else if (changes == 0 || width < 1e-9) {
    if (std::abs(c.front()) <= zero) found(0);
    if (std::abs(c.back()) <= zero || changes > 0) found(1);
  } else if (changes == 1 && std::abs(c.front()) > zero && std::abs(c.back()) > zero) {
    const double root = from + width * singleRoot<degree>(c);
    if (roots.empty() || root - roots.back() > 1e-12) roots.add(root);
  } else {
    Bernstein<degree> left, right = c;
    for (std::size_t i = 0; i <= degree; ++i) {
      left[i] = right[0];
      for (std::size_t k = 0; k + i < degree; ++k) right[k] = (right[k] + right[k + 1]) / 2;
    }
    rootsWithin<degree>(left, from, width / 2, zero, roots);
    rootsWithin<degree>(right, from + width / 2, width / 2, zero, roots);
  }
}

}  // namespace detail

/// In rising order. Where the polynomial only touches nothing it counts once; one that is nothing
/// everywhere has a single root in the middle.
template <std::size_t degree>
Numbers<degree> rootsOf(const Bernstein<degree>& c) {
  double size = 0;
  for (const double value : c) size = std::max(size, std::abs(value));
  Numbers<degree> roots;
  if (std::isfinite(size)) detail::rootsWithin<degree>(c, 0, 1, size * 1e-13, roots);
  return roots;
}

}  // namespace geometry
