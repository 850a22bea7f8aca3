// Writes EPS files, which are placed in the pages of other programs and printed.
#pragma once

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign {

struct EpsOptions {
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  bool textAsCurves = false;
  std::string title{};
};

/// One page, as large as what is drawn on it. Everything is opaque.
std::unique_ptr<Writer> makeEpsWriter(const EpsOptions& options = {});

}  // namespace foreign
