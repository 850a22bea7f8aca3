// Cuts the text of a module into words, numbers, texts and signs.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "com/Variant.h"
#include "macros/Fault.h"

namespace macros {

struct Token {
  enum class Kind {
    word,     // names and keywords
    literal,  // numbers, texts and dates
    sign,     // "+", "<=", ":="; a "#" before a file number too
    comment,
    lineEnd,  // also ":"
    end,
    unknown,  // what no rule allows; the parser refuses it
  };

  Kind kind = Kind::end;
  std::string_view text;  // as it stands there
  Position at;
  VARIANT value = {};  // of literals
  char suffix = 0;     // of words: one of % & ! # @ $
  /// Whether blanks stand before it: "f (x)" passes a value, "f(x)" an argument list.
  bool isApart = false;

  /// A word without its suffix or brackets.
  std::string_view name() const;
  /// Keywords and names are the same in upper and lower case.
  bool is(std::string_view word) const;
};

/// All tokens of a text, comments among them, with an `end` behind them. Lines that end in " _" go
/// on. The tokens point into the text.
std::vector<Token> tokensOf(std::string_view text);

/// Words that can't be names of variables and procedures.
bool isReserved(std::string_view word);
/// Also those that are keywords in some places only: for colours in an editor.
bool isKeyword(std::string_view word);

}  // namespace macros
