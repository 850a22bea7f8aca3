#include "Picture.h"

namespace {

/// The box around all pixels that are not black, in pixels of the desktop.
PixelRect drawnBox(const Picture& picture) {
  PixelRect box;
  const PixelSize size = picture.surface.size();
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      if (picture.at(x, y)) box = box.united({x, y, x + 1, y + 1});
    }
  }
  const double scale = picture.surface.scale();
  return {int(box.left / scale), int(box.top / scale), int(box.right / scale),
          int(box.bottom / scale)};
}

TEST(Text, CoversWhatItMeasuresOnEveryScale) {
  for (const double scale : {1.0, 1.25, 1.5, 2.0}) {
    Picture picture({200, 60}, scale);
    picture.dc.SetTextColor(white);
    picture.dc.SelectObject(CFont{.size = 20, .weight = 700});
    const PixelSize size = picture.dc.GetTextExtent("Hg 0.70 mm");
    picture.dc.TextOut(20, 10, "Hg 0.70 mm");
    const PixelRect box = drawnBox(picture);
    EXPECT_NEAR(box.left, 20, 3) << scale;
    EXPECT_NEAR(box.right, 20 + size.width, 3) << scale;
    EXPECT_GE(box.top, 10);
    EXPECT_LE(box.bottom, 10 + size.height);
  }
}

TEST(Text, StandsWhereItIsAligned) {
  const struct {
    TextAlign align;
    PixelRect box;  // from the given point, for letters 20 high on a line of 27
  } cases[] = {
      {TA_LEFT | TA_TOP, {0, 0, 80, 27}},
      {TA_RIGHT | TA_BOTTOM, {-80, -27, 0, 0}},
      {TA_CENTER | TA_BASELINE, {-40, -20, 40, 1}},
  };
  for (const auto& [align, box] : cases) {
    Picture picture({200, 100});
    picture.dc.SetTextColor(white);
    picture.dc.SelectObject(CFont{.size = 20});
    picture.dc.SetTextAlign(align);
    picture.dc.TextOut(100, 50, "HHHHH");
    const PixelRect drawn = drawnBox(picture), allowed = box.moved(100, 50);
    EXPECT_FALSE(drawn.isEmpty());
    EXPECT_EQ(drawn.intersected(allowed), drawn) << int(align);
  }
}

TEST(Text, FitsIntoItsRectangle) {
  const std::string name = "Bearing housing with a long name";
  const PixelRect field{10, 10, 110, 26}, column{10, 10, 90, 200};
  Picture picture({200, 200});
  picture.dc.SetTextColor(white);
  picture.dc.DrawText(name, field, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
  EXPECT_EQ(drawnBox(picture).intersected(field), drawnBox(picture));
  EXPECT_GT(drawnBox(picture).right, 95);

  const int line = picture.dc.GetTextMetrics().height;
  const PixelRect broken = picture.dc.MeasureText(name, column, DT_WORDBREAK);
  EXPECT_LE(broken.right, column.right);
  EXPECT_GE(broken.height(), 3 * line);
  EXPECT_EQ(picture.dc.DrawText(name, column, DT_WORDBREAK), broken.height());
  EXPECT_EQ(picture.dc.MeasureText("a\r\nb", column, DT_LEFT).height(), 2 * line);
}

TEST(Text, IsCutBetweenWholeCharacters) {
  const Picture picture({1, 1});
  const std::string text =
      "Ø92 für e\u0301";  // the last sign is two characters of two bytes and one
  const int all = picture.dc.GetTextExtent(text).width;
  EXPECT_EQ(picture.dc.GetTextExtentExPoint(text, all), text.size());
  EXPECT_EQ(picture.dc.GetTextExtentExPoint(text, all - 1), text.size() - 3);
  EXPECT_EQ(picture.dc.GetTextExtentExPoint(text, picture.dc.GetTextExtent("Ø").width), 2u);
  EXPECT_EQ(picture.dc.GetTextExtentExPoint(text, 1), 0u);
  EXPECT_EQ(picture.dc.GetTextExtentExPoint("", 10), 0u);
}

}  // namespace
