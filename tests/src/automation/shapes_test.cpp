// What macros do with single shapes, with ranges of them and with the selection.
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"
#include "src/states/Hand.h"

using AutomationShapes = MacroTest;

// Lists of a layer and ranges count differently. On a layer 1 is the frontmost shape, so "Hole",
// drawn last, comes first and -1 gives "Plate". A range keeps the order in which shapes were
// added.
TEST_F(AutomationShapes, ListsFindShapesByPlaceNameAndKind) {
  // Naming a shape twice does not count it twice: Array(1, "Plate", 1) gives 2 shapes, and so does
  // adding a, a and b. RemoveRange is given the range itself and must still empty it fully. A
  // number past the end gives Nothing from a range but an error from a layer's list.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, s As Shape, n
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Name = "Plate"
Set b = ActiveLayer.CreateEllipse(20, 10, 30, 0): b.Name = "Hole"
With ActiveLayer.Shapes
Check .Count, 2
Check .Item(1).Name, "Hole"
Check .Item(-1).Name, "Plate"
Check .Item("Hole") Is b, True
Check .All.Count, 2
Check .FindShapes(Type:=kvtEllipseShape).Count, 1
Check .FindShape("none") Is Nothing, True
Check .Range(Array(1, "Plate", 1)).Count, 2
Check .AllExcluding(1)(1).Name, "Plate"
End With
For Each s In ActivePage.Shapes: n = n & s.Name: Next
Check n, "HolePlate"
Set r = CreateShapeRange: r.Add a: r.Add a: r.Add b
Check r.Count, 2
Check r.IndexOf(b), 2
Check r.ReverseRange()(1).Name, "Hole"
Check r.Range(-1)(1).Name, "Hole"
r.RemoveRange r: Check r.Count, 0
Check r(1) Is Nothing, True
ActiveDocument.CreateSelection "Hole", a.StaticID: Check ActiveSelectionRange.Count, 2
On Error Resume Next: Set s = ActiveLayer.Shapes(3): Check Err.Number <> 0, True)"),
            "");
}

// Sizes are traced through one rectangle. SetSize 20 with one number makes a square of 10 into one
// of 20 and keeps its top at 15, so its foot lies at -5. With b beside it the box is 0, -5, 40,
// 20. Doubling the width of the range gives each shape 40 and leaves the height at 20, and a
// quarter turn makes that height the width.
TEST_F(AutomationShapes, SingleOnesAndRangesMoveGrowAndTurn) {
  // SetMatrix replaces what was there, so no skew is left from the turn. Three separate lines in a
  // group count as a closed triangle: (30, 10) is inside and (10, 30) is not. A line without
  // height cannot be given one, and nothing can be stretched to 0. An outline of 0.5 that scales
  // tenfold is 5 wide and reaches 2.5 outward, so a point 2 beside the box hits it. What lies in a
  // container moves with the extruded container.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, x, y, w, h
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0)
Set b = ActiveLayer.CreateRectangle(20, 10, 40, 0)
a.Move 5, 5: Check a.PositionX, 5
Check a.PositionY, 15
a.PositionX = 0: a.SetSize 20: Check a.SizeHeight, 20
Check a.PositionY, 15
Set r = ActivePage.Shapes.All
r.GetBoundingBox x, y, w, h: Check x & " " & y & " " & w & " " & h, "0 -5 40 20"
r.SizeWidth = 80: Check a.SizeWidth, 40
Check b.SizeWidth, 40
Check r.SizeHeight, 20
r.Rotate 90: Check r.SizeWidth, 20
Check a.RotationAngle, 90
a.SetMatrix 2, 0, 0, 1, 0, 0: Check a.TransformScaleX, 2
Check a.TransformSkewAngle, 0
Set r = New ShapeRange: r.Add ActiveLayer.CreateRectangle(60, 10, 70, 0).ConvertToSymbol("Nut")
r.Add ActiveLayer.CreateRectangle(80, 10, 90, 0)
With r.Group
  .SetMatrix 2, 0, 0, 1, 0, 0: Check .Shapes(1).TransformScaleX & .Shapes(2).TransformScaleX, "22"
  .Delete
