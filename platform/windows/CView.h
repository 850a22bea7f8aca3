// A view shows a document in a window and takes the user's input for it.
#pragma once

#include "windows/CWnd.h"

class CDC;
class CDocument;
class CFrameWnd;

class CView : public CWnd {
 public:
  ~CView() override;

  CDocument* GetDocument() const { return document_; }
  CFrameWnd* GetParentFrame() const;

  /// The first call after the view got its document.
  virtual void OnInitialUpdate() { OnUpdate(nullptr, {}); }
  virtual void OnUpdate(CView* sender, LPARAM hint);
  virtual void OnActivateView(bool activate, CView* activated, CView* deactivated);
  virtual void OnDraw(CDC&) {}

  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  void PostNcDestroy() override { delete this; }
  void OnDestroy();

 private:
  friend class CDocument;
  void OnPaint();
  LRESULT OnSetFocus();

  CDocument* document_ = nullptr;
};
