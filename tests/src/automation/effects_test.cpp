// What macros set for live effects, and for what shines through a shape.
#include "document/DocumentData.h"
#include "platform/document/SamePicture.h"
#include "src/automation/MacroAnswer.h"

using AutomationEffects = MacroTest;

// The tests here work in two ways. Some join values into one text without gaps, which has to be
// read against the order in the macro; others compare within the macro by Check and expect an
// empty answer.
TEST_F(AutomationEffects, EachKindReadsBackWhatWasSet) {
  // Values out of range are not treated alike: an amplitude of 300 is taken and reads 200.
  // FillColor gives the contour's own colour, so setting its red to 6 leaves the blue at 7.
  // "2005290" is amplitude 200, origin 5, type 2 and angle 90. Once the distortion is a twister,
  // its zipper values cannot be set.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, e As Effect
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
With a.CreateBlend(b, 5).Blend
.Steps = 3: .ColorBlendType = 1: .Angle = 360: Answer = .Angle & .Steps & .ColorBlendType & (.EndShape Is b) & .BlendGroup.Type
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
            "36031True10 10/4672/601-220/2005290True");
  // A preset replaces the mode and the kept lines that were set before it. SetLight takes number,
  // position and intensity, and lamp 1 stays off when lamp 2 is lit. UseViewPoint starts at the
  // middle of the lens, 145 for a shape from 140 to 150. A brightening rate of 300 raises an
  // error.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(100, 40, 110, 30)
With a.CreateEnvelope(1).Envelope
.Mode = kvtEnvelopeVertical: .KeepLines = True: Answer = .Mode & .KeepLines
.ApplyPreset 3: Answer = Answer & .Mode & .KeepLines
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
            "1True2False/True20FalseFalse/302False805 1601True/4630145True");
}

// An effect reached through a group writes the one named part to the members and leaves the rest
// as it differs. Red becomes 200 in both lenses, while green and blue stay 2 3 and 5 6. Likewise
// OriginX becomes 7 and OriginY stays 25.
TEST_F(AutomationEffects, InAGroupEachKeepsWhatIsNotNamed) {
  EXPECT_EQ(
      answerOf(
          R"(Dim a As Shape, b As Shape, g As Shape, l As EffectLens, m As EffectLens, d As EffectDistortion
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 30, 40, 20)
Set l = a.CreateLens(kvtLensColorAdd, 40).Lens: Set m = b.CreateLens(kvtLensTintedGrayscale, 50).Lens
l.Color = CreateRGBColor(1, 2, 3): m.Color = CreateRGBColor(4, 5, 6)
a.CreatePushPullDistortion 5, 5, 40: Set d = b.CreatePushPullDistortion(30, 25, 60).Distortion
ActiveDocument.CreateSelection a, b: Set g = ActiveSelection.Group
g.Effects.LensEffect.Lens.Color.RGBRed = 200
Check l.Color.RGBRed & " " & l.Color.RGBGreen & " " & l.Color.RGBBlue, "200 2 3"
Check m.Color.RGBRed & " " & m.Color.RGBGreen & " " & m.Color.RGBBlue, "200 5 6"
g.Effects.DistortionEffects(1).Distortion.OriginX = 7
Check d.OriginX, 7: Check d.OriginY, 25)"),
      "");
}

TEST_F(AutomationEffects, StandForWhatTheyHaveBecome) {
  // The second of three steps between widths 10 and 50 is 10 + 40 * 2 / 4 = 30. After Split the
  // same blend object stands for the first half, with one step and the new shape as its end;
  // FuseEnd gives it back three steps and its old end. The selection outlives the split. A bevel
  // does not count as a second effect, and clearing distortions takes both at once.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, s As Shape, e As EffectExtrude
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 50, 100, 0)
a.CreateSelection
With a.CreateBlend(b, 3).Blend
Set s = .Split(2): Answer = s.SizeWidth & " " & (ActiveShape Is a) & .Steps & (.EndShape Is s)
Answer = Answer & .FuseEnd & .Steps & (.EndShape Is b)
End With
Set a = ActiveLayer.CreateRectangle(0, 90, 10, 80)
Set e = a.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToShape, 30, 20, 20, kvtExtrudeSolidFill).Extrude
e.SetBevel 1, 45: Answer = Answer & "/" & a.Effects.Count: e.BevelWithExtrusion = False
Answer = Answer & e.BevelWithExtrusion: e.BevelWithExtrusion = True: Answer = Answer & e.BevelWithExtrusion
a.ClearEffect kvtExtrude: a.CreatePushPullDistortion 5, 35, 40: a.CreateZipperDistortion 5, 35, 40, 5
a.ClearEffect kvtDistortion: Answer = Answer & "/" & a.Effects.Count)"),
            "30 True1TrueTrue3True/1FalseTrue/0");
}

