// Macros that measure, build and change curves.
#include "TestData.h"
#include "base/Files.h"
#include "document/Node.h"
#include "document/operations/Transforms.h"
#include "names/commands.h"
#include "src/automation/MacroAnswer.h"
#include "src/states/Hand.h"
#include "tools/node/EditedCurve.h"
#include "tools/node/NodeTool.h"

namespace {

/// In millimetres: `w` runs from (0, 5) straight to (30, 5), in a quarter of a circle to (40, 15)
/// and straight up to (40, 45). `b` is a closed box from (0, 10) over (20, 10) and (20, 0) to (0,
/// 0). Both belong to shapes; that of `b` is selected.
constexpr auto curves = R"(Dim c As Curve, w As Curve, b As Curve, s As Segment, n As Node
Dim p As SubPath, r As NodeRange, x As Double, y As Double, t As Double, e() As CurveElement
Set c = ActiveDocument.CreateCurve: Set p = c.CreateSubPath(0, 5)
p.AppendLineSegment 30, 5
p.AppendCurveSegment 40, 15, 5.5228, 0, 5.5228, -90
p.AppendLineSegment 40, 45
Set w = ActiveLayer.CreateCurve(c).Curve
Set c = CreateCurve(ActiveDocument): Set p = c.CreateSubPath(0, 10)
p.AppendLineSegment 20, 10: p.AppendLineSegment 20, 0: p.AppendLineSegment 0, 0: p.Closed = True
Set b = ActiveLayer.CreateCurve(c).Curve
)";

// Runs short macros on two curves that are made anew for each of them. Since w and b are declared
// and built before the lines of a case, a case can use them at once and doesn't depend on what an
// earlier one did to its own curves.
struct CurveTest : MacroTest {
  /// Of a fault its text alone.
  std::string told(const std::string& lines) {
    // The shapes are added to the same drawing each time, so it fills up from case to case. Cases
    // that count shapes have to compare with a count taken before.
    const std::string answer = answerOf(curves + lines);
    // Cuts at the first colon with a space, which drops what stands before the text of a fault. A
    // proper answer must therefore not contain that pair; the cases join their values with spaces
    // or a slash.
    const auto text = answer.find(": ");
    return text == std::string::npos ? answer : answer.substr(text + 2);
  }

  // Lines that follow the common beginning, and the text they must give, be it an answer or a
  // fault.
  struct Case {
    const char* lines;
    const char* answer;
  };
  void expect(std::initializer_list<Case> cases) {
    // The lines are printed with a failure, as all cases of a test share one place in the source.
    for (const Case& each : cases) EXPECT_EQ(told(each.lines), each.answer) << each.lines;
  }
};

}  // namespace

TEST_F(CurveTest, JointsAndSelectionsThatChangeNothingElse) {
  // Node 2 of the first case lies between arms of 180 and 0 degrees, so making it smooth changes
  // its type and has nothing to move. A locked rectangle refuses a new radius with the general
  // text about objects that can't be changed.
  expect({
      // The arms lie in line already.
      {"Set p = ActiveDocument.CreateCurve.CreateSubPath(0, 0)\np.AppendCurveSegment 30, 0, 10, 0, "
       "10, 180\np.AppendCurveSegment 60, 0, 10, 0, 10, 180\nSet n = p.Nodes(2)\n"
       "n.Type = kvtSmoothNode\nAnswer = n.Type",
       "1"},
      {"Answer = ActiveSelection.DisplayCurve.Length",
       "This can be done with a single object alone."},
      {"Set q = ActiveLayer.CreateRectangle(0, 9, 9, 0)\nq.Locked = True\nq.Rectangle.SetRadius 1",
       "There is no object that could be changed. Locked ones stay as they are, "
       "and those that this frame does not show. What symbols and rollovers show is changed by "
       "\"Edit symbol\" and \"Edit rollover\"."},
      {"b.Nodes(2).Selected = True\nAnswer = b.Nodes(1).Selected & b.Nodes(2).Selected",
       "FalseTrue"},
  });
}

