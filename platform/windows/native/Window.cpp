/*
 * Ties widgets to CWnd objects by numbered handles. An event enters at receive, is translated into
 * messages and sent to the window's own handle; a handler that wants Qt's behaviour gets it
 * through runDefault while the message is being handled. News from controls goes up to the owner
 * by tell and notify. end takes the tie apart in a fixed order, and most functions must expect
 * that a handler has already called it.
 */
#include "windows/native/Window.h"

#include <QMouseEvent>
#include <QTimer>

#include "windows/CWinApp.h"
#include "windows/native/ToolTips.h"
#include "windows/native/Translate.h"

namespace native {

namespace {

std::unordered_map<std::uint32_t, Window*>& table() {
  static std::unordered_map<std::uint32_t, Window*> windows;
  return windows;
}

// Counts up before use, so numbers begin at 1 and an old handle is not given to the next window.
std::uint32_t nextNumber = 0;

}  // namespace

Window::Window(QWidget& widget, CWnd* object) : widget_(widget), handle_(++nextNumber) {
  table()[handle_.number()] = this;
  if (object) setObject(*object);
}

Window::~Window() {
  // In Native the widget is the first base and is destroyed after this one, so end can still use
  // it.
  end();
}

void Window::setObject(CWnd& object) {
  if (ownedObject_) {
    object_->m_hWnd = {};
    object_->native_ = nullptr;
    ownedObject_.reset();
  }
  object_ = &object;
  object.attach(*this);
}

CWnd& Window::objectOrNew() {
  if (!object_) {
    ownedObject_ = makeObject();
    object_ = ownedObject_.get();
    object_->attach(*this);
  }
  return *object_;
}

Window* Window::find(HWND handle) {
  const auto found = table().find(handle.number());
  return found == table().end() ? nullptr : found->second;
}

Window* Window::of(const QWidget* widget) {
  return const_cast<Window*>(dynamic_cast<const Window*>(widget));
}

Window* Window::around(const QWidget* widget) {
  for (; widget; widget = widget->parentWidget()) {
    if (Window* window = of(widget); window && !window->hasEnded()) return window;
  }
  return nullptr;
}

Window* Window::owner() const {
  Window* window = around(widget_.parentWidget());
  while (window && window->isGroup) window = around(window->widget_.parentWidget());
  return window;
}

Window* Window::control(const QWidget& within, int id) {
  // A widget without the property has id 0, so 0 cannot be searched for.
  if (id == 0) return nullptr;
  for (QObject* child : within.children()) {
    const auto* widget = qobject_cast<QWidget*>(child);
    if (!widget) continue;
    Window* window = of(widget);
    if (window && window->hasEnded()) continue;
    if (window && window->id() == id) return window;
    // Looks into plain widgets and groups, but not into other windows, whose ids are their own.
    if (window && !window->isGroup) continue;
    if (Window* deeper = control(*widget, id)) return deeper;
  }
  return nullptr;
}

int Window::id() const {
  return widget_.property("controlId").toInt();
}

void Window::tell(int code) {
  if (const Window* to = owner()) SendMessage(to->handle(), WM_COMMAND, {id(), code}, handle_);
}

LRESULT Window::notify(int code, LPARAM record) {
  const Window* to = owner();
  return to ? SendMessage(to->handle(), WM_NOTIFY, {id(), code}, std::move(record)) : LRESULT();
}

bool Window::receive(QEvent& event, const std::function<bool()>& qtHandling) {
  if (!object_ || hasEnded()) return qtHandling();
  if (event.type() == QEvent::ToolTip) {
    return showToolTip(static_cast<QHelpEvent&>(event), widget_, handle_) || qtHandling();
  }
  const auto messages = translate(event, widget_);
  if (messages.empty()) return qtHandling();

  // A handler may delete the widget, and this object with it. Nothing of it may be touched after
  // that, which is why the check comes before received_ is put back.
  const QPointer<QWidget> living(&widget_);
  Received received{&qtHandling};
  // A handler can cause another event for the same window; the inner call then puts back what the
  // outer one was using.
  Received* const outer = received_;
  for (size_t i = 0; i < messages.size() && living && !hasEnded(); ++i) {
    // A key comes as a key and as a character: Qt handles both in one, so it waits for the last.
    received_ = i + 1 == messages.size() ? &received : nullptr;
    SendMessage(handle_, messages[i].message, messages[i].wParam, messages[i].lParam);
  }
  if (!living) return true;
  received_ = outer;

  if (event.type() == QEvent::Close) {
    // What has popped up would keep all input from the dialog that opens now.
    event.setAccepted(hasEnded() || widget_.windowType() == Qt::Popup);
    return true;
  }
  // Nobody asked for Qt's handling: events that only report still get it, the others count as
  // handled and are accepted, so that Qt does not offer them to the parent.
  if (!received.done && !canBeKept(event.type())) return qtHandling();
  if (received.done) return received.answer;
  event.accept();
  return true;
}

bool Window::runDefault() {
  if (!received_ || received_->done) return false;
  // Set before the call, so that a second request from within it does not run Qt's handling again.
  received_->done = true;
  received_->answer = (*received_->qtHandling)();
  return received_->answer;
}

void Window::startTimer(int id, int milliseconds) {
  // One timer for each id: starting it again only sets the new interval.
  auto& timer = timers_[id];
  if (!timer) {
    timer = new QTimer(&widget_);
    QObject::connect(timer, &QTimer::timeout, &widget_,
                     [this, id] { SendMessage(handle_, WM_TIMER, id); });
  }
  timer->start(milliseconds);
}

bool Window::stopTimer(int id) {
  const auto found = timers_.find(id);
  if (found == timers_.end()) return false;
  found->second->stop();
  // Not deleted at once, because a handler may stop the timer from within its own WM_TIMER.
  found->second->deleteLater();
  timers_.erase(found);
  return true;
}

void Window::end() {
  if (hasEnded()) return;
  SendMessage(handle_, WM_DESTROY);
  // The handler of WM_DESTROY may have ended the window itself.
  if (hasEnded()) return;
  // Finds widgets at any depth; those already ended by a window between return at once.
  for (QWidget* child : widget_.findChildren<QWidget*>()) {
    if (Window* window = of(child)) window->end();
  }
  for (auto& [id, timer] : timers_) timer->stop();
  // Sent while the handle is still in the table, after the windows inside have ended.
  SendMessage(handle_, WM_NCDESTROY);
  table().erase(handle_.number());
  handle_ = {};
  letGo();
  CWnd* const object = std::exchange(object_, nullptr);
  if (!object) return;
  object->m_hWnd = {};
  object->native_ = nullptr;
  // Held here so that an owned object lives through PostNcDestroy and goes when this function
  // returns. The links are cut before, as an object may delete itself in that call.
  const auto owned = std::move(ownedObject_);
  object->PostNcDestroy();
}

QWidget* widgetOf(const CWnd* window) {
  return window && window->nativeWindow() ? &window->nativeWindow()->widget() : nullptr;
}

void giveSize(QWidget& window) {
  if (!window.isVisible() && !window.testAttribute(Qt::WA_Resized)) window.adjustSize();
}

}  // namespace native
