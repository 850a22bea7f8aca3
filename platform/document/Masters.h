// What ties clones and cloned effects to their masters.
#pragma once

#include <algorithm>
#include <optional>
#include <unordered_map>
#include <vector>

#include "document/Draft.h"

namespace document {

struct DimensionRecipe;

/// Before a part or the outline of an object becomes another one. Only members of cloned groups get
/// a clone of that: the others keep their shape or outline, or it would be gone from sight, unless
/// they are changed alike.
void leaveToClones(Draft& draft, NodeId master, OwnOfClone what,
                   const std::vector<NodeId>& changedAlike = {});

/// It stays as it is from now on, and follows only what else it is tied to.
inline void leaveMaster(Draft& draft, NodeId clone) {
  std::vector<Link> links = draft.find(clone)->details->links.to;
  std::erase_if(links, [](const Link& link) { return link.role == LinkRole::master; });
  draft.link(clone, std::move(links));
}

/// The way for all that don't follow something else to change what a dimension measures, or what it
/// is tied to: a clone measures for itself from now on.
void setMeasures(Draft& draft, NodeId dimension, const DimensionRecipe& recipe);

/// What a dimension or a connector in a clone holds on to there once it has no master: that lies in
/// the same clone as what this is tied to.
std::vector<Link> tiesInClone(const Version& version, const Node& line);
/// Whether a dimension is smaller or larger than its original, of which it tells the size. That may
/// be a clone itself.
bool tellsOtherSize(const Version& version, NodeId clone);
/// A smaller or larger clone of a dimension goes on telling the size of its original without that.
/// `was` is the clone in a version in which it followed it, maybe of another drawing.
void keepFigure(Draft& draft, NodeId dimension, const Version& before, NodeId was);

/// Clones of dimensions that were turned or scaled together with these: by what matrix is told for
/// each. Before anything is drawn anew.
void takeClonesAlong(Draft& draft, const std::unordered_map<NodeId, Matrix>& transformed);

/// Brings what clones of groups and containers hold in line with their masters; others are passed
/// over. What somebody has done to the members in the clone itself stays. `before` tells which ones
/// the masters had when they were followed last.
void followMembers(Draft& draft, const std::vector<NodeId>& clones, const Version& before);
/// The same for clones that give that up.
void revertMembers(Draft& draft, const std::vector<NodeId>& clones);
/// Whether somebody has taken members out of a clone, or lets them go their own way there.
bool lacksMembers(const Version& version, NodeId clone);

/// Lets a copy follow what it was copied from. Text runs through the frames of a clone as through
/// those of its master.
void linkToMaster(Draft& draft, NodeId clone, NodeId master);
/// Whether two lie alike but for their place, as far as anybody sees.
bool isNearlyTurnedAlike(Matrix a, const Matrix& b);

/// Whether it follows one, or did so until that was deleted just now.
bool hasMaster(const Node* node);
/// The whole clone of which one is a part, wherever in that somebody has put it.
const Node& wholeOf(const Version& version, const Node& clone, const Node& master);
/// The clones of a node in a whole one, the oldest first.
std::vector<NodeId> clonesWithin(const Version& version, const Node& whole, const Node& master);
/// What follows a node within a clone; noNode for none.
NodeId likenessOf(const Version& version, const Node& whole, NodeId master);
/// Lets a cloned dimension that somebody has moved measure the members of its clone, on which its
/// ends stay. False when it wasn't moved, or when there are none.
bool tieMoved(Draft& draft, NodeId dimension);
/// Whether somebody has moved a clone that is no member of another one.
bool isMovedAlone(const Draft& draft, NodeId clone);
/// Lets cloned connectors and dimensions go along with a member of the same clone, or with a part
/// that was cloned beside them, once somebody has moved or reshaped it there, and no more with
/// their masters. Tells which these are.
std::vector<NodeId> tieToChanged(Draft& draft, NodeId changed);
/// Dimensions know their place by their parts alone.
std::optional<Matrix> wayOfParts(const Version& version, NodeId clone);
/// From how a master lies to how its clone does, which goes for all that is in them. Effects lie
/// where their parts do. None for what stands alone.
std::optional<Matrix> wayInto(const Version& version, const Node* clone, const Node* master);

}  // namespace document
