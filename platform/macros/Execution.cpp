#include "macros/Execution.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/Strings.h"
#include "com/SafeArray.h"
#include "com/WrittenValues.h"
#include "macros/QuickOperators.h"
#include "macros/library/Library.h"

namespace macros {

using com::Error;

namespace {

const Instruction* jumped(const Instruction* next, Operand distance) {
  return next + std::int32_t(distance);
}

template <class Whole>
void setWhole(VARIANT& place, std::int64_t value) {
  if (value != Whole(value)) throw Error(DISP_E_OVERFLOW);
  place.set(Whole(value));
}

void setReal(VARIANT& place, double value) {
  if (!std::isfinite(value)) throw Error(DISP_E_OVERFLOW);
  place.set(value);
}

std::int32_t indexOf(const VARIANT& value) {
  if (value.type() == VT_I4 || value.type() == VT_I2) return std::int32_t(value.whole());
  return value.toInteger();
}

std::size_t placeIn(const com::ArrayContent& array, const VARIANT* indexes, std::size_t count) {
  if (count == 1) return array.placeOf(indexOf(indexes[0]));
  std::int32_t places[60];
  if (count > std::size(places)) com::ArrayContent::failIndex();
  for (std::size_t i = 0; i < count; ++i) places[i] = indexOf(indexes[i]);
  return array.placeOf(std::span<const std::int32_t>(places, count));
}

const com::ArrayContent& arrayIn(const VARIANT& value) {
  if (!value.isArray()) throw Error(DISP_E_TYPEMISMATCH);
  return value.arrayContent();
}

/// The last dimension moves slowest, so that what stays is the beginning.
void lengthen(com::ArrayContent& array, std::vector<com::ArrayBound> bounds) {
  constexpr std::size_t mostBytes = std::size_t(1) << 30;
  const std::size_t size = com::packedSize(array.elementType);
  std::size_t count = 1;
  for (const com::ArrayBound& bound : bounds) {
    if (bound.count > 0 && count > mostBytes / (size ? size : sizeof(VARIANT)) / bound.count)
      throw Error(E_OUTOFMEMORY);
    count *= bound.count;
  }
  if (size > 0)
    array.packed.resize(count * size);
  else
    array.values.resize(count, array.initial);
  array.count = count;
  if (bounds.size() == 1) array.rowCount = count;
  array.bounds = std::move(bounds);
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

const Instruction* Execution::enter() {
  const Frame& now = frame();
  rooms_[int(Room::frame)] = now.values;
  rooms_[int(Room::fields)] = now.me ? now.me->fields() : nullptr;
  return now.next;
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
            const std::int64_t divisor = at(i.c).whole();
            if (divisor == 0) throw Error(com::basicError(11));
            at(i.a).set(std::int32_t(at(i.b).whole() % divisor));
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
            break;

          default:
            doOther(i);
            break;
        }
      }
    } catch (Error& error) {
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
    case Op::fail:
      throw Error(com::basicError(int(i.c)), frame().procedure->fault);
    default:
      throw Error(E_UNEXPECTED);
  }
}

// ---- Arrays, records and loops

/// The bounds stand in pairs from b on, `extra` of them; c holds an array of the type that is
/// meant.
void Execution::makeArray(const Instruction& i) {
  // A large one takes as long as very many other steps.
  if (machine_.isPollDue()) machine_.checkStop();
  VARIANT& array = variable(i.a);
  std::vector<com::ArrayBound> bounds;
  for (Operand k = 0; k < i.extra; ++k) {
    const std::int64_t lower = at(i.b + 2 * k).toInteger(), upper = at(i.b + 2 * k + 1).toInteger();
    if (upper < lower - 1) throw Error(DISP_E_BADINDEX);
    bounds.push_back({std::int32_t(lower), std::uint32_t(upper - lower + 1)});
  }
  const com::ArrayContent& like = array.isArray() ? array.arrayContent() : arrayIn(at(i.c));
  if (i.op == Op::makeArray || !array.isArray()) {
    array = SAFEARRAY(com::ArrayContent(like.elementType, std::move(bounds), like.initial));
    return;
  }
  // Only the last dimension may change.
  const std::size_t count = like.bounds.size();
  const auto isSame = [&](std::size_t k) {
    return like.bounds[k].lowest == bounds[k].lowest && like.bounds[k].count == bounds[k].count;
  };
  if (count > 0 && count != bounds.size()) throw Error(DISP_E_BADINDEX);
  for (std::size_t k = 0; k + 1 < count; ++k) {
    if (!isSame(k)) throw Error(DISP_E_BADINDEX);
  }
  const bool hasSameStart =
      count == bounds.size() && count > 0 && like.bounds.back().lowest == bounds.back().lowest;
  if (hasSameStart && like.count > 0)
    lengthen(array.ownArray(), std::move(bounds));
  else
    array = SAFEARRAY(like.resized(std::move(bounds)));
}

