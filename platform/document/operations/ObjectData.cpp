#include "document/operations/ObjectData.h"

#include <algorithm>

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/Reach.h"
#include "document/TransactionTable.h"
#include "names/texts/operations.h"

using document::DataField;
using document::DataFields;
using document::DataValue;
using document::Subject;

Result LogObjectDataFieldAdd(const Subject& objects, std::vector<std::string> fields) {
  IDrawObjectDataFieldAddData data{std::move(fields)};
  return document::log(objects, document::Operation::addDataFields, data);
}

Result LogObjectDataClearData(const Subject& objects, std::vector<std::string> fields) {
  IDrawObjectDataClearDataData data{std::move(fields)};
  return document::log(objects, document::Operation::clearData, data);
}

Result LogObjectDataModifyData(const Subject& objects, std::string field, DataValue value) {
  IDrawObjectDataModifyDataData data{std::move(field), std::move(value)};
  return document::log(objects, document::Operation::changeData, data);
}

Result LogObjectDataModifyData(const Subject& objects, const std::string& field,
                               std::string_view text) {
  const DataField* known = findField(objects.document().version(), field);
  auto value = known ? formatOf(*known).valueOf(text) : document::DataFormat().valueOf(text);
  return value ? LogObjectDataModifyData(objects, field, *std::move(value)) : value.result();
}

Result LogObjectDataFieldDef(ZAdadTransDoc& document, DataField field) {
  IDrawObjectDataFieldDefData data{std::move(field)};
  return document::log(document, document::Operation::changeDataField, data);
}

Result LogObjectDataFieldOrder(ZAdadTransDoc& document, int from, int to) {
  IDrawObjectDataFieldOrderData data{from, to};
  return document::log(document, document::Operation::orderDataFields, data);
}

Result LogObjectDataFieldCopy(const Subject& objects, WNodeHandle source) {
  IDrawObjectDataFieldCopyData data{source};
  return document::log(objects, document::Operation::copyData, data);
}

Result LogObjectDataClearSel(ZAdadTransDoc& document, std::vector<document::DataCell> cells) {
  IDrawObjectDataClearSelData data;
  data.cells = std::move(cells);
  for (document::DataCell& cell : data.cells) cell.value.reset();
  return document::log(document, document::Operation::clearDataCells, data);
}

Result LogObjectDataClearAllData(const Subject& objects) {
  return document::log(objects, document::Operation::clearAllData);
}

Result LogObjectDataPaste(ZAdadTransDoc& document, std::vector<document::DataCell> cells) {
  IDrawObjectDataPasteData data;
  data.cells = std::move(cells);
  return document::log(document, document::Operation::pasteData, data);
}

Result LogObjectDataFieldCreate(ZAdadTransDoc& document, DataField field) {
  IDrawObjectDataFieldCreateData data{std::move(field)};
  return document::log(document, document::Operation::createDataField, data);
}

Result LogObjectDataFieldDelete(ZAdadTransDoc& document, std::string field) {
  IDrawObjectDataFieldDeleteData data{std::move(field)};
  return document::log(document, document::Operation::deleteDataField, data);
}

Result LogObjectDataFieldRename(ZAdadTransDoc& document, std::string newName, std::string oldName) {
  IDrawObjectDataFieldRenameData data{std::move(newName), std::move(oldName)};
  return document::log(document, document::Operation::renameDataField, data);
}

namespace document::operations {

namespace {

/// `edit` changes what an object says.
template <class Edit>
void editData(Draft& draft, NodeId id, Edit&& edit) {
  ObjectData data = saidBy(*draft.find(id));
  edit(data);
  say(draft, id, std::move(data));
}

void setValue(Draft& draft, NodeId id, const std::string& field,
              const std::optional<DataValue>& value) {
  if (field == nameField) {
    const std::string name = value ? DataFormat().write(*value) : std::string();
    if (name == draft.find(id)->name()) return;
    draft.changeDetails(id, [&](Details& details) { details.name = name; });
    return;
  }
  editData(draft, id, [&](ObjectData& data) { document::setValue(data, field, value); });
}

/// What any object says in a field, and what those that are made of symbols will say.
template <class Edit>
void editEverywhere(Draft& draft, std::string_view field, Edit&& edit) {
  const Version before = draft.version();
  const auto look = [&](const Node& node) {
    if (node.details && node.details->data &&
        std::ranges::count(*node.details->data, field, &Datum::field) > 0)
      editData(draft, node.id, edit);
  };
  for (const Node* const node : everything(before)) look(*node);
  before.forEachChild(*before.find(symbolRoot), look);
}

/// Ready to be changed and put back.
struct Fields {
  explicit Fields(Work& work) : work(work), all(*work.version().data().dataFields) {}
  DataField* find(std::string_view name) {
    const auto found = std::ranges::find(all, name, &DataField::name);
    return found == all.end() ? nullptr : &*found;
  }
  Result keep() {
    work.draft.data().dataFields = std::make_shared<const DataFields>(std::move(all));
    return {};
  }

