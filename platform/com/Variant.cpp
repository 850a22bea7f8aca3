#include "com/Variant.h"

#include <cmath>
#include <cstring>
#include <limits>

#include "base/Strings.h"
#include "base/Text.h"
#include "com/Decimal.h"
#include "com/Dispatch.h"
#include "com/Record.h"
#include "com/SafeArray.h"
#include "com/WrittenValues.h"

using com::Error;

namespace com {

void fail(HRESULT code, TextId message, std::initializer_list<std::string_view> words) {
  throw Error(code, filled(loadString(message), words));
}
void fail(HRESULT code) {
  throw Error(code);
}

}  // namespace com

namespace {

[[noreturn]] void mismatch() {
  throw Error(DISP_E_TYPEMISMATCH);
}

/// "Invalid use of Null"
constexpr HRESULT nullUsed = com::basicError(94);

template <class Whole>
Whole rounded(const VARIANT& value) {
  const double number = std::nearbyint(value.toDouble());
  if (number < double(std::numeric_limits<Whole>::min()) ||
      number > double(std::numeric_limits<Whole>::max())) {
    throw Error(DISP_E_OVERFLOW);
  }
  return static_cast<Whole>(number);
}

VARIANT bytesIn(std::u16string_view text) {
  const auto size = std::uint32_t(text.size() * sizeof(char16_t));
  VARIANT made(SAFEARRAY(com::ArrayContent(VT_UI1, {{0, size}})));
  if (!text.empty()) std::memcpy(made.ownArray().packed.data(), text.data(), text.size() * 2);
  return made;
}

std::u16string textIn(const com::ArrayContent& bytes) {
  std::u16string text((bytes.packed.size() + 1) / 2, u'\0');
  if (!text.empty()) std::memcpy(text.data(), bytes.packed.data(), bytes.packed.size());
  return text;
}

}  // namespace

VARIANT::VARIANT(std::string_view text) : VARIANT(BSTR(toUtf16(text))) {}

VARIANT::VARIANT(SAFEARRAY array)
    : type_(VARTYPE(VT_ARRAY | array.elementType())), isShared_(true) {
  content_.array = array.shared_.release();
}

VARIANT::VARIANT(com::Record record) : type_(VT_RECORD), isShared_(true) {
  content_.record = record.shared_.release();
}

VARIANT::VARIANT(const com::Decimal& number) : type_(VT_DECIMAL), isShared_(true) {
  content_.decimal = com::Shared<com::Decimal>(number).release();
}

void VARIANT::addReference() const {
  if (content_.all == 0) return;
  if (type_ == VT_BSTR)
    BSTR::Shared::addReference(content_.text);
  else if (type_ & VT_ARRAY)
    com::Shared<com::ArrayContent>::addReference(content_.array);
  else if (type_ == VT_RECORD)
    com::Shared<com::RecordContent>::addReference(content_.record);
  else if (type_ == VT_DECIMAL)
    com::Shared<com::Decimal>::addReference(content_.decimal);
  else if (type_ == VT_DISPATCH)
    content_.object->AddRef();
  else
    content_.unknown->AddRef();
}

namespace {

/// Lists whose items hold the next one end one after the other: inside of each other they would run
/// out of stack.
struct Ending {
  static constexpr int deepest = 100;
  int depth = 0;
  std::vector<VARIANT> later;
};
thread_local Ending ending;

}  // namespace

void VARIANT::letGo() {
  if (content_.all == 0) return;
  if (type_ == VT_BSTR) return BSTR::Shared::letGo(content_.text);
  if (type_ == VT_DECIMAL) return com::Shared<com::Decimal>::letGo(content_.decimal);
  if (ending.depth >= Ending::deepest) {
    VARIANT& kept = ending.later.emplace_back();
    kept.type_ = type_;
    kept.isShared_ = true;
    kept.content_ = content_;
    return;
  }
  ++ending.depth;
  if (type_ & VT_ARRAY)
    com::Shared<com::ArrayContent>::letGo(content_.array);
  else if (type_ == VT_RECORD)
    com::Shared<com::RecordContent>::letGo(content_.record);
  else if (type_ == VT_DISPATCH)
    content_.object->Release();
  else
    content_.unknown->Release();
  --ending.depth;
  while (ending.depth == 0 && !ending.later.empty()) {
    const VARIANT next = std::move(ending.later.back());
    ending.later.pop_back();
  }
}

