// A tree or a table over a model: "RowTree" and "RowTable" in Qt Designer.
//
//   rows_ = GetDlgItem<CRowsCtrl>(100);
//   rows_->SetColumns({{"Name", 0}, {"Size", 60}});
//   rows_->SetModel(model_ = std::make_shared<Sizes>());
//   ...
//   rows_->Refresh();    // when the model may say something else
#pragma once

#include "windows/CWnd.h"
#include "windows/controls/RowModel.h"

struct RowColumn {
  /// Without titles in all columns there is no header.
  std::string title;
  /// 0 takes what the others leave.
  int width = 0;
};

struct NMROWS {
  /// topRow beside all rows.
  RowId row = topRow;
  int column = 0;
  /// Of a column that the user has made wider or narrower.
  int width = 0;
};
/// The user has chosen other rows: see selectedRows().
constexpr NotificationWith<NMROWS> RWN_SELCHANGED{-601};
/// A double click, or Enter.
constexpr NotificationWith<NMROWS> RWN_ACTIVATED{-602};

/// A click on a cell that is a button, and each further one over which the pointer is dragged then.
constexpr NotificationWith<NMROWS> RWN_BUTTON{-603};
/// The user drags the selected rows away, where SetDraggable() lets him.
constexpr NotificationWith<NMROWS> RWN_BEGINDRAG{-604};
/// The Delete key, while no cell is being edited.
constexpr NotificationWith<NMROWS> RWN_DELETE{-605};
/// For each column that has another width when the user lets go of its border.
constexpr NotificationWith<NMROWS> RWN_COLUMNWIDTH{-606};

struct NMROWPRESS {
  /// topRow beside all rows.
  RowId row = topRow;
  bool isRight = false;
  /// On the sign that opens and closes a branch.
  bool isOnSign = false;
};
/// A button of the mouse goes down. An answer keeps it from choosing, opening and dragging rows.
constexpr NotificationWith<NMROWPRESS> RWN_PRESS{-607};

/// A click on the title of a column, where SetSortMark() lets the user choose the order.
constexpr NotificationWith<NMROWS> RWN_COLUMNCLICK{-608};

/// The user has scrolled, or has opened or closed a branch: other rows are in sight.
constexpr NotificationWith<NMROWS> RWN_SCROLLED{-609};

/// Which of the rows that are not in closed branches can be seen.
struct RowsInSight {
  int first = 0;
  int seen = 0;
  int all = 0;

  friend bool operator==(const RowsInSight&, const RowsInSight&) = default;
};

/// The user has closed a branch.
constexpr NotificationWith<NMROWS> RWN_COLLAPSED{-610};

/// Where something would come that is dropped.
struct RowSpot {
  enum class Side { above, on, below };

  /// topRow beside all rows.
  RowId row = topRow;
  Side side = Side::on;

  friend bool operator==(const RowSpot&, const RowSpot&) = default;
};

class CRowsCtrl : public CWnd {
 public:
  void SetColumns(const std::vector<RowColumn>& columns);
  /// For pictures that are higher than a line of text; 0 for the usual height.
  void SetLeastRowHeight(int height);
  /// Null for no rows.
  void SetModel(std::shared_ptr<RowModel> model);

  /// Looks at the open branches again. What is open, chosen and in sight stays so.
  void Refresh();
  /// The same for the rows directly in one row, and for its own cells.
  void RefreshRow(RowId row);

  /// Cells say something else, but the rows are the same.
  void RefreshCells();

  /// In no certain order.
  std::vector<RowId> selectedRows() const;
  RowId currentRow() const;
  /// Tells nobody. Rows in closed branches are left out, unless `opens` them. The keyboard stays
  /// where it is if that is one of them, or else goes to the first.
  void SelectRows(const std::vector<RowId>& rows, bool opens = false);
  void Expand(RowId row, bool open = true);
  bool IsExpanded(RowId row) const;
  /// In no certain order; for another time when the tree shows the same.
  std::vector<RowId> GetExpandedRows() const;
  void SetExpandedRows(const std::vector<RowId>& rows);
  void EnsureVisible(RowId row);
  void EditCell(RowId row, int column = 0);
  void CollapseAll();
  RowId HitTest(PixelPoint point) const;
  void SetDraggable(bool on = true);
  /// Which column stands where, from the left. The user can drag their titles about.
  void SetColumnOrder(const std::vector<int>& columns);
  std::vector<int> GetColumnOrder() const;
  /// Marks the column by which the model has put the rows in order.
  void SetSortMark(int column, bool isDescending);
  /// With `between` never on a row.
  RowSpot GetSpot(PixelPoint point, bool between = false) const;
  /// None for no mark.
  void ShowSpot(std::optional<RowSpot> spot);
  PixelRect GetRowRect(RowId row) const;
  RowsInSight GetRowsInSight() const;
  void ScrollTo(int first);
  /// For lists that are scrolled together with something else.
  void HideScrollBar();

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
