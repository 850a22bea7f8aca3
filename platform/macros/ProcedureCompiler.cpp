// The frame of a procedure, its variables and its jumps.
#include "macros/ProcedureCompiler.h"

#include "com/SafeArray.h"

namespace macros {

// One object makes one pass over the procedure. `implicit` and `keeps` are what earlier passes
// found out; `implicit` is held by reference and has to outlive the pass.
ProcedureCompiler::ProcedureCompiler(Program& program, Names& names, const Module& module,
                                     Procedure& procedure,
                                     const std::vector<syntax::Variable>& implicit,
                                     std::size_t keeps)
    : program_(program),
      names_(names),
      module_(module),
      procedure_(procedure),
      implicit_(implicit),
      mostKept_(keeps) {}

// Gives the index of the new instruction, which aim() and land() take to set a jump later.
std::size_t ProcedureCompiler::emit(Op op, Operand a, Operand b, Operand c, std::uint16_t extra) {
  procedure_.code.push_back({op, extra, a, b, c});
  return here() - 1;
}

void ProcedureCompiler::aim(std::size_t jump, std::size_t target) {
  // The distance counts from the instruction behind the jump: from 4 to 10 it is 5, from 10 back
  // to 4 it is -7.
  procedure_.code[jump].c = Operand(std::int32_t(target) - std::int32_t(jump + 1));
}

void ProcedureCompiler::beginStatement(Position at) {
  auto& lines = procedure_.lines;
  // The statement before made no instructions, so its entry is replaced. That way no two
  // neighbouring entries begin at the same instruction.
  if (!lines.empty() && lines.back().begin == here())
    lines.back() = {lines.back().begin, at.line, lineNumber_};
  else
    lines.push_back({std::uint32_t(here()), at.line, lineNumber_});
}

void ProcedureCompiler::takeNotes(const Type& type) {
  // VT_EMPTY stands for no type, as with a procedure that has no result. The mark is only set
  // here, so it outlasts a repeated pass.
  if (!type.isPlain() && type.value != VT_EMPTY) procedure_.sharesValues = true;
}

Operand ProcedureCompiler::passing(const Type& type) {
  takeNotes(type);
  if (!type.isPlain()) keepsValues_ = true;
  const Operand place = next_++;
  // The size remembers the highest place that was needed, even if next_ is lower again later.
  procedure_.size = std::max<std::size_t>(procedure_.size, next_);
  return place;
}

Operand ProcedureCompiler::keep(const Type& type, std::size_t count) {
  takeNotes(type);
  const Operand place = nextKept_;
  // Doesn't check for room. With 2 places reserved and 3 taken, the third overlaps passing values,
  // but hadRoom() is then false and compile() throws the pass away.
  nextKept_ += Operand(count);
  return place;
}

/// "With points(i)" stays at the same point when i changes.
void ProcedureCompiler::keepIndexes(Path& path) {
  for (Path::Step& step : path.steps) {
    // Such indexes were copied before and need no second copy. The place of a field is no
    // register, so fields are left alone too.
    const bool isKept = step.place >= firstKept_ && step.place < nextKept_;
    if (step.isField || isKept) continue;
    const Operand kept = keep({.value = VT_I4}, step.count);
    for (Operand i = 0; i < step.count; ++i) emit(Op::copy, kept + i, step.place + i);
    // From now on the path reads the copies, which later changes to the index variables don't
    // reach.
    step.place = kept;
  }
}

// ---- Variables

Operand ProcedureCompiler::addVariable(const VARIANT& initial, const Type& type) {
  takeNotes(type);
  // Parameters have no entry in this list. With two of them outside a class, the result is entry 0
  // and the first variable, at place 3, is entry 1. Variables therefore have to be added in the
  // order of their places.
  procedure_.initial.push_back(initial);
  const Operand place = next_++;
  procedure_.size = std::max<std::size_t>(procedure_.size, next_);
  return place;
}

void ProcedureCompiler::declareParameters() {
  // Place 0 belongs to the result even if there is none, so parameters start at 1.
  procedure_.initial.push_back(Names::initialOf(procedure_.type));
  takeNotes(procedure_.type);
  next_ = 1;
  // A function is its own result.
  if (procedure_.type.value != VT_EMPTY) {
    locals_[keyOf(procedure_.name)] = {
        .kind = Meaning::Kind::variable, .type = procedure_.type, .where = 0};
  }
  if (module_.kind == Module::Kind::classModule) {
    // In a class module one more place comes before the parameters, which then start at 2.
    ++next_;
    procedure_.sharesValues = true;
  }
  for (std::size_t i = 0; i < procedure_.parameters.size(); ++i) {
    const Procedure::Parameter& parameter = procedure_.parameters[i];
    takeNotes(parameter.type);
    const Meaning meaning{.kind = Meaning::Kind::variable,
                          .type = parameter.type,
                          .where = next_++,
                          .isReference = !parameter.isByValue};
    if (meaning.isReference) procedure_.sharesValues = true;
    // The name of a function is in locals_ already, so a parameter called like its function is
    // refused as well.
    if (!locals_.emplace(keyOf(parameter.name), meaning).second) {
      refuse(procedure_.source->parameters[i].variable.at, "twice", parameter.name);
    }
  }
  procedure_.firstVariable = next_;
  procedure_.size = next_;
}

void ProcedureCompiler::declare(const syntax::Variable& variable, bool isStatic) {
  Meaning meaning{.kind = Meaning::Kind::variable, .type = names_.typeOf(module_, variable)};
  const VARIANT initial = names_.initialOf(module_, variable, meaning.type);
  // Such variables have to outlive the call, so they go to the fields of the class, or to those of
  // the program where the module has no class. "Static" on the procedure does this to all its
  // variables.
  if (isStatic || procedure_.source->isStatic) {
    ClassModule* const type = names_.classOf(module_);
    auto& values = type ? type->fields : program_.variables;
    // Has to be read before push_back(): with 7 values there, the new one gets index 7.
    meaning.where = operandIn(type ? Room::fields : Room::variables, values.size());
    values.push_back(initial);
  } else {
    meaning.where = addVariable(initial, meaning.type);
  }
  if (!locals_.emplace(keyOf(variable.name), meaning).second) {
    refuse(variable.at, "twice", variable.name);
  }
}

void ProcedureCompiler::declareIn(const syntax::Declare& declaration) {
  for (const syntax::Variable& variable : declaration.variables)
    declare(variable, declaration.areStatic);
}

void ProcedureCompiler::declareIn(const syntax::DeclareConstants& declaration) {
  for (const syntax::Constant& constant : declaration.constants) {
    // The value is worked out while compiling, so a constant takes no register.
    const Meaning meaning{.kind = Meaning::Kind::constant,
                          .value = names_.constant(module_, *constant.value)};
    if (!locals_.emplace(keyOf(constant.name), meaning).second)
      refuse(constant.at, "twice", constant.name);
  }
}

/// "ReDim a(5)" declares what no other statement does.
void ProcedureCompiler::declareIn(const syntax::Resize& resize) {
  for (const auto& array : resize.arrays) {
    const auto* name = std::get_if<syntax::Name>(&array.array->is);
    // Only a plain name that is still unknown is declared. The walk follows the text, so a Dim of
    // the same name has to come first; behind the ReDim it would be refused as a second one.
    if (!name || locals_.contains(keyOf(name->name)) ||
        names_.find(module_, name->name).kind == Meaning::Kind::variable) {
      continue;
    }
    syntax::Variable variable;
    variable.name = name->name;
    variable.suffix = name->suffix;
    variable.at = array.array->at;
    variable.type.name = array.type.name;
    variable.isArray = true;
    declare(variable, false);
  }
}

/// All variables of a procedure exist from its beginning, wherever they are declared.
void ProcedureCompiler::declareVariables(const syntax::Block& block) {
  const auto look = [this]<class Kind>(const Kind& is) {
    constexpr bool isLoop =
        std::is_same_v<Kind, syntax::For> || std::is_same_v<Kind, syntax::ForEach>;
    constexpr bool isOther =
        std::is_same_v<Kind, syntax::With> || std::is_same_v<Kind, syntax::Select>;
    // Guesses how many values blocks will keep, added up over the whole procedure: a For inside a
    // With gives 1 + 2 = 3. A guess that is too low costs another pass.
    estimated_ += isLoop ? 2 : isOther ? 1 : 0;
    // The members of a statement decide how it is searched. A new kind that holds its statements
    // under another name would be skipped silently, with its variables undeclared.
    if constexpr (requires { declareIn(is); }) {
      declareIn(is);
    } else if constexpr (requires { is.block; }) {
      declareVariables(is.block);
    } else if constexpr (requires { is.branches; }) {
      for (const auto& branch : is.branches) declareVariables(branch.block);
    } else if constexpr (requires { is.cases; }) {
      for (const auto& each : is.cases) declareVariables(each.block);
    }
  };
  for (const syntax::Statement& statement : block) std::visit(look, statement.is);
}

void ProcedureCompiler::compile() {
  const syntax::Procedure& source = *procedure_.source;
  names_.useLocals(&locals_);
  declareParameters();
  for (const syntax::Variable& variable : implicit_) declare(variable, false);
  declareVariables(source.block);
  mostKept_ = std::max(mostKept_, estimated_);
  // The registers are in this order: result, parameters, variables, kept values, passing values.
  // With two parameters, three variables and one For outside a class, kept values begin at 6 and
  // passing ones at 8.
  firstKept_ = nextKept_ = next_;
  next_ += Operand(mostKept_);
  procedure_.size = std::max<std::size_t>(procedure_.size, next_);
  beginStatement(source.at);
  block(source.block);
  beginStatement(source.end);
  // Has to come before the next emit(), as land() aims at the instruction that follows.
  for (const std::size_t exit : exits_) land(exit);
  emit(Op::leave);
  // Labels may stand behind their jumps, so jumps are aimed only when all the code is there.
  for (const Wanted& wanted : wantedLabels_) {
    const auto label = labels_.find(keyOf(wanted.label));
    if (label == labels_.end()) refuse(wanted.at, "label", wanted.label);
    if (wanted.inTable < 0) {
      aim(wanted.jump, label->second);
    } else {
      // Here operand c holds the number of the table, so aim() would overwrite it. The distance
      // goes into the table and is counted in the same way.
      program_.jumpTables[procedure_.code[wanted.jump].c][std::size_t(wanted.inTable)] =
          Operand(std::int32_t(label->second) - std::int32_t(wanted.jump + 1));
    }
  }
}

void compile(Program& program, Names& names, const Module& module, Procedure& procedure) {
  if (procedure.source->isOutside) return;
  std::vector<syntax::Variable> implicit;
  std::size_t keeps = 0;
  // A new variable can't get its place in the middle of a pass, because kept and passing values
  // follow right behind the variables. If a pass meets an undeclared n and keeps 3 values with
  // room for 2, the next one starts with n declared and 3 places.
  while (true) {
    // Each pass appends to these lists, so they have to start empty.
    procedure.code.clear();
    procedure.lines.clear();
    procedure.initial.clear();
    ProcedureCompiler compiler(program, names, module, procedure, implicit, keeps);
    compiler.compile();
    // Variables that nobody declares were met, or blocks: once more, with places for them.
    if (compiler.undeclared().empty() && compiler.hadRoom()) break;
    keeps = compiler.keeps();
    for (syntax::Variable& variable : compiler.undeclared())
      implicit.push_back(std::move(variable));
  }
}

void ProcedureCompiler::jumpTo(Op op, const std::string& label, Position at) {
  // The jump has no target yet; compile() sets it after the last statement.
  wantedLabels_.push_back({emit(op), label, at});
}

void ProcedureCompiler::leaveLoop(Loop& loop) {
  // Has to be called when the whole loop is emitted, as its exits go to the next instruction.
  for (const std::size_t exit : loop.exits) land(exit);
}

}  // namespace macros
