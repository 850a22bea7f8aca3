/*
 * Lets macros read and change the data fields of a drawing and the entries of single objects in
 * them. The objects hold a name together with a drawing or a shape, and look the field up in the
 * document's current version whenever they need its definition. Arguments are checked first; then
 * a change goes out as a LogObjectData operation, whose result is handed to need. The static type
 * functions list the members under the names that macros call them by.
 */
#include "module/automation/ObjectData.h"

#include "document/DocumentData.h"
#include "document/operations/ObjectData.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

using document::DataField;
using document::DataFields;
using document::DataValue;

namespace {

// Both are inclusive bounds: a width of 255 passes and 256 fails. lastType is the highest number
// in dataTypeNames and has to grow along with that table.
constexpr int widest = 255, lastType = 3;

const DataFields& fieldsOf(const WVGDoc& document) {
  return *document.version().data().dataFields;
}

void needFormat(const std::string& format) {
  // The format that was read is thrown away; fields keep the text itself, and it is read again on
  // use.
  if (!document::DataFormat::read(format))
    com::fail(E_INVALIDARG, texts::automationBadFormat, {format});
}

/// An item by its place from 1 on.
const std::string& nameAt(const std::vector<std::string>& names, const VARIANT& index) {
  // Only 16-bit and 32-bit integers count as a place, so a Double is a type mismatch even if it is
  // whole. Callers handle text before they come here.
  if (index.type() != VT_I2 && index.type() != VT_I4) throw com::Error(DISP_E_TYPEMISMATCH);
  // Has to come before the subtraction below: 1 becomes place 0, and a 0 would wrap around. With
  // no names the range is 1 to 0, so every index fails.
  needWithin("Index", index.toInteger(), 1, int(names.size()));
  return names[std::size_t(index.toInteger()) - 1];
}

}  // namespace

// ---- One field

void coVGDataField::checkAlive() const {
  // The drawing is checked first because field() reads its document. The result of field() is
  // dropped; it is called for its failure when no field has this name any more.
  DocumentBound::checkAlive();
  field();
}
const DataField& coVGDataField::field() const {
  // Looked up anew on each call, since an operation may have replaced the definition. Don't keep
  // the reference across a change.
  const DataField* const found = document::findField(document().version(), name_);
  if (!found) com::fail(E_FAIL, texts::automationNoField, {name_});
  return *found;
}
// Guards renaming, reformatting and deleting, and through change() each setting that goes by set.
// Reordering does not ask it.
void coVGDataField::needOwn() const {
  if (document::isReserved(name_)) com::fail(E_FAIL, texts::automationReservedField, {name_});
}
void coVGDataField::change(const std::function<void(DataField&)>& change) {
  needOwn();
  // The edit is made on a copy, and the operation gets the whole definition. The callback must
  // leave the name alone, as renaming has an operation of its own that takes both the old name and
  // the new one.
  DataField changed = field();
  change(changed);
  need(LogObjectDataFieldDef(document(), std::move(changed)));
}

ComPtr<coVGPeer> coVGDataField::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGDataFields> coVGDataField::parent() const {
  return makeCom<coVGDataFields>(drawing());
}
void coVGDataField::setName(const std::string& name) {
  needOwn();
  // Must come before the search for an existing field, which would otherwise find this very field
  // and refuse its own name.
  if (name == name_) return;
  if (name.empty()) com::fail(E_INVALIDARG, texts::automationNoField, {name});
  if (document::findField(document().version(), name))
    com::fail(E_FAIL, texts::automationFieldExists, {name});
  need(LogObjectDataFieldRename(document(), name, name_));
  // Only after the operation has gone through, or this object would look for a name that the
  // document does not have. Other objects made for the old name are not updated, and fail at their
  // next lookup.
  name_ = name;
}
int coVGDataField::formatType() const {
  // Macros count the format types one lower than DataFormat::Type does: a type with the value 1 is
  // reported as 0.
  return int(document::formatOf(field()).type()) - 1;
}
std::string coVGDataField::format() const {
  return field().format;
}
void coVGDataField::setFormat(const std::string& format) {
  needOwn();
  // An empty text is checked here too, whereas addWhole lets it pass unchecked.
  needFormat(format);
  set<&DataField::format>(format);
}
int coVGDataField::width() const {
  return field().width;
}
void coVGDataField::setWidth(int width) {
  needWithin("ColumnWidth", width, 0, widest);
  set<&DataField::width>(width);
}
void coVGDataField::setDataType(kvtDataType type) {
  // The enumeration can hold any 32-bit number, so the cast to it proves nothing about the range.
  needWithin("Type", int(type), 0, lastType);
  set<&DataField::type>(int(type));
}
void coVGDataField::remove() {
  needOwn();
  // This object keeps its name afterwards. Calls that need the definition then fail, until a field
  // of that name exists again.
  need(LogObjectDataFieldDelete(document(), name_));
}
int coVGDataField::index() const {
  // The distance from the first element of the list, plus one: the third field lies 2 behind it
  // and gives 3. This holds only if findField returns a pointer into the same list that fieldsOf
  // returns.
  return int(&field() - fieldsOf(document()).data()) + 1;
}
void coVGDataField::reorder(int index) {
  needWithin("Index", index, 1, int(fieldsOf(document()).size()));
  // Staying in place makes no operation. The operation counts from 0, so moving the field from 5
  // to 2 passes 4 and 1.
  if (index != this->index())
    need(LogObjectDataFieldOrder(document(), this->index() - 1, index - 1));
}

