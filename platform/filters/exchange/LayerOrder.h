// Files may come back to a layer after they have drawn on others. Here a layer lies wholly in front
// of or behind another one, so it is continued only as long as everything is seen as it was; else a
// second one is begun in front. That one remembers which it continues, and leaves under its name.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Geometry.h"
#include "document/Node.h"
#include "filters/foreign/Port.h"

namespace filters {

/// What the layer is called in the file from which it came.
void rememberLayerName(document::Details& layer, const std::string& name);
/// The same, until the user calls the layer something else.
std::string layerNameInFiles(const document::Node& layer);

/// Likewise its id there, and how lines look that say nothing else.
void rememberOwnOfFiles(document::Details& details, const foreign::Layer& layer);
void recallOwnOfFiles(const document::Node& node, foreign::Layer& layer);

class LayerOrder {
 public:
  /// `extent` is the room of all that will be placed there.
  void beginPage(const Rect& extent);
  /// Keeps a place for a layer of the file, to which the caller has given a number, even if nothing
  /// lies on it.
  void begin(std::size_t source);
  /// Answers the number of the layer on which something goes that is drawn now. It hides what is
  /// behind it where it `covers`.
  std::size_t place(std::size_t source, const Rect& box, const Rect& covers);

  /// The source of each, from the back to the front.
  const std::vector<std::size_t>& layers() const { return layers_; }

 private:
  static constexpr int side = 256;
  using Cells = std::vector<std::uint8_t>;

  PixelRect cellsOf(const Rect& box) const;
  static std::uint8_t frontmost(const Cells& cells, const PixelRect& in);
  static void raise(Cells& cells, const PixelRect& in, std::uint8_t layer);
  std::size_t add(std::size_t source);

  std::vector<std::size_t> layers_;
  Rect extent_;
  /// The frontmost layer that has something there, and something that covers.
  Cells used_;
  Cells covered_;
};

}  // namespace filters
