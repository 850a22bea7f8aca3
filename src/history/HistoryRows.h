// The steps of the active drawing as rows: its beginning, what can be undone, what can be redone.
#pragma once

#include "windows/controls/RowModel.h"

class CTransactionMgr;

class HistoryRows : public RowModel {
 public:
  /// The row that stands for the drawing as it is.
  static RowId present();

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  /// The page sorter goes back to its first step, and no further.
  bool canChoose(RowId row) const override;
};
