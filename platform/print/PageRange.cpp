#include "print/PageRange.h"

#include <algorithm>
#include <charconv>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/print.h"

namespace print {

namespace {

/// `fallback` for an empty text; 0 for what is no page.
int pageIn(std::string_view text, int fallback, int pageCount) {
  text = trimmed(text);
  if (text.empty()) return fallback;
  int page = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), page);
  const bool isNumber = error == std::errc() && end == text.data() + text.size();
  return isNumber && page >= 1 && page <= pageCount ? page : 0;
}

}  // namespace

Outcome<std::vector<int>> pagesIn(std::string_view text, int pageCount) {
  std::vector<int> pages;
  for (const std::string& part : split(text, ',')) {
    if (trimmed(part).empty()) continue;
    const std::size_t dash = part.find('-');
    const int first = pageIn(part.substr(0, dash), 1, pageCount);
    const int last =
        dash == std::string::npos ? first : pageIn(part.substr(dash + 1), pageCount, pageCount);
    if (first == 0 || last == 0) return Result::failure(texts::printPages);
    for (int page = first;; page += first <= last ? 1 : -1) {
      pages.push_back(page);
      if (page == last) break;
    }
  }
  if (pages.empty()) return Result::failure(texts::printPages);
  return pages;
}

}  // namespace print
