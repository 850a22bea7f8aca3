// Compiles all modules of a project together.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "macros/Program.h"
#include "macros/Surroundings.h"

namespace macros {

struct Source {
  enum class Kind { standard, classModule, document, script };

  std::string name;
  std::string text;
  Kind kind = Kind::standard;
  /// Of a document: the object whose members the module knows by their names alone. Procedures
  /// whose name begins with `handlers` and "_" handle its events.
  ComPtr<IDispatch> host = {};
  std::string handlers = {};
};

struct Compiled {
  /// Without the modules that can't be read. A procedure that can't be compiled tells so when it is
  /// called; the others run. Null where nothing can.
  std::shared_ptr<const Program> program;
  /// The first one.
  std::optional<Fault> fault;
};

/// Holds no reference to the sources.
Compiled compile(const std::vector<Source>& sources, const Surroundings& surroundings,
                 std::string_view name);

/// The procedure that holds the statements of a script outside of its other procedures.
constexpr std::string_view scriptBody = "(script)";

}  // namespace macros
