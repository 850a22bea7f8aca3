// The palettes at the edge of the window, their panel and their editor.

#include "module/frame/Palettes.h"

#include <gmock/gmock.h>

#include "Shapes.h"
#include "application/Status.h"
#include "base/Folders.h"
#include "base/Settings.h"
#include "document/operations/Properties.h"
#include "harness/SilentFolder.h"
#include "harness/User.h"
#include "names/commands.h"
#include "names/dialogs/PaletteBrowser.h"
#include "names/dialogs/PaletteEditor.h"
#include "panels/WCuiOspManager.h"
#include "windows/controls/CListBox.h"

namespace {

using colour::Colour;
using test_input::Button;

// Drives the palette bars with mouse and commands and reads the outcome from the drawing, from the
// open bars or from the settings after a new start. Mouse messages go to the bar even when the
// pointer is over the drawing, so places there are first turned into the bar's own pixels. The bar
// is looked up anew at each use, because opening, closing and starting again change which bars
// there are. This place in the first bar is the one whose name the status line gives as "Red".
constexpr int red = 10;

struct Palettes : WithShapes {
  WCuiOspManager& bars() { return frame().GetOspManager(); }
  // The first open palette. One has to be open, so tests that close them all ask bars() instead.
  panels::PaletteBar& bar() { return *bars().barOf(bars().files().front()); }
  Colour colourAt(int place) { return bar().entries()[place].colour; }

  // In pixels of the bar: a cell from 20 to 36 gives 28.
  PixelPoint middleOf(int place) {
    const PixelRect cell = bar().cellOf(place);
    return {(cell.left + cell.right) / 2, (cell.top + cell.bottom) / 2};
  }
  void click(int place, Button button = Button::left) {
    test_input::click(bar(), middleOf(place), button);
    program->settle();
  }
  /// A place of the drawing, as the bar counts.
  PixelPoint over(Point place) {
    WVGView& view = program->view();
    // By way of the screen, the one measure that both windows share. The result may lie outside
    // the bar, even below zero.
    return bar().ScreenToClient(view.ClientToScreen(view.zoom().toPixels(place)));
  }
  // The move comes before the release, so the bar sees the pointer arrive over the drawing as it
  // would with a real mouse.
  void drag(int place, Point to) {
    test_input::press(bar(), middleOf(place));
    test_input::move(bar(), over(to));
    test_input::release(bar(), over(to));
    program->settle();
  }
};

}  // namespace

TEST_F(Palettes, ClicksFillAndOutlineWhatIsSelectedButNotWhatIsLocked) {
  const auto shape = draw();
  click(red);
  click(red + 1, Button::right);
  EXPECT_EQ(fillOf(shape), fills::Fill(colourAt(red)));
  EXPECT_EQ(node(shape).outline->colour, colourAt(red + 1));

  // The first place stands for no colour, so the right button takes the outline away.
  click(0, Button::right);
  EXPECT_TRUE(node(shape).outline->isNone());
  ASSERT_TRUE(program->command(undo));
  EXPECT_FALSE(node(shape).outline->isNone());

  ASSERT_TRUE(program->command(cmd::lock));
  // Selected again after locking, so that the click has an object it must refuse. Were the lock
  // ignored, place 0 would take the fill away.
  select({shape});
  click(0);
  EXPECT_EQ(fillOf(shape), fills::Fill(colourAt(red)));
}

TEST_F(Palettes, WithNothingSelectedTheColourIsForWhatIsDrawnNext) {
  const auto before = draw();
  select({});
  click(red);
  EXPECT_TRUE(fillOf(before).isNone());
  EXPECT_EQ(fillOf(draw()), fills::Fill(colourAt(red)));

  // The first takes back the shape and the second the colour chosen for new objects, which is a
  // step of its own.
  ASSERT_TRUE(program->command(undo));
  ASSERT_TRUE(program->command(undo));
  EXPECT_TRUE(fillOf(draw()).isNone());
}

