/*
 * Keeps a tree of folders that grows as it is looked into. rowsIn() starts to read a branch that
 * nobody has asked for yet and answers with no rows; when the window gets its message, takeNews()
 * collects what has come, fill() turns it into rows and follow() watches the folder so that
 * changes have it read again. A folder keeps its row number as long as it stays in its parent,
 * which the numbers from next_ and the matching by address in fill() see to.
 */
#include "module/scrapbook/FolderTree.h"

namespace scrapbook {

// Rows are set, though empty, before anything has been read: this marks the branch as asked for,
// so that rowsIn() does not start over with each call. Older rows stay until fill() replaces them.
// The address "" opens the places.
void FolderTree::read(RowId row, Branch& branch) const {
  const folders::FolderPtr folder = folders::open(row == topRow ? "" : branch.item.address);
  if (!branch.rows) branch.rows.emplace();
  if (folder) branch.listing = Listing(folder, window_, message_, false);
}

void FolderTree::fill(RowId row, Branch& branch, std::vector<ListedItem> items) {
  std::erase_if(items,
                [](const ListedItem& each) { return !each.item.isFolder || each.item.isHidden; });
  // The places have an order of their own.
  if (row != topRow) {
    std::ranges::stable_sort(
        items, [](const ListedItem& a, const ListedItem& b) { return a.key < b.key; });
  }
  // What is still in this map after the loop has gone. With rows 4 (a) and 5 (b), next_ at 9 and
  // b, c coming in, the rows become 5 and 9, and 4 is erased.
  std::map<std::string, RowId> before;
  for (const RowId each : *branch.rows) before.emplace(branches_.at(each).item.address, each);
  branch.rows->clear();
  for (ListedItem& each : items) {
    const auto same = before.find(each.item.address);
    const RowId id = same == before.end() ? next_++ : same->second;
    branch.rows->push_back(id);
    // May add to branches_. The reference `branch` outlives that because a std::map leaves its
    // other elements where they are.
    Branch& below = branches_[id];
    below.item = std::move(each.item);
    below.parent = row;
    if (same != before.end()) before.erase(same);
  }
  for (const auto& [address, gone] : before) branches_.erase(gone);
}

void FolderTree::follow(RowId row, Branch& branch) {
  const folders::FolderPtr folder =
      branch.watch ? nullptr : folders::open(row == topRow ? "" : branch.item.address);
  if (!folder) return;
  // The row is captured rather than the branch, which may have been erased by the time the folder
  // changes.
  branch.watch = folder->watch([this, row] {
    const auto changed = branches_.find(row);
    if (changed != branches_.end()) read(row, changed->second);
  });
}

std::vector<RowId> FolderTree::takeNews() {
  std::vector<RowId> news;
  // Collected first and filled in afterwards, since fill() adds to and erases from the map that
  // the loop above walks through.
  std::vector<std::pair<RowId, std::vector<ListedItem>>> read;
  for (auto& [row, branch] : branches_) {
    if (auto part = branch.listing.take()) read.emplace_back(row, std::move(part->items));
  }
  for (auto& [row, items] : read) {
    const auto branch = branches_.find(row);
    // Filling an earlier one may have erased this branch.
    if (branch == branches_.end()) continue;
    fill(row, branch->second, std::move(items));
    follow(row, branch->second);
    news.push_back(row);
  }
  return news;
}

const folders::Item* FolderTree::item(RowId row) const {
  const auto found = branches_.find(row);
  return row == topRow || found == branches_.end() ? nullptr : &found->second.item;
}

FolderTree::Found FolderTree::find(const std::string& address) {
  // From the folder up to the place that it lies below.
  std::vector<std::string> way;
  // For /a/b/c this gives /a/b/c, /a/b, /a and /, if each folder names the next as its parent. The
  // limit ends a chain of parents that goes round in circles.
  for (std::string each = address; !each.empty() && way.size() < 100;) {
    way.push_back(each);
    const folders::FolderPtr folder = folders::open(each);
    each = folder ? folder->parent() : std::string();
  }
  const std::vector<RowId> places = rowsIn(topRow);
  // The nearest place wins, as the search starts at the folder itself. With the places / and /a it
  // begins at /a (i = 2), then looks for /a/b and /a/b/c among the rows below.
  for (std::size_t i = 0; i < way.size(); ++i) {
    const auto isHere = [&](const std::string& wanted) {
      return [this, &wanted](RowId row) { return branches_.at(row).item.address == wanted; };
    };
    const auto place = std::ranges::find_if(places, isHere(way[i]));
    if (place == places.end()) continue;
    RowId row = *place;
    for (std::size_t step = i; step > 0; --step) {
      const std::vector<RowId> below = rowsIn(row);
      const auto next = std::ranges::find_if(below, isHere(way[step - 1]));
      // The way ends here. As rowsIn() has begun to read this row if need be, a later call can get
      // further, unless its listing is over already.
      if (next == below.end()) return {row, false, branches_.at(row).listing.isOver()};
      row = *next;
    }
    return {row, true};
  }
  return {};
}

// Also makes the branch of topRow, at the first call. The answer to a first look is empty, as
// read() only begins the work.
std::vector<RowId> FolderTree::rowsIn(RowId parent) const {
  Branch& branch = branches_[parent];
  if (!branch.rows) read(parent, branch);
  return *branch.rows;
}

RowCell FolderTree::cell(RowId row, int) const {
  const folders::Item* const found = item(row);
  if (!found) return {};
  return {.text = found->name,
          .icon = found->icon.empty() ? "folder" : found->icon,
          .isItalic = found->isLink,
          .isEditable = found->canRename};
}

void FolderTree::edit(RowId row, int, const std::string& text) {
  if (renamed) renamed(row, text);
}

// A folder that is unread or still being read counts as having rows, so that it can be opened at
// all.
bool FolderTree::hasRows(RowId row) const {
  const auto found = branches_.find(row);
  // Whether there is anything shows when it is opened.
  return found != branches_.end() &&
         (!found->second.rows || !found->second.listing.isOver() || !found->second.rows->empty());
}

RowId FolderTree::parentOf(RowId row) const {
  const auto found = branches_.find(row);
  return found == branches_.end() ? topRow : found->second.parent;
}

}  // namespace scrapbook
