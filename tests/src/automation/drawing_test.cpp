// Short macros that work with drawings as a user would by hand.
#include "TestData.h"
#include "base/Files.h"
#include "document/Node.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/macros/WVBAApp.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "text/Story.h"

namespace fs = std::filesystem;

namespace {

// Each test has a program of its own, but calls of answerOf within one test share it: a later
// macro finds the drawings, windows and changes that an earlier one left.
struct AutomationTest : testing::Test {
  RunningProgram program;

  /// What the function Answer gives, or what is wrong.
  std::string answerOf(const std::string& lines) {
    WVBAApp& host = WVBAApp::instance();
    EXPECT_TRUE(host.InitVBA(true));
    // This project is taken from the host's globals and not from a drawing, so macros can still be
    // run after the last drawing has been closed.
    macros::HostedProject& project = *host.globals().all().front();
    std::vector<macros::StoredModule> modules{project.content().modules.front()};
    // A line break is put before "End Function", so the lines need none at their end.
    modules.push_back(
        {.name = "Tests", .text = "Function Answer()\n" + lines + "\nEnd Function\n"});
    project.change(std::move(modules));
    const auto outcome = host.run(project, "Tests", "Answer");
    if (!outcome.fault) return outcome.result.toText();
    return std::to_string(outcome.fault->at.line - 1) + ": " + outcome.fault->text;
  }
  // Makes a macro's string literal of a path in the program's home folder, ready to be joined into
  // the lines.
  std::string quoted(const char* name) const {
    return "\"" + (program.home() / name).string() + "\"";
  }
};

}  // namespace

// Saving as PDF does not give the drawing a new name: it is still "one.plx" and unmodified after
// "two.pdf". The export to "one.picture" names its format, as the ending says nothing of it.
// Overwrite = False must fail because the export has made "one.pdf" already. At the end the count
// is 1, for the drawing that was open at the start.
TEST_F(AutomationTest, SavesExportsAndClosesDrawings) {
  EXPECT_EQ(answerOf("Dim d As Document, o As StructSaveAsOptions\nSet d = CreateDocument\n"
                     "d.ActiveLayer.CreateRectangle 0, 1, 1, 0\n"
                     "d.SaveAs " +
                     quoted("one.plx") +
                     "\n"
                     "d.Export " +
                     quoted("one.pdf") + "\nd.SaveAs " + quoted("two.pdf") +
                     "\n"
                     "d.Export " +
                     quoted("one.picture") +
                     ", kvtPNG, kvtCurrentPage\n"
                     "Set o = CreateStructSaveAsOptions: o.Overwrite = False\n"
                     "On Error Resume Next\nd.SaveAs " +
                     quoted("one.pdf") +
                     ", o\n"
                     "Answer = d.FileName & d.Modified & (Err.Number <> 0)\nOn Error GoTo 0\n"
                     "d.ActiveLayer.CreateEllipse 0, 1, 1, 0\nd.Save\nd.Close\n"
                     "Answer = Answer & Documents.Count"),
            "one.plxFalseTrue1");
  for (const char* name : {"one.pdf", "two.pdf"})
    EXPECT_EQ(readFile(program.home() / name, 1 << 20)->substr(0, 4), "%PDF") << name;
  // The signature of a PNG starts with a byte that is no letter, so its name is looked for from
  // the second byte on.
  EXPECT_EQ(readFile(program.home() / "one.picture", 1 << 20)->substr(1, 3), "PNG");
  // The drawing was closed above, so this reads what Save has written.
  EXPECT_EQ(answerOf("With OpenDocument(" + quoted("one.plx") +
                     ")\n"
                     "Answer = .ActivePage.Index & .ActiveLayer.Name\n.Close\nEnd With"),
            "1Layer 1");
}

