// What macros ask about values, the present error, and Collection.
#include <cmath>
#include <deque>
#include <unordered_map>

#include "base/Text.h"
#include "com/Automation.h"
#include "com/Warnings.h"
#include "com/WrittenValues.h"
#include "macros/Machine.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

using Given = std::optional<VARIANT>;

// Err is a view of the machine's present error: number, description, source and help context are
// read from and written to machine_.error() directly, so a change here is seen by all that read
// that state. The help file alone is kept in this object. raise doesn't touch the state; it throws
// a com::Error.
class ErrObject : public com::Object {
 public:
  explicit ErrObject(Machine& machine) : Object(type()), machine_(machine) {}
  static const com::Class& type() {
    using E = ErrObject;
    static const com::Class type(
        "ErrObject",
        {
            com::property("Number", &E::number, &E::setNumber, "", com::isDefault),
            com::property("Description", &E::description, &E::setDescription),
            com::property("Source", &E::source, &E::setSource),
            com::property("HelpContext", &E::helpContext, &E::setHelpContext),
            com::property("HelpFile", &E::helpFile, &E::setHelpFile),
            com::property("LastDllError", &E::lastError),
            com::method("Clear", &E::clear),
            com::method("Raise", &E::raise, "Number, Source, Description, HelpFile, HelpContext"),
        });
    return type;
  }

  std::int32_t number() const { return machine_.error().number; }
  // A new number starts a new error: description, source and context of the old one are dropped
  // first, and the description is then the usual one for the number. A macro that wants its own
  // text must therefore set Description after Number. Setting 0 just empties the state.
  void setNumber(std::int32_t number) {
    machine_.error() = {};
    if (number == 0) return;
    machine_.error().number = number;
    machine_.error().description = descriptionOf(number);
  }
  std::string description() const {
    const ErrorState& error = machine_.error();
    // The last warning shows through only while there is no error at all. A number, or a
    // description set by hand with number 0, hides it.
    return error.number == 0 && error.description.empty() ? com::lastWarning() : error.description;
  }
  void setDescription(const std::string& text) { machine_.error().description = text; }
  std::string source() const { return machine_.error().source; }
  void setSource(const std::string& text) { machine_.error().source = text; }
  std::int32_t helpContext() const { return machine_.error().helpContext; }
  void setHelpContext(std::int32_t context) { machine_.error().helpContext = context; }
  std::string helpFile() const { return helpFile_; }
  void setHelpFile(const std::string& file) { helpFile_ = file; }
  std::int32_t lastError() const { return 0; }
  void clear() {
    machine_.error() = {};
    // Without this the description would still give the old warning, as it falls back to that once
    // the error is empty.
    com::lastWarning().clear();
  }
  void raise(std::int32_t number, const std::optional<std::string>& source,
             const std::optional<std::string>& text, const std::optional<std::string>& file,
             std::optional<std::int32_t> context) {
    if (number == 0) com::fail(E_INVALIDARG);
    if (file) helpFile_ = *file;
    // Numbers from 1 to 65535 are those of the language and go through basicError; the others are
    // thrown as they are. So 513 is converted, while -2147221504 is already a complete code and
    // stays unchanged.
    const bool isOwn = number > 0 && number <= 0xFFFF;
    throw com::Error(isOwn ? com::basicError(number) : number, text.value_or(""),
                     source.value_or(""), context.value_or(0));
  }

 private:
  Machine& machine_;
  // Kept here because the com::Error that raise throws is given no help file.
  std::string helpFile_;
};

/// Values in their order; some have a key.
class Collection : public com::Object {
 public:
  Collection() : Object(type()) {}
  static const com::Class& type() {
    using C = Collection;
    static const com::Class type("Collection",
                                 {
                                     com::property("Item", &C::item, "Index", com::isDefault),
                                     com::property("Count", &C::count),
                                     com::method("Add", &C::add, "Item, Key, Before, After"),
                                     com::method("Remove", &C::remove, "Index"),
                                     com::property("_NewEnum", &C::all),
                                 });
    return type;
  }

