#include "macros/ExpressionParser.h"

#include <algorithm>

namespace macros {

using namespace syntax;

namespace {

constexpr int deepest = 200;

struct Level {
  std::string_view sign;
  Operator operation;
  int strength;
};
constexpr int strengthOfNot = 6, strengthOfMinus = 12;
constexpr Level levels[] = {
    {"Imp", Operator::implies, 1},
    {"Eqv", Operator::equivalent, 2},
    {"Xor", Operator::exclusiveOr, 3},
    {"Or", Operator::eitherOr, 4},
    {"And", Operator::bothAnd, 5},
    {"=", Operator::equal, 7},
    {"<>", Operator::notEqual, 7},
    {"><", Operator::notEqual, 7},
    {"<", Operator::less, 7},
    {"<=", Operator::lessOrEqual, 7},
    {"=<", Operator::lessOrEqual, 7},
    {">", Operator::greater, 7},
    {">=", Operator::greaterOrEqual, 7},
    {"=>", Operator::greaterOrEqual, 7},
    {"Like", Operator::like, 7},
    {"Is", Operator::is, 7},
    {"&", Operator::join, 8},
    {"+", Operator::add, 9},
    {"-", Operator::subtract, 9},
    {"Mod", Operator::modulo, 10},
    {"\\", Operator::divideWhole, 11},
    {"*", Operator::multiply, 12},
    {"/", Operator::divide, 12},
    {"^", Operator::power, 14},
};

const Level* levelOf(const Token& token) {
  const auto found =
      std::ranges::find_if(levels, [&](const Level& level) { return token.is(level.sign); });
  return found == std::end(levels) ? nullptr : found;
}

int depthOf(const ExpressionPtr& expression) {
  return expression ? expression->depth : 0;
}

struct DepthOfParts {
  int operator()(const MemberOf& member) const { return depthOf(member.object); }
  int operator()(const Call& call) const {
    int deepest = depthOf(call.called);
    for (const Argument& argument : call.arguments)
      deepest = std::max(deepest, depthOf(argument.value));
    return deepest;
  }
  int operator()(const Unary& unary) const { return depthOf(unary.operand); }
  int operator()(const Binary& binary) const {
    return std::max(depthOf(binary.left), depthOf(binary.right));
  }
  int operator()(const Parentheses& parentheses) const { return depthOf(parentheses.inner); }
  int operator()(const TypeOfIs& test) const { return depthOf(test.object); }
  int operator()(const auto&) const { return 0; }
};

}  // namespace

ExpressionPtr ExpressionParser::made(Position at, decltype(Expression::is) is) {
  const int depth = std::visit(DepthOfParts(), is) + 1;
  if (depth > deepest) refuse(at, "too-deep");
  return std::make_shared<const Expression>(Expression{at, depth, std::move(is)});
}

ExpressionPtr ExpressionParser::binary(int weakest) {
  if (++nested_ > deepest) refuse(now().at, "too-deep");
  ExpressionPtr left = unary();
  while (const Level* level = levelOf(now())) {
    if (level->strength <= weakest) break;
    const Position at = take().at;
    ExpressionPtr right = binary(level->strength);
    left = made(at, Binary{level->operation, std::move(left), std::move(right)});
  }
  --nested_;
  return left;
}

ExpressionPtr ExpressionParser::unary() {
  const Position at = now().at;
  if (takeIf("Not")) return made(at, Unary{Operator::invert, binary(strengthOfNot)});
  if (takeIf("-")) {
    // "-2 ^ 2" is -4, and "2 ^ -1" a half.
    return made(at, Unary{Operator::negate, binary(strengthOfMinus)});
  }
  if (takeIf("+")) return binary(strengthOfMinus);
  return primary();
}

ExpressionPtr ExpressionParser::primary() {
  const Token& token = now();
  if (token.kind == Token::Kind::literal) return made(take().at, Literal{token.value});
  if (token.is("TypeOf")) {
    take();
    ExpressionPtr object = reference(false);
    expect("Is");
    std::string type(takeName().name());
    while (takeIf(".")) type = take().name();
    return made(token.at, TypeOfIs{std::move(object), type});
  }
  if (token.is("New")) {
    take();
    std::string type(takeName().name());
    while (takeIf(".")) type = take().name();
    return made(token.at, New{type});
  }
  // Only a library of another system would call it, and none of these is called.
  if (token.is("AddressOf") && now(1).kind == Token::Kind::word) {
    take();
    reference(false);
    return made(token.at, Literal{VARIANT(std::int32_t(0))});
  }
  // A file number among arguments: "EOF(#1)".
  if (token.is("#") && (now(2).is(")") || now(2).is(","))) {
    take();
    return primary();
  }
  return reference(false);
}

bool ExpressionParser::opensIndex(bool startsStatement) const {
  if (!now().is("(")) return false;
  if (!startsStatement || !now().isApart) return true;
  // "f (x), y" passes arguments; "a (1) = 2" changes an element.
  std::size_t ahead = 0;
  int open = 0;
  do {
    if (now(ahead).is("(")) ++open;
    if (now(ahead).is(")")) --open;
    if (now(ahead).kind == Token::Kind::end || now(ahead).kind == Token::Kind::lineEnd) return true;
    ++ahead;
  } while (open > 0);
  return now(ahead).is("=");
}

/// "MsgBox .Name" passes a member of what With names. On a line that goes on from the one before,
/// the dot belongs to what stands there.
bool ExpressionParser::opensMember() const {
  if (!now().is(".") && !now().is("!")) return false;
  return !now().isApart || at_ == 0 || tokens_[at_ - 1].at.line != now().at.line;
}

ExpressionPtr ExpressionParser::reference(bool startsStatement) {
  const Token& first = now();
  const Position at = first.at;
  ExpressionPtr so;
  const auto word = [&](std::string_view name, VARIANT value) {
    if (!so && takeIf(name)) so = made(at, Literal{std::move(value)});
  };
  if (first.is("(")) {
    take();
    ExpressionPtr inner = expression();
    expect(")");
    so = made(at, Parentheses{std::move(inner)});
  } else if (!first.is(".") && !first.is("!")) {
    word("True", true);
    word("False", false);
    word("Nothing", VARIANT::nothing());
    word("Null", com::Null());
    word("Empty", {});
    if (!so && takeIf("Me")) so = made(at, Me());
    if (!so) {
      const Token& name = takeName();
      so = made(at, Name{std::string(name.name()), name.suffix});
    }
  }
  while (true) {
    const Position here = now().at;
    if (!so || opensMember()) {
      const bool isItem = take().is("!");
      if (now().kind != Token::Kind::word) refuse(now().at, "name", now().text);
      const std::string name(take().name());
      if (!isItem) {
        so = made(here, MemberOf{std::move(so), name});
        continue;
      }
      if (!so) so = made(here, MemberOf{nullptr, ""});
      std::vector<Argument> key;
      key.push_back({"", made(here, Literal{VARIANT(name)})});
      so = made(here, Call{std::move(so), std::move(key)});
    } else if (opensIndex(startsStatement)) {
      take();
      auto given = arguments();
      expect(")");
      so = made(here, Call{std::move(so), std::move(given)});
    } else {
      return so;
    }
  }
}

std::vector<Argument> ExpressionParser::arguments() {
  std::vector<Argument> list;
  if (now().is(")") || isAtEnd()) return list;
  while (true) {
    Argument& argument = list.emplace_back();
    if (now().kind == Token::Kind::word && now(1).is(":=")) {
      argument.name = take().name();
      take();
    }
    argument.isByValue = takeIf("ByVal");
    if (!now().is(",") && !now().is(")") && !isAtEnd()) argument.value = expression();
    if (takeIf("To")) argument.upper = expression();
    if (!takeIf(",")) return list;
  }
}

}  // namespace macros
