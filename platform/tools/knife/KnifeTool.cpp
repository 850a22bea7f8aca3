#include "tools/knife/KnifeTool.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/operations/Objects.h"
#include "document/operations/shapes/PagePaths.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/base/RubberBand.h"
#include "tools/base/ToolboxTool.h"
#include "tools/knife/Cut.h"
#include "windows/Keys.h"

namespace {

using tools::Pointer;

constexpr tools::ToolId id{.number = 64, .distinct = 0xD4, .command = 40002};
/// How near to a line one has to point, in pixels.
constexpr double nearness = 6;

/// Where the knife meets an outline.
struct Contact {
  document::NodeId object = document::noNode;
  geometry::PathPlace place;
};

/// Cuts from one place of an outline to another: between two clicks straight, dragged along the
/// hand's way. A click cuts a line that is open.
class KnifeTool : public tools::ToolboxTool {
 public:
  KnifeTool() : ToolboxTool(id) {}

 protected:
  void end(CZozivorView& view) override { cancel(view); }

  void hover(CZozivorView& view, const Pointer& at) override {
    if (from_) show(view, at.place);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    way_.clear();
    if (!from_) from_ = contactAt(view, at);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    const std::optional<Contact> here = contactAt(view, at);
    if (!from_ || !here || here->object != from_->object) return;
    if (here->place.point != from_->place.point) return cut(view, *here);
    const geometry::Path path = pathOf(view, *from_);
    if (auto parts = tools::cutOpen(path, from_->place); !parts.empty()) part(view, parts);
  }

  void drag(CZozivorView& view, const Pointer&, const Pointer& to) override {
    if (!from_) return;
    way_.push_back(to.place);
    show(view, to.place);
  }

  void release(CZozivorView& view, const Pointer&, const Pointer& to) override {
    const std::optional<Contact> here = contactAt(view, to);
    if (from_ && here && here->object == from_->object) {
      cut(view, *here);
    } else {
      cancel(view);
    }
  }

  void cancel(CZozivorView& view) override {
    from_.reset();
    way_.clear();
    view.GetTransientObjectMgr().RemoveObject(line_);
  }

  bool key(CZozivorView& view, int key) override {
    if (key != VK_ESCAPE || !from_) return false;
    cancel(view);
    return true;
  }

 private:
  static std::optional<Contact> contactAt(const CZozivorView& view, const Pointer& at) {
    const document::Node* object = tools::objectAt(view, at.place, nearness);
    if (!object || document::isText(*object)) return std::nullopt;
    const auto place =
        geometry::nearestPlace(document::pathOnPage(view.GetDocument()->version(), *object),
                               at.place, view.zoom().pixelsInDrawing(nearness));
    return place ? std::optional(Contact{object->id, *place}) : std::nullopt;
  }

  static geometry::Path pathOf(const CZozivorView& view, const Contact& contact) {
    const document::Version& version = view.GetDocument()->version();
    const document::Node* object = version.find(contact.object);
    return object ? document::pathOnPage(version, *object) : geometry::Path();
  }

  void show(CZozivorView& view, Point to) {
    geometry::Path line;
    line.moveTo(rounded(from_->place.point));
    for (const RealPoint& point : way_) line.lineTo(rounded(point));
    if (way_.empty()) line.lineTo(to);
    line_.show(std::move(line));
    view.GetTransientObjectMgr().AddObject(line_);
  }

  void cut(CZozivorView& view, const Contact& to) {
    const geometry::Path path = pathOf(view, to);
    if (path.isEmpty()) return cancel(view);
    const auto parts = tools::cut(path, from_->place, to.place, way_);
    parts.empty() ? cancel(view) : part(view, parts);
  }

  /// The object becomes its first part, and a copy in front of it the other.
  void part(CZozivorView& view, const std::vector<geometry::Path>& parts) {
    const document::NodeId object = from_->object;
    cancel(view);
    CZozivorDoc& document = *view.GetDocument();
    document::NodeId other = document::noNode;
    Result done = document.edit([&](document::Draft& draft) {
      other = draft.copy(object, document::Spot::directlyInFrontOf(*draft.find(object)));
      document::setPathOnPage(draft, object, parts[0]);
      document::setPathOnPage(draft, other, parts[1]);
      return Result();
    });
    if (done) {
      const document::Nodes made{document.handle(object), document.handle(other)};
      document.TreeMgr()->ClearSel();
      for (const WNodeHandle& node : made) document.TreeMgr()->SelectNode(node);
      done = LogObjectCreate({document, made});
    }
    tools::report(done);
  }

  std::optional<Contact> from_;
  std::vector<RealPoint> way_;
  tools::RubberBand line_;
};

}  // namespace

void InitializeKnifeTool() {
  tools::registerTool<KnifeTool>(id);
}
