// What a page of the drawing is called on the web, and what it says about itself there.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "base/Result.h"
#include "document/WNodeHandle.h"

class WVGDoc;

struct WebPage {
  /// The name of the page in the drawing too.
  std::string title;
  std::string fileName;
  /// Names and contents of META entries, in their order.
  std::vector<std::pair<std::string, std::string>> entries;

  friend bool operator==(const WebPage&, const WebPage&) = default;
};

WebPage webPageOf(const WVGDoc& document, WNodeHandle page);
/// As one step; none where nothing differs.
Result setWebPage(WVGDoc& document, WNodeHandle page, const WebPage& web);

/// A name that is a file beside others on every system, and ends in ".htm" or ".html". Empty for a
/// text that has no letters to make one of.
std::string webFileName(const std::string& text);
