#include "tools/pick/SelectionBox.h"

#include <cstdlib>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Shapes.h"

namespace tools {

namespace {

constexpr int handleSize = 6;
/// How far from a handle's middle one may press.
constexpr int reach = 5;
/// From the top of the box to the handle that turns it.
constexpr int turnDistance = 20;
/// While they are dragged, so many objects are shown as they are; more only by their frame.
constexpr std::size_t mostOutlines = 200;

constexpr std::array aroundBox = {Handle::bottomLeft, Handle::bottom,   Handle::bottomRight,
                                  Handle::right,      Handle::topRight, Handle::top,
                                  Handle::topLeft,    Handle::left};

}  // namespace

SelectionBox::SelectionBox(CZozivorView& view) : view_(view) {
  CZozivorDoc& document = *view.GetDocument();
  selectionChanged_ = document.selectionChanged.listen([this] {
    mode_ = Mode::stretch;
    refresh();
  });
  documentChanged_ = document.changed.listen([this](const ZAdadTransDoc::Changed&) { refresh(); });
  view_.GetTransientObjectMgr().AddObject(*this);
  refresh();
}

SelectionBox::~SelectionBox() {
  view_.GetTransientObjectMgr().RemoveObject(*this);
}

void SelectionBox::refresh() {
  const CZozivorDoc& document = *view_.GetDocument();
  Rect box;
  for (const document::NodeId id : document.selection().ids()) {
    if (const document::Node* node = document.version().find(id)) {
      box.include(document.version().box(*node));
    }
  }
  box_ = box;
  centre_ = box.centre();
  changed();
  view_.GetTransientObjectMgr().UpdateObjects();
}

void SelectionBox::setMode(Mode mode) {
  if (mode == mode_) return;
  mode_ = mode;
  changed();
}

void SelectionBox::moveCentre(RealPoint centre) {
  centre_ = centre;
  changed();
}

void SelectionBox::preview(const Matrix& change) {
  if (change == change_) return;
  change_ = change;
  changed();
}

RealPoint SelectionBox::placeOf(Handle handle) const {
  const RealPoint middle = box_.centre();
  switch (handle) {
    case Handle::bottomLeft:
      return {double(box_.left), double(box_.bottom)};
    case Handle::bottom:
      return {middle.x, double(box_.bottom)};
    case Handle::bottomRight:
      return {double(box_.right), double(box_.bottom)};
    case Handle::right:
      return {double(box_.right), middle.y};
    case Handle::topRight:
      return {double(box_.right), double(box_.top)};
    case Handle::top:
      return {middle.x, double(box_.top)};
    case Handle::topLeft:
      return {double(box_.left), double(box_.top)};
    case Handle::left:
      return {double(box_.left), middle.y};
    case Handle::turn:
      return {middle.x, box_.top + view_.zoom().pixelsInDrawing(turnDistance)};
    default:
      return centre_;
  }
}

PixelPoint SelectionBox::pixelOf(Handle handle) const {
  return view_.zoom().ZMCgiLPtoDP(rounded(placeOf(handle)));
}

Handle SelectionBox::handleAt(PixelPoint place) const {
  if (box_.isEmpty()) return Handle::none;
  const auto isHit = [&](Handle handle) {
    const PixelPoint at = pixelOf(handle);
    return std::abs(at.x - place.x) <= reach && std::abs(at.y - place.y) <= reach;
  };
  if (mode_ == Mode::turn && isHit(Handle::centre)) return Handle::centre;
  if (mode_ == Mode::stretch && isHit(Handle::turn)) return Handle::turn;
  // Corners first: in a small box they lie on the others.
  for (const bool corners : {true, false}) {
    for (const Handle handle : aroundBox) {
      if (isCorner(handle) == corners && isHit(handle)) return handle;
    }
  }
  return Handle::none;
}

void SelectionBox::drawHandles(Tarmis::IDrawingSurface& surface) const {
  surface.PushBrushStyle({display::white});
  if (mode_ == Mode::stretch) {
    const std::array stem = {rounded(placeOf(Handle::top)), rounded(placeOf(Handle::turn))};
    surface.DrawPolyline(stem);
    surface.DrawEllipseOnPoint(stem[1], {handleSize + 1, handleSize + 1});
  } else {
    surface.DrawEllipseOnPoint(rounded(centre_), {handleSize + 3, handleSize + 3});
    surface.DrawEllipseOnPoint(rounded(centre_), {2, 2});
  }
  for (const Handle handle : aroundBox) {
    const Point place = rounded(placeOf(handle));
    if (mode_ == Mode::turn && isCorner(handle)) {
      surface.DrawEllipseOnPoint(place, {handleSize + 1, handleSize + 1});
    } else {
      surface.DrawRectangleOnPoint(place, {handleSize, handleSize});
    }
  }
  surface.PopBrushStyle();
}

void SelectionBox::drawObjects(Tarmis::IDrawingSurface& surface) const {
  const document::Version& version = view_.GetDocument()->version();
  std::size_t drawn = 0;
  const auto draw = [&](const document::Node& node, const auto& self) -> void {
    if (++drawn > mostOutlines) return;
    if (node.path) {
      geometry::Path outline = *node.path;
      outline.transform(then(node.transformation, change_));
      surface.DrawCurve(outline);
    }
    version.forEachChild(node, [&](const document::Node& child) { self(child, self); });
  };
  for (const document::NodeId id : view_.GetDocument()->selection().ids()) {
    if (const document::Node* node = version.find(id)) draw(*node, draw);
  }
}

void SelectionBox::Draw(Tarmis::IDrawingSurface& surface) {
  if (box_.isEmpty()) return;
  geometry::Path frame = geometry::rectangle(box_);
  frame.transform(change_);
  surface.DrawCurve(frame);
  if (change_.isIdentity()) {
    drawHandles(surface);
  } else {
    drawObjects(surface);
  }
}

}  // namespace tools
