#include "base/Text.h"

#include <QString>
#include <algorithm>

namespace {

QString toQt(std::string_view text) {
  return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

}  // namespace

std::u16string toUtf16(std::string_view text) {
  return toQt(text).toStdU16String();
}

std::string toUtf8(std::u16string_view text) {
  // A byte order mark is no part of a text, nor may characters that look like one turn it round.
  while (text.starts_with(u'\uFEFF')) text.remove_prefix(1);
  QString qt(reinterpret_cast<const QChar*>(text.data()), static_cast<qsizetype>(text.size()));
  for (qsizetype i = 0; i < qt.size(); ++i) {
    if (qt[i].isHighSurrogate() && i + 1 < qt.size() && qt[i + 1].isLowSurrogate()) {
      ++i;
    } else if (qt[i].isSurrogate()) {
      qt[i] = QChar(QChar::ReplacementCharacter);
    }
  }
  return qt.toStdString();
}

std::u32string toUtf32(std::string_view text) {
  return toQt(text).toStdU32String();
}

std::string toUtf8(std::u32string_view text) {
  const auto isCharacter = [](char32_t c) { return c < 0xD800 || (c > 0xDFFF && c <= 0x10FFFF); };
  std::u32string characters(text);
  for (char32_t& c : characters) {
    if (!isCharacter(c)) c = QChar::ReplacementCharacter;
  }
  return QString::fromStdU32String(characters).toStdString();
}

bool isUtf8(std::string_view text) {
  return QByteArrayView(text.data(), static_cast<qsizetype>(text.size())).isValidUtf8();
}

bool equalsIgnoringCase(std::string_view a, std::string_view b) {
  const auto small = [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; };
  const auto [inA, inB] = std::ranges::mismatch(a, b, {}, small, small);
  if (inA == a.end() && inB == b.end()) return true;
  const auto isOther = [](char c) { return static_cast<unsigned char>(c) > 0x7F; };
  // Names are compared by the thousand, and few have letters beyond these.
  if ((inA == a.end() || !isOther(*inA)) && (inB == b.end() || !isOther(*inB))) return false;
  return toQt(a).compare(toQt(b), Qt::CaseInsensitive) == 0;
}

bool startsWithIgnoringCase(std::string_view text, std::string_view start) {
  return toQt(text).startsWith(toQt(start), Qt::CaseInsensitive);
}

bool endsWithIgnoringCase(std::string_view text, std::string_view end) {
  return toQt(text).endsWith(toQt(end), Qt::CaseInsensitive);
}

std::string toUpper(std::string_view text) {
  return toQt(text).toUpper().toStdString();
}

std::string toLower(std::string_view text) {
  std::string lower(text);
  for (char& sign : lower) {
    if (static_cast<unsigned char>(sign) >= 0x80) return toQt(text).toLower().toStdString();
    if (sign >= 'A' && sign <= 'Z') sign += 'a' - 'A';
  }
  return lower;
}

std::string_view trimmed(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\f\v";
  const auto first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::vector<std::string> split(std::string_view text, char separator) {
  std::vector<std::string> parts;
  parts.reserve(std::size_t(std::ranges::count(text, separator)) + 1);
  for (size_t begin = 0;;) {
    const auto end = text.find(separator, begin);
    parts.emplace_back(text.substr(begin, end - begin));
    if (end == std::string_view::npos) return parts;
    begin = end + 1;
  }
}

std::string firstLetters(std::string_view text, std::size_t count) {
  return text.size() <= count ? std::string(text) : toUtf8(toUtf32(text).substr(0, count));
}

std::string filled(std::string_view pattern, std::initializer_list<std::string_view> arguments) {
  std::string text;
  text.reserve(pattern.size() + 32);
  for (size_t i = 0; i < pattern.size(); ++i) {
    const bool isPlace = pattern[i] == '%' && i + 1 < pattern.size() && pattern[i + 1] >= '1' &&
                         pattern[i + 1] <= '9';
    const size_t place = isPlace ? static_cast<size_t>(pattern[i + 1] - '1') : arguments.size();
    if (place < arguments.size()) {
      text += arguments.begin()[place];
      ++i;
    } else {
      text += pattern[i];
    }
  }
  return text;
}
