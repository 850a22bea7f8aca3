// Libraries that add commands to the program.
#include <fstream>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "com/Error.h"
#include "com/SafeArray.h"
#include "com/plugins/IDcaAppServices.h"
#include "com/plugins/INubixCmn_Object.h"
#include "com/plugins/IProgramServices.h"
#include "document/operations/Pages.h"
#include "framework/Commands.h"
#include "framework/OfferedCommands.h"
#include "harness/User.h"
#include "module/app/ComponentObjects.h"
#include "module/app/IDrawComponentManager.h"
#include "module/components/CComponentManager.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/PropertyPages.h"
#include "module/macros/Automation.h"
#include "module/selection/ObjectDescription.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/WNumbox.h"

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
  bool UpdateCommandUI(unsigned command, ComponentCommandState&) override {
    return command == ofMarks + 1;
  }
  HRESULT ExecuteCommand(unsigned command) override {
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

  // The object that leads the selection leads it afterwards: it is the target of what comes next.
  com::call(*layer.object(), "CreateRectangle", {20., 9., 29., 0.});
  com::call(*shape.object(), "AddToSelection");
  const auto order = program.document().selection().ids();
  ASSERT_EQ(order.size(), 2u);
  EXPECT_EQ(services->KeepSelection(holder, &kept), S_OK);
  com::call(*drawing.object(), "ClearSelection");
  kept.reset();
  EXPECT_EQ(program.document().selection().ids(), order);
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
  const auto names = macros::automation().classesOfComponents();
  EXPECT_TRUE(std::ranges::any_of(names, [](auto* each) { return each->name() == "Threads"; }));
  // It offers nothing for drawings, and no commands for what lies in them.
  const VARIANT drawing = com::get(application, "ActiveDocument");
  const VARIANT ofDrawing = com::get(*drawing.object(), "Components");
  EXPECT_EQ(com::get(*ofDrawing.object(), "Count").toInteger(), 0);
  EXPECT_THROW(com::get(*drawing.object(), "ComponentObject"), com::Error);
  const VARIANT layer = com::get(application, "ActiveLayer");
  const VARIANT shape = com::call(*layer.object(), "CreateRectangle", {0., 9., 9., 0.});
  for (const VARIANT& each : {layer, shape})
    EXPECT_THROW(com::call(*each.object(), "CustomCommand", {"Threads", "Draw"}), com::Error);
}

