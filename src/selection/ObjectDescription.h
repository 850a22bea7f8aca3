// The selection in words, for the status bar and for whatever names objects to the user.
#pragma once

#include <string>

#include "colour/Colour.h"
#include "document/Version.h"
#include "fills/Fill.h"
#include "fills/Outline.h"

class WPrefsDoc;
class WVGDoc;

struct ObjectDescription {
  /// "Bearing: group of 14 objects on layer Parts"
  std::string line;
  /// Size and place, or the number of nodes.
  std::string details;
};

/// Empty texts when nothing is selected.
ObjectDescription describeSelection(const WVGDoc& document);

/// "rectangle", "group of 14 objects"
std::string kindText(const document::Version& version, const document::Node& node);

/// The name that a palette has for it, or its components.
std::string GetColorStatusText(const colour::Colour& colour);
std::string describeFill(const fills::Fill& fill);
/// "Black, 0.70 mm"
std::string describeOutline(const fills::Outline& outline, const WPrefsDoc& preferences);
