// Whatever the user has begun, he can go away from it, by any way: afterwards all goes on as if he
// had never begun, or had ended it himself.

#include "com/Turn.h"
#include "document/operations/Containers.h"
#include "document/operations/Pages.h"
#include "document/operations/Transforms.h"
#include "effects/blend/Blend.h"
#include "effects/contour/Contour.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/perspective/Perspective.h"
#include "effects/shadow/Shadow.h"
#include "framework/native/TestBars.h"
#include "harness/Laws.h"
#include "harness/Seeds.h"
#include "module/frame/TryOut.h"
#include "platform/document/Shown.h"
#include "src/docview/Walks.h"
#include "src/selection/Showcase.h"
#include "src/states/RestlessTools.h"
#include "tools/shadow/ShadowTool.h"

namespace {

/// They wait for a click; some only while a certain object is selected.
constexpr UINT waiting[] = {
    cmd::copyProperties,       cmd::inFrontOfObject,     cmd::behindObject,
    cmd::placeInContainer,     cmd::blendOnPath,         cmd::copyPerspective,
    cmd::copyEnvelope,         cmd::copyBlend,           cmd::copyBlendFromAnimation,
    cmd::copyExtrusion,        cmd::copyContour,         cmd::copyLens,
    cmd::copyContents,         cmd::copyShadow,          cmd::copyDistortion,
    cmd::cloneBlend,           cmd::cloneExtrusion,      cmd::cloneContour,
    cmd::cloneShadow,          cmd::copyObjectData,      cmd::changeStyleByClickedObject,
    cmd::takeOutlineIntoPanel, cmd::weldToClickedObject, cmd::intersectWithClickedObject,
    cmd::trimClickedObject,    cmd::outlineClickedArea,  cmd::fitTextToPath};

/// They draw something new, wherever the user goes meanwhile, as tools do.
constexpr UINT drawingOnce[] = {cmd::insertRadioButton, cmd::insertTextField, cmd::insertApplet,
                                cmd::insertEmbeddedFile};

class LeavingWalk : public Showcase, public testing::WithParamInterface<int> {
 protected:
  struct Way {
    const char* name;
    std::function<void()> go;
    /// What waits for a click, or for the next one, goes on afterwards.
    bool isBeside = false;
  };
  /// What the drawing shows in the end, and what is selected there.
  struct Outcome {
    std::vector<std::string> shown;
    std::vector<std::string> selected;
    UINT tool;
  };

  void SetUp() override {
    plate = rectangle();
    using Objects = document::Subject;
    const std::function<Result(const Objects&)> effects[] = {
        [](const Objects& of) { return LogPerspectiveAdd(of); },
        [](const Objects& of) { return LogEnvelopeAdd(of); },
        [](const Objects& of) { return LogDistortionAdd(of, {}); },
        [](const Objects& of) { return LogLens(of, Each<fills::Lens>::alike({})); },
        [](const Objects& of) { return LogExtrude(of, Each<effects::Extrusion>::alike({})); },
        [](const Objects& of) { return LogContour(of, Each<::effects::Contour>::alike({})); },
        [](const Objects& of) { return LogDropShadowSet(of, Each<::effects::Shadow>::alike({})); },
        [this](const Objects& of) {
          return LogBlend({doc(), {of.nodes().front(), curve()}}, {}).result();
        }};
    for (const auto& put : effects) {
      for (int i = 0; i < 2; ++i) {
        withEffects.push_back(curve());
        ASSERT_TRUE(put({doc(), {withEffects.back()}}));
      }
    }
    text = freeText();
    container = containerWith(ellipse());
    bitmap();
    const auto page = LogPageCreate(doc(), {.goesThere = true});
    ASSERT_TRUE(page);
    rectangle();
    ASSERT_TRUE(doc().SetActivePage(doc().handle(doc().version().pages().front()->id)));
    start = doc().snapshot();
  }

  /// After a message, a dialog or a bar that the Tab key has led to.
  void comeBack() {
    program.frame().SetActiveWindow();
    program.view().SetFocus();
  }