const com::Class& coVGDataField::type() {
  using F = coVGDataField;
  using D = DataField;
  using com::method;
  using com::property;
  using Text = const std::string&;
  // Built once, at the first call. Where set is used directly, its value type is spelled out
  // because nothing in its address tells it; Text makes it take strings by reference. The three
  // option flags are isUsual, isForAll and sumsMembers, in this order.
  static const com::Class type(
      "DataField",
      {
          property("Application", &F::application, "", com::unchecked),
          property("Parent", &F::parent),
          property("Name", &F::name, &F::setName, "", com::isDefault),
          property("FormatType", &F::formatType),
          property("Format", &F::format, &F::setFormat),
          property("ColumnWidth", &F::width, &F::setWidth),
          property("OptionFlag1", &F::get<&D::isUsual>, &F::set<&D::isUsual, bool>),
          property("OptionFlag2", &F::get<&D::isForAll>, &F::set<&D::isForAll, bool>),
          property("OptionFlag3", &F::get<&D::sumsMembers>, &F::set<&D::sumsMembers, bool>),
          method("Delete", &F::remove),
          method("Reorder", &F::reorder, "Index"),
          property("Index", &F::index),
          property("Target", &F::get<&D::target>, &F::set<&D::target, Text>),
          property("DefaultValue", &F::get<&D::defaultValue>, &F::set<&D::defaultValue, Text>),
          property("Constraint", &F::get<&D::constraint>, &F::set<&D::constraint, Text>),
          property("Type", &F::dataType, &F::setDataType),
      });
  return type;
}

// ---- All of them

ComPtr<coVGPeer> coVGDataFields::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGDocument> coVGDataFields::parent() const {
  return documentObject(document());
}
int coVGDataFields::count() const {
  return int(fieldsOf(document()).size());
}
bool coVGDataFields::isPresent(const std::string& name) const {
  return document::findField(document().version(), name) != nullptr;
}
// A number outside the list fails, but an unknown name yields null, so that a macro can test for
// it. coVGDataItems::item fails in both cases.
ComPtr<coVGDataField> coVGDataFields::item(const VARIANT& index) const {
  std::vector<std::string> names;
  for (const DataField& field : fieldsOf(document())) names.push_back(field.name);
  if (index.type() != VT_BSTR) return makeCom<coVGDataField>(drawing(), nameAt(names, index));
  const std::string name = index.toText();
  return isPresent(name) ? makeCom<coVGDataField>(drawing(), name) : nullptr;
}
ComPtr<com::Items> coVGDataFields::each() const {
  return com::itemsOf(fieldsOf(document()), [&](const DataField& field) {
    return makeCom<coVGDataField>(drawing(), field.name);
  });
}
ComPtr<coVGDataField> coVGDataFields::add(const std::string& name, const std::string& format,
                                          bool isUsual, bool isForAll, bool sumsMembers) {
  // Fills in type 0, which is text, a width of 0, and empty texts for preset, constraint and
  // target. The format comes after those three; as all four are strings, the compiler would not
  // notice a swap.
  return addWhole(name, 0, "", "", "", format, isUsual, isForAll, sumsMembers, 0);
}
ComPtr<coVGDataField> coVGDataFields::addWhole(const std::string& name, int type,
                                               const std::string& preset,
                                               const std::string& constraint,
                                               const std::string& target, const std::string& format,
                                               bool isUsual, bool isForAll, bool sumsMembers,
                                               int width) {
  needWithin("ColumnWidth", width, 0, widest);
  needWithin("Type", type, 0, lastType);
  // An empty format means that none was given, as Add and AddEx do by default, so it is not
  // checked. All checks come before the operation, so a bad argument changes nothing.
  if (!format.empty()) needFormat(format);
  if (name.empty()) com::fail(E_INVALIDARG, texts::automationNoField, {name});
  if (isPresent(name)) com::fail(E_FAIL, texts::automationFieldExists, {name});
  // hasTotal is not an argument: it follows from whether the format can be summed. Designated
  // initialisers must keep the order in which DataField declares its members.
  need(LogObjectDataFieldCreate(document(),
                                {.name = name,
                                 .format = format,
                                 .defaultValue = preset,
                                 .constraint = constraint,
                                 .target = target,
                                 .type = type,
                                 .isUsual = isUsual,
                                 .isForAll = isForAll,
                                 .sumsMembers = sumsMembers,
                                 .hasTotal = document::formatOf({.format = format}).isSummable(),
                                 .width = width}));
  return makeCom<coVGDataField>(drawing(), name);
}

