// Macros as people write them who have learned the language from books: careless, and not for this
// program's sake. They run as they are, and make what their writers expected.
#include <fstream>

#include "TestData.h"
#include "base/Files.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "src/automation/MacroAnswer.h"

namespace {

/// Two pages with parts, words and a group, saved in a folder of its own.
class EverydayMacros : public MacroTest {
 protected:
  // Runs before each test and must itself end without an answer, which is how an error in the
  // setup would show. Plate, Bush-2, Bush-1, Seal Ring and the unnamed group make five shapes on
  // the first page; the tests count on these names, places and this order of creation. The raw
  // string is broken off inside SaveAs so that the path can be put between the macro's quotes.
  EverydayMacros() {
    EXPECT_EQ(answerOf(R"(Dim r As New ShapeRange
ActivePage.SetSize 297, 210: ActivePage.Name = "Pump"
ActiveLayer.CreateRectangle2(20, 100, 100, 60).Name = "Plate"
ActiveLayer.CreateEllipse2(100, 130, 6).Name = "Bush-2"
ActiveLayer.CreateEllipse2(40, 130, 6).Name = "Bush-1"
ActiveLayer.CreateRectangle2(130, 120, 10, 20).Name = "Seal Ring"
r.Add ActiveLayer.CreateArtisticText(20, 60, "Mount the motor with 4 bolts")
r.Add ActiveLayer.CreateRectangle2(15, 55, 80, 12)
r.Group
ActiveDocument.DataFields.Add "Cost"
ActivePage.FindShape("Bush-1").ObjectData("Cost") = 1200.5
ActivePage.FindShape("Bush-2").ObjectData("Cost") = 1200.5
ActivePage.CreateLayer "notes"
With ActiveDocument.AddPages(1)
  .Name = "Side view"
  .ActiveLayer.CreateArtisticText 20, 200, "Motor side"
End With
ActiveDocument.Pages(1).Activate
ActivePage.Layers("Layer 1").Activate
ActiveDocument.SaveAs ")" +
                       path("pump.plx") + "\""),
              "");
  }

  std::string path(const std::string& name) const { return (program.home() / name).string(); }
  // Reads at most 4 MiB. A file that cannot be read gives an empty string, the same as an empty
  // file.
  std::string content(const std::string& name) const {
    const auto read = readFile(path(name), 1 << 22);
    return read ? *read : std::string();
  }
  // The stream is a temporary and closes at the end of the statement, so the file is complete
  // before a macro opens it.
  void write(const std::string& name, const std::string& text) const {
    std::ofstream(path(name)) << text;
  }

  /// Runs the procedure that is called as its module, and answers what went wrong.
  std::string run(const std::string& name) {
    using Kind = macros::StoredModule::Kind;
    WVBAApp& host = WVBAApp::instance();
    macros::HostedProject& project = *host.globals().all().front();
    const std::string folder = std::string(testData) + "/everyday/";
    // Only the first module is kept, as a copy; the macro and the Watcher class are added to it
    // and the whole list then replaces the project's modules.
    std::vector<macros::StoredModule> modules{project.content().modules.front()};
    modules.push_back({.name = name, .text = *readFile(folder + name + ".bas", 1 << 16)});
    modules.push_back({.name = "Watcher",
                       .kind = Kind::classModule,
                       .text = *readFile(folder + "Watcher.cls", 1 << 16)});
    project.change(std::move(modules));
    // The name serves three times: as file, as module and as procedure. A macro file must
    // therefore contain a procedure of its own name.
    const auto outcome = host.run(project, name, name);
    if (!outcome.fault) return "";
    return std::to_string(outcome.fault->at.line) + ": " + outcome.fault->text;
  }
};

}  // namespace

TEST_F(EverydayMacros, RenameLayers) {
  User user(program.frame());
  // Answers are laid down before the run, because the macro waits at its message until somebody
  // has dealt with it. The message counts 4 layers, whereas the query below lists only those of
  // the active page.
  user.answers("4 layers renamed", IDOK);
  EXPECT_EQ(run("RenameLayers"), "");
  EXPECT_EQ(answerOf(R"(For Each l In ActivePage.Layers
If Not l.IsSpecialLayer Then Answer = Answer & l.Name & "/"
Next)"),
            "01 Notes/02 Sheet 1/");
}