// Places count from 1, within the subpath for Index and through the whole curve for AbsoluteIndex.
// In a closed subpath the neighbours go round: node 1 of the box follows node 4 and ends segment
// 4. In an open one, node 1 has no segment before it.
TEST_F(CurveTest, TellsWhatACurveIsMadeOf) {
  // After b is appended to w, its first node is 1 in subpath 2 and 5 in all, since w has four. The
  // sum of 120 is 110 from the X of w's nodes and 10 from the end nodes 2, 3, 4 and 1 of the box.
  // IsOnCurve gives 1 on the line, 2 inside and 0 outside.
  expect({
      {"Answer = b.Nodes.Count & b.Segments.Count & b.SubPaths.Count & b.Closed & w.Closed",
       "441TrueFalse"},
      {"Set n = b.Nodes(1): Answer = n.Previous.Index & n.Segment.Index & n.NextSegment.Index & "
       "n.IsEnding",
       "441False"},
      {"Set n = w.Nodes(1): Answer = (n.Segment Is Nothing) & n.IsEnding & n.Next.PositionX",
       "TrueTrue30"},
      {"w.AppendCurve b: Set n = w.Nodes(5)\n"
       "Answer = n.Index & n.SubPathIndex & n.AbsoluteIndex & n.Next.Index & n.Previous.Index & "
       "w.Segments(4).SubPathIndex & w.SubPaths(2).Previous.Index",
       "1252421"},
      {"For Each n In w.Nodes: t = t + n.PositionX: Next\n"
       "For Each s In b.SubPaths(1).Segments: t = t + s.EndNode.Index: Next: Answer = t",
       "120"},
      {"Answer = w.IsOnCurve(30, 5, 0) & b.IsOnCurve(10, 5, 1) & b.IsOnCurve(25, 5, 1)", "120"},
      {"Answer = w.Nodes(1).GetDistanceFrom(w.Nodes(4))", "56.5685424949238"},
  });
}

// The measures follow from the shape: w is 30 + 15.71 + 30 = 75.71 long, where 15.71 is a quarter
// of a circle with radius 10.
TEST_F(CurveTest, MeasuresAlongLinesAndCurves) {
  // The middle of the arc lies at 45 degrees from its centre (30, 15), so at (37.07, 7.93), with a
  // curvature of 1/10. A length of 55.708 is the first line, the arc and 10 more, which is (40,
  // 25). A length of 100 is past the end: no segment is found, and 24.29 is what remains beyond
  // 75.71.
  expect({
      {"Answer = Round(w.Length, 2) & \" \" & Round(w.Segments(2).Length, 2) & \" \" & b.Length",
       "75.71 15.71 60"},
      {"Set s = w.Segments(2): s.GetPointAt x, y, 0.5, kvtFractionOffset\n"
       "Answer = Round(x, 2) & \" \" & Round(y, 2) & \" \" & Round(s.GetTangentAt(0.5, 1)) & \" \" "
       "& Round(s.GetPerpendicularAt(0.5, 1)) & \" \" & Round(s.GetCurvatureAt(0.5, 1), 2)",
       "37.07 7.93 45 135 0.1"},
      {"Set p = w.SubPaths(1): p.GetPointAt x, y, 55.708: Answer = Round(x) & \" \" & Round(y)\n"
       "Answer = Answer & \" \" & p.GetSegmentAt(1, kvtFractionOffset, t).Index & t",
       "40 25 31"},
      {"Answer = w.SubPaths(1).FindSegmentAtLength(100, s, t, x) & Round(x, 2) & (s Is Nothing)",
       "False24.29True"},
      // At nodes of one and of both.
      {"Set p = ActiveLayer.CreateRectangle2(10, 10, 60, 40).DisplayCurve.SubPaths(1)\n"
       "Answer = p.GetIntersections(ActiveLayer.CreateEllipse2(70, 30, "
       "20).DisplayCurve.SubPaths(1))"
       ".Count & p.GetIntersections(ActiveLayer.CreateLineSegment(0, 10, 99, 10).Curve.SubPaths(1))"
       ".Count",
       "22"},
      {"With w.SubPaths(1).GetIntersections(b.SubPaths(1))\n"
       "Answer = .Count & \" \" & .Item(1).Offset & \" \" & .Item(-11).PositionX & "
       ".Item(-2).Offset: End With",
       "2 0 200"},
      {"Set s = w.Segments(2): Answer = s.FindTangentPointsAtAngle(45, x, y, kvtParameterOffset) & "
       "Round(x, 3) & s.FindInflectionPoints(x, y)",
       "10.50"},
      {"Set s = w.Segments(2): Answer = s.StartingControlPointAngle & \" \" & "
       "s.EndingControlPointAngle & \" \" & w.Segments(3).EndingControlPointAngle",
       "0 -90 -90"},
  });
}

