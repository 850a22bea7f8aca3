// Rows of a model as pictures with their names: "RowIcons" in Qt Designer. It tells its dialog what
// CRowsCtrl tells, and asks only for what is in sight.
#pragma once

#include "windows/controls/CRowsCtrl.h"

struct IconsLook {
  /// Of the pictures, in pixels of the desktop.
  int side = 64;
  /// Or beside them.
  bool hasNamesBelow = true;
  /// One column after the other, or row after row.
  bool goesDown = false;

  friend bool operator==(const IconsLook&, const IconsLook&) = default;
};

class CIconsCtrl : public CWnd {
 public:
  void SetLook(const IconsLook& look);
  /// Only the outermost rows are shown, by their first cells. Null for none.
  void SetModel(std::shared_ptr<RowModel> model);
  /// What is chosen and still there stays so.
  void Refresh();
  /// Cells say something else, but the rows are the same.
  void RefreshCells();

  std::vector<RowId> selectedRows() const;
  RowId currentRow() const;
  /// Tells nobody.
  void SelectRows(const std::vector<RowId>& rows);
  void EnsureVisible(RowId row);
  void EditCell(RowId row);
  RowId HitTest(PixelPoint point) const;
  PixelRect GetRowRect(RowId row) const;
  void SetDraggable(bool on = true);
  /// Marks a row into which something would be dropped; topRow for none.
  void ShowSpot(RowId row);

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
