// Replacements in a random order in a real drawing: what was found is changed and found no more,
// and undo brings back every byte.

#include <random>

#include "TestData.h"
#include "harness/OpenDrawing.h"
#include "harness/Seeds.h"
#include "module/finding/FoundObjects.h"
#include "module/finding/Replacement.h"
#include "src/docview/Editing.h"
#include "src/docview/Walks.h"

namespace {

using namespace finding;

// Walks through replacements picked by a seeded generator: any() makes one, found() lists what it
// would change, and the test applies it to that list and searches again. The undo history is the
// second witness. It must grow by one step for a replacement that changed something and by none
// for the others, and taking all steps back must give the bytes from before the walk.
class ReplacingWalk : public Editing, public testing::WithParamInterface<int> {
 protected:
  // Looks at the latest version each time, so a call after a replacement sees its result.
  FoundObjects found(const Replacement& what) {
    const document::Version now = drawing().latest();
    return GatherFoundObjects(now, changes(what, now));
  }

  /// Of something that the drawing has, as users choose it.
  Replacement any() {
    // The cast to unsigned keeps the remainder from being negative: number(5) gives 0 to 4.
    const auto number = [this](int count) { return int(random_() % unsigned(count)); };
    constexpr std::int32_t widths[] = {1'800, 2'300, 3'500, 5'000, 7'000};
    const ColourPlaces places{.inOutlines = number(2) == 0, .inFountains = number(2) == 0};
    switch (number(4)) {
      case 0: {
        const colour::Colour colours[] = {colour::Colour::rgb(22, 24, 27), colour::Colour::white(),
                                          colour::Colour::rgb(255, 255, 255),
                                          colour::Colour::rgb(185, 192, 199),
                                          colour::Colour::black()};
        // Braces evaluate their parts from left to right, so a seed gives the same two colours
        // with any compiler. Both may be the same one.
        return ColourReplacement{places, colours[number(5)], colours[number(5)]};
      }
      case 1: {
        constexpr colour::Model models[] = {colour::Model::rgb, colour::Model::cmyk,
                                            colour::Model::grey};
        return ModelReplacement{places, {}, models[number(3)]};
      }
      case 2: {
        OutlineReplacement outline;
        outline.from.width = {{{widths[number(5)], true}, Comparison(number(3))}};
        outline.to.width = {{{widths[number(5)], number(4) > 0}}};
        // On exactly when the new width is off, so an outline replacement has at least one thing
        // to set.
        outline.to.scalesWithObject = {number(2) == 0, !outline.to.width.isOn};
        return outline;
      }
      default: {
        LetterReplacement letters;
        letters.from.size.isOn = false;
        // Sizes from 6 to 13 points.
        letters.to.size = {{text::fromPoints(6 + number(8)), true}};
        letters.to.alignment = {text::Alignment(1 + number(3)), number(2) == 0};
        letters.to.style = {{.weight = number(2) ? 400 : 700}, number(2) == 0};
        return letters;
      }
    }
  }

  std::mt19937 random_{unsigned(GetParam())};
};

}  // namespace

TEST_P(ReplacingWalk, ChangesAllThatIsFoundAndIsUndoneToTheSameBytes) {
  ASSERT_TRUE(openDrawing(program, std::string(testData) + "/../../../samples/bearing.plx"));
  program.settle();
  const document::NodeId lastId = drawing().snapshot().lastId;
  const std::string before = bytesOf(version(), lastId);
  std::size_t steps = 0;
  for (int i = 0; i < 60; ++i) {
    const Replacement what = any();
    const FoundObjects all = found(what);
    const auto replaced = ApplyReplacement(drawing(), what, all.objects);
    ASSERT_TRUE(replaced) << replaced.reason();
    // Adds 1 or 0, however many objects were changed.
    steps += replaced->count > 0;
    EXPECT_EQ(history().GetNumUndos(), steps);
    // Conversions and sizes are rounded: a second time may still change a little, a third not.
    if (what.index() != 1) EXPECT_EQ(found(what).objects.size(), replaced->locked) << what.index();
  }
  // A walk that hardly changed anything would pass the other checks without proving much.
  EXPECT_GT(steps, 10u);
  while (history().GetNumUndos() > 0) ASSERT_TRUE(history().Undo());
  EXPECT_EQ(bytesOf(version(), lastId), before);
}

INSTANTIATE_TEST_SUITE_P(Seeds, ReplacingWalk, seeds(2));
