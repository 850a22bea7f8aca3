// Colours, fills and outlines: what macros set, read back, and see refused.
#include "base/Files.h"
#include "src/automation/MacroAnswer.h"

using AutomationLooks = MacroTest;

// A colour taken from a fill stays tied to it: after the fill's green is set to 10, c reads 10 as
// well. Assigning d to the fill copies it, so d still reads 0.
TEST_F(AutomationLooks, ColoursHaveTheirOwnPartsAndBecomeOthers) {
  // Under On Error Resume Next a failing statement is dropped whole. Reading Gray from an RGB
  // colour fails, so neither the value nor the "/" in front of it reaches Answer, and the expected
  // text goes from "10 0" straight to "True". The refused red of 300 leaves the 255 that was
  // there.
  EXPECT_EQ(answerOf(R"(Dim c As Color, d As Color, s As Shape
Set c = CreateCMYKColor(0, 100, 100, 0): Answer = c.Type & " " & c.CMYKMagenta
c.ConvertToRGB: Answer = Answer & " " & (c.RGBRed > c.RGBGreen) & c.Type
Set d = CreateRGBColor(255, 0, 0): c.CopyAssign d: Answer = Answer & c.IsSameColor(d)
c.BlendWithColor CreateRGBColor(0, 0, 255), 50: Answer = Answer & c.IsSameColor(d)
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): s.Fill.UniformColor = d
Set c = s.Fill.UniformColor: s.Fill.UniformColor.RGBGreen = 10
Answer = Answer & "/" & c.RGBGreen & " " & d.RGBGreen
On Error Resume Next
Answer = Answer & "/" & c.Gray: Answer = Answer & (Err.Number <> 0): Err.Clear
c.RGBRed = 300: Answer = Answer & (Err.Number <> 0) & c.RGBRed)"),
            "2 100 True5TrueFalse/10 0TrueTrue255");
}

