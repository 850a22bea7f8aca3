// What the classes of the library's functions share.
#pragma once

#include "com/Automation.h"

namespace macros::library {

template <class Own>
class Functions : public com::Object {
 protected:
  using Object::Object;

  /// The function, but Null for Null. "Left$" is then an error by its type.
  template <auto function>
  static constexpr auto orNull() {
    return withNull<function>(function);
  }

 private:
  template <auto function, class Result, class First, class... More>
  static constexpr auto withNull(Result (Own::*)(First, More...)) {
    return &Functions::call<function, Result, First, More...>;
  }
  template <auto function, class Result, class First, class... More>
  VARIANT call(const VARIANT& first, More... more) {
    if (first.type() == VT_NULL) return com::Null();
    auto* const own = static_cast<Own*>(this);
    return com::Crossing<Result>::to(
        *this, (own->*function)(com::Crossing<First>::from(*this, first), more...));
  }
};

}  // namespace macros::library
