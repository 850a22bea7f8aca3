// Objects from elsewhere come into a drawing: pasted, dropped or imported.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "base/Result.h"
#include "document/Draft.h"

class WVGDoc;

/// As one step. `put` adds the objects and answers them; those that are seen are selected.
Result placeObjects(WVGDoc& document,
                    const std::function<std::vector<document::NodeId>(document::Draft&)>& put);

/// Where things come that say nothing of it: the middle of the page, unless the user would not see
/// them there.
Point usualPlace();

/// The words of another drawing go into the text that is being edited, when they are dropped on it.
/// False when they are not, or when the drawing holds anything but texts.
bool dropIntoText(const WVGDoc& document, const document::Version& other,
                  std::optional<Point> drop);
