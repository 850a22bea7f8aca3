// Macros that line shapes up, put them into others, and make others of them.
#include "module/automation/coVGShapeRange.h"
#include "src/automation/MacroAnswer.h"
#include "src/states/Hand.h"

using AutomationArranging = MacroTest;

namespace {
constexpr char drawn[] = R"(Dim a As Shape, b As Shape, c As Shape, r As ShapeRange, s, i
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Name = "a"
Set b = ActiveLayer.CreateRectangle(50, 25, 70, 5): b.Name = "b"
Set c = ActiveLayer.CreateEllipse(100, 40, 130, 0): c.Name = "c"
Set r = ActivePage.Shapes.All
)";
}

// The group spans 0 to 80, so mirrored about 40 the rectangle covers the same place again,
// provided that the shadow, set off by 10, doesn't shift that middle. A triangle is the harder
// case for turning, as the middle of its box wanders while it turns.
TEST_F(AutomationArranging, WhatIsTurnedBackOrMirroredStandsWhereItStood) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange, g As Shape, x
Set a = ActiveLayer.CreateRectangle2(0, 0, 80, 20): r.Add a
r.Add ActiveLayer.CreateEllipse2(10, 25, 10): Set g = r.Group
g.RotationAngle = 37: g.RotationAngle = 0: Check a.PositionX, 0
a.CreateDropShadow OffsetX:=10, OffsetY:=-10: g.Flip kvtFlipHorizontal: Check a.PositionX, 0
Set a = ActiveLayer.CreatePolygon2(0, 0, 20, 3): x = a.PositionX
a.RotationAngle = 37: a.RotationAngle = 0: Check a.PositionX, x
Set r = New ShapeRange: r.Add a: r.Add ActiveLayer.CreateOLEObject("text/plain"): Set g = r.Group
x = g.PositionX: g.RotationAngle = 37: g.RotationAngle = 0: Check g.PositionX, x)"),
            "");
}

// Aligning moves each shape for itself, while the Bounds methods move the range as one, so c stays
// 50 to the right of a.
TEST_F(AutomationArranging, LinesShapesUp) {
  // For the last numbers, centring on the page puts a at 143.5, and the grid takes the whole range
  // 2 to the left, from 7 to 5. Then b covers 5 to 25 and a starts at 141.5. Of the 116.5 between
  // them c takes 30, which leaves two gaps of 43.25, and c starts at 68.25.
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
a.AlignToShape kvtAlignTop + kvtAlignLeft, b: Check a.PositionX, 50
Check a.PositionY, 25
r.AlignToPoint kvtAlignBottom, 0, 3: Check b.PositionY - b.SizeHeight, 3
r.AlignBoundsToPoint kvtAlignLeft, 7, 0: Check r.PositionX, 7
Check c.PositionX - a.PositionX, 50
a.AlignToPageCenter kvtAlignHCenter: r.AlignBoundsToGrid 1: Check r.PositionX, 5
r.Distribute kvtDistributeHSpacing: Check a.PositionX, 141.5
Check b.PositionX, 5
Check c.PositionX, 68.25)"),
            "");
}
// A rectangle and the words inside it count as one when lined up, whichever of the two is in the
// range.
TEST_F(AutomationArranging, ShapesAndTheWordsInThemAreLinedUpAsOne) {
  // The rectangles start at 0, 25 and 100. Between 10 and 100 the middle one leaves 80, so the
  // gaps are 40 and it goes to 50. The loop over the layer meets both a rectangle and its words,
  // yet each pair may move only once, to 110 and not 120. The copy of one text makes seven out of
  // six shapes.
  EXPECT_EQ(answerOf(R"(Dim s(2) As Shape, w(2) As Shape, r As ShapeRange, i
For i = 0 To 2
  Set s(i) = ActiveLayer.CreateRectangle(i * i * 25, 10, i * i * 25 + 10, 0)
  Set w(i) = ActiveLayer.CreateArtisticText(0, 50, "Pump"): s(i).PlaceTextInside w(i)
Next
ActiveLayer.Shapes.All.Distribute kvtDistributeHSpacing
For i = 0 To 2: Check s(i).PositionX, i * 50: Next
Set r = CreateShapeRange: r.Add w(0): r.Add w(1): r.AlignToShape kvtAlignLeft, s(2)
For i = 0 To 2: Check s(i).PositionX, 100: Next
ActiveDocument.ClearSelection: Dim x As Shape: For Each x In ActiveLayer.Shapes: x.Move 10, 0: Next
For i = 0 To 2: Check s(i).PositionX, 110: Next
Check w(0).Duplicate(0, 50).Layer.Shapes.Count, 7)"),
            "");
}

