// What the operators of Basic do with two values.
#pragma once

#include <cstdint>

#include "com/Variant.h"

namespace macros {

enum class Operator : std::uint8_t {
  add,
  subtract,
  multiply,
  divide,
  divideWhole,
  modulo,
  power,
  join,
  equal,
  notEqual,
  less,
  lessOrEqual,
  greater,
  greaterOrEqual,
  like,
  is,
  bothAnd,
  eitherOr,
  exclusiveOr,
  equivalent,
  implies,
  // with one operand
  negate,
  invert,
};

/// How the operands were declared, for that changes what an operator does.
struct Declared {
  enum : std::uint8_t {
    /// Values of Variants grow into larger types; others overflow.
    leftVariant = 1,
    rightVariant = 2,
    /// Option Compare Text
    comparesText = 4,
  };
};

VARIANT operate(Operator operation, const VARIANT& left, const VARIANT& right,
                std::uint8_t declared);
VARIANT operate(Operator operation, const VARIANT& operand, std::uint8_t declared);

/// Adds to a text; one that would fill the memory throws.
void append(std::u16string& text, std::u16string_view more);
/// Below 0, 0 or above 0. Without regard to case when `asText`.
int compareTexts(std::u16string_view left, std::u16string_view right, bool asText);
bool isLike(std::u16string_view text, std::u16string_view pattern, bool asText);

/// The type of the result where the types of both operands are known; VT_VARIANT where it depends
/// on the values.
VARTYPE resultOf(Operator operation, VARTYPE left, VARTYPE right);

}  // namespace macros
