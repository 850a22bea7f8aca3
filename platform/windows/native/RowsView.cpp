/*
 * Shows Rows as a table or a tree and tells the object behind it, through tell(), what the user
 * does. Open rows, chosen rows and the current one are carried over a refresh by id, since indexes
 * change; chosen ids without an index yet wait in unseen_. isQuiet_ holds back RWN_SELCHANGED and
 * RWN_SCROLLED while the view itself changes things. A mouse press goes to the listener first,
 * then to cells that are buttons, and then to Qt; isPressTaken_, pushed_ and pressed_ carry the
 * outcome on to the release.
 */
#include "windows/native/RowsView.h"

#include <QApplication>
#include <QHeaderView>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QToolTip>

#include "windows/controls/CListBox.h"
#include "windows/native/HeaderWidths.h"
#include "windows/native/LabelDelegate.h"
#include "windows/native/ToolTips.h"

namespace native {

/// Names take the place that the other columns leave them, and what is cut off is told by a tip.
class RowsView::CellDelegate : public LabelDelegate {
 public:
  explicit CellDelegate(RowsView& view)
      : LabelDelegate(
            &view, [&view](const QModelIndex& cell) { return view.rows().mayEdit(cell); },
            [](const QModelIndex&, const std::string&) { return true; }),
        view_(view) {}

  // Only the height is raised; the width stays that of the content, on which helpEvent() relies to
  // see whether a text is cut off.
  QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& cell) const override {
    return LabelDelegate::sizeHint(option, cell).expandedTo({0, view_.leastRowHeight_});
  }
  /// Of a name with more room only the background: the other columns would cover the rest.
  void paint(QPainter* painter, const QStyleOptionViewItem& option,
             const QModelIndex& cell) const override {
    if (!view_.isAlone(cell)) return LabelDelegate::paint(painter, option, cell);
    QStyleOptionViewItem background = option;
    background.index = cell;
    view_.style()->drawControl(QStyle::CE_ItemViewItem, &background, painter, &view_);
  }
  // Called by drawRow() once all cells of the row are painted, so that the name can run over the
  // empty columns beside it.
  void paintName(QPainter* painter, QStyleOptionViewItem option, const QModelIndex& cell) const {
    option.rect = view_.visualRect(cell);
    // paint() has drawn the background with these states already; here they would be drawn a
    // second time, over the widened place.
    option.state &= ~(QStyle::State_MouseOver | QStyle::State_Selected | QStyle::State_HasFocus);
    LabelDelegate::paint(painter, widened(option, cell), cell);
  }
  void updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                            const QModelIndex& cell) const override {
    LabelDelegate::updateEditorGeometry(editor, widened(option, cell), cell);
  }
  bool helpEvent(QHelpEvent* event, QAbstractItemView* view, const QStyleOptionViewItem& option,
                 const QModelIndex& cell) override {
    if (event->type() != QEvent::ToolTip) {
      return LabelDelegate::helpEvent(event, view, option, cell);
    }
    // Compared with the widened place: a name that runs on over empty columns isn't cut off as
    // long as it fits into the view.
    const bool isCut = sizeHint(option, cell).width() > widened(option, cell).rect.width();
    QString text = isCut ? cell.data().toString() : QString();
    if (cell.column() == 0) {
      // In the first column a tip from the source goes before the cut-off text.
      if (const std::string tip = view_.rows().tipOf(cell); !tip.empty()) text = toToolTip(tip);
    }
    // An empty text hides a tip that is still there from another cell.
    QToolTip::showText(event->globalPos(), text, view);
    return !text.isEmpty();
  }

 private:
  // Only the first column of a row that isAlone() gets more room, up to the right edge of the
  // viewport. Painting, editing and tips all go through here, so that they agree about the place.
  QStyleOptionViewItem widened(QStyleOptionViewItem option, const QModelIndex& cell) const {
    if (cell.column() == 0 && view_.isAlone(cell)) {
      option.rect.setRight(view_.viewport()->width() - 1);
    }
    return option;
  }

  RowsView& view_;
};

