// Dimensions on their way from and to the files of other programs.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "document/Draft.h"
#include "document/Recipe.h"
#include "fills/Arrowhead.h"
#include "filters/foreign/Port.h"

namespace filters {

/// What a group measures; null for other groups, for callouts, and for what is measured on a
/// slanting plane, which nobody else knows.
std::shared_ptr<const foreign::Dimension> measureOf(const document::Version& version,
                                                    const document::Node& group);

/// With the line of an angle on the side that its words tell: some programs name a place on the
/// other.
foreign::Dimension asTold(foreign::Dimension dimension, const std::string& words);

/// The same as it is here. `words` are what the file shows: they tell the unit, the decimals and
/// what stands around the measure. A text that shows something else stays as it is. `run` is the
/// way in which they are read.
document::DimensionRecipe recipeOf(const foreign::Dimension& dimension, const std::string& words,
                                   RealPoint run, double worldScale);

/// Keeps the zeros at the end of its number, which can tell a tolerance: 12.50. It has its recipe.
void keepZeros(document::Details& details, const std::string& words);

/// What another program has drawn at the ends of the dimension line, an arrowhead, a tick or a dot,
/// for a line that is `width` wide; null where nothing stands there.
std::shared_ptr<const fills::Arrowhead> headOf(
    const foreign::Dimension& dimension, const std::vector<document::Shared<document::Node>>& drawn,
    double width);

/// Keeps the room that another program has left beside the lines and the words of a dimension,
/// where it can be seen. `drawn` are its lines, and `text` its words.
void keepGaps(document::Details& details, const foreign::Dimension& dimension,
              const std::vector<document::Shared<document::Node>>& drawn,
              const document::Node& text);

/// Several parts can lie where a dimension ends: puts the ones that it measures into its ties.
using FindMeasured = void (*)(const document::Version& version,
                              const document::DimensionRecipe& dimension,
                              std::vector<document::Link>& ties);
/// Called once at the start of the program, by the tool that answers this for the user.
void findMeasuredBy(FindMeasured find);

/// Ties a dimension to the objects at whose points it ends, and draws it.
void tieDimension(document::Draft& draft, document::NodeId dimension);

}  // namespace filters