  /// The same drawing each time, with one step that can be undone, on the plane of the paper.
  void beginAnew() {
    comeBack();
    program.command(cmd::pickTool);
    program.command(cmd::flatPlane);
    // What the last drag has taught it would lay its handles elsewhere.
    tools::newShadow() = {};
    doc().replace(start);
    program.command(cmd::zoomToPage);
    select({plate});
    ASSERT_TRUE(LogDistortMove(doc(), {mm, mm}));
    program.settle();
  }

  static bool isWaiting() {
    IDrawStateMachine& machine = *SMGetActiveStateMachine();
    return machine.GetStateAt(0) != machine.GetBaseState();
  }

  bool startWaiting(UINT command) {
    const auto starts = [&](const WNodeHandle& object) {
      select({object});
      return program.command(command) && isWaiting();
    };
    return starts(text) || starts(plate) || std::ranges::any_of(withEffects, starts);
  }

  /// They come when their picture is ready.
  void awaitCharts() {
    while (doc().operations().IsDocThreadHostBusy()) program.settle();
  }

  /// Works on, the same way whatever was begun.
  Outcome workOn() {
    comeBack();
    hand.click({5 * mm, 1 * mm});
    awaitCharts();
    hand.drag({5 * mm, 1 * mm}, {9 * mm, 4 * mm});
    awaitCharts();
    RestlessTools tools(program, hand, GetParam());
    for (int i = 0; i < 3; ++i) tools.act();
    awaitCharts();
    program.command(cmd::pickTool);
    Outcome outcome{{}, {}, RestlessTools::toolInUse()};
    const document::Version& version = doc().version();
    for (const document::Node* page : version.pages())
      std::ranges::move(drawing::shownOn(version, *page), std::back_inserter(outcome.shown));
    std::ranges::sort(outcome.shown);
    for (const document::NodeId id : doc().selection().ids()) {
      const Rect box = version.box(*version.find(id));
      outcome.selected.push_back(std::to_string(box.left) + "," + std::to_string(box.top));
    }
    return outcome;
  }

  static std::string difference(const Outcome& wanted, const Outcome& found) {
    std::string told = drawing::difference(wanted.shown, found.shown);
    if (wanted.selected != found.selected) told += " another selection";
    if (wanted.tool != found.tool) told += " another tool";
    return told;
  }
  /// Some tools learn from what they do, as the eyedropper its colour, and a switch of theirs is
  /// turned back every other time: then the first is done again, twice at most.
  static std::string differenceBetween(const std::function<Outcome()>& first,
                                       const std::function<Outcome()>& second) {
    const Outcome one = first(), other = second();
    std::string told = difference(one, other);
    for (int i = 0; i < 2 && !told.empty(); ++i) told = difference(first(), other);
    return told;
  }

  WNodeHandle plate, text, container;
  Nodes withEffects;
  document::Drawing start;
  // What a macro does stands on the begun text, which is a step from then on.
  static constexpr std::string_view bringsTextBack = "undo brings the text without letters back";
  KnownBreakers known{{laws::leavesNoTrace, "Text after 1, then a macro's step", bringsTextBack},
                      {laws::leavesNoTrace, "Text after 2, then a macro's step", bringsTextBack}};
  const std::vector<Way> ways{
      {"another page", [this] { ASSERT_TRUE(program.command(cmd::nextPage)); }},
      {"Undo",
       [this] {
         // What was clicked last goes first.
         for (int i = 0; i < 3 && doc().GetTransactionMgr()->CanUndoTransaction(); ++i)
           program.command(cmd::undo);
       },
       true},
      {"Select all", [this] { ASSERT_TRUE(program.command(cmd::selectAllObjects)); }},
      {"a container", [this] { ASSERT_TRUE(LogInsetraStartEdit(doc(), container)); }},
      {"a macro's step",
       [this] {
         const com::MacrosTurn macro(com::MacrosTurn::Cause::user);
         ASSERT_TRUE(LogDistortMove({doc(), {text}}, {mm, 0}));
       },
       true},
      {"another drawing",
       [this] {
         ASSERT_TRUE(program.command(cmd::newDrawing));
         program.settle();
         ASSERT_TRUE(program.command(cmd::closeDrawing));
         program.settle();
       },
       true}};
};

}  // namespace

