// Connectors and dimensions that macros make, and what pages find.
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/Within.h"
#include "document/operations/Projection.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "module/app/WVGApp.h"
#include "module/frame/CMainFrame.h"
#include "module/technical/PlaneTransforms.h"
#include "module/technical/Profiles.h"
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"
#include "src/states/Hand.h"
#include "tools/dimension/Dimension.h"

using AutomationLinks = MacroTest;

// Negative snap points run clockwise round the box from -1 at the upper left to -8 at the left,
// with -9 in the middle. Positive ones count the points of the shape itself, here four corners and
// the centre, so 6 has to fail.
TEST_F(AutomationLinks, ConnectorsAndDimensionsFollowTheirShapes) {
  // The connector runs from the right side of a at 10 to the left side of b at 30, so it is 20
  // wide, and 40 after b has moved by 20. The dimension spans both boxes, from 0 to 40 and then to
  // 60. A connector without a second end and a dimension from a point to itself must raise errors.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, d As Shape, p As SnapPoint
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(30, 10, 40, 0)
Check a.SnapPoints.Count, 5
Check a.SnapPoints(5).PositionX, 5
Check a.SnapPoints(-3).PositionX, 10
Check a.SnapPoints(-9).PositionY, 5
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
Check c.Type, kvtConnectorShape
Check c.SizeWidth, 20
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), b.SnapPoints(-3), TextX:=20, _
  TextY:=20, Precision:=0, ShowUnits:=False, Prefix:="L ", OutlineWidth:=0.5, TextSize:=20, _
  TextColor:=CreateRGBColor(255, 0, 0))
Check d.Type, kvtDimensionShape
Check Round(d.SizeWidth), 40
Check d.Outline.Width, 0.5
b.Move 20: Check c.SizeWidth, 40
Check Round(d.SizeWidth), 60
Set p = CreateSnapPoint(0, 0)
Set d = ActiveLayer.CreateAngularDimension(p, CreateSnapPoint(10, 0), CreateSnapPoint(0, 10), 9, 9)
Check d.Type, kvtDimensionShape
On Error Resume Next
ActiveLayer.CreateConnector p, Nothing: Check Err.Number <> 0, True
Err.Clear: ActiveLayer.CreateLinearDimension 1, p, p: Check Err.Number <> 0, True
Err.Clear: Set p = a.SnapPoints(6): Check Err.Number <> 0, True)"),
            "");
  // Five shapes are there by now. One undo takes back the angular dimension alone, which also
  // shows that the calls that failed have left no step of their own to undo.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(answerOf("Answer = ActiveLayer.Shapes.Count"), "4");
}

TEST_F(AutomationLinks, AConnectorStandsInLineByItsFreeEnd) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(80, 90, 90, 70)
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), CreateSnapPoint(40, 40))
c.AlignToShape kvtAlignLeft + kvtAlignTop, b
Check c.PositionX, 10: Check c.SizeWidth, 70: Check c.SizeHeight, 85)"),
            "");
}

// The measuring line stands beside the right edge. When the part grows from 60 to 90 that edge
// goes 30 to the right, and the line must go just as far instead of growing away from it or being
// run over.
TEST_F(AutomationLinks, DimensionsStayAsFarBesideAPartThatIsResized) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Shape
Set a = ActiveLayer.CreateRectangle(0, 40, 60, 0)
Set d = ActiveLayer.CreateLinearDimension(1, a.SnapPoints(-3), a.SnapPoints(-5), TextX:=70)
Dim right As Double: right = d.PositionX + d.SizeWidth
a.SetSize 90, 30: Check d.PositionX + d.SizeWidth, right + 30)"),
            "");
}

/// As long as it is one, they follow their originals.
TEST_F(AutomationLinks, TheDimensionsOfAFormerCloneMeasureWhatLiesThere) {
  // Four ways to end the link between clone and original: ungrouping either of them, the same with
  // a clone that was turned before, and deleting the original. Where b still exists it is moved by
  // 10, which the former clone must not notice, or its figure would say 80.
  for (const char* const end : {"g.Ungroup: b.Move 10", "c.Ungroup: b.Move 10",
                                "c.Rotate 30: g.Ungroup: b.Move 10", "c.Rotate 90: g.Delete"}) {
    // Shapes count from the top, so the dimension is 1, the connector 2 and the copy of b 3. The
    // figure first stays 70. Moving the copy of b must then change both lines, so they have to be
    // tied to the parts beside them and no longer to the originals.
    EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, d As Shape, g As Shape, c As Shape
Dim r As ShapeRange, own As Shape, line As Shape, size As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): Set b = ActiveLayer.CreateRectangle(50, 20, 70, 0)
Set r = CreateShapeRange: r.Add a: r.Add b
r.Add ActiveLayer.CreateConnector(a.SnapPoints(-1), b.SnapPoints(-3))
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), b.SnapPoints(-3), TextX:=20, TextY:=60, _
  Precision:=0, ShowUnits:=False)
Set g = r.Group: Set c = g.Clone(0, 100)
Set size = c.Shapes(1): Set line = c.Shapes(2): Set own = c.Shapes(3)
)" + std::string(end) + R"(
Check size.Dimension.TextShape.Text.Story.Text, "70"
Dim width As Double: width = line.SizeWidth: own.Move 100, 100
Check size.Dimension.TextShape.Text.Story.Text <> "70", True
Check line.SizeWidth > width + 50, True)"),
              "")
        << end;
  }
}

// Moving the left part by -10, 5 stretches the cloned line from 30 to 40 and makes it 5 high. As
// that part now has a place of its own, moving a by 9 leaves the height at 5. Restoring the links
// drops the own place, and the line gets the 30 by 9 of its original.
TEST_F(AutomationLinks, AConnectorInACloneGoesWithWhatIsMovedThere) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, c As Shape, line As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): Set b = ActiveLayer.CreateRectangle(50, 20, 70, 0)
Set r = CreateShapeRange: r.Add a: r.Add b
r.Add ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
Set c = r.Group.Clone(0, 100): Set line = c.Shapes(1)
c.Shapes(3).Move -10, 5: Check line.SizeWidth, 40: Check line.SizeHeight, 5
a.Move 0, 9: Check line.SizeHeight, 5
ActiveDocument.CreateSelection c: ActiveSelectionRange.RestoreCloneLinks 31
Check c.Shapes.Count, 3: Check c.Shapes(1).SizeWidth, 30: Check c.Shapes(1).SizeHeight, 9)"),
            "");
}

// Two dimensions cover both directions of change: the outer one spans 0 to 70, the inner one 20 to
// 50.
TEST_F(AutomationLinks, DimensionsInACloneMeasureWhatIsMovedOrReshapedThere) {
  // Variable a holds the group from the middle on. With the right part moved by -10 the inner
  // figure drops from 30 to 20 and the outer from 70 to 60, and restoring brings back 30 and 70.
  // In the second clone a single node is moved by 5, so the outer figure becomes 75: the shape
  // itself is measured there, not just its place.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): Set b = ActiveLayer.CreateRectangle(50, 20, 70, 0)
Set r = CreateShapeRange: r.Add a: r.Add b
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), b.SnapPoints(-3), TextX:=20, TextY:=60, _
  Precision:=0, ShowUnits:=False)
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-3), b.SnapPoints(-1), TextX:=30, TextY:=40, _
  Precision:=0, ShowUnits:=False)
Set a = r.Group: Set c = a.Clone(0, 100): c.Shapes(3).Move -10, 0
Check c.Shapes(1).Dimension.TextShape.Text.Story.Text, "20"
Check c.Shapes(2).Dimension.TextShape.Text.Story.Text, "60"
Set r = CreateShapeRange: r.Add c: r.RestoreCloneLinks 31: Check c.Shapes.Count, 4
Check c.Shapes(1).Dimension.TextShape.Text.Story.Text, "30"
Check c.Shapes(2).Dimension.TextShape.Text.Story.Text, "70"
Set c = a.Clone(0, 200): c.Shapes(3).ConvertToCurves: c.Shapes(3).Curve.Nodes(3).Move 5, 0
Check c.Shapes(2).Dimension.TextShape.Text.Story.Text, "75")"),
            "");
}

// The clones are flipped both ways and turned by 180 degrees. Changing the width of the original
// each time makes the figure be laid anew, and its matrix must still have 1 on the diagonal, which
// means upright and not mirrored.
TEST_F(AutomationLinks, DimensionsCanBeReadInClonesThatAreMirroredOrTurnedRound) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange, s As Shape, c As Shape, i As Long
Dim m11 As Double, m12 As Double, m21 As Double, m22 As Double, x As Double, y As Double
Set a = ActiveLayer.CreateRectangle(0, 20, 50, 0)
ActiveLayer.CreateLinearDimension 0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=30
For Each s In ActivePage.Shapes: r.Add s: Next
Set s = r.Group
For i = 1 To 3
  Set c = s.Clone(100 * i, 0)
  If i = 3 Then c.Rotate 180 Else c.Flip i
  a.SizeWidth = 50 + i
  c.Shapes(1).Dimension.TextShape.GetMatrix m11, m12, m21, m22, x, y
  Check m11, 1: Check m22, 1
Next)"),
            "");
}

// A clone that is moved together with its original must not get the move twice, once of its own
// and once by following.
TEST_F(AutomationLinks, LinesAndFiguresStayInACloneThatIsMovedTogetherWithItsOriginal) {
  // The cloned connector is turned by 3 first, so that it has a transformation of its own to lose.
  // Moving everything by 10 must take it exactly 10 further. Then the clone moves along with the
  // original dimension alone: the clone follows that and adds its own 5, 5, so the distance
  // between the figures grows from 0, 100 to 5, 105.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, size As Shape, r As New ShapeRange, c As Shape
Dim both As New ShapeRange, x As Double, figure As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0): Set b = ActiveLayer.CreateRectangle(60, 40, 90, 20)
r.Add a: r.Add b: r.Add ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
Set size = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=40): r.Add size
Set c = r.Group.Clone(0, 100): c.Shapes(2).Rotate 3: x = c.Shapes(2).PositionX
ActivePage.Shapes.All.Move 10: Check c.Shapes(2).PositionX, x + 10
both.Add c: both.Add size: both.Move 5, 5
Set figure = c.Shapes(1).Dimension.TextShape
Check figure.PositionX, size.Dimension.TextShape.PositionX + 5
Check figure.PositionY, size.Dimension.TextShape.PositionY + 105)"),
            "");
}

// Here the mirror is applied to a symbol made from the clone, so the figure has to be turned back
// inside the instance and not inside the group.
TEST_F(AutomationLinks, DimensionsCanBeReadInAMirroredSymbolOfTheirClone) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 20, 50, 0): r.Add a
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=30)
r.Group.Clone(0, 100).ConvertToSymbol("Pump").Flip 1)"),
            "");
  int figures = 0;
  const document::Version& version = program.document().version();
  // The macro can't reach into the symbol as easily, so the nodes of all pages are walked through,
  // including what the symbol shows.
  forEachOnPages(version, [&](const document::Node& node) {
    if (!isText(node)) return;
    // A negative horizontal scale would mean that the figure reads backwards.
    EXPECT_GT(node.transformation.a, 0);
    ++figures;
  });
  // One figure belongs to the original and one to the symbol. Without this count the loop would
  // also pass if it met no text at all.
  EXPECT_EQ(figures, 2);
}

/// Words are laid anew wherever they go.
TEST_F(AutomationLinks, WordsInACloneStayTurnedAsSomebodyHasTurnedThemThere) {
  // The text is shape 2, as the rectangle was made after it. Its rotation has to outlast the move
  // in between, so that the second turn adds up to 40 and doesn't start again from 0.
  EXPECT_EQ(answerOf(R"(Dim r As New ShapeRange, c As Shape, t As Shape
r.Add ActiveLayer.CreateArtisticText(0, 0, "Start"): r.Add ActiveLayer.CreateRectangle(0, 20, 20, 10)
Set c = r.Group.Clone(0, 100): Set t = c.Shapes(2)
t.Rotate 20: Check t.RotationAngle, 20
t.Move 5: t.Rotate 20: Check t.RotationAngle, 40)"),
            "");
}

/// As in an exploded view.
TEST_F(AutomationLinks, ADimensionInACloneComesApartWithItsOriginal) {
  // BreakApart leaves the rectangle and three pieces of the dimension, 4 in all. The plain clone
  // comes apart likewise, and in the mirrored one the loose figure must still have a positive
  // scale. The widened clone measures its own 40 and not the 30 of the original, so its dimension
  // stays in one piece.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, size As Shape, g As Shape, r As ShapeRange
Dim plain As Shape, mirrored As Shape, widened As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 30, 0)
Set size = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=20)
Set r = CreateShapeRange: r.Add a: r.Add size: Set g = r.Group
Set plain = g.Clone(0, 50): Set mirrored = g.Clone(0, 100): mirrored.Stretch -1, 1
Set widened = g.Clone(0, 150): widened.Shapes(2).SetSize 40, 10
size.BreakApart: Check g.Shapes.Count, 4
Check plain.Shapes.Count, 4: Check plain.Shapes(1).Text.Story.Text, "30"
Check mirrored.Shapes.Count, 4: Check mirrored.Shapes(1).TransformScaleX > 0, True
Check widened.Shapes.Count, 2: Check widened.Shapes(1).Dimension.TextShape.Text.Story.Text, "40")"),
            "");
}

// Fitting to a path and separating again both replace the text in some way, yet the clone must
// still be following when the words change to "fast" and must stand 100 above them.
TEST_F(AutomationLinks, WordsThatLeaveTheirOutlineGoOnInClones) {
  EXPECT_EQ(answerOf(R"(Dim wheel As Shape, words As Shape, r As ShapeRange, c As Shape
Set wheel = ActiveLayer.CreateEllipse2(0, 0, 20): Set words = ActiveLayer.CreateArtisticText(0, 0, "slowly")
Set r = CreateShapeRange: r.Add wheel: r.Add words: Set c = r.Group.Clone(0, 100)
words.Text.FitToPath wheel: words.Separate: words.Text.Story.Text = "fast"
Check c.Shapes(1).Text.Story.Text, "fast": Check c.Shapes(1).PositionY, words.PositionY + 100)"),
            "");
}

