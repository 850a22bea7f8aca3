// Zoom to this and that.

#include <cmath>

#include "document/DocumentData.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"

namespace {

constexpr double step = 1.5;
/// Room around what is zoomed to, as a part of it.
constexpr double margin = 0.05;

void zoomIn(WVGView& view) {
  WZoomManager& zoom = *view.ZoomMgr();
  zoom.zoomTo(zoom.GetCurrentZoomPercent() * step);
}

void zoomOut(WVGView& view) {
  WZoomManager& zoom = *view.ZoomMgr();
  zoom.zoomTo(zoom.GetCurrentZoomPercent() / step);
}

void zoomTo(WVGView& view, const Rect& area) {
  view.ZoomMgr()->ZoomToRect(
      area.grown(double(std::max(area.width(), area.height())) * margin));
}

Rect boxOfSelection(const WVGView& view) {
  const document::Version& version = view.GetDocument()->version();
  Rect box;
  for (const document::NodeId id : view.GetDocument()->selection().ids()) {
    if (const document::Node* node = version.find(id)) box.include(version.paintedBox(*node));
  }
  return box;
}

Rect boxOfObjects(const WVGView& view) {
  const document::Version& version = view.GetDocument()->version();
  const document::Node* page = version.find(version.data().activePage);
  return page ? version.paintedBox(*page) : Rect();
}

template <Rect (*box)(const WVGView&)>
void zoomToBox(WVGView& view) {
  zoomTo(view, box(view));
}

template <Rect (*box)(const WVGView&)>
void updateZoomToBox(WVGView& view, CCmdUI& ui) {
  ui.Enable(!box(view).isEmpty());
}

void zoomToPage(WVGView& view) {
  view.ZoomMgr()->ResetZoom();
}

void zoomBack(WVGView& view) {
  view.ZoomMgr()->ZoomOut();
}

/// A page as wide or as high as the view, whatever becomes of its other side.
void zoomToPageWidth(WVGView& view) {
  const Rect page = view.ZoomMgr()->page();
  const int middle = toUnit(page.centre().y);
  zoomTo(view, {page.left, middle, page.right, middle});
}

void zoomToPageHeight(WVGView& view) {
  const Rect page = view.ZoomMgr()->page();
  const int middle = toUnit(page.centre().x);
  zoomTo(view, {middle, page.top, middle, page.bottom});
}

void scroll(WVGView& view, UINT command) {
  constexpr double part = 0.1;
  const PixelSize size = view.ZoomMgr()->size();
  const int across = int(std::lround(size.width * part));
  const int down = int(std::lround(size.height * part));
  switch (command) {
    case 39201:
      return view.ZoomMgr()->ScrollView(across, 0);
    case 39202:
      return view.ZoomMgr()->ScrollView(-across, 0);
    case 39203:
      return view.ZoomMgr()->ScrollView(0, down);
    default:
      return view.ZoomMgr()->ScrollView(0, -down);
  }
}

}  // namespace

void addZoomCommands(ViewCommands& map) {
  map.commands(39201, 39204, &scroll)
      .command(39208, &zoomIn)
      .command(39209, &zoomOut)
      .command(39212, &zoomToBox<boxOfSelection>)
      .update(39212, &updateZoomToBox<boxOfSelection>)
      .command(39213, &zoomToBox<boxOfObjects>)
      .update(39213, &updateZoomToBox<boxOfObjects>)
      .command(39211, &zoomBack)
      .command(39214, &zoomToPage)
      .command(39215, &zoomToPageWidth)
      .command(39216, &zoomToPageHeight);
}
