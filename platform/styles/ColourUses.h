// The colours of many fills and outlines, for making colour styles of them.
#pragma once

#include <span>
#include <vector>

#include "colour/Conversion.h"
#include "fills/Fill.h"

namespace styles {

/// One colour, and where it is used.
struct ColourUse {
  colour::Colour colour;
  /// In degrees; 0 for greys.
  int hue = 0;
  /// As fills and outlines have it, with its palette.
  colour::Colour used = colour;
};

struct ColourUses {
  /// Each colour once, by ascending hue.
  std::vector<ColourUse> process;
  std::vector<ColourUse> spot;
  /// Some fills have colours that no style can lead, as images and textures do.
  bool isIncomplete = false;
};

ColourUses colourUses(std::span<const fills::FillPtr> fills,
                      std::span<const fills::OutlinePtr> outlines,
                      const colour::Conversion& conversion);

bool isGrey(const colour::Colour& colour, const colour::Conversion& conversion);
/// In degrees, across 360.
bool isHueWithin(int hue, int other, int tolerance);
/// How strong and how bright both are, from 0 to 255.
bool isShadeWithin(const colour::Colour& colour, const colour::Colour& other, int tolerance,
                   const colour::Conversion& conversion);

/// How many of the other colours have nearly the same hue.
int neighboursOf(const ColourUse& use, std::span<const ColourUse> uses, int tolerance);

}  // namespace styles