// Only b has a wrap among the three shapes, and the bitmap that replaces them all has to take it
// over.
TEST_F(AutomationArranging, TextFlowsAroundAPictureAsItDidAroundAPartOfIt) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
b.TextWrap = 3: Check r.ConvertToBitmap(24).TextWrap, 3)"),
            "");
}

// The shapes go to a new layer, to one below their own and to one on another page. They are moved
// singly, so for a moment words and container are on different layers; afterwards the words still
// have to be in front.
TEST_F(AutomationArranging, WordsAreSeenInShapesThatHaveGoneToALayerOneByOne) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, w As Shape, x As Shape, l As Layer, i
Set s = ActiveLayer.CreateRectangle(0, 10, 40, 0)
Set w = ActiveLayer.CreateArtisticText(0, 50, "Pump"): s.PlaceTextInside w
For i = 1 To 3
  If i = 3 Then Set l = ActiveDocument.AddPages(1).ActiveLayer Else Set l = ActivePage.CreateLayer(i)
  If i = 2 Then l.MoveBelow s.Layer
  For Each x In s.Layer.Shapes: x.MoveToLayer l: Next
  Check s.Layer Is l, True: Check w.IsInFrontOf(s), True
Next)"),
            "");
}

// The words are on the page, but their container is on a layer of the master page. Making a symbol
// of the words and the ellipse must not pull the container off that layer.
TEST_F(AutomationArranging, WordsLeaveToAllPagesWhatTheseShare) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, w As Shape, r As New ShapeRange
Set w = ActiveLayer.CreateArtisticText(0, 50, "Pump"): r.Add ActiveLayer.CreateEllipse2(10, 25, 10)
Set s = ActiveDocument.MasterPage.CreateLayer("Frame").CreateRectangle(0, 10, 40, 0)
s.PlaceTextInside w: r.Add w: r.ConvertToSymbol: Check s.Layer.Name, "Frame")"),
            "");
}

