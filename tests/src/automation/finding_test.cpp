// What macros find on pages and layers, in groups and in the selection.
#include "document/DocumentData.h"
#include "document/operations/TimeLines.h"
#include "src/automation/MacroAnswer.h"

using AutomationFinding = MacroTest;

// The group counts besides its two members, which gives 3, while a search that isn't recursive
// stops at the group and gives 1. Once g lies in a second group, both groups are found. The
// rectangle at 50 lies outside g, so a search in the selection of g sees one rectangle.
TEST_F(AutomationFinding, SearchesLookIntoAllThatIsThere) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, g As Shape, c As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Name = "Bolt"
Set b = ActiveLayer.CreateEllipse(20, 10, 30, 0): b.Name = "Nut"
Set r = CreateShapeRange: r.Add a: r.Add b: Set g = r.Group: g.Name = "Set"
Check ActivePage.FindShapes.Count, 3
Check ActivePage.FindShapes(Recursive:=False).Count, 1
Set c = ActiveLayer.CreateRectangle(50, 10, 60, 0): r.RemoveAll: r.Add g: r.Add c: r.Group
Check ActivePage.FindShapes(Type:=kvtGroupShape).Count, 2
g.CreateSelection
Check ActiveSelection.Shapes("Bolt").SizeWidth, 10
Check ActiveSelection.Shapes.FindShape("Nut") Is b, True
Check ActiveSelection.Shapes.FindShapes(Type:=kvtRectangleShape).Count, 1)"),
            "");
}

// What lies inside b is out of reach until its edit mode is entered. Then c is the one shape left
// to select, for the page, the document and the layer alike. Afterwards b is locked, which leaves
// a alone.
TEST_F(AutomationFinding, SelectableIsWhatTheUserCouldSelect) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 40, 60, 0)
Set c = ActiveLayer.CreateRectangle(30, 10, 35, 5): c.AddToInsetra b
Check ActivePage.SelectableShapes.Count, 2
b.Insetra.EnterEditMode
Check ActivePage.SelectableShapes.Count, 1
Check ActiveDocument.SelectableShapes(1) Is c, True
Check ActiveLayer.SelectableShapes.FindShapes.Count, 1
b.Insetra.LeaveEditMode: b.Locked = True
Check ActivePage.SelectableShapes(1) Is a, True
Check ActivePage.SelectableShapes.Count, 1)"),
            "");
}

// The ellipse still counts among the shapes of the page, but not among the selectable ones, as its
// time line leaves out the frame that is shown.
TEST_F(AutomationFinding, WhatAnotherFrameShowsIsNotSelectable) {
  EXPECT_EQ(
      answerOf("ActiveLayer.CreateRectangle 0, 10, 10, 0\nActiveLayer.CreateEllipse 0, 9, 9, 0"),
      "");
  WVGDoc& drawing = program.document();
  // The first node below the layer is the topmost shape, here the ellipse that was made last. That
  // is why the rectangle is left at the end.
  const WNodeHandle late = drawing.handle(drawing.version().data().activeLayer).GetBelow();
  ASSERT_TRUE(LogObjectTimeLine(late, {5, 9}));
  EXPECT_EQ(answerOf(R"(Check ActivePage.Shapes.Count, 2
Check ActivePage.SelectableShapes.Count, 1
Check ActivePage.SelectableShapes(1).Type, kvtRectangleShape)"),
            "");
}

// A shape on a master layer belongs to that layer and not to the page, so the layer finds "Title"
// by number, by name and through All, while the page counts 0 shapes.
TEST_F(AutomationFinding, ALayerHasWhatAllPagesShareOnIt) {
  EXPECT_EQ(answerOf(R"(Dim l As Layer
Set l = ActivePage.CreateLayer("Frame"): l.Master = True: l.Activate
ActiveLayer.CreateRectangle(0, 10, 10, 0).Name = "Title"
Check ActiveLayer.Shapes.Count, 1
Check ActiveLayer.Shapes.All.Count, 1
Check ActiveLayer.Shapes(1).Name & ActiveLayer.Shapes.All(1).Name, "TitleTitle"
Check ActiveLayer.FindShape("Title").SizeWidth, 10
Check ActivePage.Shapes.Count, 0)"),
            "");
}

// Finding goes into the locked group and gets both texts, but filling, selecting and replacing
// pass over the one inside. So one shape is selected, "Free" becomes "Fraa" and "Date" keeps its
// e.
TEST_F(AutomationFinding, WhatLiesInALockedGroupKeepsItsLook) {
  EXPECT_EQ(answerOf(R"(Dim t As Shape, u As Shape, r As ShapeRange, g As Shape
Set t = ActiveLayer.CreateArtisticText(0, 0, "Date"): Set u = ActiveLayer.CreateArtisticText(0, 20, "Free")
Set r = CreateShapeRange: r.Add t: r.Add ActiveLayer.CreateRectangle(0, 10, 90, 0)
Set g = r.Group: g.Locked = True
Set r = ActivePage.FindShapes(Type:=kvtTextShape): Check r.Count, 2
r.ApplyUniformFill CreateRGBColor(255, 0, 0)
Check u.Fill.UniformColor.RGBRed, 255
Check t.Fill.UniformColor.Type = u.Fill.UniformColor.Type, False
r.CreateSelection: Check ActiveSelectionRange.Count, 1
ActivePage.ReplaceText "e", "a": Check t.Text.Story.Text & u.Text.Story.Text, "DateFraa")"),
            "");
}

// The measured number is no text to be replaced, but the words around it are. In "6x 60 H6" both
// loose sixes become 8 and the 60 stays. Later "20" is not found inside the measured 120.
TEST_F(AutomationFinding, WordsBesideWhatDimensionsMeasureAreFoundAsAnyOthers) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, t As Text
Set a = ActiveLayer.CreateRectangle(0, 10, 40, 0)
Set t = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), Units:=2).Dimension.TextShape.Text
ActivePage.ReplaceText "40", "50": Check t.Contents, "40"
t.Contents = "40 wide"
ActivePage.ReplaceText "wide", "breit": a.SizeWidth = 60: Check t.Contents, "60 breit"
t.Contents = "6x 60 H6": ActivePage.ReplaceText "6", "8": Check t.Contents, "8x 60 H8"
a.SizeWidth = 120: ActivePage.ReplaceText "20", "25": Check t.Contents, "8x 120 H8")"),
            "");
}

// The new words contain the old ones, so replacing in the original and once more in its clone
// would give "M8x20x20". Words inside a symbol are left out: "Brass" is not found afterwards.
TEST_F(AutomationFinding, WordsOfClonesAndSymbolsAreThoseOfOthers) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateArtisticText(0, 0, "M8"): Set b = a.Clone(0, 30)
ActivePage.ReplaceText "M8", "M8x20"
Check a.Text.Story.Text, "M8x20"
Check b.Text.Story.Text, "M8x20"
Set b = ActiveLayer.CreateArtisticText(0, 60, "Steel").ConvertToSymbol("Plate")
ActivePage.ReplaceText "Steel", "Brass": Check ActivePage.FindText("Brass") Is Nothing, True)"),
            "");
}