TEST_F(EverydayMacros, NumberParts) {
  EXPECT_EQ(run("NumberParts"), "");
  // The balloons are numbered from left to right, not in the order of creation: the middles of
  // Bush-1, Plate, Bush-2 and Seal Ring lie at 40, 70, 100 and 135. Five shapes and four balloons
  // make 9.
  EXPECT_EQ(answerOf(R"(For i = 1 To 4
With ActivePage.FindShape("Balloon" & i)
Answer = Answer & .Shapes.Count & " " & Round(.PositionX) & "/"
End With
Next
Answer = Answer & ActivePage.Shapes.Count)"),
            "3 40/3 70/3 100/3 135/9");
}

TEST_F(EverydayMacros, ExportPages) {
  User user(program.frame());
  user.answers("Written:", IDOK);
  EXPECT_EQ(run("ExportPages"), "");
  // A PNG file begins with one byte that is no letter, followed by "PNG", hence the start at 1.
  // The file names show the page number in two digits and the space of "Side view" turned into a
  // hyphen.
  EXPECT_EQ(content("pump_01_Pump.png").substr(1, 3), "PNG");
  EXPECT_EQ(content("pump_02_Side-view.png").substr(1, 3), "PNG");
}

TEST_F(EverydayMacros, HoleTable) {
  // The input is untidy on purpose: a remark, an empty line, blanks around the semicolons, and a
  // last hole without a diameter, which gets 5.
  write("holes.txt", "# drilled by hand\r\nA1; 10; 10.5; 6\r\nA2;90;10.5;6\r\n\r\nB ; 50 ; 30\r\n");
  EXPECT_EQ(run("HoleTable"), "");
  // A2 is given as 90; 10.5 from the plate's corner at 20, 100, so its centre is 110, 110.5 and,
  // with a diameter of 6, its position 107, 107.5. The texts come newest first, so each row reads
  // backwards from diameter to name.
  EXPECT_EQ(answerOf(R"(With ActivePage.FindShape("A2")
Answer = .PositionX & " " & .PositionY & " " & .SizeWidth
End With
For Each s In ActivePage.FindShapes(Type:=kvtTextShape)
Answer = Answer & "/" & s.Text.Story
Next)"),
            "107 107.5 6/⌀ 5/30.00/50.00/B/⌀ 6/10.50/90.00/A2/⌀ 6/10.50/10.00/A1/Mount the "
            "motor with 4 bolts");
}

TEST_F(EverydayMacros, Labels) {
  // The comma within the quotes must not split the first field. The last number is the count of
  // labels: 4 and 1 make the five expected.
  write("labels.csv", "\"Bolts, long\",\"M8x40\",4\n\"Nuts\",\"M8\",1\n");
  EXPECT_EQ(run("Labels"), "");
  // "Label M875 257" is the name "Label M8" followed by 75 and 257. Three labels fill a row, 65
  // apart, and the next row lies 30 lower.
  EXPECT_EQ(
      answerOf(
          R"(Answer = ActiveDocument.Pages.Count & " " & ActivePage.Name & ActivePage.Shapes.Count
For Each s In ActivePage.Shapes
Answer = Answer & "/" & s.Name & Round(s.PositionX) & " " & Round(s.PositionY)
Next)"),
      "3 Labels5/Label M875 257/Label M8x4010 257/Label M8x40140 287/Label M8x4075 287/"
      "Label M8x4010 287");
}

TEST_F(EverydayMacros, PartsReport) {
  User user(program.frame());
  user.answers("Show the list?", IDYES).answers("Bush", IDOK);
  EXPECT_EQ(run("PartsReport"), "");
  const std::string parts = content("parts.txt");
  EXPECT_EQ(parts.find("Parts of pump.plx"), 0u);
  // Compared from the end of the dashed line onwards. Bush-1 and Bush-2 are counted as one part,
  // and their costs of 1200.5 each give the total of 2,401.00; the parts without a cost add
  // nothing.
  EXPECT_EQ(parts.substr(parts.find("--\r\n")),
            "--\r\n  1. Seal Ring             1 pcs\r\n  2. Bush                  2 pcs\r\n"
            "  3. Plate                 1 pcs\r\n" +
                std::string(50, '=') + "\r\nTotal                       2,401.00\r\n");
}

