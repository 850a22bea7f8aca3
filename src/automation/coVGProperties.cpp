/*
 * Lets macros keep named values and whole files with an object of a drawing. An entry is known by
 * its name and ID together and is stored as a block of bytes among the properties of the node,
 * under numbers that follow base(). Reading decodes these blocks into a list of records in the
 * order of their numbers. Writing goes the other way: the list is read, changed in memory, and
 * given to keep(), which replaces the whole range in one step. An index given to a macro is thus a
 * place in that list and can change after a removal.
 */
#include "module/automation/coVGProperties.h"

#include <charconv>
#include <cstring>

#include "base/Files.h"
#include "base/LittleEndian.h"
#include "base/Text.h"
#include "document/Draft.h"
#include "document/OneStep.h"
#include "document/Step.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

namespace {

/// The contents of a file; the other types are those of values.
constexpr std::uint16_t fileType = 67;
// 64 MiB, the most that readFile is allowed to take in for putFile().
constexpr std::uint64_t largestFile = 64 << 20;

template <class Number>
std::string bytesOf(Number number) {
  std::string bytes;
  appendNumber(bytes, number);
  return bytes;
}
template <class Number>
std::optional<Number> numberIn(const std::string& bytes) {
  // The length must be exact, so a short or overlong value gives nothing instead of a wrong
  // number.
  if (bytes.size() != sizeof(Number)) return std::nullopt;
  return numberAt<Number>(bytes, 0);
}

// UTF-16 units with a closing zero unit: "Ab" takes 6 bytes.
std::string wide(std::string_view text) {
  std::string bytes;
  for (const char16_t unit : toUtf16(text)) appendNumber(bytes, std::uint16_t(unit));
  appendNumber(bytes, std::uint16_t(0));
  return bytes;
}
std::string narrow(std::string_view bytes) {
  std::u16string text;
  // Leaves out the last unit, which wide() writes as zero: of 6 bytes, those at 0 and 2 are read.
  // Fewer than 4 bytes give an empty text.
  for (std::size_t at = 0; at + 4 <= bytes.size(); at += 2)
    text += char16_t(numberAt<std::uint16_t>(bytes, at));
  return toUtf8(text);
}

}  // namespace

// One entry in memory. Its value stays as bytes together with its type, so that an entry can be
// read and written back without being understood.
struct coVGProperties::Record {
  std::int32_t id = 0;
  std::string name;
  std::uint16_t type = VT_EMPTY;
  std::string bytes = {};

  /// Only plain values can be kept.
  static Record of(const std::string& name, int id, const VARIANT& given) {
    // An object is replaced by its default value, once; if that is an object again, it ends in the
    // failure below.
    const VARIANT value = given.type() == VT_DISPATCH ? com::defaultOf(given) : given;
    Record record{id, name, value.type()};
    switch (value.type()) {
      case VT_EMPTY:
        break;
      case VT_I2:
        record.bytes = bytesOf(value.as<std::int16_t>());
        break;
      case VT_I4:
        record.bytes = bytesOf(value.as<std::int32_t>());
        break;
      case VT_R4:
        // Keeps the bits, not a rounded number, so value() gives back exactly the same float.
        record.bytes = bytesOf(std::bit_cast<std::uint32_t>(value.as<float>()));
        break;
      case VT_R8:
        record.bytes = bytesOf(std::bit_cast<std::uint64_t>(value.as<double>()));
        break;
      case VT_CY:
        record.bytes = bytesOf(value.as<com::Currency>().tenThousandths);
        break;
      case VT_DATE:
        record.bytes = bytesOf(std::bit_cast<std::uint64_t>(value.as<com::Date>().days));
        break;
      case VT_BSTR:
        record.bytes = wide(value.toText());
        break;
      case VT_BOOL:
        // Automation's True is -1 in 16 bits; value() accepts anything but 0.
        record.bytes = bytesOf(std::int16_t(value.as<bool>() ? -1 : 0));
        break;
      case VT_UI1:
        record.bytes = bytesOf(value.as<std::uint8_t>());
        break;
      case VT_ERROR:
        record.bytes = bytesOf(value.as<com::ErrorValue>().code);
        break;
      default:
        com::fail(E_FAIL, texts::automationNotKept);
    }
    return record;
  }

