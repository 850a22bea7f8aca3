// An object made ready for drawing at one zoom: flat shapes with what they are painted with.
#pragma once

#include <atomic>
#include <cstdint>
#include <vector>

#include "display/Canvas.h"

namespace display {

/// One thing done to a canvas.
struct Step {
  enum class Kind : std::uint8_t {
    fill,
    change,  ///< the shader changes the colours that are there
    beginGroup,
    endGroup
  };

  Kind kind = Kind::fill;
  geometry::FillRule rule = geometry::FillRule::nonZero;
  /// Of a group, at its end: whether the shape cuts it out, how much of it is seen, how it merges.
  bool isClipped = false;
  /// Of a lens, whose picture takes the place of what lies below, also where it is clear.
  bool hidesBelow = false;
  std::uint8_t opacity = 255;
  fills::MergeMode mergeMode = fills::MergeMode::normal;
  /// Of a group's beginning.
  SeenBelow seenBelow = SeenBelow::byLenses;
  FlatShape shape = {};
  /// Of a group's end only the shader, whose alpha weakens the group.
  Paint paint = {};
  /// Of a group's beginning: the pixels that it can touch.
  PixelRect box = {};
};

class Sketch {
 public:
  std::vector<Step, SketchAllocator<Step>> steps;
  /// How many steps come below what the object contains; the others come above.
  std::uint32_t below = 0;
  /// Of a lens that contains something: how many come below what it shows. 0 for all others.
  std::uint32_t behindLens = 0;
  /// Otherwise parts are missing that could not be seen when it was made.
  bool isWhole = true;

  void draw(Canvas& canvas) const { draw(canvas, 0, steps.size()); }
  void drawBelow(Canvas& canvas) const { draw(canvas, 0, below); }
  void drawBehindLens(Canvas& canvas) const { draw(canvas, 0, behindLens); }
  void drawBehindContents(Canvas& canvas) const { draw(canvas, behindLens, below); }
  void drawAbove(Canvas& canvas) const { draw(canvas, below, steps.size()); }

  std::size_t bytes() const;

 private:
  void draw(Canvas& canvas, std::size_t from, std::size_t to) const;
};

}  // namespace display
