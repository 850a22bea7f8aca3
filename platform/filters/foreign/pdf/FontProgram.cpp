#include "filters/foreign/pdf/FontProgram.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include "filters/foreign/pdf/GlyphNames.h"

namespace foreign::pdf {

namespace {

template <class See>
void forEachCode(FT_Face face, See&& see) {
  FT_UInt glyph = 0;
  for (FT_ULong code = FT_Get_First_Char(face, &glyph); glyph != 0;
       code = FT_Get_Next_Char(face, code, &glyph)) {
    see(static_cast<unsigned>(code), glyph);
  }
}

std::string nameOf(FT_Face face, FT_UInt glyph) {
  char name[64] = "";
  if (FT_HAS_GLYPH_NAMES(face)) FT_Get_Glyph_Name(face, glyph, name, sizeof name);
  return name;
}

}  // namespace

FontProgram FontProgram::read(std::string_view file) {
  FontProgram program;
  FT_Library library = nullptr;
  if (FT_Init_FreeType(&library)) return program;
  FT_Face face = nullptr;
  if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(file.data()),
                         static_cast<FT_Long>(file.size()), 0, &face) == 0) {
    if (FT_Select_Charmap(face, FT_ENCODING_UNICODE) == 0) {
      forEachCode(face, [&](unsigned code, FT_UInt glyph) {
        program.byGlyph.emplace(glyph, code);
        const std::string name = nameOf(face, glyph);
        if (!name.empty()) program.byName.emplace(name, code);
      });
    }
    for (const FT_Encoding encoding : {FT_ENCODING_ADOBE_CUSTOM, FT_ENCODING_ADOBE_STANDARD,
                                       FT_ENCODING_MS_SYMBOL, FT_ENCODING_APPLE_ROMAN}) {
      if (FT_Select_Charmap(face, encoding) != 0) continue;
      forEachCode(face, [&](unsigned code, FT_UInt glyph) {
        const auto known = program.byGlyph.find(glyph);
        const char32_t character =
            known != program.byGlyph.end() ? known->second : characterOfGlyph(nameOf(face, glyph));
        // Codes of symbol fonts lie in an area of their own.
        if (character != 0) program.byCode.emplace(code & 0xFF, character);
      });
      break;
    }
    FT_Done_Face(face);
  }
  FT_Done_FreeType(library);
  return program;
}

}  // namespace foreign::pdf
