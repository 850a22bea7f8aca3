// What macros do with single shapes, with ranges of them and with the selection.
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"
#include "src/states/Hand.h"

using AutomationShapes = MacroTest;

TEST_F(AutomationShapes, ListsFindShapesByPlaceNameAndKind) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, s As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Name = "Plate"
Set b = ActiveLayer.CreateEllipse(20, 10, 30, 0): b.Name = "Hole"
With ActiveLayer.Shapes
Answer = .Count & .Item(1).Name & .Item(-1).Name & (.Item("Hole") Is b) & .All.Count
Answer = Answer & .FindShapes(Type:=kvtEllipseShape).Count & (.FindShape("none") Is Nothing)
Answer = Answer & .Range(Array(1, "Plate", 1)).Count & .AllExcluding(1)(1).Name
End With
For Each s In ActivePage.Shapes: Answer = Answer & "/" & s.Name: Next
Set r = CreateShapeRange: r.Add a: r.Add a: r.Add b
Answer = Answer & r.Count & r.IndexOf(b) & r.ReverseRange()(1).Name & r.Range(-1)(1).Name
r.RemoveRange r: Answer = Answer & r.Count & (r(1) Is Nothing)
ActiveDocument.CreateSelection "Hole", a.StaticID: Answer = Answer & ActiveSelectionRange.Count
On Error Resume Next: Set s = ActiveLayer.Shapes(3): Answer = Answer & (Err.Number <> 0))"),
            "2HolePlateTrue21True2Plate/Hole/Plate22HoleHole0True2True");
}

TEST_F(AutomationShapes, SingleOnesAndRangesMoveGrowAndTurn) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, x, y, w, h
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0)
Set b = ActiveLayer.CreateRectangle(20, 10, 40, 0)
a.Move 5, 5: Answer = a.PositionX & " " & a.PositionY
a.PositionX = 0: a.SetSize 20: Answer = Answer & " " & a.SizeHeight & " " & a.PositionY
Set r = ActivePage.Shapes.All
r.GetBoundingBox x, y, w, h: Answer = Answer & "/" & x & " " & y & " " & w & " " & h
r.SizeWidth = 80: Answer = Answer & "/" & a.SizeWidth & " " & b.SizeWidth & " " & r.SizeHeight
r.Rotate 90: Answer = Answer & "/" & Round(r.SizeWidth) & " " & Round(a.RotationAngle)
a.SetMatrix 2, 0, 0, 1, 0, 0: Answer = Answer & "/" & a.TransformScaleX & a.TransformSkewAngle
a.FitToBox 0, 0, 40, 40: Answer = Answer & "/" & a.SizeWidth & " " & a.HitTestPoint(20, 20, 0)
Set b = ActiveLayer.CreateLineSegment(0, 0, 30, 0)
On Error Resume Next: b.SizeHeight = 5: Answer = Answer & "/" & (Err.Number <> 0) & b.SizeWidth
Err.Clear: a.Stretch 0: Answer = Answer & (Err.Number <> 0))"),
            "5 15 20 15/0 -5 40 20/40 40 20/20 90/20/40 2/True30True");
}

TEST_F(AutomationShapes, EachCallIsOneStepAndLeavesTheSelection) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, g As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Name = "a"
Set b = ActiveLayer.CreateRectangle(5, 15, 15, 5): b.Name = "b"
ActiveDocument.CreateSelection a
Set r = ActivePage.Shapes.All
Set g = r.Group: Answer = g.Type & g.Shapes.Count & a.ContainingGroup.StaticID - g.StaticID
Answer = Answer & ActiveSelection.Shapes.Count
g.Duplicate(100).Name = "copy": Answer = Answer & "/" & ActivePage.Shapes.Count
Set r = g.UngroupEx: Answer = Answer & r.Count & a.Selected
a.OrderToFront: Answer = Answer & a.IsInFrontOf(b): a.OrderBackOf b: Answer = Answer & b.IsInFrontOf(a)
Answer = Answer & "/" & a.Weld(b).SizeWidth & " " & ActivePage.Shapes.Count
On Error Resume Next: a.Move 1, 1: Answer = Answer & "/" & Err.Description)"),
            "7201/22TrueTrueTrue/15 2/What this object stands for is gone.");
  // Weld, and the order, come back one after the other.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(answerOf("Answer = ActiveLayer.Shapes(\"a\").IsInFrontOf(ActiveLayer.Shapes(\"b\"))"),
            "False");
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(answerOf("Answer = ActiveLayer.Shapes(\"a\").IsInFrontOf(ActiveLayer.Shapes(\"b\"))"),
            "True");
}
