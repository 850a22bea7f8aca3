/*
 * Runs an editable grid of cells and reports to its owner through SHN_ messages. A SheetCell names
 * a row by its id and a column by its number, and cellOf and indexOf translate between that and
 * Qt's indexes. Changes of cursor or selection end in tellChoice, which stays silent while
 * isQuiet_ is set. Cut, copy, paste, clear, undo and redo go out as requests and are not carried
 * out here. Enter in an editor sets goesOn_, closeEditor uses it up, and goOn moves the cursor.
 */
#include "windows/native/SheetView.h"

#include <QHeaderView>
#include <QKeyEvent>

#include "windows/native/HeaderWidths.h"
#include "windows/native/LabelDelegate.h"

namespace native {

/// Enter takes what was typed, and goes on.
class SheetView::CellDelegate : public LabelDelegate {
 public:
  explicit CellDelegate(SheetView& sheet)
      : LabelDelegate(
            &sheet, [&sheet](const QModelIndex& cell) { return sheet.rows().mayEdit(cell); },
            [](const QModelIndex&, const std::string&) { return true; }),
        sheet_(sheet) {}

 protected:
  bool eventFilter(QObject* editor, QEvent* event) override {
    if (event->type() == QEvent::KeyPress) {
      const int key = static_cast<QKeyEvent*>(event)->key();
      // Each key press sets this anew, so the last key before the editor closes decides. It has to
      // be set before the base class sees the key, which may close the editor.
      sheet_.goesOn_ = key == Qt::Key_Return || key == Qt::Key_Enter;
    }
    return LabelDelegate::eventFilter(editor, event);
  }