/// A Variant may hold an object as well as an array: "v(1)" is then an item of it.
VARIANT Execution::item(const VARIANT& object, VARIANT* given, std::size_t count, com::Use use) {
  if (object.type() != VT_DISPATCH) throw Error(DISP_E_TYPEMISMATCH);
  if (!object.object()) throw Error(com::basicError(91));
  std::vector<VARIANT*> arguments;
  for (std::size_t k = 0; k < count; ++k) arguments.push_back(&given[k]);
  com::CallSite site("", std::vector<std::string>(count - (use != com::Use::get)), use);
  const VARIANT alive = object;
  return site.call(*alive.object(), arguments.data());
}

void Execution::setElement(VARIANT& array, std::size_t place, const VARIANT& value) {
  const VARTYPE type = array.arrayContent().elementType;
  VARIANT fitting = type == VT_VARIANT || type == value.type() ? value : letValue(value).to(type);
  array.ownArray().set(place, std::move(fitting));
}

void Execution::returnElement(const Instruction& i) {
  VARIANT& array = variable(i.a);
  if (!array.isArray()) return;
  const std::size_t place = placeIn(array.arrayContent(), &at(i.b), i.extra);
  const VARIANT now = array.arrayContent().at(place);
  const VARIANT& value = at(i.c);
  if (now.type() != value.type() || now.whole() != value.whole()) setElement(array, place, value);
}

void Execution::placeOf(const Instruction& i) {
  constexpr std::uint16_t forChange = 0x8000;
  VARIANT& whole = variable(i.b);
  VARIANT* part = nullptr;
  if (i.op == Op::placeOfField) {
    if (whole.type() != VT_RECORD) throw Error(DISP_E_TYPEMISMATCH);
    const auto& fields =
        i.extra & forChange ? whole.ownRecord().fields : whole.recordContent().fields;
    if (i.c >= fields.size()) throw Error(DISP_E_TYPEMISMATCH);
    part = const_cast<VARIANT*>(&fields[i.c]);
  } else if (!whole.isArray()) {
    // What an object gives is a value of its own.
    at(i.a) = item(whole, &at(i.c), i.extra & ~forChange, com::Use::get);
    return;
  } else {
    const std::size_t place = placeIn(whole.arrayContent(), &at(i.c), i.extra & ~forChange);
    const auto& values =
        i.extra & forChange ? whole.ownArray().values : whole.arrayContent().values;
    if (place >= values.size()) throw Error(DISP_E_TYPEMISMATCH);
    part = const_cast<VARIANT*>(&values[place]);
  }
  at(i.a) = VARIANT::reference(*part);
}

bool Execution::continues(const Instruction& i) {
  VARIANT& counter = variable(i.a);
  const VARIANT &limit = at(i.b), &step = at(i.b + 1);
  if (isQuickWhole(counter) && isQuickWhole(limit) && isQuickWhole(step) &&
      (i.op == Op::begin || operateQuickly(Operator::add, counter, step, counter))) {
    return step.whole() >= 0 ? counter.whole() <= limit.whole() : counter.whole() >= limit.whole();
  }
  constexpr auto variants = Declared::leftVariant | Declared::rightVariant;
  if (i.op == Op::next) {
    const VARTYPE type = counter.type();
    VARIANT sum = operate(Operator::add, counter, step, variants);
    counter = i.extra == VT_VARIANT ? std::move(sum) : sum.to(type);
  }
  const auto order = step.toDouble() >= 0 ? Operator::lessOrEqual : Operator::greaterOrEqual;
  return operate(order, counter, limit, 0).toBool();
}

