#include "module/dockers/WebPage.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Draft.h"
#include "document/NumberedProperties.h"
#include "document/OneStep.h"
#include "document/Step.h"
#include "document/operations/Layers.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/dockers.h"

namespace {

using document::Details;

/// Each name and each content ends with a zero.
std::string packed(const WebPage& web) {
  std::string all;
  for (const auto& [name, content] : web.entries) {
    if (name.empty()) continue;
    all += name + '\0' + content + '\0';
  }
  return all;
}

std::string upTo(std::string_view& rest, char end) {
  const std::size_t size = std::min(rest.find(end), rest.size());
  std::string text(rest.substr(0, size));
  rest.remove_prefix(std::min(size + 1, rest.size()));
  return text;
}

constexpr std::string_view endings[] = {".htm", ".html", ".xhtml", ".shtml",
                                        ".php", ".asp",  ".aspx",  ".jsp"};

/// Other systems keep these for themselves, with any ending.
bool isReserved(const std::string& name) {
  constexpr std::string_view devices[] = {"con", "prn", "aux", "nul"};
  const std::string stem = toLower(name.substr(0, name.find('.')));
  const bool isPort = stem.size() == 4 && (stem.starts_with("com") || stem.starts_with("lpt")) &&
                      stem[3] >= '1' && stem[3] <= '9';
  return isPort || std::ranges::count(devices, stem) > 0;
}

}  // namespace

WebPage webPageOf(const WVGDoc& document, WNodeHandle page) {
  const document::Node* const node = document.version().find(page.GetStaticID());
  if (!node) return {};
  WebPage web{.title = node->name(),
              .fileName = document::propertyOf<std::string>(*node, document::webFileProperty)};
  const std::string stored = document::propertyOf<std::string>(*node, document::webEntriesProperty);
  for (std::string_view rest = stored; !rest.empty();) {
    std::string name = upTo(rest, '\0');
    web.entries.emplace_back(std::move(name), upTo(rest, '\0'));
  }
  return web;
}

Result setWebPage(WVGDoc& document, WNodeHandle page, const WebPage& web) {
  const WebPage before = webPageOf(document, page);
  if (web == before) return {};
  return document::allOrNothing(document, [&]() -> Result {
    if (web.title != before.title) {
      if (Result named = LogLayerRename(document, page, web.title); !named) return named;
    }
    if (web.fileName == before.fileName && web.entries == before.entries) return {};
    document.GetTransactionMgr()->NameStep(loadString(texts::webPageStep));
    return changeDrawing(document, document::Operation::replaceObject, [&](document::Draft& draft) {
      draft.changeDetails(page.GetStaticID(), [&](Details& details) {
        document::setTextProperty(details, document::webFileProperty, web.fileName);
        document::setTextProperty(details, document::webEntriesProperty, packed(web));
      });
      return Result();
    });
  });
}

std::string webFileName(const std::string& text) {
  std::string name;
  for (const char each : text) {
    const bool isRefused = static_cast<unsigned char>(each) < ' ' || each == 127 ||
                           std::string_view("/\\:*?\"<>|").find(each) != std::string_view::npos;
    name += isRefused ? '-' : each;
  }
  const std::size_t first = name.find_first_not_of(" .-");
  if (first == std::string::npos) return {};
  name = name.substr(first, name.find_last_not_of(" .") + 1 - first);
  if (isReserved(name)) name.insert(0, 1, '_');
  const bool isWhole = std::ranges::any_of(
      endings, [&](std::string_view ending) { return toLower(name).ends_with(ending); });
  return isWhole ? name : name + std::string(endings[0]);
}
