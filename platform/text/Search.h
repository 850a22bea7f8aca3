// Words found in a story.
#pragma once

#include <optional>
#include <string_view>

#include "text/Story.h"

namespace text {

/// The first place from a position on where the text stands; a line feed in it stands for any
/// break, and a blank for those at which no line may break. Capital and small letters are the same
/// unless `matchesCase`.
std::optional<Range> find(const Story& story, std::string_view wanted, int from,
                          bool matchesCase = false);

}  // namespace text
