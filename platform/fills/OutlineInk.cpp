#include <algorithm>
#include <cmath>
#include <numbers>

#include "fills/Arrowhead.h"
#include "fills/Ink.h"
#include "fills/Pens.h"
#include "fills/WideLine.h"
#include "geometry/Areas.h"
#include "geometry/Segment.h"
#include "geometry/Subpaths.h"

namespace fills {
namespace {

using geometry::FillRule;
using geometry::Path;

// Half the distance between the two lines of a strand.
double distanceOf(const Outline& outline, const WideLine& line, const WideLine::Strand& strand) {
  return std::max(0, outline.width - line.penWidth) / 2.0 * strand.distance / 100;
}

// A pen in its own coordinates, drawn along the path: the area on the page.
Path drawn(const Path& path, const geometry::Pen& pen, const Outline& outline,
           const Matrix& toPage) {
  if (outline.scalesWithObject) {
    Path area = geometry::stroke(path, pen);
    area.transform(toPage);
    return area;
  }
  Path onPage = path;
  onPage.transform(toPage);
  return geometry::stroke(onPage, pen);
}

constexpr std::size_t mostPoints = 50'000;

Path strandArea(const Outline& outline, const WideLine::Strand& strand, const Path& path,
                const Matrix& toPage, double sharpestMitre) {
  const WideLine& line = *outline.wideLine;
  const double distance = distanceOf(outline, line, strand);
  const double half = line.penWidth * strand.width / 200.0;
  const auto area = [&](double radius) {
    geometry::Pen pen = strandPen(outline, line, strand, 2 * radius, sharpestMitre);
    Path pieces = drawn(path, pen, outline, toPage);
    // So many dashes across the whole line can't be told from one, and would take minutes to join.
    if (pieces.points.size() > mostPoints && !pen.dashes.empty()) {
      pen.dashes.clear();
      pieces = drawn(path, pen, outline, toPage);
    }
    return geometry::cleaned(pieces, FillRule::nonZero);
  };
  const Path outer = area(distance + half);
  return distance > half ? geometry::trim(outer, area(distance - half)) : outer;
}

/// Takes a length, measured on the page, off the end of a path that is one open subpath. Answers
/// where it ends now, on the page; nothing is left of a path that is shorter.
RealPoint shorten(Path& path, const Matrix& toPage, double length) {
  RealPoint end = toPage.map(RealPoint(path.points.back()));
  while (path.points.size() > 1) {
    const geometry::Segment segment = geometry::segmentEndingAt(path, path.points.size() - 1);
    const geometry::Segment onPage = segment.mapped(toPage);
    const double whole = onPage.length();
    const std::size_t points = segment.isLine ? 1 : 3;
    if (whole > length) {
      const double t = onPage.parameterAt(whole - length);
      const geometry::Segment rest = segment.part(0, t);
      Point* const last = path.points.data() + path.points.size() - points;
      if (!segment.isLine) {
        last[0] = rounded(rest.control1);
        last[1] = rounded(rest.control2);
      }
      last[points - 1] = rounded(rest.end);
      return onPage.at(t);
    }
    length -= whole;
    path.points.resize(path.points.size() - points);
    path.types.resize(path.types.size() - points);
    end = toPage.map(RealPoint(path.points.back()));
  }
  path = {};
  return end;
}

/// Puts an arrowhead on the end of a path that is one open subpath, and shortens the path.
void addArrowhead(const Arrowhead& arrowhead, double scale, const Matrix& toPage, Path& line,
                  std::vector<Path>& areas) {
  const auto last = geometry::segmentEndingAt(line, line.points.size() - 1).mapped(toPage);
  // The arrow points from where the line stops now to where it ended before.
  RealPoint way = last.end - shorten(line, toPage, (arrowhead.tip - arrowhead.lineEnd) * scale);
  if (length(way) < 1) way = last.tangent(1);
  const double degrees = std::atan2(way.y, way.x) * 180 / std::numbers::pi;
  Path shape = arrowhead.path;
  shape.transform(
      then(then(Matrix::translation(-arrowhead.tip, 0), Matrix::scaling(scale, scale)),
           then(Matrix::rotation(degrees), Matrix::translation(last.end.x, last.end.y))));
  areas.push_back(std::move(shape));
}

Path withArrowheads(const Outline& outline, const Path& path, const Matrix& toPage,
                    std::vector<Path>& areas) {
  const double scale = arrowheadScale(outline, toPage);
  Path lines;
  for (const geometry::Subpath& subpath : geometry::subpathsOf(path)) {
    Path line = geometry::extracted(path, subpath);
    if (!subpath.closed && subpath.last > subpath.first) {
      if (outline.endArrow) addArrowhead(*outline.endArrow, scale, toPage, line, areas);
      if (outline.startArrow && !line.isEmpty()) {
        geometry::reverse(line);
        addArrowhead(*outline.startArrow, scale, toPage, line, areas);
        geometry::reverse(line);
      }
    }
    lines.append(line);
  }
  return lines;
}

}  // namespace

OutlineInk inkOf(const Outline& outline, const Path& path, const Matrix& toPage,
                 double sharpestMitre) {
  OutlineInk ink;
  if (outline.isNone()) return ink;
  ink.line = isPlain(outline) ? path : withArrowheads(outline, path, toPage, ink.areas);
  if (outline.kind != OutlineKind::enhanced || !outline.wideLine) return ink;
  for (const WideLine::Strand& strand : outline.wideLine->strands) {
    if (strand.distance == 0) continue;
    ink.areas.push_back(strandArea(outline, strand, ink.line, toPage, sharpestMitre));
  }
  if (!middleStrand(*outline.wideLine)) ink.line = {};
  return ink;
}

Path areaOf(const Outline& outline, const Path& path, const Matrix& toPage, double sharpestMitre) {
  OutlineInk ink = inkOf(outline, path, toPage, sharpestMitre);
  if (!ink.line.isEmpty()) {
    ink.areas.push_back(geometry::cleaned(
        drawn(ink.line, penOf(outline, sharpestMitre), outline, toPage), FillRule::nonZero));
  }
  return ink.areas.size() == 1 ? std::move(ink.areas.front()) : geometry::weld(ink.areas);
}

}  // namespace fills
