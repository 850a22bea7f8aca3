#include "module/technical/BoundaryPicking.h"

#include "document/operations/shapes/Boundary.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/technical/ShapingOptions.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace technical {

namespace {

constexpr GUID state = "3d1f7a52-60c4-4e0b-9a7d-5be2c8f01946"_guid;
constexpr int stateNumber = 403;

class BoundaryPicking : public IDrawState {
 public:
  int GetStateNumber() const override { return stateNumber; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case WM_LBUTTONDOWN: {
        const Point place = view.ZoomMgr()->ZMCgiDPtoLP(lParam.point());
        leave();
        const ShapingOptions& options = shapingOptions();
        tools::report(LogBoundary(*static_cast<WVGView&>(view).GetDocument(), place,
                                  options.isBoundaryInFront, options.deletesLines)
                          .result());
        break;
      }
      case WM_RBUTTONDOWN:
        return leave();
      case WM_KEYDOWN:
        if (wParam.number() == VK_ESCAPE) leave();
        break;
      default:
        break;
    }
  }

 private:
  static void leave() { SMGetActiveStateMachine()->GotoPreviousState(SM_RESUME, {}, {}); }
};

}  // namespace

Result pickBoundary() {
  return SMCallState(state, SM_START);
}

void initializeBoundaryPicking() {
  RegisterStateFactory(state, [] { return std::make_unique<BoundaryPicking>(); });
}

}  // namespace technical