RowsView::RowsView(CWnd* object, QWidget* parent, bool isTree)
    : Control(object, parent), rows_(new Rows(this)) {
  setModel(rows_);
  rows_->onSet = [this] {
    // Who ticks a box of several chosen rows may want to tick another one.
    pressed_ = QModelIndex();
    tell(LBN_CHECKCHANGE);
  };
  // Lets Qt measure one row and take its height for all of them, which spares it the others when
  // there are thousands.
  setUniformRowHeights(true);
  setRootIsDecorated(isTree);
  setProperty("table", !isTree);
  setItemsExpandable(isTree);
  setHeaderHidden(true);
  setSelectionMode(ExtendedSelection);
  setEditTriggers(EditKeyPressed | SelectedClicked);
  setExpandsOnDoubleClick(false);
  setItemDelegate(new CellDelegate(*this));
  connect(this, &QTreeView::expanded, this, [this](const QModelIndex& row) {
    open_.insert(Rows::idOf(row));
    // Qt makes its rows only when it paints them.
    if (!unseen_.empty() && rows_->rowCount(row) > 0) markFound();
  });
  // Only this row leaves open_. Rows that were open within it stay listed.
  connect(this, &QTreeView::collapsed, this, [this](const QModelIndex& row) {
    NMROWS record{Rows::idOf(row)};
    open_.erase(record.row);
    tell(RWN_COLLAPSED, record);
  });
  // What is in sight changes with the scroll bar's value and range, and also when a row opens or
  // closes while the bar stays as it is.
  const auto tellOfRows = [this] {
    NMROWS record;
    if (!isQuiet_) tell(RWN_SCROLLED, record);
  };
  connect(verticalScrollBar(), &QScrollBar::valueChanged, this, tellOfRows);
  connect(verticalScrollBar(), &QScrollBar::rangeChanged, this, tellOfRows);
  connect(this, &QTreeView::expanded, this, tellOfRows);
  connect(this, &QTreeView::collapsed, this, tellOfRows);
  connect(this, &QTreeView::activated, this, [this](const QModelIndex& cell) {
    NMROWS record{Rows::idOf(cell), cell.column()};
    tell(RWN_ACTIVATED, record);
  });
  new HeaderWidths(*header(), [this](int column, int width) {
    NMROWS record{.column = column, .width = width};
    tell(RWN_COLUMNWIDTH, record);
  });
}

void RowsView::setColumns(const std::vector<RowColumn>& columns) {
  std::vector<std::string> titles;
  for (const RowColumn& column : columns) titles.push_back(column.title);
  // Without a single title there is nothing to show in a header.
  setHeaderHidden(std::ranges::all_of(titles, &std::string::empty));
  // The header gets its sections from the number of titles, so modes and widths can be set only
  // after this.
  rows_->setTitles(std::move(titles));
  header()->setStretchLastSection(false);
  header()->setMinimumSectionSize(16);
  for (int i = 0; i < int(columns.size()); ++i) {
    // A width of 0 means that the column takes the room that the others leave.
    const bool stretches = columns[i].width == 0;
    header()->setSectionResizeMode(i, stretches ? QHeaderView::Stretch : QHeaderView::Interactive);
    if (!stretches) setColumnWidth(i, columns[i].width);
  }
}

void RowsView::setColumnOrder(const std::vector<int>& columns) {
  header()->setFirstSectionMovable(true);
  // Filled from the left, so a later move takes a section from further right and leaves the placed
  // ones alone. Example: for the order 2, 0, 1 column 2 moves from place 2 to 0, which already
  // brings 0 and 1 to places 1 and 2. A column that the header doesn't have gives -1 and is passed
  // over.
  for (int place = 0; place < int(columns.size()); ++place) {
    if (const int now = header()->visualIndex(columns[std::size_t(place)]); now >= 0)
      header()->moveSection(now, place);
  }
}

