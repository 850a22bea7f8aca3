// Writes enhanced metafiles, for office programs.
#pragma once

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign {

struct EmfOptions {
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  bool textAsCurves = false;
};

/// One page, in RGB. Everything is opaque.
std::unique_ptr<Writer> makeEmfWriter(const EmfOptions& options = {});

}  // namespace foreign
