// Reads the text of a module into its tree.
#pragma once

#include <string_view>

#include "macros/Syntax.h"

namespace macros {

/// Throws SyntaxError. In a script, statements may stand outside of procedures.
syntax::Module parse(std::string_view text, bool isScript = false);

}  // namespace macros
