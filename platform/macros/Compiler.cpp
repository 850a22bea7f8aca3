#include "macros/Compiler.h"

#include "base/Strings.h"
#include "macros/Names.h"
#include "macros/Parser.h"
#include "macros/ProcedureCompiler.h"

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
    body.block = std::move(module->source.body);
    module->source.body.clear();
  }
  return module;
}

}  // namespace

std::variant<std::shared_ptr<const Program>, Fault> compile(const std::vector<Source>& sources,
                                                            const Surroundings& surroundings) {
  const auto program = std::make_shared<Program>();
  std::string_view place;
  const auto failed = [&](Position at, const std::string& text) {
    return Fault{.text = text, .module = std::string(place), .at = at};
  };
  Names names(*program, surroundings);
  try {
    for (const Source& source : sources) {
      place = source.name;
      program->modules.push_back(moduleOf(source));
    }
    try {
      names.declare();
    } catch (const SyntaxError&) {
      place = names.at()->name;
      throw;
    }
    for (const auto& module : program->modules) {
      place = module->name;
      for (const auto& procedure : module->procedures)
        compile(*program, names, *module, *procedure);
    }
  } catch (const SyntaxError& error) {
    return failed(error.at, error.text);
  } catch (const com::Error&) {
    // A constant that is too large, or an array.
    return failed({}, loadString("basic.syntax.too-large"));
  }
  return program;
}

}  // namespace macros
