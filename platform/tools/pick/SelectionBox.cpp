#include "tools/pick/SelectionBox.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Shapes.h"

namespace tools {

namespace {

constexpr PixelSize handleSize{6, 6};
/// While they are moved, so many objects are shown as they are; more only by their frame.
constexpr std::size_t mostOutlines = 200;

}  // namespace

SelectionBox::SelectionBox(CZozivorView& view) : view_(view) {
  CZozivorDoc& document = *view.GetDocument();
  selectionChanged_ = document.selectionChanged.listen([this] { refresh(); });
  documentChanged_ =
      document.changed.listen([this](const ZAdadTransDoc::Changed&) { refresh(); });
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
  changed();
  view_.GetTransientObjectMgr().UpdateObjects();
}

void SelectionBox::showMoved(Point move) {
  if (move == move_) return;
  move_ = move;
  changed();
}

void SelectionBox::Draw(Tarmis::IDrawingSurface& surface) {
  if (box_.isEmpty()) return;
  surface.PushOffset(move_);
  surface.DrawCurve(geometry::rectangle(box_));
  if (move_ == Point{}) {
    surface.PushBrushStyle({display::white});
    const Point middle = rounded(box_.centre());
    for (const Point& handle :
         {Point{box_.left, box_.top}, Point{middle.x, box_.top}, Point{box_.right, box_.top},
          Point{box_.right, middle.y}, Point{box_.right, box_.bottom}, Point{middle.x, box_.bottom},
          Point{box_.left, box_.bottom}, Point{box_.left, middle.y}}) {
      surface.DrawRectangleOnPoint(handle, handleSize);
    }
    surface.PopBrushStyle();
  } else if (const document::Selection& selection = view_.GetDocument()->selection();
             selection.size() <= mostOutlines) {
    for (const document::NodeId id : selection.ids()) {
      const document::Node* node = view_.GetDocument()->version().find(id);
      if (!node || !node->path) continue;
      geometry::Path outline = *node->path;
      outline.transform(node->transformation);
      surface.DrawCurve(outline);
    }
  }
  surface.PopOffset();
}

}  // namespace tools
