#include "framework/HelpWindow.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextBrowser>

#include "windows/CWinApp.h"
#include "windows/native/Window.h"
#include "windows/native/WindowInUse.h"

namespace {

constexpr QSize usualSize(640, 720);

std::map<std::string, std::function<std::string()>>& writtenPages() {
  static std::map<std::string, std::function<std::string()>> pages;
  return pages;
}

class HelpWindow : public QTextBrowser {
 public:
  HelpWindow() {
    setProperty(native::hasOwnKeys, true);
    setOpenExternalLinks(true);
    document()->setDocumentMargin(16);
    resize(usualSize);
    connect(this, &QTextBrowser::sourceChanged, this, &HelpWindow::showTitle);
  }

  void scrollTo(const QString& heading) {
    for (QTextBlock each = document()->begin(); each.isValid(); each = each.next()) {
      if (each.blockFormat().headingLevel() == 0 || each.text() != heading) continue;
      const double top = document()->documentLayout()->blockBoundingRect(each).top();
      return verticalScrollBar()->setValue(int(top));
    }
  }

 protected:
  void keyPressEvent(QKeyEvent* event) override {
    if (event->key() == Qt::Key_Escape || event->matches(QKeySequence::Close)) {
      close();
    } else {
      QTextBrowser::keyPressEvent(event);
    }
  }

  QVariant loadResource(int type, const QUrl& name) override {
    const auto page = writtenPages().find(name.fileName().toStdString());
    if (page == writtenPages().end()) return QTextBrowser::loadResource(type, name);
    return QByteArray::fromStdString(page->second());
  }

 private:
  void showTitle() { setWindowTitle(document()->begin().text()); }
};

}  // namespace

void addHelpPage(const std::string& name, std::function<std::string()> write) {
  writtenPages().insert_or_assign(name, std::move(write));
}

bool ShowHelpPage(const std::filesystem::path& page, const std::string& heading) {
  std::error_code none;
  const bool isWritten = writtenPages().contains(page.filename().string());
  if (!isWritten && !std::filesystem::is_regular_file(page, none)) return false;
  static QPointer<HelpWindow> window;
  if (!window) window = new HelpWindow;
  // A dialog that waits for its end lets nobody work but its own windows.
  QWidget* owner = native::windowInUse();
  if (!owner) owner = native::widgetOf(AfxGetMainWnd());
  if (window->parentWidget() != owner) window->setParent(owner, Qt::Window);
  window->setSource(QUrl::fromLocalFile(QString::fromStdString(page.string())));
  window->show();
  window->raise();
  window->activateWindow();
  window->scrollTo(QString::fromStdString(heading));
  return true;
}
