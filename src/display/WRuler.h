// The two rulers of a view and the corner where they meet: where they lie, what they show, and what
// becomes of the things that are pulled out of them.
#pragma once

#include <memory>

#include "module/controls/RulerWnd.h"
#include "module/display/TextRuler.h"

class PulledLines;
class WVGView;

class WRuler : private RulerWnd::Owner {
 public:
  WRuler(WVGView& view, CWnd& parent);
  ~WRuler() override;

  bool IsShown() const;
  /// Lays the rulers along or over an area of the parent, and answers what is left for the view.
  PixelRect UpdateLayout(const PixelRect& area);
  /// After a change of the zoom or of the preferences.
  void followView();
  /// After a change of the drawing or of the selection.
  void followSelection();
  /// The pointer is over the drawing, or no longer.
  void TrackCursorPoint(std::optional<PixelPoint> place);

 private:
  /// Where a ruler lies across its own direction.
  struct Place {
    enum class Dock { first, free, last } dock = Dock::first;
    /// Of a free one, from the first edge.
    int at = 0;

    void moveTo(int place, int room);
    int within(int room) const;
  };

  /// Where a line lies that is pulled to a place.
  RealPoint snapped(RulerWnd::Part part, RulerWnd::Pulled what, RealPoint at);
  void pull(RulerWnd::Part part, RulerWnd::Pulled what, PixelPoint place) override;
  void drop(RulerWnd::Part part, RulerWnd::Pulled what, PixelPoint place) override;
  void stopPulling() override;
  void doubleClick(RulerWnd::Part part, UINT keys) override;
  void contextMenu(RulerWnd::Part part, PixelPoint place) override;

  void moveZero(const std::function<void(WPrefsDoc&)>& move);
  void moveRulers(RulerWnd::Part part, PixelPoint place);
  void markSelection();
  void followText();

  WVGView& view_;
  CWnd& parent_;
  RulerWnd across_{RulerWnd::Part::horizontal, *this};
  RulerWnd down_{RulerWnd::Part::vertical, *this};
  RulerWnd corner_{RulerWnd::Part::corner, *this};
  Place acrossPlace_;
  Place downPlace_;
  PixelRect area_;
  Rect selection_;
  std::unique_ptr<PulledLines> pulled_;
  /// Over the horizontal ruler while a text is edited.
  TextRuler text_;
};
