// How a class offers plain member functions to macros: one row each. The row gives names and
// defaults; types, units, outputs and conversions are read from the function.
//
//   class coVGShape : public NodeBound {
//    public:
//     static const com::Class& type();
//     com::X positionX() const;
//     void setPositionX(com::X x);                                // in the drawing's own units
//     void move(com::Width dx, com::Height dy);
//     void getSize(com::Width& width, com::Height& height) const; // gives back
//     void setSize(com::Width width, std::optional<com::Height> height);
//   };
//
//   const com::Class& coVGShape::type() {
//     using S = coVGShape;
//     static const com::Class type("Shape", {
//         com::property("PositionX", &S::positionX, &S::setPositionX),
//         com::method("Move", &S::move, "OffsetX, OffsetY=0"),
//         com::method("GetSize", &S::getSize, "Width, Height"),
//         com::method("SetSize", &S::setSize, "Width, Height"),
//         com::method("Delete", &S::remove),
//     });
//     return type;
//   }
//
// A collection marks its Item as com::isDefault and has a property "_NewEnum" that gives
// com::itemsOf. An enumeration E is told by a function `const com::Enumeration* enumerationOf(E)`
// beside it. Failures are thrown: com::fail. Other types than those of Crossing.h can be added
// there.
#pragma once

#include <bit>
#include <utility>

#include "com/Crossing.h"
#include "com/Dispatch.h"

namespace com {

/// Calls a function of one form. It is made once for each form, not for each function.
template <class Result, class Pointer, class Places, class... Parameters>
struct Caller;

template <class Result, class Pointer, std::size_t... place, class... Parameters>
struct Caller<Result, Pointer, std::index_sequence<place...>, Parameters...> {
  static VARIANT call(IDispatch& self, const AnyFunction& function,
                      [[maybe_unused]] VARIANT* const* given) {
    return with(self, std::bit_cast<Pointer>(function),
                Crossing<Parameters>::from(self, *given[place])...);
  }

  static_assert(sizeof...(place) < mostParameters);
  static constexpr const TypeInfo* types[] = {&Crossing<Parameters>::info..., nullptr};
  static constexpr Signature signature{call, &Crossing<Result>::info, {types, sizeof...(place)}};

 private:
  template <class Parameter>
  using Passed = std::conditional_t<std::is_reference_v<Parameter>, Parameter, Parameter&&>;

  static VARIANT with(IDispatch& self, Pointer function,
                      typename Crossing<Parameters>::Held... held) {
    VARIANT result;
    if constexpr (std::is_void_v<Result>) {
      (self.*function)(static_cast<Passed<Parameters>>(held)...);
    } else {
      result =
          Crossing<Result>::to(self, (self.*function)(static_cast<Passed<Parameters>>(held)...));
    }
    (giveBack<Parameters>(self, held), ...);
    return result;
  }

  template <class Parameter>
  static void giveBack([[maybe_unused]] IDispatch& self, [[maybe_unused]] auto& held) {
    if constexpr (Crossing<Parameter>::info.givesBack) Crossing<Parameter>::giveBack(self, held);
  }
};

/// What a row is given: any member function of the class.
struct AnyMember : Function {
  AnyMember() = default;
  template <class Result, class Type, class... Parameters>
  AnyMember(Result (Type::*function)(Parameters...)) {
    keep<Result, Result (IDispatch::*)(Parameters...), Parameters...>(function);
  }
  template <class Result, class Type, class... Parameters>
  AnyMember(Result (Type::*function)(Parameters...) const) {
    keep<Result, Result (IDispatch::*)(Parameters...) const, Parameters...>(function);
  }

 private:
  /// As a member of IDispatch, so that the caller knows no class.
  template <class Result, class OfObject, class... Parameters>
  void keep(auto function) {
    using Places = std::index_sequence_for<Parameters...>;
    signature = &Caller<Result, OfObject, Places, Parameters...>::signature;
    pointer = std::bit_cast<AnyFunction>(static_cast<OfObject>(function));
  }
};

/// A mark beside those of com::Mark: what macros set here is meant to last, as in a dialog of the
/// user, also if they fail afterwards. All else that they set is a step, or lent to them (Turn.h).
constexpr unsigned lasts = 1u << 8;

struct Row {
  const char* name;
  bool isMethod;
  AnyMember get;
  AnyMember put;
  const char* parameters;
  unsigned marks;
};

/// `parameters` is such as "Angle, Copies=0, Axes=kvtFlipBothWays".
inline Row method(const char* name, AnyMember function, const char* parameters = "",
                  unsigned marks = 0) {
  return {name, true, function, {}, parameters, marks};
}
inline Row property(const char* name, AnyMember get, const char* parameters = "",
                    unsigned marks = 0) {
  return {name, false, get, {}, parameters, marks};
}
/// The setter takes the getter's parameters, then the value.
inline Row property(const char* name, AnyMember get, AnyMember put, const char* parameters = "",
                    unsigned marks = 0) {
  return {name, false, get, put, parameters, marks};
}

/// For "_NewEnum": what `make` gives for each of a range.
template <class Range, class Make>
ComPtr<Items> itemsOf(Range&& range, Make make) {
  std::vector<VARIANT> items;
  if constexpr (requires { range.size(); }) items.reserve(range.size());
  for (auto&& each : range) items.push_back(VARIANT(make(each)));
  return makeCom<Items>(std::move(items));
}

/// The same of a collection that counts its items from 1.
template <class Collection>
ComPtr<Items> itemsOf(const Collection& collection) {
  std::vector<VARIANT> items;
  for (int i = 1, all = collection.count(); i <= all; ++i)
    items.push_back(VARIANT(collection.item(i)));
  return makeCom<Items>(std::move(items));
}

}  // namespace com
