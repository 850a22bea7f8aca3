// Drawings that earlier versions have saved, with pictures of how those showed them. Never change
// either of them.
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "TestData.h"
#include "display/Painting.h"
#include "document/Bends.h"
#include "document/Clones.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/Symbols.h"
#include "document/operations/Symbols.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/perspective/Perspective.h"
#include "filters/EarlierDrawings.h"
#include "filters/NativeFile.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/raster/Samples.h"
#include "raster/Convert.h"
#include "raster/Files.h"

namespace fs = std::filesystem;

namespace {

constexpr PixelSize size{560, 190};

raster::ImagePtr pictureOf(const document::Version& version) {
  const double scale = 3.5 / unitsPerMillimetre;
  return *raster::imageOf(
      display::pictureOf({.version = version, .pages = {{version.data().activePage, {}}}},
                         {scale, 0, size.width / 2.0, 0, -scale, size.height / 2.0}, size));
}

/// Edges may lie a little elsewhere, a hundredth of a pixel.
bool isAlike(const raster::Image& a, const raster::Image& b) {
  if (a.size() != b.size() || a.kind() != b.kind()) return false;
  for (int y = 0; y < a.height(); ++y)
    for (int i = 0; i < a.width() * 3; ++i)
      if (std::abs(a.row(y)[i] - b.row(y)[i]) > 6) return false;
  return true;
}

/// Each bent object as it would come out if it were bent now.
document::Drawing bentAnew(document::Drawing drawing) {
  document::Draft draft(drawing.version, drawing.lastId);
  const auto bend = [&](const auto& self, const document::Node& node) -> void {
    if (node.details && node.details->bends) {
      draft.changeDetails(node.id, [](document::Details& details) {
        auto bends = std::make_shared<document::Bends>(*details.bends);
        bends->isStale = true;
        details.bends = std::move(bends);
      });
    }
    drawing.version.forEachChild(node, [&](const document::Node& child) { self(self, child); });
  };
  bend(bend, *drawing.version.find(document::pagesRoot));
  return {draft.version(), drawing.lastId};
}

class EarlierDrawing : public testing::TestWithParam<std::string> {
 protected:
  void SetUp() override {
    InitializeDistortionEffect();
    InitializeEnvelopeEffect();
    InitializePerspectiveEffect();
  }

  void expectToLookSo(const document::Drawing& drawing, const std::string& when) {
    const raster::ImagePtr picture = pictureOf(drawing.version);
    const auto stored = readFile(fs::path(testData) / "samples" / (GetParam() + ".png"), 1 << 20);
    const auto expected = stored ? raster::read(*stored) : Outcome<raster::ImagePtr>(nullptr);
    if (expected && *expected && isAlike(*picture, **expected)) return;
    const std::string place = testing::TempDir() + GetParam() + "-" + when + ".png";
    std::ofstream(place, std::ios::binary)
        << *raster::toBytes(*picture, raster::FileFormat::png, raster::test::plain());
    ADD_FAILURE() << "looks different when " << when << ": see " << place;
  }

  Progress progress_;
};

}  // namespace

TEST_P(EarlierDrawing, LooksAsItDid) {
  const auto file = InputFile::open(fs::path(testData) / "samples" / (GetParam() + ".plx"));
  const auto read = filters::open(*file, progress_);
  ASSERT_TRUE(read) << read.reason();
  expectToLookSo(read->content, "opened");
  expectToLookSo(bentAnew(read->content), "bent-anew");

  const auto saved = toStorage(filters::Outgoing(*read).kept(), progress_);
  ASSERT_TRUE(saved);
  const auto again = filters::fromStorage(*saved, progress_);
  ASSERT_TRUE(again) << again.reason();
  expectToLookSo(again->content, "saved-again");
}

TEST(EarlierDrawings, ClonesOfGroupsTakeNewMembersToWhereTheyLie) {
  Progress progress;
  const auto file = InputFile::open(fs::path(testData) / "samples/bends.plx");
  auto read = filters::open(*file, progress);
  ASSERT_TRUE(read) << read.reason();
  document::Draft draft(read->content.version, read->content.lastId);
  const document::Version before = draft.version();
  document::NodeId clone = document::noNode;
  before.forEachChild(*before.find(before.data().activeLayer), [&](const document::Node& node) {
    if (masterOf(node) != document::noNode) clone = node.id;
  });
  ASSERT_NE(clone, document::noNode);
  const document::Node& master = *before.find(masterOf(*before.find(clone)));
  draft.copy({master.children.at(0)},
             [&](const auto&) { return document::Spot::frontOf(master.id); });
  ASSERT_TRUE(draft.settle());
  const document::Version& after = draft.version();
  EXPECT_EQ(after.find(clone)->children.size(), 3u);
  EXPECT_EQ(after.box(*after.find(clone)), before.box(*before.find(clone)));
}

TEST(EarlierDrawings, SymbolsSayWhatTheirOnlyPartSays) {
  ZAdadTransDoc document;
  const std::vector<document::NodeId> parts = drawing::add(document, {drawing::curve({})});
  const auto say = [&](document::NodeId id, std::shared_ptr<const document::ObjectData> what) {
    ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
      draft.changeDetails(id, [&](document::Details& details) { details.data = what; });
      return Result();
    }));
  };
  const auto screw = std::make_shared<const document::ObjectData>(1);
  say(parts[0], screw);
  const document::NodeId symbol =
      LogSymbolCreate({document, document.handles(parts)}, "Screw")->GetStaticID();
  const auto definition = [&](document::NodeId instance) {
    return definitionOf(*document.version().find(instance));
  };
  const document::NodeId inner = definition(symbol);
  // The only part may be a symbol.
  const document::NodeId outer =
      LogSymbolCreate({document, document.handles({symbol})}, "Fastener")->GetStaticID();
  const document::NodeId silent[] = {inner, outer, definition(outer),
                                     document.version().find(definition(outer))->children.front()};
  for (const document::NodeId id : silent) say(id, nullptr);

  document::Drawing opened = document.snapshot();
  filters::letSymbolsSayWhatTheyAre(opened);
  for (const document::NodeId id : silent) EXPECT_EQ(opened.version.find(id)->details->data, screw);
}

INSTANTIATE_TEST_SUITE_P(Each, EarlierDrawing, testing::Values("bends", "transparencies"),
                         [](const auto& info) { return info.param; });
