// One fill or pen for several objects, whatever these had before.
#pragma once

#include "base/Each.h"
#include "fills/Fill.h"
#include "fills/WOutlineFlags.h"

namespace fills {

/// The same for all. Overprinting is a switch of its own, and stays.
Each<Fill> alike(const Fill& fill);
Each<Outline> alike(const Outline& pen);
/// These parts of it. Who has no line gets one where its kind is among them.
Each<Outline> alike(const Outline& pen, WOutlineFlags parts);

/// Gives a line another colour, and the colour style that it follows from now on: 0 for none.
inline constexpr auto recolour = [](Outline& own, const colour::Colour& colour,
                                    std::uint64_t style = 0) {
  own.colour = colour;
  own.colourStyle = style;
};

/// What all get of it, whatever they had. No fill where each makes something else of its own.
std::optional<Fill> givenToAll(const Each<Fill>& each);
WOutlineFlags givenToAll(const Each<Outline>& each);

}  // namespace fills
