// The contents of pages as a row of operators, each with its operands before it.
#pragma once

#include <cstdint>
#include <deque>
#include <future>
#include <span>
#include <string_view>
#include <vector>

#include "filters/foreign/pdf/Lexer.h"

namespace foreign::pdf {

/// Short operators as numbers, to tell them apart quickly.
constexpr std::uint32_t op(std::string_view name) {
  std::uint32_t code = 0;
  for (const char c : name) code = code << 8 | static_cast<unsigned char>(c);
  return code;
}

struct Operand {
  double number = 0;
  /// A name or a text; null for a number.
  const Token* word = nullptr;

  bool is(Token::Kind kind) const { return word && word->kind == kind; }
};

struct Operation {
  /// 0 for one that is longer than all that there are.
  std::uint32_t code = 0;
  /// Of "BI" they are what the picture says of itself, and its bytes.
  std::span<const Operand> operands;
};

class Operations {
 public:
  explicit Operations(std::string_view content) : Operations(Lexer(content), inTurn) {}
  /// Large contents are read in a thread of their own, ahead of whoever carries them out.
  explicit Operations(Unpacking& content) : Operations(Lexer(content), std::launch::async) {}
  Operations(const Operations&) = delete;
  Operations& operator=(const Operations&) = delete;

  /// False at the end. The operands stay until the next one.
  bool next(Operation& operation) {
    if (at_ == here_.operations.size() && !advance()) return false;
    const auto [code, end] = here_.operations[at_++];
    operation = {code, {here_.operands.data() + begin_, end - begin_}};
    begin_ = end;
    return true;
  }

 private:
  static constexpr auto inTurn = std::launch::deferred;

  /// Some thousand operands, up to the end of an operation.
  struct Piece {
    struct Entry {
      std::uint32_t code;
      std::uint32_t end;  ///< of its operands
    };

    std::vector<Operand> operands;
    std::vector<Entry> operations;
    /// They keep their places.
    std::deque<Token> words;
  };

  Operations(Lexer lexer, std::launch when) : lexer_(lexer), when_(when) { start(); }

  void start();
  /// Goes on with the next piece, if there is one.
  bool advance();
  void fill(Piece& piece);
  bool takePicture(Piece& piece);

  Lexer lexer_;
  const std::launch when_;
  Piece here_;
  std::size_t at_ = 0;
  std::size_t begin_ = 0;
  Piece next_;
  /// Waits for the next piece at its end.
  std::future<void> coming_;
};

}  // namespace foreign::pdf
