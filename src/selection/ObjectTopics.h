// By which numbers the manual tells of objects: resources/help.tsv leads from there to its
// headings.
#pragma once

#include <array>
#include <vector>

#include "document/Version.h"

/// Of the kind of the objects, their fill, their outline and their effect. Where they differ, or
/// there are none, the topic is that of all objects, fills and so on.
std::array<int, 4> topicsOf(const document::Version& version,
                            const std::vector<document::NodeId>& objects);
