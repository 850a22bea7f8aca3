// The operators for the numbers that macros have most of the time.
#pragma once

#include <cmath>

#include "macros/Operators.h"

namespace macros {

inline bool isQuickWhole(const VARIANT& value) {
  return value.type() == VT_I4 || value.type() == VT_I2;
}

inline bool isQuickReal(const VARIANT& value) {
  return value.type() == VT_R8;
}
inline double quickReal(const VARIANT& value) {
  return isQuickReal(value) ? value.as<double>() : double(value.whole());
}

/// False for what is no relation.
inline bool relate(Operator operation, auto left, auto right, bool& holds) {
  switch (operation) {
    case Operator::equal:
      holds = left == right;
      return true;
    case Operator::notEqual:
      holds = left != right;
      return true;
    case Operator::less:
      holds = left < right;
      return true;
    case Operator::lessOrEqual:
      holds = left <= right;
      return true;
    case Operator::greater:
      holds = left > right;
      return true;
    case Operator::greaterOrEqual:
      holds = left >= right;
      return true;
    default:
      return false;
  }
}

/// False where operate() has to look closer.
inline bool relateQuickly(Operator operation, const VARIANT& left, const VARIANT& right,
                          bool& holds) {
  const bool isLeftWhole = isQuickWhole(left), isRightWhole = isQuickWhole(right);
  if (isLeftWhole && isRightWhole) return relate(operation, left.whole(), right.whole(), holds);
  return (isLeftWhole || isQuickReal(left)) && (isRightWhole || isQuickReal(right)) &&
         relate(operation, quickReal(left), quickReal(right), holds);
}

/// False where operate() has to look closer: other types, errors, numbers that grow.
inline bool operateQuickly(Operator operation, const VARIANT& left, const VARIANT& right,
                           VARIANT& result) {
  const auto setRelation = [&](auto a, auto b) {
    bool holds = false;
    if (!relate(operation, a, b, holds)) return false;
    result.set(holds);
    return true;
  };
  if (isQuickWhole(left) && isQuickWhole(right)) {
    const std::int64_t a = left.whole(), b = right.whole();
    std::int64_t number = 0;
    if (operation == Operator::add)
      number = a + b;
    else if (operation == Operator::subtract)
      number = a - b;
    else if (operation == Operator::multiply)
      number = a * b;
    else if (operation == Operator::modulo && b > 0)
      number = std::int32_t(a) % std::int32_t(b);
    else
      return setRelation(a, b);
    const bool isShort = left.type() == VT_I2 && right.type() == VT_I2;
    if (isShort && number == std::int16_t(number))
      result.set(std::int16_t(number));
    else if (!isShort && number == std::int32_t(number))
      result.set(std::int32_t(number));
    else
      return false;
    return true;
  }
  if (!(isQuickReal(left) || isQuickWhole(left)) || !(isQuickReal(right) || isQuickWhole(right)))
    return false;
  const double a = quickReal(left), b = quickReal(right);
  double number = 0;
  if (operation == Operator::add)
    number = a + b;
  else if (operation == Operator::subtract)
    number = a - b;
  else if (operation == Operator::multiply)
    number = a * b;
  else if (operation == Operator::divide && b != 0)
    number = a / b;
  else
    return setRelation(a, b);
  if (!std::isfinite(number)) return false;
  result.set(number);
  return true;
}

}  // namespace macros
