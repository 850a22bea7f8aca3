// Names and calls.
#include "macros/ProcedureCompiler.h"

namespace macros {

using syntax::Expression;
using syntax::ProcedureKind;

namespace {

// The bits above roomShift tell which room an operand lies in. memberArgument asks this before it
// lets a call write to an operand.
bool isConstant(Operand operand) {
  return operand >> roomShift == Operand(Room::constants);
}

/// "VBA" or "VBA.Strings"
bool isLibrary(const Expression& place) {
  // Goes left along the dots until a plain name is reached. It follows the object of a member
  // without a test, so isOnlyPlace must have accepted the expression first: that turns down
  // members that begin with a dot.
  const auto* name = std::get_if<syntax::Name>(&place.is);
  const auto* member = std::get_if<syntax::MemberOf>(&place.is);
  return name ? com::sameName(name->name, "VBA") : member && isLibrary(*member->object);
}

}  // namespace

// ---- Names

Meaning ProcedureCompiler::find(const std::string& name, char suffix, Position at, bool mayBeNew) {
  // Locals hide what the module and the rest know by the same name. If nothing is found and the
  // name may be new, it becomes a local variable on the spot, unless the module demands
  // declarations; later uses then find it among the locals.
  const std::string key = keyOf(name);
  if (const auto local = locals_.find(key); local != locals_.end()) return local->second;
  Meaning meaning = names_.find(module_, name);
  if (meaning.kind != Meaning::Kind::none || !mayBeNew) return meaning;
  if (module_.source.isExplicit) refuse(at, "undeclared", name);
  syntax::Variable& variable = undeclared_.emplace_back();
  variable.name = name;
  variable.suffix = suffix;
  variable.at = at;
  declare(variable, false);
  // declare must have entered the variable under this very key, as a failed lookup here would
  // throw.
  return locals_.at(key);
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::Name& name, Position at,
                                                    const Wish& wish) {
  // A bare name may be new, so reading an unknown one declares it. It is also a call without
  // arguments if it names a procedure.
  const Meaning meaning = find(name.name, name.suffix, at, true);
  return withSuffix(callNamed(meaning, name.name, {}, at, wish), name.suffix);
}

ProcedureCompiler::Value ProcedureCompiler::withSuffix(const Value& value, char suffix) {
  // Only the dollar sign asks for work here: what "Left$" gives is converted to a string, unless
  // it is one already or is an array.
  if (suffix != '$' || value.type.isArray || value.type.value == VT_BSTR) return value;
  return as(value, VT_BSTR);
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::Me&, Position at, const Wish&) {
  // A module with a host stands for that object, which is known now and becomes a constant. In a
  // class module the object is known only at run time and lies in slot 1 of the frame, where
  // callProcedure puts it behind the result.
  if (module_.host) return {constant(module_.host), {.value = VT_DISPATCH}};
  if (module_.kind != Module::Kind::classModule) refuse(at, "me");
  return {operandIn(Room::frame, 1), {.value = VT_DISPATCH, .module = names_.classOf(module_)}};
}

ProcedureCompiler::Value ProcedureCompiler::callNamed(const Meaning& meaning,
                                                      const std::string& name,
                                                      const Arguments& arguments, Position at,
                                                      const Wish& wish) {
  switch (meaning.kind) {
    case Meaning::Kind::variable: {
      const Expression expression{at, 1, syntax::Name{name}};
      // The wish may only go along if this read gives the final value. With arguments behind it,
      // the whole is just a step on the way to an element.
      const Value whole = read(pathOf(expression), arguments.empty() ? wish : Wish());
      return arguments.empty() ? whole : index(whole, arguments, at);
    }
    case Meaning::Kind::constant: {
      const Value known{constant(meaning.value), {.value = meaning.value.type()}};
      return arguments.empty() ? known : index(known, arguments, at);
    }
    case Meaning::Kind::procedure: {
      const Procedure* const procedure = meaning.module->findCallable(name);
      if (!procedure) refuse(at, "unknown-procedure", name);
      // Arguments for a procedure that takes none belong to its result. If "Parts" has no
      // parameters and gives an array, "Parts(2)" calls it and then takes element 2.
      if (!arguments.empty() && procedure->parameters.empty())
        return index(callProcedure(*procedure, {}, at, nullptr, Manner::let), arguments, at);
      return callProcedure(*procedure, arguments, at, nullptr, Manner::let);
    }
    case Meaning::Kind::member: {
      // This needs the place of a variable rather than its value, so it applies only if the
      // argument has a path; otherwise the ordinary call follows.
      if (com::sameName(name, "VarPtr") && arguments.size() == 1 && arguments[0].value &&
          typeOfPath(*arguments[0].value))
        return placeNumber(arguments[0]);
      if (com::sameName(name, "Len") || com::sameName(name, "LenB")) {
        // Where the size follows from the declaration, it becomes a constant and no call is made.
        if (const auto size = sizeOfVariable(arguments)) return {constant(*size), {.value = VT_I4}};
      }
      // The member belongs to an object among the constants. Its type information lets callMember
      // check the name and learn the type of the result while compiling.
      const Type type{
          .value = VT_DISPATCH,
          .objects = &program_.constants[meaning.where & placeMask].object()->GetTypeInfo()};
      if (module_.source.comparesText)
        return callMember({meaning.where, type}, name, withComparison(name, arguments, at), at,
                          wish);
      return callMember({meaning.where, type}, name, arguments, at, wish);
    }
    case Meaning::Kind::object:
      // The object itself is the value, and arguments behind it go to its default member.
      if (!arguments.empty()) return index({meaning.where, meaning.type}, arguments, at);
      return {meaning.where, meaning.type};
    case Meaning::Kind::module:
      // The name of a module with a host gives its object. A class name is no value by itself, and
      // a plain module is refused below like an unknown name.
      if (meaning.module->host) return {constant(meaning.module->host), {.value = VT_DISPATCH}};
      if (meaning.module->kind == Module::Kind::classModule) refuse(at, "class", name);
      [[fallthrough]];
    default:
      refuse(at, "unknown-procedure", name);
  }
}

ProcedureCompiler::Value ProcedureCompiler::withSubject(Position at) {
  // The innermost With counts. If it has a path, that is read again for each use, so changes made
  // inside the block are seen; otherwise the object that was kept is used.
  if (withs_.empty()) refuse(at, "with");
  return withs_.back().path ? read(*withs_.back().path, {}) : withs_.back().object;
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::MemberOf& member, Position at,
                                                    const Wish& wish) {
  return memberValue(member, {}, at, wish);
}

/// The name of a library, of one of its parts or of an enumeration only tells where to look.
bool ProcedureCompiler::isOnlyPlace(const Expression& expression) {
  // A local or a known name of the same spelling wins over a library, so in "VBA.Strings" both
  // parts must be unknown. A member that begins with a dot belongs to a With and is no place.
  const auto isUnknown = [this](const std::string& name) {
    return !locals_.contains(keyOf(name)) && names_.find(module_, name).kind == Meaning::Kind::none;
  };
  if (const auto* name = std::get_if<syntax::Name>(&expression.is)) return isUnknown(name->name);
  const auto* member = std::get_if<syntax::MemberOf>(&expression.is);
  return member && member->object && isOnlyPlace(*member->object) && isUnknown(member->name);
}

/// `object.name(arguments)`
ProcedureCompiler::Value ProcedureCompiler::memberValue(const syntax::MemberOf& member,
                                                        const Arguments& arguments, Position at,
                                                        const Wish& wish) {
  // The order of these cases decides what a name means: the With subject, a module, a mere place,
  // Me, and only then a value whose member is wanted.
  if (!member.object) return callMember(withSubject(at), member.name, arguments, at, wish);
  if (const Module* const module = moduleNamed(*member.object)) {
    const Meaning inner = names_.findIn(*module, member.name);
    // What the module itself declares comes first. With a host, a name not found may still be a
    // member of the host object and goes on to the cases below; without one it is refused here.
    if (inner.kind != Meaning::Kind::none) return callInModule(inner, member, arguments, at, wish);
    if (!module->host) refuse(at, "member", member.name);
  }
  if (isOnlyPlace(*member.object)) {
    // Behind the library's own name the search is made with findOutside, behind other places as if
    // the name stood alone in this module. A variable is not accepted as the result.
    const Meaning inner = isLibrary(*member.object) ? names_.findOutside(member.name)
                                                    : names_.find(module_, member.name);
    if (inner.kind != Meaning::Kind::none && inner.kind != Meaning::Kind::variable)
      return callNamed(inner, member.name, arguments, at, wish);
  }
  // Own names behind Me are bound directly. The others go on as members of the object that Me
  // gives.
  if (std::holds_alternative<syntax::Me>(member.object->is)) {
    const Meaning inner = names_.findIn(module_, member.name);
    if (inner.kind != Meaning::Kind::none) return callInModule(inner, member, arguments, at, wish);
  }
  const Value object = value(*member.object);
  if (const auto field = fieldOf(object.type, member.name)) {
    // "Middle(a, b).X", where the function gives a record.
    Path path{object.where, object.type};
    // The record is a temporary value, so a path is laid over the place it lies in, with one step
    // to the field. Arguments then pick an element of that field.
    path.type = (*object.type.fields)[*field];
    path.steps.push_back({true, Operand(*field), 0, path.type});
    return index(read(path, {}), arguments, at);
  }
  return callMember(object, member.name, arguments, at, wish);
}

ProcedureCompiler::Value ProcedureCompiler::callInModule(const Meaning& meaning,
                                                         const syntax::MemberOf& member,
                                                         const Arguments& arguments, Position at,
                                                         const Wish& wish) {
  // Variables are read from the place already found. callNamed would start again from the bare
  // name, which a local of this procedure may hide.
  if (meaning.kind != Meaning::Kind::variable)
    return callNamed(meaning, member.name, arguments, at, wish);
  const Value whole = read({meaning.where, meaning.type}, arguments.empty() ? wish : Wish());
  return arguments.empty() ? whole : index(whole, arguments, at);
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::Call& call, Position at,
                                                    const Wish& wish) {
  const Expression& called = *call.called;
  if (const auto* name = std::get_if<syntax::Name>(&called.is)) {
    // A procedure that calls itself is looked up in the module, past the locals. Otherwise the
    // search includes them, but a name with parentheses does not declare a new variable.
    const Meaning meaning = callsItself(called) ? names_.findIn(module_, name->name)
                                                : find(name->name, name->suffix, at, false);
    if (meaning.kind == Meaning::Kind::none) refuse(at, "unknown-procedure", name->name);
    // Where arrays begin at 1, this function must build one that does too. Testing for a member
    // leaves a procedure of the project with the same name alone.
    if (meaning.kind == Meaning::Kind::member && module_.source.lowest == 1 &&
        com::sameName(name->name, "Array"))
      return builtIn("ArrayFromOne", call.arguments, at);
    // Variables go on below, where their path allows a single element to be read.
    if (meaning.kind != Meaning::Kind::variable)
      return withSuffix(callNamed(meaning, name->name, call.arguments, at, wish), name->suffix);
  }
  const Expression* whole = &called;
  if (const auto type = typeOfPath(*whole)) {
    // The path is extended to the element before reading, so the array as a whole is not read for
    // it.
    if (type->isArray && !call.arguments.empty()) {
      Path path = pathOf(*whole);
      return read(elementOf(std::move(path), call.arguments, at), wish);
    }
    if (call.arguments.empty()) return value(called, wish);
    // No array by declaration: index decides between the default member of an object and an array
    // that a variant may hold.
    return index(value(called), call.arguments, at);
  }
  if (const auto* member = std::get_if<syntax::MemberOf>(&called.is)) {
    // Arguments directly behind the dot go to the With subject itself.
    if (member->name.empty()) return index(withSubject(at), call.arguments, at);
    return memberValue(*member, call.arguments, at, wish);
  }
  // What is called is itself a result, as in "f(1)(2)".
  return index(value(called), call.arguments, at);
}

/// An element of an array, or an item of what an object stands for.
ProcedureCompiler::Value ProcedureCompiler::index(const Value& whole, const Arguments& arguments,
                                                  Position at) {
  if (arguments.empty()) return whole;
  // An empty name stands for the default member.
  if (whole.type.value == VT_DISPATCH && !whole.type.isArray)
    return callMember(whole, "", arguments, at, {});
  // A number or a string cannot be indexed. A value of open type can, but only the run shows
  // whether it holds an array, so its path is marked unsure.
  if (!whole.type.isArray && !whole.type.isAny()) refuse(at, "not-array");
  Path path{whole.where, whole.type};
  path.isUnsure = whole.type.isAny();
  path.type.isArray = true;
  return read(elementOf(std::move(path), arguments, at), {});
}

// ---- Calls

ProcedureCompiler::Value ProcedureCompiler::callProcedure(const Procedure& procedure,
                                                          const Arguments& arguments, Position at,
                                                          const Expression* put, Manner manner) {
  // Arguments are first matched to parameters, then laid out behind the result, and after the call
  // what was passed by reference through a copy is written back. The caller may hand over the
  // value of an assignment as `put`, which fills the last parameter.
  if (procedure.source->isOutside) return callOutside(procedure, arguments, at);
  const auto& parameters = procedure.parameters;
  std::vector<const syntax::Argument*> given(parameters.size());
  std::vector<const syntax::Argument*> rest;
  // The parameter for `put` is kept out of the matching. If a property takes an index and a value,
  // count is 1, and a second argument is too many.
  const std::size_t count = parameters.size() - (put != nullptr);
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    std::size_t place = i;
    if (!arguments[i].name.empty()) {
      for (place = 0; place < count && !com::sameName(parameters[place].name, arguments[i].name);)
        ++place;
      if (place == count) refuse(at, "no-parameter", arguments[i].name);
    } else if (!parameters.empty() && parameters.back().takesRest && place + 1 >= count) {
      // With parameters "a" and a ParamArray, count is 2, so the argument at position 1 and those
      // after it are gathered.
      rest.push_back(&arguments[i]);
      continue;
    }
    // This also catches a parameter that is given twice, once by position and once by name.
    if (place >= count || given[place]) refuse(at, "too-many", procedure.name);
    given[place] = &arguments[i];
  }

