/*
 * Brings input from the window to the tool in use. Most messages run through OnInput into
 * dispatch, where the mover, the facing page and a returned guide have their turn before the state
 * machine. Key presses are caught earlier, in PreTranslateMessage, so that a tool can take a key
 * before it becomes a command. The state machine lives from OnInitialUpdate to OnDestroy, and
 * outside that time machine_ is null, which is why the handlers test it. The free functions here
 * find the active view and drawing, and consult the optional hooks in ViewExtras.
 */
#include "module/docview/WVGView.h"

#include <algorithm>

#include "application/snapping/CSnappingManager.h"
#include "application/text/TextMarks.h"
#include "application/transient/CViewCrossHair.h"
#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/display/ReturnedGuide.h"
#include "module/display/WDesktopPageView.h"
#include "module/docview/FacingPress.h"
#include "module/docview/RenderResolution.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/ViewExtras.h"
#include "module/docview/WVGDoc.h"
#include "module/states/ContextMenus.h"
#include "module/states/SelectionDrag.h"
#include "module/states/ZAdadStateMachine.h"
#include "tools/base/TextPoint.h"
#include "windows/HelpHitTest.h"
#include "windows/MouseActivation.h"
#include "windows/transfer/DragScroll.h"

namespace {

/// lParam carries the place.
constexpr UINT openContextMenu = WM_USER + 0x74;

}  // namespace

WVGView::WVGView() = default;

// The program holds a plain pointer to the active view, which would dangle if it still named this
// one. The program object itself may be gone by then, hence the first test.
WVGView::~WVGView() {
  if (g_pVGApp && g_pVGApp->GetActiveView() == this) g_pVGApp->setActiveView(nullptr);
}

// Made at the first call, so it is ready even for code that runs while other static objects are
// being set up. Its hooks may be empty and have to be tested before they are called.
ViewExtras& viewExtras() {
  static ViewExtras extras;
  return extras;
}

// The choice belongs to the active view. A drawing that is shown elsewhere, or a hook that is not
// set, gives an empty list.
document::Nodes chosenPages(const WVGDoc& document) {
  const WVGView* const view = GetActiveVGView();
  const bool isShown = view && view->GetDocument() == &document;
  return isShown && viewExtras().chosenPages ? viewExtras().chosenPages(*view) : document::Nodes();
}

// Counts from step 0 until the history has no further step or the hook refuses one. With three
// steps to undo and a refusal at step 2 the result is 2; without a hook, or when the active view
// shows another drawing, it is 3. The name is handed over as a function, so it is looked up only
// if the hook asks for it.
std::size_t stepsWithinReach(WVGDoc& document, bool isUndo) {
  const CTransactionMgr& history = *document.GetTransactionMgr();
  const WVGView* const view = GetActiveVGView();
  const bool isShown = view && view->GetDocument() == &document;
  for (std::size_t step = 0;; ++step) {
    const auto operation =
        isUndo ? history.CanUndoTransaction(step) : history.CanRedoTransaction(step);
    if (!operation) return step;
    if (!isShown || !viewExtras().reachesStep) continue;
    const auto name = [&] {
      return isUndo ? history.GetUndoName(step) : history.GetRedoName(step);
    };
    if (!viewExtras().reachesStep(*view, *operation, name)) return step;
  }
}

void WVGView::tellWatcher(const MSG& message) {
  if (machine_ && viewExtras().inputWatcher) viewExtras().inputWatcher(*GetDocument(), message);
}

WVGDoc* WVGView::GetDocument() const {
  return static_cast<WVGDoc*>(CView::GetDocument());
}

WVGView* GetActiveVGView() {
  return g_pVGApp ? g_pVGApp->GetActiveView() : nullptr;
}

WVGDoc* GetActiveVGDoc() {
  WVGView* view = GetActiveVGView();
  return view ? view->GetDocument() : nullptr;
}

