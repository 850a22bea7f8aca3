// What macros set for live effects, and for what shines through a shape.
#include "src/automation/MacroAnswer.h"

using AutomationEffects = MacroTest;

TEST_F(AutomationEffects, EachKindReadsBackWhatWasSet) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, e As Effect
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
With a.CreateBlend(b, 5).Blend
.Steps = 3: .ColorBlendType = 1: Answer = .Steps & .ColorBlendType & (.EndShape Is b) & .BlendGroup.Type
Answer = Answer & " " & .Split(2).SizeWidth
End With
With a.CreateContour(kvtContourOutside, 2, 2).Contour
.Steps = 4: .FillColor = CreateRGBColor(9, 8, 7): .FillColor.RGBRed = 6
Answer = Answer & "/" & .Steps & .FillColor.RGBRed & .FillColor.RGBBlue & Round(.Offset)
End With
With b.CreateDropShadow(Opacity:=40, OffsetX:=3).DropShadow
.Opacity = 60: .SetOffset 1, -2: .Angle = 20: Answer = Answer & "/" & .Opacity & .OffsetX & .OffsetY & .Angle
End With
Set a = ActiveLayer.CreateRectangle(0, 40, 10, 30)
With a.CreatePushPullDistortion(5, 35, 40).Distortion
.PushPull.Amplitude = 300: Answer = Answer & "/" & .PushPull.Amplitude & .OriginX: .Type = kvtDistortionTwister
.Twister.Angle = 90: Answer = Answer & .Type & .Twister.Angle
On Error Resume Next: .Zipper.Frequency = 1: Answer = Answer & (Err.Number <> 0): Err.Clear: On Error GoTo 0
End With)"),
            "31True10 10/4672/601-220/2005290True");
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(100, 40, 110, 30)
With a.CreateEnvelope(1).Envelope
.ApplyPreset 3: .Mode = kvtEnvelopeVertical: .KeepLines = True: Answer = .Mode & .KeepLines
End With
Set a = ActiveLayer.CreateRectangle(100, 20, 120, 0)
With a.CreatePerspective(200, 10).Perspective
Answer = Answer & "/" & .UseHorizontalPoint & Round(.HorizontalPointX / 10) & .UseVerticalPoint
.UseHorizontalPoint = False: Answer = Answer & .UseHorizontalPoint
End With
Set a = ActiveLayer.CreateRectangle(100, 70, 120, 60)
With a.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToPage, 150, 90, 20, kvtExtrudeSolidFill).Extrude
.Depth = 30: .BaseColor = CreateRGBColor(1, 2, 3): .SetLight 2, 5, 80: .VanishingPoint.PositionX = 160
Answer = Answer & "/" & .Depth & .BaseColor.RGBGreen & .LightPresent(1) & .LightIntensity(2) & .LightPosition(2)
Answer = Answer & " " & .VanishingPoint.PositionX & .VanishingPoint.Type: .SetBevel 1, 45: Answer = Answer & .UseBevel
End With
Set a = ActiveLayer.CreateRectangle(140, 70, 150, 60)
With a.CreateLens(kvtLensMagnify, 3).Lens
.Rate = 4: Answer = Answer & "/" & .Rate: .Type = kvtLensBrighten: .Rate = 30: .UseViewPoint = True
Answer = Answer & .Type & .Rate & .ViewPointX
On Error Resume Next: .Rate = 300: Answer = Answer & (Err.Number <> 0)
End With)"),
            "1True/True20FalseFalse/302False805 1601True/4630145True");
}

TEST_F(AutomationEffects, ShapesLetThroughWhatMacrosSay) {
  EXPECT_EQ(answerOf(R"(Dim t As Transparency, s As Shape
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set t = s.Transparency: Answer = t.Type
t.ApplyUniformTransparency 40: t.Uniform = 45: t.MergeMode = kvtMergeMultiply: Answer = Answer & t.Type & t.Uniform
t.ApplyFountainTransparency 0, 100, Angle:=30: t.Start = 20
Answer = Answer & "/" & t.Type & t.Start & " " & t.End & " " & t.Fountain.Angle & t.MergeMode
t.Fountain.Colors.AddGrayLevel 128, 50: Answer = Answer & t.Fountain.Colors.Count
t.ApplyPatternTransparency kvtTwoColorPattern, "", 1, 10, 90: Answer = Answer & "/" & t.Type & t.Start & t.End
On Error Resume Next: t.Uniform = 3: Answer = Answer & (Err.Number <> 0): Err.Clear
t.Start = 150: Answer = Answer & (Err.Number <> 0): Err.Clear
t.ApplyNoTransparency: Answer = Answer & t.Type & t.Start: Answer = Answer & (Err.Number <> 0))"),
            "0145/220 100 3011/31090TrueTrueTrue");
}

TEST_F(AutomationEffects, TextsMoveAlongTheirPaths) {
  EXPECT_EQ(answerOf(R"(Dim t As Shape, p As Shape
Set t = ActiveLayer.CreateArtisticText(0, 0, "Along"): Set p = ActiveLayer.CreateLineSegment(0, 50, 90, 50)
t.Text.FitToPath p
With t.Effects.TextOnPathEffect.TextOnPath
.Placement = 1: .Orientation = 1: .DistanceFromPath = 2: .Offset = -3
Answer = .Placement & .Orientation & .DistanceFromPath & .Offset & .VerticalPlacement & (.Path Is p)
On Error Resume Next: .Quadrant = 1: Answer = Answer & (Err.Number <> 0): Err.Clear
.VerticalPlacement = 9: Answer = Answer & (Err.Number <> 0)
End With)"),
            "112-30TrueTrueTrue");
}
