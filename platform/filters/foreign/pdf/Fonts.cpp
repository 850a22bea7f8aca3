#include "filters/foreign/pdf/Fonts.h"

#include <cmath>
#include <cstdio>

#include "base/Text.h"
#include "filters/foreign/FontSubset.h"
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

/// Six capitals that tell subsets of one font from each other.
std::string subsetTag(const std::map<fonts::GlyphId, std::string>& glyphs) {
  std::size_t hash = 0;
  for (const auto& [glyph, characters] : glyphs) hash = hash * 31 + glyph;
  std::string tag;
  for (int i = 0; i < 6; ++i, hash /= 26) tag += static_cast<char>('A' + hash % 26);
  return tag;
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
      dictionary_(file.dictionary()),
      name_(file.name("/Font", dictionary_)) {}

double Font::advance(fonts::GlyphId glyph) const {
  return thousandths(face_->advance(glyph));
}

bool Font::use(fonts::GlyphId glyph, std::string_view characters) {
  std::string& known = glyphs_.try_emplace(glyph, characters).first->second;
  // What has an accent in one place may have none in another.
  if (known.empty()) known = characters;
  return known == characters;
}

Result Font::finish(File& file) {
  std::vector<fonts::GlyphId> glyphs;
  for (const auto& [glyph, characters] : glyphs_) glyphs.push_back(glyph);
  const bool isCompact = hasTable(*face_, "CFF ");
  const auto subset = fontSubset(*face_, glyphs, isCompact ? "CFF " : nullptr);
  if (!subset) return subset.result();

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
  const Reference program = file.stream(
      *subset, isCompact ? "/Subtype/CIDFontType0C" : "/Length1 " + std::to_string(subset->size()));
  const Reference descriptor = file.dictionary(
      "/Type/FontDescriptor/Flags 4/StemV 80/FontName" + name + "/ItalicAngle " +
      (face_->style().italic ? "-12" : "0") + "/Ascent " + measure(metrics.ascent) + "/Descent " +
      measure(metrics.descent) + "/CapHeight " + measure(metrics.capitalHeight) + "/FontBBox[" +
      measure(box.left) + measure(box.bottom) + measure(box.right) + measure(box.top) +
      "]/FontWeight " + std::to_string(face_->style().weight) + "/FontFamily" +
      stringText(face_->family()) + (isCompact ? "/FontFile3" : "/FontFile2") + program.text());
  const Reference letters = file.dictionary(
      std::string("/Type/Font/Subtype") +
      (isCompact ? "/CIDFontType0" : "/CIDFontType2/CIDToGIDMap/Identity") + "/BaseFont" + name +
      "/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>/DW 1000/W" + widths +
      "]/FontDescriptor" + descriptor.text());
  file.add(dictionary_, "/Type/Font/Subtype/Type0/BaseFont" + name +
                            "/Encoding/Identity-H/DescendantFonts[" + letters.text() +
                            "]/ToUnicode" + file.stream(characterMap(glyphs_), {}).text());
  return {};
}

Font* Fonts::find(const std::shared_ptr<const fonts::Face>& face) {
  const auto [place, isNew] = known_.try_emplace(face.get());
  if (isNew && canEmbed(*face))
    place->second = fonts_.emplace_back(std::make_unique<Font>(file_, face)).get();
  return place->second;
}

Result Fonts::finish() {
  for (const auto& font : fonts_) {
    if (Result finished = font->finish(file_); !finished.ok()) return finished;
  }
  return {};
}

}  // namespace foreign::pdf