  Work& work;
  DataFields all;
};

Result checkField(const DataField& field) {
  const auto format = DataFormat::read(field.format);
  if (!format) return format.result();
  return field.width >= 0 && field.width <= 255 ? Result() : refused(texts::operationNoDataField);
}

Result checkName(Fields& fields, const std::string& name) {
  if (trimmed(name).empty()) return refused(texts::operationNoFieldName);
  return fields.find(name) || isReserved(name) ? refused(texts::operationFieldThere) : Result();
}

}  // namespace

Result addDataFields(Work& work, IDrawObjectDataFieldAddData& data) {
  for (const std::string& name : data.fields) {
    const DataField* field = findField(work.version(), name);
    if (!field) return refused(texts::operationNoDataField);
    if (isReserved(name)) continue;
    const auto value = formatOf(*field).valueOf(field->defaultValue);
    const DataValue first = value ? *value : DataValue();
    for (const NodeId id : withKeyFrames(work.version(), work.nodes)) {
      if (!dataOf(work.node(id), name)) setValue(work.draft, id, name, first);
    }
  }
  return {};
}

Result clearData(Work& work, IDrawObjectDataClearDataData& data) {
  for (const std::string& field : data.fields) {
    if (field == numberField) return refused(texts::operationFixedData);
    for (const NodeId id : withKeyFrames(work.version(), work.nodes))
      setValue(work.draft, id, field, std::nullopt);
  }
  return {};
}

Result modifyData(Work& work, IDrawObjectDataModifyDataData& data) {
  const DataField* field = findField(work.version(), data.field);
  if (data.field == numberField) return refused(texts::operationFixedData);
  if (!field && data.field != nameField) return refused(texts::operationNoDataField);
  for (const NodeId id : withKeyFrames(work.version(), work.nodes)) {
    if (field && isSummed(work.version(), work.node(id), *field))
      return refused(texts::operationFixedData);
    setValue(work.draft, id, data.field, data.value);
  }
  return {};
}

Result defineDataField(Work& work, IDrawObjectDataFieldDefData& data) {
  Fields fields(work);
  DataField* field = fields.find(data.field.name);
  if (!field) return refused(texts::operationNoDataField);
  if (const Result right = checkField(data.field); !right) return right;
  if (isReserved(field->name) && field->format != data.field.format) {
    return refused(texts::operationFixedField);
  }
  if (field->format != data.field.format)
    editEverywhere(work.draft, field->name, [&](ObjectData& said) {
      said = inFields(std::move(said), {*field}, {data.field});
    });
  *field = data.field;
  return fields.keep();
}

Result orderDataFields(Work& work, IDrawObjectDataFieldOrderData& data) {
  Fields fields(work);
  const int count = int(fields.all.size());
  if (data.from < 0 || data.from >= count || data.to < 0 || data.to >= count) {
    return refused(texts::operationNoDataField);
  }
  const auto first = fields.all.begin();
  if (data.from < data.to) {
    std::rotate(first + data.from, first + data.from + 1, first + data.to + 1);
  } else {
    std::rotate(first + data.to, first + data.from, first + data.from + 1);
  }
  return fields.keep();
}

Result copyData(Work& work, IDrawObjectDataFieldCopyData& data) {
  const Node* source = work.find(data.source);
  // An effect says nothing of itself.
  if (source && isEffectGroup(*source)) source = work.draft.find(controlsOf(*source).front());
  if (!source) return refused(texts::operationNoReference);
  const ObjectData copied = saidBy(*source);
  for (const NodeId id : withKeyFrames(work.version(), work.nodes)) say(work.draft, id, copied);
  return {};
}

Result changeDataCells(Work& work, DataCells& data) {
  for (const DataCell& cell : data.cells) {
    const Node* object = work.find(cell.object);
    const DataField* field = findField(work.version(), cell.field);
    if (!object || isStructural(object->treeNodeType)) return refused(texts::operationNoReference);
    if (!field) return refused(texts::operationNoDataField);
    // What can't be changed is left out, as in any table.
    const bool isFixed = cell.field == numberField || !isFree(work.version(), *object, toChange);
    if (isFixed || isSummed(work.version(), *object, *field)) continue;
    for (const NodeId id : withKeyFrames(work.version(), {object->id}))
      setValue(work.draft, id, cell.field, cell.value);
  }
  return {};
}

Result clearAllData(Work& work) {
  for (const NodeId id : withKeyFrames(work.version(), work.nodes)) say(work.draft, id, {});
  return {};
}

Result createDataField(Work& work, IDrawObjectDataFieldCreateData& data) {
  Fields fields(work);
  if (const Result right = checkField(data.field); !right) return right;
  if (const Result right = checkName(fields, data.field.name); !right) return right;
  fields.all.push_back(data.field);
  return fields.keep();
}

Result deleteDataField(Work& work, IDrawObjectDataFieldDeleteData& data) {
  Fields fields(work);
  if (!fields.find(data.field)) return refused(texts::operationNoDataField);
  if (isReserved(data.field)) return refused(texts::operationFixedField);
  std::erase_if(fields.all, [&](const DataField& each) { return each.name == data.field; });
  editEverywhere(work.draft, data.field, [&](ObjectData& values) {
    std::erase_if(values, [&](const Datum& each) { return each.field == data.field; });
  });
  return fields.keep();
}

Result renameDataField(Work& work, IDrawObjectDataFieldRenameData& data) {
  Fields fields(work);
  DataField* field = fields.find(data.oldName);
  if (!field) return refused(texts::operationNoDataField);
  if (isReserved(data.oldName)) return refused(texts::operationFixedField);
  if (data.newName == data.oldName) return {};
  if (const Result right = checkName(fields, data.newName); !right) return right;
  field->name = data.newName;
  editEverywhere(work.draft, data.oldName, [&](ObjectData& values) {
    std::ranges::find(values, data.oldName, &Datum::field)->field = data.newName;
  });
  return fields.keep();
}

}  // namespace document::operations
