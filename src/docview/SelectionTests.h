// Questions about what is selected, for the states of commands.
#pragma once

#include "module/docview/WVGDoc.h"

namespace selection {

/// Whether one of the selected objects passes.
template <class Test>
bool any(const WVGDoc& document, Test&& test) {
  const document::Version& version = document.version();
  for (const document::NodeId id : document.selection().ids()) {
    const document::Node* node = version.find(id);
    if (node && test(version, *node)) return true;
  }
  return false;
}

/// Whether there is a selection and each object passes.
template <class Test>
bool all(const WVGDoc& document, Test&& test) {
  return !document.selection().isEmpty() &&
         !any(document, [&test](const document::Version& version, const document::Node& node) {
           return !test(version, node);
         });
}

/// Those within reach on the active page; what lies on locked layers stays as it is.
document::Nodes lockedObjects(const WVGDoc& document);

/// Makes these the selection; the last one leads it.
void choose(WVGDoc& document, const document::Nodes& nodes);

/// By itself or with what it lies in.
bool isSelected(const WVGDoc& document, document::NodeId object);

}  // namespace selection
