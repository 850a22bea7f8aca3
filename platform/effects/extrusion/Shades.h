// The fills of a body's faces, by how bright they are.
#pragma once

#include <map>
#include <optional>

#include "effects/base/Looks.h"
#include "effects/extrusion/Extrusion.h"
#include "raster/Image.h"

namespace effects {

bool hasLights(const Extrusion& record);
/// What walls take over from the fill of their shape: the ground below hatchings and patterns, and
/// what textures and pictures look like from afar. None where nothing is filled.
std::optional<colour::Colour> wallColour(const fills::Fill* fill);
/// The same from a photograph.
colour::Colour wallColour(const raster::Image& picture);

/// Equally bright faces share theirs.
class Shades {
 public:
  enum class Light {
    /// All faces have the same colour.
    none,
    /// It lightens the faces that it falls on.
    lightens,
    /// Faces are the darker the less of it they get.
    shades
  };
  Shades(const Extrusion& record, const Looks& looks, Light light);
  void setBase(const colour::Colour& colour) { base_ = colour; }

  /// Null for a body that has none.
  fills::FillPtr at(double shade);

 private:
  colour::Colour shaded(double light) const;

  const Extrusion& record_;
  Light light_;
  bool hasFill_ = true;
  colour::Colour base_;
  std::map<int, fills::FillPtr> made_;
};

}  // namespace effects
