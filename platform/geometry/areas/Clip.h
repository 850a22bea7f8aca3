// One operation on the flattened outlines of areas.
#pragma once

#include <clipper.hpp>

namespace geometry::areas {

ClipperLib::Paths clip(ClipperLib::ClipType operation, const ClipperLib::Paths& a,
                       const ClipperLib::Paths& b, ClipperLib::PolyFillType rule);

}  // namespace geometry::areas
