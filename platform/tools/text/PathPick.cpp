#include "tools/text/PathPick.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "base/Strings.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "names/texts/text.h"
#include "tools/base/Creation.h"
#include "tools/base/PickingState.h"
#include "tools/base/Pointing.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "tools/text/TextTargets.h"
#include "windows/Keys.h"

namespace tools {

namespace {

constexpr int pathPickNumber = 106;
constexpr GUID pathPickState = stateClass(0xEB);

class PathPick : public IDrawState, public IDrawPickingState {
 public:
  int GetStateNumber() const override { return pathPickNumber; }
  GUID GetStateID() const override { return pathPickState; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case SM_START:
        view.SetCursor(cursor_ = Cursor::cross);
        StatusSetCategoryText(loadString(texts::textHintPath), StatusPane::prompt);
        break;
      case SM_END:
        StatusSetCategoryText({}, StatusPane::prompt);
        break;
      case WM_MOUSEMOVE:
        cursor_ = pathAt(view, lParam.point()) ? Cursor::writingAlong : Cursor::cross;
        view.SetCursor(cursor_);
        break;
      case WM_LBUTTONDOWN: {
        const WNodeHandle path = pathAt(view, lParam.point());
        const std::vector<document::NodeId> selected = document::selectedNow(*view.GetDocument());
        const WNodeHandle text =
            selected.empty() ? WNodeHandle() : view.GetDocument()->handle(selected.front());
        if (!textOf(text)) {
          leave();
        } else if (path && canRunAlong(text, path)) {
          report(LogTextFitToPath(text, path, fitFor(text, path)));
          leave();
        } else if (objectAt(view, view.ZoomMgr()->toDrawing(lParam.point())) &&
                   AfxMessageBox(loadString(texts::textOtherPath), MB_YESNO | MB_ICONQUESTION) ==
                       IDNO) {
          leave();
        }
        break;
      }
      case WM_KEYDOWN:
        if (wParam.number() == VK_ESCAPE) leave();
        break;
      default:
        SMStandardStateResponse(view, message, wParam, lParam);
    }
  }

 private:
  static WNodeHandle pathAt(CZozivorView& view, PixelPoint at) {
    const Point place = view.ZoomMgr()->toDrawing(at);
    if (const TextTarget target = textTargetAt(view, place, false); target.shape)
      return target.shape;
    // Also within an object, far from its outline, and on the sides of a body.
    const document::Version& version = view.GetDocument()->version();
    const document::Node* object = objectAt(view, place);
    object = object ? version.find(shapeOfBody(version, object->id)) : outlineAround(view, place);
    return object && canCarryText(*object) ? view.GetDocument()->handle(*object) : WNodeHandle();
  }
  void leave() { goBack(SM_RETURN, pathPickNumber); }

  Cursor cursor_ = Cursor::cross;
};

}  // namespace

void registerPathPick() {
  RegisterStateFactory(pathPickState, [] { return std::make_unique<PathPick>(); });
}

}  // namespace tools
