// Reads the statements inside a procedure.
#pragma once

#include "macros/ExpressionParser.h"

namespace macros {

class StatementParser : public ExpressionParser {
 public:
  using ExpressionParser::ExpressionParser;

 protected:
  /// Up to a line that begins with one of the words, which is left there.
  syntax::Block block(std::initializer_list<std::string_view> ends);
  void statement(syntax::Block& block);

  // Declarations stand in modules and in procedures alike.
  std::vector<syntax::Variable> variables();
  syntax::Variable variable();
  std::vector<syntax::Constant> constants();
  syntax::TypeName typeName();

  /// "End" and the word, or the two written together.
  bool isAtEndOf(std::string_view word) const;
  void expectEndOf(std::string_view word);

 private:
  using Kind = decltype(syntax::Statement::is);

  void line(syntax::Block& block);
  Kind statementNamed();
  std::optional<Kind> fileStatement();
  bool lineHas(std::string_view word) const;
  Kind assignmentOrCall(bool isCall);
  Kind ifStatement();
  Kind selectStatement();
  syntax::Select::Test caseTest();
  Kind forStatement();
  Kind doStatement();
  Kind onStatement();
  Kind resumeStatement();
  Kind exitStatement();
  Kind resize();
  Kind openFile();
  Kind print(syntax::ExpressionPtr file);
  Kind write(syntax::ExpressionPtr file);
  syntax::Built built(std::string_view function, std::vector<syntax::Argument> arguments) const;
  syntax::ExpressionPtr fileNumber();
  std::vector<syntax::Range> bounds();
  std::string labelName();
  std::vector<std::string> labels();

  int nested_ = 0;
};

}  // namespace macros