End With
a.FitToBox 0, 0, 40, 40: Check a.SizeWidth, 40
Check a.HitTestPoint(20, 20, 0), 2
Set r = New ShapeRange: r.Add ActiveLayer.CreateLineSegment(0, 0, 40, 0)
r.Add ActiveLayer.CreateLineSegment(40, 0, 40, 40): r.Add ActiveLayer.CreateLineSegment(40, 40, 0, 0)
With r.Group
  Check .HitTestPoint(30, 10, 0) & .HitTestPoint(10, 30, 0), "20"
  .Delete
End With
Set b = ActiveLayer.CreateLineSegment(0, 0, 30, 0)
On Error Resume Next: b.SizeHeight = 5: Check Err.Number <> 0, True
Check b.SizeWidth, 30
Err.Clear: a.Stretch 0: Check Err.Number <> 0, True
On Error GoTo 0: Set a = ActiveLayer.CreateRectangle(0, 90, 10, 80)
a.Outline.Width = 0.5: a.Outline.ScaleWithShape = True: a.Stretch 10: b.Outline.Width = 5
a.GetBoundingBox x, y, w, h: Check a.HitTestPoint(x - 2, y + h / 2, 0), 1
Set r = New ShapeRange: r.Add ActiveLayer.CreateRectangle(0, 50, 20, 30)
r.Add ActiveLayer.CreateEllipse(5, 45, 15, 35): r(2).AddToInsetra r(1)
r(1).CreateExtrude 5, 0, 0, 40, 20, 0: Check r(2).HitTestPoint(10, 80, 0) & r(2).HitTestPoint(10, 40, 0), "20"
Check a.CompareTo(b, 8), True)"),
            "");
}

// Shapes are worked on directly, so what is selected must come through each call: a stays selected
// through grouping and ungrouping. The weld joins 0 to 10 with 5 to 15 into a width of 15 and
// leaves two shapes, the result and the copied group. The variable a then stands for nothing, and
// using it gives an error of its own instead of reaching some other shape.
TEST_F(AutomationShapes, EachCallIsOneStepAndLeavesTheSelection) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, g As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Name = "a"
Set b = ActiveLayer.CreateRectangle(5, 15, 15, 5): b.Name = "b"
ActiveDocument.CreateSelection a
Set r = ActivePage.Shapes.All
Set g = r.Group: Check g.Type, kvtGroupShape
Check g.Shapes.Count, 2
Check a.ContainingGroup.StaticID, g.StaticID
Check ActiveSelection.Shapes.Count, 1
g.Duplicate(100).Name = "copy": Check ActivePage.Shapes.Count, 2
Set r = g.UngroupEx: Check r.Count, 2
Check a.Selected, True
a.OrderToFront: Check a.IsInFrontOf(b), True
a.OrderBackOf b: Check b.IsInFrontOf(a), True
Check a.Weld(b).SizeWidth, 15
Check ActivePage.Shapes.Count, 2
On Error Resume Next: a.Move 1, 1: Check Err.Description, "What this object stands for is gone.")"),
            "");
  // Weld, and the order, come back one after the other.
  ASSERT_TRUE(program.command(cmd::undo));
  // The first undo took back the weld alone. Both shapes are there again under their names, and a
  // still lies behind b as OrderBackOf left it.
  EXPECT_EQ(answerOf("Answer = ActiveLayer.Shapes(\"a\").IsInFrontOf(ActiveLayer.Shapes(\"b\"))"),
            "False");
  // The second undo takes back OrderBackOf but not OrderToFront before it, so a is in front.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(answerOf("Answer = ActiveLayer.Shapes(\"a\").IsInFrontOf(ActiveLayer.Shapes(\"b\"))"),
            "True");
}

