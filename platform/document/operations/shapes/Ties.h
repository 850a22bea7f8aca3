// What dimensions and connectors hold on to when an object gets another shape.
#pragma once

#include "document/Draft.h"

namespace document {

/// Ends that were tied to a node of `from`, or to the middle of one of its lines, hold on to the
/// point of `to` that lies in the same place now, or else to `to` as a whole. `before` still has
/// the old shape.
void keepTies(Draft& draft, const Version& before, NodeId from, NodeId to);

/// The same for an object whose nodes have become others, or stand in another order. A node that
/// was only moved takes along what is tied to it.
void keepTiesToNodes(Draft& draft, const Version& before, NodeId object);

}  // namespace document
