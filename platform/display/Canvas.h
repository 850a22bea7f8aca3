// The pixels of one tile while they are being drawn.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "display/Rasteriser.h"
#include "display/Shader.h"
#include "fills/Lens.h"

namespace display {

/// Who in a group sees what lies below it: what merges, lenses.
enum class SeenBelow : std::uint8_t { byAll, byLenses, byNone };

/// How the drawing of a group is put onto what lies below it.
struct GroupLook {
  /// Cuts the group out; null for all of it.
  const FlatShape* clip = nullptr;
  geometry::FillRule clipRule = geometry::FillRule::evenOdd;
  /// From 0, nothing of the group is seen, to 255.
  unsigned opacity = 255;
  /// Its alpha weakens the group from place to place.
  const Shader* mask = nullptr;
  fills::MergeMode mergeMode = fills::MergeMode::normal;
  /// The group takes the place of what lies below, also where it is clear.
  bool hidesBelow = false;
};

/// For one thread, and used again for one tile after the other. Areas are counted in whole pixels
/// from the drawing's zero point; at most Rasteriser::widest pixels wide.
class Canvas {
 public:
  void begin(const PixelRect& area, Pixel background, bool antialiased = true);

  /// Begins with pixels that are there already: `first` is the one for the area's corner.
  void begin(const PixelRect& area, const Pixel* first, std::size_t stride);

  const PixelRect& area() const { return layers_[depth_].area; }
  const Pixel* row(int y) const { return const_cast<Canvas*>(this)->pixelRow(y); }

  void fill(const FlatShape& shape, geometry::FillRule rule, const Paint& paint);
  void fill(const PixelRect& box, Pixel colour);
  /// Lays a picture over what is there; it has as many pixels as the box.
  void lay(const PixelRect& box, std::span<const Pixel> picture);

  /// Gives each pixel its colour anew; `colourAt` takes its column and row.
  template <class ColourAt>
  void paint(ColourAt&& colourAt) {
    for (int y = area().top; y < area().bottom; ++y) {
      Pixel* const row = pixelRow(y);
      for (int x = area().left; x < area().right; ++x) row[x - area().left] = colourAt(x, y);
    }
  }

  /// Lets the shader change the colours that are seen there, within a shape.
  void change(const FlatShape& shape, geometry::FillRule rule, const Shader& shader);

  /// What follows is drawn on an empty layer of its own, within the box.
  void beginGroup(const PixelRect& box, SeenBelow seenBelow = SeenBelow::byLenses);
  void endGroup(const GroupLook& look);

 private:
  struct Layer {
    PixelRect area;
    std::vector<Pixel> pixels;
    SeenBelow seenBelow = SeenBelow::byNone;
  };

  Pixel* pixelRow(int y) {
    Layer& layer = layers_[depth_];
    return layer.pixels.data() + std::size_t(y - layer.area.top) * layer.area.width();
  }
  void open(const PixelRect& area, Pixel background);
  /// What is seen at a place by what merges with it there, or by a lens.
  Pixel seenAt(int x, int y, SeenBelow by) const;
  /// Calls row(y, from, to, coverages) for each row that the shape touches.
  template <class Row>
  void sweepRows(const FlatShape& shape, geometry::FillRule rule, Row&& row);

  std::vector<Layer> layers_{1};
  std::size_t depth_ = 0;
  Rasteriser rasteriser_;
  bool antialiased_ = true;
};

}  // namespace display
