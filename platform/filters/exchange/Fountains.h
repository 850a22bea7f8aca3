// Fountains as the gradients that other programs know.
#pragma once

#include "colour/Conversion.h"
#include "fills/Placement.h"
#include "filters/foreign/Port.h"

namespace filters {

/// Of linear and radial fountains. All their colours may become inks later.
foreign::Gradient gradientOf(const fills::Fountain& fountain, const fills::Frame& frame,
                             const colour::Conversion& colours, bool hasOnlyInks = false);

/// The others as areas of one colour, each upon the ones before, that together cover the page's
/// area.
std::vector<foreign::Shape> bandsOf(const fills::Fountain& fountain, const fills::Frame& frame,
                                    const Rect& area, const colour::Conversion& colours,
                                    bool hasOnlyInks);

}  // namespace filters