// Each line changes a path and reads back at once what became of it, as places and counts shift
// with the change.
TEST_F(CurveTest, ChangesPathsOneStepAtATime) {
  // Breaking the closed box open leaves one subpath, now with 6 nodes: the new place counts twice.
  // Breaking the open w gives a second subpath. Rounding a corner by 2 takes 4 from the length and
  // adds a quarter circle of 3.14, hence 59.14. At a symmetrical node at (30, 5), a control point
  // at (33, 6) puts the other at (27, 4). A line appended to a closed subpath makes its end the
  // new first node, and the subpath stays closed.
  expect({
      {"Set n = w.Segments(1).AddNodeAt(10): Answer = n.Index & n.PositionX & w.Nodes.Count",
       "2105"},
      {"Set n = b.Segments(1).BreakApartAt(5)\n"
       "Answer = n.SubPathIndex & n.PositionX & b.Closed & b.Nodes.Count",
       "15False6"},
      {"Set n = w.SubPaths(1).BreakApartAt(10): Answer = n.SubPathIndex & w.SubPaths.Count", "22"},
      {"w.Nodes(4).ConnectWith w.Nodes(1): Answer = w.Closed & w.Segments.Count", "True4"},
      {"w.Nodes(1).ExtendWith b.Nodes(1).SubPath.BreakApartAt(0), True: Answer = 1",
       "This is not possible here."},
      {"b.Nodes(2).Delete: Answer = b.Nodes.Count & b.Length", "352.3606797749979"},
      {"Answer = b.Nodes(2).Fillet(2) & b.Nodes.Count & Round(b.Length, 2)", "True559.14"},
      {"Set s = b.Segments(1): s.Type = kvtCurveSegment: s.StartingControlPointAngle = 90\n"
       "Answer = Round(s.StartingControlPointY, 2)",
       "16.67"},
      {"w.Segments(1).Type = kvtCurveSegment: w.Nodes(2).Type = kvtSymmetricalNode\n"
       "w.Segments(2).SetStartingControlPointPosition 33, 6\n"
       "Answer = w.Segments(1).EndingControlPointX & w.Segments(1).EndingControlPointY",
       "274"},
      // A line holds no control point back.
      {"w.Nodes(2).Type = kvtSmoothNode: w.Segments(2).SetStartingControlPointPosition 33, 12\n"
       "Answer = w.Segments(2).StartingControlPointX & w.Segments(2).StartingControlPointY",
       "3312"},
      {"Set p = b.SubPaths(1): p.AppendLineSegment 0, 20: Answer = p.Closed & b.Nodes(1).PositionY "
       "& "
       "b.Nodes.Count",
       "True205"},
      {"w.SubPaths(1).ReverseDirection: Answer = w.Nodes(1).PositionY", "45"},
      {"w.SubPaths(1).Delete\nOn Error Resume Next: x = w.Length: Answer = Hex(Err.Number)",
       "80040100"},
  });
  // The last call alone comes back.
  ASSERT_TRUE(program.command(cmd::undo));
  // Each call in a macro is a step of its own: Undo takes back SetPosition and leaves Move. The
  // first node is then at (1, 7) and the second still at X 30, which reads as 1, 7 and 30.
  EXPECT_EQ(told("w.Nodes(1).Move 1, 2: w.Nodes(2).SetPosition 3, 4: ActiveDocument.Undo\n"
                 "Answer = w.Nodes(1).PositionX & w.Nodes(1).PositionY & w.Nodes(2).PositionX"),
            "1730");
}

// Coordinates that macros give are those of the page, even where the shape has been turned and its
// own axes point elsewhere.
TEST_F(CurveTest, MovesAlongThePageAlsoWhatIsTurned) {
  const Hand hand(program);
  // Run for the two curves alone; the box is left selected, and that is what is turned next.
  told("");
  ASSERT_TRUE(LogDistortRotate(program.document(), 90 * angleUnitsPerDegree, {}));
  // The turn takes the first node from (0, 10) to (-10, 0). Moving by (3, 0) gives X -7, and
  // moving the subpath by (0, 5) gives Y 5. Another 90 degrees about the origin take (-7, 5) to
  // (-5, -7), hence the last -7.
  EXPECT_EQ(
      answerOf("With ActiveShape.Curve\nAnswer = Round(.Nodes(1).PositionX) & \" \"\n"
               ".Nodes(1).Move 3, 0: Answer = Answer & Round(.Nodes(1).PositionX) & \" \"\n"
               ".SubPaths(1).Move 0, 5: Answer = Answer & Round(.Nodes(1).PositionY) & \" \"\n"
               ".Nodes.All.Rotate 90, True: Answer = Answer & Round(.Nodes(1).PositionY)\n"
               "End With"),
      "-10 -7 5 -7");
}

