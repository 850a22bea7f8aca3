// Two who change the same macros: the editor and a macro, or two runs of the program.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "macros/StoredProject.h"

namespace macros {

/// A procedure with the comment right above it, or what stands before the first one, without a
/// name. Together they are the whole text.
struct ProcedureText {
  std::string name;
  std::string text;
};
std::vector<ProcedureText> proceduresOf(std::string_view text);

/// What `mine` has made of `seen`, put into `theirs`, procedure by procedure. Where both have
/// changed the same one, mine stands.
std::vector<StoredModule> merged(const std::vector<StoredModule>& seen,
                                 const std::vector<StoredModule>& mine,
                                 const std::vector<StoredModule>& theirs);

}  // namespace macros
