// The font file inside a PDF file, asked for what the PDF file itself does not tell.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "geometry/Path.h"

struct FT_LibraryRec_;
struct FT_FaceRec_;

namespace foreign::pdf {

/// A damaged file knows nothing.
class FontProgram {
 public:
  explicit FontProgram(std::string file);
  ~FontProgram();
  FontProgram(const FontProgram&) = delete;
  FontProgram& operator=(const FontProgram&) = delete;

  /// Characters by the name, the number and the built-in code of a glyph.
  std::map<std::string, char32_t, std::less<>> byName;
  std::map<unsigned, char32_t> byGlyph;
  std::map<unsigned, char32_t> byCode;

  bool isSound() const { return face_ != nullptr; }
  /// 0 for none.
  unsigned glyphNamed(const std::string& name) const;
  unsigned glyphOfCode(unsigned code) const;
  /// The matrix takes a letter of the size 1.
  geometry::Path outline(unsigned glyph, const Matrix& toPage) const;

  bool isBold() const;
  bool isFixedPitch() const;
  /// Nothing where it has none of the letters that show it.
  std::optional<bool> hasSerifs() const;

 private:
  std::string file_;
  FT_LibraryRec_* library_ = nullptr;
  FT_FaceRec_* face_ = nullptr;
  std::map<unsigned, unsigned> glyphs_;
};

}  // namespace foreign::pdf
