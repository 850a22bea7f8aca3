// What objects say, as a table: a row for each object and, down to a chosen depth, for the members
// of groups; a column for each field; the totals at the end.
#pragma once

#include <map>
#include <unordered_map>

#include "document/DataFields.h"
#include "module/docview/WVGDoc.h"
#include "windows/controls/RowModel.h"

namespace objectmanager {

class DataTable : public RowModel {
 public:
  /// Of the row with the totals, which is no object's.
  static constexpr RowId totals = document::noNode;

  explicit DataTable(WVGDoc& document) : document_(document) {}

  /// `objects` in the order in which they are listed.
  void list(const std::vector<document::NodeId>& objects, int depth);
  /// The drawing as it is now, for the same rows as far as they are there.
  void refresh();

  const std::vector<document::DataField>& fields() const { return fields_; }
  WNodeHandle objectAt(RowId row) const { return document_.handle(row); }
  bool canEdit(RowId row, int column) const;
  /// "3: Material"; empty beside the table.
  std::string captionOf(RowId row, int column) const;
  /// Gives the fields the widths that these have. That is no step of the history.
  void setWidths(const std::vector<document::DataField>& fields);
  /// As other programs take it.
  std::string plainText(RowId row, int column) const;

  std::vector<RowId> rowsIn(RowId) const override;
  RowCell cell(RowId row, int column) const override;
  std::string title(RowId row) const override;
  void edit(RowId row, int column, const std::string& text) override;

 private:
  struct Line {
    document::NodeId object;
    int depth;
  };
  void add(const document::Node& object, int depth);
  const Line* lineOf(RowId row) const;
  /// None for a field that is not added up.
  std::optional<double> totalOf(int column) const;

  WVGDoc& document_;
  document::Version version_ = document_.latest();
  std::vector<document::DataField> fields_;
  std::vector<Line> lines_;
  std::unordered_map<RowId, std::size_t> places_;
  int deepest_ = 0;
  /// Added up when they are first seen.
  mutable std::map<int, std::optional<double>> sums_;
};

}  // namespace objectmanager
