// What the rows of the drawing's tree say.
#pragma once

#include "document/Version.h"

/// "1: Exploded view", "Parts", "Outer ring"; where an object has no name, what it is.
std::string labelOf(const document::Version& version, const document::Node& node);
/// The same with fill and outline: "Cover – White, Black, 0.70 mm".
std::string labelWithLooks(const document::Version& version, const document::Node& node);
const char* treeIcon(const document::Node& node);