// The clone is half as large and turned by 90 degrees, so its width is half the height of the
// original words, both on the outline and after Separate. For the same reason the horizontal
// distance between wheel and words shows up in the clone as a vertical one, halved.
TEST_F(AutomationLinks, WordsInASmallTurnedCloneLieOnTheirOutlineAndBesideItAsTheirOriginalDoes) {
  EXPECT_EQ(answerOf(R"(Dim wheel As Shape, words As Shape, r As New ShapeRange, c As Shape
Set wheel = ActiveLayer.CreateEllipse(0, 40, 60, 0)
Set words = ActiveLayer.CreateParagraphText(70, 40, 110, 0, "slowly"): words.Rotate 20
r.Add wheel: r.Add words: Set c = r.Group.Clone(0, 100): c.Stretch 0.5: c.Rotate 90
words.Text.FitToPath wheel: Check c.Shapes(1).SizeWidth, words.SizeHeight / 2
words.Separate: Check c.Shapes(1).SizeWidth, words.SizeHeight / 2
Check c.Shapes(1).PositionY - c.Shapes(2).PositionY, (words.PositionX - wheel.PositionX) / 2)"),
            "");
}

// The wheel is no member of the group, so the clone has no wheel of its own to run along. Its
// words then take the place of the original words, shifted by the 100 of the clone. They are shape
// 2 because the rectangle was made later.
TEST_F(AutomationLinks, WordsInACloneGoAlongToAnOutlineOutsideTheGroup) {
  EXPECT_EQ(answerOf(R"(Dim wheel As Shape, words As Shape, r As New ShapeRange, c As Shape
Set wheel = ActiveLayer.CreateEllipse(100, 40, 160, 0)
Set words = ActiveLayer.CreateArtisticText(0, 0, "slowly")
r.Add ActiveLayer.CreateRectangle(0, 40, 20, 20): r.Add words: Set c = r.Group.Clone(0, 100)
words.Text.FitToPath wheel: Check c.Shapes(2).PositionX, words.PositionX
Check c.Shapes(2).PositionY, words.PositionY + 100)"),
            "");
}

// Both pictures are inverted together and then the original once more. If the clone kept the first
// result as its own, the two would differ after the second step.
TEST_F(AutomationLinks, AClonedPictureGoesOnFollowingWhenBothGotTheSameEffect) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, both As New ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0).ConvertToBitmap(24): both.Add a
both.Add a.Clone(0, 50): both.ApplyEffectInvert: a.ApplyEffectInvert)"),
            "");
  std::vector<std::uint8_t> colours;
  forEachOnPages(program.document().version(), [&](const document::Node& node) {
    // One byte from the same spot in both pictures is enough to tell an inverted picture from one
    // that isn't.
    if (node.details && node.details->image) colours.push_back(node.details->image->row(9)[30]);
  });
  // The test must stop here if there aren't two pictures, as the next line reads both entries.
  ASSERT_EQ(colours.size(), 2u);
  EXPECT_EQ(colours[0], colours[1]);
}

// Changing a part in a clone can make the clone lay out the dimensions around it for itself.
// Reverting must take those back and not put the followed ones beside them.
TEST_F(AutomationLinks, ARevertedCloneHasEachDimensionOnce) {
  // The part gets another shape, another angle, or another place while the original is rounded, so
  // that the dimensions lose hold of their corners in different ways.
  for (const char* const step :
       {"part.Rectangle.SetRadius 3", "part.Rotate 20", "part.Move 5: a.Rectangle.SetRadius 3"}) {
    // The clone holds the part and two dimensions, one of them tied to numbered corners and one to
    // the box. Three shapes must remain after the links are restored, so a dimension that came
    // twice would be noticed.
    EXPECT_EQ(answerOf(R"(Dim a As Shape, g As Shape, c As Shape, r As ShapeRange, part As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0): Set r = CreateShapeRange: r.Add a
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(1), a.SnapPoints(2), TextY:=30)
r.Add ActiveLayer.CreateLinearDimension(1, a.SnapPoints(-1), a.SnapPoints(-7), TextX:=-10)
Set g = r.Group: Set c = g.Clone(0, 100): Set part = c.Shapes(3)
)" + std::string(step) +
                       R"(
Set r = CreateShapeRange: r.Add c: r.RestoreCloneLinks 31: Check c.Shapes.Count, 3)"),
              "")
        << step;
  }
}

// The same for contours and symbols: whatever the clone had in place of a followed part goes when
// it is reverted.
TEST_F(AutomationLinks, ARevertedCloneHasPartsAndEffectsOnce) {
  // In turn the clone has other settings for its contour, a symbol in place of a part, or no
  // contour at all.
  for (const char* const step :
       {"c.Shapes(\"a\").Effects(1).Contour.Steps = 3", "c.Shapes(\"b\").ConvertToSymbol \"Bolt\"",
        "c.Shapes(\"a\").Effects(1).Clear"}) {
    // The contour is added to the original after cloning, so the clone gets it by following. After
    // reverting, the clone has as many shapes as the original, and its contour the 2 steps of the
    // original instead of 3 or none.
    EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As New ShapeRange, g As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): a.Name = "a"
Set b = ActiveLayer.CreateRectangle(50, 20, 70, 0): b.Name = "b"
r.Add a: r.Add b: Set g = r.Group: Set c = g.Clone(0, 100): a.CreateContour kvtContourOutside, 1, 2
)" + std::string(step) +
                       R"(
Set r = New ShapeRange: r.Add c: r.RestoreCloneLinks 31: Check c.Shapes.Count, g.Shapes.Count
Check c.Shapes("a").Effects(1).Contour.Steps, 2)"),
              "")
        << step;
  }
}

// A group made inside a clone has no counterpart in the original, so nothing that happens there
// may break it up.
TEST_F(AutomationLinks, AGroupThatOnlyACloneHasStaysWholeWhateverIsMadeOfTheOriginal) {
  // The second step groups shapes 1 and 2 of the original, while the clone has grouped 2 and 3.
  // The two groups overlap in one member, and following the new one would pull that out.
  for (const char* const step : {"g.ConvertToSymbol \"Pump\"",
                                 "parts.Add g.Shapes(1): parts.Add g.Shapes(2): parts.Group"}) {
    // From here on c is the group that exists in the clone alone, holding two of the three
    // rectangles. Both must still be in it at the end.
    EXPECT_EQ(answerOf(R"(Dim r As New ShapeRange, own As New ShapeRange, parts As New ShapeRange
Dim g As Shape, c As Shape, i As Long
For i = 1 To 3: r.Add ActiveLayer.CreateRectangle(30 * i, 20, 30 * i + 20, 0): Next
Set g = r.Group: Set c = g.Clone(0, 100): own.Add c.Shapes(2): own.Add c.Shapes(3): Set c = own.Group
)" + std::string(step) +
                       R"(
Check c.Shapes.Count, 2)"),
              "")
        << step;
  }
}

// The clone has three differences: its ellipse is deleted, its right part is moved and its
// connector is drawn to suit. After the deletion that part is shape 2, behind the connector.
// Turning the original into a symbol must neither bring the ellipse back nor drop one of the three
// that are left.
TEST_F(AutomationLinks, WhatACloneHasOfItsOwnStaysWhenItsOriginalBecomesASymbol) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, r As New ShapeRange, g As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0): Set b = ActiveLayer.CreateRectangle(50, 40, 70, 20)
r.Add a: r.Add b: r.Add ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
r.Add ActiveLayer.CreateEllipse(0, 60, 20, 40): Set g = r.Group: Set c = g.Clone(0, 100)
c.Shapes(1).Delete: c.Shapes(2).Move 5, 5: Check c.Shapes.Count, 3
g.ConvertToSymbol "Pump": Check c.Shapes.Count, 3)"),
            "");
}

// The clone gets a shadow first and its original later. The clone has 3 shapes after its own
// shadow and must still have 3 afterwards, as following would otherwise add a second one under the
// same part.
TEST_F(AutomationLinks, AShadowThatACloneHadFirstIsThereOnce) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): r.Add a
r.Add ActiveLayer.CreateRectangle(50, 20, 70, 0): Set c = r.Group.Clone(0, 100)
c.Shapes(2).CreateDropShadow: Check c.Shapes.Count, 3: a.CreateDropShadow: Check c.Shapes.Count, 3)"),
            "");
}

/// The words of dimensions and their lines are laid anew, each in another way.
TEST_F(AutomationLinks, ACopyOfADimensionInAMirroredCloneStaysInOnePiece) {
  // Mirroring the group makes the dimension be laid anew, also in the clone. The duplicate stands
  // for itself, and its width must not change: if its figure followed one rule and its lines
  // another, they would drift apart and the box would grow.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange, g As Shape, d As Shape, x As Double
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0): r.Add a: r.Add ActiveLayer.CreateRectangle(50, 20, 70, 0)
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=40)
Set g = r.Group: Set d = g.Clone(0, 100).Shapes(1).Duplicate(20, 10): x = d.SizeWidth
g.Flip 1: Check d.SizeWidth, x)"),
            "");
}

// Part and dimension are cloned one by one, so the cloned dimension has to find its part by where
// that lies.
TEST_F(AutomationLinks, ADimensionBesideACloneGoesOnFollowingWhenACopyOfThatIsReshaped) {
  // The duplicate lies exactly on the cloned part and is then made 9 wide. The dimension must not
  // take it for its own part: it goes on saying 30 and still gets the prefix from its original.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, size As Shape, c As Shape, own As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0)
Set size = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=40)
Set c = a.Clone(0, 100): Set own = size.Clone(0, 100): c.Duplicate(0, 0).SizeWidth = 9
size.Dimension.Prefix = "x": Check own.Dimension.TextShape.Text.Story.Text, "x30")"),
            "");
}

// Taking one member out of the turned clone breaks that up, so b follows its original by itself
// and carries the 90 degrees on its own. It is 20 wide then. Reverting has to undo the turn too,
// which gives 30 again.
TEST_F(AutomationLinks, AMemberOfAFormerCloneIsTurnedBackWhenItIsReverted) {
  EXPECT_EQ(answerOf(R"(Dim r As New ShapeRange, g As Shape, c As Shape, b As Shape
r.Add ActiveLayer.CreateRectangle(0, 20, 30, 0): r.Add ActiveLayer.CreateRectangle(50, 20, 80, 0)
Set g = r.Group: Set c = g.Clone(0, 100): c.Rotate 90: Set b = c.Shapes(1)
Set r = New ShapeRange: r.Add g: r.Add c.Shapes(2): r.Group
Set r = New ShapeRange: r.Add b: r.RestoreCloneLinks 31: Check b.SizeWidth, 30)"),
            "");
}

// Reverting gives back sizes but not words: what somebody wrote in the clone stays.
TEST_F(AutomationLinks, ARevertedCloneKeepsWordsOfItsOwnAndGetsNoOthers) {
  // BreakApart makes the words of the clone its own, and they are changed to "13". Restoring the
  // links brings the rectangle back to 20 but leaves "13", with no "1" beside it. Once the own
  // words are deleted there is nothing to keep, and the next restoring fetches the "1".
  EXPECT_EQ(answerOf(R"(Dim parts As New ShapeRange, seat As Shape, c As Shape, r As New ShapeRange
parts.Add ActiveLayer.CreateRectangle2(0, 0, 20, 20)
parts.Add ActiveLayer.CreateArtisticText(8, 8, "1")
Set seat = parts.Group: Set c = seat.Clone(60): r.Add c
c.Shapes(1).BreakApart: c.Shapes(1).Text.Story.Text = "13": c.Shapes(2).SizeWidth = 10
r.RestoreCloneLinks 31: Check c.Shapes.Count, 2: Check c.Shapes(2).SizeWidth, 20
Check c.Shapes(1).Text.Story.Text, "13"
c.Shapes(1).Delete: r.RestoreCloneLinks 31: Check c.Shapes(1).Text.Story.Text, "1")"),
            "");
}

// Place and size are followed separately, so a member with a place of its own still takes the size
// of its original until it gets one of those too.
TEST_F(AutomationLinks, AMemberThatWasMovedInACloneGoesOnFollowingInSize) {
  // The reference point is the centre, so a new width doesn't shift the positions. The member
  // comes to 60 + 30 = 90 and keeps its height at 110, without the 9 that b is moved. It takes the
  // width 40, and after the turn that is its height. Once it is made 10 high itself, the 60 of b
  // no longer counts. The other member goes on following even after ungrouping.
  EXPECT_EQ(
      answerOf(R"(Dim a As Shape, b As Shape, r As ShapeRange, g As Shape, c As Shape, own As Shape
ActiveDocument.ReferencePoint = kvtCenter
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): Set b = ActiveLayer.CreateRectangle(50, 20, 70, 0)
Set r = CreateShapeRange: r.Add a: r.Add b: Set g = r.Group: Set c = g.Clone(0, 100)
Set own = c.Shapes(1): own.Move 30: b.SizeWidth = 40: b.Move 0, 9
Check own.SizeWidth, 40: Check own.PositionX, 90: Check own.PositionY, 110
g.Rotate 90: Check own.SizeHeight, 40
own.SizeHeight = 10: b.SizeHeight = 60: Check own.SizeHeight, 10
c.Shapes(2).Move 7: c.Ungroup: a.SizeWidth = 5
Check ActivePage.Shapes(2).SizeWidth, 5)"),
      "");
}

// A callout is tied to one part only, so its line gets longer when that part goes away from it.
TEST_F(AutomationLinks, ACalloutInACloneGoesWithThePartThatIsMovedThere) {
  g_pVGApp->GetAppPrefs().SetCalloutBalloon(true);
  Hand hand(program);
  EXPECT_EQ(answerOf("ActiveLayer.CreateRectangle 0, 20, 20, 0"), "");
  ASSERT_TRUE(program.command(cmd::calloutTool));
  // The first click lies inside the rectangle and ties the tip to it. The other two lay out the
  // line towards the words.
  for (const Point place : {at(10, 10), at(20, 40), at(30, 40)}) hand.click(place);
  ASSERT_TRUE(program.command(cmd::pickTool));
  // The callout is shape 1 and its part shape 2. Moving the cloned part by -50 widens the callout
  // by 50, also in the clone of half the size, where the distance must not be halved. Moving the
  // original by 10 afterwards doesn't pull the cloned tip back. The words still come from the
  // original, and reverting gives the clone the width of the original again.
  EXPECT_EQ(answerOf(R"(Dim g As Shape, c As Shape, small As Shape, width As Double
Set g = ActivePage.Shapes.All.Group: Set c = g.Clone(0, -60)
Set small = g.Clone(0, -90): small.Stretch 0.5
width = c.Shapes(1).SizeWidth: c.Shapes(2).Move -50: Check c.Shapes(1).SizeWidth, width + 50
width = small.Shapes(1).SizeWidth: small.Shapes(2).Move -50
Check small.Shapes(1).SizeWidth, width + 50
g.Shapes(2).Move -10: Check c.Shapes(1).SizeWidth > g.Shapes(1).SizeWidth + 30, True
g.Shapes(1).Dimension.TextShape.Text.Story.Text = "7"
Check c.Shapes(1).Dimension.TextShape.Text.Story.Text, "7"
Check small.Shapes(1).Dimension.TextShape.Text.Story.Text, "7"
Dim r As ShapeRange: Set r = CreateShapeRange: r.Add c: r.RestoreCloneLinks 31
Check c.Shapes(1).SizeWidth, g.Shapes(1).SizeWidth)"),
            "");
}

