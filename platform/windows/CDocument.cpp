/*
 * Keeps a document's title, path, changed flag and views, and ends its life with the last view.
 * AddView and RemoveView set both sides of the link and then call OnChangedViewList, which closes
 * the document or numbers its frames anew.
 */
#include "windows/CDocument.h"

#include <filesystem>
#include <set>

#include "base/Text.h"
#include "windows/CDocTemplate.h"
#include "windows/CFrameWnd.h"
#include "windows/CView.h"
#include "windows/CWinApp.h"

CDocument::CDocument() = default;

CDocument::~CDocument() {
  // Views that outlive the document must not keep a pointer to it.
  for (CView* view : views_) view->document_ = nullptr;
  if (template_) template_->removeDocument(*this);
}

void CDocument::SetTitle(const std::string& title) {
  // It is a text, also where the file's name is none, and goes into other files as such.
  title_ = toUtf8(toUtf32(title));
  UpdateFrameCounts();
}

void CDocument::SetPathName(const std::string& path, bool) {
  path_ = path;
  SetTitle(std::filesystem::path(path).filename().string());
}

bool CDocument::OnNewDocument() {
  DeleteContents();
  path_.clear();
  SetModifiedFlag(false);
  return true;
}

bool CDocument::OnOpenDocument(const std::string&) {
  return false;
}
bool CDocument::OnSaveDocument(const std::string&) {
  return false;
}

void CDocument::OnCloseDocument() {
  // Off during the loop: otherwise the last view to go would start a second close through
  // OnChangedViewList and delete the document in the middle of this one.
  const bool deleteLast = std::exchange(m_bAutoDelete, false);
  while (!views_.empty()) {
    CFrameWnd* frame = views_.front()->GetParentFrame();
    const size_t before = views_.size();
    if (frame) {
      frame->DestroyWindow();
    } else {
      views_.front()->DestroyWindow();
    }
    // A window that did not take its view off the list would keep this loop running forever.
    if (views_.size() == before) RemoveView(*views_.front());
  }
  m_bAutoDelete = deleteLast;
  DeleteContents();
  // Callers must not touch the document after this.
  if (m_bAutoDelete) delete this;
}

bool CDocument::SaveModified() {
  return !IsModified();
}

bool CDocument::DoSave(const std::string& path) {
  return !path.empty() && OnSaveDocument(path);
}

bool CDocument::CanCloseFrame(CFrameWnd* frame) {
  // Only the last window of the document asks.
  for (CView* view : views_) {
    // Another frame still shows the document, so nothing is lost and nobody has to be asked.
    if (view->GetParentFrame() != frame) return true;
  }
  return SaveModified();
}

void CDocument::AddView(CView& view) {
  views_.push_back(&view);
  view.document_ = this;
  OnChangedViewList();
}

void CDocument::RemoveView(CView& view) {
  std::erase(views_, &view);
  view.document_ = nullptr;
  OnChangedViewList();
}

void CDocument::OnChangedViewList() {
  if (views_.empty() && m_bAutoDelete) {
    // The document may be gone when this returns, so RemoveView does nothing after its call.
    OnCloseDocument();
  } else {
    UpdateFrameCounts();
  }
}

void CDocument::UpdateAllViews(CView* sender, LPARAM hint) {
  // A copy, so that an update may add or remove views.
  for (CView* view : std::vector(views_)) {
    if (view != sender) view->OnUpdate(sender, hint);
  }
}

void CDocument::UpdateFrameCounts() {
  std::vector<CFrameWnd*> frames;
  for (const CView* view : views_) {
    CFrameWnd* frame = view->GetParentFrame();
    if (frame && std::find(frames.begin(), frames.end(), frame) == frames.end()) {
      frames.push_back(frame);
    }
  }
  // A single frame gets 0; two frames get 1 and 2.
  int number = frames.size() == 1 ? 0 : 1;
  for (CFrameWnd* frame : frames) {
    frame->m_nWindow = number++;
    frame->OnUpdateFrameTitle(true);
  }
}

bool CDocument::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  return CCmdTarget::OnCmdMsg(id, code, ui, info) ||
         (template_ && template_->OnCmdMsg(id, code, ui, info));
}