TEST_F(Components, BringToolsWithTheirBarsPagesAndShapes) {
  fs::copy(samples / "gear.so", folder);
  list("Gear", folder / "gear.so");
  RunningProgram program({}, home->path());
  Hand hand(program);
  IDispatch& application = *macros::automation().application();
  const auto teethOfSelected = [&] {
    const VARIANT shape = com::get(application, "ActiveShape");
    const VARIANT curve = com::get(*shape.object(), "Curve");
    const VARIANT nodes = com::get(*curve.object(), "Nodes");
    return com::get(*nodes.object(), "Count").toInteger() / 4;
  };

  ASSERT_TRUE(program.command(ofMarks));
  EXPECT_EQ(SMGetActiveStateMachine()->GetBaseState()->GetCommandID(), ofMarks);
  const framework::PropertyBar bar = choosePropertyBar();
  EXPECT_EQ(bar.kind.text, "Gear");
  EXPECT_TRUE(framework::findOfferedBar(bar.name));
  hand.drag(at(0, 0), at(40, 40));
  ASSERT_EQ(hand.objects().size(), 1u);
  EXPECT_EQ(teethOfSelected(), 24);
  EXPECT_NEAR(hand.boxOf(0).left, 0, hand.pixel());

  // Its field shows what is selected, and changes that where it lies.
  const auto fields = program.frame().fieldsOf(ofMarks + 1);
  ASSERT_EQ(fields.size(), 1u);
  const auto& teeth = std::get<framework::NumberField>(fields.front());
  const Rect before = hand.boxOf(0);
  teeth.change(32);
  EXPECT_EQ(teeth.value(), 32);
  EXPECT_EQ(teethOfSelected(), 32);
  EXPECT_NEAR(hand.boxOf(0).right, before.right, 2 * hand.pixel());

  // A gear that was turned stays so.
  const VARIANT turned = com::get(application, "ActiveShape");
  com::call(*turned.object(), "Rotate", {90.});
  teeth.change(32);
  EXPECT_NEAR(hand.boxOf(0).width(), before.width(), 2 * hand.pixel());
  EXPECT_NEAR(hand.boxOf(0).height(), before.height(), 2 * hand.pixel());

  // So do the properties, for several at once, and for nothing but gears.
  const auto hasOwnProperties = [] {
    return std::ranges::any_of(GetPropertyPages(), [](const PropertyPage* each) {
      return each->title == "Gear" && each->rows.front().command == ofMarks + 1;
    });
  };
  hand.drag(at(50, 0), at(90, 40));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  EXPECT_TRUE(hasOwnProperties());
  teeth.change(20);
  EXPECT_EQ(teeth.value(), 20);
  const VARIANT gears = com::get(application, "ActiveSelectionRange");
  const VARIANT first = com::get(*gears.object(), "Item", {1});
  const VARIANT second = com::get(*gears.object(), "Item", {2});
  EXPECT_EQ(com::get(*first.object(), "Type").toInteger(), 21);
  const VARIANT welded = com::call(*first.object(), "Weld", {second});
  EXPECT_NE(com::get(*welded.object(), "Type").toInteger(), 21);
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  EXPECT_FALSE(hasOwnProperties());
  for (int i = 0; i < 3; ++i) ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  EXPECT_EQ(teethOfSelected(), 32);

  User user(program.frame());
  user.inDialog([](CDialog& options) {
    auto& sheet = dynamic_cast<CPropertySheet&>(options);
    EXPECT_EQ(sheet.GetActivePage()->GetDlgItem<WNumbox>(100)->GetValue(), 20);
    sheet.GetActivePage()->GetDlgItem<WNumbox>(100)->SetValue(12);
    options.SendMessage(WM_COMMAND, IDOK);
  });
  EXPECT_TRUE(ShowOptionsSheet(optionsOf::firstOfComponents));
  ASSERT_TRUE(program.command(ofMarks));
  hand.drag(at(50, 50), at(70, 70));
  EXPECT_EQ(teethOfSelected(), 12);

  const VARIANT layer = com::get(application, "ActiveLayer");
  const VARIANT shape = com::call(*layer.object(), "CreateCustomShape", {"Gear", 20});
  EXPECT_EQ(com::get(*shape.object(), "Type").toInteger(), 21);
  com::call(*shape.object(), "SetCustomShapeProperties", {40});
  EXPECT_EQ(teethOfSelected(), 40);
  EXPECT_THROW(com::call(*shape.object(), "SetCustomShapeProperties", {5000}), com::Error);
  EXPECT_THROW(com::call(*layer.object(), "CreateCustomShape", {"gear", 20}), com::Error);
  const VARIANT plain = com::call(*layer.object(), "CreateRectangle", {0., 9., 9., 0.});
  EXPECT_THROW(com::call(*plain.object(), "SetCustomShapeProperties", {20}), com::Error);
}

