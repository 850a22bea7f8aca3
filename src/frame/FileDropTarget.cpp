/*
 * Opens files dropped on the main window, either as themselves or as new drawings made from them.
 */
#include "module/frame/FileDropTarget.h"

#include "module/app/WVGApp.h"
#include "module/docview/files/Opening.h"
#include "windows/MDIArrangement.h"

unsigned FileDropTarget::OnDragOver(CWnd& window, const COleDataObject& data, UINT, PixelPoint at) {
  // The cast requires that the target is registered for an MDI frame.
  openMDITabAt(static_cast<CMDIFrameWnd&>(window), at);
  return data.IsDataAvailable(formats::files) ? DROPEFFECT_COPY : DROPEFFECT_NONE;
}

bool FileDropTarget::OnDrop(CWnd& window, const COleDataObject& data, unsigned, PixelPoint) {
  window.SetActiveWindow();
  bool hasOpened = false;
  // Nobody may save his work into a copy that goes with the program.
  const bool areCopies = !data.filesElsewhere().empty();
  // Every file is tried, also after one has failed, and a single success makes the result true.
  for (const std::string& file : data.files())
    hasOpened |=
        areCopies ? NewDocumentFromTemplate(file, true) != nullptr : bool(g_pVGApp->OpenFile(file));
  return hasOpened;
}
