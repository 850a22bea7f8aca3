// Colour styles with their shades as the rows of a tree. Those of other drawings stand below the
// titles of these, behind all others.
#pragma once

#include "module/docview/WVGDoc.h"
#include "styles/ColourStyles.h"
#include "windows/controls/RowModel.h"

class ColourStyleRows : public RowModel {
 public:
  /// All of them, or only some with their shades.
  void show(styles::ColourStyles styles,
            std::optional<std::vector<styles::ColourStyleId>> only = {});
  const styles::ColourStyles& styles() const { return styles_; }

  struct Drawing {
    WVGDoc* document = nullptr;
    std::string title;
    styles::ColourStyles styles;

    friend bool operator==(const Drawing&, const Drawing&) = default;
  };
  void showOthers(std::vector<Drawing> others) { others_ = std::move(others); }
  const std::vector<Drawing>& others() const { return others_; }
  /// Null for a row that is no style of another drawing.
  const styles::ColourStyle* findInOthers(RowId row) const;
  /// The drawing that a row belongs to, among the others; none for one of this drawing.
  std::optional<std::size_t> drawingOf(RowId row) const;
  /// Those of the drawing that a row belongs to.
  const styles::ColourStyles& stylesAround(RowId row) const;
  RowId rowOf(const WVGDoc& document, styles::ColourStyleId style) const;

  std::function<void(RowId row, const std::string& name)> renamed;

  std::vector<RowId> rowsIn(RowId parent) const override;
  RowCell cell(RowId row, int column) const override;
  bool hasRows(RowId row) const override;
  RowId parentOf(RowId row) const override;
  void edit(RowId row, int column, const std::string& text) override;

 private:
  styles::ColourStyles styles_;
  std::vector<Drawing> others_;
  std::optional<std::vector<styles::ColourStyleId>> only_;
};
