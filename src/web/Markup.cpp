#include "module/web/Markup.h"

#include <ctime>

#include <algorithm>
#include <cstdio>

#include "base/Text.h"

namespace web {

std::string attribute(const std::string& name, const std::string& value) {
  return ' ' + name + "=\"" + escaped(value) + '"';
}

std::string escapedLetters(std::u32string_view letters, int tabSpaces) {
  std::string all;
  bool isAfterSpace = false;
  for (const char32_t letter : letters) {
    const bool isSpace = letter == U' ' && !isAfterSpace;
    if (letter == U'\t') {
      for (int i = 0; i < tabSpaces; ++i) all += "&nbsp;";
    } else if (letter == U' ') {
      all += isSpace ? " " : "&nbsp;";
    } else {
      all += escaped(toUtf8(std::u32string_view(&letter, 1)));
    }
    isAfterSpace = isSpace;
  }
  return all;
}

std::string escapedInStyle(std::string_view text) {
  std::string all;
  for (const char each : text) {
    // What would end the value, or the style sheet, stands for nothing in the name of a font.
    if (std::string_view("'\"\\<>&;{}\r\n").find(each) == std::string_view::npos) all += each;
  }
  return all;
}

std::string familyInStyle(const std::string& family) {
  constexpr std::string_view kinds[] = {"serif", "sans-serif", "monospace", "cursive", "fantasy"};
  return std::ranges::count(kinds, family) > 0 ? family : '\'' + escapedInStyle(family) + '\'';
}

std::string colourText(colour::Rgb colour) {
  char text[8];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", unsigned(colour.red), unsigned(colour.green),
                unsigned(colour.blue));
  return text;
}

std::string today() {
  const std::time_t now = std::time(nullptr);
  std::tm parts{};
  ::localtime_r(&now, &parts);
  char text[16];
  return {text, std::strftime(text, sizeof text, "%m/%d/%Y", &parts)};
}

}  // namespace web
