// A button of the toolbox that stands for several tools: a click starts the one used last, holding
// it down shows them all.
#pragma once

#include <QToolButton>

namespace framework {

class FlyoutButton : public QToolButton {
 public:
  explicit FlyoutButton(const QList<QAction*>& actions);

  QList<QAction*> choices() const;
  /// Shows the tool that is in use, also when it was started by a key.
  void followActiveTool();
};

}  // namespace framework
