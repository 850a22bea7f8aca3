#include "macros/Program.h"

#include <algorithm>

#include "com/Dispatch.h"

namespace macros {

Procedure::Line Procedure::lineAt(std::size_t instruction) const {
  const auto next = std::ranges::upper_bound(lines, std::uint32_t(instruction), {}, &Line::begin);
  return next == lines.begin() ? Line() : *std::prev(next);
}

const Procedure* Module::find(std::string_view name, syntax::ProcedureKind kind) const {
  for (const auto& procedure : procedures) {
    if (procedure->kind == kind && com::sameName(procedure->name, name)) return procedure.get();
  }
  return nullptr;
}

const Procedure* Module::findCallable(std::string_view name) const {
  using enum syntax::ProcedureKind;
  for (const auto kind : {function, sub, get}) {
    if (const Procedure* found = find(name, kind)) return found;
  }
  return nullptr;
}

}  // namespace macros
