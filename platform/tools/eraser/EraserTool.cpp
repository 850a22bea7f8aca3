#include "tools/eraser/EraserTool.h"

#include <algorithm>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Areas.h"
#include "geometry/Stroke.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/RubberBand.h"
#include "tools/base/ToolboxTool.h"

namespace {

using tools::Pointer;

constexpr tools::ToolId id{.number = 68, .distinct = 0xC4, .command = 40101};
constexpr double width = 5 * unitsPerMillimetre;

/// Rubs out what it is drawn over: of the selected objects, or else of the one under the pointer.
class EraserTool : public tools::ToolboxTool {
 public:
  EraserTool() : ToolboxTool(id) {}

 protected:
  void press(CZozivorView&, const Pointer& at) override { way_ = {at.place}; }

  void drag(CZozivorView& view, const Pointer&, const Pointer& to) override {
    if (to.place != way_.back()) way_.push_back(to.place);
    rubbed_.show(rubbed());
    view.GetTransientObjectMgr().AddObject(rubbed_);
  }

  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(rubbed_); }

  void release(CZozivorView& view, const Pointer& from, const Pointer&) override {
    cancel(view);
    erase(view, from);
  }
  void click(CZozivorView& view, const Pointer& at) override { erase(view, at); }

 private:
  geometry::Path rubbed() const {
    geometry::Path way;
    for (const Point& point : way_) way.isEmpty() ? way.moveTo(point) : way.lineTo(point);
    if (way_.size() == 1) way.lineTo({way_[0].x + 1, way_[0].y});
    return geometry::cleaned(
        geometry::stroke(
            way, {.width = width, .cap = geometry::Cap::round, .join = geometry::Join::round}),
        geometry::FillRule::nonZero);
  }

  void erase(CZozivorView& view, const Pointer& from) {
    CZozivorDoc& document = *view.GetDocument();
    std::vector<document::NodeId> objects =
        document::objectsIn(document.version(), document.selection().ids());
    if (objects.empty()) {
      const double reach = width / 2 / view.zoom().pixelsInDrawing(1);
      if (const auto* object = tools::objectAt(view, from.place, reach)) objects = {object->id};
    }
    const geometry::Path area = rubbed();
    CTransactionMgr& history = *document.GetTransactionMgr();
    history.StartGroup();
    for (const document::NodeId object : objects) {
      if (const Result done = erase(document, object, area); !done) {
        tools::report(done);
        break;
      }
    }
    history.EndGroup();
  }

  static Result erase(CZozivorDoc& document, document::NodeId id, const geometry::Path& area) {
    const document::Node* object = document.version().find(id);
    if (!object || object->flags.locked || !object->path || document::isText(*object)) return {};
    geometry::Path path = document::pathOnPage(document.version(), *object);
    if (geometry::intersect(path, area).isEmpty()) return {};
    path = geometry::trim(path, area);
    path.transform(object->transformation.inverted());
    return LogCurveEdit(document.handle(id), std::move(path));
  }

  std::vector<Point> way_;
  tools::RubberBand rubbed_;
};

}  // namespace

void InitializeEraserTool() {
  tools::registerTool<EraserTool>(id);
}
