// The row below a drawing: buttons that walk through the pages, and a tab for each of them.
#pragma once

#include <string>
#include <vector>

#include "surface/DeviceContext.h"
#include "windows/CWnd.h"

class WSheetTabWnd : public CWnd {
 public:
  static constexpr int height = 24;

  /// What the user does with the pages, counted from 0.
  class Owner {
   public:
    virtual ~Owner() = default;
    virtual void selectPage(int page) = 0;
    /// Behind the last one.
    virtual void addPage() = 0;
    /// The page comes to lie where the other one is; copied when `copies`.
    virtual void movePage(int page, int to, bool copies) = 0;
    virtual void renamePage(int page) = 0;
    /// By its number.
    virtual void choosePage() = 0;
    /// The map of the page is wanted, at a place of the screen.
    virtual void navigate(PixelPoint place) = 0;
    virtual void contextMenu(int page, PixelPoint place) = 0;
    virtual std::string status(int page, int count) const = 0;
  };

  explicit WSheetTabWnd(Owner& owner) : owner_(owner) {}

  void setPages(std::vector<std::string> names, int selected);

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();
  LRESULT OnSize();
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnMouseLeave();
  void OnLButtonDown(WPARAM keys, LPARAM place);
  void OnLButtonUp(WPARAM keys, LPARAM place);
  void OnDoubleClick(WPARAM keys, LPARAM place);
  void OnContextMenu(WPARAM window, LPARAM screenPlace);

 private:
  /// Buttons first, then the tabs.
  enum Item { none = -1, first, previous, status, next, last, add, map, firstTab };

  struct Place {
    int item = none;
    PixelRect area;
  };

  int count() const { return int(names_.size()); }
  bool isEnabled(int item) const;
  void arrange();
  int itemAt(PixelPoint place) const;
  void press(int item, PixelPoint place);
  void paintButton(CDC& dc, const Place& place) const;
  void paintTab(CDC& dc, const Place& place) const;

  Owner& owner_;
  std::vector<std::string> names_;
  int selected_ = 0;
  std::vector<Place> places_;
  int hovered_ = none;
  /// A tab that is being dragged to another place.
  int dragged_ = none;
};