TEST_F(Palettes, AColourDraggedIntoAShapeFillsThatOneAlone) {
  const auto target = draw({-60 * mm, 0});
  // Drawn last and therefore selected. The drop has to go by the place of the pointer and not by
  // the selection.
  const auto selected = draw({20 * mm, 0});
  const Point inside = rounded(drawing().version().box(node(target)).centre());
  drag(red, inside);
  EXPECT_EQ(fillOf(target), fills::Fill(colourAt(red)));
  EXPECT_TRUE(fillOf(selected).isNone());

  // On the edge of the shape the colour goes to the outline, and the fill from the first drop
  // stays.
  drag(red + 1, {drawing().version().box(node(target)).left, inside.y});
  EXPECT_EQ(node(target).outline->colour, colourAt(red + 1));
  EXPECT_EQ(fillOf(target), fills::Fill(colourAt(red)));
}

TEST_F(Palettes, ADraggedColourIsSeenBeforeItIsLetGoAndEscapeTakesItBack) {
  const auto shape = draw();
  const Point inside = rounded(drawing().version().box(node(shape)).centre());
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  // No button is down yet: passing over a colour is enough to have it named.
  test_input::move(bar(), middleOf(red));
  EXPECT_EQ(StatusGetCategoryText(StatusPane::information), "Red");
  test_input::press(bar(), middleOf(red));
  test_input::move(bar(), over(inside));
  EXPECT_EQ(fillOf(shape), fills::Fill(colourAt(red)));
  // Over empty paper the preview is taken back, while the drag goes on.
  test_input::move(bar(), over({-80 * mm, -60 * mm}));
  EXPECT_TRUE(fillOf(shape).isNone());

  test_input::move(bar(), over(inside));
  // Escape comes while the colour is shown in the shape. The release that follows must not drop it
  // after all, nor may the preview have left a step.
  test_input::key(bar(), VK_ESCAPE);
  test_input::release(bar(), over(inside));
  program->settle();
  EXPECT_TRUE(fillOf(shape).isNone());
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps);
}

TEST_F(Palettes, AColourDroppedOnTheArrowOfAGradientBecomesOneOfItsColours) {
  const auto shape = draw();
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::defaultFill(fills::FillKind::fountain))));
  // The drops below are for the arrow of the gradient, so the tool that works on it is in use
  // first.
  ASSERT_TRUE(program->command(cmd::fillTool));
  const Rect box = drawing().version().box(node(shape));
  drag(red, rounded(box.centre()));
  // The end of the arrow has a colour already, which is replaced. The drop in the middle adds one,
  // so two colours become three and not four.
  drag(red + 1, {box.right, toUnit(box.centre().y)});
  const auto stops = fillOf(shape).as<fills::Fountain>()->stops;
  ASSERT_EQ(stops.size(), 3u);
  // The place comes from a pointer in whole pixels, hence the leeway of 3 around the middle.
  EXPECT_NEAR(stops[1].position, 50, 3);
  EXPECT_EQ(stops[1].colour, colourAt(red));
  EXPECT_EQ(stops[2].colour, colourAt(red + 1));
}

TEST_F(Palettes, ThoseWithANumberOpenWhereTheProgramHasThem) {
  EXPECT_FALSE(program->command(cmd::palette37));
  ASSERT_TRUE(program->command(cmd::inkPalette));
  EXPECT_TRUE(state(cmd::inkPalette).check());
  // A newly opened palette is the last of the files. Entry 1 is its first colour, after the place
  // for none.
  EXPECT_TRUE(bars().barOf(bars().files().back())->entries()[1].colour.isSpot());
  // The same command closes it again, and the palette of the start is left.
  ASSERT_TRUE(program->command(cmd::inkPalette));
  EXPECT_EQ(bars().files().size(), 1u);
}

