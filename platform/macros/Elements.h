// Which element of an array the program means.
#pragma once

#include <span>

#include "com/SafeArray.h"

namespace macros {

inline std::int32_t indexOf(const VARIANT& value) {
  if (value.type() == VT_I4 || value.type() == VT_I2) return std::int32_t(value.whole());
  return value.toInteger();
}

inline std::size_t placeIn(const com::ArrayContent& array, const VARIANT* indexes,
                           std::size_t count) {
  if (count == 1) return array.placeOf(indexOf(indexes[0]));
  std::int32_t places[60];
  if (count > std::size(places)) com::ArrayContent::failIndex();
  for (std::size_t i = 0; i < count; ++i) places[i] = indexOf(indexes[i]);
  return array.placeOf(std::span<const std::int32_t>(places, count));
}

inline const com::ArrayContent& arrayIn(const VARIANT& value) {
  if (!value.isArray()) throw com::Error(DISP_E_TYPEMISMATCH);
  return value.arrayContent();
}

}  // namespace macros
