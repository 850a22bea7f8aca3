// The words of a page's content and of the small programs in PDF files.
#pragma once

#include <string>
#include <string_view>

namespace foreign {
class Unpacking;
}

namespace foreign::pdf {

struct Token {
  enum class Kind { number, name, text, operation, open, close };

  Kind kind = Kind::number;
  double number = 0;
  /// A name without its slash, the bytes of a text, an operator, or the bracket.
  std::string text;
};

class Lexer {
 public:
  explicit Lexer(std::string_view bytes) : rest_(bytes) {}
  /// Reads them as they come.
  explicit Lexer(Unpacking& bytes) : source_(&bytes) {}

  /// False at the end. The token's store is used again.
  bool next(Token& token) {
    const std::string_view before = rest_;
    const bool isThere = take(token);
    return rest_.empty() && source_ ? takeAgain(before, token, isThere) : isThere;
  }

  /// All of it, to the end.
  std::string_view rest();
  void skip(std::size_t bytes) { rest_.remove_prefix(std::min(bytes, rest_.size())); }

  static constexpr bool isBlank(char c) {
    return c == ' ' || c == '\n' || c == '\r' || c == '\t' || c == '\f' || c == '\0';
  }

 private:
  bool take(Token& token);
  /// A word at the end of a piece may go on in the next one.
  bool takeAgain(std::string_view before, Token& token, bool isThere);
  /// Answers whether there is more of the source behind these bytes.
  bool extend(std::string_view bytes);
  void takeText(Token& token);
  void takeHexadecimal(Token& token);

  std::string_view rest_;
  /// Null when all that there is has come.
  Unpacking* source_ = nullptr;
};

}  // namespace foreign::pdf
