// What leaves a drawing by the clipboard comes back, and reaches other programs.

#include <gtest/gtest.h>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "tools/base/Creation.h"
#include "windows/transfer/COleDataSource.h"

namespace {

constexpr UINT cut = 33551;
constexpr UINT copy = 33552;
constexpr UINT paste = 33553;

class ClipboardTest : public testing::Test {
 protected:
  void drawRectangle() {
    const document::Recipe recipe(
        document::RectangleRecipe{40 * unitsPerMillimetre, 20 * unitsPerMillimetre});
    ASSERT_TRUE(tools::create(program.view(), tools::shapeOf(document::PathType::rectangle, recipe,
                                                             Matrix::translation(1000, 2000))));
  }
  std::vector<Rect> boxes() {
    const document::Version& version = program.document().version();
    const document::Node& page = *version.find(version.data().activePage);
    std::vector<Rect> all;
    for (const document::Node* node : version.drawn(page, version.paintedBox(page))) {
      all.push_back(version.box(*node));
    }
    return all;
  }

  RunningProgram program;
};

}  // namespace

TEST_F(ClipboardTest, ObjectsComeBackWhereTheyWereAndInOneStep) {
  drawRectangle();
  const std::vector<Rect> drawn = boxes();
  ASSERT_TRUE(program.command(cut));
  EXPECT_TRUE(boxes().empty());
  ASSERT_TRUE(program.command(paste));
  EXPECT_EQ(boxes(), drawn);
  EXPECT_EQ(program.document().TreeMgr()->NumSelected(), 1u);
  ASSERT_TRUE(program.command(33548));  // undo
  EXPECT_TRUE(boxes().empty());

  ASSERT_TRUE(program.command(32854));  // into another drawing
  ASSERT_TRUE(program.command(paste));
  EXPECT_EQ(boxes(), drawn);
}

TEST_F(ClipboardTest, OtherProgramsGetVectorsAndGiveThem) {
  drawRectangle();
  ASSERT_TRUE(program.command(copy));
  const auto svg = COleDataObject::clipboard().GetData(formats::svg);
  ASSERT_TRUE(svg);
  EXPECT_NE(svg->find("<svg"), std::string::npos);

  COleDataSource other;
  other.CacheData(formats::svg,
                  "<svg xmlns='http://www.w3.org/2000/svg' width='20mm' height='10mm' "
                  "viewBox='0 0 20 10'><rect width='20' height='10'/></svg>");
  other.SetClipboard();
  ASSERT_TRUE(program.command(paste));
  ASSERT_EQ(boxes().size(), 2u);
  EXPECT_NEAR(boxes()[1].width(), 20 * unitsPerMillimetre, 10);
}

TEST_F(ClipboardTest, FilesComeWhereTheyAreDropped) {
  const std::string path = program.home() / "plate.svg";
  ASSERT_TRUE(replaceFile(path,
                          "<svg xmlns='http://www.w3.org/2000/svg' width='20mm' height='10mm' "
                          "viewBox='0 0 20 10'><rect width='20' height='10'/></svg>"));
  COleDataSource files;
  files.CacheFiles({path, path});
  files.SetClipboard();
  const PixelPoint at{200, 150};
  EXPECT_EQ(test_input::drop(program.view(), at), DROPEFFECT_COPY);
  program.settle();
  ASSERT_EQ(boxes().size(), 2u);
  const Point place = program.view().zoom().ZMCgiDPtoLP(at);
  EXPECT_NEAR(boxes()[0].centre().x, place.x, 10);
  EXPECT_NEAR(boxes()[0].centre().y, place.y, 10);
  ASSERT_TRUE(program.command(33548));  // both in one step
  EXPECT_TRUE(boxes().empty());
}

TEST_F(ClipboardTest, DamagedDataChangeNothing) {
  COleDataSource other;
  other.CacheData("NubixDrawFile", "no drawing at all");
  other.SetClipboard();
  const Answering answering(program.frame());
  EXPECT_TRUE(program.command(paste));
  EXPECT_TRUE(boxes().empty());
  EXPECT_FALSE(program.document().IsModified());
}
