// The lines of a dimension and what it says, worked out from the points that it measures.
#pragma once

#include <array>
#include <string>

#include "base/Resolution.h"
#include "document/Recipe.h"
#include "geometry/Path.h"

namespace tools {

/// Of the capitals and figures of new dimensions.
constexpr double usualTextHeight = 3.5 * unitsPerMillimetre;

/// The room that a dimension leaves.
struct DimensionGaps {
  /// Between what is measured and the extension line, and from there beyond the dimension line.
  double extension = unitsPerMillimetre;
  double overshoot = 1.5 * unitsPerMillimetre;
  /// Between the line and a text above or below it.
  double words = 0.9 * unitsPerMillimetre;
  /// Up to which length of the line the arrowhead at what is measured first or last points inwards
  /// from outside, also where there is room for it.
  std::array<double, 2> outside{};
  /// Another program has laid it out: its text stands between the extension lines also where they
  /// leave it little room.
  bool areOfOthers = false;
};

struct DimensionLines {
  /// From what is measured to the line with the arrowheads.
  geometry::Path extensions;
  geometry::Path line;
  bool hasStartArrow = true;
  bool hasEndArrow = true;
  /// In document units or degrees.
  double value = 0;
  /// Brings the text onto the page; the middle of its baseline lies at the origin.
  Matrix text;
};

/// How much larger or smaller than usual a dimension is drawn that was scaled with its part.
struct DimensionScale {
  /// Of the letters, and of the gaps beside them and the lines.
  double text = 1;
  double arrows = 1;
};

/// `textWidth` is the room that is left in the line for a text within it. Both measures of the text
/// are those on the page.
DimensionLines linesOf(const document::DimensionRecipe& dimension, double textWidth,
                       double textHeight = usualTextHeight, const DimensionGaps& gaps = {},
                       const DimensionScale& scale = {});
/// The measured value as it is written. Lengths are told in the drawing's scale. With
/// `hasAllDecimals` zeros at its end stay.
std::string textOf(const document::DimensionRecipe& dimension, double value, double worldScale,
                   Resolution resolution, bool hasAllDecimals = false);

/// Values of DimensionRecipe::style.
constexpr int decimalStyle = 0;
/// Whole units and the nearest fraction whose denominator is 2 to the power of the precision.
constexpr int fractionStyle = 1;

}  // namespace tools