std::vector<int> RowsView::columnOrder() const {
  std::vector<int> columns;
  for (int place = 0; place < header()->count(); ++place)
    columns.push_back(header()->logicalIndex(place));
  return columns;
}

// Shows the mark and nothing more: the rows keep the order of the source. A click on a title is
// told as RWN_COLUMNCLICK.
void RowsView::setSortMark(int column, bool isDescending) {
  // Serves as the sign that the connection is still to be made; a second one would tell each click
  // twice.
  if (!header()->sectionsClickable()) {
    header()->setSectionsClickable(true);
    connect(header(), &QHeaderView::sectionClicked, this, [this](int clicked) {
      NMROWS record{topRow, clicked};
      tell(RWN_COLUMNCLICK, record);
    });
  }
  header()->setSortIndicatorShown(true);
  header()->setSortIndicator(column, isDescending ? Qt::DescendingOrder : Qt::AscendingOrder);
}

void RowsView::setLeastRowHeight(int height) {
  leastRowHeight_ = height;
  // Qt keeps the heights it has measured until the rows are laid out again.
  doItemsLayout();
}

void RowsView::setSource(std::shared_ptr<RowModel> source) {
  // The ids belong to the old source and could mean other rows in the new one.
  open_.clear();
  unseen_.clear();
  if (source && source->typedColumn()) setEditTriggers(editTriggers() | AnyKeyPressed);
  rows_->setSource(std::move(source));
}

void RowsView::refresh(RowId row, bool withBranches) {
  // New objects come by the thousand, and each is a branch in which nobody has looked yet.
  if (row != topRow && !rows_->mayHaveChanged(row)) return rows_->refreshCells();
  // Everything is noted as ids, since the indexes may point elsewhere once rows have come and
  // gone.
  const RowId atTop = Rows::idOf(indexAt({0, 0}));
  const auto chosen = selected();
  const RowId current = Rows::idOf(currentIndex());
  // The value before is put back at the end, not false: this may run inside another quiet stretch.
  const bool outer = std::exchange(isQuiet_, true);
  rows_->refresh(row, withBranches);
  reopen();
  if (selected() != chosen) {
    std::vector<RowId> all = chosen;
    // select() replaces unseen_, so those still waiting have to be handed over again. Chosen rows
    // that can't be found now join them, and are chosen again if they turn up.
    all.insert(all.end(), unseen_.begin(), unseen_.end());
    select(all, false);
  }
  if (const QModelIndex still = rows_->indexOf(current);
      still != currentIndex().siblingAtColumn(0)) {
    // NoUpdate moves the current row and leaves the selection as it was just restored.
    selectionModel()->setCurrentIndex(still, QItemSelectionModel::NoUpdate);
  }
  // Rows that came or went above would otherwise push the visible ones away. If the row at the top
  // has gone, Qt's own position stays.
  if (const QModelIndex first = rows_->indexOf(atTop); first.isValid()) {
    scrollTo(first, PositionAtTop);
  }
  isQuiet_ = outer;
}

// True when a tree has further columns and all of them are empty in this row, so that its name may
// use their place. A tick box counts as content even when it isn't ticked.
bool RowsView::isAlone(const QModelIndex& cell) const {
  if (!rootIsDecorated()) return false;
  for (int column = 1; column < rows_->columnCount(); ++column) {
    const RowCell& other = rows_->cellAt(cell.siblingAtColumn(column));
    if (!other.text.empty() || !other.icon.empty() || other.picture || other.tick) return false;
  }
  return rows_->columnCount() > 1;
}

// Ids that can't be found yet stay in open_, and refresh() tries them again.
void RowsView::setOpen(const std::vector<RowId>& rows) {
  open_ = {rows.begin(), rows.end()};
  reopen();
}