// Ranges follow the nodes they hold: after a change that adds nodes, the range counts the new ones
// as well.
TEST_F(CurveTest, ChangesSetsOfNodesAndSegments) {
  // In a list of places, -1 is the last node, so Array(1, -1) takes nodes 1 and 4, the left side
  // of the box, which is 10 high. Rounding the three corners other than the first makes six nodes
  // in the range and seven in the curve. The type of a range of segments is 2 where lines and
  // curves are mixed. Deleting all nodes takes the shape away, and a single Undo brings it back.
  expect({
      {"Set r = b.Nodes.Range(Array(1, -1)): r.Move -5, 0\n"
       "Answer = r.Count & r(2).Index & r.SizeHeight & \" \" & r.PositionX & b.Nodes(2).PositionX",
       "2410 -520"},
      {"Set r = b.Nodes.AllExcluding(Array(1)): r.Fillet 2: Answer = r.Count & b.Nodes.Count",
       "67"},
      {"Set r = b.Nodes.All: r.Add w.Nodes(1)", "These belong to different curves."},
      {"Set r = CreateNodeRange: r.Add b.Nodes(2): r.Add b.Nodes(2): r.AddRange b.Nodes.All\n"
       "Answer = r.Count & r.Type: r.RemoveRange r: Answer = Answer & r.Count & (r.Parent Is "
       "Nothing)",
       "500True"},
      {"b.Segments.Range(Array(1, 3)).AddNodes: Answer = b.Nodes.Count & b.Segments.All.Type & "
       "b.Segments.All.Length",
       "6060"},
      {"Answer = w.Nodes.All.SegmentRange.Count & b.Segments.All.NodeRange.Count & "
       "w.Segments.All.Type",
       "342"},
      {"x = ActiveLayer.Shapes.Count: Set r = b.Nodes.All: r.Delete: ActiveDocument.Undo\n"
       "Answer = ActiveLayer.Shapes.Count = x",
       "True"},
      {"b.Nodes.All.Delete\nOn Error Resume Next: x = b.Length: Answer = Err.Number <> 0", "True"},
      // The first that is not there ends the list.
      {"Answer = b.Nodes.Range(Array(2, 0, 3)).Count & b.Segments.Range(Array(5)).Count", "10"},
      // No corner is that large.
      {"Set r = b.Nodes.All: r.Fillet 50: r.Chamfer 50, 50: Answer = r.Count & b.Nodes.Count",
       "44"},
  });
}

TEST_F(CurveTest, SnapPointsAreNodesAndTheMiddleOfWhatIsNoCurve) {
  // Place 3 of the line is its middle at X 5, although Count gives only the two nodes. Place -11
  // is the last node, at X 10. The locked ellipse refuses a new direction and keeps its angles of
  // 0 and 90.
  EXPECT_EQ(answerOf(R"(Dim l As Shape, q As Shape, g As Shape, e As Shape, n As New NodeRange
Set l = ActiveLayer.CreateLineSegment(0, 0, 10, 0): Set q = ActiveLayer.CreateRectangle(0, 30, 10, 20)
Check l.SnapPoints.Count, 2: Check Round(l.SnapPoints(3).PositionX), 5
Check l.SnapPoints(-11).PositionX, 10
Check q.SnapPoints(-11).PositionY, q.SnapPoints(4).PositionY
ActiveDocument.CreateSelection l, q: Set g = ActiveSelection.Group
Check g.SnapPoints.Count, 7
Check CreateSnapPoint(1, 2).Node Is Nothing, True
n.Add l.Curve.Nodes(2): Check n.Count, 1
Set e = ActiveLayer.CreateEllipse2(10, 20, 5, 5, 0, 90): e.Locked = True
On Error Resume Next: e.Ellipse.Clockwise = True: Check Err.Number <> 0, True
Check e.Ellipse.StartAngle, 0: Check e.Ellipse.EndAngle, 90)"),
            "");
}

