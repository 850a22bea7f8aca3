/*
 * Gives the chosen object a perspective frame and edits it by handles on that frame. Starting the
 * tool or clicking adds the frame to an object that has none. collect then places the handles, and
 * pull tells from the index of one what has to move, so both depend on the same order of handles.
 */
#include "tools/perspective/PerspectiveTool.h"

#include "application/CZozivorDoc.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/Creation.h"
#include "tools/base/EffectTool.h"

namespace {

using document::EffectKind;
using document::Node;
using effects::Perspective;
using tools::EffectHandle;
using tools::Pointer;

constexpr tools::ToolId id{
    .number = 76, .distinct = 0xCE, .command = cmd::addPerspective, .staysWhenAllIsSelected = true};

/// Pull at the corners of the frame, or at the points where its sides meet.
class PerspectiveTool : public tools::EffectTool {
 public:
  PerspectiveTool() : EffectTool(id, texts::promptPerspective) {}

 protected:
  static constexpr std::size_t corners = 4;

  /// The chosen object gets its frame at once.
  void start(CZozivorView& view, WPARAM command) override {
    CZozivorDoc& document = *view.GetDocument();
    const Node* node = object(document);
    if (node && !isBentBy(document.version(), *node, EffectKind::perspective)) {
      tools::report(LogPerspectiveAdd({document, {document.handle(*node)}}));
    }
    // Comes after the frame is added, so that the base class can start on an object that already
    // has it.
    EffectTool::start(view, command);
  }
  void click(CZozivorView& view, const Pointer&) override {
    CZozivorDoc& document = *view.GetDocument();
    const Node* node = object(document);
    if (!node || isBentBy(document.version(), *node, EffectKind::perspective)) return;
    tools::report(LogPerspectiveAdd({document, {document.handle(*node)}}));
  }

  void collect(const document::Version& version, const Node& object,
               tools::EffectHandles& handles) const override {
    const auto toPage = placeOfBend(version, object, EffectKind::perspective);
    if (!toPage) return;
    const Perspective perspective = *effects::perspectiveOf(version, object);
    // The corners have to come first, as handles 0 to 3. The remainder leads the last side back to
    // the first corner.
    for (std::size_t i = 0; i < corners; ++i) {
      const RealPoint corner = toPage->map(RealPoint(perspective.corners[i]));
      handles.line(corner, toPage->map(RealPoint(perspective.corners[(i + 1) % corners])));
      handles.add(corner);
    }
    // Parallel sides meet nowhere, so there are four, five or six handles.
    for (const int direction : {0, 1}) {
      if (const auto point = perspective.vanishingPoint(direction)) {
        handles.add(toPage->map(*point), EffectHandle::Look::round);
      }
    }
  }

  Result dragOut(const document::Subject&, const Pointer&, const Pointer&, double) override {
    return {};
  }

  Result pull(const document::Subject& object, std::size_t handle, const Pointer& to,
              double tolerance) override {
    const document::Version& version = object.document().version();
    const Node& node = *version.find(object.nodes().front().GetStaticID());
    // Pointers are on the page but the perspective is kept in the frame's own coordinates, so the
    // place is mapped back. The object must be bent already; collect offers no handles otherwise.
    const Matrix toFrame = placeOfBend(version, node, EffectKind::perspective)->inverted();
    const Perspective shown = *effects::perspectiveOf(version, node);
    Perspective perspective = shown;
    const RealPoint place = toFrame.map(RealPoint(to.place));
    if (handle < corners) {
      perspective.corners[handle] = rounded(place);
    } else {
      // Handle 4 is the point of direction 0 only if that one exists; otherwise the point of
      // direction 1 has moved up to number 4. With both, 5 is direction 1.
      const bool isFirst = handle == corners && perspective.vanishingPoint(0);
      perspective = perspective.withVanishingPoint(isFirst ? 0 : 1, place);
    }
    return LogPerspectiveEdit(object, Each<Perspective>::changed(shown, perspective), tolerance);
  }
};

}  // namespace

void InitializePerspectiveTool() {
  InitializePerspectiveEffect();
  tools::registerTool<PerspectiveTool>(id);
}
