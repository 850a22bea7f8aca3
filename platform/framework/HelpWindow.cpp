/*
 * Shows the Markdown pages of the manual in one window, which is made at the first request and
 * used again. ShowHelpPage finds an owner for it, places it and opens the page. The browser then
 * asks Pages::loadResource for the text, which comes from a function registered with addHelpPage,
 * from a search made at that moment, or from a file. Search words travel in the query of an
 * address, so a list of results is opened like a page and can be reached again with back and
 * forward.
 */
#include "framework/HelpWindow.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QTextBlock>
#include <QToolBar>
#include <QUrlQuery>
#include <QVBoxLayout>

#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "framework/Manual.h"
#include "names/texts/help.h"
#include "windows/CWinApp.h"
#include "windows/native/Dialog.h"
#include "windows/native/Hypertext.h"
#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"
#include "windows/native/WindowInUse.h"

namespace {

constexpr QSize usualSize(480, 720);
/// Below the title, the menus and the bars of the main window.
constexpr int usualTop = 130;
constexpr int iconSize = 16;
constexpr auto foundPage = "found.md";

// Made at the first call, so pages can be registered at any time, even while other static objects
// are being set up.
std::map<std::string, std::function<std::string()>>& writtenPages() {
  static std::map<std::string, std::function<std::string()>> pages;
  return pages;
}

QString textOf(TextId id) {
  return native::toQt(loadString(id));
}

/// A list of what a search has found, each with the way to it.
std::string listFound(const std::string& words) {
  std::string page = "# " + filled(loadString(texts::helpFound), {words}) + "\n\n";
  const auto found = manual::search(words);
  // The angle brackets allow spaces in the address, which headings often have.
  for (const manual::Section* each : found)
    page += "- [" + each->heading + "](<" + each->page + "#" + each->heading + ">)\n";
  bool isFound = !found.empty();
  for (const auto& [name, write] : writtenPages()) {
    const std::string written = write();
    const auto names = manual::namesIn(written, words);
    if (names.empty()) continue;
    isFound = true;
    // The first line of the page becomes a heading one level lower: "# Objects" turns into "##
    // Objects", below the title of the list.
    page += "\n#" + written.substr(0, written.find('\n')) + "\n\n";
    for (const std::string& each : names) page += "- [" + each + "](<" + name + "#" + each + ">)\n";
  }
  return isFound ? page : page + loadString(texts::helpNothingFound);
}

class Pages : public native::Hypertext {
 public:
  Pages() { setOpenExternalLinks(true); }

 protected:
  // Only the file name decides, whatever folder the address names, so a link from any page reaches
  // a written one. A written page goes before a file of the same name.
  QVariant loadResource(int type, const QUrl& name) override {
    if (name.fileName() == foundPage)
      return QByteArray::fromStdString(listFound(name.query(QUrl::FullyDecoded).toStdString()));
    const auto page = writtenPages().find(name.fileName().toStdString());
    if (page == writtenPages().end()) return Hypertext::loadResource(type, name);
    return QByteArray::fromStdString(page->second());
  }
};

class HelpWindow : public QWidget {
 public:
  HelpWindow() {
    setProperty(native::hasOwnKeys, true);
    auto* const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(0);
    auto* const bar = new QToolBar;
    bar->setIconSize({iconSize, iconSize});
    column->addWidget(bar);
    column->addWidget(&pages_);
    const auto add = [&](const char* icon, TextId text, auto what) {
      QAction* const action = bar->addAction(native::themeIcon(icon), textOf(text));
      connect(action, &QAction::triggered, &pages_, what);
      return action;
    };
    add("go-home", texts::helpContents, &QTextBrowser::home);
    QAction* const back = add("go-previous", texts::helpBack, &QTextBrowser::backward);
    QAction* const forward = add("go-next", texts::helpForward, &QTextBrowser::forward);
    connect(&pages_, &QTextBrowser::backwardAvailable, back, &QAction::setEnabled);
    connect(&pages_, &QTextBrowser::forwardAvailable, forward, &QAction::setEnabled);
    back->setEnabled(false);
    forward->setEnabled(false);
    words_.setPlaceholderText(textOf(texts::helpSearch));
    words_.setClearButtonEnabled(true);
    bar->addWidget(&words_);
    connect(&words_, &QLineEdit::returnPressed, this, [this] { search(); });
    // The first block of a page is its heading, which serves as the title of the window.
    connect(&pages_, &QTextBrowser::sourceChanged, this,
            [this] { setWindowTitle(pages_.document()->begin().text()); });
    // Only a page that is laid out knows where its headings lie.
    connect(
        &pages_, &QTextBrowser::sourceChanged, this, [this] { scrollToAnchor(); },
        Qt::QueuedConnection);
    resize(usualSize);
    // The first page is where home leads.
    open(folders::program() / "manual" / "index.md", {});
  }

