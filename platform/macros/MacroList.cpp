#include "macros/MacroList.h"

#include "base/Text.h"
#include "com/Dispatch.h"
#include "macros/Lexer.h"

namespace macros {
namespace {

/// The words of one statement, with the comments above it.
struct Line {
  std::vector<Token> words;
  std::string comment;

  bool is(std::size_t place, std::string_view word) const {
    return place < words.size() && words[place].is(word);
  }
};

std::vector<Line> linesOf(std::string_view text) {
  std::vector<Line> lines(1);
  std::string comment;
  bool isComment = false;
  for (const Token& token : tokensOf(text)) {
    Line& line = lines.back();
    if (token.kind == Token::Kind::comment) {
      isComment = true;
      if (!line.words.empty()) continue;
      const std::string_view words =
          trimmed(token.text.substr(token.text.starts_with('\'') ? 1 : 3));
      comment.append(comment.empty() ? "" : " ").append(words);
    } else if (token.kind != Token::Kind::lineEnd) {
      line.words.push_back(token);
    } else if (!line.words.empty()) {
      line.comment = std::exchange(comment, {});
      lines.emplace_back();
      isComment = false;
    } else if (!std::exchange(isComment, false)) {
      // Behind an empty line something else begins.
      comment.clear();
    }
  }
  lines.back().comment = comment;
  return lines;
}

}  // namespace

std::vector<Macro> macrosIn(const std::string& module, std::string_view text) {
  std::vector<Macro> macros;
  for (const Line& line : linesOf(text)) {
    if (line.is(0, "Option") && line.is(1, "Private")) return {};
    if (line.is(0, "Attribute") && line.is(3, "VB_Description") && line.words.size() > 5) {
      for (Macro& macro : macros) {
        if (com::sameName(macro.name, line.words[1].name()))
          macro.description = line.words[5].value.toText();
      }
    }
    std::size_t at = 0;
    while (line.is(at, "Public") || line.is(at, "Static")) ++at;
    if (!line.is(at, "Sub") || at + 1 >= line.words.size()) continue;
    const Token& name = line.words[at + 1];
    const bool takesNothing =
        line.words.size() == at + 2 || (line.is(at + 2, "(") && line.is(at + 3, ")"));
    if (name.kind != Token::Kind::word || !takesNothing) continue;
    macros.push_back({module, std::string(name.name()), line.comment, name.at.line});
  }
  return macros;
}

}  // namespace macros
