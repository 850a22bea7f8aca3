// Whatever is done in a drawing, its macro does it again.

#include <random>

#include "document/PageTree.h"
#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "harness/Seeds.h"
#include "module/docview/ObjectCommands.h"
#include "src/recording/Comparison.h"
#include "src/recording/Recording.h"

namespace {

using document::Node;
using document::Version;

class RecordedWalk : public Recording, public testing::WithParamInterface<int> {
 protected:
  using Random = std::mt19937;
  Random random{unsigned(GetParam())};

  int any(int least, int most) { return least + int(random() % unsigned(most - least + 1)); }
  Point anyPlace() {
    const int x = any(-80, 80);
    return {x * mm, any(-80, 80) * mm};
  }
  colour::Colour anyColour() {
    const int red = any(0, 255), green = any(0, 255);
    return any(0, 1) ? colour::Colour::rgb(red, green, any(0, 255))
                     : colour::Colour::cmyk(red % 101, green % 101, 0, any(0, 100));
  }
  std::vector<const Node*> there() { return document::editableObjects(version()); }
  WNodeHandle anyLayer() {
    document::Nodes layers;
    version().forEachChild(*version().find(version().data().activePage), [&](const Node& layer) {
      if (document::isOrdinaryLayer(layer)) layers.push_back(drawing().handle(layer));
    });
    return layers[random() % layers.size()];
  }
  WNodeHandle anyObject() {
    const auto objects = there();
    return drawing().handle(*objects[random() % objects.size()]);
  }

  Result create() {
    using document::PathType;
    const std::int32_t width = any(5, 40) * mm;
    const std::int32_t height = any(0, 2) ? any(5, 40) * mm : width;
    const Point at = anyPlace();
    const Matrix place = any(0, 3)
                             ? Matrix::translation(at.x, at.y)
                             : then(Matrix::rotation(any(1, 89)), Matrix::translation(at.x, at.y));
    const auto put = [&](PathType type, auto recipe) {
      recipe.width = width;
      recipe.height = height;
      return tools::create(program.view(), tools::shapeOf(type, document::Recipe(recipe), place));
    };
    switch (any(0, 3)) {
      case 0: {
        document::RectangleRecipe recipe;
        if (any(0, 1)) recipe.corners = {mm, 2 * mm, 0, mm};
        return put(PathType::rectangle, recipe);
      }
      case 1: {
        document::EllipseRecipe recipe;
        if (any(0, 1))
          recipe.start = 30'000'000, recipe.end = 200'000'000, recipe.isPie = any(0, 1);
        return put(PathType::ellipse, recipe);
      }
      case 2: {
        document::PolygonRecipe recipe;
        recipe.corners = any(5, 9);
        recipe.step = any(1, 2);
        return put(PathType::polygon, recipe);
      }
      default: {
        geometry::Path path;
        path.moveTo(at);
        path.lineTo(anyPlace());
        if (any(0, 1)) path.curveTo(anyPlace(), anyPlace(), anyPlace());
        if (any(0, 1)) path.close();
        return tools::createCurve(program.view(), std::move(path));
      }
    }
  }

