// Goes through the tokens of a module, as the parsers of expressions and statements do.
#pragma once

#include <initializer_list>
#include <vector>

#include "macros/Lexer.h"

namespace macros {

class TokenReader {
 public:
  /// Without comments; the last one is an `end`.
  explicit TokenReader(std::vector<Token> tokens) : tokens_(std::move(tokens)) {}

 protected:
  const Token& now(std::size_t ahead = 0) const {
    return tokens_[std::min(at_ + ahead, tokens_.size() - 1)];
  }
  const Token& take() {
    const Token& token = now();
    if (at_ + 1 < tokens_.size()) ++at_;
    return token;
  }
  bool takeIf(std::string_view word) {
    if (!now().is(word)) return false;
    take();
    return true;
  }
  void expect(std::string_view word) {
    if (!takeIf(word)) refuse(now().at, "expected", word);
  }
  bool isAtEnd() const {
    return now().kind == Token::Kind::lineEnd || now().kind == Token::Kind::end;
  }
  bool isAtTextEnd() const { return now().kind == Token::Kind::end; }
  /// A name that variables and procedures may have.
  const Token& takeName() {
    if (now().kind != Token::Kind::word || (isReserved(now().text) && now().suffix == 0)) {
      refuse(now().at, "name", now().text);
    }
    return take();
  }
  void passLineEnds() {
    while (now().kind == Token::Kind::lineEnd) take();
  }
  void expectEnd() {
    if (!isAtEnd()) refuse(now().at, "unexpected", now().text);
  }

  std::vector<Token> tokens_;
  std::size_t at_ = 0;
};

}  // namespace macros
