// Data of the operations on the outlines of objects.
#pragma once

#include <memory>

#include "com/Guid.h"
#include "document/Transaction.h"

namespace geometry {
struct Path;
}

/// The first node is the target, the others are the sources.
struct IDrawShapingData {
  static constexpr IID iid = "{FB1BC657-DFC8-11D3-B6B6-009027575F64}"_guid;

  /// The numbers stand in macros. The last three cut like `trim`; they differ in which objects
  /// their callers take for the target and the sources.
  enum class Operation {
    weld = 0,
    intersect = 1,
    trim = 2,
    trimHidden = 6,
    trimFront = 7,
    trimBack = 8,
  };
  enum class Problem { failed = 1, nothingShared = 2, none = 6 };

  Operation operation = Operation::weld;
  bool keepsTarget = false;
  bool keepsSources = false;
  /// Without it all outlines are put together into one object, uncut.
  bool isShaping = true;

  /// Given back.
  Problem problem = Problem::none;
  WNodeHandle result{};
};

struct IDrawFilletScallopChamferData {
  static constexpr IID iid = "{A5D54408-FB91-480E-946C-48BCFBB1E68F}"_guid;

  enum class Kind { fillet, scallop, chamfer };

  Kind kind = Kind::fillet;
  /// Lengths on the page: that of fillets and scallops, those of chamfers.
  std::int32_t radius = 0;
  std::int32_t distance1 = 0;
  std::int32_t distance2 = 0;
  /// Only the corners that are chosen for node editing.
  bool isNodeEdit = false;
  bool option = true;
};

struct IDrawOutlineToObjectData {
  static constexpr IID iid = "{ACC729D1-E616-11D3-B6B6-009027575F64}"_guid;

  /// Given back: what was made of each node's outline; null where it had none.
  document::Nodes newObjects;
};

/// The path of an object, in its own coordinates, in place of the one it had. An empty one deletes
/// the object.
struct IDrawCurveEditData {
  static constexpr IID iid = "{2C1F6E0B-4D3A-4F0E-9B57-6A8D1E9C7F42}"_guid;

  std::shared_ptr<const geometry::Path> path;
};

/// Of two directions that are told alike: what is `first` is the right and the upper side.
struct IDrawAlignDistributeData {
  static constexpr IID iid = "{FB1BC651-DFC8-11D3-B6B6-009027575F64}"_guid;

  /// The numbers stand in macros. Only distributing knows `gaps`.
  enum class Side { none, first, second, centre, gaps };
  enum class Target { object, page, pageCentre, grid, point };
  /// What of a text is brought into line vertically.
  enum class TextOrigin { firstLine, lastLine, box };

  /// The sides of a direction count for aligning only when it is switched on.
  bool isHorizontal = false;
  bool isVertical = false;
  Side horizontal = Side::none;
  Side vertical = Side::none;
  /// The point to align to, or one that the grid runs through.
  Point point{};
  /// Distributes over the page, and not over the room that the objects take.
  bool overPage = false;
  Point gridStep{};
  bool isDistributing = false;
  Target target = Target::object;
  TextOrigin textOrigin = TextOrigin::box;
};
