// All links of a drawing in a table: by pages, and on each page by their names. It follows the
// drawing at the cost of what has changed.
#pragma once

#include <functional>
#include <optional>
#include <unordered_map>

#include "module/docview/WVGDoc.h"
#include "module/links/Links.h"
#include "windows/controls/RowModel.h"

namespace links {

class LinkList : public RowModel {
 public:
  enum Column { stateColumn, nameColumn, pageColumn };
  struct Entry {
    Link link;
    document::NodeId node = document::noNode;
    document::NodeId page = document::noNode;
    LinkState state = LinkState::unchecked;
    /// By which the list is ordered.
    std::string order;
    /// Of the bitmap or symbol, made when it is first seen.
    mutable std::optional<CBitmap> picture = {};
  };

  /// Null for none. Answers the rows that are new, and those whose objects have changed. A row
  /// stays the same as long as its object has a link, so that it stays selected.
  std::vector<RowId> follow(const WVGDoc* document);
  /// Forgets what it knows, and looks at the whole drawing again.
  std::vector<RowId> rebuild(const WVGDoc* document);

  /// Null for a row that has gone.
  const Entry* find(RowId row) const;
  void setState(RowId row, LinkState state);
  /// How wide and high the pictures of bitmaps and symbols are.
  void setPictureSide(int side);
  const std::vector<RowId>& rows() const { return rows_; }

  std::vector<RowId> rowsIn(RowId) const override { return rows_; }
  RowCell cell(RowId row, int column) const override;
  /// Where it leads: names may be cut off.
  std::string tip(RowId row) const override;

 private:
  using Rows = std::vector<std::pair<RowId, Entry>>;
  /// In the rows that the object had before, as far as there were any.
  void add(const document::Node& node, const Rows& before, std::vector<RowId>& added);
  void addTree(const document::Node& node, std::vector<RowId>& added);
  Rows remove(document::NodeId node);
  /// False when they are as they were.
  bool numberPages();
  int pageNumber(document::NodeId page) const;
  bool isBefore(RowId a, RowId b) const;
  void insert(const std::vector<RowId>& added);

  CBitmap pictureOf(const Entry& entry) const;

  int pictureSide_ = 16;
  const document::DocumentKey* drawing_ = nullptr;
  document::Version version_;
  /// Counted from 1.
  std::unordered_map<document::NodeId, int> pages_;
  std::unordered_map<RowId, Entry> entries_;
  std::unordered_map<document::NodeId, std::vector<RowId>> ofNodes_;
  std::vector<RowId> rows_;
  RowId last_ = 0;
};

}  // namespace links
