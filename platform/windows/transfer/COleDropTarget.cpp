#include "windows/transfer/COleDropTarget.h"

#include <QAbstractItemView>
#include <QDropEvent>
#include <QScrollBar>
#include <QTimer>

#include "windows/native/MimeData.h"
#include "windows/native/Translate.h"
#include "windows/native/Window.h"
#include "windows/transfer/DragScroll.h"

/// Hears the drags over one window.
class COleDropTarget::Listener : public QObject {
 public:
  Listener(COleDropTarget& target, CWnd& window) : target_(target), window_(window.GetSafeHwnd()) {
    widget_ = native::widgetOf(&window);
    // What can be scrolled gets its drags through the part that shows something.
    if (auto* area = qobject_cast<QAbstractScrollArea*>(widget_.data())) widget_ = area->viewport();
    widget_->setAcceptDrops(true);
    widget_->installEventFilter(this);
    connect(&scrolling_, &QTimer::timeout, this, [this] {
      scrolling_.setInterval(scrollInterval);
      SendMessage(window_, WM_DRAGSCROLL, {}, pointer_);
      scrollList();
    });
  }
  ~Listener() override {
    if (widget_) widget_->setAcceptDrops(false);
  }

  bool eventFilter(QObject*, QEvent* event) override {
    CWnd* const window = CWnd::FromHandle(window_);
    if (!window) return false;
    const auto* drag = dynamic_cast<const QDropEvent*>(event);
    if (drag && !target_.takes(dataOf(*drag))) return false;
    switch (event->type()) {
      case QEvent::DragEnter:
        scrolling_.start(scrollDelay);
        answer(static_cast<QDragMoveEvent&>(*event), *window, &COleDropTarget::OnDragEnter);
        // Refused now, Qt would not ask again while the pointer stays in the window.
        event->accept();
        return true;
      case QEvent::DragMove:
        answer(static_cast<QDragMoveEvent&>(*event), *window, &COleDropTarget::OnDragOver);
        return true;
      case QEvent::DragLeave:
        scrolling_.stop();
        target_.OnDragLeave(*window);
        return true;
      case QEvent::Drop:
        scrolling_.stop();
        drop(static_cast<QDropEvent&>(*event), *window);
        return true;
      default:
        return false;
    }
  }

 private:
  /// In milliseconds: a drag that only passes the edge on its way in scrolls nothing.
  static constexpr int scrollDelay = 400;
  static constexpr int scrollInterval = 50;

  /// Lists and trees do it by themselves, near their upper and lower edges.
  void scrollList() const {
    auto* const list =
        widget_ ? qobject_cast<QAbstractItemView*>(widget_->parentWidget()) : nullptr;
    if (!list) return;
    constexpr int margin = 20;
    const int y = pointer_.y - widget_->y();
    const int steps = y < margin ? -1 : y >= widget_->height() - margin ? 1 : 0;
    QScrollBar& bar = *list->verticalScrollBar();
    bar.setValue(bar.value() + steps * bar.singleStep());
  }

  using Ask = unsigned (COleDropTarget::*)(CWnd&, const COleDataObject&, UINT, PixelPoint);

  static COleDataObject dataOf(const QDropEvent& event) {
    return COleDataObject(
        std::make_shared<native::OfferedData>(native::OfferedData{event.mimeData()}));
  }

  /// What shows something may lie below a header.
  PixelPoint placeOf(const QDropEvent& event, CWnd& window) const {
    return native::toPixels(widget_->mapTo(native::widgetOf(&window), event.position().toPoint()));
  }

  void answer(QDragMoveEvent& event, CWnd& window, Ask ask) {
    pointer_ = placeOf(event, window);
    effect_ = (target_.*ask)(window, dataOf(event),
                             native::heldKeys(event.buttons(), event.modifiers()), pointer_);
    event.setDropAction(native::toAction(effect_));
    event.setAccepted(effect_ != DROPEFFECT_NONE);
  }

  void drop(QDropEvent& event, CWnd& window) {
    // Qt proposes what the keys say, whatever was answered: what is only copied would be removed
    // where it came from.
    event.setDropAction(native::toAction(effect_));
    const unsigned allowed = native::toEffects(event.possibleActions());
    const unsigned done =
        target_.OnDropEx(window, dataOf(event), effect_, allowed, placeOf(event, window));
    event.setDropAction(native::toAction(done));
    event.setAccepted(done != DROPEFFECT_NONE);
  }

  COleDropTarget& target_;
  HWND window_;
  QPointer<QWidget> widget_;
  QTimer scrolling_;
  PixelPoint pointer_;
  unsigned effect_ = DROPEFFECT_NONE;
};

COleDropTarget::COleDropTarget() = default;
COleDropTarget::~COleDropTarget() = default;

void COleDropTarget::Register(CWnd& window) {
  if (window) listener_ = std::make_unique<Listener>(*this, window);
}
