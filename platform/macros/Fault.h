// What is wrong in the text of a macro, or went wrong while it ran.
#pragma once

#include <string>

namespace macros {

struct Position {
  int line = 0;    // from 1 on; 0: nowhere in particular
  int column = 0;  // from 1 on, in bytes
};

struct Fault {
  int number = 0;  // as Err.Number tells it
  std::string text;
  std::string module;
  std::string procedure;
  Position at;
  std::string source;  // as Err.Source tells it
};

/// Thrown by lexer, parser and compiler.
struct SyntaxError {
  Position at;
  std::string text;
};

/// With a text from the resources: "basic.syntax." and the name. The word fills its place.
[[noreturn]] void refuse(Position at, std::string_view name, std::string_view word = {});

}  // namespace macros
