// A line that begins or ends at an open end of the selected curve becomes a part of that curve.
#pragma once

#include <optional>

#include "base/Result.h"
#include "geometry/Path.h"
#include "tools/base/DragTool.h"

namespace tools {

/// The open end that the pointer means; nothing when none is near.
std::optional<Point> openEndAt(const CZozivorView& view, const Pointer& at);

/// Adds a line to the selected curve where their ends meet, or else makes a new curve of it.
Result drawLine(CZozivorView& view, geometry::Path line);

}  // namespace tools
