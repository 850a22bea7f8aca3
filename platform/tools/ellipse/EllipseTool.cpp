/*
 * Gives the shape tool it builds on what makes it draw ellipses: the path type, and a recipe made
 * of the size asked for and of the start, end and pie settings in the preferences.
 */
#include "tools/ellipse/EllipseTool.h"

#include "document/preferences/WPrefsApp.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"
#include "tools/base/ShapeTool.h"

namespace {

constexpr tools::ToolId id{.number = 4,
                           .distinct = 0xB7,
                           .command = cmd::ellipseTool,
                           .cursor = Cursor::ellipse,
                           .group = cmd::ellipseTools,
                           .bar = "Ellipse",
                           .barName = texts::barEllipse,
                           .staysWhenAllIsSelected = true};

class EllipseTool : public tools::ShapeTool {
 public:
  EllipseTool() : ShapeTool(id) {}

 protected:
  document::PathType pathType() const override { return document::PathType::ellipse; }
  document::Recipe recipeFor(std::int32_t width, std::int32_t height) const override {
    // The preferences are read at each call, so a changed start or end counts from the next recipe
    // on.
    const WPrefsApp& wanted = tools::preferences();
    return document::Recipe(document::EllipseRecipe{
        width, height, wanted.GetEllipseStart(), wanted.GetEllipseEnd(), wanted.GetEllipseIsPie()});
  }
};

}  // namespace

void InitializeEllipseTool() {
  tools::registerTool<EllipseTool>(id);
}
