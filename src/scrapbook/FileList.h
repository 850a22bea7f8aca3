// The files of a folder on the screen: as thumbnails, small icons, names, or in a table.
#pragma once

#include "module/scrapbook/FolderModel.h"
#include "windows/controls/CIconsCtrl.h"

namespace scrapbook {

/// How files are shown.
enum class Look { thumbnails, icons, names, details };

class FileList {
 public:
  /// Two controls of a dialog, of which one is shown.
  void attach(CIconsCtrl& icons, CRowsCtrl& table, std::shared_ptr<FolderModel> model);

  void setLook(Look look, int thumbnailSide);
  Look look() const { return look_; }
  void showOrder(const Order& order);

  /// What is chosen and still there stays so.
  void refresh();
  void refreshCells();

  std::vector<RowId> selected() const;
  /// Brings the first into sight.
  void select(const std::vector<RowId>& rows);
  RowId current() const;
  void editName(RowId row);
  CWnd& control() const;
  bool isTable() const { return look_ == Look::details; }

 private:
  CIconsCtrl* icons_ = nullptr;
  CRowsCtrl* table_ = nullptr;
  std::shared_ptr<FolderModel> model_;
  Look look_ = Look::thumbnails;
};

}  // namespace scrapbook