TEST_F(Components, KeepTheirNumbersAndWhatIsSetForThem) {
  const auto commandCalled = [](std::string_view caption) {
    UINT id = ofMarks;
    const auto isIt = [&] {
      const framework::Command* const command = framework::Commands::all().find(id);
      return command && command->caption == caption;
    };
    while (id <= cmd::lastComponentCommand && !isIt()) ++id;
    return id;
  };
  // Under another name a library begins anew, as in another process.
  const auto install = [&](const std::string& name, const std::string& file) {
    fs::copy(samples / (name + ".so"), folder / file);
    list(name, folder / file);
  };
  install("gear", "gear.so");
  install("balloons", "balloons.so");
  const auto teeth = [](RunningProgram& program) {
    return std::get<framework::NumberField>(program.frame().fieldsOf(ofMarks + 1).front());
  };
  UINT balloons = 0;
  std::string workspace;
  {
    RunningProgram program({}, home->path());
    balloons = commandCalled("Balloons");
    EXPECT_EQ(balloons, ofMarks + 2);
    framework::Workspace own = program.frame().workspace();
    own.keys = {{balloons, "Ctrl+Alt+B"}};
    workspace = own.write();
    teeth(program).change(12);
    program.quit();
  }
  {
    Settings all(settings);
    all.removeKey("MasterComponentList/gear");
    ASSERT_TRUE(all.save());
    // Keys and buttons still mean what the user gave them to.
    RunningProgram program({}, home->path());
    EXPECT_EQ(commandCalled("Balloons"), balloons);
    program.quit();
  }
  install("gear", "again.so");
  RunningProgram program({}, home->path());
  EXPECT_EQ(commandCalled("Gear"), ofMarks);
  EXPECT_EQ(teeth(program).value(), 12);

  // Other machines have other components, and so other numbers.
  constexpr auto numbers = "Components/Commands";
  Settings all(settings);
  for (const std::string& name : all.names(numbers)) {
    if (all.text(numbers, name)->starts_with(std::to_string(balloons)))
      all.set(numbers, name, std::to_string(cmd::lastComponentCommand - 5) + " 5");
  }
  ASSERT_TRUE(all.save());
  EXPECT_EQ(framework::Workspace::read(workspace)->keys.begin()->first,
            cmd::lastComponentCommand - 5);
}

TEST_F(Components, MayBeGoneWhenTheirShapesAreNot) {
  RunningProgram program({}, home->path());
  IDispatch& application = *macros::automation().application();
  const VARIANT layer = com::get(application, "ActiveLayer");
  const VARIANT shape = com::call(*layer.object(), "CreateRectangle", {0., 9., 9., 0.});
  const WNodeHandle node = program.document().TreeMgr()->selectedNodes().front();
  ASSERT_TRUE(ofComponents::keepMaker(node, ofComponents::Kind::shape, "Spring"));
  EXPECT_EQ(GetSelectionDescriptionText(program.document()), "Spring");
  EXPECT_EQ(choosePropertyBar().kind.text, "Spring");
  EXPECT_TRUE(com::get(*shape.object(), "DisplayCurve").object());
  EXPECT_THROW(com::call(*shape.object(), "SetCustomShapeProperties", {20}), com::Error);
  for (const UINT command : {cmd::duplicate, cmd::convertToCurves, cmd::undo, cmd::undo})
    EXPECT_TRUE(program.command(command));
}

TEST_F(Components, BringToolsThatAnswerClicksAndKeys) {
  fs::copy(samples / "balloons.so", folder);
  list("Balloons", folder / "balloons.so");
  RunningProgram program({}, home->path());
  Hand hand(program);
  hand.snapToMillimetres();
  ASSERT_TRUE(program.command(ofMarks));
  hand.move(at(20, 20));
  EXPECT_EQ(hand.readout(), "Part 1");
  EXPECT_TRUE(hand.seesInk(at(24, 20)));
  hand.click(at(20, 20));
  ASSERT_EQ(hand.objects().size(), 2u);  // the number, too
  EXPECT_NEAR(hand.boxOf(0).width(), 8 * unitsPerMillimetre, hand.pixel());
  EXPECT_EQ(hand.readout(), "Part 2");
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.objects().size(), 0u);
  test_input::type(program.view(), "123");
  EXPECT_EQ(hand.readout(), "Part 123");
  hand.key(VK_BACK);
  EXPECT_EQ(hand.readout(), "Part 12");

  User user(program.frame());
  user.inDialog([](CDialog& options) {
    CPropertyPage& page = *dynamic_cast<CPropertySheet&>(options).GetActivePage();
    page.GetDlgItem(100)->SetFocus();
    test_input::key(options, 'A', {.control = true});
    test_input::type(options, "20");
    test_input::key(options, VK_TAB);
    EXPECT_TRUE(options.GetDlgItem(ID_APPLY_NOW)->IsWindowEnabled());
    page.GetDlgItem<CComboBox>(301)->SetCurSel(1);
    EXPECT_FALSE(page.GetDlgItem<WNumbox>(101)->IsWindowVisible());
    options.SendMessage(WM_COMMAND, IDOK);
  });
  EXPECT_TRUE(ShowOptionsSheet(optionsOf::firstOfComponents));
  hand.click(at(50, 50));
  ASSERT_EQ(hand.objects().size(), 2u);  // the number, too
  EXPECT_NEAR(hand.boxOf(0).width(), 20 * unitsPerMillimetre, hand.pixel());
}

