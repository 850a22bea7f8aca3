// Pages and layers that macros fill and set up.
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"

using PagesTest = MacroTest;

TEST_F(PagesTest, HiddenAndLockedLayersAreFilledToo) {
  EXPECT_EQ(answerOf(R"(Dim l As Layer, s As Shape
Set l = ActivePage.CreateLayer("Hidden"): l.Visible = False: l.Editable = False
l.CreateGridBoxes 0, 30, 40, 0, 4, 3: Answer = l.Shapes(1).Shapes.Count
Set s = l.CreatePolygon(0, 20, 20, 0, 6, Star:=True, StarDepth:=50)
Answer = Answer & " " & s.DisplayCurve.Nodes.Count & l.Shapes.Count)"),
            "12 122");
  EXPECT_TRUE(program.command(cmd::undo));
}

TEST_F(PagesTest, TheMasterPageKeepsToItself) {
  EXPECT_EQ(answerOf(R"(With ActiveDocument
.AddPagesEx 1, 100, 50: .Pages(2).Activate
.Pages(0).Background = kvtPageBackgroundSolid: .Pages(0).SizeWidth = 333
Answer = .Pages(2).SizeWidth & " " & .Pages(1).SizeWidth & " " & (.Pages(0).Background = kvtPageBackgroundSolid)
.Views.AddActiveView "Ansicht äöüäöüäöüäöüäöüäöü": Answer = Answer & " " & .Views(1).Name
End With)"),
            "100 333 True Ansicht äöüäöüäöüäöüäö");
}

TEST_F(PagesTest, AViewThatIsSavedAlreadyGetsTheNewName) {
  EXPECT_EQ(answerOf(R"(ActiveDocument.CreateView "Front"
Answer = ActiveDocument.CreateView("Hinge").Name & ActiveDocument.Views.Count)"),
            "Hinge1");
}

TEST_F(PagesTest, PagesAndLayersHaveNodesAndNames) {
  EXPECT_EQ(answerOf(R"(ActiveLayer.CreateRectangle 0, 10, 10, 0
Answer = ActivePage.TreeNode.Children.Count & ActiveLayer.TreeNode.Children.Count
Answer = Answer & (ActiveLayer.TreeNode.Parent.Page Is ActivePage) & ActiveDocument.MasterPage.Name)"),
            "41TrueOn every page");
}

TEST_F(PagesTest, PlacesCountFromTheCornerOfThePageThatWasResized) {
  // Told by where the middle of the page lies.
  EXPECT_EQ(answerOf(R"(Dim i As Long
ActiveDocument.AddPages 1
For i = 1 To 2
ActiveDocument.Pages(i).Activate: ActivePage.SetSize 400 + i * 20, 298
Answer = Answer & ActivePage.OriginX & " " & ActivePage.OriginY & "/"
Next
ActiveDocument.DrawingOriginX = 10: ActivePage.SetSize 100, 100
Answer = Answer & ActivePage.OriginX)"),
            "210 149/220 149/-10");
}

TEST_F(PagesTest, CopiesOfAnotherPageArePastedOnTheActiveOne) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): ActiveDocument.AddPages 1: ActiveDocument.Pages(2).Activate
s.Copy: ActiveLayer.Paste
Answer = ActivePage.Index & " " & ActiveDocument.Pages(1).Shapes.Count & ActiveDocument.Pages(2).Shapes.Count
s.Cut: Answer = Answer & " " & ActivePage.Index & ActiveDocument.Pages(1).Shapes.Count)"),
            "2 11 20");
}
