/*
 * Draws into small black pictures through a device context and compares single pixels or the whole
 * picture as signs. Covered are the mixing of pens and blits with what is there, clipping, mapping
 * between units and pixels, patterns, and the saving of selected state. Several tests draw the
 * same thing in two ways and compare the results, above all on scales where a unit is not a whole
 * number of pixels.
 */
#include "Picture.h"

namespace {

TEST(Context, EveryOperationAnswersAsItsTableSays) {
  // The lambdas capture nothing, so they turn into plain function pointers. Each works on all bits
  // at once, as the operations treat every bit alone.
  const struct {
    RasterOp operation;
    std::uint32_t (*answer)(std::uint32_t pen, std::uint32_t picture);
  } cases[] = {
      {R2_BLACK, [](auto, auto) { return 0u; }},
      {R2_NOT, [](auto, auto d) { return ~d; }},
      {R2_XORPEN, [](auto p, auto d) { return p ^ d; }},
      {R2_MASKPEN, [](auto p, auto d) { return p & d; }},
      {R2_MASKNOTPEN, [](auto p, auto d) { return ~p & d; }},
      {R2_NOTXORPEN, [](auto p, auto d) { return ~(p ^ d); }},
      {R2_NOP, [](auto, auto d) { return d; }},
      {R2_COPYPEN, [](auto p, auto) { return p; }},
      {R2_MERGEPENNOT, [](auto p, auto d) { return p | ~d; }},
      {R2_MERGEPEN, [](auto p, auto d) { return p | d; }},
  };
  // The red parts 0x35 and 0x53 contain all four pairs of bits, 00, 01, 10 and 11, so two
  // operations with different tables cannot give the same answer.
  constexpr COLORREF below = RGB(0x35, 0xC0, 0x0F), pen = RGB(0x53, 0xAA, 0xF0);
  for (const auto layer : {surface::Feedback::inThePicture, surface::Feedback::above}) {
    for (const auto& [operation, answer] : cases) {
      Picture picture({5, 5}, 1, layer);
      picture.dc.FillSolidRect({0, 0, 5, 5}, below);
      picture.dc.SetROP2(operation);
      picture.dc.SelectObject(CPen{PS_SOLID, 1, pen});
      picture.dc.MoveTo(0, 0);
      picture.dc.LineTo(4, 0);
      // A complement also sets the top byte, which is no part of the colour; the mask removes it.
      EXPECT_EQ(picture.at(1, 0), answer(pen, below) & 0xFFFFFF) << int(operation);
      EXPECT_EQ(picture.at(1, 1), below);
    }
  }
}

TEST(Context, BlitsMixSourceAndPicture) {
  const struct {
    BlitOp operation;
    std::uint32_t (*answer)(std::uint32_t source, std::uint32_t picture);
  } cases[] = {
      {BLACKNESS, [](auto, auto) { return 0u; }},
      {SRCINVERT, [](auto s, auto d) { return s ^ d; }},
      {SRCAND, [](auto s, auto d) { return s & d; }},
      {MERGEPAINT, [](auto s, auto d) { return ~s | d; }},
      {SRCCOPY, [](auto s, auto) { return s; }},
      {SRCPAINT, [](auto s, auto d) { return s | d; }},
      {PATCOPY, [](auto, auto) { return std::uint32_t(white); }},
  };
  constexpr COLORREF below = RGB(0x35, 0xC0, 0x0F), above = RGB(0x53, 0xAA, 0xF0);
  Picture source({4, 4});
  source.dc.FillSolidRect({0, 0, 4, 4}, above);
  for (const auto& [operation, answer] : cases) {
    Picture picture({8, 8});
    picture.dc.FillSolidRect({0, 0, 8, 8}, below);
    picture.dc.BitBlt(PixelRect{2, 2, 6, 6}, source.dc, {0, 0}, operation);
    // Right and bottom edges are exclusive: in a place from 2 to 6 the pixel 5 is the last one
    // covered, and 6 must keep its colour.
    EXPECT_EQ(picture.at(5, 5), answer(above, below) & 0xFFFFFF) << int(operation);
    EXPECT_EQ(picture.at(6, 6), below);
  }
}

TEST(Context, ABlitFillsItsPlaceOnEveryScale) {
  // At 1.25 and 1.5 a width has not as many pixels everywhere.
  for (const double scale : {1.0, 1.25, 1.5, 2.0}) {
    for (int x = 0; x < 6; ++x) {
      // A width of 7 at a scale of 1.25 is 8.75 pixels, so it covers 8 or 9 depending on where it
      // starts. Moving x through 6 places meets different roundings.
      Picture direct({30, 20}, scale), buffered({30, 20}, scale);
      const PixelRect place{x, 3, x + 7, 10};
      direct.dc.FillSolidRect(place, white);
      CDC memory(buffered.dc.CreateCompatibleBitmap(place.size()));
      // With this origin the bitmap is drawn in the coordinates of the picture, and its corner
      // stands for the corner of the place. The blit below names its source in the same
      // coordinates.
      memory.SetWindowOrg(place.left, place.top);
      memory.FillSolidRect(place, white);
      buffered.dc.BitBlt(place, memory, {place.left, place.top});
      EXPECT_EQ(buffered.drawing(), direct.drawing()) << scale << " " << x;
    }
  }
}

TEST(Context, APictureCanBeMovedWithinItself) {
  Picture picture({12, 3});
  for (int x = 0; x < 8; ++x) picture.dc.FillSolidRect({x, 0, x + 1, 3}, RGB(10 * x, 0, 0));
  // Source and target overlap by 6 columns. Copied one by one from the left, column 2 would
  // already hold the value of column 0 when it is read for column 4.
  picture.dc.BitBlt(PixelRect{2, 0, 10, 3}, picture.dc, {0, 0});
  for (int x = 0; x < 8; ++x) EXPECT_EQ(picture.at(x + 2, 1), RGB(10 * x, 0, 0));
}

TEST(Context, ASelectionGivesBackAllThatItFound) {
  Picture picture({20, 10});
  // The picture is reset first, so the pixels depend only on what is selected in the context at
  // that moment.
  const auto drawn = [&] {
    picture.surface.put({0, 0, 20, 10}, std::vector<std::uint32_t>(200, 0xFF000000));
    picture.dc.Rectangle(PixelRect{1, 1, 15, 8});
    return picture.pixels();
  };
  picture.dc.SelectObject(CPen{PS_SOLID, 1, RGB(9, 8, 7)});
  picture.dc.IntersectClipRect(PixelRect{3, 0, 20, 6});
  const auto before = drawn();
  {
    // A selection puts the state back when it goes out of scope, the inner one before the outer.
    // That includes what was changed by other calls meanwhile: the origin and the clip region
    // here, not only the brush and the operation passed in.
    const auto outer = picture.dc.select(CBrush(RGB(1, 2, 3)), R2_XORPEN);
    picture.dc.SetWindowOrg(4, 4);
    const auto inner = picture.dc.select(WHITE_PEN);
    picture.dc.SelectClipRgn();
    // Shows that the changes do have an effect; otherwise the comparison after the block would
    // prove nothing.
    EXPECT_NE(drawn(), before);
  }
  EXPECT_EQ(drawn(), before);
}

TEST(Context, ClipsToRegionsOfAnyShape) {
  CRgn region(PixelRect{1, 1, 5, 3});
  region.CombineRgn(PixelRect{3, 2, 8, 5}, RGN_OR);
  region.CombineRgn(PixelRect{4, 2, 5, 3}, RGN_DIFF);
  Picture picture({9, 6});
  picture.dc.SelectClipRgn(region);
  picture.dc.FillSolidRect({-100, -100, 100, 100}, white);
  EXPECT_EQ(picture.drawing(), R"(
.........
.####....
.###.###.
...#####.
...#####.
.........)");
  // The box is the smallest rectangle around the region, with its hole and corners included.
  EXPECT_EQ(picture.dc.GetClipBox(), (PixelRect{1, 1, 8, 5}));
  // This rectangle meets the clip box but not the region, which in row 1 ends before column 5. One
  // row more reaches columns 5 to 7 of row 2, so visibility goes by the true shape.
  EXPECT_FALSE(picture.dc.RectVisible(PixelRect{5, 0, 9, 2}));
  EXPECT_TRUE(picture.dc.RectVisible(PixelRect{5, 0, 9, 3}));

  const PixelPoint corners[] = {{0, 0}, {6, 0}, {0, 6}};
  const CRgn triangle = CRgn::CreatePolygonRgn(corners);
  EXPECT_TRUE(triangle.PtInRegion({1, 1}));
  // (5, 5) is inside the rectangle around the triangle but beyond its long side, where x + y is 6.
  EXPECT_FALSE(triangle.PtInRegion({5, 5}));
}

TEST(Context, MapsDocumentUnitsToPixelsAndBack) {
  Picture picture({800, 600}, 1.5);
  CDC& dc = picture.dc;
  dc.SetMapMode(MM_ANISOTROPIC);
  // 254000 units make 96 pixels, and the negative height lets y grow upwards. The point lies
  // 254000 right of and 508000 below the origin, so it lands at 10 + 96 = 106 and 20 + 192 = 212.
  // The scale of 1.5 has no part in this.
  dc.SetWindowExt(254000, -254000);
  dc.SetViewportExt(96, 96);
  dc.SetWindowOrg(-1000000, 2000000);
  dc.SetViewportOrg(10, 20);
  EXPECT_EQ(dc.LPtoDP(Point{-1000000 + 254000, 2000000 - 508000}), (PixelPoint{106, 212}));
  EXPECT_EQ(dc.DPtoLP(PixelPoint{106, 212}), (Point{-746000, 1492000}));
  EXPECT_EQ(dc.GetWidthLP(96), 254000);
  EXPECT_EQ(dc.GetHeightLP(96), -254000);
  EXPECT_EQ(dc.DPtoLP(PixelRect{10, 20, 106, 116}), (Rect{-1000000, 2000000, -746000, 1746000}));

  // An offset beyond the range of coordinates can be taken back.
  dc.OffsetWindowOrg(2000000000, -2000000000);
  // Together the two steps lead to 3999000000, above the 2147483647 that 32 bits can hold. An
  // origin cut off at that limit would not come back to where it was.
  dc.OffsetWindowOrg(2000000000, -2000000000);
  dc.OffsetWindowOrg(-2000000000, 2000000000);
  dc.OffsetWindowOrg(-2000000000, 2000000000);
  EXPECT_EQ(dc.GetWindowOrg(), (PixelPoint{-1000000, 2000000}));

  dc.SetMapMode(MM_ISOTROPIC);
  dc.SetWindowExt(100, 100);
  // Both axes have to use one scale, and the smaller one wins: 400 / 100 is 4 and 200 / 100 is 2,
  // so 20 pixels are 10 units. Each axis keeps its own sign.
  dc.SetViewportExt(400, -200);
  EXPECT_EQ(dc.GetWidthLP(20), 10);
  EXPECT_EQ(dc.GetHeightLP(20), -10);
}

TEST(Context, PatternsFitTogetherWhereAreasArePaintedOneByOne) {
  Picture whole({40, 20}, 1.5), pieces({40, 20}, 1.5);
  const CBrush brush(HS_DIAGCROSS, white);
  whole.dc.FillRect({0, 0, 40, 20}, brush);
  // Strips of 5 units are 7.5 pixels wide. The lines meet only if the pattern is counted from a
  // fixed point and not from the corner of each strip.
  for (int x = 0; x < 40; x += 5) pieces.dc.FillRect({x, 0, x + 5, 20}, brush);
  EXPECT_EQ(pieces.drawing(), whole.drawing());
  // Two empty pictures would be equal as well, so something must have been drawn.
  EXPECT_NE(whole.drawing().find('#'), std::string::npos);
}

TEST(Context, ColoursOfWindowsCanBeRead) {
  // Weighs the parts by how bright they look, after undoing the gamma. In a COLORREF red is the
  // lowest byte.
  const auto brightness = [](COLORREF colour) {
    const auto linear = [](unsigned part) { return std::pow(part / 255.0, 2.2); };
    return 0.2126 * linear(colour & 0xFF) + 0.7152 * linear(colour >> 8 & 0xFF) +
           0.0722 * linear(colour >> 16 & 0xFF);
  };
  const std::pair<SystemColour, SystemColour> pairs[] = {
      {COLOR_WINDOWTEXT, COLOR_WINDOW}, {COLOR_BTNTEXT, COLOR_BTNFACE},
      {COLOR_MENUTEXT, COLOR_MENU},     {COLOR_HIGHLIGHTTEXT, COLOR_HIGHLIGHT},
      {COLOR_GRAYTEXT, COLOR_BTNFACE},  {COLOR_GRAYTEXT, COLOR_WINDOW},
  };
  for (const surface::Palette& palette : {surface::Palette::dark, surface::Palette::light}) {
    // The palette is shared by the whole process, so the light one is still in use when this test
    // is over.
    surface::Palette::use(palette);
    for (const auto& [text, ground] : pairs) {
      const double a = brightness(GetSysColor(text)), b = brightness(GetSysColor(ground));
      // This is the contrast ratio of the web accessibility guidelines, which ask for 4.5 for
      // normal text. Black on white gives 1.05 / 0.05 = 21. Disabled text is held to the same
      // limit here.
      EXPECT_GT((std::max(a, b) + 0.05) / (std::min(a, b) + 0.05), 4.5) << text << " on " << ground;
    }
  }
}

}  // namespace
