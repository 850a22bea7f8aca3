/*
 * Turns text, colours and the current date into pieces of HTML and style sheets. Letters pass one
 * by one through escapedLetter, which prefers named entities and falls back on escaped UTF-8;
 * values of attributes are escaped as a whole, while names of fonts lose the signs that would do
 * harm. The functions keep no state between calls.
 */
#include "module/web/Markup.h"

#include <ctime>

#include <algorithm>
#include <cstdio>

#include "base/Text.h"

namespace web {

namespace {

/// From U+00A0 on.
constexpr std::string_view latinNames[] = {
    "nbsp",   "iexcl",  "cent",   "pound",  "curren", "yen",    "brvbar", "sect",   "uml",
    "copy",   "ordf",   "laquo",  "not",    "shy",    "reg",    "macr",   "deg",    "plusmn",
    "sup2",   "sup3",   "acute",  "micro",  "para",   "middot", "cedil",  "sup1",   "ordm",
    "raquo",  "frac14", "frac12", "frac34", "iquest", "Agrave", "Aacute", "Acirc",  "Atilde",
    "Auml",   "Aring",  "AElig",  "Ccedil", "Egrave", "Eacute", "Ecirc",  "Euml",   "Igrave",
    "Iacute", "Icirc",  "Iuml",   "ETH",    "Ntilde", "Ograve", "Oacute", "Ocirc",  "Otilde",
    "Ouml",   "times",  "Oslash", "Ugrave", "Uacute", "Ucirc",  "Uuml",   "Yacute", "THORN",
    "szlig",  "agrave", "aacute", "acirc",  "atilde", "auml",   "aring",  "aelig",  "ccedil",
    "egrave", "eacute", "ecirc",  "euml",   "igrave", "iacute", "icirc",  "iuml",   "eth",
    "ntilde", "ograve", "oacute", "ocirc",  "otilde", "ouml",   "divide", "oslash", "ugrave",
    "uacute", "ucirc",  "uuml",   "yacute", "thorn",  "yuml"};
constexpr std::pair<char32_t, std::string_view> otherNames[] = {
    {0x152, "OElig"},   {0x153, "oelig"},   {0x160, "Scaron"},  {0x161, "scaron"},
    {0x178, "Yuml"},    {0x2C6, "circ"},    {0x2DC, "tilde"},   {0x2002, "ensp"},
    {0x2003, "emsp"},   {0x2009, "thinsp"}, {0x200C, "zwnj"},   {0x200D, "zwj"},
    {0x200E, "lrm"},    {0x200F, "rlm"},    {0x2013, "ndash"},  {0x2014, "mdash"},
    {0x2018, "lsquo"},  {0x2019, "rsquo"},  {0x201A, "sbquo"},  {0x201C, "ldquo"},
    {0x201D, "rdquo"},  {0x201E, "bdquo"},  {0x2020, "dagger"}, {0x2021, "Dagger"},
    {0x2030, "permil"}, {0x20AC, "euro"}};

/// By its name if it has one, so that it is read where a server tells a wrong encoding, too.
std::string escapedLetter(char32_t letter) {
  constexpr char32_t firstLatin = 0xA0;
  std::string_view name;
  // The lower bound is tested first, as the unsigned difference would wrap below it. U+00E9 lies
  // 73 after U+00A0 and takes entry 73, "eacute"; U+0100 would need entry 96, one past the end,
  // and goes on to the other table.
  if (letter >= firstLatin && letter - firstLatin < std::size(latinNames)) {
    name = latinNames[letter - firstLatin];
  } else if (const auto other =
                 std::ranges::find(otherNames, letter, [](const auto& each) { return each.first; });
             other != std::end(otherNames)) {
    name = other->second;
  }
  return name.empty() ? escaped(toUtf8(std::u32string_view(&letter, 1)))
                      : '&' + std::string(name) + ';';
}

}  // namespace

std::string attribute(const std::string& name, const std::string& value) {
  // The blank in front lets attributes follow the name of a tag, or one another, directly.
  return ' ' + name + "=\"" + escaped(value) + '"';
}

std::string escapedLetters(std::u32string_view letters, int tabSpaces) {
  std::string all;
  bool isAfterSpace = false;
  for (const char32_t letter : letters) {
    // Browsers fold adjacent blanks into one, so every second blank of a run becomes a fixed one:
    // three blanks give plain, fixed, plain. After a fixed blank or a tab, a plain one is possible
    // again.
    const bool isSpace = letter == U' ' && !isAfterSpace;
    if (letter == U'\t') {
      for (int i = 0; i < tabSpaces; ++i) all += "&nbsp;";
    } else if (letter == U' ') {
      all += isSpace ? " " : "&nbsp;";
    } else {
      all += escapedLetter(letter);
    }
    isAfterSpace = isSpace;
  }
  return all;
}

std::string escapedInStyle(std::string_view text) {
  std::string all;
  // The signs looked for are all ASCII, so the bytes of longer UTF-8 letters are kept.
  for (const char each : text) {
    // What would end the value, or the style sheet, stands for nothing in the name of a font.
    if (std::string_view("'\"\\<>&;{}\r\n").find(each) == std::string_view::npos) all += each;
  }
  return all;
}

std::string familyInStyle(const std::string& family) {
  constexpr std::string_view kinds[] = {"serif", "sans-serif", "monospace", "cursive", "fantasy"};
  // The generic kinds must stay without quotes, or a browser would look for a font of that name.
  return std::ranges::count(kinds, family) > 0 ? family : '\'' + escapedInStyle(family) + '\'';
}

std::string colourText(colour::Rgb colour, const colour::Conversion& colours) {
  // Stored blue first and printed from the end: red 255, green 128, blue 0 is kept as 0, 128, 255
  // and gives #FF8000 if there is no profile to convert to.
  std::uint8_t pixel[] = {colour.blue, colour.green, colour.red};
  if (const colour::ProfilePtr& own = colours.space().rgb) {
    constexpr auto format = colour::PixelFormat::rgb8;
    colour::Conversion::plain()->pixels(format, format, own)->row(pixel, pixel, 1);
  }
  char text[8];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", unsigned(pixel[2]), unsigned(pixel[1]),
                unsigned(pixel[0]));
  return text;
}

std::string today() {
  const std::time_t now = std::time(nullptr);
  std::tm parts{};
  ::localtime_r(&now, &parts);
  char text[16];
  // The length comes from strftime; ten characters and the closing zero fit into the sixteen.
  return {text, std::strftime(text, sizeof text, "%m/%d/%Y", &parts)};
}

}  // namespace web
