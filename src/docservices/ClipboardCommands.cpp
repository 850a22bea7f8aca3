// Cut, copy and paste of objects. While a text is being edited, its state does it with the letters.

#include "document/operations/Objects.h"
#include "module/docservices/DrawingClipboard.h"
#include "module/docview/DocumentCommands.h"
#include "tools/base/Creation.h"

namespace {

constexpr UINT cut = 33551;
constexpr UINT copy = 33552;
constexpr UINT paste = 33553;

void copyOrCut(WVGDoc& document, UINT command) {
  offerSelection(document).SetClipboard();
  if (command == cut) tools::report(LogObjectDelete(document));
}

void pasteClipboard(WVGDoc& document) {
  tools::report(pasteData(document, COleDataObject::clipboard()));
}

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

void updatePaste(WVGDoc&, CCmdUI& ui) {
  ui.Enable(canPaste(COleDataObject::clipboard()));
}

}  // namespace

void addClipboardCommands(DocumentCommands& map) {
  for (const UINT command : {cut, copy}) {
    map.command(command, &copyOrCut).update(command, &updateWithSelection);
  }
  map.command(paste, &pasteClipboard).update(paste, &updatePaste);
}
