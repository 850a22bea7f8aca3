// What components do while the user is in the middle of something, and how they fail.
#include <gtest/gtest.h>

#include "application/Status.h"
#include "com/Automation.h"
#include "com/plugins/IDcaAppServices.h"
#include "com/plugins/IProgramServices.h"
#include "document/CTransactionMgr.h"
#include "harness/User.h"
#include "module/app/IDrawComponentManager.h"
#include "module/frame/CMainFrame.h"
#include "module/macros/Automation.h"
#include "names/commands.h"
#include "src/states/Hand.h"

namespace {

constexpr unsigned draw = cmd::firstComponentCommand, work = draw + 1;

IDispatch& application() {
  static ComPtr<IDispatch> program;
  return *(program = macros::automation().application());
}
VARIANT part(const char* name) {
  return com::get(application(), name);
}

/// Draws lines from one click to the next, until Escape. Its other command does what the test says.
struct Lines : INubixCmn_Component, IComponentTools, IComponentChanges, IComponentObjects {
  struct Line : IComponentState {
    explicit Line(Lines& all) : all(all) { ++all.alive; }
    ~Line() override { --all.alive; }

    void OnClick(const ComponentPointer& at, bool) override {
      if (begin) {
        ComPtr<IDispatch> curve;
        const ComponentPath path{{begin->x, begin->y, ComponentPoint::start}, {at.x, at.y}};
        ComPtr<IDispatch>(&application())
            .as<IDcaAppServices>()
            ->CreateCurve(part("ActiveDocument").object(), path, &curve);
        com::call(*part("ActiveLayer").object(), "CreateCurve", {curve});
      }
      begin = at;
      if (all.afterClick) all.afterClick();
    }
    bool IsGoingOn() const override { return begin.has_value(); }
    void OnCancel() override {
      ++all.given;
      if (!all.isStubborn) begin.reset();
    }

    Lines& all;
    std::optional<ComponentPointer> begin;
  };

  const char* GetComponentName() const override { return "Lines"; }
  HRESULT Initialize(IDispatch&) override { return S_OK; }
  void* GenericQuery(const GUID& id) override {
    if (id == IComponentTools::iid) return static_cast<IComponentTools*>(this);
    if (id == IComponentChanges::iid) return static_cast<IComponentChanges*>(this);
    if (id == IComponentObjects::iid) return static_cast<IComponentObjects*>(this);
    return nullptr;
  }
  std::span<const ComponentCommand> GetRegistrationInfo() const override { return commands; }
  bool UpdateCommandUI(unsigned command, ComponentCommandState&) override {
    return command == work;
  }
  HRESULT ExecuteCommand(unsigned command) override {
    return command == work ? deed(), S_OK : S_FALSE;
  }
  std::vector<Tool> GetTools() const override {
    return {{.id = draw,
             .state = "{41b9a0de-0f11-4c43-8a52-7d5e6b8c9f01}"_guid,
             .kind = Tool::Kind::state}};
  }
  std::unique_ptr<IComponentState> CreateState(unsigned, IDispatch&) override {
    return std::make_unique<Line>(*this);
  }
  void OnChange(Change) override {
    ++changes;
    if (answer) answer();
  }

  void OnDrawingOpened(IDispatch& drawing) override {
    drawings += '+' + com::get(drawing, "Title").toText();
  }
  void OnDrawingCloses(IDispatch& drawing) override {
    drawings += '-' + com::get(drawing, "Title").toText();
  }

  const ComponentCommand commands[2] = {{draw, "Lines", "Draw lines"}, {work, "Work", "Work"}};
  std::function<void()> afterClick, deed, answer;
  std::string drawings;
  bool isStubborn = false;
  int alive = 0, given = 0, changes = 0;
};

struct ComponentTools : testing::Test {
  ComponentTools() { GetAppComponentManager()->AddComponent(lines); }
  ~ComponentTools() override { GetAppComponentManager()->RemoveComponent(lines); }

  std::size_t count() { return hand.objects().size(); }

  RunningProgram program;
  Hand hand{program};
  Lines lines;
};

}  // namespace

TEST_F(ComponentTools, EndWhatIsHalfDoneWhenItsGroundGoes) {
  ASSERT_TRUE(program.command(draw));
  hand.click(at(0, 0));
  hand.click(at(20, 0));
  hand.click(at(20, 20));
  EXPECT_EQ(count(), 2u);

  const std::pair<const char*, std::function<void()>> ends[] = {
      {"Escape", [&] { hand.key(VK_ESCAPE); }},
      {"undo", [&] { program.command(cmd::undo); }},
      {"another page", [&] { program.command(cmd::insertPageAfter); }},
      {"another tool", [&] { program.command(cmd::rectangleTool), program.command(draw); }},
      {"a macro turns the page",
       [&] {
         const VARIANT pages = com::get(*part("ActiveDocument").object(), "Pages");
         com::call(*com::get(*pages.object(), "Item", {1}).object(), "Activate");
       }},
  };
  lines.given = 0;
  for (const auto& [what, end] : ends) {
    hand.click(at(0, 0));
    end();
    EXPECT_EQ(std::exchange(lines.given, 0), 1) << what;
    const std::size_t before = count();
    hand.click(at(30, 0));
    EXPECT_EQ(count(), before) << what;
    hand.key(VK_ESCAPE);
    lines.given = 0;
  }

  // Undo would otherwise never reach the steps.
  lines.isStubborn = true;
  hand.click(at(0, 0));
  ASSERT_TRUE(program.command(cmd::undo));
  const std::size_t steps = hand.steps();
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.steps(), steps - 1);
}

