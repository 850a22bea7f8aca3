// Reads expressions.
#pragma once

#include "macros/Syntax.h"
#include "macros/TokenReader.h"

namespace macros {

class ExpressionParser : public TokenReader {
 public:
  using TokenReader::TokenReader;

  syntax::ExpressionPtr expression() { return binary(0); }

 protected:
  /// What can be assigned to or called. At the start of a statement, parentheses that stand apart
  /// begin its arguments.
  syntax::ExpressionPtr reference(bool startsStatement);
  /// Up to the closing parenthesis or the end of the statement.
  std::vector<syntax::Argument> arguments();
  /// Refuses what is nested too deeply.
  static syntax::ExpressionPtr made(Position at, decltype(syntax::Expression::is) is);

 private:
  syntax::ExpressionPtr binary(int weakest);
  syntax::ExpressionPtr unary();
  syntax::ExpressionPtr primary();
  bool opensIndex(bool startsStatement) const;
  bool opensMember() const;

  int nested_ = 0;
};

}  // namespace macros
