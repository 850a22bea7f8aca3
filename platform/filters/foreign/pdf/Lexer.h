// The words of a page's content and of the small programs in PDF files.
#pragma once

#include <string>
#include <string_view>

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

  /// False at the end. The token's store is used again.
  bool next(Token& token);

  std::string_view rest() const { return rest_; }
  void skip(std::size_t bytes) { rest_.remove_prefix(std::min(bytes, rest_.size())); }

  static constexpr bool isBlank(char c) {
    return c == ' ' || c == '\n' || c == '\r' || c == '\t' || c == '\f' || c == '\0';
  }

 private:
  void takeText(Token& token);
  void takeHexadecimal(Token& token);

  std::string_view rest_;
};

}  // namespace foreign::pdf
