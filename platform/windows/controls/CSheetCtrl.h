// A sheet over a model, as spreadsheets have them: cells are chosen one by one, in blocks, rows and
// columns, and typing begins to edit. "RowSheet" in Qt Designer.
//
// Of the model it shows the outermost rows.
#pragma once

#include "windows/CWnd.h"
#include "windows/controls/CRowsCtrl.h"

struct SheetCell {
  RowId row = topRow;
  int column = 0;

  friend bool operator==(const SheetCell&, const SheetCell&) = default;
};

struct NMSHEET {
  enum class Request { cut, copy, paste, clear, undo, redo };

  SheetCell cell = {};
  /// Of a column that the user has made wider or narrower.
  int width = 0;
  /// The keys that every program has for these.
  Request request = Request::copy;
};
/// Another cell has the cursor, or other ones are chosen.
constexpr NotificationWith<NMSHEET> SHN_SELCHANGED{-621};
constexpr NotificationWith<NMSHEET> SHN_COLUMNWIDTH{-622};
constexpr NotificationWith<NMSHEET> SHN_REQUEST{-623};

class CSheetCtrl : public CWnd {
 public:
  /// A column without a width is as wide as what it shows.
  void SetColumns(const std::vector<RowColumn>& columns);
  void SetModel(std::shared_ptr<RowModel> model);
  /// Looks at everything again. The cursor stays where it is, as far as there still is such a cell.
  void Refresh();

  /// Row by row.
  std::vector<SheetCell> selectedCells() const;
  SheetCell currentCell() const;
  void SelectCells(const SheetCell& from, const SheetCell& to);
  void EditCell(const SheetCell& cell);
  PixelRect GetCellRect(const SheetCell& cell) const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
