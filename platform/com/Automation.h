// How a class offers its ordinary functions to macros: it names each once, in a table.
//
//   class Grid : public com::Object<Grid> {
//    public:
//     static const com::Class& type() {
//       static const com::Class type = com::Members<Grid>("Grid")
//                                          .property("Visible", &Grid::isVisible,
//                                          &Grid::setVisible) .method("SetSpacing",
//                                          &Grid::setSpacing, {"X", "Y"});
//       return type;
//     }
//     void setSpacing(double x, std::optional<double> y);  // an argument that can be left out
//   };
//
// A parameter that is a reference gives a value back. Failures are thrown as com::Error.
#pragma once

#include <concepts>
#include <initializer_list>
#include <tuple>
#include <type_traits>
#include <utility>

#include "com/Dispatch.h"

namespace com {

/// How a type crosses to macros and back. Others than these can be added.
template <class Type>
struct Crossing;

template <>
struct Crossing<VARIANT> {
  static constexpr VARTYPE type = VT_VARIANT;
  static VARIANT from(const VARIANT& value) { return value; }
  static VARIANT to(VARIANT value) { return value; }
};

template <>
struct Crossing<bool> {
  static constexpr VARTYPE type = VT_BOOL;
  static bool from(const VARIANT& value) { return value.toBool(); }
  static VARIANT to(bool value) { return value; }
};

template <std::integral Number>
struct Crossing<Number> {
  static constexpr VARTYPE type = VT_I4;
  static Number from(const VARIANT& value) { return within<Number>(value.toInteger()); }
  static VARIANT to(Number value) { return within<std::int32_t>(value); }

 private:
  template <class Wanted>
  static Wanted within(auto value) {
    if (!std::in_range<Wanted>(value)) throw Error(DISP_E_OVERFLOW);
    return static_cast<Wanted>(value);
  }
};

template <class Choice>
requires std::is_enum_v<Choice>
struct Crossing<Choice> {
  static constexpr VARTYPE type = VT_I4;
  static Choice from(const VARIANT& value) { return static_cast<Choice>(value.toInteger()); }
  static VARIANT to(Choice value) { return static_cast<std::int32_t>(value); }
};

template <>
struct Crossing<double> {
  static constexpr VARTYPE type = VT_R8;
  static double from(const VARIANT& value) { return value.toDouble(); }
  static VARIANT to(double value) { return value; }
};

template <>
struct Crossing<Date> {
  static constexpr VARTYPE type = VT_DATE;
  static Date from(const VARIANT& value) { return value.toDate(); }
  static VARIANT to(Date value) { return value; }
};

template <>
struct Crossing<std::string> {
  static constexpr VARTYPE type = VT_BSTR;
  static std::string from(const VARIANT& value) { return value.toText(); }
  static VARIANT to(const std::string& value) { return value; }
};

template <>
struct Crossing<BSTR> {
  static constexpr VARTYPE type = VT_BSTR;
  static BSTR from(const VARIANT& value) { return value.toBstr(); }
  static VARIANT to(BSTR value) { return value; }
};

template <class Interface>
struct Crossing<ComPtr<Interface>> {
  static constexpr VARTYPE type = VT_DISPATCH;
  /// "Nothing" is an empty pointer; an object of another kind does not fit.
  static ComPtr<Interface> from(const VARIANT& value) {
    const ComPtr<IUnknown> object = value.toObject();
    ComPtr<Interface> wanted = object.as<Interface>();
    if (object && !wanted) throw Error(DISP_E_TYPEMISMATCH);
    return wanted;
  }
  static VARIANT to(const ComPtr<Interface>& value) {
    if (auto object = value.template as<IDispatch>(); object || !value) return object;
    return ComPtr<IUnknown>(value.template as<IUnknown>());
  }
};

template <class Element>
struct Crossing<std::vector<Element>> {
  static constexpr VARTYPE type = VARTYPE(VT_ARRAY | Crossing<Element>::type);
  static std::vector<Element> from(const VARIANT& value) {
    const auto* array = value.get<SAFEARRAY>();
    if (!array) throw Error(DISP_E_TYPEMISMATCH);
    std::vector<Element> elements;
    elements.reserve(array->elements().size());
    for (const VARIANT& element : array->elements()) {
      elements.push_back(Crossing<Element>::from(element));
    }
    return elements;
  }
  static VARIANT to(const std::vector<Element>& value) {
    std::vector<VARIANT> elements;
    elements.reserve(value.size());
    for (const Element& element : value) elements.push_back(Crossing<Element>::to(element));
    return SAFEARRAY(std::move(elements), Crossing<Element>::type);
  }
};

/// An argument that can be left out.
template <class Type>
struct Crossing<std::optional<Type>> {
  static constexpr VARTYPE type = Crossing<Type>::type;
  static std::optional<Type> from(const VARIANT& value) {
    if (value.isMissing()) return std::nullopt;
    return Crossing<Type>::from(value);
  }
};

namespace automation_detail {

template <class Argument>
using ValueOf = std::remove_cvref_t<Argument>;

template <class Argument>
constexpr bool givesBack =
    std::is_lvalue_reference_v<Argument> && !std::is_const_v<std::remove_reference_t<Argument>>;

template <class Argument>
ValueOf<Argument> taken(const VARIANT& given) {
  // What only gives a value back may come in as anything.
  if (givesBack<Argument> && (given.isMissing() || given.type() == VT_EMPTY)) return {};
  return Crossing<ValueOf<Argument>>::from(given);
}

template <class Argument>
void giveBack(VARIANT& given, ValueOf<Argument>& value) {
  if constexpr (givesBack<Argument>) given = Crossing<ValueOf<Argument>>::to(std::move(value));
}

template <class Argument>
Parameter parameter(const char* name) {
  using Value = ValueOf<Argument>;
  constexpr bool canBeMissing = requires(Value value) {
    value.has_value();
  };
  return {name, Crossing<Value>::type, canBeMissing, givesBack<Argument>};
}

/// What can be told of a member function, and how it is called with values.
template <class Function>
struct Signature;

template <class Owner, class Result, class... Arguments>
struct Signature<Result (Owner::*)(Arguments...)> {
  static constexpr VARTYPE type() {
    if constexpr (std::is_void_v<Result>) {
      return VT_EMPTY;
    } else {
      return Crossing<ValueOf<Result>>::type;
    }
  }

