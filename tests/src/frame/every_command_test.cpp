// Every command that is offered can be used at any time: nothing breaks, and what it changed can be
// undone.

#include <gtest/gtest.h>

#include "document/DocumentData.h"
#include "framework/Commands.h"
#include "harness/RunningProgram.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/frame/CMainFrame.h"
#include "tools/base/Creation.h"

namespace {

constexpr UINT undo = 33548;

/// Leaves every dialog that opens by Escape.
struct Escaping : CWnd {
  explicit Escaping(CWnd& parent) {
    Create(&parent, {0, 0, 1, 1});
    SetTimer(1, 5);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) test_input::keyInDialog(VK_ESCAPE);
    return CWnd::WindowProc(message, wParam, lParam);
  }
};

/// They end the drawing, the program or the test; the last one opens the user's mail program.
bool isLeft(UINT command) {
  return command == 32773 || command == 33733 || command == 33210 || command == 33672;
}

void draw(RunningProgram& program, document::PathType type, const document::Recipe& recipe,
          Point at) {
  ASSERT_TRUE(
      tools::create(program.view(), tools::shapeOf(type, recipe, Matrix::translation(at.x, at.y))));
}

void select(WVGDoc& document, std::size_t count) {
  const document::Version& version = document.version();
  const document::Node& page = *version.find(version.data().activePage);
  CTreeMgr& tree = *document.TreeMgr();
  tree.ClearSel();
  for (const document::Node* node : version.drawn(page, version.paintedBox(page))) {
    if (tree.NumSelected() < count) tree.SelectNode(document.handle(*node));
  }
}

}  // namespace

TEST(EveryCommand, LeavesProgramAndDrawingWhole) {
  for (const std::size_t selected : {0, 1, 3}) {
    RunningProgram program;
    const Escaping escaping(program.frame());
    constexpr std::int32_t mm = unitsPerMillimetre;
    draw(program, document::PathType::rectangle,
         document::Recipe(document::RectangleRecipe{40 * mm, 20 * mm}), {0, 0});
    draw(program, document::PathType::ellipse,
         document::Recipe(document::EllipseRecipe{30 * mm, 30 * mm}), {10 * mm, 5 * mm});
    draw(program, document::PathType::polygon,
         document::Recipe(document::PolygonRecipe{30 * mm, 30 * mm}), {-20 * mm, 5 * mm});

    for (const framework::Command& command : framework::Commands::all().list()) {
      if (isLeft(command.id)) continue;
      WVGDoc& document = program.document();
      ASSERT_TRUE(program.command(39800));  // back to the pick tool
      select(document, selected);
      const document::Version before = document.latest();
      const std::size_t steps = document.GetTransactionMgr()->GetNumUndos();
      program.command(command.id);
      program.settle();
      if (CWnd* preview = ZAdadPreviewWindow::current()) preview->DestroyWindow();
      while (&program.document() != &document) {
        program.document().OnCloseDocument();
        program.settle();
      }
      if (command.id == 33549 || command.id == undo || command.id == 34234 || command.id == 34235)
        continue;
      program.command(39800);  // a tool may have begun something
      for (int i = 0; document.GetTransactionMgr()->GetNumUndos() > steps && i < 5; ++i) {
        ASSERT_TRUE(program.command(undo)) << command.id << ' ' << command.caption;
      }
      ASSERT_TRUE(document::diff(before, document.latest()).empty())
          << command.id << ' ' << command.caption << " with " << selected << " selected";
    }
  }
}
