// A sheet of paper with pages on it, as a printer gets it. Places are counted from its lower left
// corner, in document units.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "fills/Screen.h"

namespace foreign {

struct PrintSheet {
  struct Place {
    /// Counted from 0.
    std::size_t page = 0;
    /// Moves, enlarges and turns by right angles.
    Matrix toSheet;
    /// The part of the sheet on which the page is seen.
    Rect window;
  };
  /// What a sheet that holds one ink alone says about it.
  struct Plate {
    std::string ink;
    /// How its tints are broken up into dots.
    fills::Screen screen = {};
    /// Plates of one sheet have one number.
    std::size_t sheet = 0;
    /// In that of the ink; otherwise in greys.
    bool isInColour = false;
  };

  std::int32_t width = 0;
  std::int32_t height = 0;
  /// The hindmost first.
  std::vector<Place> places = {};
  /// What is left after the knife, and the same with its bleed; empty where nothing is cut off.
  Rect trimmed = {};
  Rect bled = {};
  std::optional<Plate> plate = {};
  /// White becomes black, for film.
  bool isNegative = false;
  /// In the list of places that programs show beside the file.
  std::vector<std::string> bookmarks = {};

  Rect area() const { return {0, height, width, 0}; }
};

}  // namespace foreign
