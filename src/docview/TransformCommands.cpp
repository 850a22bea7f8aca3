// Mirror images, and what objects hold.

#include "document/operations/Containers.h"
#include "document/operations/Transforms.h"
#include "module/app/WVGApp.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ViewInUse.h"
#include "module/selection/Anchors.h"
#include "module/selection/SelectionQuestions.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

void mirror(WVGDoc& document, UINT command) {
  const bool isAcross = command == cmd::mirrorLeftToRight;
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  tools::report(LogDistortProjectedStretch(
      document, groundOfSelection(document), isAcross ? -1 : 1, isAcross ? 1 : -1,
      MapAnchorToReferencePoint(preferences.GetAnchor()), preferences.GetApplyToDup()));
}

// Containers.

void editContents(WVGDoc& document) {
  tools::report(
      LogInsetraStartEdit(document, document.handle(*selection::selectedContainer(document))));
}

void takeOutContents(WVGDoc& document) {
  tools::report(
      LogInsetraExtract(document, document.handle(*selection::selectedContainer(document)))
          .result());
}

void finishEditing(WVGDoc& document) {
  tools::report(LogInsetraStopEdit(document));
}

void updateWithContainer(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(selection::selectedContainer(document) != nullptr);
}

void updateFinishEditing(WVGDoc& document, CCmdUI& ui) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  ui.Enable(info.IsEditingContainerContents() && !info.IsEditingRollover());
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