/// b gets an array, or the items of a collection; the next place is counted behind it.
void Execution::beginEach(const Instruction& i) {
  VARIANT items = variable(i.a);
  if (!items.isArray()) {
    if (items.type() != VT_DISPATCH) throw Error(com::basicError(424));
    if (!items.object()) throw Error(com::basicError(91));
    const Instance* const instance = instanceOf(items.object());
    if (!instance && !items.object()->GetTypeInfo().find("_NewEnum"))
      throw Error(DISP_E_MEMBERNOTFOUND, loadString("basic.no-list"));
    std::string name = "_NewEnum";
    if (instance) {
      for (const auto& procedure : instance->type().module.procedures)
        if (procedure->source->isEnumerator) name = procedure->name;
    }
    items = com::get(*items.object(), name);
    if (items.type() != VT_DISPATCH || !items.object() ||
        &items.object()->GetTypeInfo() != &com::Items::type()) {
      throw Error(DISP_E_MEMBERNOTFOUND);
    }
  }
  at(i.b) = std::move(items);
  at(i.b + 1) = std::int32_t(0);
}

bool Execution::nextEach(const Instruction& i) {
  const VARIANT& items = at(i.b);
  const auto place = std::size_t(at(i.b + 1).whole());
  if (items.isArray()) {
    if (place >= items.arrayContent().size()) return false;
    at(i.a) = items.arrayContent().at(place);
  } else {
    // A jump may lead into the loop from outside.
    if (items.type() != VT_DISPATCH || !items.object()) throw Error(com::basicError(92));
    if (&items.object()->GetTypeInfo() != &com::Items::type()) throw Error(com::basicError(92));
    const auto& values = static_cast<com::Items*>(items.object())->values;
    if (place >= values.size()) return false;
    at(i.a) = values[place];
  }
  at(i.b + 1).set(std::int32_t(place + 1));
  return true;
}

/// The arguments stand from `a` on; handlers may change those that lead to a variable.
void Execution::raiseEvent(const Instruction& i) {
  Instance* const me = frame().me;
  if (!me->events()->isHeard(int(i.c))) return;
  std::vector<VARIANT> arguments;
  for (Operand k = 0; k < i.extra; ++k) arguments.push_back(variable(i.a + k));
  arguments = me->events()->raise(int(i.c), std::move(arguments));
  for (Operand k = 0; k < i.extra; ++k) {
    VARIANT& given = at(i.a + k);
    if (!given.isReference()) continue;
    const auto type = VARTYPE(given.type() & ~VT_BYREF);
    given.place() = arguments[k].to(type);
  }
}

// ---- Members

namespace {

/// Of a record whose type shows only now, as that of an element of a Variant. It is a copy, which
/// cannot be changed.
VARIANT fieldOf(const com::RecordContent& record, const std::string& name) {
  const std::vector<std::string>& fields = record.type->fields;
  for (std::size_t k = 0; k < fields.size(); ++k)
    if (com::sameName(fields[k], name)) return record.fields[k];
  com::fail(DISP_E_MEMBERNOTFOUND, "basic.syntax.member", {name});
}

}  // namespace

