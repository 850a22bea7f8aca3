// What operations see to beside their own work, and the services around them.
#include <gmock/gmock.h>

#include "document/Clones.h"
#include "document/CreatedObjects.h"
#include "document/NumberedProperties.h"
#include "document/Paper.h"
#include "document/Step.h"
#include "document/operations/Arranging.h"
#include "document/operations/Bitmaps.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/shapes/Alignment.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "harness/Unlogged.h"
#include "platform/document/Drawing.h"
#include "platform/geometry/shapes.h"
#include "raster/Convert.h"

using document::Node;
using testing::ElementsAre;

namespace {

class Upkeep : public testing::Test {
 protected:
  WNodeHandle draw(Node node = drawing::curve({})) {
    const auto add = [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
      const auto layer = draft.version().data().activeLayer;
      return std::vector{draft.add(std::move(node), document::Spot::frontOf(layer))};
    };
    return addObjects(document, document::Operation::createObject, document::Selects::added, add)
        ->front();
  }
  const Node& node(const WNodeHandle& handle) {
    return *document.version().find(handle.GetStaticID());
  }

  ZAdadTransDoc document;
  CTransactionMgr& history = *document.GetTransactionMgr();
};

TEST_F(Upkeep, AGroupKeepsTheOrderOfLayersAndGoesWithItsLastMember) {
  const WNodeHandle front = draw();
  const auto layer = LogLayerCreate(document, {.name = "Below"});
  ASSERT_TRUE(LogLayerMove(document, front.GetAbove(), *layer, false));
  const WNodeHandle back = draw();
  const auto group = LogGroup({document, {front, back}});
  EXPECT_EQ(group->GetBelow(), front);
  ASSERT_TRUE(LogObjectDelete({document, {front, back}}));
  EXPECT_FALSE(*group);
}

TEST_F(Upkeep, ACopyOfACloneKeepsTheTurnThatItWasMadeWith) {
  const WNodeHandle clone = LogClone({document, {draw()}})->front();
  document.TreeMgr()->restore(document::Selection({clone.GetStaticID()}));
  ASSERT_TRUE(LogDistortRotate(document, 90 * angleUnitsPerDegree, {}, true));
  const WNodeHandle copy = document.handle(document.selection().first());
  ASSERT_NE(copy, clone);
  EXPECT_NEAR(node(copy).transformation.rotationDegrees(), 90, 0.001);
}

TEST_F(Upkeep, CopiesTakeNoAnchorNameAndShapesNoMaster) {
  Node named = drawing::curve({});
  named.details = std::make_shared<document::Details>([] {
    document::Details details;
    details.properties[document::anchorNameProperty] = "top";
    return details;
  }());
  const WNodeHandle original = draw(named);
  const WNodeHandle copy = LogObjectDuplicate({document, {original}}, {5000, 0})->front();
  const WNodeHandle clone = LogClone({document, {original}})->front();
  EXPECT_TRUE(node(copy).details->properties.empty() && node(clone).details->properties.empty());
  EXPECT_FALSE(node(original).details->properties.empty());
  IDrawShapingData weld;
  ASSERT_TRUE(LogWeld({document, {clone, copy}}, weld));
  EXPECT_EQ(masterOf(node(weld.result)), document::noNode);
}

TEST_F(Upkeep, ZeroPointAndSharedObjectsKeepToThePaperInSight) {
  const auto paper = [this] {
    return document.version().find(document.version().data().activePage)->details->page->area();
  };
  const WNodeHandle object = draw();
  ASSERT_TRUE(LogLayerOnAllPages(document, object.GetAbove(), true));
  ASSERT_TRUE(LogPageOrientation(document, true));
  const document::Subject shared(document, {object});
  ASSERT_TRUE(LogAlign(shared, {.isHorizontal = true,
                                .horizontal = IDrawAlignDistributeData::Side::second,
                                .target = IDrawAlignDistributeData::Target::page}));
  EXPECT_EQ(document.version().box(node(object)).left, paper().left);
  ASSERT_TRUE(LogPageSetup(document, {.width = 1'000'000, .height = 900'000}));
  ASSERT_TRUE(LogPageCreate(document, {.width = 500'000, .height = 400'000}));
  for (const document::Node* page : document.version().pages()) {
    const Rect area = page->details->page->area();
    EXPECT_EQ(zeroOf(document.version(), *page), (Point{area.left, area.bottom}));
  }
}

TEST_F(Upkeep, ANewObjectEndsWhatCouldBeRedone) {
  draw();
  ASSERT_TRUE(history.Undo());
  draw();
  EXPECT_EQ(history.CanRedoTransaction(), std::nullopt);
}

TEST_F(Upkeep, WhatIsDeletedMeanwhileIsNotCollected) {
  BeginCollectCreatedObjects();
  const WNodeHandle stays = draw();
  const WNodeHandle goes = draw();
  document.TreeMgr()->SelectNode(stays);
  ASSERT_TRUE(LogObjectDelete({document, {goes}}));
  EXPECT_THAT(document.TreeMgr()->selectedNodes(), ElementsAre(stays));
  document.TreeMgr()->ClearSel();
  EXPECT_THAT(GetCollectedObjects(), ElementsAre(stays));
  SelectCollectedObjects(document);
  EndCollectCreatedObjects();
  EXPECT_THAT(document.TreeMgr()->selectedNodes(), ElementsAre(stays));
}

TEST_F(Upkeep, ACroppedBitmapKeepsThePixelsThatShowAtTheirPlace) {
  raster::Picture picture{10, 10, std::vector<std::uint32_t>(100, 0xFFFFFFFF)};
  picture.pixels[6 * 10 + 2] = 0xFFFF0000;
  Node bitmap;
  bitmap.pathType = document::PathType::bitmap;
  bitmap.path = std::make_shared<geometry::Path>(shapes::rectangle(2000, 1000, 5500, 4000));
  auto details = std::make_shared<document::Details>();
  details->image = *raster::imageOf(picture);
  details->imageBox = {0, 10'000, 10'000, 0};
  bitmap.details = details;
  const WNodeHandle object = draw(bitmap);
  ASSERT_TRUE(LogBitmapCrop(document));
  EXPECT_EQ(node(object).details->imageBox, (Rect{2000, 4000, 6000, 1000}));
  EXPECT_EQ(node(object).details->image->colourAt({0, 0}), colour::Colour::rgb(255, 0, 0));
  EXPECT_FALSE(LogBitmapCrop(document));
}

TEST_F(Upkeep, AChangeInsideAnEmbeddedObjectMarksTheDocument) {
  Node embedded = drawing::curve({});
  embedded.pathType = document::PathType::embedded;
  const WNodeHandle object = draw(embedded);
  document.markSaved(document.latest());
  ASSERT_TRUE(Unlogged::edit(document, [&](document::Draft& draft) {
    draft.changeDetails(object.GetStaticID(),
                        [](document::Details& item) { item.unknown = "new"; });
    return Result();
  }));
  EXPECT_TRUE(document.isModified());
}

TEST_F(Upkeep, BadInputIsRefusedWithAReasonAndChangesNothing) {
  constexpr std::int32_t end = std::numeric_limits<std::int32_t>::max();
  const WNodeHandle gone = draw();
  ASSERT_TRUE(LogObjectDelete(document));
  const WNodeHandle closed = [] {
    ZAdadTransDoc other;
    return other.handle(drawing::add(other, {drawing::curve({})}).front());
  }();
  Node empty = drawing::curve({});
  empty.path = std::make_shared<geometry::Path>();
  const document::Subject nothing(document, {draw(empty)});
  draw();
  IDrawShapingData weld;
  const document::Version before = document.latest();
  const Result results[] = {
      LogDistortMove({document, {gone, closed}}, {1, 1}),
      LogCurveEdit(closed, shapes::rectangle(0, 0, 1, 1)),
      LogArrangeBeforeObject(document, gone),
      LogWeld(nothing, weld),
      LogFillet(nothing, 100),
      LogDistortMove(document, {end, 0}),
      LogObjectDuplicate(document, {0, end}).result(),
      LogDistortStretch(document, 1e9, 1),
      LogDistortStretch(document, 0, 1),
      LogDistortStretch(document, std::numeric_limits<double>::infinity(), 1),
      LogDistortStretch(document, std::nan(""), 1),
      LogDistortMatrix(document, {1, 2, 0, 2, 4, 0}),
      LogDistortSkew(document, 45 * angleUnitsPerDegree, 45 * angleUnitsPerDegree),
      LogConvertByICCProfile(document, "no such profile"),
  };
  for (const Result& result : results) {
    EXPECT_FALSE(result || result.reason().empty()) << &result - results;
  }
  EXPECT_TRUE(document.version().isSameAs(before));
}

}  // namespace
