// Statements.
#include <cctype>
#include <cstdlib>

#include "macros/ProcedureCompiler.h"

namespace macros {

using syntax::Expression;
using syntax::Leaves;
using syntax::ProcedureKind;

void ProcedureCompiler::block(const syntax::Block& block) {
  for (const syntax::Statement& each : block) statement(each);
}

void ProcedureCompiler::statement(const syntax::Statement& statement) {
  // Registers taken from here on are free again when the statement ends. Nested blocks come
  // through here too and reset keepsValues_, so a statement with a block has to set the flag after
  // that block.
  const Operand start = next_;
  keepsValues_ = false;
  beginStatement(statement.at);
  std::visit([&](const auto& is) { run(is, statement.at); }, statement.is);
  // Objects end, and texts can grow in place, once their last user lets go.
  if (keepsValues_ && next_ > start) {
    emit(Op::clear, start, 0, next_ - start);
    keepsValues_ = false;
  }
  next_ = start;
}

// ---- Assignments

/// "s = s & x" grows the text where it stands.
bool ProcedureCompiler::appends(const syntax::Assign& assign) {
  // Walks down the left side of the joins. "s = s & a & b", held as (s & a) & b, gives the parts b
  // and a and ends at s, which has to be the target's own name. A false answer may come after code
  // was emitted, which the caller has to take back.
  const auto* target = std::get_if<syntax::Name>(&assign.target->is);
  if (!target || assign.isObject) return false;
  std::vector<const Expression*> parts;
  const Expression* left = assign.value.get();
  while (const auto* binary = std::get_if<syntax::Binary>(&left->is)) {
    if (binary->operation != Operator::join) return false;
    parts.push_back(binary->right.get());
    left = binary->left.get();
  }
  const auto* first = std::get_if<syntax::Name>(&left->is);
  if (parts.empty() || !first || !com::sameName(first->name, target->name)) return false;
  const Meaning meaning = find(target->name, target->suffix, assign.target->at, true);
  const Type& type = meaning.type;
  if (meaning.kind != Meaning::Kind::variable || type.isArray || type.length > 0 ||
      (type.value != VT_BSTR && !type.isAny()) || (meaning.isReference && type.isAny())) {
    return false;
  }
  // What calculates a part may change the text, which grows from what it was before.
  const bool areQuiet = std::ranges::all_of(parts, [this](auto* part) { return isQuiet(*part); });
  // In "s = s & F()", F may give s a new text. The old one is loaded into former first and stored
  // back once the parts are known, so the join starts from what s was before F ran.
  const Operand former = areQuiet ? nowhere : passing(type);
  if (!areQuiet) emit(Op::load, former, meaning.where);
  // All parts are known before the text changes. One may be the text itself, or changed by another.
  std::vector<Operand> more;
  // The parts were gathered from right to left, so going backwards calculates them as they stand
  // in the source.
  for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
    const Value known = value(**part);
    if (!known.isPassing && !isQuiet(**part)) return false;
    // With several parts, the first append could change what a later one reads, as in "s = s & a &
    // s", so they are kept apart.
    more.push_back(parts.size() > 1 ? keptApart(known).where : known.where);
  }
  if (!areQuiet) {
    // The copy is let go before the first append, as the text can grow in place only when no one
    // else holds it.
    emit(Op::store, meaning.where, former);
    emit(Op::clear, former, 0, 1);
  }
  for (const Operand part : more) emit(Op::append, meaning.where, part);
  return true;
}

void ProcedureCompiler::run(const syntax::Assign& assign, Position at) {
  const std::size_t before = here();
  const Operand start = next_;
  if (appends(assign)) return;
  // appends may give up late, with loads and parts already emitted. Cutting back the code and the
  // registers drops that attempt, so no part is calculated twice.
  procedure_.code.resize(before);
  next_ = start;
  assignTo(*assign.target, *assign.value, assign.isObject, at);
}

/// What gets a value is a variable, even if nothing declares it.
void ProcedureCompiler::meetVariable(const Expression& expression) {
  // The lookup is made for its last argument, not for its answer. typeOfPath asks with false
  // there, so assignments and loops call this first.
  if (const auto* name = std::get_if<syntax::Name>(&expression.is))
    find(name->name, name->suffix, expression.at, true);
}

