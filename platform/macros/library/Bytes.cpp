/*
 * Turns values into bytes and back. Writer goes through a value by its type and appends to one
 * string; readInto expects the same layout and learns from the type of the value it is given what
 * comes next. Variants carry their type in front, while the fields of a record follow the initial
 * values in its declaration. hasLengths says whether a text has its length before it; inside
 * records and variants it is switched on. Both directions must change together, or what was
 * written can't be read again.
 */
#include "macros/library/Bytes.h"

#include <cstring>

#include "base/Text.h"
#include "com/Decimal.h"
#include "com/Record.h"
#include "com/SafeArray.h"
#include "com/WrittenValues.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

constexpr HRESULT badRecordLength = com::basicError(59), pastEnd = com::basicError(62);

/// In a number of bytes, filled up with blanks. Where letters need more than one they get one each,
/// or else are cut, but through no letter.
std::string fitted(const BSTR& letters, std::size_t size) {
  std::string text = toUtf8(letters);
  // Blanks at the end don't count as too long. The form with one byte for each letter is used only
  // if it reads back as the same text.
  if (text.find_last_not_of(' ') + 1 > size) {
    const std::string single = singleBytes(letters);
    if (readableText(single) == text) return single;
  }
  // Steps back to the start of a letter: of two letters with two bytes each, cut to 3, byte 3 is
  // in the middle of the second one, so the end moves to 2 and a blank fills the third byte.
  std::size_t end = std::min(text.size(), size);
  while (end > 0 && end < text.size() && (text[end] & 0xC0) == 0x80) --end;
  text.resize(end);
  text.resize(size, ' ');
  return text;
}

/// Of a field that is declared "String * n": it takes as many bytes, whatever its letters need.
std::size_t fixedSize(const VARIANT& initial) {
  // 0 means that the field is no fixed text, which lets callers test and take the size in one
  // step.
  return initial.type() == VT_BSTR ? initial.text().size() : 0;
}

/// An array that is declared without its size has that before its elements.
bool isDynamic(const VARIANT& initial) {
  return initial.isArray() && initial.arrayContent().bounds.empty();
}

class Writer {
 public:
  explicit Writer(bool hasLengths) : hasLengths_(hasLengths) {}

  void add(const VARIANT& value) {
    switch (value.type()) {
      case VT_BOOL:
        return raw(std::int16_t(value.as<bool>() ? -1 : 0));
      case VT_UI1:
        return raw(value.as<std::uint8_t>());
      case VT_I2:
        return raw(value.as<std::int16_t>());
      case VT_I4:
        return raw(value.as<std::int32_t>());
      case VT_I8:
        return raw(value.as<std::int64_t>());
      case VT_R4:
        return raw(value.as<float>());
      case VT_R8:
        return raw(value.as<double>());
      case VT_CY:
        return raw(value.as<com::Currency>().tenThousandths);
      case VT_DATE:
        return raw(value.as<com::Date>().days);
      case VT_DECIMAL: {
        const com::Decimal number = value.toDecimal();
        // 14 bytes in all: places, sign, the upper 32 bits of the digits and then the lower 64.
        raw(std::uint8_t(number.places));
        raw(std::uint8_t(number.isNegative ? 0x80 : 0));
        raw(std::uint32_t(number.digits >> 64));
        return raw(std::uint64_t(number.digits));
      }
      case VT_BSTR: {
        const std::string bytes = toUtf8(value.text());
        // The length is written in 16 bits, so 65535 bytes is the most it can tell.
        if (hasLengths_ && bytes.size() > UINT16_MAX) throw com::Error(badRecordLength);
        if (hasLengths_) raw(std::uint16_t(bytes.size()));
        text_ += bytes;
        return;
      }
      case VT_RECORD:
        return addRecord(value.recordContent());
      default:
        if (!value.isArray()) com::fail(DISP_E_TYPEMISMATCH);
        const com::ArrayContent& array = value.arrayContent();
        // Elements follow each other without bounds; where those are needed, addVariant or
        // addRecord has written them before.
        for (std::size_t i = 0; i < array.size(); ++i)
          array.elementType == VT_VARIANT ? addVariant(array.at(i), true) : add(array.at(i));
    }
  }

