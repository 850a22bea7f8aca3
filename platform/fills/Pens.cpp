/*
 * Turns an outline into the pen that strokes it and tells how far its ink can reach. An enhanced
 * outline is represented here by its middle strand, the one at distance 0; the other strands get
 * their pens through strandPen. Sizes stay in the outline's own units until penToPage or
 * arrowheadScale brings in the page's matrix.
 */
#include "fills/Pens.h"

#include <algorithm>
#include <cmath>

#include "fills/Arrowhead.h"
#include "fills/Ink.h"

namespace fills {
namespace {

std::vector<double> lengthsOf(const DashPattern& dashes, const Outline& outline,
                              std::int32_t penWidth) {
  // Without a dot length the dashes grow with the pen: {3, 1} at a width of 1000 gives 3000 and
  // 1000.
  const double unit = outline.dotLength > 0 ? outline.dotLength : penWidth;
  std::vector<double> lengths;
  for (const int element : dashes.elements()) lengths.push_back(element * unit);
  return lengths;
}

double mitreOf(const Outline& outline, double usual) {
  return outline.sharpestMitre > 0 ? toDegrees(outline.sharpestMitre) : usual;
}

}  // namespace

geometry::Pen strandPen(const Outline& outline, const WideLine& line,
                        const WideLine::Strand& strand, double width, double sharpestMitre) {
  geometry::Pen pen;
  pen.width = width;
  pen.cap = outline.cap;
  pen.join = outline.join;
  pen.sharpestMitre = mitreOf(outline, sharpestMitre);
  // Dashes are measured by the line's pen, not by the width passed in, so strokes of different
  // width along one strand break at the same places.
  pen.dashes = lengthsOf(strand.dashes, outline, line.penWidth);
  return pen;
}

const WideLine::Strand* middleStrand(const WideLine& line) {
  const auto strand = std::ranges::find(line.strands, 0, &WideLine::Strand::distance);
  // Points into the line's strands, so it is valid only as long as they are.
  return strand == line.strands.end() ? nullptr : &*strand;
}

double arrowheadScale(const Outline& outline, const Matrix& toPage) {
  const double pen = outline.width * (outline.scalesWithObject ? toPage.meanScale() : 1);
  // Below the thinnest pen, arrowheads stop shrinking with the line.
  return std::max(pen, double(Arrowhead::thinnestPen)) / Arrowhead::penWidth;
}

geometry::Pen penOf(const Outline& outline, double sharpestMitre) {
  if (outline.kind == OutlineKind::enhanced && outline.wideLine) {
    const WideLine& line = *outline.wideLine;
    const WideLine::Strand* strand = middleStrand(line);
    // Without a middle strand there is no single pen to describe, and the default one is the
    // answer.
    if (!strand) return {};
    return strandPen(outline, line, *strand, line.penWidth * strand->width / 100.0, sharpestMitre);
  }
  geometry::Pen pen;
  if (outline.isNone()) return pen;
  pen.width = outline.width;
  pen.nibStretch = outline.nibStretch / 100.0;
  // Turning a round nib changes nothing, so its angle is dropped.
  pen.nibAngle = outline.nibStretch == 100 ? 0 : toDegrees(outline.nibAngle);
  pen.cap = outline.cap;
  pen.join = outline.join;
  pen.sharpestMitre = mitreOf(outline, sharpestMitre);
  if (outline.kind == OutlineKind::dashed) {
    pen.dashes = lengthsOf(outline.dashes, outline, outline.width);
    pen.dashOffset = outline.dashOffset;
  }
  return pen;
}

Matrix penToPage(const Outline& outline, const Matrix& toPage) {
  // Leaves out the translation, because a pen has size and direction but no place.
  return outline.scalesWithObject ? Matrix{toPage.a, toPage.b, 0, toPage.d, toPage.e, 0} : Matrix{};
}

bool isPlain(const Outline& outline) {
  return !outline.startArrow && !outline.endArrow && outline.kind != OutlineKind::enhanced;
}

double reachOf(const Outline& outline, const Matrix& toPage, double sharpestMitre) {
  if (outline.isNone()) return 0;
  const Matrix nib = penToPage(outline, toPage);
  // The longer image of the two unit vectors: stretching by 3 across and 2 up gives 3.
  const double scale = std::max(std::hypot(nib.a, nib.d), std::hypot(nib.b, nib.e));
  Outline solid = outline;
  // As enhanced, penOf would answer with the middle strand alone; as solid, the full width counts.
  if (solid.kind == OutlineKind::enhanced) solid.kind = OutlineKind::solid;
  double reach = penOf(solid, sharpestMitre).reach() * scale;
  for (const auto& arrowhead : {outline.startArrow, outline.endArrow}) {
    if (!arrowhead) continue;
    double farthest = 0;
    for (const Point p : arrowhead->path.points) {
      // Measured from the tip, which is placed on the line's end. Control points count too, and a
      // curve never leaves their hull.
      farthest = std::max(farthest, std::hypot(double(p.x) - arrowhead->tip, double(p.y)));
    }
    // arrowheadScale already contains the page's scale, so it isn't applied again.
    reach = std::max(reach, farthest * arrowheadScale(outline, toPage));
  }
  return reach;
}

}  // namespace fills
