// Puts files of other programs into a drawing.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"
#include "filters/Drawing.h"

class WVGDoc;

/// Puts the objects of another drawing there as one step, and selects them. With a place, their
/// middle comes to lie there.
Result placeObjects(WVGDoc& document, const document::Version& other,
                    std::optional<Point> place = {});

/// Reads a file of any format; the user can stop it.
Outcome<filters::Drawing> readStoppable(const std::string& path);

/// Where things come that say nothing of it.
Point middleOfView();
