// Solids as triangles. For this folder's own .cpp files.
#pragma once

#include <array>
#include <functional>
#include <gp_XYZ.hxx>

#include "geometry/Path.h"
#include "import3d/Model.h"
#include "import3d/View.h"

namespace import3d {

/// As fine as needed to look round. Answers how far it strays, in millimetres.
double mesh(const Model& model);

using Triangle = std::array<gp_XYZ, 3>;
/// Those of a solid that has its mesh.
void forEachTriangle(const Solid& solid, const std::function<void(const Triangle&)>& visit);

/// What a solid hides of those behind it. It has its mesh already; the tolerance is that one's.
geometry::Path areaOnPage(const Solid& solid, const View& view, double tolerance);

}  // namespace import3d