// Points that belong to an effect must be told and set where they lie now, also when an envelope
// has been added later on top.
TEST_F(AutomationEffects, PointsOfBendsLieWhereTheirShapesHaveCome) {
  // Moving the second shape by 20 takes its points from 45 to 65 and from 90 to 110. Values set
  // through the group reach both shapes, and one Undo takes back the last of them for both, giving
  // 60 and 110. A vanishing point locked to the shape counts from its middle: 55 + 30 = 85 once it
  // is locked to the page, and the move by 10 then leaves it alone.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As New ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(40, 10, 50, 0)
a.CreatePerspective 60, 5: a.CreatePushPullDistortion 5, 5, 40
b.CreatePerspective 90, 5: b.CreatePushPullDistortion 45, 5, 40
b.Move 20, 3: a.CreateEnvelope 1: b.CreateEnvelope 1
Check b.Effects.DistortionEffects(1).Distortion.OriginX, 65
Check Round(b.Effects.PerspectiveEffects(1).Perspective.HorizontalPointX), 110
r.Add a: r.Add b
With r.Group.Effects
.DistortionEffects(1).Distortion.OriginX = 30: .PerspectiveEffects(1).Perspective.HorizontalPointX = 200
End With
Check a.Effects.DistortionEffects(1).Distortion.OriginX, 30
Check b.Effects.DistortionEffects(1).Distortion.OriginX, 30
Check Round(b.Effects.PerspectiveEffects(1).Perspective.HorizontalPointX), 200
ActiveDocument.Undo
Check Round(a.Effects.PerspectiveEffects(1).Perspective.HorizontalPointX), 60
Check Round(b.Effects.PerspectiveEffects(1).Perspective.HorizontalPointX), 110
' Slanted edges alone keep the point for a body.
Set a = ActiveLayer.CreateRectangle(50, 10, 60, 0)
With a.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToShape, 30, 50, 20, kvtExtrudeSolidFill).Extrude
.SetBevel 1, 45, False: Check .VanishingPoint.PositionX, 30
.VanishingPoint.Type = kvtVPLockedToPage: a.Move 10, 0: Check .VanishingPoint.PositionX, 85
End With)"),
            "");
}

// A lens with its own view point has to follow what it shows, even where that was made by an
// effect and is no object of its own.
TEST_F(AutomationEffects, LensesGoOnShowingWhatEffectsMake) {
  // For the blend and the shadow the point is at 50, between the rectangles, which cover 0 to 20
  // and 80 to 100, so neither of them can be what is followed. For the contour it is at 10, within
  // the first rectangle. Moved by 30, the points must be at 80 and 40. The page is emptied in each
  // turn, so no earlier effect is in the way.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, l As EffectLens, kind
For Each kind In Array("contour", "blend", "shadow")
ActivePage.Shapes.All.Delete
Set a = ActiveLayer.CreateRectangle2(0, 0, 20, 20): Set b = ActiveLayer.CreateRectangle2(80, 0, 20, 20)
If kind = "contour" Then a.CreateContour kvtContourInside, 2, 3
If kind = "blend" Then a.CreateBlend b, 1
If kind = "shadow" Then a.CreateDropShadow kvtDropShadowFlat, 50, 5, 50, 0
Set l = ActiveLayer.CreateEllipse2(50, 80, 9).CreateLens(kvtLensMagnify, 2).Lens
l.UseViewPoint = True: l.ViewPointX = IIf(kind = "contour", 10, 50): l.ViewPointY = 10
ActivePage.Shapes.All.Move 30, 0
Check l.ViewPointX, IIf(kind = "contour", 40, 80)
Next)"),
            "");
}

// The steps lie at 25, 50 and 75, and the group's first shape is the one at 75. Splitting there
// gives "110": the start and the new shape share a blend, while the end touches the new shape's
// neighbour place and has none. At 50 the new shape belongs to two blends, hence "121"; at 25 it
// is the start that loses its blend. A blend of one step leaves none at all.
TEST_F(AutomationEffects, BlendsAreSplitAtAnyStep) {
  // Counted as the shapes of its group are; a number that none has means the first. Two neighbours
  // have nothing between them to blend.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, s As Shape, i, x
For Each i In Array(1, 2, 3, 0, 4)
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(100, 10, 110, 0)
With a.CreateBlend(b, 3).Blend
x = .BlendGroup.Shapes(IIf(i Mod 4 = 0, 1, i)).PositionX: Set s = .Split(i): Check s.PositionX, x
End With
Answer = Answer & s.PositionX & ":" & a.Effects.Count & s.Effects.Count & b.Effects.Count & " "
Next
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0)
Set s = a.CreateBlend(ActiveLayer.CreateRectangle(0, 90, 10, 80), 1).Blend.Split(1)
Answer = Answer & s.PositionY & ":" & a.Effects.Count & s.Effects.Count)"),
            "75:110 50:121 25:011 75:110 75:110 50:00");
}

