#include "filters/foreign/pdf/FontReader.h"

#include <qpdf/QPDF.hh>

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "filters/foreign/FontNames.h"
#include "filters/foreign/Signs.h"
#include "filters/foreign/pdf/FontProgram.h"
#include "filters/foreign/pdf/Function.h"
#include "filters/foreign/pdf/GlyphNames.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Lexer.h"
#include "filters/foreign/pdf/StandardFonts.h"

namespace foreign::pdf {

namespace {

using Object = QPDFObjectHandle;

/// Ligatures are a matter of the font, not of the text.
std::string utf8(char32_t character) {
  constexpr const char* ligatures[] = {"ff", "fi", "fl", "ffi", "ffl"};
  if (character >= 0xFB00 && character <= 0xFB04) return ligatures[character - 0xFB00];
  if (character < 0x10000) return toUtf8(std::u16string(1, static_cast<char16_t>(character)));
  character -= 0x10000;
  return toUtf8(std::u16string{static_cast<char16_t>(0xD800 + (character >> 10)),
                               static_cast<char16_t>(0xDC00 + (character & 0x3FF))});
}

std::string ofUtf16Bytes(std::string_view bytes) {
  std::u16string text;
  for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
    text += static_cast<char16_t>(static_cast<unsigned char>(bytes[i]) << 8 |
                                  static_cast<unsigned char>(bytes[i + 1]));
  }
  return text.size() == 1 ? utf8(text[0]) : toUtf8(text);
}

unsigned codeOf(std::string_view bytes) {
  unsigned code = 0;
  for (const char byte : bytes) code = code << 8 | static_cast<unsigned char>(byte);
  return code;
}

/// The table from codes to characters that most files have.
void readCharacterMap(std::string_view map, ReadFont& font) {
  Lexer lexer(map);
  Token token;
  std::vector<std::string> texts;
  bool isRange = false;
  bool isTable = false;
  bool isList = false;
  while (lexer.next(token)) {
    if (token.kind == Token::Kind::operation) {
      isRange = token.text == "beginbfrange";
      isTable = isRange || token.text == "beginbfchar";
      isList = false;
      texts.clear();
      continue;
    }
    if (!isTable) continue;
    if (token.kind == Token::Kind::open) isList = true;
    if (token.kind == Token::Kind::text) texts.push_back(token.text);
    if (!isRange) {
      if (texts.size() == 2) {
        font.characters[codeOf(texts[0])] = ofUtf16Bytes(texts[1]);
        texts.clear();
      }
      continue;
    }
    if (isList ? token.kind != Token::Kind::close : texts.size() < 3) continue;
    if (texts.size() < 3) {
      texts.clear();
      isList = false;
      continue;
    }
    const unsigned first = codeOf(texts[0]);
    const unsigned last = std::min(codeOf(texts[1]), first + 0xFFFF);
    for (unsigned code = first; code <= last && code >= first; ++code) {
      if (isList) {
        if (code - first + 2 >= texts.size()) break;
        font.characters[code] = ofUtf16Bytes(texts[code - first + 2]);
      } else {
        std::string& text = texts[2];
        font.characters[code] = ofUtf16Bytes(text);
        // The last byte counts on, with a carry.
        for (std::size_t i = text.size(); i-- > 0 && ++text[i] == 0;) {
        }
      }
    }
    texts.clear();
    isList = false;
  }
}

std::shared_ptr<const FontProgram> programOf(Object descriptor, fonts::Style& style) {
  std::string file;
  for (const char* key : {"/FontFile", "/FontFile2", "/FontFile3"}) {
    if (file.empty() && descriptor.isDictionary()) file = contentOf(descriptor.getKey(key));
  }
  auto program = std::make_shared<FontProgram>(std::move(file));
  Object key = descriptor.isDictionary() ? descriptor.getKey("/FontName") : Object::newNull();
  const std::string name = key.isName() ? key.getName() : std::string();
  const bool tellsStyle =
      std::ranges::any_of(std::initializer_list<const char*>{"-Regular", "-Italic", "-Oblique"},
                          [&](const char* style) { return name.ends_with(style); });
  // Many names don't tell that a font is bold; but some programs say so of all fonts.
  if (style.weight == 400 && !tellsStyle && program->isBold()) style.weight = 700;
  return program;
}

enum Flag { fixedPitch = 1, serif = 2, script = 8, forcedBold = 1 << 18 };

int flagsOf(Object descriptor) {
  Object flags = descriptor.isDictionary() ? descriptor.getKey("/Flags") : Object::newNull();
  return flags.isInteger() ? flags.getIntValueAsInt() : 0;
}

/// From the descriptor, from the letters themselves, or else from the name.
std::string likenessOf(Object descriptor, const ReadFont& font) {
  const int set = flagsOf(descriptor);
  if (set & fixedPitch) return "monospace";
  if (set & serif) return "serif";
  if (set & script) return "cursive";
  if (font.program && font.program->isSound()) {
    if (font.program->isFixedPitch()) return "monospace";
    if (const auto hasSerifs = font.program->hasSerifs())
      return *hasSerifs ? "serif" : "sans-serif";
  }
  return kindOfFont(font.family);
}

void readDescriptor(Object descriptor, ReadFont& font) {
  if (!descriptor.isDictionary()) return;
  if (Object family = descriptor.getKey("/FontFamily"); family.isString()) {
    font.family = family.getUTF8Value();
  }
  if (Object weight = descriptor.getKey("/FontWeight"); weight.isNumber()) {
    font.style.weight = std::clamp(toUnit(weight.getNumericValue()) / 100 * 100, 100, 900);
  } else if (flagsOf(descriptor) & forcedBold && font.style.weight == 400) {
    font.style.weight = 700;
  }
  if (Object angle = descriptor.getKey("/ItalicAngle"); angle.isNumber()) {
    font.style.italic = font.style.italic || angle.getNumericValue() != 0;
  }
}

void readWide(Object font, ReadFont& result) {
  Object descendants = font.getKey("/DescendantFonts");
  if (!descendants.isArray() || descendants.getArrayNItems() == 0) return;
  Object letters = descendants.getArrayItem(0);
  if (!letters.isDictionary()) return;
  readDescriptor(letters.getKey("/FontDescriptor"), result);
  Object usual = letters.getKey("/DW");
  result.usualWidth = usual.isNumber() ? usual.getNumericValue() / 1000 : 1;
  Object widths = letters.getKey("/W");
  const int count = widths.isArray() ? widths.getArrayNItems() : 0;
  const auto number = [](Object object) {
    return object.isNumber() ? std::clamp(object.getNumericValue(), 0.0, 1e6) : 0;
  };
  for (int i = 0; i + 1 < count;) {
    const auto first = static_cast<unsigned>(number(widths.getArrayItem(i)));
    Object next = widths.getArrayItem(i + 1);
    if (next.isArray()) {
      for (int k = 0; k < next.getArrayNItems(); ++k) {
        result.widths[first + static_cast<unsigned>(k)] = number(next.getArrayItem(k)) / 1000;
      }
      i += 2;
    } else {
      if (i + 2 >= count) break;
      const auto last = std::min(static_cast<unsigned>(number(next)), 0xFFFFu);
      for (unsigned code = first; code <= last; ++code) {
        result.widths[code] = number(widths.getArrayItem(i + 2)) / 1000;
      }
      i += 3;
    }
  }
  Object encoding = font.getKey("/Encoding");
  const std::string codes = encoding.isName() ? encoding.getName() : "";
  result.isVertical = codes.ends_with("-V");
  result.isInUnicode = codes.starts_with("/Uni") && codes.find("UTF8") == std::string::npos;
  result.program = programOf(letters.getKey("/FontDescriptor"), result.style);
  result.likeness = likenessOf(letters.getKey("/FontDescriptor"), result);
  const std::string glyphs = contentOf(letters.getKey("/CIDToGIDMap")).substr(0, 2 << 16);
  for (unsigned code = 0; 2 * code + 1 < glyphs.size(); ++code) {
    result.glyphs[code] = codeOf(glyphs.substr(2 * code, 2));
  }
  if (font.getKey("/ToUnicode").isStream()) return;
  const auto& known = result.program->byGlyph;
  for (const auto& [code, glyph] : result.glyphs) {
    if (known.contains(glyph)) result.characters[code] = utf8(known.at(glyph));
  }
  if (!glyphs.empty()) return;
  for (const auto& [glyph, character] : known) result.characters[glyph] = utf8(character);
}

void setStandardWidths(ReadFont& font) {
  for (const auto& [code, characters] : font.characters) {
    const std::u32string letters = toUtf32(characters);
    font.widths[code] = isStandardSigns(font.family)
                            ? standardSign(font.family, code).width
                            : standardWidth(font.likeness, font.style,
                                            letters.size() == 1 ? letters.front() : U'0');
  }
}

void readNarrow(Object font, ReadFont& result) {
  Object descriptor = font.getKey("/FontDescriptor");
  readDescriptor(descriptor, result);
  Object encoding = font.getKey("/Encoding");
  Object base = encoding.isDictionary() ? encoding.getKey("/BaseEncoding") : encoding;
  const std::string name = base.isName() ? base.getName() : "";
  result.program = programOf(descriptor, result.style);
  result.likeness = likenessOf(descriptor, result);
  const FontProgram& program = *result.program;
  const bool isTrueType =
      font.getKey("/Subtype").isName() && font.getKey("/Subtype").getName() == "/TrueType";
  const Encoding table = name == "/MacRomanEncoding"                ? Encoding::macintosh
                         : name == "/WinAnsiEncoding" || isTrueType ? Encoding::windows
                                                                    : Encoding::standard;
  const bool isSigns = !program.isSound() && isStandardSigns(result.family);
  for (unsigned code = 0; code < 256; ++code) {
    const unsigned glyph = result.glyphs[code] = program.glyphOfCode(code);
    // A font that numbers its letters as it likes is asked itself.
    const bool isOwn = name.empty() && glyph != 0;
    const auto own = program.byCode.find(code);
    const char32_t character = isOwn     ? (own == program.byCode.end() ? 0 : own->second)
                               : isSigns ? standardSign(result.family, code).character
                                         : characterOfCode(table, code);
    if (character != 0) result.characters[code] = utf8(character);
  }

  Object drawings = font.getKey("/CharProcs");
  Object differences =
      encoding.isDictionary() ? encoding.getKey("/Differences") : Object::newNull();
  if (differences.isArray()) {
    unsigned code = 0;
    for (Object item : differences.getArrayAsVector()) {
      if (item.isNumber())
        code = static_cast<unsigned>(std::clamp(item.getNumericValue(), 0.0, 255.0));
      if (!item.isName()) continue;
      const std::string letter = item.getName().substr(1);
      if (const unsigned glyph = program.glyphNamed(letter)) result.glyphs[code] = glyph;
      const auto own = program.byName.find(letter);
      const char32_t character =
          own != program.byName.end() ? own->second : characterOfGlyph(letter);
      if (character != 0) {
        result.characters[code] = utf8(character);
      } else {
        result.characters.erase(code);
      }
      if (drawings.isDictionary() && drawings.getKey(item.getName()).isStream()) {
        result.drawings.emplace(code, drawings.getKey(item.getName()));
      }
      ++code;
    }
  }

  double unit = 1 / 1000.0;
  if (result.isDrawn()) {
    const std::vector<double> m = numbersOf(font.getKey("/FontMatrix"));
    if (m.size() == 6) result.drawingMatrix = {m[0], m[2], m[4], m[1], m[3], m[5]};
    unit = result.drawingMatrix.a;
    result.resources = font.getKey("/Resources");
  }
  const std::vector<double> widths = numbersOf(font.getKey("/Widths"));
  if (widths.empty()) return setStandardWidths(result);
  Object first = font.getKey("/FirstChar");
  const unsigned start = first.isInteger() ? static_cast<unsigned>(first.getIntValueAsInt()) : 0;
  for (std::size_t i = 0; i < std::min<std::size_t>(widths.size(), 256); ++i) {
    result.widths[start + static_cast<unsigned>(i)] = widths[i] * unit;
  }
}

/// Many fonts have no blank. Where all letters are as wide, a blank is so too.
double blankOf(const ReadFont& font) {
  const auto blank = font.widths.find(' ');
  if (!font.isWide && blank != font.widths.end() && blank->second > 0) return blank->second;
  std::size_t letters = 0;
  double width = 0;
  for (const auto& [code, own] : font.widths) {
    if (own <= 0) continue;
    if (letters++ == 0) width = own;
    if (std::abs(own - width) > 1e-3) return font.likeness == "monospace" ? 0.6 : 0.25;
  }
  // Signs of the far East fill a square each, but their blanks don't.
  constexpr double widestOfLetters = 0.8;
  if (letters > 3 && width < widestOfLetters) return width;
  return font.likeness == "monospace" ? 0.6 : 0.25;
}

bool isFromGhostscript10(Object font) {
  QPDF* const file = font.getOwningQPDF();
  Object facts = file ? file->getTrailer().getKey("/Info") : Object::newNull();
  Object producer = facts.isDictionary() ? facts.getKey("/Producer") : Object::newNull();
  return producer.isString() && producer.getUTF8Value().starts_with("GPL Ghostscript 10.00");
}

/// Ghostscript 10.00 tells neighbours beyond Latin as other letters: a dash as "3", quotes as "<".
/// What it tells is believed where the order of the glyphs or their width says so, too.
void forgetOtherLetters(ReadFont& font) {
  const auto letterOf = [](const std::string& told) { return toUtf16(told)[0]; };
  const auto isOfOtherScript = [&](const auto& known) {
    const char16_t c = letterOf(known.second);
    return (c >= 0x370 && c < 0x2000) || (c >= 0x2C00 && c < 0xE000);
  };
  if (std::ranges::any_of(font.characters, isOfOtherScript)) return font.characters.clear();

  std::map<unsigned, int> places;
  for (const auto& [code, told] : font.characters)
    if (letterOf(told) < 0x80) ++places[code - letterOf(told)];
  if (places.empty()) return;
  const unsigned place =
      std::ranges::max_element(places, {}, &std::pair<const unsigned, int>::second)->first;
  // Fonts have no glyphs for the control characters between both halves of Latin.
  constexpr unsigned controls = 0xA0 - 0x7F;
  constexpr std::string_view withoutAccents =
      "AAAAAA CEEEEIIII NOOOOO  UUUUY  aaaaaa ceeeeiiii nooooo  uuuuy y";
  const auto isSure = [&](unsigned code, char16_t c) {
    if (c > 0xFF || code - c == place || (c >= 0xA0 && code - c == place - controls)) return true;
    const char plain = c < 0xC0 ? ' ' : withoutAccents[c - 0xC0];
    const auto own = font.widths.find(code), usual = font.widths.find(place + unsigned(plain));
    return plain != ' ' && own != font.widths.end() && usual != font.widths.end() &&
           own->second == usual->second;
  };
  std::erase_if(font.characters, [&](const auto& known) {
    return toUtf16(known.second).size() == 1 && !isSure(known.first, letterOf(known.second));
  });
}

}  // namespace

