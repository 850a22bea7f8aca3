// Pages and layers that macros fill and set up.
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"

using PagesTest = MacroTest;

// The layer is hidden and locked before the first drawing call, so the grid and the star have to
// arrive in spite of both flags. A grid of 4 by 3 gives one group with 12 boxes. A star with six
// points has an outer and an inner node for each, which is 12 nodes again. The layer then counts
// two shapes, since the boxes lie one level down in their group.
TEST_F(PagesTest, HiddenAndLockedLayersAreFilledToo) {
  EXPECT_EQ(answerOf(R"(Dim l As Layer, s As Shape
Set l = ActivePage.CreateLayer("Hidden"): l.Visible = False: l.Editable = False
l.CreateGridBoxes 0, 30, 40, 0, 4, 3: Check l.Shapes(1).Shapes.Count, 12
Set s = l.CreatePolygon(0, 20, 20, 0, 6, Star:=True, StarDepth:=50)
Check s.DisplayCurve.Nodes.Count, 12
Check l.Shapes.Count, 2)"),
            "");
  // Undo must find something to take back, so drawing on a locked layer has to leave a step in the
  // history like other work.
  EXPECT_TRUE(program.command(cmd::undo));
}

// A layer reached through one page keeps its own flags there, while the same layer reached through
// the master page passes them to both pages. Hiding "Notes" on page 2 leaves page 1 alone, but
// locking it on the master page shows on both.
TEST_F(PagesTest, LayersAreHiddenOnOnePageOrOnAll) {
  // The first loop renames layers while it walks over them, and the second counts 2 names of the
  // form "L#", so no layer may be skipped because its name changed. Inserting zero pages beside a
  // page 9, which this drawing of two pages lacks, gives Nothing instead of an error.
  EXPECT_EQ(answerOf(R"(Dim l As Layer, n
ActivePage.CreateLayer "Notes": ActiveDocument.AddPages 1
With ActiveDocument
.Pages(2).Layers("Notes").Visible = False: .Pages(1).Layers("Notes").Printable = False
Check .Pages(1).Layers("Notes").Visible, True
Check .Pages(2).Layers("Notes").Visible, False
Check .Pages(2).Layers("Notes").Printable, True
.MasterPage.Layers("Notes").Editable = False
Check .Pages(1).Layers("Notes").Editable, False
Check .Pages(2).Layers("Notes").Editable, False
For Each l In ActivePage.Layers: l.Name = "L" & l.Index: Next
For Each l In ActivePage.Layers: If l.Name Like "L#" Then n = n + 1
Next
Check n, 2
.Pages(2).Name = "Back": Check ActivePage.Index, 2
Check .InsertPages(0, True, 9) Is Nothing, True
End With)"),
            "");
}

// The layer named in the call decides, not the active one, which is why m is made active before
// the paste. The hidden layer reaches 3 with the symbol, the OLE object and the paste. While the
// container c is open for editing, a symbol for the hidden layer still goes there and makes 4. One
// for m, the layer on which c lies, goes into the container, whose count rises from 1 to 2.
TEST_F(PagesTest, AllKindsOfObjectsComeOntoTheNamedLayer) {
  EXPECT_EQ(answerOf(R"(Dim l As Layer, m As Layer, s As Shape, c As Shape, n
Set m = ActiveLayer: Set s = m.CreateRectangle(0, 10, 10, 0): s.ConvertToSymbol "Bolt"
Set c = m.CreateRectangle(20, 90, 90, 20): m.CreateEllipse(30, 40, 40, 30).AddToInsetra c
Set l = ActivePage.CreateLayer("Hidden"): l.Visible = False: l.Editable = False
Check l.CreateSymbol(5, 5, "Bolt").Layer.Name, "Hidden"
Check l.CreateOLEObject("text/plain").Layer.Name, "Hidden"
m.Activate: m.Shapes(-1).Copy: l.Paste: Check l.Shapes.Count, 3
m.Activate: c.Insetra.EnterEditMode
Check l.CreateSymbol(5, 5, "Bolt").Layer.Name, "Hidden"
Check l.Shapes.Count, 4
Check c.Insetra.Shapes.Count, 1
m.CreateSymbol 5, 5, "Bolt": Check c.Insetra.Shapes.Count, 2)"),
            "");
}

