#include "Picture.h"

namespace {

TEST(Lines, JoinWithoutTouchingAPixelTwice) {
  Picture picture({9, 7});
  picture.dc.SelectObject(WHITE_PEN);
  picture.dc.SetROP2(R2_XORPEN);
  picture.dc.MoveTo(1, 1);
  picture.dc.LineTo(7, 1);
  picture.dc.LineTo(7, 5);
  picture.dc.LineTo(1, 5);
  picture.dc.LineTo(1, 1);
  EXPECT_EQ(picture.drawing(), R"(
.........
.#######.
.#.....#.
.#.....#.
.#.....#.
.#######.
.........)");
}

TEST(Lines, AreAsWideAsADesktopPixelOnEveryScale) {
  const struct {
    double scale;
    const char* drawing;
  } cases[] = {{1, R"(
.....
..##.
.....)"},
               {1.5, R"(
........
........
...###..
...###..
........)"},
               {2, R"(
..........
..........
....####..
....####..
..........
..........)"}};
  for (const auto& [scale, drawing] : cases) {
    Picture picture({5, 3}, scale);
    picture.dc.SelectObject(WHITE_PEN);
    picture.dc.MoveTo(2, 1);
    picture.dc.LineTo(4, 1);
    EXPECT_EQ(picture.drawing(), drawing) << scale;
  }
}

TEST(Lines, ShapesHaveTheirEdgeInsideTheirBox) {
  Picture picture({24, 9});
  picture.dc.SelectObject(WHITE_PEN);
  picture.dc.SelectObject(NULL_BRUSH);
  picture.dc.SetROP2(R2_XORPEN);
  picture.dc.Rectangle(PixelRect{1, 1, 6, 8});
  picture.dc.Ellipse(PixelRect{7, 1, 14, 8});
  picture.dc.Ellipse(PixelRect{15, 1, 23, 8});
  EXPECT_EQ(picture.drawing(), R"(
........................
.#####...###.....####...
.#...#..#...#...#....#..
.#...#.#.....#.#......#.
.#...#.#.....#.#......#.
.#...#.#.....#.#......#.
.#...#..#...#...#....#..
.#####...###.....####...
........................)");
}

TEST(Lines, DashesGoOnAroundCornersAndStartAnywhere) {
  Picture whole({40, 20});
  whole.dc.SelectObject(CPen{PS_DOT, 0, white});
  const PixelPoint corner[] = {{2, 3}, {25, 3}, {25, 18}, {5, 7}};
  whole.dc.Polyline(corner);

  // Drawn in two halves, as when parts of a window are painted, it is the same line.
  Picture halves({40, 20});
  halves.dc.SelectObject(CPen{PS_DOT, 0, white});
  for (const PixelRect half : {PixelRect{0, 0, 13, 20}, PixelRect{13, 0, 40, 20}}) {
    halves.dc.SelectClipRgn(half);
    halves.dc.Polyline(corner);
  }
  EXPECT_EQ(halves.drawing(), whole.drawing());
  EXPECT_EQ(whole.drawing().substr(3 * 41 + 1, 40), "..##..##..##..##..##..##................");
  EXPECT_EQ(whole.at(25, 3), RGB(0, 0, 0));
  EXPECT_EQ(whole.at(25, 4), white);
}

/// Document units with y up, 1000 to the pixel, and the origin in the middle of the picture.
void useDocumentUnits(Picture& picture, int middle) {
  picture.dc.SetMapMode(MM_ANISOTROPIC);
  picture.dc.SetWindowExt(1000, -1000);
  picture.dc.SetViewportOrg(middle, middle);
}

TEST(Lines, ComeFromTwoBillionUnitsAwayAsFromNearby) {
  constexpr int far = 2000000000;
  for (const RasterOp operation : {R2_XORPEN, R2_COPYPEN}) {
    const auto drawn = [operation](int distance) {
      Picture picture({31, 31});
      useDocumentUnits(picture, 15);
      picture.dc.SelectObject(WHITE_PEN);
      picture.dc.SelectObject(NULL_BRUSH);
      picture.dc.SetROP2(operation);
      const Point cross[] = {
          {-distance, -distance}, {distance, distance}, {distance, 5000}, {-distance, 5000}};
      picture.dc.Polyline(cross);
      picture.dc.Rectangle(Rect{-5000, distance, distance, -5000});
      return picture.drawing();
    };
    EXPECT_EQ(drawn(far), drawn(40000)) << operation;
  }
}

TEST(Lines, AHugeEllipseShowsItsEdgeAndAFilledOneItsInside) {
  constexpr int far = 2000000000;
  for (const RasterOp operation : {R2_XORPEN, R2_COPYPEN}) {
    Picture picture({21, 21});
    useDocumentUnits(picture, 10);
    picture.dc.SelectObject(NULL_PEN);
    picture.dc.SelectObject(WHITE_BRUSH);
    picture.dc.SetROP2(operation);
    // Its lowest point is the origin; so near to it, the edge is a level line.
    picture.dc.Ellipse(Rect{-far / 2, far, far / 2, 0});
    EXPECT_EQ(picture.at(0, 5), white) << operation;
    EXPECT_EQ(picture.at(20, 5), white) << operation;
    EXPECT_EQ(picture.at(10, 12), RGB(0, 0, 0)) << operation;
  }
}

TEST(Lines, CurvesRunThroughTheirEnds) {
  Picture picture({200, 100});
  picture.dc.SelectObject(WHITE_PEN);
  picture.dc.SetROP2(R2_XORPEN);
  const PixelPoint points[] = {{10, 50}, {10, 10}, {90, 10}, {90, 50}, {150, 50}, {150, 90}};
  const PointType types[] = {PT_MOVETO,   PT_BEZIERTO, PT_BEZIERTO,
                             PT_BEZIERTO, PT_LINETO,   PointType(PT_LINETO | PT_CLOSEFIGURE)};
  picture.dc.PolyDraw(points, types);
  EXPECT_EQ(picture.at(10, 50), white);
  EXPECT_EQ(picture.at(50, 20), white);  // the top of the curve, at three quarters of the way
  EXPECT_EQ(picture.at(90, 50), white);
  EXPECT_EQ(picture.at(150, 70), white);
  EXPECT_EQ(picture.at(80, 70), white);  // the way back to the start
}

TEST(Lines, EdgeAndInsideOfAShapeNeverMeet) {
  // A pixel that both pen and brush turned over would be black again.
  const PixelPoint triangle[] = {{20, 3}, {37, 36}, {3, 36}};
  for (const double scale : {1.0, 1.25, 1.5, 2.0}) {
    for (const int width : {1, 2, 5}) {
      Picture picture({40, 40}, scale);
      picture.dc.SetROP2(R2_XORPEN);
      picture.dc.SelectObject(CPen{PS_SOLID, width, white});
      picture.dc.SelectObject(WHITE_BRUSH);
      picture.dc.Polygon(triangle);
      for (int y = int(8 * scale); y < int(36 * scale); ++y) {
        EXPECT_EQ(picture.at(int(20 * scale), y), white) << scale << " " << width << " " << y;
      }
    }
  }
}

}  // namespace
