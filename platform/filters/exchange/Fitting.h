// Puts letters of the fonts that are here where those of the file's fonts stood.
#pragma once

#include <string>
#include <vector>

#include "filters/foreign/Port.h"

namespace filters {

struct ChosenFont {
  /// As the text names it from now on.
  std::string family;
  std::shared_ptr<const fonts::Face> face;
  bool isSubstitute = false;
  /// Its own font is not here, nor one that looks like it.
  bool isReplaced = false;
};

ChosenFont fontFor(const foreign::Text& run);

/// How a run is made to fit.
struct Fitting {
  double stretch = 1;
  /// Behind each letter, before all is stretched.
  double letterSpace = 0;
  /// Added to each of the run's blanks; empty where the font has them right.
  std::vector<double> blanks{};
};

Fitting fittingOf(const foreign::Text& run, const ChosenFont& font, bool mayStretch);

}  // namespace filters
