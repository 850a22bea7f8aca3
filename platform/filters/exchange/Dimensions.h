// Dimensions on their way from and to the files of other programs.
#pragma once

#include <memory>
#include <string>

#include "document/Draft.h"
#include "document/Recipe.h"
#include "filters/foreign/Port.h"

namespace filters {

/// What a group measures; null for other groups, for callouts, and for what is measured on a
/// drawing plane, which nobody else knows.
std::shared_ptr<const foreign::Dimension> measureOf(const document::Version& version,
                                                    const document::Node& group);

/// The same as it is here. `words` are what the file shows: they tell the unit, the decimals and
/// what stands around the measure. A text that shows something else stays as it is.
document::DimensionRecipe recipeOf(const foreign::Dimension& dimension, const std::string& words,
                                   double worldScale);

/// Ties a dimension to the objects at whose points it ends, and draws it.
void tieDimension(document::Draft& draft, document::NodeId dimension);

}  // namespace filters
