// Shows the user what a search has found, by selecting it.
#pragma once

#include <optional>
#include <string>

#include "module/docview/WVGDoc.h"

namespace finding {

/// A sentence for one object, or for a number of them.
std::string counted(std::size_t count, TextId one, TextId several);

/// Selects an object where the user can work on it: on its page, with the containers around it
/// open. Other ones are closed, but for so many as were open before the search. For what lies in a
/// symbol, or in another state of a rollover, that is selected.
void showFound(WVGDoc& document, document::NodeId found, std::size_t openBefore);
/// Back to the containers that were open before the search.
void closeContainers(WVGDoc& document, std::size_t openBefore);

/// All that can be selected together: those on the active page or, without any there, on the first
/// that has some. Groups and containers are in the way; the user says what becomes of them, and
/// locked ones stay. Answers what came of it; nothing when he thought better of it.
std::optional<std::string> SelectAllFound(WVGDoc& document,
                                          const std::vector<document::NodeId>& found);

}  // namespace finding
