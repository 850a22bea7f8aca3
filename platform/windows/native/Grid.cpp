/*
 * Shows a table in which the kind of a column decides how its cells are edited: as text, from a
 * list of choices, by a check box or not at all. Selections, changed cells and double clicks go to
 * the owner through tellOf(), which is silent while quietly() runs. The entries of columns_ match
 * the table's columns by index, so addColumns() has to come before setCell(), which looks up the
 * kind there.
 */
#include "windows/native/Grid.h"

#include <QComboBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QStyledItemDelegate>

#include "windows/native/ThemeIcon.h"
#include "windows/native/Translate.h"

namespace native {

/// Edits choices with a list.
class Grid::CellDelegate : public QStyledItemDelegate {
 public:
  explicit CellDelegate(Grid& grid) : QStyledItemDelegate(&grid), grid_(grid) {}

  QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option,
                        const QModelIndex& index) const override {
    const GridColumn& column = grid_.columns_[std::size_t(index.column())];
    if (column.kind != GridColumn::Kind::choice) {
      return QStyledItemDelegate::createEditor(parent, option, index);
    }
    auto* box = new QComboBox(parent);
    if (column.choices) {
      for (const std::string& choice : column.choices(index.row())) box->addItem(toQt(choice));
    }
    // A choice is written and the editor closed as soon as an entry is picked, without waiting for
    // the focus to leave. The signals are not const but this method is, hence the cast.
    connect(box, &QComboBox::activated, this, [this, box] {
      auto* self = const_cast<CellDelegate*>(this);
      emit self->commitData(box);
      emit self->closeEditor(box);
    });
    return box;
  }

  void setEditorData(QWidget* editor, const QModelIndex& index) const override {
    auto* box = qobject_cast<QComboBox*>(editor);
    if (!box) return QStyledItemDelegate::setEditorData(editor, index);
    // A text that is not among the choices gives -1, and the box then shows no entry.
    box->setCurrentIndex(box->findText(index.data().toString()));
  }

  void setModelData(QWidget* editor, QAbstractItemModel* model,
                    const QModelIndex& index) const override {
    const auto* box = qobject_cast<QComboBox*>(editor);
    if (!box) return QStyledItemDelegate::setModelData(editor, model, index);
    // With nothing picked the cell keeps its old text, even one that the list does not offer.
    if (box->currentIndex() >= 0) model->setData(index, box->currentText());
  }

 private:
  Grid& grid_;
};

Grid::Grid(CWnd* object, QWidget* parent) : Control(object, parent) {
  setItemDelegate(new CellDelegate(*this));
  setSelectionBehavior(SelectRows);
  setEditTriggers(DoubleClicked | SelectedClicked | EditKeyPressed | AnyKeyPressed);
  verticalHeader()->hide();
  verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
  horizontalHeader()->hide();
  horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
  horizontalHeader()->setHighlightSections(false);
  connect(this, &QTableWidget::currentCellChanged, this,
          [this](int row, int column) { tellOf(GRN_SELCHANGED, column, row); });
  connect(this, &QTableWidget::cellChanged, this,
          [this](int row, int column) { tellOf(GRN_CELLCHANGED, column, row); });
  connect(this, &QTableWidget::cellDoubleClicked, this,
          [this](int row, int column) { tellOf(GRN_DBLCLK, column, row); });
}

void Grid::tellOf(NotificationWith<NMGRID> code, int column, int row) {
  NMGRID place{column, row};
  if (!quiet_) tell(code, place);
}

void Grid::addColumns(const std::vector<GridColumn>& columns) {
  // Columns can be added in several calls: with 2 there already and 3 more given, only 2 to 4 are
  // set up below.
  const int first = columnCount();
  columns_.insert(columns_.end(), columns.begin(), columns.end());
  setColumnCount(static_cast<int>(columns_.size()));
  for (int i = first; i < columnCount(); ++i) {
    const GridColumn& column = columns_[std::size_t(i)];
    setHorizontalHeaderItem(i, new QTableWidgetItem(toQt(column.title)));
    // The header is hidden from the start and appears with the first column that has a title.
    if (!column.title.empty()) horizontalHeader()->show();
    if (column.width > 0) {
      setColumnWidth(i, column.width);
    } else {
      // Columns without a width of their own share the room that the others leave.
      horizontalHeader()->setSectionResizeMode(i, QHeaderView::Stretch);
    }
  }
}

void Grid::setCell(int column, int row, const GridCell& cell) {
  // Checked before the item is made, since the table owns an item only once it is set.
  if (row < 0 || row >= rowCount() || column < 0 || column >= columnCount()) return;
  using Kind = GridColumn::Kind;
  const Kind kind = columns_[std::size_t(column)].kind;
  auto* item = new QTableWidgetItem(toQt(cell.text));
  if (!cell.icon.empty()) item->setIcon(themeIcon(cell.icon));
  Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
  if (kind == Kind::editedText || kind == Kind::choice) flags |= Qt::ItemIsEditable;
  // A negative state means no check box in this cell, though its column has them; 0 is unchecked
  // and anything above is checked.
  if (kind == Kind::checkBox && cell.state >= 0) {
    flags |= Qt::ItemIsUserCheckable;
    item->setCheckState(cell.state > 0 ? Qt::Checked : Qt::Unchecked);
  }
  item->setFlags(flags);
  // Setting an item emits cellChanged, which would otherwise reach the owner as if the user had
  // edited the cell.
  quietly([&] { setItem(row, column, item); });
}

void Grid::endEdit() {
  // The cell that is edited gives the focus back, and with it what was typed.
  if (state() == EditingState) setFocus();
}

bool Grid::takesLetters() const {
  return std::ranges::any_of(columns_, [](const GridColumn& column) {
    return column.kind == GridColumn::Kind::editedText;
  });
}

void Grid::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) {
  const int step = hint == QAbstractItemDelegate::EditNextItem       ? 1
                   : hint == QAbstractItemDelegate::EditPreviousItem ? -1
                                                                     : 0;
  // Enter, Escape and a lost focus ask for no neighbour, so the base class deals with them.
  if (step == 0) return Control::closeEditor(editor, hint);
  // The hint is withheld here, or the base class would move to a neighbour by its own rules as
  // well.
  Control::closeEditor(editor, QAbstractItemDelegate::NoHint);
  // Who types on means the next cell that can be typed in.
  int place = currentRow() * columnCount() + currentColumn() + step;
  // Cells are numbered row by row. With 3 columns, a step on from row 1, column 2 gives 1 * 3 + 2
  // + 1 = 6, which is row 2, column 0. Past either end the search stops and no editor opens.
  for (; place >= 0 && place < rowCount() * columnCount(); place += step) {
    QTableWidgetItem* const next = item(place / columnCount(), place % columnCount());
    // Cells that were never set have no item and are passed over.
    if (!next || !(next->flags() & Qt::ItemIsEditable)) continue;
    setCurrentItem(next);
    return editItem(next);
  }
}

void Grid::keyPressEvent(QKeyEvent* event) {
  NMGRID pressed{currentColumn(), currentRow(), keyCode(*event)};
  // The owner sees the key first; an answer other than 0 keeps it from the table.
  if (tell(GRN_KEYDOWN, pressed) == 0) Control::keyPressEvent(event);
}

}  // namespace native
