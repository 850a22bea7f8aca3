#include "filters/foreign/ReadingOrder.h"

#include <unicode/normalizer2.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <memory>

#include "base/Text.h"

namespace foreign {

namespace {

/// Quick for the texts that have nothing of the kind: the first byte of Hebrew, and of all that
/// runs left.
bool mayRunLeft(std::string_view text) {
  return std::ranges::any_of(text, [](char c) { return static_cast<unsigned char>(c) >= 0xD6; });
}

bool runsLeft(char32_t c) {
  const UCharDirection direction = u_charDirection(UChar32(c));
  return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
}

/// Some files name the shape that a letter has between its neighbours, and not the letter.
std::u16string withoutShapes(const std::u16string& text) {
  UErrorCode error = U_ZERO_ERROR;
  const icu::Normalizer2* const normalizer = icu::Normalizer2::getNFKCInstance(error);
  if (U_FAILURE(error)) return text;
  std::u16string result;
  for (const char16_t c : text) {
    const bool isShape = (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFC);
    if (!isShape) {
      result += c;
      continue;
    }
    const icu::UnicodeString letters = normalizer->normalize(icu::UnicodeString(c), error);
    if (U_SUCCESS(error)) result.append(letters.getBuffer(), std::size_t(letters.length()));
  }
  return result;
}

}  // namespace

bool hasLettersThatRunLeft(std::string_view text) {
  return mayRunLeft(text) && std::ranges::any_of(toUtf32(std::string(text)), runsLeft);
}

void putInReadingOrder(Text& text) {
  if (!hasLettersThatRunLeft(text.characters)) return;
  const std::u16string seen = toUtf16(text.characters);
  const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), ubidi_close);
  UErrorCode error = U_ZERO_ERROR;
  ubidi_setReorderingMode(order.get(), UBIDI_REORDER_INVERSE_LIKE_DIRECT);
  ubidi_setPara(order.get(), seen.data(), int(seen.size()), UBIDI_LTR, nullptr, &error);
  std::u16string read(seen.size(), u'\0');
  const int size =
      ubidi_writeReordered(order.get(), read.data(), int(read.size()), UBIDI_DO_MIRRORING, &error);
  if (U_FAILURE(error)) return;
  read.resize(std::size_t(size));
  text.characters = toUtf8(withoutShapes(read));
  // They were told from left to right too.
  text.blanks.clear();
}

std::string asOnPage(std::string_view characters) {
  if (!mayRunLeft(characters)) return std::string(characters);
  std::u32string letters = toUtf32(std::string(characters));
  if (letters.size() > 1 && std::ranges::any_of(letters, runsLeft)) std::ranges::reverse(letters);
  return toUtf8(letters);
}

}  // namespace foreign