  std::vector<Returning> returning;
  std::vector<Operand> copies(parameters.size(), nowhere);
  // What ParamArray gets, and the same for comparison behind the call.
  const Operand gathered = rest.empty() ? nowhere : passingAny();
  // Both must be set aside before the frame of the call, since the slots behind the result are
  // given up after it.
  const Operand before = rest.empty() ? nowhere : passingAny();
  // Whether the procedure may change the caller's argument: neither the parameter nor the argument
  // asks for a value only.
  const auto isLed = [&](std::size_t i) {
    return given[i] && given[i]->value && !parameters[i].isByValue && !given[i]->isByValue;
  };
  // A reference needs the very same type, down to the record and the length of a fixed string. A
  // parameter of open type takes the rest, except single strings of fixed length.
  const auto fits = [&](const Type& type, const Type& parameter) {
    return parameter.isAny() ? type.length == 0 || type.isArray
                             : parameter.tag() == type.tag() && parameter.record == type.record &&
                                   parameter.length == type.length;
  };
  // An element or field is no slot that could be referred to. It is taken into a copy, the
  // parameter refers to the copy, and the copy is written back after the call. Whole variables are
  // skipped here and left to argumentInto.
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    if (!isLed(i)) continue;
    const auto type = typeOfPath(*given[i]->value);
    if (!type || !fits(*type, parameters[i].type)) continue;
    Path path = pathOf(*given[i]->value);
    if (path.steps.empty()) continue;
    copies[i] = passing(*type);
    const Value part = read(path, {});
    emit(Op::take, copies[i], part.where);
    returning.push_back({std::move(path), copies[i]});
  }

  const bool hasMe = procedure.module->kind == Module::Kind::classModule;
  // The result, Me if there is one, and the parameters must lie side by side, so their slots are
  // reserved before an argument is worked out. With base 10 in a class and two parameters, the
  // result is at 10, Me at 11 and the parameters at 12 and 13.
  const Operand base = passing(procedure.type);
  if (hasMe) passing({.value = VT_DISPATCH});
  for (const auto& parameter : parameters) passing(parameter.type);
  // The procedure runs on the same object as its caller, so the caller's slot 1 is handed on.
  if (hasMe) emit(Op::copy, base + 1, operandIn(Room::frame, 1));
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    const Procedure::Parameter& parameter = parameters[i];
    const Operand place = base + 1 + hasMe + Operand(i);
    // Temporary slots of one argument are released before the next.
    const Operand start = next_;
    if (put && i == count) {
      into(*put, place, parameter.type, manner);
    } else if (parameter.takesRest) {
      const Operand first = next_;
      // The slots are reserved in one go because gather takes a first slot and a number; values
      // worked out in between would tear the row apart.
      for (std::size_t k = 0; k < rest.size(); ++k) passingAny();
      for (std::size_t k = 0; k < rest.size(); ++k) {
        if (rest[k]->value)
          convert(value(*rest[k]->value), first + Operand(k), {}, Manner::pass);
        else
          emit(Op::copy, first + Operand(k), constant(VARIANT::missing()));
      }
      // Without arguments an empty array goes straight into the parameter. Otherwise it is built
      // outside the frame, so that it outlives the call, and a copy keeps the state from before
      // for the comparison.
      const Operand all = rest.empty() ? place : gathered;
      emit(Op::gather, all, first, 0, std::uint16_t(rest.size()));
      if (!rest.empty()) {
        emit(Op::copy, before, gathered);
        emit(Op::refer, place, gathered, 0, VT_ARRAY | VT_VARIANT);
      }
    } else if (!given[i] || !given[i]->value) {
      // This covers both an argument not given and one left empty between commas.
      if (!parameter.isOptional) refuse(at, "argument-missing", parameter.name);
      emit(Op::copy, place, constant(parameter.preset));
    } else if (copies[i] != nowhere) {
      emit(Op::refer, place, copies[i], 0,
           parameter.type.isAny() ? VT_VARIANT : parameter.type.tag());
    } else {
      argumentInto(*given[i]->value, place, parameter, isLed(i));
    }
    next_ = start;
  }
  emit(Op::call, base, 0, Operand(procedure.number));
  // Keeps the result and gives up the parameters. The copies lie below base and are still there
  // for writing back.
  next_ = base + 1;
  for (const Returning& each : returning) write(each.path, each.copy, true);
  // Variables passed through a ParamArray get their changes back one by one. Arrays, records and
  // arguments passed by value are left out.
  for (std::size_t k = 0; k < rest.size(); ++k) {
    const auto type =
        rest[k]->value && !rest[k]->isByValue ? typeOfPath(*rest[k]->value) : std::nullopt;
    if (!type || type->isArray || type->value == VT_RECORD) continue;
    const Operand start = next_, changed = passingAny(), part = passingAny();
    emit(Op::differs, changed, gathered, before, std::uint16_t(k));
    // Unchanged elements are jumped over, so their variables are not assigned to without need.
    const std::size_t past = emit(Op::jumpUnless, changed);
    emit(Op::element, part, gathered, constant(std::int32_t(k)));
    // The element may hold another type by now and must be fitted to the variable's before it is
    // written.
    const Operand fitting = passing(*type);
    convert({part, {}}, fitting, *type, Manner::pass);
    write(pathOf(*rest[k]->value), fitting, true);
    land(past);
    next_ = start;
  }
  Type type = procedure.type;
  // A procedure without a result still has its slot, which then counts as a value of open type.
  if (type.value == VT_EMPTY) type = {};
  return {base, type, true};
}

