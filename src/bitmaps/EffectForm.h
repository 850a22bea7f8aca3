// Draws the dialog of an effect from its parameters.
#pragma once

#include <optional>
#include <string>

#include "raster/effects/Catalogue.h"

namespace effectform {

/// The controls of a parameter; each of a list has a box of its own.
enum class Part { box = 0, slider = 40, sample = 41, pick = 42 };

/// The number of a control.
constexpr int controlOf(std::size_t parameter, Part part = Part::box, std::size_t entry = 0) {
  return 1000 + 50 * static_cast<int>(parameter) + static_cast<int>(part) + static_cast<int>(entry);
}

/// The button that brings the usual values back.
constexpr int reset = 900;

/// What the dialog shows beside the parameters: the levels of the picture, and the picture itself
/// to take colours from or to mark a place in.
constexpr int levels = 901;
constexpr int picture = 902;
bool showsLevels(const raster::effects::Effect& effect);
bool showsPicture(const raster::effects::Effect& effect);
/// Of the two parameters that say where in the picture an effect has its middle the first.
std::optional<std::size_t> centreOf(const raster::effects::Effect& effect);

/// Whether lists show one entry at a time, which the user chooses.
bool hasEntries(const raster::effects::Effect& effect);

/// As Qt Designer writes it. Without a picture there are only its parameters.
std::string drawn(const raster::effects::Effect& effect, bool hasPicture);

}  // namespace effectform
