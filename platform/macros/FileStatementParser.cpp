// Statements for files, which have a grammar of their own: "Open path For Input As #1".
#include "macros/StatementParser.h"

namespace macros {

using namespace syntax;

namespace {

std::vector<Argument> argumentsOf(auto... values) {
  std::vector<Argument> list;
  (list.push_back({"", std::move(values)}), ...);
  return list;
}

}  // namespace

Built StatementParser::built(std::string_view function, std::vector<Argument> arguments) const {
  return {std::string(function), std::move(arguments), false};
}

ExpressionPtr StatementParser::fileNumber() {
  takeIf("#");
  return expression();
}

bool StatementParser::lineHas(std::string_view word) const {
  std::size_t ahead = 0;
  while (now(ahead).kind != Token::Kind::lineEnd && now(ahead).kind != Token::Kind::end) {
    if (now(ahead++).is(word)) return true;
  }
  return false;
}

/// Words that begin such a statement may be names as well: what stands behind them tells.
std::optional<StatementParser::Kind> StatementParser::fileStatement() {
  const Token& behind = now(1);
  // "Open (path) For", "Open .Path For", but "Name (1) = x"
  const bool isPart = behind.isApart && (behind.is("(") || behind.is("."));
  const bool hasValue = behind.is("#") || behind.kind == Token::Kind::literal || behind.is("Me") ||
                        isPart || (behind.kind == Token::Kind::word && !isReserved(behind.text));
  if (now().is("Line") && behind.is("Input")) {
    take();
    take();
    ExpressionPtr file = fileNumber();
    expect(",");
    return built("LineInput", argumentsOf(std::move(file), reference(false)));
  }
  if (now().is("Close") && (hasValue || behind.kind == Token::Kind::lineEnd ||
                            behind.kind == Token::Kind::end || behind.is("Else"))) {
    take();
    std::vector<Argument> files;
    while (!isAtEnd() && !now().is("Else")) {
      files.push_back({"", fileNumber()});
      if (!takeIf(",")) break;
    }
    return built("CloseFiles", std::move(files));
  }
  if (now().is("Reset") && behind.kind == Token::Kind::lineEnd) {
    take();
    return built("CloseFiles", {});
  }
  if (!hasValue) return std::nullopt;
  if (now().is("Open") && (!isPart || lineHas("As"))) return openFile();
  if (now().is("Name") && (!isPart || lineHas("As"))) {
    take();
    ExpressionPtr from = expression();
    expect("As");
    return built("RenameFile", argumentsOf(std::move(from), expression()));
  }
  if (now().is("Error")) {
    take();
    return built("RaiseError", argumentsOf(expression()));
  }
  if ((now().is("LSet") || now().is("RSet"))) {
    const bool isLeft = take().is("LSet");
    ExpressionPtr target = reference(true);
    expect("=");
    return built(isLeft ? "AlignLeft" : "AlignRight", argumentsOf(std::move(target), expression()));
  }
  if (behind.is("#") && (now().is("Print") || now().is("Write"))) {
    const bool isPrint = take().is("Print");
    ExpressionPtr file = fileNumber();
    if (!isAtEnd()) expect(",");
    return isPrint ? print(std::move(file)) : write(std::move(file));
  }
  struct Other {
    std::string_view word, function;
    bool needsSign = false;
  };
  constexpr Other others[] = {
      {"Get", "GetValue"},         {"Put", "PutValue"},      {"Seek", "SeekTo"},
      {"Lock", "LockFile"},        {"Unlock", "UnlockFile"}, {"Input", "InputValue", true},
      {"Width", "SetWidth", true},
  };
  for (const auto& [word, function, needsSign] : others) {
    if (!now().is(word) || (needsSign && !behind.is("#"))) continue;
    take();
    std::vector<Argument> given = argumentsOf(fileNumber());
    if (takeIf(",")) {
      auto more = arguments();
      std::move(more.begin(), more.end(), std::back_inserter(given));
    }
    Built file = built(function, std::move(given));
    file.isRepeated = word == "Input";
    return file;
  }
  return std::nullopt;
}

StatementParser::Kind StatementParser::openFile() {
  const Position at = take().at;
  ExpressionPtr path = expression();
  std::string mode = "Random", access;
  ExpressionPtr length;
  if (takeIf("For")) mode = take().text;
  if (takeIf("Access")) {
    access = take().text;
    if (now().is("Write")) access += take().text;
  }
  while (now().is("Shared") || now().is("Lock") || now().is("Read") || now().is("Write")) take();
  expect("As");
  ExpressionPtr file = fileNumber();
  if (takeIf("Len")) {
    expect("=");
    length = expression();
  }
  const auto text = [&](const std::string& content) { return made(at, Literal{VARIANT(content)}); };
  return built("OpenFile", argumentsOf(std::move(path), text(mode), std::move(file), text(access),
                                       std::move(length)));
}

/// Also semicolons and blanks separate the values.
StatementParser::Kind StatementParser::write(ExpressionPtr file) {
  std::vector<Argument> given = argumentsOf(std::move(file));
  const auto isSeparator = [&] { return now().is(",") || now().is(";"); };
  while (!isAtEnd() && !now().is("Else")) {
    given.push_back({"", isSeparator() ? nullptr : expression()});
    if (isSeparator()) take();
  }
  return built("WriteValues", std::move(given));
}

/// "a; b, c": also blanks separate the values. Each is followed by its separator, or by 's' or 't'
/// where it tells what Spc or Tab do.
StatementParser::Kind StatementParser::print(ExpressionPtr file) {
  const Position at = now().at;
  const auto literal = [&](std::int32_t value) { return made(at, Literal{value}); };
  std::vector<Argument> given = argumentsOf(file ? std::move(file) : literal(0));
  while (!isAtEnd() && !now().is("Else")) {
    const Token& behind = now(1);
    const bool isNextZone = now().is("Tab") && (behind.is(";") || behind.is(",") ||
                                                behind.kind == Token::Kind::lineEnd);
    const bool isPlace = isNextZone || ((now().is("Spc") || now().is("Tab")) && behind.is("("));
    if (isNextZone) {
      take();
      given.push_back({"", nullptr});
      given.push_back({"", literal(',')});
    } else if (isPlace) {
      const char kind = take().is("Spc") ? 's' : 't';
      take();
      given.push_back({"", expression()});
      given.push_back({"", literal(kind)});
      expect(")");
    }
    const bool isSeparated = isPlace || now().is(";") || now().is(",");
    given.push_back({"", isSeparated ? nullptr : expression()});
    char separator = 0;
    if (now().is(";") || now().is(","))
      separator = take().text[0];
    else if (!isAtEnd() && !now().is("Else"))
      separator = ';';
    given.push_back({"", literal(separator)});
  }
  return built("PrintValues", std::move(given));
}

}  // namespace macros
