/*
 * Keeps what a folder holds in items_ and derives from it shown_, the rows that the lists get to
 * see. A row is an index into items_ and stays with its item, so sorting and hiding touch shown_
 * alone. Whatever changes the items, the order or the showing of hidden ones has to end in
 * arrange(), except clear(), which empties both. The text of a cell is made when it is asked for,
 * and the tips and the sorting by kind or detail use that same text.
 */
#include "module/scrapbook/FolderModel.h"

#include "base/UserText.h"
#include "filters/FormatNames.h"
#include "filters/WFilterManager.h"

namespace scrapbook {

// An item that brings its own kind keeps it, and folders are asked about one by one. For other
// files the answer is remembered by ending: once "a.png" has been looked up, "b.png" gets the same
// without asking the filters. Endings are compared as they are written, so ".PNG" has an entry of
// its own.
folders::Kind kindOfFile(const folders::Item& item) {
  static std::unordered_map<std::string, folders::Kind> known;
  if (!item.kind.empty()) return {item.kind, item.icon};
  if (item.isFolder) return folders::kindOf(item);
  const std::string ending = std::filesystem::path(item.nameOfFile()).extension().string();
  if (const auto found = known.find(ending); found != known.end()) return found->second;
  const filters::Filter* const filter = WFilterManager::instance().ofName(item.nameOfFile());
  const bool isOwn = filter && filter->format().nature == filters::Format::Nature::native;
  return known[ending] = isOwn
                             ? folders::Kind{filters::nameOf(filter->format()), "x-office-drawing"}
                             : folders::kindOf(item);
}

void FolderModel::clear() {
  items_.clear();
  shown_.clear();
}

void FolderModel::add(std::vector<ListedItem> some) {
  items_.reserve(items_.size() + some.size());
  for (ListedItem& each : some) items_.emplace_back(std::move(each));
  arrange();
}

// Matches old and new items by address. With a, b, c in rows 0 to 2 and b, d coming in, b stays in
// row 1, d gets row 3, and rows 0 and 2 are left empty. Selections that hold row numbers therefore
// still mean the same items.
void FolderModel::replaceAll(std::vector<ListedItem> items) {
  std::unordered_map<std::string, RowId> before;
  for (RowId row = 0; row < items_.size(); ++row) {
    if (items_[row]) before.emplace(items_[row]->item.address, row);
  }
  std::vector<std::optional<ListedItem>> now(items_.size());
  for (ListedItem& each : items) {
    const auto same = before.find(each.item.address);
    if (same == before.end()) {
      now.emplace_back(std::move(each));
    } else {
      now[same->second] = std::move(each);
    }
  }
  items_ = std::move(now);
  arrange();
}

void FolderModel::setOrder(const Order& order) {
  order_ = order;
  arrange();
}

void FolderModel::showHidden(bool on) {
  showsHidden_ = on;
  arrange();
}

void FolderModel::arrange() {
  shown_.clear();
  for (RowId row = 0; row < items_.size(); ++row) {
    if (items_[row] && (showsHidden_ || !items_[row]->item.isHidden)) shown_.push_back(row);
  }
  // Without a column the rows stay in the order of items_, which is the order of arrival.
  if (!order_.column) return;
  const auto byName = [this](RowId a, RowId b) { return items_[a]->key < items_[b]->key; };
  const auto sortBy = [this](const auto& isBefore) {
    // Folders come first, whichever way the rest is ordered.
    std::ranges::stable_sort(shown_, [&](RowId a, RowId b) {
      // To descend, the arguments are swapped instead of the result being reversed. That keeps
      // folders on top and leaves equal items in the order they had before.
      const bool isFolder = items_[a]->item.isFolder;
      if (isFolder != items_[b]->item.isFolder) return isFolder;
      return order_.isDescending ? isBefore(b, a) : isBefore(a, b);
    });
  };
  if (order_.column == Column::name) return sortBy(byName);
  // Sorting by name first settles ties, since the second sort is stable. With a and b of 5 bytes
  // and c of 9, descending by size gives c, a, b.
  std::ranges::stable_sort(shown_, byName);
  std::unordered_map<RowId, SortKey> texts;
  // Keys for these columns are made once for each row, as making them in the comparison would
  // build the cell again and again. Size and date are compared as values, not as text.
  if (order_.column == Column::kind || order_.column > Column::changed) {
    for (const RowId row : shown_) texts.emplace(row, cell(row, int(*order_.column)).text);
  }
  sortBy([&](RowId a, RowId b) {
    switch (*order_.column) {
      case Column::size:
        return items_[a]->item.size < items_[b]->item.size;
      case Column::changed:
        return items_[a]->item.changed < items_[b]->item.changed;
      default:
        return texts.at(a) < texts.at(b);
    }
  });
}

// Points into items_, so it is good only until items are next added, replaced or cleared.
const folders::Item* FolderModel::item(RowId row) const {
  return row < items_.size() && items_[row] ? &items_[row]->item : nullptr;
}

// Searches all items, hidden ones too, so a row found here need not be among those of rowsIn().
RowId FolderModel::rowOf(const std::string& address) const {
  const auto found = std::ranges::find_if(
      items_, [&](const auto& each) { return each && each->item.address == address; });
  return found == items_.end() ? topRow : RowId(found - items_.begin());
}

// The list is flat: no row has others below it.
std::vector<RowId> FolderModel::rowsIn(RowId parent) const {
  return parent == topRow ? shown_ : std::vector<RowId>();
}

RowCell FolderModel::cell(RowId row, int column) const {
  const folders::Item* const found = item(row);
  if (!found) return {};
  RowCell cell;
  switch (Column(column)) {
    case Column::name:
      cell.text = found->name;
      cell.isEditable = found->canRename;
      if (!found->isFolder) cell.ending = std::filesystem::path(found->name).extension().string();
      // Where there is no picture, or none yet, the icon steps in.
      if (picture) cell.picture = picture(*found);
      if (!cell.picture) cell.icon = found->icon.empty() ? kindOfFile(*found).icon : found->icon;
      break;
    case Column::size:
      if (found->size) cell.text = fileSizeText(*found->size);
      break;
    case Column::kind:
      cell.text = kindOfFile(*found).name;
      break;
    case Column::changed:
      if (found->changed) cell.text = timeText(*found->changed);
      break;
    default:
      // Details are counted from firstDetail, which is 4: column 5 shows details[1]. A column
      // beyond what this item has stays blank.
      if (const auto detail = std::size_t(column) - std::size_t(Column::firstDetail);
          detail < found->details.size()) {
        cell.text = found->details[detail];
      }
  }
  cell.isFaint = found->isHidden;
  cell.isItalic = found->isLink;
  return cell;
}

std::string FolderModel::tip(RowId row) const {
  const folders::Item* const found = item(row);
  if (!found) return {};
  std::string text = found->name;
  for (const Column column : {Column::kind, Column::size, Column::changed}) {
    if (const std::string more = cell(row, int(column)).text; !more.empty()) text += '\n' + more;
  }
  // What a search has found can lie anywhere.
  if (!found->details.empty()) text += '\n' + found->address;
  return text;
}

std::string FolderModel::searchName(RowId row) const {
  const folders::Item* const found = item(row);
  return found ? found->name : std::string();
}

// Passes the wish on and leaves the item as it is; the new name shows once the items are replaced.
void FolderModel::edit(RowId row, int column, const std::string& text) {
  if (Column(column) == Column::name && renamed) renamed(row, text);
}

}  // namespace scrapbook
