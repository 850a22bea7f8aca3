// Shows the user what a search has found, by selecting it.
#pragma once

#include <optional>
#include <string>

#include "module/docview/WVGDoc.h"

namespace finding {

/// A sentence for one object, or for a number of them.
std::string counted(std::size_t count, TextId one, TextId several);

/// Goes to the page of the objects, which are all on one.
void selectFound(WVGDoc& document, const std::vector<document::NodeId>& objects);

/// All that can be selected together: those on the active page or, without any there, on the first
/// that has some. Groups and containers are in the way; the user says what becomes of them. Answers
/// what came of it; nothing when he thought better of it.
std::optional<std::string> SelectAllFound(WVGDoc& document,
                                          const std::vector<document::NodeId>& objects);

}  // namespace finding
