// What macros keep in a drawing, and its settings.
#include "module/docview/files/DocumentFile.h"
#include "src/automation/MacroAnswer.h"

namespace {

// Runs the lines as the body of Answer, in a module named Data of the drawing's own project, and
// gives the result as text. A fault comes back as its message, so a macro that breaks off shows
// its reason in the failed comparison. The lines must end with a line break, as "End Function" is
// joined straight on.
std::string answerOf(RunningProgram& program, const std::string& lines) {
  WVBAApp& host = WVBAApp::instance();
  EXPECT_TRUE(host.InitVBA(true));
  macros::HostedProject& project = host.projectOf(program.document());
  // Of the modules that were there, the front one alone is kept. What an earlier call in the same
  // test has added is replaced, so a second module named Data does not arise.
  std::vector<macros::StoredModule> modules{project.content().modules.front()};
  modules.push_back({.name = "Data", .text = "Function Answer()\n" + lines + "End Function\n"});
  project.change(std::move(modules));
  const auto outcome = host.run(project, "Data", "Answer");
  return outcome.fault ? outcome.fault->text : outcome.result.toText();
}

}  // namespace

// A name that is looked up with other capitals must not be found: if IsPresent("mass") were True,
// the macro would leave at once with an empty answer. The shape's value goes 12.5, 25, Empty, 3,
// and CopyFrom brings the 3 to the second rectangle. A third must come back as the same Double,
// not as rounded text. "Name" cannot be deleted, and "Cost" cannot be added twice.
TEST(AutomationData, ObjectsKeepWhatMacrosSayOfThem) {
  RunningProgram program;
  EXPECT_EQ(answerOf(program, R"(Dim s As Shape, f, i, n
Set s = ActiveLayer.CreateRectangle(0, 1, 1, 0)
With ActiveDocument.DataFields
  Set f = .Add("Mass", "0.00")
  If Not .IsPresent("Mass") Or .IsPresent("mass") Then Exit Function
  f.OptionFlag2 = True: f.Name = "Cost": f.Reorder 1
  Answer = .Item(1).Name & .Item("Cost").Format & f.FormatType
End With
s.ObjectData("Cost").Value = 12.5
s.ObjectData("Cost") = s.ObjectData("Cost") * 2
For Each i In s.ObjectData
  If i.DataField.Name = "Cost" Then Answer = Answer & "/" & i.Value & "/" & i.FormattedValue
Next
s.ObjectData("Cost").Clear
Answer = Answer & IsEmpty(s.ObjectData("Cost").Value)
s.ObjectData("Cost") = 3: Set n = ActiveLayer.CreateRectangle(0, 1, 1, 0): s.CreateSelection
n.ObjectData.CopyFrom ActiveSelection: Answer = Answer & n.ObjectData("Cost")
s.ObjectData("Material") = 1 / 3: Answer = Answer & (s.ObjectData("Material") = 1 / 3)
On Error Resume Next
ActiveDocument.DataFields("Name").Delete: Answer = Answer & (Err.Number <> 0)
ActiveDocument.DataFields.Add "Cost": Answer = Answer & "/" & Err.Description
)"),
            "Cost0.003/25/25.00True3TrueTrue/There is a data field \"Cost\" already.");
}

// The key is a name with a number, and capitals count: "size" reads as Null where "Size" has 2.5.
// Count is 2 because "When" is deleted and the values of the page and the layer are kept apart
// from the drawing's. An array is refused and leaves the count at 2.
TEST(AutomationData, ValuesAreStoredWithTheDrawing) {
  RunningProgram program;
  EXPECT_EQ(answerOf(program, R"(Dim p, v, name As String, id As Long
Set p = ActiveDocument.Properties
p("Size", 1) = 1 / 3: p("Size", 2) = "gr" & ChrW(246) & "ß": p("When", 1) = #12/26/2026#: p("Size", 1) = 2.5
ActivePage.Properties("Size", 1) = True
ActiveLayer.Properties("n", 7) = 70000
p.Delete "When", 1
p.GetNameAndID 2, name, id
For Each v In p: If v Like "Size*" Then Answer = Answer & v & ";"
Next
Answer = Answer & p.Count & p("Size", 1) & name & id & IsNull(p("size", 1)) & p.FindIndex("none", 1)
On Error Resume Next
p("x", 1) = Array(1): Answer = Answer & (Err.Number <> 0) & p.Count
)"),
            "Size | 1 | 2.500000;Size | 2 | \"größ\";22.5Size2True-1True2");
  const std::string file = (program.home() / "kept.plx").string();
  ASSERT_TRUE(program.document().DoSave(file));
  // The values are thrown away and read from the file again, so the next macro sees what was
  // really stored. The Boolean must still be True, and 70000 is too large for a 16-bit Integer.
  program.document().file().reload();
  EXPECT_EQ(answerOf(program,
                     "Answer = ActiveDocument.Properties(\"Size\", 2) & "
                     "ActivePage.Properties(\"Size\", 1) & "
                     "ActiveLayer.Properties(\"n\", 7)\n"),
            "größTrue70000");
}

