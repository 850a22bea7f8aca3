// What is selected stays so when the user goes to a frame that doesn't show it, since key frames
// are made there; what is locked can be selected to be unlocked. No command and no field changes
// them meanwhile, also when others are selected with them. What can't be selected is left alone
// even by who has selected all.

#include <set>

#include "document/NodeIds.h"
#include "document/operations/Layers.h"
#include "document/operations/Pages.h"
#include "document/operations/Symbols.h"
#include "document/operations/TimeLines.h"
#include "document/operations/Transforms.h"
#include "effects/blend/Blend.h"
#include "effects/extrusion/Extrusion.h"
#include "framework/Commands.h"
#include "harness/Answering.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "names/commands.h"
#include "src/docview/Walks.h"
#include "src/selection/DifferingLooks.h"
#include "src/selection/Showcase.h"

namespace {

/// They are about time, about locks, about more than the selection, or lead away from the program.
bool isLeft(UINT command) {
  // Compared one by one with the command's number. changed() runs its act in drawing_ and then
  // undoes it by the history, so a command that closes that drawing or works the history itself
  // has to stand here.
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
                             cmd::deleteLayer,
                             cmd::deletePage,
                             cmd::previewAnimationInBrowser};
  // Both ends of the range of launched programs belong to it.
  return std::ranges::count(others, command) > 0 ||
         (command >= cmd::firstLaunchedProgram && command <= cmd::lastLaunchedProgram);
}

