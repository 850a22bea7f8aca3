/*
 * Ties the bars and panels to the messages of the main window, being both the frame and their
 * manager. Creating the window loads them, a new layout fits them and idle time refreshes them.
 * Commands go through the message map first, and what it leaves open is tried as the command of a
 * panel. Keys pass through PreTranslateMessage before they reach a window, which decides whether
 * they belong to a field, to the focus or to a command.
 */
#include "framework/WCmnUI_MDIFrameWnd.h"

#include "framework/Commands.h"
#include "framework/native/Bars.h"
#include "framework/native/FocusAreas.h"
#include "names/commands.h"
#include "windows/Keys.h"
#include "windows/MDIArrangement.h"
#include "windows/controls/CListCtrl.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/native/Focus.h"
#include "windows/native/Window.h"

namespace {

// Lists in the Window menu: the toolbars, and the open windows.
constexpr UINT firstToolbar = 59393, lastToolbar = 59424;
// Room for 100 windows, numbered from the start of mdiChildren(): 65283 is the fourth.
constexpr UINT firstWindow = 65280, lastWindow = 65379;

/// Some lists have a menu that says what they show.
bool showMenuOfField(WCmnUI_FrameWrkMgr& frame, UINT id) {
  const framework::Command* const field = framework::Commands::all().find(id);
  // False when the field has no menu or an empty one, and the caller then shows the general menu
  // of the bars.
  return field && field->kind == framework::Command::Kind::box &&
         frame.showPanelMenu(field->caption, CWnd::GetCursorPos(), nullptr);
}

}  // namespace

// The manager only stores the reference here and calls nothing on the frame, which is not fully
// constructed yet.
WCmnUI_MDIFrameWnd::WCmnUI_MDIFrameWnd() : WCmnUI_FrameWrkMgr(static_cast<CMDIFrameWnd&>(*this)) {}

const MessageMap& WCmnUI_MDIFrameWnd::GetMessageMap() const {
  using Frame = WCmnUI_MDIFrameWnd;
  // Built once and shared by all frames. It starts from the map of the base class. The ranges
  // count on command numbers that follow each other; showAsTabs is entered by itself.
  static const auto map =
      MessageMapOf<Frame>(CMDIFrameWnd::GetMessageMap())
          .message(WM_CREATE, &Frame::OnCreate)
          .message(framework::WM_CONTEXTMENU_OF_BARS,
                   [](Frame& frame, WPARAM command, LPARAM) {
                     if (!showMenuOfField(frame, UINT(command.number()))) frame.OnBarMenu();
                   })
          .commands(cmd::nextBarOrPanel, cmd::previousBarOrPanel, &Frame::OnNextArea)
          .commands(cmd::arrangeMinimisedWindows, cmd::tileBeside, &Frame::OnArrange)
          .updates(cmd::arrangeMinimisedWindows, cmd::tileBeside, &Frame::OnUpdateArrange)
          .command(cmd::showAsTabs, &Frame::OnArrange)
          .update(cmd::showAsTabs, &Frame::OnUpdateArrange)
          .commands(firstToolbar, lastToolbar, &Frame::OnToolbar)
          .updates(firstToolbar, lastToolbar, &Frame::OnUpdateToolbar)
          .commands(firstWindow, lastWindow, &Frame::OnOpenWindow)
          .updates(firstWindow, lastWindow, &Frame::OnUpdateOpenWindow);
  return map;
}

LRESULT WCmnUI_MDIFrameWnd::OnCreate(WPARAM wParam, LPARAM lParam) {
  // -1 tells Windows code that creation failed. Load needs a finished window, so it comes after
  // the base class.
  if (CMDIFrameWnd::OnCreate(wParam, lParam).number() == -1) return -1;
  Load();
  return 0;
}

void WCmnUI_MDIFrameWnd::RecalcLayout(bool notify) {
  // The base class goes first, so that the panels are fitted to the new size.
  CMDIFrameWnd::RecalcLayout(notify);
  fitPanels();
}

void WCmnUI_MDIFrameWnd::OnIdleUpdateCmdUI() {
  refresh();
}

bool WCmnUI_MDIFrameWnd::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  if (CMDIFrameWnd::OnCmdMsg(id, code, ui, info)) return true;
  const GUID* const docker = dockerOfCommand(id);
  if (!docker) return false;
  // Must be checked before the code: offeredCommands asks with CN_COMMAND and a handler info, and
  // this question must not toggle the panel.
  if (info) {
    info->target = this;
  } else if (code == CN_COMMAND) {
    ToggleDocker(*docker);
  } else if (ui) {
    ui->Enable();
    // Ticked for a panel behind others too, although choosing the command then brings it forward
    // instead of closing it.
    ui->SetCheck(isDockerOpen(*docker));
  }
  return true;
}

