// New texts in a drawing that is being changed. They look as the default style of their kind says.
#pragma once

#include <string_view>

#include "document/Draft.h"

namespace document {

/// Without a frame, in front of all else in a node.
NodeId addArtisticText(Draft& draft, Point baseline, std::string_view words, NodeId below);
/// Nothing when the frame is empty, or too large.
std::optional<NodeId> addFramedText(Draft& draft, const Rect& area, NodeId below);

/// Where text stands that fills a page without margins of its own.
Rect roomForText(const Rect& page);

}  // namespace document
