// Documents as tabs inside the main window.

#include <QApplication>
#include <QMainWindow>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenu>
#include <QTabBar>

#include "com/Turn.h"
#include "windows/CDocument.h"
#include "windows/CFrameWnd.h"
#include "windows/CView.h"
#include "windows/CWinApp.h"
#include "windows/ClosedWindows.h"
#include "windows/FrameTitle.h"
#include "windows/native/DocumentWindow.h"
#include "windows/native/Window.h"

namespace {

CMDIChildWnd* childIn(const QMdiSubWindow* window) {
  const native::Window* child = window ? native::Window::of(window->widget()) : nullptr;
  return child ? dynamic_cast<CMDIChildWnd*>(child->object()) : nullptr;
}

/// The main window's widget: its middle holds the documents' windows.
class MainWindow : public native::Native<QMainWindow> {
 public:
  MainWindow(CWnd* object, QWidget* parent) : Native(object, parent) {
    area->setViewMode(QMdiArea::TabbedView);
    area->setTabsClosable(true);
    area->setTabsMovable(true);
    area->setDocumentMode(true);
    area->setFrameShape(QFrame::NoFrame);
    if (auto* tabs = area->findChild<QTabBar*>()) tabs->setExpanding(false);
    setCentralWidget(area);
    connect(area, &QMdiArea::subWindowActivated, this, &MainWindow::tellActivation);
  }
  ~MainWindow() override {
    // The windows inside end after this one.
    area->disconnect(this);
  }

  QMdiArea* const area = new QMdiArea;

 protected:
  // From a panel, Qt would also go on into documents behind the one in use, and so bring them to
  // the front.
  bool focusNextPrevChild(bool next) override {
    QWidget* const start = focusWidget() ? focusWidget() : this;
    // A button that can no longer be clicked leaves the keyboard to the document.
    const CMDIChildWnd* const inUse = childIn(area->currentSubWindow());
    CView* const view = inUse && !start->isEnabled() ? inUse->GetActiveView() : nullptr;
    if (view) {
      view->SetFocus();
      return true;
    }
    QWidget* each = start;
    do {
      each = next ? each->nextInFocusChain() : each->previousInFocusChain();
      if (each == start) return false;
    } while (!takesTab(*each));
    each->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    return true;
  }

 private:
  bool takesTab(const QWidget& widget) const {
    if (!(widget.focusPolicy() & Qt::TabFocus) || widget.focusProxy()) return false;
    if (!widget.isEnabled() || !widget.isVisibleTo(this)) return false;
    const QMdiSubWindow* const inUse = area->currentSubWindow();
    return !area->isAncestorOf(&widget) || (inUse && inUse->isAncestorOf(&widget));
  }

  static HWND handleOf(const QMdiSubWindow* window) {
    const native::Window* child = window ? native::Window::of(window->widget()) : nullptr;
    return child ? child->handle() : HWND();
  }

  // Qt also tells when the whole program loses the focus; the documents do not care.
  void tellActivation(const QMdiSubWindow* window) {
    if (!window && !area->subWindowList().isEmpty()) return;
    const HWND now = handleOf(window);
    if (now == active_) return;
    const HWND before = std::exchange(active_, now);
    SendMessage(before, WM_MDIACTIVATE, now, before);
    SendMessage(now, WM_MDIACTIVATE, now, before);
  }

  HWND active_;
};

QMdiArea* areaOf(const CWnd* frame) {
  const auto* window = dynamic_cast<const MainWindow*>(native::widgetOf(frame));
  return window ? window->area : nullptr;
}

QMdiSubWindow* subWindowOf(const CWnd* child) {
  QWidget* widget = native::widgetOf(child);
  return widget ? qobject_cast<QMdiSubWindow*>(widget->parentWidget()) : nullptr;
}

/// Less would hide its title.
constexpr QSize leastSize{115, 100};

/// Moves or resizes it with the arrow keys, as its own menu does.
void useMenu(const QMdiSubWindow& window, UINT command) {
  constexpr int placeOfMove = 1, placeOfSize = 2;
  const QList<QAction*> actions = window.systemMenu()->actions();
  actions.at(command == SC_MOVE ? placeOfMove : placeOfSize)->trigger();
}

/// False for a command that is not about the state of a window beside others.
bool changeState(QMdiSubWindow& window, UINT command) {
  switch (command) {
    case SC_MINIMIZE:
      window.showMinimized();
      return true;
    case SC_MAXIMIZE:
      window.showMaximized();
      return true;
    case SC_RESTORE:
      window.showNormal();
      return true;
    case SC_SIZE:
    case SC_MOVE:
      useMenu(window, command);
      return true;
    default:
      return false;
  }
}

}  // namespace

