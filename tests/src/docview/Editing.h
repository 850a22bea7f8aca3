// The whole program with squares to work on.
#pragma once

#include <gmock/gmock.h>

#include "document/DocumentData.h"
#include "document/Pick.h"
#include "harness/Answering.h"
#include "harness/RunningProgram.h"
#include "module/docview/SelectionTests.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

class Editing : public testing::Test {
 protected:
  static constexpr std::int32_t mm = unitsPerMillimetre;
  static constexpr UINT undo = cmd::undo;

  static Rect square(int left, int bottom, int size = 10) {
    return {left * mm, (bottom + size) * mm, (left + size) * mm, bottom * mm};
  }

  WVGDoc& drawing() { return program.document(); }
  const document::Version& version() { return drawing().version(); }
  const document::Node& node(const WNodeHandle& handle) {
    return *version().find(handle.GetStaticID());
  }
  WNodeHandle activeLayer() { return drawing().handle(version().data().activeLayer); }
  CTransactionMgr& history() { return *drawing().GetTransactionMgr(); }

  /// It is selected.
  WNodeHandle draw(const Rect& box) {
    const document::RectangleRecipe size{std::int32_t(box.width()), std::int32_t(box.height())};
    EXPECT_TRUE(tools::create(program.view(),
                              tools::shapeOf(document::PathType::rectangle, document::Recipe(size),
                                             Matrix::translation(box.left, box.bottom))));
    return drawing().TreeMgr()->FirstSelected();
  }
  /// The last one leads.
  void select(const document::Nodes& nodes) { selection::choose(drawing(), nodes); }
  document::Nodes selected() { return drawing().TreeMgr()->selectedNodes(); }

  /// Of all objects that the page shows, the hindmost first.
  std::vector<Rect> boxes() {
    constexpr std::int32_t far = 100'000 * mm;
    std::vector<Rect> all;
    for (const document::Node* object :
         version().drawn(*version().find(version().data().activePage), {-far, far, far, -far})) {
      all.push_back(version().box(*object));
    }
    return all;
  }

  /// Presses Enter in the dialog or the message of a command; false when there was none.
  bool confirm(UINT command) {
    const Answering answering(program.frame());
    return program.command(command) && answering.hasAnswered();
  }

  RunningProgram program;
};