// What a macro selects must be the same selection that the node tool shows, in both directions:
// first made before the tool is chosen, then changed while it is in use.
TEST_F(CurveTest, NodesChosenByMacrosAreChosenInTheNodeTool) {
  // Adding node 3 keeps node 2 selected, so the count is 2.
  EXPECT_EQ(told("b.Nodes(2).Selected = True: b.Nodes.Range(Array(3)).AddToSelection\n"
                 "Answer = b.Selection.Count & b.Nodes(3).Selected & b.Nodes(1).Selected"),
            "2TrueFalse");
  ASSERT_TRUE(program.command(cmd::nodeTool));
  ASSERT_TRUE(editedCurve());
  // Macros count nodes from 1 and the path counts from 0, so types[1] is node 2.
  EXPECT_TRUE(editedCurve()->path().types[1].isEnabled());
  // The count is read before SelectOnly, so it still tells of nodes 2 and 3.
  EXPECT_EQ(answerOf("With ActiveShape.Curve\nAnswer = .SubPaths(1).Selection.Count\n"
                     ".Nodes(1).SelectOnly: End With"),
            "2");
  // The edited curve is asked for anew, as the macro has changed the selection since.
  EXPECT_TRUE(editedCurve()->path().types[0].isEnabled());
  EXPECT_FALSE(editedCurve()->path().types[1].isEnabled());
}

// A curve can be read as an array of elements, changed there and written back, also to another
// curve.
TEST_F(CurveTest, PathsComeAndGoAsRecords) {
  // The array counts from 0. The box gives five elements, 0 to 4, as the last one leads back to
  // its start, and w becomes closed when it is given them. A control point with no node after it
  // makes no path, nor does an array that holds something else. A curve without subpaths gives no
  // shape.
  expect({
      {"v = b.GetElements: Answer = v(1).PositionX & v(2).PositionX & v(2).ElementType", "20201"},
      {"e = b.GetElements: Answer = UBound(e) & e(1).PositionX & e(4).ElementType\n"
       "e(1).PositionX = 25: Answer = Answer & w.SetElements(e) & w.Closed & w.Nodes(2).PositionX",
       "42011True25"},
      {"ReDim e(2): e(0).PositionX = 1: e(1).ElementType = 1: e(2).ElementType = 1\n"
       "Set p = w.AppendSubPathFromElements(e): Answer = p.Index & p.Nodes.Count & "
       "w.SubPaths.Count",
       "232"},
      {"ReDim e(1): e(1).ElementType = 2: Set c = ActiveDocument.CreateCurveFromArray(e)",
       "These elements do not make up a path."},
      {"e = b.GetElements: w.SetElements Array(e(1), 5)", "These elements do not make up a path."},
      {"c.CopyAssign w: Set c = c.GetCopy: Answer = c.Nodes.Count: Set c = CreateCurve\n"
       "Answer = Answer & (ActiveLayer.CreateCurve(c) Is Nothing)",
       "4True"},
  });
}

TEST_F(CurveTest, SubpathsBecomeShapesOfTheirOwn) {
  // Extract returns the shape made of the subpath, here the former w with four nodes, the second
  // at X 30. The argument receives the shape that it was taken from, which is the closed box.
  EXPECT_EQ(told("Dim o As Shape: b.AppendCurve w: With b.SubPaths(2).Extract(o)\n"
                 "Answer = .Curve.Nodes.Count & \" \" & .Curve.Nodes(2).PositionX & o.Curve.Closed"
                 "\nEnd With"),
            "4 30True");
  // The two shapes from the beginning and the extracted one: appending w to b had copied it and
  // left its own shape in place.
  EXPECT_EQ(Hand(program).objects().size(), 3u);
}