std::unique_ptr<native::Window> CMDIFrameWnd::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<MainWindow>(this, native::widgetOf(create.parent));
}

bool CMDIFrameWnd::OnCreateClient(CREATESTRUCT&, CCreateContext*) {
  return true;
}

CMDIChildWnd* CMDIFrameWnd::MDIGetActive() const {
  const QMdiArea* area = areaOf(this);
  if (!area) return nullptr;
  const QMdiSubWindow* current = area->activeSubWindow();
  return childIn(current ? current : area->currentSubWindow());
}

void CMDIFrameWnd::MDIActivate(CMDIChildWnd& child) {
  if (QMdiArea* area = areaOf(this)) area->setActiveSubWindow(subWindowOf(&child));
}

void CMDIFrameWnd::MDINext() {
  if (QMdiArea* area = areaOf(this)) area->activateNextSubWindow();
}

std::vector<CMDIChildWnd*> CMDIFrameWnd::mdiChildren() const {
  std::vector<CMDIChildWnd*> children;
  if (const QMdiArea* area = areaOf(this)) {
    for (const QMdiSubWindow* window : area->subWindowList()) {
      if (CMDIChildWnd* child = childIn(window)) children.push_back(child);
    }
  }
  return children;
}

CDocument* CMDIFrameWnd::GetActiveDocument() const {
  const CMDIChildWnd* child = MDIGetActive();
  return child ? child->GetActiveDocument() : nullptr;
}

void CMDIFrameWnd::OnUpdateFrameTitle(bool addToTitle) {
  CFrameWnd::OnUpdateFrameTitle(addToTitle);
}

bool CMDIFrameWnd::OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) {
  CMDIChildWnd* child = MDIGetActive();
  // The child alone would go on to the application, which comes after this frame.
  CView* view = child ? child->GetActiveView() : nullptr;
  if (view && view->OnCmdMsg(id, code, ui, info)) return true;
  if (child && child->CWnd::OnCmdMsg(id, code, ui, info)) return true;
  return CFrameWnd::OnCmdMsg(id, code, ui, info);
}

CMDIFrameWnd* CMDIChildWnd::GetMDIFrame() const {
  for (CWnd* window = GetParent(); window; window = window->GetParent()) {
    if (auto* frame = dynamic_cast<CMDIFrameWnd*>(window)) return frame;
  }
  return nullptr;
}

const MessageMap& CMDIChildWnd::GetMessageMap() const {
  static const auto map =
      MessageMapOf<CMDIChildWnd>(CFrameWnd::GetMessageMap())
          .message(WM_MDIACTIVATE, &CMDIChildWnd::OnMDIActivate)
          .message(WM_SYSCOMMAND, [](CMDIChildWnd& child, WPARAM command) {
            QMdiSubWindow* const around = subWindowOf(&child);
            const UINT state = command.number() & 0xFFF0;
            const bool isTab = around && around->mdiArea()->viewMode() == QMdiArea::TabbedView &&
                               state != SC_CLOSE;
            if (!isTab && !(around && changeState(*around, state))) child.OnSysCommand(command);
          });
  return map;
}

namespace {

/// A window that macros have opened, known as such until their turn ends.
class OpenedByMacros : public com::Loan {
 public:
  explicit OpenedByMacros(const QMdiSubWindow* window) : window_(window) {}
  void giveBack() override {}
  void takeAgain() override {}
  const void* subject() const override { return window_; }

 private:
  const QMdiSubWindow* const window_;
};

}  // namespace

void removeClosedWindows() {
  const com::MacrosTurn* const macros = com::MacrosTurn::now();
  if (!macros) return;
  // The end of one window may delete others, such as its menus.
  std::vector<QMdiSubWindow*> closed;
  for (QWidget* const window : QApplication::topLevelWidgets()) {
    auto* const around = qobject_cast<QMdiSubWindow*>(window);
    if (around && macros->hasBorrowed(around)) closed.push_back(around);
  }
  for (QMdiSubWindow* const window : closed) delete window;
}

