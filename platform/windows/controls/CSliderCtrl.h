// Sliders and scroll bars. What the user does comes to the dialog as WM_HSCROLL or WM_VSCROLL:
// wParam (what, new place), lParam the control.
#pragma once

#include "windows/CWnd.h"

constexpr int SB_LINEUP = 0;
constexpr int SB_LINEDOWN = 1;
constexpr int SB_PAGEUP = 2;
constexpr int SB_PAGEDOWN = 3;
/// The user has let the thumb go.
constexpr int SB_THUMBPOSITION = 4;
constexpr int SB_THUMBTRACK = 5;
constexpr int SB_TOP = 6;
constexpr int SB_BOTTOM = 7;
constexpr int SB_ENDSCROLL = 8;

class CSliderCtrl : public CWnd {
 public:
  void SetRange(int lowest, int highest);
  int GetRangeMin() const;
  int GetRangeMax() const;
  void SetPos(int position);
  int GetPos() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};

/// The style of a scroll bar that stands upright.
constexpr std::uint32_t SBS_VERT = 0x1;

/// Like a slider, with a thumb as long as the part that is seen. While the user scrolls by a line
/// or a page, GetScrollPos is still the old place.
class CScrollBar : public CWnd {
 public:
  /// `page` is the part that is seen at once; the last place is `highest` - `page`.
  void SetScrollRange(int lowest, int highest, int page = 0);
  void SetScrollPos(int position);
  int GetScrollPos() const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