  void open(const std::filesystem::path& page, const std::string& heading) {
    QUrl address = QUrl::fromLocalFile(QString::fromStdString(page.string()));
    if (!heading.empty()) address.setFragment(QString::fromStdString(heading));
    // The address includes the heading. Another heading on the same page therefore goes through
    // setSource, and the queued connection scrolls to it; the very same address is only scrolled
    // to again.
    if (address != pages_.source()) return pages_.setSource(address);
    scrollToAnchor();
  }

 protected:
  void keyPressEvent(QKeyEvent* event) override {
    if (event->key() == Qt::Key_Escape || event->matches(QKeySequence::Close)) {
      // This only hides the window, since it is not set to be deleted on closing. ShowHelpPage
      // brings it back with its history.
      close();
    } else if (event->matches(QKeySequence::Find)) {
      words_.setFocus();
    } else {
      QWidget::keyPressEvent(event);
    }
  }

 private:
  void scrollToAnchor() { pages_.scrollToHeading(pages_.source().fragment(QUrl::FullyDecoded)); }

  void search() {
    if (words_.text().trimmed().isEmpty()) return;
    // No such file needs to exist: loadResource recognises the name and makes the list.
    QUrl address = QUrl::fromLocalFile(
        QString::fromStdString((folders::program() / "manual" / foundPage).string()));
    // Decoded mode takes the words literally, so that a percent sign among them is not read as the
    // start of an escape.
    address.setQuery(words_.text().trimmed(), QUrl::DecodedMode);
    pages_.setSource(address, QTextDocument::MarkdownResource);
    pages_.setFocus();
  }

  Pages pages_;
  QLineEdit words_;
};

/// At the right edge of the main window it leaves the drawing and the tools in sight. A dialog that
/// it tells of stays in sight as well as the screen allows.
void placeBeside(QWidget& help, const QWidget& owner) {
  // The size of a widget leaves out its title bar, so room for that is kept free at the bottom.
  const QRect screen = owner.screen()->availableGeometry().adjusted(0, 0, 0, -native::titleHeight);
  // The clamps below rely on this: a window larger than the screen would make their upper bound
  // smaller than the lower one.
  help.resize(help.size().boundedTo(screen.size()));
  const QRect around = owner.frameGeometry();
  QPoint place(around.right() - help.width(), around.top() + usualTop);
  if (&owner != native::widgetOf(AfxGetMainWnd())) {
    // On a screen from 0 to 1919, a dialog from 300 to 899 has 1020 pixels on its right and 300 on
    // its left, so help opens at 900. For a dialog from 1000 to 1799 the left side wins, and help
    // 480 wide opens at 520.
    const bool hasMoreRoomRight = screen.right() - around.right() > around.left() - screen.left();
    place = {hasMoreRoomRight ? around.right() + 1 : around.left() - help.width(), around.top()};
  }
  help.move(std::clamp(place.x(), screen.left(), screen.right() + 1 - help.width()),
            std::clamp(place.y(), screen.top(), screen.bottom() + 1 - help.height()));
}

}  // namespace

void addHelpPage(const std::string& name, std::function<std::string()> write) {
  writtenPages().insert_or_assign(name, std::move(write));
}

bool ShowHelpPage(const std::filesystem::path& page, const std::string& heading) {
  std::error_code none;
  const bool isWritten = writtenPages().contains(page.filename().string());
  // With an error code the check does not throw; a path that cannot be examined counts as no page.
  if (!isWritten && !std::filesystem::is_regular_file(page, none)) return false;
  // As a child of its owner the window is destroyed along with it. The pointer then becomes null,
  // and the next request makes a new window.
  static QPointer<HelpWindow> window;
  const bool isNew = !window;
  if (isNew) window = new HelpWindow;
  // A dialog that waits for its end lets nobody work but its own windows.
  QWidget* owner = native::windowInUse();
  if (!owner) owner = native::widgetOf(AfxGetMainWnd());
  // A program may consist of one dialog.
  if (!owner && !window->isActiveWindow()) owner = QApplication::activeWindow();
  const bool isOfAnother = window->parentWidget() != owner;
  // Only such a window stays above the drawing that people make by it.
  if (isOfAnother) window->setParent(owner, Qt::Dialog);
  // With the same owner the window stays where the user has put it. It is moved only when it is
  // new or would cover a dialog that it has just been given to.
  const bool hidesOwner = isOfAnother && owner && owner != native::widgetOf(AfxGetMainWnd()) &&
                          window->frameGeometry().intersects(owner->frameGeometry());
  if (owner && (isNew || hidesOwner)) placeBeside(*window, *owner);
  window->open(page, heading);
  // Needed even if the window was visible before, because Qt hides a widget that gets a new
  // parent.
  window->show();
  window->raise();
  window->activateWindow();
  return true;
}
