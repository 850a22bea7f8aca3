// Operators, literals and conditions.
#include "macros/ProcedureCompiler.h"

namespace macros {

using syntax::Expression;

namespace {

bool isNumber(const Type& type) {
  return !type.isArray && (type.isWhole() || type.value == VT_R8 || type.value == VT_R4);
}

Operand roomOf(Operand operand) {
  return operand >> roomShift;
}

}  // namespace

ProcedureCompiler::Value ProcedureCompiler::value(const Expression& expression, const Wish& wish) {
  if (std::holds_alternative<syntax::MemberOf>(expression.is) && typeOfPath(expression))
    return read(pathOf(expression), wish);
  return std::visit([&](const auto& is) { return valueOf(is, expression.at, wish); },
                    expression.is);
}

Operand ProcedureCompiler::placeFor(const Type& type, const Wish& wish) {
  const bool fits = wish.where != nowhere && !wish.type.isArray && wish.type.length == 0 &&
                    wish.type.value == type.value && !type.isArray &&
                    (type.isPlain() || type.value == VT_BSTR);
  return fits ? wish.where : passing(type);
}

/// An operator gives no object, which would have to be asked what it stands for, and only two give
/// texts, which have to go when nobody needs them any more.
Operand ProcedureCompiler::placeForResult(Operator operation, const Type& type, const Wish& wish) {
  if (!type.isAny()) return placeFor(type, wish);
  if (wish.type.isAny() && wish.where != nowhere) return wish.where;
  const bool keptValues = keepsValues_;
  const Operand place = passing(type);
  if (operation != Operator::add && operation != Operator::join) keepsValues_ = keptValues;
  return place;
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::Literal& literal, Position,
                                                    const Wish&) {
  Type type{.value = literal.value.type()};
  if (type.value == VT_EMPTY || type.value == VT_NULL) type.value = VT_VARIANT;
  return {constant(literal.value), type};
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::Parentheses& parentheses,
                                                    Position, const Wish& wish) {
  return value(*parentheses.inner, wish);
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::Unary& unary, Position,
                                                    const Wish& wish) {
  return this->operation(unary.operation, value(*unary.operand), wish);
}

ProcedureCompiler::Value ProcedureCompiler::operation(Operator operation, const Value& operand,
                                                      const Wish& wish) {
  if (roomOf(operand.where) == Operand(Room::constants) && operand.type.isPlain()) {
    // "-1" is a constant.
    try {
      const VARIANT& known = program_.constants[operand.where & placeMask];
      const VARIANT result = operate(operation, known, 0);
      return {constant(result), {.value = result.type()}};
    } catch (const com::Error&) {
    }
  }
  Type type;
  const VARTYPE known = operand.type.value;
  if (isNumber(operand.type) && known != VT_UI1) type.value = known;
  if (operation == Operator::invert && !operand.type.isWhole()) type.value = VT_VARIANT;
  if (operation == Operator::invert && known == VT_BOOL) type.value = VT_BOOL;
  const Operand place = placeForResult(operation, type, wish);
  const std::uint8_t flags = operand.type.isAny() ? Declared::rightVariant : 0;
  emit(Op::operateOne, place, operand.where, 0, std::uint16_t(int(operation) | flags << 8));
  return {place, type, true};
}

/// Whether calculating it can change a variable.
bool ProcedureCompiler::isQuiet(const Expression& expression) {
  if (const auto* unary = std::get_if<syntax::Unary>(&expression.is))
    return isQuiet(*unary->operand);
  if (const auto* binary = std::get_if<syntax::Binary>(&expression.is))
    return isQuiet(*binary->left) && isQuiet(*binary->right);
  if (const auto* inner = std::get_if<syntax::Parentheses>(&expression.is))
    return isQuiet(*inner->inner);
  if (std::holds_alternative<syntax::Literal>(expression.is)) return true;
  const auto* name = std::get_if<syntax::Name>(&expression.is);
  if (!name) return false;
  const Meaning meaning = find(name->name, name->suffix, expression.at, true);
  return meaning.kind == Meaning::Kind::variable || meaning.kind == Meaning::Kind::constant;
}

ProcedureCompiler::Value ProcedureCompiler::keptApart(Value value) {
  if (value.isPassing || roomOf(value.where) == Operand(Room::constants)) return value;
  const Operand kept = passing(value.type);
  emit(Op::copy, kept, value.where);
  return {kept, value.type, true};
}

std::pair<ProcedureCompiler::Value, ProcedureCompiler::Value> ProcedureCompiler::operands(
    const syntax::Binary& binary) {
  Value left = value(*binary.left);
  if (!isQuiet(*binary.right)) left = keptApart(std::move(left));
  return {left, value(*binary.right)};
}

ProcedureCompiler::Value ProcedureCompiler::as(const Value& value, VARTYPE type) {
  if (value.type.value == type) return value;
  if (roomOf(value.where) == Operand(Room::constants)) {
    const VARIANT converted = program_.constants[value.where & placeMask].to(type);
    return {constant(converted), {.value = type}};
  }
  const Operand place = passing({.value = type});
  const bool isQuick = type == VT_R8 && value.type.isWhole();
  emit(isQuick ? Op::toReal : Op::convert, place, value.where, 0, type);
  return {place, {.value = type}, true};
}

std::uint8_t ProcedureCompiler::declared(const Value& left, const Value& right) const {
  return std::uint8_t((left.type.isAny() ? Declared::leftVariant : 0) |
                      (right.type.isAny() ? Declared::rightVariant : 0) |
                      (module_.source.comparesText ? Declared::comparesText : 0));
}

ProcedureCompiler::Value ProcedureCompiler::operation(Operator operation, const Value& left,
                                                      const Value& right, const Wish& wish) {
  Type type;
  if (!left.type.isArray && !right.type.isArray)
    type.value = resultOf(operation, left.type.value, right.type.value);
  if (type.value == VT_R8 && isNumber(left.type) && isNumber(right.type)) {
    Op op = Op::operate;
    if (operation == Operator::add) op = Op::addReal;
    if (operation == Operator::subtract) op = Op::subtractReal;
    if (operation == Operator::multiply) op = Op::multiplyReal;
    if (operation == Operator::divide) op = Op::divideReal;
    if (op != Op::operate) {
      const Value a = as(left, VT_R8), b = as(right, VT_R8);
      const Operand place = placeFor(type, wish);
      emit(op, place, a.where, b.where);
      return {place, type, true};
    }
  }
  const Operand place = placeForResult(operation, type, wish);
  if (left.type.isWhole() && right.type.isWhole()) {
    const bool isLong = type.value == VT_I4, isShort = type.value == VT_I2;
    Op op = Op::operate;
    if (isLong || isShort) {
      if (operation == Operator::add) op = isLong ? Op::addWhole : Op::addShort;
      if (operation == Operator::subtract) op = isLong ? Op::subtractWhole : Op::subtractShort;
      if (operation == Operator::multiply) op = isLong ? Op::multiplyWhole : Op::multiplyShort;
      if (operation == Operator::modulo && isLong) op = Op::modulo;
    }
    if (op != Op::operate) {
      emit(op, place, left.where, right.where);
      return {place, type, true};
    }
  }
  emit(Op::operate, place, left.where, right.where,
       std::uint16_t(int(operation) | declared(left, right) << 8));
  return {place, type, true};
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::Binary& binary, Position,
                                                    const Wish& wish) {
  const auto [left, right] = operands(binary);
  return operation(binary.operation, left, right, wish);
}

std::size_t ProcedureCompiler::jumpUnless(const Expression& condition) {
  const auto* binary = std::get_if<syntax::Binary>(&condition.is);
  const bool isRelation = binary && binary->operation >= Operator::equal &&
                          binary->operation <= Operator::greaterOrEqual;
  if (isRelation) {
    const auto both = operands(*binary);
    const Value &left = both.first, &right = both.second;
    const bool areWhole = left.type.isWhole() && right.type.isWhole();
    const bool areReal = !areWhole && isNumber(left.type) && isNumber(right.type) &&
                         (left.type.value == VT_R8 || right.type.value == VT_R8);
    const auto jump = [&](Op whole, Op real, bool isTurned) {
      const Value a = areWhole ? left : as(left, VT_R8), b = areWhole ? right : as(right, VT_R8);
      return emit(areWhole ? whole : real, isTurned ? b.where : a.where,
                  isTurned ? a.where : b.where);
    };
    if (areWhole || areReal) {
      switch (binary->operation) {
        case Operator::less:
          return jump(Op::jumpUnlessLess, Op::jumpUnlessLessReal, false);
        case Operator::lessOrEqual:
          return jump(Op::jumpUnlessLessOrEqual, Op::jumpUnlessLessOrEqualReal, false);
        case Operator::greater:
          return jump(Op::jumpUnlessLess, Op::jumpUnlessLessReal, true);
        case Operator::greaterOrEqual:
          return jump(Op::jumpUnlessLessOrEqual, Op::jumpUnlessLessOrEqualReal, true);
        case Operator::equal:
          if (areWhole) return emit(Op::jumpUnlessEqual, left.where, right.where);
          break;
        default:
          if (areWhole) return emit(Op::jumpIfEqual, left.where, right.where);
      }
    }
    return emit(Op::jumpUnlessRelated, left.where, right.where, 0,
                std::uint16_t(int(binary->operation) | declared(left, right) << 8));
  }
  const auto* unary = std::get_if<syntax::Unary>(&condition.is);
  if (unary && unary->operation == Operator::invert) {
    const Value operand = value(*unary->operand);
    if (operand.type.value == VT_BOOL && !operand.type.isArray)
      return emit(Op::jumpIf, operand.where);
    return emit(Op::jumpUnless, operation(Operator::invert, operand, {}).where);
  }
  return emit(Op::jumpUnless, value(condition).where);
}

// ---- Into a place

void ProcedureCompiler::setClass(std::uint16_t& extra, Operand& place, const Type& type) {
  place = nowhere;
  extra = 0;
  if (type.module) {
    for (place = 0; program_.classes[place].get() != type.module;) ++place;
  } else if (type.objects) {
    extra = 1;
    place = Operand(program_.hostClasses.size());
    program_.hostClasses.push_back(type.objects);
  }
}

void ProcedureCompiler::convert(const Value& value, Operand place, const Type& type,
                                Manner manner) {
  const Op move = value.isPassing ? Op::take : Op::copy;
  if (type.isAny() && manner == Manner::pass) {
    emit(move, place, value.where);
  } else if (manner == Manner::set || (type.value == VT_DISPATCH && !type.isArray)) {
    std::uint16_t extra = 0;
    Operand wanted = nowhere;
    if (type.value == VT_DISPATCH) setClass(extra, wanted, type);
    emit(Op::setObject, place, value.where, wanted, extra);
  } else if (type.length > 0) {
    emit(Op::fit, place, value.where, Operand(type.length));
  } else if (type.isAny()) {
    const bool isKnown = value.type.isArray || value.type.isPlain() ||
                         value.type.value == VT_BSTR || value.type.value == VT_RECORD;
    emit(isKnown ? move : Op::letValue, place, value.where);
  } else if (type.isArray || type.value == VT_RECORD || type.value == value.type.value) {
    if (value.where != place) emit(move, place, value.where);
  } else {
    emit(Op::convert, place, value.where, 0, type.value);
  }
}

void ProcedureCompiler::into(const Expression& expression, Operand place, const Type& type,
                             Manner manner) {
  Value known = value(expression, manner == Manner::set ? Wish() : Wish(place, type));
  if (known.where == place) return;
  const bool isNumeric = type.isPlain() && known.type.isPlain();
  if (isNumeric && roomOf(known.where) == Operand(Room::constants) && manner != Manner::set) {
    try {
      known = as(known, type.value);
    } catch (const com::Error&) {
      // What does not fit is an error when the statement runs.
    }
  }
  const auto isBytes = [](const Type& each) { return each.isArray && each.value == VT_UI1; };
  const auto isText = [](const Type& each) { return !each.isArray && each.value == VT_BSTR; };
  if ((isBytes(type) && isText(known.type)) || (isText(type) && isBytes(known.type))) {
    // Both are the same bytes.
    if (type.length > 0)
      emit(Op::fit, place, known.where, Operand(type.length));
    else
      emit(Op::convert, place, known.where, 0, type.tag());
    return;
  }
  const bool isMismatch =
      (type.isArray != known.type.isArray && !known.type.isAny() && !type.isAny()) ||
      (type.value == VT_RECORD && !known.type.isAny() && known.type.record != type.record) ||
      (type.isArray && type.value != known.type.value && !known.type.isAny());
  if (isMismatch) refuse(expression.at, "mismatch");
  const bool isChecked = (type.isArray || type.value == VT_RECORD) && known.type.isAny();
  if (isChecked)
    emit(Op::match, place, known.where, constant(names_.initialOf(type)));
  else
    convert(known, place, type, manner);
}

}  // namespace macros
