// What a view shows around the objects: the desktop with the paper of one page, or of two that face
// each other, the grid, and dotted lines where the printer and the bleed end.
#pragma once

#include <optional>

#include "application/GridLines.h"
#include "display/Scene.h"
#include "print/Printers.h"

namespace document {
struct PageBackground;
}

struct Desktop {
  struct Paper {
    display::ShownPage page;
    /// Counted, as everything here, from the centre of the active page.
    Rect area;
    /// Null for white paper.
    std::shared_ptr<const document::PageBackground> background;

    friend bool operator==(const Paper&, const Paper&) = default;
  };

  /// Of the active page first.
  std::vector<Paper> papers;
  /// Without it paper and desktop are one.
  bool hasBorder = true;
  display::Pixel colour = display::white;
  std::optional<ShownGrid> grid;
  /// What the printer reaches.
  std::optional<Rect> printable;
  std::optional<Rect> bleed;
  display::Pixel frameColour = display::clearPixel;

  friend bool operator==(const Desktop&, const Desktop&) = default;

  /// What all papers cover.
  Rect area() const;
  /// With nothing hidden.
  display::Scene scene(const document::Version& version, const display::Look& look) const;
};

/// As the preferences want it. `plane` is the one that is drawn on; without margins the border of
/// the printer is not known.
Desktop desktopOf(const document::Version& version, const Matrix& plane,
                  const std::optional<print::Margins>& margins);
/// What a preview shows: no more than the paper.
Desktop previewDesktopOf(const document::Version& version, bool hasBorder);

/// Around all objects that a page shows, on the paper and beside it; without guidelines.
Rect boxOfObjects(const document::Version& version);

/// How objects look in a quality, by the preferences of the program and the drawing.
display::Look lookOf(const document::Version& version, int quality);
/// Corners of fewer degrees are bevelled, as the user wants it in the window and in all that
/// leaves.
double sharpestMitre();

/// The border of the printer and the bleed are only known for whole sheets.
bool areSheetsWhole(const WPrefsDoc& preferences);
