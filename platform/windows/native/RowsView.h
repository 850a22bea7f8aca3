// The tree and the table behind CRowsCtrl.
#pragma once

#include <QTreeView>
#include <unordered_set>

#include "windows/controls/CRowsCtrl.h"
#include "windows/native/Control.h"
#include "windows/native/LateMenu.h"
#include "windows/native/Rows.h"

namespace native {

class RowsView : public Control<QTreeView, CRowsCtrl> {
 public:
  RowsView(CWnd* object, QWidget* parent, bool isTree);
  using QTreeView::edit;

  Rows& rows() { return *rows_; }
  void setColumns(const std::vector<RowColumn>& columns);
  void setSource(std::shared_ptr<RowModel> source);
  void setLeastRowHeight(int height);
  void refresh(RowId row, bool withBranches);

  std::vector<RowId> selected() const;
  void select(const std::vector<RowId>& chosen, bool opens);
  void reveal(RowId row);
  void refreshCells();
  std::vector<RowId> open() const { return {open_.begin(), open_.end()}; }
  void setOpen(const std::vector<RowId>& rows);
  void closeAll();

  void setDraggable(bool on);
  void setColumnOrder(const std::vector<int>& columns);
  std::vector<int> columnOrder() const;
  void setSortMark(int column, bool isDescending);
  RowsInSight inSight() const;
  RowSpot spotAt(const QPoint& point, bool between) const;
  void showSpot(std::optional<RowSpot> spot);

 protected:
  void letGo() override { rows_->letGo(); }
  void startDrag(Qt::DropActions actions) override;
  QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
  void paintEvent(QPaintEvent* event) override;
  void drawRow(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& row) const override;
  void keyPressEvent(QKeyEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void currentChanged(const QModelIndex& now, const QModelIndex& before) override;
  void focusInEvent(QFocusEvent* event) override;
  void selectionChanged(const QItemSelection& now, const QItemSelection& before) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  bool edit(const QModelIndex& cell, EditTrigger trigger, QEvent* event) override;
  void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;
  void contextMenuEvent(QContextMenuEvent* event) override;

 private:
  class CellDelegate;

  /// Whether the name of a row has the place of all its columns.
  bool isAlone(const QModelIndex& cell) const;
  void pushButton(const QModelIndex& cell);
  /// Marks chosen rows that have come into being with the branch in which they lie.
  void markFound();
  /// Whether a letter has begun to edit a cell.
  bool beginTyping(QKeyEvent* event);
  /// Whether the program has a use of its own for a press.
  bool isTaken(const QMouseEvent& press, const QModelIndex& row);
  /// Opens again what was open before its row moved.
  void reopen();

  Rows* const rows_;
  std::unordered_set<RowId> open_;
  /// Chosen rows in branches that nobody has opened yet.
  std::vector<RowId> unseen_;
  bool isQuiet_ = false;
  int leastRowHeight_ = 0;
  /// Where a click began on one of several chosen rows: it means that one alone.
  QPersistentModelIndex pressed_;
  /// The click that is under way has brought the keyboard here.
  bool hasComeByClick_ = false;
  /// By the program, as long as the mouse is down.
  bool isPressTaken_ = false;
  LateMenu menu_;
  /// The cell that was pushed last, as long as the mouse is down.
  QPersistentModelIndex pushed_;
  std::optional<RowSpot> spot_;
};

}  // namespace native