/// Their words keep upright, and lie elsewhere beside it meanwhile.
TEST_F(AutomationLinks, APlanWithDimensionsAndCalloutsIsTurnedAndMirroredInItsPlace) {
  // The words count in the box of the selection but don't turn with it. That box is therefore
  // another one after each step, and turning about its middle could leave the house a little aside
  // on the way back.
  Hand hand(program);
  EXPECT_EQ(answerOf(R"(With ActiveLayer.CreateRectangle(0, 50, 80, 0)
.Name = "House"
ActiveLayer.CreateLinearDimension 1, .SnapPoints(-1), .SnapPoints(-7), TextX:=-15, TextY:=25
End With)"),
            "");
  ASSERT_TRUE(program.command(cmd::calloutTool));
  for (const Point place : {at(70, 10), at(90, 60), at(95, 60)}) hand.click(place);
  // Long words make the callout much wider than high, so that a shifted middle would show.
  test_input::type(program.view(), "Chimney of bricks");
  ASSERT_TRUE(program.command(cmd::pickTool));
  // First the loose shapes are transformed and then the same ones as a group, as these take
  // different ways through the transformation.
  for (const bool isGroup : {false, true}) {
    SCOPED_TRACE(isGroup);
    ASSERT_TRUE(program.command(cmd::selectAllObjects));
    if (isGroup) ASSERT_TRUE(program.command(cmd::groupObjects));
    // Mirroring twice is the same as doing nothing, so the house must be back at 0.
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::mirrorLeftToRight));
    EXPECT_EQ(answerOf(R"(Dim house As Shape: Set house = ActivePage.FindShape("House")
Check house.PositionX, 0
ActiveSelection.Rotate 90: ActiveSelection.Rotate -90
Check house.PositionX, 0
Check house.PositionY, 50)"),
              "");
  }
}

// The figure was typed over, so it measures nothing, but in a clone it must still go with its part
// and repeat what the original says.
TEST_F(AutomationLinks, AWrittenDimensionInACloneGoesWithItsPartAndSaysWhatItsOriginalSays) {
  // The loop tries a plain clone, a turned one and one of half the size. Moving the part by 30
  // must take the dimension 30 along on the page, whatever the transformation of the clone is.
  // After the loop size belongs to the third clone. It goes on following when the original is cut
  // and pasted, and keeps its last words once the original has become curves.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As ShapeRange, g As Shape, c As Shape, size As Shape
Dim x As Double, i As Long
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0)
Set r = CreateShapeRange: r.Add a: r.Add ActiveLayer.CreateEllipse(30, 20, 50, 0)
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextX:=10, TextY:=30)
Set g = r.Group: g.Shapes(1).Dimension.TextShape.Text.Story.Text = "M8"
For i = 1 To 3
  Set c = g.Clone(0, 100): Set size = c.Shapes(1)
  If i = 2 Then c.Rotate 90
  If i = 3 Then c.Stretch 0.5
  x = size.PositionX: c.Shapes(3).Move 30: Check Round(size.PositionX - x), 30
  g.Shapes(1).Dimension.TextShape.Text.Story.Text = "M1" & i
  Check size.Dimension.TextShape.Text.Story.Text, "M1" & i
Next
g.Cut: ActiveLayer.Paste: Set g = ActiveLayer.Shapes(1)
g.Shapes(1).Dimension.TextShape.Text.Story.Text = "M20"
Check size.Dimension.TextShape.Text.Story.Text, "M20"
g.ConvertToCurves: Check size.Dimension.TextShape.Text.Story.Text, "M20")"),
            "");
}

// The clone without the part gets no contour either and keeps its 1 shape, while the other one
// grows to 3. Clearing the effect there is a difference of that clone alone, so the original keeps
// its contour.
TEST_F(AutomationLinks, AnEffectIsClearedInOneCloneAndMissingWhereItsObjectIs) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As ShapeRange, g As Shape, one As Shape, other As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): a.Name = "a"
Set r = CreateShapeRange: r.Add a: r.Add ActiveLayer.CreateRectangle(50, 20, 70, 0)
Set g = r.Group: Set one = g.Clone(0, 100): Set other = g.Clone(0, 200)
one.Shapes("a").Delete
a.CreateContour kvtContourOutside, 1, 2
Check one.Shapes.Count, 1: Check other.Shapes.Count, 3
g.Shapes(3).Clone 0, 30
other.Shapes("a").ClearEffect kvtContour
Check other.Shapes("a").Effects.Count, 0: Check a.Effects.Count, 1)"),
            "");
}

TEST_F(AutomationLinks, WhatAnEffectHasMadeStandsAloneInClonesToo) {
  // Separating the contour and converting the whole group both leave the contour as an ordinary
  // group.
  for (const char* const step : {"a.Effects(1).Separate", "g.ConvertToCurves"}) {
    // The clone must have that group as its third shape too, and must go on following it: when the
    // one in the original is moved by 30, the cloned one is still 100 above it.
    EXPECT_EQ(answerOf(R"(Dim a As Shape, r As ShapeRange, g As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): a.Name = "a"
Set r = CreateShapeRange: r.Add a: r.Add ActiveLayer.CreateRectangle(50, 20, 70, 0)
Set g = r.Group: Set c = g.Clone(0, 100): a.CreateContour kvtContourOutside, 1, 2
)" + std::string(step) +
                       R"(
Check c.Shapes.Count, 3: Check c.Shapes(3).Type, kvtGroupShape
g.Shapes(3).Move 0, 30: Check c.Shapes(3).PositionY, g.Shapes(3).PositionY + 100)"),
              "")
        << step;
  }
}

// The picture has the transparency and the shadow already in it. A clone that kept either as a
// setting would show it twice, so the one that is alike has no effects and no transparency. The
// other was given 20 of its own, and that stays.
TEST_F(AutomationLinks, AClonedPictureIsAsClearAsWhatItShowsAndHasItsShadowOnce) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, alike As Shape, own As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): a.Transparency.ApplyUniformTransparency 50
a.CreateDropShadow: Set alike = a.Clone(0, 100): Set own = a.Clone(0, 200): own.Transparency.ApplyUniformTransparency 20
Set a = a.ConvertToBitmap(24): Check alike.Type, kvtBitmapShape: Check alike.Effects.Count, 0
Check alike.Transparency.Type, kvtNoTransparency: Check own.Transparency.Uniform, 20)"),
            "");
}

// Lines hold on to parts on their own page. What leaves the page leaves their end where it was
// last.
TEST_F(AutomationLinks, ConnectorsAndDimensionsFollowNobodyOntoAnotherPage) {
  // With b gone to the other page, its move by 20 changes neither line. The end on a is still
  // tied: moved by -5 it makes the connector 25. When a and the connector have come to the other
  // page as well, the tie to b works again, from 5 to 50, which is 45.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, d As Shape, other As Layer
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(30, 70, 40, 60)
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), b.SnapPoints(-3), TextX:=20, TextY:=90)
Set other = ActiveDocument.AddPages(1).Layers("Layer 1")
b.MoveToLayer other: b.Move 20: Check c.SizeWidth, 20: Check Round(d.SizeWidth), 40
a.Move -5: Check c.SizeWidth, 25
a.MoveToLayer other: c.MoveToLayer other: Check c.SizeWidth, 45)"),
            "");
}

// The snap points are named after the sides of the box, but these change places when a shape is
// turned. The ends have to stay on the same side of the device and not on the side that now has
// that name.
TEST_F(AutomationLinks, ConnectorsEndOnTheSameSidesOfDevicesThatAreTurnedOrMirrored) {
  // The gap between both devices is 30 and must keep this length in all positions: upright after
  // 90 degrees, 30 / Sqr(2) in both directions after 45 more, and level again after the last turn.
  // Moving a by 5 at the end shows that the ends are still tied.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, g As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): Set b = ActiveLayer.CreateEllipse2(60, 10, 10)
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
Set r = CreateShapeRange: r.Add a: r.Add b: r.Add c
Set g = r.Group
g.Rotate 90: Check c.SizeWidth, 0: Check c.SizeHeight, 30
g.Flip kvtFlipVertical: Check c.SizeWidth, 0: Check c.SizeHeight, 30
g.Rotate 45: Check Round(c.SizeWidth, 2), Round(30 / Sqr(2), 2)
g.Rotate 45: Check Round(c.SizeHeight, 2), 0
a.Move 0, 5: Check Round(c.SizeHeight, 2), 5)"),
            "");
}

/// The corners of the box around a circle lie as near to one of its sides as to the next.
TEST_F(AutomationLinks, APartThatBecomesAPictureHasTheSameSize) {
  // The outline is 2 wide and sticks out by 1 on all sides, so a picture that contains it may be
  // 22 wide. The dimension must go on telling the 20 of the part, and 40 when the picture is
  // doubled.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): a.Outline.Width = 2: a.ConvertToCurves
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-7), a.SnapPoints(-5), TextY:=-10)
Set a = a.ConvertToBitmap: Check d.Dimension.TextShape.Text.Contents, 20
a.Stretch 2: Check d.Dimension.TextShape.Text.Contents, 40)"),
            "");
}

// The connector starts at the top of the circle, which is on the left after the turn. All sides of
// a circle look alike, so the side has to be remembered.
TEST_F(AutomationLinks, AConnectorStaysOnItsSideOfACircleThatIsTurnedAndThenScaled) {
  // Twenty rounds of scaling by 1.07 and turning to and fro make the circle nearly four times as
  // large. Small rounding errors add up on the way, and the connector must still begin at the left
  // edge each time.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, i
Set a = ActiveLayer.CreateEllipse2(0, 0, 10): Set b = ActiveLayer.CreateRectangle(60, 10, 80, -10)
a.ConvertToCurves
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-2), b.SnapPoints(-8))
a.Rotate 90
For i = 1 To 20
a.Stretch 1.07
a.Rotate 90: a.Rotate -90
Check c.PositionX, a.PositionX
Next)"),
            "");
}

TEST_F(AutomationLinks, DimensionsOfATurnedOrMirroredCopyTellWhatThoseOfTheOriginalDo) {
  // The gap from 40 to 70 is 30, and the circle is 20 across. The second dimension has both ends
  // on the same shape, the first one on two shapes.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 40, 0): Set b = ActiveLayer.CreateEllipse2(80, 10, 10)
ActiveLayer.CreateLinearDimension 0, a.SnapPoints(-4), b.SnapPoints(-8), TextX:=50, TextY:=40
ActiveLayer.CreateLinearDimension 0, b.SnapPoints(-8), b.SnapPoints(-4), TextX:=80, TextY:=40)"),
            "");
  // With this switched on, a transformation leaves the original and puts a changed copy beside it,
  // so the figures below come in two sets.
  ASSERT_TRUE(program.command(cmd::transformCopy));
  // The dimensions are read from the top, so the one made last, with 20, comes first in each set.
  const auto figures = [&] {
    return answerOf(R"(Dim d As Shape
For Each d In ActivePage.FindShapes("", kvtDimensionShape)
Answer = Answer & d.Dimension.TextShape.Text.Contents & " "
Next)");
  };
  for (const auto& [change, name] :
       {std::pair(cmd::mirrorLeftToRight, "mirrored"), std::pair(cmd::rotationAngle, "turned")}) {
    // All has to be selected again in each round, as the undo at the end has removed the copies
    // that were selected.
    program.document().SelectAllObjects();
    if (change == cmd::rotationAngle) {
      program.numberField(change).change(90);
    } else {
      ASSERT_TRUE(program.command(change));
    }
    EXPECT_EQ(figures(), "20 30 20 30 ") << name;
    // Without this the second round would copy the copies too and give more than four figures.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The rim is not selected, so the copies of the radial dimension have one end on a shape that is
// not copied and the other on their own hole.
TEST_F(AutomationLinks, DimensionsOfUprightCopiesInACircleTellWhatThoseOfTheOriginalDo) {
  EXPECT_EQ(answerOf(R"(Dim rim As Shape, hole As Shape, r As ShapeRange
Set rim = ActiveLayer.CreateEllipse2(0, 0, 45): Set hole = ActiveLayer.CreateEllipse2(30, 0, 4)
Set r = CreateShapeRange: r.Add hole
r.Add ActiveLayer.CreateLinearDimension(2, rim.SnapPoints(-9), hole.SnapPoints(-9), TextX:=15, TextY:=5)
r.Add ActiveLayer.CreateLinearDimension(0, hole.SnapPoints(-8), hole.SnapPoints(-4), TextX:=30, TextY:=12)
r.CreateSelection)"),
            "");
  // Two copies are made, 60 degrees apart about the middle of the rim. In the first one the hole
  // is just 15 to the side, but measured along the line it is still 30 from the middle.
  ASSERT_TRUE(technical::rotateExactly(program.document(), {}, toAngle(60), {}, true, 2));
  // Three sets of figures, the original and two copies. Val leaves out whatever stands behind the
  // number.
  EXPECT_EQ(answerOf(R"(Dim d As Shape
For Each d In ActivePage.FindShapes("", kvtDimensionShape)
Answer = Answer & Val(d.Dimension.TextShape.Text.Contents) & " "
Next)"),
            "8 30 8 30 8 30 ");
}

// The end on the circle is at a corner of its box, which lies on no outline and changes when the
// box is taken anew around the turned shape.
TEST_F(AutomationLinks, ConnectorsEndOnTheSameCornersOfCopiesThatAreTurned) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle(0, 20, 20, 0): Set b = ActiveLayer.CreateEllipse2(60, 10, 10)
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-1))
ActiveDocument.CreateSelection b, c)"),
            "");
  // The circle and the connector are copied without the rectangle, at an angle that is no multiple
  // of 45, so that no side of the box falls on another one by chance.
  ASSERT_TRUE(LogDistortRotate(program.document(), 258 * angleUnitsPerDegree, {}, true));
  // The sum of the squares of width and height is the square of the distance between both ends. A
  // turn doesn't change that, so the two connectors must agree in it.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, r As ShapeRange
