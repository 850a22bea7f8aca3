// What the rows of the drawing's tree say.
#pragma once

#include "document/Version.h"

/// "1: Exploded view", "Parts", "Outer ring"; where an object has no name, what it is.
std::string labelOf(const document::Version& version, const document::Node& node);
/// The same for a search that makes no difference between capitals and small letters.
std::string wordsOf(const document::Version& version, const document::Node& node);
const char* treeIcon(const document::Node& node);

/// What covers or bends an object is told in rows of its own: lens, envelope, perspective,
/// distortion.
constexpr int remarkCount = 5;
bool hasRemark(const document::Node& node, int remark);
std::string remarkText(int remark);
