// Macros see the object tree node by node, and rearrange it.
#include "src/automation/MacroAnswer.h"

using AutomationTree = MacroTest;

TEST_F(AutomationTree, NodesKnowTheirPlaceAndTakeOthers) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, g As TreeNode, n As TreeNode, k
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateEllipse(20, 10, 30, 0)
a.Name = "A": b.Name = "B": Set n = a.TreeNode
Check n.Name, "A"
Check n.Type, 1
Check n.ShapeType, kvtRectangleShape
Check n.Previous.Shape Is b, True
Check n.Next Is Nothing, True
Check n.Parent.Children.Count, 2
Check n.Layer Is ActiveLayer, True
Check n.Parent.Parent.Page.Name, "Page 1"
Check ActiveDocument.TreeRoot.Children.Count, 1
Set g = TreeManager.CreateGroup: Check n.InsertInto(g), True
Check n.InGroup, True
Check n.IsDescendantOf(g), True
Check b.TreeNode.InsertInto(g), True
Check g.FirstChild.Shape Is b, True
Check n.MoveToFirst, True
Check g.FirstChild.Shape Is a, True
Check g.InsertInto(g), False
Check TreeManager.CleanUpGroup(g) Is g, True
b.Delete: Check TreeManager.CleanUpGroup(g).Name, "A"
Check a.TreeNode.InGroup, False
Check g.Handle, 0
Check g.Name, ""
On Error Resume Next: g.Unlink: Check Err.Number <> 0, True
Err.Clear: k = ActiveDocument.TreeRoot.ShapeType: Check Err.Number <> 0, True)"),
            "");
}

TEST_F(AutomationTree, ObjectsGoOnApartFromTheDrawing) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, n As TreeNode, k As TreeNode
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateEllipse(20, 10, 30, 0)
Set n = a.TreeNode: Set k = n.Backup: Check n.Unlink, True
Check ActiveLayer.Shapes.Count, 1
Check n.ShapeType, kvtRectangleShape
Check n.InsertBefore(b.TreeNode), True
Check ActiveLayer.Shapes.Count, 2
Check ActiveLayer.Shapes(1).Type, kvtRectangleShape
b.TreeNode.SwapObjectData n: Check b.Type, kvtRectangleShape
Check b.SizeWidth, 10
Check n.ShapeType, kvtEllipseShape
n.SwapObjectData k: Check n.ShapeType, kvtRectangleShape
Check k.ShapeType, kvtEllipseShape
Check k.InsertAfter(b.TreeNode), True
Check ActiveLayer.Shapes.Count, 3
Set a = ActiveLayer.CreateRectangle(50, 10, 60, 0): b.ReplaceWith a
Check ActiveLayer.Shapes.Count, 3
Check ActiveLayer.Shapes(2) Is a, True
Check ActiveDocument.LogShapeCreation(a) Is ActiveSelectionRange(1), True)"),
            "");
}

TEST_F(AutomationTree, WhatLiesOnEveryPageIsFoundAndPutThere) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, l As Layer
Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0): Set l = ActivePage.CreateLayer("Frame"): l.Master = True
Set a = l.CreateRectangle(0, 10, 10, 0): a.Name = "Title": ActiveDocument.AddPages 1
Check ActivePage.SelectableShapes.FindShape("Title") Is a, True
Check ActivePage.SelectableShapes("Title") Is a, True
Check b.TreeNode.InsertInto(l.TreeNode), True
Check ActivePage.SelectableShapes.Count, 2
l.Activate: Check TreeManager.CreateGroup.Parent.Handle, a.TreeNode.Parent.Handle)"),
            "");
}

TEST_F(AutomationTree, WhatAnObjectIsTiedToComesBackWithIt) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, s As Shape, d As Shape, n As TreeNode
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateEllipse(50, 10, 60, 0)
a.CreateDropShadow: a.CreateBlend b, 3
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), b.SnapPoints(-1))
Check ActiveLayer.Shapes.Count, 5
Set n = a.TreeNode: Check n.Unlink, True
Check ActiveLayer.Shapes.Count, 2
Check b.Effects.Count, 0
Check n.InsertInto(ActiveLayer.TreeNode), True
Check ActiveLayer.Shapes.Count, 5
Check n.Shape.Effects.Count, 2
Check b.Effects.Count, 1
Check Val(d.Dimension.TextShape.Text.Story.Text), 50
n.Shape.Move -10: Check Val(d.Dimension.TextShape.Text.Story.Text), 60
Set n = n.Backup: Check n.InsertInto(ActiveLayer.TreeNode), True
Check n.Shape.Effects.Count, 1
Check b.Effects.Count, 1)"),
            "");
}

TEST_F(AutomationTree, EffectsMoveWithWhatTheyAreMadeFrom) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, l As Layer, m As Layer
Set l = ActiveLayer: Set a = l.CreateRectangle(0, 10, 10, 0): a.CreateDropShadow
Set b = l.CreateEllipse(50, 10, 60, 0)
Set m = ActivePage.CreateLayer("Two"): Check a.TreeNode.InsertInto(m.TreeNode), True
Check l.Shapes.Count, 1
Check m.Shapes.Count, 2
Check a.TreeNode.MoveToLast, True
Check a.Effects(1).DropShadow.ShadowGroup.IsInFrontOf(a), False
m.Editable = False: Check b.TreeNode.InsertInto(m.TreeNode), False
Check b.Layer.Name, l.Name
On Error Resume Next: b.OrderFrontOf a: Check Err.Number <> 0, True
Check b.Layer.Name, l.Name)"),
            "");
}

TEST_F(AutomationTree, EffectsGoWithTheirShapes) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, n As TreeNode
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
a.CreateContour kvtContourOutside, 2, 3: Set n = a.TreeNode
n.Unlink: Answer = ActiveLayer.Shapes.Count: n.InsertInto ActiveLayer.TreeNode: Answer = Answer & n.Shape.Effects.Count
n.MoveToLast: Answer = Answer & (n.Next Is Nothing) & (b.TreeNode.Next.Shape Is n.Shape))"),
            "11FalseTrue");
}
