// The grid as a view shows it: faint lines or dots on the paper, behind all objects.
#pragma once

#include "display/Scene.h"
#include "document/snapping/DocumentGrid.h"

/// Where the lines would lie too close to be told apart, only every second, fourth, ... is shown.
display::Decoration gridLines(const document::DocumentGrid& grid, const Matrix& plane,
                              const Rect& page, bool asLines);
