/*
 * Keeps the visibility of the grid and guideline layers equal to the matching preferences, in
 * either direction. The master page's layer stands for those of all pages when the two are
 * compared.
 */
#include "document/HelpLayers.h"

#include "document/PageTree.h"

namespace document {

namespace {

// Pointers to the getter and setter let the same loops serve both kinds.
struct HelpLayer {
  PathType kind;
  bool (WPrefsDoc::*isShown)() const;
  bool (WPrefsDoc::*show)(const bool&);
};

constexpr HelpLayer all[] = {
    {PathType::gridLayer, &WPrefsDoc::GetGridVisible, &WPrefsDoc::SetGridVisible},
    {PathType::guidesLayer, &WPrefsDoc::GetGuideVisible, &WPrefsDoc::SetGuideVisible}};

}  // namespace

const Node* helpLayer(const Version& version, const Node& page, PathType kind) {
  // If several layers were of that kind, the last one visited would be answered.
  const Node* found = nullptr;
  version.forEachChild(page, [&](const Node& layer) {
    if (layer.pathType == kind) found = &layer;
  });
  return found;
}

bool showHelpLayers(Draft& draft) {
  bool isNew = false;
  for (const HelpLayer& each : all) {
    const Version& version = draft.version();
    const Node* const layer = helpLayer(version, version.masterPage(), each.kind);
    const bool isShown = (version.preferences().*each.isShown)();
    // Without a difference nothing is written, and the caller learns from the result whether the
    // draft was changed.
    if (!layer || layer->flags.isVisibleItself == isShown) continue;
    // The flag is set on all nodes of the layer, not just on the one that was compared.
    for (const NodeId id : nodesOfLayer(version, *layer)) {
      draft.change(id, [&](Node& node) { node.flags.isVisibleItself = isShown; });
    }
    isNew = true;
  }
  return isNew;
}

void takeOverHelpLayers(Draft& draft) {
  for (const HelpLayer& each : all) {
    const Node* const layer = helpLayer(draft.version(), draft.version().masterPage(), each.kind);
    // The draft's preferences are asked for writing only when there is something to write.
    if (layer && layer->flags.isVisibleItself != (draft.version().preferences().*each.isShown)()) {
      (draft.preferences().*each.show)(layer->flags.isVisibleItself);
    }
  }
}

}  // namespace document
