// Clones: copies that take over what changes in their master, until they are changed themselves.
//
// - They look as their master does: in shape, words, fill, outline and style (ClonedLook.cpp,
//   ClonedTexts.cpp). What was changed in the clone stays its own until that is reverted.
// - They turn and grow with it, and stay where they are: as much of them as has stayed of their
//   master (ClonedPlaces.cpp).
// - A clone of a group is a group of clones. These lie as their masters do, come and go with them,
//   and keep what was done there (ClonedMembers.cpp, ClonedOrder.cpp).
// - Dimensions, callouts and connectors tell what their masters do, until they or what they hold on
//   to are changed in the clone: then they tell about that (ClonedLines.cpp).
// - In a symbol the clone that follows is that of the definition.
// - Without its master a clone stays as it is.
#pragma once

#include "document/Draft.h"

namespace document {

/// noNode for what is no clone.
NodeId masterOf(const Node& node);
std::vector<NodeId> clonesOf(const Version& version, const Node& master);
/// Whether a node is made from another one: contains it, a clone of what contains it, or an effect
/// on that.
bool isMadeFrom(const Version& version, NodeId node, NodeId other);
/// Clones themselves can't, nor framed text, guidelines, what other programs draw, and groups with
/// a member that an effect is made from.
bool canBeCloned(const Version& version, const Node& node);

/// Whether two lie alike but for their place.
bool isTurnedAlike(const Matrix& a, const Matrix& b);

NodeId addClone(Draft& draft, NodeId master, const Spot& spot);

/// What the clone keeps for itself after a change that was made to it. `before` lies in `earlier`:
/// the master, if the clone is new.
OwnOfClone ownOfClone(const Version& earlier, const Node& before, const Version& version,
                      const Node& after, const Node& master);
/// Lets clones keep the places where they lie otherwise than their masters.
void keepPlaces(Draft& draft, std::vector<NodeId> clones);
/// The clones among what was given and in that, the outer ones first.
std::vector<NodeId> clonesIn(const Version& version, const std::vector<NodeId>& given);

/// Takes over what the clone does not keep for itself. Without a master it becomes an ordinary
/// object.
void rebuildClone(Draft& draft, NodeId clone);

}  // namespace document
