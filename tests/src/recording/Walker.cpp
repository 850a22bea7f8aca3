#include "src/recording/Walker.h"

#include "document/operations/shapes/Curves.h"
#include "harness/Unlogged.h"
#include "src/recording/Comparison.h"

Result Walker::create() {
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
      if (any(0, 1)) recipe.start = 30'000'000, recipe.end = 200'000'000, recipe.isPie = any(0, 1);
      return put(PathType::ellipse, recipe);
    }
    case 2: {
      document::PolygonRecipe recipe;
      recipe.corners = any(5, 9);
      recipe.step = any(1, 2);
      if (any(0, 2) == 0) recipe.notch = 300'000;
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

void Walker::walk(int actions, int steps, bool mayLack, double tolerance) {
  history().SetNumUndosAllowed(10'000);
  for (int i = 0; i < 4; ++i) ASSERT_TRUE(create());
  record();
  const std::size_t stepsBefore = history().GetNumUndos();
  std::string done;
  for (int count = 0, tries = 0; count < steps && tries < 100; ++tries) {
    if (there().size() < 3) {
      if (create()) ++count;
      done += " new";
      continue;
    }
    document::Nodes chosen;
    for (int i = any(0, 2); i >= 0; --i) chosen.push_back(anyObject());
    select(chosen);
    const int what = any(0, actions - 1);
    if (!act(what)) continue;
    ++count;
    tries = 0;
    done += " " + std::to_string(what);
    if (any(0, 7)) continue;
    // What is taken back may come again.
    int undone = 0;
    for (; any(0, 2) && history().GetNumUndos() > stepsBefore && history().Undo(); ++undone)
      done += " undo";
    for (; any(0, 2) && undone > 0 && history().Redo(); --undone) done += " redo";
  }
  for (const std::string& line : recorded()) done += "\n" + line;
  const document::Version wanted = drawing().latest();
  ASSERT_EQ(replay(), "") << done;
  // What it lacks it says, and the rest still runs.
  if (mayLack && done.find("not supported") != done.npos) return;
  ASSERT_EQ(difference(wanted, version(), tolerance), "") << done;
  // By one step forwards an object may only get before the label.
  if (done.find("One") != done.npos) return;
  WNodeHandle label;
  ASSERT_EQ(replay([&] { label = draw(square(0, 0)); }), "") << "with a label\n" << done;
  // Its layer may be out of reach by now.
  ASSERT_TRUE(Unlogged::edit(drawing(), [&](document::Draft& draft) {
    draft.remove(label.GetStaticID());
    return Result();
  }));
  ASSERT_EQ(difference(wanted, version(), tolerance), "") << "with a label\n" << done;
}