// A macro that goes through all shapes comes to their effects, too.
TEST_F(AutomationShapes, EffectsFollowAndAreNoCopiesOfTheirOwn) {
  // The loops also meet the shadow, which moves with its shape. If moving the shadow moved a
  // again, a would stand at 10 instead of 5, and turning or locking would likewise happen twice.
  // Copies of a range hold just the two shapes, in the same order, each with its own effects. At
  // the end the blend is moved by itself, through the selection and through the page, and b may go
  // only 10 further each time.
  EXPECT_EQ(
      answerOf(
          R"(Dim a As Shape, b As Shape, s As Shape, r As ShapeRange, d As ShapeRange, l As Layer, x
Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0): Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0)
a.CreateDropShadow
For Each s In ActivePage.Shapes: s.Move 5, 0: Next
Check a.PositionX, 5
Check b.PositionX, 55
For Each s In ActivePage.Shapes: s.Rotate 90: s.SetSize 20, 20: Next
Check a.RotationAngle, 90
Check a.SizeWidth, 20
For Each s In ActivePage.Shapes: s.ProjectToPlane(0).Name = "Laid": Next
Check a.SizeWidth, b.SizeWidth
For Each s In ActivePage.Shapes: s.Locked = True: Next
Check a.Locked And b.Locked, True
For Each s In ActivePage.Shapes: s.Locked = False: Next
Check a.Locked Or b.Locked, False
Set r = CreateShapeRange: r.Add a: r.Add b
Set d = r.Duplicate(0, 100): Check d.Count, 2
Check d(1).PositionX, a.PositionX
Check d(2).PositionX, b.PositionX
Check d(1).Effects.Count, 1
Set l = ActivePage.CreateLayer("Two")
Check a.CopyToLayer(l).Effects.Count, 1
Set d = r.CopyToLayer(l): Check d.Count, 2
Check d(2).PositionX, b.PositionX
a.CreateBlend(b, 2).Blend.BlendGroup.CreateSelection: x = b.PositionX
ActiveShape.Move 10: Check b.PositionX, x + 10
For Each s In ActiveSelectionRange: s.Move 10: Next
Check b.PositionX, x + 20
For Each s In ActivePage.Shapes: s.Move 10: Next
Check b.PositionX, x + 30)"),
      "");
}

// The dimension hangs on points of the rectangle and is also stretched in its own turn, so it must
// not be shrunk twice. Halved about the zero point, its line at 30 and the top at 20 become 15 and
// 10, and the line stays above. Moving the dimension alone still has to shift that line by exactly
// 3.
TEST_F(AutomationShapes, ADimensionGrowsWithItsShapeWhereAllAreStretchedOneByOne) {
  EXPECT_EQ(answerOf(R"(Dim part As Shape, d As Shape, s As Shape, y
Set part = ActiveLayer.CreateRectangle(0, 20, 40, 0)
Set d = ActiveLayer.CreateLinearDimension(0, part.SnapPoints(-1), part.SnapPoints(-3), TextY:=30)
For Each s In ActivePage.Shapes: s.StretchEx 0, 0, 0.5, 0.5: Next
Check d.Dimension.Linear.PositionY > part.PositionY, True
y = d.Dimension.Linear.PositionY: d.Move 0, 3: Check d.Dimension.Linear.PositionY, y + 3)"),
            "");
}

// Deleting a shape takes its extruded body along, yet the loop was started while both were there.
// It has to go on without an error and leave the page empty.
TEST_F(AutomationShapes, ALoopPassesOverTheBodyThatWentWithItsShape) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape
ActiveLayer.CreateRectangle 50, 10, 60, 0
ActiveLayer.CreateRectangle(0, 10, 10, 0).CreateExtrude kvtExtrudeBackParallel, kvtVPLockedToShape, 9, 5, 20, kvtExtrudeObjectFill
For Each s In ActivePage.Shapes: s.Delete: Next
Check ActivePage.Shapes.Count, 0)"),
            "");
}

