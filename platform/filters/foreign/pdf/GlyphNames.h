// Which characters the letters of a font stand for, where a file tells only their names or codes.
#pragma once

#include <string_view>

namespace foreign::pdf {

/// 0 for an unknown name.
char32_t characterOfGlyph(std::string_view name);

enum class Encoding { standard, macintosh, windows };
/// 0 where a code stands for nothing.
char32_t characterOfCode(Encoding encoding, unsigned code);

}  // namespace foreign::pdf
