// Macros see the object tree node by node, and rearrange it.
#include "src/automation/MacroAnswer.h"

using AutomationTree = MacroTest;

TEST_F(AutomationTree, NodesKnowTheirPlaceAndTakeOthers) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, g As TreeNode, n As TreeNode
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateEllipse(20, 10, 30, 0)
a.Name = "A": b.Name = "B": Set n = a.TreeNode
Answer = n.Name & n.Type & n.ShapeType & (n.Previous.Shape Is b) & (n.Next Is Nothing) & n.Parent.Children.Count
Answer = Answer & (n.Layer Is ActiveLayer) & n.Parent.Parent.Page.Name & ActiveDocument.TreeRoot.Children.Count
Set g = TreeManager.CreateGroup: Answer = Answer & "/" & n.InsertInto(g) & n.InGroup & n.IsDescendantOf(g)
Answer = Answer & b.TreeNode.InsertInto(g) & (g.FirstChild.Shape Is b) & n.MoveToFirst & (g.FirstChild.Shape Is a)
Answer = Answer & g.InsertInto(g) & (TreeManager.CleanUpGroup(g) Is g)
b.Delete: Answer = Answer & TreeManager.CleanUpGroup(g).Name & a.TreeNode.InGroup
On Error Resume Next: Answer = Answer & "/" & g.Handle & g.Name: g.Unlink: Answer = Answer & (Err.Number <> 0): Err.Clear
Answer = Answer & ActiveDocument.TreeRoot.ShapeType: Answer = Answer & (Err.Number <> 0))"),
            "A11TrueTrue2TruePage 11/TrueTrueTrueTrueTrueTrueTrueFalseTrueAFalse/0TrueTrue");
}

TEST_F(AutomationTree, ObjectsGoOnApartFromTheDrawing) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, n As TreeNode, k As TreeNode
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateEllipse(20, 10, 30, 0)
Set n = a.TreeNode: Set k = n.Backup: Answer = n.Unlink & ActiveLayer.Shapes.Count & n.ShapeType
Answer = Answer & n.InsertBefore(b.TreeNode) & ActiveLayer.Shapes.Count & ActiveLayer.Shapes(1).Type
b.TreeNode.SwapObjectData n: Answer = Answer & "/" & b.Type & b.SizeWidth & n.ShapeType
n.SwapObjectData k: Answer = Answer & n.ShapeType & k.ShapeType & k.InsertAfter(b.TreeNode) & ActiveLayer.Shapes.Count
Set a = ActiveLayer.CreateRectangle(50, 10, 60, 0): b.ReplaceWith a
Answer = Answer & "/" & ActiveLayer.Shapes.Count & (ActiveLayer.Shapes(2) Is a)
Answer = Answer & (ActiveDocument.LogShapeCreation(a) Is ActiveSelectionRange(1)))"),
            "True11True21/110212True3/3TrueTrue");
}

TEST_F(AutomationTree, WhatLiesOnEveryPageIsFoundAndPutThere) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, l As Layer
Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0): Set l = ActivePage.CreateLayer("Frame"): l.Master = True
Set a = l.CreateRectangle(0, 10, 10, 0): a.Name = "Title": ActiveDocument.AddPages 1
Answer = (ActivePage.SelectableShapes.FindShape("Title") Is a) & (ActivePage.SelectableShapes("Title") Is a)
Answer = Answer & b.TreeNode.InsertInto(l.TreeNode) & ActivePage.SelectableShapes.Count
l.Activate: Answer = Answer & (TreeManager.CreateGroup.Parent.Handle = a.TreeNode.Parent.Handle))"),
            "TrueTrueTrue2True");
}
