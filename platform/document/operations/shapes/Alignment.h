// Operations that bring objects into line, or spread them evenly.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"

/// Of two directions that are told alike: what is `first` is the right and the upper side.
struct IDrawAlignDistributeData {
  static constexpr IID iid = "{FB1BC651-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::align,
                                                       document::Operation::distribute};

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
  /// On which the grid lies. Objects are aligned to it as they are seen there.
  Matrix plane{};
  bool isDistributing = false;
  Target target = Target::object;
  TextOrigin textOrigin = TextOrigin::box;
};

/// The object selected last stays where it is, when the others are aligned to it.
Result LogAlign(const document::Subject& objects, IDrawAlignDistributeData data);
Result LogDistribute(const document::Subject& objects, IDrawAlignDistributeData data);

namespace document {
struct Work;
}
namespace document::operations {

Result alignOrDistribute(Work& work, IDrawAlignDistributeData& data);

/// Where an object stands as `flat` shows it. Ends that are tied to parts stay there, so a
/// connector stands where its free end does, a dimension where its line runs, and a callout where
/// its words do.
Rect boxInLine(const Matrix& flat, const Version& version, const Node& node);

}  // namespace document::operations
