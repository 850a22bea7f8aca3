// All nodes of a drawing or of a part of it, however deep they lie: each before what lies in it,
// the hindmost first. Where `see(const Node&)` answers false, what lies in that node is passed
// over. Copies in symbols and parts of effects are among them: this is for those who paint, store
// or copy the tree as it stands. Who wants the objects of a drawing asks Reach.h.
//
//   forEachOnPages(version, [&](const Node& node) { memory += sizeOf(node); });
#pragma once

#include <type_traits>

#include "document/Version.h"

namespace document {

template <class See>
void forEachBelow(const Version& version, const Node& node, See&& see);

/// The node itself comes first.
template <class See>
void forEachWithin(const Version& version, const Node& node, See&& see) {
  if constexpr (std::is_void_v<std::invoke_result_t<See&, const Node&>>) {
    see(node);
  } else if (!see(node)) {
    return;
  }
  forEachBelow(version, node, see);
}

template <class See>
void forEachBelow(const Version& version, const Node& node, See&& see) {
  version.forEachChild(node, [&](const Node& child) { forEachWithin(version, child, see); });
}

template <class See>
void forEachOnPages(const Version& version, See&& see) {
  for (const NodeId root : {pagesRoot, masterRoot})
    forEachWithin(version, *version.find(root), see);
}

/// On the pages and in the symbols.
template <class See>
void forEachInDrawing(const Version& version, See&& see) {
  forEachOnPages(version, see);
  forEachWithin(version, *version.find(symbolRoot), see);
}

}  // namespace document
