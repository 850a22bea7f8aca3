#include "module/albums/StoredFont.h"

#include <charconv>

#include "base/Text.h"

namespace albums {

namespace {

constexpr int StoredFont::*numbers[] = {
    &StoredFont::height,          &StoredFont::weight,         &StoredFont::isItalic,
    &StoredFont::isUnderlined,    &StoredFont::pitchAndFamily, &StoredFont::escapement,
    &StoredFont::orientation,     &StoredFont::isStruckOut,    &StoredFont::characterSet,
    &StoredFont::outputPrecision, &StoredFont::clipPrecision,  &StoredFont::quality};

}  // namespace

std::string toText(const StoredFont& font) {
  std::string text;
  for (const auto number : numbers) text += std::to_string(font.*number) + ',';
  return text + font.face;
}

std::optional<StoredFont> fontFrom(std::string_view text) {
  StoredFont font;
  std::size_t count = 0;
  for (const std::string& part : split(text, ',')) {
    const char* const end = part.data() + part.size();
    if (count == std::size(numbers) ||
        std::from_chars(part.data(), end, font.*numbers[count]).ptr != end || part.empty()) {
      break;
    }
    ++count;
  }
  constexpr std::size_t fewNumbers = 5;
  if (count != fewNumbers && count != std::size(numbers)) return std::nullopt;
  font.face = text.substr(text.rfind(',') + 1);
  return font.isValid() ? std::optional(font) : std::nullopt;
}

}  // namespace albums
