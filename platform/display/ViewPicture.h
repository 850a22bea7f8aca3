// The picture that a view shows, moved and stretched until there is a better one.
#pragma once

#include <optional>
#include <vector>

#include "display/Canvas.h"

namespace display {

class ViewPicture {
 public:
  PixelSize size() const { return size_; }
  const Pixel* pixels() const { return pixels_.data(); }

  /// Moves the contents; what comes in from the sides is background.
  void scroll(int dx, int dy, Pixel background);
  /// Where the contents lie after a change of zoom. Turned drawings begin anew.
  void stretch(const Matrix& change, PixelSize size, Pixel background);
  /// Copies what lies on a canvas; `shift` leads from its places to those of the view.
  void put(const Canvas& canvas, PixelPoint shift);

 private:
  Pixel* row(int y) { return pixels_.data() + std::size_t(y) * size_.width; }

  PixelSize size_;
  std::vector<Pixel> pixels_;
  /// The picture before the last change of zoom: its memory is used again.
  std::vector<Pixel> next_;
  /// Of a picture on which nothing was put yet: its only colour.
  std::optional<Pixel> blank_;
};

}  // namespace display
