// The table behind WCtrlContainerList.
#pragma once

#include <QTableWidget>

#include "windows/controls/WCtrlContainerList.h"
#include "windows/native/Control.h"

namespace native {

class Grid : public Control<QTableWidget, WCtrlContainerList> {
 public:
  Grid(CWnd* object, QWidget* parent);

  void addColumns(const std::vector<GridColumn>& columns);
  void setCell(int column, int row, const GridCell& cell);
  void endEdit();
  /// Whether letters begin to edit a cell.
  bool takesLetters() const;

  /// Runs a change of which the dialog hears nothing.
  template <class Change>
  void quietly(Change change) {
    const bool outer = std::exchange(quiet_, true);
    change();
    quiet_ = outer;
  }

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;

 private:
  class CellDelegate;

  void tellOf(NotificationWith<NMGRID> code, int column, int row);

  std::vector<GridColumn> columns_;
  bool quiet_ = false;
};

}  // namespace native
