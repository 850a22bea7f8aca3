// The parts of the program itself that macros reach.
#include "module/docview/WVGDoc.h"
#include "module/macros/MacroCommands.h"
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"

using ProgramTest = MacroTest;

TEST_F(ProgramTest, TellsWhatItIsAndWhereItKeepsThings) {
  // The answer is built piece by piece: the version matches, the language is available and has a
  // name, and the text survives code page 1252 and back. An empty path would replace all that
  // stood before with "no path". True is -1 in Basic, so taking w.Active away from n adds one for
  // an active workspace, and the 1 says that just one is active.
  EXPECT_EQ(answerOf(R"(Dim w As Workspace, n, p
Answer = Version Like VersionMajor & "." & VersionMinor & "*"
For Each p In Array(Path, ConfigPath, SetupPath, WorkspacePath): If p = "" Then Answer = "no path"
Next
Answer = Answer & IsUILanguageAvailable(UILanguage) & (UILanguageName <> "")
Answer = Answer & ConvertToUnicode(ConvertFromUnicode("größer", 1252), 1252)
For Each w In Workspaces: n = n - w.Active: Next
Answer = Answer & " " & n & (ActiveWorkspace.Name = Workspaces(ActiveWorkspace.Name).Name))"),
            "TrueTrueTruegrößer 1True");
}

// The macro reaches its drawing through Documents(1), never through what is active, so it can be
// run again with another drawing in front. It measures only shapes that it has just made, and
// those left by the first run do no harm.
TEST_F(ProgramTest, ADrawingIsChangedAlikeWithAnotherOneInFront) {
  const std::string work = R"(Dim d As Document, r As Shape, e As Shape, m As Shape
Set d = Documents(1): d.Unit = kvtMillimeter
Set r = d.ActiveLayer.CreateRectangle(0, 20, 40, 0): r.Rectangle.SetRadius 5
Set e = d.ActiveLayer.CreateEllipse(50, 20, 90, 0)
Set m = d.ActiveLayer.CreateLinearDimension(0, r.SnapPoints(1), e.SnapPoints(1))
Answer = r.Rectangle.MaxRadius & " " & r.Rectangle.CornerRadius1 & " " & e.Ellipse.Radius1 & " " & _
m.SizeWidth & " " & m.SizeHeight & " " & m.PositionX)";
  const std::string alone = answerOf(work);
  // Two runs that fail alike would also be equal, so the first values are fixed here. A rectangle
  // of 40 by 20 allows a radius of at most half its shorter side, 10, and was given 5.
  EXPECT_EQ(alone.substr(0, 5), "10 5 ");
  // The drawing in front gets another plane, scale and zero point. If any of these leaked into the
  // work on the first drawing, the sizes or the place of the dimension would change. The steps are
  // asserted because without the new drawing the comparison would prove nothing.
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ASSERT_TRUE(program.command(cmd::planeXZ));
  program.document().GetDocPrefs()->SetWorldScale(10);
  program.document().GetDocPrefs()->SetDrawingOrigin({10'000, 0});
  EXPECT_EQ(answerOf(work), alone);
}

// The old tool is kept in a variable and put back, so the number must work for reading and for
// setting. A colour of the unknown kind 99 has to raise an error.
TEST_F(ProgramTest, ToolsAndColoursAreChosenByNumber) {
  EXPECT_EQ(answerOf(R"(Dim c As New Color, was As Long
was = ActiveTool: ActiveTool = 4: Answer = (ActiveTool <> was): ActiveTool = was
Answer = Answer & (ActiveTool = was): c.RGBAssign 1, 2, 3: Answer = Answer & c.RGBBlue
On Error Resume Next: Set c = CreateScriptColor(99, 0, 1): Answer = Answer & (Err.Number <> 0))"),
            "TrueTrue3True");
}

// The variable l is set only once. After "Notes" is activated it gives that name, and what is
// drawn through it lands there, so it follows the active layer instead of holding on to the first.
TEST_F(ProgramTest, TheTrackedLayerIsTheOneThatIsWorkedOn) {
  EXPECT_EQ(answerOf(R"(Dim l As Layer: Set l = ActiveLayerTracker: Answer = l.Name
ActivePage.CreateLayer("Notes").Activate: Answer = Answer & l.Name
l.CreateRectangle 0, 1, 1, 0: Answer = Answer & ActivePage.Layers("Notes").Shapes.Count)"),
            "Layer 1Notes1");
}

// The listener is joined to the program and to the drawing with two separate keys, and each key
// ends only its own connection. The methods of the class are found by the names of the events.
TEST_F(ProgramTest, ListenersHearEventsAndTheirOwnCommands) {
  const std::string listener = R"(Public Heard As String
Private WithEvents hook As AddinHook
Public Sub Watch(ByVal other As AddinHook)
Set hook = other
End Sub
Public Sub DocumentNew(drawing, isCopy, template, graphics)
Heard = Heard & "new "
End Sub
Public Sub ShapeCreate(shape)
Heard = Heard & shape.Name & " "
End Sub
Private Sub hook_Command()
ActiveDocument.Notes = "sorted"
End Sub
)";
  // The text "x" has no name, so it is heard as a single space; "y" comes after the drawing's key
  // was given back. Of the two new documents only the first is heard, which makes " new ". Giving
  // back the same key twice is an error. Kept holds the listener in a public variable, so that its
  // hook outlives the macro.
  EXPECT_EQ(
      answerOf(
          R"(Dim l As New Listener, program As Long, drawing As Long
program = AdviseEvents(l): drawing = ActiveDocument.AdviseEvents(l)
ActiveLayer.CreateArtisticText 0, 0, "x"
ActiveDocument.UnadviseEvents drawing: ActiveLayer.CreateArtisticText 0, 0, "y"
Call CreateDocument: UnadviseEvents program: Call CreateDocument
l.Watch Addins.Add(0, "Sort parts"): Set Kept = l: Answer = l.Heard & AddPluginCommand("")
On Error Resume Next: UnadviseEvents program: Answer = Answer & (Err.Number <> 0))",
          {{.name = "Listener", .kind = macros::StoredModule::Kind::classModule, .text = listener},
           {.name = "Globals", .text = "Public Kept As Object\n"}}),
      " new FalseTrue");
  // The command is looked up by its caption and run after the macro has ended. The note can only
  // come from hook_Command in the listener that Kept holds.
  EXPECT_TRUE(program.command(macroCommands().commandOf("Sort parts")));
  EXPECT_EQ(program.document().summary().notes, "sorted");
}

