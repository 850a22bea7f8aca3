// The state of one node of the object tree. States are immutable once a version holds them: a
// change makes a new state, and every version that had the old one keeps it.
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "base/Geometry.h"
#include "document/Children.h"
#include "document/NodeTypes.h"
#include "document/Places.h"
#include "document/Shared.h"

namespace geometry {
struct Path;
}
namespace fills {
class Fill;
class Outline;
struct Lens;
struct Transparency;
}  // namespace fills
namespace raster {
class Image;
}
namespace text {
class Layout;
class Story;
}

namespace document {

struct PageData;
struct LayerData;

/// The value of a numbered property.
using Property = std::variant<std::int64_t, double, std::string, std::vector<std::byte>>;

/// What only some nodes have.
struct Details {
  std::string name;
  std::shared_ptr<const raster::Image> image;
  /// Where the image lies, in the coordinates of the path that cuts it out.
  Rect imageBox;
  std::shared_ptr<const fills::Transparency> transparency;
  std::shared_ptr<const fills::Lens> lens;
  std::shared_ptr<const text::Story> story;
  /// The story set into the frames of all objects that it runs through, and which of them this one
  /// is. Frames have their own coordinates, which `transformation` maps onto the page.
  std::shared_ptr<const text::Layout> layout;
  int frame = 0;
  std::map<int, Property> properties;
  std::shared_ptr<const PageData> page;
  std::shared_ptr<const LayerData> layer;
};

struct NodeFlags {
  bool visible : 1 = true;
  bool printable : 1 = true;
  bool locked : 1 = false;
  /// Kept from being selected by the program itself, as the parts of an effect are.
  bool internallyLocked : 1 = false;
  /// On a page: the master page. On a layer: it shows on all pages.
  bool master : 1 = false;
  bool nodeEditable : 1 = true;

  friend bool operator==(const NodeFlags&, const NodeFlags&) = default;
};

struct Node : Counted {
  NodeId id = noNode;
  NodeId parent = noNode;
  /// The place among the siblings: the greater one lies in front.
  std::uint64_t place = 0;
  TreeNodeType treeNodeType = TreeNodeType::object;
  PathType pathType = PathType::none;
  NodeFlags flags;
  /// How far the outline reaches beyond the box.
  std::int32_t outlineReach = 0;
  /// The box of the object's own geometry on its page. Of groups ask Version::box.
  Rect ownBox;
  /// From the coordinates of `path` to those of the page.
  Matrix transformation;
  std::shared_ptr<const geometry::Path> path;
  std::shared_ptr<const fills::Fill> fill;
  std::shared_ptr<const fills::Outline> outline;
  std::shared_ptr<const Details> details;
  Children children;
  /// Of a page: where everything on it lies.
  Places places;

  bool isGroup() const {
    return treeNodeType == TreeNodeType::group || treeNodeType == TreeNodeType::linkGroup;
  }
  const std::string& name() const;
};

}  // namespace document
