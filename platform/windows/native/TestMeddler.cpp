/*
 * Draws a widget and an act from the seeded generator and carries the act out through the input
 * functions, so that a seed gives the same walk as long as the program behaves the same. Any act
 * may close the window, so meddle() and typeSomethingOdd() keep its handle and look the object up
 * again before they go on. An open list or message has to be dealt with by answerList() or
 * answerMessage() before the next meddle(), which needs a window that has its widget.
 */
#include "windows/native/TestMeddler.h"

#include <QAbstractScrollArea>
#include <QApplication>
#include <QLabel>
#include <QMenu>
#include <QMessageBox>
#include <QPushButton>
#include <QScrollArea>
#include <cstdio>
#include <cstdlib>

#include "windows/Keys.h"
#include "windows/native/TestDialogs.h"
#include "windows/native/TestInput.h"
#include "windows/native/Window.h"

namespace test_input {

namespace {

// Edges of what a field can read: nothing at all, signs, a decimal comma, a number beyond 64 bits,
// 2147483648 as one more than an int holds, a fraction, format signs, bytes beyond ASCII and 300
// letters in a row.
const std::string oddTexts[] = {"",
                                "x",
                                "0",
                                "-1",
                                "7",
                                "2,5",
                                "100",
                                "-99999999999999999999",
                                "2147483648",
                                "1e308",
                                "0.0000001",
                                "1/0",
                                "%s%n",
                                "\xC3\x84 \xE8\xAF\xAD",
                                std::string(300, 'W')};

/// Who chooses the seeds of a walk looks for a crash, and wants to know what led to it.
void tell(const std::string& act) {
  if (!std::getenv("SEEDS")) return;
  std::printf("%s\n", act.c_str());
  // Written out at once, so that the last act can be read even if it brings the program down.
  std::fflush(stdout);
}

/// Such buttons end the dialog, or open the manual.
bool leaves(const QWidget& widget) {
  constexpr int ids[] = {IDOK, IDCANCEL, IDCLOSE, IDHELP, IDYES, IDNO};
  // Where the property is missing, toInt() gives 0, which is none of these ids.
  return qobject_cast<const QPushButton*>(&widget) &&
         std::ranges::count(ids, widget.property("controlId").toInt()) > 0;
}

/// What can be clicked, but not what that consists of.
QList<QWidget*> targetsIn(const QWidget& window) {
  QList<QWidget*> targets;
  for (QWidget* each : window.findChildren<QWidget*>()) {
    // A bare QWidget mostly just holds others. Directly within a scroll area it is kept, since it
    // may be the viewport that takes the clicks.
    const bool isPlain = each->metaObject() == &QWidget::staticMetaObject &&
                         !qobject_cast<QAbstractScrollArea*>(each->parentWidget());
    const QObjectList& parts = each->children();
    // A widget with visible parts gives way to them: of a spin box the field inside is taken.
    // Menus and dialogs that hang below it are windows and do not count as parts.
    const bool isWhole = std::ranges::none_of(parts, [](const QObject* part) {
      const auto* const widget = qobject_cast<const QWidget*>(part);
      return widget && !widget->isWindow() && widget->isVisible();
    });
    // Dialogs can be children of this window too, and their widgets are left out here.
    if (each->window() == window.window() && each->isVisible() && each->isEnabled() && isWhole &&
        !isPlain && !qobject_cast<QLabel*>(each) && !leaves(*each)) {
      targets.append(each);
    }
  }
  return targets;
}

std::string nameOf(const QWidget& widget) {
  const QWidget* named = &widget;
  while (named->objectName().isEmpty() && named->parentWidget()) named = named->parentWidget();
  // The class is the widget's own, the name that of the nearest one with a name: a nameless button
  // in a panel called tools gives "QPushButton tools".
  return widget.metaObject()->className() + (' ' + named->objectName().toStdString());
}

void bringIntoSight(QWidget& widget) {
  // Scroll areas may lie within each other, so each one on the way up has to scroll.
  for (QWidget* each = widget.parentWidget(); each; each = each->parentWidget()) {
    if (auto* const area = qobject_cast<QScrollArea*>(each)) area->ensureWidgetVisible(&widget);
  }
}

}  // namespace

std::optional<PixelPoint> Meddler::somewhereIn(const QWidget& widget, const CWnd& window) {
  const QRect seen = widget.visibleRegion().boundingRect();
  // Must come before upTo(): a width of 0 would make its limit wrap round and its divisor 0.
  if (seen.isEmpty()) return std::nullopt;
  // upTo() includes its limit, so a width of 10 gives steps from 0 to 9.
  const int x = seen.left() + int(upTo(seen.width() - 1));
  const int y = seen.top() + int(upTo(seen.height() - 1));
  return native::toPixels(
      native::widgetOf(&window)->mapFromGlobal(widget.mapToGlobal(QPoint(x, y))));
}

void Meddler::meddle(CWnd& window) {
  const HWND handle = window.GetSafeHwnd();
  QList<QWidget*> targets = targetsIn(*native::widgetOf(&window));
  QList<QWidget*> buttons;
  // One time in four only the push buttons are left to choose from, if there are any.
  std::ranges::copy_if(targets, std::back_inserter(buttons),
                       [](const QWidget* each) { return qobject_cast<const QPushButton*>(each); });
  // They lead on, and are few among all the rest.
  if (!buttons.isEmpty() && upTo(3) == 0) targets = buttons;
  if (targets.isEmpty()) return;
  QWidget& target = *oneOf(targets);
  bringIntoSight(target);
  const auto from = somewhereIn(target, window), to = somewhereIn(target, window);
  if (!from || !to) return;

  // Each entry has the same chance, so repeating sets the weights: six clicks in ten, two drags,
  // one double click and one right click.
  constexpr const char* ways[] = {"double click", "right click", "drag",  "drag",  "click",
                                  "click",        "click",       "click", "click", "click"};
  const std::string way = oneOf(ways);
  tell(way + " on " + nameOf(target) + " in \"" + window.GetWindowText() + '"');
  if (way == "drag") {
    press(window, *from);
    if (CWnd* const still = CWnd::FromHandle(handle)) move(*still, *to);
    if (CWnd* const still = CWnd::FromHandle(handle)) release(*still, *to);
  } else if (way == "double click") {
    doubleClick(window, *from);
  } else {
    click(window, *from, way == "click" ? Button::left : Button::right);
  }

  CWnd* const still = CWnd::FromHandle(handle);
  const QWidget* const focus = QApplication::focusWidget();
  // The act may have opened another window that now has the focus, and the text would land there.
  // Of the widgets here, those that take text are known by accepting input methods.
  const bool isStillHere = still && focus && focus->window() == native::widgetOf(still)->window();
  if (isStillHere && !isListOpen() && focus->testAttribute(Qt::WA_InputMethodEnabled)) {
    typeSomethingOdd(*still);
  }
}

void Meddler::typeSomethingOdd(CWnd& window) {
  const HWND handle = window.GetSafeHwnd();
  const std::string& text = oneOf(oddTexts);
  tell("type \"" + text + "\" into " + nameOf(*QApplication::focusWidget()));
  // Selects the old text, so that the new one replaces it. Typing an empty text would change
  // nothing, hence Delete.
  key(window, 'A', {.control = true});
  text.empty() ? key(window, VK_DELETE) : type(window, text);
  CWnd* const still = CWnd::FromHandle(handle);
  // Two times in three Tab leaves the field, otherwise the text stays there unfinished.
  if (still && upTo(2) != 0) key(*still, VK_TAB);
}

bool Meddler::agree(CWnd& dialog) {
  for (QPushButton* each : native::widgetOf(&dialog)->findChildren<QPushButton*>()) {
    const int id = each->property("controlId").toInt();
    // The first visible button with one of these ids decides, even if others follow.
    if ((id != IDOK && id != IDYES && id != IDCLOSE) || !each->isVisible()) continue;
    if (!each->isEnabled()) return false;
    tell(each->text().toStdString() + " in \"" + dialog.GetWindowText() + '"');
    each->click();
    return true;
  }
  // Without such a button Enter is left to try; false if no modal dialog is open.
  return keyInDialog(VK_RETURN);
}

CWnd* Meddler::otherWindow() {
  for (const QWidget* each : QApplication::topLevelWidgets()) {
    const native::Window* const window = native::Window::of(each);
    if (window && each->isVisible() && window->object() && window->object() != AfxGetMainWnd())
      return window->object();
  }
  return nullptr;
}

bool Meddler::isListOpen() {
  return QApplication::activePopupWidget();
}

void Meddler::answerList() {
  // To be called only while isListOpen() is true, for the popup is taken as given.
  const QWidget& list = *QApplication::activePopupWidget();
  // Nothing reaches a window that waits for a dialog.
  CWnd* const dialog = openDialog();
  CWnd& window = dialog ? *dialog : *AfxGetMainWnd();
  const auto place = somewhereIn(list, window);
  // One time in six the list is closed without a choice, and also when nothing of it can be seen.
  const bool isLeft = !place || upTo(5) == 0;
  tell((isLeft ? "leave " : "choose in ") + nameOf(list));
  if (isLeft) return key(window, VK_ESCAPE);
  // The mouse arrives before it clicks, so the list can mark the line below it first.
  move(window, *place);
  click(window, *place);
}

void Meddler::answerMessage() {
  const auto* const box = qobject_cast<const QMessageBox*>(QApplication::activeModalWidget());
  if (!box) return;
  // Drawn from the buttons the box has, so there is no id to look for.
  QAbstractButton* const button = oneOf(box->buttons());
  tell('"' + box->text().toStdString() + "\": " + button->text().toStdString());
  button->click();
}

}  // namespace test_input
