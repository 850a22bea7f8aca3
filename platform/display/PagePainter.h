// Draws one page of a document, tile by tile.
#pragma once

#include <functional>
#include <map>
#include <mutex>

#include "display/LensPainter.h"
#include "display/Scene.h"
#include "display/SketchStore.h"
#include "display/TileStore.h"
#include "geometry/Flatten.h"

namespace display {

/// By their heights, which are the same on all pages.
struct LayerRange {
  std::uint64_t first = 0;
  std::uint64_t last = UINT64_MAX;
};

/// Any number of threads may draw at once. The other members are called while nobody does.
class PagePainter {
 public:
  /// The scene changes in its place; show() tells when.
  explicit PagePainter(const Scene& scene);
  /// For what is seen through a lens on a page.
  PagePainter(const PagePainter& outer, const document::Node& lens);

  void show(const ShownPage& page, bool isNewLook);
  /// An object that the version has changed.
  void forget(document::NodeId id);
  /// `toPixels` leads from the middle of what is shown to the canvas's pixels. Nothing outside the
  /// window will be drawn.
  void move(const Matrix& toPixels, const PixelRect& window);

  /// Draws the objects that lie on the canvas, and among them the decorations of this page's
  /// layers. False when `isStopped` said so meanwhile. With `end` only what lies behind that
  /// object.
  bool draw(Canvas& canvas, const std::function<bool()>& isStopped,
            document::NodeId end = document::noNode, const LayerRange& layers = {}) const;
  /// The heights of the layers of which it draws something there, the hindmost first; 0 for what
  /// lies behind all of them.
  std::vector<std::uint64_t> layersOn(const Canvas& canvas) const;

  /// Adds where a change in a box of the page can be seen: there, and in lenses.
  void addChanged(const Rect& painted, std::vector<PixelRect>& changed) const;

  const Scene& scene() const { return scene_; }
  const document::Version& version() const { return scene_.version; }
  const ShownPage& page() const { return page_; }
  const Matrix& toPixels() const { return toPixels_; }
  const PixelRect& window() const { return window_; }
  /// The box on the canvas.
  geometry::Box exactPixelsOf(const Rect& box) const;

 private:
  class Pass;
  /// With a `part`, of a text that is set in bands: only what is seen there.
  Sketch sketch(const document::Node& node, const PixelRect* part = nullptr) const;
  /// What the box of something painted takes on the canvas at most.
  PixelRect pixelsOf(const Rect& painted) const;
  std::uint64_t heightOf(const document::Node& node) const;
  /// In drawing order.
  std::vector<const document::Node*> objectsIn(const document::Node& page, const Rect& area) const;
  Rect areaOf(const Canvas& canvas) const;
  const LensPainter& lensOf(const document::Node& node) const;

  /// Whether what a node makes clear is so only later, together with this lens.
  bool isWeakenedLater(const document::Node& node) const;

  /// The objects that are drawn; empty for all.
  const std::vector<document::NodeId>& chosen() const {
    static const std::vector<document::NodeId> all;
    return isInDetail_ ? all : scene_.only;
  }

  const Scene& scene_;
  document::NodeId lens_ = document::noNode;
  /// Seen through a lens that shows one.
  bool isInDetail_ = false;
  /// Set for what is seen through a wireframe lens.
  std::optional<fills::Lens> wireframe_;
  int lensesAround_ = 0;
  ShownPage page_;
  Matrix toPixels_;
  PixelRect window_;
  mutable SketchStore sketches_;
  mutable TileStore tiles_;
  /// Made when they are first drawn.
  mutable std::mutex lensMutex_;
  mutable std::map<document::NodeId, LensPainter> lenses_;
};

}  // namespace display
