// What the program tells about a drawing.
#include "application/CTextPrint.h"
#include "base/Files.h"
#include "document/operations/Arranging.h"
#include "document/operations/Properties.h"
#include "harness/User.h"
#include "module/documentinfo/Report.h"
#include "names/dialogs/DrawingInformation.h"
#include "src/docview/Editing.h"
#include "windows/controls/CButton.h"

using documentinfo::Count;
using testing::Contains;
using testing::Field;

namespace {

class Information : public Editing {
 protected:
  documentinfo::Statistics statistics() {
    Progress progress;
    return documentinfo::collectStatistics(version(), progress);
  }
  documentinfo::Lines lines(documentinfo::Section section) {
    return documentinfo::describe(section, drawing(), statistics());
  }
};

}  // namespace

TEST_F(Information, CountsWhatTheDrawingHolds) {
  using enum documentinfo::Section;
  EXPECT_EQ(lines(objects).size(), 2u);  // the heading, and that there are none
  const document::Nodes two{draw(square(0, 0)), draw(square(20, 0))};
  select(two);
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colour::Colour::cmyk(0, 50, 100, 0)))));
  ASSERT_TRUE(LogGroup(drawing()));
  draw(square(40, 0));

  const documentinfo::Statistics found = statistics();
  EXPECT_EQ(found[Count::layers], 1);
  EXPECT_EQ(found[Count::objects], 3);
  EXPECT_EQ(found[Count::rectangles], 3);
  EXPECT_EQ(found[Count::groups], 1);
  EXPECT_EQ(found[Count::nodes], 12);
  EXPECT_EQ(found[Count::mostNodes], 4);
  EXPECT_EQ(found[Count::uniformFills], 2);
  EXPECT_THAT(lines(fills), Contains(Field(&documentinfo::Line::value, "2")));
}

TEST_F(Information, PaperHasNoScale) {
  const auto before = lines(documentinfo::Section::document);
  drawing().GetDocPrefs()->SetWorldScale(10);
  const auto after = lines(documentinfo::Section::document);
  EXPECT_TRUE(std::ranges::equal(before, after, {}, &documentinfo::Line::value,
                                 &documentinfo::Line::value));
}

TEST_F(Information, KeepsAsTextOnlyTheSectionsThatAreShown) {
  draw(square(0, 0));
  const std::string path = program.home() / "about.txt";
  User user(program.frame());
  user.inDialog([&](CDialog& dialog) {
    using enum dialogs::DrawingInformation::Control;
    for (int section = showFile; section <= showOutlines; ++section) {
      if (section != showObjects) dialog.GetDlgItem<CButton>(section)->Click();
    }
    User above(program.frame());
    above.choosesFile(path);
    dialog.GetDlgItem<CButton>(saveButton)->Click();
    dialog.EndDialog(IDCANCEL);
  });
  ASSERT_TRUE(program.command(cmd::drawingInformation));
  const Outcome<std::string> file = readFile(path, 100'000);
  ASSERT_TRUE(file) << file.reason();
  EXPECT_TRUE(file->starts_with("\xFF\xFEO"));
  std::string letters;
  for (std::size_t i = 2; i < file->size(); i += 2) letters += (*file)[i];
  EXPECT_THAT(letters, testing::HasSubstr("Rectangles\t1\r\n"));
  EXPECT_THAT(letters, testing::Not(testing::HasSubstr("Pages")));
}

TEST_F(Information, TakesAsManySheetsAsItsLinesNeed) {
  CTextPrint print{.title = "Lines", .pageNumber = "Page %1", .lines = {}};
  constexpr print::Paper a4{210 * mm, 297 * mm};
  const std::filesystem::path file = program.home() / "lines.pdf";
  print.lines.assign(10, {"One\t1"});
  EXPECT_EQ(print.write(file, a4), 1);
  print.lines.assign(60, {"One\t1"});
  EXPECT_EQ(print.write(file, a4), 2);
  EXPECT_EQ(print.write(program.home() / "nowhere" / "lines.pdf", a4), 0);
}