void ProcedureCompiler::argumentInto(const Expression& expression, Operand place,
                                     const Procedure::Parameter& parameter, bool isLed) {
  // A reference is tried first, and a converted copy is the way out. Strings of fixed length go
  // directly to the copy.
  const auto type = isLed ? typeOfPath(expression) : std::nullopt;
  if (type && type->length == 0) {
    // Working out the path may emit code and use slots. Both positions are noted so that the
    // attempt can be undone.
    const std::size_t before = here();
    const Operand start = next_;
    const Path path = pathOf(expression);
    const bool isSame =
        parameter.type.tag() == type->tag() && parameter.type.record == type->record;
    // With a reference the procedure would write its own type into the variable. So a Double
    // variable for a String parameter is refused instead of being converted silently; as an
    // expression passed by value it would be converted.
    const bool isPlainMismatch = !isSame && !parameter.type.isAny() &&
                                 (parameter.type.isPlain() || parameter.type.value == VT_BSTR) &&
                                 !type->isArray && type->value != VT_DISPATCH && !path.isUnsure;
    if (isPlainMismatch) refuse(expression.at, "by-reference");
    // Only a whole variable has a slot to refer to.
    if (path.steps.empty() && (isSame || parameter.type.isAny())) {
      emit(Op::refer, place, path.root, 0, type->tag());
      return;
    }
    // The attempt is taken back before the expression is compiled again, or its indexes would be
    // worked out twice.
    procedure_.code.resize(before);
    next_ = start;
  }
  into(expression, place, parameter.type, Manner::pass);
}