std::unique_ptr<native::Window> CMDIChildWnd::makeNative(const CREATESTRUCT& create) {
  auto window = std::make_unique<native::Native<QWidget>>(this);
  if (QMdiArea* area = areaOf(create.parent)) {
    auto* const around = new native::DocumentWindow;
    around->setWidget(window.get());
    area->addSubWindow(around);
    if (com::MacrosTurn* const macros = com::MacrosTurn::now())
      macros->borrow(std::make_unique<OpenedByMacros>(around));
    around->setAttribute(Qt::WA_DeleteOnClose);
    around->setMinimumSize(leastSize);
    // All keys are commands of the program, which wait while a message is open.
    for (QAction* each : around->systemMenu()->actions()) each->setShortcut({});
  }
  return window;
}

bool CMDIChildWnd::DestroyWindow() {
  QMdiSubWindow* around = subWindowOf(this);
  const QPointer<QMdiArea> area = around ? around->mdiArea() : nullptr;
  const bool wasMaximised = around && around->isMaximized();
  // The user may be elsewhere at the moment, and comes back to it.
  const bool hadKeyboard = around && around->isAncestorOf(around->window()->focusWidget());
  CMDIFrameWnd* const frame = GetMDIFrame();
  if (!CFrameWnd::DestroyWindow()) return false;
  if (around) {
    if (area) {
      // The one used before comes to the front; "next" and "previous" keep to the order of the
      // tabs.
      area->setActivationOrder(QMdiArea::ActivationHistoryOrder);
      area->removeSubWindow(around);
      area->setActivationOrder(QMdiArea::CreationOrder);
    }
    // Out of its area it is a window of its own, and its end may have to wait for a dialog.
    around->hide();
    around->deleteLater();
  }
  // Qt looks only at the windows that are left, and finds none that fills the area.
  QMdiSubWindow* const next = area ? area->activeSubWindow() : nullptr;
  if (wasMaximised && next && !next->isMaximized()) next->showMaximized();
  if (frame && !next) frame->OnUpdateFrameTitle(true);
  // Qt would give it to the first control that it finds.
  const CMDIChildWnd* const left = hadKeyboard ? childIn(next) : nullptr;
  if (CView* const view = left ? left->GetActiveView() : nullptr) view->SetFocus();
  return true;
}

void CMDIChildWnd::ActivateFrame(int showCommand) {
  QMdiSubWindow* around = subWindowOf(this);
  if (!around) return CFrameWnd::ActivateFrame(showCommand);
  CFrameWnd::ShowWindow(SW_SHOW);
  // A new one is as large as that which was in front.
  const QMdiSubWindow* const before = around->mdiArea()->activeSubWindow();
  if (!around->isVisible() && before && before != around) around->resize(before->size());
  showCommand == SW_SHOWMAXIMIZED ? around->showMaximized() : around->show();
  if (CMDIFrameWnd* frame = GetMDIFrame()) frame->MDIActivate(*this);
}

void CMDIChildWnd::OnUpdateFrameTitle(bool addToTitle) {
  if (CMDIFrameWnd* frame = GetMDIFrame()) frame->OnUpdateFrameTitle(addToTitle);
  const CDocument* document = GetActiveDocument();
  if (!addToTitle || !document) return;
  const std::string number = m_nWindow > 0 ? ":" + std::to_string(m_nWindow) : "";
  const std::string title = frameTitle(*this);
  SetWindowText(title);
  // A tab has no room for the whole path.
  const QMdiSubWindow* around = subWindowOf(this);
  const QMdiArea* area = around ? around->mdiArea() : nullptr;
  if (auto* tabs = area ? area->findChild<QTabBar*>({}, Qt::FindDirectChildrenOnly) : nullptr) {
    const std::string& path = document->GetPathName();
    const int tab = int(area->subWindowList().indexOf(around));
    tabs->setTabToolTip(tab, QString::fromStdString(path.empty() ? "" : path + number));
    // Otherwise it underlines a letter in place of the sign.
    tabs->setTabText(tab, QString::fromStdString(title).replace('&', "&&"));
  }
}

void CMDIChildWnd::OnMDIActivate(WPARAM activated, LPARAM deactivated) {
  const bool activate = activated.window() == GetSafeHwnd();
  if (CView* view = GetActiveView()) {
    const auto viewOf = [](HWND frame) {
      const auto* child = CWnd::FromHandle<CMDIChildWnd>(frame);
      return child ? child->GetActiveView() : nullptr;
    };
    view->OnActivateView(activate, viewOf(activated.window()), viewOf(deactivated.window()));
  }
  if (CMDIFrameWnd* frame = GetMDIFrame()) frame->OnUpdateFrameTitle(true);
}
