// Draws what lies behind a lens that shows more than changed colours: larger, bent, from another
// place, as a wireframe, or without the page.
#pragma once

#include <functional>
#include <memory>

#include "display/Scene.h"
#include "fills/Lens.h"

namespace display {

class PagePainter;

/// Like its page's painter: any number of threads may draw at once, and the other members are
/// called while nobody does.
class LensPainter {
 public:
  /// Other lenses only change the colours that are there.
  static bool isNeededFor(const fills::Lens& lens);
  /// Whether it shows things in another size, or from another place: that is its picture, also when
  /// it goes out alone.
  static bool showsDetail(const fills::Lens& lens);

  /// For a lens of the page that `outer` draws.
  LensPainter(const document::Node& node, const PagePainter& outer);
  ~LensPainter();

  /// The page's painter shows another version of the document, or other pixels.
  void update(bool isNewLook);
  /// An object that the version has changed.
  void forget(document::NodeId id);

  /// Fills the canvas; what lies outside the lens is cut off later. False when `isStopped` said so
  /// before all was drawn.
  bool draw(Canvas& canvas, const std::function<bool()>& isStopped) const;

  /// Whether something painted on the page is seen in the lens, and not in its own place.
  bool shows(const Rect& painted) const;
  const Rect& box() const { return box_; }

 private:
  bool drawStraight(Canvas& canvas, const std::function<bool()>& isStopped) const;

  const document::NodeId id_;
  const fills::Lens lens_;
  const Rect box_;
  const PagePainter& outer_;
  /// From where things lie on the page to where the lens shows them, before it bends them.
  Matrix through_;
  double magnification_ = 1;
  /// From the coordinates of the scene to the pixels of the canvas.
  Matrix sceneToPixels_;
  std::unique_ptr<PagePainter> behind_;
};

}  // namespace display