// What has a type by typeOfPath is a variable or a part of one and is written here; the rest goes
// to changeLetters or, as a property, to assignMember. On the general way the value is calculated
// before the target's indexes, so in "a(i) = F()" F runs before i is read.
void ProcedureCompiler::assignTo(const Expression& target, const Expression& value, bool isObject,
                                 Position at) {
  meetVariable(target);
  if (const auto* call = std::get_if<syntax::Call>(&target.is); call && !typeOfPath(target)) {
    const auto* name = std::get_if<syntax::Name>(&call->called->is);
    // An array that is itself called Mid doesn't get here, because its element has a type.
    if (name && (com::sameName(name->name, "Mid") || com::sameName(name->name, "MidB"))) {
      // "Mid(s, 2, 1) = x" changes letters.
      if (call->arguments.size() < 2 || !call->arguments[0].value || !call->arguments[1].value)
        refuse(at, "argument-missing");
      return changeLetters(*call, value, at);
    }
    return assignMember(*call->called, call->arguments, value, isObject, at);
  }
  const Manner manner = isObject ? Manner::set : Manner::let;
  const auto type = typeOfPath(target);
  if (!type) return assignMember(target, {}, value, isObject, at);
  if (!isObject && type->value == VT_DISPATCH && !type->isArray) {
    // Without Set the object stays, and gets a new value.
    const Value object = read(pathOf(target), {});
    callMember(object, "", {}, at, {}, com::Use::put, &value);
    return;
  }
  const auto* name = std::get_if<syntax::Name>(&target.is);
  const Meaning meaning = name ? find(name->name, name->suffix, at, true) : Meaning();
  // A plain variable gets the value right in its own register. A reference, a field, an element or
  // a variable with a listener needs another step after the calculation, so these go through
  // place.
  if (name && !meaning.isReference && meaning.listener < 0) {
    return into(value, meaning.where, *type, manner);
  }
  const Operand place = passing(*type);
  into(value, place, *type, manner);
  if (meaning.listener >= 0) emit(Op::listen, 0, place, Operand(meaning.listener));
  write(pathOf(target), place);
}

void ProcedureCompiler::changeLetters(const syntax::Call& call, const Expression& value,
                                      Position at) {
  const Expression& target = *call.arguments[0].value;
  const auto type = typeOfPath(target);
  if (!type) refuse(at, "not-variable");
  const Operand first = next_;
  // The operation is told just the first register and finds text, start, count and new letters in
  // a row. All four are taken before a calculation can take registers between them.
  for (int i = 0; i < 4; ++i) passingAny();
  into(target, first, {.value = VT_BSTR});
  into(*call.arguments[1].value, first + 1, {.value = VT_I4});
  if (call.arguments.size() > 2 && call.arguments[2].value)
    into(*call.arguments[2].value, first + 2, {.value = VT_I4});
  else
    emit(Op::copy, first + 2, constant(std::int32_t(INT32_MAX)));
  into(value, first + 3, {.value = VT_BSTR});
  emit(Op::changeLetters, first);
  write(pathOf(target), first);
}

/// Properties: "Name = x", "shape.Name = x", "shapes(1) = x".
void ProcedureCompiler::assignMember(const Expression& target, const Arguments& arguments,
                                     const Expression& value, bool isObject, Position at) {
  const com::Use use = isObject ? com::Use::putObject : com::Use::put;
  const auto callProperty = [&](const Module& module, const std::string& name) {
    const Procedure* procedure =
        module.find(name, isObject ? ProcedureKind::set : ProcedureKind::let);
    // Set falls back to a Let procedure of the same name; a plain assignment doesn't fall back the
    // other way.
    if (!procedure && isObject) procedure = module.find(name, ProcedureKind::let);
    if (!procedure) refuse(at, "not-variable", name);
    callProcedure(*procedure, arguments, at, &value, isObject ? Manner::set : Manner::let);
  };
  if (const auto* name = std::get_if<syntax::Name>(&target.is)) {
    const Meaning meaning = find(name->name, name->suffix, at, true);
    if (meaning.kind == Meaning::Kind::procedure) return callProperty(*meaning.module, name->name);
    if (meaning.kind == Meaning::Kind::member) {
      callMember({meaning.where, {.value = VT_DISPATCH}}, name->name, arguments, at, {}, use,
                 &value);
      return;
    }
    if (meaning.kind != Meaning::Kind::variable && meaning.kind != Meaning::Kind::object)
      refuse(at, "not-variable", name->name);
  } else if (const auto* member = std::get_if<syntax::MemberOf>(&target.is);
             member && !member->name.empty() && !typeOfPath(target)) {
    const bool isMe = member->object && std::holds_alternative<syntax::Me>(member->object->is);
    const Module* const module = isMe             ? &module_
                                 : member->object ? moduleNamed(*member->object)
                                                  : nullptr;
    if (module && names_.findIn(*module, member->name).kind == Meaning::Kind::procedure)
      return callProperty(*module, member->name);
    const Value object = member->object ? this->value(*member->object) : withSubject(at);
    callMember(object, member->name, arguments, at, {}, use, &value);
    return;
  }
  // What the whole stands for.
  const bool isInWith = std::holds_alternative<syntax::MemberOf>(target.is) &&
                        std::get<syntax::MemberOf>(target.is).name.empty();
  const auto type = isInWith ? std::nullopt : typeOfPath(target);
  // typeOfPath gives no type for a function's own name with arguments, so assignTo sends "F(2) =
  // x" inside of F here. When that name stands for a Variant, its element 2 gets the value.
  if (type && type->isAny() && !arguments.empty()) {
    const Path element = elementOf(pathOf(target), arguments, at);
    const Operand place = passingAny();
    into(value, place, {}, isObject ? Manner::set : Manner::let);
    return write(element, place);
  }
  const Value object = isInWith ? withSubject(at) : this->value(target);
  callMember(object, "", arguments, at, {}, use, &value);
}

