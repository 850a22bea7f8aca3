/*
 * Turns the sources of a project into a program, even when some parts are faulty. The sources are
 * parsed into modules first, then Names declares what these hold, and after that the procedures
 * are compiled one by one. The order matters, since code in one module may name things of another.
 * Syntax errors and com::Error are caught around each piece of work; the first fault is given back
 * beside the program, and a procedure that can't be compiled becomes one that fails when called.
 */
#include "macros/Compiler.h"

#include "base/Strings.h"
#include "macros/Names.h"
#include "macros/Parser.h"
#include "macros/ProcedureCompiler.h"
#include "names/texts/macros.h"

namespace macros {
namespace {

Module::Kind kindOf(Source::Kind kind) {
  if (kind == Source::Kind::classModule) return Module::Kind::classModule;
  return kind == Source::Kind::document ? Module::Kind::document : Module::Kind::standard;
}

std::unique_ptr<Module> moduleOf(const Source& source) {
  const bool isScript = source.kind == Source::Kind::script;
  auto module = std::make_unique<Module>();
  module->name = source.name;
  module->kind = kindOf(source.kind);
  module->host = source.host;
  module->hostName = source.handlers;
  module->source = parse(source.text, isScript);
  if (isScript) {
    syntax::Procedure& body = module->source.procedures.emplace_back();
    body.name = scriptBody;
    // The loose statements of a script become a procedure, so compile needs no case for them. What
    // a move leaves behind isn't specified, hence the clear.
    body.block = std::move(module->source.body);
    module->source.body.clear();
  }
  return module;
}

/// Whoever calls the procedure gets the fault as an error of the line where it is.
void refuseCalls(Procedure& procedure, const Fault& fault) {
  constexpr Operand cantBeDone = 17;
  const bool hasMe = procedure.module->kind == Module::Kind::classModule;
  procedure.fault = fault.text;
  procedure.code = {{.op = Op::fail, .c = cantBeDone}, {.op = Op::leave}};
  procedure.lines = {{0, fault.at.line}};
  procedure.initial = {Names::initialOf(procedure.type)};
  // One register for the result, one for Me in a class module and one for each parameter: a class
  // method with two parameters gets 4, and no variables follow.
  procedure.firstVariable = procedure.size = 1 + std::size_t(hasMe) + procedure.parameters.size();
  procedure.sharesValues = true;
}

}  // namespace

Compiled compile(const std::vector<Source>& sources, const Surroundings& surroundings,
                 std::string_view name) {
  const auto program = std::make_shared<Program>();
  program->name = name;
  std::optional<Fault> first;
  /// Does a part of the work, and answers what is wrong there.
  const auto attempt = [&](const auto& place, const auto& work) -> std::optional<Fault> {
    const auto failed = [&](Position at, const std::string& text) {
      // The place is asked only now, since the module at work changes while declare runs.
      const Fault fault{.text = text, .module = place(), .at = at};
      if (!first) first = fault;
      return fault;
    };
    try {
      work();
    } catch (const SyntaxError& error) {
      return failed(error.at, error.text);
    } catch (const com::Error&) {
      // A constant that is too large, or an array.
      return failed({}, loadString(texts::basicSyntaxTooLarge));
    }
    return std::nullopt;
  };

  for (const Source& source : sources) {
    const auto fault =
        attempt([&] { return source.name; }, [&] { program->modules.push_back(moduleOf(source)); });
    if (fault) program->unreadable.push_back(*fault);
  }
  Names names(*program, surroundings);
  const auto moduleAtWork = [&] { return names.at() ? names.at()->name : std::string(); };
  // Without declarations no procedure can be compiled, so there is no program at all. A source
  // that can't be parsed, by contrast, is noted as unreadable and the others go on.
  if (attempt(moduleAtWork, [&] { names.declare(); })) return {nullptr, first};
  for (const auto& module : program->modules) {
    for (const auto& procedure : module->procedures) {
      const auto fault = attempt([&] { return module->name; },
                                 [&] { compile(*program, names, *module, *procedure); });
      if (fault) refuseCalls(*procedure, *fault);
    }
  }
  return {program, first};
}

}  // namespace macros
