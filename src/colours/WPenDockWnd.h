// The panel for all of an outline. What is set there waits for "Apply", or shows at once in the
// selected objects.
#pragma once

#include "module/app/News.h"
#include "module/selection/ChangeTarget.h"
#include "panels/OutlinePage.h"

class WVGDoc;

/// The panel, if it is open, gets an outline: lParam lends it.
constexpr UINT WM_SHOWOUTLINE = 1404;

class WPenDockWnd : public OutlinePage {
 public:
  WPenDockWnd();

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 protected:
  void bind() override;
  void showRest() override;
  // The panel stays open.
  void OnOK() override;
  void OnCancel() override {}

 private:
  void refresh();
  void changed();
  void apply();

  /// As far as the panel has seen it.
  ChangeTarget target_;
  fills::OutlinePtr shown_;
};

/// In the width that it has on the page. Nothing happens for an object without one.
Result SendOutlineToPenDocker(WVGDoc& document, const WNodeHandle& object);
