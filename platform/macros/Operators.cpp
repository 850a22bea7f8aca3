/*
 * Computes Basic's operators on VARIANTs, with no state kept between calls. Both forms of
 * operate() first replace places and objects by plain values and settle most cases of Null; what
 * is left goes to arithmetic, whole division, bitwise logic or comparison. Arithmetic ranks the
 * two operand types, and the common rank picks both the way of calculating and the type of the
 * result. resultOf() uses the same ranks to name a result type from the operand types alone, so a
 * change to the ranking affects both. Failures leave as com::Error.
 */
#include "macros/Operators.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "com/CallSite.h"
#include "com/Decimal.h"
#include "com/Dispatch.h"
#include "com/WrittenValues.h"

namespace macros {
namespace {

using com::Error;

constexpr HRESULT divisionByZero = com::basicError(11), invalidCall = com::basicError(5);

/// Objects stand for their default member.
const VARIANT& plain(const VARIANT& value, VARIANT& kept) {
  // The result may refer to the place itself, so nothing is copied here.
  if (value.type() == VT_BYREF) return plain(value.place(), kept);
  if (value.type() != VT_DISPATCH) return value;
  // The default member yields a new value, which lives in the caller's variable; that must outlast
  // the returned reference.
  kept = com::defaultOf(value);
  return kept;
}

/// The types that Basic calculates in, the more precise ones later.
enum class Rank { byte, integer, longInteger, longLong, single, floating, currency, decimal, date };

// Empty and Boolean calculate as Integer and text as Double, so "3" * 2 gives a Double. Null has
// no rank and would raise a type mismatch, which is why callers deal with it first.
Rank rankOf(VARTYPE type) {
  switch (type) {
    case VT_UI1:
      return Rank::byte;
    case VT_EMPTY:
    case VT_BOOL:
    case VT_I2:
    case VT_I1:
      return Rank::integer;
    case VT_I4:
    case VT_UI2:
      return Rank::longInteger;
    case VT_I8:
      return Rank::longLong;
    case VT_R4:
      return Rank::single;
    case VT_CY:
      return Rank::currency;
    case VT_DECIMAL:
      return Rank::decimal;
    case VT_DATE:
      return Rank::date;
    case VT_R8:
    case VT_BSTR:
    // Reaches 4294967295, beyond a Long, whereas a Double holds it exactly.
    case VT_UI4:
      return Rank::floating;
    default:
      throw Error(DISP_E_TYPEMISMATCH);
  }
}

// The larger rank wins, apart from the exceptions below; the order of Rank's entries is therefore
// part of the rules.
Rank commonRank(Operator operation, Rank left, Rank right) {
  const Rank larger = std::max(left, right), smaller = std::min(left, right);
  // A Single has 24 bits of precision and cannot hold every Long: 16777217 would become 16777216.
  // Such pairs move up to Double.
  const bool isExact = smaller == Rank::longInteger || smaller == Rank::longLong;
  // Division leaves the whole numbers: 5 / 2 is the Double 2.5, even for two Integers.
  if (operation == Operator::divide) {
    if (larger == Rank::decimal) return larger;
    const bool isSingle = larger == Rank::single && !isExact;
    return isSingle ? Rank::single : Rank::floating;
  }
  if (larger == Rank::date) {
    if (operation == Operator::add) return Rank::date;
    // A Date less a number of days is a Date; the distance between two Dates, or a number less a
    // Date, is a plain Double.
    if (operation == Operator::subtract)
      return left == Rank::date && right != Rank::date ? Rank::date : Rank::floating;
    return Rank::floating;
  }
  if (larger == Rank::single && isExact) return Rank::floating;
  // Amounts are multiplied by factors, but added exactly.
  if (larger == Rank::currency && operation == Operator::multiply &&
      (smaller == Rank::floating || smaller == Rank::single)) {
    return Rank::floating;
  }
  return larger;
}

/// Of operators that see whole numbers alone.
Rank wholeRank(Rank left, Rank right) {
  // Fractional types are capped at Long here, so a Double operand gives a Long result unless the
  // other one is a LongLong.
  if (left == Rank::longLong || right == Rank::longLong) return Rank::longLong;
  return std::min(std::max(left, right), Rank::longInteger);
}

VARTYPE typeOf(Rank rank) {
  // Indexed by Rank, so both lists must keep the same order.
  constexpr VARTYPE types[] = {VT_UI1, VT_I2, VT_I4,      VT_I8,  VT_R4,
                               VT_R8,  VT_CY, VT_DECIMAL, VT_DATE};
  return types[int(rank)];
}

// Empty when the result does not fit 64 bits. Only add, subtract and multiply may come here:
// commonRank sends division to other ranks, and calculate handles powers before.
std::optional<std::int64_t> whole(Operator operation, std::int64_t a, std::int64_t b) {
  std::int64_t result = 0;
  bool overflows = false;
  if (operation == Operator::add) overflows = __builtin_add_overflow(a, b, &result);
  if (operation == Operator::subtract) overflows = __builtin_sub_overflow(a, b, &result);
  if (operation == Operator::multiply) overflows = __builtin_mul_overflow(a, b, &result);
  return overflows ? std::nullopt : std::optional(result);
}

bool isZero(double number) {
  return number == 0;
}
bool isZero(const com::Decimal& number) {
  return number.digits == 0;
}

/// Of Doubles and of Decimals.
template <class Number>
Number calculated(Operator operation, const Number& a, const Number& b) {
  switch (operation) {
    case Operator::add:
      return a + b;
    case Operator::subtract:
      return a - b;
    case Operator::multiply:
      return a * b;
    default:
      // 0 / 0 is reported as an overflow, 1 / 0 as a division by zero.
      if (isZero(b)) throw Error(isZero(a) ? HRESULT(DISP_E_OVERFLOW) : divisionByZero);
      return a / b;
  }
}

double power(double a, double b) {
  // Both checks come before std::pow, whose infinity or NaN would otherwise end as an overflow in
  // finite(). A negative base needs a whole exponent: (-8) ^ 0.5 is an invalid call.
  if (a == 0 && b < 0) throw Error(divisionByZero);
  if (a < 0 && b != std::trunc(b)) throw Error(invalidCall);
  return std::pow(a, b);
}

VARIANT finite(double result, Rank rank) {
  // Doubles overflow silently to infinity, so the error is raised here, after the calculation.
  if (!std::isfinite(result)) throw Error(DISP_E_OVERFLOW);
  if (rank == Rank::date && !com::isWithinCalendar(result)) throw Error(DISP_E_OVERFLOW);
  if (rank == Rank::date) return com::Date{result};
  // Checked before the conversion, because a value outside the range of float must not be cast.
  if (rank == Rank::single && std::abs(result) > std::numeric_limits<float>::max())
    throw Error(DISP_E_OVERFLOW);
  if (rank == Rank::single) return float(result);
  return result;
}

VARIANT currency(Operator operation, const VARIANT& left, const VARIANT& right) {
  // Amounts are counted in ten thousandths: 1.5 is 15000. Sums and differences of these counts are
  // exact.
  const std::int64_t a = left.toCurrency().tenThousandths, b = right.toCurrency().tenThousandths;
  if (operation != Operator::multiply) {
    if (const auto result = whole(operation, a, b)) return com::Currency{*result};
    throw Error(DISP_E_OVERFLOW);
  }
  // The product carries the scale twice and may need 128 bits. 1.5 * 2.5 is 15000 * 25000 =
  // 375000000, and dividing by 10000 gives 37500, which is 3.75. The 5000 is added with the sign
  // of the product, so halves round away from zero.
  const __int128 product = __int128(a) * b;
  const __int128 result = (product + (product < 0 ? -5000 : 5000)) / 10000;
  if (result > INT64_MAX || result < INT64_MIN) throw Error(DISP_E_OVERFLOW);
  return com::Currency{std::int64_t(result)};
}

VARIANT calculate(Operator operation, const VARIANT& left, const VARIANT& right,
                  std::uint8_t declared) {
  Rank rank = commonRank(operation, rankOf(left.type()), rankOf(right.type()));
  if (operation == Operator::power)
    return finite(power(left.toDouble(), right.toDouble()), Rank::floating);
  if (rank == Rank::currency) return currency(operation, left, right);
  if (rank == Rank::decimal) return calculated(operation, left.toDecimal(), right.toDecimal());
  // Whole numbers are calculated in 64 bits first; the type that must hold the result is checked
  // afterwards.
  if (rank <= Rank::longLong) {
    const auto result = whole(operation, left.toLongLong(), right.toLongLong());
    // A LongLong does not grow into a Double, not even from a Variant.
    if (rank == Rank::longLong) return result ? *result : throw Error(DISP_E_OVERFLOW);
    // One Variant among the operands is enough.
    const bool canGrow = declared & (Declared::leftVariant | Declared::rightVariant);
    // Starts at the common rank and never goes below it: 1 + 1 in Longs stays a Long. The Integers
    // 30000 + 30000 give 60000, which becomes a Long if a Variant is involved and an overflow if
    // not.
    for (; rank <= Rank::longInteger && result; rank = Rank(int(rank) + 1)) {
      if (rank == Rank::byte && *result >= 0 && *result <= UINT8_MAX) return std::uint8_t(*result);
      if (rank == Rank::integer && *result >= INT16_MIN && *result <= INT16_MAX)
        return std::int16_t(*result);
      if (rank == Rank::longInteger && *result >= INT32_MIN && *result <= INT32_MAX)
        return std::int32_t(*result);
      if (!canGrow) throw Error(DISP_E_OVERFLOW);
    }
    // A result past Long, such as 2147483647 + 1 from a Variant, is calculated again as a Double.
    rank = Rank::floating;
  }
  return finite(calculated(operation, left.toDouble(), right.toDouble()), rank);
}

/// "\" and Mod round their operands first.
VARIANT divideWhole(Operator operation, const VARIANT& left, const VARIANT& right) {
  const Rank rank = wholeRank(rankOf(left.type()), rankOf(right.type()));
  const std::int64_t a = left.toLongLong(), b = right.toLongLong();
  constexpr std::int64_t most = std::int64_t(1) << 31;
  if (rank != Rank::longLong && (std::max(a, b) > most || std::min(a, b) < -most))
    throw Error(DISP_E_OVERFLOW);
  if (b == 0) throw Error(divisionByZero);
  // The quotient would be 2^63, which does not fit; in C++ both / and % are undefined for this
  // pair.
  if (b == -1 && a == INT64_MIN) throw Error(DISP_E_OVERFLOW);
  const std::int64_t result = operation == Operator::modulo ? a % b : a / b;
  if (rank == Rank::longLong) return result;
  if (rank == Rank::byte) return std::uint8_t(result);
  if (rank == Rank::integer && result <= INT16_MAX) return std::int16_t(result);
  if (result > INT32_MAX) throw Error(DISP_E_OVERFLOW);
  return std::int32_t(result);
}

/// Bit by bit; Null stays Null where the other operand does not decide.
VARIANT logical(Operator operation, const VARIANT& left, const VARIANT& right) {
  const auto combine = [operation](std::int64_t a, std::int64_t b) {
    switch (operation) {
      case Operator::bothAnd:
        return a & b;
      case Operator::eitherOr:
        return a | b;
      case Operator::exclusiveOr:
        return a ^ b;
      case Operator::equivalent:
        return ~(a ^ b);
      default:
        // Implies, the one operator here for which the order of the operands matters.
        return ~a | b;
    }
  };
  const bool isLeftNull = left.type() == VT_NULL, isRightNull = right.type() == VT_NULL;
  if (isLeftNull || isRightNull) {
    if (isLeftNull && isRightNull) return com::Null();
    const std::int32_t known = isLeftNull ? right.toInteger() : left.toInteger();
    // Tries the unknown operand with all bits clear and then with all bits set, keeping each
    // operand on its side. If both agree, Null has no influence: 0 And Null is 0. 5 And Null gives
    // 0 and 5, so it stays Null.
    const auto with = [&](std::int32_t other) {
      return std::int32_t(isLeftNull ? combine(other, known) : combine(known, other));
    };
    if (with(0) != with(-1)) return com::Null();
    return (isLeftNull ? right : left).type() == VT_BOOL ? VARIANT(with(0) != 0) : VARIANT(with(0));
  }
  if (left.type() == VT_BOOL && right.type() == VT_BOOL) {
    // True must count as -1, with all bits set. As 1, True Imp False would be ~1 | 0 = -2, which
    // is not zero and so would pass for True.
    return combine(left.as<bool>() ? -1 : 0, right.as<bool>() ? -1 : 0) != 0;
  }
  const Rank rank = wholeRank(rankOf(left.type()), rankOf(right.type()));
  if (rank == Rank::longLong) return combine(left.toLongLong(), right.toLongLong());
  const auto result = std::int32_t(combine(left.toInteger(), right.toInteger()));
  // The cast drops the upper bits that the complement sets: 5 Eqv 5 in Bytes is 255.
  if (rank == Rank::byte) return std::uint8_t(result);
  if (rank == Rank::integer) return std::int16_t(result);
  return result;
}

int sign(double left, double right) {
  // Unordered values, that is NaN, come out as equal.
  return left < right ? -1 : left > right;
}

/// Texts and numbers meet by rules that depend on how both were declared.
int compare(const VARIANT& left, const VARIANT& right, std::uint8_t declared) {
  const bool isLeftText = left.type() == VT_BSTR, isRightText = right.type() == VT_BSTR;
  const bool asText = declared & Declared::comparesText;
  if (isLeftText && isRightText) return compareTexts(left.text(), right.text(), asText);
  if (isLeftText || isRightText) {
    // A text against another type has three outcomes, depending on which side is a Variant. With
    // the number alone in a Variant, both compare as texts, so "10" is less than 9. With both in
    // Variants, the text is greater than any number. Otherwise the text is converted, and "10" is
    // greater than 9.
    const bool isTextVariant =
        declared & (isLeftText ? Declared::leftVariant : Declared::rightVariant);
    const bool isOtherVariant =
        declared & (isLeftText ? Declared::rightVariant : Declared::leftVariant);
    const VARIANT& other = isLeftText ? right : left;
    // Empty joins the texts however either side was declared.
    if (other.type() == VT_EMPTY || (isOtherVariant && !isTextVariant)) {
      return compareTexts(left.toBstr(), right.toBstr(), asText);
    }
    if (other.type() == VT_DATE) return sign(left.toDate().days, right.toDate().days);
    if (isOtherVariant && isTextVariant) return isLeftText ? 1 : -1;
  }
  // Amounts are compared as integers, since a Double has only 53 bits for their 64; the same goes
  // for two LongLongs below.
  if (left.type() == VT_CY && right.type() == VT_CY) {
    const std::int64_t a = left.as<com::Currency>().tenThousandths,
                       b = right.as<com::Currency>().tenThousandths;
    return a < b ? -1 : a > b;
  }
  if (left.type() == VT_DECIMAL || right.type() == VT_DECIMAL)
    return com::compare(left.toDecimal(), right.toDecimal());
  if (left.type() == VT_I8 && right.type() == VT_I8)
    return left.whole() < right.whole() ? -1 : left.whole() > right.whole();
  if (left.type() == VT_ERROR && right.type() == VT_ERROR) {
    return left.as<com::ErrorValue>().code - right.as<com::ErrorValue>().code;
  }
  return sign(left.toDouble(), right.toDouble());
}

VARIANT relation(Operator operation, int order) {
  switch (operation) {
    case Operator::equal:
      return order == 0;
    case Operator::notEqual:
      return order != 0;
    case Operator::less:
      return order < 0;
    case Operator::lessOrEqual:
      return order <= 0;
    case Operator::greater:
      return order > 0;
    default:
      return order >= 0;
  }
}

bool isSame(const VARIANT& left, const VARIANT& right) {
  // Anything but two objects is an error, not merely unequal.
  if (!left.isObject() || !right.isObject()) throw Error(com::basicError(424));
  return left.toUnknown() == right.toUnknown();
}

}  // namespace

VARIANT operate(Operator operation, const VARIANT& left, const VARIANT& right,
                std::uint8_t declared) {
  // Must come before plain(), which would replace the objects by their default members.
  if (operation == Operator::is) return isSame(left, right);
  VARIANT keptLeft, keptRight;
  const VARIANT &a = plain(left, keptLeft), &b = plain(right, keptRight);
  const bool isNull = a.type() == VT_NULL || b.type() == VT_NULL;
  switch (operation) {
    case Operator::join: {
      // Joining gives Null only when both sides are Null; a single one counts as an empty text.
      if (a.type() == VT_NULL && b.type() == VT_NULL) return com::Null();
      std::u16string text(a.type() == VT_NULL ? BSTR() : a.toBstr());
      if (b.type() != VT_NULL) append(text, b.toBstr());
      return text;
    }
    case Operator::add:
      if (isNull) return com::Null();
      // Empty leaves a text as it is. Without this, calculate() would rank the text as a number,
      // and "abc" + Empty could not give "abc".
      if (a.type() == VT_BSTR && b.type() == VT_EMPTY) return a;
      // Two texts are joined, so "3" + "4" is "34", while "3" + 4 is calculated as 7.
      if (a.type() == VT_BSTR && b.type() == VT_BSTR)
        return operate(Operator::join, a, b, declared);
      if (a.type() == VT_EMPTY && b.type() == VT_BSTR) return b;
      return calculate(operation, a, b, declared);
    case Operator::subtract:
    case Operator::multiply:
    case Operator::divide:
    case Operator::power:
      return isNull ? VARIANT(com::Null()) : calculate(operation, a, b, declared);
    case Operator::divideWhole:
    case Operator::modulo:
      return isNull ? VARIANT(com::Null()) : divideWhole(operation, a, b);
    case Operator::like:
      if (isNull) return com::Null();
      return isLike(a.toBstr(), b.toBstr(), declared & Declared::comparesText);
    case Operator::bothAnd:
    case Operator::eitherOr:
    case Operator::exclusiveOr:
    case Operator::equivalent:
    case Operator::implies:
      // Null is passed on, because the other operand may decide the result.
      return logical(operation, a, b);
    default:
      return isNull ? VARIANT(com::Null()) : relation(operation, compare(a, b, declared));
  }
}

VARIANT operate(Operator operation, const VARIANT& operand, std::uint8_t declared) {
  VARIANT kept;
  const VARIANT& value = plain(operand, kept);
  if (value.type() == VT_NULL) return com::Null();
  if (operation == Operator::invert) {
    if (value.type() == VT_BOOL) return !value.as<bool>();
    // The complement is formed in int, so the cast brings it back to a Byte: Not 5 is 250.
    if (value.type() == VT_UI1) return std::uint8_t(~value.as<std::uint8_t>());
    // Exclusive or with -1 flips every bit, and an Integer -1 does not widen the result: Not 5 is
    // -6 for an Integer and for a Long.
    return logical(Operator::exclusiveOr, value, std::int16_t(-1));
  }
  if (value.type() == VT_CY) return currency(Operator::subtract, com::Currency(), value);
  if (value.type() == VT_DECIMAL) return -value.toDecimal();
  // Subtracting from zero would give a Double by commonRank, so a Date is negated on its own to
  // stay a Date.
  if (value.type() == VT_DATE) return finite(-value.toDouble(), Rank::date);
  // An Integer zero lets a Byte turn negative: -5 from the Byte 5 is an Integer. Whether -(-32768)
  // becomes a Long or overflows depends on the declared flags.
  const VARIANT zero = std::int16_t(0);
  return calculate(Operator::subtract, zero, value, declared);
}

VARTYPE resultOf(Operator operation, VARTYPE left, VARTYPE right) {
  const auto isKnown = [](VARTYPE type) {
    return type == VT_UI1 || type == VT_I2 || type == VT_I4 || type == VT_R4 || type == VT_R8 ||
           type == VT_CY || type == VT_DATE || type == VT_BOOL || type == VT_BSTR || type == VT_I8;
  };
  // Comes before the check of types, since Is gives a Boolean or throws whatever the operands are.
  if (operation == Operator::is) return VT_BOOL;
  // Null and Empty are not among the known types, so the cases below need not allow for them.
  if (!isKnown(left) || !isKnown(right)) return VT_VARIANT;
  switch (operation) {
    case Operator::join:
      return VT_BSTR;
    case Operator::add:
      if (left == VT_BSTR && right == VT_BSTR) return VT_BSTR;
      // Text with a number is calculated, so its type comes from the ranks: String + Integer is a
      // Double.
      [[fallthrough]];
    case Operator::subtract:
    case Operator::multiply:
    case Operator::divide:
      return typeOf(commonRank(operation, rankOf(left), rankOf(right)));
    case Operator::power:
      return VT_R8;
    case Operator::divideWhole:
    case Operator::modulo:
      return typeOf(wholeRank(rankOf(left), rankOf(right)));
    case Operator::bothAnd:
    case Operator::eitherOr:
    case Operator::exclusiveOr:
    case Operator::equivalent:
    case Operator::implies:
      if (left == VT_BOOL && right == VT_BOOL) return VT_BOOL;
      return typeOf(wholeRank(rankOf(left), rankOf(right)));
    // Comparisons and Like; neither can be Null here.
    default:
      return VT_BOOL;
  }
}

}  // namespace macros
