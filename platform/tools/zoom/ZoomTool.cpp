/*
 * Provides one tool that zooms and one that pans. A click of the first, or a double click of
 * either, zooms by a factor of two at the pointer; a drag of the first frames the part to zoom to.
 * Panning scrolls by the pixels between two pointer positions, and remembers where the press was
 * so that a cancelled drag can go back.
 */
#include "tools/zoom/ZoomTool.h"

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Shapes.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/RubberBand.h"
#include "tools/base/ToolboxTool.h"

namespace {

constexpr tools::ToolId zooming{.number = 66,
                                .distinct = 0xF6,
                                .command = cmd::zoomTool,
                                .cursor = Cursor::zoomIn,
                                .group = cmd::zoomTools,
                                .bar = "Zoom and pan",
                                .barName = texts::barZoom,
                                .staysWhenAllIsSelected = true};
constexpr tools::ToolId panning{.number = 67,
                                .distinct = 0xDD,
                                .command = cmd::panTool,
                                .cursor = Cursor::grab,
                                .group = cmd::zoomTools,
                                .bar = "Zoom and pan",
                                .barName = texts::barPan,
                                .staysWhenAllIsSelected = true};

/// With Shift smaller.
void zoomAt(CZozivorView& view, const tools::Pointer& at) {
  WZoomManager& zoom = *view.ZoomMgr();
  // From 100 percent to 200, or with Shift to 50.
  zoom.zoomTo(zoom.GetCurrentZoomPercent() * (at.shift ? 0.5 : 2), at.pixel);
}

class ZoomTool : public tools::ToolboxTool {
 public:
  ZoomTool() : ToolboxTool(zooming) {}

 protected:
  void hover(CZozivorView& view, const tools::Pointer& at) override {
    showCursor(view, at.shift ? Cursor::zoomOut : Cursor::zoomIn);
  }
  void click(CZozivorView& view, const tools::Pointer& at) override { zoomAt(view, at); }
  void doubleClick(CZozivorView& view, const tools::Pointer& at) override { zoomAt(view, at); }
  void drag(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    // The frame is kept in places of the drawing, the same that release zooms to.
    frame_.show(geometry::rectangle(Rect::between(from.place, to.place)));
    view.GetTransientObjectMgr().AddObject(frame_);
  }
  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(frame_); }
  void release(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    // Takes the frame away, which would else stay on the view after the zoom.
    cancel(view);
    view.ZoomMgr()->ZoomToRect(Rect::between(from.place, to.place));
  }

 private:
  tools::RubberBand frame_{{.dotted = true}};
};

class PanTool : public tools::ToolboxTool {
 public:
  PanTool() : ToolboxTool(panning) {}

 protected:
  // Pixels, not places in the drawing: scrolling moves the drawing under the pointer, which would
  // shift the places with each step.
  void press(CZozivorView&, const tools::Pointer& at) override { first_ = last_ = at.pixel; }
  void doubleClick(CZozivorView& view, const tools::Pointer& at) override { zoomAt(view, at); }
  void drag(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    showCursor(view, Cursor::grabbing);
    scrollTo(view, to.pixel);
  }
  void release(CZozivorView& view, const tools::Pointer&, const tools::Pointer&) override {
    showCursor(view);
  }
  void cancel(CZozivorView& view) override {
    showCursor(view);
    // The steps so far add up to last_ minus first_, so this single one undoes them all: from 135
    // back to 100 is -35.
    scrollTo(view, first_);
  }

 private:
  // After a press at x 100, pointers at 130 and 135 scroll by 30 and then by 5. If last_ were not
  // moved along, the second step would be 35.
  void scrollTo(CZozivorView& view, PixelPoint place) {
    view.ZoomMgr()->ScrollView(place.x - last_.x, place.y - last_.y);
    last_ = place;
  }

  PixelPoint first_;
  PixelPoint last_;
};

}  // namespace

void InitializeZoomTools() {
  tools::registerTool<ZoomTool>(zooming);
  tools::registerTool<PanTool>(panning);
}
