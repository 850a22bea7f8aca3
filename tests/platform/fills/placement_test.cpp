/*
 * Checks how fountains, tiles and hatches are laid on an object and how their settings are read
 * back from the page. A frame joins the object's box with the matrix that takes it to the page,
 * and most tests repeat their checks under turned, stretched, mirrored and skewed frames. Setters
 * and getters are used in pairs, since what is set through a frame must be read back through the
 * same one. Refused settings must leave the fill unchanged.
 */
#include "fills/Placement.h"

#include <gtest/gtest.h>

using namespace fills;

namespace {

constexpr Rect box{0, 100000, 200000, 0};

// The first argument of then is applied first. The last matrix mirrors, which a pair of scale and
// rotation alone could not express.
const Matrix transformations[] = {
    {},
    then(Matrix::rotation(30), Matrix::translation(5e6, -1e6)),
    then(Matrix::scaling(2, 0.5), Matrix::rotation(-100)),
    then(Matrix::scaling(-1, 1), Matrix::skewing(20, 0)),
};

void expectNear(const Matrix& a, const Matrix& b, double tolerance) {
  // The origin and the two unit points fix all six numbers of a matrix, so agreement on these
  // three is enough.
  for (const RealPoint p : {RealPoint{0, 0}, RealPoint{1, 0}, RealPoint{0, 1}}) {
    EXPECT_NEAR(a.map(p).x, b.map(p).x, tolerance);
    EXPECT_NEAR(a.map(p).y, b.map(p).y, tolerance);
  }
}

}  // namespace

TEST(Fountain, TurnsWithItsObjectAndFillsItWhenStretched) {
  Fountain fountain;
  for (const double degrees : {0.0, 90.0, 33.0}) {
    // Stretching comes before turning, so the run along the object's width keeps its direction and
    // the angle on the page is just the rotation.
    const Matrix toPage = then(Matrix::scaling(3, 1), Matrix::rotation(degrees, {7, 7}));
    const LaidFountain laid(fountain, {box, toPage});
    EXPECT_NEAR(laid.at(toPage.map(RealPoint{0, 60000})), 0, 1e-9);
    // The run depends on x alone: 50000 of 200000 is 0.25, whatever the height.
    EXPECT_NEAR(laid.at(toPage.map(RealPoint{50000, 10000})), 0.25, 1e-9);
    EXPECT_NEAR(laid.at(toPage.map(RealPoint{200000, 0})), 1, 1e-9);
    EXPECT_EQ(angleOnPage(fountain.angle, toPage), toAngle(degrees));
    EXPECT_EQ(angleInObject(toAngle(degrees), toPage), fountain.angle);
  }
}

TEST(Fountain, EachTypeRunsFromItsFirstColourToItsLast) {
  struct Case {
    FountainType type;
    RealPoint first;
    RealPoint last;
  };
  for (const auto& [type, first, last] : {
           Case{FountainType::linear, {0, 0}, {200000, 0}},
           Case{FountainType::radial, {0, 100000}, {100000, 50000}},
           Case{FountainType::conical, {0, 50000}, {200000, 50000}},
           Case{FountainType::square, {200000, 1}, {100000, 50000}},
       }) {
    Fountain fountain;
    fountain.type = type;
    const LaidFountain laid(fountain, {box, {}});
    EXPECT_NEAR(laid.at(first), 0, 1e-6) << int(type);
    EXPECT_NEAR(laid.at(last), 1, 1e-6) << int(type);
  }
}