// Each is set by one macro, kept in a file, and read by another.
TEST_F(AutomationLooks, EveryKindOfFillAndOutlineIsReadBackFromAFile) {
  const auto file = TemporaryFile::create(".plx");
  // The path is taken through file below, so the test has to stop here if no file could be made.
  ASSERT_TRUE(file);
  // The path is pasted into the macro's source, so it carries its own quotes to become a Basic
  // string literal. Backslashes need no doubling there.
  const std::string path = "\"" + file->path().string() + "\"";
  // Seven rectangles, s0 to s6, stand side by side, and s0 to s5 each get another kind of fill,
  // while s6 stays unfilled. The document is left open, because the next macro goes on with the
  // same active layer and finds the shapes by these names.
  EXPECT_EQ(answerOf(R"(Dim f As FountainFill, d As Document, i
Set d = CreateDocument: d.Unit = kvtMillimeter
For i = 0 To 6: ActiveLayer.CreateRectangle(i * 20, 20, i * 20 + 20, 0).Name = "s" & i: Next
With ActiveLayer.Shapes
.Item("s0").Fill.ApplyUniformFill CreateCMYKColor(10, 20, 30, 40)
Set f = .Item("s1").Fill.ApplyFountainFill(CreateRGBColor(255, 0, 0), CreateRGBColor(0, 0, 255), _
  kvtConicalFountainFill, 30, 20, 9, 40, 0, 12.9, -7)
f.Colors.Add CreateRGBColor(0, 255, 0), 50
.Item("s2").Fill.ApplyPatternFill kvtTwoColorPattern, "", 2, CreateRGBColor(1, 2, 3), , True
.Item("s2").Fill.Pattern.RotationAngle = 30: .Item("s2").Fill.Pattern.TileWidth = 5
.Item("s3").Fill.ApplyTextureFill("Water").Properties("Density").Value = 77
.Item("s4").Fill.ApplyPostScriptFill(2).SetProperties 11, 12, 13, 14, 15
End With)"),
            "");
  // Hatch and outline are set here, then the document is saved, closed and opened again. Without
  // the closing, the last macro would read the objects still in memory and prove nothing about the
  // file. Patterns(2) is the one AddPattern has just made; the custom hatch itself is Patterns(1).
  EXPECT_EQ(answerOf(R"(Dim h As HatchFill, o As Outline
With ActiveLayer.Shapes
Set h = .Item("s5").Fill.ApplyCustomHatchFill(30, 4, 1, PenWidth:=0.5, Scale:=2, RotationAngle:=10)
h.AddPattern 120, 6: h.Patterns(2).Outline.Color = CreateRGBColor(9, 8, 7)
Set o = .Item("s6").Outline
o.SetProperties 1.5, OutlineStyles(3), CreateRGBColor(4, 5, 6), ArrowHeads(2), , True, , 1, 2
o.NibStretch = 40: o.NibAngle = 25
End With
ActiveDocument.SaveAs )" +
                     path + R"(
ActiveDocument.Close
OpenDocument )" + path),
            "");
  // All runs from the newest shape to the oldest: the types begin with 0 for the unfilled s6 and
  // end with 1 for the uniform s0, followed at once by its black of 40. The centre offset given as
  // 12.9 comes back as 12, cut and not rounded. "3420True1240 25" is style 3, red 4, start arrow
  // 2, no end arrow (0), behind the fill, caps 1, join 2, nib stretch 40 and nib angle 25.
  EXPECT_EQ(answerOf(R"(Dim f As FountainFill, s As Shape
With ActiveLayer.Shapes
For Each s In .All: Answer = Answer & s.Fill.Type & " ": Next
Answer = Answer & .Item("s0").Fill.UniformColor.CMYKBlack
Set f = .Item("s1").Fill.Fountain
Answer = Answer & "/" & f.Type & " " & f.Angle & " " & f.Steps & " " & f.MidPoint & " " & _
  f.CenterOffsetX & " " & f.CenterOffsetY & " " & f.Colors.Count & f.Colors(1).Color.RGBGreen & _
  f.EndColor.RGBBlue
With .Item("s2").Fill.Pattern
Answer = Answer & "/" & .ForegroundColor.RGBBlue & .TransformWithShape & .RotationAngle & " " & _
  .TileWidth & .Canvas.Width
End With
Answer = Answer & "/" & .Item("s3").Fill.Texture.TextureName & .Item("s3").Fill.Texture.Properties(2)
Answer = Answer & "/" & .Item("s4").Fill.PostScript.Index & .Item("s4").Fill.PostScript.Properties(5)
With .Item("s5").Fill.Hatch
Answer = Answer & "/" & .Patterns.Count & " " & .Patterns(1).Angle & " " & .Patterns(1).Spacing & _
  " " & .Patterns(1).Outline.Width & " " & .Scale & " " & .RotationAngle & " " & _
  .Patterns(2).Outline.Color.RGBRed
End With
With .Item("s6").Outline
Answer = Answer & "/" & .Width & " " & .Style.Index & .Color.RGBRed & .StartArrow.Index & _
  .EndArrow.Index & .BehindFill & .LineCaps & .LineJoin & .NibStretch & " " & .NibAngle
End With
End With)"),
            "0 10 3 8 9 2 1 40/3 30 20 40 12 -7 1255255/3True30 58/Water77/215/2 30 4 0.5 2 10 9/"
            "1.5 3420True1240 25");
}

