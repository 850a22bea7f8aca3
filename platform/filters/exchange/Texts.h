// The texts of other programs as stories, set so that they stand where they stood.
#pragma once

#include <map>
#include <string>

#include "filters/foreign/Port.h"
#include "text/Layout.h"

namespace filters {

struct SetText {
  std::shared_ptr<const text::Layout> layout;
  /// From its one frame.
  Matrix toPage;
  /// Fonts that are not here, and those that the text has in their place.
  std::map<std::string, std::string> replacedFonts = {};
};

/// `runs` go on with each other; there is at least one. Those after the first have fills of their
/// own.
SetText setText(const std::vector<foreign::Text>& runs);

/// How a text that has a curve sits on it.
FITTEXTDATA fitOf(const foreign::Text& text);

}  // namespace filters
