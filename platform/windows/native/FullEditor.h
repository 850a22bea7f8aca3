// A wider field that opens over a numeric box, for sums that have no room there. Enter, or a click
// elsewhere, gives the box what was typed; Escape does not.
#pragma once

#include <QFrame>

class QLineEdit;

namespace native {

class NumericBox;

class FullEditor : public QFrame {
 public:
  static void open(NumericBox& box);

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void closeEvent(QCloseEvent* event) override;

 private:
  explicit FullEditor(NumericBox& box);

  NumericBox& box_;
  QLineEdit* field_;
  bool isTaken_ = true;
};

}  // namespace native
