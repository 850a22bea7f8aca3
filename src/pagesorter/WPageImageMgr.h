// The page sorter of a view: all pages as thumbnails, to be chosen, dragged into another order and
// given names.
#pragma once

#include <memory>
#include <optional>

#include "base/Event.h"
#include "document/UnderWay.h"
#include "document/WNodeHandle.h"
#include "module/pagesorter/PageGrid.h"
#include "module/pagesorter/PageThumbnails.h"
#include "windows/PaintDC.h"
#include "windows/controls/CSliderCtrl.h"

class WSortViewPageNameEditBox;
class WVGDoc;

class WPageImageMgr : public CWnd {
 public:
  explicit WPageImageMgr(WVGDoc& document);
  ~WPageImageMgr() override;

  bool create(CWnd& parent);

  /// The chosen ones, in the order in which they were chosen.
  document::Nodes GetSelectedPageNodes() const;
  int pageCount() const { return int(pages_.size()); }
  /// Counted from 1.
  int numberOf(const WNodeHandle& page) const;
  void select(const document::Nodes& pages);

  /// Of the only chosen page.
  void RenameSelected();
  void EndRename();
  /// What is being typed becomes the name.
  void keepName();
  /// Opens the page that was chosen last in the drawing, and ends the page sorter.
  void openPage();
  bool takesKey(int key) const;
  /// False when the key means nothing here.
  bool onKey(int key);
  /// Takes back what a drag shows.
  void cancel();

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();
  LRESULT OnSize();
  void OnTimer(WPARAM timer);
  void OnVScroll(WPARAM what);
  void OnWheel(WPARAM turn);
  void OnLButtonDown(WPARAM keys, LPARAM place);
  void OnLButtonUp(WPARAM keys, LPARAM place);
  void OnLButtonDblClk(WPARAM keys, LPARAM place);
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnContextMenu(WPARAM window, LPARAM place);

 private:
  enum class Part { none, image, name };
  struct Hit {
    int page = -1;
    Part part = Part::none;
  };
  /// What is held down with the left button.
  struct Press {
    PixelPoint at;
    PixelPoint last;
    Hit hit;
    bool wasSelected = false;
    bool isDragging = false;
    std::optional<PageGrid::Gap> gap;
  };

  void followDocument();
  void layOut();
  void wantThumbnails();
  void scrollTo(int position);
  void ScrollIntoView(int page);

  bool isSelected(document::NodeId page) const;
  void ToggleThumbnail(int page);
  void SelectRange(int page);
  void selectOnly(int page);
  void moveChoice(int way, bool extends);
  void selectionChanged();

  PixelSize sizeOf(int page) const;
  PixelRect imageRect(int page, int cell) const;
  PixelRect nameRect(int page, int cell);
  Hit HitTest(PixelPoint place);
  void paintPage(CDC& dc, int page, int cell);
  /// The order that a drop would give.
  std::vector<int> shownOrder() const;
  void drag(PixelPoint place);
  void drop(const PageGrid::Gap& gap, bool copies);
  void BeginRename(int page);
  /// Below its page, as tall as the name that is being typed.
  void placeNameBox();

  WVGDoc& document_;
  std::vector<document::NodeId> pages_;
  /// The one chosen last at the end.
  std::vector<document::NodeId> selected_;
  PageGrid grid_;
  PageThumbnails thumbnails_{PageGrid::side};
  CScrollBar scrollBar_;
  int scroll_ = 0;
  int turned_ = 0;
  std::optional<Press> press_;
  std::unique_ptr<WSortViewPageNameEditBox> nameBox_;
  /// Who saves or closes means the name that he sees.
  std::optional<document::UnderWay> naming_;
  Subscription documentChanged_, stepTaken_;
};
