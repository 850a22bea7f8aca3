// Accents typed on keyboards that have no keys for them: Control with a sign, then the letter.
#pragma once

#include <string_view>

/// The letters that an accent can stand on, each followed by what it becomes.
using Accent = std::u32string_view;

/// Of a sign typed with Control; empty when it is none.
Accent accentOfSign(char32_t sign);
/// The letter with the accent, or as it is where they don't go together.
char32_t accented(Accent accent, char32_t letter);
