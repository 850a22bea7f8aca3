// What fields do to several objects that differ: the macro does it again, and each keeps the rest
// of its own.
#include "document/TUSR.h"
#include "document/operations/Objects.h"
#include "src/recording/Comparison.h"
#include "src/recording/Recording.h"
#include "src/selection/DifferingLooks.h"

namespace {

constexpr UINT fieldsOfLooks[] = {cmd::kindOfFill,
                                  cmd::fillColour,
                                  cmd::outlineColour,
                                  cmd::outlineWidth,
                                  cmd::lineStyle,
                                  cmd::startOfLine,
                                  cmd::endOfLine,
                                  cmd::contourStepsAndDistance,
                                  cmd::contourDirection,
                                  cmd::extrusionDepth,
                                  cmd::kindOfDistortion,
                                  cmd::distortionStrength,
                                  cmd::shadowOffsetOpacityAndSoftness,
                                  cmd::kindOfTransparency,
                                  cmd::transparencyAmount};

class RecordedFields : public Recording, public testing::WithParamInterface<const char*> {
 protected:
  WNodeHandle write(int bottom) {
    const WNodeHandle text = createArtisticText(drawing(), {0, bottom * mm}, "Plate");
    EXPECT_TRUE(LogObjectCreate({drawing(), {text}}));
    return text;
  }
};

}  // namespace

TEST_P(RecordedFields, GiveEachObjectTheSameFromTheMacro) {
  const std::string what = GetParam();
  const bool areTexts = what == "texts";
  const document::Nodes objects{areTexts ? write(0) : draw(square(0, 0)),
                                areTexts ? write(40) : draw(square(40, 0, 20))};
  differing::makeDiffer(drawing(), what, objects[0], objects[1]);
  const std::size_t steps = history().GetNumUndos();
  int changes = 0;
  for (const UINT command : fieldsOfLooks) {
    for (const framework::Field& field : program.frame().fieldsOf(command)) {
      for (const int how : {0, 1}) {
        select(objects);
        record();
        {
          const Answering answering(program.frame(), VK_ESCAPE);
          differing::set(field, how);
        }
        program.settle();
        std::string macro = std::to_string(command) + "\n";
        for (const std::string& line : recorded()) macro += line + "\n";
        EXPECT_EQ(macro.find("not supported"), macro.npos) << macro;
        changes += history().GetNumUndos() > steps;
        const document::Version wanted = drawing().latest();
        EXPECT_EQ(replay(), "") << macro;
        EXPECT_EQ(difference(wanted, version()), "") << macro;
        while (history().GetNumUndos() > steps) ASSERT_TRUE(history().Undo());
      }
    }
  }
  EXPECT_GT(changes, 10);
}

INSTANTIATE_TEST_SUITE_P(Pairs, RecordedFields,
                         testing::Values("gradients", "shadows", "contours", "bodies",
                                         "parallel bodies", "distortions", "clear", "texts"));
