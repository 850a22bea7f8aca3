/*
 * Builds the titles of document windows and renews those that no longer fit. The document's title,
 * window number and star come first, a folder is added for namesakes, and the idle update compares
 * freshly built titles with those shown, so that unchanged windows are left alone.
 */
#include "windows/FrameTitle.h"

#include <algorithm>
#include <filesystem>

#include "windows/CDocument.h"

std::string frameTitle(const CDocument& document, int window) {
  return document.GetTitle() + (window > 0 ? ":" + std::to_string(window) : "") +
         (document.IsModified() ? "*" : "");
}

std::string frameTitle(const CMDIChildWnd& window) {
  const CDocument& document = *window.GetActiveDocument();
  const std::string title = frameTitle(document, window.m_nWindow);
  const CMDIFrameWnd* const frame = window.GetMDIFrame();
  if (!frame || document.GetPathName().empty()) return title;
  const auto isNamesake = [&document](const CMDIChildWnd* child) {
    const CDocument* const other = child->GetActiveDocument();
    // Further windows of the same document are no namesakes: the number serves for those.
    return other && other != &document && other->GetTitle() == document.GetTitle();
  };
  if (!std::ranges::any_of(frame->mdiChildren(), isNamesake)) return title;
  const std::filesystem::path folder = std::filesystem::path(document.GetPathName()).parent_path();
  return title + " – " + folder.filename().string();
}

void updateFrameTitles(const CMDIFrameWnd& frame) {
  for (CMDIChildWnd* child : frame.mdiChildren()) {
    if (child->GetActiveDocument() && child->GetWindowText() != frameTitle(*child)) {
      child->OnUpdateFrameTitle(true);
    }
  }
}
