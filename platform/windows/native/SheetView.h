// The sheet behind CSheetCtrl.
#pragma once

#include <QTableView>

#include "windows/controls/CSheetCtrl.h"
#include "windows/native/Control.h"
#include "windows/native/Rows.h"

namespace native {

class SheetView : public Control<QTableView, CSheetCtrl> {
 public:
  SheetView(CWnd* object, QWidget* parent);

  Rows& rows() const { return *rows_; }
  void setColumns(const std::vector<RowColumn>& columns);
  void refresh();

  static SheetCell cellOf(const QModelIndex& index);
  QModelIndex indexOf(const SheetCell& cell) const;
  std::vector<SheetCell> selected() const;
  void select(const SheetCell& from, const SheetCell& to);

 protected:
  void letGo() override { rows_->letGo(); }
  void selectionChanged(const QItemSelection& now, const QItemSelection& before) override;
  void currentChanged(const QModelIndex& now, const QModelIndex& before) override;
  void keyPressEvent(QKeyEvent* event) override;
  /// Arrows with Ctrl lead to the ends of a row or a column.
  QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
  void showEvent(QShowEvent* event) override;
  void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;

 private:
  class CellDelegate;

  void fitColumns();
  void tellChoice();
  /// As far as the sheet shows columns.
  void turnSideways(bool toRight, bool extends);
  void request(NMSHEET::Request what);
  /// Through what is chosen, column by column; from a single cell to the next one below it.
  void goOn();

  Rows* const rows_;
  /// Columns that are as wide as what stands in them.
  std::vector<int> fitted_;
  bool isQuiet_ = false;
  bool jumps_ = false;
  /// The cell is left by Enter.
  bool goesOn_ = false;
};

}  // namespace native
