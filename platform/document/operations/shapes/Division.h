// Parts the outlines of shapes into equal stretches with gaps between them.
#pragma once

#include "com/Guid.h"
#include "document/CDrawingProfile.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct IDrawDivisionData {
  static constexpr IID iid = "{91D3F6A8-7C24-4B0D-B5E9-08F2C4A617D3}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::divide};

  int count = 2;
  /// Where the shape lies.
  std::int32_t gap = unitsPerInch / 10;
  /// All stretches of a shape become one object.
  bool combines = true;
  /// The new objects become a group.
  bool groups = false;
  bool deletesSources = true;
  /// Where free lines count as lying, which don't tell it. Without it that is the page.
  EDrawingPlane planeInUse = EDrawingPlane::flat;
};

/// What is made looks like the shape that it was, and is selected. Other objects are left alone.
Outcome<document::Nodes> LogDivideIntoSegments(const document::Subject& objects,
                                               IDrawDivisionData data);

/// Whether it is a shape that can be divided: no group, text or picture.
bool IsNodeDivisible(WNodeHandle node);

namespace document {
struct Work;
struct Node;

/// Where the stretches of a shape are equal.
Matrix planeOfDivision(const Node& shape, const CDrawingProfile& profile, EDrawingPlane inUse);

}  // namespace document
namespace document::operations {

Result divide(Work& work, IDrawDivisionData& data);

}  // namespace document::operations
