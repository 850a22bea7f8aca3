// Dimensions and callouts: link groups that hold their lines and their text, and follow the objects
// to which they are tied.
#pragma once

#include "document/Draft.h"
#include "document/Recipe.h"
#include "styles/WStyleList.h"

namespace tools {

/// What new ones are drawn with.
fills::OutlinePtr lineOfNew(const document::Version& version, NoteLine kind);

/// Null for other nodes.
const document::DimensionRecipe* dimensionOf(const document::Node& node);
/// The object that bears its words.
document::NodeId textObjectOf(const document::Version& version, document::NodeId dimension);
/// What it says, and what it would say if its text followed the measure.
std::string wordsOf(const document::Version& version, const document::Node& dimension);
std::string measuredText(const document::Version& version, document::DimensionRecipe recipe,
                         const std::vector<document::Link>& ties = {}, bool hasAllDecimals = false);

/// `words` are for callouts, and for dimensions whose text does not follow the measure.
void changeDimension(document::Draft& draft, document::NodeId dimension,
                     const document::DimensionRecipe& recipe,
                     const std::optional<std::string>& words = {});

/// `ties` name what lies at the points: the start, the end and, of an angle, the vertex.
document::NodeId addDimension(document::Draft& draft, const document::DimensionRecipe& recipe,
                              const std::string& words, std::vector<document::Link> ties,
                              const document::Spot& spot);

/// Brings the lines and the text up to date with the recipe, and that with what it is tied to.
void rebuildDimension(document::Draft& draft, document::NodeId dimension);

}  // namespace tools
