// Objects from elsewhere come into a drawing: pasted, dropped or imported.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "base/Result.h"
#include "document/Draft.h"
#include "document/operations/Objects.h"

class WVGDoc;

/// As one step. `put` adds the objects and answers them; those that are seen are selected, and are
/// answered. `log` says where they come from.
Outcome<document::Nodes> placeObjects(
    WVGDoc& document,
    const std::function<Outcome<std::vector<document::NodeId>>(document::Draft&)>& put,
    Result (*log)(const document::Subject&) = &LogPaste);

/// Texts of other files come on sheets of their own, which may be larger than the page, and hold
/// few words. Where they bring anything else, such as the lines of a table, they stay beside it.
void fitFrames(document::Draft& draft, const std::vector<document::NodeId>& objects);

/// By how much a picture that is larger than the active page has to shrink to leave a margin there;
/// 1 for others. Photographs often say nothing sensible of their size.
double scaleToPage(const document::Version& version, double width, double height);
/// Where the middle of such a picture comes when the user drops it: near the edge of the page it
/// would hang over, since he could not see how large it is.
Point placeOnPage(const document::Version& version, double width, double height, Point drop);

/// The same place, or one a little beside it where something of that size fills it already: nobody
/// would see what lies below.
Point besideSame(const document::Version& version, Point wanted, double width, double height);

/// Where things come that say nothing of it: the middle of the page, unless the user would not see
/// them there. What macros bring doesn't depend on where he looks.
Point usualPlace(const WVGDoc& document);

/// The texts of another drawing go into the text that is being edited, when they are dropped on it.
/// Plain ones look like what stands around them. False when they are not, or when the drawing holds
/// anything but texts.
bool dropIntoText(const WVGDoc& document, const document::Version& other, std::optional<Point> drop,
                  bool isPlain = false);
