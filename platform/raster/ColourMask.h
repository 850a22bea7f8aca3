// The colours that a user hides in a picture, and their files.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "base/IniText.h"
#include "colour/Colour.h"
#include "raster/Mask.h"

namespace raster {

struct ColourMask {
  struct Row {
    colour::Colour colour = colour::Colour::rgb(0, 0, 0);
    bool isOn = false;
    int tolerance = 0;  ///< 0 to 255

    friend bool operator==(const Row&, const Row&) = default;
  };

  std::array<Row, 10> rows;
  /// The colours alone are seen, instead of all others.
  bool shows = false;

  friend bool operator==(const ColourMask&, const ColourMask&) = default;
};

/// Users see the tolerance in percent.
int percentOfTolerance(int tolerance);
int toleranceOfPercent(int percent);

/// Whether the file is one of these.
bool hasColourMask(const IniText& file);
/// A row that can't be read is a black one that hides nothing.
ColourMask readColourMask(const IniText& file);
IniText toIni(const ColourMask& mask, const colour::Conversion& conversion);

/// By the rows that are on.
Outcome<ImagePtr> maskOfColours(const Image& image, const ColourMask& mask,
                                const colour::Conversion& conversion);

/// Changes a picture whose alpha hides colours. These become what they would be if they were seen,
/// so that they can come back: see document/ColourMasks.h.
Outcome<ImagePtr> changedWithHidden(const Image& masked,
                                    const std::function<Outcome<ImagePtr>(const Image&)>& change);

}  // namespace raster
