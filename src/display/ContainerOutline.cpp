/*
 * Holds the outline of the last of the document's open containers and draws it over the view,
 * registered as a transient object from construction to destruction.
 */
#include "module/display/ContainerOutline.h"

#include "document/DocumentData.h"
#include "document/operations/shapes/PagePaths.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"

ContainerOutline::ContainerOutline(WVGView& view) : view_(view) {
  view_.GetTransientObjectMgr().AddObject(*this);
}

ContainerOutline::~ContainerOutline() {
  view_.GetTransientObjectMgr().RemoveObject(*this);
}

void ContainerOutline::followDocument() {
  const document::Version version = view_.GetDocument()->version();
  geometry::Path outline;
  // Without an open container the path stays empty, which clears an outline shown before.
  if (const auto& open = version.data().openContainers; !open.empty()) {
    const document::Node& container = *version.find(open.back());
    outline = document::pathOf(container);
    outline.transform(container.transformation);
  }
  // An outline that is the same costs no redraw.
  if (outline == outline_) return;
  outline_ = std::move(outline);
  changed();
  view_.GetTransientObjectMgr().UpdateObjects();
}

void ContainerOutline::Draw(Tarmis::IDrawingSurface& surface) {
  surface.DrawCurve(outline_);
}
