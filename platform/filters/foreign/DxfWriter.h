// Writes DXF drawings for CAD programs: lines, curves, plain fills, texts and layers.
#pragma once

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign {

struct DxfOptions {
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  bool textAsCurves = false;
};

/// One page, in millimetres.
std::unique_ptr<Writer> makeDxfWriter(const DxfOptions& options = {});

}  // namespace foreign
