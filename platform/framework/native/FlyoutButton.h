// A button that stands for several commands: a click starts the one used last. Holding it down, its
// corner mark, the right button or the arrow key that points into the drawing show them all.
#pragma once

#include <QMenu>

#include "framework/native/HoldButton.h"

namespace framework {

class FlyoutButton : public HoldButton {
 public:
  explicit FlyoutButton(const QList<QAction*>& actions);

  QList<QAction*> choices() const { return menu_.actions(); }
  /// As if the user had chosen it last, if it is among the choices.
  void prefer(QAction& choice);
  /// Shows the tool that is in use, also when it was started by a key; and never one that cannot
  /// be used while another can.
  void followActiveTool();

 protected:
  void mousePressEvent(QMouseEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;

 private:
  bool standsUpright() const;
  void open();
  void stand(QAction* action);

  QMenu menu_{this};
  /// The user's choice, which comes back as soon as it can be used again.
  QAction* last_ = nullptr;
};

}  // namespace framework
