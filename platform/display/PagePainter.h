// Draws one page of a document, tile by tile.
#pragma once

#include <functional>

#include "display/Scene.h"
#include "display/SketchStore.h"
#include "display/TileStore.h"

namespace display {

/// Any number of threads may draw at once. The other members are called while nobody does.
class PagePainter {
 public:
  PagePainter();

  void setLook(const Look& look);
  /// The version that is drawn from now on, and the page. No node has a number above the last one.
  void show(const document::Version& version, const ShownPage& page, document::NodeId last);
  /// An object that the version has changed.
  void forget(document::NodeId id) { sketches_.forget(id); }
  /// `toPixels` leads from the middle of what is shown to the canvas's pixels. Nothing outside the
  /// window will be drawn.
  void move(const Matrix& toPixels, const PixelRect& window);

  /// Draws the objects that lie on the canvas, and among them the decorations of this page's
  /// layers, which come in drawing order. False when `isStopped` said so meanwhile.
  bool draw(Canvas& canvas, const std::vector<Decoration>& decorations,
            const std::function<bool()>& isStopped) const;

  /// What the box of something painted takes on the canvas at most.
  PixelRect pixelsOf(const Rect& painted) const;

 private:
  class Pass;
  Sketch sketch(const document::Node& node) const;
  std::uint64_t placeOfLayer(const document::Node& node, const document::Node& page) const;

  Look look_;
  document::Version version_;
  ShownPage page_;
  Matrix toPixels_;
  PixelRect window_;
  mutable SketchStore sketches_;
  mutable TileStore tiles_;
};

}  // namespace display