SAFEARRAY VARIANT::array() const {
  com::Shared<com::ArrayContent>::addReference(content_.array);
  return SAFEARRAY(com::Shared<com::ArrayContent>::adopt(content_.array));
}

com::Record VARIANT::record() const {
  com::Shared<com::RecordContent>::addReference(content_.record);
  return com::Record(com::Shared<com::RecordContent>::adopt(content_.record));
}

namespace {

/// Puts a copy of what others share in its place.
template <class Content>
Content& ownOf(typename com::Shared<Content>::Kept*& kept) {
  if (kept && kept->references.load(std::memory_order_acquire) == 1) return kept->content;
  auto shared = com::Shared<Content>::adopt(kept);
  kept = nullptr;
  struct PutBack {
    typename com::Shared<Content>::Kept*& kept;
    com::Shared<Content>& shared;
    ~PutBack() { kept = shared.release(); }
  } putBack{kept, shared};
  return shared.own();
}

}  // namespace

std::u16string& VARIANT::ownText() {
  return ownOf<std::u16string>(content_.text);
}
com::ArrayContent& VARIANT::ownArray() {
  return ownOf<com::ArrayContent>(content_.array);
}
com::RecordContent& VARIANT::ownRecord() {
  return ownOf<com::RecordContent>(content_.record);
}
const com::ArrayContent& VARIANT::arrayContent() const {
  return content_.array->content;
}
const com::RecordContent& VARIANT::recordContent() const {
  return content_.record->content;
}

double VARIANT::toDouble() const {
  switch (type_) {
    case VT_EMPTY:
      return 0;
    case VT_I1:
      return content_.i1;
    case VT_UI1:
      return content_.ui1;
    case VT_I2:
      return content_.i2;
    case VT_UI2:
      return content_.ui2;
    case VT_I4:
      return content_.i4;
    case VT_UI4:
      return content_.ui4;
    case VT_I8:
      return double(content_.all);
    case VT_DECIMAL:
      return content_.decimal->content.toDouble();
    case VT_R4:
      return content_.r4;
    case VT_R8:
      return content_.r8;
    case VT_BOOL:
      return content_.truth ? -1 : 0;
    case VT_CY:
      return double(content_.money.tenThousandths) / 10000;
    case VT_DATE:
      return content_.date.days;
    case VT_BSTR:
      if (const auto number = com::readNumber(toUtf8(text()))) return *number;
      mismatch();
    case VT_DISPATCH:
      return com::defaultOf(*this).toDouble();
    case VT_NULL:
      throw Error(nullUsed);
    default:
      mismatch();
  }
}

std::int32_t VARIANT::toInteger() const {
  return type_ == VT_I4 ? content_.i4 : rounded<std::int32_t>(*this);
}

std::int64_t VARIANT::toLongLong() const {
  const bool isWhole = type_ == VT_I2 || type_ == VT_I4 || (type_ >= VT_I1 && type_ <= VT_I8);
  if (isWhole) return whole();
  if (type_ == VT_BSTR || type_ == VT_DECIMAL) {
    const com::Decimal number = toDecimal().rounded(0);
    const auto size = std::uint64_t(number.digits);
    if (number.digits > std::uint64_t(INT64_MAX) + number.isNegative) throw Error(DISP_E_OVERFLOW);
    return std::int64_t(number.isNegative ? 0 - size : size);
  }
  const double number = std::nearbyint(toDouble());
  if (!(number >= -0x1p63 && number < 0x1p63)) throw Error(DISP_E_OVERFLOW);
  return std::int64_t(number);
}

bool VARIANT::toBool() const {
  if (type_ == VT_BOOL) return content_.truth;
  if (type_ == VT_DISPATCH) return com::defaultOf(*this).toBool();
  if (type_ == VT_BSTR) {
    const std::string written = toUtf8(text());
    if (equalsIgnoringCase(written, "true")) return true;
    if (equalsIgnoringCase(written, "false")) return false;
  }
  return toDouble() != 0;
}

