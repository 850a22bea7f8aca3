// Questions about what is selected, for the states of commands.
#pragma once

#include <algorithm>

#include "module/docview/WVGDoc.h"

namespace selection {

/// What is selected and seen now, or listed.
std::vector<document::NodeId> idsOf(const document::Subject& objects);

/// Whether one of the objects passes.
template <class Test>
bool any(const document::Version& version, const std::vector<document::NodeId>& objects,
         Test&& test) {
  return std::ranges::any_of(objects, [&](document::NodeId id) {
    const document::Node* const node = version.find(id);
    return node && test(version, *node);
  });
}
template <class Test>
bool any(const WVGDoc& document, Test&& test) {
  return any(document.version(), document.selection().ids(), test);
}

/// Whether there are objects and each passes.
template <class Test>
bool all(const document::Version& version, const std::vector<document::NodeId>& objects,
         Test&& test) {
  const auto fails = [&test](const document::Version& of, const document::Node& node) {
    return !test(of, node);
  };
  return !objects.empty() && !any(version, objects, fails);
}
template <class Test>
bool all(const WVGDoc& document, Test&& test) {
  return all(document.version(), document.selection().ids(), test);
}

/// All that can be selected together, where the user works now. What belongs to every page comes
/// with the objects of one only while such a layer is the active one.
std::vector<const document::Node*> allToSelect(const document::Version& version);
/// What "Select all" means of these: neither guidelines nor sounds.
std::vector<const document::Node*> objectsToSelect(const document::Version& version);

/// Those within reach on the active page; what lies on locked layers stays as it is.
document::Nodes lockedObjects(const WVGDoc& document);

/// Makes these the selection; the last one leads it.
void choose(WVGDoc& document, const document::Nodes& nodes);

/// In the list of objects a body can be selected as a whole. Macros work on the shape that it is
/// made from.
void chooseShapesOfBodies(WVGDoc& document);

/// By itself or with what it lies in.
bool isSelected(const WVGDoc& document, document::NodeId object);

}  // namespace selection
