// Parting outlines.
#pragma once

#include <span>
#include <vector>

#include "geometry/Hits.h"

namespace tools {

/// The two parts of a shape that is cut along a line. The line leads from one place of its outline
/// to another one, through `between`. Empty when the places don't lie on one closed line.
std::vector<geometry::Path> cut(const geometry::Path& shape, const geometry::PathPlace& from,
                                const geometry::PathPlace& to, std::span<const RealPoint> between);

/// The parts of an open line on both sides of a place; its other lines stay with the first. Empty
/// at its ends.
std::vector<geometry::Path> cutOpen(const geometry::Path& line, const geometry::PathPlace& at);

/// The parts of an outline that a straight cut goes right through; empty when it parts nothing.
std::vector<geometry::Path> cutAcross(const geometry::Path& outline, Point from, Point to);

}  // namespace tools
