// What is selected stays so when the user goes to a frame that doesn't show it, since key frames
// are made there; what is locked can be selected to be unlocked. No command and no field changes
// them meanwhile.

#include <set>

#include "document/NodeIds.h"
#include "document/operations/TimeLines.h"
#include "framework/Commands.h"
#include "harness/Answering.h"
#include "names/commands.h"
#include "src/docview/Walks.h"
#include "src/selection/DifferingLooks.h"
#include "src/selection/Showcase.h"

namespace {

/// They are about time, about locks, about more than the selection, or lead away from the program.
bool isLeft(UINT command) {
  constexpr UINT others[] = {cmd::quit,
                             cmd::closeDrawing,
                             cmd::closeAllDrawings,
                             cmd::sendByMail,
                             cmd::contextMenu,
                             cmd::helpOnObject,
                             cmd::undo,
                             cmd::undoSteps,
                             cmd::redoSteps,
                             cmd::undoHistory,
                             cmd::loopSequence,
                             cmd::unlock,
                             cmd::unlockAll,
                             cmd::createInBetweenFrames,
                             cmd::layerOnEveryPage,
                             cmd::previewAnimationInBrowser};
  return std::ranges::count(others, command) > 0 ||
         (command >= cmd::firstLaunchedProgram && command <= cmd::lastLaunchedProgram);
}

class OutOfSight : public Showcase, public testing::WithParamInterface<const char*> {
 protected:
  WNodeHandle object() {
    const std::string what = GetParam();
    return what.ends_with("text")        ? freeText()
           : what.ends_with("container") ? containerWith(ellipse())
                                         : rectangle();
  }
  /// Empty when it is as it was.
  std::string changed(const std::function<void()>& act) {
    prepare();
    CTransactionMgr& history = *doc().GetTransactionMgr();
    const std::size_t steps = history.GetNumUndos();
    const document::Version before = doc().latest();
    act();
    program.settle();
    if (CWnd* const focus = CWnd::GetFocus()) test_input::key(*focus, VK_ESCAPE);
    while (&program.document() != &drawing_) {
      program.document().OnCloseDocument();
      program.settle();
    }
    program.command(cmd::pickTool);
    const document::Version& after = doc().version();
    const document::Node* const now = after.find(part_.GetStaticID());
    std::string told;
    if (!now) {
      told = "removed";
    } else {
      for (const document::Change& change : document::diff(before, after)) {
        const document::Node* const node = change.after ? change.after : change.before;
        const document::Version& in = change.after ? after : before;
        if (node->id == now->id || in.isWithin(*node, now->id)) told = "changed";
      }
    }
    while (history.GetNumUndos() > steps) EXPECT_TRUE(history.Undo());
    while (history.GetNumUndos() < steps) EXPECT_TRUE(history.Redo());
    return told;
  }
  void prepare() {
    program.command(cmd::pickTool);
    if (!isLocked_) doc().SetActiveFrame(5);
    select({part_});
    if (!isLocked_) doc().SetActiveFrame(2);
    program.settle();
    ASSERT_EQ(doc().selection().size(), 1u);
  }

  WVGDoc& drawing_ = program.document();
  WNodeHandle part_;
  const bool isLocked_ = std::string(GetParam()).starts_with("locked");
};

}  // namespace

TEST_P(OutOfSight, IsLeftAloneByCommandsAndFields) {
  const Escaping escaping(program.frame());
  part_ = object();
  ASSERT_TRUE(isLocked_ ? LogObjectLock({doc(), {part_}})
                        : LogObjectTimeLine({doc(), {part_}}, {5, 9}));
  rectangle();
  std::set<std::string> found;
  for (const framework::Command& command : framework::Commands::all().list()) {
    if (isLeft(command.id)) continue;
    for (const framework::Field& field : program.frame().fieldsOf(command.id)) {
      for (const int how : {0, 1}) {
        const std::string told = changed([&] { differing::set(field, how); });
        if (!told.empty()) found.insert(command.caption + " (field): " + told);
      }
    }
    const std::string told = changed([&] { program.command(command.id); });
    if (!told.empty())
      found.insert(std::to_string(command.id) + " " + command.caption + ": " + told);
  }
  for (const std::string& each : found) ADD_FAILURE() << each;
}

INSTANTIATE_TEST_SUITE_P(Objects, OutOfSight,
                         testing::Values("rectangle", "text", "container", "locked text"));
