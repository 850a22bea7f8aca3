// The files of a folder as the lists show them, in the order that the user wants.
#pragma once

#include <functional>
#include <unordered_map>

#include "base/SortKey.h"
#include "folders/Folder.h"
#include "windows/controls/RowModel.h"

namespace scrapbook {

/// Behind the last one stand the details that a folder has of its own.
enum class Column { name, size, kind, changed, firstDetail };

struct Order {
  /// None leaves the order in which they have come.
  std::optional<Column> column = Column::name;
  bool isDescending = false;

  friend bool operator==(const Order&, const Order&) = default;
};

/// With what it costs time to find out, so that a thread can do it.
struct ListedItem {
  ListedItem() = default;
  explicit ListedItem(folders::Item of) : item(std::move(of)), key(item.name) {}

  folders::Item item;
  SortKey key;
};

/// Also of the program's own files, which the desktop may not know.
folders::Kind kindOfFile(const folders::Item& item);

class FolderModel : public RowModel {
 public:
  /// In place of the icon; none where there is none, or not yet.
  std::function<CBitmap(const folders::Item&)> picture;
  /// The user has given an item another name.
  std::function<void(RowId, const std::string& name)> renamed;

  void clear();
  void add(std::vector<ListedItem> some);
  /// Those that were there before keep their rows.
  void replaceAll(std::vector<ListedItem> items);
  void setOrder(const Order& order);
  const Order& order() const { return order_; }
  void showHidden(bool on);
  bool showsHidden() const { return showsHidden_; }

  std::size_t count() const { return shown_.size(); }
  /// Null for a row that has gone.
  const folders::Item* item(RowId row) const;
  /// topRow when nothing in the folder has that address.
  RowId rowOf(const std::string& address) const;

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  /// What a look without columns leaves out.
  std::string tip(RowId row) const override;
  void edit(RowId row, int column, const std::string& text) override;
  bool isSearchable() const override { return true; }
  std::string searchName(RowId row) const override;

 private:
  void arrange();

  /// Rows are never used again, so those that have gone leave their place empty.
  std::vector<std::optional<ListedItem>> items_;
  std::vector<RowId> shown_;
  Order order_;
  bool showsHidden_ = false;
};

}  // namespace scrapbook