TEST_F(EverydayMacros, Measure) {
  User user(program.frame());
  user.answers("Nothing selected", IDOK);
  EXPECT_EQ(run("Measure"), "");
  // Each entry is name, type and text run together: "H Plate1:60" is "H Plate", type 1, 60. Every
  // shape gets a height and a width; the group has no name, which leaves "H " and "W ".
  EXPECT_EQ(answerOf(R"(For Each s In ActivePage.Layers("Dimensions").Shapes
Answer = Answer & "/" & s.Name
Answer = Answer & s.Dimension.Linear.Type & ":" & s.Dimension.TextShape.Text.Story
Next)"),
            "/H Plate1:60/W Plate0:100/H Bush-21:12/W Bush-20:12/H Bush-11:12/W Bush-10:12/"
            "H Seal Ring1:20/W Seal Ring0:10/H 1:12/W 0:80");
}

TEST_F(EverydayMacros, ColourByMaterial) {
  EXPECT_EQ(run("ColourByMaterial"), "");
  // The legend's samples have the red of their material but no material of their own, so nothing
  // follows their numbers.
  EXPECT_EQ(
      answerOf(
          R"(For Each n In Array("Plate", "Bush-1", "Seal Ring", "Legend brass", "Legend rubber")
With ActivePage.FindShape(n)
Answer = Answer & .Fill.UniformColor.RGBRed & .ObjectData("Material") & "/"
End With
Next)"),
      "150steel/205brass/40rubber/205/40/");
}

TEST_F(EverydayMacros, Explode) {
  User user(program.frame());
  // Return accepts the dialog with what it proposes.
  user.inDialog([](CDialog&) { test_input::keyInDialog(VK_RETURN); });
  EXPECT_EQ(run("Explode"), "");
  // "Exploded210" is the page's name, its index 2 and its 10 shapes: five copies, marked with an
  // apostrophe, and five ways. The copy of the unnamed group is called just "'".
  EXPECT_EQ(answerOf(R"(Answer = ActivePage.Name & ActivePage.Index & ActivePage.Shapes.Count
For Each s In ActivePage.Shapes
Answer = Answer & "/" & s.Name & Round(s.PositionX) & " " & Round(s.PositionY)
Next)"),
            "Exploded210/'44 38/Seal Ring'164 141/Bush-1'21 141/Bush-2'111 141/Plate'66 141/"
            "Way68 136/Way106 136/Way31 136/Way149 136/Way49 49");
}

TEST_F(EverydayMacros, ReplaceWords) {
  write("words.txt", "motor=pump\r\nbolts=screws M8\r\n");
  User user(program.frame());
  // Two words on the first page and one on the second. "Motor" is found despite its capital and
  // becomes "pump" in small letters.
  user.answers("3 words replaced.", IDOK);
  EXPECT_EQ(run("ReplaceWords"), "");
  EXPECT_EQ(answerOf(R"(For Each p In ActiveDocument.Pages
For Each s In p.FindShapes(Type:=kvtTextShape)
Answer = Answer & s.Text.Story & "/"
Next
Next)"),
            "Mount the pump with 4 screws M8/pump side/");
}

TEST_F(EverydayMacros, Flange) {
  User user(program.frame());
  // One handler for each of the four dialogs; all are accepted as they stand.
  for (int i = 0; i < 4; ++i) user.inDialog([](CDialog&) { test_input::keyInDialog(VK_RETURN); });
  EXPECT_EQ(run("Flange"), "");
  // The outline and six holes make 7 subpaths. The centre lines are 130 long, 10 more than the
  // diameter, and have no extent across.
  EXPECT_EQ(answerOf(R"(With ActivePage.FindShape("Flange 120x6")
Answer = .Curve.SubPaths.Count & " " & .Fill.Type & " " & Round(.SizeWidth)
End With
For Each s In ActivePage.FindShapes("Centre line")
Answer = Answer & "/" & Round(s.SizeWidth) & "x" & Round(s.SizeHeight)
Next
Answer = Answer & "/" & ActiveShape.Text.Story)"),
            "7 2 120/0x130/130x0/Flange Ø120, 6 x 9");
}

TEST_F(EverydayMacros, LogBook) {
  User user(program.frame());
  user.answers(" lines in the book", IDOK);
  EXPECT_EQ(run("LogBook"), "");
  const std::string log = content("log.txt");
  // The first line is left out of the comparison. Should there be no line break, npos + 1 is 0 and
  // the whole text is compared, which fails without an exception.
  EXPECT_EQ(log.substr(log.find('\n') + 1),
            "1\tnew Shape type 1\r\n2\tfilled Cover\r\n3\tlayer Notes\r\n4\tdeleted 1\r\n");
}