Set r = ActivePage.FindShapes(Type:=kvtConnectorShape): Check r.Count, 2
Check Round(r(1).SizeWidth ^ 2 + r(1).SizeHeight ^ 2, 1), _
  Round(r(2).SizeWidth ^ 2 + r(2).SizeHeight ^ 2, 1))"),
            "");
}

// The shadow group is turned into a symbol while its shape is locked and a clone follows it. The
// locked shape must stay on the page outside the symbol, which leaves four shapes.
TEST_F(AutomationLinks, AShadowBecomesASymbolWithoutItsLockedShapeThoughItHasClones) {
  EXPECT_EQ(answerOf(R"(Dim s As Shape, g As Shape
Set s = ActiveLayer.CreateRectangle2(20, 20, 30, 30)
Set g = s.CreateDropShadow(kvtDropShadowFlat, 40, 15, 2, -2).DropShadow.ShadowGroup
s.Locked = True: g.Clone 50, 0: g.ConvertToSymbol "Bolt"
Check ActivePage.Shapes.Count, 4)"),
            "");
}

// The place of a dimension comes from its part and its distance from that, so a typed position has
// to be turned into a new distance and not be lost when the dimension is laid again.
TEST_F(AutomationLinks, DimensionsOfPartsGoWhereTheirTypedPositionSays) {
  EXPECT_EQ(answerOf(R"(Dim part As Shape: Set part = ActiveLayer.CreateRectangle2(0, 0, 40, 20)
ActiveLayer.CreateLinearDimension(0, part.SnapPoints(3), part.SnapPoints(4), TextY:=30).CreateSelection)"),
            "");
  // Field 1 is the vertical one. A horizontal dimension can move in that direction while its ends
  // stay on the part.
  const auto up = program.numberField(cmd::objectPosition, 1);
  up.change(50 * unitsPerMillimetre);
  // The position is reckoned back from the distance, so a difference of up to 2 units is allowed
  // for rounding.
  EXPECT_NEAR(*up.value(), 50 * unitsPerMillimetre, 2);
}

// The shape a lies on a layer that all pages share, so duplicating the page copies b and both
// lines but not a. The copied lines have to be tied to the copied b and to the same a.
TEST_F(AutomationLinks, WhatAllPagesShareHoldsTheLinesOfACopiedPage) {
  ASSERT_TRUE(program.command(cmd::newLayerOnEveryPage));
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): a.Name = "a"
ActivePage.Layers("Layer 1").Activate
Set b = ActiveLayer.CreateRectangle(30, 10, 40, 0)
ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8)).Name = "c"
ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-3), b.SnapPoints(-1), TextX:=20, TextY:=30).Name = "d")"),
            "");
  ASSERT_TRUE(program.command(cmd::duplicatePage));
  // The page shown now is the copy. Moving the shared shape by -5 widens the gap from 20 to 25,
  // and both lines of the copy must say so. The shape is searched for on the master page, as the
  // page itself doesn't list it.
  EXPECT_EQ(answerOf(R"(ActiveDocument.MasterPage.FindShape("a").Move -5
Check ActivePage.FindShape("c").SizeWidth, 25
Check Val(ActivePage.FindShape("d").Dimension.TextShape.Text.Contents), 25)"),
            "");
}

// The copy must be tied to the same two parts although it lies on another layer, and it has to be
// kept up to date while that layer is hidden. The gap grows from 20 to 25.
TEST_F(AutomationLinks, DimensionsCopiedOntoAnotherLayerFollowTheSameParts) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, d As Shape
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(30, 10, 40, 0)
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-3), b.SnapPoints(-1), TextX:=20, TextY:=30)
Set d = d.CopyToLayer(ActivePage.CreateLayer("German"))
ActivePage.Layers("German").Visible = False
b.Move 5
Check Val(d.Dimension.TextShape.Text.Contents), 25)"),
            "");
}

TEST_F(AutomationLinks, ConnectorsAndDimensionsFollowGroups) {
  // Both lines are checked after each step, so the lines of the macro for this are put together
  // here from the two wanted lengths.
  const auto areLong = [](int connector, int dimension) {
    return "Check ActivePage.FindShape(\"c\").SizeWidth, " + std::to_string(connector) +
           "\nCheck ActivePage.FindShape(\"d\").Dimension.TextShape.Text.Contents, " +
           std::to_string(dimension) + "\n";
  };
  // The centre of a is at 5, the group reaches from 50 to 70. So the connector to its centre is 55
  // and the dimension to its left side 45. Moving adds 7 to both. Turning makes the group 10 wide
  // around 67, with its left side at 62. Resizing keeps that side and puts the centre at 72, and
  // moving a member by 10 widens the box and shifts the centre by 5 more.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, g As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set r = CreateShapeRange
r.Add ActiveLayer.CreateRectangle(50, 10, 60, 0): r.Add ActiveLayer.CreateRectangle(60, 10, 70, 0)
Set g = r.Group
ActiveLayer.CreateConnector(a.SnapPoints(-9), g.SnapPoints(-9)).Name = "c"
ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-9), g.SnapPoints(-8), TextX:=30, TextY:=30, _
  Precision:=0, ShowUnits:=False).Name = "d"
)" + areLong(55, 45) +
                     "g.Move 7, 0\n" + areLong(62, 52) + "g.Rotate 90\n" + areLong(62, 57) +
                     "g.SetSize 20, 20\n" + areLong(67, 57) + "g.Shapes(1).Move 10, 0\n" +
                     areLong(72, 57)),
            "");
  // The four changes of the group are undone one by one. The lines must come back with them,
  // without steps of their own.
  for (int step = 0; step < 4; ++step) ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(answerOf(areLong(55, 45)), "");
}

TEST_F(AutomationLinks, ADimensionWithinTheGroupThatItMeasuresStaysBesideIt) {
  // The dimension measures the box of the group and lies in that group itself. If it counted in
  // the box, it would stand beside itself and go further up each time it is laid. A height below
  // 30 after the move shows that the box is taken without it.
  EXPECT_EQ(answerOf(R"(Dim g As Shape, d As Shape, r As ShapeRange
Set r = CreateShapeRange
r.Add ActiveLayer.CreateRectangle(0, 10, 10, 0): r.Add ActiveLayer.CreateRectangle(20, 10, 30, 0)
Set g = r.Group
Set d = ActiveLayer.CreateLinearDimension(0, g.SnapPoints(-1), g.SnapPoints(-3), TextX:=15, TextY:=20)
d.TreeNode.InsertInto g.TreeNode
g.Move 0, 5
Check g.Shapes.Count, 3
Check g.SizeHeight < 30, True)"),
            "");
}

// Words that someone writes into a dimension keep their form, and the number in them that equals
// the measure goes on being measured. If no number equals it, the words stay as they are.
TEST_F(AutomationLinks, DimensionsStandBesideWhatTheyMeasureAndTakeOtherWords) {
  // Without a given place the line stands 10 above the part. "230" doesn't contain the measure 30,
  // as the number has to stand by itself. In "2x40 +0.40" the count and the tolerance stay.
  // Decimals are kept as written, so "50.00" becomes "42.50", a comma stays a comma, and ".500"
  // gets no zero in front. Where a count or fit has the same digits, as in "8 H8", the measure
  // alone changes. Answer is emptied after use, as the test expects an empty one.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Dimension
Set a = ActiveLayer.CreateRectangle(100, 50, 140, 30)
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3)).Dimension
Check d.Linear.PositionX, 120
Check d.Linear.PositionY, 60
Check Val(d.TextShape.Text.Contents), 40
d.TextShape.Text.Story.Bold = True: a.SizeWidth = 60: Check Val(d.TextShape.Text.Contents), 60
d.TextShape.Text.Story.ChangeCase 2: a.SizeWidth = 50: Check Val(d.TextShape.Text.Contents), 50
d.TextShape.Text.Contents = "see table": a.SizeWidth = 30
Check d.TextShape.Text.Contents, "see table"
Check d.Option13, False: Check d.DynamicText, False
d.TextShape.Text.Contents = "230": a.SizeWidth = 40: Check d.TextShape.Text.Contents, "230"
d.TextShape.Text.Contents = "2x40 +0.40": a.SizeWidth = 30: Check d.TextShape.Text.Contents, "2x30 +0.40"
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), ShowUnits:=True).Dimension
d.TextShape.Text.Contents = "30 H7": a.SizeWidth = 50: Check d.TextShape.Text.Contents, "50 H7"
d.TextShape.Text.Contents = "50.0": d.TextShape.Text.Contents = "50": a.SizeWidth = 50.25
Check d.TextShape.Text.Contents, "50.25"
a.SizeWidth = 50
d.TextShape.Text.Contents = "50.00 H7": a.SizeWidth = 42.5: Check d.TextShape.Text.Contents, "42.50 H7"
a.SizeWidth = 4: Check d.TextShape.Text.Contents, "4.00 H7"
a.SizeWidth = 12.5: d.TextShape.Text.Contents = "12,5 h11 +0.1": a.SizeWidth = 13.25
Check d.TextShape.Text.Contents, "13,25 h11 +0.1"
a.SizeWidth = 4
d.TextShape.Text.Contents = "4x ⌀4": a.SizeWidth = 50.25: Check d.TextShape.Text.Contents, "4x ⌀50.25"
For Each w In Array("8x 8.0", "8.0 h8", "8 H8", "8 h8 +0.10", "8 H8/f8")
a.SizeWidth = 8: d.TextShape.Text.Contents = w: a.SizeWidth = 9
Answer = Answer & d.TextShape.Text.Contents & "; "
Next
Check Answer, "8x 9.0; 9.0 h8; 9 H8; 9 h8 +0.10; 9 H8/f8; ": Answer = ""
a.SizeWidth = 0.5: d.TextShape.Text.Contents = ".500": a.SizeWidth = 0.75
Check d.TextShape.Text.Contents, ".750"
a.SizeWidth = 25.4
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), Units:=2, ShowUnits:=False).Dimension
d.TextShape.Text.Contents = "25.4mm H7": d.Linear.Units = 1: Check d.TextShape.Text.Contents, "1 in H7"
Set a = ActiveLayer.CreateRectangle(100, 50, 140, 20)
Set d = ActiveLayer.CreateLinearDimension(1, a.SnapPoints(-1), a.SnapPoints(-5)).Dimension
Check Val(d.TextShape.Text.Contents), 30)"),
            "");
}

// Letters of different sizes must outlast a new number that has more digits than the old one, and
// text of two lines must not run into the measuring line.
TEST_F(AutomationLinks, FiguresKeepTheirLettersAndMakeWayForAllTheirLines) {
  // Going from 40 to 150 shifts all letters behind the number by one, and the small 7 must still
  // be the last one. With a second line the text grows upwards, so its lower edge stays above 30.
  // Another alignment may move the lines within the text but not its middle.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, t As Shape, s, x, y, w, h
Set a = ActiveLayer.CreateRectangle(0, 10, 40, 0)
Set t = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextX:=20, _
  TextY:=30, ShowUnits:=False, Suffix:=" H7").Dimension.TextShape
Set s = t.Text.Story
s.Characters(s.Characters.Count).Size = 6
a.SizeWidth = 150
Check s.Text, "150 H7"
Check s.Characters(1).Size, 14
Check s.Characters(s.Characters.Count).Size, 6
s.Text = "150" & vbCr & "H7"
t.GetBoundingBox x, y, w, h
Check y > 30, True
s.Alignment = 1
middle = x + w / 2: t.GetBoundingBox x, y, w, h
Check Round(x + w / 2 - middle), 0)"),
            "");
}

// The thickness follows the scale when the devices are scaled too, so it goes from 1 to 2 with the
// gap from 20 to 40. Scaling the connector alone changes nothing: its ends are held by the
// devices, and the thickness must not grow without the length.
TEST_F(AutomationLinks, ALineThatIsScaledWithItsDevicesGetsAsThickAsThey) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, r As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(30, 10, 40, 0)
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
c.Outline.Width = 1: c.Outline.ScaleWithShape = True
Set r = CreateShapeRange: r.Add a: r.Add b: r.Add c
r.Stretch 2, 2: Check c.Outline.Width, 2
c.Stretch 2, 2: Check c.Outline.Width, 2: Check c.SizeWidth, 40)"),
            "");
}

// Skewing by 10 degrees makes the box about 1.8 wider than the upper edge. The dimension has to go
// on measuring the edge, which is still 40, also when left and right are exchanged.
TEST_F(AutomationLinks, DimensionsOfASkewedPartStayTrueWhenItIsMirrored) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Dimension
Set a = ActiveLayer.CreateRectangle(0, 10, 40, 0)
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), _
  ShowUnits:=False).Dimension
a.Skew 10: Check d.TextShape.Text.Story.Text, 40
a.Flip kvtFlipHorizontal: Check d.TextShape.Text.Story.Text, 40)"),
            "");
}

// One end is tied to node 1 and the other to a corner of the box. After the turn that node is
// moved by 50, and the slanting length must change, which it would not if the end had let go of
// the node and held on to a mere place.
TEST_F(AutomationLinks, ADimensionHoldsOnToANodeAlsoWhenThePartHasTurned) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Dimension, n
Set a = ActiveLayer.CreateRectangle(0, 10, 40, 0): a.ConvertToCurves
Set d = ActiveLayer.CreateLinearDimension(2, a.SnapPoints(1), a.SnapPoints(-5), ShowUnits:=False, _
  Precision:=0).Dimension
a.Rotate 90
Set n = a.Curve.Nodes(1)
Dim before: before = Val(d.TextShape.Text.Story.Text)
n.PositionY = n.PositionY + 50
Check Val(d.TextShape.Text.Story.Text) <> before, True)"),
            "");
}

// The dimension goes from the right side of a to the left side of b. Mirrored, a lies on the
// right, and the sides of those names would then be the outer ones, 50 apart. The ends have to
// change to the opposite sides to keep the 20.
TEST_F(AutomationLinks, DimensionsBetweenPartsStayTrueWhenAllIsMirroredOrTurnedRound) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, d As Dimension, all As ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateRectangle(30, 10, 50, 0)
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-4), b.SnapPoints(-8), _
  ShowUnits:=False).Dimension