// Naming just the colour for a range leaves the widths 1 and 2 alone, hence "127". GetCopy gives a
// loose outline: widening it to 5 does not reach the shape until CopyAssign hands it back.
TEST_F(AutomationLooks, ChangesTouchOnlyWhatWasAsked) {
  // "11121" is read in two goes. After a width of 0, setting caps and colour leaves an outline of
  // type 1 with caps 1; then come type 1 again, two dashes, and a second gap of 1 that nobody set.
  // A dash of 9 is taken but 61 is refused, as are 1000 steps and deleting colour 0 of a fountain.
  // Asking a fountain fill for its hatch raises the error whose text is expected.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, o As Outline
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
a.Outline.Width = 1: b.Outline.Width = 2: a.Outline.Color = CreateRGBColor(1, 1, 1)
Set r = ActivePage.Shapes.All: r.SetOutlineProperties Color:=CreateRGBColor(7, 7, 7)
Answer = a.Outline.Width & b.Outline.Width & b.Outline.Color.RGBRed
b.Outline.Width = 0: b.Outline.LineCaps = 1: b.Outline.Color.RGBRed = 9
Answer = Answer & "/" & b.Outline.Type & b.Outline.LineCaps
b.Outline.Style.DashCount = 2: b.Outline.Style.DashLength(1) = 9
Answer = Answer & b.Outline.Type & b.Outline.Style.DashCount & b.Outline.Style.GapLength(2)
Set o = a.Outline.GetCopy: o.Width = 5: Answer = Answer & "/" & a.Outline.Width & a.Outline.IsSame(o)
a.Outline.CopyAssign o: Answer = Answer & a.Outline.Width
r.ApplyFountainFill CreateRGBColor(1, 0, 0): Answer = Answer & "/" & b.Fill.Fountain.StartColor.RGBRed
On Error Resume Next
a.Fill.Fountain.Steps = 1000: Answer = Answer & "/" & (Err.Number <> 0): Err.Clear
a.Fill.Fountain.Colors(0).Delete: Answer = Answer & (Err.Number <> 0): Err.Clear
Answer = Answer & a.Fill.Hatch.Scale: Answer = Answer & Err.Description: Err.Clear
a.Outline.Style.DashLength(1) = 61: Answer = Answer & (Err.Number <> 0))"),
            "127/11121/1False5/1/TrueTrueThe fill is of another kind.True");
}

// The two ways differ for a shape without a line. A width set through the selection skips the
// text, which still answers "00", while SetOutlineProperties on the range gives it a line of 0.5.
// Neither touches the dash style: a keeps style 3 and b keeps 0.
TEST_F(AutomationLooks, ARangeGivesAllShapesAWidthAndTheSelectionOnlyItsLines) {
  EXPECT_EQ(answerOf(R"(Dim t As Shape, a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
a.Outline.SetProperties 1, OutlineStyles(3): b.Outline.Width = 2
Set t = ActiveLayer.CreateArtisticText(0, 50, "M8"): t.Outline.Width = 0
ActivePage.Shapes.All.CreateSelection: ActiveSelection.Outline.Width = 0.7
Answer = t.Outline.Type & t.Outline.Width & " " & a.Outline.Width & " " & b.Outline.Width
ActivePage.Shapes.All.SetOutlineProperties 0.5
Answer = Answer & "/" & t.Outline.Type & " " & t.Outline.Width & "/" & a.Outline.Style.Index & " " & _
  a.Outline.Width & "/" & b.Outline.Style.Index & " " & b.Outline.Width)"),
            "00 0.7 0.7/1 0.5/3 0.5/0 0.5");
}

// The blend, shadow, contour and group are there so that the page holds more than plain shapes
// while the loop changes them. The changes are chosen so that a second visit would show: a width
// would be 4 instead of 2, the transparency 50 instead of 30, and an inverted 200 would be back at
// 200 instead of 55 (255 - 200). The rectangle d lies inside a group, and its own width stays 1.
TEST_F(AutomationLooks, AMacroThatGoesThroughAllShapesChangesEachOnce) {
  EXPECT_EQ(answerOf(R"(Dim s, a, b, c, d, r As New ShapeRange
Set a = ActiveLayer.CreateRectangle2(0, 0, 20, 20): Set b = ActiveLayer.CreateEllipse2(60, 0, 5)
Set c = ActiveLayer.CreateEllipse2(90, 0, 5): Set d = ActiveLayer.CreateRectangle2(0, 40, 20, 20)
For Each s In Array(a, b, c, d): s.Outline.Width = 1: s.Fill.UniformColor = CreateRGBColor(200, 0, 0): Next
c.Fill.UniformColor = CreateRGBColor(0, 0, 200): b.CreateBlend c, 3
a.CreateDropShadow: a.CreateContour kvtContourOutside, 2, 1: a.Transparency.ApplyUniformTransparency 10
r.Add d: r.Add d.Duplicate(5, 5): r.Group
For Each s In ActivePage.Shapes
s.Outline.Width = s.Outline.Width * 2: s.Fill.UniformColor = s.Fill.UniformColor: s.ApplyEffectInvert
If s.Transparency.Type <> 0 Then s.Transparency.Uniform = s.Transparency.Uniform + 20
Next
Check a.Transparency.Uniform, 30
Check a.Outline.Width & b.Outline.Width & c.Outline.Width & d.Outline.Width, 2221
Check a.Fill.UniformColor.RGBRed & "/" & b.Fill.UniformColor.RGBRed & "/" & c.Fill.UniformColor.RGBBlue, "55/55/55")"),
            "");
}