void RowsView::closeAll() {
  // What is being typed is taken over, and the keyboard stays.
  const QWidget* const editor = QApplication::focusWidget();
  if (editor && isAncestorOf(editor)) setFocus();
  // Also forgets ids that aren't expanded at the moment, which a later reopen() would otherwise
  // bring back.
  open_.clear();
  collapseAll();
}

void RowsView::reopen() {
  // A copy, because expand() reaches the handler that inserts into open_.
  const std::vector<RowId> open(open_.begin(), open_.end());
  // One may lie in another: as long as some come back there may be more.
  for (bool isAnyNew = true; std::exchange(isAnyNew, false);) {
    for (const RowId row : open) {
      const QModelIndex index = rows_->indexOf(row, true);
      if (!index.isValid() || isExpanded(index)) continue;
      expand(index);
      // Qt makes its rows only when it paints them, but they may be chosen before.
      rows_->rowCount(index);
      // Asked again after expand(): a row that won't open must not keep the loop going.
      isAnyNew = isExpanded(index);
    }
  }
}

// Gives each row of a range once, by its first column. The ids come in the order of Qt's ranges,
// which need not be that of the rows on the screen.
std::vector<RowId> RowsView::selected() const {
  std::vector<RowId> ids;
  for (const QItemSelectionRange& range : selectionModel()->selection()) {
    for (int row = range.top(); row <= range.bottom(); ++row) {
      ids.push_back(Rows::idOf(rows_->index(row, 0, range.parent())));
    }
  }
  return ids;
}

// Replaces the whole selection without telling RWN_SELCHANGED. Rows that can't be found go to
// unseen_ and are chosen by markFound() once their branch is known. With `opens` the source is
// asked for unknown branches, and the first chosen row is brought into sight.
void RowsView::select(const std::vector<RowId>& chosen, bool opens) {
  std::vector<QModelIndex> places;
  std::vector<RowId> unseen;
  for (const RowId row : chosen) {
    const QModelIndex place = rows_->indexOf(row, opens);
    place.isValid() ? places.push_back(place) : unseen.push_back(row);
  }
  unseen_ = std::move(unseen);
  // Brings neighbours within a branch together for the ranges below, and binary_search() needs the
  // order as well.
  std::sort(places.begin(), places.end());
  // Qt compares each range with each: few long ones are quick.
  QItemSelection ranges;
  // Joins rows that follow each other in one branch: 2, 3, 4 and 7 become the ranges 2 to 4 and 7.
  // Each spans all columns.
  for (auto first = places.begin(); first != places.end();) {
    auto last = first;
    while (last + 1 != places.end() && (last + 1)->internalPointer() == first->internalPointer() &&
           (last + 1)->row() == last->row() + 1) {
      ++last;
    }
    ranges.append(QItemSelectionRange(*first, last->siblingAtColumn(rows_->columnCount() - 1)));
    first = last + 1;
  }
  // Whether every row above is expanded. It needn't be within the visible part of the view.
  const auto isShown = [this](const QModelIndex& row) {
    QModelIndex above = row.parent();
    while (above.isValid() && isExpanded(above)) above = above.parent();
    return row.isValid() && !above.isValid();
  };
  const bool outer = std::exchange(isQuiet_, true);
  // Taken before reset(), which clears the current index too.
  QModelIndex current = currentIndex().siblingAtColumn(0);
  // Sends no signals, so Qt doesn't repaint the rows that lose their mark; the update() at the end
  // sees to that.
  selectionModel()->reset();
  selectionModel()->select(ranges, QItemSelectionModel::Select);
  if (opens && !places.empty()) reveal(chosen.front());
  // The current row stays if it is among the chosen ones. Otherwise the first of them takes its
  // place, provided that it is shown.
  const bool isChosen = std::binary_search(places.begin(), places.end(), current);
  if (const QModelIndex first = places.empty() ? QModelIndex() : rows_->indexOf(chosen.front());
      !isChosen && isShown(first)) {
    current = first;
  }
  // Qt would open all that lies above the current row.
  if (isShown(current)) {
    selectionModel()->setCurrentIndex(current, QItemSelectionModel::NoUpdate);
  }
  viewport()->update();
  isQuiet_ = outer;
}

