#include "document/Places.h"

#include <algorithm>
#include <bit>

#include "base/Threads.h"

namespace document {

namespace {

// A size class is a cell size of 16, 64, 256 ... units, the least that is not smaller than the
// object.
constexpr int smallestCellBits = 4;
constexpr int classes = 15;

int cellBits(int sizeClass) {
  return smallestCellBits + 2 * sizeClass;
}

int sizeClass(std::int64_t size) {
  const int bits = std::bit_width(std::uint64_t(size));
  return std::clamp((bits - smallestCellBits + 1) / 2, 0, classes - 1);
}

/// The column or row of cells that a coordinate falls in.
std::uint32_t cellAt(std::int64_t coordinate, int sizeClass) {
  using Limits = std::numeric_limits<std::int32_t>;
  const std::int64_t kept = std::clamp<std::int64_t>(coordinate, Limits::min(), Limits::max());
  return static_cast<std::uint32_t>(std::uint64_t(kept - Limits::min()) >> cellBits(sizeClass));
}

/// Puts a gap before each of the 28 bits.
std::uint64_t spread(std::uint64_t v) {
  v = (v | v << 16) & 0x0000FFFF0000FFFFu;
  v = (v | v << 8) & 0x00FF00FF00FF00FFu;
  v = (v | v << 4) & 0x0F0F0F0F0F0F0F0Fu;
  v = (v | v << 2) & 0x3333333333333333u;
  return (v | v << 1) & 0x5555555555555555u;
}

struct Cell {
  std::uint32_t x = 0;
  std::uint32_t y = 0;
};

std::uint64_t cellKey(int widthClass, int heightClass, Cell cell) {
  return std::uint64_t(widthClass) << 60 | std::uint64_t(heightClass) << 56 | spread(cell.x) |
         spread(cell.y) << 1;
}

/// Finds, within the cells of one pair of size classes, the runs that cover an area of cells.
class CellSearch {
 public:
  CellSearch(const SortedTree<Placed>& tree, int widthClass, int heightClass, const Rect& area,
             std::vector<NodeId>& found)
      : tree_(tree),
        area_(area),
        found_(found),
        widthClass_(widthClass),
        heightClass_(heightClass) {
    // An object reaches at most one cell beyond the one that it is filed under.
    low_ = {cellAt(area.left - (std::int64_t(1) << cellBits(widthClass)), widthClass),
            cellAt(area.bottom - (std::int64_t(1) << cellBits(heightClass)), heightClass)};
    high_ = {cellAt(area.right, widthClass), cellAt(area.top, heightClass)};
    // Squares of a quarter of the area's size cover it closely enough.
    const auto extent = std::max(high_.x - low_.x, high_.y - low_.y) + 1;
    finest_ = std::max(0, int(std::bit_width(extent)) - 2);
  }

  void run() {
    const int level = std::bit_width((low_.x ^ high_.x) | (low_.y ^ high_.y));
    visit({low_.x >> level << level, low_.y >> level << level}, level);
  }

 private:
  /// Looks at the square of 2^level cells whose lowest one is given.
  void visit(Cell cell, int level) {
    const std::uint32_t last = (std::uint64_t(1) << level) - 1;
    if (cell.x > high_.x || cell.y > high_.y || cell.x + last < low_.x || cell.y + last < low_.y) {
      return;
    }
    const bool isInside = cell.x >= low_.x && cell.y >= low_.y && cell.x + last <= high_.x &&
                          cell.y + last <= high_.y;
    if (level <= finest_ || isInside) {
      read(cell, level);
      return;
    }
    const std::uint32_t half = std::uint32_t(1) << (level - 1);
    visit(cell, level - 1);
    visit({cell.x + half, cell.y}, level - 1);
    visit({cell.x, cell.y + half}, level - 1);
    visit({cell.x + half, cell.y + half}, level - 1);
  }

  void read(Cell cell, int level) {
    const std::uint64_t first = cellKey(widthClass_, heightClass_, cell);
    const std::uint64_t last = first + ((std::uint64_t(1) << (2 * level)) - 1);
    tree_.forRange({first, 0}, {last, ~NodeId(0)}, [&](const Placed& placed) {
      if (placed.box.touches(area_)) found_.push_back(placed.id);
      return true;
    });
  }

  const SortedTree<Placed>& tree_;
  const Rect area_;
  std::vector<NodeId>& found_;
  const int widthClass_;
  const int heightClass_;
  Cell low_;
  Cell high_;
  int finest_ = 0;
};

}  // namespace

Placed::Placed(NodeId id, const Rect& box) : id(id), box(box) {
  const int widthClass = sizeClass(box.width());
  const int heightClass = sizeClass(box.height());
  cell = cellKey(widthClass, heightClass,
                 {cellAt(box.left, widthClass), cellAt(box.bottom, heightClass)});
}

void Places::find(const Rect& area, std::vector<NodeId>& found) const {
  if (area.isEmpty()) return;
  // Only the classes that occur are searched: each search starts where the next entry lies.
  std::uint64_t next = 0;
  for (;;) {
    const std::size_t index = tree_.indexOf({next, 0});
    if (index >= tree_.size()) return;
    const std::uint64_t classPair = tree_.at(index).cell >> 56;
    CellSearch(tree_, int(classPair >> 4), int(classPair & 15), area, found).run();
    if (classPair == 0xFF) return;
    next = (classPair + 1) << 56;
  }
}

void Places::update(std::vector<Placed>& gone, std::vector<Placed>& come) {
  const auto sort = [&](std::size_t which) {
    std::ranges::sort(which == 0 ? gone : come,
                      [](const Placed& a, const Placed& b) { return a.key() < b.key(); });
  };
  constexpr std::size_t worthAThread = 5000;
  if (std::min(gone.size(), come.size()) >= worthAThread) {
    parallelFor(2, sort);
  } else {
    sort(0);
    sort(1);
  }
  std::vector<Placed::Key> goneKeys;
  goneKeys.reserve(gone.size());
  for (const auto& placed : gone) goneKeys.push_back(placed.key());
  tree_.update(goneKeys, come);
}

}  // namespace document