TEST_P(LeavingWalk, CommandsThatWaitForAClickLeaveNoTrace) {
  const Agreeing agreeing(program.frame());
  std::size_t turn = std::size_t(GetParam());
  const auto leave = [&](UINT command, bool goesOn) {
    const Way& way = ways[++turn % ways.size()];
    const std::string name = nameOf(command) + ", then " + way.name;
    SCOPED_TRACE(std::to_string(command) + " " + name);
    document::Selection chosen;
    bool isLeft = true;
    const auto beginAndLeave = [&] {
      beginAnew();
      EXPECT_TRUE(startWaiting(command));
      chosen = doc().selection();
      way.go();
      const bool mayWait = goesOn || way.isBeside;
      isLeft = mayWait || !isWaiting();
      if (mayWait && isWaiting()) hand.key(VK_ESCAPE);
      return workOn();
    };
    const auto leaveOnly = [&] {
      beginAnew();
      doc().TreeMgr()->restore(chosen);
      way.go();
      return workOn();
    };
    const std::string fault = differenceBetween(beginAndLeave, leaveOnly);
    known.judge(laws::leavesNoTrace, name, isLeft ? fault : "still waits");
  };
  for (const UINT command : waiting) leave(command, false);
  for (const UINT command : drawingOnce) leave(command, true);
}

TEST_P(LeavingWalk, ToolsLeaveWhatTheyWouldLeaveToAnotherTool) {
  const Agreeing agreeing(program.frame());
  std::size_t turn = std::size_t(GetParam());
  for (const tools::ToolId& tool : tools::allTools()) {
    const Way& way = ways[++turn % ways.size()];
    const int clicks = 1 + int(turn / ways.size() % 2);
    const std::string name =
        nameOf(tool.command) + " after " + std::to_string(clicks) + ", then " + way.name;
    SCOPED_TRACE(name);
    const auto changeTool = [&] {
      program.command(cmd::pickTool);
      program.command(tool.command);
    };
    const auto run = [&](bool isEnded) {
      beginAnew();
      program.command(tool.command);
      for (int i = 0; i < clicks; ++i) {
        hand.click({(-70 + 25 * i) * mm, 70 * mm});
        awaitCharts();
      }
      if (isEnded) changeTool();
      way.go();
      // Some tools do something at once when they are taken up.
      if (way.isBeside) changeTool();
      return workOn();
    };
    known.judge(laws::leavesNoTrace, name,
                differenceBetween([&] { return run(true); }, [&] { return run(false); }));
  }
}

TEST_P(LeavingWalk, WhatIsTriedOutLeavesNoTrace) {
  const Agreeing agreeing(program.frame());
  for (const Way& way : ways) {
    const auto run = [&](bool triesOut) {
      beginAnew();
      std::optional<TryOut> tryOut;
      if (triesOut)
        tryOut.emplace(doc()).show([](WVGDoc& shown) {
          (void)LogDistortMove(shown, {20 * mm, 0});
        });
      way.go();
      return workOn();
    };
    known.judge(laws::leavesNoTrace, std::string("a choice that is tried out, then ") + way.name,
                differenceBetween([&] { return run(false); }, [&] { return run(true); }));
  }
}

TEST_P(LeavingWalk, ATypedValueCountsWhereverTheUserGoes) {
  const Agreeing agreeing(program.frame());
  program.frame().MoveWindow({0, 0, 1280, 800});
  test_input::BarUser user{program.frame(), [this] { program.settle(); }};
  for (const Way& way : ways) {
    const auto run = [&](bool isEntered) {
      beginAnew();
      const auto items = user.items();
      const auto field =
          std::ranges::find(items, cmd::objectPosition, &test_input::ShownItem::command);
      EXPECT_TRUE(field != items.end() && user.typeInto(*field, "33"));
      if (isEntered) test_input::key(program.frame(), VK_RETURN);
      way.go();
      return workOn();
    };
    known.judge(laws::leavesNoTrace, std::string("a typed value, then ") + way.name,
                differenceBetween([&] { return run(true); }, [&] { return run(false); }));
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, LeavingWalk, seeds(1));