void ProcedureCompiler::run(const syntax::Evaluate& evaluate, Position at) {
  const auto& call = std::get<syntax::Call>(evaluate.call->is);
  // "Err" and other values that stand alone do nothing, but procedures run.
  if (call.arguments.empty())
    value(*call.called);
  else
    value(*evaluate.call);
  (void)at;
}

// ---- Declarations

void ProcedureCompiler::run(const syntax::Declare&, Position) {}
void ProcedureCompiler::run(const syntax::DeclareConstants&, Position) {}

void ProcedureCompiler::run(const syntax::Resize& resize, Position at) {
  for (const auto& each : resize.arrays) {
    const auto type = typeOfPath(*each.array);
    if (!type || (!type->isArray && !type->isAny())) refuse(at, "not-array");
    if (type->isFixed) refuse(at, "fixed");
    Type element = *type;
    // A type after As counts just for a Variant; an array keeps the element type it was declared
    // with.
    if (!each.type.name.empty() && !type->isArray)
      element = names_.typeOf(module_, each.type, 0, at);
    element.isArray = true;
    // Lower and upper bounds stand in pairs in one row. "ReDim a(5, 1 To 3)" in a module whose
    // lowest is 0 gives 0, 5, 1, 3 and the count 2. They are reserved before the first is
    // calculated, so nothing gets between them.
    const Operand bounds = next_;
    for (std::size_t i = 0; i < 2 * each.bounds.size(); ++i) passing({.value = VT_I4});
    Operand place = bounds;
    for (const syntax::Range& range : each.bounds) {
      if (range.lower)
        into(*range.lower, place, {.value = VT_I4});
      else
        emit(Op::copy, place, constant(std::int32_t(module_.source.lowest)));
      into(*range.upper, place + 1, {.value = VT_I4});
      place += 2;
    }
    const Path path = pathOf(*each.array);
    const Operand array = reach(path, path.steps.size(), true);
    emit(resize.isPreserved ? Op::resizeArray : Op::makeArray, array, bounds,
         constant(Names::initialOf(element)), std::uint16_t(each.bounds.size()));
  }
}

void ProcedureCompiler::run(const syntax::EraseArrays& erase, Position at) {
  for (const auto& each : erase.arrays) {
    const auto type = typeOfPath(*each);
    if (!type || (!type->isArray && !type->isAny())) refuse(at, "not-array");
    const Path path = pathOf(*each);
    emit(Op::eraseArray, reach(path, path.steps.size(), true), 0, 0, type->isFixed);
  }
}

// ---- Branches

void ProcedureCompiler::run(const syntax::If& branches, Position) {
  // A false condition jumps to the next branch, and a finished block jumps behind the whole. If,
  // ElseIf and Else together put two jumps into ends; the last block just runs on.
  std::vector<std::size_t> ends;
  for (std::size_t i = 0; i < branches.branches.size(); ++i) {
    const auto& branch = branches.branches[i];
    if (!branch.condition) {
      block(branch.block);
      break;
    }
    if (i > 0) beginStatement(branch.at);
    const Operand start = next_;
    const std::size_t past = jumpUnless(*branch.condition);
    next_ = start;
    block(branch.block);
    if (i + 1 < branches.branches.size()) {
      // A statement of its own: after an error "Resume Next" goes on here.
      beginStatement(branch.at);
      ends.push_back(emit(Op::jump));
    }
    land(past);
  }
  for (const std::size_t end : ends) land(end);
  beginStatement(branches.branches.back().at);
}

