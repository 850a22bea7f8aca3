// What the shaping panel was told last, for as long as the program runs. What is kept of clicked
// objects stands in module/docview/ShapingCommands.h.
#pragma once

#include "document/operations/shapes/Division.h"

namespace technical {

struct ShapingOptions {
  bool isBoundaryInFront = false;
  bool deletesLines = false;
  IDrawDivisionData division;
};

ShapingOptions& shapingOptions();

}  // namespace technical
