// A button with a corner mark: a click starts its command, holding it down opens something.
#pragma once

#include <QTimer>
#include <QToolButton>
#include <functional>

namespace framework {

class HoldButton : public QToolButton {
 public:
  HoldButton();

  std::function<void()> onHold;

 protected:
  void initStyleOption(QStyleOptionToolButton* option) const override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;

 private:
  QTimer held_;
};

}  // namespace framework
