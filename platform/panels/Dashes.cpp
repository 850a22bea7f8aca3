/*
 * Turns dash patterns into text and back; reading also accepts commas and semicolons between the
 * lengths, and one bad length makes the whole text fail.
 */
#include "panels/Dashes.h"

#include <charconv>
#include <vector>

namespace panels {

using fills::DashPattern;

std::string textOf(const DashPattern& dashes) {
  std::string text;
  for (const int length : dashes.elements()) {
    text += (text.empty() ? "" : " ") + std::to_string(length);
  }
  return text;
}

std::optional<DashPattern> dashesFrom(std::string_view text) {
  std::vector<int> lengths;
  // A text that is empty or holds only separators gives an empty pattern, not a failure.
  for (std::size_t at = 0; (at = text.find_first_not_of(" ,;", at)) != text.npos;) {
    int& length = lengths.emplace_back();
    const auto [end, error] = std::from_chars(text.data() + at, text.data() + text.size(), length);
    if (error != std::errc() || length < 1 || length > DashPattern::greatestSum) return {};
    at = std::size_t(end - text.data());
  }
  // So 12 3 5 becomes 12 3 5 3, and 12 alone becomes 12 12.
  if (lengths.size() % 2 == 1)
    lengths.push_back(lengths[lengths.size() > 1 ? lengths.size() - 2 : 0]);
  DashPattern dashes;
  for (const int length : lengths) {
    if (!dashes.resize(dashes.size() + 1) || !dashes.set(dashes.size() - 1, length)) return {};
  }
  return dashes;
}

}  // namespace panels
