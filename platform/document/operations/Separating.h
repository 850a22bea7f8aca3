// Cuts what ties objects to others, so that each is a plain object afterwards.
#pragma once

#include "document/CTransactionMgr.h"

/// Clones and their masters part; a text leaves its path; dimensions and connectors become the
/// lines and texts that they show.
Outcome<document::Nodes> LogSeparateLink(const document::Subject& objects);

namespace document {
struct Work;

/// Whether LogSeparateLink() would do anything to the node.
bool isSeparable(const Version& version, const Node& node);
/// The same, but for what it would do to clones of the node, which may lie anywhere.
bool isSeparableAlone(const Version& version, const Node& node);

}  // namespace document
namespace document::operations {

Result separate(Work& work);

}  // namespace document::operations