  void addVariant(const VARIANT& value, bool isElement = false) {
    if (value.type() == VT_RECORD || (value.isArray() && isElement)) com::fail(DISP_E_TYPEMISMATCH);
    raw(std::uint16_t(value.type()));
    if (value.isArray()) addBounds(value);
    // For these two the type says everything, and add would refuse them.
    if (value.type() == VT_EMPTY || value.type() == VT_NULL) return;
    if (value.type() == VT_ERROR) return raw(value.as<com::ErrorValue>().code);
    // Whoever reads a variant can't know the length of its text beforehand, so it is always
    // written here. The setting of the caller comes back afterwards.
    const bool hadLengths = std::exchange(hasLengths_, true);
    add(value);
    hasLengths_ = hadLengths;
  }

  std::string take() { return std::move(text_); }

 private:
  void raw(auto number) {
    // The type of the argument decides how many bytes are written, hence the casts at the calls.
    // They are in the machine's own order.
    char bytes[sizeof number];
    std::memcpy(bytes, &number, sizeof number);
    text_.append(bytes, sizeof number);
  }
  void addBounds(const VARIANT& array) {
    const std::vector<com::ArrayBound>& bounds = array.arrayContent().bounds;
    raw(std::uint16_t(bounds.size()));
    for (const com::ArrayBound& bound : bounds) raw(bound);
  }
  void addRecord(const com::RecordContent& record) {
    const bool hadLengths = std::exchange(hasLengths_, true);
    for (std::size_t i = 0; i < record.fields.size(); ++i) {
      // The initial value tells how the field was declared. A field may hold a number, but if its
      // initial value is empty it is a variant and needs its type in front.
      const VARIANT &initial = record.type->initial[i], &field = record.fields[i];
      if (const std::size_t size = fixedSize(initial)) {
        text_ += fitted(field.text(), size);
        continue;
      }
      if (isDynamic(initial)) addBounds(field);
      initial.type() == VT_EMPTY ? addVariant(field) : add(field);
    }
    hasLengths_ = hadLengths;
  }

  bool hasLengths_;
  std::string text_;
};

template <class Number>
Number rawFrom(ByteSource& source) {
  std::string bytes = source.read(sizeof(Number));
  // If the source gives fewer bytes, zeros fill the rest, so memcpy doesn't read past the string.
  bytes.resize(sizeof(Number));
  Number number;
  std::memcpy(&number, bytes.data(), sizeof number);
  return number;
}

/// No more than the source can hold.
std::vector<com::ArrayBound> boundsFrom(ByteSource& source) {
  std::vector<com::ArrayBound> bounds(rawFrom<std::uint16_t>(source));
  std::uint64_t count = 1;
  for (com::ArrayBound& bound : bounds) {
    bound = rawFrom<com::ArrayBound>(source);
    count *= bound.count;
    // Checked at each bound, before an array of that size is made: with 100 bytes left, bounds of
    // 10 and 20 ask for 200 elements and fail.
    if (count > source.left()) throw com::Error(pastEnd);
  }
  return bounds;
}

VARIANT variantFrom(ByteSource& source, bool isElement) {
  const auto type = VARTYPE(rawFrom<std::uint16_t>(source));
  if (type == VT_NULL) return com::Null();
  if (type == VT_ERROR) return com::ErrorValue{rawFrom<HRESULT>(source)};
  const auto plain = VARTYPE(type & ~VT_ARRAY);
  // Makes a value of the stored type, since readInto chooses by the type that it finds.
  VARIANT value = plain == VT_VARIANT || plain == VT_EMPTY ? VARIANT() : VARIANT().to(plain);
  if (type & VT_ARRAY) {
    if (isElement) com::fail(DISP_E_TYPEMISMATCH);
    value = SAFEARRAY(boundsFrom(source), plain);
  }
  // An empty value has no bytes after its type, and readInto would reject it.
  if (type != VT_EMPTY) readInto(value, source, true);
  return value;
}

