// Draws the dialog of an effect from its parameters.
#pragma once

#include <string>

#include "raster/effects/Catalogue.h"

namespace effectform {

/// The controls of a parameter; each of a list has a box of its own.
enum class Part { box = 0, slider = 40, sample = 41 };

/// The number of a control.
constexpr int controlOf(std::size_t parameter, Part part = Part::box, std::size_t entry = 0) {
  return 1000 + 50 * static_cast<int>(parameter) + static_cast<int>(part) + static_cast<int>(entry);
}

/// The button that brings the usual values back.
constexpr int reset = 900;

/// Whether lists show one entry at a time, which the user chooses.
bool hasEntries(const raster::effects::Effect& effect);

/// As Qt Designer writes it.
std::string drawn(const raster::effects::Effect& effect);

}  // namespace effectform