const MessageMap& WVGView::GetMessageMap() const {
  // One table serves the views of this class, so handlers get their view as an argument and must
  // not capture the one that happened to build it. OnInput takes the message number as a template
  // argument because a handler is given just wParam and lParam.
  static const auto map = [this] {
    ViewCommands map(CZozivorView::GetMessageMap());
    addContextMenuCommand(map);
    addDisplayCommands(map);
    addNodeCommands(map);
    addNudgeCommands(map);
    addWorkCommands(map);
    addZoomCommands(map);
    addFeatureCommands(map);
    map.message(WM_DESTROY, &WVGView::OnDestroy)
        .message(WM_HELPHITTEST,
                 [](WVGView& view, WPARAM, LPARAM at) { return helpTopicAt(view, at.point()); })
        .message(openContextMenu,
                 [](WVGView& view, WPARAM, LPARAM at) { showViewContextMenu(view, at.point()); })
        .message(WM_SETCURSOR, &WVGView::OnSetCursor)
        .message(WM_MOUSEWHEEL, &WVGView::OnInput<WM_MOUSEWHEEL>)
        .message(WM_MOUSEHWHEEL, &WVGView::OnInput<WM_MOUSEHWHEEL>)
        .message(WM_DRAGSCROLL, &WVGView::OnInput<WM_DRAGSCROLL>)
        .message(WM_MOUSEACTIVATE, &WVGView::OnMouseActivate)
        .message(WM_KILLFOCUS, &WVGView::OnKillFocus)
        .message(WM_MOUSEMOVE, &WVGView::OnMouseMove)
        .message(WM_MOUSELEAVE, &WVGView::OnMouseLeave)
        .message(WM_ACTIVATEAPP,
                 [](WVGView& view, WPARAM isActive) {
                   // Zero means that another program comes to the front. The cross hair ends at
                   // once instead of at the next move of the mouse.
                   if (!isActive.number()) view.GetCrossHair().EndCrossHair();
                 })
        .message(WM_LBUTTONDOWN, &WVGView::OnInput<WM_LBUTTONDOWN>)
        .message(WM_LBUTTONUP, &WVGView::OnInput<WM_LBUTTONUP>)
        .message(WM_LBUTTONDBLCLK, &WVGView::OnInput<WM_LBUTTONDBLCLK>)
        .message(WM_MBUTTONDOWN, &WVGView::OnInput<WM_MBUTTONDOWN>)
        .message(WM_MBUTTONDBLCLK, &WVGView::OnInput<WM_MBUTTONDBLCLK>)
        .message(WM_MBUTTONUP, &WVGView::OnInput<WM_MBUTTONUP>)
        .message(WM_RBUTTONDOWN, &WVGView::OnInput<WM_RBUTTONDOWN>)
        .message(WM_RBUTTONUP, &WVGView::OnInput<WM_RBUTTONUP>)
        .message(WM_RBUTTONDBLCLK, &WVGView::OnInput<WM_RBUTTONDBLCLK>)
        .message(WM_CONTEXTMENU, &WVGView::OnInput<WM_CONTEXTMENU>)
        .message(WM_CAPTURECHANGED, &WVGView::OnInput<WM_CAPTURECHANGED>)
        .message(WM_KEYDOWN, &WVGView::OnInput<WM_KEYDOWN>)
        .message(WM_KEYUP, &WVGView::OnInput<WM_KEYUP>)
        .message(WM_SYSKEYDOWN, &WVGView::OnInput<WM_SYSKEYDOWN>)
        .message(WM_SYSKEYUP, &WVGView::OnInput<WM_SYSKEYUP>)
        .message(WM_CHAR, &WVGView::OnInput<WM_CHAR>)
        .message(WM_IME_COMPOSITION.number, &WVGView::OnInput<WM_IME_COMPOSITION.number>)
        .message(SM_TEXT_POINT, &WVGView::OnInput<SM_TEXT_POINT>)
        .message(WM_TIMER, &WVGView::OnInput<WM_TIMER>);
    return map;
  }();
  return map;
}

