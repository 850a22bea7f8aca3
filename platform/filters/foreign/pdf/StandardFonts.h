// The fonts that every reader of PDF files has: files need not tell their widths and their signs.
#pragma once

#include <string_view>

#include "fonts/Style.h"

namespace foreign::pdf {

/// Of a character, in parts of the type size. The kind is "serif", "monospace" or anything else for
/// sans serif.
double standardWidth(std::string_view kind, fonts::Style style, char32_t character);

struct StandardSign {
  char32_t character = 0;  ///< 0 where the code stands for nothing
  double width = 0;
};

/// Whether it is one of the two fonts of signs.
bool isStandardSigns(std::string_view family);
StandardSign standardSign(std::string_view family, unsigned code);

}  // namespace foreign::pdf
