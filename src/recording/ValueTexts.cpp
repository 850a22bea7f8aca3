/*
 * Turns values into the text that stands for them in a macro: numbers, truth values, strings,
 * lists of integers, colours and named constants. Nothing is kept between calls; what has to be
 * looked up comes in through `names`. Both ways of writing a colour share one choice by colour
 * model, and fall back on the colour's own text, quoted as a string literal, where no model fits.
 * Long strings and lists come back with line continuations in them, so a result may span several
 * lines of the macro.
 */
#include "module/recording/ValueTexts.h"

#include <charconv>
#include <cmath>

#include "base/Text.h"
#include "colour/ColourText.h"
#include "module/recording/MacroLines.h"

using colour::Colour;
using colour::Model;

// Writes six decimals and a point whatever the locale. The largest double has 309 digits before
// the point, so 400 characters hold any finite value. Tiny negatives round to "-0.000000" and lose
// their sign: -0.0000004 gives "0.000000".
std::string numberText(double number) {
  char text[400];
  const auto end = std::to_chars(text, std::end(text), number, std::chars_format::fixed, 6).ptr;
  const std::string_view written(text, end);
  return std::string(written == "-0.000000" ? written.substr(1) : written);
}

std::string boolText(bool on) {
  return on ? "True" : "False";
}

namespace {

constexpr std::size_t longestPiece = 800;

/// Control characters, and those that turn the direction of what stands beside them.
bool isHidden(char32_t c) {
  return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0xAD || (c >= 0x200B && c <= 0x200F) ||
         (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || c == 0xFEFF;
}

std::string nameOfHidden(char32_t c, bool isBeforeLineFeed) {
  switch (c) {
    case 8:
      return "vbBack";
    case 9:
      return "vbTab";
    case 10:
      return "vbLf";
    case 11:
      return "vbVerticalTab";
    case 12:
      return "vbFormFeed";
    case 13:
      return isBeforeLineFeed ? "vbCrLf" : "vbCr";
    default:
      // `Chr$` goes through the code page from 128 on, so codes above the control range need
      // `ChrW$`: U+200B becomes `ChrW$(8203)`.
      return joined(c < 0x20 ? "Chr$(" : "ChrW$(", std::to_string(std::uint32_t(c)), ")");
  }
}

}  // namespace

// Joins quoted runs and names of hidden characters with "&". For a"b, a carriage return, a line
// feed and c it gives "a""b" & vbCrLf & "c".
std::string textLiteral(std::string_view text) {
  const std::u32string characters = toUtf32(text);
  std::string all, piece;
  std::size_t length = 0;
  bool isQuoted = false;
  const auto part = [&](std::string_view next) {
    if (!piece.empty()) piece += " & ";
    piece += next;
  };
  const auto endQuotes = [&] {
    if (std::exchange(isQuoted, false)) piece += '"';
  };
  for (std::size_t i = 0; i < characters.size(); ++i) {
    const char32_t c = characters[i];
    // A raw line feed between quotes would end the macro's line in the middle of the string.
    if (isHidden(c)) {
      const bool isBeforeLineFeed = i + 1 < characters.size() && characters[i + 1] == U'\n';
      endQuotes();
      part(nameOfHidden(c, isBeforeLineFeed));
      // `vbCrLf` already stands for both characters, so the line feed is skipped.
      if (c == U'\r' && isBeforeLineFeed) ++i;
    } else {
      if (!std::exchange(isQuoted, true)) part("\"");
      piece += c == U'"' ? "\"\"" : toUtf8(std::u32string_view(&c, 1));
    }
    // Checked after the skip above, so a text that ends in a line break leaves no "&" without an
    // operand behind it.
    if (++length < longestPiece || i + 1 == characters.size()) continue;
    endQuotes();
    all += piece + " & _\n";
    piece.clear();
    length = 0;
  }
  endQuotes();
  all += piece;
  return all.empty() ? "\"\"" : all;
}

std::string arrayText(std::span<const int> numbers, bool bare) {
  std::string list;
  std::size_t line = 0;
  for (const int number : numbers) {
    if (!list.empty()) list += ", ";
    // The separator just added ends in the space that VBA needs before the underscore. `line` is
    // where the current line starts in `list`.
    if (list.size() - line > longestPiece) {
      list += "_\n";
      line = list.size();
    }
    list += std::to_string(number);
  }
  return bare ? list : joined("Array(", list, ")");
}

namespace {

/// What the calls that make and assign a colour have in common.
struct Spelled {
  std::string_view model;
  std::string values;
};

Spelled spelled(const Colour& colour, const macros::Surroundings& names) {
  // `convert` gets each component with its index, as Lab scales its first one differently.
  const auto values = [&](int count, auto&& convert) {
    std::string all;
    for (int i = 0; i < count; ++i)
      all += joined(i > 0 ? ", " : "", std::to_string(convert(colour[std::size_t(i)], i)));
    return all;
  };
  const auto plain = [](int value, int) { return value; };
  switch (colour.model()) {
    case Model::spot:
    case Model::tintedSpot:
    case Model::fixedPalette:
      return {"Fixed", joined(constantText(names, "kvtPaletteID", colour.palette()), ", ",
                              values(2, plain))};
    case Model::cmyk:
      return {"CMYK", values(4, plain)};
    case Model::cmyk255:
    case Model::finePrint:
      // From 0..255 to percent: 255 gives 100, 128 gives 50.
      return {"CMYK", values(4, [](int value, int) { return int(std::lround(value / 2.55)); })};
    case Model::cmy:
      return {"CMY", values(3, plain)};
    case Model::rgb:
      return {"RGB", values(3, plain)};
    case Model::rgb16:
      // 65535 is 255 * 257, so full intensity gives 255.
      return {"RGB", values(3, [](int value, int) { return value / 257; })};
    case Model::hsb:
      return {"HSB", values(3, plain)};
    case Model::hls:
      return {"HLS", values(3, plain)};
    case Model::blackWhite:
      return {"BW", boolText(colour[0] != 0)};
    case Model::grey:
      return {"Gray", values(1, plain)};
    case Model::yiq:
      return {"YIQ", values(3, plain)};
    case Model::lab:
      return {"Lab", values(3, plain)};
    case Model::lab255:
      return {"Lab", values(3, [](int value, int i) {
                // Lightness becomes percent; the other two are stored with 128 added, so 128 gives
                // 0.
                return i == 0 ? int(std::lround(value / 2.55)) : value - 128;
              })};
    default:
      // The empty model tells the callers to use the colour's text instead.
      return {};
  }
}

}  // namespace

std::string colourText(const Colour& colour, const macros::Surroundings& names) {
  const Spelled text = spelled(colour, names);
  // Inks and other colours that no numbers tell have a text of their own.
  if (text.model.empty()) return joined("CreateColor(", textLiteral(colour::toText(colour)), ")");
  return joined("Create", text.model, "Color(", text.values, ")");
}

// Begins with a dot and has no brackets, being a statement: the object must come before it.
std::string colourAssignment(const Colour& colour, const macros::Surroundings& names) {
  const Spelled text = spelled(colour, names);
  if (text.model.empty()) return joined(".AssignFromText ", textLiteral(colour::toText(colour)));
  return joined(".", text.model, "Assign ", text.values);
}

// Without such an enumeration the plain number is written.
std::string constantText(const macros::Surroundings& names, std::string_view enumeration,
                         std::int32_t value) {
  const com::Enumeration* const found = names.enumerationNamed(enumeration);
  return found ? found->format(value) : std::to_string(value);
}
