// Names and values in a table.
#pragma once

#include "module/documentinfo/Report.h"
#include "windows/controls/RowModel.h"

class ReportRows : public RowModel {
 public:
  documentinfo::Lines lines;

  std::vector<RowId> rowsIn(RowId parent) const override {
    std::vector<RowId> rows;
    for (RowId row = 0; parent == topRow && row < lines.size(); ++row) rows.push_back(row);
    return rows;
  }
  RowCell cell(RowId row, int column) const override {
    const documentinfo::Line& line = lines[row];
    return {.text = column == 0 ? line.name : line.value, .isBold = line.isHeading};
  }
};
