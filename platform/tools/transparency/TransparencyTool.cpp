/*
 * Lets a drag across an object lay a fountain of transparency levels, and shows the arrow of
 * existing levels with a handle at each end. collect offers the handles, dragOut makes a span from
 * the two ends of the drag, and pull moves one end of the current span. Both end in lay, which
 * builds a new transparency and logs it as a change.
 */
#include "tools/transparency/TransparencyTool.h"

#include <algorithm>
#include <cmath>

#include "display/Play.h"
#include "document/Reach.h"
#include "effects/lens/Lens.h"
#include "fills/Placement.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/EffectTool.h"

namespace {

using document::Node;
using tools::EffectHandle;
using tools::Pointer;

constexpr tools::ToolId id{.number = 72,
                           .distinct = 0xCA,
                           .command = cmd::transparencyTool,
                           .group = cmd::effectTools,
                           .bar = "Transparency",
                           .barName = texts::barTransparency,
                           .staysWhenAllIsSelected = true};

// Null where the object has no transparency, or one whose levels are not a fountain. Such an
// object shows no handles, and lay gives it new levels.
const fills::Fountain* levelsOf(const Node& object) {
  const auto* transparency = object.details ? object.details->transparency.get() : nullptr;
  return transparency && transparency->levels ? transparency->levels->as<fills::Fountain>()
                                              : nullptr;
}

/// Drag from where the object covers to where all shows through; pull at the ends to change that.
class TransparencyTool : public tools::EffectTool {
 public:
  TransparencyTool() : EffectTool(id, texts::promptTransparency) {}

 protected:
  bool takes(const document::Version& version, const Node& object) const override {
    return object.pathType != document::PathType::guideline &&
           isFree(version, object, document::toChange);
  }

  void collect(const document::Version& version, const Node& object,
               tools::EffectHandles& handles) const override {
    const fills::Fountain* levels = levelsOf(object);
    if (!levels) return;
    const fills::FountainSpan span = fills::arrowOf(*levels, display::frameOf(version, object));
    handles.line(span.start, span.end);
    // The order counts: pull takes handle 0 for the start and any other for the end.
    handles.add(span.start);
    handles.add(span.end, EffectHandle::Look::round);
  }

  Result dragOut(const document::Subject& object, const Pointer& from, const Pointer& to,
                 double) override {
    return lay(object, {from.place, to.place});
  }

  Result pull(const document::Subject& object, std::size_t handle, const Pointer& to,
              double) override {
    const document::Version& version = object.document().version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    // Counts on levels being there, as collect makes no handles without them.
    fills::FountainSpan span = fills::arrowOf(*levelsOf(node), display::frameOf(version, node));
    (handle == 0 ? span.start : span.end) = to.place;
    return lay(object, span);
  }

 private:
  // Reads the old transparency and the frame from the first node only, and gives the one result to
  // the whole of `object`.
  static Result lay(const document::Subject& object, const fills::FountainSpan& span) {
    const document::Version& version = object.document().version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    const auto before = node.details ? node.details->transparency : nullptr;
    // Starts from a copy, so that what else the transparency holds is kept.
    fills::Transparency transparency = before ? *before : fills::Transparency();
    fills::Fountain levels;
    if (const fills::Fountain* own = levelsOf(node)) {
      levels = *own;
    } else {
      // White covers and black shows through, so the object fades from start to end.
      levels.stops = {{colour::Colour::white(), 0}, {colour::Colour::black(), 100}};
    }
    // A span that setArrow refuses is no failure; nothing is logged.
    if (!fills::setArrow(levels, span, display::frameOf(version, node))) return {};
    fills::Fill fill;
    fill.content = std::move(levels);
    transparency.levels = std::make_shared<const fills::Fill>(std::move(fill));
    return LogTransparency(object, Each<fills::Transparency>::alike(transparency));
  }
};

}  // namespace

void InitializeTransparencyTool() {
  InitializeLensEffect();
  tools::registerEffectTool<TransparencyTool>(id);
}
