// Functions that see a text as bytes, two for each letter: "LenB" and its like.
#include <algorithm>

#include "com/Automation.h"
#include "com/WrittenValues.h"
#include "macros/library/Functions.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

std::string bytesOf(const VARIANT& value) {
  // Whatever isn't a row of bytes becomes a text first: the number 12 is the text "12" and so
  // gives four bytes.
  const VARIANT array = value.type() == com::bytesType ? value : value.toBstr();
  const VARIANT bytes = array.to(com::bytesType);
  const auto& packed = bytes.arrayContent().packed;
  return {reinterpret_cast<const char*>(packed.data()), packed.size()};
}

/// A text, but for half letters, which only a row of bytes can hold.
VARIANT textOrBytes(std::string_view bytes, const VARIANT& from) {
  const VARIANT made = bytesFrom(bytes);
  // The first two bytes of "AB" come back as the text "A", the first three as a row of bytes. A
  // row that was passed in stays a row, whatever its length.
  return from.type() == com::bytesType || bytes.size() % 2 != 0 ? made : made.to(VT_BSTR);
}

std::size_t sizeFrom(std::int32_t count) {
  // Without this, a negative count would turn into a huge unsigned one and take everything.
  if (count < 0) com::fail(E_INVALIDARG);
  return std::size_t(count);
}

class ByteStrings : public Functions<ByteStrings> {
 public:
  ByteStrings() : Functions(type()) {}
  static const com::Class& type() {
    using B = ByteStrings;
    using com::method;
    static const com::Class type("ByteStrings",
                                 {
                                     method("LenB", orNull<&B::size>(), "Expression"),
                                     method("LeftB", &B::left, "String, Length"),
                                     method("RightB", &B::right, "String, Length"),
                                     method("MidB", &B::mid, "String, Start, Length"),
                                     method("InStrB", &B::find, "Arguments"),
                                     method("AscB", &B::first, "String"),
                                     method("ChrB", &B::byte, "CharCode"),
                                 });
    return type;
  }

  std::int32_t size(const VARIANT& value) {
    // A record can't go by way of a text, so its size is that of its stored form.
    return std::int32_t(value.type() == VT_RECORD ? storedSize(value) : bytesOf(value).size());
  }
  VARIANT left(const VARIANT& text, std::int32_t length) {
    // substr shortens a length that is too great. The view points into a temporary, which lives
    // until textOrBytes has returned.
    return textOrBytes(std::string_view(bytesOf(text)).substr(0, sizeFrom(length)), text);
  }
  VARIANT right(const VARIANT& text, std::int32_t length) {
    const std::string bytes = bytesOf(text);
    // Without the minimum, a length of 10 for four bytes would make the difference below wrap
    // around.
    const std::size_t count = std::min(bytes.size(), sizeFrom(length));
    return textOrBytes(std::string_view(bytes).substr(bytes.size() - count), text);
  }
  VARIANT mid(const VARIANT& text, std::int32_t start, std::optional<std::int32_t> length) {
    if (start < 1) com::fail(E_INVALIDARG);
    const std::string bytes = bytesOf(text);
    // Start counts from 1. Past the end this gives an empty result, where substr alone would
    // throw.
    const std::size_t from = std::min(bytes.size(), std::size_t(start) - 1);
    return textOrBytes(
        std::string_view(bytes).substr(from, length ? sizeFrom(*length) : bytes.size()), text);
  }
  /// InStrB([Start, ]String1, String2)
  std::int32_t find(com::Rest given) {
    std::int32_t start = 1;
    // Only a third argument makes the first one a start; once it is removed, the two texts are at
    // 0 and 1 in either case.
    if (given.size() > 2) {
      start = given[0].toInteger();
      given.erase(given.begin());
    }
    if (given.size() < 2) com::fail(DISP_E_PARAMNOTFOUND);
    if (start < 1) com::fail(E_INVALIDARG);
    // "B" in "AB" is found at byte 2, which gives 3. When nothing is found, npos + 1 wraps to 0.
    return std::int32_t(bytesOf(given[0]).find(bytesOf(given[1]), std::size_t(start) - 1) + 1);
  }
  std::int32_t first(const VARIANT& text) {
    const std::string bytes = bytesOf(text);
    if (bytes.empty()) com::fail(E_INVALIDARG);
    // Goes through the unsigned type, or bytes from 128 on would come out negative.
    return std::uint8_t(bytes[0]);
  }
  VARIANT byte(std::int32_t code) {
    if (code < 0 || code > 255) com::fail(E_INVALIDARG);
    // One byte is half a letter, so the result is a row of bytes and not a text.
    return bytesFrom(std::string(1, char(code)));
  }
};

}  // namespace

VARIANT bytesFrom(std::string_view bytes) {
  VARIANT made(SAFEARRAY(com::ArrayContent(VT_UI1, {{0, std::uint32_t(bytes.size())}})));
  auto& packed = made.ownArray().packed;
  std::ranges::copy(std::as_bytes(std::span(bytes)), packed.begin());
  return made;
}

ComPtr<IDispatch> makeByteStrings() {
  return makeCom<ByteStrings>();
}

}  // namespace macros::library
