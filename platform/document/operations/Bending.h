// What envelopes, perspectives and distortions are told alike.
#pragma once

#include "document/Bends.h"
#include "document/CTransactionMgr.h"

namespace document {
struct Work;

/// Whether the node, or an object in its group, has an effect of this kind.
bool isBentBy(const Version& version, const Node& node, EffectKind kind);
/// From the coordinates in which the last effect of an object, or of the first one in a group, was
/// given to those of the page; none when it is of another kind.
std::optional<Matrix> placeOfBend(const Version& version, const Node& node, EffectKind kind);

}  // namespace document
namespace document::operations {

/// The objects among the nodes that can be bent, those of groups too.
std::vector<NodeId> bendable(const Version& version, const std::vector<NodeId>& nodes);
/// The box around them on the page.
Rect boxAround(const Version& version, const std::vector<NodeId>& objects);

/// Gives all objects the same effect: another one on top, or another record for the last one.
Result setBend(Work& work, const EffectPtr& effect, bool isNew, double tolerance);
Result clearBend(Work& work, EffectKind kind);

}  // namespace document::operations
