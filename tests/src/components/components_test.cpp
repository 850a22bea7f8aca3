// Libraries that add commands to the program.
#include <fstream>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "com/Error.h"
#include "framework/Commands.h"
#include "harness/User.h"
#include "module/app/IDcaAppServices.h"
#include "module/app/IDrawComponentManager.h"
#include "module/components/CComponentManager.h"
#include "module/frame/CMainFrame.h"
#include "module/macros/Automation.h"
#include "names/commands.h"
#include "src/states/Hand.h"

namespace fs = std::filesystem;

namespace {

constexpr auto ofMarks = cmd::firstComponentCommand;

/// As the build has made them.
const fs::path samples = fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "plugins";

struct Components : testing::Test {
  /// The program has to be started once, so that its folders are those of the test.
  Components() {
    RunningProgram program({}, home->path());
    settings = program.app().settingsFile();
    folder = folders::userData() / "Plugins";
    fs::create_directories(folder);
  }

  void list(const std::string& name, const fs::path& library, const std::string& hosts = "3",
            const std::string& list = "MasterComponentList/") {
    Settings all(settings);
    all.set(list + name, "HostID", hosts);
    all.set(list + name, "InprocServer32", library.string());
    ASSERT_TRUE(all.save());
  }

  const Outcome<TemporaryFile> home = TemporaryFile::createFolder();
  fs::path settings, folder;
};

/// One of the program's own, as a library would bring it.
struct Walker : INubixCmn_Component {
  explicit Walker(const char* name) : name(name) {}
  const char* GetComponentName() const override { return name; }
  HRESULT Initialize(IDispatch&) override { return S_OK; }
  bool UpdateCommandUI(UINT command, CCmdUI&) override { return command == ofMarks + 1; }
  HRESULT ExecuteCommand(UINT command) override {
    if (command != ofMarks + 1) return S_FALSE;
    ++asked;
    // A dialog that it opens routes commands too.
    GetAppComponentManager()->RouteCommand(1, CN_COMMAND, nullptr, false);
    return last ? S_OK : S_FALSE;
  }

  const char* name;
  bool last = false;
  int asked = 0;
};

}  // namespace

TEST_F(Components, AddCommandsThatWorkAsAllOthers) {
  fs::copy(samples / "centremarks.so", folder);
  list("Marks", folder / "centremarks.so");
  {
    RunningProgram program({}, home->path());
    User user(program.frame());
    const framework::Command* const command = framework::Commands::all().find(ofMarks);
    ASSERT_TRUE(command);
    EXPECT_EQ(command->caption, "Centre marks");
    EXPECT_FALSE(program.command(ofMarks));  // nothing is selected
    ASSERT_TRUE(program.command(cmd::rectangleTool));
    Hand hand(program);
    hand.drag(at(10, 10), at(50, 30));
    ASSERT_TRUE(program.command(ofMarks));
    ASSERT_EQ(hand.objects().size(), 3u);
    EXPECT_NEAR(hand.boxOf(1).left, at(28.5, 0).x, hand.pixel());
    ASSERT_TRUE(program.command(cmd::undo));
    EXPECT_EQ(hand.objects().size(), 1u);

    // What it shows on bars rules what it draws.
    const auto fields = program.frame().fieldsOf(ofMarks + 1);
    ASSERT_EQ(fields.size(), 1u);
    const auto& size = std::get<framework::NumberField>(fields.front());
    EXPECT_EQ(size.value(), 3);
    size.change(10);
    ASSERT_TRUE(program.command(ofMarks));
    EXPECT_NEAR(hand.boxOf(1).left, at(25, 0).x, hand.pixel());
    user.answers("Save the changes", IDNO);
    program.quit();
  }
  EXPECT_FALSE(framework::Commands::all().find(ofMarks));
}

TEST_F(Components, LeaveTheProgramAloneWhenTheyAreOfNoUse) {
  fs::copy(samples / "centremarks.so", home->path() / "elsewhere.so");
  fs::copy(samples / "centremarks.so", folder / "foreign.so");
  std::ofstream(folder / "text.so") << "no library";
  fs::copy(samples / "frame.npg", folder / "macros.so");
  list("Elsewhere", home->path() / "elsewhere.so");
  list("Bare name", "centremarks.so");
  list("For another program", folder / "foreign.so", "1");
  list("No library", folder / "text.so");
  list("No component", folder / "macros.so");
  // The user is told why nothing came of them.
  RunningProgram program({}, home->path(), VK_RETURN);
  EXPECT_TRUE(GetAppComponentManager()->GetComponents().empty());
  EXPECT_FALSE(program.command(ofMarks));
}

