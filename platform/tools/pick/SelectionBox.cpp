#include "tools/pick/SelectionBox.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "geometry/Shapes.h"

namespace tools {

namespace {

/// While they are dragged, so many objects are shown as they are; more only by their frame.
constexpr std::size_t mostOutlines = 200;

}  // namespace

SelectionBox::SelectionBox(CZozivorView& view) : HandleBox(view) {
  CZozivorDoc& document = *view.GetDocument();
  selectionChanged_ = document.selectionChanged.listen([this] {
    setMode(Mode::stretch);
    refresh();
  });
  documentChanged_ = document.changed.listen([this](const ZAdadTransDoc::Changed&) { refresh(); });
  view.GetTransientObjectMgr().AddObject(*this);
  refresh();
}

SelectionBox::~SelectionBox() {
  view().GetTransientObjectMgr().RemoveObject(*this);
}

void SelectionBox::refresh() {
  const CZozivorDoc& document = *view().GetDocument();
  Rect box;
  std::optional<Point> own;
  for (const document::NodeId id : document.selection().ids()) {
    const document::Node* node = document.version().find(id);
    if (!node) continue;
    box.include(document.version().box(*node));
    if (node->details) own = node->details->centre;
  }
  const RealPoint before = centre();
  setBox(box);
  // A single object has a centre of its own; several keep the one that the user gave them until he
  // is done with turning them.
  if (document.selection().size() == 1) {
    if (own) moveCentre(*own);
  } else if (mode() == Mode::turn) {
    moveCentre(before);
  }
  view().GetTransientObjectMgr().UpdateObjects();
}

void SelectionBox::preview(const Matrix& change) {
  if (change == change_) return;
  change_ = change;
  changed();
}

void SelectionBox::drawObjects(Tarmis::IDrawingSurface& surface) const {
  const document::Version& version = view().GetDocument()->version();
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
  for (const document::NodeId id : view().GetDocument()->selection().ids()) {
    if (const document::Node* node = version.find(id)) draw(*node, draw);
  }
}

void SelectionBox::Draw(Tarmis::IDrawingSurface& surface) {
  if (change_.isIdentity()) return HandleBox::Draw(surface);
  geometry::Path frame = geometry::rectangle(box());
  frame.transform(change_);
  surface.DrawCurve(frame);
  drawObjects(surface);
}

}  // namespace tools
