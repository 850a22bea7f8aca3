#include "tools/pick/RightDrag.h"

#include "application/CZozivorView.h"
#include "tools/base/DragTool.h"
#include "tools/base/StateMachine.h"

namespace {

/// Lies above the tool in use while the right button is held. Let go where it was pressed, the
/// button is that tool's; moved, it drags objects away.
class RightDrag : public IDrawState {
 public:
  int GetStateNumber() const override { return 70; }
  GUID GetStateID() const override { return rightDragState; }
  Cursor GetCursor(CZozivorView& view) override {
    IDrawState* const caller = machine().GetStateAt(1);
    return caller ? caller->GetCursor(view) : Cursor::arrow;
  }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case SM_START:
        from_ = lParam.point();
        break;
      case WM_MOUSEMOVE:
        if (!tools::hasMoved(from_, lParam.point())) break;
        goBack(SM_RETURN, GetStateNumber());
        view.DragSelection(from_);
        break;
      case SM_END:
      case WM_KEYDOWN:
      case WM_KEYUP:
      case WM_MOUSELEAVE:
      case WM_TIMER:
      // Comes with the press already.
      case WM_CONTEXTMENU:
        break;
      default:
        goBack(message, wParam, lParam);
    }
  }

 private:
  PixelPoint from_;
};

}  // namespace

void InitializeRightDrag() {
  RegisterStateFactory(rightDragState, [] { return std::make_unique<RightDrag>(); });
}
