/*
 * Shows Qt's item views a tree of rows that a RowModel knows by id. A parent's rows are asked for
 * when Qt first looks into it and kept as a branch; each index points to the branch it stands in,
 * so the branch must outlive it. refresh() compares kept branches with what the source says now
 * and reports the differences, removals before insertions. The last cell and the signs that open
 * rows are remembered too, and go stale when the source changes.
 */
#include "windows/native/Rows.h"

#include <QFont>
#include <QPalette>
#include <unordered_set>

#include "windows/native/LabelDelegate.h"
#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"

namespace native {

// Held in branches_ by unique_ptr, so its address stays the same when the map grows. Indexes and
// the `above` of inner branches rely on that.
struct Rows::Branch {
  RowId id;
  /// In which the row itself stands; null for the outermost.
  const Branch* above;
  std::vector<RowId> rows;

  /// Made when somebody looks for many rows: one or two are found as quickly without it.
  mutable std::unordered_map<RowId, int> places = {};
  mutable int searches = 0;

  // Needed after every change of `rows`, or placeOf() would go on telling the old places.
  void forgetPlaces() {
    places.clear();
    searches = 0;
  }
  // The first eight searches since the last change walk through the rows; the ninth fills
  // `places`, and from then on the map answers. -1 means that the row isn't in this branch.
  int placeOf(RowId row) const {
    constexpr int fewSearches = 8;
    if (places.empty() && searches < fewSearches) {
      ++searches;
      const auto found = std::ranges::find(rows, row);
      return found == rows.end() ? -1 : int(found - rows.begin());
    }
    if (places.empty()) {
      for (int i = 0; i < int(rows.size()); ++i) places.emplace(rows[i], i);
    }
    const auto found = places.find(row);
    return found == places.end() ? -1 : found->second;
  }
};

namespace {

/// Rows that go, and those that stand in their place afterwards.
struct Change {
  // `end` and `newEnd` lie one behind the last row. With `first` equal to `end` rows only come,
  // with `newFirst` equal to `newEnd` they only go.
  int first, end;
  int newFirst, newEnd;
};

/// Rows between two changes stay, and with them the field in which the user edits a name. Where
/// much is different the last change reaches to the end of that.
std::vector<Change> changesBetween(const std::vector<RowId>& old, const std::vector<RowId>& now) {
  // Example: from 1 2 3 4 5 to 1 3 4 6 5 the common 5 at the end is cut off first. Then {1, 2, 1,
  // 1} lets 2 go, and {4, 4, 3, 4} brings 6 in at place 3.
  constexpr std::size_t mostChanges = 8;
  // Bounds a search whose cost grows with the square of the steps: lists with little in common are
  // soon given up as one big change.
  constexpr int farthest = 200;
  int end = int(old.size()), newEnd = int(now.size());
  while (end > 0 && newEnd > 0 && old[end - 1] == now[newEnd - 1]) --end, --newEnd;
  std::vector<Change> changes;
  for (int i = 0, j = 0;;) {
    while (i < end && j < newEnd && old[i] == now[j]) ++i, ++j;
    if (i == end && j == newEnd) return changes;
    // Finds the nearest row that both lists still have. Of `steps` rows passed over, `gone` are in
    // the old list and the others in the new one; `gone` starts high enough to keep `place` from
    // running past newEnd.
    const auto nearestInBoth = [&]() -> Change {
      for (int steps = 1; steps <= farthest && changes.size() + 1 < mostChanges; ++steps) {
        for (int gone = std::max(0, steps - (newEnd - j)); gone <= steps && i + gone < end;
             ++gone) {
          const int place = j + steps - gone;
          if (place < newEnd && old[i + gone] == now[place]) return {i, i + gone, j, place};
        }
      }
      return {i, end, j, newEnd};
    };
    changes.push_back(nearestInBoth());
    i = changes.back().end;
    j = changes.back().newEnd;
  }
}

}  // namespace

Rows::Rows(QObject* parent) : QAbstractItemModel(parent) {}
Rows::~Rows() = default;

void Rows::setSource(std::shared_ptr<RowModel> source) {
  // The branches go inside the reset, since indexes that Qt still holds point into them.
  beginResetModel();
  source_ = std::move(source);
  branches_.clear();
  signs_.clear();
  asked_.reset();
  endResetModel();
}

void Rows::setTitles(std::vector<std::string> titles) {
  beginResetModel();
  titles_ = std::move(titles);
  endResetModel();
}

// Asks the source on the first visit, even from const methods such as rowCount() and index(). An
// invalid `parent` stands for topRow, and its null pointer becomes the `above` of the outermost
// branch.
Rows::Branch* Rows::branchOf(const QModelIndex& parent) const {
  const RowId row = idOf(parent);
  auto& branch = branches_[row];
  if (!branch) {
    branch.reset(new Branch{row, static_cast<const Branch*>(parent.internalPointer()),
                            source_ ? source_->rowsIn(row) : std::vector<RowId>()});
  }
  return branch.get();
}

bool Rows::mayHaveChanged(RowId row) const {
  if (!source_ || branches_.contains(row)) return source_ != nullptr;
  // Nobody has looked into it, but the sign that opens it may be new, or have gone.
  const auto sign = signs_.find(row);
  return sign != signs_.end() && sign->second != source_->hasRows(row);
}

void Rows::refresh(RowId row, bool withBranches) {
  asked_.reset();
  if (!mayHaveChanged(row)) return;
  if (!branches_.contains(row)) {
    // hasChildren() will ask afresh. No rows are known here, so none can be inserted or removed:
    // only the sign has to be laid out again.
    signs_.erase(row);
    emit layoutChanged();
    return;
  }
  struct Fresh {
    RowId branch;
    std::vector<RowId> rows;
    std::vector<Change> changes = {};
  };
  // The source is asked about all branches before Qt hears of anything. Views answer signals by
  // asking for rows, which may add to branches_, and remove() erases from it: a loop over the map
  // must not be running then.
  std::vector<Fresh> fresh;
  for (const auto& [id, branch] : branches_) {
    if (id == row || withBranches) fresh.push_back({id, source_->rowsIn(id)});
  }
  // All that goes first: a row may have moved into another one, and Qt must not find it twice.
  for (Fresh& each : fresh) {
    const auto found = branches_.find(each.branch);
    // It went with a row that was removed from another branch.
    if (found == branches_.end()) continue;
    each.changes = changesBetween(found->second->rows, each.rows);
    // From the last change to the first, so that the places of those still to be removed stay
    // right.
    for (auto change = each.changes.rbegin(); change != each.changes.rend(); ++change)
      remove(*found->second, change->first, change->end);
  }
  for (const Fresh& each : fresh) {
    const auto found = branches_.find(each.branch);
    if (found == branches_.end()) continue;
    Branch& branch = *found->second;
    // From the first change to the last: everything before newFirst is then as in the new list,
    // and one place serves both.
    for (const Change& change : each.changes)
      insert(branch, each.rows, change.newFirst, change.newEnd);
    if (branch.rows.empty()) continue;
    // Rows that stayed may show something else now, so the whole branch is reported.
    emit dataChanged(createIndex(0, 0, &branch),
                     createIndex(int(branch.rows.size()) - 1, columnCount() - 1, &branch));
  }
}

void Rows::remove(Branch& branch, int first, int end) {
  if (first >= end) return;
  beginRemoveRows(indexOf(branch), first, end - 1);
  std::unordered_set<RowId> gone(branch.rows.begin() + first, branch.rows.begin() + end);
  branch.rows.erase(branch.rows.begin() + first, branch.rows.begin() + end);
  branch.forgetPlaces();
  endRemoveRows();
  // Climbs from a branch until it meets the one that stands directly in `branch`, and asks whether
  // the row of that one has gone. So branches at any depth are found.
  const auto lies = [&](const Branch& each) {
    for (const Branch* above = &each; above->above; above = above->above) {
      if (above->above == &branch && gone.contains(above->id)) return true;
    }
    return false;
  };
  // Collected first and erased afterwards, because lies() follows `above` through branches that
  // may themselves be on the list. All this waits for endRemoveRows(), as Qt may still ask for
  // parents of indexes below while rows are being removed.
  std::vector<RowId> below;
  for (const auto& [id, each] : branches_) {
    if (lies(*each)) below.push_back(id);
  }
  for (const RowId id : below) branches_.erase(id);
}

void Rows::insert(Branch& branch, const std::vector<RowId>& now, int first, int end) {
  if (first >= end) return;
  beginInsertRows(indexOf(branch), first, end - 1);
  branch.rows.insert(branch.rows.begin() + first, now.begin() + first, now.begin() + end);
  branch.forgetPlaces();
  endInsertRows();
}

RowId Rows::idOf(const QModelIndex& index) {
  return index.isValid() ? static_cast<const Branch*>(index.internalPointer())->rows[index.row()]
                         : topRow;
}

// With `opens` it climbs to a branch that is known and fills the missing ones on the way back,
// asking the source for each. That expands nothing in the view.
QModelIndex Rows::indexOf(RowId row, bool opens) const {
  if (row == topRow || !source_) return {};
  const RowId above = source_->parentOf(row);
  auto holder = branches_.find(above);
  if (holder == branches_.end()) {
    const QModelIndex parent = opens ? indexOf(above, true) : QModelIndex();
    if (!opens || (above != topRow && !parent.isValid())) return {};
    branchOf(parent);
    holder = branches_.find(above);
  }
  const int place = holder->second->placeOf(row);
  return place < 0 ? QModelIndex() : createIndex(place, 0, holder->second.get());
}

QModelIndex Rows::indexOf(const Branch& branch) const {
  return branch.above ? createIndex(branch.above->placeOf(branch.id), 0, branch.above)
                      : QModelIndex();
}

QModelIndex Rows::index(int place, int column, const QModelIndex& parent) const {
  if (place < 0 || column < 0 || column >= columnCount()) return {};
  Branch* const branch = branchOf(parent);
  return place < int(branch->rows.size()) ? createIndex(place, column, branch) : QModelIndex();
}

QModelIndex Rows::parent(const QModelIndex& index) const {
  return index.isValid() ? indexOf(*static_cast<const Branch*>(index.internalPointer()))
                         : QModelIndex();
}

// By Qt's custom for trees only column 0 has rows below it.
int Rows::rowCount(const QModelIndex& parent) const {
  return parent.column() > 0 ? 0 : int(branchOf(parent)->rows.size());
}

int Rows::columnCount(const QModelIndex&) const {
  return int(titles_.size());
}

// Answers without fetching the rows themselves, and keeps the answer for mayHaveChanged() to
// compare.
bool Rows::hasChildren(const QModelIndex& parent) const {
  if (!source_ || parent.column() > 0) return false;
  if (!parent.isValid()) return true;
  const RowId row = idOf(parent);
  return signs_[row] = source_->hasRows(row);
}

// The reference holds until another cell is asked for or asked_ is reset: take what is needed from
// one cell before looking at the next.
const RowCell& Rows::cellAt(const QModelIndex& index) const {
  const RowId row = idOf(index);
  if (!asked_ || asked_->row != row || asked_->column != index.column()) {
    asked_ = Asked{row, index.column(), source_ ? source_->cell(row, index.column()) : RowCell()};
  }
  return asked_->cell;
}

QVariant Rows::data(const QModelIndex& index, int role) const {
  if (!index.isValid() || !source_) return {};
  const RowCell& cell = cellAt(index);
  switch (role) {
    case Qt::DisplayRole:
      return toQt(cell.text);
    case Qt::EditRole:
      return toQt(cell.edited.value_or(cell.text));
    case Qt::DecorationRole:
      if (cell.picture) return toPixmap(cell.picture);
      return cell.icon.empty() ? QVariant() : QVariant(themeIcon(cell.icon));
    case LabelDelegate::endingRole:
      return toQt(cell.ending).size();
    case LabelDelegate::choicesRole: {
      QStringList choices;
      for (const std::string& each : cell.choices) choices.append(toQt(each));
      return choices;
    }
    case Qt::CheckStateRole:
      // No value means no box; Unchecked would draw an empty one.
      if (!cell.tick) return {};
      return *cell.tick ? Qt::Checked : Qt::Unchecked;
    case Qt::FontRole: {
      if (!cell.isBold && !cell.isItalic) return {};
      QFont font;
      font.setBold(cell.isBold);
      font.setItalic(cell.isItalic);
      return font;
    }
    case Qt::ForegroundRole:
      if (cell.isAccented) return QPalette().brush(QPalette::Highlight);
      return cell.isFaint ? QVariant(QPalette().brush(QPalette::PlaceholderText)) : QVariant();
    default:
      return {};
  }
}

QModelIndexList Rows::match(const QModelIndex& start, int role, const QVariant& value, int hits,
                            Qt::MatchFlags flags) const {
  if (!isSearchable()) return QAbstractItemModel::match(start, role, value, hits, flags);
  // Goes through the rows of one parent from `start` on and round to those before it: of 5 rows
  // with `start` at 3 it tries 3, 4, 0, 1, 2. The first hit ends it, whatever `hits` and `flags`
  // say.
  const int count = rowCount(start.parent());
  for (int step = 0; step < count; ++step) {
    const QModelIndex each = start.sibling((start.row() + step) % count, 0);
    const QString name = toQt(source_->searchName(idOf(each)));
    if (name.startsWith(value.toString(), Qt::CaseInsensitive)) return {each};
  }
  return {};
}

bool Rows::setData(const QModelIndex& index, const QVariant& value, int role) {
  if (!index.isValid() || !source_) return false;
  // Noted before the source is told, because `index` may be out of date after that.
  const RowId row = idOf(index);
  if (role == Qt::CheckStateRole) {
    source_->tick(row, index.column(), value.toInt() == Qt::Checked);
  } else if (role == Qt::EditRole && value.toString() != data(index, role).toString()) {
    source_->edit(row, index.column(), value.toString().toStdString());
  } else {
    // Also for an edit that leaves the text as it was: neither the source nor onSet hears of it.
    return false;
  }
  // The model may have moved it meanwhile.
  asked_.reset();
  if (const QModelIndex now = indexOf(row); now.isValid()) {
    emit dataChanged(now, now.siblingAtColumn(columnCount() - 1));
  }
  if (onSet) onSet();
  return true;
}

bool Rows::mayEdit(const QModelIndex& index) const {
  return index.isValid() && source_ && cellAt(index).isEditable;
}

bool Rows::mayChoose(const QModelIndex& index) const {
  return index.isValid() && source_ && source_->canChoose(idOf(index));
}

QVariant Rows::headerData(int section, Qt::Orientation orientation, int role) const {
  if (orientation == Qt::Vertical && role == Qt::DisplayRole && source_) {
    const std::string title = source_->title(idOf(index(section, 0)));
    // Rows without a title are numbered from 1.
    return title.empty() ? QVariant(section + 1) : QVariant(toQt(title));
  }
  const bool isTitle = orientation == Qt::Horizontal && role == Qt::DisplayRole && section >= 0 &&
                       section < columnCount();
  return isTitle ? QVariant(toQt(titles_[section])) : QVariant();
}

Qt::ItemFlags Rows::flags(const QModelIndex& index) const {
  // Qt asks this of all rows, out of sight too: whether a cell can be edited is told by mayEdit().
  Qt::ItemFlags flags = QAbstractItemModel::flags(index);
  if (isDraggable_) flags |= Qt::ItemIsDragEnabled;
  return index.isValid() ? flags | Qt::ItemIsEditable | Qt::ItemIsUserCheckable : flags;
}

}  // namespace native