bool WCmnUI_MDIFrameWnd::PreTranslateMessage(MSG& message) {
  const bool isKey = message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
  // Set by a press of the left button and cleared by the next key, so followsClick is true only
  // for the first key after a click.
  static bool hasClicked = false;
  if (message.message == WM_LBUTTONDOWN) hasClicked = true;
  if (!isKey) return CMDIFrameWnd::PreTranslateMessage(message);
  const bool followsClick = std::exchange(hasClicked, false);
  const auto key = int(message.wParam.number());
  // False hands the key on to the focused window without trying it as an accelerator.
  if (framework::isKeyOfDialog(key)) return false;
  if (!framework::isFocusBesideDrawing(framework::mainWindowOf(*this))) {
    // With the focus in the drawing only the menu key is treated here; it is posted as a command.
    if (key != VK_APPS) return CMDIFrameWnd::PreTranslateMessage(message);
    PostMessage(WM_COMMAND, cmd::contextMenu);
    return true;
  }
  const bool isTyping = native::isTextBeingTyped();
  if (key == VK_ESCAPE && !isTyping) {
    // Who has only clicked in a list has not left the drawing.
    const CWnd* const left = CWnd::GetFocus();
    // Only then does Escape also go to the drawing. After another key has been pressed in the
    // list, Escape just leads back from it.
    const bool isMeant = followsClick && (dynamic_cast<const CListCtrl*>(left) ||
                                          dynamic_cast<const CRowsCtrl*>(left));
    // The window left behind was noted before this call; GetFocus afterwards gives the drawing.
    focusDrawing();
    if (CWnd* const drawing = isMeant ? CWnd::GetFocus() : nullptr)
      drawing->PostMessage(message.message, message.wParam, message.lParam);
    return true;
  }
  if (framework::isKeyOfFocus(key)) return false;
  // No command may act on a value that is half typed.
  const bool startsCommand = std::ranges::any_of(accelerators(), [key](const Accelerator& each) {
    // All three modifiers must match exactly, so Ctrl+Shift+S is not taken for Ctrl+S. Keys that
    // count only outside text leave the field alone, as do help and moving between areas.
    return each.key == key && !each.onlyOutsideText && each.control == isKeyDown(VK_CONTROL) &&
           each.shift == isKeyDown(VK_SHIFT) && each.alt == isKeyDown(VK_MENU) &&
           each.command != cmd::nextBarOrPanel && each.command != cmd::previousBarOrPanel &&
           each.command != cmd::help;
  });
  // Has to happen before the base class translates the key: the typed value is taken first, then
  // the command runs on it.
  if (isTyping && startsCommand) focusDrawing();
  return CMDIFrameWnd::PreTranslateMessage(message);
}

void WCmnUI_MDIFrameWnd::OnBarMenu() {
  showContextMenu(framework::menuOfBars, GetCursorPos());
}

void WCmnUI_MDIFrameWnd::OnNextArea(UINT command) {
  // When there is no further area to go to, the keyboard returns to the drawing.
  if (!framework::focusNextArea(framework::mainWindowOf(*this), command == cmd::previousBarOrPanel))
    focusDrawing();
}

void WCmnUI_MDIFrameWnd::OnArrange(UINT command) {
  // Any command not named here, such as arrangeMinimisedWindows, ends as minimised.
  arrangeMDIChildren(*this, command == cmd::showAsTabs   ? MDIArrangement::tabs
                            : command == cmd::cascade    ? MDIArrangement::cascade
                            : command == cmd::tileAbove  ? MDIArrangement::aboveEachOther
                            : command == cmd::tileBeside ? MDIArrangement::sideBySide
                                                         : MDIArrangement::minimised);
}

void WCmnUI_MDIFrameWnd::OnUpdateArrange(CCmdUI& ui) {
  if (ui.m_nID == cmd::showAsTabs) return ui.Enable(!areMDIChildrenTabs(*this));
  // Arranging minimised windows needs one that is minimised; the other arrangements need one that
  // is not.
  ui.Enable(HasMDIChildWithIconicState(*this, ui.m_nID == cmd::arrangeMinimisedWindows));
}

void WCmnUI_MDIFrameWnd::OnToolbar(UINT command) {
  toggleToolbar(command - firstToolbar);
}

void WCmnUI_MDIFrameWnd::OnUpdateToolbar(CCmdUI& ui) {
  const auto all = toolbars();
  const size_t place = ui.m_nID - firstToolbar;
  // Leaves the entry without text, by which whatMakesSense drops it from the menu.
  if (place >= all.size()) return;
  ui.SetText(all[place].name);
  ui.SetCheck(all[place].isVisible);
}

void WCmnUI_MDIFrameWnd::OnOpenWindow(UINT command) {
  const auto windows = mdiChildren();
  const size_t place = command - firstWindow;
  // The range has more numbers than there may be windows, so the place is checked.
  if (place < windows.size()) MDIActivate(*windows[place]);
}

void WCmnUI_MDIFrameWnd::OnUpdateOpenWindow(CCmdUI& ui) {
  const auto windows = mdiChildren();
  const size_t place = ui.m_nID - firstWindow;
  if (place >= windows.size()) return;
  ui.SetText(windows[place]->GetWindowText());
  ui.SetCheck(windows[place] == MDIGetActive());
}
