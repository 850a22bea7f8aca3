// Variables and their parts.
#include "macros/ProcedureCompiler.h"

namespace macros {

using syntax::Expression;

std::optional<std::size_t> ProcedureCompiler::fieldOf(const Type& type,
                                                      std::string_view name) const {
  // An array of records has no fields itself until an index picks an element. The answer also
  // numbers the types in type.fields.
  if (type.isArray || !type.record) return std::nullopt;
  const auto& fields = type.record->fields;
  for (std::size_t i = 0; i < fields.size(); ++i) {
    if (com::sameName(fields[i], name)) return i;
  }
  return std::nullopt;
}

/// Its name may stand before those of its modules.
bool ProcedureCompiler::isProject(const Expression& expression) {
  const auto* name = std::get_if<syntax::Name>(&expression.is);
  return name && com::sameName(name->name, program_.name) && isOnlyPlace(expression);
}

/// A class module is none: its procedures belong to its objects.
const Module* ProcedureCompiler::moduleNamed(const Expression& expression) {
  const auto* name = std::get_if<syntax::Name>(&expression.is);
  const auto* member = std::get_if<syntax::MemberOf>(&expression.is);
  if (member && (!member->object || !isProject(*member->object))) member = nullptr;
  // A local variable hides a module of the same name. "Project.Module1" gets past it, as just a
  // plain name is checked against locals_.
  if ((!name && !member) || (name && locals_.contains(keyOf(name->name)))) return nullptr;
  const Meaning meaning = names_.find(module_, name ? name->name : member->name);
  const bool isModule =
      meaning.kind == Meaning::Kind::module && meaning.module->kind != Module::Kind::classModule;
  return isModule ? meaning.module : nullptr;
}

/// Nothing for what is no variable and no part of one.
std::optional<Type> ProcedureCompiler::typeOfPath(const Expression& expression) {
  // This only asks and emits no code. pathOf takes the same turns and uses the answers unchecked,
  // so it may be called just for what has a type here. For "a(2).x" with an array a of records,
  // the call gives the record's type, and then x gives that of its field.
  if (const auto* name = std::get_if<syntax::Name>(&expression.is)) {
    const Meaning meaning = find(name->name, name->suffix, expression.at, false);
    if (meaning.kind == Meaning::Kind::variable) return meaning.type;
  } else if (const auto* member = std::get_if<syntax::MemberOf>(&expression.is)) {
    if (!member->object) {
      // Inside of a With on an object, a name behind a leading dot is no variable, so callers
      // treat it as a member.
      if (withs_.empty() || !withs_.back().path) return std::nullopt;
      const Type& type = withs_.back().path->type;
      const auto field = fieldOf(type, member->name);
      return field ? std::optional((*type.fields)[*field]) : std::nullopt;
    }
    const bool isMe = std::holds_alternative<syntax::Me>(member->object->is) && !module_.host;
    if (const Module* module = isMe ? &module_ : moduleNamed(*member->object)) {
      const Meaning meaning = names_.findIn(*module, member->name);
      if (meaning.kind == Meaning::Kind::variable) return meaning.type;
      return std::nullopt;
    }
    const auto whole = typeOfPath(*member->object);
    const auto field = whole ? fieldOf(*whole, member->name) : std::nullopt;
    if (field) return (*whole->fields)[*field];
  } else if (const auto* call = std::get_if<syntax::Call>(&expression.is)) {
    if (callsItself(*call->called)) return std::nullopt;
    const auto whole = typeOfPath(*call->called);
    if (!whole || call->arguments.empty()) return std::nullopt;
    // What a Variant holds isn't known before the macro runs, so its elements are Variants too.
    if (whole->isAny()) return Type();
    if (!whole->isArray) return std::nullopt;
    Type element = *whole;
    element.isArray = element.isFixed = false;
    return element;
  }
  return std::nullopt;
}

/// Inside of a function its name with arguments calls it once more.
bool ProcedureCompiler::callsItself(const Expression& called) const {
  // A function that gives back an array is left out: there "F(1)" means an element of the result.
  const auto* name = std::get_if<syntax::Name>(&called.is);
  return name && com::sameName(name->name, procedure_.name) && !procedure_.type.isArray;
}

void ProcedureCompiler::makeNew(Operand place, const Type& type, std::string_view name) {
  std::uint16_t extra = 0;
  Operand wanted = 0;
  setClass(extra, wanted, type);
  if (!type.module) wanted = constant(VARIANT(name));
  // The last number says how wanted is to be read: 0 for a class of this program, as setClass
  // filled it in, 1 for one named by a constant.
  emit(Op::makeNew, place, 0, wanted, std::uint16_t(type.module ? 0 : 1));
}

// "a(2).x" becomes the root a with two steps, element 2 and then field x, and the type is that of
// x. Code is emitted here just for indexes and New objects; reach, read and write follow the steps
// later.
ProcedureCompiler::Path ProcedureCompiler::pathOf(const Expression& expression) {
  const auto rootOf = [&](const Meaning& meaning) {
    const Type& type = meaning.type;
    if (type.isNew && !type.isArray)
      makeNew(meaning.where, type, type.objects ? type.objects->name() : "");
    return Path{meaning.where, meaning.type, meaning.isReference};
  };
  if (const auto* name = std::get_if<syntax::Name>(&expression.is)) {
    return rootOf(find(name->name, name->suffix, expression.at, true));
  }
  if (const auto* member = std::get_if<syntax::MemberOf>(&expression.is)) {
    Path path;
    if (!member->object) {
      path = *withs_.back().path;
    } else {
      const bool isMe = std::holds_alternative<syntax::Me>(member->object->is) && !module_.host;
      if (const Module* module = isMe ? &module_ : moduleNamed(*member->object))
        return rootOf(names_.findIn(*module, member->name));
      path = pathOf(*member->object);
    }
    const std::size_t field = *fieldOf(path.type, member->name);
    const Type type = (*path.type.fields)[field];
    path.steps.push_back({true, Operand(field), 0, type});
    path.type = type;
    return path;
  }
  const auto& call = std::get<syntax::Call>(expression.is);
  return elementOf(pathOf(*call.called), call.arguments, expression.at);
}

ProcedureCompiler::Path ProcedureCompiler::elementOf(Path path, const Arguments& arguments,
                                                     Position at) {
  const auto count = std::uint16_t(arguments.size());
  if (path.type.isAny()) path.isUnsure = true;
  // The items of an object are not always numbered.
  const Type indexes = path.isUnsure ? Type() : Type{.value = VT_I4};
  Operand first = 0;
  // A single index is used where its value stands. For "a(1, 2)" two registers are reserved in a
  // row, and the step gets the first one and the count 2. An argument left out is refused, even a
  // single one.
  if (count == 1 && arguments[0].value) {
    first = value(*arguments[0].value).where;
  } else {
    // Several indexes stand one behind the other.
    first = next_;
    for (std::uint16_t i = 0; i < count; ++i) passing(indexes);
    for (std::uint16_t i = 0; i < count; ++i) {
      if (!arguments[i].value) refuse(at, "argument-missing");
      into(*arguments[i].value, first + i, indexes, Manner::pass);
    }
    passingAny();  // where an item's new value is passed behind them
  }
  path.type.isArray = path.type.isFixed = false;
  path.steps.push_back({false, first, count, path.type});
  return path;
}

/// Leads to a part that stands behind the first `steps`.
Operand ProcedureCompiler::reach(const Path& path, std::size_t steps, bool isForChange) {
  // The top bit marks a place that will be changed, which leaves 15 bits for the count: two
  // indexes for change give 0x8002. Each step starts from the part the last one reached, and
  // without steps the root is the answer.
  constexpr std::uint16_t forChange = 0x8000;
  Operand whole = path.root;
  for (std::size_t i = 0; i < steps; ++i) {
    const Path::Step& step = path.steps[i];
    const Operand part = passingAny();
    emit(step.isField ? Op::placeOfField : Op::placeOfElement, part, whole, step.place,
         std::uint16_t(step.count | (isForChange ? forChange : 0)));
    whole = part;
  }
  return whole;
}

ProcedureCompiler::Value ProcedureCompiler::read(const Path& path, const Wish& wish) {
  // A plain variable is read without code, as its own register. The answer isn't marked as
  // passing, so a caller that needs the value to stay as it is has to copy it.
  if (path.steps.empty()) {
    if (!path.isReference) return {path.root, path.type};
    const Operand place = placeFor(path.type, wish);
    emit(Op::load, place, path.root);
    return {place, path.type, true};
  }
  // A part declared with New goes through makeNew before it is loaded, so it is reached for
  // change.
  if (path.type.isNew && !path.type.isArray) {
    const Operand part = reach(path, path.steps.size(), true);
    makeNew(part, path.type, path.type.objects ? path.type.objects->name() : "");
    const Operand place = passing(path.type);
    emit(Op::load, place, part);
    return {place, path.type, true};
  }
  const Path::Step& last = path.steps.back();
  // load wants the place of the field itself, so all steps are followed. An element is fetched
  // from its array by index, so the last step is left to the operation below.
  const Operand whole = reach(path, path.steps.size() - (last.isField ? 0 : 1), false);
  const Operand place = placeFor(path.type, wish);
  if (last.isField)
    emit(Op::load, place, whole);
  else if (last.count == 1)
    emit(Op::element, place, whole, last.place);
  else
    emit(Op::elementOf, place, whole, last.place, last.count);
  return {place, path.type, true};
}

void ProcedureCompiler::write(const Path& path, Operand value, bool isReturned) {
  if (path.steps.empty()) {
    if (path.isReference)
      emit(Op::store, path.root, value);
    else if (path.root != value)
      emit(Op::copy, path.root, value);
    return;
  }
  const Path::Step& last = path.steps.back();
  // Stops one step before the end, as the operation below takes the last one itself, by field
  // number or index. isReturned is asked before the count, so a single index goes that way too.
  const Operand whole = reach(path, path.steps.size() - 1, true);
  if (last.isField)
    emit(Op::setField, whole, last.place, value);
  else if (isReturned)
    emit(Op::returnElement, whole, last.place, value, last.count);
  else if (last.count == 1)
    emit(Op::setElement, whole, last.place, value);
  else
    emit(Op::setElementOf, whole, last.place, value, last.count);
}
}  // namespace macros
