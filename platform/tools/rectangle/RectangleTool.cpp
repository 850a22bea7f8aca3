#include "tools/rectangle/RectangleTool.h"

#include "tools/base/ShapeTool.h"
#include "tools/base/StateRegistry.h"

namespace {

constexpr UINT command = 37781;
constexpr GUID rectangleState = stateClass(0xBC);

class RectangleTool : public tools::ShapeTool {
 public:
  int GetStateNumber() const override { return 3; }
  GUID GetStateID() const override { return rectangleState; }
  UINT GetCommandID() const override { return command; }

 protected:
  document::PathType pathType() const override { return document::PathType::rectangle; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    return document::Recipe(document::RectangleRecipe{width, height});
  }
};

}  // namespace

void InitializeRectangleTool() {
  registerTool(command, rectangleState, [] { return std::make_unique<RectangleTool>(); });
}