Type ProcedureCompiler::typeOfMember(const Value& object, const std::string& name,
                                     bool hasArguments, Position at, com::Use use) {
  // Finds what is known of the result while compiling, and refuses names that surely do not exist.
  // An empty type leaves the matter to the run.
  if (object.type.isArray) refuse(at, "member", name);
  if (object.type.module) {
    const Module& module = object.type.module->module;
    if (name.empty()) return {};
    const Procedure* const procedure = module.findCallable(name);
    // Arguments for a function without parameters apply to its result, so the type of what comes
    // out in the end is not known.
    if (procedure && use == com::Use::get)
      return hasArguments && procedure->parameters.empty() ? Type() : procedure->type;
    const auto* const field = object.type.module->findField(name);
    // A property that can only be assigned to counts as a member too, though it tells no type for
    // reading.
    const bool isKnown = field || procedure || module.find(name, ProcedureKind::let) ||
                         module.find(name, ProcedureKind::set);
    if (!isKnown) refuse(at, "member", name);
    return field && !hasArguments ? field->type : Type();
  }
  if (object.type.objects) {
    const com::Member* const member = object.type.objects->find(name);
    if (!member) refuse(at, name.empty() ? "object" : "member", name);
    // If the member hands the arguments on to what it gives back, its own type says nothing about
    // the item in the end.
    const bool passesOn = hasArguments && com::passesOnArguments(*member);
    if (use == com::Use::get && member->get && !passesOn) return Names::typeOf(member->type());
  }
  // Neither a class of the program nor type information is known, so the name is not checked here.
  return {};
}

