// A sheet whose pages are chosen in a tree, as for the options of the program.
#pragma once

#include <unordered_map>

#include "windows/controls/CTreeCtrl.h"
#include "windows/dialogs/WTrackingDlg.h"

class WNubixTreeCtrlSheet : public WTrackingPropSheet {
 public:
  using WTrackingPropSheet::WTrackingPropSheet;

  /// In OnInitDialog, before that of the base shows the first page. An entry without a page is a
  /// heading: choosing it shows the first page below it.
  HTREEITEM InsertTreeCtrlItem(const std::string& title, HTREEITEM parent = TVI_ROOT,
                               CPropertyPage* page = nullptr, HTREEITEM after = TVI_LAST);
  using MakePage = std::function<std::unique_ptr<CPropertyPage>()>;
  /// The page is made when it is first shown, and belongs to the sheet.
  HTREEITEM InsertTreeCtrlItem(const std::string& title, HTREEITEM parent, MakePage make);
  /// As if the user had chosen it.
  bool ShowPageOf(HTREEITEM item);
  CTreeCtrl* GetTreeCtrl() const { return GetDlgItem<CTreeCtrl>(sheetTabs); }

 protected:
  const MessageMap& GetMessageMap() const override;
  std::unique_ptr<native::Window> makeNavigation() override;
  bool isNavigationLeft() const override { return true; }
  void addToNavigation(CPropertyPage& page) override;
  void showInNavigation(int page) override;

 private:
  CPropertyPage* pageBelow(HTREEITEM item);
  LRESULT OnSelChanging(NMTREEVIEW& change);

  std::unordered_map<std::uint32_t, CPropertyPage*> pageOf_;
  std::unordered_map<std::uint32_t, MakePage> notMade_;
  std::vector<std::unique_ptr<CPropertyPage>> made_;
  /// While one of tree and page follows the other.
  bool following_ = false;
};
