// The ends of a dimension and the parts on which they hold.
#pragma once

#include "document/Recipe.h"
#include "document/Version.h"

namespace tools {

inline Point& tiedPoint(document::DimensionRecipe& recipe, document::LinkRole role) {
  return role == document::LinkRole::start ? recipe.start
         : role == document::LinkRole::end ? recipe.end
                                           : recipe.vertex;
}

/// Leads an end to another place than that on its part.
inline void leadAway(document::Link& tie, document::DimensionRecipe& recipe, RealPoint to) {
  Point& end = tiedPoint(recipe, tie.role);
  tie.away = rounded(tie.away + (to - end));
  tie.isApart = true;
  end = rounded(to);
}

inline int endsOf(const document::DimensionRecipe& recipe) {
  return recipe.kind == document::DimensionRecipe::Kind::angular ? 3 : 2;
}

inline std::vector<document::NodeId> partsOf(const std::vector<document::Link>& ties) {
  std::vector<document::NodeId> parts;
  for (const document::Link& tie : ties) parts.push_back(tie.node);
  return parts;
}

}  // namespace tools