  VARIANT value() const {
    const auto as = [this]<class Number>(Number, auto make) -> VARIANT {
      // A type whose bytes have the wrong length is reported as a failure here, not when the
      // record is read.
      const auto number = numberIn<Number>(bytes);
      if (!number) com::fail(E_FAIL, texts::automationNotKept);
      return make(*number);
    };
    const auto same = [](auto number) { return VARIANT(number); };
    switch (type) {
      case VT_EMPTY:
        return {};
      case VT_I2:
        return as(std::int16_t(), same);
      case VT_I4:
        return as(std::int32_t(), same);
      case VT_R4:
        return as(std::uint32_t(), [](auto bits) { return VARIANT(std::bit_cast<float>(bits)); });
      case VT_R8:
        return as(std::uint64_t(), [](auto bits) { return VARIANT(std::bit_cast<double>(bits)); });
      case VT_CY:
        return as(std::int64_t(), [](auto all) { return VARIANT(com::Currency{all}); });
      case VT_DATE:
        return as(std::uint64_t(),
                  [](auto bits) { return VARIANT(VARIANT(std::bit_cast<double>(bits)).toDate()); });
      case VT_BSTR:
        return VARIANT(narrow(bytes));
      case VT_BOOL:
        return as(std::int16_t(), [](auto truth) { return VARIANT(truth != 0); });
      case VT_UI1:
        return as(std::uint8_t(), same);
      case VT_ERROR:
        return as(HRESULT(), [](auto code) { return VARIANT(com::ErrorValue{code}); });
      // The contents of a file end here too, since fileType is none of the cases: they come out
      // through getFile(), not as a value.
      default:
        com::fail(E_FAIL, texts::automationNotKept);
    }
  }

  /// As lists show it, the same in every country but for dates.
  std::string shown() const {
    switch (type) {
      case VT_R4:
      case VT_R8: {
        // Room for the largest double written in full: a sign, 309 digits, the point and six
        // decimals make 317 characters.
        char text[400];
        return {text,
                std::to_chars(text, std::end(text), value().toDouble(), std::chars_format::fixed, 6)
                    .ptr};
      }
      case VT_BSTR:
        return '"' + value().toText() + '"';
      case VT_DATE:
        return value().toText();
      case VT_ERROR:
        // Without a sign, so the code 0x80004005 is shown as 2147500037.
        return std::to_string(std::uint32_t(value().as<com::ErrorValue>().code));
      case VT_I2:
      case VT_I4:
      case VT_UI1:
      case VT_BOOL:
        return std::to_string(value().toInteger());
      // Currency, empty values and files are listed without a text.
      default:
        return {};
    }
  }

  // Writes the ID, the length of the name in UTF-16 units with its closing zero, the name, the
  // type, the length of the value and the value. The name "Ab" with a VT_I2 takes 4 + 4 + 6 + 2 +
  // 4 + 2 = 22 bytes. read() depends on this exact order.
  std::string stored() const {
    const std::string key = wide(name);
    std::string all = bytesOf(id) + bytesOf(std::uint32_t(key.size() / 2)) + key + bytesOf(type);
    return all + bytesOf(std::uint32_t(bytes.size())) + bytes;
  }
  /// Nothing for what a damaged file holds.
  static std::optional<Record> read(std::string_view all) {
    // The head is the ID and the length of the name; the tail is the type and the length of the
    // value.
    constexpr std::size_t head = 8, tail = 6;
    if (all.size() < head + tail) return std::nullopt;
    // Doubled in 64 bits, as a damaged length of 0x80000000 would wrap to 0 in 32 and pass the
    // next check.
    const std::uint64_t key = std::uint64_t(numberAt<std::uint32_t>(all, 4)) * 2;
    if (key > all.size() - head - tail) return std::nullopt;
    const std::size_t type = head + std::size_t(key);
    const std::size_t size = numberAt<std::uint32_t>(all, type + 2);
    // The value must fill the rest exactly; missing or extra bytes make the record unreadable. The
    // check above keeps this subtraction from going below zero.
    if (size != all.size() - type - tail) return std::nullopt;
    return Record{numberAt<std::int32_t>(all, 0), narrow(all.substr(head, std::size_t(key))),
                  numberAt<std::uint16_t>(all, type), std::string(all.substr(type + tail))};
  }
};

void coVGProperties::checkAlive() const {
  DocumentBound::checkAlive();
  if (!node_) failAsGone();
}

coVGProperties::Records coVGProperties::records() const {
  Records records;
  const document::Node& node = *document().version().find(node_.GetStaticID());
  if (!node.details) return records;
  const auto& all = node.details->properties;
  // Entries lie from base() + 1 to base() + 9'999; base() itself is passed over.
  for (auto each = all.upper_bound(base()); each != all.end() && each->first < base() + 10'000;
       ++each) {
    const auto* const bytes = std::get_if<std::vector<std::byte>>(&each->second);
    // Entries that are not bytes, or that cannot be read, get no place, so indexes count readable
    // records alone.
    if (!bytes) continue;
    auto record = Record::read({reinterpret_cast<const char*>(bytes->data()), bytes->size()});
    if (record) records.push_back(*std::move(record));
  }
  return records;
}

