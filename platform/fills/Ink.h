// What outlines and hatches put on the page, as paths and the pens that draw them.
#pragma once

#include <vector>

#include "fills/Fill.h"
#include "fills/Placement.h"

namespace fills {

/// Corners of fewer degrees than `sharpestMitre` are bevelled.
geometry::Pen penOf(const Outline& outline, double sharpestMitre = 5);

/// What the object's transformation does to the pen: nothing, unless the outline scales with it.
Matrix penToPage(const Outline& outline, const Matrix& toPage);

/// The pen follows the object's path as it is, and that is all: no need to ask for inkOf().
bool isPlain(const Outline& outline);

struct OutlineInk {
  /// What the pen draws, in the coordinates of the object's path. Arrowheads shorten it.
  geometry::Path line;
  /// Arrowheads, and the outer lines of enhanced outlines, on the page. To be filled by the
  /// even-odd rule, each by itself.
  std::vector<geometry::Path> areas;
};

/// `path` is the object's, and `toPage` leads from its coordinates to the page.
OutlineInk inkOf(const Outline& outline, const geometry::Path& path, const Matrix& toPage,
                 double sharpestMitre = 5);

/// All that the outline covers, as a shape of its own on the page.
geometry::Path areaOf(const Outline& outline, const geometry::Path& path, const Matrix& toPage,
                      double sharpestMitre = 5);

/// How far on the page an outline may reach beyond its path.
double reachOf(const Outline& outline, const Matrix& toPage, double sharpestMitre = 5);

/// A family of hatch lines on the page.
struct HatchInk {
  geometry::Path lines;
  geometry::Pen pen;
  colour::Colour colour;
};

/// The lines of a hatch that may touch an area of the page, to be clipped to the object. Where
/// lines would lie closer than `closest`, only some of them are drawn.
std::vector<HatchInk> inkOf(const Fill& hatch, const Frame& frame, const Rect& area,
                            double closest);

}  // namespace fills
