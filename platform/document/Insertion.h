// Takes the objects of another drawing over: pasted ones, imported ones.
#pragma once

#include <functional>
#include <vector>

#include "document/Draft.h"
#include "document/SharedPlane.h"

namespace document {

/// The styles of another drawing that this one lacks.
void takeStyles(Draft& draft, const Version& other);

/// Copies nodes with the symbols, styles and colour styles that they need. Of these, what is known
/// here stays as it is here.
std::vector<NodeId> bringOver(Draft& draft, const Version& other, const std::vector<NodeId>& nodes,
                              const std::function<Spot(const Node&)>& spotFor);
/// The same for definitions alone.
std::vector<NodeId> bringSymbols(Draft& draft, const Version& other,
                                 const std::vector<NodeId>& definitions);

/// Puts what lies on the pages of another drawing where new objects go, the styles that they follow
/// with them; guidelines go onto the layer of guidelines. Answers the new nodes, the hindmost
/// first.
Outcome<std::vector<NodeId>> insertObjects(Draft& draft, const Version& other);
/// The same for some of them, in the order of the list.
Outcome<std::vector<NodeId>> insertObjects(Draft& draft, const Version& other,
                                           const std::vector<NodeId>& objects);

/// Takes objects off one drawing plane and lays them onto another; their middle stays where it is.
/// What is upright beside them goes along as it is. Dimensions of what has not come with them lie
/// there already.
void changePlane(Draft& draft, const std::vector<NodeId>& objects, const DrawnPlane& from,
                 const Matrix& to);
/// What has come from another paper lies here as far from the lower left corner as there.
void changePaper(Draft& draft, NodeId object, const Rect& from);

}  // namespace document
