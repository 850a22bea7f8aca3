// A restless hand with every tool, on every plane: it points mostly at what is there.
#pragma once

#include <gtest/gtest.h>

#include <random>

#include "module/docview/tasks/DocThreadHost.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/base/StateRegistry.h"

class RestlessTools {
  template <class Range>
  auto oneOf(const Range& range) {
    return range[random_() % std::size(range)];
  }

 public:
  RestlessTools(RunningProgram& program, Hand& hand, int seed)
      : program_(program), hand_(hand), random_(unsigned(seed)) {
    for (const tools::ToolId& tool : tools::allTools()) tools_.push_back(tool.command);
    std::ranges::sort(tools_);
  }

  static UINT toolInUse() { return SMGetActiveStateMachine()->GetBaseState()->GetCommandID(); }

  /// Called before the button goes down, and while it is held far from there.
  std::function<void(bool isHeld)> duringDrag;

  void act() {
    switch (random_() % 16) {
      case 0:
      case 1:
        program_.command(oneOf(tools_));
        return drag();
      case 2:
        return void(program_.command(random_() % 2 ? cmd::pickTool : cmd::nodeTool));
      case 3:
        return void(program_.command(
            random_() % 3 ? oneOf(between)
                          : cmd::flatPlane + random_() % (cmd::lastPlane - cmd::flatPlane + 1)));
      case 4:
        return void(
            program_.command(cmd::firstNodeCommand +
                             random_() % (cmd::lastNodeCommand - cmd::firstNodeCommand + 1)));
      case 5:
        if (toolInUse() == cmd::textTool) test_input::type(program_.view(), "M8");
        return hand_.key(oneOf(keys));
      case 6:
        return hand_.doubleClick(somewhere());
      case 7:
      case 8:
      case 9:
        return hand_.click(somewhere());
      default:
        return drag();
    }
  }

 private:
  /// Undo, redo, group, convert to curves, combine, duplicate, the whole page.
  static constexpr UINT between[] = {
      cmd::undo,    cmd::redo,      cmd::groupObjects, cmd::convertToCurves,
      cmd::combine, cmd::duplicate, cmd::zoomToPage};
  static constexpr int keys[] = {VK_ESCAPE, VK_RETURN, VK_TAB, VK_DELETE, VK_BACK, VK_LEFT, VK_UP};

  /// Mostly on a node or a handle of what is there.
  Point somewhere() {
    const document::Version& version = program_.document().version();
    const auto there = hand_.objects();
    const auto selected = program_.document().selection().first();
    const PixelRect view = program_.view().GetClientRect().grown(-2);
    const Point anywhere = program_.view().zoom().toDrawing(
        PixelPoint{2 + int(random_() % view.width()), 2 + int(random_() % view.height())});
    if (there.empty() || random_() % 4 == 0) return anywhere;
    const document::Node* node = random_() % 2 ? version.find(selected) : nullptr;
    if (!node) node = oneOf(there);
    const Rect box = version.box(*node);
    const Point place = node->path && !node->path->isEmpty() && random_() % 3
                            ? node->transformation.map(oneOf(node->path->points))
                            : hand_.beside({box.right, box.top}, 6, 6);
    return view.contains(hand_.pixelOf(place)) ? place : anywhere;
  }

  void drag() {
    WVGDoc& drawing = program_.document();
    const test_input::Modifiers held{random_() % 5 == 0, random_() % 5 == 0, random_() % 9 == 0};
    const Point from = somewhere(), to = somewhere();
    if (duringDrag) duringDrag(false);
    hand_.move(from, held);
    hand_.press(from, held);
    const std::size_t steps = hand_.steps();
    const document::Version before = drawing.version();
    const UINT tool = toolInUse();
    hand_.move(somewhere(), held);
    hand_.move(to, held);
    if (duringDrag) duringDrag(true);
    bool isGivenUp = random_() % 6 == 0;
    if (isGivenUp && random_() % 2) {
      hand_.key(VK_ESCAPE);
    } else if (isGivenUp) {
      // Some want objects of a certain kind; the drag goes on when there are none.
      isGivenUp = program_.command(oneOf(tools_));
    }
    // Giving up a line may keep what was clicked before the drag.
    const std::size_t kept = hand_.steps();
    hand_.release(to, held);
    // A chart comes when its picture is ready.
    while (drawing.operations().IsDocThreadHostBusy()) program_.settle();
    // Typing becomes a step when a drag begins, and a new text waits for its first letter.
    if (tool == cmd::textTool || tool == cmd::calloutTool) return;
    EXPECT_LE(hand_.steps(), isGivenUp ? kept : steps + 1) << tool << " then " << toolInUse();
    if (hand_.steps() == steps) {
      EXPECT_TRUE(document::diff(before, drawing.version()).empty()) << tool;
    }
  }

  RunningProgram& program_;
  Hand& hand_;
  std::vector<UINT> tools_;
  std::mt19937 random_;
};
