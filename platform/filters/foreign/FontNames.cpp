#include "filters/foreign/FontNames.h"

#include <algorithm>
#include <cctype>
#include <initializer_list>
#include <string_view>
#include <utility>

#include "base/Text.h"

namespace foreign {

NamedFont fontNamed(std::string name) {
  NamedFont font;
  if (name.size() > 7 && name[6] == '+') name.erase(0, 7);
  const std::string lower = toLower(name);
  const auto has = [&](std::string_view word) { return lower.find(word) != std::string::npos; };
  font.style.italic = has("ital") || has("obli") || name.ends_with("It");
  constexpr std::pair<std::string_view, int> weights[] = {
      {"thin", 100},     {"extralight", 200}, {"light", 300},     {"medium", 500},
      {"semibold", 600}, {"demi", 600},       {"extrabold", 800}, {"black", 900},
      {"heavy", 900},    {"bold", 700},       {"-medi", 700}};
  for (const auto& [word, weight] : weights) {
    if (has(word)) {
      font.style.weight = weight;
      break;
    }
  }
  name = name.substr(0, name.find_first_of("-,"));
  // Free fonts in the place of the three that every printer has, with names cut short.
  constexpr std::pair<std::string_view, const char*> standIns[] = {
      {"NimbusRom", "Times"}, {"NimbusSan", "Helvetica"}, {"NimbusMon", "Courier"}};
  for (const auto& [start, family] : standIns) {
    if (name.starts_with(start)) name = family;
  }
  for (const std::string_view ending : {"PSMT", "PS", "MT"}) {
    if (name.size() > ending.size() && name.ends_with(ending)) {
      name.resize(name.size() - ending.size());
    }
  }
  for (std::size_t i = 0; i < name.size(); ++i) {
    const bool beginsWord = i > 0 && std::isupper(static_cast<unsigned char>(name[i])) &&
                            std::islower(static_cast<unsigned char>(name[i - 1]));
    if (beginsWord) font.family += ' ';
    font.family += name[i];
  }
  return font;
}

std::string kindOfFont(const std::string& family) {
  const std::string name = toLower(family);
  const auto isNamed = [&](std::initializer_list<std::string_view> words) {
    return std::ranges::any_of(
        words, [&](std::string_view word) { return name.find(word) != std::string::npos; });
  };
  if (isNamed({"mono", "courier", "typewriter", "console"})) return "monospace";
  if (isNamed({"sans"})) return "sans-serif";
  const bool isSerif = name.starts_with("cm") ||
                       isNamed({"times", "roman", "serif", "garamond", "georgia", "palatino"});
  return isSerif ? "serif" : "sans-serif";
}

bool isPrinterName(std::string_view name) {
  const std::size_t hyphen = name.rfind('-');
  const bool hasStyle = hyphen != name.npos && hyphen > 0 && hyphen + 1 < name.size() &&
                        std::isupper(static_cast<unsigned char>(name[hyphen + 1]));
  return name.find(' ') == name.npos && (hasStyle || name.ends_with("MT"));
}

}  // namespace foreign
