#include "filters/foreign/Tracing.h"

#include <gtest/gtest.h>

#include "filters/foreign/SvgReader.h"
#include "platform/filters/foreign/Recorder.h"
#include "raster/Builder.h"

namespace foreign {

namespace {

/// A red square in a black frame on white, at 100 dots per inch.
raster::ImagePtr square() {
  const auto& plain = *colour::Conversion::plain();
  auto image = *raster::Builder::make(raster::Kind::rgb, {200, 100});
  image.properties.horizontal = image.properties.vertical = Resolution::perInch(100);
  image.fill({0, 0, 200, 100}, colour::Colour::rgb(255, 255, 255), plain);
  image.fill({20, 10, 80, 70}, colour::Colour::rgb(0, 0, 0), plain);
  image.fill({30, 20, 70, 60}, colour::Colour::rgb(220, 30, 30), plain);
  return image.finish();
}

}  // namespace

TEST(Tracing, CurvesLieOnThePicture) {
  const auto drawing = traced(*square(), {.colours = 3});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  ASSERT_EQ(recorder.pages.size(), 1u);
  ASSERT_EQ(recorder.shapes.size(), 2u);

  // From the middle of the page, y upwards.
  constexpr int pixel = unitsPerInch / 100;
  const auto expectBox = [&](const Shape& shape, const PixelRect& wanted) {
    const Rect box = shape.path->pointBox();
    EXPECT_NEAR(box.left, (wanted.left - 100) * pixel, pixel / 2);
    EXPECT_NEAR(box.right, (wanted.right - 100) * pixel, pixel / 2);
    EXPECT_NEAR(box.top, (50 - wanted.top) * pixel, pixel / 2);
    EXPECT_NEAR(box.bottom, (50 - wanted.bottom) * pixel, pixel / 2);
  };
  // The lighter red lies below and reaches under the black.
  expectBox(recorder.shapes[0], {20, 10, 80, 70});
  expectBox(recorder.shapes[1], {20, 10, 80, 70});
  EXPECT_LT(recorder.shapes[0].path->points.size(), recorder.shapes[1].path->points.size());
}

TEST(Tracing, BrightYellowIsNoPaper) {
  const auto& plain = *colour::Conversion::plain();
  auto image = *raster::Builder::make(raster::Kind::rgb, {200, 100});
  image.fill({0, 0, 200, 100}, colour::Colour::rgb(255, 255, 51), plain);
  image.fill({20, 20, 80, 80}, colour::Colour::rgb(0, 0, 0), plain);
  const auto drawing = traced(*image.finish(), {});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  ASSERT_EQ(recorder.shapes.size(), 2u);
  EXPECT_EQ(recorder.shapes[0].fill.colour, colour::Colour::rgb(255, 255, 51));
}

TEST(Tracing, SoftEdgesGetNoRimOfAThirdColour) {
  const auto& plain = *colour::Conversion::plain();
  auto image = *raster::Builder::make(raster::Kind::rgb, {200, 100});
  image.fill({0, 0, 200, 100}, colour::Colour::rgb(255, 255, 255), plain);
  image.fill({19, 19, 81, 81}, colour::Colour::rgb(120, 120, 120), plain);
  image.fill({20, 20, 80, 80}, colour::Colour::rgb(0, 0, 0), plain);
  image.fill({120, 20, 180, 80}, colour::Colour::rgb(40, 140, 70), plain);
  const auto drawing = traced(*image.finish(), {.colours = 3});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  // The green reaches under the black, and not beyond it.
  ASSERT_EQ(recorder.shapes.size(), 3u);
  EXPECT_EQ(recorder.shapes[0].path->pointBox(), recorder.shapes[2].path->pointBox());
}

TEST(Tracing, NarrowStripesBetweenTwoColoursStay) {
  const auto& plain = *colour::Conversion::plain();
  auto image = *raster::Builder::make(raster::Kind::rgb, {200, 100});
  image.fill({0, 0, 200, 100}, colour::Colour::rgb(255, 255, 255), plain);
  image.fill({20, 20, 80, 80}, colour::Colour::rgb(140, 140, 140), plain);
  image.fill({23, 23, 77, 77}, colour::Colour::rgb(0, 0, 0), plain);
  const auto drawing = traced(*image.finish(), {.colours = 3});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  ASSERT_EQ(recorder.shapes.size(), 2u);
  const Rect frame = recorder.shapes[0].path->pointBox();
  const Rect inside = recorder.shapes[1].path->pointBox();
  EXPECT_NEAR((frame.right - frame.left) / double(inside.right - inside.left), 60 / 54., 0.02);
}

TEST(Tracing, ThinLinesKeepTheirColour) {
  const auto& plain = *colour::Conversion::plain();
  auto image = *raster::Builder::make(raster::Kind::rgb, {200, 100});
  image.fill({0, 0, 200, 100}, colour::Colour::rgb(255, 255, 255), plain);
  image.fill({20, 19, 180, 24}, colour::Colour::rgb(220, 120, 120), plain);
  image.fill({20, 20, 180, 23}, colour::Colour::rgb(200, 30, 30), plain);
  const auto drawing = traced(*image.finish(), {.colours = 2});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  ASSERT_EQ(recorder.shapes.size(), 1u);
  EXPECT_EQ(recorder.shapes[0].fill.colour, colour::Colour::rgb(200, 30, 30));
}

TEST(Tracing, ThinLinesDoNotBreakBetweenTwoRowsOfPixels) {
  const auto& plain = *colour::Conversion::plain();
  auto image = *raster::Builder::make(raster::Kind::rgb, {200, 100});
  image.fill({0, 0, 200, 100}, colour::Colour::rgb(255, 255, 255), plain);
  image.fill({20, 60, 80, 90}, colour::Colour::rgb(0, 0, 200), plain);
  image.fill({120, 60, 180, 90}, colour::Colour::rgb(175, 100, 107), plain);
  for (int x = 20; x < 180; ++x) {
    // Down one row in four pixels, and a little less than one pixel thick.
    const double top = 10 + x / 4. + 0.1, bottom = top + 0.85;
    for (int y = int(top); y < bottom; ++y) {
      const double covered = std::min(bottom, y + 1.) - std::max(top, double(y));
      const int other = int(255 * (1 - covered));
      image.fill({x, y, x + 1, y + 1}, colour::Colour::rgb(other, other, 255 - int(55 * covered)),
                 plain);
    }
  }
  const auto drawing = traced(*image.finish(), {.colours = 3});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  const auto isBlue = [](const Shape& shape) {
    return shape.fill.colour == colour::Colour::rgb(0, 0, 200);
  };
  EXPECT_EQ(std::ranges::count_if(recorder.shapes, isBlue), 2);
}

TEST(Tracing, ThinBarsKeepTheirEnds) {
  const auto& plain = *colour::Conversion::plain();
  auto image = *raster::Builder::make(raster::Kind::rgb, {200, 100});
  image.properties.horizontal = image.properties.vertical = Resolution::perInch(100);
  image.fill({0, 0, 200, 100}, colour::Colour::rgb(255, 255, 255), plain);
  const PixelRect bars[] = {{20, 10, 21, 70}, {30, 10, 32, 70}, {50, 20, 60, 21}};
  for (const PixelRect& bar : bars) image.fill(bar, colour::Colour::rgb(0, 0, 0), plain);
  // As a soft edge leaves it.
  image.fill({30, 10, 31, 11}, colour::Colour::rgb(255, 255, 255), plain);
  const auto drawing = traced(*image.finish(), {});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  ASSERT_EQ(recorder.shapes.size(), std::size(bars));
  for (std::size_t i = 0; i < std::size(bars); ++i) {
    constexpr int pixel = unitsPerInch / 100;
    const Rect box = recorder.shapes[i].path->pointBox();
    EXPECT_EQ(box.left, (bars[i].left - 100) * pixel);
    EXPECT_EQ(box.right, (bars[i].right - 100) * pixel);
    EXPECT_EQ(box.top, (50 - bars[i].top) * pixel);
    EXPECT_EQ(box.bottom, (50 - bars[i].bottom) * pixel);
    EXPECT_EQ(recorder.shapes[i].path->points.size(), 5u);
  }
}

TEST(Tracing, WhatIsWhiteOnClearGroundIsTraced) {
  auto image = *raster::Builder::make(raster::Kind::rgb, {40, 40});
  auto alpha = *raster::Builder::make(raster::Kind::mask, {40, 40});
  image.fill({0, 0, 40, 40}, colour::Colour::white(), *colour::Conversion::plain());
  for (int y = 10; y < 30; ++y) std::fill_n(alpha.row(y) + 10, 20, std::uint8_t(255));
  image.properties.alpha = alpha.finish();
  const auto drawing = traced(*image.finish(), {.isOnPaper = 0});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  ASSERT_EQ(recorder.shapes.size(), 1u);
  EXPECT_EQ(recorder.shapes[0].fill.colour, colour::Colour::rgb(255, 255, 255));
}

TEST(Tracing, AnEmptyPageGivesAnEmptyDrawing) {
  auto image = *raster::Builder::make(raster::Kind::mask, {1, 1});
  image.row(0)[0] = 255;
  const auto drawing = traced(*image.finish(), {});
  ASSERT_TRUE(drawing) << drawing.reason();
  Recorder recorder;
  ASSERT_TRUE(readSvg(*drawing, recorder));
  EXPECT_TRUE(recorder.shapes.empty());
}

}  // namespace foreign
