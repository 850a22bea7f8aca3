// All objects of a drawing that a search means: on all pages, in groups and in containers.
#pragma once

#include <vector>

#include "module/finding/ObjectTest.h"

namespace finding {

struct FoundObjects {
  /// Page by page, the frontmost first; members stand before their group.
  std::vector<document::NodeId> objects;
  /// How many more lie where the user cannot work now: on locked or hidden layers, or outside the
  /// container that is being edited.
  std::size_t outOfReach = 0;
};

/// With nodes, only what those hold is looked at.
FoundObjects GatherFoundObjects(const document::Version& version, const ObjectTest& test,
                                const std::vector<document::NodeId>* within = nullptr);

}  // namespace finding