const Instruction* Execution::callMember(const Instruction& i, const Instruction* next) {
  Site& site = *program_.sites[i.c];
  const VARIANT& subject = variable(site.object);
  if (subject.type() == VT_RECORD && site.call.use() == com::Use::get && site.arguments.empty()) {
    at(i.a) = fieldOf(subject.recordContent(), site.call.name());
    return next;
  }
  if (subject.type() != VT_DISPATCH) throw Error(com::basicError(424));
  if (!subject.object()) {
    // "a = b" for an object that a is still to become.
    const bool lacksSet = site.call.name().empty() && site.call.use() == com::Use::put;
    throw Error(com::basicError(91), lacksSet ? loadString("basic.syntax.object") : "");
  }
  IDispatch& object = *subject.object();
  const com::Class& type = object.GetTypeInfo();
  if (&type != site.type) {
    site.type = &type;
    site.procedure = nullptr;
    site.module = dynamic_cast<const ClassModule*>(&type);
  }
  if (site.module) {
    auto& instance = static_cast<Instance&>(object);
    if (instance.project() == &project_) return callOwn(site, instance, i, next);
  }

  VARIANT* usual[com::mostParameters + 1];
  const std::size_t count = site.arguments.size();
  // Only what takes any number of arguments is given that many.
  std::vector<VARIANT*> many(count > std::size(usual) ? count : 0);
  VARIANT** const given = many.empty() ? usual : many.data();
  for (std::size_t k = 0; k < count; ++k) given[k] = &variable(site.arguments[k].where);
  frame().next = next;
  const ComPtr<IDispatch> alive(&object);
  VARIANT result = site.call.call(object, given);
  for (const Site::Argument& argument : site.arguments) {
    if (argument.variable == argument.where || argument.variable == nowhere) continue;
    VARIANT &from = at(argument.where), &to = variable(argument.variable);
    if (from.type() == to.type() && from.whole() == to.whole()) continue;
    to = from.to(argument.type);
  }
  at(i.a) = std::move(result);
  // What is called may take long: one of its calls is as good as many jumps.
  if (machine_.isPollDue()) machine_.checkStop();
  return next;
}

const Instruction* Execution::callOwn(Site& site, Instance& instance, const Instruction& i,
                                      const Instruction* next) {
  using enum syntax::ProcedureKind;
  const Module& module = site.module->module;
  const std::string& name = site.call.name();
  const bool isPut = site.call.use() != com::Use::get;
  if (!site.procedure && !name.empty()) {
    if (!isPut)
      site.procedure = module.findCallable(name);
    else if (site.call.use() == com::Use::putObject)
      site.procedure = module.find(name, set);
    if (isPut && !site.procedure) site.procedure = module.find(name, let);
    if (site.procedure && !site.procedure->source->isPublic) site.procedure = nullptr;
    if (site.declared && site.declared != site.module) {
      // Through an interface: "Private Function IShape_Area".
      const std::string implemented = site.declared->module.name + "_" + name;
      const Procedure* const own =
          !isPut ? module.findCallable(implemented)
                 : module.find(implemented, site.call.use() == com::Use::putObject ? set : let);
      if (own) site.procedure = own;
    }
  }
  const std::size_t given = site.arguments.size() - isPut;
  if (site.procedure && (isPut || given == 0 || !site.procedure->parameters.empty())) {
    VARIANT* const values = machine_.free();
    const VARIANT self = ComPtr<IDispatch>(&instance);
    values[1] = self;
    bindOwn(site, values + 2);
    frame().next = next;
    machine_.push(project_, *site.procedure, &instance, values);
    frame().result = &at(i.a);
    poll();
    return enter();
  }
  if (const ClassModule::Field* field = site.procedure ? nullptr : site.module->findField(name)) {
    VARIANT& place = instance.fields()[field->place];
    if (given == 0) {
      if (isPut)
        place = converted(variable(site.arguments.back().where), field->type);
      else
        at(i.a) = place;
      return next;
    }
    if (place.isArray()) {
      std::int32_t indexes[com::mostParameters];
      for (std::size_t k = 0; k < given; ++k)
        indexes[k] = indexOf(variable(site.arguments[k].where));
      const std::size_t element =
          place.arrayContent().placeOf(std::span<const std::int32_t>(indexes, given));
      if (isPut)
        setElement(place, element, variable(site.arguments.back().where));
      else
        at(i.a) = place.arrayContent().at(element);
      return next;
    }
  }
  // Default members, and what passes its arguments on.
  VARIANT* arguments[com::mostParameters + 1];
  for (std::size_t k = 0; k < site.arguments.size(); ++k)
    arguments[k] = &variable(site.arguments[k].where);
  frame().next = next;
  const ComPtr<IDispatch> alive(&instance);
  VARIANT result = site.call.call(instance, arguments);
  at(i.a) = std::move(result);
  return next;
}