const com::Class& coVGDataFields::type() {
  using F = coVGDataFields;
  using com::method;
  using com::property;
  // The parameter texts must follow the order of the C++ parameters. The values behind the equals
  // signs stand in for arguments that a macro leaves out.
  static const com::Class type(
      "DataFields",
      {
          property("Application", &F::application, "", com::unchecked),
          property("Parent", &F::parent),
          property("Count", &F::count),
          property("Item", &F::item, "Index", com::isDefault),
          property("_NewEnum", &F::each),
          method("Add", &F::add,
                 "Name, Format=\"\", OptionFlag1=False, OptionFlag2=False, OptionFlag3=False"),
          method("AddEx", &F::addWhole,
                 "Name, Type=0, DefaultValue=\"\", Constraint=\"\", Target=\"\", Format=\"\", "
                 "OptionFlag1=False, OptionFlag2=False, OptionFlag3=False, ColumnWidth=0"),
          method("IsPresent", &F::isPresent, "Name"),
      });
  return type;
}

// ---- What one object says

const DataField& coVGDataItem::definition() const {
  // checkAlive of an item asks only the shape, so a field that has been deleted or renamed is
  // noticed here.
  const DataField* const found = document::findField(shape_->document().version(), field_);
  if (!found) com::fail(E_FAIL, texts::automationNoField, {field_});
  return *found;
}
ComPtr<coVGPeer> coVGDataItem::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGDataItems> coVGDataItem::parent() const {
  return makeCom<coVGDataItems>(shape_);
}
ComPtr<coVGDataField> coVGDataItem::field() const {
  // Takes the name from the definition rather than from field_, so that a vanished field fails
  // here instead of yielding an object that fails later.
  return makeCom<coVGDataField>(shape_->drawing(), definition().name);
}

// Without a value the result is an empty VARIANT. Text comes back as text, a date as a date, and
// any other number converted by the field's format.
VARIANT coVGDataItem::value() const {
  const DataField& field = definition();
  const auto value = document::valueOf(shape_->document().version(), shape_->data(), field);
  if (!value) return {};
  if (value->kind == DataValue::Kind::text) return value->text;
  if (value->kind == DataValue::Kind::date) return VARIANT(value->number).toDate();
  // A length counts as its field shows it.
  return document::formatOf(field).amountOf(value->number);
}
void coVGDataItem::setValue(const VARIANT& given) {
  // An object stands for its default member: assigning another DataItem takes over its Value, and
  // assigning a DataField takes its Name.
  const VARIANT value = given.type() == VT_DISPATCH ? com::defaultOf(given) : given;
  const document::Subject object(shape_->document(), shape_->subject());
  const std::string& field = definition().name;
  // A date is stored as one whatever the format of the field, so this test comes before those for
  // numbers.
  if (value.type() == VT_DATE) {
    need(LogObjectDataModifyData(object, field,
                                 DataValue{DataValue::Kind::date, value.as<com::Date>().days}));
  } else if (const document::DataFormat format = document::formatOf(definition());
             value.isNumber() && format.type() != document::DataFormat::Type::date) {
    // The counterpart of amountOf in value(): the number is taken in the unit that the field
    // shows.
    need(LogObjectDataModifyData(object, field, format.valueOfAmount(value.toDouble())));
  } else if (value.isNumber() || value.type() == VT_BSTR) {
    // Text, and also a number for a date field, is handed over as text, and it is left to the
    // operation to read it.
    need(LogObjectDataModifyData(object, field, std::string_view(value.toText())));
  } else {
    com::fail(E_INVALIDARG, texts::automationNotKept);
  }
}
void coVGDataItem::clear() {
  need(LogObjectDataClearData({shape_->document(), shape_->subject()}, {field_}));
}
std::string coVGDataItem::shown() const {
  return document::shownData(shape_->document().version(), shape_->data(), definition());
}

