// Writes DXF drawings for CAD programs: lines, curves, plain fills, texts and layers.
#pragma once

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign {

struct DxfOptions {
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  bool textAsCurves = false;
  /// How many times as large things are as they are drawn: the file has their true size.
  double worldScale = 1;
  /// The place on the page from which its coordinates count; else the lower left corner.
  std::optional<Point> zero = {};
};

/// One page, in millimetres.
std::unique_ptr<Writer> makeDxfWriter(const DxfOptions& options = {});

}  // namespace foreign
