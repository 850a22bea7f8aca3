// The selection in words, for the status bar and for whatever names objects to the user.
#pragma once

#include <string>
#include <vector>

#include "colour/Colour.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "module/selection/ObjectKinds.h"
#include "styles/ColourStyles.h"

class WPrefsDoc;
class WVGDoc;

struct ObjectDescription {
  /// "Bearing: group of 14 objects on layer Parts"
  std::string line;
  /// Size and place, the number of nodes, or the type of a text.
  std::string details;
  /// Null where the objects differ, or nothing is selected.
  fills::FillPtr fill;
  fills::OutlinePtr outline;
  std::string fillText;
  std::string outlineText;
};

/// Empty when nothing is selected.
ObjectDescription describeSelection(const WVGDoc& document);
/// The same of any objects, selected or not.
ObjectDescription describeObjects(const WVGDoc& document,
                                  const std::vector<document::NodeId>& objects);

// Short forms, for captions and the heads of panels.

/// "3 objects", "Nothing selected"
std::string GetSelectionCountText(const WVGDoc& document);
/// The object's own name, or else its kind; no layer.
std::string GetSelectionDescriptionText(const WVGDoc& document);
/// Empty when nothing is selected.
std::string GetSelectionLayerText(const WVGDoc& document);

/// The name of the colour style that it follows, or that a palette has for it, or its components.
std::string GetColorStatusText(const colour::Colour& colour, std::uint64_t style = 0,
                               const styles::ColourStyles* known = nullptr);
std::string describeFill(const fills::Fill& fill, const styles::ColourStyles* known = nullptr);
/// "Black, 0.70 mm", as the page shows it.
std::string describeOutline(const fills::Outline& outline, const WPrefsDoc& preferences,
                            const styles::ColourStyles* known = nullptr);