void WVGView::OnInitialUpdate() {
  CZozivorView::OnInitialUpdate();
  if (WDesktopPageView* page = pageView()) page->attachDocument();
  if (viewExtras().dropTarget) dropTarget_ = viewExtras().dropTarget(*this);
  textMarks_ = std::make_unique<TextMarks>(*this);
  // Stored before Start runs, so that a tool which begins there already finds it through
  // GetStateMachine.
  machine_ = std::make_unique<ZAdadStateMachine>(*this);
  machine_->Start();
  // The view may have been activated before its machine existed; OnActivateView then had only null
  // to pass on, and this makes up for it.
  if (GetActiveVGView() == this) SMSetActiveStateMachine(machine_.get());
}

WDesktopPageView* WVGView::pageView() const {
  return dynamic_cast<WDesktopPageView*>(GetParent());
}

void WVGView::OnActivateView(bool activate, CView* activated, CView* deactivated) {
  if (activate && activated == this) {
    SMSetActiveStateMachine(machine_.get());
    if (WVGDoc* document = GetDocument()) takeRenderResolution(*document);
    // Each window has a plane of its own, and the drawing knows the one in use.
    if (machine_) GetDocument()->GetDocPrefs()->SetDrawingPlane(int(activePlane()));
  } else if (!activate && activated != this) {
    // Another one may cover it while the pointer rests.
    OnMouseLeave();
  }
  CZozivorView::OnActivateView(activate, activated, deactivated);
}

void WVGView::OnDestroy() {
  // From here on the handlers find no tool, while the base still takes the window down.
  machine_.reset();
  textMarks_.reset();
  CZozivorView::OnDestroy();
}

bool WVGView::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  // With `info` the caller only asks who would handle the command, so the tool is left out and the
  // base answers.
  IDrawState* state = machine_ && !info ? machine_->GetStateAt(0) : nullptr;
  std::optional<News::Pause> oneCommand;
  // Lives until the return, so the pause spans the whole command, whether the tool or the base
  // carries it out. Mere updates of buttons and menus need none.
  if (code == CN_COMMAND) oneCommand.emplace();
  const bool isCommand = code == CN_COMMAND || (code == CN_UPDATE_COMMAND_UI && ui);
  if (state && isCommand && state->OnCommand(*this, id, ui)) return true;
  return CZozivorView::OnCmdMsg(id, code, ui, info);
}

bool WVGView::giveToTool(const MSG& press) {
  IDrawState* const state = machine_ ? machine_->GetStateAt(0) : nullptr;
  const int key = int(press.wParam.number());
  if (state && state->TakesKey(*this, key)) {
    keyOfTool_ = key;
    // Handed over directly: the true that follows keeps the press from being translated and
    // dispatched, so neither a WM_CHAR nor OnInput would come of it.
    dispatch(press.message, press.wParam, press.lParam);
    return true;
  }
  // Who still holds it when the tool is done with it does not mean the command of that key. When
  // the mouse moves meanwhile, a held key may seem to come up and be pressed again at once.
  constexpr std::chrono::milliseconds atOnce(50);
  // For example, a key that came up and is down again 30 ms later counts as held. After 80 ms,
  // with a zero high word in lParam, it is a new press.
  const bool isHeld =
      press.lParam.high() != 0 || std::chrono::steady_clock::now() - keyCameUp_ < atOnce;
  // 0 stands for no key. A held key that the tool took earlier is swallowed here, reaching neither
  // tool nor command, until a fresh press or another key clears the memory.
  if (!isHeld || key != keyOfTool_) keyOfTool_ = 0;
  return keyOfTool_ != 0;
}

