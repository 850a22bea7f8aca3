#include "filters/foreign/pdf/Fonts.h"

#include <hb-ot.h>
#include <hb-subset.h>

#include <cmath>
#include <cstdio>

#include "base/Text.h"
#include "filters/foreign/pdf/Content.h"

namespace foreign::pdf {

namespace {

std::string hexadecimal(std::string_view bytes) {
  std::string text;
  for (const char byte : bytes) {
    char digits[3];
    std::snprintf(digits, sizeof digits, "%02X", static_cast<unsigned char>(byte));
    text += digits;
  }
  return text;
}

std::string hexadecimalUtf16(std::string_view characters) {
  std::string bytes;
  for (const char16_t unit : toUtf16(characters)) {
    bytes += static_cast<char>(unit >> 8);
    bytes += static_cast<char>(unit & 0xFF);
  }
  return hexadecimal(bytes);
}

std::string hexadecimal(fonts::GlyphId glyph) {
  const char bytes[] = {static_cast<char>(glyph >> 8), static_cast<char>(glyph)};
  return hexadecimal(std::string_view(bytes, 2));
}

double thousandths(std::int32_t measure) {
  return std::round(measure * 1e5 / fonts::em) / 100;
}

bool hasTable(const fonts::Face& face, hb_tag_t tag) {
  hb_blob_t* table = hb_face_reference_table(hb_font_get_face(face.shaper()), tag);
  const bool isThere = hb_blob_get_length(table) > 0;
  hb_blob_destroy(table);
  return isThere;
}

/// Six capitals that tell subsets of one font from each other.
std::string subsetTag(const std::map<fonts::GlyphId, std::string>& glyphs) {
  std::size_t hash = 0;
  for (const auto& [glyph, characters] : glyphs) hash = hash * 31 + glyph;
  std::string tag;
  for (int i = 0; i < 6; ++i, hash /= 26) tag += static_cast<char>('A' + hash % 26);
  return tag;
}

struct Program {
  std::string bytes;
  bool isCompact = false;  ///< CFF, not TrueType
};

/// The font with only these letters, which keep their numbers.
Program programOf(const fonts::Face& face, const std::map<fonts::GlyphId, std::string>& glyphs) {
  hb_subset_input_t* input = hb_subset_input_create_or_fail();
  if (!input) throw std::bad_alloc();
  for (const auto& [glyph, characters] : glyphs) {
    hb_set_add(hb_subset_input_glyph_set(input), glyph);
  }
  hb_subset_input_set_flags(input, HB_SUBSET_FLAGS_RETAIN_GIDS | HB_SUBSET_FLAGS_NO_HINTING |
                                       HB_SUBSET_FLAGS_NOTDEF_OUTLINE);
  for (const char* table : {"GSUB", "GPOS", "GDEF", "name", "fvar", "gvar", "avar", "STAT", "HVAR",
                            "MVAR", "cvar", "DSIG"}) {
    hb_set_add(hb_subset_input_set(input, HB_SUBSET_SETS_DROP_TABLE_TAG),
               hb_tag_from_string(table, 4));
  }
  hb_face_t* subset = hb_subset_or_fail(hb_font_get_face(face.shaper()), input);
  hb_subset_input_destroy(input);
  if (!subset) throw std::runtime_error("The font " + face.family() + " cannot be stored.");

  Program program;
  program.isCompact = hasTable(face, HB_TAG('C', 'F', 'F', ' '));
  hb_blob_t* blob = program.isCompact ? hb_face_reference_table(subset, HB_TAG('C', 'F', 'F', ' '))
                                      : hb_face_reference_blob(subset);
  unsigned size = 0;
  const char* bytes = hb_blob_get_data(blob, &size);
  program.bytes.assign(bytes, size);
  hb_blob_destroy(blob);
  hb_face_destroy(subset);
  return program;
}

/// From the numbers of the letters to the characters that they stand for.
std::string characterMap(const std::map<fonts::GlyphId, std::string>& glyphs) {
  std::string map =
      "/CIDInit /ProcSet findresource begin\n12 dict begin\nbegincmap\n"
      "/CIDSystemInfo <</Registry(Adobe)/Ordering(UCS)/Supplement 0>> def\n"
      "/CMapName /Adobe-Identity-UCS def\n/CMapType 2 def\n"
      "1 begincodespacerange\n<0000> <FFFF>\nendcodespacerange\n";
  std::string lines;
  int count = 0;
  const auto endBlock = [&] {
    if (count > 0) map += std::to_string(count) + " beginbfchar\n" + lines + "endbfchar\n";
    lines.clear();
    count = 0;
  };
  for (const auto& [glyph, characters] : glyphs) {
    if (characters.empty()) continue;
    lines += '<' + hexadecimal(glyph) + "> <" + hexadecimalUtf16(characters) + ">\n";
    if (++count == 100) endBlock();
  }
  endBlock();
  return map + "endcmap\nCMapName currentdict /CMap defineresource pop\nend\nend\n";
}

}  // namespace

Font::Font(File& file, std::shared_ptr<const fonts::Face> face)
    : face_(std::move(face)),
      dictionary_(file.indirect(Object::newDictionary())),
      name_(file.name("/Font", dictionary_)) {}

double Font::advance(fonts::GlyphId glyph) const {
  return thousandths(face_->advance(glyph));
}

bool Font::use(fonts::GlyphId glyph, std::string_view characters) {
  const auto [place, isNew] = glyphs_.try_emplace(glyph, characters);
  return isNew || place->second == characters;
}

void Font::finish(File& file) {
  const Program program = programOf(*face_, glyphs_);

  std::string widths = "[";
  Rect box;
  for (const auto& [glyph, characters] : glyphs_) {
    widths += std::to_string(glyph) + '[' + numberText(advance(glyph)) + ']';
    box.include(face_->outline(glyph).box);
  }
  if (box.isEmpty()) box = {0, 0, 0, 0};

  std::string plainName;
  for (const char letter : face_->postScriptName()) {
    if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '-') plainName += letter;
  }
  const std::string name =
      '/' + subsetTag(glyphs_) + '+' + (plainName.empty() ? "Font" : plainName);
  const auto measure = [](std::int32_t value) { return numberText(thousandths(value)) + ' '; };
  const fonts::Metrics& metrics = face_->metrics();
  Object descriptor = File::parsed(
      "<</Type/FontDescriptor/Flags 4/StemV 80/FontName" + name + "/ItalicAngle " +
      (face_->style().italic ? "-12" : "0") + "/Ascent " + measure(metrics.ascent) + "/Descent " +
      measure(metrics.descent) + "/CapHeight " + measure(metrics.capitalHeight) + "/FontBBox[" +
      measure(box.left) + measure(box.bottom) + measure(box.right) + measure(box.top) +
      "]/FontWeight " + std::to_string(face_->style().weight) + ">>");
  descriptor.replaceKey("/FontFamily", Object::newString(face_->family()));
  descriptor.replaceKey(
      program.isCompact ? "/FontFile3" : "/FontFile2",
      file.stream(program.bytes,
                  File::parsed(program.isCompact
                                   ? "<</Subtype/CIDFontType0C>>"
                                   : "<</Length1 " + std::to_string(program.bytes.size()) + ">>")));