// The changes are made while the first page is active, and the second is activated before its
// positions are read.
TEST_F(AutomationArranging, KnowsTheGridOfEachPage) {
  // As one range, a at 22 and b at 62 move by the same 2, to 20 and 60, because only the left edge
  // of the whole is put on the grid. On the master page the width of the active page counts, so a
  // rectangle 10 wide ends up at 203 - 10 = 193.
  EXPECT_EQ(answerOf(R"(Dim p As Page, a As Shape, b As Shape
Set p = ActiveDocument.AddPagesEx(1, 203, 101)
Set a = p.ActiveLayer.CreateRectangle(22, 10, 30, 0): Set b = p.ActiveLayer.CreateRectangle(61, 9, 70, 0)
ActiveDocument.Pages(1).Activate
a.AlignToGrid kvtAlignLeft: b.Move 1, 0
p.Activate: Check a.PositionX, 20
ActiveDocument.Pages(1).Activate: a.Move 2, 0: p.Shapes.All.AlignBoundsToGrid kvtAlignLeft
p.Activate: Check a.PositionX, 20
Check b.PositionX, 60
With ActiveDocument.MasterPage.CreateLayer("Frame")
  .CreateRectangle 0, 10, 10, 0: .Shapes.All.AlignBoundsToPage kvtAlignRight
  Check .Shapes.All.PositionX, 193
End With)"),
            "");
}
// What is inside a container no longer counts as a shape of the page. In the end only a and c do,
// so Next goes from a to c and passes over b. With False as its last argument it stops there,
// while by default it goes round, which makes a both the next and the previous of c.
TEST_F(AutomationArranging, PlacesShapesInContainers) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
a.AddToInsetra c: Check a.InsetraParent Is c, True
Check ActivePage.Shapes.Count, 2
a.RemoveFromInsetra: Check a.InsetraParent Is Nothing, True
Check ActivePage.Shapes.Count, 3
Check c.Shapes.Count, 0
a.AddToInsetra c: b.AddToInsetra c: a.RemoveFromInsetra
Check a.InsetraParent Is Nothing, True
Check ActivePage.Shapes.Count, 2
Check b.InsetraParent Is c, True
Set s = a.Next(2, False, False): Check s.Name, "c"
Check s.Next(2, False, False) Is Nothing, True
Check s.Next.Name, "a"
Check s.Previous.Name, "a"
)"),
            "");
}
// Putting b away leaves the selection alone, since a is what is selected. Once a goes into c, c
// takes its place. An empty selection can't be put anywhere and raises an error.
TEST_F(AutomationArranging, SelectsTheContainerOfWhatWasSelected) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
a.CreateSelection: b.AddToInsetra c: Check ActiveShape.Name, "a"
a.AddToInsetra c: Check ActiveSelectionRange.Count, 1
Check ActiveShape.Name, "c"
ActiveDocument.ClearSelection: On Error Resume Next
ActiveSelection.AddToInsetra c: Check Err.Number <> 0, True)"),
            "");
}
// Whether one by one or together.
TEST_F(AutomationArranging, PartsThatFitStillDoOnAPlane) {
  // The rectangles touch at 40, and still have to after each was projected by itself. The width
  // below 9.9 shows that the projection did change them.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(30, 10, 40, 0): Set b = ActiveLayer.CreateRectangle(40, 10, 90, 0)
a.ProjectToPlane 0: b.ProjectToPlane 0
Check Round(b.PositionX - a.PositionX - a.SizeWidth, 2), 0
Check a.SizeWidth < 9.9, True)"),
            "");
}
// A blend adds one shape to the page, however many steps it has. The counts of effects are kept
// per shape: b keeps its shadow when the contour goes, and c has three until separating the
// extrusion leaves two.
TEST_F(AutomationArranging, GivesAndClearsEffects) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
Dim e As Effect
Set e = a.CreateBlend(b, 5): Check e.Type, kvtBlend
Check ActivePage.Shapes.Count, 4
e.Clear: Check ActivePage.Shapes.Count, 3
Set e = b.CreateContour(kvtContourOutside, 2, 3): Check e.Type, kvtContour
Check b.Effects.Count, 1
Check b.Effects.ContourEffect.Type, kvtContour
Set e = b.CreateDropShadow(): Check e.Type, kvtDropShadow
Check b.Effects.Count, 2
b.ClearEffect kvtContour: Check b.Effects.Count, 1
Check b.Effects(1).Type, kvtDropShadow
Set e = c.CreateEnvelope(2): Check e.Type, kvtEnvelope
Set e = c.CreateLens(kvtLensInvert): Check e.Type, kvtLens
Set e = a.CreatePerspective(300, 5): Check e.Type, kvtPerspective
Set e = a.CreateTwisterDistortion(5, 5, 90): Check e.Type, kvtDistortion
Check a.Effects.Count, 2
Set e = c.CreateExtrude(0, 0, 10, 10, 20, 1): Check e.Type, kvtExtrude
Set r = e.Separate: Check r.Count, 2
Check c.Effects.Count, 2
)"),
            "");
}

// The line of 90 falls into three pieces of 30, listed from the last to the first. Only the one at
// 60 keeps the end arrow, 2, and only the one at 0 the start arrow, 1.
TEST_F(AutomationArranging, PiecesOfAnArrowPointOnlyWhereItDid) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, s As Shape
Set a = ActiveLayer.CreateLineSegment(0, 0, 90, 0): a.Outline.SetProperties 1, , , ArrowHeads(1), ArrowHeads(2)
a.DividePath 3, 0, Combine:=False
For Each s In ActivePage.Shapes
Answer = Answer & s.PositionX & ":" & s.Outline.StartArrow.Index & s.Outline.EndArrow.Index & " "
Next)"),
            "60:02 30:00 0:10 ");
}

// The 4 are the line of the rectangle and those of the three steps of its contour. The line of a
// dimension can't become an object, so this raises an error and the line stays.
TEST_F(AutomationArranging, LinesOfContoursAndDimensionsAreNotLostWhenLinesBecomeObjects) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Shape
Set a = ActiveLayer.CreateRectangle2(0, 0, 40, 30): a.CreateContour kvtContourInside, 2, 3
a.Outline.ConvertToObject: Check ActivePage.Shapes.Count, 1 + 1 + 4
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=50)
On Error Resume Next: d.Outline.ConvertToObject: Check Err.Number <> 0, True: Check d.Outline.Type <> 0, True)"),
            "");
}