void coVGProperties::keep(const Records& records) {
  // The range has 9'999 numbers; one record more would run into the number where the range ends.
  if (records.size() >= 10'000) com::fail(E_OUTOFMEMORY);
  const auto change = [&](document::Draft& draft) {
    draft.changeDetails(node_.GetStaticID(), [&](document::Details& details) {
      auto& all = details.properties;
      // Clears the range before numbering anew from base() + 1; otherwise a list that has become
      // shorter would leave its old last entry behind.
      all.erase(all.upper_bound(base()), all.lower_bound(base() + 10'000));
      int number = base();
      for (const Record& record : records) {
        const std::string bytes = record.stored();
        const auto* const first = reinterpret_cast<const std::byte*>(bytes.data());
        all[++number] = std::vector<std::byte>(first, first + bytes.size());
      }
    });
    return Result();
  };
  // Naming the step and changing the drawing go together: a failure in the change reaches the
  // macro through need().
  need(document::allOrNothing(document(), [&] {
    document().GetTransactionMgr()->NameStep(document::Operation::changeData);
    return document::changeDrawing(document(), document::Operation::change, change);
  }));
}

void coVGProperties::put(Record record) {
  Records all = records();
  // A known name and ID are replaced where they stand, so their index stays; a new pair goes to
  // the end.
  const int place = find(record.name, record.id);
  if (place > 0)
    all[std::size_t(place) - 1] = std::move(record);
  else
    all.push_back(std::move(record));
  keep(all);
}

// The reference points into the caller's list, which must live as long as it is used.
const coVGProperties::Record& coVGProperties::recordAt(const Records& records, int index) const {
  needWithin("Index", index, 1, int(records.size()));
  return records[std::size_t(index) - 1];
}

VARIANT coVGProperties::item(const std::string& name, int id) const {
  const int place = find(name, id);
  // A missing entry reads as Null, not as a failure, which lets a macro test for it.
  return place > 0 ? itemAt(place) : VARIANT(com::Null());
}
void coVGProperties::setItem(const std::string& name, int id, const VARIANT& value) {
  // Record::of comes first, so a value that cannot be kept fails before anything is written.
  put(Record::of(name, id, value));
}
VARIANT coVGProperties::itemAt(int index) const {
  return recordAt(records(), index).value();
}
int coVGProperties::find(const std::string& name, int id) const {
  const Records all = records();
  // Both must match, the name letter for letter; the same name with another ID is another entry.
  // The result counts from 1, with -1 for none.
  const auto found = std::ranges::find_if(
      all, [&](const Record& record) { return record.id == id && record.name == name; });
  return found == all.end() ? -1 : int(found - all.begin()) + 1;
}
int coVGProperties::count() const {
  return int(records().size());
}
void coVGProperties::getKey(int index, std::string& name, int& id) const {
  const Records all = records();
  // Checks the index before the macro's two variables are written.
  const Record& record = recordAt(all, index);
  name = record.name;
  id = record.id;
}

void coVGProperties::remove(const std::string& name, int id) {
  const int place = find(name, id);
  // Unlike reading, removing what is not there is a failure.
  if (place < 1) com::fail(E_FAIL, texts::automationNoValue, {name});
  removeAt(place);
}
/// The last one takes its place.
void coVGProperties::removeAt(int index) {
  Records all = records();
  // Called for its check alone: a bad index, or an empty list, fails before the swap. Removing 1
  // from A, B, C leaves C, B, so a macro that removes several by index should go from the last to
  // the first.
  recordAt(all, index);
  std::swap(all[std::size_t(index) - 1], all.back());
  all.pop_back();
  keep(all);
}

void coVGProperties::putFile(const std::string& name, int id, const std::string& file) {
  auto bytes = readFile(file, largestFile);
  // The result is checked before the bytes are taken out below; a file that cannot be read leaves
  // an earlier entry as it was.
  need(bytes.result());
  put({id, name, fileType, *std::move(bytes)});
}
void coVGProperties::getFile(const std::string& name, int id, const std::string& file) const {
  const int place = find(name, id);
  // Does nothing when the entry is missing, and leaves the target file alone.
  if (place < 1) return;
  // Writes the bytes of whatever entry it finds, not just of one from putFile(): a text comes out
  // as UTF-16 with its closing zero.
  need(replaceFile(file, records()[std::size_t(place) - 1].bytes));
}

/// "name | number | value"
ComPtr<com::Items> coVGProperties::each() const {
  // The loop gets finished texts rather than the values, so a macro may change entries while going
  // through them.
  std::vector<VARIANT> texts;
  for (const Record& record : records()) {
    texts.push_back(record.name + " | " + std::to_string(record.id) + " | " + record.shown());
  }
  return makeCom<com::Items>(std::move(texts));
}

const com::Class& coVGProperties::type() {
  using P = coVGProperties;
  using com::method;
  using com::property;
  // Item is the default, so a macro can give the name and ID right after the object. ItemByIndex
  // has no setter: a value is changed by its name and ID.
  static const com::Class type(
      "Properties", {
                        property("Item", &P::item, &P::setItem, "Name, ID", com::isDefault),
                        property("_NewEnum", &P::each),
                        method("FindIndex", &P::find, "Name, ID"),
                        property("ItemByIndex", &P::itemAt, "Index"),
                        method("Delete", &P::remove, "Name, ID"),
                        method("DeleteByIndex", &P::removeAt, "Index"),
                        property("Count", &P::count),
                        method("GetNameAndID", &P::getKey, "Index, Name, ID"),
                        method("PutFile", &P::putFile, "Name, ID, FileName"),
                        method("GetFile", &P::getFile, "Name, ID, FileName"),
                    });
  return type;
}
