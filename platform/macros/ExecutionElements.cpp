// Arrays, records and loops.
#include "base/Strings.h"
#include "com/WrittenValues.h"
#include "macros/Elements.h"
#include "macros/Execution.h"
#include "macros/QuickOperators.h"
#include "names/texts/macros.h"

namespace macros {

using com::Error;

namespace {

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

/// The bounds stand in pairs from b on, `extra` of them; c holds an array of the type that is
/// meant.
void Execution::makeArray(const Instruction& i) {
  // A large one takes as long as very many other steps.
  if (machine_.isPollDue()) machine_.checkStop();
  VARIANT& array = variable(i.a);
  std::vector<com::ArrayBound> bounds;
  for (Operand k = 0; k < i.extra; ++k) {
    const std::int64_t lower = at(i.b + 2 * k).toInteger(), upper = at(i.b + 2 * k + 1).toInteger();
    if (upper < lower) throw Error(DISP_E_BADINDEX);
    bounds.push_back({std::int32_t(lower), std::uint32_t(upper - lower + 1)});
  }
  const com::ArrayContent& like = array.isArray() ? array.arrayContent() : arrayIn(at(i.c));
  if (i.op == Op::makeArray || !array.isArray()) {
    array = SAFEARRAY(com::ArrayContent(like.elementType, std::move(bounds), like.initial));
    return;
  }
  // Only the upper bound of the last dimension may change.
  const std::size_t count = like.bounds.size();
  if (count > 0 && count != bounds.size()) throw Error(DISP_E_BADINDEX);
  for (std::size_t k = 0; k < count; ++k) {
    const bool mayGrow = k + 1 == count;
    if (like.bounds[k].lowest != bounds[k].lowest ||
        (!mayGrow && like.bounds[k].count != bounds[k].count))
      throw Error(DISP_E_BADINDEX);
  }
  if (like.count > 0)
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
      throw Error(DISP_E_MEMBERNOTFOUND, loadString(texts::basicNoList));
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

namespace {

/// As a body does with the shape that the loop has deleted before.
bool hasGone(const VARIANT& item) {
  if (item.type() != VT_DISPATCH || !item.object()) return false;
  try {
    item.object()->checkAlive();
  } catch (const Error&) {
    return true;
  }
  return false;
}

}  // namespace

bool Execution::nextEach(const Instruction& i) {
  const VARIANT& items = at(i.b);
  auto place = std::size_t(at(i.b + 1).whole());
  if (items.isArray()) {
    if (place >= items.arrayContent().size()) return false;
    at(i.a) = items.arrayContent().at(place);
  } else {
    // A jump may lead into the loop from outside.
    if (items.type() != VT_DISPATCH || !items.object()) throw Error(com::basicError(92));
    if (&items.object()->GetTypeInfo() != &com::Items::type()) throw Error(com::basicError(92));
    const auto& values = static_cast<com::Items*>(items.object())->values;
    while (place < values.size() && hasGone(values[place])) ++place;
    if (place >= values.size()) return false;
    at(i.a) = values[place];
  }
  at(i.b + 1).set(std::int32_t(place + 1));
  return true;
}
}  // namespace macros
