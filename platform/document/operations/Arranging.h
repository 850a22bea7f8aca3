// Operations on the stacking order, on groups, and on the layer that objects lie on.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct IDrawArrangeData {
  static constexpr IID iid = "{FB1BC653-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::putInFront,
                                                       document::Operation::putBehind};
  WNodeHandle reference{};
};

struct IDrawGroupData {
  static constexpr IID iid = "{07783EF1-E587-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::group};
  /// Given back.
  WNodeHandle group{};
};

namespace document {
struct TargetLayer {
  WNodeHandle layer{};
  /// Given back: the copy of each object, where they are copied.
  Nodes copies{};
};
}  // namespace document

struct IDrawLayerMoveToData : document::TargetLayer {
  static constexpr IID iid = "{FB1BC65A-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::moveToLayer};
};
struct IDrawLayerCopyToData : document::TargetLayer {
  static constexpr IID iid = "{FB1BC65B-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::copyToLayer};
};
struct IDrawPageMoveToData : document::TargetLayer {
  static constexpr IID iid = "{81AF54A3-E484-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::moveToPage};
};
struct IDrawPageCopyToData : document::TargetLayer {
  static constexpr IID iid = "{90BC8BD6-4D17-11D4-B71A-009027586C74}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::copyToPage};
};

/// The inner order of the objects stays.
Result LogArrangeToFront(const document::Subject& objects);
Result LogArrangeToBack(const document::Subject& objects);
Result LogArrangeForwardOne(const document::Subject& objects);
Result LogArrangeBackOne(const document::Subject& objects);
Result LogArrangeReverse(const document::Subject& objects);
/// Directly in front of another object, or directly behind it. Nothing comes onto another layer
/// that way while that is locked or hidden.
Result LogArrangeBeforeObject(const document::Subject& objects, WNodeHandle reference);
Result LogArrangeAfterObject(const document::Subject& objects, WNodeHandle reference);

Outcome<WNodeHandle> LogGroup(const document::Subject& objects);
/// The members are selected afterwards.
Outcome<document::Nodes> LogUngroup(const document::Subject& groups);
/// Groups in the groups too.
Outcome<document::Nodes> LogUngroupAll(const document::Subject& groups);

Result LogLayerMoveTo(const document::Subject& objects, WNodeHandle layer);
Result LogLayerCopyTo(const document::Subject& objects, WNodeHandle layer);
/// The same for layers of other pages.
Result LogPageMoveTo(const document::Subject& objects, WNodeHandle layer);
Result LogPageCopyTo(const document::Subject& objects, WNodeHandle layer);

namespace document {
struct Work;

/// Contents of a container, effects and the like are no groups that can be taken apart.
bool isUngroupable(const Version& version, const Node& node);

}  // namespace document
namespace document::operations {

Result toFront(Work& work);
Result toBack(Work& work);
Result forwardOne(Work& work);
Result backOne(Work& work);
Result reverse(Work& work);
Result beforeObject(Work& work, IDrawArrangeData& data);
Result afterObject(Work& work, IDrawArrangeData& data);

Result group(Work& work, IDrawGroupData& data);
Result ungroup(Work& work);
Result ungroupAll(Work& work);

Result moveToLayer(Work& work, TargetLayer& target);
Result copyToLayer(Work& work, TargetLayer& target);

}  // namespace document::operations
