// Connectors and dimensions that macros make, and what pages find.
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"

using AutomationLinks = MacroTest;

TEST_F(AutomationLinks, ConnectorsAndDimensionsFollowTheirShapes) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, d As Shape, p As SnapPoint
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(30, 10, 40, 0)
Answer = a.SnapPoints.Count & a.SnapPoints(5).PositionX & a.SnapPoints(-3).PositionX & a.SnapPoints(-9).PositionY
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
Answer = Answer & "/" & c.Type & " " & c.SizeWidth
Set d = ActiveLayer.CreateLinearDimension(1, a.SnapPoints(-1), b.SnapPoints(-3), TextX:=20, _
  TextY:=20, Precision:=0, ShowUnits:=False, Prefix:="L ", OutlineWidth:=0.5, TextSize:=20, _
  TextColor:=CreateRGBColor(255, 0, 0))
Answer = Answer & "/" & d.Type & " " & Round(d.SizeWidth) & " " & d.Outline.Width
b.Move 20: Answer = Answer & "/" & c.SizeWidth & " " & Round(d.SizeWidth)
Set p = CreateSnapPoint(0, 0)
Set d = ActiveLayer.CreateAngularDimension(p, CreateSnapPoint(10, 0), CreateSnapPoint(0, 10), 9, 9)
Answer = Answer & "/" & d.Type
On Error Resume Next
ActiveLayer.CreateConnector p, Nothing: Answer = Answer & (Err.Number <> 0): Err.Clear
ActiveLayer.CreateLinearDimension 0, p, p: Answer = Answer & (Err.Number <> 0): Err.Clear
Answer = Answer & a.SnapPoints(6).PositionX: Answer = Answer & (Err.Number <> 0))"),
            "55105/19 20/14 40 0.5/40 60/14TrueTrueTrue");
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(answerOf("Answer = ActiveLayer.Shapes.Count"), "4");
}

TEST_F(AutomationLinks, ConnectorsAndDimensionsFollowGroups) {
  const std::string measured =
      "Answer = Answer & ActivePage.FindShape(\"c\").SizeWidth & \" \" & "
      "ActivePage.FindShape(\"d\").Dimension.TextShape.Text.Contents & \"/\"\n";
  EXPECT_EQ(answerOf(R"(Dim a As Shape, g As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set r = CreateShapeRange
r.Add ActiveLayer.CreateRectangle(50, 10, 60, 0): r.Add ActiveLayer.CreateRectangle(60, 10, 70, 0)
Set g = r.Group
ActiveLayer.CreateConnector(a.SnapPoints(-9), g.SnapPoints(-9)).Name = "c"
ActiveLayer.CreateLinearDimension(1, a.SnapPoints(-9), g.SnapPoints(-8), TextX:=30, TextY:=30, _
  Precision:=0, ShowUnits:=False).Name = "d"
)" + measured + "g.Move 7, 0\n" +
                     measured + "g.Rotate 90\n" + measured + "g.SetSize 20, 20\n" + measured +
                     "g.Shapes(1).Move 10, 0\n" + measured),
            "55 45/62 52/62 57/67 57/72 57/");
  for (int step = 0; step < 4; ++step) ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(answerOf(measured), "55 45/");
}

TEST_F(AutomationLinks, ADimensionWithinTheGroupThatItMeasuresStaysBesideIt) {
  EXPECT_EQ(answerOf(R"(Dim g As Shape, d As Shape, r As ShapeRange
Set r = CreateShapeRange
r.Add ActiveLayer.CreateRectangle(0, 10, 10, 0): r.Add ActiveLayer.CreateRectangle(20, 10, 30, 0)
Set g = r.Group
Set d = ActiveLayer.CreateLinearDimension(1, g.SnapPoints(-1), g.SnapPoints(-3), TextX:=15, TextY:=20)
d.TreeNode.InsertInto g.TreeNode
g.Move 0, 5
Answer = g.Shapes.Count & (g.SizeHeight < 30))"),
            "3True");
}

TEST_F(AutomationLinks, DimensionsStandBesideWhatTheyMeasureAndTakeOtherWords) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Dimension
Set a = ActiveLayer.CreateRectangle(100, 50, 140, 30)
Set d = ActiveLayer.CreateLinearDimension(1, a.SnapPoints(-1), a.SnapPoints(-3)).Dimension
Answer = d.Linear.PositionX & " " & d.Linear.PositionY & " " & Val(d.TextShape.Text.Contents)
d.TextShape.Text.Story.Bold = True: a.SizeWidth = 60: Answer = Answer & " " & Val(d.TextShape.Text.Contents)
d.TextShape.Text.Contents = "see table": a.SizeWidth = 30
Answer = Answer & " " & d.TextShape.Text.Contents & d.Option13)"),
            "120 60 40 60 see tableFalse");
}

TEST_F(AutomationLinks, DimensionsLieOnThePlaneOfTheUser) {
  const std::string measured = R"(Dim d As Shape
Set d = ActiveLayer.CreateLinearDimension(2, CreateSnapPoint(0, 0), CreateSnapPoint(86.6025, 50), Precision:=0)
Answer = Val(d.Dimension.TextShape.Text.Contents))";
  EXPECT_EQ(answerOf(measured), "100");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  EXPECT_NE(answerOf(measured), "100");
}

TEST_F(AutomationLinks, PagesFindTextsPlacesAndGuides) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, s As Shape
Set a = ActiveLayer.CreateArtisticText(0, 0, "Bolt and bolt"): a.Name = "a"
Set b = ActiveLayer.CreateArtisticText(0, 50, "Nut"): b.Name = "b"
Answer = ActivePage.FindText("bolt").Name & ActiveSelectionRange.Count & (ActivePage.FindText("x") Is Nothing)
ActivePage.ReplaceText "bolt", "Screw": Answer = Answer & (ActivePage.FindText("Screw and Screw") Is a)
Set s = ActiveLayer.CreateGridBoxes(100, 30, 130, 0, 3, 2): Answer = Answer & "/" & s.Shapes.Count & s.SizeWidth
Set s = ActiveLayer.CreatePolygon2(200, 0, 10, 6, 30, 5): Answer = Answer & Round(s.SizeHeight)
s.Name = "star": s.Fill.ApplyNoFill
Answer = Answer & "/" & (ActivePage.SelectShapesAtPoint(200, 0, False) Is Nothing)
Answer = Answer & ActivePage.SelectShapesAtPoint(200, 0, True).Name
Answer = Answer & ActivePage.SelectShapesFromRectangle(90, 40, 220, -20, False).Type & ActiveSelectionRange.Count
ActiveLayer.CreateGuideAngle 0, 0, 90: ActiveLayer.CreateGuideAngle 0, 0, 30
Answer = Answer & "/" & ActivePage.Guides.Count & ActivePage.Guides(kvtVerticalGuideline).Count
s.Locked = True: ActivePage.UnlockAllShapes: Answer = Answer & s.Locked)"),
            "a1TrueTrue/63017/Truestar42/21False");
}
