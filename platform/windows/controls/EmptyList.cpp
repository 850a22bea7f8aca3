/*
 * Lays a label over the viewport of a scroll area and keeps it as large as that viewport. The
 * first text that isn't empty makes the label; later calls find it again among the direct
 * children, and an empty text hides it.
 */
#include "windows/controls/EmptyList.h"

#include <QAbstractScrollArea>
#include <QLabel>

#include "windows/native/Window.h"

namespace {

/// Fills the list, and leaves the mouse to it.
class Words : public QLabel {
 public:
  explicit Words(QWidget& list) : QLabel(&list) {
    constexpr int margin = 12;
    setMargin(margin);
    setWordWrap(true);
    setAlignment(Qt::AlignCenter);
    setTextFormat(Qt::PlainText);
    setForegroundRole(QPalette::PlaceholderText);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    list.installEventFilter(this);
  }

  bool eventFilter(QObject* list, QEvent* event) override {
    if (event->type() == QEvent::Resize) resize(static_cast<QWidget*>(list)->size());
    // The list still has to handle the event itself.
    return false;
  }
};

}  // namespace

void SetTextOfEmptyList(CWnd& list, const std::string& text) {
  const auto* const area = qobject_cast<QAbstractScrollArea*>(native::widgetOf(&list));
  if (!area) return;
  QWidget& place = *area->viewport();
  auto* words = dynamic_cast<Words*>(place.findChild<QLabel*>({}, Qt::FindDirectChildrenOnly));
  if (!words && text.empty()) return;
  if (!words) words = new Words(place);
  words->setText(native::toQt(text));
  // The event filter sees later changes of size, not the present one.
  words->resize(place.size());
  words->setVisible(!text.empty());
}
