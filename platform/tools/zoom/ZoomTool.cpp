#include "tools/zoom/ZoomTool.h"

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Shapes.h"
#include "tools/base/DragTool.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateRegistry.h"

namespace {

constexpr UINT zoomCommand = 39194;
constexpr UINT panCommand = 39195;
constexpr GUID zoomState = stateClass(0xF6);
constexpr GUID panState = stateClass(0xDD);

class ZoomTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 66; }
  GUID GetStateID() const override { return zoomState; }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return zoomCommand; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

 protected:
  /// With Shift smaller.
  void click(CZozivorView& view, const tools::Pointer& at) override {
    WZoomManager& zoom = *view.ZoomMgr();
    zoom.zoomTo(zoom.GetCurrentZoomPercent() * (at.shift ? 0.5 : 2), at.pixel);
  }
  void drag(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    frame_.show(geometry::rectangle(Rect::between(from.place, to.place)));
    view.GetTransientObjectMgr().AddObject(frame_);
  }
  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(frame_); }
  void release(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    cancel(view);
    view.ZoomMgr()->ZoomToRect(Rect::between(from.place, to.place));
  }

 private:
  tools::RubberBand frame_{{.dotted = true}};
};

class PanTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 67; }
  GUID GetStateID() const override { return panState; }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return panCommand; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::hand; }

 protected:
  void press(CZozivorView&, const tools::Pointer& at) override { last_ = at.pixel; }
  void drag(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    view.ZoomMgr()->ScrollView(to.pixel.x - last_.x, to.pixel.y - last_.y);
    last_ = to.pixel;
  }
  void release(CZozivorView&, const tools::Pointer&, const tools::Pointer&) override {}
  void cancel(CZozivorView&) override {}

 private:
  PixelPoint last_;
};

}  // namespace

void InitializeZoomTools() {
  registerTool(zoomCommand, zoomState, [] { return std::make_unique<ZoomTool>(); });
  registerTool(panCommand, panState, [] { return std::make_unique<PanTool>(); });
}
