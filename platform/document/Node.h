// The state of one node of the object tree. States are immutable once a version holds them: a
// change makes a new state, and every version that had the old one keeps it.
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <variant>
#include <vector>

#include "base/Geometry.h"
#include "base/Pool.h"
#include "document/Children.h"
#include "document/Links.h"
#include "document/NodeTypes.h"
#include "document/Places.h"
#include "document/Shared.h"

struct CTxtRepelInfo;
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
}  // namespace text

namespace document {

struct PageData;
struct LayerData;
struct Datum;
class Recipe;
struct Bends;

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
  /// What the path, or the contents of a link group, were made from.
  std::shared_ptr<const Recipe> recipe;
  /// What gives the path another form than the recipe or the user did.
  std::shared_ptr<const Bends> bends;
  /// The style that it follows; empty for the default one of its kind.
  std::string style;
  Links links;
  /// How paragraph text flows around it; null when it does not.
  std::shared_ptr<const CTxtRepelInfo> wrap;
  /// About which the user turns it, on the page; nothing for its middle.
  std::optional<Point> centre;
  /// The plane on which it was drawn and still lies, the page among them. Nothing while it tells
  /// that by how it lies, or where nobody knows.
  std::optional<Matrix> plane;
  std::map<int, Property> properties;
  /// What the object says in the data fields of its drawing; null for nothing.
  std::shared_ptr<const std::vector<Datum>> data;
  std::shared_ptr<const PageData> page;
  std::shared_ptr<const LayerData> layer;
  /// What a newer version has stored with the node.
  std::string unknown;
};

struct NodeFlags {
  bool isVisibleItself : 1 = true;
  bool isPrintableItself : 1 = true;
  bool isLockedItself : 1 = false;
  /// Kept from being selected by the program itself, as the parts of an effect are.
  bool isLockedByProgram : 1 = false;
  /// On a page: the master page. On a layer: it shows on all pages.
  bool master : 1 = false;
  bool nodeEditable : 1 = true;
  /// A line that came with the picture of a body: it lies neither on the page nor on one plane. Or
  /// a group that is such a picture: its members lie on each other.
  bool showsBody : 1 = false;

  friend bool operator==(const NodeFlags&, const NodeFlags&) = default;
};

/// The room a node takes on its page.
struct Extent {
  /// The geometry alone.
  Rect shape;
  /// All that is painted, outlines too.
  Rect painted;

  void include(const Extent& other) {
    shape.include(other.shape);
    painted.include(other.painted);
  }
};

/// An extent that is measured when it is first asked for, by whichever thread that is.
class LazyExtent {
 public:
  LazyExtent() = default;
  LazyExtent(const LazyExtent& other) { *this = other; }
  LazyExtent& operator=(const LazyExtent& other) {
    if (const Extent* known = other.get()) {
      set(*known);
    } else {
      forget();
    }
    return *this;
  }

  /// Null when it has not been measured.
  const Extent* get() const {
    return state_.load(std::memory_order_acquire) == State::known ? &extent_ : nullptr;
  }
  /// Keeps what one thread has measured; others that did the same meanwhile wait for a moment.
  const Extent& offer(const Extent& extent) const {
    auto expected = State::unknown;
    if (state_.compare_exchange_strong(expected, State::busy)) {
      extent_ = extent;
      state_.store(State::known, std::memory_order_release);
    }
    while (state_.load(std::memory_order_acquire) != State::known) std::this_thread::yield();
    return extent_;
  }
  void set(const Extent& extent) {
    extent_ = extent;
    state_.store(State::known, std::memory_order_release);
  }
  void forget() { state_.store(State::unknown, std::memory_order_relaxed); }

 private:
  enum class State : std::uint8_t { unknown, busy, known };
  mutable Extent extent_;
  mutable std::atomic<State> state_ = State::unknown;
};

struct Node final : Counted, Pooled<Node> {
  NodeId id = noNode;
  NodeId parent = noNode;
  /// The place among the siblings: the greater one lies in front.
  std::uint64_t place = 0;
  TreeNodeType treeNodeType = TreeNodeType::object;
  PathType pathType = PathType::none;
  NodeFlags flags;
  /// Known for every object; of groups ask Version::extent.
  LazyExtent extent;
  /// From the coordinates of `path` to those of the page.
  Matrix transformation;
  std::shared_ptr<const geometry::Path> path;
  std::shared_ptr<const fills::Fill> fill;
  std::shared_ptr<const fills::Outline> outline;
  std::shared_ptr<const Details> details;
  Children children;
  /// Of a page: where everything on it lies.
  Places places;

  const std::string& name() const;
};

}  // namespace document
