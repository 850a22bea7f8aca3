// Operations that make, remove, lock and replace objects.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Links.h"
#include "document/MeasuringGround.h"
#include "document/Operation.h"

struct IDrawDuplicateData {
  static constexpr IID iid = "{B060A0BB-DF33-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::duplicate};
  /// What leads from the objects to their copies.
  Matrix change{};
  /// Where they were turned, mirrored or stretched by that.
  document::MeasuringGround ground{};
  /// Given back: the copy of each object.
  document::Nodes duplicates{};

  /// Nothing when the copies are more than moved.
  std::optional<Point> offset() const;
};

struct IDrawCloneData {
  static constexpr IID iid = "{B060A0BC-DF33-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::clone};
  Point offset{};
  /// Given back: the clone of each object.
  document::Nodes clones{};
};

struct IDrawRevertToMasterData {
  static constexpr IID iid = "{D24E4B81-F380-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::revertClone};
  /// What the clones take over from their masters again.
  document::OwnOfClone parts{};
};

struct IDrawLockData {
  static constexpr IID iid = "{72577C13-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::lock,
                                                       document::Operation::unlock};
  bool isLocked = true;
};

struct IDrawReplaceData {
  static constexpr IID iid = "{72577C10-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::replaceObjects};
  /// Copies of it take the places of the objects.
  WNodeHandle other{};
  /// It goes there itself, in place of a single object, and stays where it is on the page.
  bool isMoved = false;
  /// Given back.
  document::Nodes replacements{};
};

struct IDrawDimensionCreateData {
  static constexpr IID iid = "{72577C08-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::noteDimension,
                                                       document::Operation::dimension,
                                                       document::Operation::createDimension};
  /// Its details hold what it measures.
  WNodeHandle dimension{};
};

struct IDrawMoveCentreData {
  static constexpr IID iid = "{B060A0B9-DF33-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::moveCentre};
  /// Nothing for the middle of the object.
  std::optional<Point> centre{};
};

/// Objects that were put into the document by ZAdadTransDoc::edit() since the last step.
Result LogObjectCreate(const document::Subject& objects);
/// A dimension or a callout.
Result LogDimensionCreate(const document::Subject& dimension);
Result LogPaste(const document::Subject& objects);
/// Objects that were changed there.
Result LogObjectReplace(const document::Subject& objects);
Result LogObjectDelete(const document::Subject& objects);
/// The copies become the selection when the objects were it; so with the other operations that make
/// new ones.
Outcome<document::Nodes> LogObjectDuplicate(const document::Subject& objects, Point offset = {});
/// The copies are moved, turned or stretched as well.
Outcome<document::Nodes> LogObjectDuplicateBy(const document::Subject& objects,
                                              const Matrix& change,
                                              const document::MeasuringGround& ground = {});
Outcome<document::Nodes> LogClone(const document::Subject& objects, Point offset = {});
Result LogCloneRevertToMaster(const document::Subject& clones, document::OwnOfClone parts);
Result LogObjectLock(const document::Subject& objects);
Result LogObjectUnlock(const document::Subject& objects);
Outcome<document::Nodes> LogObjectsReplace(const document::Subject& objects, WNodeHandle other);
/// Deletes an object, and puts another one into its place in the stack and among all that was tied
/// to it.
Result LogObjectReplaceBy(const document::Subject& object, WNodeHandle other);
Result LogObjectMoveCentre(const document::Subject& objects, std::optional<Point> centre);

// Steps that change nothing; their numbers tell others what the steps beside them are.

/// Stands in one group with the step that brings the objects, and names it.
Result LogImport(const document::Subject& document);

namespace document {
struct Work;
}
namespace document::operations {

/// For steps whose changes were made before they are logged.
Result nothingMore(Work& work);
/// The same for whoever may change the nodes.
Result noteChanged(Work& work);
Result noteDimension(Work& work, IDrawDimensionCreateData& data);
Result deleteObjects(Work& work);
Result duplicate(Work& work, IDrawDuplicateData& data);
Result clone(Work& work, IDrawCloneData& data);
Result revertToMaster(Work& work, IDrawRevertToMasterData& data);
Result lock(Work& work, IDrawLockData& data);
Result replace(Work& work, IDrawReplaceData& data);
Result moveCentre(Work& work, IDrawMoveCentreData& data);

}  // namespace document::operations
