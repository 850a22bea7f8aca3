// The pages below a drawing: buttons that walk through them, and a tab for each. The buttons of an
// animation walk through its frames and play it. It knows nothing of documents.
#pragma once

#include <memory>
#include <optional>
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
    /// Before the first one, or behind the last.
    virtual void addPage(bool atStart) = 0;
    /// The selected page comes to lie where another one is; copied when `copies`.
    virtual void movePage(int to, bool copies) = 0;
    /// The selected one.
    virtual void renamePage() = 0;
    /// By its number.
    virtual void choosePage() = 0;
    /// Of the selected one, at a place of the screen.
    virtual void contextMenu(PixelPoint place) = 0;
    /// One of the buttons, of an animation.
    virtual void goToFrame(int item) = 0;
    /// The keys belong to the drawing again.
    virtual void leaveTabs() = 0;
  };

  /// Buttons first, then the tabs.
  enum Item { none = -1, first, previous, status, next, last, add, firstTab };

  /// Without buttons it has tabs alone.
  explicit WSheetTabWnd(Owner& owner, bool hasButtons = true);
  ~WSheetTabWnd() override;

  bool create(CWnd& parent);
  void setPages(std::vector<std::string> names, int selected);

  struct Frames {
    int active = 1;
    int last = 1;
    bool isPlaying = false;

    friend bool operator==(const Frames&, const Frames&) = default;
  };
  /// Nothing for a drawing that is no animation.
  void setFrames(const std::optional<Frames>& frames);

  /// Empty for a tab that is out of sight.
  PixelRect GetItemRect(int item) const;
  PixelRect GetTabRect(int page) const { return GetItemRect(firstTab + page); }
  int widthOfButtons() const { return tabsStart_; }

  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();
  LRESULT OnSize();
  void OnMouseMove(WPARAM keys, LPARAM place);
  void OnLButtonDown(WPARAM keys, LPARAM place);
  void OnLButtonUp(WPARAM keys, LPARAM place);
  void OnDoubleClick(WPARAM keys, LPARAM place);
  void OnWheel(WPARAM turn);
  void OnTimer();
  void OnContextMenu(WPARAM window, LPARAM screenPlace);
  void OnToolTip(ToolTip& tip);
  void OnCaptureChanged();

 private:
  class DropTarget;
  struct Place {
    int item = none;
    PixelRect area;
  };

  int count() const { return int(names_.size()); }
  /// There is no page where the button leads.
  bool isAtEnd(int item) const;
  std::string statusText() const;
  void measure();
  void arrange();
  void EnsureVisible(int page);
  void ScrollTabs(int by);
  int HitTest(PixelPoint place) const;
  void hover(int item);
  void click(int item);
  void paintButton(CDC& dc, const Place& place) const;
  void paintTab(CDC& dc, const Place& place) const;

  Owner& owner_;
  const bool hasButtons_;
  std::unique_ptr<DropTarget> dropTarget_;
  std::vector<std::string> names_;
  std::optional<Frames> frames_;
  std::vector<int> widths_;
  int selected_ = 0;
  int firstVisible_ = 0;
  int tabsStart_ = 0;
  std::vector<Place> places_;
  int hovered_ = none;
  /// The button that is held down, or the tab that is being dragged.
  int pressed_ = none;
  int pressedAt_ = 0;
  PixelPoint pointer_;
  /// The button was held for so long that it scrolled the tabs; then it turns no page.
  bool hasScrolled_ = false;
  /// Of a wheel, and less than a notch.
  int turned_ = 0;
};
