#include "tools/blend/BlendTool.h"

#include <algorithm>

#include "application/CZozivorDoc.h"
#include "document/Pick.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "names/texts/tools.h"
#include "tools/base/EffectTool.h"
#include "tools/base/Pointing.h"

namespace {

using document::LinkRole;
using document::Node;
using effects::Blend;
using tools::EffectHandle;
using tools::Pointer;

constexpr tools::ToolId id{.number = 73,
                           .distinct = 0xC1,
                           .command = cmd::blendTool,
                           .group = cmd::effectTools,
                           .bar = "Blend",
                           .barName = texts::barBlend};

/// Drag from one shape to another. The ends of the line can be pulled onto other shapes; the slider
/// shows where the middle step lies.
class BlendTool : public tools::EffectTool {
 public:
  BlendTool() : EffectTool(id, texts::promptBlend) {}

 protected:
  enum Handle : std::size_t { startShape, endShape, acceleration };

  void press(CZozivorView& view, const Pointer& at) override {
    CZozivorDoc& document = *view.GetDocument();
    const Node* const before = object(document);
    EffectTool::press(view, at);
    view_ = &view;
    // What was pressed on stands for its group, unless it was selected by itself.
    const Node* const pressed = object(document);
    if (!pressed || pressed == before) return;
    const Node& whole = document::outermost(document.version(), *pressed);
    if (&whole != pressed && takes(document.version(), whole))
      tools::selectOnly(document, {whole.id});
  }

  struct Ends {
    const Node* group = nullptr;
    RealPoint start;
    RealPoint end;
  };
  static Ends endsOf(const document::Version& version, const Node& object) {
    const Node* group = version.find(effectFor(version, object, document::PathType::blend));
    if (!group) return {};
    const document::Links& links = group->details->links;
    return {group, version.box(*version.find(links.find(LinkRole::start))).centre(),
            version.box(*version.find(links.find(LinkRole::end))).centre()};
  }

  void collect(const document::Version& version, const Node& object,
               tools::EffectHandles& handles) const override {
    const Ends ends = endsOf(version, object);
    if (!ends.group) return;
    const double middle = tools::middleFor(effects::blendOf(version, object)->spacingAcceleration);
    handles.line(ends.start, ends.end);
    handles.add(ends.start);
    handles.add(ends.end);
    handles.add(ends.start + (ends.end - ends.start) * middle, EffectHandle::Look::slider);
  }

  Result dragOut(const document::Subject& object, const Pointer&, const Pointer& to,
                 double tolerance) override {
    const document::NodeId start = object.nodes().front().GetStaticID();
    const Node* other = shapeAt(to, start);
    if (!other || other->id == start) return {};
    return LogBlend(object, {.each = Each<Blend>::alike(tools::newBlend()),
                             .start = object.nodes().front(),
                             .end = object.document().handle(*other),
                             .tolerance = tolerance})
        .result();
  }

  Result pull(const document::Subject& object, std::size_t handle, const Pointer& to,
              double tolerance) override {
    ZAdadTransDoc& document = object.document();
    const document::Version& version = document.version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    const Ends ends = endsOf(version, node);
    Blend blend = *effects::blendOf(version, node);
    if (handle == acceleration) {
      const RealPoint way = ends.end - ends.start;
      const double part = dot(RealPoint(to.place) - ends.start, way) / std::max(dot(way, way), 1.0);
      blend.spacingAcceleration = tools::accelerationFor(part);
      if (blend.areAccelerationsLinked) blend.colourAcceleration = blend.spacingAcceleration;
      if (tolerance == 0) tools::newBlend() = blend;
      return LogBlend({document, {document.handle(*ends.group)}},
                      {.each = Each<Blend>::alike(blend), .tolerance = tolerance})
          .result();
    }
    // Another shape takes the place of this end.
    const document::Links links = ends.group->details->links;
    const document::NodeId kept =
        links.find(handle == startShape ? LinkRole::end : LinkRole::start);
    const Node* other = shapeAt(to, kept);
    if (!other || std::ranges::count(links.to, other->id, &document::Link::node) > 0) return {};
    const WNodeHandle keptEnd = document.handle(kept), newEnd = document.handle(*other);
    return LogBlend({document, {document.handle(*ends.group)}},
                    {.start = handle == startShape ? newEnd : keptEnd,
                     .end = handle == startShape ? keptEnd : newEnd,
                     .tolerance = tolerance})
        .result();
  }

 private:
  /// With the groups around it, up to one in which the other end lies too.
  const Node* shapeAt(const Pointer& at, document::NodeId otherEnd) const {
    const document::Version& version = view_->GetDocument()->version();
    const Node& other = *version.find(otherEnd);
    for (const Node* found : tools::objectsAt(*view_, at.place)) {
      // A side of a body means that.
      found = version.find(shapeOfBody(version, found->id));
      if (isEffectGroup(tools::wholeOf(version, *found)) || !takes(version, *found)) continue;
      const Node* whole = &document::outermost(version, *found);
      if (version.isWithin(other, whole->id)) {
        whole = found;
        for (const Node* at = version.parent(*found); !version.isWithin(other, at->id);
             at = version.parent(*at))
          whole = at;
      }
      return takes(version, *whole) ? whole : found;
    }
    // Shapes without a fill are meant by what they surround.
    return tools::outlineAround(*view_, at.place);
  }

  CZozivorView* view_ = nullptr;
};

}  // namespace

effects::Blend& tools::newBlend() {
  static Blend blend;
  return blend;
}

void InitializeBlendTool() {
  InitializeBlendEffect();
  tools::registerEffectTool<BlendTool>(id);
}
