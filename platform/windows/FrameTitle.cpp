#include "windows/FrameTitle.h"

#include "windows/CDocument.h"

std::string frameTitle(const CDocument& document, int window) {
  return document.GetTitle() + (window > 0 ? ":" + std::to_string(window) : "") +
         (document.IsModified() ? "*" : "");
}

void updateFrameTitles(const CMDIFrameWnd& frame) {
  for (CMDIChildWnd* child : frame.mdiChildren()) {
    const CDocument* document = child->GetActiveDocument();
    if (document && child->GetWindowText() != frameTitle(*document, child->m_nWindow)) {
      child->OnUpdateFrameTitle(true);
    }
  }
}
