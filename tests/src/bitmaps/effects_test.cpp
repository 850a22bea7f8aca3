// Effects, as a user finds them in the menu.
#include <gtest/gtest.h>

#include "document/operations/Objects.h"
#include "geometry/Shapes.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "platform/document/Drawing.h"
#include "platform/raster/Samples.h"
#include "raster/effects/Catalogue.h"

namespace {

class Effects : public testing::Test {
 protected:
  void SetUp() override { show(raster::test::grainy(120, 80)); }

  void show(const raster::ImagePtr& image) {
    auto details = std::make_shared<document::Details>();
    details->image = image;
    details->imageBox = {0, 2 * unitsPerInch, 3 * unitsPerInch, 0};
    document::Node node;
    node.pathType = document::PathType::bitmap;
    node.path = std::make_shared<const geometry::Path>(geometry::rectangle(details->imageBox));
    node.details = details;
    id_ = drawing::add(program_.document(), {node}).front();
    program_.document().TreeMgr()->SelectNode(program_.document().handle(id_));
    ASSERT_TRUE(LogObjectCreate(program_.document()));
  }

  const document::Node& node() { return *program_.document().version().find(id_); }
  raster::ImagePtr image() { return node().details->image; }

  RunningProgram program_;
  document::NodeId id_ = document::noNode;
};

}  // namespace

TEST_F(Effects, EveryCommandWorksAndCanBeUndone) {
  EXPECT_EQ(raster::effects::catalogue().size(),
            cmd::blackAndWhiteScan - cmd::brightnessAndContrast + 1);
  const raster::ImagePtr before = image();
  for (UINT command = cmd::brightnessAndContrast; command <= cmd::blackAndWhiteScan; ++command) {
    std::optional<Answering> answering(program_.frame());
    ASSERT_TRUE(program_.command(command)) << command;
    program_.settle();
    answering.reset();
    EXPECT_NE(image(), before) << command;
    EXPECT_GE(image()->width(), before->width()) << command;
    ASSERT_TRUE(program_.command(cmd::undo));
    EXPECT_EQ(image(), before) << command;
  }
}

TEST_F(Effects, WhatIsOnlyTriedLeavesNothing) {
  const raster::ImagePtr before = image();
  Answering escape(program_.frame(), VK_ESCAPE);
  ASSERT_TRUE(program_.command(cmd::blur));
  EXPECT_TRUE(escape.hasAnswered());
  EXPECT_EQ(image(), before);
}

TEST_F(Effects, AreOfferedOnlyWhereTheyWork) {
  using raster::Kind;
  const auto shows = [&](Kind kind) {
    program_.document().TreeMgr()->ClearSel();
    show(*raster::converted(*raster::test::grainy(30, 20), kind, raster::test::plain()));
  };
  shows(Kind::blackWhite);
  EXPECT_FALSE(program_.command(cmd::blur));
  EXPECT_TRUE(program_.command(cmd::makeRoomForEffects));
  shows(Kind::grey);
  EXPECT_FALSE(program_.command(cmd::hueAndSaturation));
  EXPECT_TRUE(program_.command(cmd::invertColours));
  shows(Kind::cmyk);
  EXPECT_FALSE(program_.command(cmd::bandPass));
}

/// A crooked scan of a drawing becomes clean curves that lie on it.
TEST_F(Effects, AScanBecomesCurves) {
  Answering convert(program_.frame());
  ASSERT_TRUE(program_.command(cmd::toBlackAndWhite));
  const std::size_t objects = program_.document().selection().size();
  ASSERT_TRUE(program_.command(cmd::traceBitmap));
  program_.settle();
  EXPECT_EQ(objects, 1u);
  EXPECT_NE(program_.document().selection().first(), id_);
  const Rect curves = program_.document().version().box(
      *program_.document().version().find(program_.document().selection().first()));
  const Rect picture = program_.document().version().box(node());
  EXPECT_TRUE(picture.grown(unitsPerInch / 40).contains(curves));
}

TEST_F(Effects, ObjectsBecomeABitmap) {
  Answering answer(program_.frame());
  ASSERT_TRUE(program_.command(cmd::convertToBitmap));
  EXPECT_TRUE(answer.hasAnswered());
  const document::Node& made =
      *program_.document().version().find(program_.document().selection().first());
  EXPECT_NE(made.id, id_);
  EXPECT_EQ(made.details->image->size(), (PixelSize{900, 600}));
}
