// Frames: the main window, and the window of each document inside it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "windows/CWnd.h"

class CDocTemplate;
class CDocument;
class CView;

/// What a frame needs to fill itself for a document.
struct CCreateContext {
  CDocument* document = nullptr;
  CDocTemplate* docTemplate = nullptr;
  std::function<CView*()> makeView;
};

/// The first of the ids that panes in a frame's middle have.
constexpr int AFX_IDW_PANE_FIRST = 59648;

/// A key with its modifiers, and the command that it starts.
struct Accelerator {
  int key = 0;
  bool control = false;
  bool shift = false;
  bool alt = false;
  UINT command = 0;
  /// Keys that are also characters wait while text is being typed.
  bool onlyOutsideText = false;

  friend bool operator==(const Accelerator&, const Accelerator&) = default;
};

class CFrameWnd : public CWnd {
 public:
  CFrameWnd();

  /// Makes the frame and, by OnCreateClient, what is in it.
  virtual bool LoadFrame(int resourceId, std::uint32_t style, CWnd* parent,
                         CCreateContext* context = nullptr);

  CView* GetActiveView() const { return activeView_; }
  void SetActiveView(CView* view, bool notify = true);
  virtual CDocument* GetActiveDocument() const;

  virtual void ActivateFrame(int showCommand = -1);
  /// Lays out what fills the frame's middle.
  virtual void RecalcLayout(bool notify = true);
  virtual void OnUpdateFrameTitle(bool addToTitle);
  /// Refreshes the states of visible commands at an idle turn.
  virtual void OnIdleUpdateCmdUI() {}

  void setAccelerators(std::vector<Accelerator> accelerators);
  const std::vector<Accelerator>& accelerators() const { return accelerators_; }

  bool PreTranslateMessage(MSG& message) override;
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;

  /// 0 for the only window of a document, else its number from 1.
  int m_nWindow = 0;

 protected:
  const MessageMap& GetMessageMap() const override;
  virtual bool OnCreateClient(CREATESTRUCT& create, CCreateContext* context);
  void PostNcDestroy() override { delete this; }
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;

  LRESULT OnCreate(WPARAM wParam, LPARAM lParam);
  void OnClose();
  void OnDestroy();
  LRESULT OnSize();
  void OnSysCommand(WPARAM command);

  std::string title_;
  int resourceId_ = 0;

 private:
  friend class CView;
  CView* activeView_ = nullptr;
  CCreateContext* context_ = nullptr;
  std::vector<Accelerator> accelerators_;
};

class CMDIChildWnd;

/// A main window in which documents have windows of their own, shown as tabs.
class CMDIFrameWnd : public CFrameWnd {
 public:
  CMDIChildWnd* MDIGetActive() const;
  void MDIActivate(CMDIChildWnd& child);
  void MDINext();
  std::vector<CMDIChildWnd*> mdiChildren() const;

  CDocument* GetActiveDocument() const override;
  void OnUpdateFrameTitle(bool addToTitle) override;
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
  bool OnCreateClient(CREATESTRUCT& create, CCreateContext* context) override;
};

class CMDIChildWnd : public CFrameWnd {
 public:
  CMDIFrameWnd* GetMDIFrame() const;
  void ActivateFrame(int showCommand = -1) override;
  void OnUpdateFrameTitle(bool addToTitle) override;
  bool DestroyWindow() override;

 protected:
  const MessageMap& GetMessageMap() const override;
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
  void OnMDIActivate(WPARAM activated, LPARAM deactivated);
};
