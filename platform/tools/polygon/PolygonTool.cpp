#include "tools/polygon/PolygonTool.h"

#include "document/preferences/WPrefsApp.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"
#include "tools/base/ShapeTool.h"

namespace {

constexpr tools::ToolId id{.number = 60,
                           .distinct = 0xBB,
                           .command = cmd::polygonTool,
                           .cursor = Cursor::polygon,
                           .group = cmd::shapeTools,
                           .bar = "Polygon",
                           .barName = texts::barPolygon,
                           .staysWhenAllIsSelected = true};

class PolygonTool : public tools::ShapeTool {
 public:
  PolygonTool() : ShapeTool(id) {}

 protected:
  document::PathType pathType() const override { return document::PathType::polygon; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    const WPrefsApp& wanted = tools::preferences();
    return document::Recipe(document::PolygonRecipe{width, height, wanted.GetPolygonCorners(),
                                                    wanted.GetPolygonStep()});
  }
};

}  // namespace

void InitializePolygonTool() {
  tools::registerTool<PolygonTool>(id);
}
