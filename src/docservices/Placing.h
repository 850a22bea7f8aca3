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

/// The same, brought to their place by a matrix.
Result placeObjects(WVGDoc& document, const document::Version& other, const Matrix& toPlace);

/// Reads a file of any format; the user can stop it.
Outcome<filters::Drawing> readStoppable(const std::string& path);

/// Puts files of any format that can be read there, all in one step; without a place into the
/// middle of the view. One that cannot be read keeps none of the others out; the answer tells of
/// it.
Result placeFiles(WVGDoc& document, const std::vector<std::string>& paths,
                  std::optional<Point> place = {});

/// Where things come that say nothing of it.
Point middleOfView();