 private:
  SheetView& sheet_;
};

SheetView::SheetView(CWnd* object, QWidget* parent)
    : Control(object, parent), rows_(new Rows(this)) {
  setModel(rows_);
  setItemDelegate(new CellDelegate(*this));
  setEditTriggers(EditKeyPressed | DoubleClicked | AnyKeyPressed);
  setWordWrap(false);
  horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
  constexpr int rowHeight = 24;
  verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
  verticalHeader()->setDefaultSectionSize(rowHeight);
  new HeaderWidths(*horizontalHeader(), [this](int column, int width) {
    // One border moves those of all columns that are chosen with it.
    std::vector<int> columns;
    for (const QModelIndex& each : selectionModel()->selectedColumns()) {
      columns.push_back(each.column());
    }
    // A border outside the chosen columns moves alone: with 1, 2 and 3 chosen, dragging 2 sets all
    // three, but dragging 5 sets just 5.
    if (std::ranges::count(columns, column) == 0) columns = {column};
    for (const int each : columns) {
      // A column sized by hand is no longer fitted, or the next fitColumns would undo the width.
      std::erase(fitted_, each);
      setColumnWidth(each, width);
      NMSHEET record{.cell = {topRow, each}, .width = width};
      tell(SHN_COLUMNWIDTH, record);
    }
  });
}

void SheetView::setColumns(const std::vector<RowColumn>& columns) {
  // The former value is put back at the end, so a call made while the sheet is already quiet does
  // not make it speak too early.
  const bool outer = std::exchange(isQuiet_, true);
  std::vector<std::string> titles;
  for (const RowColumn& column : columns) titles.push_back(column.title);
  rows_->setTitles(std::move(titles));
  fitted_.clear();
  for (int i = 0; i < int(columns.size()); ++i) {
    // A width of 0 asks for a column that fits its content; fitColumns below replaces the 0 set
    // here.
    if (columns[i].width == 0) fitted_.push_back(i);
    setColumnWidth(i, columns[i].width);
  }
  fitColumns();
  isQuiet_ = outer;
}

void SheetView::fitColumns() {
  constexpr int narrowest = 96, widest = 320;
  // A hint of 50 becomes 96, one of 200 becomes 201, and one of 400 becomes 320.
  for (const int column : fitted_)
    setColumnWidth(column, std::clamp(sizeHintForColumn(column) + 1, narrowest, widest));
}

void SheetView::showEvent(QShowEvent* event) {
  Control::showEvent(event);
  // Qt measures the rows that lie in the viewport, so widths found before the sheet was shown may
  // not suit what is now in sight.
  fitColumns();
}

void SheetView::refresh() {
  // The cursor is kept by row id, since an index may point elsewhere once the rows have been
  // refreshed.
  const SheetCell cursor = cellOf(currentIndex());
  const bool outer = std::exchange(isQuiet_, true);
  rows_->refresh(topRow, false);
  rows_->refreshCells();
  // Setting the current index also selects that cell alone, so it is left untouched when the
  // cursor has not moved.
  if (const QModelIndex still = indexOf(cursor); still.isValid() && still != currentIndex()) {
    setCurrentIndex(still);
  }
  fitColumns();
  viewport()->update();
  verticalHeader()->viewport()->update();
  isQuiet_ = outer;
}

SheetCell SheetView::cellOf(const QModelIndex& index) {
  // Without a current cell the column is -1, which becomes 0 here.
  return {Rows::idOf(index), std::max(index.column(), 0)};
}

QModelIndex SheetView::indexOf(const SheetCell& cell) const {
  return rows_->indexOf(cell.row).siblingAtColumn(cell.column);
}

std::vector<SheetCell> SheetView::selected() const {
  std::vector<std::pair<int, int>> places;
  for (const QItemSelectionRange& range : selectionModel()->selection()) {
    for (int row = range.top(); row <= range.bottom(); ++row) {
      for (int column = range.left(); column <= range.right(); ++column) {
        places.emplace_back(row, column);
      }
    }
  }
  // Ranges come in the order they were chosen and may overlap. The result runs row by row, each
  // cell once: (2,1), (0,3), (2,1) becomes (0,3), (2,1).
  std::sort(places.begin(), places.end());
  places.erase(std::unique(places.begin(), places.end()), places.end());
  std::vector<SheetCell> cells;
  for (const auto& [row, column] : places) cells.push_back(cellOf(rows_->index(row, column)));
  return cells;
}

void SheetView::select(const SheetCell& from, const SheetCell& to) {
  const QModelIndex first = indexOf(from), last = indexOf(to);
  if (!first.isValid() || !last.isValid()) return;
  // NoUpdate moves the cursor without touching the selection; the next line then replaces that
  // with the block between both corners.
  selectionModel()->setCurrentIndex(first, QItemSelectionModel::NoUpdate);
  selectionModel()->select(QItemSelection(first, last), QItemSelectionModel::ClearAndSelect);
}

void SheetView::selectionChanged(const QItemSelection& now, const QItemSelection& before) {
  QTableView::selectionChanged(now, before);
  tellChoice();
}

void SheetView::currentChanged(const QModelIndex& now, const QModelIndex& before) {
  QTableView::currentChanged(now, before);
  tellChoice();
}

void SheetView::tellChoice() {
  if (isQuiet_) return;
  NMSHEET record{.cell = cellOf(currentIndex())};
  tell(SHN_SELCHANGED, record);
}

void SheetView::request(NMSHEET::Request what) {
  NMSHEET record{.cell = cellOf(currentIndex()), .request = what};
  tell(SHN_REQUEST, record);
}

void SheetView::keyPressEvent(QKeyEvent* event) {
  using enum NMSHEET::Request;
  constexpr std::pair<QKeySequence::StandardKey, NMSHEET::Request> keys[] = {
      {QKeySequence::Cut, cut},      {QKeySequence::Copy, copy}, {QKeySequence::Paste, paste},
      {QKeySequence::Delete, clear}, {QKeySequence::Undo, undo}, {QKeySequence::Redo, redo}};
  for (const auto& [key, what] : keys) {
    if (event->matches(key)) return request(what);
  }
  const int key = event->key();
  // From a cell that is edited the key comes here too, before what was typed is taken.
  if (key == Qt::Key_Return || key == Qt::Key_Enter) {
    if (state() != EditingState) goOn();
    return;
  }
  const bool isControl = event->modifiers() & Qt::ControlModifier;
  // Plain Insert is an addition to the platform's own paste keys, which the table above has
  // matched already.
  if (key == Qt::Key_Insert && event->modifiers() == Qt::NoModifier) return request(paste);
  if (key == Qt::Key_F8 && isControl) return edit(currentIndex());
  if ((key == Qt::Key_PageUp || key == Qt::Key_PageDown) && isControl) {
    return turnSideways(key == Qt::Key_PageDown, event->modifiers() & Qt::ShiftModifier);
  }
  constexpr int arrows[] = {Qt::Key_Left, Qt::Key_Up, Qt::Key_Right, Qt::Key_Down};
  if (isControl && std::ranges::count(arrows, key) > 0) {
    // Without that key Qt chooses the cell where the cursor comes to, and with Shift all up to it.
    QKeyEvent plain(event->type(), key, event->modifiers() & ~Qt::ControlModifier);
    // moveCursor reads this during the call below, so it must not stay set for later keys.
    jumps_ = true;
    Control::keyPressEvent(&plain);
    jumps_ = false;
    return;
  }
  // A command's key types nothing into a cell.
  const bool isLetter = key >= Qt::Key_Space && key < Qt::Key_Escape;
  // Ignoring the event leaves it to the parent widgets. Ctrl+A goes through, as Qt's view selects
  // everything with it.
  if (isControl && isLetter && key != Qt::Key_A) {
    return event->ignore();
  }
  Control::keyPressEvent(event);
}

QModelIndex SheetView::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) {
  const QModelIndex now = currentIndex();
  // Outside a Ctrl+arrow jump, or without a current cell, Qt's usual movement applies.
  if (!jumps_ || !now.isValid()) return Control::moveCursor(action, modifiers);
  switch (action) {
    case MoveLeft:
      return now.siblingAtColumn(0);
    case MoveRight:
      return now.siblingAtColumn(rows_->columnCount() - 1);
    case MoveUp:
      return now.siblingAtRow(0);
    case MoveDown:
      return now.siblingAtRow(rows_->rowCount({}) - 1);
    default:
      return Control::moveCursor(action, modifiers);
  }
}

