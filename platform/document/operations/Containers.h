// Operations on containers: objects that show others within their outline. What they hold hangs
// below them in one group.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct IDrawInsetraPlaceInsideData {
  static constexpr IID iid = "{B060A0C1-DF33-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::placeInside,
                                                       document::Operation::placeInContainer};
  WNodeHandle container{};
  /// The objects are moved to its middle.
  bool centres = false;
};

struct IDrawInsetraExtractData {
  static constexpr IID iid = "{B060A0BF-DF33-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::takeOutContents};
  WNodeHandle container{};
};

struct IDrawInsetraEditData {
  static constexpr IID iid = "{B060A0C0-DF33-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::editContents,
                                                       document::Operation::finishContents};
  /// For the end: given back.
  WNodeHandle container{};
};

/// What the container holds already stays, behind the new objects. In a group each empty shape gets
/// them.
Result LogInsetraPlaceInside(const document::Subject& objects, WNodeHandle container, bool centres);
/// The objects lie in front of the container afterwards, and are selected.
Outcome<document::Nodes> LogInsetraExtract(const document::Subject& document,
                                           WNodeHandle container);

/// New objects go into the container until the innermost one that is open is left again. One that
/// was emptied becomes an ordinary object then; one that holds nothing cannot be opened.
Result LogInsetraStartEdit(const document::Subject& document, WNodeHandle container);
Result LogInsetraStopEdit(const document::Subject& document);

/// How deep the user is in containers: 0 in one that lies in no other, -1 outside.
int depthInContainers(const ZAdadTransDoc& document);

/// Whether the contents follow when the container is moved or transformed.
bool contentsFollow(WNodeHandle container);
Result setContentsFollow(const document::Subject& containers, bool follows);

namespace document {
class Draft;
struct Work;

/// Containers can be edited inside others up to this depth.
constexpr std::size_t mostOpenContainers = 6;

/// Whether an object has an outline that can hold others.
bool canHoldObjects(const Node& node);
/// The group that a container's objects lie in; null for other nodes.
const Node* contentsOf(const Version& version, const Node& node);
/// What a container holds may be told to stay where it is when that is moved.
bool takesChildrenAlong(const Node& node);
/// The innermost container or symbol that a node lies in; null when it lies in none.
const Node* containerOf(const Version& version, const Node& node);
/// Leaves the innermost open one. What was there only to edit it goes.
void closeContainer(Draft& draft);

}  // namespace document
namespace document::operations {

Result placeInside(Work& work, IDrawInsetraPlaceInsideData& data);
Result extract(Work& work, IDrawInsetraExtractData& data);
Result startEditing(Work& work, IDrawInsetraEditData& data);
Result stopEditing(Work& work, IDrawInsetraEditData& data);

}  // namespace document::operations