std::string VARIANT::toText() const {
  switch (type_) {
    case VT_EMPTY:
      return {};
    case VT_BSTR:
      return toUtf8(text());
    case VT_BOOL:
      return content_.truth ? "True" : "False";
    case VT_R4:
      return com::written(content_.r4, com::digitsOfSingle);
    case VT_R8:
      return com::written(content_.r8);
    case VT_CY:
      return com::written(content_.money);
    case VT_DECIMAL:
      return com::written(content_.decimal->content);
    case VT_DATE:
      return com::written(content_.date);
    case VT_DISPATCH:
      return com::defaultOf(*this).toText();
    case VT_NULL:
      throw Error(nullUsed);
    default:
      if (isNumber()) return std::to_string(whole());
      if (type_ == com::bytesType) return toUtf8(textIn(arrayContent()));
      mismatch();
  }
}

BSTR VARIANT::toBstr() const {
  if (type_ == com::bytesType) return textIn(arrayContent());
  if (type_ != VT_BSTR) return toUtf16(toText());
  if (!content_.text) return {};
  addReference();
  return BSTR(BSTR::Shared::adopt(content_.text));
}

com::Date VARIANT::toDate() const {
  if (type_ == VT_BSTR) {
    if (const auto read = com::readDate(toUtf8(text()))) return *read;
  }
  const com::Date date{toDouble()};
  if (!com::isWithinCalendar(date.days)) throw Error(DISP_E_OVERFLOW);
  return date;
}

com::Currency VARIANT::toCurrency() const {
  if (type_ == VT_CY) return content_.money;
  if (type_ == VT_BSTR) {
    if (const auto read = com::readCurrency(toUtf8(text()))) return *read;
  }
  const double amount = std::nearbyint(toDouble() * 10000);
  if (!(std::abs(amount) < 0x1p63)) throw Error(DISP_E_OVERFLOW);
  return com::Currency{static_cast<std::int64_t>(amount)};
}

com::Decimal VARIANT::toDecimal() const {
  if (type_ == VT_DECIMAL) return content_.decimal->content;
  if (type_ == VT_CY) return {content_.money.tenThousandths, 4};
  if (type_ == VT_I8) return {content_.all};
  if (type_ == VT_BSTR) {
    if (const auto read = com::readDecimal(toUtf8(text()))) return *read;
  }
  return com::Decimal(toDouble());
}

ComPtr<IDispatch> VARIANT::toObject(const com::Class* wanted) const {
  if (type_ != VT_DISPATCH) mismatch();
  if (content_.object && wanted && &content_.object->GetTypeInfo() != wanted) mismatch();
  return ComPtr<IDispatch>(content_.object);
}

ComPtr<IUnknown> VARIANT::toUnknown() const {
  if (type_ == VT_UNKNOWN) return ComPtr<IUnknown>(content_.unknown);
  return toObject();
}

VARIANT VARIANT::to(VARTYPE type) const {
  if (type == type_ || type == VT_VARIANT) return *this;
  if (type == com::bytesType && type_ == VT_BSTR) return bytesIn(text());
  switch (type) {
    case VT_EMPTY:
      return {};
    case VT_NULL:
      return com::Null();
    case VT_I1:
      return rounded<std::int8_t>(*this);
    case VT_UI1:
      return type_ == VT_BOOL ? std::uint8_t(content_.truth ? 255 : 0)
                              : rounded<std::uint8_t>(*this);
    case VT_I2:
      // "&HF060" is written as the bits of one.
      if (type_ == VT_BSTR && text().starts_with(u'&')) {
        const std::int32_t bits = toInteger();
        if (bits > INT16_MAX && bits <= UINT16_MAX) return std::int16_t(bits);
      }
      return rounded<std::int16_t>(*this);
    case VT_UI2:
      return rounded<std::uint16_t>(*this);
    case VT_I4:
      return toInteger();
    case VT_UI4:
      return rounded<std::uint32_t>(*this);
    case VT_I8:
      return toLongLong();
    case VT_DECIMAL:
      return toDecimal();
    case VT_R4: {
      const auto number = static_cast<float>(toDouble());
      return std::isfinite(number) ? number : throw Error(DISP_E_OVERFLOW);
    }
    case VT_R8:
      return toDouble();
    case VT_CY:
      return toCurrency();
    case VT_DATE:
      return toDate();
    case VT_BSTR:
      return toBstr();
    case VT_BOOL:
      return toBool();
    case VT_DISPATCH:
      return toObject();
    case VT_UNKNOWN:
      return toUnknown();
    default:
      mismatch();
  }
}
