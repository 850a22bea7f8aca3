// What of a fetched page can be shown.
#pragma once

#include "transfer/WebPage.h"

/// As HTML. Fails for what is no text and no picture, and for pages that are built to choke
/// programs.
Outcome<std::string> shownText(const transfer::WebPage& page);
/// From "text/html; charset=utf-8"; empty when it says none.
std::string charsetOf(std::string_view type);
/// A whole address for what was typed; empty for what leads nowhere that this browser may go.
std::string addressOf(std::string_view typed);
