// All windows at once, and the end of the program.

#include "base/Strings.h"
#include "module/app/AppCommands.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/WVGEventBroadcaster.h"
#include "names/commands.h"
#include "windows/CDocument.h"
#include "windows/OpenDocuments.h"

namespace {

void closeAll(WVGApp& app) {
  GetEventBroadcaster().SuspendEvent("CloseDocument");
  // The user may keep one open, and then the others too.
  forEachDocument(app, [](CDocument& document) {
    return document.SaveModified() && (document.OnCloseDocument(), true);
  });
  GetEventBroadcaster().ResumeEvent("CloseDocument");
}

void quit(WVGApp& app) {
  // The drawing tells why it cannot be closed now, before the user is asked about any other.
  const WVGDoc* const drawing = GetActiveVGDoc();
  if (drawing && drawing->IsEditingContainer(true)) return;
  app.GetMainWnd()->PostMessage(WM_CLOSE);
}

void updateWithDrawing(WVGApp& app, CCmdUI& ui) {
  updateCommandEnable(ui, app.GetActiveView() != nullptr);
}

}  // namespace

void addWindowCommands(AppCommands& map) {
  map.command(cmd::quit, &quit)
      .command(cmd::closeAllDrawings, &closeAll)
      .update(cmd::closeAllDrawings, &updateWithDrawing);
}
