#include "tools/rectangle/RectangleTool.h"

#include "tools/base/ShapeTool.h"

namespace {

constexpr tools::ToolId id{.number = 3, .distinct = 0xBC, .command = 37781};

class RectangleTool : public tools::ShapeTool {
 public:
  RectangleTool() : ShapeTool(id) {}

 protected:
  document::PathType pathType() const override { return document::PathType::rectangle; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    return document::Recipe(document::RectangleRecipe{width, height});
  }
};

}  // namespace

void InitializeRectangleTool() {
  tools::registerTool<RectangleTool>(id);
}
