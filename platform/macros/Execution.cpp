#include "macros/Execution.h"

#include <algorithm>
#include <cmath>

#include "com/SafeArray.h"
#include "com/WrittenValues.h"
#include "macros/Elements.h"
#include "macros/QuickOperators.h"

namespace macros {

using com::Error;

namespace {

template <class Whole>
void setWhole(VARIANT& place, std::int64_t value) {
  if (value != Whole(value)) throw Error(DISP_E_OVERFLOW);
  place.set(Whole(value));
}

void setReal(VARIANT& place, double value) {
  if (!std::isfinite(value)) throw Error(DISP_E_OVERFLOW);
  place.set(value);
}

}  // namespace

Execution::Execution(Machine& machine, RunningProject& project, std::size_t floor)
    : machine_(machine), project_(project), program_(project.program()), floor_(floor) {
  rooms_[int(Room::constants)] = const_cast<VARIANT*>(program_.constants.data());
  rooms_[int(Room::variables)] = project.variables();
}

void Execution::run() {
  steps();
}

const Instruction* Execution::enterProcedure(const Instruction& call, const Instruction* next) {
  frame().next = next;
  const Procedure& procedure = *program_.procedures[call.c];
  // Class modules call their own procedures for the same object.
  Instance* const me = procedure.module->kind == Module::Kind::classModule ? frame().me : nullptr;
  machine_.push(project_, procedure, me, &at(call.a));
  return enter();
}

const Instruction* Execution::leave() {
  Frame& now = frame();
  VARIANT* const result = now.result;
  VARIANT* const values = now.values;
  machine_.pop();
  if (machine_.frames_.size() == floor_) return nullptr;
  if (result) *result = std::move(values[0]);
  return enter();
}

void Execution::steps() {
  const Instruction* next = enter();
  while (next) {
    try {
      while (true) {
        const Instruction& i = *next++;
        switch (i.op) {
          case Op::copy:
            at(i.a) = at(i.b);
            break;
          case Op::take:
            at(i.a) = std::move(at(i.b));
            break;
          case Op::load:
            at(i.a) = variable(i.b);
            break;
          case Op::toReal:
            at(i.a).set(double(at(i.b).whole()));
            break;

          case Op::addWhole:
            setWhole<std::int32_t>(at(i.a), at(i.b).whole() + at(i.c).whole());
            break;
          case Op::subtractWhole:
            setWhole<std::int32_t>(at(i.a), at(i.b).whole() - at(i.c).whole());
            break;
          case Op::multiplyWhole:
            setWhole<std::int32_t>(at(i.a), at(i.b).whole() * at(i.c).whole());
            break;
          case Op::addShort:
            setWhole<std::int16_t>(at(i.a), at(i.b).whole() + at(i.c).whole());
            break;
          case Op::subtractShort:
            setWhole<std::int16_t>(at(i.a), at(i.b).whole() - at(i.c).whole());
            break;
          case Op::multiplyShort:
            setWhole<std::int16_t>(at(i.a), at(i.b).whole() * at(i.c).whole());
            break;
          case Op::modulo: {
            // Divisions of 32 bits are much quicker.
            const auto number = std::int32_t(at(i.b).whole());
            const auto divisor = std::int32_t(at(i.c).whole());
            if (divisor == 0) throw Error(com::basicError(11));
            at(i.a).set(divisor == -1 ? 0 : number % divisor);
            break;
          }
          case Op::addReal:
            setReal(at(i.a), at(i.b).as<double>() + at(i.c).as<double>());
            break;
          case Op::subtractReal:
            setReal(at(i.a), at(i.b).as<double>() - at(i.c).as<double>());
            break;
          case Op::multiplyReal:
            setReal(at(i.a), at(i.b).as<double>() * at(i.c).as<double>());
            break;
          case Op::divideReal: {
            const double divisor = at(i.c).as<double>();
            if (divisor == 0) throw Error(com::basicError(at(i.b).as<double>() == 0 ? 6 : 11));
            setReal(at(i.a), at(i.b).as<double>() / divisor);
            break;
          }
          case Op::operate: {
            const VARIANT &left = at(i.b), &right = at(i.c);
            const auto operation = Operator(i.extra & 0xFF);
            if (!operateQuickly(operation, left, right, at(i.a)))
              at(i.a) = operate(operation, left, right, std::uint8_t(i.extra >> 8));
            break;
          }

          case Op::jump:
            next = jumped(next, i.c);
            break;
          case Op::jumpBack:
            next = jumped(next, i.c);
            poll();
            break;
          case Op::jumpIf:
          case Op::jumpUnless: {
            const VARIANT& condition = at(i.a);
            const bool holds = condition.type() == VT_BOOL   ? condition.as<bool>()
                               : condition.type() == VT_NULL ? false
                                                             : letValue(condition).toBool();
            if (holds == (i.op == Op::jumpIf)) next = jumped(next, i.c);
            break;
          }
          case Op::jumpUnlessLess:
            if (!(at(i.a).whole() < at(i.b).whole())) next = jumped(next, i.c);
            break;
          case Op::jumpUnlessLessOrEqual:
            if (!(at(i.a).whole() <= at(i.b).whole())) next = jumped(next, i.c);
            break;
          case Op::jumpUnlessEqual:
            if (at(i.a).whole() != at(i.b).whole()) next = jumped(next, i.c);
            break;
          case Op::jumpIfEqual:
            if (at(i.a).whole() == at(i.b).whole()) next = jumped(next, i.c);
            break;
          case Op::jumpUnlessRelated: {
            const VARIANT &left = at(i.a), &right = at(i.b);
            const auto operation = Operator(i.extra & 0xFF);
            bool holds = false;
            if (!relateQuickly(operation, left, right, holds)) {
              const VARIANT result = operate(operation, left, right, std::uint8_t(i.extra >> 8));
              holds = result.type() == VT_BOOL && result.as<bool>();
            }
            if (!holds) next = jumped(next, i.c);
            break;
          }
          case Op::jumpUnlessLessReal:
            if (!(at(i.a).as<double>() < at(i.b).as<double>())) next = jumped(next, i.c);
            break;
          case Op::jumpUnlessLessOrEqualReal:
            if (!(at(i.a).as<double>() <= at(i.b).as<double>())) next = jumped(next, i.c);
            break;

          case Op::beginWhole: {
            const std::int64_t limit = at(i.b).whole(), step = at(i.b + 1).whole();
            const std::int64_t value = at(i.a).whole();
            if (step >= 0 ? value > limit : value < limit) next = jumped(next, i.c);
            break;
          }
          case Op::nextWhole: {
            VARIANT& counter = at(i.a);
            const std::int64_t limit = at(i.b).whole(), step = at(i.b + 1).whole();
            const std::int64_t value = counter.whole() + step;
            if (counter.type() == VT_I4)
              setWhole<std::int32_t>(counter, value);
            else if (counter.type() == VT_I2)
              setWhole<std::int16_t>(counter, value);
            else
              setWhole<std::uint8_t>(counter, value);
            if (step >= 0 ? value <= limit : value >= limit) next = jumped(next, i.c);
            poll();
            break;
          }

          case Op::element: {
            const VARIANT& whole = variable(i.b);
            if (!whole.isArray()) {
              at(i.a) = item(whole, &at(i.c), 1, com::Use::get);
              break;
            }
            const com::ArrayContent& array = whole.arrayContent();
            const std::size_t place = array.placeOf(indexOf(at(i.c)));
            if (array.elementType == VT_I4)
              at(i.a).set(array.packedAs<std::int32_t>()[place]);
            else if (array.elementType == VT_BOOL)
              at(i.a).set(array.packedAs<bool>()[place]);
            else if (array.elementType == VT_R8)
              at(i.a).set(array.packedAs<double>()[place]);
            else
              at(i.a) = array.at(place);
            break;
          }
          case Op::setElement: {
            VARIANT& array = variable(i.a);
            const VARIANT& value = at(i.c);
            if (!array.isArray()) {
              VARIANT given[] = {at(i.b), value};
              item(array, given, 2, com::Use::put);
              break;
            }
            const std::size_t place = array.arrayContent().placeOf(indexOf(at(i.b)));
            const VARTYPE type = array.arrayContent().elementType;
            if (type == VT_I4 && value.type() == VT_I4)
              array.ownArray().packedAs<std::int32_t>()[place] = value.as<std::int32_t>();
            else if (type == VT_BOOL && value.type() == VT_BOOL)
              array.ownArray().packedAs<bool>()[place] = value.as<bool>();
            else
              setElement(array, place, value);
            break;
          }

          case Op::call:
            next = enterProcedure(i, next);
            poll();
            break;
          case Op::callMember:
            next = callMember(i, next);
            break;
          case Op::leave:
            next = leave();
            if (!next) return;
            break;

          case Op::next:
            if (continues(i)) next = jumped(next, i.c);
            poll();
            break;
          case Op::begin:
            if (!continues(i)) next = jumped(next, i.c);
            break;
          case Op::nextEach:
            if (!nextEach(i)) next = jumped(next, i.c);
            poll();
            break;

          case Op::goSub:
            machine_.goSubs_.push_back(next);
            if (machine_.goSubs_.size() > 100'000) throw Error(com::basicError(28));
            next = jumped(next, i.c);
            poll();
            break;
          case Op::returnFromSub:
            if (machine_.goSubs_.size() == frame().goSubs) throw Error(com::basicError(3));
            next = machine_.goSubs_.back();
            machine_.goSubs_.pop_back();
            break;
          case Op::jumpByNumber: {
            const std::int32_t number = at(i.a).toInteger();
            const std::vector<Operand>& table = program_.jumpTables[i.c];
            if (number < 0 || number > 255) throw Error(E_INVALIDARG);
            if (number < 1 || std::size_t(number) > table.size()) break;
            if (i.extra) machine_.goSubs_.push_back(next);
            next = jumped(next, table[std::size_t(number) - 1]);
            poll();
            break;
          }

          case Op::onError:
            forgetError();
            frame().handler = jumped(next, i.c);
            frame().resumesNext = false;
            break;
          case Op::resumeAgain:
          case Op::resumeBehind:
          case Op::resumeAt:
            next = jumpOnError(i, next);
            poll();
            break;

          default:
            doOther(i);
            machine_.goOn();
            break;
        }
      }
    } catch (Error& error) {
      machine_.goOn();
      next = recover(error, next);
    } catch (const std::bad_alloc&) {
      Error error(E_OUTOFMEMORY);
      next = recover(error, next);
    }
  }
}

void Execution::doOther(const Instruction& i) {
  switch (i.op) {
    case Op::clear:
      for (Operand k = 0; k < i.c; ++k) forget(at(i.a + k));
      break;
    case Op::convert:
      at(i.a) = letValue(at(i.b)).to(VARTYPE(i.extra));
      break;
    case Op::match:
      if (isLike(at(i.b), at(i.c)))
        at(i.a) = at(i.b);
      else if (at(i.c).type() == com::bytesType && at(i.b).type() == VT_BSTR)
        at(i.a) = at(i.b).to(com::bytesType);
      else
        throw Error(DISP_E_TYPEMISMATCH);
      break;
    case Op::letValue:
      at(i.a) = letValue(at(i.b));
      break;
    case Op::fit: {
      std::u16string text(letValue(at(i.b)).toBstr());
      text.resize(i.c, u' ');
      at(i.a) = VARIANT(std::move(text));
      break;
    }
    case Op::setObject: {
      Type type{.value = VT_DISPATCH};
      if (i.c != nowhere && i.extra == 0) type.module = program_.classes[i.c].get();
      if (i.c != nowhere && i.extra == 1) type.objects = program_.hostClasses[i.c];
      at(i.a) = converted(at(i.b), type);
      break;
    }
    case Op::isType: {
      const VARIANT& object = at(i.b);
      if (object.type() != VT_DISPATCH) throw Error(com::basicError(424));
      const Instance* const own = instanceOf(object.object());
      const bool isOwn = i.extra == 0;
      at(i.a) = isOwn ? own && own->type().is(*program_.classes[i.c])
                      : object.object() && (i.c == nowhere || &object.object()->GetTypeInfo() ==
                                                                  program_.hostClasses[i.c]);
      break;
    }
    case Op::makeNew: {
      VARIANT& place = variable(i.a);
      if (place.type() == VT_DISPATCH && place.object()) break;
      if (i.extra == 0)
        place = project_.make(*program_.classes[i.c]);
      else
        place = project_.makeObject(at(i.c).toText());
      break;
    }
    case Op::refer: {
      VARIANT& place = at(i.b);
      at(i.a) = place.isReference() ? place : VARIANT::reference(place, VARTYPE(i.extra));
      break;
    }
    case Op::store: {
      VARIANT& place = at(i.a);
      const auto type = VARTYPE(place.type() & ~VT_BYREF);
      if (!place.isReference())
        place = at(i.b);
      else if (type == VT_VARIANT || type == at(i.b).type())
        place.place() = at(i.b);
      else
        place.place() = at(i.b).to(type);
      break;
    }
    case Op::operateOne:
      at(i.a) = operate(Operator(i.extra & 0xFF), at(i.b), std::uint8_t(i.extra >> 8));
      break;
    case Op::append: {
      VARIANT& text = variable(i.a);
      const VARIANT& more = variable(i.b);
      if (text.type() != VT_BSTR)
        text = operate(Operator::join, text, more, 0);
      else if (more.type() == VT_BSTR)
        append(text.ownText(), more.text());
      else
        append(text.ownText(), letValue(more).toBstr());
      break;
    }
    case Op::changeLetters: {
      std::u16string& text = at(i.a).ownText();
      const std::int64_t first = at(i.a + 1).whole(), count = at(i.a + 2).whole();
      const std::u16string_view letters = at(i.a + 3).text();
      if (first < 1 || std::size_t(first) > text.size() || count < 0) throw Error(E_INVALIDARG);
      const auto place = std::size_t(first) - 1;
      const std::size_t size = std::min({std::size_t(count), letters.size(), text.size() - place});
      std::copy_n(letters.data(), size, text.data() + place);
      break;
    }
    case Op::makeArray:
    case Op::resizeArray:
      makeArray(i);
      break;
    case Op::eraseArray: {
      VARIANT& array = variable(i.a);
      const com::ArrayContent& old = arrayIn(array);
      com::ArrayContent fresh(old.elementType,
                              i.extra ? old.bounds : std::vector<com::ArrayBound>(), old.initial);
      array = SAFEARRAY(std::move(fresh));
      break;
    }
    case Op::gather: {
      std::vector<VARIANT> values;
      for (Operand k = 0; k < i.extra; ++k) values.push_back(variable(i.b + k));
      at(i.a) = SAFEARRAY(std::move(values));
      break;
    }
    case Op::elementOf: {
      const VARIANT& array = variable(i.b);
      VARIANT* const indexes = &at(i.c);
      if (array.isArray()) {
        at(i.a) = array.arrayContent().at(placeIn(array.arrayContent(), indexes, i.extra));
      } else {
        at(i.a) = item(array, indexes, i.extra, com::Use::get);
      }
      break;
    }
    case Op::setElementOf: {
      VARIANT& array = variable(i.a);
      VARIANT* const indexes = &at(i.b);
      if (array.isArray()) {
        setElement(array, placeIn(array.arrayContent(), indexes, i.extra), at(i.c));
      } else {
        // The value is expected behind the indexes, where nothing else stands any more.
        indexes[i.extra] = at(i.c);
        item(array, indexes, i.extra + 1, com::Use::put);
      }
      break;
    }
    case Op::returnElement:
      returnElement(i);
      break;
    case Op::placeOfField:
    case Op::placeOfElement:
      placeOf(i);
      break;
    case Op::setField: {
      VARIANT& record = variable(i.a);
      VARIANT value = at(i.c);
      record.ownRecord().fields[i.b] = std::move(value);
      break;
    }
    case Op::beginEach:
      beginEach(i);
      break;
    case Op::raiseEvent:
      raiseEvent(i);
      break;
    case Op::listen:
      project_.listen(i.c, frame().me, at(i.b));
      break;
    case Op::resumeNext:
      forgetError();
      frame().handler = nullptr;
      frame().resumesNext = true;
      break;
    case Op::errorsOff:
      forgetError();
      frame().handler = nullptr;
      frame().resumesNext = false;
      break;
    case Op::clearError:
      frame().failed = nullptr;
      machine_.error_ = {};
      break;
    case Op::halt:
      throw Halt();
    case Op::differs: {
      const VARIANT now = at(i.b).arrayContent().at(i.extra),
                    before = at(i.c).arrayContent().at(i.extra);
      at(i.a) = now.type() != before.type() || now.whole() != before.whole();
      break;
    }
    case Op::numberOfPlace: {
      const std::int64_t index = i.c == nowhere ? 0 : at(i.c).toInteger();
      at(i.a) = std::int32_t(numberOfPlace(&at(i.b).place()) + index);
      break;
    }
    case Op::fail:
      throw Error(com::basicError(int(i.c)), i.b ? at(i.b).toText() : frame().procedure->fault);
    default:
      throw Error(E_UNEXPECTED);
  }
}

}  // namespace macros