ProcedureCompiler::Value ProcedureCompiler::callMember(const Value& object, const std::string& name,
                                                       const Arguments& arguments, Position at,
                                                       const Wish& wish, com::Use use,
                                                       const Expression* put) {
  Type type = typeOfMember(object, name, !arguments.empty(), at, use);
  if (type.value == VT_EMPTY) type = {};
  std::vector<std::string> argumentNames;
  for (const syntax::Argument& argument : arguments) argumentNames.push_back(argument.name);

  // What is known of a member tells whether it gives anything back, and how much it takes.
  const com::Member* const known = object.type.objects ? object.type.objects->find(name) : nullptr;
  // A member whose last parameter takes the rest is exempt from the limit on the number of
  // arguments.
  const bool takesAny = known && known->get && !known->get.signature->parameters.empty() &&
                        known->get.signature->parameters.back()->takesRest;
  if (arguments.size() >= com::mostParameters && !takesAny) refuse(at, "too-many", name);
  const Procedure* const own =
      object.type.module ? object.type.module->module.findCallable(name) : nullptr;
  // A named argument has no fixed position in the signature, so it stays at maybe, as does a
  // member of which nothing is known. With a signature, positions beyond its parameters give
  // nothing back.
  const auto givesBack = [&](std::size_t i) {
    if (own && i < own->parameters.size() && own->parameters[i].isByValue) return GivesBack::no;
    if (!known || !known->get || !arguments[i].name.empty()) return GivesBack::maybe;
    const auto parameters = known->get.signature->parameters;
    return i < parameters.size() && parameters[i]->givesBack ? GivesBack::yes : GivesBack::no;
  };
  std::vector<Returning> returning;
  std::vector<Site::Argument> given;
  for (std::size_t i = 0; i < arguments.size(); ++i)
    given.push_back(memberArgument(arguments[i], givesBack(i), returning));
  // The assigned value goes behind the other arguments. Set passes an object, other assignments a
  // plain value.
  if (put) {
    const Operand place = passingAny();
    into(*put, place, {}, use == com::Use::putObject ? Manner::set : Manner::pass);
    given.push_back({place});
  }
  auto site = std::make_unique<Site>(name, std::move(argumentNames), use);
  site->object = object.where;
  site->declared = object.type.module;
  site->arguments = std::move(given);
  const Operand place = placeFor(type, wish);
  // The instruction names its site by the index that the next line fills. The arguments are
  // compiled by now, so calls nested in them have already added their sites and cannot come in
  // between.
  emit(Op::callMember, place, 0, Operand(program_.sites.size()));
  program_.sites.push_back(std::move(site));
  // The member may have left another type in the copy, so it is converted to that of the element
  // or field before it is written there.
  for (const Returning& each : returning) {
    const Operand part = passing(each.path.type);
    convert({each.copy, {}}, part, each.path.type, Manner::pass);
    write(each.path, part, true);
  }
  return {place, type, true};
}

