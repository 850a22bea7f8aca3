// Whoever lets a drawing out says which part; the rest is the same for all.
#include "filters/Outgoing.h"

#include <gtest/gtest.h>

#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "fills/Fill.h"
#include "filters/NativeFile.h"
#include "filters/PagePicture.h"
#include "filters/Saving.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/Feed.h"
#include "filters/exchange/PictureDrawing.h"
#include "platform/filters/foreign/Recorder.h"
#include "platform/filters/foreign/Samples.h"
#include "raster/Files.h"

namespace filters {

using document::Draft;
using document::NodeId;
using foreign::mm;

namespace {

class OutgoingDrawing : public testing::Test {
 protected:
  Drawing drawing{.content = document::newDrawing()};
  /// On the second page.
  NodeId plate = document::noNode;

  OutgoingDrawing() {
    change([this](Draft& draft) {
      const NodeId page = addPage(draft, *draft.version().pages().front()->details->page);
      document::Node node;
      node.pathType = document::PathType::curve;
      node.path = foreign::box(-20, -20, 40, 40);
      node.fill = std::make_shared<fills::Fill>(colour::Colour::rgb(200, 0, 0));
      const document::Version& version = draft.version();
      const document::Node& first = *version.find(version.data().activeLayer);
      const document::Node& layer =
          *layerOnPage(version, *version.find(page), first.details->layer->onMasterPage);
      plate = draft.add(std::move(node), document::Spot::frontOf(layer.id));
    });
  }

