// What shapes and the sides of bodies cover of the page, and where they touch on their way.
#pragma once

#include <optional>
#include <vector>

#include "document/Version.h"
#include "document/snapping/ObjectPoints.h"
#include "geometry/Path.h"

namespace document {

/// Nearer than this, parts touch, and things are as high as each other.
constexpr double touching = 2 * samePlace;

geometry::Path areaOf(const Node& outline);
/// What a line covers that is led along a way.
geometry::Path areaOf(RealPoint start, RealPoint end, RealPoint way);
geometry::Path areaAround(RealPoint place);
/// Where on a way, in parts of it, an area that is led along begins or ends to cover a foot.
std::vector<double> passageOver(const geometry::Path& foot, const geometry::Path& area,
                                RealPoint way);
bool overlap(const geometry::Path& one, const geometry::Path& other);
bool covers(const geometry::Path& face, const geometry::Path& other);

bool surrounds(const Node& outline, RealPoint place);
/// How far a place on the sides of a body lies from the nearer end of that, in parts of the way to
/// the other end: of all sides that run there the one is seen that begins nearest to the viewer.
/// None where no side runs.
std::optional<double> partBelow(const Node& end, RealPoint depth, RealPoint place);
bool isFilled(const Node& shape);
/// Where something flat is seen. In the middle of a line, or of a zone around a machine, there may
/// be others.
RealPoint placeOn(const Version& version, const Node& shape);

}  // namespace document