void SheetView::turnSideways(bool toRight, bool extends) {
  const int now = currentIndex().column(), last = rows_->columnCount() - 1;
  const int place = horizontalHeader()->sectionViewportPosition(now);
  const int width = viewport()->width();
  // One viewport's width from the left edge of the current column: from 150 in a viewport of 400
  // it looks at 550 or at -250.
  const int there = horizontalHeader()->logicalIndexAt(place + (toRight ? width : -width));
  // Past the last column logicalIndexAt gives -1, which means the last one to the right and column
  // 0 to the left. The step is at least one column, so one wider than the viewport cannot hold the
  // cursor: from 3, finding 3 again gives 4.
  const int column = toRight ? (there < 0 ? last : std::min(std::max(there, now + 1), last))
                             : std::max(std::min(there, now - 1), 0);
  selectionModel()->setCurrentIndex(
      currentIndex().siblingAtColumn(column),
      extends ? QItemSelectionModel::SelectCurrent : QItemSelectionModel::ClearAndSelect);
}

void SheetView::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) {
  Control::closeEditor(editor, hint);
  fitColumns();
  // The flag is cleared as it is read, so an editor closed later in another way leaves the cursor
  // where it is.
  if (std::exchange(goesOn_, false)) goOn();
}

void SheetView::goOn() {
  const QModelIndex now = currentIndex();
  // With fewer than two cells chosen the cursor goes one row down, and stays put in the last row.
  if (selectionModel()->selectedIndexes().size() < 2) {
    if (const QModelIndex below = now.siblingAtRow(now.row() + 1); below.isValid()) {
      setCurrentIndex(below);
    }
    return;
  }
  std::vector<std::pair<int, int>> places;
  for (const QModelIndex& each : selectionModel()->selectedIndexes()) {
    // Column comes first in the pair, so the walk goes down one column before it enters the next.
    places.emplace_back(each.column(), each.row());
  }
  std::sort(places.begin(), places.end());
  const auto next =
      std::upper_bound(places.begin(), places.end(), std::pair(now.column(), now.row()));
  // In a block of two by two, column 0 row 1 is followed by column 1 row 0, and the last cell by
  // the first. At least two places exist here, so front() is valid.
  const auto [column, row] = next == places.end() ? places.front() : *next;
  // The selection has to survive the move, or the next Enter would find a single cell and leave
  // the block.
  selectionModel()->setCurrentIndex(rows_->index(row, column), QItemSelectionModel::NoUpdate);
}

}  // namespace native