Check d.TextShape.Text.Story.Text, 20
Set all = ActiveLayer.Shapes.All
all.Flip kvtFlipHorizontal: Check d.TextShape.Text.Story.Text, 20
all.Rotate 180: Check d.TextShape.Text.Story.Text, 20)"),
            "");
}

// The three parts are moved one after another, so the angle is wrong in between: with only the
// first one moved by 60, 60 it is about 53 degrees. The dimension must not hold on to such a
// value, nor change to the angle on the other side.
TEST_F(AutomationLinks, AnAngleBetweenPartsStaysTrueWhenTheyAreMovedOneByOne) {
  // The projection goes through the parts one by one as well. The figure tells the angle on the
  // plane, not the one seen on the page, so it stays 90. The last loop moves the dimension itself
  // along with its parts.
  EXPECT_EQ(answerOf(R"(Dim a, b, c, d, s, i
Set a = ActiveLayer.CreateEllipse2(100, 100, 3): Set b = ActiveLayer.CreateEllipse2(140, 100, 3)
Set c = ActiveLayer.CreateEllipse2(100, 140, 3)
Set d = ActiveLayer.CreateAngularDimension(a.SnapPoints(-9), b.SnapPoints(-9), c.SnapPoints(-9), 120, 120)
For Each s In Array(a, b, c): s.Move 60, 60: Next
Check d.Dimension.TextShape.Text.Contents, "90°"
For Each s In Array(a, b, c): s.ProjectToPlane 2: Next
Check d.Dimension.TextShape.Text.Contents, "90°"
For Each s In ActivePage.Shapes.All: s.Move 0, -90: Next
Check d.Dimension.TextShape.Text.Contents, "90°")"),
            "");
}

// The dimension alone is turned or projected, while its ends stay tied to the upper edge of the
// part. It must not take its new direction as the one to measure in. In the last loop both are
// turned, one by one, and the figure is still 80.
TEST_F(AutomationLinks, ADimensionThatIsTurnedOrLaidWithoutItsPartMeasuresTheSame) {
  EXPECT_EQ(answerOf(R"(Dim a, d, s
Set a = ActiveLayer.CreateRectangle2(80, 100, 80, 50)
Set d = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(2), a.SnapPoints(3))
d.Rotate 30: Check d.Dimension.TextShape.Text.Contents, "80"
d.ProjectToPlane 0: Check d.Dimension.TextShape.Text.Contents, "80"
For Each s In ActivePage.Shapes.All: s.Rotate 90: Next
Check d.Dimension.TextShape.Text.Contents, "80")"),
            "");
}

TEST_F(AutomationLinks, DimensionsOfATurnedPartStaySuchInDxfFiles) {
  // Both rounds write and read the same file in the folder of the test program.
  const std::string file = (program.home() / "turned.dxf").string();
  // Turned by 90 degrees, the box is 40 wide and 60 high, so a file with plain horizontal and
  // vertical dimensions would give the figures in the wrong order. At 30 degrees the box is about
  // 72 wide, and neither figure would be right.
  for (const char* const turn : {"90", "30"}) {
    // File name and angle are put in front as variables, as the macro text itself is fixed. The
    // dimensions come from the top, so the height of 40 made last is read first.
    EXPECT_EQ(answerOf("f = \"" + file + "\": turn = " + turn + R"(
Dim a, d, words
CreateDocument.Unit = kvtMillimeter
Set a = ActiveLayer.CreateRectangle2(40, 100, 60, 40)
ActiveLayer.CreateLinearDimension 0, a.SnapPoints(-1), a.SnapPoints(-3)
ActiveLayer.CreateLinearDimension 1, a.SnapPoints(-1), a.SnapPoints(-7)
ActivePage.Shapes.All.Rotate turn
ActiveDocument.Export f, kvtDXF
OpenDocument f
For Each d In ActivePage.FindShapes("", kvtDimensionShape)
words = words & " " & d.Dimension.TextShape.Text.Contents
Next
Check words, " 40 60")"),
              "");
  }
}

// One end of the radius is the centre of the circle. A curve has no such centre: the middle of the
// box around the quarter is at 15, 15, just 21.2 from the end of the arc. So the centre has to be
// kept when the arc becomes a curve or is cut.
TEST_F(AutomationLinks, ARadiusStaysTrueWhenItsArcBecomesACurveOrIsCut) {
  // The first half converts, moves and turns an arc. The second half cuts a small piece out of a
  // pie without touching its edge, so the radius is still 30.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d As Dimension
Set a = ActiveLayer.CreateEllipse(-30, 30, 30, -30): a.Ellipse.StartAngle = 0
a.Ellipse.EndAngle = 90: a.Ellipse.Type = kvtArc
Set d = ActiveLayer.CreateLinearDimension(2, a.SnapPoints(-9), a.SnapPoints(1), _
  ShowUnits:=False).Dimension
Check d.TextShape.Text.Story.Text, 30
a.ConvertToCurves: Check d.TextShape.Text.Story.Text, 30
a.Move 10: a.Rotate 20: Check d.TextShape.Text.Story.Text, 30
Set a = ActiveLayer.CreateEllipse(-30, 30, 30, -30): a.Ellipse.StartAngle = 0
a.Ellipse.EndAngle = 90: a.Ellipse.Type = kvtPie
Set d = ActiveLayer.CreateLinearDimension(2, a.SnapPoints(-9), a.SnapPoints(1), _
  ShowUnits:=False).Dimension
ActiveLayer.CreateRectangle(10, 12, 14, 8).Trim a, False, False
Check d.TextShape.Text.Story.Text, 30)"),
            "");
}

/// They get other numbers of nodes.
TEST_F(AutomationLinks, DimensionsHoldOnToTheEndsOfAnArcAndTheCornersOfAPolygon) {
  // The number of nodes on an arc depends on its length, so the ends and the centre don't keep
  // their numbers when the angle changes. The angle must still be the end minus 30, as 130 gives
  // 100. For the polygon the side is measured: in a hexagon it equals the radius of 30.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, angle As Shape, side As Shape, i
Set a = ActiveLayer.CreateEllipse2(0, 0, 30): a.Ellipse.StartAngle = 30
a.Ellipse.EndAngle = 80: a.Ellipse.Type = kvtPie
Set angle = ActiveLayer.CreateAngularDimension(a.SnapPoints(3), a.SnapPoints(1), a.SnapPoints(2), 10, 12)
For Each i In Array(130, 200, 50)
  a.Ellipse.EndAngle = i: Check Val(angle.Dimension.TextShape.Text.Contents), i - 30
Next
Set a = ActiveLayer.CreatePolygon2(0, 0, 30, 5)
Set side = ActiveLayer.CreateLinearDimension(2, a.SnapPoints(2), a.SnapPoints(3))
a.Polygon.Sides = 6: Check Val(side.Dimension.TextShape.Text.Contents), 30)"),
            "");
}

/// Whatever the order of its legs, and also when it is mirrored.
TEST_F(AutomationLinks, AnAngleWhoseFigureStandsOnALegIsTheSmallerOne) {
  // The figure is placed at 20, 0, exactly on the leg along the axis, so its place doesn't tell
  // which side is meant. The loop exchanges the legs, and the answer must be 45 each time and not
  // 315.
  EXPECT_EQ(answerOf(R"(Dim d As Shape, i
For i = 0 To 1
  Set d = ActiveLayer.CreateAngularDimension(CreateSnapPoint(0, 0), CreateSnapPoint(30, 30 * i), CreateSnapPoint(30, 30 - 30 * i), 20, 0)
  Check Val(d.Dimension.TextShape.Text.Contents), 45
  d.Flip kvtFlipVertical
  Check Val(d.Dimension.TextShape.Text.Contents), 45
Next)"),
            "");
}

// The dimensions were tied to drills, but the holes belong to the plate afterwards, so the ends
// have to pass from the drills to the outlines of the holes.
TEST_F(AutomationLinks, DimensionsOfAHoleGoWithThePlateOutOfWhichItWasCut) {
  // The drill is kept in one case and deleted in the other. When it is kept, it stays behind as
  // the plate moves and must not hold the dimensions back.
  for (const char* const cut : {"Set plate = drill(i).Trim(plate)",
                                "Set plate = drill(i).Trim(plate, True): drill(i).Delete"}) {
    // The four dimensions go from the edge to the first centre, across the first hole, between the
    // centres, and from the second hole to the other edge: 20, 10, 40 and 80 - 65 = 15. Moving
    // must leave them as they are, and scaling by 2 doubles them all.
    EXPECT_EQ(answerOf(R"(Dim plate As Shape, drill(1) As Shape, i, d(3) As Dimension
Set plate = ActiveLayer.CreateRectangle(0, 40, 80, 0)
For i = 0 To 1: Set drill(i) = ActiveLayer.CreateEllipse2(20 + 40 * i, 20, 5): Next
Set d(0) = ActiveLayer.CreateLinearDimension(0, plate.SnapPoints(-1), drill(0).SnapPoints(-9)).Dimension
Set d(1) = ActiveLayer.CreateLinearDimension(0, drill(0).SnapPoints(-8), drill(0).SnapPoints(-4)).Dimension
Set d(2) = ActiveLayer.CreateLinearDimension(0, drill(0).SnapPoints(-9), drill(1).SnapPoints(-9)).Dimension
Set d(3) = ActiveLayer.CreateLinearDimension(0, drill(1).SnapPoints(-4), plate.SnapPoints(-3)).Dimension
For i = 0 To 1: )" + std::string(cut) +
                       R"(: Next
plate.Move 30, 5
For i = 0 To 3: Check Val(d(i).TextShape.Text.Story.Text), Array(20, 10, 40, 15)(i): Next
plate.Stretch 2
For i = 0 To 3: Check Val(d(i).TextShape.Text.Story.Text), Array(40, 20, 80, 30)(i): Next)"),
              "")
        << cut;
  }
}

// The right side of a is cut away from 30 on, so the connector has to go back from 40 to the new
// edge and becomes 70 wide. It is tied to what is left, as the move by -10 shows. A rectangle and
// a curve are both tried, because a rectangle turns into a curve when it is cut.
TEST_F(AutomationLinks, AConnectorEndsOnWhatIsLeftOfItsDevice) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, i
For i = 0 To 1
Set a = ActiveLayer.CreateRectangle(0, 20, 40, 0): If i = 1 Then a.ConvertToCurves
Set b = ActiveLayer.CreateRectangle(100, 20, 140, 0)
Set c = ActiveLayer.CreateConnector(a.SnapPoints(-4), b.SnapPoints(-8))
Set a = ActiveLayer.CreateRectangle(30, 40, 60, -10).Trim(a): Check c.SizeWidth, 70
a.Move -10: Check c.SizeWidth, 80
Next)"),
            "");
}

/// It ends at an axis: the sides of the box around the oval lie beside that.
TEST_F(AutomationLinks, AConnectorStaysWhereItIsWhenATurnedOvalIsCutElsewhereOrBecomesACurve) {
  // One change alters the kind of the shape without changing its form, the other cuts off its
  // right end, far from the connector.
  for (const char* const change :
       {"oval.ConvertToCurves",
        "Set oval = ActiveLayer.CreateRectangle(120, 30, 140, -10).Trim(oval)"}) {
    // The oval is turned by 25 degrees, so the end of its axis lies further in than the left side
    // of its box. Width and height are noted before and must be the same afterwards. If the end
    // were looked up on the new box, it would jump to the side. Moving by 10 then shows that it is
    // still tied.
    EXPECT_EQ(answerOf(R"(Dim oval As Shape, c As Shape, width, height
Set oval = ActiveLayer.CreateEllipse(80, 22, 130, -3): oval.Rotate 25
Set c = ActiveLayer.CreateConnector(CreateSnapPoint(0, 50), oval.SnapPoints(-8))
c.GetSize width, height
)" + std::string(change) +
                       R"(
Check c.SizeWidth, width: Check c.SizeHeight, height
oval.Move 10: Check c.SizeWidth, width + 10)"),
              "")
        << change;
  }
}

/// It is the middle of its box, and that gets larger or smaller.
TEST_F(AutomationLinks, TheCentreOfAFreeCurveStaysWhereItWasWhenThatIsWeldedOrCut) {
  // Welding makes the hub part of a plate whose middle is at 50. The cuts at 23 leave a piece from
  // 15 to 23 with its middle at 19. In all three cases the old centre at 20 has to be kept.
  for (const char* const change :
       {"plate.Weld(hub)", "ActiveLayer.CreateRectangle(23, 40, 40, 10).Trim(hub)",
        "ActiveLayer.CreateRectangle(0, 40, 23, 10).Intersect(hub)"}) {
    // The new shape replaces the hub in the variable, so the move by 10 is made with the result.
    // The 30 afterwards shows that the kept centre is tied to that result and isn't just a fixed
    // place on the page.
    EXPECT_EQ(answerOf(R"(Dim plate As Shape, hub As Shape, d As Dimension
Set plate = ActiveLayer.CreateRectangle(0, 50, 100, 0)
Set hub = ActiveLayer.CreateEllipse2(20, 25, 5): hub.ConvertToCurves
Set d = ActiveLayer.CreateLinearDimension(0, CreateSnapPoint(0, 0), hub.SnapPoints(-9)).Dimension
Set hub = )" + std::string(change) +
                       R"(
Check Val(d.TextShape.Text.Contents), 20
hub.Move 10: Check Val(d.TextShape.Text.Contents), 30)"),
              "")
        << change;
  }
}

// The dimension ends at the middle of the group, at 40, where neither hole has a point. After the
// cut that place has to belong to the plate. Moved by 30 it lies at 70, which is 130 from the
// fixed end at 200.
TEST_F(AutomationLinks, DimensionsOfAGroupOfHolesGoWithThePlateOutOfWhichTheyWereCut) {
  EXPECT_EQ(answerOf(R"(Dim plate As Shape, drills As ShapeRange, i, d As Dimension, group As Shape
Set plate = ActiveLayer.CreateRectangle(0, 40, 80, 0): Set drills = CreateShapeRange
For i = 0 To 1: drills.Add ActiveLayer.CreateEllipse2(20 + 40 * i, 20, 5): Next
Set group = drills.Group
Set d = ActiveLayer.CreateLinearDimension(0, group.SnapPoints(-9), CreateSnapPoint(200, 20)).Dimension
Set plate = group.Trim(plate)
plate.Move 30: Check Val(d.TextShape.Text.Story.Text), 130)"),
            "");
}