// No variable holds this listener, so being advised must not keep it alive. If it still heard
// DocumentNew it would close the first drawing, and the count would be 1 instead of 2.
TEST_F(ProgramTest, ListenersThatNobodyKnowsAnyMoreHearNothing) {
  EXPECT_EQ(answerOf("AdviseEvents New Listener: Call CreateDocument\nAnswer = Documents.Count",
                     {{.name = "Listener",
                       .kind = macros::StoredModule::Kind::classModule,
                       .text = "Public Sub DocumentNew(drawing, isCopy, template, graphics)\n"
                               "Documents(1).Close\nEnd Sub\n"}}),
            "2");
}

// Both last calls go through d after its Close. Neither may raise an error, since a macro has to
// be able to give back its key even when the drawing went first.
TEST_F(ProgramTest, ListenersAreTakenBackAlsoWhenTheirDrawingHasGone) {
  EXPECT_EQ(answerOf("Dim l As New Listener, d As Document, key As Long\n"
                     "Set d = CreateDocument: key = d.AdviseEvents(l): d.Close\n"
                     "d.UnadviseEvents key: Answer = d.AdviseEvents(l)",
                     {{.name = "Listener",
                       .kind = macros::StoredModule::Kind::classModule,
                       .text = "Public Sub ShapeCreate(shape)\nEnd Sub\n"}}),
            "1");
}