  Result act(int what) {
    WVGDoc& document = drawing();
    switch (what) {
      case 0:
        return LogDistortMove(document, anyPlace(), any(0, 3) == 0);
      case 1:
        return LogDistortMoveAbsolute(document, anyPlace());
      case 2:
        return LogDistortRotate(document, any(1, 300) * angleUnitsPerDegree, anyPlace(),
                                any(0, 3) == 0);
      case 3:
        return LogDistortSkew(document, any(-30, 30) * angleUnitsPerDegree, 0, any(1, 9));
      case 4:
        return LogDistortStretch(document, any(-15, 15) / 10.0 + 0.01, 1.2, any(1, 9));
      case 5:
        return LogDistortStretchAbsolute(document, any(5, 15) / 10.0, any(5, 15) / 10.0, any(1, 9));
      case 6:
        return LogDistortStretch(document, -1, 1);
      case 7:
        return LogObjectDelete(document);
      case 8:
        return LogObjectDuplicate(document, any(0, 1) ? anyPlace() : Point()).result();
      case 9:
        return LogArrangeToFront(document);
      case 10:
        return LogArrangeBackOne(document);
      case 11:
        return LogArrangeReverse(document);
      case 12:
        return LogArrangeAfterObject(document, anyObject());
      case 13:
      case 14:
        return LogGroup(document).result();
      case 15:
        return LogUngroup(document);
      case 16:
        return LogUngroupAll(document);
      case 17:
        if (document.selection().size() < 2) return Result::failure("");
        return CombineSelection(document);
      case 18:
        if (document.selection().size() != 1) return Result::failure("");
        return BreakApartSelection(document);
      case 19:
        return LogConvertToCurves(document);
      case 20:
        return LogFill(document, fills::Fill(anyColour()));
      case 21:
        return LogFill(document,
                       any(0, 1) ? fills::defaultFill(fills::FillKind::fountain) : fills::Fill());
      case 22:
        return LogOutline(document, anyColour());
      case 23: {
        fills::Outline pen(any(1, 30) * mm / 10, anyColour());
        pen.join = geometry::Join::round;
        pen.cap = geometry::Cap::round;
        return LogPenOutline(document, pen);
      }
      case 24:
        return LogPen(document, any(1, 10));
      case 25:
        return LogOverprintOutline(document, any(0, 1));
      case 26:
        return LogLayerCreate(document, {.name = "New \"layer\"", .colour = anyColour()}).result();
      case 27:
        return document.SetActiveLayer(anyLayer()) ? Result() : Result::failure("");
      case 28:
        return LogLayerMoveTo(document, anyLayer());
      case 29:
        return LogLayerCopyTo(document, anyLayer());
      case 30:
        return LogLayerRename(document, any(0, 1) ? anyLayer() : anyObject(),
                              "Part\t" + std::to_string(any(0, 1000)));
      case 31:
        return LogLayerColor(document, anyLayer(), anyColour());
      case 32:
        return LogAlign(document, {.isHorizontal = true,
                                   .horizontal = IDrawAlignDistributeData::Side::first,
                                   .target = IDrawAlignDistributeData::Target(any(0, 2))});
      case 33: {
        const bool isBefore = any(0, 1) == 1;
        const auto made =
            LogPageCreate(document, {.count = any(1, 2), .isBefore = isBefore, .goesThere = false});
        return made.ok() ? document.SetCurrentPage(made->back()) : made.result();
      }
      case 34:
        return LogPageDelete(document, 1);
      case 35:
        return LogPageOrientation(document, any(0, 1));
      case 36:
        return LogFillet(document, 2 * mm);
      case 37:
        return LogOutlineToObject(document);
      default:
        return create();
    }
  }
};

}  // namespace

TEST_P(RecordedWalk, ComesOutTheSameFromItsMacro) {
  history().SetNumUndosAllowed(10'000);
  for (int i = 0; i < 4; ++i) ASSERT_TRUE(create());
  record();
  std::string done;
  for (int steps = 0; steps < 40;) {
    if (there().size() < 3) {
      steps += create().ok();
      done += " new";
      continue;
    }
    document::Nodes chosen;
    for (int i = any(0, 2); i >= 0; --i) chosen.push_back(anyObject());
    select(chosen);
    const int what = any(0, 45);
    if (!act(what)) continue;
    ++steps;
    done += " " + std::to_string(what);
  }
  const std::vector<std::string> lines = recorded();
  const Version wanted = drawing().latest();
  const auto text = [&] {
    std::string all = done + "\n";
    for (const std::string& line : lines) all += line + "\n";
    return all;
  };
  ASSERT_EQ(replay(), "") << text();
  ASSERT_EQ(difference(wanted, version()), "") << text();
}

INSTANTIATE_TEST_SUITE_P(Seeds, RecordedWalk, seeds(4));