// One Transparency object follows its shape through changes of kind, so it is fetched just once.
TEST_F(AutomationEffects, ShapesLetThroughWhatMacrosSay) {
  // "3011" is angle 30, merge mode 1 and one colour: the merge mode set for the uniform kind
  // lasts, and the count has the added colour but not the two ends. Uniform cannot be set on a
  // pattern, nor Start to 150. After ApplyNoTransparency reading Start fails, so that whole
  // assignment is skipped and neither the type nor the start is added, just the last True.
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

// The group of a blend has no transparency of its own to keep: what is set on it goes to the
// shapes at the ends. End 90 is therefore read from the second shape, and the later Start 20 from
// the first.
TEST_F(AutomationEffects, WhatAnEffectHasMadeLetsThroughAsItsControlsDo) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(40, 10, 50, 0)
With a.CreateBlend(b, 3).Blend.BlendGroup.Transparency
Answer = .ApplyFountainTransparency(10, 90).Angle & .Type & .End & b.Transparency.End
.Start = 20: Answer = Answer & a.Transparency.Start
End With)"),
            "02909020");
}

// A shape without a fade counts as one with the same value at both ends. The middle step takes the
// mean of each end: 0 and 100 with 0 give 0 and 50, and with a uniform 40 they give 20 and 70. The
// step is not fetched again, so it has to follow the change.
TEST_F(AutomationEffects, AShapeThatFadesAwayIsBlendedWithOneThatDoesNot) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
a.Transparency.ApplyFountainTransparency 0, 100
With a.CreateBlend(b, 1).Blend.BlendGroup.Shapes(1)
Check .Transparency.Start, 0: Check .Transparency.End, 50
b.Transparency.ApplyUniformTransparency 40
Check .Transparency.Start, 20: Check .Transparency.End, 70
End With)"),
            "");
}

// An envelope is fitted to the size of the shape as bent. When the outline below it changes, the
// bent size must stay, or a new corner radius would alter the height.
TEST_F(AutomationEffects, BentShapesKeepTheirSizeWithOtherCorners) {
  // The height is 70 before and after the corners are rounded. The second part reaches the bent
  // shape by way of its master: the sides are changed on the nut, its clone takes them over, and
  // the clone's height must remain 31.8.
  EXPECT_EQ(answerOf(R"(Dim plate As Shape, nut As Shape, bent As Shape
Set plate = ActiveLayer.CreateRectangle2(0, 0, 40, 20)
plate.CreateEnvelope 1: plate.Stretch 2: Check plate.SizeHeight, 70
plate.Rectangle.SetRadius 2: Check Round(plate.SizeHeight, 2), 70
Set nut = ActiveLayer.CreatePolygon2(0, 0, 12, 6)
Set bent = nut.Clone(90): bent.CreateEnvelope 1: Check Round(bent.SizeHeight, 1), 31.8
nut.Polygon.Sides = 8: Check Round(bent.SizeHeight, 1), 31.8)"),
            "");
}

TEST_F(AutomationEffects, TextsMoveAlongTheirPaths) {
  // The first values read back as set, with an untouched vertical placement of 0 before the path.
  // Quadrant is refused for text on a straight line, and 9 is refused as a vertical placement.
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

// A distorted and an extruded shape were moved since their points were set.
TEST_F(AutomationEffects, PlacesAreToldAsTheyLieNow) {
  // The origin goes from 5 to 25 with the move, can be set to 27, and Center puts it at 25, the
  // middle of 20 to 30. A new type does not inherit the amplitude of the old one: the zipper has
  // 50, not -40. Setting one perspective point leaves the other at -30. The last point is locked
  // to its shape and counted from it, so a move does not alter the 30.
  EXPECT_EQ(answerOf(R"(Dim a As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0)
With a.CreatePushPullDistortion(5, 5, 0).Distortion
a.Move 20, 0: Answer = .OriginX: .OriginX = 27: Answer = Answer & " " & .OriginX
.Center: Answer = Answer & " " & .OriginX
.PushPull.Amplitude = -40: .Type = kvtDistortionZipper: Answer = Answer & " " & .Zipper.Amplitude
End With
Set a = ActiveLayer.CreateRectangle(0, 40, 10, 30)
With a.CreatePerspective(-30, 35, 5, 90).Perspective
Answer = Answer & "/" & Round(.HorizontalPointX) & " " & Round(.VerticalPointY)
.VerticalPointY = 120: Answer = Answer & " " & Round(.HorizontalPointX) & " " & Round(.VerticalPointY)
End With
Set a = ActiveLayer.CreateRectangle(100, 40, 110, 30)
With a.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToShape, 30, 20, 20, kvtExtrudeSolidFill).Extrude.VanishingPoint
Answer = Answer & "/" & .PositionX & " " & .PositionY: a.Move 5, 0: Answer = Answer & " " & .PositionX
End With)"),
            "25 27 25 50/-30 90 -30 120/30 20 30");
}

