// The pens behind the lines of an outline.
#pragma once

#include "fills/WideLine.h"

namespace fills {

/// For one line of an enhanced outline, with a width of its own.
geometry::Pen strandPen(const Outline& outline, const WideLine& line,
                        const WideLine::Strand& strand, double width, double sharpestMitre);

/// The line that lies on the path itself; null when there is none.
const WideLine::Strand* middleStrand(const WideLine& line);

/// How much larger than they were drawn arrowheads become on the page.
double arrowheadScale(const Outline& outline, const Matrix& toPage);

}  // namespace fills
