#include "platform/windows/OpenDialogs.h"
#include "windows/native/TestInput.h"
#include "windows/transfer/COleDropTarget.h"

namespace {

using Transfer = OpenDialogs;

constexpr std::string_view drawing = "NubixDrawFile";

/// Takes drawings in its left half: moves them, or copies them with Ctrl or into the lower part.
struct Page : CWnd, COleDropTarget {
  std::string dropped;
  int left = 0;

  unsigned OnDragOver(CWnd&, const COleDataObject& data, UINT keys, PixelPoint at) override {
    if (!data.IsDataAvailable(drawing) || at.x >= 50) return DROPEFFECT_NONE;
    return keys & MK_CONTROL || at.y >= 50 ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
  }
  void OnDragLeave(CWnd&) override { ++left; }
  bool OnDrop(CWnd&, const COleDataObject& data, unsigned, PixelPoint) override {
    dropped = data.GetData(drawing).value_or("");
    return !dropped.empty();
  }
};

}  // namespace

TEST_F(Transfer, DataIsMadeOnlyWhenSomebodyAsksAndOnlyOnce) {
  int made = 0;
  COleDataSource source;
  source.DelayRenderData(drawing, [&] { return ++made, std::string("ab\0cd", 5); });
  source.DelayRenderData(formats::svg, []() -> std::string { throw std::bad_alloc(); });
  source.CacheData(formats::text, "Größe 5");
  source.DelayRenderBitmap([] { return CBitmap({2, 1}, {{0xFF112233u, 0xFF445566u}}); });
  source.CacheFiles({"/tmp/a b ä \xe4.plx"});
  source.SetClipboard();
  EXPECT_TRUE(source.isOnClipboard());

  const COleDataObject data = COleDataObject::clipboard();
  EXPECT_EQ(data.formats().front(), drawing);
  EXPECT_EQ(made, 0);
  EXPECT_EQ(data.GetData(drawing), std::string("ab\0cd", 5));
  EXPECT_EQ(data.GetData(drawing), std::string("ab\0cd", 5));
  EXPECT_EQ(made, 1);
  EXPECT_EQ(data.GetData(formats::svg), std::nullopt);
  EXPECT_EQ(data.GetData("unknown"), std::nullopt);
  EXPECT_EQ(data.text(), "Größe 5");
  EXPECT_EQ(data.files(), std::vector<std::string>{"/tmp/a b ä \xe4.plx"});
  const CBitmap picture = data.bitmap();
  ASSERT_EQ(picture.size(), (PixelSize{2, 1}));
  EXPECT_EQ(picture.picture().pixels()[1], 0xFF445566u);

  COleDataSource().SetClipboard();
  EXPECT_FALSE(source.isOnClipboard());
}

TEST_F(Transfer, AWindowTakesWhatItKnowsWhereItWantsIt) {
  Page page;
  ASSERT_TRUE(page.Create(nullptr, {0, 0, 100, 100}));
  page.Register(page);
  COleDataSource source;
  source.CacheData(drawing, "a gear");
  source.SetClipboard();
  EXPECT_EQ(test_input::drop(page, {10, 10}), DROPEFFECT_MOVE);
  EXPECT_EQ(page.dropped, "a gear");
  EXPECT_EQ(test_input::drop(page, {10, 10}, {.control = true}), DROPEFFECT_COPY);
  EXPECT_EQ(test_input::drop(page, {10, 70}), DROPEFFECT_COPY);
  EXPECT_EQ(test_input::drop(page, {70, 10}), DROPEFFECT_NONE);
  EXPECT_EQ(page.left, 1);

  COleDataSource text;
  text.CacheData(formats::text, "words");
  text.SetClipboard();
  EXPECT_EQ(test_input::drop(page, {10, 10}), DROPEFFECT_NONE);
}