// Settings of an extrusion depend on each other, and the macro checks that changing one does not
// lose or falsely keep another.
TEST_F(AutomationEffects, ExtrusionsTellTheirTurnsLightsAndPartners) {
  // A lamp that is off still takes an intensity and has it when it is lit again. Setting the
  // shading colour turns Shading from 1 to 2. Sharing changes the vanishing point of the first
  // extrusion as well: its type becomes 2 and it counts two effects. Three turns of 57.735028 have
  // a length just over 100 and are still taken; three of 70 come to about 121 and are refused.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, e As EffectExtrude
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(30, 10, 40, 0)
Set e = a.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToPage, 60, 60, 20, kvtExtrudeObjectFill).Extrude
e.Rotate 20, -10, 5: Answer = Round(e.RotationX) & Round(e.RotationY) & Round(e.RotationZ)
e.SetLight 1, 3, 70: e.LightPresent(1) = False: e.LightIntensity(1) = 60
Answer = Answer & "/" & e.LightPresent(1): e.LightPresent(1) = True: Answer = Answer & e.LightIntensity(1)
e.BaseColor = CreateRGBColor(1, 2, 3): Answer = Answer & "/" & e.Shading
e.ShadingColor = CreateRGBColor(9, 9, 9): Answer = Answer & e.Shading
b.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToPage, 80, 80, 20, kvtExtrudeSolidFill).Extrude.VanishingPoint.ShareWith e
Answer = Answer & "/" & e.VanishingPoint.Type & e.VanishingPoint.Effects.Count
For i = kvtExtrudeSmallBack To kvtExtrudeFrontParallel
e.Type = i: e.RotationY = 10 + i: Check e.RotationY, 10 + i
Next
e.Rotate 57.735028, 57.735028, 57.735028: Answer = Answer & " " & Round(e.RotationX, 3)
On Error Resume Next: e.Rotate 70, 70, 70: Answer = Answer & (Err.Number <> 0))"),
            "20-105/False60/12/22 57.735True");
}

TEST_F(AutomationEffects, FrozenLensesAndTransparenciesKeepWhatShinesThrough) {
  // What a lens has frozen moves with it: after a move of 50 its content begins at 50. The pattern
  // object was fetched before Start became 30, so writing its tile offset must not bring back the
  // former 10. Unfreezing a transparency that is not frozen raises no error.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, l As EffectLens, t As Transparency
ActiveLayer.CreateRectangle 0, 10, 10, 0
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set l = a.CreateLens(kvtLensMagnify, 2).Lens
Answer = l.Factor & l.Level & l.Frozen: l.Freeze: Answer = Answer & l.Frozen & (l.FrozenShapes.Count > 0)
a.Move 50, 0: Answer = Answer & Round(l.FrozenShapes(1).PositionX)
l.Unfreeze: Answer = Answer & l.Frozen: l.Freeze: Answer = Answer & (l.Ungroup.Count > 0)
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set t = a.Transparency
t.ApplyPatternTransparency kvtTwoColorPattern, "", 1, 10, 90
Dim p As PatternFill: Set p = t.Pattern: t.Start = 30: p.TileOffset = 5: Answer = Answer & "/" & t.Start
t.Freeze: Answer = Answer & t.Frozen: t.Unfreeze: Answer = Answer & t.Frozen
On Error Resume Next: t.Unfreeze: Answer = Answer & (Err.Number <> 0))"),
            "2-1FalseTrueTrue50FalseTrue/30TrueFalseFalse");
}

// The frozen content belongs to its lens and must not be treated as further shapes of the layer or
// the group.
TEST_F(AutomationEffects, FrozenLensesAreMovedGroupedAndCopiedAsAWhole) {
  // After the move the front shape is still the ellipse, 30 wide, so the order is kept although
  // the range names the lens first. The group has two members, not more for the frozen shapes. A
  // pasted copy brings as many shapes as the lens has frozen.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, l As EffectLens, r As New ShapeRange
Set b = ActiveLayer.CreateRectangle(0, 50, 50, 0): Set a = ActiveLayer.CreateEllipse(10, 40, 40, 10)
Set l = a.CreateLens(kvtLensMagnify, 2).Lens: l.Freeze
r.Add a: r.Add b: r.Move 5: Check ActiveLayer.Shapes(1).SizeWidth, 30
Check r.Group.Shapes.Count, 2: Check l.Frozen, True
a.Copy: Check ActiveLayer.Paste.Shapes.Count, l.FrozenShapes.Count)"),
            "");
}

// Being on a path ties two objects together and is no look, so clearing does not undo it, whether
// it is asked of the text or of the path.
TEST_F(AutomationEffects, ClearingLeavesWhatIsNoLook) {
  // The loop counts down because clearing can shorten the list of effects. It takes the shadow of
  // the line, and the one effect left is its part as a path. In the chain of two blends the middle
  // shape belongs to both: clearing the second, even with its group locked, must leave the first
  // with its three steps and the last shape with no effect.
  EXPECT_EQ(
      answerOf(R"(Dim t As Shape, p As Shape, b As Shape, c As Shape, e As Effect, f As Effect, i
Set t = ActiveLayer.CreateArtisticText(0, 0, "Along"): Set p = ActiveLayer.CreateLineSegment(0, 50, 90, 50)
t.Text.FitToPath p: p.CreateDropShadow
For i = p.Effects.Count To 1 Step -1: p.Effects(i).Clear: Next
t.ClearEffect kvtTextOnPath: p.ClearEffect kvtControlPath: t.Effects(1).Clear
Check t.Text.Frame.IsOnPath, True: Check p.Effects.Count, 1
Set p = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
Set c = ActiveLayer.CreateRectangle(90, 10, 99, 0): Set e = p.CreateBlend(b, 3): Set f = b.CreateBlend(c, 4)
f.Blend.BlendGroup.Locked = True: f.Clear
Check e.Blend.Steps, 3: Check c.Effects.Count, 0)"),
      "");
}