// The symbol lies in the clone, so it could be changed with its group and once more by following
// the original. It is 20 by 10: turned once it is 10 wide, and stretched once by 2 it is 20 wide.
// Being turned or stretched twice would give other widths. The distance of 100 between clone and
// original must also stay.
TEST_F(AutomationShapes, ASymbolInACloneTurnsAndGrowsOnceWithItsOriginal) {
  EXPECT_EQ(answerOf(R"(Dim r As New ShapeRange, g As Shape, c As Shape
r.Add ActiveLayer.CreateRectangle(0, 40, 60, 0): r.Add ActiveLayer.CreateRectangle(10, 20, 30, 10)
Set g = r.Group: Set c = g.Clone(0, 100)
c.Shapes(1).ConvertToSymbol "Label"
g.Rotate 90: Check c.Shapes(1).SizeWidth, 10
g.Stretch 2: Check c.Shapes(1).SizeWidth, 20
Check c.Shapes(1).PositionY - g.Shapes(1).PositionY, 100)"),
            "");
}

// Copying the body brings its shape along, as a body cannot stand alone. The call must
// nevertheless return the copied body and not the copied shape. The rectangle with its body makes
// 2 shapes, and two copies of the pair bring the count to 6.
TEST_F(AutomationShapes, WhoCopiesABodyGetsItsCopy) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape
ActiveLayer.CreateRectangle(0, 10, 10, 0).CreateExtrude kvtExtrudeBackParallel, kvtVPLockedToShape, 9, 5, 20, kvtExtrudeObjectFill
Set s = ActivePage.FindShape(, kvtExtrudeGroupShape)
Check s.Duplicate(20).PositionX, s.PositionX + 20
Check s.CopyToLayer(ActivePage.CreateLayer("Two")).PositionX, s.PositionX
Check ActivePage.Shapes.Count, 6)"),
            "");
}

// A shadow can be deleted as a shape, as a range, as an item of a range and as a tree node. All
// four must end the effect and leave the rectangle that casts it.
TEST_F(AutomationShapes, DeletingAnEffectLeavesItsShape) {
  const char* const ways[] = {"s.Delete", "r.Delete", "r.DeleteItem 1", "s.TreeNode.Delete"};
  for (const char* const way : ways) {
    // The drawing is carried over from one way to the next, so the page is emptied first. The way
    // is added to the message because the failing line is the same for all four.
    EXPECT_EQ(answerOf(std::string(R"(Dim a As Shape, s As Shape, r As ShapeRange
ActivePage.Shapes.All.Delete
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.CreateDropShadow
Set s = a.Effects(1).DropShadow.ShadowGroup: Set r = CreateShapeRange: r.Add s
)") + way + "\nCheck ActivePage.Shapes.Count, 1\nCheck a.Effects.Count, 0"),
              "")
        << way;
  }
}

// The locked shape and the shadow are both in the range but must not count in its size. From a to
// b it is 50 wide and becomes 100, while c keeps its own 100. If c were measured too, the range
// would start at 200 and the others would shrink. Aligning goes by the same box, so the middle of
// a and b lands on the middle of the page.
TEST_F(AutomationShapes, SizesAreThoseOfWhatCanBeChanged) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, r As ShapeRange, x, y, w, h
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(40, 10, 50, 0)
Set c = ActiveLayer.CreateRectangle(100, 10, 200, 0): c.Locked = True
a.CreateDropShadow kvtDropShadowFlat, 50, 30, 20, -20
Set r = ActivePage.Shapes.All: r.SetSize 100
Check b.PositionX + b.SizeWidth - a.PositionX, 100
Check r.SizeWidth, 100
Check c.SizeWidth, 100
r.AlignBoundsToPageCenter kvtAlignHCenter
Check (a.PositionX + b.PositionX + b.SizeWidth) / 2, ActivePage.SizeWidth / 2)"),
            "");
}

// With TransformFlag set, a change is made to a copy. Fitting into a box both moves and sizes, and
// must still leave one copy, not one for each part of the work. The copy takes the box of 20 by 30
// without keeping its proportions, and the original stays at 0. The flag is put back within each
// round so that deleting and drawing in the next start without it.
TEST_F(AutomationShapes, OneCopyIsFittedIntoABox) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, s As Shape, i
For i = 0 To 1
ActivePage.Shapes.All.Delete: Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0)
ActiveDocument.TransformFlag = True
If i Then a.SetBoundingBox 100, 100, 20, 30 Else a.FitToBox 100, 100, 20, 30, False
ActiveDocument.TransformFlag = False
Check ActivePage.Shapes.Count, 2
Set s = ActivePage.Shapes(1): Check s.PositionX, 100
Check s.SizeHeight, 30
Check a.PositionX, 0
Next)"),
            "");
}

