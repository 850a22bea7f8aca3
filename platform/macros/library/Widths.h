// Letters of one and of two cells, and the two alphabets of Japanese syllables: for StrConv.
#pragma once

#include <string>
#include <string_view>

namespace macros::library {

std::u16string widened(std::u16string_view text);
std::u16string narrowed(std::u16string_view text);
std::u16string asKatakana(std::u16string_view text);
std::u16string asHiragana(std::u16string_view text);

}  // namespace macros::library
