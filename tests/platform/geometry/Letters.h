// Text as curves, as large as in a drawing.
#pragma once

#include <string_view>

#include "fonts/Library.h"
#include "geometry/Areas.h"

namespace letters {

// Sets the letters side by side from x = 0: each outline is scaled from the em to the size, and x
// then grows by the scaled advance. Each char is taken as one code point, so the text should be
// ASCII.
inline geometry::Path outlines(std::string_view text, double size = 300000) {
  const auto face = fonts::Library::installed().find("DejaVu Serif", {}).face;
  geometry::Path path;
  double x = 0;
  for (const char letter : text) {
    const fonts::GlyphId glyph = face->glyph(char32_t(letter));
    geometry::Path outline = face->outline(glyph).path;
    const double scale = size / fonts::em;
    outline.transform(Matrix{scale, 0, x, 0, scale, 0});
    path.append(outline);
    x += face->advance(glyph) * scale;
  }
  return geometry::cleaned(path, geometry::FillRule::nonZero);
}

}  // namespace letters
