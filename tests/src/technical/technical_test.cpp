// The panels and the projections of a technical drawing.

#include <gmock/gmock.h>

#include <QLocale>

#include "document/MeasuringGround.h"
#include "document/Pick.h"
#include "document/ShownAxes.h"
#include "harness/OpenDrawing.h"
#include "module/frame/DockerEvents.h"
#include "module/technical/MeasureFields.h"
#include "module/technical/PagePick.h"
#include "module/technical/W3DImport.h"
#include "names/commands.h"
#include "names/dialogs/ExactTransformation.h"
#include "names/dialogs/ProjectedAxes.h"
#include "names/dialogs/Shaping.h"
#include "src/technical/TechnicalDrawing.h"
#include "tools/base/StateMachine.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace {

constexpr GUID transformations = "259815bc-41a3-4e1f-9b0c-772a958243dd"_guid;

}  // namespace

// The pages share one panel. Asking for another page keeps it open, and asking for the one already
// shown closes it. That is why the last page of the loop is the one asked for again.
TEST_F(Technical, PanelsOpenOnTheirPageAndCloseAgain) {
  for (const UINT page : {cmd::rotateByValue, cmd::skewByValue, cmd::moveByValue}) {
    ASSERT_TRUE(program.command(page));
    program.settle();
    EXPECT_TRUE(program.frame().isDockerVisible(transformations));
  }
  ASSERT_TRUE(program.command(cmd::moveByValue));
  EXPECT_FALSE(program.frame().isDockerVisible(transformations));

  constexpr GUID shaping = "5877bc8a-036f-45b4-978c-a9ded779052c"_guid;
  ASSERT_TRUE(program.command(cmd::shaping));
  EXPECT_TRUE(program.frame().isDockerVisible(shaping));
}

// Applying a weld leaves the tool in a state in which it waits for a click. If the operation is
// changed meanwhile, that state has to end, or the next click would still weld.
TEST_F(Technical, AClickNeverDoesWhatTheShapingPanelNoLongerShows) {
  constexpr GUID shaping = "5877bc8a-036f-45b4-978c-a9ded779052c"_guid;
  constexpr int waiting = 114;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {20 * mm, 20 * mm});
  hand.drag({10 * mm, 10 * mm}, {30 * mm, 30 * mm});
  ASSERT_TRUE(program.command(cmd::weld));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(shaping));
  panel.SendMessage(WM_COMMAND, {dialogs::Shaping::apply, BN_CLICKED});
  ASSERT_EQ(SMGetCurrentStateID(SMGetActiveStateMachine()), waiting);
  panel.GetDlgItem<CComboBox>(dialogs::Shaping::operation)->SetCurSel(2);
  // Selecting an entry by code sends no notification, so the panel is told here as if a user had
  // chosen it.
  panel.SendMessage(WM_COMMAND, {dialogs::Shaping::operation, CBN_SELENDOK});
  EXPECT_NE(SMGetCurrentStateID(SMGetActiveStateMachine()), waiting);
  // Nothing was clicked after the panel began to wait, so the rectangle drawn last is still the
  // only one selected.
  EXPECT_EQ(program.document().selection().size(), 1u);
}

TEST_F(Technical, EnterAppliesWhatAPageSaysAndLeadsBackToTheDrawing) {
  constexpr int copies = 157;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag({0, 0}, {20 * mm, 10 * mm});
  ASSERT_TRUE(program.command(cmd::moveByValue));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(transformations));
  CWnd& field = *panel.GetDlgItem(copies);
  field.SetFocus();
  test_input::type(field, "2");
  test_input::key(field, VK_RETURN);
  program.settle();
  // The rectangle and its two copies.
  EXPECT_EQ(hand.objects().size(), 3u);
  EXPECT_EQ(CWnd::GetFocus(), &program.view());

  // The copies were meant for this page.
  ASSERT_TRUE(program.command(cmd::rotateByValue));
  program.settle();
  // The field still belongs to the page for moving and holds the 2. If Enter were applied from
  // there, more copies would raise the count above 3.
  test_input::key(field, VK_RETURN);
  EXPECT_EQ(hand.objects().size(), 3u);
}

