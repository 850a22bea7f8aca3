// Which parts lie before which, once they are pulled apart. For this folder's own .cpp files.
#pragma once

#include <gp_Dir.hxx>
#include <vector>

#include "import3d/Model.h"

namespace import3d {

/// The hindmost first. Parts come off towards the viewer: a screw lies before what its head rests
/// on, and a bearing before the housing that it sits in. The solids have their meshes.
std::vector<const Solid*> stacked(const Model& model, const gp_Dir& eye);

}  // namespace import3d
