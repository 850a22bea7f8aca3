// The grid as a view shows it: faint lines or small crosses, fainter still beside the paper.
#pragma once

#include "display/Scene.h"
#include "document/snapping/DocumentGrid.h"

struct ShownGrid {
  document::DocumentGrid grid;
  /// Maps the grid onto the page.
  Matrix plane;
  /// Else it is shown as crosses.
  bool hasLines = true;
  display::Pixel colour = display::pixel(128, 128, 128);
  /// Objects of the layers behind this one lie behind the grid.
  document::NodeId layer = document::noNode;
  /// Empty where the desktop can't be told from the paper.
  Rect paper;

  friend bool operator==(const ShownGrid&, const ShownGrid&) = default;
};

/// Where the lines would lie too close to be told apart, only every second, fourth, ... is shown.
display::Decoration gridLines(const ShownGrid& shown);
