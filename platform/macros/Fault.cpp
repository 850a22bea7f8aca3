#include "macros/Fault.h"

#include "base/Strings.h"
#include "base/Text.h"

namespace macros {

void refuse(Position at, std::string_view name, std::string_view word) {
  throw SyntaxError{at, filled(loadString("basic.syntax." + std::string(name)), {word})};
}

}  // namespace macros