TEST_F(Technical, ScalesOfAProfileFromElsewhereOutliveATypedAngle) {
  constexpr int xAngle = 6;
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(
      *program.frame().dockerWindow("28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid));
  DrawingProfileParams profile;
  // Equal scales of 1 are set by hand, so a recalculation after the typed angle would show in
  // them.
  profile.xScale = profile.yScale = profile.zScale = 1;
  ASSERT_TRUE(technical::useProfile(program.document(), profile));
  program.settle();
  CWnd& field = *panel.GetDlgItem(xAngle);
  field.SetFocus();
  test_input::type(field, "40");
  test_input::key(field, VK_RETURN);
  const auto now = program.document().version().data().drawingProfile.GetProfileParams();
  // Shows that the angle did arrive. Without it the check of the scale would also pass if the
  // field had been ignored.
  EXPECT_NE(now, profile);
  EXPECT_EQ(now.xScale, 1);
}

TEST_F(Technical, TrueScalesGoOnAfterARefusedAngle) {
  namespace ui = dialogs::ProjectedAxes;
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(
      *program.frame().dockerWindow("28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid));
  // The answer is laid ready before the loop, because the question comes up while the first angle,
  // 90, is being handled.
  user.answers("no planes", IDOK);
  // The refused angle comes first. Only then does the accepted 20 show that the scales are still
  // calculated after a refusal.
  for (const int angle : {90, 20}) {
    panel.GetDlgItem<WNumbox>(ui::xAngle)->SetValue(angle);
    panel.SendMessage(WM_COMMAND, {ui::xAngle, NBN_CHANGE});
    program.settle();
  }
  const auto now = program.document().version().data().drawingProfile.GetProfileParams();
  EXPECT_EQ(now.xScale, ComputeTrueScales({20, 90, 30})->x);
  // Rules out that the scale merely stayed at that of the usual profile.
  EXPECT_NE(now.xScale, CDrawingProfile().xScale);
}

TEST_F(Technical, AxesTakenFromAPictureLieAlongItsEdgesInWhicheverOrderTheyAreShown) {
  namespace ui = dialogs::ProjectedAxes;
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(
      *program.frame().dockerWindow("28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid));
  program.document().GetDocPrefs()->SetSnapToGrid(false);
  // Its upright edges lean. With the usual axis to the left, the one to the right fits no cube.
  std::array edges{std::pair(ui::xShow, 170), std::pair(ui::yShow, 85), std::pair(ui::zShow, 65)};
  // next_permutation reports the end when it wraps round to the sorted order. Starting from there,
  // the loop goes through all six orders.
  std::ranges::sort(edges);
  do {
    // Each order begins with the usual axes again, so none profits from what the one before has
    // set.
    ASSERT_TRUE(technical::useProfile(program.document(), CDrawingProfile()));
    program.settle();
    for (const auto& [button, degrees] : edges) {
      panel.GetDlgItem<CButton>(button)->Click();
      program.settle();
      const double angle = degrees * std::numbers::pi / 180;
      hand.drag({}, at(90 * std::cos(angle), 90 * std::sin(angle)));
    }
    const auto now = program.document().version().data().drawingProfile;
    // A line has no direction, so an axis may come out turned by 180 degrees: -10 is as good as
    // 170. The remainder by 180 is 0 for both.
    EXPECT_NEAR(std::remainder(toDegrees(now.xAxis) - 170, 180), 0, 1);
    EXPECT_NEAR(std::remainder(toDegrees(now.yAxis) - 85, 180), 0, 1);
    EXPECT_NEAR(std::remainder(toDegrees(now.zAxis) - 65, 180), 0, 1);
    EXPECT_EQ(now.xScale, ComputeTrueScales(ShownAxes::of(now))->x);
  } while (std::ranges::next_permutation(edges).found);
}

// Places a model with a click and compares its box with the isometric factors: 0.70711 is 1/√2,
// 0.40825 is 1/√6 and 0.8165 is √(2/3). That gives a width of 70.71 mm and a height of 40.825 +
// 8.165 = 48.99 mm.
TEST_F(Technical, AModelComesInAlongTheAxesOfTheDrawing) {
  const std::string path = modelOfBlock();
  // Whoever has written something often begins another text with the click that ends it.
  ASSERT_TRUE(program.command(cmd::textTool));
  hand.click(at(-60, -60));
  // Drawn for the scale 1:2, it comes into a drawing of the scale 1:1.
  technical::ImportModels({.files = {path}, .profile = CDrawingProfile(), .scale = 2});
  hand.click({0, 0});
  ASSERT_EQ(program.document().TreeMgr()->NumSelected(), 1u);
  const Rect box = program.document().GetSelectionInfo().facts().box;
  EXPECT_NEAR(box.width(), 100 * 0.70711 * mm, 0.01 * mm);
  EXPECT_NEAR(box.height(), (100 * 0.40825 + 10 * 0.8165) * mm, 0.01 * mm);
  const document::Version& version = program.document().version();
  // The painted box is wider by one line width, as half of the line, 0.25 mm, lies outside at
  // either end.
  EXPECT_NEAR(version.paintedBox(*hand.objects().front()).width() - box.width(), 0.5 * mm,
              0.01 * mm)
      << "silhouettes are 0.5 mm wide";

  Progress progress;
  ASSERT_TRUE(replaceFile(path, "nothing"));
  const auto broken = technical::drawModel({.files = {path}}, progress);
  EXPECT_NE(broken.reason().find("block.dxf"), std::string::npos) << broken.reason();
  // Cancelled only after the broken file was read, since both calls share this progress and the
  // first one has to report a reason about the file.
  progress.cancel();
  EXPECT_FALSE(technical::drawModel({.files = {path}}, progress));
}

TEST_F(Technical, AModelWhoseDrawingWasClosedMeanwhileGetsOneWithTheSameScale) {
  const std::string path = modelOfBlock();
  program.document().OnCloseDocument();
  program.settle();
  technical::ImportModels({.files = {path}, .profile = CDrawingProfile(), .scale = 2});
  hand.click({0, 0});
  EXPECT_EQ(program.document().version().preferences().GetWorldScale(), 2);
  // Half the width that the same model has in a drawing of the scale 1:1, as one millimetre here
  // stands for two.
  EXPECT_NEAR(program.document().GetSelectionInfo().facts().box.width(), 50 * 0.70711 * mm,
              0.01 * mm);
}

// A pick borrows the mouse from the active tool and hands two points to its callback. While it
// runs, its control can be asked for; afterwards that is 0 and the rectangle tool draws again.
TEST_F(Technical, WhatIsShownInTheDrawingComesIntoTheFields) {
  using technical::PagePick;
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  RealPoint from, to;
  const auto take = [&](RealPoint a, RealPoint b) { from = a, to = b; };
  technical::startPagePick({.control = 213, .done = take});
  EXPECT_EQ(technical::runningPagePick(), 213);
  // Straight down, which is 270 degrees. The rectangle tool is active, but it must not draw
  // anything from this drag.
  hand.drag({0, 0}, {0, -50 * mm});
  EXPECT_EQ(technical::runningPagePick(), 0);
  EXPECT_NEAR(technical::directionOf(to - from), 270, 0.5);
  EXPECT_TRUE(hand.objects().empty());

  technical::startPagePick({.what = PagePick::What::place, .control = 423, .done = take});
  hand.key(VK_ESCAPE);
  // Escape has ended the pick already, so nothing is left to end.
  EXPECT_EQ(technical::endPagePick(), 0);

  hand.drag({0, 0}, {20 * mm, 20 * mm});
  technical::startPagePick(
      {.what = PagePick::What::scale, .control = 1, .isProportional = true, .done = take});
  // The square has its centre at (10, 10). The drag goes from 10 mm beside it to 20 mm beside it,
  // which makes the factor 2, and being proportional it holds for the height as well.
  hand.drag({20 * mm, 10 * mm}, {30 * mm, 10 * mm});
  EXPECT_NEAR(to.x, 2, 0.1);
  EXPECT_EQ(to.x, to.y);
}

TEST_F(Technical, AClickBetweenLinesOutlinesTheArea) {
  ASSERT_TRUE(program.command(cmd::freehandTool));
  // Two level and two upright lines, each running 10 mm past the crossings. They enclose 40 by 20
  // mm, and the ends that stick out must not add to the area.
  for (const auto& [from, to] :
       {std::pair(at(-30, 0), at(30, 0)), std::pair(at(-30, 20), at(30, 20)),
        std::pair(at(-20, -10), at(-20, 30)), std::pair(at(20, -10), at(20, 30))}) {
    hand.click(from);
    hand.click(to);
  }
  ASSERT_TRUE(program.command(cmd::pickTool));
  program.document().SelectAllObjects();
  ASSERT_TRUE(program.command(cmd::outlineClickedArea));
  hand.click(at(0, 10));
  // Four lines and the new area, which comes first in the list.
  ASSERT_EQ(hand.objects().size(), 5u);
  EXPECT_TRUE(program.document().selection().contains(hand.objects()[0]->id)) << "to be filled";
  const Rect area = hand.boxOf(0);
  EXPECT_NEAR(area.width(), 40 * mm, 2 * hand.pixel());
  EXPECT_NEAR(area.height(), 20 * mm, 2 * hand.pixel());
}

TEST_F(Technical, TheAreaOnAFilledBodyIsSeenWhenItGetsAColour) {
  lookWithoutGrid(at(-20, -60), at(80, 60));
  (void)block({}, 0, at(60, 40), 30);
  ASSERT_TRUE(program.command(cmd::outlineClickedArea));
  // In the middle of the height on the front wall of the block, which lies at a depth of 0.
  const Point front = inSpace(20, 0, 10);
  hand.click(front);
  // Seen before the colour is given, so that the ink found afterwards can come only from the area,
  // which therefore lies in front of the filled wall.
  EXPECT_FALSE(hand.seesInk(front));
  ASSERT_TRUE(LogLook(program.document(), fills::alike(fills::Fill(colour::Colour::black()))));
  EXPECT_TRUE(hand.seesInk(front));
}

TEST_F(Technical, TheWindowThatTurnsAModelEndsWithTheProgramAlsoWhenThatCrashes) {
  // A shell stands for the program, and is killed once the window's process has begun its work.
  const std::string script = program.home() / "crash.sh";
  // The inner shell starts the window, prints its process number, waits until that process has a
  // child and then kills itself with a signal that it cannot handle. The window's output is
  // redirected, or $( ) would wait for it to close the pipe. The outer shell then looks 500 times,
  // 0.02 s apart, so for about 10 s, and succeeds once the process is gone. Otherwise it ends the
  // window itself and fails.
  ASSERT_TRUE(replaceFile(script, R"(
    window=$(sh -c '"$0" -w 1 -f "$1" >/dev/null 2>&1 & echo $!
      until grep -q . /proc/$!/task/$!/children; do sleep 0.02; done
      kill -9 $$' "$1" "$2")
    for i in $(seq 500); do [ -e /proc/$window/exe ] || exit 0; sleep 0.02; done
    kill $window
    exit 1)"));
  // The program that shows the window is expected beside the executable of this test, wherever
  // that was started from.
  const auto here = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const std::string command =
      "sh '" + script + "' '" + (here / "import3d").string() + "' '" + modelOfBlock() + "'";
  EXPECT_EQ(std::system(command.c_str()), 0);
}

TEST_F(Technical, TypedAxesWaitUntilTheyAreApplied) {
  namespace ui = dialogs::ProjectedAxes;
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(
      *program.frame().dockerWindow("28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid));
  // Reads the version anew each time, as a change of the axes replaces what the drawing holds.
  const auto now = [&] { return program.document().version().data().drawingProfile.xAxis; };
  const Angle before = now();
  panel.GetDlgItem<CButton>(ui::atOnce)->Click();
  program.settle();
  auto& angle = *panel.GetDlgItem(ui::xAngle);
  angle.SetFocus();
  test_input::type(angle, "20");
  // Leaving the field hands the angle to the panel. With the switch for applying at once turned
  // off, the drawing has to keep its own.
  test_input::key(angle, VK_TAB);
  program.settle();
  EXPECT_EQ(now(), before);

  // Another profile is looked at, and then they are taken from the list again.
  auto& list = *panel.GetDlgItem<CComboBox>(ui::profile);
  const auto choose = [&](int place) {
    list.SetCurSel(place);
    panel.SendMessage(WM_COMMAND, {ui::profile, CBN_SELENDOK});
    program.settle();
  };
  choose(1);
  // The index just behind the known profiles, where the list holds the typed axes.
  choose(int(technical::knownProfiles().size()));
  panel.SendMessage(WM_COMMAND, ui::apply);
  program.settle();
  EXPECT_NE(now(), before);
  EXPECT_NEAR(ShownAxes::of(program.document().version().data().drawingProfile).x, 20, 1e-6);

  panel.GetDlgItem<CButton>(ui::xShow)->Click();
  program.settle();
  EXPECT_EQ(technical::runningPagePick(), ui::xShow);
  // Asking for the open panel again closes it, and the pick that one of its buttons began has to
  // end with it.
  ASSERT_TRUE(program.command(cmd::projectedAxes));
  program.settle();
  EXPECT_EQ(technical::runningPagePick(), 0) << "it belongs to the panel";
}

TEST_F(Technical, PlanesAreReadFromOutsideInEachProjection) {
  for (const technical::KnownProfile& known : technical::knownProfiles()) {
    const CDrawingProfile profile(known.profile);
    for (const EDrawingPlane each : slantingPlanes) {
      // A positive determinant alone would also allow a plane turned upside down, with both a and
      // e negative. So the two directions are checked as well.
      const Matrix plane = profile.matrixOf(each);
      const std::string where = known.profile.name + " " + std::to_string(int(each));
      EXPECT_GT(plane.determinant(), 0) << where << " not mirrored";
      EXPECT_GT(plane.a, 0) << where << " to the right";
      EXPECT_GT(plane.e, 0) << where << " upright";
    }
    // Towards the viewer, so that the faces between the other axes are seen.
    const RealPoint way = profile.wayToViewer();
    // The expected side is read from the name of the profile. A name with neither "left" nor
    // "below" asks for a way that is positive in neither direction.
    const bool isFromLeft = known.profile.name.find("left") != std::string::npos;
    const bool isFromBelow = known.profile.name.find("below") != std::string::npos;
    EXPECT_EQ(way.x > 0, isFromLeft) << known.profile.name;
    EXPECT_EQ(way.y > 0, isFromBelow) << known.profile.name;
  }
}

TEST_F(Technical, AnAngledConnectorRunsAlongTheAxesAlsoFromWallToWall) {
  lookWithoutGrid(at(-40, -60), at(140, 90));
  for (const bool isDrawnByFront : {false, true}) {
    (void)block(inSpace(0, 40, 0), 0, at(20, 15), 12);
    if (isDrawnByFront)
      (void)blockByFront({70, 0, 0}, at(20, 12), 15);
    else
      (void)block(inSpace(70, 0, 0), 0, at(20, 15), 12);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // From corner to corner, and where no line holds on to a wall.
    for (const auto& [from, to] : {std::pair(inSpace(20, 40, 0), inSpace(70, 0, 12)),
                                   std::pair(inSpace(10, 40, 6), inSpace(80, 0, 6))}) {
      ASSERT_TRUE(program.command(cmd::angledConnectorTool));
      hand.drag(from, to);
      const document::Node& line = *last();
      ASSERT_EQ(line.pathType, document::PathType::connector);
      for (std::size_t i = 1; i < line.path->points.size(); ++i) {
        const RealPoint piece = RealPoint(line.path->points[i]) - line.path->points[i - 1];
        const double degrees = std::atan2(piece.y, piece.x) * 180 / std::numbers::pi;
        // Allowed are 30, 90, 150 degrees and their opposites: 90 - 30 = 60 leaves no remainder by
        // 60, while a level piece at 0 leaves 30 and fails.
        EXPECT_NEAR(std::remainder(degrees - 30, 60), 0, 0.5) << "upright, or by 30 degrees";
      }
      // Removed before the next one is drawn, or that could hold on to this line instead of the
      // blocks.
      ASSERT_TRUE(program.command(cmd::undo));
    }
    ASSERT_TRUE(program.command(cmd::selectAllObjects) && program.command(cmd::deleteSelection));
  }
}

TEST_F(Technical, ABlockGrowsAsFarAsItsCornerIsPulledFromTheMiddleOfItsTop) {
  namespace ui = dialogs::ExactTransformation;
  ASSERT_TRUE(program.command(cmd::scaleByValue));
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::transformations));
  panel.GetDlgItem<CButton>(ui::byHand)->Click();
  lookWithoutGrid(at(-120, -120), at(180, 160));
  for (const char* profile : {"Isometric", "Cabinet"}) {
    use(profile);
    ASSERT_TRUE(program.command(cmd::planeXZ));
    // The corner of a cube is seen where a hidden one of its foot lies.
    for (const auto& [depth, height] : {std::pair(40, 20), {60, 60}}) {
      const document::NodeId body = block({}, 0, at(60, depth), height);
      const auto width = [&] {
        const document::Version& version = program.document().version();
        // Looks the body up by its id each time, since scaling makes a new version of the drawing.
        return double(version.box(*version.find(body)).width());
      };
      const double before = width();
      panel.SendMessage(WM_COMMAND, {ui::apply, BN_CLICKED});
      program.settle();
      // The middle of the top is at (30, depth / 2). The corner starts 30 and -depth / 2 away from
      // it and ends 60 and -depth away, so the block has to become twice as large.
      hand.drag(inSpace(60, 0, height), inSpace(90, -depth / 2., height));
      EXPECT_NEAR(width() / before, 2, 0.1) << profile << ", " << height;
      ASSERT_TRUE(program.command(cmd::deleteSelection));
    }
  }
}

TEST_F(Technical, ADrawingKeepsItsDecimalSignInAnotherCountry) {
  const QLocale before;
  QLocale::setDefault(QLocale(QLocale::German, QLocale::Germany));
  ASSERT_TRUE(program.command(cmd::flatPlane));
  lookWithoutGrid(at(-50, -50), at(130, 110));
  const auto plateWithWidth = [&](int left) {
    (void)filled(document::PathType::rectangle,
                 document::Recipe(document::RectangleRecipe{125 * mm / 10, 20 * mm}),
                 Matrix::translation(left * mm, 0));
    EXPECT_TRUE(program.command(cmd::horizontalDimensionTool));
    // The two lower corners of the plate, 12.5 mm apart, and then a place below it for the
    // dimension.
    for (const Point each : {at(left, 0), at(left + 12.5, 0), at(left + 5, -12)}) hand.click(each);
    EXPECT_TRUE(program.command(cmd::pickTool));
  };
  plateWithWidth(0);
  plateWithWidth(50);
  const std::string path = program.home() / "own.plx";
  ASSERT_TRUE(program.document().DoSave(path));
  program.document().OnCloseDocument();
  QLocale::setDefault(QLocale(QLocale::English, QLocale::UnitedKingdom));
  ASSERT_TRUE(openDrawing(program, path));
  const auto all = [&] { return document::editableObjects(program.document().version()); };
  // Each call replaces the selection, so only the last plate found stays selected and is
  // stretched.
  for (const document::Node* const each : all())
    if (each->pathType == document::PathType::rectangle)
      tools::selectOnly(program.document(), {each->id});
  // 12.5 * 1.08 = 13.5, so the figure of the stretched plate has to be written anew under the
  // English locale.
  ASSERT_TRUE(LogDistortStretch(program.document(), 1.08, 1));
  plateWithWidth(90);
  std::vector<std::string> figures;
  for (const document::Node* const each : all())
    if (each->pathType == document::PathType::dimension)
      figures.push_back(tools::wordsOf(program.document().version(), *each));
  // The default locale holds for the whole process, so it is put back for the tests that follow.
  QLocale::setDefault(before);
  // The stretched plate, the untouched one and the one added after reopening. All three have a
  // comma, though the locale at that moment would write a point.
  EXPECT_THAT(figures, testing::UnorderedElementsAre("13,5", "12,5", "12,5"));
}

TEST_F(Technical, ScalingWithTheMouseEndsWithItsPanel) {
  namespace ui = dialogs::ExactTransformation;
  const auto state = [] { return SMGetCurrentStateID(SMGetActiveStateMachine()); };
  (void)block({}, 0, at(40, 30), 10);
  ASSERT_TRUE(program.command(cmd::pickTool) && program.command(cmd::scaleByValue));
  program.settle();
  // Taken with the panel already open, so the state differs later only because scaling by hand was
  // begun.
  const int before = state();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::transformations));
  panel.GetDlgItem<CButton>(ui::byHand)->Click();
  program.settle();
  panel.SendMessage(WM_COMMAND, {ui::apply, BN_CLICKED});
  ASSERT_NE(state(), before);
  // The same command closes the open panel, and the tool has to return to the state it had before.
  ASSERT_TRUE(program.command(cmd::scaleByValue));
  program.settle();
  EXPECT_EQ(state(), before);
}
