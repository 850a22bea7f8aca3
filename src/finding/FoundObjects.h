// All objects of a drawing that a search means: on all pages, in groups, in containers and in the
// definitions of symbols.
#pragma once

#include <vector>

#include "module/finding/ObjectTest.h"

namespace finding {

struct FoundObjects {
  /// Page by page, the frontmost first; members stand before their group.
  std::vector<document::NodeId> objects;
  // How many more there are that the user cannot work on now.
  std::size_t onClosedLayers = 0;
  std::size_t outsideContainer = 0;
  std::size_t hidden = 0;
};

/// With nodes, only what those hold is looked at.
FoundObjects GatherFoundObjects(const document::Version& version, const ObjectTest& test,
                                const std::vector<document::NodeId>* within = nullptr);

/// The drawing as it is with no more than so many containers open.
document::Version withOpenContainers(const document::Version& version, std::size_t count);

}  // namespace finding
