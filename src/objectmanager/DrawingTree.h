// A drawing as a tree: pages, their layers, and what lies on these, the frontmost first.
#pragma once

#include "document/Version.h"
#include "windows/controls/RowModel.h"

class DrawingTree : public RowModel {
 public:
  /// The drawing as it is now; without any there are no rows.
  void show(std::optional<document::Version> version) { version_ = std::move(version); }

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  bool hasRows(RowId row) const override;
  RowId parentOf(RowId row) const override;

 private:
  const document::Node* find(RowId row) const { return version_ ? version_->find(row) : nullptr; }

  std::optional<document::Version> version_;
};