void readRecord(VARIANT& value, ByteSource& source) {
  com::RecordContent& record = value.ownRecord();
  for (std::size_t i = 0; i < record.fields.size(); ++i) {
    const VARIANT& initial = record.type->initial[i];
    VARIANT& field = record.fields[i];
    if (const std::size_t size = fixedSize(initial)) {
      std::u16string text = toUtf16(readableText(source.read(size)));
      // Letters with several bytes leave fewer letters than bytes: "é" in a field of 4 is stored
      // with two blanks and reads as three letters, so one blank is added.
      text.resize(size, u' ');
      field = VARIANT(std::move(text));
    } else if (initial.type() == VT_EMPTY) {
      field = variantFrom(source, false);
    } else {
      if (isDynamic(initial)) {
        const com::ArrayContent& like = initial.arrayContent();
        // The bounds come from the source, but the type of the elements and their initial value
        // from the declaration.
        field = SAFEARRAY(com::ArrayContent(like.elementType, boundsFrom(source), like.initial));
      }
      readInto(field, source, true);
    }
  }
}

}  // namespace

std::string BytesInMemory::read(std::size_t count) {
  std::string bytes = bytes_.substr(at_, count);
  // Moves on only by what was really there, so at the end each read gives an empty string.
  at_ += bytes.size();
  return bytes;
}

std::string bytesOf(const VARIANT& value, bool hasLengths) {
  Writer writer(hasLengths);
  writer.add(value);
  return writer.take();
}

std::string bytesOfVariant(const VARIANT& value, bool hasLengths) {
  Writer writer(hasLengths);
  writer.addVariant(value);
  return writer.take();
}

void readInto(VARIANT& value, ByteSource& source, bool hasLengths) {
  switch (value.type()) {
    case VT_BOOL:
      value = rawFrom<std::int16_t>(source) != 0;
      return;
    case VT_UI1:
      value = rawFrom<std::uint8_t>(source);
      return;
    case VT_I2:
      value = rawFrom<std::int16_t>(source);
      return;
    case VT_I4:
      value = rawFrom<std::int32_t>(source);
      return;
    case VT_I8:
      value = rawFrom<std::int64_t>(source);
      return;
    case VT_R4:
      value = rawFrom<float>(source);
      return;
    case VT_R8:
      value = rawFrom<double>(source);
      return;
    case VT_CY:
      value = com::Currency{rawFrom<std::int64_t>(source)};
      return;
    case VT_DATE:
      value = VARIANT(rawFrom<double>(source)).toDate();
      return;
    case VT_DECIMAL: {
      com::Decimal number;
      // The stored byte can be as high as 255, more places than a Decimal allows.
      number.places = std::min<int>(rawFrom<std::uint8_t>(source), com::Decimal::mostPlaces);
      number.isNegative = rawFrom<std::uint8_t>(source) != 0;
      // Read in two statements, since within one expression the order of the two reads would not
      // be fixed.
      number.digits = com::Decimal::Digits(rawFrom<std::uint32_t>(source)) << 64;
      number.digits |= rawFrom<std::uint64_t>(source);
      value = number;
      return;
    }
    case VT_BSTR: {
      // Without a length in front, the text that the value already holds says how many letters to
      // read.
      value = VARIANT(readableText(hasLengths ? source.read(rawFrom<std::uint16_t>(source))
                                              : source.readLetters(value.text().size())));
      return;
    }
    case VT_RECORD:
      return readRecord(value, source);
    default:
      if (!value.isArray()) com::fail(DISP_E_TYPEMISMATCH);
      for (std::size_t i = 0; i < value.arrayContent().size(); ++i) {
        // Starts from the present element, because its type, and for texts its size, tell readInto
        // what to read.
        VARIANT element = value.arrayContent().at(i);
        if (value.arrayContent().elementType == VT_VARIANT)
          element = variantFrom(source, true);
        else
          readInto(element, source, hasLengths);
        value.ownArray().set(i, std::move(element));
      }
  }
}

VARIANT readVariant(ByteSource& source) {
  return variantFrom(source, false);
}

std::size_t storedSize(const VARIANT& value) {
  // Measured by writing the value out. Texts inside a record still have their lengths, and these
  // are counted too.
  return bytesOf(value, false).size();
}

}  // namespace macros::library
