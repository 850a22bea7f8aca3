/*
 * Writes the letters of TrueType faces as PostScript fonts of type 42. `Fonts::find` gives a face
 * its `Font`, whose `code` hands out places in the order in which glyphs are first asked for.
 * `definitions` writes what has been collected up to then, so it has to be called after the last
 * `code`, though its text must be run before the fonts are used.
 */
#include "filters/foreign/ps/Fonts.h"

#include <algorithm>
#include <cstdio>

#include "base/Text.h"
#include "filters/foreign/FontSubset.h"

namespace foreign::ps {

namespace {

// An encoding has 256 places, and place 0 stays with .notdef.
constexpr std::size_t lettersInPart = 255;

/// The character of a ligature that has one; 0 for others.
char16_t ligature(std::string_view letters) {
  // The order is that of Unicode from U+FB00: "fi" at index 1 gives U+FB01.
  constexpr std::string_view known[] = {"ff", "fi", "fl", "ffi", "ffl"};
  const auto found = std::ranges::find(known, letters);
  return found == std::end(known) ? 0 : static_cast<char16_t>(0xFB00 + (found - known));
}

/// The font file in strings that end where its tables end, as PostScript wants them.
std::string stringsOf(std::string_view file) {
  // Numbers in font files have their highest byte first. Nothing checks the length here, so the
  // file must be whole.
  const auto number = [&](std::size_t at, int bytes) {
    std::uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value = value << 8 | static_cast<unsigned char>(file[at + i]);
    return value;
  };
  std::vector<std::size_t> ends{file.size()};
  // The table directory starts at byte 12 with 16 bytes for each table, the offset 8 bytes into
  // them. Where one table starts, what lies before it ends.
  for (std::uint32_t i = 0; i < number(4, 2); ++i) ends.push_back(number(12 + 16 * i + 8, 4));
  std::ranges::sort(ends);
  std::string text;
  std::size_t from = 0;
  for (const std::size_t tableEnd : ends) {
    // A table of 150000 bytes becomes strings of 65000, 65000 and 20000. Equal ends add nothing.
    while (from < tableEnd) {
      // Even lengths, none longer than a string may be; the last byte is not counted.
      const std::size_t end = std::min(tableEnd, from + 65000);
      text += '<';
      for (std::size_t i = from; i < end; ++i) {
        char digits[4];
        std::snprintf(digits, sizeof digits, (i - from) % 38 == 37 ? "%02x\n" : "%02x",
                      static_cast<unsigned char>(file[i]));
        text += digits;
      }
      text += "00>\n";
      from = end;
    }
  }
  return text;
}

}  // namespace

Code Font::code(fonts::GlyphId glyph, std::string_view characters) {
  // The place is the index that the letter gets in `letters_` below. It never changes, and the
  // characters of later calls are ignored.
  const auto [place, isNew] = places_.try_emplace(glyph, letters_.size());
  if (isNew) {
    // Readers find the character by the name, as far as there is one and it is not taken.
    const std::u16string units = toUtf16(characters);
    const char16_t character = units.size() == 1 ? units[0] : ligature(characters);
    char name[16];
    std::snprintf(name, sizeof name, "uni%04X", unsigned(character));
    // Names are keys of /CharStrings, so a second glyph for "A" cannot be uni0041 too and is
    // called by its number, such as g57.
    const bool isTaken =
        std::ranges::any_of(letters_, [&](const auto& letter) { return letter.second == name; });
    letters_.emplace_back(
        glyph, character != 0 && !isTaken ? std::string(name) : 'g' + std::to_string(glyph));
  }
  // Index 254 is code 255 of part 0, index 255 is code 1 of part 1.
  return {static_cast<int>(place->second / lettersInPart),
          static_cast<int>(place->second % lettersInPart) + 1};
}

std::string Font::definition() const {
  std::vector<fonts::GlyphId> glyphs;
  for (const auto& [glyph, name] : letters_) glyphs.push_back(glyph);
  const auto file = fontSubset(*face_, glyphs);
  if (!file) return {};
  std::string text = "/" + name_ + ".file [" + stringsOf(*file) + "] def\n";
  for (std::size_t first = 0; first < letters_.size(); first += lettersInPart) {
    const std::size_t end = std::min(first + lettersInPart, letters_.size());
    // One more for .notdef.
    const std::string count = std::to_string(end - first + 1);
    text +=
        "12 dict begin /FontName " + name(static_cast<int>(first / lettersInPart)) +
        " def /FontType 42 def /PaintType 0 def /FontMatrix [1 0 0 1 0 0] def"
        " /FontBBox [0 0 0 0] def\n/Encoding 256 array 0 1 255 {1 index exch /.notdef put} for\n";
    for (std::size_t i = first; i < end; ++i) {
      text += "dup " + std::to_string(i - first + 1) + " /" + letters_[i].second + " put\n";
    }
    text += "def /CharStrings " + count + " dict dup begin /.notdef 0 def\n";
    for (std::size_t i = first; i < end; ++i) {
      // These are glyph numbers of the face, so the subset has to keep them.
      text += '/' + letters_[i].second + ' ' + std::to_string(letters_[i].first) + " def\n";
    }
    text += "end def /sfnts " + name_ + ".file def FontName currentdict end definefont pop\n";
  }
  return text;
}

Font* Fonts::find(const std::shared_ptr<const fonts::Face>& face) {
  // A refused face stays in the map as null and is not examined again.
  const auto [place, isNew] = known_.try_emplace(face.get());
  if (isNew && canEmbed(*face) && hasTable(*face, "glyf")) {
    std::string name;
    for (const char letter : face->postScriptName()) {
      // Other signs, such as blanks or brackets, could end the name in PostScript.
      if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '-') name += letter;
    }
    const bool isTaken =
        std::ranges::any_of(fonts_, [&](const auto& font) { return font->name(0) == '/' + name; });
    if (name.empty() || isTaken) name = "F" + std::to_string(known_.size());
    place->second = fonts_.emplace_back(std::make_unique<Font>(face, name)).get();
  }
  return place->second;
}

std::string Fonts::definitions() const {
  std::string text;
  for (const auto& font : fonts_) text += font->definition();
  return text;
}

}  // namespace foreign::ps
