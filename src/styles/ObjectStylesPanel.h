// The panel with the named styles of the drawing, each with a small picture of how it looks.
#pragma once

#include <map>

#include "framework/WDrawDockPPage.h"
#include "module/docview/WVGDoc.h"
#include "module/styles/DragOntoObject.h"
#include "names/dialogs/ObjectStyles.h"
#include "styles/WStyleList.h"
#include "windows/controls/CListCtrl.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/transfer/COleDropTarget.h"

class WObjectStylesPage : public WDrawDockPPage {
 public:
  WObjectStylesPage();

 protected:
  using enum dialogs::ObjectStyles::Control;

  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  class Rows;
  /// An object that is dropped here gives its look to a new style.
  class NewStyle : public COleDropTarget {
   public:
    unsigned OnDragOver(CWnd&, const COleDataObject&, UINT keys, PixelPoint at) override;
    bool OnDrop(CWnd&, const COleDataObject&, unsigned effect, PixelPoint at) override;
  };

  CRowsCtrl& table() const { return *GetDlgItem<CRowsCtrl>(list); }
  CListCtrl& grid() const { return *GetDlgItem<CListCtrl>(icons); }
  bool showsIcons() const;

  /// Those of the drawing that the filter lets through, in their order.
  std::vector<WStylePtr> listed(const WVGDoc& document) const;
  void showView();
  void fillIcons();
  void chooseStyleOfSelection(const WVGDoc& document);
  void choose(const std::string& style);
  std::vector<WStylePtr> chosen() const;
  WStylePtr chosenOne() const;

  void OnApply();
  void OnDelete();
  void OnRename();
  void OnNew(UINT command);
  void OnFind();
  void OnView(UINT command);
  void OnSort(NMROWS& clicked);
  LRESULT OnRenamed(const NMLISTVIEW& entry);
  void OnContextMenu(WPARAM, LPARAM place);
  void OnOptions();
  void rename(const std::string& style, const std::string& name);

  /// The chosen style goes to the object where it is let go.
  void OnDrag();

  std::shared_ptr<Rows> rows_;
  NewStyle drops_;
  /// Whose style the panel has last shown as chosen.
  std::string styleOfSelection_;
  document::Selection selection_;
  DragOntoObject drag_{*this};
};