bool WVGView::PreTranslateMessage(MSG& message) {
  if (message.hwnd == GetSafeHwnd()) tellWatcher(message);
  // Unlike the press below, the release is noted without asking which window it was sent to.
  // giveToTool measures its 50 ms from here.
  if (message.message == WM_KEYUP && int(message.wParam.number()) == keyOfTool_)
    keyCameUp_ = std::chrono::steady_clock::now();
  const bool isPress = message.hwnd == GetSafeHwnd() && message.message == WM_KEYDOWN;
  return (isPress && giveToTool(message)) || CZozivorView::PreTranslateMessage(message);
}

/// After the click: all that it has changed must be seen while the menu is open.
void WVGView::ShowContextMenu(PixelPoint at) {
  PostMessage(openContextMenu, {}, at);
}

bool WVGView::wantsCrossHair() const {
  const IDrawState* const state = machine_ ? machine_->GetStateAt(0) : nullptr;
  // Nobody has the keyboard while the user works in another program.
  return state && state->showsCrossHair() && GetFocus() &&
         g_pVGApp->GetAppPrefs().GetFullScreenCrossHairs();
}

LRESULT WVGView::OnMouseMove(WPARAM keys, LPARAM place) {
  if (WDesktopPageView* page = pageView()) page->TrackRulerCursor(place.point());
  Tarmis::CViewCrossHair& crossHair = GetCrossHair();
  // Decided anew at each move, so a changed preference, tool or focus shows as soon as the mouse
  // moves.
  wantsCrossHair() ? crossHair.StartCrossHair() : crossHair.EndCrossHair();
  crossHair.MoveCrossHair(place.point());
  return OnInput<WM_MOUSEMOVE>(keys, place);
}

// Runs for the message and also from OnActivateView, so it must not rely on the pointer having
// really left.
LRESULT WVGView::OnMouseLeave() {
  if (WDesktopPageView* page = pageView()) page->TrackRulerCursor({});
  GetCrossHair().EndCrossHair();
  return OnInput<WM_MOUSELEAVE>({}, {});
}

void WVGView::DragSelection(PixelPoint from) {
  DragSelectionFromView(*this, from);
}

void WVGView::dispatch(UINT message, WPARAM wParam, LPARAM lParam) {
  // What the mover handles ends here, and the tool hears nothing of it.
  if (!machine_ || mover_.handle(message, wParam, lParam)) return;
  const News::Pause oneInput;
  // With Shift he means the selection, too, which belongs to its page.
  const bool isPress = message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN;
  // Comes before the tool gets the press, so that the tool starts on the page that was clicked. A
  // left press with Shift has wParam 1 + 4 = 5, and 5 & MK_SHIFT is 4, so the page stays; without
  // Shift 1 & 4 is 0 and it may change.
  if (isPress && !(wParam.number() & MK_SHIFT)) goToFacingPage(*this, lParam.point());
  if (!takesGuideBack(*this, message, lParam)) machine_->DispatchMessage(message, wParam, lParam);
}

LRESULT WVGView::OnSetCursor() {
  IDrawState* state = machine_ ? machine_->GetStateAt(0) : nullptr;
  if (!state) return Default();
  // Returning 1 afterwards tells Windows that the cursor is set; otherwise further handling could
  // replace it.
  SetCursor(GetDocument()->IsExclusiveOperationRunning() ? Cursor::busy : state->GetCursor(*this));
  return 1;
}

LRESULT WVGView::OnKillFocus() {
  // WM_KILLFOCUS is sent straight to the window and not queued, so PreTranslateMessage does not
  // see it. The watcher gets a message made up here instead.
  MSG left;
  left.hwnd = GetSafeHwnd();
  left.message = WM_KILLFOCUS;
  tellWatcher(left);
  GetSnappingMgr().ResetSnappingData();
  return Default();
}

/// A click that ends the typing in a bar, or that brings the window to the front, does no more.
LRESULT WVGView::OnMouseActivate(WPARAM wasElsewhere) {
  return wasElsewhere.number() || GetActiveVGView() != this ? MA_ACTIVATEANDEAT : MA_ACTIVATE;
}
