// "#If", "#Const": lines of a module that count only under a condition.
#pragma once

#include <functional>
#include <string_view>

#include "macros/Lexer.h"
#include "macros/Syntax.h"

namespace macros {

/// The tokens without comments and without the lines whose condition does not hold.
std::vector<Token> activeTokens(std::vector<Token> tokens);

/// The value of an expression that is made of literals, operators and known names; throws
/// SyntaxError for any other. `find` gives null for an unknown name.
using ConstantFinder = std::function<const VARIANT*(std::string_view name)>;
VARIANT constantValue(const syntax::Expression& expression, const ConstantFinder& find);

}  // namespace macros
