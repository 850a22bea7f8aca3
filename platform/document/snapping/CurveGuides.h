// Directions from a place to the selected curves, for guides that meet them exactly.
#pragma once

#include <optional>
#include <span>

#include "document/Version.h"

namespace document {

/// At right angles to the nearest of the objects, as it lies on a plane. None when they have no
/// lines.
std::optional<RealPoint> perpendicularWay(const Version& version, std::span<const NodeId> objects,
                                          RealPoint from, const Matrix& plane);
/// Along a curve that the place lies on; from elsewhere, towards the nearest point where a line
/// touches one.
std::optional<RealPoint> tangentWay(const Version& version, std::span<const NodeId> objects,
                                    RealPoint from);

}  // namespace document
