#include "framework/HelpWindow.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QPointer>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextBrowser>

#include "windows/CWinApp.h"
#include "windows/native/Window.h"

namespace {

constexpr QSize usualSize(640, 720);

class HelpWindow : public QTextBrowser {
 public:
  HelpWindow() {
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

 private:
  void showTitle() { setWindowTitle(document()->begin().text()); }
};

}  // namespace

bool ShowHelpPage(const std::filesystem::path& page, const std::string& heading) {
  std::error_code none;
  if (!std::filesystem::is_regular_file(page, none)) return false;
  static QPointer<HelpWindow> window;
  if (!window) window = new HelpWindow;
  // A dialog that waits for its end lets nobody work but its own windows.
  QWidget* owner = QApplication::activeModalWidget();
  if (!owner) owner = native::widgetOf(AfxGetMainWnd());
  if (window->parentWidget() != owner) window->setParent(owner, Qt::Window);
  window->setSource(QUrl::fromLocalFile(QString::fromStdString(page.string())));
  window->show();
  window->raise();
  window->activateWindow();
  window->scrollTo(QString::fromStdString(heading));
  return true;
}
