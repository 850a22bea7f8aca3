// Places on a page as a table, for browsers and editors that keep to the flow of a text.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Geometry.h"

namespace web {

struct TablePlace {
  PixelRect box;
  /// Takes the free room below it: in a browser texts may come out longer.
  bool mayGrow = false;
};

/// Links lead there. It moves along with the rows when a text comes out longer.
struct TableAnchor {
  int top = 0;
  std::string markup;
};

/// The places must not overlap. `content` answers what stands in one of them.
std::string tableMarkup(PixelSize page, const std::vector<TablePlace>& places,
                        const std::vector<TableAnchor>& anchors,
                        const std::function<std::string(std::size_t place)>& content);

/// Parts an area around places that are taken into free ones, as few as it can.
std::vector<PixelRect> freeAreas(PixelSize page, const std::vector<PixelRect>& taken);

}  // namespace web