// Each conversion hands back the new shape, and the range still counts three after one of its
// members was replaced. A fillet makes a curve of a rectangle but leaves an ellipse alone, which
// has no corners.
TEST_F(AutomationArranging, MakesOthersOfShapes) {
  // The projected width is 10 times the cosine of 45 degrees, 7.0711. A wrap offset outlasts
  // switching the wrap off and on. Set on a selection, it reaches s, which then reads 5 and 4, but
  // gives no wrap to a shape without one. The second symbol can't be called Bolt, as the name is
  // taken.
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
Check r.Combine.Type, kvtCurveShape
Check ActivePage.Shapes.Count, 1
Set r = ActivePage.Shapes(1).BreakApartEx: Check r.Count, 3
Check ActivePage.Shapes.Count, 3
r.ConvertToCurves: Check r.Count, 3
Check r(1).Type, kvtCurveShape
Check r(1).ConvertToBitmap(24, Resolution:=72).Type, kvtBitmapShape
Check r.Count, 3
Set s = r(2).ConvertToSymbol("Bolt"): Check s.Type, kvtSymbolShape
r(3).Copy: Check ActiveLayer.Paste.Type, kvtCurveShape
Check ActivePage.Shapes.Count, 4
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): s.Fillet 2: Check s.Type, kvtCurveShape
Set s = ActiveLayer.CreateEllipse(0, 10, 10, 0): s.Fillet 2: Check s.Type, kvtEllipseShape
s.Delete: Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): s.Fillet 2
Check s.DividePath(4).Count, 1
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): Check s.ProjectToPlane(0).SizeWidth, 7.0711
Check s.CreateBoundary(5, 5).Type, kvtCurveShape
Set s = ActiveLayer.CreateRectangle(200, 210, 210, 200)
s.MoveToLayer ActivePage.CreateLayer("Two"): Check s.Layer.Name, "Two"
Check s.CopyToLayer(ActivePage.Layers("Layer 1")).Layer.Name, "Layer 1"
Check s.Clone(5).PositionX, 205
Check s.CloneDependents.Count, 1
s.Locked = True: Check s.Locked, True
s.Locked = False: s.TextWrap = 5: s.TextWrapOffset = 3: s.TextWrap = -1: s.TextWrap = 5: Check s.TextWrap, 5
Check s.TextWrapOffset, 3
Dim plain As Shape, boxed As Shape: Set plain = ActiveLayer.CreateRectangle(0, 10, 10, 0)
Set boxed = ActiveLayer.CreateRectangle(0, 10, 10, 0): boxed.TextWrap = 3
s.CreateSelection: plain.AddToSelection: boxed.AddToSelection: ActiveSelection.TextWrapOffset = 4
Check plain.TextWrap, -1: Check boxed.TextWrap, 3: Check s.TextWrap & s.TextWrapOffset, 54
s.Fill.UniformColor = CreateRGBColor(9, 9, 9): s.OverprintFill = True: Check s.OverprintFill, True
s.ApplyStyle "Default graphic"
On Error Resume Next: s.ApplyStyle "None": Check InStr(Err.Description, "Default graphic") > 0, True
Check s.ConvertToSymbol("Bolt").Symbol.Definition.Name <> "Bolt", True
)"),
            "");
}

TEST_F(AutomationArranging, NothingHappensToAnEmptyRange) {
  std::string calls = "On Error Resume Next\n";
  // Goes through the type's own list of members, so a method added there is tried without a change
  // here.
  for (const com::Member& member : coVGShapeRange::type().members()) {
    if (!member.isMethod) continue;
    // The 1 after the name tells CallByName to call a method and isn't an argument. Each method is
    // thus tried with none, with a text and with two numbers, each time on a new empty range.
    // Calls that don't fit raise errors, which the macro passes over.
    for (const char* const given : {"", ", \"x\"", ", 1, 1"})
      calls +=
          "CallByName CreateShapeRange, \"" + std::string(member.name) + "\", 1" + given + "\n";
  }
  EXPECT_EQ(answerOf(calls + "Answer = ActivePage.Shapes.Count & " +
                     "(CreateShapeRange.ConvertToSymbol(\"x\") Is Nothing)"),
            "0True");
}