TEST_F(Palettes, OpenAndCloseAndComeBackWithTheNextStart) {
  EXPECT_TRUE(state(cmd::defaultPalette).check());
  program->command(cmd::animationPalette);
  // This one was open from the start, so the command closes it.
  program->command(cmd::defaultPalette);
  // A file that can't be read must be named in the reason and must not come back among the open
  // palettes.
  const auto broken = home->path() / "broken.npl";
  ASSERT_TRUE(replaceFile(broken, "no palette"));
  EXPECT_THAT(bars().CreateNewOspBar(broken).reason(), testing::HasSubstr("broken.npl"));

  restart();
  EXPECT_FALSE(state(cmd::defaultPalette).check());
  EXPECT_TRUE(state(cmd::animationPalette).check());
  program->command(cmd::closeAllPalettes);
  // One that comes with the program also when that stands elsewhere now.
  program->command(cmd::inkPalette);
  Settings settings(folders::settings() / "palettes.ini");
  // Writes a folder that isn't where the program has its palettes now. The name of the file has to
  // be enough to find it.
  settings.set("Open palettes", "1",
               "/opt/earlier/palettes/" + bars().files()[0].filename().string());
  ASSERT_TRUE(settings.save());
  restart();
  EXPECT_TRUE(state(cmd::inkPalette).check());
  program->command(cmd::closeAllPalettes);
  restart();
  // Having none open is remembered too, and the default palette doesn't come back by itself.
  EXPECT_TRUE(bars().files().empty());
}

TEST_F(Palettes, OfTheUserComeAlongWithHisSettingsIntoAnotherHome) {
  const std::filesystem::path ofOffice = WClrPaletteMgr::Instance().ownFolder() / "Office.npl";
  ASSERT_TRUE(panels::savePalette(ofOffice, {"Office", {{Colour::rgb(0, 60, 120), "House blue"}}}));
  ASSERT_TRUE(bars().CreateNewOspBar(ofOffice));
  const Outcome<TemporaryFile> other = TemporaryFile::createFolder();
  // The program ends before its folder is copied, so nothing is written to the old home while it
  // is moved.
  program.reset();
  std::filesystem::copy(home->path(), other->path(), std::filesystem::copy_options::recursive);
  // With the old home gone, a path kept in full would lead nowhere. The palette is found only if
  // it is looked for in the new one.
  std::filesystem::remove_all(home->path());
  program.emplace(std::vector<std::string>(), other->path());
  ASSERT_EQ(bars().files().size(), 2u);
  EXPECT_EQ(bars().files().back(), WClrPaletteMgr::Instance().ownFolder() / "Office.npl");
}

TEST_F(Palettes, AndWorkspacesOnAMachineThatDoesNotAnswerHoldNoStartUp) {
  const Outcome<TemporaryFile> office = TemporaryFile::createFolder();
  const std::filesystem::path palette = office->path() / "Office.npl";
  ASSERT_TRUE(panels::savePalette(palette, {"Office", {{Colour::rgb(0, 60, 120), "House blue"}}}));
  ASSERT_TRUE(bars().CreateNewOspBar(palette));
  Settings settings(program->app().settingsFile());
  settings.set("Workspaces", "Network", office->path().string());
  // Written while the folder still answers. Both the open palette and the workspaces now lead
  // there at the next start.
  ASSERT_TRUE(settings.save());
  const SilentFolder silent(office->path());
  if (!silent) GTEST_SKIP() << "only the administrator can make such a folder";
  // Saving has to come back with a failure instead of waiting.
  EXPECT_FALSE(panels::savePalette(palette, {"Office", {}}));
  restart();
  EXPECT_EQ(bars().files().size(), 1u);
  // It isn't forgotten.
  program->command(cmd::animationPalette);
  // The default palette, the one that couldn't be reached and the one just opened.
  EXPECT_EQ(Settings(folders::settings() / "palettes.ini").number("Open palettes", "Count"), 3);
}