  void change(const std::function<void(Draft&)>& edit) {
    Draft draft(drawing.content.version, drawing.content.lastId);
    edit(draft);
    EXPECT_TRUE(draft.settle());
    drawing.content.version = draft.version();
  }
  std::size_t shapesOf(const Part& part) const {
    foreign::Recorder recorder;
    EXPECT_TRUE(feed(Outgoing(drawing, part).seenInSmall(), recorder));
    return recorder.shapes.size();
  }
};

}  // namespace

TEST_F(OutgoingDrawing, HasLinesForAPrintedGridUnlessItIsTheDrawingsOwnFile) {
  EXPECT_EQ(shapesOf({}), 1u);
  change([](Draft& draft) {
    const document::Version before = draft.version();
    const auto& grid = *helpLayer(before, before.masterPage(), document::PathType::gridLayer);
    for (const NodeId id : nodesOfLayer(before, grid))
      draft.change(id, [](document::Node& layer) { layer.flags.isPrintableItself = true; });
    draft.changeDetails(before.pages()[1]->id, [](document::Details& details) {
      auto page = *details.page;
      page.width += 3 * mm;
      details.page = std::make_shared<const document::PageData>(page);
    });
  });
  EXPECT_GT(shapesOf({}), 1u);
  const document::Version seen = Outgoing(drawing).seenInSmall().version();
  for (const document::Node* const page : seen.pages()) {
    const auto& lines = helpLayer(seen, *page, document::PathType::gridLayer)->children;
    ASSERT_FALSE(lines.isEmpty());
    EXPECT_EQ(seen.box(*seen.find(lines.front())).left, zeroOf(seen, *page).x);
  }
  change([](Draft& draft) { draft.preferences().SetDrawingPlane(int(EDrawingPlane::xy)); });
  const document::Version slanted = Outgoing(drawing).seenInSmall().version();
  const document::Node& page = *slanted.pages()[0];
  const document::Node& lines =
      *slanted.find(helpLayer(slanted, page, document::PathType::gridLayer)->children.front());
  EXPECT_TRUE(page.details->page->area().grown(1).contains(slanted.box(lines)));
  const std::vector<Point>& places = lines.path->points;
  const Matrix flat = slanted.data().drawingProfile.planeOf(EDrawingPlane::xy).GetInverseMatrix();
  for (std::size_t i = 0; i + 1 < places.size(); i += 2) {
    const RealPoint way = flat.mapVector(RealPoint(places[i + 1]) - RealPoint(places[i]));
    EXPECT_LT(std::min(std::abs(way.x), std::abs(way.y)), 5);
  }
  EXPECT_EQ(shapesOf({.hasUnprinted = true}), 1u);
}

TEST_F(OutgoingDrawing, ShowsOnBothPagesWhatLiesOverTheirFold) {
  const std::vector<const document::Node*> pages = drawing.content.version.pages();
  const Rect paper = pages[1]->details->page->area();
  change([&](Draft& draft) {
    draft.preferences().SetFacingPages(true);
    draft.preferences().SetLeftPageFirst(true);
    draft.change(plate, [&](document::Node& node) {
      node.path = foreign::box(int(paper.left / mm) - 20, -20, int(paper.left / mm) + 20, 20);
    });
  });
  const TemporaryFile file = *TemporaryFile::create();
  Progress progress;
  for (const int format : {pdfId, svgId, pngId}) {
    const Outgoing left(drawing, {.pages = {pages[0]->id}});
    ASSERT_TRUE(
        WFilterManager::instance().find(format)->write(file.path(), {.content = left}, progress));
    const auto read = readDrawing(file.path(), progress);
    ASSERT_TRUE(read) << read.reason();
    const auto picture = paint(Outgoing(*read).seenInSmall(), {.size = {200, 200}});
    ASSERT_TRUE(picture);
    const auto greenAt = [&](int x) { return int((*picture)->row(100)[3 * x + 1]); };
    EXPECT_LT(greenAt(190), 50) << format;
    EXPECT_EQ(greenAt(150), 255) << format;
  }
}

TEST_F(OutgoingDrawing, IsEmptyWhenTheChosenObjectsAreGone) {
  const Part part{.objects = {plate}};
  EXPECT_EQ(shapesOf(part), 1u);
  change([this](Draft& draft) {
    draft.copy(plate, document::Spot::directlyInFrontOf(*draft.find(plate)));
    draft.remove(plate);
  });
  EXPECT_EQ(shapesOf(part), 0u);
  const document::Version kept = Outgoing(drawing, part).kept().drawing().content.version;
  for (const document::Node* page : kept.pages()) EXPECT_TRUE(kept.paintedBox(*page).isEmpty());
}

TEST_F(OutgoingDrawing, TakesWordsAlongWithTheShapeThatTheyFill) {
  NodeId words = document::noNode;
  change([&](Draft& draft) {
    const text::Frame frame{.kind = text::Frame::Kind::box, .width = 40 * mm, .height = 40 * mm};
    words = addText(draft, text::Story::of("Oil it"), frame, {},
                    document::Spot::directlyInFrontOf(*draft.find(plate)));
    fillShape(draft, words, plate);
  });
  for (const NodeId chosen : {plate, words}) {
    const document::Version kept =
        Outgoing(drawing, {.objects = {chosen}}).kept().drawing().content.version;
    EXPECT_TRUE(kept.find(plate) && kept.find(words));
  }
}

TEST_F(OutgoingDrawing, ShowsThePartThatIsSavedInItsThumbnail) {
  const TemporaryFile file = *TemporaryFile::create(".plx");
  Progress progress;
  const auto saved = save(*WFilterManager::instance().find(WFilterManager::nativeId), file.path(),
                          {.content = Outgoing(drawing, {.objects = {plate}})}, {}, progress);
  ASSERT_TRUE(saved) << saved.reason();
  EXPECT_FALSE(saved->isWhole());
  const auto image = raster::read(preview(*InputFile::open(file.path()))->thumbnail);
  ASSERT_TRUE(image) << image.reason();
  const PixelPoint middle{(*image)->width() / 2, (*image)->height() / 2};
  EXPECT_EQ((*image)->colourAt(middle), colour::Colour::rgb(200, 0, 0));
}

}  // namespace filters
