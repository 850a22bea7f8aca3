// The way that the hand has gone. However long it is, a step costs only itself.
#pragma once

#include <vector>

#include "application/transient/TransientObject.h"

namespace tools {

class Trail : public Tarmis::CBaseTransientObject {
 public:
  void add(Point place) {
    places_.push_back(place);
    changed();
  }
  void clear() {
    places_.clear();
    drawn_ = 0;
    changed();
  }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.DrawPolyline(places_);
    drawn_ = places_.size();
  }
  bool DrawAdditions(Tarmis::IDrawingSurface& surface) override {
    if (drawn_ == 0) return false;
    surface.DrawPolyline(std::span(places_).subspan(std::exchange(drawn_, places_.size()) - 1));
    return true;
  }

 private:
  std::vector<Point> places_;
  std::size_t drawn_ = 0;
};

}  // namespace tools