// A vertical unit of 99 raises no error, though errors are not yet caught at that point, and the
// two units read as 1 and 3. "05" is a count of no recent files and a maximum of five. Renaming
// the recent file keeps its folder, and a grid spacing of 0 is refused.
TEST(AutomationData, SettingsOfTheDrawingAndTheProgram) {
  RunningProgram program;
  EXPECT_EQ(answerOf(program, R"(With ActiveDocument.Grid
  .SpacingX = 0.25: .Visible = True: .Snap = True
  Answer = .SpacingX & .Visible & .Snap
End With
With ActiveDocument.Rulers
  .HUnits = kvtInch: .VUnits = 99
  Answer = Answer & "/" & .HUnits & .VUnits
End With
AppWindow.Caption = "Mine"
Answer = Answer & "/" & AppWindow.Caption & (FontList.Count > 0) & RecentFiles.Count & RecentFiles.Maximum
RecentFiles.Add "a.plx", "/tmp": RecentFiles(1).Name = "b.plx"
Answer = Answer & RecentFiles(1).FullName
On Error Resume Next
ActiveDocument.Grid.SpacingX = 0: Answer = Answer & (Err.Number <> 0)
)"),
            "0.25TrueTrue/13/MineTrue05/tmp/b.plxTrue");
}

// Views and paper sizes are found whatever their capitals, unlike data fields. A variable that
// still holds a deleted view raises an error when used. The built-in A4 cannot be deleted, and a
// guideline needs two different points. Err.Clear between the attempts keeps one error from
// passing for the next.
TEST(AutomationData, ViewsPaperAndGuidelines) {
  RunningProgram program;
  EXPECT_EQ(answerOf(program, R"(Dim v, g, p
ActiveDocument.Unit = kvtMillimeter
Set v = ActiveDocument.Views.AddActiveView("Detail")
v.OriginX = 25: v.Zoom = 200: v.Name = "Hinge": v.UsePage = False
Answer = ActiveDocument.Views.Count & ActiveDocument.Views("hinge").Name & Round(v.OriginX) & v.Zoom & v.UsePage
v.Delete
Unit = kvtMillimeter
Set p = PageSizes.Add("Plate", 200, 300): p.Width = 410
Answer = Answer & "/" & PageSizes("plate").Width & " " & p.Height & p.BuiltIn & PageSizes("A4").BuiltIn
p.Delete
Set g = ActiveLayer.CreateGuide(0, 0, 0, 5)
Answer = Answer & "/" & TypeName(g) & ActiveDocument.Views.Count
On Error Resume Next
v.Activate: Answer = Answer & (Err.Number <> 0)
Err.Clear: PageSizes("A4").Delete: Answer = Answer & (Err.Number <> 0)
Err.Clear: ActiveLayer.CreateGuide 1, 1, 1, 1: Answer = Answer & (Err.Number <> 0)
Err.Clear: ActiveLayer.CreateSymbol 1, 1, "none": Answer = Answer & Err.Description
)"),
            "1Hinge25200False/410 300FalseTrue/Shape0TrueTrueTrueNo symbol is called \"none\".");
}

// Flipping row 0 sends x to 47 - x, so the dot at 0 turns up at 47 and leaves 0 empty. The dots
// are then set 2, 3 or 4 apart, depending on the row, which gives rows that differ. Data carries
// the width with it: the second canvas becomes 48 wide without being told. Texts that do not fit
// the form must raise an error.
TEST(AutomationData, PatternsAreDrawnAndWrittenAsTexts) {
  RunningProgram program;
  EXPECT_EQ(answerOf(program, R"(Dim c, d, x, y
Set c = CreatePatternCanvas: c.Width = 48: Answer = c.Size & c.Pixel(0, 0)
c.DrawLine 0, 0, 0, 9, 0: c.PlotPoint 1, 1, 0: Answer = Answer & c.Pixel(10, 0) & c.Pixel(11, 0)
c.DrawLine 4 + 32, 20, 4, 23, 5: c.RotateArea 20, 4, 23, 5, 90
Answer = Answer & c.Pixel(21, 3) & c.Pixel(20, 4) & c.Pixel(22, 6)
c.FlipArea 0, 0, 47, 0, kvtFlipHorizontal: Answer = Answer & c.Pixel(47, 0) & c.Pixel(0, 0)
For y = 0 To 31: For x = 0 To 47 Step 2 + y Mod 3: c.Pixel(x, y) = True: Next: Next
Set d = CreatePatternCanvas: d.Data = c.Data: Answer = Answer & (d.Data = c.Data) & d.Width
d.Clear: Answer = Answer & "/" & d.Data
Answer = Answer & "/" & (PatternCanvases.Count > 0) & PatternCanvases(2).Index
On Error Resume Next
PatternCanvases(1).Clear: Answer = Answer & (Err.Number <> 0)
For Each x In Array("", "0", Chr(9), "0400", "C1FFFFFF", "4501010101FF"): Err.Clear: d.Data = x
Answer = Answer & (Err.Number <> 0): Next
)"),
            "3FalseTrueFalseTrueTrueTrueTrueFalseTrue48/H3000 "
            "0080C0C0FF/True2TrueTrueTrueTrueTrueTrueTrue");
}

using AutomationGroupData = MacroTest;

// Members with 2 and 3 give 5, shown as "5.00" by the field's own format, and a symbol made of the
// group says the same. For "Note", which was added without the option and has no values, the group
// gives Empty and not 0.
TEST_F(AutomationGroupData, AGroupSaysTheSumOfItsMembers) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, g As Shape
ActiveDocument.DataFields.Add "Mass", "0.00", OptionFlag3:=True
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
a.ObjectData("Mass") = 2: b.ObjectData("Mass") = 3: Set g = ActivePage.Shapes.All.Group
Check g.ObjectData("Mass").Value, 5
Check g.ObjectData("Mass").FormattedValue, "5.00"
ActiveDocument.DataFields.Add "Note": Check IsEmpty(g.ObjectData("Note").Value), True
Set g = g.ConvertToSymbol("Pair"): Check g.ObjectData("Mass").Value, 5
g.Properties.GetFile "none", 1, "/none/at/all")"),
            "");
}
