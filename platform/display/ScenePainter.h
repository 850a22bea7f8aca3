// Draws a scene tile by tile, and finds out what a new version of it changes.
#pragma once

#include <memory>

#include "display/PagePainter.h"

namespace display {

/// Any number of threads may draw at once. The other members are called while nobody does.
class ScenePainter {
 public:
  /// The area that must be made known to move() for drawing what is visible. It is larger, so that
  /// scrolling seldom leaves it.
  static PixelRect windowAround(const PixelRect& visible);

  void move(const Matrix& toPixels, const PixelRect& window);
  /// Answers which parts look different now.
  std::vector<PixelRect> show(Scene scene);

  /// False when `isStopped` said so before all was drawn. The part is at most one tile.
  bool draw(Canvas& canvas, const PixelRect& part, const std::function<bool()>& isStopped) const;

 private:
  /// Pages that face each other.
  bool drawByLayers(Canvas& canvas, const std::function<bool()>& isStopped) const;
  void addChanged(const document::Version& version, const document::Node* node,
                  std::vector<PixelRect>& changed, const Rect* part = nullptr) const;

  Scene scene_;
  Matrix toPixels_;
  PixelRect window_;
  std::vector<std::unique_ptr<PagePainter>> pages_;
};

}  // namespace display
