// What objects say in the data fields of their drawing, and the fields themselves.
#include "com/WrittenValues.h"
#include "document/operations/ObjectData.h"
#include "module/recording/Statements.h"

using document::DataField;
using document::DataValue;

// The field becomes a single VBA line, whose arguments stand in a fixed order: name, type, four
// texts, three flags and the width. The loops below rely on that order.
void writeFieldCreation(VBARecord& macro, const Done& done, const char*) {
  const DataField& field = done.as<IDrawObjectDataFieldCreateData>().field;
  // The macro may run in a drawing that has it already.
  const std::string fields = macro.GetDocumentPath() + ".DataFields";
  std::string line =
      joined("If Not ", fields, ".IsPresent(", textLiteral(field.name), ") Then ", fields,
             ".AddEx ", textLiteral(field.name), ", ", macro.Constant("kvtDataType", field.type));
  for (const std::string* const text :
       {&field.defaultValue, &field.constraint, &field.target, &field.format})
    line += ", " + textLiteral(*text);
  for (const bool flag : {field.isUsual, field.isForAll, field.sumsMembers})
    line += ", " + boolText(flag);
  // The width comes last, so a width of 0 can be left out without shifting another argument.
  if (field.width != 0) line += ", " + std::to_string(field.width);
  macro.WriteLine(line);
}

namespace {

/// Writes what a field is told, for drawings that have it.
void tellField(VBARecord& macro, const std::string& field, const std::string& member) {
  // The same quoted name serves the test and the access, so a drawing without the field passes
  // over the line.
  const std::string fields = macro.GetDocumentPath() + ".DataFields", name = textLiteral(field);
  macro.WriteLine("If ", fields, ".IsPresent(", name, ") Then ", fields, "(", name, ").", member);
}

}  // namespace

void writeFieldDeletion(VBARecord& macro, const Done& done, const char*) {
  tellField(macro, done.as<IDrawObjectDataFieldDeleteData>().field, "Delete");
}

void writeFieldName(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawObjectDataFieldRenameData>();
  // The field is looked up by its old name, which it still bears when the line runs.
  tellField(macro, data.oldName, "Name = " + textLiteral(data.newName));
}

// The kind of the value decides how it is written: quoted text, a date between the # marks of a
// VBA date literal, or a number. The number needs its field to be present in the version after the
// change, as the format comes from there.
void writeData(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawObjectDataModifyDataData>();
  std::string value;
  switch (data.value.kind) {
    case DataValue::Kind::text:
      value = textLiteral(data.value.text);
      break;
    case DataValue::Kind::date:
      value = joined("#", com::written(com::Date{data.value.number}), "#");
      break;
    default:
      // As its field counts it.
      value =
          com::written(formatOf(*findField(done.after, data.field)).amountOf(data.value.number));
  }
  macro.RecordSelectionCall(done.objects,
                            joined("ObjectData(", textLiteral(data.field), ").Value = ", value), {},
                            VBARecord::noRange);
}

void writeDataClearing(VBARecord& macro, const Done& done, const char*) {
  // The selection is put into words once, before the loop, and each cleared field then gets a line
  // of its own with that text.
  const std::string objects = macro.RecordSelectionChange(done.objects, VBARecord::noRange).text;
  for (const std::string& field : done.as<IDrawObjectDataClearDataData>().fields)
    macro.WriteLine(objects, ".ObjectData(", textLiteral(field), ").Clear");
}
