#include "macros/Conditions.h"

#include <map>

#include "base/Text.h"
#include "macros/ExpressionParser.h"

namespace macros {
namespace {

struct Evaluation {
  const ConstantFinder& find;
  Position at;

  VARIANT of(const syntax::ExpressionPtr& expression) const {
    return constantValue(*expression, find);
  }
  VARIANT operator()(const syntax::Literal& literal) const { return literal.value; }
  VARIANT operator()(const syntax::Parentheses& parentheses) const { return of(parentheses.inner); }
  VARIANT operator()(const syntax::Unary& unary) const {
    return operate(unary.operation, of(unary.operand), 0);
  }
  VARIANT operator()(const syntax::Binary& binary) const {
    return operate(binary.operation, of(binary.left), of(binary.right), 0);
  }
  VARIANT operator()(const syntax::Name& name) const {
    if (const VARIANT* value = find(name.name)) return *value;
    refuse(at, "constant", name.name);
  }
  VARIANT operator()(const syntax::MemberOf& member) const {
    if (const VARIANT* value = member.object ? find(member.name) : nullptr) return *value;
    refuse(at, "constant", member.name);
  }
  VARIANT operator()(const auto&) const { refuse(at, "constant"); }
};

class Filter {
 public:
  explicit Filter(std::vector<Token> tokens) : tokens_(std::move(tokens)) {}

  std::vector<Token> active() {
    std::vector<Token> line;
    for (Token& token : tokens_) {
      const bool endsLine = token.kind == Token::Kind::end ||
                            (token.kind == Token::Kind::lineEnd && token.text != ":");
      if (token.kind != Token::Kind::comment) line.push_back(std::move(token));
      if (endsLine) takeLine(std::move(line));
      if (endsLine) line.clear();
    }
    if (!conditions_.empty()) refuse(result_.back().at, "expected", "#End If");
    return std::move(result_);
  }

 private:
  /// Of one #If: whether its present lines count, and whether any did.
  struct Condition {
    bool isActive;
    bool wasActive;
  };

  bool isActive() const { return conditions_.empty() || conditions_.back().isActive; }

  void takeLine(std::vector<Token> line) {
    const bool isDirective =
        line.size() > 2 && line[0].is("#") && line[1].kind == Token::Kind::word;
    if (!isDirective) {
      if (!isActive()) line.erase(line.begin(), line.end() - 1);
      std::ranges::move(line, std::back_inserter(result_));
      return;
    }
    const Token& word = line[1];
    const bool isOuterActive =
        conditions_.size() < 2 || conditions_[conditions_.size() - 2].isActive;
    if (word.is("If")) {
      const bool holds = isActive() && valueOf(line, 2).toBool();
      conditions_.push_back({holds, holds});
    } else if (word.is("Const")) {
      if (isActive() && line.size() > 4) constants_[toLower(line[2].name())] = valueOf(line, 4);
    } else if (conditions_.empty()) {
      refuse(word.at, "unexpected", word.text);
    } else if (word.is("ElseIf") || word.is("Else")) {
      Condition& condition = conditions_.back();
      const bool isTried = isOuterActive && !condition.wasActive;
      condition.isActive = isTried && (word.is("Else") || valueOf(line, 2).toBool());
      condition.wasActive |= condition.isActive;
    } else if (word.is("End") || word.is("EndIf")) {
      conditions_.pop_back();
    } else {
      refuse(word.at, "unexpected", word.text);
    }
    result_.push_back(std::move(line.back()));
  }

  VARIANT valueOf(const std::vector<Token>& line, std::size_t begin) const {
    std::vector<Token> tokens(line.begin() + std::ptrdiff_t(begin), line.end());
    if (!tokens.back().is("Then")) tokens.push_back(Token{.at = tokens.back().at});
    const auto find = [&](std::string_view name) -> const VARIANT* {
      static const VARIANT unknown;
      const auto found = constants_.find(toLower(name));
      return found == constants_.end() ? &unknown : &found->second;
    };
    return constantValue(*ExpressionParser(std::move(tokens)).expression(), find);
  }

  std::vector<Token> tokens_;
  std::vector<Token> result_;
  std::vector<Condition> conditions_;
  // Names that macros ask for to find out about their surroundings.
  std::map<std::string, VARIANT> constants_{{"vba7", true}, {"vba6", true}};
};

}  // namespace

std::vector<Token> activeTokens(std::vector<Token> tokens) {
  return Filter(std::move(tokens)).active();
}

VARIANT constantValue(const syntax::Expression& expression, const ConstantFinder& find) {
  try {
    return std::visit(Evaluation{find, expression.at}, expression.is);
  } catch (const com::Error&) {
    refuse(expression.at, "constant");
  }
}

}  // namespace macros
