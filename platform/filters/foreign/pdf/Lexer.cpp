/*
 * Splits page content into numbers, names, texts, brackets and operators. A token is read from the
 * front of rest_, which then moves on behind it. While source_ is set, the bytes at hand may be
 * only a beginning: extend asks for a longer view, and a token that reached the end is read again
 * from its start, as it may have been cut off. Once the source has no more, source_ is null and
 * the bytes are final.
 */
#include "filters/foreign/pdf/Lexer.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "filters/foreign/PlainNumber.h"
#include "filters/foreign/Unpack.h"

namespace foreign::pdf {

namespace {

bool isDelimiter(char c) {
  static constexpr auto delimiters = [] {
    std::array<bool, 256> are{};
    for (unsigned byte = 0; byte < 256; ++byte) {
      const char sign = static_cast<char>(byte);
      are[byte] = Lexer::isBlank(sign) ||
                  std::string_view("()<>[]{}/%").find(sign) != std::string_view::npos;
    }
    return are;
  }();
  // Without the cast, bytes from 128 on could be negative and lie outside the table.
  return delimiters[static_cast<unsigned char>(c)];
}

/// The end of the number, or null where it is none.
const char* readNumber(const char* start, const char* end, double& number) {
  if (const char* const stop = readPlainNumber(start, end, number)) return stop;
  // The fixed format knows no exponent, so here 1e5 ends before the e.
  const auto [stop, error] = std::from_chars(start, end, number, std::chars_format::fixed);
  return error == std::errc() ? stop : nullptr;
}

int digitOf(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

}  // namespace

bool Lexer::extend(std::string_view bytes) {
  const std::string_view longer = source_->more(bytes);
  if (longer.size() == bytes.size()) {
    source_ = nullptr;
    return false;
  }
  rest_ = longer;
  return true;
}

bool Lexer::takeAgain(std::string_view before, Token& token, bool isThere) {
  // A 12 at the very end may be the start of 123, so it is read again with more bytes until
  // something follows it or the source is done.
  while (source_ && rest_.empty() && extend(before)) {
    before = rest_;
    isThere = take(token);
  }
  return isThere;
}

std::string_view Lexer::rest() {
  // Takes in everything the source has, so the sizes of two rests can be compared.
  while (source_ && extend(rest_)) {
  }
  return rest_;
}

bool Lexer::take(Token& token) {
  const char* p = rest_.data();
  const char* const end = p + rest_.size();
  while (p < end && (isBlank(*p) || *p == '%')) {
    if (*p == '%') p = std::find_if(p, end, [](char c) { return c == '\n' || c == '\r'; });
    if (p < end) ++p;
  }
  rest_ = {p, static_cast<std::size_t>(end - p)};
  if (p == end) return false;

  const char first = *p;
  if ((first >= '0' && first <= '9') || first == '-' || first == '+' || first == '.') {
    token.kind = Token::Kind::number;
    token.number = 0;
    // from_chars accepts a minus but no plus.
    const char* const start = first == '+' ? p + 1 : p;
    const char* const stop = readNumber(start, end, token.number);
    // What is no number all the same counts as 0, as everywhere.
    p = stop ? stop : std::find_if(p + 1, end, isDelimiter);
  } else if (first == '/') {
    token.kind = Token::Kind::name;
    token.text.clear();
    for (++p; p < end && !isDelimiter(*p); ++p) {
      // #20 becomes a blank. A # without two digits behind it stays as it is.
      if (*p == '#' && end - p > 2 && digitOf(p[1]) >= 0 && digitOf(p[2]) >= 0) {
        token.text += static_cast<char>(digitOf(p[1]) * 16 + digitOf(p[2]));
        p += 2;
      } else {
        token.text += *p;
      }
    }
  } else if (first == '(') {
    takeText(token);
    return true;
  } else if (first == '<' && !(end - p > 1 && p[1] == '<')) {
    takeHexadecimal(token);
    return true;
  } else if (isDelimiter(first)) {
    token.kind =
        first == '[' || first == '<' || first == '{' ? Token::Kind::open : Token::Kind::close;
    const bool isDouble = (first == '<' || first == '>') && end - p > 1 && p[1] == first;
    token.text.assign(p, isDouble ? 2 : 1);
    p += token.text.size();
  } else {
    token.kind = Token::Kind::operation;
    const char* const stop = std::find_if(p, end, isDelimiter);
    token.text.assign(p, stop);
    p = stop;
  }
  rest_ = {p, static_cast<std::size_t>(end - p)};
  return true;
}

void Lexer::takeText(Token& token) {
  token.kind = Token::Kind::text;
  token.text.clear();
  std::size_t i = 1;
  // Brackets within the text are counted, so (a(b)c) ends at the last one and gives a(b)c.
  for (int depth = 1; i < rest_.size(); ++i) {
    char c = rest_[i];
    if (c == '(') ++depth;
    if (c == ')' && --depth == 0) break;
    if (c == '\\' && i + 1 < rest_.size()) {
      c = rest_[++i];
      if (c >= '0' && c <= '7') {
        int code = 0;
        std::size_t digits = 0;
        for (; digits < 3 && i + digits < rest_.size(); ++digits) {
          const char digit = rest_[i + digits];
          if (digit < '0' || digit > '7') break;
          code = code * 8 + digit - '0';
        }
        // One less, for the loop adds its own step. At most three digits are taken: \53 gives 5 *
        // 8 + 3 = 43, a plus.
        i += digits - 1;
        token.text += static_cast<char>(code);
        continue;
      }
      // A line that goes on in the next one.
      if (c == '\n') continue;
      if (c == '\r') {
        if (i + 1 < rest_.size() && rest_[i + 1] == '\n') ++i;
        continue;
      }
      constexpr std::string_view letters = "nrtbf";
      const std::size_t place = letters.find(c);
      if (place != std::string_view::npos) c = "\n\r\t\b\f"[place];
    }
    token.text += c;
  }
  skip(i + 1);
}

void Lexer::takeHexadecimal(Token& token) {
  token.kind = Token::Kind::text;
  token.text.clear();
  std::size_t i = 1;
  int high = -1;
  for (; i < rest_.size() && rest_[i] != '>'; ++i) {
    const int digit = digitOf(rest_[i]);
    if (digit < 0) continue;
    if (high < 0) {
      high = digit;
    } else {
      token.text += static_cast<char>(high * 16 + digit);
      high = -1;
    }
  }
  // A last digit without a partner is the high one: <901> gives the bytes 90 and 10.
  if (high >= 0) token.text += static_cast<char>(high * 16);
  skip(i + 1);
}

}  // namespace foreign::pdf
