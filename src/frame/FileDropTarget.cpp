#include "module/frame/FileDropTarget.h"

#include "module/app/WVGApp.h"

unsigned FileDropTarget::OnDragOver(CWnd&, const COleDataObject& data, UINT, PixelPoint) {
  return data.IsDataAvailable(formats::files) ? DROPEFFECT_COPY : DROPEFFECT_NONE;
}

bool FileDropTarget::OnDrop(CWnd& window, const COleDataObject& data, unsigned, PixelPoint) {
  window.SetActiveWindow();
  bool hasOpened = false;
  for (const std::string& file : data.files()) hasOpened |= g_pVGApp->OpenFile(file);
  return hasOpened;
}
