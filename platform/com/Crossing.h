// How C++ types cross to macros and back.
#pragma once

#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "com/Dispatch.h"
#include "com/SafeArray.h"

namespace com {

/// `Held` is what lives through the call: from() makes it of an argument, to() makes a value of it.
template <class Type>
struct Crossing;

template <class Type, VARTYPE type>
struct PlainCrossing {
  using Held = Type;
  static constexpr TypeInfo info{type};
  static VARIANT to(const IDispatch&, Type value) { return VARIANT(std::move(value)); }
};

template <>
struct Crossing<void> {
  static constexpr TypeInfo info{VT_EMPTY};
};
template <>
struct Crossing<VARIANT> : PlainCrossing<VARIANT, VT_VARIANT> {
  static VARIANT from(const IDispatch&, const VARIANT& value) { return value; }
};
template <>
struct Crossing<bool> : PlainCrossing<bool, VT_BOOL> {
  static bool from(const IDispatch&, const VARIANT& value) { return value.toBool(); }
};
template <>
struct Crossing<double> : PlainCrossing<double, VT_R8> {
  static double from(const IDispatch&, const VARIANT& value) { return value.toDouble(); }
};
template <>
struct Crossing<float> : PlainCrossing<float, VT_R4> {
  static float from(const IDispatch&, const VARIANT& value) { return value.to(VT_R4).as<float>(); }
};
template <>
struct Crossing<std::string> : PlainCrossing<std::string, VT_BSTR> {
  static std::string from(const IDispatch&, const VARIANT& value) { return value.toText(); }
};
template <>
struct Crossing<BSTR> : PlainCrossing<BSTR, VT_BSTR> {
  static BSTR from(const IDispatch&, const VARIANT& value) { return value.toBstr(); }
};
template <>
struct Crossing<Date> : PlainCrossing<Date, VT_DATE> {
  static Date from(const IDispatch&, const VARIANT& value) { return value.toDate(); }
};
template <>
struct Crossing<Currency> : PlainCrossing<Currency, VT_CY> {
  static Currency from(const IDispatch&, const VARIANT& value) { return value.toCurrency(); }
};

/// Macros count in 32 bits.
template <std::integral Number>
struct Crossing<Number> {
  using Held = Number;
  static constexpr TypeInfo info{VT_I4};
  static Number from(const IDispatch&, const VARIANT& value) {
    return within<Number>(value.toInteger());
  }
  static VARIANT to(const IDispatch&, Number value) { return within<std::int32_t>(value); }

