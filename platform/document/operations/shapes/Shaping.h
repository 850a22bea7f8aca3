// Operations that make objects of others: weld, intersect, trim, combine and break apart.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/Version.h"

/// The first node is the target, the others are the sources.
struct IDrawShapingData {
  static constexpr IID iid = "{FB1BC657-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {
      document::Operation::shape,     document::Operation::combine, document::Operation::weld,
      document::Operation::intersect, document::Operation::trim,    document::Operation::trimHidden,
      document::Operation::trimFront, document::Operation::trimBack};

  /// The numbers stand in macros. Each source leaves an intersection of its own. `trimHidden` knows
  /// no target: every object loses what those in front of it cover. The last two cut like `trim`;
  /// they differ in which object their callers take for the target.
  enum class Kind {
    weld = 0,
    intersect = 1,
    trim = 2,
    trimHidden = 6,
    trimFront = 7,
    trimBack = 8,
  };
  enum class Problem { failed = 1, nothingShared = 2, none = 6 };

  Kind kind = Kind::weld;
  bool keepsTarget = false;
  bool keepsSources = false;
  /// Without it all outlines are put together into one object, uncut.
  bool isShaping = true;

  /// Given back.
  Problem problem = Problem::none;
  WNodeHandle result{};
  /// All that came of it; `result` is the first.
  document::Nodes results{};
};

/// What the history calls it.
document::OperationWith<IDrawShapingData> operationOf(IDrawShapingData::Kind kind);

/// Shapes the target by the sources. What came of it stands in the data.
Result LogWeld(const document::Subject& objects, IDrawShapingData& data);
/// What goes when listed sources are not kept: their shapes, but none that holds anything.
document::Nodes sourcesUsedUp(const document::Subject& sources);
/// All in one object, which has holes where they overlap.
Outcome<document::Nodes> LogCombine(const document::Subject& objects);
/// An object for each subpath.
Outcome<document::Nodes> LogBreakApart(const document::Subject& objects);

namespace document {
struct Work;
}
namespace document::operations {

/// Words are no shapes beside those that they fill, unless they are cut out of the only one.
std::vector<NodeId> shapesMeant(const Version& version, std::vector<NodeId> nodes);
Result shape(Work& work, IDrawShapingData& data);
Result breakApart(Work& work);

}  // namespace document::operations
