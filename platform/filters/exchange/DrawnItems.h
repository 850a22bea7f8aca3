// What a reader has drawn, until it is put on the pages and layers of a new drawing.
#pragma once

#include <vector>

#include "document/Draft.h"
#include "filters/exchange/LayerOrder.h"
#include "filters/foreign/Port.h"

namespace filters {

struct DrawnItems {
  /// An object or a group, and in which of the open ones or on which layer it lies.
  struct Item {
    /// Null for a group that proved needless: what it holds lies in its parent.
    document::Shared<document::Node> node;
    std::ptrdiff_t parent = -1;  ///< among the items; -1 for a layer
    std::size_t page = 0;
    /// Among those of the file, until all is placed.
    std::size_t layer = 0;
  };

  struct Layer : foreign::Layer {
    /// The item that follows its beginning.
    std::size_t next = 0;
  };

  /// Fails when an object lies outside of what a drawing can hold.
  Outcome<document::Drawing> placed();

  std::vector<foreign::Page> pages;
  /// The first stands for what lies on none.
  std::vector<Layer> layers{1};
  std::vector<Item> items;

 private:
  LayerOrder placeOnLayers();
  std::vector<document::NodeId> addLayers(document::Draft& draft, const LayerOrder& order) const;
  std::vector<document::NodeId> addPages(document::Draft& draft) const;
};

}  // namespace filters