// Faults have to name what is wrong in words that a writer of macros can use, so the texts
// themselves are compared.
TEST_F(CurveTest, RefusesWhatCannotBe) {
  // A node object remembers its place and not the node: after node 1 of four is deleted, the
  // object for node 4 has nothing to stand for. An offset of 31 is too long for the first segment,
  // which measures 30. A rectangle has a DisplayCurve that can be read but not changed, and no
  // Curve.
  expect({
      {"Set n = b.Nodes(0)", "Index must be from 1 to 4."},
      {"Set n = b.Nodes(4): b.Nodes(1).Delete: Answer = n.Index", "There is no node 4 here."},
      {"b.Nodes(1).JoinWith b.Nodes(2)", "Only the ends of open subpaths can be brought together."},
      {"w.Nodes(1).JoinWith b.Nodes(1)", "These belong to different curves."},
      {"w.Nodes(1).BreakApart", "This is not possible here."},
      {"w.Segments(1).GetPointAt x, y, 31", "The line is not as long as that."},
      {"w.Segments(1).GetPointAt x, y, -1", "The line is not as long as that."},
      {"w.Segments(1).StartingControlPointX = 1", "A straight segment has no control points."},
      {"x = c.CreateSubPath(0, 0).Length", "This subpath has no segment yet."},
      {"ActiveShape.DisplayCurve.Nodes(1).Move 1, 1",
       "This cannot be done with an object of this kind."},
      {"Set b = ActiveLayer.CreateRectangle(0, 1, 1, 0).Curve",
       "This cannot be done with an object of this kind."},
      {"ActiveShape.Delete: x = b.Nodes(1).PositionX", "What this object stands for is gone."},
  });
}

// Shapes with measures of their own are changed through these, and what one setting means depends
// on the others.
TEST_F(CurveTest, RectanglesEllipsesAndPolygonsKeepTheirMeasures) {
  // A rectangle of 30 by 20 allows radii up to 10, so 11 is refused, and a radius of 5 is a
  // roundness of 50. Setting a single corner makes EqualCorners False until SetRadius sets all
  // four. With 9 sides the sharpness goes up to 3; it is kept while the type is a plain polygon
  // and is there again when it becomes a star. A star with 9 sides has 18 nodes.
  expect({
      {"With ActiveLayer.CreateRectangle(0, 20, 30, 0).Rectangle\n"
       ".CornerRoundness1 = 33: Answer = .CornerRoundness1 & .EqualCorners & .MaxRadius\n"
       ".SetRadius 5: Answer = Answer & .CornerRadius3 & .EqualCorners & .CornerRoundness4\n"
       ".CornerRadius2 = 11: End With",
       "A radius can be half of the shorter side at most."},
      {"With ActiveLayer.CreateRectangle(0, 20, 30, 0).Rectangle\n"
       ".CornerRoundness1 = 33: Answer = .CornerRoundness1 & .EqualCorners & .MaxRadius\n"
       ".SetRadius 5: Answer = Answer & .CornerRadius3 & .EqualCorners & .CornerRoundness4: End "
       "With",
       "33False105True50"},
      {"With ActiveLayer.CreateEllipse2(10, 20, 5, 3).Ellipse\n"
       "Answer = .CenterX & .Radius2 & .Type: .Type = kvtPie: .StartAngle = 30: .EndAngle = 120\n"
       ".Clockwise = True: Answer = Answer & \" \" & .StartAngle & .EndAngle & .Type & .Clockwise\n"
       ".CenterX = 12: Answer = Answer & \" \" & .CenterX & .CenterY\n"
       ".SetRadii 4: Answer = Answer & \" \" & .Radius1 & .Radius2: End With",
       "1030 301202True 1220 44"},
      {"With ActiveLayer.CreatePolygon(0, 20, 20, 0, 6).Polygon\n"
       "Answer = .Type & .Sides: .Sides = 9: .Type = kvtStar: .Sharpness = 3\n"
       "Answer = Answer & .Type & .Sides & .Sharpness: .Sharpness = 4: End With",
       "Sharpness must be from 1 to 3."},
      // A slice stays one while its ends meet, and a whole ellipse knows where it was open.
      {"With ActiveLayer.CreateEllipse2(10, 20, 5, 5, 0, 270, True).Ellipse\n"
       ".StartAngle = 270: .EndAngle = 300: Answer = .Type & \" \" & .StartAngle & \" \" & "
       ".EndAngle\n"
       ".Type = kvtEllipse: .EndAngle = 290: .Type = kvtArc: .Clockwise = True: Answer = Answer & "
       "\"/\" & .Type & \" \" & .StartAngle & \" \" & .EndAngle & .Clockwise: End With",
       "2 270 300/1 270 290True"},
      {"Dim star As Shape: Set star = ActiveLayer.CreatePolygon2(0, 0, 10, 7, 0, 4)\n"
       "Answer = star.DisplayCurve.Nodes.Count & \" \" & Round(star.DisplayCurve.Length)\n"
       "Set star = ActiveLayer.CreatePolygon2(0, 0, 10, 7, 0, 4, True, 2)\n"
       "Answer = Answer & \" \" & star.DisplayCurve.Nodes.Count & \" \" & "
       "Round(star.DisplayCurve.Length)\n"
       "star.Polygon.Sides = 9: Answer = Answer & \" \" & star.Polygon.Type & "
       "star.DisplayCurve.Nodes.Count",
       "14 93 14 139 118"},
      {"With ActiveLayer.CreatePolygon(0, 20, 20, 0, 9).Polygon\n"
       ".Sharpness = 2: Answer = .Type: .Type = kvtStar\n"
       "Answer = Answer & .Type & .Sharpness: .Sharpness = 3: .Type = kvtPolygon: .Type = kvtStar\n"
       "Answer = Answer & .Sharpness: End With",
       "0123"},
  });
}