// Beside an effect a group is stretched again and again, until it is as large as meant.
TEST_F(AutomationEffects, ALensGoesOnShowingWhatIsStretchedWithItInAGroup) {
  // The view point 45, 5 is the middle of the part. After the stretch it is compared with the
  // part's new middle and not with a fixed number, so lens and part must have been moved by the
  // same amount in all rounds together.
  EXPECT_EQ(answerOf(R"(Dim part As Shape, glass As Shape, r As New ShapeRange
Set part = ActiveLayer.CreateRectangle2(40, 0, 10, 10): r.Add part
Set glass = ActiveLayer.CreateEllipse2(0, 0, 10): r.Add glass
With glass.CreateLens(kvtLensMagnify, 2).Lens
.UseViewPoint = True: .ViewPointX = 45: .ViewPointY = 5
End With
r.Add ActiveLayer.CreateEllipse2(80, 0, 10).CreateContour(kvtContourOutside, 2, 1).Contour.ContourGroup
r.Group.Stretch 2, 1
Check glass.Effects.LensEffect.Lens.ViewPointX, part.PositionX + part.SizeWidth / 2)"),
            "");
}

// Many members act on others as well. These are the pairs where setting one is expected to change,
// or to spare, another.
TEST_F(AutomationEffects, MembersChangeWhatTheyAreCalledAfter) {
  // Setting Orientation turns PlaceOnOtherSide off. A second lens colour is remembered while it is
  // not in use. Lens type 11 reads as type 10 with colour blend type 1. Center gives 5 5 twice, so
  // it goes by the shape before it was distorted, whose size does not depend on the last origin.
  // Assigning a kept PushPull also brings back that type. An extrusion with a solid fill can be
  // recoloured without touching its shape, while one with the object's fill tells the shape's
  // colour.
  EXPECT_EQ(
      answerOf(R"(Dim t As Shape, p As Shape, r As Shape, l As EffectLens, e As EffectBlend, x, i
Set t = ActiveLayer.CreateArtisticText(0, 0, "Along"): Set p = ActiveLayer.CreateLineSegment(0, 50, 90, 50)
t.Text.FitToPath p
With t.Effects.TextOnPathEffect.TextOnPath
.Offset = 3: .Placement = 1: .PlaceOnOtherSide = True
Check Round(.Offset), 3: Check .PlaceOnOtherSide, True
.Orientation = 1: Check .PlaceOnOtherSide, False
.PlaceOnOtherSide = True: Check .PlaceOnOtherSide, False
End With
Set r = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set l = r.CreateLens(kvtLensWireframe).Lens
l.UseFirstColor = True: l.UseSecondColor = True
Check l.FirstColor.Name = "White", True: Check l.SecondColor.Name = "Black", True
l.SecondColor = CreateRGBColor(1, 2, 3): l.UseSecondColor = False: Check l.UseSecondColor, False
l.UseSecondColor = True: Check l.SecondColor.RGBGreen, 2
For Each x In Array(Array(kvtLensTransparency, 95), Array(kvtLensFishEye, 50), Array(kvtLensMagnify, 5))
l.Type = x(0): Check l.Rate, x(1)
Next
l.Level = 3: l.Type = kvtLensCustomColorMap: l.Type = 11: Check l.Type & l.ColorBlendType & l.UseFirstColor, "101False"
l.Type = kvtLensMagnify: Check l.Ungroup.Count, 1
l.Freeze: Check r.Effects.LensEffect Is Nothing, False: r.ClearEffect kvtLens: Check r.Effects.Count, 0
Set r = ActiveLayer.CreateRectangle(0, 10, 10, 0)
With r.CreateContour(kvtContourOutside, 2, 2).Contour
Check .ContourGroup.CreateContour(kvtContourOutside, 2, 3).Contour.Steps, 3
End With
' A photograph has neither a fill nor an outline
With r.ConvertToBitmap(24).CreateContour(kvtContourOutside, 2, 1, OutlineColor:=CreateRGBColor(9, 0, 0)).Contour.ContourGroup
Check .Shapes(1).Outline.Type & .Shapes(1).Outline.Color.RGBRed, "19"
End With
Set r = ActiveLayer.CreateRectangle(0, 10, 10, 0)
With r.CreatePushPullDistortion(0, 0, 60).Distortion
For i = 1 To 2: .Center: Check Round(.OriginX, 2) & " " & Round(.OriginY, 2), "5 5": Next
Set x = .PushPull: .Type = kvtDistortionZipper: .PushPull = x: Check .Type, kvtDistortionPushPull
End With
Set r = ActiveLayer.CreateRectangle(0, 10, 10, 0)
Set e = r.CreateBlend(ActiveLayer.CreateRectangle(50, 10, 60, 0), 3).Blend
e.StartShapeOffset = 5: Check e.Steps, 3
x = e.StartPoint.PositionX: e.StartPoint = CreateSnapPoint(99, 99): Check e.StartPoint.PositionX, x
Set r = ActiveLayer.CreateRectangle(0, 10, 10, 0): r.Fill.UniformColor = CreateRGBColor(1, 2, 3)
With r.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToShape, 30, 20, 20, kvtExtrudeSolidFill, CreateRGBColor(9, 9, 9))
.Extrude.ExtrudeGroup.Fill.UniformColor.RGBRed = 255
End With
Check r.Fill.UniformColor.RGBGreen, 2
With r.CreateExtrude(kvtExtrudeSmallBack, kvtVPLockedToShape, 30, 20, 20, kvtExtrudeObjectFill).Extrude
Check .BaseColor.RGBBlue, 3
End With)"),
      "");
}

