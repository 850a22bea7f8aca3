// Changes how a drawing shows depth, which leaves all that is drawn as it is; and lays objects that
// are drawn flat onto a plane of it.
#pragma once

#include "com/Guid.h"
#include "document/CDrawingProfile.h"
#include "document/CTransactionMgr.h"
#include "document/Draft.h"
#include "document/Operation.h"

struct IDrawProfileData {
  static constexpr IID iid = "{6B1D54A2-0C7E-4F39-8E52-A47D93C1F608}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::drawingProfile};
  CDrawingProfile profile{};
};

struct IDrawProjectData {
  static constexpr IID iid = "{0F6E1C55-9D0B-4C7E-8A3C-2B7D5E914A60}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::project,
                                                       document::Operation::clearProjection};
  CDrawingPlane plane{};
  /// Stays where it is.
  Point origin{};
  /// What lies on the plane becomes flat.
  bool isBack = false;
  bool leavesOriginals = false;
  document::Nodes copies{};
  /// Given back: where in the box around the objects the origin lies, in parts of its sides. Done
  /// again, others have it there, too.
  std::optional<RealPoint> originInBox{};
};

/// A profile that is not valid is refused as a whole.
Result LogDrawingProfile(const document::Subject& document, CDrawingProfile profile);

Outcome<document::Nodes> LogDistortProject(const document::Subject& objects,
                                           const CDrawingPlane& plane, Point origin,
                                           bool leavesOriginals = false);
Result LogDistortUnproject(const document::Subject& objects, const CDrawingPlane& plane,
                           Point origin, bool leavesOriginals = false);

namespace document {

struct Work;

/// The same in the middle of other operations, for a node with all below it.
void TransformPathByPlane(Draft& draft, NodeId node, const CDrawingPlane& plane, Point origin);
void TransformPathByInverse(Draft& draft, NodeId node, const CDrawingPlane& plane, Point origin);

}  // namespace document
namespace document::operations {

Result project(Work& work, IDrawProjectData& data);

Result setDrawingProfile(Work& work, IDrawProfileData& data);

}  // namespace document::operations
