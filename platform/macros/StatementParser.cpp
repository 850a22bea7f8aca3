#include "macros/StatementParser.h"

#include <algorithm>

namespace macros {

using namespace syntax;

namespace {

constexpr int deepest = 100;

}  // namespace

bool StatementParser::isAtEndOf(std::string_view word) const {
  return (now().is("End") && now(1).is(word)) || (word == "If" && now().is("EndIf"));
}

void StatementParser::expectEndOf(std::string_view word) {
  if (!isAtEndOf(word)) refuse(now().at, "expected", "End " + std::string(word));
  if (take().is("End")) take();
}

// ---- Declarations

TypeName StatementParser::typeName() {
  TypeName type;
  if (!takeIf("As")) return type;
  type.isNew = takeIf("New");
  if (now().kind != Token::Kind::word) refuse(now().at, "type", now().text);
  type.name = take().name();
  while (takeIf(".")) type.name = take().name();
  if (takeIf("*")) type.length = expression();
  return type;
}

std::vector<Range> StatementParser::bounds() {
  std::vector<Range> list;
  while (!now().is(")")) {
    ExpressionPtr first = expression();
    if (takeIf("To"))
      list.push_back({std::move(first), expression()});
    else
      list.push_back({nullptr, std::move(first)});
    if (!takeIf(",")) break;
  }
  expect(")");
  return list;
}

Variable StatementParser::variable() {
  Variable variable;
  variable.at = now().at;
  variable.hasEvents = takeIf("WithEvents");
  const Token& name = takeName();
  variable.name = name.name();
  variable.suffix = name.suffix;
  if (takeIf("(")) {
    variable.isArray = true;
    variable.bounds = bounds();
  }
  variable.type = typeName();
  return variable;
}

std::vector<Variable> StatementParser::variables() {
  std::vector<Variable> list;
  do {
    list.push_back(variable());
  } while (takeIf(","));
  return list;
}

std::vector<Constant> StatementParser::constants() {
  std::vector<Constant> list;
  do {
    const Token& name = takeName();
    Constant& constant =
        list.emplace_back(Constant{std::string(name.name()), name.suffix, name.at, typeName()});
    expect("=");
    constant.value = expression();
  } while (takeIf(","));
  return list;
}

// ---- Blocks

Block StatementParser::block(std::initializer_list<std::string_view> ends) {
  if (++nested_ > deepest) refuse(now().at, "too-deep");
  Block block;
  while (true) {
    passLineEnds();
    for (const std::string_view end : ends) {
      const std::size_t blank = end.find(' ');
      const bool isEnd = blank == end.npos ? now().is(end) : isAtEndOf(end.substr(blank + 1));
      if (!isEnd) continue;
      --nested_;
      return block;
    }
    constexpr std::string_view others[] = {"If",       "Select",   "With", "Sub",
                                           "Function", "Property", "Type", "Enum"};
    const bool isOtherEnd = std::ranges::any_of(others, [&](auto word) { return isAtEndOf(word); });
    // The next procedure begins: this one lacks its end.
    const Token& second = now(now().is("Public") || now().is("Private") ? 1 : 0);
    const bool isNextProcedure = second.is("Sub") || second.is("Function");
    if (isAtTextEnd() || isOtherEnd || isNextProcedure)
      refuse(now().at, "expected", *std::prev(ends.end()));
    statement(block);
  }
}

void StatementParser::statement(Block& block) {
  const Token& first = now();
  const bool isNumber = first.kind == Token::Kind::literal && first.value.isNumber();
  const bool startsLine = at_ == 0 || tokens_[at_ - 1].text != ":";
  const bool isLabel = startsLine && first.kind == Token::Kind::word && !isReserved(first.text) &&
                       !first.is("Close") && !first.is("Reset") && now(1).text == ":" &&
                       now(1).kind == Token::Kind::lineEnd && !now(1).isApart;
  if (isNumber || isLabel) {
    block.push_back({first.at, Label{std::string(first.text)}});
    take();
    if (isLabel || now().text == ":") take();
    return;
  }
  const Position at = now().at;
  block.push_back({at, statementNamed()});
  // "Next i, j" leaves the comma to the outer loop.
  if (!now().is(",")) expectEnd();
}

/// The statements behind Then or Else on the same line.
void StatementParser::line(Block& block) {
  if (now().kind == Token::Kind::literal) {
    const Position at = now().at;
    block.push_back({at, Jump{labelName()}});
    return;
  }
  const auto passColons = [&] {
    while (now().kind == Token::Kind::lineEnd && now().text == ":") take();
  };
  for (passColons(); !isAtEnd() && !now().is("Else"); passColons()) {
    const Position at = now().at;
    block.push_back({at, statementNamed()});
  }
}

StatementParser::Kind StatementParser::statementNamed() {
  if (++nested_ > deepest) refuse(now().at, "too-deep");
  struct Leave {
    int& nested;
    ~Leave() { --nested; }
  } leave{nested_};
  if (now().kind != Token::Kind::word) return assignmentOrCall(false);
  if (takeIf("Let")) return assignmentOrCall(false);
  if (takeIf("Call")) return assignmentOrCall(true);
  if (takeIf("Set")) {
    ExpressionPtr target = reference(true);
    expect("=");
    return Assign{std::move(target), expression(), true};
  }
  if (takeIf("Dim")) return Declare{variables()};
  if (takeIf("Static")) return Declare{variables(), true};
  if (takeIf("Const")) return DeclareConstants{constants()};
  if (takeIf("ReDim")) return resize();
  if (takeIf("Erase")) {
    EraseArrays erase;
    do {
      erase.arrays.push_back(reference(false));
    } while (takeIf(","));
    return erase;
  }
  if (takeIf("If")) return ifStatement();
  if (takeIf("Select")) return selectStatement();
  if (takeIf("For")) return forStatement();
  if (takeIf("Do")) return doStatement();
  if (takeIf("While")) {
    Loop loop;
    loop.condition = expression();
    loop.isWhile = true;
    loop.block = block({"Wend"});
    loop.end = take().at;
    return loop;
  }
  if (takeIf("With")) {
    With with{expression(), {}};
    with.block = block({"End With"});
    expectEndOf("With");
    return with;
  }
  if (takeIf("GoTo")) return Jump{labelName()};
  if (takeIf("GoSub")) return Jump{labelName(), true};
  if (takeIf("Return")) return Return();
  if (takeIf("Exit")) return exitStatement();
  if (takeIf("End")) return End();
  if (takeIf("Stop")) return StopHere();
  if (takeIf("On")) return onStatement();
  if (takeIf("Resume")) return resumeStatement();
  if (takeIf("RaiseEvent")) {
    macros::syntax::RaiseEvent event{std::string(takeName().name())};
    if (takeIf("(")) {
      event.arguments = arguments();
      expect(")");
    }
    return event;
  }
  if (now().is("Debug") && now(1).is(".") && now(2).is("Print")) {
    at_ += 3;
    return print(nullptr);
  }
  if (auto file = fileStatement()) return std::move(*file);
  return assignmentOrCall(false);
}

StatementParser::Kind StatementParser::assignmentOrCall(bool isCall) {
  const Position at = now().at;
  ExpressionPtr target = reference(!isCall);
  if (!isCall && takeIf("=")) return Assign{std::move(target), expression()};
  if (const auto* call = std::get_if<Call>(&target->is)) {
    // "f(x)" as a statement passes the value of x, like "f (x)".
    if (isCall || call->arguments.size() != 1) return Evaluate{std::move(target)};
    Call passing = *call;
    passing.arguments[0].isByValue = true;
    return Evaluate{made(at, std::move(passing))};
  }
  std::vector<Argument> given;
  if (!isCall && !isAtEnd() && !now().is("Else")) given = arguments();
  return Evaluate{made(at, Call{std::move(target), std::move(given)})};
}

StatementParser::Kind StatementParser::resize() {
  Resize resize{.isPreserved = takeIf("Preserve")};
  do {
    const Position at = now().at;
    ExpressionPtr target = reference(true);
    const auto* call = std::get_if<Call>(&target->is);
    if (!call) refuse(at, "expected", "(");
    Resize::Array& array = resize.arrays.emplace_back();
    for (const Argument& bound : call->arguments) {
      if (!bound.value) refuse(at, "bounds");
      if (bound.upper)
        array.bounds.push_back({bound.value, bound.upper});
      else
        array.bounds.push_back({nullptr, bound.value});
    }
    array.array = call->called;
    array.type = typeName();
  } while (takeIf(","));
  return resize;
}

// ---- Branches and loops

StatementParser::Kind StatementParser::ifStatement() {
  If so;
  Position at = now().at;
  ExpressionPtr condition = expression();
  if (now().is("GoTo")) {
    so.branches.push_back({std::move(condition), at, {}});
    line(so.branches.back().block);
    return so;
  }
  expect("Then");
  so.branches.push_back({std::move(condition), at, {}});
  if (!isAtEnd() || now().text == ":") {
    line(so.branches.back().block);
    if (now().is("Else")) {
      at = take().at;
      so.branches.push_back({nullptr, at, {}});
      line(so.branches.back().block);
    }
    return so;
  }
  while (true) {
    so.branches.back().block = block({"ElseIf", "Else", "End If"});
    at = now().at;
    if (takeIf("ElseIf")) {
      so.branches.push_back({expression(), at, {}});
      takeIf("Then");
    } else if (takeIf("Else")) {
      so.branches.push_back({nullptr, at, {}});
      so.branches.back().block = block({"End If"});
      break;
    } else {
      break;
    }
  }
  expectEndOf("If");
  return so;
}

Select::Test StatementParser::caseTest() {
  constexpr std::pair<std::string_view, Operator> relations[] = {
      {"=", Operator::equal},        {"<>", Operator::notEqual}, {"<", Operator::less},
      {"<=", Operator::lessOrEqual}, {">", Operator::greater},   {">=", Operator::greaterOrEqual},
  };
  const bool hasIs = takeIf("Is");
  for (const auto& [sign, operation] : relations) {
    if (takeIf(sign)) return {Select::Test::relation, operation, expression(), nullptr};
  }
  if (hasIs) refuse(now().at, "unexpected", now().text);
  ExpressionPtr value = expression();
  if (takeIf("To")) return {Select::Test::range, Operator::equal, std::move(value), expression()};
  return {Select::Test::equal, Operator::equal, std::move(value), nullptr};
}

StatementParser::Kind StatementParser::selectStatement() {
  expect("Case");
  Select select{expression()};
  passLineEnds();
  while (now().is("Case")) {
    Select::Case& each = select.cases.emplace_back();
    each.at = take().at;
    if (!takeIf("Else")) {
      do {
        each.tests.push_back(caseTest());
      } while (takeIf(","));
    }
    each.block = block({"Case", "End Select"});
  }
  expectEndOf("Select");
  return select;
}

StatementParser::Kind StatementParser::forStatement() {
  // "Next i, j" ends both loops: the comma stays for the outer one.
  const auto next = [&] {
    const Position at = take().at;
    if (!isAtEnd()) reference(false);
    return at;
  };
  const auto body = [&](Block& inner) {
    inner = block({",", "Next"});
    return next();
  };
  if (takeIf("Each")) {
    ForEach loop;
    loop.variable = reference(false);
    expect("In");
    loop.collection = expression();
    loop.end = body(loop.block);
    return loop;
  }
  For loop;
  loop.variable = reference(false);
  expect("=");
  loop.from = expression();
  expect("To");
  loop.to = expression();
  if (takeIf("Step")) loop.step = expression();
  loop.end = body(loop.block);
  return loop;
}

StatementParser::Kind StatementParser::doStatement() {
  Loop loop;
  const auto condition = [&] {
    if (now().is("While") || now().is("Until")) {
      loop.isUntil = take().is("Until");
      loop.condition = expression();
    }
  };
  condition();
  const bool isTestedFirst = loop.condition != nullptr;
  loop.block = block({"Loop"});
  loop.end = take().at;
  if (!isTestedFirst) condition();
  loop.isTestedLast = !isTestedFirst;
  return loop;
}

// ---- Jumps and errors

std::string StatementParser::labelName() {
  takeIf("GoTo");
  const Token& token = take();
  if (token.kind != Token::Kind::word && token.kind != Token::Kind::literal) {
    refuse(token.at, "label", token.text);
  }
  return std::string(token.text);
}

std::vector<std::string> StatementParser::labels() {
  std::vector<std::string> list;
  do {
    list.push_back(labelName());
  } while (takeIf(","));
  return list;
}

StatementParser::Kind StatementParser::exitStatement() {
  const Token& what = take();
  if (what.is("For")) return Exit{Leaves::forLoop};
  if (what.is("Do")) return Exit{Leaves::loop};
  if (what.is("Sub") || what.is("Function") || what.is("Property")) return Exit{Leaves::procedure};
  refuse(what.at, "unexpected", what.text);
}

StatementParser::Kind StatementParser::onStatement() {
  if (now().is("Local") && now(1).is("Error")) take();
  if (!takeIf("Error")) {
    JumpByNumber jump{expression()};
    jump.isGoSub = now().is("GoSub");
    if (!jump.isGoSub && !now().is("GoTo")) refuse(now().at, "expected", "GoTo");
    if (jump.isGoSub) take();
    jump.labels = labels();
    return jump;
  }
  if (takeIf("Resume")) {
    expect("Next");
    return OnError{OnError::resumesNext};
  }
  expect("GoTo");
  if (takeIf("-")) {
    take();
    return OnError{OnError::clears};
  }
  const std::string label = labelName();
  if (label == "0") return OnError{OnError::off};
  return OnError{OnError::goesTo, label};
}

StatementParser::Kind StatementParser::resumeStatement() {
  if (isAtEnd() || now().is("Else")) return Resume{Resume::again};
  if (takeIf("Next")) return Resume{Resume::next};
  const std::string label = labelName();
  return label == "0" ? Resume{Resume::again} : Resume{Resume::label, label};
}

}  // namespace macros