void ProcedureCompiler::run(const syntax::Select& select, Position) {
  Value subject = value(*select.subject);
  const Operand kept = keep(subject.type);
  // The subject is compared several times, so it gets a register of its own. A passing value is
  // moved there, one in a variable is copied: a Case that calls something which changes the
  // variable still compares the old value.
  emit(subject.isPassing ? Op::take : Op::copy, kept, subject.where);
  subject = {kept, subject.type};
  std::vector<std::size_t> ends;
  for (const auto& each : select.cases) {
    beginStatement(each.at);
    // "Case 1, 3 To 5" becomes four jumps: to the block if equal to 1, to below unless at least 3,
    // to the block if at most 5, and past the block. A subject of 4 hits with the third; 2 takes
    // the second and then the last.
    std::vector<std::size_t> hits;
    const Operand start = next_;
    const auto test = [&](Operator operation, const Expression& other) {
      return this->operation(operation, subject, value(other), {}).where;
    };
    for (const auto& one : each.tests) {
      if (one.kind == syntax::Select::Test::range) {
        const std::size_t below = emit(Op::jumpUnless, test(Operator::greaterOrEqual, *one.value));
        hits.push_back(emit(Op::jumpIf, test(Operator::lessOrEqual, *one.upper)));
        land(below);
      } else {
        hits.push_back(emit(Op::jumpIf, test(one.operation, *one.value)));
      }
      next_ = start;
    }
    // Case Else has no tests, so its block follows at once. The 0 is never landed, as the same
    // condition guards that call.
    const std::size_t past = each.tests.empty() ? 0 : emit(Op::jump);
    for (const std::size_t hit : hits) land(hit);
    block(each.block);
    beginStatement(each.at);
    ends.push_back(emit(Op::jump));
    if (!each.tests.empty()) land(past);
  }
  for (const std::size_t end : ends) land(end);
  if (!select.cases.empty()) beginStatement(select.cases.back().at);
  if (!subject.type.isPlain()) emit(Op::clear, kept, 0, 1);
}

// ---- Loops

void ProcedureCompiler::run(const syntax::For& loop, Position at) {
  meetVariable(*loop.variable);
  const auto type = typeOfPath(*loop.variable);
  if (!type || type->isArray) refuse(at, "not-variable");
  const Path path = pathOf(*loop.variable);
  // The operations for whole numbers work right on the counter's register, so a field, an element
  // or a reference can't use them.
  const bool isWhole = type->isWhole() && path.steps.empty() && !path.isReference;
  const Type limitType = type->isAny() ? Type() : *type;
  // Limit and step stand side by side, as the loop operations get just the first of the two
  // registers. Both are calculated once, so changing a variable named after To inside the block
  // doesn't move the end.
  const Operand limit = keep(limitType, 2);
  const Operand step = limit + 1;
  if (isWhole) {
    into(*loop.from, path.root, *type);
  } else {
    const Operand first = passing(*type);
    into(*loop.from, first, *type);
    write(path, first);
  }
  // The counter already has its first value here: "For i = 1 To i + 3" runs up to 4, whatever i
  // was before.
  into(*loop.to, limit, limitType);
  if (loop.step)
    into(*loop.step, step, isWhole ? Type{.value = VT_I4} : limitType);
  else
    emit(Op::copy, step, constant(std::int16_t(1)));
  const Operand counter = path.steps.empty() ? path.root : reach(path, path.steps.size(), true);
  // When there is nothing to do, as in "For i = 5 To 1", this jumps behind the loop.
  const std::size_t skip = emit(isWhole ? Op::beginWhole : Op::begin, counter, limit);
  const std::size_t start = here();
  loops_.push_back({Leaves::forLoop});
  block(loop.block);
  beginStatement(loop.end);
  // The block may have changed what the steps lead through, such as the size of an array, so the
  // place is looked up anew.
  const Operand again = path.steps.empty() ? path.root : reach(path, path.steps.size(), true);
  aim(emit(isWhole ? Op::nextWhole : Op::next, again, limit, 0, type->value), start);
  land(skip);
  leaveLoop(loops_.back());
  loops_.pop_back();
  beginStatement(loop.end);
}

