#include "windows/PressedKeys.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWindow>
#include <deque>

#include "windows/CWnd.h"
#include "windows/native/Translate.h"

// What the desktop itself would call: events from there go the whole way.
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow* window, QEvent::Type type, int key,
                                    Qt::KeyboardModifiers mods, const QString& text = QString(),
                                    bool autorep = false, ushort count = 1);

namespace {

/// The key of Qt that has a code; 0 for one that no keyboard here has.
int qtKeyOf(int code) {
  for (int key = Qt::Key_Escape; key <= Qt::Key_F24; ++key) {
    if (native::keyCode(QKeyEvent(QEvent::KeyPress, key, {})) == code) return key;
  }
  return 0;
}

void press(const PressedKey& pressed) {
  QWindow* const window = QGuiApplication::focusWindow();
  if (!window) return;
  const QString text = QString::fromStdString(pressed.text);
  const bool isCapital = text != text.toLower();
  Qt::KeyboardModifiers held;
  held.setFlag(Qt::ShiftModifier, pressed.hasShift || isCapital);
  held.setFlag(Qt::ControlModifier, pressed.hasControl);
  held.setFlag(Qt::AltModifier, pressed.hasAlt);
  int key = text.isEmpty() ? qtKeyOf(pressed.code) : text.toUpper().toUcs4().front();
  if (key == Qt::Key_Tab && pressed.hasShift) key = Qt::Key_Backtab;
  if (key == 0) return;
  const QString writes = pressed.hasControl || pressed.hasAlt ? QString()
                         : pressed.hasShift                   ? text.toUpper()
                                                              : text;
  const QPointer<QWindow> stillThere = window;
  qt_handleKeyEvent(window, QEvent::KeyPress, key, held, writes);
  if (stillThere) qt_handleKeyEvent(window, QEvent::KeyRelease, key, held, writes);
}

/// Timers wait as the user's input does, but nothing throws them away.
class Fingers : public QObject {
 public:
  std::deque<PressedKey> keys;
  /// The one that was brought to the front last.
  QPointer<QWidget> raised;

  void wake() {
    constexpr int pause = 5;  // milliseconds
    if (timer_ == 0 && !keys.empty()) timer_ = startTimer(pause);
  }

 protected:
  void timerEvent(QTimerEvent*) override {
    if (isFocusToCome() && ++pauses_ < mostPauses) return;
    pauses_ = 0;
    killTimer(std::exchange(timer_, 0));
    const PressedKey next = keys.front();
    keys.pop_front();
    if (keys.empty()) raised = nullptr;
    // A dialog that opens by this key gets those behind it.
    wake();
    press(next);
    PostMessage({}, 0);  // for a loop that waits for them
  }

 private:
  /// The desktop takes its time to give it to a dialog that has just opened.
  bool isFocusToCome() const {
    const QWidget* const dialog = QApplication::activeModalWidget();
    const QWidget* const wanted = dialog ? dialog : raised.data();
    return wanted && wanted->isVisible() && !wanted->isActiveWindow();
  }

  static constexpr int mostPauses = 400;
  int timer_ = 0;
  int pauses_ = 0;
};

Fingers& fingers() {
  static Fingers& all = *new Fingers;
  return all;
}

}  // namespace

bool pressKeys(const std::vector<PressedKey>& keys) {
  if (!QGuiApplication::focusWindow() && !fingers().raised) return false;
  fingers().keys.insert(fingers().keys.end(), keys.begin(), keys.end());
  fingers().wake();
  return true;
}

bool areKeysToCome() {
  return !fingers().keys.empty();
}

bool raiseWindow(std::string_view title) {
  const QString wanted = QString::fromUtf8(title.data(), qsizetype(title.size()));
  for (const bool isWhole : {true, false}) {
    for (QWidget* const window : QApplication::topLevelWidgets()) {
      const QString name = window->windowTitle();
      const bool isMeant = name.startsWith(wanted, Qt::CaseInsensitive) &&
                           (!isWhole || name.size() == wanted.size());
      if (!isMeant || wanted.isEmpty() || !window->isVisible()) continue;
      window->raise();
      window->activateWindow();
      fingers().raised = window;
      return true;
    }
  }
  return false;
}
