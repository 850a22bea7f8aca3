// The one view class of the program: every window of a drawing shows one. It hands the mouse and
// the keyboard to the tool in use.
#pragma once

#include <chrono>
#include <memory>

#include "application/CZozivorView.h"
#include "module/display/ViewMover.h"

class TextMarks;
class WDesktopPageView;
class WVGDoc;
class ZAdadStateMachine;

class WVGView : public CZozivorView {
 public:
  WVGView();
  ~WVGView() override;

  WVGDoc* GetDocument() const;
  /// Null before the window is made and after it has ended.
  ZAdadStateMachine* GetStateMachine() const { return machine_.get(); }

  /// The window that holds the view with its rulers and pages; null elsewhere.
  WDesktopPageView* pageView() const;

  void OnActivateView(bool activate, CView* activated, CView* deactivated) override;
  void OnInitialUpdate() override;
  void ShowContextMenu(PixelPoint at) override;
  void DragSelection(PixelPoint from) override;

  /// The tool in use comes first.
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;
  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;

  void OnDestroy();
  /// Mouse, keys, timers and the like.
  template <UINT message>
  LRESULT OnInput(WPARAM wParam, LPARAM lParam) {
    dispatch(message, wParam, lParam);
    return Default();
  }
  LRESULT OnMouseMove(WPARAM keys, LPARAM place);
  LRESULT OnMouseLeave();
  LRESULT OnSetCursor();
  bool wantsCrossHair() const;
  LRESULT OnMouseActivate(WPARAM wasElsewhere);
  LRESULT OnKillFocus();

 private:
  void dispatch(UINT message, WPARAM wParam, LPARAM lParam);
  void tellWatcher(const MSG& message);
  /// Whether the press of a key ends here.
  bool giveToTool(const MSG& press);

  std::shared_ptr<void> dropTarget_;
  std::unique_ptr<TextMarks> textMarks_;
  std::unique_ptr<ZAdadStateMachine> machine_;
  ViewMover mover_{*this};
  /// The last key that a tool has taken, and when it came up.
  int keyOfTool_ = 0;
  std::chrono::steady_clock::time_point keyCameUp_;
};

/// The view that the user works in; null when no drawing is open.
WVGView* GetActiveVGView();
