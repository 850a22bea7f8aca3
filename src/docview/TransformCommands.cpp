// Mirror images, and what objects hold.

#include "document/EffectGroups.h"
#include "document/operations/Containers.h"
#include "document/operations/Transforms.h"
#include "module/app/WVGApp.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/selection/Anchors.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

void mirror(WVGDoc& document, UINT command) {
  const bool isAcross = command == cmd::mirrorLeftToRight;
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  tools::report(LogDistortStretch(document, isAcross ? -1 : 1, isAcross ? 1 : -1,
                                  MapAnchorToReferencePoint(preferences.GetAnchor()),
                                  preferences.GetApplyToDup()));
}

// Containers.

/// Effects that are made from it may be selected with it.
const document::Node* selectedContainer(const WVGDoc& document) {
  const document::Version& version = document.version();
  const std::vector<document::NodeId>& selected = document.selection().ids();
  constexpr std::size_t most = 4;
  if (selected.size() > most) return nullptr;
  const document::Node* container = nullptr;
  for (const document::NodeId id : selected) {
    const document::Node& node = *version.find(id);
    if (!document::contentsOf(version, node)) continue;
    if (std::exchange(container, &node)) return nullptr;
  }
  const bool isAlone = std::ranges::all_of(selected, [&](document::NodeId id) {
    return container && (id == container->id ||
                         std::ranges::count(controlsOf(*version.find(id)), container->id) > 0);
  });
  return isAlone ? container : nullptr;
}

void editContents(WVGDoc& document) {
  tools::report(LogInsetraStartEdit(document, document.handle(*selectedContainer(document))));
}

void takeOutContents(WVGDoc& document) {
  tools::report(LogInsetraExtract(document, document.handle(*selectedContainer(document))));
}

void finishEditing(WVGDoc& document) {
  tools::report(LogInsetraStopEdit(document));
}

void updateWithContainer(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(selectedContainer(document) != nullptr);
}

void updateFinishEditing(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(CTN_GetEditStackLevel(document) >= 0);
}

}  // namespace

void addTransformCommands(DocumentCommands& map) {
  for (const UINT command : {cmd::mirrorLeftToRight, cmd::mirrorTopToBottom}) {
    map.command(command, &mirror).update(command, &updateWithSelection);
  }
  map.command(cmd::editContents, &editContents)
      .update(cmd::editContents, &updateWithContainer)
      .command(cmd::takeOutContents, &takeOutContents)
      .update(cmd::takeOutContents, &updateWithContainer)
      .command(cmd::finishEditingContents, &finishEditing)
      .update(cmd::finishEditingContents, &updateFinishEditing);
}
