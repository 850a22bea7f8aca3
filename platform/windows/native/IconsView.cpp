/*
 * Shows the entries of Rows as pictures in a grid, with names below or beside them, and reports
 * what the user does there. The constructor ties rows, look and delegate together; setLook fixes
 * the grid from which the delegate takes the size of cells and the width for names. Selections go
 * in and out as RowIds, since indexes may not outlast a refresh. Notifications pass through
 * tellOfCurrent, which names the current row; isQuiet_ holds back those of the selection while the
 * view itself changes it. The right button goes through LateMenu, as it may turn into a drag.
 */
#include "windows/native/IconsView.h"

#include <QKeyEvent>
#include <QPainter>
#include <QToolTip>

#include "windows/native/LabelDelegate.h"
#include "windows/native/ToolTips.h"

namespace native {
namespace {

constexpr int gap = 4;

/// Names of files seldom have blanks. The first line ends after another sign or before the ending
/// of the file, or where it is full if the rest would not fit.
QString inTwoLines(const QString& name, const QFontMetrics& metrics, int width) {
  if (metrics.horizontalAdvance(name) <= width) return name;
  qsizetype full = 1, atSign = 0;
  // full counts the letters that fit in the first line, and atSign becomes the last place to part
  // them: before a point, or after a blank, an underscore or a hyphen. In holiday_photo.jpg it is
  // 8 behind the underscore, then 13 before the point if holiday_photo still fits, which leaves
  // .jpg for the second line.
  while (full + 1 < name.size() && metrics.horizontalAdvance(name.first(full + 1)) <= width) {
    ++full;
    if (name[full] == '.' || QStringLiteral(" _-").contains(name[full - 1])) atSign = full;
  }
  // A surrogate pair must stay in one line, or neither half would show a letter.
  if (name[full].isLowSurrogate()) ++full;
  // Without a sign atSign is 0, so the rest is the whole name, which is known not to fit, and the
  // cut falls at full.
  const bool restFits = metrics.horizontalAdvance(name.sliced(atSign)) <= width;
  const qsizetype end = restFits ? atSign : full;
  return name.first(end) + QChar(QChar::LineSeparator) +
         metrics.elidedText(name.sliced(end), Qt::ElideMiddle, width);
}

}  // namespace

// Only the rows decide whether a cell is edited; any text typed then goes on to the model, as the
// second function agrees to all.
class IconsView::CellDelegate : public LabelDelegate {
 public:
  explicit CellDelegate(IconsView& view)
      : LabelDelegate(
            &view, [&view](const QModelIndex& cell) { return view.rows().mayEdit(cell); },
            [](const QModelIndex&, const std::string&) { return true; }),
        view_(view) {}

  QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const override {
    return view_.gridSize();
  }
  bool helpEvent(QHelpEvent* event, QAbstractItemView* view, const QStyleOptionViewItem& option,
                 const QModelIndex& cell) override {
    if (event->type() != QEvent::ToolTip) {
      return LabelDelegate::helpEvent(event, view, option, cell);
    }
    const std::string tip = view_.rows().tipOf(cell);
    // A cell without a tip of its own tells its full name, which may be cut in the grid.
    QToolTip::showText(event->globalPos(), tip.empty() ? cell.data().toString() : toToolTip(tip),
                       view);
    return true;
  }
  void updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                            const QModelIndex& cell) const override {
    LabelDelegate::updateEditorGeometry(editor, option, cell);
    if (!view_.look_.hasNamesBelow) return;
    QRect place = option.rect;
    // The base has placed the field already; here it moves below the picture, where the name
    // stands.
    place.setTop(place.top() + view_.iconSize().height() + gap);
    place.setHeight(editor->sizeHint().height());
    editor->setGeometry(place);
  }

  // The name is not seen beside the field in which the user types another.
  QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option,
                        const QModelIndex& cell) const override {
    // This only asks for a later painting, by which time the field is open and initStyleOption
    // leaves the name out.
    view_.update(cell);
    return LabelDelegate::createEditor(parent, option, cell);
  }
  void destroyEditor(QWidget* editor, const QModelIndex& cell) const override {
    LabelDelegate::destroyEditor(editor, cell);
    view_.update(cell);
  }

 protected:
  void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& cell) const override {
    LabelDelegate::initStyleOption(option, cell);
    option->textElideMode = Qt::ElideMiddle;
    if (!view_.look_.hasNamesBelow) return;
    // A name gets 8 less than the width of the grid, such as 78 of 86.
    constexpr int margins = 2 * gap;
    option->text =
        view_.isPersistentEditorOpen(cell)
            ? QString()
            : inTwoLines(option->text, option->fontMetrics, view_.gridSize().width() - margins);
    option->decorationPosition = QStyleOptionViewItem::Top;
    option->decorationAlignment = Qt::AlignCenter;
    option->displayAlignment = Qt::AlignHCenter | Qt::AlignTop;
    // Small pictures stand in the middle of the same place as large ones.
    option->decorationSize = view_.iconSize();
  }

 private:
  IconsView& view_;
};

IconsView::IconsView(CWnd* object, QWidget* parent)
    : Control(object, parent), rows_(new Rows(this)) {
  setModel(rows_);
  setMovement(Static);
  setResizeMode(Adjust);
  setWrapping(true);
  setUniformItemSizes(true);
  setSelectionMode(ExtendedSelection);
  setSelectionRectVisible(true);
  setEditTriggers(EditKeyPressed);
  setVerticalScrollMode(ScrollPerPixel);
  setItemDelegate(new CellDelegate(*this));
  setLook({});
  connect(this, &QListView::activated, this, [this] { tellOfCurrent(RWN_ACTIVATED); });
}