// ActiveSelection follows what an operation leaves selected: three copies, then one group, then
// one curve.
TEST_F(AutomationArranging, TheSelectionStandsForWhatItBecomes) {
  // Turned by 180 degrees about x = 10, a rectangle from 0 to 10 lies from 10 to 20. Grouping a
  // selection of one gives Nothing, but grouping a single shape raises an error. Err has to be
  // cleared after that, or the last check would pass on the old error.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, i
For i = 0 To 2: ActiveLayer.CreateRectangle i * 20, 10, i * 20 + 10, 0: Next
ActivePage.Shapes.All.CreateSelection
Set s = ActiveSelection.Duplicate(0, 50): s.Move 0, 50: Check ActiveSelectionRange.Count, 3
Check s.SizeWidth, 50
ActiveSelection.Group: Check ActiveSelectionRange.Count, 1
Check ActiveShape.Shapes.Count, 3
ActiveSelection.Ungroup: ActiveSelection.Combine: Check ActiveSelectionRange.Count, 1
Check ActiveShape.Type, kvtCurveShape
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): s.RotationCenterX = 10: s.CreateSelection
ActiveSelection.Rotate 180: Check s.PositionX, 10
Check ActiveSelection.Group Is Nothing, True
On Error Resume Next: Set s = s.Group: Check Err.Number <> 0, True
Err.Clear: ActiveDocument.ClearSelection: ActiveSelection.Move 1: Check Err.Number <> 0, True)"),
            "");
}

// No error is passed over here, so a call that objects to having nothing to do ends the macro and
// becomes the answer.
TEST_F(AutomationArranging, WhatHasNothingToDoSucceeds) {
  // The box starts at 6 and is 30 high, hence the snap point at 36. Clearing Modified lets the
  // second document close without a question. The range still holds a shape of it then, and has to
  // stay usable.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, r As ShapeRange, e As ShapeRange, d As Document, x, y, w, h
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set r = ActivePage.Shapes.All
s.Ungroup: s.BreakApart: s.ConvertToCurves: s.ConvertToCurves: s.BreakApart: s.Separate
r.Unlock: r.UngroupAll: r.BreakApart: r.ConvertToCurves: r.Lock: r.Lock: r.Unlock: Check r.Count, 1
Set e = CreateShapeRange: e.MoveToLayer ActiveLayer: e.Copy: e.AlignToShape kvtAlignLeft, s: e.Group
s.SetBoundingBox 5, 6, 20, 30: s.GetBoundingBox x, y, w, h: Check x & " " & y & " " & w & " " & h, "5 6 20 30"
ActiveWindow.ActiveView.ToFitShape s: Check s.SnapPoints(2).Node.PositionY, 36
Set d = CreateDocument: e.Add d.ActiveLayer.CreateRectangle(0, 1, 1, 0): d.Modified = False: d.Close
e.RemoveAll: e.Add s: Check e.Count, 1)"),
            "");
}

// Although b and d form a group, a goes into d alone, and d by itself goes into c. Extracting from
// d frees a but leaves d in its own container.
TEST_F(AutomationArranging, ContainersAreWhatIsNamed) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
Dim g As Shape, d As Shape, e As Shape
Set d = ActiveLayer.CreateRectangle(200, 90, 290, 0): Set r = CreateShapeRange: r.Add b: r.Add d: Set g = r.Group
a.AddToInsetra d: Check a.InsetraParent Is d, True
Check d.Shapes.Count, 1
Check b.Shapes.Count, 0
d.AddToInsetra c: Check d.InsetraParent Is c, True
Set r = d.Insetra.ExtractShapes: Check r.Count, 1
Check r(1).InsetraParent Is Nothing, True
Check d.InsetraParent Is c, True)"),
            "");
}

// The target b is inside g, which moves too. The line at 50 has to be taken before anything moves:
// g goes from 0 to 50 and carries b on to 100, yet c still goes to 50.
TEST_F(AutomationArranging, AMemberOfAGroupIsATargetToo) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
Dim g As Shape
Set r = CreateShapeRange: r.Add a: r.Add b: Set g = r.Group
Set r = CreateShapeRange: r.Add g: r.Add c: r.AlignToShape kvtAlignLeft, b
Check c.PositionX, 50
Check g.PositionX, 50)"),
            "");
}
