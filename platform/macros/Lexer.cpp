#include "macros/Lexer.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "com/Dispatch.h"
#include "com/WrittenValues.h"

namespace macros {
namespace {

constexpr std::string_view reserved[] = {
    "And",      "As",      "Boolean",    "ByRef",      "Byte",   "ByVal",      "Call",
    "Case",     "Const",   "Currency",   "Declare",    "Dim",    "Do",         "Double",
    "Each",     "Else",    "ElseIf",     "Empty",      "End",    "EndIf",      "Enum",
    "Eqv",      "Erase",   "Event",      "Exit",       "False",  "For",        "Friend",
    "Function", "Global",  "GoSub",      "GoTo",       "If",     "Imp",        "Implements",
    "In",       "Integer", "Is",         "Let",        "Like",   "Long",       "Loop",
    "LSet",     "Me",      "Mod",        "New",        "Next",   "Not",        "Nothing",
    "Null",     "On",      "Option",     "Optional",   "Or",     "ParamArray", "Preserve",
    "Private",  "Public",  "RaiseEvent", "ReDim",      "Rem",    "Resume",     "Return",
    "RSet",     "Select",  "Set",        "Single",     "Static", "Stop",       "Sub",
    "Then",     "To",      "True",       "Type",       "TypeOf", "Until",      "Variant",
    "Wend",     "While",   "With",       "WithEvents", "Xor",
};
constexpr std::string_view contextual[] = {
    "Access",  "Alias",  "Append",   "Attribute", "Base", "Binary", "Close",
    "Compare", "Date",   "Error",    "Explicit",  "Get",  "Input",  "Lib",
    "Line",    "Lock",   "Mid",      "Module",    "Name", "Object", "Open",
    "Output",  "Print",  "Property", "PtrSafe",   "Put",  "Random", "Read",
    "Seek",    "Shared", "Step",     "String",    "Text", "Unlock", "Write",
};

bool isIn(std::span<const std::string_view> words, std::string_view word) {
  return std::ranges::any_of(words,
                             [&](std::string_view each) { return com::sameName(each, word); });
}

bool isDigit(char c) {
  return c >= '0' && c <= '9';
}
bool isBlank(char c) {
  return c == ' ' || c == '\t' || c == '\xA0';
}
/// Letters of all scripts may stand in names.
bool startsWord(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || (c & 0x80);
}
bool isInWord(char c) {
  return startsWord(c) || isDigit(c);
}

class Lexer {
 public:
  explicit Lexer(std::string_view text) : text_(text) {
    if (text_.starts_with("\xEF\xBB\xBF")) at_ = lineStart_ = 3;
  }

  std::vector<Token> all() {
    std::vector<Token> tokens;
    do {
      tokens.push_back(next());
      const Token& last = tokens.back();
      isBehindValue_ = last.kind == Token::Kind::literal || last.text == ")" ||
                       (last.kind == Token::Kind::word && !isReserved(last.text));
    } while (tokens.back().kind != Token::Kind::end);
    return tokens;
  }

 private:
  char now(std::size_t ahead = 0) const {
    return at_ + ahead < text_.size() ? text_[at_ + ahead] : '\0';
  }
  bool isAtLineEnd() const { return at_ >= text_.size() || now() == '\n' || now() == '\r'; }

  void passLineEnd() {
    if (now() == '\r') ++at_;
    if (now() == '\n') ++at_;
    ++line_;
    lineStart_ = at_;
  }

  /// Whether blanks, or lines that go on, were passed.
  bool passBlanks() {
    const std::size_t begin = at_;
    while (true) {
      while (isBlank(now()) && at_ < text_.size()) ++at_;
      if (now() != '_' || at_ == begin) break;
      std::size_t end = at_ + 1;
      while (end < text_.size() && isBlank(text_[end])) ++end;
      if (end < text_.size() && text_[end] != '\n' && text_[end] != '\r') break;
      if (end >= text_.size()) break;
      at_ = end;
      passLineEnd();
    }
    return at_ != begin;
  }

  Token next() {
    const bool isApart = passBlanks();
    Token token{.at = {line_, int(at_ - lineStart_) + 1}, .isApart = isApart};
    const std::size_t begin = at_;
    read(token);
    token.text = text_.substr(begin, at_ - begin);
    return token;
  }