// Runs the sample as it is, so that a change to what macros can do shows if it breaks it.
TEST_F(CurveTest, ASampleDrawsAGearOfTheRightMeasures) {
  // Reads at most 65536 bytes. The path starts from the folder of the test data, so the samples
  // have to stay at the same distance from it.
  const auto sample =
      readFile(std::string(testData) + "/../../../samples/macros/Gear.bas", 1 << 16);
  ASSERT_TRUE(sample);
  WVBAApp& host = WVBAApp::instance();
  ASSERT_TRUE(host.InitVBA(true));
  // This is a project for all drawings and not that of the document, so the sample has to work on
  // whatever drawing is active.
  macros::HostedProject& project = *host.globals().all().front();
  // As wide as a tooth is at the pitch circle, told by where its flanks cross that.
  project.change({project.content().modules.front(),
                  {.name = "Gears", .text = *sample},
                  {.name = "Tests", .text = R"(Function Answer()
Dim g As Shape, p As SubPath, c As CrossPoints, x As Double
ActiveDocument.WorldScale = 2
Answer = Round(Gear(2, 24, 20).SizeWidth, 3) & " "
ActiveDocument.WorldScale = 1
Set g = Gear(2, 24, 20): Answer = Answer & Round(g.SizeWidth, 3) & " " & g.Curve.SubPaths.Count
For Each p In g.Curve.SubPaths
Answer = Answer & " " & Round(p.Nodes.All.SizeHeight, 2)
If p.Nodes.Count > 99 Then
Set c = p.GetIntersections(ActiveLayer.CreateEllipse2(0, 0, 24).DisplayCurve.SubPaths(1))
x = Sqr((c(1).PositionX - c(2).PositionX) ^ 2 + (c(1).PositionY - c(2).PositionY) ^ 2)
Answer = Answer & " " & c.Count & " " & Round(x, 2)
End If
Next
End Function
)"}});
  const auto outcome = host.run(project, "Tests", "Answer");
  // Checked before the result, so that a fault in the sample is shown with its text and line.
  ASSERT_FALSE(outcome.fault) << outcome.fault->text << outcome.fault->at.line;
  // With module 2 and 24 teeth, the gear is 2 * (24 + 2) = 52 wide, and 26 at a world scale of 2.
  // Its two subpaths are 51.98 and 22.8 high. The pitch circle with radius 24 is crossed 48 times,
  // twice for each tooth, and a tooth is 3.14 wide there, half of the pitch of 2 * pi.
  EXPECT_EQ(outcome.result.toText(), "26 52 2 51.98 48 3.14 22.8");
}

TEST_F(CurveTest, ASampleMeasuresAreasWithoutTheirHoles) {
  const auto sample =
      readFile(std::string(testData) + "/../../../samples/macros/Area.bas", 1 << 16);
  ASSERT_TRUE(sample);
  // The plate measures 60 by 40, less a hole of radius 10: 2400 - 314.16 gives 2086. At a world
  // scale of 2 each length doubles, so the area is four times as large, 8343. It is rounded only
  // at the end, which is why this is not 4 * 2086 = 8344.
  EXPECT_EQ(answerOf(R"(Dim plate As Shape
Set plate = ActiveLayer.CreateRectangle2(5, 5, 60, 40)
Set plate = ActiveLayer.CreateEllipse2(30, 20, 10).Trim(plate)
Answer = Round(AreaOf(plate.Curve))
ActiveDocument.WorldScale = 2: Answer = Answer & " " & Round(AreaOf(plate.Curve)))",
                     {{.name = "Areas", .text = *sample}}),
            "2086 8343");
}