// A line that carries a blend counts it under its control path effect and not among its own blend
// effects, which gives the 1 and the 0 after the two offsets.
TEST_F(AutomationEffects, BlendsRunAlongPathsThatKnowThem) {
  // Linking makes the two accelerations equal at once, and from then on setting one to 40 sets the
  // other. "2001" is the new start at 20, no effects on the old start, and one more shape than
  // before, which is the new rectangle; n is taken before that is made. Effects(0) gives the same
  // kind as the last effect.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, p As Shape, e As EffectBlend, c As EffectContour
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
Set p = ActiveLayer.CreateLineSegment(0, 50, 100, 50): Set e = a.CreateBlend(b, 3).Blend: Set e.Path = p
e.StartShapeOffset = 10: e.EndShapeOffset = 5: Answer = Round(e.StartShapeOffset) & Round(e.EndShapeOffset)
Answer = Answer & p.Effects.ControlPathEffect.ControlPath.Effects.Count & p.Effects.BlendEffects.Count
e.SpacingAcceleration = 20: e.ColorAcceleration = -30: e.LinkAcceleration = True
Answer = Answer & "/" & (e.SpacingAcceleration = e.ColorAcceleration): e.SpacingAcceleration = 40
Answer = Answer & e.ColorAcceleration: Dim n As Long: n = ActiveLayer.Shapes.Count
Set e.StartShape = ActiveLayer.CreateRectangle(20, 10, 30, 0)
Answer = Answer & " " & e.StartShape.PositionX & a.Effects.Count & ActiveLayer.Shapes.Count - n
Set a = ActiveLayer.CreateRectangle(0, 80, 10, 70): Set c = a.CreateContour(kvtContourOutside, 2, 2).Contour
Answer = Answer & "/" & (a.Effects(0).Type = a.Effects(a.Effects.Count).Type)
On Error Resume Next: c.ColorBlendType = 3: Answer = Answer & (Err.Number <> 0))"),
            "10510/True40 2001/TrueTrue");
}

// Deleting what an effect has made ends the effect but not its objects.
TEST_F(AutomationEffects, WhatAnEffectWasMadeOfStaysWithoutIt) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, p As Shape, e As Effect
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.CreateDropShadow().DropShadow.ShadowGroup.Delete
Answer = ActiveLayer.Shapes.Count & a.Effects.Count: Set b = ActiveLayer.CreateRectangle(50, 10, 60, 0)
a.CreateBlend(b, 3).Blend.BlendGroup.Delete: Answer = Answer & ActiveLayer.Shapes.Count
Set p = ActiveLayer.CreateLineSegment(0, 100, 80, 100): a.CreateBlend b, 3, Path:=p
Answer = Answer & "/" & Round(a.SizeWidth) & " " & Round(b.Effects(1).Blend.StartShapeOffset) & " " & Round(b.Effects(1).Blend.EndShapeOffset))"),
            "102/10 0 80");
}

TEST_F(AutomationEffects, TheOneThatASelectionTookIsFound) {
  // The symbol is named first in the selection but does not take the lens. The effect that is
  // returned must be that of the second shape, which has one, while the symbol has none.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0).ConvertToSymbol("Bolt")
Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0): b.Fill.UniformColor = CreateRGBColor(1, 2, 3)
ActiveDocument.CreateSelection a, b
Answer = ActiveSelection.CreateLens(kvtLensInvert).Type & a.Effects.Count & b.Effects.Count)"),
            "901");
  // Each end of a blend takes it.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 40, 10, 30): Set b = ActiveLayer.CreateEllipse2(60, 35, 5)
With a.CreateBlend(b, 3).Blend.BlendGroup
Check .CreateEnvelope(3).Type, kvtEnvelope
Check .CreateExtrude(kvtExtrudeBackParallel, 0, 5, 5, 20, 0).Type, kvtExtrude
End With
Answer = a.Effects.Count & b.Effects.Count)"),
            "33");
}

