// What a magnifying lens shows of the page, as the lines, fills and letters that it is.
#pragma once

#include <optional>

#include "display/DisplayList.h"
#include "display/Play.h"

namespace filters {

/// All that lies below the lens and can be seen in it, where and as large as it shows that. Nothing
/// for lenses that bend or colour what they show, nor where something in it can't be drawn larger;
/// with `isOpaque` nor where anything shines through.
std::optional<display::DisplayList> seenThrough(const document::Version& version,
                                                const display::Extract& extract,
                                                const document::Node& object,
                                                const fills::Lens& lens, bool isOpaque);

}  // namespace filters
