// Operations on the data fields of a drawing, and on what its objects say in them.
#pragma once

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/DataFields.h"
#include "document/Operation.h"

/// Fields by their names.
struct IDrawObjectDataFieldAddData {
  static constexpr IID iid = "{FB1BC673-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::addDataFields};
  std::vector<std::string> fields{};
};

struct IDrawObjectDataClearDataData {
  static constexpr IID iid = "{FB1BC674-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::clearData};
  std::vector<std::string> fields{};
};

struct IDrawObjectDataModifyDataData {
  static constexpr IID iid = "{FB1BC675-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changeData};
  std::string field{};
  document::DataValue value{};
};

struct IDrawObjectDataFieldDefData {
  static constexpr IID iid = "{FB1BC676-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changeDataField};
  document::DataField field{};
};

struct IDrawObjectDataFieldOrderData {
  static constexpr IID iid = "{FB1BC677-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::orderDataFields};
  int from = 0;
  int to = 0;
};

struct IDrawObjectDataFieldCopyData {
  static constexpr IID iid = "{FB1BC678-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::copyData};
  WNodeHandle source{};
};

namespace document {

struct DataCell {
  WNodeHandle object;
  std::string field;
  /// None clears it.
  std::optional<DataValue> value = {};
};

struct DataCells {
  std::vector<DataCell> cells{};
};

}  // namespace document

struct IDrawObjectDataClearSelData : document::DataCells {
  static constexpr IID iid = "{FB1BC679-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::clearDataCells};
};

struct IDrawObjectDataPasteData : document::DataCells {
  static constexpr IID iid = "{FB1BC67A-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::pasteData};
};

struct IDrawObjectDataFieldCreateData {
  static constexpr IID iid = "{FB1BC67B-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::createDataField};
  document::DataField field{};
};

struct IDrawObjectDataFieldDeleteData {
  static constexpr IID iid = "{FB1BC67C-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::deleteDataField};
  std::string field{};
};

struct IDrawObjectDataFieldRenameData {
  static constexpr IID iid = "{FB1BC67D-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::renameDataField};
  std::string newName{};
  std::string oldName{};
};

/// Gives the objects these fields with their default values, as far as they don't have them.
Result LogObjectDataFieldAdd(const document::Subject& objects, std::vector<std::string> fields);
Result LogObjectDataClearData(const document::Subject& objects, std::vector<std::string> fields);
Result LogObjectDataModifyData(const document::Subject& objects, std::string field,
                               document::DataValue value);
/// What the user has typed, as the field's format reads it.
Result LogObjectDataModifyData(const document::Subject& objects, const std::string& field,
                               std::string_view text);
/// Takes the place of the field with the same name.
Result LogObjectDataFieldDef(ZAdadTransDoc& document, document::DataField field);
/// Places count from 0.
Result LogObjectDataFieldOrder(ZAdadTransDoc& document, int from, int to);
/// The objects say the same as the source then.
Result LogObjectDataFieldCopy(const document::Subject& objects, WNodeHandle source);
Result LogObjectDataClearSel(ZAdadTransDoc& document, std::vector<document::DataCell> cells);
/// All that the objects say; their names stay.
Result LogObjectDataClearAllData(const document::Subject& objects);
Result LogObjectDataPaste(ZAdadTransDoc& document, std::vector<document::DataCell> cells);
Result LogObjectDataFieldCreate(ZAdadTransDoc& document, document::DataField field);
/// With what objects say in it.
Result LogObjectDataFieldDelete(ZAdadTransDoc& document, std::string field);
Result LogObjectDataFieldRename(ZAdadTransDoc& document, std::string newName, std::string oldName);

namespace document {
struct Work;
}
namespace document::operations {

Result addDataFields(Work& work, IDrawObjectDataFieldAddData& data);
Result clearData(Work& work, IDrawObjectDataClearDataData& data);
Result modifyData(Work& work, IDrawObjectDataModifyDataData& data);
Result defineDataField(Work& work, IDrawObjectDataFieldDefData& data);
Result orderDataFields(Work& work, IDrawObjectDataFieldOrderData& data);
Result copyData(Work& work, IDrawObjectDataFieldCopyData& data);
Result changeDataCells(Work& work, DataCells& data);
Result clearAllData(Work& work);
Result createDataField(Work& work, IDrawObjectDataFieldCreateData& data);
Result deleteDataField(Work& work, IDrawObjectDataFieldDeleteData& data);
Result renameDataField(Work& work, IDrawObjectDataFieldRenameData& data);

}  // namespace document::operations
