/*
 * Ties a view to its frame and its document: getting the focus makes it the frame's active view,
 * its end clears that place again, and commands that its own maps leave alone go on to the
 * document. OnDestroy and OnSetFocus both finish with Default(), so the usual treatment of the
 * message still follows.
 */
#include "windows/CView.h"

#include "windows/CDocument.h"
#include "windows/CFrameWnd.h"
#include "windows/PaintDC.h"

CView::~CView() {
  if (document_) document_->RemoveView(*this);
}

CFrameWnd* CView::GetParentFrame() const {
  for (CWnd* window = GetParent(); window; window = window->GetParent()) {
    if (auto* frame = dynamic_cast<CFrameWnd*>(window)) return frame;
  }
  return nullptr;
}

void CView::OnUpdate(CView*, LPARAM) {
  Invalidate();
}

void CView::OnActivateView(bool activate, CView*, CView*) {
  if (activate) SetFocus();
}

const MessageMap& CView::GetMessageMap() const {
  static const auto map = MessageMapOf<CView>(CWnd::GetMessageMap())
                              .message(WM_DESTROY, &CView::OnDestroy)
                              .message(WM_PAINT, &CView::OnPaint)
                              .message(WM_SETFOCUS, &CView::OnSetFocus);
  return map;
}

void CView::OnDestroy() {
  // The view deletes itself in PostNcDestroy, so a frame that still had it as active would keep a
  // dangling pointer.
  if (CFrameWnd* frame = GetParentFrame(); frame && frame->GetActiveView() == this) {
    frame->SetActiveView(nullptr);
  }
  Default();
}

void CView::OnPaint() {
  CPaintDC dc(*this);
  OnDraw(dc);
}

LRESULT CView::OnSetFocus() {
  if (CFrameWnd* frame = GetParentFrame(); frame && frame->GetActiveView() != this) {
    frame->SetActiveView(this);
  }
  return Default();
}

bool CView::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  return CWnd::OnCmdMsg(id, code, ui, info) ||
         (document_ && document_->OnCmdMsg(id, code, ui, info));
}
