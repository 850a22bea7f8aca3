/*
 * Turns a fetched page into HTML that can be shown, or into a failure, and picks character sets
 * and addresses out of plain text. The functions share no state and fetch nothing.
 */
#include "module/browser/WebText.h"

#include "base/Markup.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/browser.h"

namespace {

/// Each table is laid out within the one around it.
constexpr int deepestTable = 32;

// Walks from one "<" to the next and counts the tables that are open; the 33rd inside the others
// ends the search. Seven characters are enough to recognise "</table".
bool isTooDeep(const std::string& html) {
  int depth = 0;
  for (std::size_t at = 0; (at = html.find('<', at)) != html.npos; ++at) {
    const std::string_view tag = std::string_view(html).substr(at, 7);
    if (startsWithIgnoringCase(tag, "<table") && ++depth > deepestTable) return true;
    if (startsWithIgnoringCase(tag, "</table")) --depth;
  }
  return false;
}

}  // namespace

Outcome<std::string> shownText(const transfer::WebPage& page) {
  if (page.type.starts_with("image/")) return "<img src=\"" + escaped(page.address) + "\">";
  if (page.type.starts_with("text/html") || page.type.starts_with("application/xhtml") ||
      page.type.empty()) {
    // HTML that is nested too deeply gets no return here and falls through to the failure at the
    // end.
    if (!isTooDeep(page.content)) return page.content;
  } else if (page.type.starts_with("text/")) {
    return "<pre>" + escaped(page.content) + "</pre>";
  }
  return Result::failure(filled(loadString(texts::browserNoPage), {page.address}));
}

std::string charsetOf(std::string_view type) {
  constexpr std::string_view name = "charset=";
  const std::size_t at = toLower(type).find(name);
  if (at == std::string::npos) return {};
  std::string charset(trimmed(type.substr(at + name.size())));
  // Quotes go first, then all from the next semicolon on: "UTF-8"; x=y gives UTF-8.
  std::erase(charset, '"');
  return charset.substr(0, charset.find(';'));
}

std::string addressOf(std::string_view typed) {
  const std::string text(trimmed(typed));
  if (text.empty() || text.find(' ') != text.npos) return {};
  if (startsWithIgnoringCase(text, "http://") || startsWithIgnoringCase(text, "https://"))
    return text;
  // "localhost:8080" has a colon too, but names no other way to get there.
  const std::size_t colon = text.find(':');
  // "mailto:a" is refused because no digit follows its colon. In "example.com/a:b" the slash comes
  // first, so the colon belongs to the path.
  const bool isOther = colon != text.npos && text.find('/') > colon &&
                       (colon + 1 == text.size() || text[colon + 1] < '0' || text[colon + 1] > '9');
  return isOther ? std::string() : "https://" + text;
}