 private:
  template <class Wanted>
  static Wanted within(auto value) {
    if (!std::in_range<Wanted>(value)) throw Error(DISP_E_OVERFLOW);
    return static_cast<Wanted>(value);
  }
};

/// A number that macros see exactly as it is, as the results of CInt and its like.
template <Plain Type>
struct Exactly {
  Type value;
};
template <Plain Type>
struct Crossing<Exactly<Type>> {
  using Held = Exactly<Type>;
  static constexpr TypeInfo info{plainType<Type>};
  static VARIANT to(const IDispatch&, Held number) { return number.value; }
};

/// Found where an enumeration tells no names of its own.
constexpr const Enumeration* enumerationOf(...) {
  return nullptr;
}

/// Any number passes: what a member does with unknown ones differs from member to member.
template <class Choice>
requires std::is_enum_v<Choice>
struct Crossing<Choice> {
  using Held = Choice;
  static constexpr TypeInfo info{VT_I4, nullptr, enumerationOf(Choice())};
  static Choice from(const IDispatch&, const VARIANT& value) { return Choice(value.toInteger()); }
  static VARIANT to(const IDispatch&, Choice choice) { return std::int32_t(choice); }
};

/// A place or a length: internal units in C++, those of the document in a macro. Places count from
/// the document's origin.
template <int axis, bool isPlace>
struct Measure {
  std::int32_t internal = 0;
  Measure() = default;
  Measure(std::int32_t internal) : internal(internal) {}
  operator std::int32_t() const { return internal; }
};
using X = Measure<0, true>;
using Y = Measure<1, true>;
using Width = Measure<0, false>;
using Height = Measure<1, false>;

std::int32_t toInternal(const IDispatch& self, const VARIANT& value, int axis, bool isPlace);
double fromInternal(const IDispatch& self, std::int32_t internal, int axis, bool isPlace);

template <int axis, bool isPlace>
struct Crossing<Measure<axis, isPlace>> {
  using Held = Measure<axis, isPlace>;
  static constexpr TypeInfo info{VT_R8};
  static Held from(const IDispatch& self, const VARIANT& value) {
    return toInternal(self, value, axis, isPlace);
  }
  static VARIANT to(const IDispatch& self, Held measure) {
    return fromInternal(self, measure, axis, isPlace);
  }
};

/// Null for Nothing. An object that is given has been found alive.
ComPtr<IDispatch> livingObject(const VARIANT& value, const Class* wanted);

template <class Type>
struct Crossing<ComPtr<Type>> {
  using Held = ComPtr<Type>;
  static constexpr TypeInfo info{VT_DISPATCH, &Type::type};
  static Held from(const IDispatch&, const VARIANT& value) {
    return Held::adopt(static_cast<Type*>(livingObject(value, &Type::type()).release()));
  }
  static VARIANT to(const IDispatch&, Held object) { return VARIANT(std::move(object)); }
};
/// An object of any class.
template <>
struct Crossing<ComPtr<IDispatch>> : PlainCrossing<ComPtr<IDispatch>, VT_DISPATCH> {
  static ComPtr<IDispatch> from(const IDispatch&, const VARIANT& value) {
    return livingObject(value, nullptr);
  }
};

/// An array; one of any element type is converted.
template <class Element>
struct Crossing<std::vector<Element>> {
  using Held = std::vector<Element>;
  static constexpr TypeInfo info{VARTYPE(VT_ARRAY | Crossing<Element>::info.type),
                                 Crossing<Element>::info.objects,
                                 Crossing<Element>::info.constants};
  static Held from(const IDispatch& self, const VARIANT& value) {
    if (!value.isArray()) throw Error(DISP_E_TYPEMISMATCH);
    const ArrayContent& array = value.arrayContent();
    Held elements;
    elements.reserve(array.size());
    for (std::size_t i = 0; i < array.size(); ++i)
      elements.push_back(Crossing<Element>::from(self, array.at(i)));
    return elements;
  }
  static VARIANT to(const IDispatch& self, const Held& elements) {
    std::vector<VARIANT> values;
    values.reserve(elements.size());
    for (const auto& element : elements) values.push_back(Crossing<Element>::to(self, element));
    return SAFEARRAY(std::move(values), Crossing<Element>::info.type);
  }
};

/// As the last parameter: all further arguments.
struct Rest : std::vector<VARIANT> {};

template <>
struct Crossing<Rest> {
  using Held = Rest;
  static constexpr TypeInfo info{
      .type = VARTYPE(VT_ARRAY | VT_VARIANT), .canBeMissing = true, .takesRest = true};
  static Rest from(const IDispatch& self, const VARIANT& value) {
    return {Crossing<std::vector<VARIANT>>::from(self, value)};
  }
};

/// An argument that may be left out, without a default.
template <class Type>
struct Crossing<std::optional<Type>> {
  using Held = std::optional<Type>;
  static constexpr TypeInfo info{Crossing<Type>::info.type, Crossing<Type>::info.objects,
                                 Crossing<Type>::info.constants, true};
  static Held from(const IDispatch& self, const VARIANT& value) {
    return value.isMissing() ? Held() : Crossing<Type>::from(self, value);
  }
};

template <class Type>
struct Crossing<const Type&> : Crossing<Type> {};

/// A reference gives a value back into the caller's variable.
template <class Type>
struct Crossing<Type&> {
  struct Held {
    VARIANT& variable;
    Type value;
    operator Type&() { return value; }
  };
  static constexpr TypeInfo info{Crossing<Type>::info.type, Crossing<Type>::info.objects,
                                 Crossing<Type>::info.constants, true, true};
  static Held from(const IDispatch& self, VARIANT& value) {
    const bool isSet = !value.isMissing() && value.type() != VT_EMPTY;
    return {value, isSet ? Type(Crossing<Type>::from(self, value)) : Type()};
  }
  static void giveBack(const IDispatch& self, Held& held) {
    held.variable = Crossing<Type>::to(self, std::move(held.value));
  }
};

}  // namespace com
