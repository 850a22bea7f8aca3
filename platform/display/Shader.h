// The colours of a fill that is not the same everywhere: asked for row by row while a tile is
// drawn.
#pragma once

#include <memory>

#include "display/Pixel.h"

namespace display {

/// Immutable, for any thread. Places are whole pixels counted from the drawing's zero point, and a
/// pixel has the same colour in whatever row it is asked for.
class Shader {
 public:
  virtual ~Shader() = default;
  /// Shaders that change what lies below them find it in `pixels`.
  virtual void fill(int x, int y, int count, Pixel* pixels) const = 0;
  virtual std::size_t bytes() const = 0;
};

/// What a shape is painted with: one colour, or a shader.
struct Paint {
  Pixel colour = clearPixel;
  std::shared_ptr<const Shader> shader;

  bool isNothing() const { return !shader && colour == clearPixel; }
};

}  // namespace display
