#include "tools/polygon/PolygonTool.h"

#include "tools/base/ShapeTool.h"

namespace {

constexpr tools::ToolId id{.number = 60, .distinct = 0xBB, .command = 37478};

class PolygonTool : public tools::ShapeTool {
 public:
  PolygonTool() : ShapeTool(id) {}

 protected:
  document::PathType pathType() const override { return document::PathType::polygon; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    return document::Recipe(document::PolygonRecipe{width, height});
  }
};

}  // namespace

void InitializePolygonTool() {
  tools::registerTool<PolygonTool>(id);
}
