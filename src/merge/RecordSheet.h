// The records as a sheet: all of them, a row for each, or one with a row for each field. Behind the
// last record stands an empty row, in which the next one begins.
#pragma once

#include <functional>

#include "module/merge/CMergeData.h"
#include "windows/controls/CSheetCtrl.h"

namespace merge {

class RecordSheet : public RowModel {
 public:
  /// `changed` when there are more records.
  RecordSheet(CMergeData& data, std::function<void()> changed)
      : data_(data), changed_(std::move(changed)) {}

  /// The record that a form shows; nothing for the table.
  std::optional<std::size_t> shown;

  std::vector<RowColumn> columns() const;

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  std::string title(RowId row) const override;
  void edit(RowId row, int column, const std::string& text) override;
  void tick(RowId row, int column, bool on) override;

 private:
  CMergeData& data_;
  std::function<void()> changed_;
};

}  // namespace merge