void IconsView::setLook(const IconsLook& look) {
  look_ = look;
  constexpr int nameWidth = 128, leastWidth = 86, nameLines = 2;
  const int line = fontMetrics().height();
  setIconSize({look.side, look.side});
  setFlow(look.goesDown ? TopToBottom : LeftToRight);
  // Pictures of side 48 and lines of 15 give max(64, 86) = 86 by 48 + 30 + 16 = 94 with names
  // below, and 128 by 48 + 8 = 56 with names beside them.
  setGridSize(look.hasNamesBelow ? QSize(std::max(look.side + 4 * gap, leastWidth),
                                         look.side + nameLines * line + 4 * gap)
                                 : QSize(nameWidth, std::max(look.side, line) + 2 * gap));
}

void IconsView::refresh() {
  // Selection and current row must be noted as ids before the rows change under them.
  const auto chosen = selected();
  const bool outer = std::exchange(isQuiet_, true);
  const RowId current = Rows::idOf(currentIndex());
  rows_->refresh(topRow, true);
  if (selected() != chosen) select(chosen);
  if (const QModelIndex still = rows_->indexOf(current); still.isValid()) {
    // select makes the first chosen row current, so the former current row is put back after it,
    // without touching the selection.
    selectionModel()->setCurrentIndex(still, QItemSelectionModel::NoUpdate);
  }
  isQuiet_ = outer;
}

void IconsView::refreshCells() {
  rows_->refreshCells();
  viewport()->update();
}

std::vector<RowId> IconsView::selected() const {
  std::vector<RowId> ids;
  for (const QItemSelectionRange& range : selectionModel()->selection()) {
    for (int row = range.top(); row <= range.bottom(); ++row) {
      ids.push_back(Rows::idOf(rows_->index(row, 0)));
    }
  }
  return ids;
}

// Ids that the rows do not find are skipped. The first one found, in the order given, becomes
// current; if there is none, the selection is emptied and the current row stays.
void IconsView::select(const std::vector<RowId>& chosen) {
  QItemSelection ranges;
  QModelIndex first;
  for (const RowId row : chosen) {
    const QModelIndex place = rows_->indexOf(row);
    if (!place.isValid()) continue;
    if (!first.isValid()) first = place;
    ranges.append(QItemSelectionRange(place));
  }
  const bool outer = std::exchange(isQuiet_, true);
  selectionModel()->select(ranges, QItemSelectionModel::ClearAndSelect);
  if (first.isValid()) {
    selectionModel()->setCurrentIndex(first, QItemSelectionModel::NoUpdate);
  }
  isQuiet_ = outer;
}

void IconsView::setDraggable(bool on) {
  rows_->setDraggable(on);
  setDragEnabled(on);
}

void IconsView::showSpot(RowId row) {
  if (std::exchange(spot_, row) != row) viewport()->update();
}

void IconsView::tellOfCurrent(NotificationWith<NMROWS> code) {
  NMROWS record{Rows::idOf(currentIndex()), 0};
  tell(code, record);
}

void IconsView::mouseReleaseEvent(QMouseEvent* event) {
  // The menu is only posted here, so the base finishes with the release before it opens.
  menu_.open(*event, *this);
  Control::mouseReleaseEvent(event);
}

void IconsView::contextMenuEvent(QContextMenuEvent* event) {
  // While the right button is down in a draggable list the event is kept for the release.
  // Otherwise it is left unaccepted, and Qt offers it to the parent.
  menu_.hold(*event, *this);
}

void IconsView::startDrag(Qt::DropActions) {
  // Once the drag has begun, letting the button go must not bring up the menu.
  menu_.forget();
  tellOfCurrent(RWN_BEGINDRAG);
}

void IconsView::paintEvent(QPaintEvent* event) {
  Control::paintEvent(event);
  const QModelIndex spot = spot_ == topRow ? QModelIndex() : rows_->indexOf(spot_);
  if (!spot.isValid()) return;
  QPainter painter(viewport());
  painter.setPen(QPen(palette().color(QPalette::Highlight), 2));
  // A pen 2 wide reaches 1 beyond its line, so the frame is drawn 1 further in to stay within the
  // cell.
  painter.drawRect(visualRect(spot).adjusted(1, 1, -1, -1));
}

void IconsView::keyPressEvent(QKeyEvent* event) {
  if (event->key() != Qt::Key_Delete) return QListView::keyPressEvent(event);
  tellOfCurrent(RWN_DELETE);
}

// Where a row could be renamed Qt takes the whole list for a field, and keys of commands for
// letters.

void IconsView::currentChanged(const QModelIndex& now, const QModelIndex& before) {
  QListView::currentChanged(now, before);
  // The base sets this attribute anew from the flags of the current row, so it has to be cleared
  // afterwards.
  setAttribute(Qt::WA_InputMethodEnabled, false);
}

void IconsView::focusInEvent(QFocusEvent* event) {
  Control::focusInEvent(event);
  setAttribute(Qt::WA_InputMethodEnabled, false);
}

void IconsView::selectionChanged(const QItemSelection& now, const QItemSelection& before) {
  QListView::selectionChanged(now, before);
  if (!isQuiet_) tellOfCurrent(RWN_SELCHANGED);
}

}  // namespace native
