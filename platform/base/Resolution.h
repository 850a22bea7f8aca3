// How many pixels lie on a length.
#pragma once

/// Knows its own unit, so that dots per inch and per metre are never taken for each other.
class Resolution {
 public:
  /// 300 dots per inch.
  constexpr Resolution() = default;
  static constexpr Resolution perInch(double dots) { return Resolution(dots / 0.0254); }
  static constexpr Resolution perMetre(double dots) { return Resolution(dots); }
  /// Documents keep thousandths of a dot per metre.
  static constexpr Resolution perKilometre(double dots) { return Resolution(dots / 1000); }

  constexpr double perInch() const { return perMetre_ * 0.0254; }
  constexpr double perMetre() const { return perMetre_; }
  constexpr double perKilometre() const { return perMetre_ * 1000; }

  friend constexpr bool operator==(const Resolution&, const Resolution&) = default;

 private:
  // Nothing can be measured with less than no dots.
  constexpr explicit Resolution(double perMetre) : perMetre_(perMetre > 0 ? perMetre : 0) {}

  double perMetre_ = 300 / 0.0254;
};