// Envelopes and distortions give the outline other nodes, and some of them are put on top of one
// another.
TEST_F(AutomationLinks, LinesHoldOnToTheirNodesWhenAnOutlineIsBent) {
  // The connector joins the corner at 30 to the one at 90. The four envelopes leave the corners
  // where they are, so it stays 60 wide, and it still follows a move, which makes it 70. The
  // twister does move the corner a little, so up to 3 more or less is accepted there.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, c As Shape, i
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0): Set b = ActiveLayer.CreateRectangle(90, 20, 110, 0)
Set c = ActiveLayer.CreateConnector(a.SnapPoints(3), b.SnapPoints(1))
Check c.SizeWidth, 60
For i = 1 To 4: a.CreateEnvelope i: Check c.SizeWidth, 60: Next
a.Move -10: Check c.SizeWidth, 70
a.ClearEffect kvtEnvelope: Check c.SizeWidth, 70
a.CreateTwisterDistortion 5, 10, 40: Check Abs(c.SizeWidth - 70) < 3, True)"),
            "");
}

/// It points at the middle of an edge, where there is no node.
TEST_F(AutomationLinks, ACalloutPointsAtTheSamePlaceOfAPartThatIsBent) {
  // The callout is drawn by hand with the tool, as in the other tests of callouts, so the kind of
  // callout has to be chosen in the preferences first.
  g_pVGApp->GetAppPrefs().SetCalloutBalloon(true);
  Hand hand(program);
  EXPECT_EQ(answerOf(R"(ActiveLayer.CreateRectangle(-60, 40, 60, -40).Name = "part")"), "");
  ASSERT_TRUE(program.command(cmd::calloutTool));
  // The right edge runs from 60, -40 to 60, 40, so the tip at 60, 10 lies on it away from both
  // corners.
  for (const Point place : {at(60, 10), at(80, 30), at(100, 30)}) hand.click(place);
  ASSERT_TRUE(program.command(cmd::pickTool));
  const document::NodeId callout = program.document().selection().first();
  // The callout is looked up by its id each time, as every change makes a new version of the
  // document and an older node would still tell the old tip.
  const auto tip = [&] {
    return RealPoint(tools::dimensionOf(*program.document().version().find(callout))->start);
  };
  const RealPoint before = tip();
  // A perspective keeps the edge straight and a twister makes it round, so that the place along
  // the edge has to be found on both kinds of outline.
  for (const std::string bend :
       {"CreatePerspective 0, 100, -300, 300", "CreateTwisterDistortion 0, 0, 40"}) {
    EXPECT_EQ(answerOf("ActivePage.FindShape(\"part\")." + bend), "");
    const RealPoint now = tip() * (1.0 / unitsPerMillimetre);
    // The tip must have moved at all. Otherwise the next check could pass for a bend that did
    // nothing.
    EXPECT_GT(length(tip() - before), unitsPerMillimetre) << bend;
    // The macro works in millimetres, therefore the tip was converted above. The point has to be
    // on the bent outline within 0.1.
    EXPECT_EQ(answerOf("Answer = ActivePage.FindShape(\"part\").HitTestPoint(" +
                       std::to_string(now.x) + ", " + std::to_string(now.y) + ", 0.1)"),
              "1")
        << bend;
    // Both bends start from the same plain part, so the tip noted before the loop holds for the
    // second round too.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

// The nodes get other numbers in both steps: opening the outline at node 2 makes it begin there,
// and reversing counts them the other way round.
TEST_F(AutomationLinks, DimensionsHoldOnToTheirNodesWhenAnOutlineIsOpenedOrRunsBackwards) {
  // The two dimensions measure the sides next to node 2, with 20 and 40. If they held on to
  // numbers instead of nodes, they would now tell the lengths of other sides.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, d(1) As Dimension, i
Set a = ActiveLayer.CreateRectangle(0, 20, 40, 0): a.ConvertToCurves
For i = 0 To 1
  Set d(i) = ActiveLayer.CreateLinearDimension(2, a.SnapPoints(1 + i), a.SnapPoints(2 + i), _
    ShowUnits:=False).Dimension
Next
Check d(0).TextShape.Text.Story.Text, 20: Check d(1).TextShape.Text.Story.Text, 40
a.Curve.Nodes(2).BreakApart
Check d(0).TextShape.Text.Story.Text, 20: Check d(1).TextShape.Text.Story.Text, 40
a.Curve.ReverseDirection
Check d(0).TextShape.Text.Story.Text, 20: Check d(1).TextShape.Text.Story.Text, 40)"),
            "");
}

TEST_F(AutomationLinks, DimensionsLieOnThePlaneOfTheUser) {
  // The two points are 100 apart on the page, as 86.6025 squared and 50 squared make 10000. The
  // same macro is run twice, so that the chosen plane is the one difference.
  const std::string measured = R"(Dim d As Shape
Set d = ActiveLayer.CreateLinearDimension(2, CreateSnapPoint(0, 0), CreateSnapPoint(86.6025, 50), Precision:=0)
Answer = Val(d.Dimension.TextShape.Text.Contents))";
  EXPECT_EQ(answerOf(measured), "100");
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // On a plane the same line on the page stands for another length. The test leaves open which one
  // and just wants the plane to count.
  EXPECT_NE(answerOf(measured), "100");
}

TEST_F(AutomationLinks, DimensionsStayTrueWhenTheirPartIsTurnedOrLaidOntoAPlane) {
  // A circle is tried besides the oval because nothing in its form tells how far it has been
  // turned.
  for (const char* part : {"CreateRectangle(0, 40, 60, 0)", "CreateEllipse(0, 40, 60, 0)",
                           "CreateEllipse(0, 60, 60, 0)"}) {
    // The width of 60 is measured from side to side. It must stay 60 on each of the three planes,
    // and also after a move there, which has the dimension laid again. Undoing two steps takes
    // back the move and the projection, so that all planes start from the flat part. At the end
    // the dimension is asked to measure its own figure. This has to fail and leave the 60 as it
    // is.
    EXPECT_EQ(
        answerOf("Dim s As Shape, d As Dimension, i\nSet s = ActiveLayer." + std::string(part) + R"(
Set d = ActiveLayer.CreateLinearDimension(0, s.SnapPoints(-8), s.SnapPoints(-4), True, 30, 80).Dimension
Check d.TextShape.Text.Story.Text, 60
For i = 0 To 2
  s.ProjectToPlane i
  Check d.TextShape.Text.Story.Text, 60
  s.Move 5, 5
  Check d.TextShape.Text.Story.Text, 60
  ActiveDocument.Undo 2
Next
s.Rotate 30
Check d.TextShape.Text.Story.Text, 60
s.Move 5, 5
Check d.TextShape.Text.Story.Text, 60
ActiveDocument.Undo 2
ActiveLayer.Shapes.All.Group.Rotate 30
Check d.TextShape.Text.Story.Text, 60
' None measures itself.
On Error Resume Next
d.Linear.Point1 = d.TextShape.SnapPoints(-9)
Check Err.Number <> 0, True
Check d.TextShape.Text.Story.Text, 60)"),
        "")
        << part;
  }
}

TEST_F(AutomationLinks, ADiameterStaysTrueWhenTheDrawingHasOtherPlanesThanItsCircleLiesOn) {
  // The diameter is 16, and the circle is laid on a plane while the drawing still has the planes
  // it began with.
  EXPECT_EQ(answerOf(R"(Dim s As Shape
Set s = ActiveLayer.CreateEllipse2(0, 0, 8)
ActiveLayer.CreateLinearDimension 0, s.SnapPoints(-8), s.SnapPoints(-4)
s.ProjectToPlane 2)"),
            "");
  const auto known = std::ranges::find(technical::knownProfiles(), "Dimetric",
                                       [](const auto& each) { return each.profile.name; });
  // The order counts here: with the other profile chosen now, the circle lies on a plane that the
  // drawing no longer has, and its dimension can't be reckoned with the present ones.
  ASSERT_TRUE(technical::useProfile(program.document(), known->profile));
  // Moving the circle has the dimension laid anew. The figure must come from the plane on which
  // the circle really lies, and so it is still 16.
  EXPECT_EQ(answerOf(R"(ActivePage.FindShape("", kvtEllipseShape).Move 5, 5
Check ActivePage.FindShape("", kvtDimensionShape).Dimension.TextShape.Text.Contents, 16)"),
            "");
}

TEST_F(AutomationLinks, WhatIsTurnedBy45DegreesOnAPlaneIsMeasuredThereThoughItStandsUpright) {
  // A rectangle turned by 45 degrees has no side along the axes of its plane, and after the
  // projection some of its sides run straight up or across on the page. They must still be
  // measured on the plane, with 40 for the side from corner 1 to 2 and 60 for the next one.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, i
For i = 0 To 2
  Set s = ActiveLayer.CreateRectangle2(0, 0, 60, 40): s.Rotate 45: s.ProjectToPlane i
  Check Val(ActiveLayer.CreateLinearDimension(2, s.SnapPoints(1), s.SnapPoints(2)).Dimension.TextShape.Text.Contents), 40
  Check Val(ActiveLayer.CreateLinearDimension(2, s.SnapPoints(2), s.SnapPoints(3)).Dimension.TextShape.Text.Contents), 60
Next)"),
            "");
  // One that was stretched before looks as if it had been stretched on the page: the chosen plane
  // tells.
  ASSERT_TRUE(program.command(cmd::planeXZ));
  // This one is made 30 wide and stretched to 60 before it is turned, so it ends up with the same
  // form as above but with a stretch in its own transformation.
  EXPECT_EQ(answerOf(R"(Dim s As Shape
Set s = ActiveLayer.CreateRectangle2(0, 0, 30, 40): s.SizeWidth = 60: s.Rotate 45: s.ProjectToPlane 2
Check Val(ActiveLayer.CreateLinearDimension(2, s.SnapPoints(1), s.SnapPoints(2)).Dimension.TextShape.Text.Contents), 40)"),
            "");
}

TEST_F(AutomationLinks, AFaceIsMeasuredOnItsPlaneAlsoWhenAnEndIsTiedToTheNextFace) {
  // The top face is moved up so that it begins at the upper left corner of the front face. The
  // dimensions go from the lower left corner of the front to the lower right one of the top face,
  // which is the upper right one of the front. On the front that makes 60 across, 40 up and,
  // slanting, the square root of 3600 + 1600, which is 72.11.
  EXPECT_EQ(answerOf(R"(Dim front As Shape, top As Shape, i
Set front = ActiveLayer.CreateRectangle2(0, 0, 60, 40): front.ProjectToPlane 0
Set top = ActiveLayer.CreateRectangle2(0, 0, 60, 30): top.ProjectToPlane 2
top.Move 0, front.SnapPoints(2).PositionY
For i = 0 To 2
  With ActiveLayer.CreateLinearDimension(i, front.SnapPoints(1), top.SnapPoints(4)).Dimension
    Check .TextShape.Text.Contents, Array(60, 40, 72.11)(i)
  End With
Next)"),
            "");
}

/// From a block to one beside it on their plate, and to one that stands on that.
TEST_F(AutomationLinks, BlocksAreMeasuredAsFarApartAsTheyStand) {
  // Each block is drawn flat, laid on the plane, lifted to its base and extruded. The bases are 0,
  // 5, 5 and 17: a and b stand on the plate, which is 5 high, and the last one stands on b, 5 + 12
  // high. Lengths along the height are multiplied by up, the scale of the axes on the page.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, i, up As Double: up = Sqr(2 / 3)
For i = 0 To 3
  Set s = ActiveLayer.CreateRectangle2(Array(0, 10, 60, 65)(i), Array(0, 40, 10, 15)(i), _
    Array(100, 20, 20, 10)(i), Array(80, 20, 15, 5)(i))
  s.Fill.ApplyUniformFill CreateRGBColor(255, 255, 255): s.Name = Array("plate", "a", "b", "high")(i)
  s.ProjectToPlane 2: s.Move 0, Array(0, 5, 5, 17)(i) * up
  s.CreateExtrude 5, 0, 0, Array(5, 30, 12, 6)(i) * up, 20, 0
Next)"),
            "");
  struct Case {
    UINT plane;
    const char *kind, *to, *wanted;
  };
  // The wanted values are differences of the places at which the blocks were drawn: 60 - 10 = 50,
  // 65 - 10 = 55 and 40 - 15 = 25. The last two go to a block that stands higher, and this height
  // must not be counted in.
  for (const auto& [plane, kind, to, wanted] : {Case{cmd::planeXY, "0", "b", "50"},
                                                {cmd::planeXZ, "0", "high", "55"},
                                                {cmd::planeXZ, "1", "high", "25"}}) {
    ASSERT_TRUE(program.command(plane));
    // The second end is taken to another corner of a and back again. The figure must be the same
    // as before, so that it doesn't depend on how the dimension came to its ends.
    EXPECT_EQ(answerOf("kind = " + std::string(kind) + ": other = \"" + to + R"("
Dim a As Shape: Set a = ActivePage.FindShape("a")
With ActiveLayer.CreateLinearDimension(kind, a.SnapPoints(1), ActivePage.FindShape(other).SnapPoints(1)).Dimension
  Answer = .TextShape.Text.Contents
  .Linear.Point2 = a.SnapPoints(3): .Linear.Point2 = ActivePage.FindShape(other).SnapPoints(1)
  Check .TextShape.Text.Contents, Answer
End With)"),
              wanted);
  }
}

