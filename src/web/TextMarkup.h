// Text that stays text on a web page, in its fonts, colours and places.
#pragma once

#include <string>

#include "module/web/PageLinks.h"

namespace web {

/// Whether browsers can show a text as the drawing does: upright in one rectangular column, without
/// a fill or an outline that letters don't have there.
bool canStayText(const document::Node& node);

/// What a frame shows, with `pixelsPerUnit` of the page's picture. The element around it must be as
/// wide as the frame.
std::string textMarkup(const document::Node& text, const PageLinks& links,
                       const colour::Conversion& colours, double pixelsPerUnit);

}  // namespace web
