// The shortest useful day: draw something, change one's mind, save it and find it again.

#include <gtest/gtest.h>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "harness/RunningProgram.h"
#include "names/commands.h"

namespace {

std::vector<Rect> boxesOf(const document::Version& version) {
  std::vector<Rect> boxes;
  const document::Node* page = version.find(version.data().activePage);
  for (const document::Node* node : version.drawn(*page, version.paintedBox(*page))) {
    boxes.push_back(version.box(*node));
  }
  return boxes;
}

void drag(RunningProgram& program, PixelPoint from, PixelPoint to) {
  test_input::press(program.view(), from);
  test_input::move(program.view(), {(from.x + to.x) / 2, (from.y + to.y) / 2});
  test_input::move(program.view(), to);
  test_input::release(program.view(), to);
  program.settle();
}

}  // namespace

TEST(Road, WhatIsDrawnCanBeUndoneSavedAndOpened) {
  std::vector<Rect> drawn;
  RunningProgram program;
  const std::string path = program.home() / "drawing.plx";

  ASSERT_TRUE(program.command(cmd::rectangleTool));
  drag(program, {100, 100}, {200, 150});
  drawn = boxesOf(program.document().version());
  ASSERT_EQ(drawn.size(), 1u);
  const WZoomManager& zoom = program.view().zoom();
  EXPECT_EQ(drawn[0], Rect::between(zoom.toDrawing(PixelPoint{100, 100}),
                                    zoom.toDrawing(PixelPoint{200, 150})));

  drag(program, {50, 50}, {80, 80});
  EXPECT_EQ(boxesOf(program.document().version()).size(), 2u);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(boxesOf(program.document().version()), drawn);

  EXPECT_TRUE(program.document().IsModified());
  ASSERT_TRUE(program.document().DoSave(path));
  EXPECT_FALSE(program.document().IsModified());

  program.app().docTemplates().front()->OpenDocumentFile(path);
  program.settle();
  EXPECT_EQ(program.document().GetPathName(), path);
  EXPECT_EQ(boxesOf(program.document().version()), drawn);
}

TEST(Road, EscapeTakesADragBack) {
  RunningProgram program;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  test_input::press(program.view(), {100, 100});
  test_input::move(program.view(), {150, 150});
  test_input::key(program.view(), VK_ESCAPE);
  test_input::release(program.view(), {150, 150});
  program.settle();
  EXPECT_TRUE(boxesOf(program.document().version()).empty());
  EXPECT_FALSE(program.document().IsModified());
}