// Joining shapes of two pages would have to pull one of them off its page, so these calls must
// fail before they change anything; page 1 still has its rectangle afterwards. The second page is
// added only on the first round, as the drawing is used again for the next way.
TEST_F(AutomationShapes, ShapesOfSeveralPagesStayApart) {
  for (const char* const way : {"r.Group", "r.Combine", "r.ConvertToBitmap 24"}) {
    EXPECT_EQ(
        answerOf(std::string(R"(Dim r As ShapeRange
If ActiveDocument.Pages.Count = 1 Then ActiveDocument.AddPages 1
ActiveDocument.Pages(1).Shapes.All.Delete: ActiveDocument.Pages(2).Shapes.All.Delete
Set r = CreateShapeRange: r.Add ActiveDocument.Pages(1).Layers("Layer 1").CreateRectangle(0, 10, 10, 0)
r.Add ActiveDocument.Pages(2).Layers("Layer 1").CreateRectangle(0, 10, 10, 0)
On Error Resume Next: )") +
                 way +
                 "\nCheck Err.Number <> 0, True\nCheck ActiveDocument.Pages(1).Shapes.Count, 1"),
        "")
        << way;
  }
}

// The centre is set through the range of a and b but used by a new range of b and c. Turned half
// round about the zero point, c goes from 40..50 to -50..-40, so its place reads -50.
TEST_F(AutomationShapes, ACentreCountsForAllRangesUntilTheMacroEnds) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
Set c = ActiveLayer.CreateRectangle(40, 10, 50, 0)
Set r = CreateShapeRange: r.Add a: r.Add b: r.SetRotationCenter 0, 0
Set r = CreateShapeRange: r.Add b: r.Add c: r.Rotate 180
Check c.PositionX, -50)"),
            "");
  // A new macro starts without that centre: the range turns about its own middle and keeps its
  // place. A centre set through the selection is then seen by the range as well, so both share it.
  EXPECT_EQ(answerOf(R"(Dim r As ShapeRange, x
Set r = ActivePage.Shapes.All: x = r.PositionX: r.Rotate 180
Check r.PositionX, x
r.CreateSelection: ActiveSelection.SetRotationCenter 0, 0: Check r.RotationCenterX, 0)"),
            "");
  // The user turns what is selected about its own middle.
  EXPECT_EQ(program.document().selectionCentre(), std::nullopt);
}

// The shadow belongs to b, which is used up by the weld, and has to pass to the result. The layer
// then holds two shapes, the welded one of 0 to 90 and its one shadow.
TEST_F(AutomationShapes, WeldedShapesKeepTheEffectsThatLieInFront) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, w As Shape
Set a = ActiveLayer.CreateRectangle(0, 50, 50, 0): Set b = ActiveLayer.CreateRectangle(40, 50, 90, 0)
b.CreateDropShadow: Set w = a.Weld(b)
Check w.SizeWidth, 90
Check w.Effects.Count, 1
Check ActiveLayer.Shapes.Count, 2)"),
            "");
}

