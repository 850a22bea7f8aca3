// Mirror images, and what objects hold.

#include "document/operations/Containers.h"
#include "document/operations/Transforms.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "tools/base/Creation.h"

namespace {

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

void mirror(WVGDoc& document, UINT command) {
  const bool isAcross = command == 35951;
  tools::report(LogDistortStretch(document, isAcross ? -1 : 1, isAcross ? 1 : -1));
}

// Containers.

const document::Node* selectedContainer(const WVGDoc& document) {
  const document::Node* node = document.GetSelectionInfo().single();
  return node && document::contentsOf(document.version(), *node) ? node : nullptr;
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
  for (const UINT command : {35951u, 35952u}) {
    map.command(command, &mirror).update(command, &updateWithSelection);
  }
  map.command(33605, &editContents)
      .update(33605, &updateWithContainer)
      .command(33604, &takeOutContents)
      .update(33604, &updateWithContainer)
      .command(33606, &finishEditing)
      .update(33606, &updateFinishEditing);
}