TEST_F(Palettes, TheirPanelTicksThemAndFloatsAndDocksAndComesBack) {
  // A known size, large enough for the whole panel, as the next check is about what fits.
  frame().MoveWindow({0, 0, 1400, 800});
  ASSERT_TRUE(program->command(cmd::colourPalettes));
  program->settle();
  auto& list = *frame()
                    .dockerWindow(paletteDocker)
                    ->GetDlgItem<CListBox>(dialogs::PaletteBrowser::paletteList);
  const PixelRect panel = frame().dockerWindow(paletteDocker)->GetParent()->GetWindowRect();
  // What both share is the whole list, so no part of it is cut off by the panel.
  EXPECT_EQ(panel.intersected(list.GetWindowRect()), list.GetWindowRect());
  EXPECT_TRUE(list.GetCheck(0));
  // Ticking in the list opens a palette, and closing one by its command takes the tick away: both
  // ways have to agree.
  list.SetCheck(1, true);
  EXPECT_EQ(bars().files().size(), 2u);
  program->command(cmd::defaultPalette);
  program->settle();
  EXPECT_FALSE(list.GetCheck(0));

  frame().floatDocker(paletteDocker, true);
  program->settle();
  restart();
  EXPECT_TRUE(state(cmd::colourPalettes).check());
  EXPECT_TRUE(frame().isDockerFloating(paletteDocker));
  frame().floatDocker(paletteDocker, false);
  program->settle();
  EXPECT_FALSE(frame().isDockerFloating(paletteDocker));
  program->command(cmd::colourPalettes);
  EXPECT_FALSE(frame().dockerWindow(paletteDocker));
}

TEST_F(Palettes, TheEditorWritesOnlyWithOk) {
  const auto before = bar().entries();
  // Works on the entry chosen when the editor opens, the first colour: it is renamed and moved one
  // place on.
  const auto edit = [](CDialog& editor) {
    editor.SetDlgItemText(dialogs::PaletteEditor::nameField, "Soot");
    editor.SendMessage(WM_COMMAND, dialogs::PaletteEditor::laterButton);
  };
  inDialog(cmd::editPalettes, edit, IDCANCEL);
  EXPECT_EQ(bar().entries(), before);

  inDialog(cmd::editPalettes, edit);
  const auto after = bar().entries();
  // From none, A, B it becomes none, B, A, with A now called "Soot". The restart then shows that
  // this was written to the file.
  EXPECT_EQ(after[1], before[2]);
  EXPECT_EQ(after[2], (colour::PaletteEntry{before[1].colour, "Soot"}));
  restart();
  EXPECT_EQ(bar().entries(), after);
}

TEST_F(Palettes, AreMadeOfEachColourOnceAndOpened) {
  draw();
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(Colour::grey(7)))));
  draw();
  fills::Fill gradient = fills::defaultFill(fills::FillKind::fountain);
  // Adds a colour halfway between the two ends of the default gradient.
  gradient.as<fills::Fountain>()->setColour(50, Colour::rgb(1, 2, 3));
  ASSERT_TRUE(LogLook(drawing(), fills::alike(gradient)));
  const auto madeBy = [this](UINT command) {
    User user(frame());
    // Each command gets a file of its own, and the answer is set before the command, which doesn't
    // return until its dialog is closed.
    user.choosesFile(home->path() / (std::to_string(command) + ".npl"));
    EXPECT_TRUE(program->command(command));
    std::vector<Colour> found;
    // Reads the content of the palette, which has no place for no colour in front as the bar has.
    for (const auto& entry : bars().barOf(bars().files().back())->palette().content().entries) {
      found.push_back(entry.colour);
    }
    return found;
  };
  const Colour middle = Colour::rgb(1, 2, 3);
  // The colours of a gradient come in the order of their positions. The matcher wants this order
  // and number exactly, so a colour listed twice would fail.
  EXPECT_THAT(madeBy(cmd::paletteFromSelection),
              testing::ElementsAre(Colour::black(), middle, Colour::white()));
  EXPECT_THAT(madeBy(cmd::paletteFromDrawing),
              testing::ElementsAre(Colour::grey(7), Colour::black(), middle, Colour::white()));
}
