// Makes colour styles of the colours that objects have.
#pragma once

#include "module/styles/ColourStyleDraft.h"
#include "styles/ColourUses.h"

struct AutoCreateOptions {
  bool fills = true;
  bool outlines = true;
  /// Colours of nearly the same hue become shades of one style, greys those of another.
  bool groupsShades = true;
  /// In degrees of hue.
  int tolerance = 15;
  /// Equal colours of different palettes are one and the same.
  bool convertsPaletteColours = true;
};

/// Of the selected objects and of the letters of selected texts.
styles::ColourUses coloursOfSelection(const WVGDoc& document, const AutoCreateOptions& options);

struct MadeColourStyles {
  document::ColourStylesData data;
  /// The new ones, and those that were there and take part.
  std::vector<ColourStyleId> styles;
};
/// No object changes its look.
MadeColourStyles makeColourStyles(const WVGDoc& document, const styles::ColourUses& uses,
                                  const AutoCreateOptions& options);
