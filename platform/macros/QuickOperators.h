// The operators for the numbers that macros have most of the time.
#pragma once

#include <cmath>

#include "macros/Operators.h"

namespace macros {

inline bool isQuickWhole(const VARIANT& value) {
  return value.type() == VT_I4 || value.type() == VT_I2;
}

inline bool quickRelation(Operator operation, auto left, auto right, VARIANT& result) {
  switch (operation) {
    case Operator::equal:
      result.set(left == right);
      return true;
    case Operator::notEqual:
      result.set(left != right);
      return true;
    case Operator::less:
      result.set(left < right);
      return true;
    case Operator::lessOrEqual:
      result.set(left <= right);
      return true;
    case Operator::greater:
      result.set(left > right);
      return true;
    case Operator::greaterOrEqual:
      result.set(left >= right);
      return true;
    default:
      return false;
  }
}

/// False where operate() has to look closer: other types, errors, numbers that grow.
inline bool operateQuickly(Operator operation, const VARIANT& left, const VARIANT& right,
                           VARIANT& result) {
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
      number = a % b;
    else
      return quickRelation(operation, a, b, result);
    const bool isShort = left.type() == VT_I2 && right.type() == VT_I2;
    if (isShort && number == std::int16_t(number))
      result.set(std::int16_t(number));
    else if (!isShort && number == std::int32_t(number))
      result.set(std::int32_t(number));
    else
      return false;
    return true;
  }
  const bool isLeftReal = left.type() == VT_R8, isRightReal = right.type() == VT_R8;
  if (!(isLeftReal || isRightReal) || !(isLeftReal || isQuickWhole(left)) ||
      !(isRightReal || isQuickWhole(right))) {
    return false;
  }
  const double a = isLeftReal ? left.as<double>() : double(left.whole());
  const double b = isRightReal ? right.as<double>() : double(right.whole());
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
    return quickRelation(operation, a, b, result);
  if (!std::isfinite(number)) return false;
  result.set(number);
  return true;
}

}  // namespace macros
