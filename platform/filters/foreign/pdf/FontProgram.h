// The font file inside a PDF file, asked for what the PDF file itself does not tell.
#pragma once

#include <map>
#include <string>
#include <string_view>

namespace foreign::pdf {

struct FontProgram {
  /// Characters by the name, the number and the built-in code of a glyph.
  std::map<std::string, char32_t, std::less<>> byName;
  std::map<unsigned, char32_t> byGlyph;
  std::map<unsigned, char32_t> byCode;

  /// Empty for damaged files.
  static FontProgram read(std::string_view file);
};

}  // namespace foreign::pdf