void Execution::bindOwn(Site& site, VARIANT* place) {
  const auto& parameters = site.procedure->parameters;
  const std::vector<std::string>& names = site.call.argumentNames();
  const auto argumentOf = [&](std::size_t parameter) -> Site::Argument* {
    if (site.call.use() != com::Use::get && parameter + 1 == parameters.size())
      return &site.arguments.back();
    for (std::size_t k = 0; k < names.size(); ++k) {
      const bool isMeant =
          names[k].empty() ? k == parameter : com::sameName(names[k], parameters[parameter].name);
      if (isMeant) return &site.arguments[k];
    }
    return nullptr;
  };
  if (names.size() > parameters.size() && (parameters.empty() || !parameters.back().takesRest))
    throw Error(DISP_E_BADPARAMCOUNT);
  for (std::size_t k = 0; k < parameters.size(); ++k, ++place) {
    if (parameters[k].takesRest) {
      std::vector<VARIANT> rest;
      for (std::size_t more = k; more < names.size(); ++more)
        rest.push_back(variable(site.arguments[more].where));
      *place = SAFEARRAY(std::move(rest));
      continue;
    }
    Site::Argument* const argument = argumentOf(k);
    const bool isVariable = argument && argument->variable != nowhere;
    VARIANT* const value = !argument    ? nullptr
                           : isVariable ? &variable(argument->variable)
                                        : &variable(argument->where);
    bindArgument(parameters[k], value, isVariable ? argument->type : VT_EMPTY, *place);
  }
}

// ---- Errors

const Instruction* Execution::statementOf(const Instruction* instruction, bool isNext) const {
  const Procedure& procedure = *frame().procedure;
  const auto place = std::uint32_t(instruction - procedure.code.data());
  auto line = std::ranges::upper_bound(procedure.lines, place, {}, &Procedure::Line::begin);
  if (!isNext && line != procedure.lines.begin()) --line;
  if (line == procedure.lines.end()) return &procedure.code.back();
  return procedure.code.data() + line->begin;
}

const Instruction* Execution::jumpOnError(const Instruction& i, const Instruction* next) {
  Frame& now = frame();
  if (!now.failed) throw Error(com::basicError(20));
  const Instruction* const failed = std::exchange(now.failed, nullptr);
  machine_.error_ = {};
  if (i.op == Op::resumeAt) return jumped(next, i.c);
  return statementOf(failed, i.op == Op::resumeBehind);
}

void Execution::remember(const Error& error, const Instruction* failed) {
  const Procedure& procedure = *frame().procedure;
  const int line = procedure.lineAt(std::size_t(failed - procedure.code.data()));
  ErrorState& state = machine_.error_;
  state.number = numberOf(error.code);
  state.description = error.text.empty() ? descriptionOf(state.number) : error.text;
  state.source =
      error.source.empty() || library::hasClass(error.source) ? program_.name : error.source;
  state.helpContext = error.helpContext;
  state.line = line;
  if (machine_.isFaultTold_) return;
  machine_.isFaultTold_ = true;
  machine_.fault_ = {state.number,   state.description, procedure.module->name,
                     procedure.name, {line, 0},         state.source};
}

const Instruction* Execution::recover(Error& error, const Instruction* next) {
  const Instruction* failed = next - 1;
  remember(error, failed);
  while (true) {
    Frame& now = frame();
    if (!now.failed && (now.handler || now.resumesNext)) {
      machine_.isFaultTold_ = false;
      // What the broken statement has left behind leads nowhere.
      for (std::size_t i = now.procedure->firstVariable; i < now.procedure->size; ++i) {
        if (now.values[i].isReference()) forget(now.values[i]);
      }
      if (now.resumesNext) {
        now.next = statementOf(failed, true);
      } else {
        now.failed = failed;
        now.next = now.handler;
      }
      return enter();
    }
    VARIANT* const values = now.values;
    now.failed = nullptr;
    machine_.pop();
    values[0].release();
    if (machine_.frames_.size() == floor_) throw Error(error);
    failed = frame().next - 1;
  }
}

}  // namespace macros
