// New texts in a drawing that is being changed. They look as the default style of their kind says.
#pragma once

#include <string_view>

#include "document/Draft.h"
#include "document/PageData.h"

class WPrefsDoc;

namespace document {

/// Without a frame, in front of all else in a node.
NodeId addArtisticText(Draft& draft, Point baseline, std::string_view words, NodeId below);
/// Nothing when the frame is empty, or too large.
std::optional<NodeId> addFramedText(Draft& draft, const Rect& area, NodeId below);

/// Where text stands that fills a page without margins of its own.
Rect roomForText(const Rect& page);
/// The same within the margins of a drawing, if it has some.
Rect roomForText(const Rect& page, const WPrefsDoc& preferences);

/// One that a text fills.
struct TextPage {
  PageData paper;
  Rect room = roomForText(paper.area());
};

}  // namespace document
