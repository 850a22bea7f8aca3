// Makes a drawing of nodes that were read one after the other.
#pragma once

#include <optional>
#include <vector>

#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/preferences/WPrefsDoc.h"

namespace document {

/// How many groups can lie in each other, so that nobody who walks through them runs out of stack.
constexpr int deepestNesting = 1000;

/// Each node has its number, that of its parent and its links; what it says of its place, children
/// and followers is not looked at. Parents come before their children, and of siblings the hindmost
/// comes first. `lastId` is the last number that was given in the drawing.
///
/// Nothing when the nodes are no whole drawing: all that the program relies on is checked here.
std::optional<Drawing> assemble(const std::vector<Shared<Node>>& nodes, DocumentData data,
                                NodeId lastId, const WPrefsDoc& preferences = {});

}  // namespace document
