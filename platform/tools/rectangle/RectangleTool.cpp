#include "tools/rectangle/RectangleTool.h"

#include "document/preferences/WPrefsApp.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"
#include "tools/base/ShapeTool.h"

namespace {

constexpr tools::ToolId id{.number = 3,
                           .distinct = 0xBC,
                           .command = cmd::rectangleTool,
                           .cursor = Cursor::rectangle,
                           .group = cmd::rectangleTools,
                           .bar = "Rectangle",
                           .barName = texts::barRectangle,
                           .staysWhenAllIsSelected = true};

class RectangleTool : public tools::ShapeTool {
 public:
  RectangleTool() : ShapeTool(id) {}

 protected:
  document::PathType pathType() const override { return document::PathType::rectangle; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    document::RectangleRecipe rectangle{width, height};
    rectangle.corners.fill(
        std::min(tools::preferences().GetRectangleRadius(), std::min(width, height) / 2));
    return document::Recipe(rectangle);
  }
};

}  // namespace

void InitializeRectangleTool() {
  tools::registerTool<RectangleTool>(id);
}