// A fountain reached through a selection changes the named property in each fountain and leaves
// the rest: the added colours keep their greens 3 and 4, and the angles stay 20 and 30. The black
// rectangle is selected too but keeps its uniform fill, type 1. An edge pad of 5 is taken, 99
// refused.
TEST_F(AutomationLooks, WhatIsDoneToSeveralShapesFindsEachOnesOwn) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, s As Shape
Set c = ActiveLayer.CreateRectangle(40, 10, 50, 0): c.Fill.UniformColor = CreateRGBColor(0, 0, 0)
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
a.Fill.ApplyFountainFill CreateRGBColor(1, 0, 0), Angle:=20
b.Fill.ApplyFountainFill CreateRGBColor(2, 0, 0), Angle:=30
a.Fill.Fountain.Colors.Add CreateRGBColor(0, 3, 0), 40: b.Fill.Fountain.Colors.Add CreateRGBColor(0, 4, 0), 40
ActivePage.Shapes.All.CreateSelection: Set s = ActiveSelection
With s.Fill.Fountain
.Colors(1).Position = 60: .StartColor.ConvertToCMYK: .StartColor.ConvertToRGB: .EdgePad = 5
End With
Answer = a.Fill.Fountain.Colors(1).Color.RGBGreen & b.Fill.Fountain.Colors(1).Color.RGBGreen & c.Fill.Type
Answer = Answer & " " & Round(a.Fill.Fountain.Angle) & Round(b.Fill.Fountain.Angle) & b.Fill.Fountain.EdgePad
On Error Resume Next
s.Fill.Fountain.EdgePad = 99: Answer = Answer & "/" & (Err.Number <> 0): Err.Clear)"),
            "341 20305/True");
}

// Reading the fill of a text with mixed letters gives that of the first ones, here blue 255.
// Writing one part of the colour changes that part in all letters, so "one" stays blue and "two"
// keeps its green 70 while both get red 50. This is a single step for Undo.
TEST_F(AutomationLooks, LettersOfATextKeepWhatIsNotNamedOfIt) {
  // The outline follows the same rule: a new width of 2 reaches the letters that have a line and
  // keeps them red, but gives none to "two". An outline width set on a symbol is refused.
  EXPECT_EQ(answerOf(R"(Dim t As Shape
Set t = ActiveLayer.CreateArtisticText(0, 0, "one two")
t.Fill.ApplyUniformFill CreateRGBColor(9, 9, 9)
t.Text.Range(0, 3).Fill.ApplyUniformFill CreateRGBColor(0, 0, 255)
t.Text.Range(3, 7).Fill.ApplyUniformFill CreateRGBColor(0, 70, 0)
Check t.Fill.UniformColor.RGBBlue, 255
t.Fill.UniformColor.RGBRed = 50
Check t.Text.Range(0, 3).Fill.UniformColor.RGBBlue, 255
Check t.Text.Range(4, 7).Fill.UniformColor.RGBGreen, 70
Check t.Text.Range(4, 7).Fill.UniformColor.RGBRed, 50
ActiveDocument.Undo
Check t.Text.Range(0, 3).Fill.UniformColor.RGBRed, 0
Check t.Text.Range(4, 7).Fill.UniformColor.RGBRed, 0
t.Outline.Width = 1: t.Outline.Type = 0
t.Text.Range(0, 3).Outline.SetProperties 1, Color:=CreateRGBColor(255, 0, 0)
Check t.Outline.Width, 1
t.Outline.Width = 2
Check t.Text.Range(0, 3).Outline.Width, 2
Check t.Text.Range(0, 3).Outline.Color.RGBRed, 255
Check t.Text.Range(4, 7).Outline.Type, 0
Set t = ActiveLayer.CreateRectangle(0, 10, 10, 0).ConvertToSymbol("plate")
On Error Resume Next: t.Outline.Width = 3: Answer = Err.Number <> 0)"),
            "True");
}

