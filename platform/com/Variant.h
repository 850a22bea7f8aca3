// The value that macros and automation objects pass to each other: sixteen bytes, of one of a few
// types, and converted when another is wanted. Texts, arrays and records are shared by copies.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "com/Bstr.h"
#include "com/Error.h"
#include "com/Unknown.h"

class IDispatch;
class SAFEARRAY;
class VARIANT;

/// What macros are told about a value's type.
enum VARTYPE : std::uint16_t {
  VT_EMPTY = 0,
  VT_NULL = 1,
  VT_I2 = 2,
  VT_I4 = 3,
  VT_R4 = 4,
  VT_R8 = 5,
  VT_CY = 6,
  VT_DATE = 7,
  VT_BSTR = 8,
  VT_DISPATCH = 9,
  VT_ERROR = 10,
  VT_BOOL = 11,
  VT_VARIANT = 12,
  VT_UNKNOWN = 13,
  VT_DECIMAL = 14,
  VT_I1 = 16,
  VT_UI1 = 17,
  VT_UI2 = 18,
  VT_UI4 = 19,
  VT_I8 = 20,
  VT_RECORD = 36,
  VT_ARRAY = 0x2000,  // together with the type of the elements
  VT_BYREF = 0x4000,  // the place of another value, in the frames of running macros
};

namespace com {

class Class;
class Record;
struct ArrayContent;
struct Decimal;
struct RecordContent;

struct Null {
  friend bool operator==(Null, Null) = default;
};

/// An amount of money, exact to the ten-thousandth.
struct Currency {
  std::int64_t tenThousandths = 0;
  friend bool operator==(Currency, Currency) = default;
};

/// Days since 30 December 1899, the time of day as a fraction.
struct Date {
  double days = 0;
  friend bool operator==(Date, Date) = default;
};

/// An HRESULT as a value. DISP_E_PARAMNOTFOUND stands for an argument that was left out.
struct ErrorValue {
  HRESULT code = 0;
  friend bool operator==(ErrorValue, ErrorValue) = default;
};

/// The type that macros are told for a plain C++ type; VT_VARIANT for all others.
template <class Type>
constexpr VARTYPE plainType = VT_VARIANT;
template <>
constexpr inline VARTYPE plainType<Null> = VT_NULL;
template <>
constexpr inline VARTYPE plainType<std::int16_t> = VT_I2;
template <>
constexpr inline VARTYPE plainType<std::int32_t> = VT_I4;
template <>
constexpr inline VARTYPE plainType<std::int64_t> = VT_I8;
template <>
constexpr inline VARTYPE plainType<float> = VT_R4;
template <>
constexpr inline VARTYPE plainType<double> = VT_R8;
template <>
constexpr inline VARTYPE plainType<Currency> = VT_CY;
template <>
constexpr inline VARTYPE plainType<Date> = VT_DATE;
template <>
constexpr inline VARTYPE plainType<ErrorValue> = VT_ERROR;
template <>
constexpr inline VARTYPE plainType<bool> = VT_BOOL;
template <>
constexpr inline VARTYPE plainType<std::int8_t> = VT_I1;
template <>
constexpr inline VARTYPE plainType<std::uint8_t> = VT_UI1;
template <>
constexpr inline VARTYPE plainType<std::uint16_t> = VT_UI2;
template <>
constexpr inline VARTYPE plainType<std::uint32_t> = VT_UI4;

template <class Type>
concept Plain = plainType<Type>
!= VT_VARIANT;

}  // namespace com

class VARIANT {
 public:
  VARIANT() = default;
  /// Exactly the type that is given, so that a number never becomes a truth value by itself.
  template <com::Plain Type>
  VARIANT(Type value) : type_(com::plainType<Type>) {
    put(value);
  }
  VARIANT(BSTR text) : type_(VT_BSTR), isShared_(true) { content_.text = text.shared_.release(); }
  VARIANT(std::u16string text) : VARIANT(BSTR(std::move(text))) {}
  VARIANT(std::string_view text);
  VARIANT(const char* text) : VARIANT(std::string_view(text)) {}
  VARIANT(const std::string& text) : VARIANT(std::string_view(text)) {}
  VARIANT(SAFEARRAY array);
  VARIANT(com::Record record);
  VARIANT(const com::Decimal& number);
  /// An empty pointer is Nothing.
  template <std::derived_from<IDispatch> Type>
  VARIANT(ComPtr<Type> object) : type_(VT_DISPATCH), isShared_(true) {
    content_.object = object.release();
  }
  VARIANT(ComPtr<IUnknown> object) : type_(VT_UNKNOWN), isShared_(true) {
    content_.unknown = object.release();
  }

  VARIANT(const VARIANT& other)
      : type_(other.type_), isShared_(other.isShared_), content_(other.content_) {
    if (isShared_) addReference();
  }
  VARIANT(VARIANT&& other)
  noexcept : type_(other.type_), isShared_(other.isShared_), content_(other.content_) {
    other.forget();
  }
  // What was here goes last: that can run a macro.
  VARIANT& operator=(const VARIANT& other) {
    VARIANT copy(other);
    swap(copy);
    return *this;
  }
  VARIANT& operator=(VARIANT&& other) noexcept {
    VARIANT taken(std::move(other));
    swap(taken);
    return *this;
  }
  ~VARIANT() {
    if (isShared_) letGo();
  }

  /// For an argument that is left out.
  static VARIANT missing() { return com::ErrorValue{DISP_E_PARAMNOTFOUND}; }
  static VARIANT nothing() { return placeholder(VT_DISPATCH); }
  /// The place of a value that outlives this one, and the type that it must keep.
  static VARIANT reference(VARIANT& place, VARTYPE type = VT_VARIANT) {
    VARIANT made = placeholder(VARTYPE(VT_BYREF | type));
    made.content_.place = &place;
    return made;
  }