// The guide is given by two points 10 apart, yet reads back as long as page 3 is wide, 100. It
// counts on that page alone, not on page 1 or the master page. SetPoints on a locked guide must
// fail and leave its height at 5, so the error is caught and the old value read again.
TEST_F(PagesTest, GuidesLieOnThePageOfTheirLayer) {
  EXPECT_EQ(answerOf(R"(Dim g As Shape
With ActiveDocument
.AddPages 2: .Pages(3).SetSize 100, 50: .Pages(1).Activate
Set g = .Pages(3).GuidesLayer.CreateGuide(0, 5, 10, 5)
Check .Pages(3).Guides.Count, 1
Check .Pages(1).Guides.Count, 0
Check g.Guide.Point2X - g.Guide.Point1X, 100
.MasterPage.GuidesLayer.CreateGuideAngle 5, 5, 90
Check .MasterPage.Guides.Count, 1
g.Locked = True: On Error Resume Next: g.Guide.SetPoints 0, 9, 10, 9: Check Err.Number <> 0, True
Check g.Guide.Point1Y, 5
End With)"),
            "");
}

// Landscape swaps 100 by 200, so the width becomes 200 on both pages and on the master page. A
// later SetSize of 300 by 500 is taken as given and not turned again, although landscape was asked
// for before.
TEST_F(PagesTest, AllPagesTurnWithTheMasterPage) {
  EXPECT_EQ(answerOf(R"(With ActiveDocument
.AddPages 1: .MasterPage.SetSize 100, 200: .MasterPage.Orientation = kvtLandscape
Check .Pages(1).SizeWidth, 200
Check .Pages(2).SizeWidth, 200
Check .MasterPage.SizeWidth, 200
.MasterPage.SetSize 300, 500: Check .MasterPage.SizeWidth, 300
Check ActivePage.Paper <> "", True
End With)"),
            "");
}

// Saving "Detail" twice from the same view keeps one entry, and the three moved views make 4. The
// variable v must go on meaning "View2" after "View1" is deleted, so it cannot be tied to a place
// in the list. Deleting inside For Each has to reach all four. At the end "Hinge" is activated
// from behind another drawing: it must bring its own drawing to the front and put the middle back
// at 100.
TEST_F(PagesTest, SavedViewsStayWhatTheyAre) {
  EXPECT_EQ(answerOf(R"(Dim v, i, d As Document, e As Document
With ActiveDocument
.Views.AddActiveView "Detail": .Views.AddActiveView "Detail"
Check .Views("Detail").Name, "Detail"
For i = 1 To 3: ActiveWindow.ActiveView.SetViewPoint i * 50, 50, 200: .Views.AddActiveView "View" & i: Next
Check .Views.Count, 4
Set v = .Views("View2"): .Views("View1").Delete: Check v.Name, "View2"
For Each v In .Views: v.Delete: Next
Check .Views.Count, 0
End With
Set d = ActiveDocument: ActiveWindow.ActiveView.SetViewPoint 100, 100, 300: d.Views.AddActiveView "Hinge"
ActiveWindow.ActiveView.SetViewPoint 0, 0, 50: Set e = CreateDocument
d.Views("Hinge").Activate: Check ActiveDocument Is d, True
Check Round(ActiveWindow.ActiveView.OriginX), 100)"),
            "");
}

// Closing Windows(2) shortens the list at once, so two rounds lead from 3 windows to 1. The limit
// on n ends the loop even if a closed window were still counted, and the test then fails instead
// of hanging.
TEST_F(PagesTest, AWindowIsGoneOnceItIsClosed) {
  EXPECT_EQ(answerOf(R"(Dim n
ActiveWindow.NewWindow: ActiveWindow.NewWindow: Check ActiveDocument.Windows.Count, 3
Do While ActiveDocument.Windows.Count > 1 And n < 9: ActiveDocument.Windows(2).Close: n = n + 1: Loop
Check n, 2
Check AppWindow.ClientHeight < AppWindow.Height, True)"),
            "");
  // Once the program has settled, the document's own list of views must agree with the single
  // window that the macro was left with.
  program.settle();
  EXPECT_EQ(program.document().views().size(), 1u);
}

