/*
 * Keeps the one shared character choice and rebuilds its list from the font, narrowed by code page
 * and by the keyboard filter, while the chosen character is carried over by its value.
 */
#include "module/characters/SymbolInfo.h"

#include <algorithm>

#include "filters/exchange/CodePages.h"
#include "fonts/Characters.h"
#include "fonts/Library.h"

namespace {

constexpr char32_t lastOnKeyboards = U'~';

}  // namespace

char32_t SYMBOLINFO::character() const {
  return chosen >= 0 && chosen < int(characters.size()) ? characters[std::size_t(chosen)] : 0;
}

SYMBOLINFO& symbolInfo() {
  static SYMBOLINFO info;
  return info;
}

void LoadInsertCharFont(SYMBOLINFO& info) {
  fonts::Library& library = fonts::Library::installed();
  if (!library.family(info.family)) info.family = library.defaultFamily();
  const char32_t before = info.character();
  info.face = library.find(info.family, {}).face;
  info.characters = info.face ? fonts::charactersOf(*info.face) : std::u32string();
  if (info.codePage != 0) {
    // The binary search below needs these in ascending order.
    const std::u32string wanted = filters::charactersOf(info.codePage);
    std::erase_if(info.characters,
                  [&](char32_t c) { return !std::ranges::binary_search(wanted, c); });
  }
  const auto family = library.family(info.family);
  if (info.isExtendedOnly && family && !family->isSymbol)
    std::erase_if(info.characters, [](char32_t c) { return c <= lastOnKeyboards; });
  // Filtering shifts the places, so the character is sought anew: in a list of A and é, the é
  // moves from 1 to 0 once A is dropped.
  const auto place = info.characters.find(before);
  info.chosen = before == 0 || place == std::u32string::npos ? -1 : int(place);
}