const com::Class& coVGDataItem::type() {
  using I = coVGDataItem;
  using com::property;
  static const com::Class type("DataItem",
                               {
                                   property("Application", &I::application, "", com::unchecked),
                                   property("Parent", &I::parent),
                                   property("Value", &I::value, &I::setValue, "", com::isDefault),
                                   property("DataField", &I::field),
                                   com::method("Clear", &I::clear),
                                   property("FormattedValue", &I::shown),
                               });
  return type;
}

ComPtr<coVGPeer> coVGDataItems::application() const {
  return coVGPeer::instance();
}
std::vector<std::string> coVGDataItems::names() const {
  std::vector<std::string> names;
  for (const DataField& field : fieldsOf(shape_->document())) {
    // The order is that of the drawing's fields, not that in which the object got its entries.
    // With fields A, B and C, of which only A is for all, an object with data in C alone gives A
    // and C; Item(2) is then C, although its own Index is 3.
    if (field.isForAll || document::dataOf(shape_->data(), field.name)) names.push_back(field.name);
  }
  return names;
}
ComPtr<coVGDataItem> coVGDataItems::item(const VARIANT& index) const {
  if (index.type() != VT_BSTR) return makeCom<coVGDataItem>(shape_, nameAt(names(), index));
  const std::string name = index.toText();
  // By name any field of the drawing will do, even one in which the object says nothing yet, so
  // that a macro can fill it in. Numbers reach only those that names() lists.
  if (!document::findField(shape_->document().version(), name))
    com::fail(E_FAIL, texts::automationNoField, {name});
  return makeCom<coVGDataItem>(shape_, name);
}
ComPtr<com::Items> coVGDataItems::each() const {
  return com::itemsOf(names(),
                      [&](const std::string& name) { return makeCom<coVGDataItem>(shape_, name); });
}
ComPtr<coVGDataItem> coVGDataItems::add(ComPtr<coVGDataField> field,
                                        const std::optional<VARIANT>& value) {
  if (!field) com::fail(E_INVALIDARG, texts::automationNoField, {""});
  // Comes before setting the value, which is an operation of its own. Only the name of the given
  // field is used, so it is looked up in this shape's drawing, wherever the field object came
  // from.
  need(LogObjectDataFieldAdd({shape_->document(), shape_->subject()}, {field->name()}));
  auto item = makeCom<coVGDataItem>(shape_, field->name());
  if (value) item->setValue(*value);
  return item;
}
void coVGDataItems::copyFrom(ComPtr<coVGShape> source) {
  // Compares the bound drawings themselves, so an equal field list in another drawing does not
  // suffice.
  if (!source || source->drawing() != shape_->drawing())
    com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  need(LogObjectDataFieldCopy({shape_->document(), shape_->subject()}, source->target()));
}
void coVGDataItems::clear() {
  need(LogObjectDataClearAllData({shape_->document(), shape_->subject()}));
}

const com::Class& coVGDataItems::type() {
  using I = coVGDataItems;
  using com::method;
  using com::property;
  static const com::Class type("DataItems",
                               {
                                   property("Application", &I::application, "", com::unchecked),
                                   property("Parent", &I::parent),
                                   property("Count", &I::count),
                                   property("Item", &I::item, "Index", com::isDefault),
                                   property("_NewEnum", &I::each),
                                   method("Add", &I::add, "Field, Value"),
                                   method("CopyFrom", &I::copyFrom, "Source"),
                                   method("Clear", &I::clear),
                               });
  return type;
}
