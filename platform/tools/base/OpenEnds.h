// A line that begins or ends at an open end of the selected curve becomes a part of that curve.
#pragma once

#include <optional>

#include "base/Result.h"
#include "geometry/Path.h"
#include "tools/base/DragTool.h"

namespace tools {

/// The open end that the pointer means; nothing when none is near.
std::optional<Point> openEndAt(const CZozivorView& view, const Pointer& at);

/// Whether a line from a place to the pointer ends at another one that this means. Kept to its way,
/// it may only come to lie level with that.
bool leadsTo(const CZozivorView& view, Point from, const Pointer& at, Point there, double pixels);
/// Where such a line ends: at an open end if it leads there.
Point endOfLine(const CZozivorView& view, Point from, const Pointer& at);

/// Adds a line to the selected curve where their ends meet, or else makes a new curve of it.
Result drawLine(CZozivorView& view, geometry::Path line);

}  // namespace tools
