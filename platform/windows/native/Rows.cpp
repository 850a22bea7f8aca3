#include "windows/native/Rows.h"

#include <QFont>
#include <QPalette>
#include <unordered_set>

#include "windows/native/LabelDelegate.h"
#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"

namespace native {

struct Rows::Branch {
  RowId id;
  /// In which the row itself stands; null for the outermost.
  const Branch* above;
  std::vector<RowId> rows;

  /// Made when somebody looks for many rows: one or two are found as quickly without it.
  mutable std::unordered_map<RowId, int> places = {};
  mutable int searches = 0;

  void forgetPlaces() {
    places.clear();
    searches = 0;
  }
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

Rows::Rows(QObject* parent) : QAbstractItemModel(parent) {}
Rows::~Rows() = default;

void Rows::setSource(std::shared_ptr<RowModel> source) {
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

Rows::Branch* Rows::branchOf(const QModelIndex& parent) const {
  const RowId row = idOf(parent);
  auto& branch = branches_[row];
  if (!branch) {
    branch.reset(new Branch{row, static_cast<const Branch*>(parent.internalPointer()),
                            source_ ? source_->rowsIn(row) : std::vector<RowId>()});
  }
  return branch.get();
}

void Rows::refresh(RowId row, bool withBranches) {
  asked_.reset();
  if (!source_) return;
  if (!branches_.contains(row)) {
    // Nobody has looked into it, but the sign that opens it may be new, or have gone.
    const auto sign = signs_.find(row);
    if (sign != signs_.end() && sign->second != source_->hasRows(row)) {
      signs_.erase(sign);
      emit layoutChanged();
    }
    return;
  }
  struct Fresh {
    RowId branch;
    std::vector<RowId> rows;
    int first = 0;
    int atEnd = 0;
  };
  std::vector<Fresh> fresh;
  for (const auto& [id, branch] : branches_) {
    if (id == row || withBranches) fresh.push_back({id, source_->rowsIn(id)});
  }
  // All that goes first: a row may have moved into another one, and Qt must not find it twice.
  for (Fresh& each : fresh) {
    const auto found = branches_.find(each.branch);
    if (found == branches_.end()) continue;
    const std::vector<RowId>& old = found->second->rows;
    each.first = int(std::ranges::mismatch(old, each.rows).in1 - old.begin());
    const int shorter = int(std::min(old.size(), each.rows.size())) - each.first;
    while (each.atEnd < shorter && old.end()[-1 - each.atEnd] == each.rows.end()[-1 - each.atEnd]) {
      ++each.atEnd;
    }
    remove(*found->second, each.first, int(old.size()) - each.atEnd);
  }
  for (const Fresh& each : fresh) {
    const auto found = branches_.find(each.branch);
    if (found == branches_.end()) continue;
    insert(*found->second, each.rows, each.first, int(each.rows.size()) - each.atEnd);
  }
}

void Rows::remove(Branch& branch, int first, int end) {
  if (first >= end) return;
  beginRemoveRows(indexOf(branch), first, end - 1);
  std::unordered_set<RowId> gone(branch.rows.begin() + first, branch.rows.begin() + end);
  branch.rows.erase(branch.rows.begin() + first, branch.rows.begin() + end);
  branch.forgetPlaces();
  endRemoveRows();
  const auto lies = [&](const Branch& each) {
    for (const Branch* above = &each; above->above; above = above->above) {
      if (above->above == &branch && gone.contains(above->id)) return true;
    }
    return false;
  };
  std::vector<RowId> below;
  for (const auto& [id, each] : branches_) {
    if (lies(*each)) below.push_back(id);
  }
  for (const RowId id : below) branches_.erase(id);
}

void Rows::insert(Branch& branch, const std::vector<RowId>& now, int first, int end) {
  if (first < end) {
    beginInsertRows(indexOf(branch), first, end - 1);
    branch.rows.insert(branch.rows.begin() + first, now.begin() + first, now.begin() + end);
    branch.forgetPlaces();
    endInsertRows();
  }
  if (branch.rows.empty()) return;
  emit dataChanged(createIndex(0, 0, &branch),
                   createIndex(int(branch.rows.size()) - 1, columnCount() - 1, &branch));
}

RowId Rows::idOf(const QModelIndex& index) {
  return index.isValid() ? static_cast<const Branch*>(index.internalPointer())->rows[index.row()]
                         : topRow;
}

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

int Rows::rowCount(const QModelIndex& parent) const {
  return parent.column() > 0 ? 0 : int(branchOf(parent)->rows.size());
}

int Rows::columnCount(const QModelIndex&) const {
  return int(titles_.size());
}

bool Rows::hasChildren(const QModelIndex& parent) const {
  if (!source_ || parent.column() > 0) return false;
  if (!parent.isValid()) return true;
  const RowId row = idOf(parent);
  return signs_[row] = source_->hasRows(row);
}

const RowCell& Rows::cellAt(const QModelIndex& index) const {
  const RowId row = idOf(index);
  if (!asked_ || asked_->row != row || asked_->column != index.column()) {
    asked_ = Asked{row, index.column(), source_->cell(row, index.column())};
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
  const RowId row = idOf(index);
  if (role == Qt::CheckStateRole) {
    source_->tick(row, index.column(), value.toInt() == Qt::Checked);
  } else if (role == Qt::EditRole && value.toString() != data(index, role).toString()) {
    source_->edit(row, index.column(), value.toString().toStdString());
  } else {
    return false;
  }
  // The model may have moved it meanwhile.
  asked_.reset();
  if (const QModelIndex now = indexOf(row); now.isValid()) {
    emit dataChanged(now, now.siblingAtColumn(columnCount() - 1));
  }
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
