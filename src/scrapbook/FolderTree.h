// The folders below the places where the user begins, as a tree. What is in one is read when it is
// opened.
#pragma once

#include <map>

#include "module/scrapbook/Listing.h"

namespace scrapbook {

class FolderTree : public RowModel {
 public:
  /// The window gets `message` when takeNews() is due.
  FolderTree(HWND window, UINT message) : window_(window), message_(message) {}

  /// The user has given a folder another name.
  std::function<void(RowId, const std::string& name)> renamed;

  /// Takes what threads have read, and answers whose rows are new.
  std::vector<RowId> takeNews();
  /// Null for a row that has gone.
  const folders::Item* item(RowId row) const;
  /// The row of a folder. If it is not here yet, the one on the way to it that is, and what is in
  /// that is being read: ask again after the next news. topRow for a folder that lies elsewhere.
  struct Found {
    RowId row = topRow;
    bool isThere = false;
    /// All that is on the way has been read, and it was not among that, as hidden folders are not.
    bool isMissing = false;
  };
  Found find(const std::string& address);

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  void edit(RowId row, int column, const std::string& text) override;
  bool hasRows(RowId row) const override;
  RowId parentOf(RowId row) const override;

 private:
  struct Branch {
    folders::Item item;
    RowId parent = topRow;
    /// None before anybody has looked.
    std::optional<std::vector<RowId>> rows = {};
    Listing listing = {};
    /// Once it has answered.
    Subscription watch = {};
  };

  void read(RowId row, Branch& branch) const;
  void fill(RowId row, Branch& branch, std::vector<ListedItem> items);
  void follow(RowId row, Branch& branch);

  HWND window_;
  UINT message_;
  /// Under topRow the places. Looking into a folder begins to read it.
  mutable std::map<RowId, Branch> branches_;
  RowId next_ = 0;
};

}  // namespace scrapbook
