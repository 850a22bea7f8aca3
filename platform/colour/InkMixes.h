// Which colours are mixed as inks, and not as light: see Conversion::mix().
#pragma once

#include <span>

#include "colour/Colour.h"

namespace colour {

/// Beside inks a grey is black ink.
constexpr bool mixAsInks(const Colour& a, const Colour& b) {
  const auto isPrinted = [](const Colour& c) {
    return c.isCmyk() || c.model() == Model::grey || c.model() == Model::blackWhite;
  };
  return (a.isCmyk() || b.isCmyk()) && isPrinted(a) && isPrinted(b);
}

/// In what colours that run into each other are told: process inks, red, green and blue, or greys.
/// White and black are at home in all of them: what is coloured decides.
Model commonModel(std::span<const Colour> colours);

}  // namespace colour