// Effects work with lengths, angles and directions, and each of these has to change with the
// drawing. If one were left behind, the poster drawn after the change would differ from the
// changed picture of the first.
TEST_F(AutomationEffects, APosterThatIsScaledMirroredOrTurnedIsTheSamePicture) {
  // Each column has one kind of effect with a clone and a dimension tied to it, so objects that
  // depend on others are changed as well. It is an assertion because a macro that broke off would
  // leave too little to compare.
  ASSERT_EQ(answerOf(R"(Dim s As Shape, c As Shape, i
For i = 0 To 3
  Set s = ActiveLayer.CreateRectangle(60 * i, 40, 60 * i + 30, 20): s.Fill.ApplyFountainFill
  If i = 0 Then s.CreateExtrude kvtExtrudeSmallBack, kvtVPLockedToShape, 30, 20, 20, kvtExtrudeSolidFill
  If i = 1 Then s.CreateDropShadow
  If i = 2 Then s.CreateContour kvtContourOutside, 2, 2
  If i = 3 Then s.Transparency.ApplyFountainTransparency 0, 100, Angle:=30
  Set c = s.Clone(0, 60)
  ActiveLayer.CreateLinearDimension 0, s.SnapPoints(1), s.SnapPoints(2), TextX:=60 * i + 15, TextY:=8
Next
ActiveLayer.CreateArtisticText(0, 130, "Sale of screws").CreateEnvelope 2
ActivePage.Shapes.All.Group
Answer = ActivePage.Shapes.Count)"),
            "1");
  // A shadow has whole pixels.
  constexpr double tolerance = 0.3 * unitsPerMillimetre;
  // The three changes try lengths, directions and angles: a third of the size, a mirror image and
  // a quarter turn. The first number of the matrix tells in a failure which of them it was.
  for (const Matrix& change :
       {Matrix::scaling(1.0 / 3, 1.0 / 3), Matrix::scaling(-1, 1), Matrix::rotation(90)})
    EXPECT_EQ(drawing::differsWhenTransformed(program.document(), change, tolerance), "")
        << change.a;
}

TEST_F(AutomationEffects, WordsThatLeaveTheirPathTakeTheirShadowAlong) {
  // The line is upright, so the shadow is at first higher than wide. Separate lays the words level
  // again, and the shadow must then be wider than high. It is found as the one group on the page;
  // if there were none, the answer would be empty and the test would fail.
  EXPECT_EQ(answerOf(R"(Dim t, s
Set t = ActiveLayer.CreateArtisticText(0, 0, "River", Size:=20)
t.Text.FitToPath ActiveLayer.CreateLineSegment(0, 0, 0, 90): t.CreateDropShadow: t.Separate
For Each s In ActivePage.Shapes
If s.Type = kvtGroupShape Then Answer = s.SizeWidth > s.SizeHeight
Next)"),
            "True");
}

// The same picture is bent twice, once with live text on its path and once as curves. The curves
// serve as the measure, so no sizes have to be written down.
TEST_F(AutomationEffects, TextsOnPathsAreBentWithThemAsTheirCurvesWouldBe) {
  // The rows of v are the two ways, the columns the width, the width after the perspective point
  // has moved, and the height. The point is moved to show that the text is bent anew from its
  // unbent form and not from the first result.
  EXPECT_EQ(answerOf(R"(Dim t As Shape, p As Shape, r As ShapeRange, g As Shape, i, k, v(1, 2)
For i = 0 To 1
Set p = ActiveLayer.CreateEllipse2(30, 50, 12, 9): Set r = New ShapeRange
Set t = ActiveLayer.CreateArtisticText(0, 50, "Round about", Size:=16): t.Text.FitToPath p
r.Add t: r.Add p: Set g = r.Group: If i = 1 Then g.ConvertToCurves
With g.CreatePerspective(160, 55).Perspective
v(i, 0) = Round(g.SizeWidth, 1): .HorizontalPointX = 90: v(i, 1) = Round(g.SizeWidth, 1)
End With
v(i, 2) = Round(g.SizeHeight, 1)
Next
For k = 0 To 2: Check v(0, k), v(1, k): Next)"),
            "");
}

TEST_F(AutomationEffects, BentWordsGoAlongWithTheirLineAndNotWithoutIt) {
  // Moving the circle by 20, 10 takes the bent words along by as much. Moving the words alone must
  // do nothing sideways: their place comes from the path, so x + 20 holds still.
  EXPECT_EQ(answerOf(R"(Set circle = ActiveLayer.CreateEllipse2(60, 100, 30)
Set words = ActiveLayer.CreateArtisticText(0, 0, "Come and see"): words.Text.FitToPath circle
words.CreateEnvelope 3: x = words.PositionX: y = words.PositionY
circle.Move 20, 10: Check words.PositionX, x + 20: Check words.PositionY, y + 10
words.Move 5, 5: Check words.PositionX, x + 20)"),
            "");
}

TEST_F(AutomationEffects, AContourAroundAShadowsObjectStaysWhenAllBecomesCurves) {
  // The contour was made around a group with a shadow in it. Conversion replaces the members under
  // it, and its width must not change when the rectangle turns into a curve.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange, g As Shape, c, w
Set a = ActiveLayer.CreateRectangle2(0, 0, 60, 20): a.CreateDropShadow OffsetX:=10, OffsetY:=-10
r.Add a: r.Add ActiveLayer.CreateEllipse2(30, 20, 10): Set g = r.Group
Set c = g.CreateContour(kvtContourOutside, 2, 1).Contour.ContourGroup: w = c.SizeWidth
g.ConvertToCurves: Check a.Type, kvtCurveShape: Check c.SizeWidth, w)"),
            "");
}

