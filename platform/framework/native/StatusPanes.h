// The displays of the status bar. They change with every move of the pointer, so they are painted
// as one widget: no text makes a layout work, or the window wider.
#pragma once

#include <QIcon>
#include <QWidget>

#include "framework/Fields.h"

namespace framework {

class StatusPanes : public QWidget {
 public:
  explicit StatusPanes(CWnd& frame);

  /// Of panes at the left the last ones are cut off first. Before that those at the right keep
  /// their pictures alone.
  void add(UINT command, Display display, bool isAtRight);
  /// Asks each display what it shows now.
  void refresh();
  /// What the command under the pointer does. It stands in for the faint text at the left, until an
  /// empty one comes.
  void showTip(const QString& tip);

 protected:
  bool event(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;

 private:
  struct Pane {
    UINT command;
    Display display;
    bool isAtRight;
    Choice shown{};
    std::optional<double> progress{};
    QString text{};
    QIcon icon{};
    int wantedWidth = 0;
    QRect place{};
  };

  int widthOf(const Pane& pane) const;
  int widthAtRight(const Pane& pane) const;
  void arrange();
  void paint(QPainter& painter, const Pane& pane) const;
  const Pane* paneAt(QPoint point) const;
  /// The command that a click there starts; 0 when there is none, or it is disabled.
  UINT commandAt(QPoint point) const;

  CWnd& frame_;
  std::vector<Pane> panes_;
  bool isNarrow_ = false;
  std::string tip_;
};

}  // namespace framework