/// A sign that fades, and has a part number.
TEST_F(AutomationShapes, AGroupThatIsCutOrJoinedStaysThePartThatItWas) {
  // Each round makes a new group and joins or cuts it in another way, then lists what still
  // carries the material. Exactly one entry per round is expected, with the old name and the
  // transparency of type 2, so the data may neither be lost nor turn up twice. This also holds for
  // the last round, where both sources are kept. The layer is emptied at the end so that no round
  // sees the shapes of another.
  EXPECT_EQ(answerOf(R"(Dim g As Shape, c As Shape, r As ShapeRange, i
For i = 0 To 4
Set r = New ShapeRange: r.Add ActiveLayer.CreateRectangle(0, 20, 60, 0): r.Add ActiveLayer.CreateEllipse(70, 20, 90, 0)
Set g = r.Group: g.Name = "Sign": g.ObjectData("Material") = "Steel": g.Transparency.ApplyFountainTransparency 0, 80
Set c = ActiveLayer.CreateRectangle(10, 30, 20, -10): Set r = New ShapeRange: r.Add g: r.Add c
If i = 0 Then c.Trim g
If i = 1 Then c.Intersect g
If i = 2 Then c.Weld g
If i = 3 Then r.Combine
If i = 4 Then c.Trim g, True, True
For Each g In ActiveLayer.Shapes
If g.ObjectData("Material") <> "" Then Answer = Answer & g.Name & g.Transparency.Type & " "
Next
ActiveLayer.Shapes.All.Delete
Next)"),
            "Sign2 Sign2 Sign2 Sign2 Sign2 ");
}

// Here the words are joined as a shape in their own right, together with the box that holds them.
// Whichever of the two leads, one curve must be left, with no text behind as a second shape.
TEST_F(AutomationShapes, ABoxIsJoinedWithItsOwnWords) {
  for (const char* const change : {"r(1).Weld r(2)", "r(2).Weld r(1)", "r.Combine"})
    EXPECT_EQ(answerOf(R"(Dim r As New ShapeRange
ActiveLayer.Shapes.All.Delete
r.Add ActiveLayer.CreateRectangle2(0, 0, 60, 40): r.Add ActiveLayer.CreateArtisticText(0, 0, "STOP")
r(1).PlaceTextInside r(2)
)" + std::string(change) +
                       R"(
Check ActiveLayer.Shapes.Count, 1: Check ActiveLayer.Shapes(1).Type, kvtCurveShape)"),
              "")
        << change;
}

/// A sign that is joined with what holds it.
TEST_F(AutomationShapes, WordsInAGroupedBoxStayInFrontOfTheWholeThatItBecomes) {
  // The words are not joined themselves this time; they only come along in the box within the
  // group. They must survive as readable text in front of the result, or the filled whole would
  // cover them. The circle reaches 10 to the left of the box of 60, which makes 70. All three ways
  // have to agree, whether the group leads, follows or is combined.
  for (const char* const change : {"Set w = c.Weld(g)", "Set w = g.Weld(c)", "Set w = r.Combine"}) {
    EXPECT_EQ(answerOf(R"(Dim g As Shape, c As Shape, w As Shape, r As New ShapeRange
ActiveLayer.Shapes.All.Delete
r.Add ActiveLayer.CreateRectangle2(0, 0, 60, 40): r.Add ActiveLayer.CreateArtisticText(0, 0, "STOP")
r(1).PlaceTextInside r(2): Set g = r.Group
Set c = ActiveLayer.CreateEllipse2(0, 20, 10): Set r = New ShapeRange: r.Add c: r.Add g
)" + std::string(change) +
                       R"(
Check ActiveLayer.Shapes.Count, 2: Check w.SizeWidth, 70
Check ActiveLayer.Shapes(1).Text.Story, "STOP": Check ActiveLayer.Shapes(1).IsInFrontOf(w), True)"),
              "")
        << change;
  }
}

// The list of all shapes contains the rectangle, its shadow and its contour, 3 in all. Cloning the
// rectangle brings both effects, so cloning those again would give more than 6. The returned range
// names only the clone itself.
TEST_F(AutomationShapes, ClonesOfAllShapesHaveEachEffectOnce) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.CreateDropShadow: a.CreateContour 1, 1, 2
Check ActiveLayer.Shapes.All.Clone(50, 0).Count, 1
Check ActiveLayer.Shapes.Count, 6)"),
            "");
}

