// "What's this?": the next click is taken away from whoever would use it.

#include <QApplication>
#include <QKeyEvent>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>
#include <QTextDocument>
#include <QToolBar>
#include <QToolButton>
#include <QWhatsThis>

#include "base/Strings.h"
#include "framework/HelpWindow.h"
#include "framework/native/Actions.h"
#include "names/texts/help.h"
#include "windows/CWinApp.h"
#include "windows/HelpHitTest.h"
#include "windows/native/Window.h"

namespace framework {

namespace {

/// Of the nearest window that knows one.
int topicAt(const QWidget* widget, const QPoint& place) {
  // Goes outwards from window to window, handing each the place in its own pixels, until one
  // answers with a topic other than 0. When none does, the result is 0, which tell takes as no
  // topic.
  for (const native::Window* each = native::Window::around(widget); each;
       each = native::Window::around(each->widget().parentWidget())) {
    const QPoint inside = each->widget().mapFromGlobal(place);
    const LRESULT topic = SendMessage(each->handle(), WM_HELPHITTEST, {}, native::toPixels(inside));
    if (topic != 0) return int(topic);
  }
  return 0;
}

QAction* actionAt(QWidget* widget, const QPoint& place) {
  // One that stands for several commands.
  auto* const button = qobject_cast<QToolButton*>(widget);
  if (button && button->defaultAction()) return button->defaultAction();
  if (auto* menu = qobject_cast<QMenu*>(widget)) return menu->actionAt(menu->mapFromGlobal(place));
  const QToolBar* bar = nullptr;
  for (QWidget* each = widget; each && !bar; each = each->parentWidget()) {
    bar = qobject_cast<QToolBar*>(each);
  }
  if (!bar) return nullptr;
  const QList<QAction*> actions = bar->actions();
  // The click may have hit a part inside an entry, such as a box within a field, so an entry that
  // contains the widget counts too.
  const auto found = std::ranges::find_if(actions, [&](QAction* action) {
    const QWidget* const entry = bar->widgetForAction(action);
    return entry && (entry == widget || entry->isAncestorOf(widget));
  });
  return found == actions.end() ? nullptr : *found;
}

/// What a control of a dialog or a panel says of itself.
QString tipOf(const QWidget* widget) {
  // Stops at the window itself, whose own tip still counts, so that a dialog does not borrow the
  // tip of the window behind it.
  while (widget && widget->toolTip().isEmpty() && !widget->isWindow()) {
    widget = widget->parentWidget();
  }
  return widget ? widget->toolTip() : QString();
}

// Sits as a filter on the application, so it sees events before the widgets they are meant for;
// returning true keeps them from getting there. One question lasts from construction until end(),
// and the object then deletes itself.
class WhatsThis : public QObject {
 public:
  WhatsThis() {
    qApp->installEventFilter(this);
    QGuiApplication::setOverrideCursor(Qt::WhatsThisCursor);
  }
  // Qt stacks override cursors, so this must match the one set in the constructor exactly once.
  ~WhatsThis() override { QGuiApplication::restoreOverrideCursor(); }

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override {
    auto* const widget = qobject_cast<QWidget*>(watched);
    if (!widget || isDone_) return false;
    switch (event->type()) {
      case QEvent::KeyPress:
        // Whichever key it is ends the question and is swallowed; Escape closes open menus as
        // well, since the menu itself does not get to see it.
        if (static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape) Actions::closeMenus();
        end();
        return true;
      case QEvent::MouseButtonPress:
        // Menus open as ever: what is in them can be asked about.
        return !qobject_cast<QMenuBar*>(widget);
      case QEvent::MouseButtonDblClick:
        return true;
      case QEvent::MouseButtonRelease:
        return answer(*widget, *static_cast<QMouseEvent*>(event));
      default:
        return false;
    }
  }

 private:
  bool answer(QWidget& widget, const QMouseEvent& mouse) {
    if (qobject_cast<QMenuBar*>(&widget)) return false;
    const QPoint place = mouse.globalPosition().toPoint();
    const QAction* const action = actionAt(&widget, place);
    // An entry that leads to a submenu, or a separator, has nothing to tell: the release is
    // swallowed and the question stays open for the next click.
    if (action && (action->menu() || action->isSeparator())) return true;
    end();
    // Another button calls the question off without an answer.
    if (mouse.button() != Qt::LeftButton) return true;
    if (const UINT command = action ? Actions::commandOf(*action) : 0) {
      Actions::closeMenus();
      // A command that is not found leaves caption and tip empty, so tell opens the manual with
      // the command's number as the topic.
      const Command* const known = Commands::all().find(command);
      tell(known ? known->caption : std::string(), known ? native::toQt(known->tip) : QString(),
           int(command), place);
    } else {
      tell({}, tipOf(&widget), topicAt(&widget, place), place);
    }
    return true;
  }

  /// Opens the manual where there is nothing shorter to say.
  static void tell(const std::string& caption, const QString& tip, int topic, const QPoint& place) {
    CWinApp& app = *AfxGetApp();
    if (tip.isEmpty()) return app.ShowHelp(topic, 0);
    QString text;
    if (!caption.empty()) text = "<p><b>" + native::toQt(caption).toHtmlEscaped() + "</b></p>";
    // A plain tip is escaped, so that a "<" in it shows as a character instead of starting a tag.
    text += Qt::mightBeRichText(tip) ? tip : "<p>" + tip.toHtmlEscaped() + "</p>";
    if (topic != 0 && app.HasHelp(topic))
      text += "<p><a href=\"more\">" + native::toQt(loadString(texts::helpMore)) + "</a></p>";
    // Lives as long as the words that lead to it may be clicked.
    static QPointer<QWidget> asked;
    // At most one target exists at a time. The QPointer turns null if the widget goes by other
    // means, and deleting null does nothing.
    delete asked;
    asked = new LinkTarget(topic);
    QWhatsThis::showText(place, text, asked);
  }

  /// Qt tells a widget which link was clicked.
  struct LinkTarget : QWidget {
    explicit LinkTarget(int topic) : topic(topic) {}
    bool event(QEvent* event) override {
      if (event->type() != QEvent::WhatsThisClicked) return QWidget::event(event);
      QWhatsThis::hideText();
      AfxGetApp()->ShowHelp(topic, 0);
      return true;
    }
    const int topic;
  };

  void end() {
    // Deletion waits for the event loop, because the filter is still running here. Until then the
    // flag lets events through untouched.
    isDone_ = true;
    deleteLater();
  }

  bool isDone_ = false;
};

}  // namespace
}  // namespace framework

void AskWhatsThis() {
  // Becomes null by itself once the question has been deleted. Asking again while one is open
  // changes nothing, so filters and cursors don't pile up.
  static QPointer<framework::WhatsThis> asking;
  if (!asking) asking = new framework::WhatsThis;
}
