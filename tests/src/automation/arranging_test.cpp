// Macros that line shapes up, put them into others, and make others of them.
#include "module/automation/coVGShapeRange.h"
#include "names/commands.h"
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

TEST_F(AutomationArranging, LinesShapesUp) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
a.AlignToShape kvtAlignTop + kvtAlignLeft, b: Answer = a.PositionX & " " & a.PositionY
r.AlignToPoint kvtAlignBottom, 0, 3: Answer = Answer & "/" & (b.PositionY - b.SizeHeight)
r.AlignBoundsToPoint kvtAlignLeft, 7, 0: Answer = Answer & "/" & r.PositionX & " " & (c.PositionX - a.PositionX)
a.AlignToPageCenter kvtAlignHCenter: r.AlignBoundsToGrid 1: Answer = Answer & "/" & r.PositionX
r.Distribute kvtDistributeHSpacing: Answer = Answer & "/" & a.PositionX & " " & b.PositionX & " " & c.PositionX)"),
            "50 25/3/7 50/5/141.5 5 68.25");
}
TEST_F(AutomationArranging, PlacesShapesInContainers) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
a.AddToInsetra c: Answer = (a.InsetraParent Is c) & ActivePage.Shapes.Count
a.RemoveFromInsetra: Answer = Answer & (a.InsetraParent Is Nothing) & ActivePage.Shapes.Count & c.Shapes.Count
a.AddToInsetra c: b.AddToInsetra c: a.RemoveFromInsetra
Answer = Answer & (a.InsetraParent Is Nothing) & ActivePage.Shapes.Count & (b.InsetraParent Is c)
Set s = a.Next(2, False, False): Answer = Answer & s.Name & (s.Next(2, False, False) Is Nothing) & s.Next.Name & s.Previous.Name
)"),
            "True2True30True2TruecTrueaa");
}
TEST_F(AutomationArranging, SelectsTheContainerOfWhatWasSelected) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
a.CreateSelection: b.AddToInsetra c: Answer = ActiveShape.Name
a.AddToInsetra c: Answer = Answer & ActiveSelectionRange.Count & ActiveShape.Name
ActiveDocument.ClearSelection: On Error Resume Next
ActiveSelection.AddToInsetra c: Answer = Answer & (Err.Number <> 0))"),
            "a1cTrue");
}
// Whether one by one or together.
TEST_F(AutomationArranging, PartsThatFitStillDoOnAPlane) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(30, 10, 40, 0): Set b = ActiveLayer.CreateRectangle(40, 10, 90, 0)
a.ProjectToPlane 0: b.ProjectToPlane 0
Answer = Round(b.PositionX - a.PositionX - a.SizeWidth, 2) & (a.SizeWidth < 9.9))"),
            "0True");
}
TEST_F(AutomationArranging, GivesAndClearsEffects) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
Dim e As Effect
Set e = a.CreateBlend(b, 5): Answer = e.Type & ActivePage.Shapes.Count
e.Clear: Answer = Answer & ActivePage.Shapes.Count
Set e = b.CreateContour(kvtContourOutside, 2, 3): Answer = Answer & e.Type & b.Effects.Count & b.Effects.ContourEffect.Type
Set e = b.CreateDropShadow(): Answer = Answer & e.Type & b.Effects.Count
b.ClearEffect kvtContour: Answer = Answer & b.Effects.Count & b.Effects(1).Type
Set e = c.CreateEnvelope(2): Answer = Answer & e.Type
Set e = c.CreateLens(kvtLensInvert): Answer = Answer & e.Type
Set e = a.CreatePerspective(300, 5): Answer = Answer & e.Type
Set e = a.CreateTwisterDistortion(5, 5, 90): Answer = Answer & e.Type & a.Effects.Count
Set e = c.CreateExtrude(0, 0, 10, 10, 20, 1): Answer = Answer & e.Type
Set r = e.Separate: Answer = Answer & r.Count & c.Effects.Count
)"),
            "043616521529872122");
}
TEST_F(AutomationArranging, MakesOthersOfShapes) {
  EXPECT_EQ(answerOf(std::string(drawn) + R"(
Answer = r.Combine.Type & ActivePage.Shapes.Count: Set s = ActivePage.Shapes(1)
Set r = s.BreakApartEx: Answer = Answer & r.Count & ActivePage.Shapes.Count
r.ConvertToCurves: Answer = Answer & r.Count & r(1).Type
Answer = Answer & r(1).ConvertToBitmap(24, Resolution:=72).Type
Answer = Answer & "/" & r.Count
Set s = r(2).ConvertToSymbol("Bolt"): Answer = Answer & s.Type
r(3).Copy: Answer = Answer & ActiveLayer.Paste.Type & ActivePage.Shapes.Count
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)
s.Fillet 2: Answer = Answer & "/" & s.Type
Set r = s.DividePath(4): Answer = Answer & r.Count
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)
Answer = Answer & s.ProjectToPlane(0).SizeWidth & " " & s.CreateBoundary(5, 5).Type
Set s = ActiveLayer.CreateRectangle(200, 210, 210, 200)
s.MoveToLayer ActivePage.CreateLayer("Two"): Answer = Answer & s.Layer.Name
Answer = Answer & s.CopyToLayer(ActivePage.Layers("Layer 1")).Layer.Name
Answer = Answer & s.Clone(5).PositionX & s.CloneDependents.Count
s.Locked = True: Answer = Answer & s.Locked: s.Locked = False
s.TextWrap = 5: s.TextWrapOffset = 3: s.TextWrap = -1: s.TextWrap = 5: Answer = Answer & s.TextWrap & s.TextWrapOffset
s.Fill.UniformColor = CreateRGBColor(9, 9, 9): s.OverprintFill = True: Answer = Answer & s.OverprintFill
s.ApplyStyle "Default graphic"
On Error Resume Next: s.ApplyStyle "None": Answer = Answer & (InStr(Err.Description, "Default graphic") > 0)
Answer = Answer & (s.ConvertToSymbol("Bolt").Symbol.Definition.Name <> "Bolt")
)"),
            "3133335/32334/317.0711 3TwoLayer 12051True53TrueTrueTrue");
}

