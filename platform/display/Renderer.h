// The picture of a drawing in a view. It is drawn by threads of its own while the user goes on; the
// view shows what there is and is told when there is more.
//
//   display::Renderer renderer([this](const PixelRect& part) { postUpdate(part); });
//   renderer.show({.version = document.latest(), .pages = {{page}}});
//   renderer.move(zoom, size);
//   ...
//   renderer.read([&](const display::Pixels& picture) { copy to the window });
#pragma once

#include <functional>
#include <memory>

#include "display/Pixel.h"
#include "display/Scene.h"

namespace display {

/// Rows of pixels one after the other.
struct Pixels {
  PixelSize size;
  const Pixel* first = nullptr;

  const Pixel* row(int y) const { return first + std::size_t(y) * size.width; }
};

/// For the thread of the user interface; none of its members waits for drawing but finish().
class Renderer {
 public:
  /// `ready` is called from the drawing threads with the part of the picture that has changed.
  explicit Renderer(std::function<void(const PixelRect&)> ready = {});
  ~Renderer();
  Renderer(const Renderer&) = delete;
  Renderer& operator=(const Renderer&) = delete;

  /// Draws what differs from what was shown before: after a change of the document only the objects
  /// that have changed, after one of the look everything.
  void show(Scene scene);

  /// Where the drawing lies in the view, and how large the view is: `toPixels` leads from document
  /// units, y up, to pixels, y down. The picture is moved and stretched at once. What is missing or
  /// blurred is drawn then, beginning where the user has zoomed in or out.
  void move(const Matrix& toPixels, PixelSize size);

  /// Draws a part again, because a decoration has changed.
  void redraw(const PixelRect& part);

  /// Calls `see` with the picture as it is; nobody draws into it meanwhile.
  void read(const std::function<void(const Pixels&)>& see) const;

  /// Whether all that is asked for is drawn.
  bool isFinished() const;
  /// Waits for that.
  void finish();

 private:
  class Inside;
  std::unique_ptr<Inside> inside_;
};

}  // namespace display
