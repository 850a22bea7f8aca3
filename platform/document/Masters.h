// What ties clones and cloned effects to their masters.
#pragma once

#include <algorithm>
#include <vector>

#include "document/Draft.h"

namespace document {

/// It stays as it is from now on, and follows only what else it is tied to.
inline void leaveMaster(Draft& draft, NodeId clone) {
  std::vector<Link> links = draft.find(clone)->details->links.to;
  std::erase_if(links, [](const Link& link) { return link.role == LinkRole::master; });
  draft.link(clone, std::move(links));
}

}  // namespace document