/// Text goes along as it is: only its frame gets wider.
TEST_F(AutomationShapes, DuplicatingAgainRepeatsWhatAMacroDidToTheCopies) {
  // The two shapes together reach from 0 to 20 and are 10 high, which is the measure for the steps
  // that follow.
  ASSERT_EQ(answerOf(R"(ActiveLayer.CreateParagraphText 0, 10, 10, 0, "Jam"
ActiveLayer.CreateRectangle(0, 10, 20, 0).CreateDropShadow)"),
            "");
  // The rest works on the selection, so the copies have to be made and selected before the macro
  // runs.
  ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::duplicate));
  // The copies now begin at 40 and are twice as wide, so a place x of the originals has become 2x
  // + 40. The text and the rectangle must be measured as one selection for this to hold.
  ASSERT_EQ(answerOf("ActiveSelection.SetPosition 40, 10: ActiveSelection.SetSize 40, 20"), "");
  ASSERT_TRUE(program.command(cmd::duplicate));
  // Duplicating again applies the same change to the copies: 2 * 40 + 40 = 120, and the width of
  // 40 doubles to 80. Repeating only the shift would give 80 and 40.
  EXPECT_EQ(answerOf("Check ActiveSelection.PositionX, 120: Check ActiveSelection.SizeWidth, 80"),
            "");
}

// A large rectangle is in front and selected, while a and b lie behind it. What they have in
// common must take its place from them, not from the selection, and so stay behind.
TEST_F(AutomationShapes, WhatIsMadeOfShapesLiesWhereTheyDidWhateverIsSelected) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, front As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(5, 15, 15, 5)
Set front = ActiveLayer.CreateRectangle(0, 20, 20, 0): front.CreateSelection
Check a.Intersect(b).IsInFrontOf(front), False)"),
            "");
}

// The frame lies on a layer that all pages share, while a and b belong to one page. Whatever is
// made from both has to go to the page's own layer, or it would appear on the other pages as well.
// The sources are kept by the two True, because later calls need them again. Moving the shared
// layer below the other must not change the outcome, although the order of the sources is then
// reversed.
TEST_F(AutomationShapes, WhatOnePageHasComesToNoOtherByWhatAllShare) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, frame As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 20, 0): Set b = ActiveLayer.CreateRectangle(15, 10, 35, 0)
ActiveDocument.MasterPage.CreateLayer("All").Activate
Set frame = ActiveLayer.CreateRectangle(5, 15, 50, 5): ActiveLayer.CreateRectangle 60, 10, 70, 0
Check frame.Weld(a, True, True).Layer.Master, False
ActiveDocument.CreateSelection frame, b
Check ActiveSelection.Weld(a, True, True).Layer.Master, False
Check frame.Intersect(a, True, True).Layer.Master, False
Check frame.CreateBlend(a, 2).Blend.BlendGroup.Layer.Master, False
ActivePage.Layers("All").MoveBelow ActivePage.Layers("Layer 1")
Check frame.CreateBlend(b, 2).Blend.BlendGroup.Layer.Master, False
Check frame.IsInFrontOf(b), False)"),
            "");
}

// Only a is stretched, but the copy needs both ends to be a blend at all. Two ends and the steps
// between them are 3 shapes, and with the copy 6. The other end is stretched along about (10, 10):
// its left side goes from 50 to 10 + 2 * 40 = 90, and its top at 10 stays.
TEST_F(AutomationShapes, BothEndsOfABlendAreStretchedAsCopies) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
a.CreateBlend b, 3: ActiveDocument.TransformFlag = True
a.StretchEx 10, 10, 2, 2: ActiveDocument.TransformFlag = False
Check ActiveLayer.Shapes.Count, 6
Check ActiveLayer.Shapes(1).PositionX, 90
Check ActiveLayer.Shapes(1).PositionY, 10)"),
            "");
}

// The point (2, 2) lies in the container but outside the ellipse within. The boundary is as wide
// as the container, 100, and tracing it must not take the ellipse out of its container.
TEST_F(AutomationShapes, AnAreaWithinAContainerLeavesWhatThatHolds) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, c As Shape
Set c = ActiveLayer.CreateRectangle(0, 100, 100, 0): Set a = ActiveLayer.CreateEllipse(10, 30, 20, 20)
a.AddToInsetra c: Check c.CreateBoundary(2, 2, True, True).SizeWidth, 100
Check a.InsetraParent Is c, True)"),
            "");
}
