/*
 * Lets the user take a colour from one bitmap with the pointer, as a state of the drawing's state
 * machine. StartColourPicking() puts the request into the one record behind running() and calls
 * the state, whose mouse messages go to look(), which reports colours through `follow`. A click,
 * Escape, the right button or SM_END leads to end(), which empties the record and calls `ended`.
 */
#include "module/bitmaps/ColourPicking.h"

#include <utility>

#include "application/Status.h"
#include "base/Strings.h"
#include "document/PixelAt.h"
#include "module/docview/WVGView.h"
#include "names/commands.h"
#include "names/texts/bitmap-pixels.h"
#include "panels/Swatch.h"
#include "tools/base/Creation.h"
#include "tools/base/PickingState.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace {

constexpr GUID pickingState = stateClass(0xA3);
constexpr int pickingNumber = 65;

struct Running {
  ColourPicking picking;
  IDrawStateMachine* machine = nullptr;
  bool hasColour = false;
};

Running& running() {
  static Running now;
  return now;
}

/// Tells once, whichever way it ends.
void end(bool isTaken) {
  // The record is emptied before the callback runs. A second call, as from SM_END after leave(),
  // finds no machine and stays silent, and the callback may start another pick.
  const Running was = std::exchange(running(), {});
  if (was.machine && was.picking.ended) was.picking.ended(isTaken && was.hasColour);
}

class CStateBitmapPickColor : public IDrawState, public IDrawPickingState {
 public:
  int GetStateNumber() const override { return pickingNumber; }
  GUID GetStateID() const override { return pickingState; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::eyedropper; }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case SM_START:
        isPressed_ = false;
        view.SetCursor(Cursor::eyedropper);
        view.SetFocus();
        StatusSetCategoryText(loadString(texts::colourMaskPrompt), StatusPane::prompt);
        break;
      case SM_END:
        StatusSetCategoryText({}, StatusPane::prompt);
        end(false);
        break;
      case WM_MOUSEMOVE:
        look(view, lParam.point());
        break;
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        isPressed_ = true;
        look(view, lParam.point());
        break;
      case WM_LBUTTONUP:
        // A release counts only if the press came to this state too; one left over from before the
        // start takes nothing.
        if (std::exchange(isPressed_, false)) leave(true);
        break;
      case WM_RBUTTONDOWN:
        leave(false);
        break;
      case WM_KEYDOWN:
        if (wParam.number() == VK_ESCAPE) leave(false);
        break;
      default:
        // What a command means for the selected objects; it ends the pick if they change.
        if (message >= cmd::firstOfDrawing) SMStandardStateResponse(view, message, wParam, lParam);
    }
  }

 private:
  static void look(const CZozivorView& view, PixelPoint at) {
    Running& now = running();
    const WNodeHandle& node = now.picking.bitmap;
    // Looked up anew each time, as the node may be gone from the current version. Then no colour
    // is found, and the last one stays.
    const document::Node* const bitmap =
        node ? node.GetDocument()->version().find(node.GetStaticID()) : nullptr;
    const auto colour =
        bitmap ? document::pixelAt(*bitmap, view.zoom().toDrawing(at), swatches::conversion())
               : std::nullopt;
    if (!colour) return;
    // Stays set for the rest of the pick, so a release beside the bitmap still takes the last
    // colour. If none ever came, end() reports that nothing was taken.
    now.hasColour = true;
    if (now.picking.follow) now.picking.follow(*colour);
  }

  void leave(bool isTaken) {
    // Must come before goBack(): SM_END calls end(false), and the first call decides what `ended`
    // hears.
    end(isTaken);
    goBack();
  }

  bool isPressed_ = false;
};

}  // namespace

void StartColourPicking(ColourPicking picking) {
  // A pick still running has to end first, or its record would be overwritten and its `ended`
  // never called.
  StopColourPicking();
  Result started = SMStartAtState(pickState);
  // Filled before the state is called, because the state finds its bitmap and callbacks here.
  running() = {std::move(picking), SMGetActiveStateMachine()};
  if (started) started = SMCallState(pickingState, document::Ground::selection);
  if (started) return;
  end(false);
  tools::report(started);
}

void StopColourPicking() {
  if (IDrawStateMachine* const machine = running().machine)
    machine->GotoPreviousState(pickingState, SM_RESUME, {}, {});
}

bool IsPickingColour() {
  return running().machine != nullptr;
}

void InitializeColourPicking() {
  RegisterStateFactory(pickingState, [] { return std::make_unique<CStateBitmapPickColor>(); });
}
