// What follows by itself from a step follows from the macro's as well, and is no line in it.
#include "document/operations/Pages.h"
#include "module/docview/PresetGuidelines.h"
#include "src/recording/Comparison.h"
#include "src/recording/Recording.h"

namespace {

class RecordedAnswers : public Recording {
 protected:
  /// Answers the macro that has done the same.
  std::string repeat() {
    std::string macro;
    for (const std::string& line : recorded()) macro += line + "\n";
    EXPECT_EQ(replay(), "") << macro;
    program.settle();
    return macro;
  }
};

}  // namespace

TEST_F(RecordedAnswers, HandlersDoTheirWorkAgain) {
  ASSERT_TRUE(WVBAApp::instance().InitVBA(true));
  auto& project = WVBAApp::instance().projectOf(drawing());
  auto modules = project.content().modules;
  modules.front().text =
      "Private Sub Document_ShapeCreate(Shape)\n"
      "Shape.Name = \"part\"\n"
      "ActiveLayer.CreateEllipse 0, 1, 1, 0\n"
      "End Sub\n";
  project.change(std::move(modules));
  program.settle();
  record();
  for (const int left : {0, 30}) {
    draw(square(left, 0));
    program.settle();
  }
  EXPECT_EQ(boxes().size(), 4u);
  EXPECT_THAT(repeat(), Not(testing::HasSubstr("CreateEllipse")));
  EXPECT_EQ(boxes().size(), 4u);
}

TEST_F(RecordedAnswers, PresetGuidelinesRenewThemselves) {
  WPrefsDoc& preferences = *drawing().GetDocPrefs();
  preferences.SetUseColumnGuidelines(true);
  preferences.SetNumColumnGuidelines(3);
  preferences.SetDistanceBetweenGuidelines(5.0 * mm);
  ASSERT_TRUE(ApplyPresetGuidelines(drawing()));
  record();
  ASSERT_TRUE(LogPageSize(drawing(), 420 * mm, 297 * mm));
  const document::Version wanted = drawing().latest();
  EXPECT_THAT(repeat(), Not(testing::HasSubstr("Delete")));
  EXPECT_EQ(difference(wanted, version()), "");
}