Site::Argument ProcedureCompiler::memberArgument(const syntax::Argument& argument,
                                                 GivesBack givesBack,
                                                 std::vector<Returning>& returning) {
  // A place left empty between commas is passed on as a missing argument.
  if (!argument.value) return {constant(VARIANT::missing())};
  const auto type = argument.isByValue ? std::nullopt : typeOfPath(*argument.value);
  if (type) {
    Path path = pathOf(*argument.value);
    const bool isWhole = path.steps.empty();
    // Nothing is written back, so the variable's own slot can serve without a copy.
    if (isWhole && givesBack == GivesBack::no) return {path.root};
    // A variable of open type can receive whatever comes back, so its slot serves both ways.
    if (isWhole && type->isAny()) return {path.root, path.root};
    const Value part = read(path, {});
    if (!isWhole && givesBack == GivesBack::no) return {part.where};
    // A typed variable passes a copy, and the site notes the variable's slot and type for the way
    // back. For an element or field the copy itself receives the change, and callMember writes it
    // on.
    const Operand copy = passing(*type);
    emit(part.isPassing ? Op::take : Op::copy, copy, part.where);
    if (isWhole) return {copy, path.root, type->tag()};
    returning.push_back({std::move(path), copy});
    return {copy, copy, type->tag()};
  }
  const Value known = value(*argument.value);
  // A constant is shared by whatever else uses it. If the member might write to its argument, it
  // gets a copy instead.
  if (givesBack == GivesBack::no || !isConstant(known.where)) return {known.where};
  const Operand copy = passing(known.type);
  emit(Op::copy, copy, known.where);
  return {copy};
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::TypeOfIs& test, Position at,
                                                    const Wish&) {
  const Value object = value(*test.object);
  const Type wanted = names_.typeOf(module_, {.name = test.type, .length = {}}, 0, at);
  std::uint16_t extra = 0;
  Operand type = nowhere;
  setClass(extra, type, wanted);
  // Classes of the program are told apart from other types by this mark.
  if (!wanted.module) extra = 1;
  const Operand place = passing({.value = VT_BOOL});
  emit(Op::isType, place, object.where, type, extra);
  return {place, {.value = VT_BOOL}, true};
}

ProcedureCompiler::Value ProcedureCompiler::valueOf(const syntax::New& made, Position at,
                                                    const Wish&) {
  const Type type = names_.typeOf(module_, {.name = made.type, .length = {}}, 0, at);
  // Only objects can be made; a record or a number is refused.
  if (type.value != VT_DISPATCH) refuse(at, "type", made.type);
  const Operand place = passing(type);
  // Slots are used again and again, so an earlier value is cleared before the new object is made
  // in this one.
  emit(Op::copy, place, constant(VARIANT::nothing()));
  makeNew(place, type, made.type);
  return {place, type, true};
}

}  // namespace macros