void ProcedureCompiler::run(const syntax::ForEach& loop, Position at) {
  meetVariable(*loop.variable);
  const auto type = typeOfPath(*loop.variable);
  if (!type || type->isArray) refuse(at, "not-variable");
  const Operand items = keep({}, 2);
  const Operand before = next_;
  const Value collection = value(*loop.collection);
  emit(Op::beginEach, collection.where, items);
  if (next_ > before) emit(Op::clear, before, 0, next_ - before);
  next_ = before;
  const Operand item = passingAny();
  loops_.push_back({Leaves::forLoop});
  // The loop is entered at its end: nextEach fetches an item and runs on into jumpBack, or leaves
  // by end. Two items mean three times nextEach, and an empty collection doesn't reach the block.
  const std::size_t first = emit(Op::jump);
  const std::size_t start = here();
  const Operand converted = passing(*type);
  convert({item, {}}, converted, *type, Manner::pass);
  write(pathOf(*loop.variable), converted);
  block(loop.block);
  // The last statement: where errors are passed over, the one without items ends the loop.
  beginStatement(loop.end);
  land(first);
  const std::size_t end = emit(Op::nextEach, item, items);
  aim(emit(Op::jumpBack), start);
  land(end);
  // Whoever looks for an object sees by Nothing that there was none.
  if (type->value == VT_DISPATCH || type->isAny()) {
    write(pathOf(*loop.variable), constant(Names::initialOf(*type)));
  }
  // "Exit For" lands here, behind the write above, so the variable keeps the item at which the
  // loop was left.
  leaveLoop(loops_.back());
  loops_.pop_back();
  beginStatement(loop.end);
  emit(Op::clear, items, 0, 2);
  // Set after the block, whose statements reset it. It makes statement() clear item and converted,
  // which would otherwise hold on to the last object.
  keepsValues_ = true;
}

void ProcedureCompiler::run(const syntax::Loop& loop, Position at) {
  // "Exit Do" leaves the Do around a While.
  if (!loop.isWhile) loops_.push_back({Leaves::loop});
  const std::size_t start = here();
  // Emits the condition and answers the jump that leaves the loop, to be landed once the end is
  // known. Until leaves if the condition is true, While unless it is.
  const auto test = [&] {
    const Operand before = next_;
    std::size_t past = 0;
    if (loop.isUntil)
      past = emit(Op::jumpIf, value(*loop.condition).where);
    else
      past = jumpUnless(*loop.condition);
    next_ = before;
    return past;
  };
  std::optional<std::size_t> past;
  if (loop.condition && !loop.isTestedLast) past = test();
  block(loop.block);
  beginStatement(loop.end);
  if (loop.condition && loop.isTestedLast) past = test();
  aim(emit(Op::jumpBack), start);
  if (past) land(*past);
  if (!loop.isWhile) {
    leaveLoop(loops_.back());
    loops_.pop_back();
  }
  beginStatement(loop.end);
  (void)at;
}

void ProcedureCompiler::run(const syntax::With& with, Position) {
  With subject;
  const auto type = typeOfPath(*with.subject);
  if (type && type->value == VT_RECORD && !type->isArray) {
    subject.path = pathOf(*with.subject);
    // The record isn't copied; its path is kept, so the block changes the original. Its indexes
    // are kept as well, so "With a(i)" stays at one element even if the block changes i.
    keepIndexes(*subject.path);
  } else {
    // The object stays the same when the variable gets another one.
    const Operand kept = keep({.value = VT_DISPATCH});
    // If the subject can't be worked out and the error is passed over, the block finds Nothing
    // here and not what an earlier round left.
    emit(Op::copy, kept, constant(VARIANT::nothing()));
    const Operand before = next_;
    const Value object = value(*with.subject);
    emit(Op::setObject, kept, object.where, nowhere);
    if (next_ > before) emit(Op::clear, before, 0, next_ - before);
    next_ = before;
    subject.object = {kept, object.type};
  }
  const Operand kept = subject.path ? nowhere : subject.object.where;
  // Pushed after the subject is worked out, so in a nested "With .Font" the dot still means the
  // outer With.
  withs_.push_back(std::move(subject));
  block(with.block);
  withs_.pop_back();
  if (kept != nowhere) emit(Op::clear, kept, 0, 1);
}

// ---- Jumps