TEST_F(Components, AreAskedInTheirOrderHoweverTheyWalk) {
  RunningProgram program({}, home->path());
  Walker first("First"), second("Second");
  second.last = true;
  IDrawComponentManager& manager = *GetAppComponentManager();
  for (Walker* each : {&first, &second, &second}) manager.AddComponent(*each);
  EXPECT_EQ(manager.GetComponents().size(), 2u);
  EXPECT_TRUE(program.command(ofMarks + 1));
  EXPECT_EQ(first.asked, 1);
  EXPECT_EQ(second.asked, 1);
  EXPECT_FALSE(program.command(ofMarks + 2));
  EXPECT_EQ(manager.FindComponent("SECOND"), &second);
  manager.RemoveComponent(first);
  manager.RemoveComponent(second);
}

TEST_F(Components, SpeakOfObjectsByTheirNumbersAndOfLengthsAsDrawingsDo) {
  RunningProgram program({}, home->path());
  IDispatch& application = *macros::automation().application();
  const auto services = ComPtr<IDispatch>(&application).as<IDcaAppServices>();
  ASSERT_TRUE(services);
  const VARIANT drawing = com::get(application, "ActiveDocument");
  const VARIANT layer = com::get(application, "ActiveLayer");
  com::put(*drawing.object(), "Unit", 3);  // millimetres
  const VARIANT shape = com::call(*layer.object(), "CreateRectangle", {0., 9., 9., 0.});
  IDispatch* const holder = drawing.object();

  IDcaAppServices::Node node = 0;
  ComPtr<IDispatch> found;
  EXPECT_EQ(services->GetNode(shape.object(), &node, &found), S_OK);
  EXPECT_EQ(found.get(), holder);
  EXPECT_EQ(services->GetShape(holder, node, &found), S_OK);
  EXPECT_EQ(found.get(), shape.object());
  EXPECT_EQ(services->GetPage(holder, node, &found), E_POINTER);
  EXPECT_EQ(services->GetShape(layer.object(), node, &found), E_POINTER);
  EXPECT_EQ(services->GetShape(holder, -5, &found), E_POINTER);

  std::int32_t length = 0;
  EXPECT_EQ(services->LengthToInternal(holder, 2.5, &length), S_OK);
  EXPECT_EQ(length, 25'000);
  double x = 0, y = 0;
  std::int32_t insideX = 0, insideY = 0;
  EXPECT_EQ(services->PointToInternal(holder, 7, -8, &insideX, &insideY), S_OK);
  EXPECT_EQ(services->PointFromInternal(holder, insideX, insideY, &x, &y), S_OK);
  EXPECT_EQ(std::pair(x, y), std::pair(7., -8.));

  const VARIANT red = com::call(application, "CreateRGBColor", {200, 10, 20});
  IDcaAppServices::Colour colour;
  EXPECT_EQ(services->GetColour(red.object(), &colour), S_OK);
  EXPECT_EQ(services->CreateColour(colour, &found), S_OK);
  EXPECT_EQ(com::get(*found, "RGBRed").toInteger(), 200);

  ComPtr<IUnknown> kept;
  EXPECT_EQ(services->KeepSelection(holder, &kept), S_OK);
  com::call(*drawing.object(), "ClearSelection");
  kept.reset();
  const VARIANT selected = com::get(application, "ActiveSelectionRange");
  EXPECT_EQ(com::get(*selected.object(), "Count").toInteger(), 1);
}

TEST_F(Components, GiveMacrosWhatTheProgramHasNot) {
  fs::copy(samples / "threads.so", folder);
  list("Threads", folder / "threads.so", "2", "CoreComponentList/");
  RunningProgram program({}, home->path());
  IDispatch& application = *macros::automation().application();
  const VARIANT all = com::get(application, "Components");
  EXPECT_EQ(com::get(*all.object(), "Count").toInteger(), 1);
  const VARIANT threads = com::get(*all.object(), "Item", {"Threads"});
  EXPECT_EQ(com::call(*threads.object(), "Pitch", {"M8"}).toDouble(), 1.25);
  EXPECT_THROW(com::call(*threads.object(), "Pitch", {"M7"}), com::Error);
  EXPECT_THROW(com::get(*all.object(), "Item", {"threads"}), com::Error);
  // It offers nothing for drawings, and no commands for what lies in them.
  const VARIANT drawing = com::get(application, "ActiveDocument");
  const VARIANT ofDrawing = com::get(*drawing.object(), "Components");
  EXPECT_EQ(com::get(*ofDrawing.object(), "Count").toInteger(), 0);
  const VARIANT layer = com::get(application, "ActiveLayer");
  const VARIANT shape = com::call(*layer.object(), "CreateRectangle", {0., 9., 9., 0.});
  for (const VARIANT& each : {layer, shape})
    EXPECT_THROW(com::call(*each.object(), "CustomCommand", {"Threads", "Draw"}), com::Error);
}
