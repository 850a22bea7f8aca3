// Drags out the room for a table, which the user fills in the program that he has for such.

#include "geometry/Shapes.h"
#include "module/docview/WVGView.h"
#include "module/links/EmbeddedObjects.h"
#include "module/links/LinkCommands.h"
#include "names/commands.h"
#include "tools/base/BoxTool.h"

namespace links {

namespace {

constexpr tools::ToolId id{.number = 120,
                           .command = cmd::chartTool,
                           .ownState = "88b40185-1463-11d4-b6c3-009027912773"_guid};

// BoxTool does the dragging; this class adds the outline to show and what to do with the finished
// box.
class ChartTool : public tools::BoxTool {
 public:
  ChartTool() : BoxTool(id) {}

 protected:
  geometry::Path outline(std::int32_t width, std::int32_t height) const override {
    return geometry::rectangle({0, height, width, 0});
  }

  Result draw(CZozivorView& view, const tools::Frame& frame) override {
    WVGDoc& document = *static_cast<WVGView&>(view).GetDocument();
    // The box is measured from its own corner; placement takes it to where it lies in the drawing.
    const Rect room = frame.placement.mapBox({0, frame.height, frame.width, 0});
    const auto step =
        embeddingNew(document, NewFile::table, {.look = {.isChart = true}, .room = room});
    // Without a step nothing is begun, and the result says why. Otherwise the result is that of
    // preparing the step, not of the work that doBesideWork then does.
    if (step) doBesideWork(document, *step);
    return step.result();
  }
};

}  // namespace

void initializeChartTool() {
  tools::registerTool<ChartTool>(id);
}

}  // namespace links