std::shared_ptr<const ReadFont> ReadFont::read(Object font) {
  auto result = std::make_shared<ReadFont>();
  if (Object name = font.getKey("/BaseFont"); name.isName()) {
    const NamedFont named = fontNamed(textOf(name));
    result->family = named.family;
    result->style = named.style;
  }
  result->isWide =
      font.getKey("/Subtype").isName() && font.getKey("/Subtype").getName() == "/Type0";
  if (result->isWide) {
    readWide(font, *result);
  } else {
    readNarrow(font, *result);
  }
  if (Object map = font.getKey("/ToUnicode"); map.isStream()) {
    readCharacterMap(contentOf(map), *result);
    const bool hasLooks = result->program && result->program->isSound();
    if (hasLooks && result->isWide && isFromGhostscript10(font)) forgetOtherLetters(*result);
  }
  // Pictures that only this font has keep their look, unless a character stands for them. So does
  // what is told as none that can be seen.
  for (auto known = result->characters.begin(); known != result->characters.end();) {
    const std::u16string own = toUtf16(known->second);
    const bool isPicture = own.size() == 1 && own[0] >= 0xE000 && own[0] <= 0xF8FF;
    const char16_t sign =
        isPicture && isOfSigns(result->family) ? signOf(result->family, own[0]) : 0;
    if (sign != 0) known->second = utf8(sign);
    const bool isUnseen = own.size() == 1 && own[0] < u' ' && own[0] != u'\t';
    known =
        isUnseen || (isPicture && sign == 0) ? result->characters.erase(known) : std::next(known);
  }
  result->blankWidth = blankOf(*result);
  return result;
}

}  // namespace foreign::pdf