TEST_F(AutomationTest, AsksBeforeChangesAreLost) {
  User user(program.frame());
  // The answer has to be ready before the macro runs, since Close asks while the macro waits for
  // it.
  user.answers("Save the changes", IDCANCEL);
  EXPECT_EQ(answerOf("ActiveLayer.CreateRectangle 0, 1, 1, 0\nOn Error Resume Next\n"
                     "ActiveDocument.Close: Answer = Err.Description & Documents.Count"),
            "\"Drawing 1\" stays open.1");
  // Quit meets the same unsaved drawing and raises an error too, instead of ending the program
  // under the test.
  EXPECT_EQ(answerOf("On Error Resume Next: Quit: Answer = Err.Number <> 0"), "True");
  // Once Modified is False, closing goes through without the error. The macro runs on after its
  // last drawing is gone and counts 0.
  EXPECT_EQ(answerOf("ActiveDocument.Modified = False: ActiveDocument.Close\n"
                     "Answer = Documents.Count"),
            "0");
}

// AddPagesEx gives the first of its pages, which is page 2 of 3. A name of 40 letters is cut to
// 31. A4 laid on its side is 297 wide. Below the third layer, "Remarks" changes its index from 2
// to 3. Two pages are deleted in turn, so the last attempt meets a drawing with one page and is
// refused.
TEST_F(AutomationTest, PagesAndLayersAreMadeChangedAndMoved) {
  EXPECT_EQ(answerOf(R"(Dim p As Page, l As Layer
With ActiveDocument
.Unit = kvtMillimeter
Set p = .AddPagesEx(2, 100, 50)
Answer = p.Index & " " & p.SizeWidth & " " & .Pages.Count
p.Name = String(40, "p"): Answer = Answer & " " & Len(p.Name)
p.Name = "Cover": p.MoveTo 1: Answer = Answer & " " & .Pages(1).Name
p.SetPaper "A4", True: Answer = Answer & " " & p.SizeWidth & p.Paper & p.Orientation
p.Background = kvtPageBackgroundSolid: Answer = Answer & " " & p.Color.RGBRed & .Pages(2).Background
Set l = p.CreateLayer("Notes"): l.Printable = False: l.Name = "Remarks"
Answer = Answer & " " & p.Layers("Remarks").Printable & l.Index
l.MoveBelow p.Layers(3): Answer = Answer & l.Index: l.Delete
Answer = Answer & " " & (p.Layers.Find("Remarks") Is Nothing)
p.Delete: .Pages(2).Delete
End With
On Error Resume Next: ActivePage.Delete: Answer = Answer & " " & Err.Description)"),
            "2 100 3 31 Cover 297A41 2550 False23 True This is the only page.");
  // What the macro did must be held as separate steps, enough to be taken back three times.
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(program.command(cmd::undo));
}

TEST_F(AutomationTest, DrawsWhatToolsDraw) {
  EXPECT_EQ(answerOf(R"(ActiveDocument.Unit = kvtMillimeter
With ActiveLayer
Answer = .CreateEllipse2(50, 50, 10).SizeWidth & " " & .CreatePolygon(0, 10, 10, 0, 6).SizeHeight
Answer = Answer & " " & .CreateLineSegment(0, 0, 30, 0).SizeWidth
.CreateSpiral 0, 20, 20, 0, 3
.CreateCurveSegment2 0, 0, 10, 0, 10, 10, 20, 10
.CreateArtisticText(10, 10, "größer", Size:=20, Bold:=True).Name = "Title"
.CreateParagraphText 10, 40, 60, 20, "one" & vbLf & "two"
End With)"),
            "20 10 30");
  // The macro makes seven objects, and the list has them in the order of drawing, so the paragraph
  // text is at its back.
  const auto objects = Hand(program).objects();
  ASSERT_EQ(objects.size(), 7u);
  EXPECT_EQ(objects.back()->pathType, document::PathType::paragraphText);
  EXPECT_EQ(objects.back()->details->story->paragraph(0).formatAt(0)->language, "en-US");
  // One call is one step.
  EXPECT_TRUE(program.command(cmd::undo));
  // Taking back one step removes the paragraph text and leaves the six objects made before it.
  EXPECT_EQ(Hand(program).objects().size(), 6u);
  EXPECT_EQ(answerOf("On Error Resume Next: ActiveLayer.CreatePolygon 0, 1, 1, 0, 2\n"
                     "Answer = Err.Description"),
            "Sides must be from 3 to 500.");
}