TEST_F(Components, BringEffectsAndDistortions) {
  fs::copy(samples / "labelframe.so", folder);
  list("Frame", folder / "labelframe.so");
  RunningProgram program({}, home->path());
  IDispatch& application = *macros::automation().application();
  const VARIANT layer = com::get(application, "ActiveLayer");
  com::put(*com::get(application, "ActiveDocument").object(), "Unit", 3);  // millimetres
  const VARIANT shape = com::call(*layer.object(), "CreateRectangle2", {0., 0., 20., 10.});
  const auto apply = [&] {
    return com::call(*shape.object(), "CreateCustomEffect", {"Label frame", 5});
  };

  // Of the only object on the layer.
  const auto width = [&] {
    const VARIANT shapes = com::get(*layer.object(), "Shapes");
    EXPECT_EQ(com::get(*shapes.object(), "Count").toInteger(), 1);
    const VARIANT first = com::get(*shapes.object(), "Item", {1});
    return com::get(*first.object(), "SizeWidth").toDouble();
  };

  const VARIANT effect = apply();
  EXPECT_EQ(com::get(*effect.object(), "Type").toInteger(), 10);
  EXPECT_NEAR(width(), 30, 1e-3);
  const auto services = ComPtr<IDispatch>(&application).as<IDcaAppServices>();
  const VARIANT drawing = com::get(application, "ActiveDocument");
  const VARIANT group = com::get(*com::get(*layer.object(), "Shapes").object(), "Item", {1});
  IDcaAppServices::Node shown = 0;
  ComPtr<IDispatch> same;
  EXPECT_EQ(services->GetNode(group.object(), &shown, nullptr), S_OK);
  EXPECT_EQ(services->GetEffect(drawing.object(), shown, 7, &same), E_POINTER);
  ASSERT_EQ(services->GetEffect(drawing.object(), shown, 10, &same), S_OK);
  com::call(*same, "SetCustomEffectProperties", {10});
  EXPECT_NEAR(width(), 40, 1e-3);
  com::call(*effect.object(), "Clear");
  EXPECT_NEAR(width(), 20, 1e-3);

  const VARIANT parts = com::call(*apply().object(), "Separate");
  EXPECT_EQ(com::get(*parts.object(), "Count").toInteger(), 2);
  // All of a call is one step.
  ASSERT_TRUE(program.command(cmd::undo));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_NEAR(width(), 20, 1e-3);

  const VARIANT bent = com::call(*shape.object(), "CreateCustomDistortion", {"Half turn"});
  EXPECT_EQ(com::get(*bent.object(), "Type").toInteger(), 7);
  EXPECT_THROW(com::call(*shape.object(), "CreateCustomEffect", {"Half turn"}), com::Error);
}

