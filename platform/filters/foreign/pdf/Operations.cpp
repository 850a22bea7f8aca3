#include "filters/foreign/pdf/Operations.h"

#include <utility>

namespace foreign::pdf {

namespace {

/// A new thread for each piece costs little then, and both pieces stay in the processor.
constexpr std::size_t enough = 1 << 16;
/// More operands belong to no operator that there is.
constexpr std::size_t mostOperands = 1 << 17;

}  // namespace

void Operations::start() {
  coming_ = std::async(when_, [this] { fill(next_); });
}

bool Operations::advance() {
  if (!coming_.valid()) return false;
  coming_.get();
  std::swap(here_, next_);
  at_ = begin_ = 0;
  if (here_.operations.empty()) return false;
  start();
  return true;
}

void Operations::fill(Piece& piece) {
  piece.operands.clear();
  piece.operations.clear();
  piece.words.clear();
  std::size_t begin = 0;
  for (Token token; piece.operands.size() - begin < mostOperands && lexer_.next(token);) {
    switch (token.kind) {
      case Token::Kind::number:
        piece.operands.push_back({token.number});
        break;
      case Token::Kind::name:
      case Token::Kind::text:
        piece.operands.push_back({0, &piece.words.emplace_back(std::move(token))});
        break;
      case Token::Kind::open:
      case Token::Kind::close:
        break;
      case Token::Kind::operation:
        if (token.text == "BI") {
          piece.operands.resize(begin);
          if (!takePicture(piece)) break;
        }
        begin = piece.operands.size();
        piece.operations.push_back(
            {token.text.size() <= 3 ? op(token.text) : 0, static_cast<std::uint32_t>(begin)});
        if (begin >= enough) return;
    }
  }
}

/// Takes a picture that stands among the operators. False when it has no end: then nothing follows.
bool Operations::takePicture(Piece& piece) {
  // The dictionary ends with the operator before the bytes.
  const std::string_view all = lexer_.rest();
  Token token;
  while (lexer_.next(token) && !(token.kind == Token::Kind::operation && token.text == "ID")) {
  }
  const std::size_t header = all.size() - lexer_.rest().size();
  lexer_.skip(1);
  const std::string_view bytes = lexer_.rest();
  std::size_t end = 0;
  for (;; ++end) {
    end = bytes.find("EI", end);
    if (end == std::string_view::npos) {
      lexer_.skip(bytes.size());
      return false;
    }
    const bool isBefore = end == 0 || Lexer::isBlank(bytes[end - 1]);
    if (isBefore && (end + 2 == bytes.size() || Lexer::isBlank(bytes[end + 2]))) break;
  }
  lexer_.skip(end + 2);
  for (const std::string_view text :
       {all.substr(0, header >= 2 ? header - 2 : 0), bytes.substr(0, end)}) {
    piece.words.push_back({.kind = Token::Kind::text, .text = std::string(text)});
    piece.operands.push_back({0, &piece.words.back()});
  }
  return true;
}

}  // namespace foreign::pdf
