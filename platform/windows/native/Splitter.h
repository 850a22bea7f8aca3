// The widget behind CSplitterCtrl.
#pragma once

#include <QSplitter>

#include "windows/controls/CSplitterCtrl.h"
#include "windows/native/Control.h"

namespace native {

class Splitter : public Control<QSplitter, CSplitterCtrl> {
 public:
  Splitter(CWnd* object, QWidget* parent);

  void setShare(int share);
  int share() const { return share_; }

 protected:
  void resizeEvent(QResizeEvent* event) override;

 private:
  /// Of both parts, and the border.
  int room() const { return orientation() == Qt::Vertical ? height() : width(); }

  int share_ = 50;
};

}  // namespace native