TEST_F(Components, ShowPanels) {
  fs::copy(samples / "selectionlist.so", folder);
  list("List", folder / "selectionlist.so");
  RunningProgram program({}, home->path());
  Hand hand(program);
  IDispatch& application = *macros::automation().application();
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(10, 10), at(50, 30));
  ASSERT_TRUE(program.command(ofMarks));
  program.settle();
  const GUID* const panel = program.frame().dockerOfCommand(ofMarks);
  ASSERT_TRUE(panel);
  CWnd* const window = program.frame().dockerWindow(*panel);
  ASSERT_TRUE(window);
  const CRowsCtrl& rows = *window->GetDlgItem<CRowsCtrl>(100);
  EXPECT_EQ(rows.GetRowsInSight().all, 1);
  com::call(*com::get(application, "ActiveDocument").object(), "ClearSelection");
  program.settle();
  EXPECT_EQ(rows.GetRowsInSight().all, 0);
}

TEST_F(Components, AskAndHearTheProgram) {
  RunningProgram program({}, home->path());
  Hand hand(program);
  IDispatch& application = *macros::automation().application();
  const auto services = ComPtr<IDispatch>(&application).as<IProgramServices>();
  ASSERT_TRUE(services);
  const VARIANT drawing = com::get(application, "ActiveDocument");

  struct Ear : Implements<IProgramListener> {
    void OnEvent(std::string_view event) override { heard += std::string(event) + ' '; }
    std::string heard;
  };
  const auto ear = makeCom<Ear>();
  ComPtr<IUnknown> hearing;
  EXPECT_EQ(services->Listen("SelectionChange", ear.get(), &hearing), S_OK);
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(10, 10), at(50, 30));
  EXPECT_EQ(ear->heard, "SelectionChange ");
  hearing.reset();
  com::call(*com::get(application, "ActiveDocument").object(), "ClearSelection");
  program.settle();
  EXPECT_EQ(ear->heard, "SelectionChange ");

  ASSERT_TRUE(program.command(cmd::selectAllObjects));
  VARIANT answer;
  EXPECT_EQ(services->AskSelection(drawing.object(), "IsRectangleSelected", &answer), S_OK);
  EXPECT_TRUE(answer.toBool());
  EXPECT_EQ(services->AskSelection(drawing.object(), "GetFirstSelected", &answer), S_OK);
  EXPECT_EQ(com::get(*answer.object(), "Type").toInteger(), 1);
  EXPECT_EQ(services->AskSelection(drawing.object(), "IsBlue", &answer), E_INVALIDARG);
  for (std::size_t i = 0; const char* const question = services->GetQuestion(i); ++i)
    EXPECT_NE(services->AskSelection(drawing.object(), question, &answer), E_INVALIDARG)
        << question;

  EXPECT_EQ(services->GetProperty("ToolboxEnable", &answer), S_OK);
  EXPECT_EQ(answer.toInteger(), 1);
  EXPECT_EQ(services->SetProperty("ToolboxEnable", 1), E_ACCESSDENIED);
  EXPECT_EQ(services->GetProperty("Weather", &answer), E_INVALIDARG);

  // Values by identities that the family of the program shares: the pages in sight, and the author.
  const auto shared = ComPtr<IDispatch>(drawing.object()).as<INubixCmn_Object>();
  const auto valueOf = [&](const GUID& id) {
    INubixCmn_Object::Cursor* cursor = nullptr;
    EXPECT_EQ(shared->FindFirst(id, &cursor), S_OK);
    EXPECT_EQ(shared->GetValue(cursor, &answer), S_OK);
    shared->ReleaseCursor(cursor);
    return answer;
  };
  constexpr GUID inSight = "{A2524F6B-50C1-11D3-8EA3-0090271BECDD}"_guid;
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(program.command(cmd::insertPageAfter));
  EXPECT_EQ(valueOf(inSight).array().size(), 1u);
  ASSERT_TRUE(LogPageFacingOn(program.document(), false));
  EXPECT_EQ(valueOf(inSight).array().size(), 2u);
  EXPECT_NE(valueOf("{A2524F68-50C1-11D3-8EA3-0090271BECDD}"_guid).toText(), "");
}
