// What the shaping panel was told last, for as long as the program runs.
#pragma once

#include "document/operations/shapes/Division.h"
#include "document/operations/shapes/Shaping.h"

namespace technical {

struct ShapingOptions {
  struct Kept {
    bool sources = false;
    bool target = false;
  };
  Kept trim{.sources = true}, intersect{.sources = true, .target = true}, weld;
  bool isBoundaryInFront = false;
  bool deletesLines = false;
  IDrawDivisionData division;
};

ShapingOptions& shapingOptions();

}  // namespace technical
