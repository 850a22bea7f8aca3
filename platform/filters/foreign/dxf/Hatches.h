// The filled and hatched areas of DXF files.
#pragma once

#include "filters/foreign/Port.h"
#include "filters/foreign/dxf/Entities.h"

namespace foreign::dxf {

/// `line` is the entity's, and `millimetre` is so many units of the drawing. The port is told when
/// the lines had to be guessed.
Shape shapeOfHatch(const Entity& hatch, const Line& line, const Matrix& toPage, double millimetre,
                   Port& port);

}  // namespace foreign::dxf