// Called when a row opens while some chosen ids are still waiting. The rows already chosen are
// handed over as well, since select() starts from nothing.
void RowsView::markFound() {
  const auto isFound = [this](RowId row) { return rows_->indexOf(row).isValid(); };
  if (std::ranges::none_of(unseen_, isFound)) return;
  std::vector<RowId> all = selected();
  all.insert(all.end(), unseen_.begin(), unseen_.end());
  select(all, false);
}

void RowsView::reveal(RowId row) {
  const QModelIndex index = rows_->indexOf(row, true);
  if (!index.isValid()) return;
  for (QModelIndex above = index.parent(); above.isValid(); above = above.parent()) expand(above);
  scrollTo(index);
}

void RowsView::refreshCells() {
  rows_->refreshCells();
  viewport()->update();
}

void RowsView::setDraggable(bool on) {
  // Qt wants both: the flag on the items and the view's own consent.
  rows_->setDraggable(on);
  setDragEnabled(on);
}

// Steps over rows that can't be chosen, on in the direction of the key. End counts as going back:
// if the last row can't be chosen, the nearest one above it is taken. When none is left the
// current row stays.
QModelIndex RowsView::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) {
  QModelIndex row = QTreeView::moveCursor(action, modifiers);
  const bool isBack = action == MoveUp || action == MovePageUp || action == MoveEnd;
  while (row.isValid() && !rows_->mayChoose(row)) row = isBack ? indexAbove(row) : indexBelow(row);
  return row.isValid() ? row : currentIndex();
}

// Starts no drag of Qt's: the listener learns the row and column and does the rest.
void RowsView::startDrag(Qt::DropActions) {
  menu_.forget();
  NMROWS dragged{Rows::idOf(currentIndex()), currentIndex().column()};
  tell(RWN_BEGINDRAG, dragged);
}

// Counts in rows, taking the scroll bar to do so too. A row counts as seen when its lower edge is
// within the height of the view.
RowsInSight RowsView::inSight() const {
  const QScrollBar& bar = *verticalScrollBar();
  RowsInSight rows{bar.value(), 0, 0};
  for (QModelIndex row = indexAt({0, 0}); row.isValid() && visualRect(row).bottom() < height();
       row = indexBelow(row))
    ++rows.seen;
  // A bar that ends at 90 with a page of 10 stands for 100 rows. At a maximum of 0 nothing
  // scrolls, and the rows counted are all there are.
  rows.all = bar.maximum() > 0 ? bar.maximum() + bar.pageStep() : rows.seen;
  return rows;
}

RowSpot RowsView::spotAt(const QPoint& point, bool between) const {
  const QModelIndex row = indexAt(point).siblingAtColumn(0);
  if (!row.isValid()) return {};
  const QRect place = visualRect(row);
  // With `between` a row has two halves, above and below. Otherwise the outer quarters mean above
  // and below and the middle means on it: in a row 20 high, pixels 0 to 4 are above, 5 to 14 on,
  // 15 to 19 below.
  const int rim = between ? place.height() / 2 : place.height() / 4;
  if (point.y() < place.top() + rim) return {Rows::idOf(row), RowSpot::Side::above};
  if (!between && point.y() <= place.bottom() - rim) return {Rows::idOf(row), RowSpot::Side::on};
  // Below a branch that is open lies its first row.
  if (!between && isExpanded(row) && rows_->rowCount(row) > 0) {
    return {Rows::idOf(rows_->index(0, 0, row)), RowSpot::Side::above};
  }
  return {Rows::idOf(row), RowSpot::Side::below};
}

