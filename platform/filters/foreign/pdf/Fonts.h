// The fonts of a PDF file: of each face those letters that the drawing uses.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "filters/foreign/pdf/File.h"
#include "fonts/Face.h"

namespace foreign::pdf {

class Font {
 public:
  Font(File& file, std::shared_ptr<const fonts::Face> face);

  /// For the operator that chooses a font.
  const std::string& name() const { return name_; }
  /// In thousandths of the type size, as the file tells it.
  double advance(fonts::GlyphId glyph) const;

  /// Notes that a letter is used, for these characters. False when it already stands for others:
  /// then the text must say itself what it means.
  bool use(fonts::GlyphId glyph, std::string_view characters);

  Result finish(File& file);

 private:
  std::shared_ptr<const fonts::Face> face_;
  std::map<fonts::GlyphId, std::string> glyphs_;
  Reference dictionary_;
  std::string name_;
};

class Fonts {
 public:
  explicit Fonts(File& file) : file_(file) {}

  /// Null for faces that cannot or may not go into a file: their letters are drawn as curves.
  Font* find(const std::shared_ptr<const fonts::Face>& face);
  Result finish();

 private:
  File& file_;
  /// Where they lie in memory, faces have another order each time.
  std::map<const fonts::Face*, Font*> known_;
  std::vector<std::unique_ptr<Font>> fonts_;
};

}  // namespace foreign::pdf