// The words in a parameter choose the object and how it gets out of reach: locked, or with a time
// line that shows it in frame 5 and not in frame 2. The test runs each command and field that
// isLeft() doesn't name through changed(), which selects the object anew, acts, goes on with the
// tool, compares the drawing with its earlier version and brings the history back to where it was.
// So one drawing serves for the whole list.
class OutOfSight : public Showcase, public testing::WithParamInterface<const char*> {
 protected:
  // Returns what becomes part_, which for the body and the blend is the rectangle they are made
  // from. The test locks it or gives it its time line afterwards.
  WNodeHandle object() {
    if (is("text")) return freeText();
    if (is("container")) return containerWith(ellipse());
    if (is("curve")) return curve();
    const WNodeHandle plate = rectangle();
    if (is("body"))
      EXPECT_TRUE(LogExtrude({doc(), {plate}},
                             Each<effects::Extrusion>::alike({.point = {100'000, 100'000}})));
    if (is("blend")) {
      // The other end of the blend gets the same time line here, as the test gives one to part_
      // alone. Otherwise this end would be seen in frame 2.
      const auto end = LogObjectDuplicate({doc(), {plate}}, {0, -60 * mm});
      EXPECT_TRUE(LogObjectTimeLine(end->front(), {5, 9}));
      EXPECT_TRUE(LogBlend({doc(), {}}, {.start = plate, .end = end->front()}));
    }
    return plate;
  }
  // A word counts wherever it stands, so several can be joined, as in "curve beside another". A
  // new parameter must not hold one by chance: "small text" would also count as "all".
  bool is(std::string_view what) const {
    return std::string_view(GetParam()).find(what) != std::string_view::npos;
  }
  /// On layers that are hidden or locked, locked themselves, on another page.
  void putOthers() {
    const WNodeHandle page = doc().handle(doc().version().data().activePage);
    const WNodeHandle layer = doc().handle(doc().version().data().activeLayer);
    // Keeps the number rather than the handle, because isOutOfSight() looks for these objects in
    // an earlier version of the drawing.
    const auto put = [this] { others_.push_back(rectangle().GetStaticID()); };
    ASSERT_TRUE(LogLayerCreate(doc(), {.name = "Hidden", .isVisible = false}));
    put();
    ASSERT_TRUE(LogLayerCreate(doc(), {.name = "Locked", .isEditable = false}));
    put();
    // The third one lies on the usual layer and is locked by itself, so back to that layer first.
    ASSERT_TRUE(doc().SetActiveLayer(layer));
    put();
    ASSERT_TRUE(LogObjectLock({doc(), {doc().handle(others_.back())}}));
    ASSERT_TRUE(LogPageCreate(doc(), {.goesThere = true}));
    put();
    // Page and layer are put back, since part_, clicked_ and seen_ are made next and must lie
    // where they can be reached.
    ASSERT_TRUE(doc().SetActivePage(page));
    ASSERT_TRUE(doc().SetActiveLayer(layer));
  }
  bool isOutOfSight(const document::Version& version, const document::Node& node) const {
    if (std::ranges::any_of(others_,
                            [&](document::NodeId other) { return version.isWithin(node, other); }))
      return true;
    // For a locked part_ only what is within it counts. With a time line, everything not seen in
    // frame 2 does, which takes in the other end of a blend as well.
    return isLocked_ ? version.isWithin(node, part_.GetStaticID()) : !isSeenIn(version, node, 2);
  }
  /// Empty when all that is out of sight is as it was.
  std::string changed(const std::function<void()>& act) {
    // An assertion that fails in there leaves prepare() alone, and act() still runs.
    prepare();
    CTransactionMgr& history = *doc().GetTransactionMgr();
    // Counted after prepare(), so that the loops at the end return to the state with which act()
    // began.
    const std::size_t steps = history.GetNumUndos();
    const document::Version before = doc().latest();
    act();
    // The drawing waits for what takes its time; what comes of that is selected.
    do {
      program.settle();
    } while (drawing_.operations().IsDocThreadHostBusy());
    program.settle();
    // A command may have led to another document, where typing and nudging would say nothing about
    // drawing_.
    if (&program.document() == &drawing_) goOn();
    if (CWnd* const focus = CWnd::GetFocus()) test_input::key(*focus, VK_ESCAPE);
    // The comparison and the history below belong to drawing_, so documents opened meanwhile are
    // closed until it is the current one again.
    while (&program.document() != &drawing_) {
      program.document().OnCloseDocument();
      program.settle();
    }
    program.command(cmd::pickTool);
    std::string told;
    for (const document::Change& change : document::diff(before, doc().version())) {
      // What is new has no state before and is passed over. The earlier version decides what was
      // out of sight, so an object that the command has unlocked or brought into view is still
      // judged as it was. Of several changes the last one is told.
      if (change.before && isOutOfSight(before, *change.before))
        told = change.after ? "changed" : "removed";
    }
    while (history.GetNumUndos() > steps) EXPECT_TRUE(history.Undo());
    while (history.GetNumUndos() < steps) EXPECT_TRUE(history.Redo());
    return told;
  }
  void prepare() {
    program.command(cmd::pickTool);
    program.settle();
    doc().SetActivePage(doc().handle(doc().version().pages().front()->id));
    // part_ can be selected in frame 5, where it is seen. Going on to frame 2 must leave it
    // selected. A locked one is selected where it stands.
    if (!isLocked_) doc().SetActiveFrame(5);
    select(is("beside") ? Nodes{seen_, part_} : Nodes{part_});
    if (!isLocked_) doc().SetActiveFrame(2);
    if (!others_.empty()) program.command(cmd::selectAllObjects);
    program.settle();
    // The condition covers both cases before the question mark: two when seen_ was selected along
    // or when all were. Any of the four from putOthers() would raise the number.
    ASSERT_EQ(doc().selection().size(), is("beside") || !others_.empty() ? 2u : 1u);
  }
  /// What keys do with the tool in use, or a click on an object where a command waits for one.
  void goOn() {
    test_input::type(program.view(), "x");
    // A depth above zero means that a command waits for a click. It goes to the left edge of
    // clicked_, halfway up, so that it meets the outline.
    if (SMGetActiveStateMachine()->GetDepth() > 0) {
      const Rect box = doc().version().box(*doc().version().find(clicked_.GetStaticID()));
      hand.click({box.left, (box.top + box.bottom) / 2});
    } else {
      program.command(cmd::chooseAllNodes);
      program.command(cmd::nudgeRight);
    }
  }

  // Taken once at the start, and so still the tested drawing when a command has opened another
  // one.
  WVGDoc& drawing_ = program.document();
  WNodeHandle part_;
  /// Seen in all frames.
  WNodeHandle seen_, clicked_;
  std::vector<document::NodeId> others_;
  // The parameter is set before the fixture is made, so it can be read here already.
  const bool isLocked_ = is("locked");
};

}  // namespace

