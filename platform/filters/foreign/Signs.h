// Fonts that show signs where others have letters, such as "µ" for "m". Here they may be missing,
// or number their signs in another way, so that files tell the signs themselves.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace foreign {

bool isOfSigns(std::string_view family);
/// What such a font shows for a code; 0 where no character stands for that.
char16_t signOf(std::string_view family, char16_t code);

/// Text in any font. What that shows as signs becomes those, in a font for letters. Where letters
/// are told as characters, they are none of its codes.
enum class Letters : std::uint8_t { areCodes, areCharacters };
void tellSigns(std::string& text, std::string& family, std::string_view forLetters,
               Letters letters = Letters::areCodes);

}  // namespace foreign
