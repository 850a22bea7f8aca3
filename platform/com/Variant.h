// The value that macros and automation objects pass to each other: of one of a few types, and
// converted when another is wanted.
#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "com/Unknown.h"

class IDispatch;
class VARIANT;

/// Macros count their texts in UTF-16 units.
using BSTR = std::u16string;

constexpr HRESULT DISP_E_MEMBERNOTFOUND = static_cast<HRESULT>(0x80020003);
constexpr HRESULT DISP_E_PARAMNOTFOUND = static_cast<HRESULT>(0x80020004);
constexpr HRESULT DISP_E_TYPEMISMATCH = static_cast<HRESULT>(0x80020005);
constexpr HRESULT DISP_E_UNKNOWNNAME = static_cast<HRESULT>(0x80020006);
constexpr HRESULT DISP_E_EXCEPTION = static_cast<HRESULT>(0x80020009);
constexpr HRESULT DISP_E_OVERFLOW = static_cast<HRESULT>(0x8002000A);
constexpr HRESULT DISP_E_BADINDEX = static_cast<HRESULT>(0x8002000B);
constexpr HRESULT DISP_E_BADPARAMCOUNT = static_cast<HRESULT>(0x8002000E);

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
  VT_I1 = 16,
  VT_UI1 = 17,
  VT_UI2 = 18,
  VT_UI4 = 19,
  VT_ARRAY = 0x2000,  // together with the type of the elements
};

namespace com {

/// A failure that macros can catch: thrown by automation objects and by conversions.
class Error : public std::exception {
 public:
  explicit Error(HRESULT code, std::string text = {}, std::string source = {}, int helpContext = 0)
      : code(code), text(std::move(text)), source(std::move(source)), helpContext(helpContext) {}

  const char* what() const noexcept override { return text.c_str(); }

  HRESULT code;
  std::string text;
  std::string source;
  int helpContext;
};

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

}  // namespace com

/// A row or a table of values. Copies are cheap: they share the elements until one is changed.
class SAFEARRAY {
 public:
  struct Bound {
    std::int32_t lowest = 0;
    std::uint32_t count = 0;
  };

  SAFEARRAY() = default;
  explicit SAFEARRAY(std::vector<VARIANT> row, VARTYPE elementType = VT_VARIANT);
  /// All elements empty. Too many to be kept throw.
  SAFEARRAY(std::vector<Bound> bounds, VARTYPE elementType);

  VARTYPE elementType() const { return elementType_; }
  const std::vector<Bound>& bounds() const { return bounds_; }
  /// The first dimension moves fastest.
  const std::vector<VARIANT>& elements() const { return *elements_; }

  /// Indexes outside the bounds throw.
  const VARIANT& at(const std::vector<std::int32_t>& indexes) const;
  void set(const std::vector<std::int32_t>& indexes, VARIANT value);

 private:
  std::size_t place(const std::vector<std::int32_t>& indexes) const;

  VARTYPE elementType_ = VT_VARIANT;
  std::vector<Bound> bounds_;
  std::shared_ptr<std::vector<VARIANT>> elements_ = std::make_shared<std::vector<VARIANT>>();
};

class VARIANT {
 public:
  using Value = std::variant<std::monostate, com::Null, std::int16_t, std::int32_t, float, double,
                             com::Currency, com::Date, BSTR, ComPtr<IDispatch>, com::ErrorValue,
                             bool, ComPtr<IUnknown>, std::int8_t, std::uint8_t, std::uint16_t,
                             std::uint32_t, SAFEARRAY>;

  VARIANT() = default;
  /// Exactly the type that is given, so that a number never becomes a truth value by itself.
  template <class Type>
  requires(!std::is_same_v<Type, VARIANT> &&
           std::is_constructible_v<Value, std::in_place_type_t<Type>, Type>) VARIANT(Type value)
      : value_(std::in_place_type<Type>, std::move(value)) {}
  VARIANT(std::string_view text);
  VARIANT(const char* text) : VARIANT(std::string_view(text)) {}
  VARIANT(const std::string& text) : VARIANT(std::string_view(text)) {}
  /// For an argument that is left out.
  static VARIANT missing() { return com::ErrorValue{DISP_E_PARAMNOTFOUND}; }

  VARTYPE type() const;
  bool isMissing() const;
  bool isNumber() const;

  /// The value, when it is of exactly this type.
  template <class Type>
  const Type* get() const {
    return std::get_if<Type>(&value_);
  }
  const Value& value() const { return value_; }

  /// The value as another type, converted as macros expect: halves are rounded to even numbers,
  /// true is -1, texts are read as numbers, and an object gives its default property. What doesn't
  /// fit throws com::Error.
  bool toBool() const;
  std::int32_t toInteger() const;
  double toDouble() const;
  BSTR toBstr() const;
  std::string toText() const;
  com::Date toDate() const;
  /// An object or nothing; anything else does not fit.
  ComPtr<IUnknown> toObject() const;
  VARIANT to(VARTYPE type) const;

 private:
  Value value_;
};
