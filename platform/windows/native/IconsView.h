// The view behind CIconsCtrl.
#pragma once

#include <QListView>

#include "windows/controls/CIconsCtrl.h"
#include "windows/native/Control.h"
#include "windows/native/LateMenu.h"
#include "windows/native/Rows.h"

namespace native {

// The program knows the rows by RowId. A selection made through select or kept by refresh is
// silent, while the user's own changes are told.
class IconsView : public Control<QListView, CIconsCtrl> {
 public:
  IconsView(CWnd* object, QWidget* parent);

  Rows& rows() const { return *rows_; }
  void setLook(const IconsLook& look);
  void refresh();
  void refreshCells();
  std::vector<RowId> selected() const;
  void select(const std::vector<RowId>& chosen);
  void setDraggable(bool on);
  void showSpot(RowId row);

 protected:
  void letGo() override { rows_->letGo(); }
  void startDrag(Qt::DropActions actions) override;
  void paintEvent(QPaintEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void currentChanged(const QModelIndex& now, const QModelIndex& before) override;
  void selectionChanged(const QItemSelection& now, const QItemSelection& before) override;

 private:
  class CellDelegate;

  void tellOfCurrent(NotificationWith<NMROWS> code);

  Rows* const rows_;
  IconsLook look_;
  // True while select or refresh works. Both put back the value they found, so that select within
  // refresh does not end the silence early.
  bool isQuiet_ = false;
  // The row that paintEvent frames; topRow stands for none.
  RowId spot_ = topRow;
  LateMenu menu_;
};

}  // namespace native