TEST_F(AutomationEffects, AShadowThatFallsFromAContourStaysWhenTheirGroupBecomesCurves) {
  // The contour adds 5 on both sides, 60 + 10 = 70, so a width above 70 shows that the shadow
  // falls from the contour and not from the rectangle. The last member of the group is taken as
  // the shadow before and after the conversion.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange, g As Shape, w
Set a = ActiveLayer.CreateRectangle2(0, 0, 60, 20): a.CreateContour kvtContourOutside, 5, 1: a.CreateDropShadow
r.Add a: r.Add ActiveLayer.CreateEllipse2(30, 10, 5): Set g = r.Group
w = g.Shapes(g.Shapes.Count).SizeWidth: Check w > 70, True
g.ConvertToCurves: Check g.Shapes(g.Shapes.Count).SizeWidth, w)"),
            "");
}

// Trimming and intersecting both replace the group by a new one and use up the cutter. A layer
// with two shapes would mean that the old group or the cutter had been left.
TEST_F(AutomationEffects, OfGroupsThatAreCutLeaveNoneAsTheyWere) {
  // The cutter crosses both rectangles. The four members of the result fit the two rectangles with
  // the contour and the shadow of the first, so these are carried over and not lost or doubled.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, g As Shape, c As Shape, r As ShapeRange, i
For i = 0 To 1
Set a = ActiveLayer.CreateRectangle2(0, 0, 20, 20): a.CreateContour kvtContourOutside, 1, 3: a.CreateDropShadow
Set r = New ShapeRange: r.Add a: r.Add ActiveLayer.CreateRectangle2(30, 0, 20, 20): Set g = r.Group
Set c = ActiveLayer.CreateRectangle2(5, 5, 60, 9)
If i = 0 Then c.Trim g Else c.Intersect g
Check ActiveLayer.Shapes.Count, 1: Check ActiveLayer.Shapes(1).Shapes.Count, 4
ActiveLayer.Shapes.All.Delete
Next)"),
            "");
}

TEST_F(AutomationEffects, GroupsWithinOneThatIsCutKeepTheirs) {
  // The inner group and its contour count as two members, the rectangle as the third. The second
  // group that is found is the inner one, and it must still have its contour after the outer group
  // was replaced.
  EXPECT_EQ(answerOf(R"(Dim r As New ShapeRange, g As Shape
r.Add ActiveLayer.CreateRectangle2(0, 0, 60, 20): r.Add ActiveLayer.CreateEllipse2(30, 20, 10): Set g = r.Group
g.CreateContour kvtContourOutside, 1, 1: r.RemoveAll: r.Add g: r.Add ActiveLayer.CreateRectangle2(90, 0, 20, 20): Set g = r.Group
Set g = ActiveLayer.CreateRectangle2(5, 5, 5, 5).Trim(g): Check g.Shapes.Count, 3
Check ActivePage.FindShapes(Type:=kvtGroupShape)(2).Effects.Count, 1)"),
            "");
}

// A circle seen on a tilted plane is drawn as an ellipse. Steps of equal length along that ellipse
// would be uneven on the real flange, so the blend has to measure on the plane.
TEST_F(AutomationEffects, HolesAroundAFlangeLieAsFarApartAsTheyDoOnItsPlane) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, rim As Shape
Set rim = ActiveLayer.CreateEllipse2(0, 0, 40)
Set a = ActiveLayer.CreateEllipse2(100, 0, 4): Set b = ActiveLayer.CreateEllipse2(110, 0, 4)
rim.ProjectToPlane 2: a.ProjectToPlane 2: b.ProjectToPlane 2
a.CreateBlend b, 5, Path:=rim)"),
            "");
  program.settle();
  const document::Version& version = program.document().version();
  // The inverse takes a drawn point back to the plane, where the rim is round again and distances
  // can be compared.
  const Matrix flat = version.data().drawingProfile.matrixOf(EDrawingPlane::xz).inverted();
  const document::Node& page = *version.find(version.data().activePage);
  std::vector<RealPoint> holes;
  // The steps of a blend are no objects of the macro, so they are looked for among what is drawn.
  // They are curves, by which they are told from the ellipses at the ends and the rim.
  for (const document::Node* const each : version.drawn(page, version.paintedBox(page)))
    if (each->pathType == document::PathType::curve)
      holes.push_back(flat.map(version.box(*each).centre()));
  // Without this, a drawing with no holes would pass, as the loop below would then compare
  // nothing.
  ASSERT_EQ(holes.size(), 5u);
  // Five steps divide the closed rim into six parts of 60 degrees, and the chord of 60 degrees is
  // as long as the radius, 40. The last hole is not compared with the first, because the place of
  // the end shapes lies between them.
  for (std::size_t i = 1; i < holes.size(); ++i)
    EXPECT_NEAR(length(holes[i] - holes[i - 1]), 40 * unitsPerMillimetre, 100) << i;
}