TEST(Fountain, ArrowReadsBackAsItWasDrawn) {
  for (const Matrix& toPage : transformations) {
    Fountain fountain;
    const Frame frame{box, toPage};
    const FountainSpan drawn{{12345, 678}, {-999, 4e6}};
    ASSERT_TRUE(setArrow(fountain, drawn, frame));
    const FountainSpan read = arrowOf(fountain, frame);
    EXPECT_NEAR(read.start.x, drawn.start.x, 1e-3);
    EXPECT_NEAR(read.end.y, drawn.end.y, 1e-3);
    // Halfway along the arrow the fountain must be at half its run, under skewing too.
    EXPECT_NEAR(LaidFountain(fountain, frame).at((drawn.start + drawn.end) * 0.5), 0.5, 1e-9);
  }
  Fountain fountain;
  EXPECT_FALSE(setArrow(fountain, {{1, 1}, {1, 1}}, {box, {}}));
  const Frame line{Rect::between({0, 0}, {9, 0}), {}};
  // The object has no height, so an arrow straight up has no extent along it and is refused, like
  // one of no length.
  EXPECT_FALSE(setArrow(fountain, {{1, 1}, {1, 2}}, line));
  EXPECT_EQ(fountain, Fountain());
  ASSERT_TRUE(setArrow(fountain, {{1, 1}, {5, 2}}, line));
  // On a flat object x alone counts: (3 - 1) / (5 - 1) = 0.5. Measured along the slanted arrow it
  // would be 7 / 17.
  EXPECT_NEAR(LaidFountain(fountain, line).at({3, 0}), 0.5, 1e-9);
}

TEST(Tiles, NumbersReadBackAsTheyWereSet) {
  const TilePlace place{-1234, 98765, 15 * angleUnitsPerDegree, -120 * angleUnitsPerDegree,
                        40000, 30001};
  for (const bool follows : {false, true}) {
    for (const Matrix& toPage : transformations) {
      Fill fill = defaultFill(FillKind::dotPattern);
      fill.tiling()->followsObject = follows;
      ASSERT_TRUE(setTilePlace(fill, place, {box, toPage}));
      // The numbers are those on the page, whether the tiles follow the object or not, and must
      // come back exactly.
      EXPECT_EQ(tilePlace(fill, {box, toPage}), place);
      EXPECT_EQ(fill.tiling()->followsObject, follows);
    }
  }
}

TEST(Tiles, RefusesNumbersOutOfRange) {
  Fill fill = defaultFill(FillKind::texture);
  const Fill before = fill;
  EXPECT_FALSE(setTilePlace(fill, {.skew = 90 * angleUnitsPerDegree}, {box, {}}));
  EXPECT_FALSE(setTilePlace(fill, {.width = Tiling::smallest - 1}, {box, {}}));
  fill.tiling()->followsObject = true;
  // An object flattened to a line has no inverse matrix, so sizes on the page can't be turned into
  // shares of the object.
  EXPECT_FALSE(setTilePlace(fill, {}, {box, Matrix::scaling(1, 0)}));
  // The test changed this itself; it is put back so that the comparison covers what the refused
  // calls may have touched.
  fill.tiling()->followsObject = false;
  EXPECT_EQ(fill, before);
  Fill uniform(colour::Colour::black());
  EXPECT_FALSE(setTilePlace(uniform, {}, {box, {}}));
}

TEST(Tiles, NothingMovesWhenTheyBeginOrCeaseToFollowTheObject) {
  for (const Matrix& toPage : transformations) {
    const Frame frame{box, toPage};
    Fill fill = defaultFill(FillKind::dotPattern);
    fill.tiling()->followsObject = true;
    fill.tiling()->width = fill.tiling()->height = 25;  // percent of the object
    const Matrix before = tileToPage(fill, frame);
    // Following is switched off first and then on again, so both conversions are tested. The
    // tolerance of 2 leaves room for rounding.
    for (const bool on : {false, true}) {
      ASSERT_TRUE(setFollowsObject(fill, on, frame));
      expectNear(tileToPage(fill, frame), before, 2);
    }

    Fill hatch = defaultFill(FillKind::hatch);
    hatch.as<Hatch>()->scale = 3;
    const Matrix lines = hatchToPage(hatch, frame);
    ASSERT_TRUE(setLinesFollowObject(hatch, true, frame));
    expectNear(hatchToPage(hatch, frame), lines, 1e-6);
    ASSERT_TRUE(setFollowsObject(hatch, true, frame));
    expectNear(hatchToPage(hatch, frame), lines, 1e-6);
  }
}

TEST(Tiles, StretchingGivesItsMatrixBack) {
  for (const Matrix& matrix : transformations) {
    Matrix linear = matrix;
    // These two are the offsets. A Stretching holds the linear part alone, so they would be lost
    // on the way back.
    linear.c = linear.f = 0;
    expectNear(Stretching::of(linear).matrix(), linear, 1e-12);
  }
}