  // A text is a key, even "2"; what is no text is taken as a place counted from 1. Keys are looked
  // up in keys_ without a walk through the items.
  VARIANT item(const VARIANT& index) const {
    if (index.type() != VT_BSTR) return items_[placeOf(index)].value;
    const auto found = keys_.find(toLower(index.toText()));
    if (found == keys_.end()) com::fail(E_INVALIDARG);
    return found->second;
  }
  std::int32_t count() const { return std::int32_t(items_.size()); }
  void add(const VARIANT& value, const std::optional<std::string>& key, const Given& before,
           const Given& after) {
    if (before && after) com::fail(E_INVALIDARG);
    // The place is settled before anything changes, so a bad Before or After leaves the collection
    // as it was. With Before 2 the new item goes to index 1 and becomes the second; with After 2
    // it goes to index 2 and becomes the third. With neither it goes to the end.
    std::size_t place = items_.size();
    if (before) place = placeOf(*before);
    if (after) place = placeOf(*after) + 1;
    const std::string known = key ? toLower(*key) : std::string();
    // Keys are compared in lower case, so "Tax" and "TAX" are the same and the second one fails
    // with 457. emplace changes nothing for a known key, and items_ is still untouched here.
    if (key && !keys_.emplace(known, value).second) throw com::Error(com::basicError(457));
    items_.insert(items_.begin() + std::ptrdiff_t(place), {value, known, key.has_value()});
  }
  void remove(const VARIANT& index) {
    const auto item = items_.begin() + std::ptrdiff_t(placeOf(index));
    // Its last procedure may ask this collection.
    const Item removed = std::move(*item);
    items_.erase(item);
    // An item without a key must not erase here: its key is stored as an empty text, which another
    // item may really have as its key. The local copy keeps the value until the end of the method,
    // when items_ and keys_ agree again.
    if (removed.hasKey) keys_.erase(removed.key);
  }
  // The enumeration gets a list of its own, so a loop that adds or removes items doesn't disturb
  // its walk; it still visits the items that were there when it began.
  ComPtr<com::Items> all() const {
    std::vector<VARIANT> values;
    for (const Item& item : items_) values.push_back(item.value);
    return makeCom<com::Items>(std::move(values));
  }

 private:
  struct Item {
    VARIANT value;
    std::string key;
    bool hasKey;
  };
  // Gives the index in items_, counted from 0, for a place counted from 1 or for a key. Keys need
  // a walk here, since keys_ knows values but not places, and places shift with each insertion. An
  // empty collection fails with another error than a place out of range.
  std::size_t placeOf(const VARIANT& index) const {
    if (index.type() == VT_BSTR) {
      const std::string key = toLower(index.toText());
      for (std::size_t i = 0; i < items_.size(); ++i) {
        if (items_[i].hasKey && items_[i].key == key) return i;
      }
      com::fail(E_INVALIDARG);
    }
    const std::int32_t place = index.toInteger();
    if (items_.empty()) com::fail(E_INVALIDARG);
    if (place < 1 || std::size_t(place) > items_.size()) com::fail(DISP_E_BADINDEX);
    return std::size_t(place) - 1;
  }

  std::deque<Item> items_;
  // A second copy of each value that has a key, under the key in lower case. add and remove must
  // change both containers together. No method replaces a value in place, so the copies can't
  // drift apart.
  std::unordered_map<std::string, VARIANT> keys_;
};

class Information : public com::Object {
 public:
  // The error object is made once and given out for each use of Err, so that a help file set
  // through it is still there at the next use. The machine is only referred to and must outlive
  // this object.
  explicit Information(Context& context)
      : Object(type()), machine_(context.machine), error_(makeCom<ErrObject>(context.machine)) {}
  static const com::Class& type();

  ComPtr<ErrObject> error() const { return error_; }
  /// Without a number, of the error that happened last.
  std::string errorText(std::optional<std::int32_t> number) const {
    // Reads the machine's description directly, so unlike Err.Description it doesn't fall back to
    // the last warning.
    if (!number) return machine_.error().description;
    return *number == 0 ? "" : descriptionOf(*number);
  }
  std::int32_t errorLine() const { return machine_.error().line; }

