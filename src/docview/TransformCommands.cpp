// Mirror images, and what objects hold.

#include <algorithm>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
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

/// Nothing tells how high several bodies lie: who draws flat mirrors them as they are seen.
bool isPictureOfBodies(const WVGDoc& document) {
  const document::Version& version = document.version();
  const auto isBody = [&](document::NodeId id) { return document::isBody(*version.find(id)); };
  const auto parts = withBodies(version, document::selectedNow(document));
  return planeInUse(document) == EDrawingPlane::flat && std::ranges::count_if(parts, isBody) > 1;
}

void mirror(WVGDoc& document, UINT command) {
  const bool isAcross = command == cmd::mirrorLeftToRight;
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const document::MeasuringGround ground =
      isPictureOfBodies(document) ? document::MeasuringGround() : groundOfSelection(document);
  tools::report(LogDistortProjectedStretch(document, ground, isAcross ? -1 : 1, isAcross ? 1 : -1,
                                           MapAnchorToReferencePoint(preferences.GetAnchor()),
                                           preferences.GetApplyToDup()));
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