// Pages(0) is the master page. Page 1 has no size of its own and follows it to 333, while page 2
// was added with 100 and keeps that. A view name that is too long is cut between whole letters,
// which matters because ä, ö and ü take two bytes each in UTF-8.
TEST_F(PagesTest, TheMasterPageKeepsToItself) {
  EXPECT_EQ(answerOf(R"(With ActiveDocument
.AddPagesEx 1, 100, 50: .Pages(2).Activate
.Pages(0).Background = kvtPageBackgroundSolid: .Pages(0).SizeWidth = 333
Check .Pages(2).SizeWidth, 100
Check .Pages(1).SizeWidth, 333
Check .Pages(0).Background, kvtPageBackgroundSolid
.Views.AddActiveView "Ansicht äöüäöüäöüäöüäöüäöü": Check .Views(1).Name, "Ansicht äöüäöüäöüäöüäö"
End With)"),
            "");
}

// Without a layer of its own to draw on, the master page refuses both the rectangle and the move,
// and the shape that was to be moved stays on its page. Err.Clear stands between the two, or the
// second check would be met by the first error. Once "Frame" exists, MasterPage.ActiveLayer leads
// to it although a layer of page 1 is active, and page 2 shows the same shape.
TEST_F(PagesTest, WhatIsDrawnOnTheMasterPageIsSeenOnAllPages) {
  EXPECT_EQ(answerOf(R"(With ActiveDocument
.AddPages 1
On Error Resume Next
.MasterPage.ActiveLayer.CreateRectangle 0, 10, 10, 0: Check Err.Number <> 0, True
Err.Clear: ActiveLayer.CreateRectangle(0, 10, 10, 0).MoveToLayer .MasterPage.Layers("Layer 1")
Check Err.Number <> 0, True: Check ActivePage.Shapes.Count, 1
On Error GoTo 0
.MasterPage.CreateLayer "Frame": .Pages(1).Layers("Layer 1").Activate
.MasterPage.ActiveLayer.CreateRectangle 0, 10, 10, 0
Check .Pages(2).Layers("Frame").Shapes.Count, 1
End With)"),
            "");
}

// The view has not moved between the two calls, so the second renames the entry of the first and
// the count stays 1.
TEST_F(PagesTest, AViewThatIsSavedAlreadyGetsTheNewName) {
  EXPECT_EQ(answerOf(R"(ActiveDocument.CreateView "Front"
Check ActiveDocument.CreateView("Hinge").Name, "Hinge"
Check ActiveDocument.Views.Count, 1)"),
            "");
}

// The node tree has to lead both ways: down from the layer to its one rectangle, and up from the
// layer to the very page object that is active.
TEST_F(PagesTest, PagesAndLayersHaveNodesAndNames) {
  EXPECT_EQ(answerOf(R"(ActiveLayer.CreateRectangle 0, 10, 10, 0
Check ActivePage.TreeNode.Children.Count, 4
Check ActiveLayer.TreeNode.Children.Count, 1
Check ActiveLayer.TreeNode.Parent.Page Is ActivePage, True
Check ActiveDocument.MasterPage.Name, "On every page")"),
            "");
}

// Widths of 420 and 440 put the middle at 210 and 220, and a height of 298 puts it at 149.
// DrawingOriginX = 10 then moves the zero point 10 past the middle of page 2, which is 230 from
// the corner. When the page shrinks to 100 its middle lies 50 from the corner, and 50 - 230 =
// -180.
TEST_F(PagesTest, PlacesCountFromTheCornerOfThePageThatWasResized) {
  // Told by where the middle of the page lies. The zero point keeps its way from the corner.
  EXPECT_EQ(answerOf(R"(Dim i As Long
ActiveDocument.AddPages 1
For i = 1 To 2
ActiveDocument.Pages(i).Activate: ActivePage.SetSize 400 + i * 20, 298
Answer = Answer & ActivePage.OriginX & " " & ActivePage.OriginY & "/"
Next
ActiveDocument.DrawingOriginX = 10: ActivePage.SetSize 100, 100
Answer = Answer & ActivePage.OriginX)"),
            "210 149/220 149/-180");
}