  // In this and the following questions a Given without a value is an argument that was left out.
  // It counts as missing and as an error, and the other tests answer False for it instead of
  // failing.
  bool isArray(const Given& value) { return value && value->isArray(); }
  bool isDate(const Given& value) {
    if (!value) return false;
    return value->type() == VT_DATE ||
           (value->type() == VT_BSTR && com::readDate(toUtf8(value->text())));
  }
  bool isEmpty(const Given& value) { return value && value->type() == VT_EMPTY; }
  bool isError(const Given& value) { return !value || value->type() == VT_ERROR; }
  bool isMissing(const Given& value) { return !value; }
  bool isNull(const Given& value) { return value && value->type() == VT_NULL; }
  bool isNumeric(const Given& value) {
    if (!value) return false;
    if (value->type() == VT_BSTR) return com::readNumber(toUtf8(value->text())).has_value();
    // Empty and Boolean values count as numeric besides the real numbers; a text does only when
    // readNumber can read it.
    return value->isNumber() || value->type() == VT_BOOL || value->type() == VT_EMPTY;
  }
  bool isObject(const Given& value) { return value && value->isObject(); }
  std::string typeName(const Given& value) {
    if (!value) return "Error";
    // An object gives the name of its own class, and an empty reference "Nothing". This must come
    // before plainNameOf, which knows only "Object" for all of them.
    if (value->type() == VT_DISPATCH)
      return value->object() ? std::string(value->object()->GetTypeInfo().name()) : "Nothing";
    if (value->type() == VT_RECORD) return value->recordContent().type->name;
    // An array is named after its elements: one of VT_I4 gives "Long()".
    if (value->isArray()) return plainNameOf(value->arrayContent().elementType) + "()";
    return plainNameOf(value->type());
  }
  /// Of an object that stands for a value, the type of that.
  std::int32_t varType(const Given& value) {
    if (!value) return VT_ERROR;
    // The default member is asked only if it can be read without arguments. Err gives the type of
    // its Number, VT_I4, while a Collection stays VT_DISPATCH because its Item needs an index. An
    // empty reference has no class to ask and keeps its own type.
    const com::Member* const usual = value->type() == VT_DISPATCH && value->object()
                                         ? value->object()->GetTypeInfo().find("")
                                         : nullptr;
    return usual && usual->get && usual->parameters.empty() ? com::defaultOf(*value).type()
                                                            : value->type();
  }
  /// Of what is no variable. The compiler knows the places of the others.
  std::int32_t variableNumber(const VARIANT&) { return 0; }
  /// 0 for a text that is not there: what InputBox gives when it was cancelled.
  std::int32_t textNumber(const BSTR& text) { return numberOfPlace(text.identity()); }
  std::int32_t objectNumber(const VARIANT& object) {
    // Nothing is of type VT_DISPATCH too and passes this test; a number or a text does not.
    if (object.type() != VT_DISPATCH) com::fail(DISP_E_TYPEMISMATCH);
    return numberOfPlace(object.object());
  }
  /// Nobody writes here by the sounds of syllables.
  std::int32_t inputMethod() { return 0; }

  std::int32_t lowerBound(const VARIANT& array, std::int32_t dimension) {
    return boundOf(array, dimension).lowest;
  }
  std::int32_t upperBound(const VARIANT& array, std::int32_t dimension) {
    const com::ArrayBound& bound = boundOf(array, dimension);
    // The sum is made in 64 bits, so that a negative lowest bound isn't mixed with an unsigned
    // count: from -5 with 3 elements the upper bound is -3. A dimension without elements gives one
    // less than its lowest bound.
    return std::int32_t(bound.lowest + std::int64_t(bound.count) - 1);
  }
  VARIANT array(const com::Rest& values) { return SAFEARRAY(values); }
  // Both parts arrive as finished values, so both have been evaluated whichever is chosen. A Null
  // condition counts as false and is caught before toBool.
  VARIANT either(const VARIANT& condition, const VARIANT& yes, const VARIANT& no) {
    return condition.type() != VT_NULL && condition.toBool() ? yes : no;
  }
  VARIANT choose(const VARIANT& index, const com::Rest& choices) {
    // Fractions are cut downwards: 2.9 takes the second choice, and 0.5 becomes 0 and gives Null.
    // The range is checked as a double, before the conversion to an index, so that a huge number
    // can't overflow there.
    const double place = std::floor(index.toDouble());
    if (place < 1 || place > double(choices.size())) return com::Null();
    return choices[std::size_t(place) - 1];
  }
  // Conditions stand at even indexes, each followed by its value. The first true one wins, a Null
  // condition is passed over, and Null is the answer when none is true or nothing was given.
  VARIANT firstTrue(const com::Rest& pairs) {
    if (pairs.size() % 2 != 0) com::fail(E_INVALIDARG);
    for (std::size_t i = 0; i < pairs.size(); i += 2) {
      if (pairs[i].type() != VT_NULL && pairs[i].toBool()) return pairs[i + 1];
    }
    return com::Null();
  }

