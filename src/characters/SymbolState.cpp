/*
 * Carries the chosen character from the panel into a drawing as a drag tool. dragSymbol starts the
 * state and sends it a button press, so that the moves and the release which follow reach
 * CStateSymbol. The outline is taken once, at the press, and shown as a rubber band under the
 * pointer. The release types the character into a text frame or makes a curve of that outline.
 */
#include "module/characters/SymbolState.h"

#include "application/text/OnscreenText.h"
#include "application/transient/CTransientObjectMgr.h"
#include "module/characters/Characters.h"
#include "module/characters/SymbolCurve.h"
#include "module/docview/WVGView.h"
#include "names/commands.h"
#include "tools/base/DragTool.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateMachine.h"

namespace {

constexpr GUID symbolState = stateClass(0xE7);

class CStateSymbol : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 10; }
  GUID GetStateID() const override { return symbolState; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::grabbing; }

 protected:
  void press(CZozivorView&, const tools::Pointer&) override {
    outline_ = GetSymbolOutline(symbolInfo());
  }

  void drag(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    if (!isInside(view, to)) return cancel(view);
    // Each move starts from a copy of the untouched outline. Transforming outline_ itself would
    // add up the shifts of the moves.
    geometry::Path path = outline_;
    path.transform(then(view.drawingPlane(), Matrix::translation(to.exact.x, to.exact.y)));
    band_.show(std::move(path));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void release(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    // The band goes first, so that it is gone on each way out below, also where nothing is
    // inserted.
    cancel(view);
    auto* const drawing = dynamic_cast<WVGView*>(&view);
    if (!drawing || !isInside(view, to)) return;
    OnscreenText* const text = OnscreenText::of(*drawing->GetDocument());
    if (text && text->frameAt(to.place)) {
      TypeSymbolIntoText(*drawing->GetDocument(), symbolInfo());
    } else if (CreateSymbolCurve(*drawing, to.place, outline_, symbolInfo().isTiled)) {
      // Posted, so the tool changes after this release has returned and not in the middle of it.
      AfxGetMainWnd()->PostMessage(WM_COMMAND, cmd::pickTool);
    }
    view.SetFocus();
  }

  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(band_); }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const tools::Pointer&) override {
    return isDragging() ? std::optional(CSnappingManager::How()) : std::nullopt;
  }

 private:
  /// Not over a panel that floats above the drawing either.
  static bool isInside(const CZozivorView& view, const tools::Pointer& at) {
    if (!view.GetClientRect().contains(at.pixel)) return false;
    const CWnd* const there = CWnd::WindowFromPoint(view.ClientToScreen(at.pixel));
    return !there || there->GetTopLevelParent() == view.GetTopLevelParent();
  }

  geometry::Path outline_;
  tools::RubberBand band_;
};

}  // namespace

void dragSymbol(PixelPoint place) {
  constexpr unsigned forOnePress = 1;
  WVGView* const view = GetActiveVGView();
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  if (!view || !machine || SMGetBaseStateID(machine) == pageSorterNumber) return;
  if (!SMCallState(symbolState, document::Ground::drawing, SM_START, forOnePress)) return;
  // The button went down outside this state, so it is sent a press of its own, at the same place
  // in the coordinates of the view.
  SMDispatchMessage(WM_LBUTTONDOWN, MK_LBUTTON, LPARAM(view->ScreenToClient(place)));
}

void registerSymbolState() {
  RegisterStateFactory(symbolState, [] { return std::make_unique<CStateSymbol>(); });
}
