#include "filters/foreign/pdf/FontProgram.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include "filters/foreign/pdf/GlyphNames.h"

namespace foreign::pdf {

namespace {

constexpr FT_ULong lastCharacter = 0x10FFFF;

template <class See>
void forEachCode(FT_Face face, See&& see) {
  FT_UInt glyph = 0;
  for (FT_ULong code = FT_Get_First_Char(face, &glyph); glyph != 0 && code <= lastCharacter;
       code = FT_Get_Next_Char(face, code, &glyph)) {
    see(static_cast<unsigned>(code), glyph);
  }
}

std::string nameOf(FT_Face face, FT_UInt glyph) {
  char name[64] = "";
  if (FT_HAS_GLYPH_NAMES(face)) FT_Get_Glyph_Name(face, glyph, name, sizeof name);
  return name;
}

/// Takes the curves of a glyph.
struct Pencil {
  Matrix toPage;
  geometry::Path path = {};

  RealPoint at(const FT_Vector* p) const {
    return toPage.map(RealPoint(double(p->x), double(p->y)));
  }
  static Pencil& of(void* self) { return *static_cast<Pencil*>(self); }

  static int move(const FT_Vector* to, void* self) {
    of(self).path.close();
    of(self).path.moveTo(rounded(of(self).at(to)));
    return 0;
  }
  static int line(const FT_Vector* to, void* self) {
    of(self).path.lineTo(rounded(of(self).at(to)));
    return 0;
  }
  static int conic(const FT_Vector* control, const FT_Vector* to, void* self) {
    Pencil& pencil = of(self);
    const RealPoint from = pencil.path.points.back(), end = pencil.at(to);
    const RealPoint twice = pencil.at(control) * 2;
    pencil.path.curveTo(rounded((from + twice) * (1 / 3.)), rounded((end + twice) * (1 / 3.)),
                        rounded(end));
    return 0;
  }
  static int cubic(const FT_Vector* first, const FT_Vector* second, const FT_Vector* to,
                   void* self) {
    Pencil& pencil = of(self);
    pencil.path.curveTo(rounded(pencil.at(first)), rounded(pencil.at(second)),
                        rounded(pencil.at(to)));
    return 0;
  }
};

}  // namespace

FontProgram::FontProgram(std::string file) : file_(std::move(file)) {
  if (file_.empty() || FT_Init_FreeType(&library_) != 0 ||
      FT_New_Memory_Face(library_, reinterpret_cast<const FT_Byte*>(file_.data()),
                         static_cast<FT_Long>(file_.size()), 0, &face_) != 0) {
    return;
  }
  if (FT_Select_Charmap(face_, FT_ENCODING_UNICODE) == 0) {
    forEachCode(face_, [&](unsigned code, FT_UInt glyph) {
      byGlyph.emplace(glyph, code);
      const std::string name = nameOf(face_, glyph);
      if (!name.empty()) byName.emplace(name, code);
    });
  }
  for (const FT_Encoding encoding : {FT_ENCODING_ADOBE_CUSTOM, FT_ENCODING_ADOBE_STANDARD,
                                     FT_ENCODING_MS_SYMBOL, FT_ENCODING_APPLE_ROMAN}) {
    if (FT_Select_Charmap(face_, encoding) != 0) continue;
    forEachCode(face_, [&](unsigned code, FT_UInt glyph) {
      const auto known = byGlyph.find(glyph);
      const char32_t character =
          known != byGlyph.end() ? known->second : characterOfGlyph(nameOf(face_, glyph));
      // Codes of symbol fonts lie in an area of their own.
      glyphs_.emplace(code & 0xFF, glyph);
      if (character != 0) byCode.emplace(code & 0xFF, character);
    });
    break;
  }
}

FontProgram::~FontProgram() {
  // The face goes with it.
  if (library_) FT_Done_FreeType(library_);
}

unsigned FontProgram::glyphNamed(const std::string& name) const {
  return face_ ? FT_Get_Name_Index(face_, name.c_str()) : 0;
}

unsigned FontProgram::glyphOfCode(unsigned code) const {
  const auto known = glyphs_.find(code);
  return known == glyphs_.end() ? 0 : known->second;
}

geometry::Path FontProgram::outline(unsigned glyph, const Matrix& toPage) const {
  if (!face_ || face_->units_per_EM == 0 || FT_Load_Glyph(face_, glyph, FT_LOAD_NO_SCALE) != 0 ||
      face_->glyph->format != FT_GLYPH_FORMAT_OUTLINE) {
    return {};
  }
  const double unit = 1.0 / face_->units_per_EM;
  Pencil pencil{then(Matrix::scaling(unit, unit), toPage)};
  const FT_Outline_Funcs strokes{Pencil::move, Pencil::line, Pencil::conic, Pencil::cubic, 0, 0};
  FT_Outline_Decompose(&face_->glyph->outline, &strokes, &pencil);
  pencil.path.close();
  return std::move(pencil.path);
}

bool FontProgram::isBold() const {
  if (!face_ || (face_->style_flags & FT_STYLE_FLAG_BOLD) == 0) return false;
  if (FT_Get_Sfnt_Table(face_, FT_SFNT_OS2)) return true;
  // Fonts without a date come from a program that calls all of them bold there.
  const auto* head = static_cast<const TT_Header*>(FT_Get_Sfnt_Table(face_, FT_SFNT_HEAD));
  return !head || head->Created[0] != 0 || head->Created[1] != 0 || head->Modified[0] != 0 ||
         head->Modified[1] != 0;
}

bool FontProgram::isFixedPitch() const {
  return face_ && FT_IS_FIXED_WIDTH(face_);
}

std::optional<bool> FontProgram::hasSerifs() const {
  // Without serifs these letters have straight lines only, and so many corners.
  constexpr std::pair<const char*, std::size_t> letters[] = {{"H", 12}, {"T", 8},  {"L", 6},
                                                             {"E", 12}, {"F", 10}, {"l", 4}};
  for (const auto& [letter, corners] : letters) {
    unsigned glyph = glyphNamed(letter);
    for (const auto& [number, character] : byGlyph) {
      if (glyph == 0 && character == char32_t(*letter)) glyph = number;
    }
    const geometry::Path path =
        glyph == 0 ? geometry::Path() : outline(glyph, Matrix::scaling(1e4, 1e4));
    if (path.isEmpty()) continue;
    // The last corner may stand twice.
    return path.points.size() > corners + 1;
  }
  return std::nullopt;
}

}  // namespace foreign::pdf