void RowsView::showSpot(std::optional<RowSpot> spot) {
  // Repaints only when the spot is another one, as this may be called for each move of the mouse.
  if (std::exchange(spot_, spot) != spot) viewport()->update();
}

void RowsView::paintEvent(QPaintEvent* event) {
  // First the rows, so that the mark lies on top of them.
  Control::paintEvent(event);
  if (!spot_ || spot_->row == topRow) return;
  const QModelIndex row = rows_->indexOf(spot_->row);
  if (!row.isValid()) return;
  QRect place = visualRect(row);
  place.setRight(viewport()->width() - 1);
  QPainter painter(viewport());
  painter.setPen(QPen(palette().color(QPalette::Highlight), 2));
  if (spot_->side == RowSpot::Side::on) return painter.drawRect(place.adjusted(1, 1, -1, -1));
  const int y = spot_->side == RowSpot::Side::above ? place.top() + 1 : place.bottom();
  painter.drawLine(place.left(), y, place.right(), y);
}

void RowsView::drawRow(QPainter* painter, const QStyleOptionViewItem& option,
                       const QModelIndex& row) const {
  QTreeView::drawRow(painter, option, row);
  if (isAlone(row)) {
    // The cast relies on the constructor having set a CellDelegate; a delegate of another kind
    // must not be set on this view.
    static_cast<const CellDelegate&>(*itemDelegate())
        .paintName(painter, option, row.siblingAtColumn(0));
  }
}

// Where a row could be renamed Qt takes the whole list for a field, and keys of commands for
// letters.

void RowsView::currentChanged(const QModelIndex& now, const QModelIndex& before) {
  QTreeView::currentChanged(now, before);
  // After the base class, which turns it on for cells whose flags allow editing, and Rows gives
  // that flag to all of them.
  setAttribute(Qt::WA_InputMethodEnabled, false);
}

void RowsView::focusInEvent(QFocusEvent* event) {
  Control::focusInEvent(event);
  setAttribute(Qt::WA_InputMethodEnabled, false);
  // Kept until the end of mouseReleaseEvent(), so that edit() can tell a click that brought the
  // focus from a later one.
  hasComeByClick_ = event->reason() == Qt::MouseFocusReason;
}

void RowsView::selectionChanged(const QItemSelection& now, const QItemSelection& before) {
  QTreeView::selectionChanged(now, before);
  if (isQuiet_) return;
  // The user has made a new choice, so ids still waiting from the old one must not be added to it.
  unseen_.clear();
  NMROWS record{Rows::idOf(currentIndex()), currentIndex().column()};
  tell(RWN_SELCHANGED, record);
}

void RowsView::closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) {
  Control::closeEditor(editor, hint);
  // Who types on behind Enter means the next row, and not the value that he has just written.
  if (hint == QAbstractItemDelegate::SubmitModelCache && rows_->typedColumn())
    setCurrentIndex(moveCursor(MoveDown, Qt::NoModifier));
}

// A printable character without Ctrl or Alt opens the field in the typed column, whichever column
// is current. The event goes along, so that the first letter isn't lost. On false the key is still
// to be handled.
bool RowsView::beginTyping(QKeyEvent* event) {
  const std::optional<int> column = rows_->typedColumn();
  const bool isLetter = !event->text().isEmpty() && event->text().front().isPrint() &&
                        !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier));
  if (!column || !isLetter) return false;
  const QModelIndex cell = currentIndex().siblingAtColumn(*column);
  return cell.isValid() && edit(cell, AnyKeyPressed, event);
}

void RowsView::keyPressEvent(QKeyEvent* event) {
  if (beginTyping(event)) return;
  // Typing was tried before, but Delete has no printable text and gets here even where rows are
  // typed into.
  if (event->key() != Qt::Key_Delete) return QTreeView::keyPressEvent(event);
  NMROWS record{Rows::idOf(currentIndex()), currentIndex().column()};
  tell(RWN_DELETE, record);
}

