#include "geometry/Contours.h"

#include <cmath>

#include "geometry/Areas.h"
#include "geometry/Parallel.h"
#include "geometry/Subpaths.h"
#include "geometry/areas/Clip.h"
#include "geometry/areas/Trace.h"

namespace geometry {

Path contour(const Path& shape, double distance, Join join, double sharpestMitre, FillRule rule) {
  // Outlines run with the area on their left, so what lies on their right grows it. Turned round
  // they wind once against it, and once for it wherever the line beside them covers it: what still
  // winds against it is left of a shrunken shape.
  Path outlines = cleaned(shape, rule);
  if (distance == 0) return outlines;
  if (distance < 0) reverse(outlines);

  constexpr double tolerance = 5;
  Parallel line({std::abs(distance), join, sharpestMitre, tolerance, Matrix()});
  Path beside;
  const Runs runs(outlines, Matrix());
  for (const Runs::Run& run : runs.runs()) {
    line.follow(runs.segments(run), true);
    line.endInto(beside, true);
  }
  const areas::Sources sources({&beside, 1}, tolerance);
  Path result;
  trace(areas::clip(ClipperLib::ctUnion, sources.polygons(0), {},
                    distance > 0 ? ClipperLib::pftPositive : ClipperLib::pftNegative),
        sources, result);
  return result;
}

Path lineBeside(const Path& path, double distance, Join join) {
  if (distance == 0) return path;
  // The pen's line runs on the right.
  Path source = path;
  if (distance > 0) reverse(source);
  Parallel line({std::abs(distance), join, 10, 5, Matrix()});
  Path beside;
  const Runs runs(source, Matrix());
  for (const Runs::Run& run : runs.runs()) {
    line.follow(runs.segments(run), run.closed);
    line.endInto(beside, run.closed);
  }
  if (distance > 0) reverse(beside);
  return beside;
}

}  // namespace geometry