// A colour taken from a palette follows its entry, not its place: c was second, becomes third
// after the insertion, and still reads 99. Once the entry is removed, c lives on by itself, so
// setting its red to 1 leaves the palette's second colour at 255.
TEST_F(AutomationLooks, PalettesChangeWithTheColoursTakenFromThem) {
  // The colon in "My:Reds" becomes an underscore in the file name. Save comes before the last
  // RemoveColor, and Close does not write the change, so the file opened again still has 2
  // colours. After Close the palette object answers with an error. A fixed palette refuses
  // removal, and a name in use cannot be created twice.
  EXPECT_EQ(answerOf(R"(Dim p As Palette, c As Color, q As Palette
Set p = Palettes.Create("My:Reds"): p.AddColor CreateRGBColor(255, 0, 0): p.AddColor CreateRGBColor(9, 9, 9)
Set c = p.Color(2): c.RGBRed = 99: p.InsertColor 1, CreateRGBColor(1, 2, 3)
Answer = p.ColorCount & " " & p.Colors(3).RGBRed & c.RGBRed & p.FindColor(CreateRGBColor(255, 0, 0))
p.RemoveColor 3: Answer = Answer & "/" & c.RGBRed & p.ColorCount: c.RGBRed = 1: p.Save
Answer = Answer & p.Color(2).RGBRed & (Palettes("My:Reds") Is p) & Right(p.FileName, 12)
Set q = Palettes.OpenFixed(13): Answer = Answer & "/" & q.Editable & (q.ColorCount > 0)
On Error Resume Next: q.RemoveColor 1: Answer = Answer & (Err.Number <> 0): Err.Clear
Palettes.Create "My:Reds": Answer = Answer & (Err.Number <> 0): Err.Clear
Dim File: File = p.FileName: p.RemoveColor 1
p.Close: Answer = Answer & p.Name: Answer = Answer & (Err.Number <> 0): Err.Clear
Answer = Answer & Palettes.Open(File).ColorCount)"),
            "3 99992/992255True/My_Reds.npl/0TrueTrueTrueTrue2");
}

// Unlike a colour removed from a palette, one taken from a fill ends with its shape. The leading 4
// is the line of the macro that failed, here ConvertToCMYK.
TEST_F(AutomationLooks, ColoursAreGoneWithWhatHasThem) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, c As Color
Set s = ActiveLayer.CreateRectangle(0, 9, 9, 0): s.Fill.UniformColor = CreateRGBColor(1, 2, 3)
Set c = s.Fill.UniformColor: s.Delete
c.ConvertToCMYK)"),
            "4: What this object stands for is gone.");
}

// Saving p over the file of q has to refresh the q that is already open: it then has the one
// colour, and opening "Blues" returns that same object without raising the count.
TEST_F(AutomationLooks, PalettesAreOpenedByNameAndTakeWhatIsWrittenOverThem) {
  EXPECT_EQ(answerOf(R"(Dim p As Palette, q As Palette, n As Long
Set p = Palettes.Create("Reds"): Set q = Palettes.Create("Blues"): n = Palettes.Count
p.AddColor CreateRGBColor(255, 0, 0): p.SaveAs q.FileName, "Blues"
Check q.ColorCount, 1
Check Palettes.Open("Blues") Is q, True: Check Palettes.Count, n
Check p.Color(1).Type = kvtRGBColor, True)"),
            "");
}

