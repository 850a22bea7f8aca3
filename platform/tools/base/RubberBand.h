// Lines that follow the pointer while something is dragged out.
#pragma once

#include "application/transient/TransientObject.h"

namespace tools {

class RubberBand : public Tarmis::CBaseTransientObject {
 public:
  explicit RubberBand(Tarmis::CPenStyle pen = {}) : pen_(pen) {}

  void show(geometry::Path path) {
    path_ = std::move(path);
    changed();
  }
  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.PushPenStyle(pen_);
    surface.DrawCurve(path_);
    surface.PopPenStyle();
  }

 private:
  Tarmis::CPenStyle pen_;
  geometry::Path path_;
};

}  // namespace tools