// Lets the listener have the press first; an answer other than 0 takes it. The answer is kept, so
// that the move and the release of the same press stay away from Qt as well.
bool RowsView::isTaken(const QMouseEvent& press, const QModelIndex& row) {
  const QModelIndex name = row.siblingAtColumn(0);
  NMROWPRESS record{
      .row = Rows::idOf(row),
      .isRight = press.button() == Qt::RightButton,
      .isOnSign = rows_->hasChildren(name) && press.pos().x() < visualRect(name).left()};
  return isPressTaken_ = tell(RWN_PRESS, record) != 0;
}

void RowsView::mousePressEvent(QMouseEvent* event) {
  if (isTaken(*event, indexAt(event->pos()))) return;
  // Looked up again, because the listener may have changed the rows while it was asked.
  const QModelIndex row = indexAt(event->pos());
  if (event->button() == Qt::LeftButton && row.isValid() && rows_->cellAt(row).isButton) {
    // Qt doesn't see this press, so the selection stays as it is.
    return pushButton(row);
  }
  const bool isPlain = event->button() == Qt::LeftButton && event->modifiers() == Qt::NoModifier;
  // A plain press on a row that is already chosen is remembered; the release then makes it the
  // only chosen one.
  pressed_ = isPlain && selectionModel()->isSelected(row) ? row : QModelIndex();
  Control::mousePressEvent(event);
}

void RowsView::pushButton(const QModelIndex& cell) {
  // Set before telling, and as a persistent index, so that it follows its row if the listener
  // moves rows about.
  pushed_ = cell;
  NMROWS record{Rows::idOf(cell), cell.column()};
  tell(RWN_BUTTON, record);
}

void RowsView::mouseMoveEvent(QMouseEvent* event) {
  if (isPressTaken_) return;
  if (!pushed_.isValid()) return Control::mouseMoveEvent(event);
  const QModelIndex row = indexAt(event->pos());
  const QModelIndex cell = row.siblingAtColumn(pushed_.column());
  // Drawing the held mouse along a column pushes each button it reaches. The same one isn't pushed
  // again until another was in between.
  if (cell.isValid() && cell != pushed_ && rows_->cellAt(cell).isButton) pushButton(cell);
}

void RowsView::contextMenuEvent(QContextMenuEvent* event) {
  menu_.hold(*event, *this);
}

bool RowsView::edit(const QModelIndex& cell, EditTrigger trigger, QEvent* event) {
  // Who comes from the drawing and clicks a chosen row of a tree only wants to be sure of it, and
  // goes on with the keys of commands.
  const bool isMeant = !itemsExpandable() || (!hasComeByClick_ && selected().size() == 1);
  return (trigger != SelectedClicked || isMeant) && Control::edit(cell, trigger, event);
}

void RowsView::mouseReleaseEvent(QMouseEvent* event) {
  // Before the early returns, so that it is also reached after a press that was taken or that
  // pushed a button.
  menu_.open(*event, *this);
  if (std::exchange(isPressTaken_, false)) return;
  if (std::exchange(pushed_, QPersistentModelIndex()).isValid()) return;
  // Let go over another cell, it no longer counts as a click on the row.
  if (indexAt(event->pos()) != pressed_) pressed_ = QModelIndex();
  // Has to run before pressed_ is read: if Qt ticks a box here, onSet empties pressed_ and the
  // several rows stay chosen.
  Control::mouseReleaseEvent(event);
  // Only now, since Qt may call edit() for this click during its own handling of the release.
  hasComeByClick_ = false;
  const QModelIndex row = std::exchange(pressed_, QPersistentModelIndex());
  if (!row.isValid() || selected().size() < 2) return;
  selectionModel()->select(row, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
}

}  // namespace native