  Object letters = File::parsed(
      std::string("<</Type/Font/Subtype") +
      (program.isCompact ? "/CIDFontType0" : "/CIDFontType2/CIDToGIDMap/Identity") + "/BaseFont" +
      name + "/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>/DW 1000/W" +
      widths + "]>>");
  letters.replaceKey("/FontDescriptor", file.indirect(descriptor));

  dictionary_.replaceKey("/Type", Object::newName("/Font"));
  dictionary_.replaceKey("/Subtype", Object::newName("/Type0"));
  dictionary_.replaceKey("/BaseFont", Object::newName(name));
  dictionary_.replaceKey("/Encoding", Object::newName("/Identity-H"));
  dictionary_.replaceKey("/DescendantFonts", Object::newArray({file.indirect(letters)}));
  dictionary_.replaceKey("/ToUnicode", file.stream(characterMap(glyphs_), Object::newDictionary()));
}

Font* Fonts::find(const std::shared_ptr<const fonts::Face>& face) {
  const auto [place, isNew] = fonts_.try_emplace(face.get());
  if (isNew) {
    // The instances of a variable font have their shapes in tables that no reader of PDF knows.
    const bool isInstance = face->index() >> 16 != 0;
    const bool hasCurves =
        hasTable(*face, HB_TAG('g', 'l', 'y', 'f')) || hasTable(*face, HB_TAG('C', 'F', 'F', ' '));
    if (!isInstance && hasCurves && face->embedding() != fonts::Embedding::forbidden) {
      place->second = std::make_unique<Font>(file_, face);
    }
  }
  return place->second.get();
}

void Fonts::finish() {
  for (const auto& [face, font] : fonts_) {
    if (font) font->finish(file_);
  }
}

}  // namespace foreign::pdf