// Screen places are whole pixels, so the way there and back is compared to one decimal only.
// DoEvents lets waiting messages be handled before the closed window is asked for its caption,
// which must then fail, with one window left.
TEST_F(AutomationTest, WindowsShowWhatTheMacroWants) {
  EXPECT_EQ(answerOf(R"(Dim w As Window, v As ActiveView, x As Long, y As Long, a, b
Set w = ActiveWindow.NewWindow: Answer = w.Index & ActiveDocument.Windows.Count & w.Active
Set v = w.ActiveView: v.Zoom = 200: v.OriginX = 2: v.OriginY = 3
Answer = Answer & " " & v.Zoom & " " & Round(v.OriginX, 1) & Round(v.OriginY, 1)
w.DocumentToScreen 2, 3, x, y: w.ScreenToDocument x, y, a, b
Answer = Answer & " " & Round(a, 1) & Round(b, 1): w.Close: DoEvents
On Error Resume Next: a = w.Caption: Answer = Answer & " " & (Err.Number <> 0) & Windows.Count)"),
            "22True 200 23 23 True1");
}

TEST_F(AutomationTest, WindowsHaveAPlaceAmongOthers) {
  // As tabs they fill all the room, and wait for their place.
  EXPECT_EQ(answerOf(R"(With ActiveWindow
.Width = 500: .Left = 20: Answer = .Width & " " & .Left & (.Height > 100) & .WindowState
End With)"),
            "500 20True3");
  // The tiled window takes its sizes at once. "101400" is Top 10, state 1 and Width 400: in state
  // 3 Width still tells the size of the window when it is not maximized, and 350 set meanwhile
  // holds when state 1 returns.
  ASSERT_TRUE(program.command(cmd::tileBeside));
  EXPECT_EQ(answerOf(R"(With ActiveWindow
.Width = 400: .Height = 300: .Left = 30: .Top = 10
Answer = .Width & " " & .Height & " " & .Left & " " & .Top & .WindowState
.WindowState = 3: Answer = Answer & .Width: .Width = 350: .WindowState = 1: Answer = Answer & " " & .Width
End With)"),
            "400 300 30 101400 350");
}

// The first program stores a start macro in the home folder, and the second, started with the same
// folder, runs it. The test itself calls no macro, so the PDF files show that Application_Start
// did its work.
TEST(MacroSamples, AFolderIsConvertedAtTheStartAndTheProgramEnds) {
  const auto home = TemporaryFile::createFolder();
  const fs::path folder = home->path() / "drawings";
  fs::create_directories(folder);
  for (const char* name : {"one.svg", "two.svg"}) {
    ASSERT_TRUE(replaceFile(folder / name,
                            "<svg xmlns='http://www.w3.org/2000/svg' width='90' height='90'>"
                            "<rect x='9' y='9' width='50' height='50'/></svg>"));
  }
  const auto sample =
      readFile(std::string(testData) + "/../../../samples/macros/FolderToPdf.bas", 1 << 16);
  ASSERT_TRUE(sample);
  {
    // The braces end this program before the next one starts, as both use the same home folder.
    RunningProgram program({}, home->path());
    ASSERT_TRUE(WVBAApp::instance().InitVBA(true));
    // The two modules take the place of the project's former ones. The handler stands in the
    // module of kind document, and FolderToPdf comes from the sample.
    WVBAApp::instance().globals().all().front()->change(
        {{.name = "ThisMacroProject",
          .kind = macros::StoredModule::Kind::document,
          .text = "Private Sub Application_Start()\nFolderToPdf \"" + folder.string() +
                  "\"\nQuit\nEnd Sub\n"},
         {.name = "Folders", .text = *sample}});
  }
  // It has closed its window when the start is over.
  RunningProgram program({}, home->path());
  EXPECT_EQ(AfxGetMainWnd(), nullptr);
  for (const char* name : {"one.pdf", "two.pdf"})
    EXPECT_EQ(readFile(folder / name, 1 << 20)->substr(0, 4), "%PDF") << name;
}