void ProcedureCompiler::run(const syntax::Label& label, Position at) {
  if (!labels_.emplace(keyOf(label.name), here()).second) refuse(at, "twice", label.name);
  // A label such as "10" also becomes the current line number. The cast is needed because isdigit
  // is undefined for negative chars.
  if (std::isdigit(static_cast<unsigned char>(label.name[0])))
    lineNumber_ = int(std::strtol(label.name.c_str(), nullptr, 10));
}

void ProcedureCompiler::run(const syntax::Jump& jump, Position at) {
  jumpTo(jump.isGoSub ? Op::goSub : Op::jumpBack, jump.label, at);
}

void ProcedureCompiler::run(const syntax::JumpByNumber& jump, Position at) {
  const Value number = value(*jump.number);
  // The index is taken before the table is added, so it names the new one. Labels may stand
  // further down and are just noted here: "On n GoTo A, B" wants A for entry 0 and B for entry 1.
  const std::size_t place =
      emit(Op::jumpByNumber, number.where, 0, Operand(program_.jumpTables.size()), jump.isGoSub);
  program_.jumpTables.emplace_back(jump.labels.size());
  for (std::size_t i = 0; i < jump.labels.size(); ++i)
    wantedLabels_.push_back({place, jump.labels[i], at, int(i)});
}

void ProcedureCompiler::run(const syntax::Return&, Position) {
  emit(Op::returnFromSub);
}

void ProcedureCompiler::run(const syntax::Exit& exit, Position at) {
  if (exit.what == Leaves::procedure) {
    exits_.push_back(emit(Op::jump));
    return;
  }
  // Looks from the innermost loop outwards and passes over other kinds: "Exit For" in a Do inside
  // of a For leaves both.
  for (auto loop = loops_.rbegin(); loop != loops_.rend(); ++loop) {
    if (loop->kind != exit.what) continue;
    loop->exits.push_back(emit(Op::jump));
    return;
  }
  refuse(at, "exit");
}

void ProcedureCompiler::run(const syntax::End&, Position) {
  emit(Op::halt);
}
void ProcedureCompiler::run(const syntax::StopHere&, Position at) {
  // The line number becomes a literal, as builtIn takes expressions. If GoesOnBehind answers true,
  // the jump passes over halt and the macro runs on.
  const auto line = std::make_shared<const Expression>(
      Expression{at, 1, syntax::Literal{VARIANT(std::int32_t(at.line))}});
  const std::size_t past = emit(Op::jumpIf, builtIn("GoesOnBehind", {{"", line}}, at).where);
  emit(Op::halt);
  land(past);
}

// ---- Errors and events

void ProcedureCompiler::run(const syntax::OnError& onError, Position at) {
  using enum syntax::OnError::Kind;
  if (onError.kind == goesTo)
    jumpTo(Op::onError, onError.label, at);
  else
    emit(onError.kind == resumesNext ? Op::resumeNext
         : onError.kind == off       ? Op::errorsOff
                                     : Op::clearError);
}

void ProcedureCompiler::run(const syntax::Resume& resume, Position at) {
  using enum syntax::Resume::Kind;
  // Resume alone runs the failed statement again, and "Resume Next" goes on behind it.
  if (resume.kind == label)
    jumpTo(Op::resumeAt, resume.target, at);
  else
    emit(resume.kind == next ? Op::resumeBehind : Op::resumeAgain);
}

void ProcedureCompiler::run(const syntax::RaiseEvent& event, Position at) {
  const auto& events = module_.source.events;
  std::size_t number = 0;
  while (number < events.size() && !com::sameName(events[number].name, event.name)) ++number;
  if (number == events.size() || module_.kind != Module::Kind::classModule)
    refuse(at, "unknown-event", event.name);
  const auto& parameters = events[number].parameters;
  if (event.arguments.size() != parameters.size()) refuse(at, "too-many", event.name);
  const Operand first = next_;
  // Reserved in one row first, as raiseEvent gets just the first register and the count.
  for (std::size_t i = 0; i < parameters.size(); ++i) passingAny();
  for (std::size_t i = 0; i < parameters.size(); ++i) {
    Procedure::Parameter parameter;
    parameter.type = names_.typeOf(module_, parameters[i].variable);
    if (!event.arguments[i].value) refuse(at, "argument-missing", event.name);
    argumentInto(*event.arguments[i].value, first + Operand(i), parameter,
                 !parameters[i].isByValue);
  }
  // Events count from 1 here, so the second one, at index 1, is raised as 2.
  emit(Op::raiseEvent, first, 0, Operand(number + 1), std::uint16_t(parameters.size()));
}

}  // namespace macros
