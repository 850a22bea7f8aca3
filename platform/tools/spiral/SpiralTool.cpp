#include "tools/spiral/SpiralTool.h"

#include "document/preferences/WPrefsApp.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/BoxTool.h"
#include "tools/base/Creation.h"
#include "tools/spiral/Spiral.h"

namespace {

constexpr tools::ToolId id{.number = 62,
                           .distinct = 0xBD,
                           .command = cmd::spiralTool,
                           .cursor = Cursor::spiral,
                           .group = cmd::shapeTools,
                           .bar = "Spiral",
                           .barName = texts::barSpiral,
                           .staysWhenAllIsSelected = true};

class SpiralTool : public tools::BoxTool {
 public:
  SpiralTool() : BoxTool(id) {}

 protected:
  geometry::Path outline(std::int32_t width, std::int32_t height) const override {
    const WPrefsApp& wanted = tools::preferences();
    return outlineOf(tools::Spiral{wanted.GetSpiralTurns(), wanted.GetSpiralGrowth()}, width,
                     height);
  }
  Result draw(CZozivorView& view, const tools::Frame& frame) override {
    geometry::Path path = outline(frame.width, frame.height);
    path.transform(frame.placement);
    return tools::createCurve(view, std::move(path));
  }
};

}  // namespace

void InitializeSpiralTool() {
  tools::registerTool<SpiralTool>(id);
}
