// Colour styles with their shades as the rows of a tree.
#pragma once

#include "styles/ColourStyles.h"
#include "windows/controls/RowModel.h"

class ColourStyleRows : public RowModel {
 public:
  /// All of them, or only some with their shades.
  void show(styles::ColourStyles styles,
            std::optional<std::vector<styles::ColourStyleId>> only = {});
  const styles::ColourStyles& styles() const { return styles_; }

  std::function<void(styles::ColourStyleId style, const std::string& name)> renamed;

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  bool hasRows(RowId row) const override;
  RowId parentOf(RowId row) const override;
  void edit(RowId row, int column, const std::string& text) override;

 private:
  styles::ColourStyles styles_;
  std::optional<std::vector<styles::ColourStyleId>> only_;
};
