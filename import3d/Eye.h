// From where a view looks at the model. For this folder's own .cpp files.
#pragma once

#include <HLRAlgo_Projector.hxx>
#include <gp_Ax2.hxx>
#include <gp_Dir.hxx>

#include "import3d/View.h"

namespace import3d {

/// Towards the viewer: the direction that is a point on the page. Whatever the angles and scales of
/// the axes, what hides what depends on it alone.
inline gp_Dir eyeOf(const View& view) {
  const gp_XYZ right(view.x.x, view.y.x, view.z.x), up(view.x.y, view.y.y, view.z.y);
  return gp_Dir(right.Crossed(up));
}

inline HLRAlgo_Projector projectorOf(const View& view) {
  return HLRAlgo_Projector(gp_Ax2(gp::Origin(), eyeOf(view)));
}

}  // namespace import3d