TEST_F(AutomationArranging, NothingHappensToAnEmptyRange) {
  std::string calls = "On Error Resume Next\n";
  for (const com::Member& member : coVGShapeRange::type().members()) {
    if (!member.isMethod) continue;
    for (const char* const given : {"", ", \"x\"", ", 1, 1"})
      calls +=
          "CallByName CreateShapeRange, \"" + std::string(member.name) + "\", 1" + given + "\n";
  }
  EXPECT_EQ(answerOf(calls + "Answer = ActivePage.Shapes.Count & " +
                     "(CreateShapeRange.ConvertToSymbol(\"x\") Is Nothing)"),
            "0True");
}

TEST_F(AutomationArranging, TheSelectionStandsForWhatItBecomes) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, i
For i = 0 To 2: ActiveLayer.CreateRectangle i * 20, 10, i * 20 + 10, 0: Next
ActivePage.Shapes.All.CreateSelection
Set s = ActiveSelection.Duplicate(0, 50): s.Move 0, 50: Answer = ActiveSelectionRange.Count & s.SizeWidth
ActiveSelection.Group: Answer = Answer & ActiveSelectionRange.Count & ActiveShape.Shapes.Count
ActiveSelection.Ungroup: ActiveSelection.Combine: Answer = Answer & "/" & ActiveSelectionRange.Count & ActiveShape.Type
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): s.RotationCenterX = 10: s.CreateSelection
ActiveSelection.Rotate 180: Answer = Answer & "/" & s.PositionX & (ActiveSelection.Group Is Nothing)
On Error Resume Next: Set s = s.Group: Answer = Answer & (Err.Number <> 0): Err.Clear
ActiveDocument.ClearSelection: ActiveSelection.Move 1: Answer = Answer & (Err.Number <> 0))"),
            "35013/13/10TrueTrueTrue");
}

TEST_F(AutomationArranging, WhatHasNothingToDoSucceeds) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, r As ShapeRange, e As ShapeRange, d As Document, x, y, w, h
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set r = ActivePage.Shapes.All
s.Ungroup: s.BreakApart: s.ConvertToCurves: s.ConvertToCurves: s.BreakApart: s.Separate
r.Unlock: r.UngroupAll: r.BreakApart: r.ConvertToCurves: r.Lock: r.Lock: r.Unlock: Answer = r.Count
Set e = CreateShapeRange: e.MoveToLayer ActiveLayer: e.Copy: e.AlignToShape kvtAlignLeft, s: e.Group
s.SetBoundingBox 5, 6, 20, 30: s.GetBoundingBox x, y, w, h: Answer = Answer & "/" & x & y & " " & w & h
ActiveWindow.ActiveView.ToFitShape s: Answer = Answer & s.SnapPoints(2).Node.PositionY
Set d = CreateDocument: e.Add d.ActiveLayer.CreateRectangle(0, 1, 1, 0): d.Modified = False: d.Close
e.RemoveAll: e.Add s: Answer = Answer & "/" & e.Count)"),
            "1/56 203036/1");
}