// A screen belongs to the fill, not to its colour, so the frequency 85 and the overprint outlast a
// new uniform colour. An unknown screen name answers False and raises nothing. Progress reads -1
// while nothing runs, and two steps of 60 stop at 100 instead of reaching 120. A step after
// EndProgress is an error.
TEST_F(AutomationLooks, ScreensOfPrintersAndTheProgressOfMacros) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape
Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0): s.Fill.UniformColor = CreateRGBColor(1, 2, 3)
With s.Fill.PSScreen
Answer = .Name & .SelectScreen("line") & .Index & .SelectScreen("none") & .SetProperties(1, 30, 85)
Answer = Answer & s.Fill.PSScreen.Name & .Angle & .Frequency
End With
s.OverprintFill = True: s.Fill.UniformColor = CreateRGBColor(1, 2, 3): Answer = Answer & s.OverprintFill & s.Fill.PSScreen.Frequency & " "
s.Outline.PSScreen.Frequency = 90: Answer = Answer & s.Outline.PSScreen.Frequency & s.Fill.UniformColor.RGBBlue
With AppStatus
Answer = Answer & "/" & .Progress: .BeginProgress "Drawing", True: .StepProgress 60: .StepProgress 60
Answer = Answer & AppStatus.Progress & .Aborted: .EndProgress
On Error Resume Next: .StepProgress 1: Answer = Answer & (Err.Number <> 0) & .Progress
End With)"),
            "DefaultTrue2FalseTrueDot3085True85 903/-1100FalseTrue-1");
}

// Adding "Ours" twice raises the count by one, since the second takes the place of the first.
// "Steel" in "Technical" is refused.
TEST_F(AutomationLooks, HatchesAreAddedToEveryLibraryButTakeNoOnesPlace) {
  EXPECT_EQ(answerOf(R"(Dim h As HatchFill, l As HatchLibrary, n
Set h = ActiveLayer.CreateRectangle(0, 10, 10, 0).Fill.ApplyCustomHatchFill(30, 4, 1)
For Each l In ActiveDocument.HatchLibraries
  n = l.HatchFills.Count: h.AddToLibrary l.Name, "Ours": h.AddToLibrary l.Name, "Ours"
  Check l.HatchFills.Count, n + 1
  Check l.HatchFills("Ours").Hatch.LibraryName, l.Name
Next
On Error Resume Next: h.AddToLibrary "Technical", "Steel": Check Err.Number <> 0, True)"),
            "");
}

// Old names are accepted for the texture and for its properties, but what is read back is the
// present name: "1st color" finds "First colour".
TEST_F(AutomationLooks, TexturesGoByTheirOldNamesToo) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape: Set s = ActiveLayer.CreateRectangle(0, 10, 10, 0)
With s.Fill.ApplyTextureFill("water 2 colors", "Styles")
Answer = .TextureName & .LibraryName & .Properties("1st color").Name
End With)"),
            "WaterStylesFirst colour");
}

// DrapeFill and the pattern's TransformWithShape are the same setting seen from two sides. Set on
// a selection, it passes over the uniform fill of b, which stays undraped and keeps its blue of 3.
TEST_F(AutomationLooks, DrapedTilesFollowTheirShapes) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Fill.ApplyPatternFill CanvasIndex:=1
Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0): b.Fill.UniformColor = CreateRGBColor(1, 2, 3)
ActiveDocument.CreateSelection a, b: ActiveSelection.DrapeFill = True
Check a.Fill.Pattern.TransformWithShape & b.DrapeFill & b.Fill.UniformColor.RGBBlue, "TrueFalse3"
a.DrapeFill = False: Check a.DrapeFill, False)"),
            "");
}

