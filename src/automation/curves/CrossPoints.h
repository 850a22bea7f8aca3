// Where two paths cross, as it was when a macro asked.
#pragma once

#include "module/automation/curves/CurveBound.h"

class coVGCrossPoint : public CurveBound {
 public:
  coVGCrossPoint(ComPtr<coVGCurve> curve, Point place, double offset)
      : CurveBound(type(), std::move(curve)), place_(place), offset_(offset) {}
  static const com::Class& type();
  /// It stays what it was.
  void checkAlive() const override {}

  com::X positionX() const { return place_.x; }
  com::Y positionY() const { return place_.y; }
  /// How far along the path that was asked.
  double offset() const { return offset_; }

 private:
  Point place_;
  double offset_;
};

class coVGCrossPoints : public CurveBound {
 public:
  struct Place {
    Point point;
    double offset = 0;
  };
  coVGCrossPoints(ComPtr<coVGCurve> curve, std::vector<Place> places)
      : CurveBound(type(), std::move(curve)), places_(std::move(places)) {}
  static const com::Class& type();
  void checkAlive() const override {}

  /// Counted from 1; -11 is the last one.
  ComPtr<coVGCrossPoint> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const { return int(places_.size()); }

 private:
  ComPtr<coVGCrossPoint> made(const Place& place) const {
    return makeCom<coVGCrossPoint>(parent(), place.point, place.offset);
  }

  std::vector<Place> places_;
};