TEST_P(OutOfSight, IsLeftAloneByCommandsAndFields) {
  const Escaping escaping(program.frame());
  if (is("all")) putOthers();
  part_ = object();
  ASSERT_TRUE(isLocked_ ? LogObjectLock({doc(), {part_}}) : LogObjectTimeLine(part_, {5, 9}));
  clicked_ = rectangle();
  // In front of it, so that those out of sight are no neighbours.
  seen_ = is("text") ? freeText() : is("curve") ? curve() : rectangle();
  // Away from the others, so that the click in goOn() meets this one.
  ASSERT_TRUE(LogDistortMove({doc(), {clicked_}}, {-60 * mm, -60 * mm}));
  // Collected and told at the end, so one failure doesn't stop the list, and the same one from
  // both ways of setting a field is told once.
  std::set<std::string> found;
  for (const framework::Command& command : framework::Commands::all().list()) {
    if (isLeft(command.id)) continue;
    SCOPED_TRACE(command.caption);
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

// "rectangle" and "all that can be selected" hold none of the words that object() asks for and
// give the plain rectangle. The latter also calls putOthers().
INSTANTIATE_TEST_SUITE_P(Objects, OutOfSight,
                         testing::Values("rectangle", "text", "container", "locked text",
                                         "curve beside another", "blend", "body beside another",
                                         "all that can be selected"));

class ToolsInAnotherFrame : public Showcase {};

TEST_F(ToolsInAnotherFrame, TakeHoldOfNothingUnseen) {
  const WNodeHandle plate = filled(rectangle(), fills::Fill(colour::Colour::black()));
  ASSERT_TRUE(LogObjectTimeLine(plate, {5, 9}));
  for (const UINT tool : {cmd::fillTool, cmd::meshFillTool}) {
    // Selected where it is seen and then left behind, as in prepare() above.
    doc().SetActiveFrame(5);
    select({plate});
    doc().SetActiveFrame(2);
    program.command(tool);
    // Counted after the tool is chosen, so that the mouse alone can add a step.
    const std::size_t steps = hand.steps();
    hand.click(at(20, 10));
    hand.drag(at(10, 10), at(30, 10));
    EXPECT_EQ(hand.steps(), steps) << tool;
    program.command(cmd::pickTool);
  }
  const auto symbol = LogSymbolCreate({doc(), {plate}}, "Plate");
  ASSERT_TRUE(symbol);
  doc().SetActiveFrame(5);
  select({*symbol});
  // Asked first where the symbol is seen, so that the refusal in frame 2 can come from nothing but
  // the frame.
  EXPECT_TRUE(isEnabled(cmd::editSymbol));
  doc().SetActiveFrame(2);
  EXPECT_EQ(doc().selection().size(), 1u);
  EXPECT_FALSE(isEnabled(cmd::editSymbol));
}

using Frames = Showcase;

TEST_F(Frames, AreMarkedWhereTheirTextIsSeen) {
  DRAWGetAppInterface()->GetAppPrefs().SetShowTextFramesOption(true);
  const WNodeHandle text = framedText();
  // Without a selection no handles can be taken for the mark.
  select({});
  const auto isMarked = [this] {
    bool isAny = false;
    // Looks down a column of places at one x, since ink at any height is enough.
    for (int y = 5; y < 25; ++y) isAny = isAny || hand.seesInk(at(60, y));
    return isAny;
  };
  ASSERT_TRUE(isMarked());
  // What all pages share, one of them may hide.
  ASSERT_TRUE(LogLayerOnAllPages(doc(), text.GetAbove(), true));
  // Sharing the layer alone must not take the mark away, or the last check would prove nothing
  // about hiding.
  EXPECT_TRUE(isMarked());
  const WNodeHandle here = doc().handle(doc().version().data().activeLayer);
  ASSERT_TRUE(LogLayerVisible(doc(), here, false, true));
  EXPECT_FALSE(isMarked());
}