// Cancel is passed by reference, and setting it turns Quit into an error that the macro can read.
// The listener is taken back at the end so that it objects to no later attempt.
TEST_F(ProgramTest, QuittingFailsWhereAListenerObjects) {
  const std::string listener = "Public Sub BeforeQuit(ByRef Cancel)\nCancel = True\nEnd Sub\n";
  EXPECT_EQ(
      answerOf("Dim l As New Listener, key\nkey = AdviseEvents(l)\nOn Error Resume Next\nQuit\n"
               "Answer = Err.Description\nUnadviseEvents key",
               {{.name = "Listener",
                 .kind = macros::StoredModule::Kind::classModule,
                 .text = listener}}),
      "Another macro keeps the program open.");
}

TEST_F(ProgramTest, ObjectsAreMadeAnew) {
  // These objects are made with New, outside any drawing, and must be usable at once: the ranges
  // empty, the curve ready to go onto a layer. Adding the same caption twice gives the same
  // command number, so a macro that is run again makes no second command. DashLength(2) is 2, the
  // third number in the array, because the gap of 1 stands between the dashes of 3 and 2.
  EXPECT_EQ(answerOf(R"(Dim c As New Curve, n As New NodeRange, s As New SegmentRange
Dim p As New SnapPoint, d As New PatternCanvas, h As AddinHook, first As Long
c.CreateSubPath(0, 0).AppendLineSegment 30, 40
Check ActiveLayer.CreateCurve(c).Curve.Length > 0, True: Check n.Count + s.Count, 0
p.PositionX = 7: Check p.PositionX, 7: Check d.Width, 32
Set h = Addins.Add(0, "Check"): first = h.CommandID: Set h = Addins.Add(0, "Check")
Check h.CommandID = first And first <> 0, True
Check CreateOutlineStyle(2, Array(3, 1, 2)).DashLength(2), 2)"),
            "");
  EXPECT_EQ(answerOf("ActiveDocument.Modified = False: ActiveDocument.Close\n"
                     "Answer = ActivePage Is Nothing")
                .substr(0, 3),
            "2: ");
}

// Names of saved settings are found whatever their case: "BEFORE" brings back millimetres and
// reference point 3. A name that was never saved brings back the usual settings, the same as
// ResetSettings left. A resolution of 0 is refused, and the old 300 stays.
TEST_F(ProgramTest, SettingsComeBack) {
  EXPECT_EQ(answerOf(R"(With ActiveDocument
.ResetSettings: usual = .Unit: .Unit = kvtMillimeter
.SaveSettings "before": .Unit = 3: .ReferencePoint = 9: .DrawingOriginX = 10
.RestoreSettings "BEFORE": Check .Unit, kvtMillimeter: Check .ReferencePoint, 3
.ReferencePoint = 9: .RestoreSettings "none"
Check .Properties Is .Properties, True
Check .Unit, usual: Check .ReferencePoint, 3
On Error Resume Next: .Resolution = 0: Check .Resolution, 300
End With)"),
            "");
}

TEST_F(ProgramTest, MessagesTellWhatIsWrongWithALine) {
  // v is a Variant, so its members are looked up while the macro runs, and the faults reach On
  // Error instead of stopping the macro beforehand. Each failing line overwrites Err, which is why
  // number and text are added to the answer straight after it. The last one forgets Set, and
  // assigning an object as a value gives 91.
  EXPECT_EQ(answerOf(R"(Dim v, r As ShapeRange
Set v = ActiveLayer.CreateRectangle(0, 10, 10, 0)
On Error Resume Next
v.Foo = 1: Answer = Err.Number & Err.Description: v.Type = 1: Answer = Answer & "/" & Err.Description
v.Move 1, 1, Far:=2: Answer = Answer & "/" & Err.Number & Err.Description
r = ActiveSelectionRange: Answer = Answer & "/" & Err.Number & Err.Description)"),
            "438There is no such member: Foo/This can only be read: Type"
            "/448There is no parameter of this name: Far"
            "/91An object is no value by itself: Set assigns objects, Is compares them.");
  // Nothing handles the error here, so the answer begins with the line on which it happened.
  EXPECT_EQ(answerOf("Dim s: For Each s In ActiveLayer: Next"),
            "1: For Each needs a collection or an array.");
}
