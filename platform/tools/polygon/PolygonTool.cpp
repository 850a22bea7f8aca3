#include "tools/polygon/PolygonTool.h"

#include "tools/base/ShapeTool.h"
#include "tools/base/StateRegistry.h"

namespace {

constexpr UINT command = 37478;
constexpr GUID polygonState = stateClass(0xBB);

class PolygonTool : public tools::ShapeTool {
 public:
  int GetStateNumber() const override { return 60; }
  GUID GetStateID() const override { return polygonState; }
  UINT GetCommandID() const override { return command; }

 protected:
  document::PathType pathType() const override { return document::PathType::polygon; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    return document::Recipe(document::PolygonRecipe{width, height});
  }
};

}  // namespace

void InitializePolygonTool() {
  registerTool(command, polygonState, [] { return std::make_unique<PolygonTool>(); });
}