/// Whichever of its parts is clicked. A plate without a fill leaves the figure its own.
TEST_F(AutomationLinks, ADimensionTakesOverLinesForItsLinesAndTheFigureForItsFigure) {
  WVGDoc& document = program.document();
  // Makes one shape, leaves it selected and returns its id. The call that comes last therefore
  // decides what receives the styles below.
  const auto made = [&](const std::string& lines) {
    EXPECT_EQ(answerOf("Dim s As Shape: Set s = ActiveLayer." + lines + ": s.CreateSelection"), "");
    return document.selection().first();
  };
  const document::NodeId plate = made("CreateRectangle(0, 20, 60, 0)");
  const document::NodeId model = made(R"(CreateLinearDimension(0, CreateSnapPoint(0, 20), _
  CreateSnapPoint(60, 20), OutlineWidth:=0.5, TextColor:=CreateRGBColor(0, 128, 0)))");
  // This is the dimension that takes over the styles, so it has to be made after the two models
  // and its id isn't needed.
  made("CreateLinearDimension(1, CreateSnapPoint(0, 20), CreateSnapPoint(0, 0))");
  std::vector<document::NodeId> clicked{plate};
  // The parts of the model are its figure and its lines, and a click can hit any of them.
  document.version().find(model)->children.fromBack([&](auto id) { clicked.push_back(id); });
  for (const document::NodeId each : clicked) {
    ASSERT_TRUE(LogCopyStyle(document, document.handle(each), IDrawCopyStyleData().parts));
    // The plate has no fill, and copying that onto the figure would make it vanish. It must have a
    // fill whatever was clicked.
    EXPECT_EQ(answerOf("Check ActiveShape.Shapes(1).Fill.Type, kvtUniformFill"), "");
    // The rest is checked for the parts of the model dimension, as the plate has neither the green
    // nor the thick lines.
    if (each == plate) continue;
    // Whichever part was clicked, the figure gets the green of the figure and both lines get the
    // 0.5 of the lines.
    EXPECT_EQ(answerOf(R"(Check ActiveShape.Shapes(1).Fill.UniformColor.Name(True), "R0 G128 B0"
Check ActiveShape.Shapes(2).Outline.Width, 0.5: Check ActiveShape.Shapes(3).Outline.Width, 0.5)"),
              "");
    // The dimension goes back to its former look, so that the next part can't pass with the style
    // of the one before.
    ASSERT_TRUE(program.command(cmd::undo));
  }
}

/// It lies as if it had been stretched on a plane.
TEST_F(AutomationLinks, WhatIsSkewedOnThePageByTheAngleOfAnAxisIsMeasuredThere) {
  // The last case turns the skewed shape as well, so that its sides no longer run along the axes
  // that the skew suggested.
  for (const char* const skewed : {"s.Skew 0, 30", "s.Skew 0, -30", "s.Skew 0, 30: s.Rotate 60"}) {
    // Skewed by 30 degrees the long side of 60 becomes 60 / cos 30 = 69.28 on the page. On a plane
    // it could be read as another length. Three sides are measured, and all must give the plain
    // distance between their corners on the page, rounded to the two decimals of the figure.
    EXPECT_EQ(answerOf(R"(Dim s As Shape, i, a As SnapPoint, b As SnapPoint
Set s = ActiveLayer.CreateRectangle(0, 20, 60, 0): )" +
                       std::string(skewed) + R"(
For i = 1 To 3
  Set a = s.SnapPoints(i): Set b = s.SnapPoints(i + 1)
  With ActiveLayer.CreateLinearDimension(2, a, b).Dimension.TextShape.Text
    Check .Contents, Round(Sqr((b.PositionX - a.PositionX) ^ 2 + (b.PositionY - a.PositionY) ^ 2), 2)
  End With
Next)"),
              "");
  }
}

TEST_F(AutomationLinks, AFlatDimensionStaysOnThePageWhenItsPartIsStretchedAndSkewed) {
  // Stretching to 90 and skewing by 30 degrees gives 90 / cos 30 = 103.92. After the second pair
  // the shape is 180 wide. The upright sides are still 20 long, so the height of the box less 20
  // is the rise of the measured edge, and width and rise give its length. The dimension began flat
  // and must not change over to a plane on the way.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, d As Dimension
Set s = ActiveLayer.CreateRectangle(0, 20, 60, 0)
Set d = ActiveLayer.CreateLinearDimension(2, s.SnapPoints(2), s.SnapPoints(3)).Dimension
s.Stretch 1.5, 1: s.Skew 0, 30: Check d.TextShape.Text.Contents, 103.92
s.Stretch 2, 1: s.Skew 0, -30: Check s.SizeWidth, 180
Check d.TextShape.Text.Contents, Round(Sqr(180 ^ 2 + (s.SizeHeight - 20) ^ 2), 2))"),
            "");
}

/// What runs along an axis is measured on one of its two planes, where its text stands.
TEST_F(AutomationLinks, ADimensionBesideThePlaneOfItsPartStaysTrueWhenThatIsTakenOffIt) {
  // The upper edge runs along an axis that two planes share, and the text is placed to the side so
  // that the dimension may belong to the other plane than the part.
  EXPECT_EQ(answerOf(R"(Dim s As Shape
Set s = ActiveLayer.CreateRectangle(0, 20, 40, 0): s.ProjectToPlane 2
ActiveLayer.CreateLinearDimension 2, s.SnapPoints(2), s.SnapPoints(3), TextX:=80, TextY:=-40
s.CreateSelection)"),
            "");
  WVGDoc& document = program.document();
  const CDrawingPlane top = document.version().data().drawingProfile.planeOf(EDrawingPlane::xz);
  // Only the part is selected and taken off its plane. The dimension has to notice that its plane
  // no longer fits.
  ASSERT_TRUE(LogDistortUnproject(document, top, {}));
  // The part is 40 wide again on the page, and the dimension must say 40 too instead of converting
  // that length with the plane it had.
  EXPECT_EQ(answerOf(R"(Check ActiveShape.SizeWidth, 40
Answer = Val(ActiveLayer.Shapes(1).Dimension.TextShape.Text.Contents))"),
            "40");
}

// Finding something also selects it, which is why the size of the selection is checked right after
// some of the searches.
TEST_F(AutomationLinks, PagesFindTextsPlacesAndGuides) {
  // Searching takes no heed of capitals, so "bolt" finds and replaces both words. The hexagon has
  // a radius of 10 and is 10 * Sqr(3) = 17.3 high. Without a fill it is hit in its middle only
  // when the last argument is True. The rectangle from 90 to 220 takes in the grid and the star
  // but not the texts. Of the two guides, the one at 90 degrees counts as vertical.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, b As Shape, s As Shape
Set a = ActiveLayer.CreateArtisticText(0, 0, "Bolt and bolt"): a.Name = "a"
Set b = ActiveLayer.CreateArtisticText(0, 50, "Nut"): b.Name = "b"
Check ActivePage.FindText("bolt").Name, "a"
Check ActiveSelectionRange.Count, 1
Check ActivePage.FindText("x") Is Nothing, True
ActivePage.ReplaceText "bolt", "Screw": Check ActivePage.FindText("Screw and Screw") Is a, True
Set s = ActiveLayer.CreateGridBoxes(100, 30, 130, 0, 3, 2): Check s.Shapes.Count, 6
Check s.SizeWidth, 30
Set s = ActiveLayer.CreatePolygon2(200, 0, 10, 6, 30, 5): Check Round(s.SizeHeight), 17
s.Name = "star": s.Fill.ApplyNoFill
Check ActivePage.SelectShapesAtPoint(200, 0, False) Is Nothing, True
Check ActivePage.SelectShapesAtPoint(200, 0, True).Name, "star"
Check ActivePage.SelectShapesFromRectangle(90, 40, 220, -20, False).Type, kvtPolygonShape
Check ActiveSelectionRange.Count, 2
ActiveLayer.CreateGuideAngle 0, 0, 90: ActiveLayer.CreateGuideAngle 0, 0, 30
Check ActivePage.Guides.Count, 2
Check ActivePage.Guides(kvtVerticalGuideline).Count, 1
s.Locked = True: ActivePage.UnlockAllShapes: Check s.Locked, False)"),
            "");
}

/// Whether it was cloned with its outline, in a group of groups, or alone.
TEST_F(AutomationLinks, ClonedTextRunsAlongTheChangedOutlineOfItsOriginal) {
  // The words are cloned in two ways, alone and two groups deep. Inside the big clone they must
  // run along the cloned wheel, 100 lower, and after that wheel is moved by -7 they are 107 lower.
  // The inner group is shape 2, as the small square was made later. The words that were cloned
  // alone have no wheel of their own and take the form of the original.
  EXPECT_EQ(answerOf(R"(Dim wheel As Shape, words As Shape, inner As Shape, other As Shape
Dim g As Shape, c As Shape, r As New ShapeRange, all As New ShapeRange
Set wheel = ActiveLayer.CreateRectangle2(100, 170, 40, 40): wheel.Name = "wheel"
Set words = ActiveLayer.CreateArtisticText(0, 0, "Turn"): words.Name = "words"
words.Text.FitToPath wheel: Set other = words.Clone(0, 50)
r.Add wheel: r.Add words: Set inner = r.Group
all.Add inner: all.Add ActiveLayer.CreateRectangle2(0, 100, 5, 5)
Set g = all.Group: Set c = g.Clone(0, -100)
wheel.SetSize 60, 20: wheel.Move 10, 0
Set inner = c.Shapes(2)
Check inner.Shapes("words").PositionX, words.PositionX
Check inner.Shapes("words").PositionY, words.PositionY - 100
wheel.Rotate 30
Check other.SizeHeight, words.SizeHeight
inner.Shapes("wheel").Move 0, -7
Check inner.Shapes("words").PositionY, words.PositionY - 107)"),
            "");
}

// Corner 1, on which both dimensions end, is cut away and all corners are rounded. So neither
// dimension has its node any more and both must hold on to the sides instead.
TEST_F(AutomationLinks, DimensionsOfRoundedAndNotchedCornersFollowTheSides) {
  // The notch takes the lower left corner up to 10, 10. Moving all nodes right of 70 by 20 shifts
  // the right side from 80 to 100, and the width must say so. The height runs along the left side
  // and stays 40.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, width As Shape, height As Shape
Set s = ActiveLayer.CreateRectangle2(0, 0, 80, 40): s.ConvertToCurves
Set width = ActiveLayer.CreateLinearDimension(0, s.SnapPoints(1), s.SnapPoints(4))
Set height = ActiveLayer.CreateLinearDimension(1, s.SnapPoints(1), s.SnapPoints(2))
ActiveLayer.CreateRectangle2(-5, -5, 15, 15).Trim s
Set s = ActivePage.FindShapes(Type:=kvtCurveShape)(1): s.Curve.Nodes.All.Fillet 2
Dim n As Node, right As New NodeRange
For Each n In s.Curve.Nodes
If n.PositionX > 70 Then right.Add n
Next
right.Move 20, 0
Check width.Dimension.TextShape.Text.Contents, 100
Check height.Dimension.TextShape.Text.Contents, 40)"),
            "");
}

/// The other part of the lower edge would meet the left one in the same place.
TEST_F(AutomationLinks, ADimensionOfANotchedCornerFollowsTheFootBesideIt) {
  // The first cut takes the lower left corner, the second one a piece from the middle of the lower
  // edge, which leaves two feet on the same height. The right foot is raised by 5. The height
  // belongs to the left one, next to the lost corner, and stays 80. Following the other foot would
  // give 75.
  EXPECT_EQ(answerOf(R"(Dim s As Shape, height As Shape, n As Node, foot As New NodeRange
Set s = ActiveLayer.CreateRectangle2(0, 0, 120, 80)
Set height = ActiveLayer.CreateLinearDimension(1, s.SnapPoints(1), s.SnapPoints(2))
Set s = ActiveLayer.CreateRectangle2(0, 0, 10, 15).Trim(s)
Set s = ActiveLayer.CreateRectangle2(40, 0, 40, 10).Trim(s)
For Each n In s.Curve.Nodes
If n.PositionX > 70 And n.PositionY < 1 Then foot.Add n
Next
foot.Move 0, 5
Check height.Dimension.TextShape.Text.Contents, 80)"),
            "");
}

// The centre of a circle is no node, so after a cut or a weld it has to be found from the nodes of
// the arc that came from the circle.
TEST_F(AutomationLinks, DimensionsToTheMiddleOfAHoleOrARoundEndFollowItsNodes) {
  // Moving the whole hole by 10 takes its centre from 20 to 30. In the second half the circle
  // forms the round end of a bar. Its nodes and those beside it move by 20, so the centre comes to
  // 80 while the radius stays 10, as both its ends go along.
  EXPECT_EQ(answerOf(R"(Dim plate As Shape, hole As Shape, x As Shape, radius As Shape
Set plate = ActiveLayer.CreateRectangle2(0, 0, 40, 40): Set hole = ActiveLayer.CreateEllipse2(20, 20, 5)
Set x = ActiveLayer.CreateLinearDimension(0, plate.SnapPoints(-7), hole.SnapPoints(-9))
hole.Trim plate
ActivePage.FindShapes(Type:=kvtCurveShape)(1).Curve.SubPaths(2).Nodes.All.Move 10, 5
Check x.Dimension.TextShape.Text.Contents, 30
ActivePage.Shapes.All.Delete
Set plate = ActiveLayer.CreateRectangle2(0, 14, 60, 12): Set hole = ActiveLayer.CreateEllipse2(60, 20, 10)
Set x = ActiveLayer.CreateLinearDimension(0, plate.SnapPoints(-7), hole.SnapPoints(-9))
Set radius = ActiveLayer.CreateLinearDimension(0, hole.SnapPoints(-9), hole.SnapPoints(-4))
Dim n As Node, head As New NodeRange
For Each n In plate.Weld(hole).Curve.Nodes
If n.PositionX > 40 Then head.Add n
Next
head.Move 20, 0
Check x.Dimension.TextShape.Text.Contents, 80
Check radius.Dimension.TextShape.Text.Contents, 10)"),
            "");
}

// Two nodes of the cloned part are moved by 20, which changes the shape in the clone alone. The
// dimension there must go from the 60 of the original to the 80 of its own part.
TEST_F(AutomationLinks, ADimensionInACloneMeasuresWhatIsReshapedThere) {
  EXPECT_EQ(answerOf(R"(Dim part As Shape, parts As New ShapeRange, c As Shape
Set part = ActiveLayer.CreateRectangle2(0, 0, 60, 40): part.ConvertToCurves
parts.Add part
parts.Add ActiveLayer.CreateLinearDimension(0, part.SnapPoints(1), part.SnapPoints(4))
Set c = parts.Group.Clone(100, 0)
c.Shapes(2).Curve.Nodes.Range(Array(3, 4)).Move 20, 0
Check c.Shapes(1).Dimension.TextShape.Text.Contents, 80)"),
            "");
}