  VARTYPE type() const { return type_; }
  bool isMissing() const {
    return type_ == VT_ERROR && content_.error.code == DISP_E_PARAMNOTFOUND;
  }
  bool isNumber() const {
    return (type_ >= VT_I2 && type_ <= VT_CY) || (type_ >= VT_I1 && type_ <= VT_I8) ||
           type_ == VT_DECIMAL;
  }
  bool isArray() const { return (type_ & (VT_ARRAY | VT_BYREF)) == VT_ARRAY; }
  bool isReference() const { return type_ & VT_BYREF; }
  bool isObject() const { return type_ == VT_DISPATCH || type_ == VT_UNKNOWN; }

  /// The content itself. The type must be the one asked for.
  template <com::Plain Type>
  const Type& as() const {
    return const_cast<VARIANT*>(this)->in<Type>();
  }
  std::u16string_view text() const {
    return content_.text ? std::u16string_view(content_.text->content) : std::u16string_view();
  }
  IDispatch* object() const { return content_.object; }
  VARIANT& place() const { return *content_.place; }
  SAFEARRAY array() const;
  com::Record record() const;

  /// A whole number of any size, which as<>() of its own type gives too.
  std::int64_t whole() const { return content_.all; }

  /// Takes a number in place of one of the same type: no more than a store.
  template <com::Plain Type>
  void put(Type value) {
    if constexpr (std::is_integral_v<Type>)
      content_.all = value;
    else
      in<Type>() = value;
  }
  /// Lets go of what copies share; a number may stay.
  void release() {
    if (isShared_) *this = VARIANT();
  }
  /// Becomes a number.
  template <com::Plain Type>
  void set(Type value) {
    if (isShared_) {
      *this = VARIANT(value);
    } else {
      type_ = com::plainType<Type>;
      put(value);
    }
  }

  /// These change a text, an array or a record where it stands. No copy of the value sees that.
  std::u16string& ownText();
  com::ArrayContent& ownArray();
  com::RecordContent& ownRecord();
  /// To look at it without a reference of one's own.
  const com::ArrayContent& arrayContent() const;
  const com::RecordContent& recordContent() const;

  /// The value as another type, converted as macros expect: halves are rounded to even numbers,
  /// true is -1, texts are read as numbers, and an object gives its default property. What doesn't
  /// fit throws com::Error.
  bool toBool() const;
  std::int32_t toInteger() const;
  std::int64_t toLongLong() const;
  double toDouble() const;
  BSTR toBstr() const;
  std::string toText() const;
  com::Date toDate() const;
  com::Currency toCurrency() const;
  com::Decimal toDecimal() const;
  /// Null for Nothing. Of the class that is wanted, when one is.
  ComPtr<IDispatch> toObject(const com::Class* wanted = nullptr) const;
  ComPtr<IUnknown> toUnknown() const;
  VARIANT to(VARTYPE type) const;

 private:
  union Content {
    Content() : all(0) {}
    std::int64_t all;
    bool truth;
    std::int8_t i1;
    std::uint8_t ui1;
    std::int16_t i2;
    std::uint16_t ui2;
    std::int32_t i4;
    std::uint32_t ui4;
    float r4;
    double r8;
    com::Null null;
    com::Currency money;
    com::Date date;
    com::ErrorValue error;
    BSTR::Shared::Kept* text;
    com::Shared<com::ArrayContent>::Kept* array;
    com::Shared<com::RecordContent>::Kept* record;
    com::Shared<com::Decimal>::Kept* decimal;
    IDispatch* object;
    IUnknown* unknown;
    VARIANT* place;
  };

  template <class Type>
  Type& in() {
    if constexpr (std::is_same_v<Type, bool>)
      return content_.truth;
    else if constexpr (std::is_same_v<Type, std::int8_t>)
      return content_.i1;
    else if constexpr (std::is_same_v<Type, std::uint8_t>)
      return content_.ui1;
    else if constexpr (std::is_same_v<Type, std::int16_t>)
      return content_.i2;
    else if constexpr (std::is_same_v<Type, std::uint16_t>)
      return content_.ui2;
    else if constexpr (std::is_same_v<Type, std::int32_t>)
      return content_.i4;
    else if constexpr (std::is_same_v<Type, std::uint32_t>)
      return content_.ui4;
    else if constexpr (std::is_same_v<Type, std::int64_t>)
      return content_.all;
    else if constexpr (std::is_same_v<Type, float>)
      return content_.r4;
    else if constexpr (std::is_same_v<Type, double>)
      return content_.r8;
    else if constexpr (std::is_same_v<Type, com::Null>)
      return content_.null;
    else if constexpr (std::is_same_v<Type, com::Currency>)
      return content_.money;
    else if constexpr (std::is_same_v<Type, com::Date>)
      return content_.date;
    else
      return content_.error;
  }

  static VARIANT placeholder(VARTYPE type) {
    VARIANT made;
    made.type_ = type;
    return made;
  }
  void forget() {
    type_ = VT_EMPTY;
    isShared_ = false;
  }
  void swap(VARIANT& other) noexcept {
    std::swap(type_, other.type_);
    std::swap(isShared_, other.isShared_);
    std::swap(content_, other.content_);
  }
  void addReference() const;
  void letGo();

  VARTYPE type_ = VT_EMPTY;
  bool isShared_ = false;
  Content content_;
};
static_assert(sizeof(VARIANT) == 16);
