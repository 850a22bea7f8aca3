/*
 * Finds the layer for each object so that the order of drawing survives, though a file may return
 * to a layer after others were drawn over it. A coarse grid over the page notes the frontmost
 * layer in each cell, and a source layer is continued on a new one when its old ones lie too far
 * back. beginPage() must come before place(), as it sizes the grid. The functions before that keep
 * names, ids and line types of files as properties of the layers.
 */
#include "filters/exchange/LayerOrder.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

#include "document/NumberedProperties.h"

namespace filters {

namespace {

/// A drawing with more could hardly be worked on; from then on layers are continued in any case.
constexpr std::size_t mostRepeated = 250;

}  // namespace

void rememberLayerName(document::Details& layer, const std::string& name) {
  if (layer.name != name) document::setTextProperty(layer, document::continuedLayerProperty, name);
}

std::string layerNameInFiles(const document::Node& layer) {
  // With "Walls" remembered, "Walls 2" goes out as "Walls", but "Walls north" was renamed by the
  // user and stays.
  const std::string* const name =
      document::findProperty<std::string>(layer, document::continuedLayerProperty);
  // The number behind it was not the user's.
  const bool isOwn =
      !name || !layer.name().starts_with(*name) ||
      layer.name().find_first_not_of(" 0123456789", name->size()) != std::string::npos;
  return isOwn ? layer.name() : *name;
}

void rememberOwnOfFiles(document::Details& details, const foreign::Layer& layer) {
  if (!layer.id.empty()) document::setTextProperty(details, document::layerIdProperty, layer.id);
  if (layer.dashes.empty()) return;
  // The name is one line, and the lengths are the next.
  std::string type = layer.lineType + '\n';
  // Lengths are rounded to whole units: 12.4 and 6.6 become "12 7 ".
  for (const double dash : layer.dashes) type += std::to_string(std::llround(dash)) + ' ';
  document::setTextProperty(details, document::layerLineTypeProperty, type);
}

void recallOwnOfFiles(const document::Node& node, foreign::Layer& layer) {
  layer.id = document::propertyOf<std::string>(node, document::layerIdProperty);
  std::istringstream type(document::propertyOf<std::string>(node, document::layerLineTypeProperty));
  std::getline(type, layer.lineType);
  layer.dashes.assign(std::istream_iterator<double>(type), {});
}

// Only the marks are cleared. The layers stay, so objects of the next page can use them from the
// back again.
void LayerOrder::beginPage(const Rect& extent) {
  extent_ = extent;
  used_.assign(side * side, 0);
  covered_.assign(side * side, 0);
}

std::size_t LayerOrder::add(std::size_t source) {
  layers_.push_back(source);
  return layers_.size() - 1;
}

void LayerOrder::begin(std::size_t source) {
  if (std::ranges::find(layers_, source) == layers_.end()) add(source);
}

std::size_t LayerOrder::place(std::size_t source, const Rect& box, const Rect& covers) {
  const PixelRect cells = cellsOf(box), hidden = cellsOf(covers);
  // The object must not lie behind what covers its cells, nor behind anything that it covers
  // itself. If A is layer 0 and B on layer 1 covers a cell, the next object of A there needs layer
  // 2; had B covered nothing and the object neither, 0 would do.
  const std::size_t behind = std::max(frontmost(covered_, cells), frontmost(used_, hidden));
  std::size_t layer = layers_.size(), last = layers_.size();
  for (std::size_t i = 0; i < layers_.size() && layer == layers_.size(); ++i) {
    if (layers_[i] != source) continue;
    last = i;
    if (i >= behind) layer = i;
  }
  if (layer == layers_.size()) {
    layer = last < layers_.size() && layers_.size() >= mostRepeated ? last : add(source);
  }
  // Cells are bytes, so layers from 255 on share one mark.
  const auto mark = std::uint8_t(std::min<std::size_t>(layer, 255));
  raise(used_, cells, mark);
  raise(covered_, hidden, mark);
  return layer;
}

PixelRect LayerOrder::cellsOf(const Rect& box) const {
  if (box.isEmpty()) return {};
  const auto cell = [](double place, double from, double size) {
    // Places beyond the page fall into the cells at its edge, which keeps the indices within the
    // grid.
    return size > 0 ? int(std::clamp((place - from) / size * side, 0.0, side - 1.0)) : 0;
  };
  const double width = extent_.width(), height = extent_.height();
  return {cell(box.left, extent_.left, width), cell(box.bottom, extent_.bottom, height),
          cell(box.right, extent_.left, width) + 1, cell(box.top, extent_.bottom, height) + 1};
}

std::uint8_t LayerOrder::frontmost(const Cells& cells, const PixelRect& in) {
  std::uint8_t most = 0;
  for (int row = in.top; row < in.bottom; ++row) {
    const std::uint8_t* cell = cells.data() + row * side;
    for (int x = in.left; x < in.right; ++x) most = std::max(most, cell[x]);
  }
  return most;
}

void LayerOrder::raise(Cells& cells, const PixelRect& in, std::uint8_t layer) {
  for (int row = in.top; row < in.bottom; ++row) {
    std::uint8_t* cell = cells.data() + row * side;
    for (int x = in.left; x < in.right; ++x) cell[x] = std::max(cell[x], layer);
  }
}

}  // namespace filters