// Changing how the figure looks or reads makes it the clone's own, but it must still measure, and
// not stay with the number it had at that moment.
TEST_F(AutomationLinks, ADimensionThatIsWrittenOtherwiseInACloneGoesOnMeasuringItsPart) {
  // Bold letters, a colour, words around the number and a suffix are tried in one clone each. The
  // original part then grows from 40 to 50, and all four must follow, with what was added to them.
  // Shape 2 on the page is the third clone, with "H7". Restoring its links takes these letters
  // away and leaves the plain 50.
  EXPECT_EQ(answerOf(R"(Dim part As Shape, parts As New ShapeRange, g As Shape, i, d(4) As Dimension
Set part = ActiveLayer.CreateRectangle2(0, 0, 40, 20): parts.Add part
parts.Add ActiveLayer.CreateLinearDimension(0, part.SnapPoints(-1), part.SnapPoints(-3), ShowUnits:=False)
Set g = parts.Group
For i = 1 To 4: Set d(i) = g.Clone(0, i * 60).Shapes(1).Dimension: Next
d(1).TextShape.Text.Story.Bold = True
d(2).TextShape.Fill.UniformColor = CreateRGBColor(200, 0, 0)
d(3).TextShape.Text.Contents = "40 H7"
d(4).Suffix = " mm"
part.SizeWidth = 50
Check d(1).TextShape.Text.Contents, 50
Check d(2).TextShape.Text.Contents, 50
Check d(3).TextShape.Text.Contents, "50 H7"
Check d(4).TextShape.Text.Contents, "50 mm"
Set g = ActivePage.Shapes(2): ActiveDocument.CreateSelection g: ActiveSelectionRange.RestoreCloneLinks 31
Check g.Shapes.Count, 2: Check g.Shapes(1).Dimension.TextShape.Text.Contents, 50)"),
            "");
}

// The inner clone is scaled by 0.6, so its part is just 18 wide on the page, but a clone tells the
// size of its original. That must outlast cloning the group around both and deleting the group it
// came from, when the original it pointed to is gone.
TEST_F(AutomationLinks, ASmallerCloneInACloneGoesOnTellingTheSizeOfItsOriginal) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As ShapeRange, s As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle2(0, 0, 30, 15): Set r = CreateShapeRange: r.Add a
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=20)
Set s = r.Group: s.Clone(0, 50).Stretch 0.6
Set s = ActivePage.Shapes.All.Group: Set c = s.Clone(50, 0): s.Delete
Answer = c.Shapes(1).Shapes(1).Dimension.TextShape.Text.Contents)"),
            "30");
}

TEST_F(AutomationLinks, DimensionsOfClonesTellTheSameAsTheirOriginalOnASheetOfAnotherScale) {
  // The shapes are pasted into a document where one millimetre on the sheet stands for two. The
  // original is shape 3, at the bottom, and its plate is made 30 wide, which is 60 at that scale.
  // Both clones must say 60 as well, also the one that is drawn three times as large.
  EXPECT_EQ(
      answerOf(R"(Dim plate As Shape, r As New ShapeRange, g As Shape, s As Shape, all As String
Set plate = ActiveLayer.CreateRectangle2(0, 0, 20, 10): r.Add plate
r.Add ActiveLayer.CreateLinearDimension(0, plate.SnapPoints(-1), plate.SnapPoints(-3), Precision:=0)
Set g = r.Group: g.Clone 40: g.Clone(80).Stretch 3
ActivePage.Shapes.All.Copy
CreateDocument.Unit = kvtMillimeter: ActiveDocument.WorldScale = 2: ActiveLayer.Paste
ActivePage.Shapes(3).Shapes(2).SizeWidth = 30
For Each s In ActivePage.Shapes: all = all & s.Shapes(1).Dimension.TextShape.Text.Contents & " ": Next
Check all, "60 60 60 ")"),
      "");
}

// The part and its dimension are cloned separately, so no group holds the two clones together.
TEST_F(AutomationLinks, ADimensionThatWasClonedBesideItsPartGoesOnFollowingWhenBothAreMoved) {
  for (const char* const step : {"both.Move 7, 3", "both.Rotate 20"}) {
    // After both were moved or turned together, the dimension must still take the prefix from its
    // original and still stand on the cloned part. The second is shown by moving that part alone
    // by 9, which has to take the dimension along.
    EXPECT_EQ(answerOf(R"(Dim a As Shape, size As Shape, own As Shape, both As New ShapeRange
Set a = ActiveLayer.CreateRectangle(0, 20, 40, 0)
Set size = ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=30)
both.Add a.Clone(0, 100): Set own = size.Clone(0, 100): both.Add own
)" + std::string(step) +
                       R"(
size.Dimension.Prefix = "about ": Check own.Dimension.TextShape.Text.Story.Text, "about 40"
Dim before As Double: before = own.PositionY
both(1).Move 0, 9: Check own.PositionY, before + 9)"),
              "")
        << step;
  }
}

// A duplicate of the part is put at the very back, which shifts the order of shapes from which the
// dimension could find its part.
TEST_F(AutomationLinks, ADimensionInACloneGoesOnMeasuringItsPartAndNotACopyBehindThat) {
  // The part in the last clone is widened to 50 while its duplicate stays 30 wide. The figure must
  // be "x50". It would be "x30" if the dimension had gone over to the duplicate.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, r As New ShapeRange, g As Shape, c As Shape, i As Long
Set a = ActiveLayer.CreateRectangle(0, 20, 30, 0): r.Add a
r.Add ActiveLayer.CreateLinearDimension(0, a.SnapPoints(-1), a.SnapPoints(-3), TextY:=40)
Set g = r.Group: For i = 1 To 6: Set c = g.Clone(0, 100 * i): Next
Set a = c.Shapes(2): a.Duplicate(0, -30).OrderToBack
c.Shapes(1).Dimension.Prefix = "x": a.SizeWidth = 50
Check c.Shapes(1).Dimension.TextShape.Text.Story.Text, "x50")"),
            "");
}

TEST_F(AutomationLinks, ADimensionThatIsMovedInACloneStaysOnItsPart) {
  // The dimension is tied to both sides of its part, so of the move by 5, 10 only the 10 has an
  // effect. The clone keeps this greater distance as its own and still follows the width of the
  // original part to 50.
  EXPECT_EQ(
      answerOf(R"(Dim part As Shape, parts As New ShapeRange, g As Shape, c As Shape, d As Shape
Set part = ActiveLayer.CreateRectangle2(0, 0, 40, 20): parts.Add part
parts.Add ActiveLayer.CreateLinearDimension(0, part.SnapPoints(-1), part.SnapPoints(-3), ShowUnits:=False)
Set g = parts.Group: Set c = g.Clone(100, 0): Set d = c.Shapes(1): d.Move 5, 10
Check d.PositionX, 100: Check d.PositionY, g.Shapes(1).PositionY + 10
part.SizeWidth = 50: Check d.SizeWidth, 50: Check d.Dimension.TextShape.Text.Contents, 50)"),
      "");
}

// Combining or trimming makes one shape of two. A clone whose rectangle has round corners of its
// own can't take over the new outline without losing these, so it keeps both its parts.
TEST_F(AutomationLinks, ACloneWithCornersOfItsOwnKeepsTheHoleThatItsOriginalGets) {
  for (const char* const cut : {"parts.Combine", "parts(2).Trim parts(1)"}) {
    // The plain clone goes along and has 1 shape, like the original. In the other one the circle
    // remains as a shape for itself, on top and 8 wide.
    EXPECT_EQ(answerOf(R"(Dim parts As New ShapeRange, g As Shape, c As Shape, d As Shape
parts.Add ActiveLayer.CreateRectangle2(0, 0, 40, 20): parts.Add ActiveLayer.CreateEllipse2(10, 10, 4)
Set g = parts.Group: Set c = g.Clone(50): Set d = g.Clone(100): c.Shapes(2).Rectangle.SetRadius 3
)" + std::string(cut) + R"(
Check g.Shapes.Count, 1: Check d.Shapes.Count, 1
Check c.Shapes.Count, 2: Check c.Shapes(1).SizeWidth, 8)"),
              "")
        << cut;
  }
}

// The original has no counterpart any more for words that were made the clone's own, so their
// place among the other shapes has to be kept when the original is put in another order or its
// parts are joined.
TEST_F(AutomationLinks, WordsThatOnlyACloneHasStayOnWhatTheyStandOn) {
  // The five changes reorder, resize, group, combine and weld the circles around the words. In
  // each case the clone gets a new or moved circle that could cover them.
  for (const char* const change :
       {"g.Shapes(1).OrderToBack", "g.Shapes(1).OrderBackOne: g.Shapes(2).SizeWidth = 18",
        "parts.Remove 2: parts.Group", "parts.Remove 2: parts.Combine", "parts(3).Weld parts(1)"}) {
    // The second circle is larger and is put in front of the original words, which brings it into
    // the group as its third shape. In the clone "STOP" must be on top all the same.
    EXPECT_EQ(answerOf(R"(Dim parts As New ShapeRange, g As Shape, c As Shape
parts.Add ActiveLayer.CreateEllipse2(10, 10, 8)
parts.Add ActiveLayer.CreateArtisticText(5, 9, "START")
Set g = parts.Group: Set c = g.Clone(50)
c.Shapes(1).BreakApart: c.Shapes(1).Text.Story.Text = "STOP"
parts.Add ActiveLayer.CreateEllipse2(10, 10, 10): parts(3).OrderFrontOf parts(2)
Check g.Shapes.Count, 3
)" + std::string(change) +
                       R"(
Check c.Shapes(1).Type, kvtTextShape: Check c.Shapes(1).Text.Story.Text, "STOP")"),
              "")
        << change;
  }
}

TEST_F(AutomationLinks, ACloneInAnOrderOfItsOwnIsNotCoveredByAPlateBehindItsOriginal) {
  // The clone has its rectangle in front, the other way round than the original. The plate, 40
  // wide, first comes in front of everything and is the top shape in the clone too. At the back of
  // the original it must also go to the back of the clone, behind both others, which keep their
  // own order of 20 and 16. Sending a part of the original to the back and to the front again must
  // not disturb that order either.
  EXPECT_EQ(answerOf(R"(Dim parts As New ShapeRange, g As Shape, c As Shape, plate As Shape
parts.Add ActiveLayer.CreateRectangle2(0, 0, 20, 20): parts.Add ActiveLayer.CreateEllipse2(20, 10, 8)
Set g = parts.Group: Set c = g.Clone(60): c.Shapes(2).OrderToFront
Set plate = ActiveLayer.CreateRectangle2(-5, -5, 40, 30)
plate.OrderFrontOf parts(2): Check c.Shapes(1).SizeWidth, 40
plate.OrderToBack: Check g.Shapes(3).SizeWidth, 40
Check c.Shapes(1).SizeWidth, 20: Check c.Shapes(2).SizeWidth, 16: Check c.Shapes(3).SizeWidth, 40
parts(2).OrderToBack: parts(2).OrderToFront
Check c.Shapes(1).SizeWidth, 20: Check c.Shapes(2).SizeWidth, 16)"),
            "");
}

TEST_F(AutomationLinks, ANewPartStaysBelowWhatWasBroughtToTheFrontInAClone) {
  // The rectangles are 10, 20 and 30 wide, the last one on top. The clone has brought the one of
  // 20 to the front. The new one of 25 comes right in front of that in the original, but in the
  // clone this would put it on top of everything. It goes where it lies among the others instead,
  // below 30 and above 10.
  EXPECT_EQ(answerOf(R"(Dim parts As New ShapeRange, g As Shape, c As Shape, i As Long
For i = 1 To 3: parts.Add ActiveLayer.CreateRectangle2(0, 0, i * 10, 20): Next
Set g = parts.Group: Set c = g.Clone(60): c.Shapes(2).OrderToFront
ActiveLayer.CreateRectangle2(0, 0, 25, 20).OrderFrontOf parts(2)
Check c.Shapes(1).SizeWidth, 20: Check c.Shapes(2).SizeWidth, 30
Check c.Shapes(3).SizeWidth, 25: Check c.Shapes(4).SizeWidth, 10)"),
            "");
}

TEST_F(AutomationLinks, WhatWasBroughtToTheFrontInACloneStaysThereWhenThatIsPasted) {
  // The clone is copied, cut, duplicated while its original is on the clipboard, or taken along
  // with the whole page into a new document.
  for (const char* const way :
       {"c.Copy: ActiveLayer.Paste", "c.Cut: ActiveLayer.Paste", "g.Copy: c.Duplicate",
        "ActivePage.Shapes.All.Copy: CreateDocument: ActiveLayer.Paste"}) {
    // The smallest rectangle was brought to the front in the clone, so the top shape of whatever
    // comes out must be 10 wide. The order of the original would give 30. The unit is set once
    // more because the new document may have another one.
    EXPECT_EQ(answerOf(R"(Dim parts As New ShapeRange, g As Shape, c As Shape, i As Long
For i = 1 To 3: parts.Add ActiveLayer.CreateRectangle2(0, 0, i * 10, 20): Next
Set g = parts.Group: Set c = g.Clone(60): c.Shapes(3).OrderToFront
)" + std::string(way) + R"(
ActiveDocument.Unit = kvtMillimeter: Check ActivePage.Shapes(1).Shapes(1).SizeWidth, 10)"),
              "")
        << way;
  }
}

// As long as there is a contour, Separate takes only that off and the clone goes on following, to
// 30. Called again with no effect left, it ends the link itself, so the clone stays at 30 when the
// original gets 40.
TEST_F(AutomationLinks, ClonesGoOnFollowingWhenAnEffectIsSeparatedFromTheirOriginal) {
  EXPECT_EQ(answerOf(R"(Dim a As Shape, c As Shape
Set a = ActiveLayer.CreateRectangle2(0, 0, 20, 20): Set c = a.Clone(60)
a.CreateContour: a.Separate: a.SizeWidth = 30: Check c.SizeWidth, 30
a.Separate: a.SizeWidth = 40: Check c.SizeWidth, 30)"),
            "");
}

// Corners and size are followed separately. One clone has a radius of its own and the other has
// become a curve.
TEST_F(AutomationLinks, ACloneWithCornersOfItsOwnStaysAsLargeWhenThoseOfItsOriginalAreRounded) {
  // The original doubles its width and then gets round corners. Both clones must be 80 wide,
  // although neither can take over the new outline, and the first one keeps its radius of 3
  // instead of 5.
  EXPECT_EQ(answerOf(R"(Dim a As Shape, rounded As Shape, bent As Shape
Set a = ActiveLayer.CreateRectangle2(0, 0, 40, 20)
Set rounded = a.Clone(0, 50): rounded.Rectangle.SetRadius 3
Set bent = a.Clone(0, 100): bent.ConvertToCurves
a.SizeWidth = 80: a.Rectangle.SetRadius 5
Check rounded.SizeWidth, 80: Check rounded.Rectangle.CornerRadius1, 3: Check bent.SizeWidth, 80)"),
            "");
}
