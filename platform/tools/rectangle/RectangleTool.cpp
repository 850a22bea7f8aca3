#include "tools/rectangle/RectangleTool.h"

#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/Recipe.h"
#include "geometry/Shapes.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateRegistry.h"

namespace {

constexpr UINT command = 37781;
constexpr GUID rectangleState = stateClass(0xBC);

class RectangleTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 3; }
  GUID GetStateID() const override { return rectangleState; }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return command; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

 protected:
  void drag(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    band_.show(geometry::rectangle(tools::boxOf(from, to)));
    view.GetTransientObjectMgr().AddObject(band_);
  }
  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(band_); }
  void release(CZozivorView& view, const tools::Pointer& from, const tools::Pointer& to) override {
    cancel(view);
    const Rect box = tools::boxOf(from, to);
    const document::Recipe recipe(document::RectangleRecipe{int(box.width()), int(box.height())});
    document::Node node;
    node.pathType = document::PathType::rectangle;
    node.path = std::make_shared<geometry::Path>(document::outlineOf(recipe));
    node.transformation = Matrix::translation(box.left, box.bottom);
    auto details = std::make_shared<document::Details>();
    details->recipe = std::make_shared<document::Recipe>(recipe);
    node.details = std::move(details);
    tools::report(tools::create(view, std::move(node)));
  }

 private:
  tools::RubberBand band_;
};

}  // namespace

void InitializeRectangleTool() {
  registerTool(command, rectangleState, [] { return std::make_unique<RectangleTool>(); });
}