  void read(Token& token) {
    using enum Token::Kind;
    if (at_ >= text_.size()) return;
    const char c = now();
    // Otherwise it stands before the number of an open file.
    if (c == '#' && readDate(token)) return;
    if (isAtLineEnd()) {
      token.kind = lineEnd;
      passLineEnd();
    } else if (c == ':' && now(1) != '=') {
      token.kind = lineEnd;
      ++at_;
    } else if (c == '\'') {
      passComment(token);
    } else if (startsWord(c)) {
      readWord(token);
    } else if (isDigit(c) || (c == '.' && isDigit(now(1)))) {
      readNumber(token);
    } else if (c == '&' && (std::string_view("HhOo").find(now(1)) != std::string_view::npos ||
                            (isDigit(now(1)) && !isBehindValue_))) {
      readBased(token);
    } else if (c == '"') {
      readText(token);
    } else if (c == '[') {
      readBracketed(token);
    } else {
      readSign(token);
    }
  }

  void passComment(Token& token) {
    token.kind = Token::Kind::comment;
    while (!isAtLineEnd()) {
      // A comment too goes on behind " _".
      if (now() == '_' && isBlank(text_[at_ - 1]) && (now(1) == '\n' || now(1) == '\r')) {
        ++at_;
        passLineEnd();
      } else {
        ++at_;
      }
    }
  }

  void readWord(Token& token) {
    const std::size_t begin = at_;
    while (isInWord(now())) ++at_;
    token.kind = Token::Kind::word;
    if (com::sameName(text_.substr(begin, at_ - begin), "Rem")) return passComment(token);
    // "a&b" and "a&(b)" join, "a!b" leads to a member.
    const char suffix = now(), behind = now(1);
    const bool isOperator = isInWord(behind) ||
                            (suffix == '&' && (behind == '"' || behind == '(')) ||
                            (suffix == '!' && behind == '[');
    if (suffix != '\0' && std::string_view("%&!#@$").find(suffix) != std::string_view::npos &&
        !isOperator) {
      token.suffix = suffix;
      ++at_;
    }
  }

  void readBracketed(Token& token) {
    const std::size_t end = text_.find_first_of("]\r\n", at_);
    if (end == text_.npos || text_[end] != ']') return readSign(token);
    token.kind = Token::Kind::word;
    at_ = end + 1;
  }

  void readNumber(Token& token) {
    token.kind = Token::Kind::literal;
    const char* const begin = text_.data() + at_;
    bool isWhole = true;
    while (isDigit(now())) ++at_;
    if (now() == '.') {
      isWhole = false;
      ++at_;
      while (isDigit(now())) ++at_;
    }
    std::string written(begin, text_.data() + at_);
    const bool isSigned = now(1) == '+' || now(1) == '-';
    if (std::string_view("eEdD").find(now()) != std::string_view::npos && now() != '\0' &&
        isDigit(now(isSigned ? 2 : 1))) {
      isWhole = false;
      written += 'e';
      ++at_;
      if (isSigned) written += text_[at_++];
      while (isDigit(now())) written += text_[at_++];
    }
    double number = 0;
    if (written.starts_with('.')) written.insert(0, 1, '0');
    const auto read = std::from_chars(written.data(), written.data() + written.size(), number);
    if (read.ec != std::errc()) number = written.find("e-") == written.npos ? HUGE_VAL : 0;
    if (isWhole && now() == '^' && !isPower()) {
      ++at_;
      std::int64_t whole = 0;
      const auto all = std::from_chars(written.data(), written.data() + written.size(), whole);
      token.value = whole;
      if (all.ec != std::errc()) token.kind = Token::Kind::unknown;
      return;
    }
    finishNumber(token, number, isWhole);
  }

  /// "5^" is a LongLong, while "5^2" and "5^n" are powers.
  bool isPower() const {
    std::size_t next = at_ + 1;
    while (next < text_.size() && isBlank(text_[next])) ++next;
    if (next == text_.size()) return false;
    const char c = text_[next];
    if (c == '+' || c == '-') return next == at_ + 1;
    if (!startsWord(c)) return isDigit(c) || c == '(' || c == '.';
    std::size_t end = next;
    while (end < text_.size() && isInWord(text_[end])) ++end;
    return !isKeyword(text_.substr(next, end - next));
  }