 private:
  // Dimensions count from 1. An array that has no bounds yet fails for each dimension with
  // DISP_E_BADINDEX. The result refers into the array's content, so it may be used only as long as
  // that lives.
  static const com::ArrayBound& boundOf(const VARIANT& array, std::int32_t dimension) {
    if (!array.isArray()) com::fail(DISP_E_TYPEMISMATCH);
    const auto& bounds = array.arrayContent().bounds;
    if (dimension < 1 || std::size_t(dimension) > bounds.size()) com::fail(DISP_E_BADINDEX);
    return bounds[std::size_t(dimension) - 1];
  }

  Machine& machine_;
  ComPtr<ErrObject> error_;
};

const com::Class& Information::type() {
  using I = Information;
  using com::method;
  // Each text names the parameters in the order of the C++ method. "Dimension=1" has a value when
  // it is left out, so the bounds methods take a plain number and not an optional one.
  static const com::Class type("Information",
                               {
                                   com::property("Err", &I::error),
                                   com::property("Erl", &I::errorLine),
                                   method("Error", &I::errorText, "ErrorNumber"),
                                   method("IsArray", &I::isArray, "VarName"),
                                   method("IsDate", &I::isDate, "Expression"),
                                   method("IsEmpty", &I::isEmpty, "Expression"),
                                   method("IsError", &I::isError, "Expression"),
                                   method("IsMissing", &I::isMissing, "ArgName"),
                                   method("IsNull", &I::isNull, "Expression"),
                                   method("IsNumeric", &I::isNumeric, "Expression"),
                                   method("IsObject", &I::isObject, "Expression"),
                                   method("TypeName", &I::typeName, "VarName"),
                                   method("VarType", &I::varType, "VarName"),
                                   method("VarPtr", &I::variableNumber, "Variable"),
                                   method("StrPtr", &I::textNumber, "String"),
                                   method("ObjPtr", &I::objectNumber, "Object"),
                                   method("IMEStatus", &I::inputMethod),
                                   method("LBound", &I::lowerBound, "ArrayName, Dimension=1"),
                                   method("UBound", &I::upperBound, "ArrayName, Dimension=1"),
                                   method("Array", &I::array, "ArgList"),
                                   method("IIf", &I::either, "Expression, TruePart, FalsePart"),
                                   method("Choose", &I::choose, "Index, Choice"),
                                   method("Switch", &I::firstTrue, "VarExpr"),
                               });
  return type;
}

}  // namespace

// Knows plain types only. typeName deals with objects, records and arrays before it asks here, so
// from there "Object" appears just as the element type of an array. A type that isn't listed gives
// "Unknown" and no error.
std::string plainNameOf(VARTYPE type) {
  switch (type) {
    case VT_EMPTY:
      return "Empty";
    case VT_NULL:
      return "Null";
    case VT_UI1:
      return "Byte";
    case VT_I2:
      return "Integer";
    case VT_I4:
      return "Long";
    case VT_I8:
      return "LongLong";
    case VT_DECIMAL:
      return "Decimal";
    case VT_R4:
      return "Single";
    case VT_R8:
      return "Double";
    case VT_CY:
      return "Currency";
    case VT_DATE:
      return "Date";
    case VT_BSTR:
      return "String";
    case VT_BOOL:
      return "Boolean";
    case VT_ERROR:
      return "Error";
    case VT_DISPATCH:
      return "Object";
    case VT_VARIANT:
      return "Variant";
    default:
      return "Unknown";
  }
}

ComPtr<IDispatch> makeInformation(Context& context) {
  return makeCom<Information>(context);
}

void addCollection(Surroundings& surroundings) {
  // The maker is called for each new object, so each one starts empty and shares nothing with the
  // others.
  surroundings.addClass(Collection::type(), [] { return makeCom<Collection>(); });
}

}  // namespace macros::library
