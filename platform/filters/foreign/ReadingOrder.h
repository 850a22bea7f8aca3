// Pages have the letters of a line from left to right. Texts need them as they are read, which is
// the other way round in Hebrew and Arabic.
#pragma once

#include "filters/foreign/Port.h"

namespace foreign {

bool hasLettersThatRunLeft(std::string_view text);

/// `text.characters` come as they stand on the page.
void putInReadingOrder(Text& text);

/// Several characters of one letter, to be put among others that stand from left to right.
std::string asOnPage(std::string_view characters);

/// What a bracket looks like where text runs left; 0 for other letters.
char32_t turnedBracket(const Text& text, const Letter& letter);

/// The text with its letters, in parts that stand where these are also in programs that read
/// nothing else, and take each text for one that begins at the left. Most are one part. Letters
/// that those programs would show otherwise have no characters: they go out as curves.
std::vector<Text> placedFromLeft(const Text& text);
/// Each word of such a text at its place.
std::vector<Text> wordsOf(const Text& text);

}  // namespace foreign