  void finishNumber(Token& token, double number, bool isWhole) {
    VARTYPE type = !isWhole || number > INT32_MAX ? VT_R8 : number > INT16_MAX ? VT_I4 : VT_I2;
    switch (now()) {
      case '%':
        type = VT_I2;
        break;
      case '&':
        type = VT_I4;
        break;
      case '!':
        type = VT_R4;
        break;
      case '#':
        type = VT_R8;
        break;
      case '@':
        type = VT_CY;
        break;
      default:
        --at_;
    }
    ++at_;
    try {
      if (!std::isfinite(number)) throw com::Error(DISP_E_OVERFLOW);
      token.value = VARIANT(number).to(type);
    } catch (const com::Error&) {
      token.kind = Token::Kind::unknown;
    }
  }

  void readBased(Token& token) {
    token.kind = Token::Kind::literal;
    const int base = now(1) == 'H' || now(1) == 'h' ? 16 : 8;
    at_ += isDigit(now(1)) ? 1 : 2;
    std::uint64_t number = 0;
    const char* const begin = text_.data() + at_;
    const auto read = std::from_chars(begin, text_.data() + text_.size(), number, base);
    at_ += std::size_t(read.ptr - begin);
    if (read.ec == std::errc() && now() == '^') {
      ++at_;
      token.value = std::int64_t(number);
      return;
    }
    if (read.ec != std::errc() || number > UINT32_MAX) {
      token.kind = Token::Kind::unknown;
      return;
    }
    const bool isLong = now() == '&';
    if (isLong || now() == '%') ++at_;
    if (!isLong && number <= UINT16_MAX)
      token.value = std::int16_t(number);
    else
      token.value = std::int32_t(number);
  }

  void readText(Token& token) {
    std::string content;
    for (++at_; !isAtLineEnd(); ++at_) {
      if (now() == '"') {
        if (now(1) != '"') break;
        ++at_;
      }
      content += now();
    }
    if (now() == '"') ++at_;
    token.kind = Token::Kind::literal;
    token.value = VARIANT(content);
  }

  /// "#12/26/2026 6:00 PM#"; any other "#" is a sign.
  bool readDate(Token& token) {
    const std::size_t end = text_.find_first_of("#\r\n", at_ + 1);
    if (end == text_.npos || text_[end] != '#') return false;
    const std::string_view text = text_.substr(at_ + 1, end - at_ - 1);
    // "Print #1, 5, #3/4/2005#": a comma stands behind the number of a file.
    if (text.find(',') < text.find_first_of(" /-:")) return false;
    const auto date = com::readDate(text);
    if (!date) return false;
    token.kind = Token::Kind::literal;
    token.value = *date;
    at_ = end + 1;
    return true;
  }

  void readSign(Token& token) {
    constexpr std::string_view pairs[] = {"<=", ">=", "<>", ":=", "=<", "=>", "><"};
    constexpr std::string_view single = "+-*/\\^&=<>().,;!#?@$%";
    token.kind = Token::Kind::sign;
    const auto isPair = [&](std::string_view pair) { return text_.substr(at_, 2) == pair; };
    if (std::ranges::any_of(pairs, isPair)) {
      at_ += 2;
    } else {
      if (single.find(now()) == single.npos) token.kind = Token::Kind::unknown;
      ++at_;
    }
  }

  std::string_view text_;
  std::size_t at_ = 0;
  std::size_t lineStart_ = 0;
  int line_ = 1;
  /// What "&" means there: it joins, or begins a number.
  bool isBehindValue_ = false;
};

}  // namespace

std::string_view Token::name() const {
  if (text.starts_with('[')) return text.substr(1, text.size() - 2);
  return text.substr(0, text.size() - (suffix != 0));
}

bool Token::is(std::string_view word) const {
  return kind == Kind::sign ? text == word
                            : kind == Kind::word && suffix == 0 && com::sameName(text, word);
}

std::vector<Token> tokensOf(std::string_view text) {
  return Lexer(text).all();
}

bool isReserved(std::string_view word) {
  return isIn(reserved, word);
}

bool isKeyword(std::string_view word) {
  return isReserved(word) || isIn(contextual, word);
}

}  // namespace macros