// A name stays with its palette entry when the colour changes, and asking twice for the same entry
// gives the same object. After Close, c keeps its red of 5 and its name. FixedAssign with 99 and 1
// leaves it as it was, without an error. The values from GetScriptValues are enough to rebuild the
// colour.
TEST_F(AutomationLooks, ColoursOfPalettesKeepTheirNames) {
  EXPECT_EQ(answerOf(R"(Dim p As Palette, c As Color, i
Set p = Palettes.Create("My:Names"): Set c = CreateRGBColor(1, 2, 3): c.SetName "Housing": p.AddColor c
p.Color(1).RGBRed = 5: Answer = p.FindColorByName("Housing") & (p.Color(1) Is p.Color(1))
Set c = p.Color(1): c.SetName "Cover": Answer = Answer & p.FindColorByName("Cover") & (c.Parent Is p)
p.Close: Answer = Answer & "/" & c.RGBRed & c.Name
c.FixedAssign 99, 1: Answer = Answer & c.RGBRed
Dim m, l, a, b, d, e, f, g: c.GetScriptValues m, l, a, b, d, e, f, g
Set c = CreateColor(""): c.ScriptAssign m, l, a, b, d, e, f, g: Answer = Answer & c.RGBRed & c.RGBBlue)"),
            "1True1True/5Cover553");
}

// The second shape is turned, so that the same angle is another one inside it. What lies in front
// can have none.
TEST_F(AutomationLooks, FountainsRunAlikeInShapesThatAreTurned) {
  // Angles are given and read as seen on the page, so the copy in the turned b reads 20 again.
  // Round takes off what turning there and back leaves over. The bitmap is the newest shape and so
  // comes first in All; passing over it must not keep the two rectangles behind it from getting
  // their 50.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, f As Fill
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
b.Rotate 30: a.Fill.ApplyFountainFill Angle:=20: b.Fill.CopyAssign a.Fill
Answer = Round(b.Fill.Fountain.Angle) & " " & Round(b.Fill.GetCopy.Fountain.Angle)
ActiveLayer.CreateRectangle(40, 10, 50, 0).ConvertToBitmap 24
ActivePage.Shapes.All.ApplyFountainFill Angle:=50
Answer = Answer & "/" & Round(a.Fill.Fountain.Angle) & " " & Round(b.Fill.Fountain.Angle))"),
            "20 20/50 50");
}

// These answer something, and so see to each shape themselves.
TEST_F(AutomationLooks, ChangesOfSeveralShapesLeaveEachItsOwn) {
  // The shape c is the measure for b: turned by the same 30 but filled alone, it shows what angle
  // b's pattern must have when filled through the selection. The added hatch line leaves b's own
  // spacing of 6, and the new start colour leaves its end colour of 4. Transparency angles are
  // read as on the page as well, 45 and then 20.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, s As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
Set c = ActiveLayer.CreateRectangle(40, 10, 50, 0): b.Rotate 30: c.Rotate 30
a.Fill.ApplyCustomHatchFill 20, 3: b.Fill.ApplyCustomHatchFill 70, 6
ActiveDocument.CreateSelection a, b: Set s = ActiveSelection
s.Fill.Hatch.AddPattern 10, 2
Check b.Fill.Hatch.Patterns.Count, 2
Check b.Fill.Hatch.Patterns(1).Spacing, 6
s.Fill.ApplyPatternFill CanvasIndex:=1, TransformWithShape:=True
c.Fill.ApplyPatternFill CanvasIndex:=1, TransformWithShape:=True
Check b.Fill.Pattern.RotationAngle, c.Fill.Pattern.RotationAngle
a.Fill.ApplyFountainFill CreateRGBColor(1, 1, 1), CreateRGBColor(2, 2, 2)
b.Fill.ApplyFountainFill CreateRGBColor(3, 3, 3), CreateRGBColor(4, 4, 4)
s.Fill.Fountain.StartColor.AssignFromText CreateRGBColor(9, 9, 9).ColorText
Check b.Fill.Fountain.StartColor.RGBRed, 9
Check b.Fill.Fountain.EndColor.RGBRed, 4
s.Transparency.ApplyFountainTransparency 10, 90, kvtLinearFountainFill, 45
Check b.Transparency.Fountain.Angle, 45
s.Transparency.Fountain.Angle = 20
Check b.Transparency.Fountain.Angle, 20)"),
            "");
}