  /// The names stand in the order of the parameters; a value that a property is set to has none.
  static std::vector<Parameter> parameters(std::initializer_list<const char*> names) {
    std::vector<Parameter> list;
    auto name = names.begin();
    ((name != names.end() ? void(list.push_back(parameter<Arguments>(*name++))) : void()), ...);
    return list;
  }

  template <class Type>
  static Member::Function wrapped(auto function) {
    return [function](IDispatch& object, std::span<VARIANT> given) {
      return call(static_cast<Type&>(object), function, given,
                  std::index_sequence_for<Arguments...>());
    };
  }

 private:
  template <std::size_t... place>
  static VARIANT call(auto& self, auto function, [[maybe_unused]] std::span<VARIANT> given,
                      std::index_sequence<place...>) {
    std::tuple<ValueOf<Arguments>...> values{taken<Arguments>(given[place])...};
    VARIANT result;
    if constexpr (std::is_void_v<Result>) {
      (self.*function)(std::get<place>(values)...);
    } else {
      result = Crossing<ValueOf<Result>>::to((self.*function)(std::get<place>(values)...));
    }
    (giveBack<Arguments>(given[place], std::get<place>(values)), ...);
    return result;
  }
};

template <class Owner, class Result, class... Arguments>
struct Signature<Result (Owner::*)(Arguments...) const>
    : Signature<Result (Owner::*)(Arguments...)> {};

}  // namespace automation_detail

/// The table of a class, built member by member. They are numbered from 1 in their order. Every
/// parameter needs its name, but not the value that a property is set to.
template <class Type>
class Members {
 public:
  explicit Members(std::string name) : name_(std::move(name)) {}

  template <class Function>
  Members& method(std::string name, Function function,
                  std::initializer_list<const char*> parameters = {}) {
    add(std::move(name), function, parameters);
    return *this;
  }

  /// A property that can only be read. The items of a collection have a parameter.
  template <class Getter>
  Members& property(std::string name, Getter getter,
                    std::initializer_list<const char*> parameters = {}) {
    add(std::move(name), getter, parameters).isProperty = true;
    return *this;
  }

  template <class Getter, class Setter>
  requires std::is_member_function_pointer_v<Setter> Members& property(
      std::string name, Getter getter, Setter setter,
      std::initializer_list<const char*> parameters = {}) {
    Member& member = add(std::move(name), getter, parameters);
    member.isProperty = true;
    member.put = automation_detail::Signature<Setter>::template wrapped<Type>(setter);
    return *this;
  }

  /// Gives the member added last a number that others know it by. DISPID_VALUE makes it the one
  /// that is meant when the object stands alone.
  Members& id(DISPID id) {
    members_.back().id = id;
    return *this;
  }

  operator Class() const { return Class(name_, members_); }

 private:
  template <class Function>
  Member& add(std::string name, Function function, std::initializer_list<const char*> parameters) {
    using Signature = automation_detail::Signature<Function>;
    Member member;
    member.id = static_cast<DISPID>(members_.size()) + 1;
    member.name = std::move(name);
    member.parameters = Signature::parameters(parameters);
    member.type = Signature::type();
    member.get = Signature::template wrapped<Type>(function);
    return members_.emplace_back(std::move(member));
  }

  std::string name_;
  std::vector<Member> members_;
};

/// An object with the members of Type::type(), and further interfaces for callers in C++.
template <class Type, class... Interfaces>
class Object : public Implements<IDispatch, Interfaces...> {
 public:
  const Class& GetTypeInfo() const override { return Type::type(); }
  VARIANT Invoke(DISPID member, InvokeKind kind, DISPPARAMS& parameters) override {
    return Type::type().invoke(*this, member, kind, parameters);
  }
};

}  // namespace com
