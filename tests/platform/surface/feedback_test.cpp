// Feedback above a picture: drawing it again removes it, whatever happened to the picture
// meanwhile.
#include "Picture.h"

namespace {

using surface::Feedback;

/// Some of everything that tools draw.
void drawFeedback(CDC& dc, const CBitmap& marker) {
  const PixelPoint curve[] = {{5, 60}, {90, -20}, {10, 130}, {110, 70}};
  const PixelPoint arrow[] = {{60, 20}, {90, 35}, {62, 44}};
  for (const CPen& pen : {BLACK_PEN, CPen{PS_DOT, 0, RGB(255, 0, 0)}, CPen{PS_SOLID, 3, white}}) {
    for (const RasterOp operation : {R2_NOT, R2_XORPEN, R2_NOTXORPEN}) {
      const auto selected = dc.select(pen, CBrush(RGB(0, 128, 255)), operation);
      dc.PolyBezier(curve);
      dc.Polygon(arrow);
      dc.Ellipse(PixelRect{30, 30, 95, 71});
      dc.RoundRect({10, 10, 50, 40}, 8);
      dc.MoveTo(0, 0);
      dc.LineTo(119, 77);
    }
  }
  dc.DrawBitmap(PixelPoint{70, 50}, marker, SRCINVERT);
  dc.PatBlt(PixelRect{40, 0, 60, 80}, DSTINVERT);
}

void paintPicture(CDC& dc) {
  dc.FillSolidRect({0, 0, 120, 80}, RGB(240, 250, 230));
  dc.Ellipse(PixelRect{20, 20, 100, 60});
  dc.TextOut(10, 30, "Bearing");
}

TEST(Feedback, IsGoneWhenDrawnAgain) {
  for (const double scale : {1.0, 1.25, 1.5, 2.0}) {
    for (const Feedback layer : {Feedback::inThePicture, Feedback::above}) {
      Picture picture({120, 80}, scale, layer);
      CBitmap marker = picture.dc.CreateCompatibleBitmap({20, 20});
      CDC(marker).Ellipse(PixelRect{0, 0, 20, 20});
      paintPicture(picture.dc);
      const auto before = picture.pixels();
      drawFeedback(picture.dc, marker);
      EXPECT_NE(picture.pixels(), before);
      drawFeedback(picture.dc, marker);
      EXPECT_EQ(picture.pixels(), before) << scale;
    }
  }
}

TEST(Feedback, OutlivesThePicturePaintedBelowIt) {
  Picture picture({120, 80}, 1.5, Feedback::above);
  const CBitmap marker({20, 20});
  drawFeedback(picture.dc, marker);
  const auto onBlack = picture.pixels();

  // The picture is painted anew, by contexts and by a renderer that puts its tiles in place.
  paintPicture(picture.dc);
  Picture clean({120, 80}, 1.5);
  paintPicture(clean.dc);
  const PixelRect all{0, 0, 180, 120};
  EXPECT_EQ(picture.surface.picture(all), clean.pixels());
  EXPECT_NE(picture.pixels(), clean.pixels());
  const std::vector<std::uint32_t> black(180 * 120, 0xFF000000);
  picture.surface.put(all, black);
  EXPECT_EQ(picture.pixels(), onBlack);

  drawFeedback(picture.dc, marker);
  EXPECT_EQ(picture.pixels(), black);
}

TEST(Feedback, IsClearedWhereAWindowIsPaintedAnew) {
  Picture picture({20, 10}, 1, Feedback::above);
  picture.dc.PatBlt(PixelRect{0, 0, 20, 10}, DSTINVERT);
  picture.surface.clearFeedback({-5, 2, 10, 4});
  EXPECT_EQ(picture.at(9, 3), RGB(0, 0, 0));
  EXPECT_EQ(picture.at(10, 3), white);
  EXPECT_EQ(picture.at(9, 4), white);
}

TEST(Surface, ScrollsWithItsFeedbackInEveryDirection) {
  const auto drawn = [](int dx, int dy) {
    Picture picture({30, 20}, 1, Feedback::above);
    picture.dc.FillSolidRect({10 + dx, 8 + dy, 15 + dx, 12 + dy}, RGB(200, 100, 0));
    picture.dc.SelectObject(NULL_BRUSH);
    picture.dc.SetROP2(R2_NOT);
    picture.dc.Rectangle(PixelRect{8 + dx, 7 + dy, 20 + dx, 11 + dy});
    return picture;
  };
  const PixelRect all{0, 0, 30, 20};
  const PixelPoint ways[] = {{3, 0}, {-3, 0}, {2, 4}, {-1, -4}};
  for (const auto [dx, dy] : ways) {
    Picture picture = drawn(0, 0);
    const Picture expected = drawn(dx, dy);
    picture.surface.scroll({5, 2, 28, 18}, dx, dy);
    EXPECT_EQ(picture.pixels(), expected.pixels()) << dx << " " << dy;
    EXPECT_EQ(picture.surface.picture(all), expected.surface.picture(all));
  }
}

TEST(Surface, TellsOnceAndNamesEveryChangedPixel) {
  Picture picture({700, 300}, 1, Feedback::above);
  picture.surface.takeChanges();
  int told = 0;
  picture.surface.onChange([&] { ++told; });

  const auto before = picture.pixels();
  picture.dc.SelectObject(NULL_BRUSH);
  picture.dc.SetROP2(R2_NOT);
  picture.dc.Ellipse(PixelRect{50, 20, 650, 280});
  picture.dc.TextOut(300, 150, "Text");
  picture.dc.MoveTo(0, 0);
  picture.dc.LineTo(690, 299);
  EXPECT_EQ(told, 1);

  const auto after = picture.pixels();
  std::vector<std::uint32_t> shown = before;
  for (const PixelRect& area : picture.surface.takeChanges()) {
    for (int y = area.top; y < area.bottom; ++y) {
      for (int x = area.left; x < area.right; ++x) shown[y * 700 + x] = after[y * 700 + x];
    }
  }
  EXPECT_EQ(shown, after);
  EXPECT_TRUE(picture.surface.takeChanges().empty());

  // What is thin on the screen is a thin change, so that a window has little to show.
  picture.dc.Rectangle(PixelRect{10, 10, 600, 250});
  EXPECT_EQ(told, 2);
  int area = 0;
  for (const PixelRect& r : picture.surface.takeChanges()) area += r.width() * r.height();
  EXPECT_LT(area, 6000);
}

TEST(Surface, AContextDrawsOnAfterItsWindowWasResizedOrClosed) {
  CDC dc;
  dc.Rectangle(PixelRect{0, 0, 5, 5});  // nowhere
  EXPECT_FALSE(dc);
  {
    surface::Surface window({50, 50});
    dc = CDC(window, {10, 10, 50, 50});
    window.resize({20, 20}, 1);
    dc.FillSolidRect({0, 0, 100, 100}, white);
    EXPECT_EQ(window.pixels()[10 * 20 + 10], 0xFFFFFFFF);
    EXPECT_EQ(window.pixels()[9 * 20 + 10], 0xFF000000);
    EXPECT_EQ(dc.GetClipBox(), (PixelRect{0, 0, 10, 10}));
  }
  dc.Ellipse(PixelRect{0, 0, 30, 30});
  dc.TextOut(2, 2, "Text");
}

}  // namespace