// A copied fountain takes its arrow along relative to the shape. The second rectangle lies 40
// further right, so a start at 8 becomes 48, and both fills still count as the same. Moving one
// end to 45 makes them differ.
TEST_F(AutomationLooks, AFountainLaidByHandIsHandedOverWithItsArrow) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, f As Fill
Set a = ActiveLayer.CreateRectangle(0, 10, 20, 0): Set b = ActiveLayer.CreateRectangle(40, 10, 60, 0)
a.Rotate 30: b.Rotate 30: a.Fill.ApplyFountainFill
a.Fill.Fountain.StartX = 8: a.Fill.Fountain.EndX = 12: a.Fill.Fountain.EndY = 6
Set f = a.Fill.GetCopy: Answer = a.Fill.IsSame(f): a.Fill.CopyAssign f: b.Fill.CopyAssign f
Answer = Answer & Round(a.Fill.Fountain.StartX, 2) & " " & Round(a.Fill.Fountain.EndY, 2) & " " & _
  Round(b.Fill.Fountain.StartX, 2) & a.Fill.IsSame(b.Fill)
b.Fill.Fountain.StartX = 45: Answer = Answer & a.Fill.IsSame(b.Fill))"),
            "True8 6 48TrueFalse");
}

// A range skips locked shapes silently as long as one can be changed: a stays at "00" while b gets
// both changes. With b locked too, nothing is left to change, and both calls raise an error.
TEST_F(AutomationLooks, ARangePassesOverLockedShapes) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(20, 10, 30, 0)
a.Outline.Width = 0: a.Locked = True: b.Rotate 30: Set r = ActivePage.Shapes.All
r.ApplyFountainFill Angle:=50: r.SetOutlineProperties 0.7
Answer = a.Fill.Type & a.Outline.Type & "/" & Round(b.Fill.Fountain.Angle) & " " & b.Outline.Width
b.Locked = True: On Error Resume Next
r.ApplyFountainFill: Answer = Answer & "/" & (Err.Number <> 0): Err.Clear
r.SetOutlineProperties 1: Answer = Answer & (Err.Number <> 0))"),
            "00/50 0.7/TrueTrue");
}

TEST_F(AutomationLooks, PensAndPatternsAreThoseThatAreSeen) {
  // A width is given as it is seen now, not as before earlier stretching: 6 halved is 3, whereas
  // counting the former threefold stretch again would give 9. A canvas taken from a pattern writes
  // through to it, so a newly fetched one shows the changed pixel. The "0.40" is the width 0.4 of
  // the first letter and the type 0 of the second, which gets no line.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, c As PatternCanvas, t As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Outline.Width = 1: a.Outline.ScaleWithShape = True
a.Stretch 3, 3: Answer = Round(a.Outline.Width, 3): a.Outline.Width = 6
a.Stretch 0.5, 0.5: Answer = Answer & " " & Round(a.Outline.Width, 3)
a.Fill.ApplyPatternFill kvtTwoColorPattern, "", 1: Set c = a.Fill.Pattern.Canvas
c.Pixel(0, 0) = Not c.Pixel(0, 0): Answer = Answer & "/" & (a.Fill.Pattern.Canvas.Pixel(0, 0) = c.Pixel(0, 0))
Answer = Answer & (a.Fill.Pattern.Canvas.Width = c.Width)
Set t = ActiveLayer.CreateArtisticText(0, 50, "Pen"): t.Text.Range(0, 1).Outline.Width = 0.4
Answer = Answer & "/" & t.Text.Range(0, 1).Outline.Width & t.Text.Range(1, 2).Outline.Type)"),
            "3 3/TrueTrue/0.40");
}
