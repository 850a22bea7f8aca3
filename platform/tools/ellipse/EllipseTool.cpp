#include "tools/ellipse/EllipseTool.h"

#include "tools/base/ShapeTool.h"
#include "tools/base/StateRegistry.h"

namespace {

constexpr UINT command = 37377;
constexpr GUID ellipseState = stateClass(0xB7);

class EllipseTool : public tools::ShapeTool {
 public:
  int GetStateNumber() const override { return 4; }
  GUID GetStateID() const override { return ellipseState; }
  UINT GetCommandID() const override { return command; }

 protected:
  document::PathType pathType() const override { return document::PathType::ellipse; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    return document::Recipe(document::EllipseRecipe{width, height});
  }
};

}  // namespace

void InitializeEllipseTool() {
  registerTool(command, ellipseState, [] { return std::make_unique<EllipseTool>(); });
}