TEST_F(ComponentTools, AreGuestsThatMayFailOrGo) {
  User user(program.frame());
  ASSERT_TRUE(program.command(draw));
  hand.click(at(0, 0));
  const std::size_t steps = hand.steps();
  lines.afterClick = [&] {
    com::call(*part("ActiveLayer").object(), "CreateRectangle", {0., 9., 9., 0.});
    throw com::Error(E_FAIL, "Out of ink.");
  };
  user.answers("Out of ink.", IDOK);
  hand.click(at(20, 0));
  program.settle();
  // What it has done until then is one step.
  EXPECT_EQ(count(), 2u);
  EXPECT_EQ(hand.steps(), steps + 1);

  lines.afterClick = [&] { com::call(*part("ActiveDocument").object(), "Close"); };
  user.answers("could not do this", IDOK);
  hand.click(at(40, 0));
  program.settle();
  EXPECT_EQ(program.app().documents().size(), 1u);

  // It goes while its tool is in use.
  lines.afterClick = {};
  EXPECT_EQ(lines.alive, 1);
  GetAppComponentManager()->RemoveComponent(lines);
  EXPECT_EQ(lines.alive, 0);
  const std::size_t before = count();
  hand.click(at(50, 0));
  hand.drag(at(0, 0), at(60, 0));
  hand.key('A');
  EXPECT_EQ(count(), before);
  EXPECT_FALSE(program.command(draw));
}

TEST_F(ComponentTools, LeaveNothingBehindButSteps) {
  User user(program.frame());
  lines.deed = [&] {
    com::put(application(), "Optimization", true);
    com::call(*part("ActiveDocument").object(), "StartTransactionGroup", {"Never ended"});
    com::call(*part("ActiveLayer").object(), "CreateRectangle", {0., 9., 9., 0.});
    StatusSetProgress(50, "Never ended");
    throw com::Error(E_INVALIDARG, "It is too late.");
  };
  user.answers("It is too late.", IDOK);
  ASSERT_TRUE(program.command(work));
  program.settle();
  EXPECT_FALSE(StatusIsProgressShown());
  EXPECT_FALSE(part("Optimization").toBool());
  EXPECT_EQ(program.document().GetTransactionMgr()->GetOpenGroups(), 0);
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(count(), 0u);
}

TEST_F(ComponentTools, DontAnswerThemselvesForEver) {
  const auto services = ComPtr<IDispatch>(&application()).as<IProgramServices>();
  struct Ear : Implements<IProgramListener> {
    void OnEvent(std::string_view) override {
      ++heard;
      com::call(*part("ActiveDocument").object(), "ClearSelection");
    }
    int heard = 0;
  };
  const auto ear = makeCom<Ear>();
  ComPtr<IUnknown> hearing;
  ASSERT_EQ(services->Listen("SelectionChange", ear.get(), &hearing), S_OK);
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(0, 0), at(20, 20));
  program.settle();
  EXPECT_EQ(ear->heard, 1);
  EXPECT_TRUE(program.document().selection().isEmpty());
  hearing.reset();

  // Each fill gets a thicker outline, as part of the same step.
  const VARIANT shapes = com::get(*part("ActiveLayer").object(), "Shapes");
  const VARIANT shape = com::get(*shapes.object(), "Item", {1});
  const auto width = [&] {
    return com::get(*com::get(*shape.object(), "Outline").object(), "Width").toDouble();
  };
  const double before = width();
  lines.answer = [&] {
    com::put(*com::get(*shape.object(), "Outline").object(), "Width", width() + 1);
  };
  const std::size_t steps = hand.steps();
  const VARIANT red = com::call(application(), "CreateRGBColor", {200, 10, 20});
  com::call(*com::get(*shape.object(), "Fill").object(), "ApplyUniformFill", {red});
  program.settle();
  EXPECT_EQ(lines.changes, 1);
  EXPECT_NEAR(width(), before + 1, 1e-3);
  EXPECT_EQ(hand.steps(), steps + 1);
  lines.answer = {};
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_NEAR(width(), before, 1e-3);
}

TEST_F(ComponentTools, KnowWhichDrawingsAreOpen) {
  const VARIANT drawing = com::call(application(), "CreateDocument");
  const std::string title = com::get(*drawing.object(), "Title").toText();
  com::call(*drawing.object(), "Close");
  EXPECT_EQ(lines.drawings, '+' + title + '-' + title);
}
