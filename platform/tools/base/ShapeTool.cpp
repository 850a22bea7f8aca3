#include "tools/base/ShapeTool.h"

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "tools/base/Creation.h"

namespace tools {

void ShapeTool::drag(CZozivorView& view, const Pointer& from, const Pointer& to) {
  const Rect box = boxOf(from, to);
  geometry::Path outline =
      document::outlineOf(recipeFor(toUnit(double(box.width())), toUnit(double(box.height()))));
  outline.transform(Matrix::translation(box.left, box.bottom));
  band_.show(std::move(outline));
  view.GetTransientObjectMgr().AddObject(band_);
}

void ShapeTool::cancel(CZozivorView& view) {
  view.GetTransientObjectMgr().RemoveObject(band_);
}

void ShapeTool::release(CZozivorView& view, const Pointer& from, const Pointer& to) {
  cancel(view);
  const Rect box = boxOf(from, to);
  const document::Recipe recipe =
      recipeFor(toUnit(double(box.width())), toUnit(double(box.height())));
  document::Node node;
  node.pathType = pathType();
  node.path = std::make_shared<geometry::Path>(document::outlineOf(recipe));
  node.transformation = Matrix::translation(box.left, box.bottom);
  auto details = std::make_shared<document::Details>();
  details->recipe = std::make_shared<document::Recipe>(recipe);
  node.details = std::move(details);
  report(create(view, std::move(node)));
}

}  // namespace tools