// The pages are 210 and 420 wide, so their middles differ by 105, and a place reckoned from the
// wrong page would be off by that much. Switching the active page between calls must change no
// value. Appending c to its own copy leaves the width at 40 - 10 = 30, which holds only if both
// lie exactly on each other.
TEST_F(PagesTest, PlacesCountOnEachPageFromItsOwnCornerWhicheverIsActive) {
  EXPECT_EQ(answerOf(R"(Dim c As Curve, first As Page, wide As Page, s As Shape
Set first = ActivePage: first.SetSize 210, 297
Set wide = ActiveDocument.AddPagesEx(1, 420, 200): first.Activate
Set c = ActiveDocument.CreateCurve: c.CreateSubPath(10, 30).AppendLineSegment 40, 50
Set s = wide.Layers("Layer 1").CreateRectangle2(10, 30, 20, 20): Check s.PositionX, 10
first.Activate: Check s.PositionX, 10
s.SetPosition 15, 60: wide.Shapes.All.AlignToPoint kvtAlignLeft, 25, 0: wide.Activate: Check s.PositionX, 25
Check s.PositionY, 60
Set s = wide.Layers("Layer 1").CreateCurve(c): Check s.PositionX, 10
first.Activate: s.Curve.AppendCurve c: Check s.SizeWidth, 30
Check wide.Layers("Layer 1").CreateCurve(s.Curve.GetCopy).PositionX, 10
Check first.Layers("Layer 1").CreateCurve(s.Curve).PositionX, 10
wide.Activate: Check first.Shapes(1).PositionX, 10)"),
            "");
}

// Each way from page to page is tried in turn: copying to a layer, pasting, moving, and inserting
// by tree node. The rectangle has its lower corner at (10, 30) and is 20 high, so the pasted copy
// has its top at 50. The pages differ in height too, which would show there. Settings saved on one
// page and restored on the other must not carry the first page's zero point along.
TEST_F(PagesTest, WhatComesToAPageOfAnotherSizeKeepsItsPlace) {
  EXPECT_EQ(answerOf(R"(Dim first As Page, wide As Page, s As Shape, p As SnapPoint
Set first = ActivePage: first.SetSize 210, 297
Set wide = ActiveDocument.AddPagesEx(1, 420, 200): first.Activate
Set s = ActiveLayer.CreateRectangle2(10, 30, 20, 20): s.CreateDropShadow
Check s.CopyToLayer(wide.Layers("Layer 1")).PositionX, 10
s.Copy: wide.Activate: Check ActiveLayer.Paste.PositionY, 50
first.Activate: s.MoveToLayer wide.Layers("Layer 1"): Check s.PositionX, 10
ActiveDocument.CreateSelection s: Check ActiveSelection.PositionX, 10
s.TreeNode.InsertInto first.Layers("Layer 1").TreeNode: Check s.PositionX, 10
Set p = CreateSnapPoint(10, 20)
Set s = wide.Layers("Layer 1").CreateConnector(p, CreateSnapPoint(50, 60)): first.Activate
Check s.PositionX, 10
Check s.Connector.EndPoint.PositionY, 60
ActiveDocument.SaveSettings: wide.Activate: ActiveDocument.RestoreSettings
ActiveDocument.Unit = kvtMillimeter: Check s.PositionX, 10)"),
            "");
}

// The rectangle reaches from -50 to -30, left of the page. It goes to the desktop layer after a
// page of another size was added, and must still read -50 when the first page is active again.
TEST_F(PagesTest, WhatLiesBesideAPageStaysThereOnTheDesktop) {
  EXPECT_EQ(answerOf(R"(Dim first As Page, s As Shape
Set first = ActivePage: first.SetSize 210, 297
Set s = ActiveLayer.CreateRectangle2(-50, 30, 20, 20): ActiveDocument.AddPagesEx 1, 420, 200
s.MoveToLayer ActiveDocument.MasterPage.DesktopLayer
first.Activate: Check s.PositionX, -50)"),
            "");
}

// The shape s lies on page 1 while page 2 is active. Copying and cutting it must not switch pages,
// or the paste would land on page 1 and the counts of 1 and 1 would not hold.
TEST_F(PagesTest, CopiesOfAnotherPageArePastedOnTheActiveOne) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): ActiveDocument.AddPages 1: ActiveDocument.Pages(2).Activate
s.Copy: ActiveLayer.Paste
Check ActivePage.Index, 2
Check ActiveDocument.Pages(1).Shapes.Count, 1
Check ActiveDocument.Pages(2).Shapes.Count, 1
s.Cut: Check ActivePage.Index, 2
Check ActiveDocument.Pages(1).Shapes.Count, 0)"),
            "");
}
