// Colour styles as the user makes them of a drawing and changes them.
#include <gmock/gmock.h>

#include "document/DocumentData.h"
#include "document/operations/Properties.h"
#include "fills/StyledColours.h"
#include "harness/User.h"
#include "module/docview/files/StyleSheets.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/ColourDrop.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/styles/ColourStyleMaking.h"
#include "names/commands.h"
#include "names/dialogs/ColourStyles.h"
#include "src/states/Hand.h"
#include "windows/controls/CRowsCtrl.h"

using colour::Colour;
using testing::ElementsAre;

namespace {

// Checks colour styles, which fills refer to by id, from making them out of a selection to
// dropping them in the docker's tree. A change is prepared in a ColourStyleDraft, which does not
// touch the drawing until LogColorStylesUpdate() gets what take() returns. draw() leaves its
// squares selected for the commands that follow, and fills() and all() read the result. These go
// through drawing(), the active document, so tests with two drawings keep a reference before they
// open the second. Tests of the tree show the docker and let the program settle before they ask
// for rows.
class ColourStyles : public testing::Test {
 protected:
  /// In a row, each with a fill.
  void draw(std::vector<Colour> colours) {
    for (std::size_t i = 0; i < colours.size(); ++i) {
      program.command(cmd::rectangleTool);
      // Squares 8 wide and 10 apart: the second runs from 10 to 18 and touches neither neighbour.
      // A new one is selected when drawn, which is why LogLook() reaches it alone.
      hand.drag(at(double(i) * 10, 0), at(double(i) * 10 + 8, 8));
      EXPECT_TRUE(LogLook(drawing(), fills::alike(fills::Fill(colours[i]))));
    }
    program.command(cmd::pickTool);
    program.command(cmd::selectAll);
  }
  WVGDoc& drawing() { return program.document(); }
  const styles::ColourStyles& all() { return *drawing().version().data().colourStyles; }
  // Takes the direct children of the active layer. Each must have a uniform fill, since the result
  // of as<Uniform>() is dereferenced as it is.
  std::vector<Colour> fills() {
    std::vector<Colour> colours;
    const document::Version& version = drawing().version();
    version.forEachChild(*version.find(version.data().activeLayer), [&](const auto& object) {
      colours.push_back(object.fill->template as<fills::Uniform>()->colour);
    });
    return colours;
  }
  CRowsCtrl& tree() {
    auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::colourStyles));
    return *panel.GetDlgItem<CRowsCtrl>(dialogs::ColourStyles::tree);
  }
  void drag(PixelPoint start, PixelPoint end, test_input::Modifiers keys = {}) {
    test_input::press(tree(), start);
    // The first move, 12 pixels sideways, gets the drag going; the end comes twice, so that a move
    // arrives there with the drag under way. The keys are held through to the release.
    for (const PixelPoint& at : {PixelPoint{start.x + 12, start.y}, end, end})
      test_input::move(tree(), at, keys);
    test_input::release(tree(), end, test_input::Button::left, keys);
    program.settle();
  }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(ColourStyles, MadeOfTheSelectionRecolourAllThatHasThemInOneStep) {
  const Colour red = Colour::rgb(200, 0, 0), blue = Colour::rgb(0, 0, 200);
  draw({red, blue, red});
  program.frame().showDocker(dockerIds::colourStyles, true);
  program.settle();
  auto& panel = dynamic_cast<CDialog&>(*program.frame().dockerWindow(dockerIds::colourStyles));
  User user(program.frame());
  user.inDialog([](CDialog& dialog) { dialog.SendMessage(WM_COMMAND, IDOK); });
  panel.SendMessage(WM_COMMAND, dialogs::ColourStyles::create);
  program.settle();
  ASSERT_FALSE(all().all().empty());
  EXPECT_THAT(fills(), ElementsAre(red, blue, red));

  const Colour green = Colour::rgb(0, 200, 0);
  ColourStyleDraft draft(drawing());
  const document::Version& version = drawing().version();
  // Both ends of the row are red, so this style is worn by two squares whichever end the selection
  // begins with.
  const auto& first = *version.find(drawing().selection().first());
  ASSERT_TRUE(draft.recolour(first.fill->styleOf(0), green));
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  EXPECT_THAT(fills(), testing::UnorderedElementsAre(green, green, blue));
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_THAT(fills(), ElementsAre(red, blue, red));
  // The first undo took back the new colour in both squares at once, this one the making of the
  // styles.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_TRUE(all().all().empty());
}

TEST_F(ColourStyles, GroupGreysAndNeighbouringHuesAsShades) {
  draw({Colour::grey(40), Colour::grey(200), Colour::rgb(200, 0, 0), Colour::rgb(150, 40, 30),
        Colour::rgb(0, 0, 200)});
  // The outlines would bring a colour of their own into the counts below.
  AutoCreateOptions options{.outlines = false};
  const auto made = makeColourStyles(drawing(), coloursOfSelection(drawing(), options), options);
  std::vector<std::size_t> shades;
  for (const ColourStyle& style : made.data.styles->all()) shades.push_back(style.shades.size());
  // Three styles for five colours: the greys and the two reds each stand as two shades under a
  // parent, which gives 2 and 2. Sorted, because the order of the groups is not the point.
  std::ranges::sort(shades);
  // The blue stands alone.
  EXPECT_THAT(shades, ElementsAre(0, 2, 2));
  options.groupsShades = false;
  EXPECT_EQ(makeColourStyles(drawing(), coloursOfSelection(drawing(), options), options)
                .data.styles->all()
                .size(),
            5u);
}

TEST_F(ColourStyles, KeepWhatTheyWereWhenAChangeIsRefused) {
  ColourStyleDraft draft(drawing());
  const Colour red = Colour::rgb(200, 0, 0), blue = Colour::rgb(0, 0, 200);
  const ColourStyleId steel = draft.add(red, "Steel");
  const ColourStyleId shade = draft.add(Colour::rgb(100, 0, 0), "", steel);
  const ColourStyleId brass = draft.add(blue, "Brass");
  ASSERT_TRUE(steel && shade && brass);
  // An equal style is refused with the id 0, and twin() then names the one in the way.
  EXPECT_EQ(draft.add(red, "Steel"), 0u);
  EXPECT_EQ(draft.twin(), steel);
  const styles::ColourStyles before = draft.all();
  EXPECT_FALSE(draft.recolour(brass, red, "Steel"));
  EXPECT_EQ(draft.all(), before);

  // Steel brings its own shade along, and both end up side by side under Brass, so the styles stay
  // two levels deep.
  ASSERT_TRUE(draft.move(steel, brass));
  ASSERT_EQ(draft.all().all().size(), 1u);
  EXPECT_THAT(draft.find(brass)->shades, ElementsAre(testing::Field(&ColourStyle::id, steel),
                                                     testing::Field(&ColourStyle::id, shade)));
  // Names that tell the colour follow it.
  EXPECT_NE(draft.find(shade)->name, before.find(shade)->name);
  EXPECT_EQ(draft.find(steel)->name, "Steel");
  draft.addShades(brass, shadesOf(blue, {ShadeWay::both, 0, 5}, *colour::Conversion::plain()));
  EXPECT_EQ(draft.find(brass)->shades.size(), 7u);
}

TEST_F(ColourStyles, AreNamedOnTheBarAsTheyAreCalledNow) {
  ColourStyleDraft draft(drawing());
  const ColourStyleId steel = draft.add(Colour::rgb(200, 0, 0), "Steel");
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  draw({Colour::rgb(0, 0, 200)});
  const WTBItemsMgr items;
  items.apply(WTBItemsMgr::inColour(Colour::rgb(200, 0, 0), steel));
  const auto shown = [&] {
    return std::get<framework::ChoiceField>(program.frame().fieldsOf(cmd::fillColour)[0])
        .shown()
        .text;
  };
  EXPECT_EQ(shown(), "Steel");
  // The fill holds the id of the style and not its name, so a renaming shows on the bar without a
  // change to the square.
  ColourStyleDraft renaming(drawing());
  ASSERT_TRUE(renaming.rename(steel, "Brass"));
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, renaming.take()));
  EXPECT_EQ(shown(), "Brass");
  // A gradient begins with it.
  std::get<framework::ChoiceField>(program.frame().fieldsOf(cmd::kindOfFill)[0]).choose(2);
  EXPECT_EQ(drawing().version().find(drawing().selection().first())->fill->styleOf(0), steel);
}

TEST_F(ColourStyles, AreCopiedIntoTheDrawingOnWhoseRowTheyAreDropped) {
  program.frame().showDocker(dockerIds::colourStyles, true);
  // Taken now, because drawing() means the new drawing after the next command.
  WVGDoc& other = drawing();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  ColourStyleDraft draft(drawing());
  const ColourStyleId steel = draft.add(Colour::rgb(200, 0, 0), "Steel");
  const ColourStyleId shade = draft.add(Colour::rgb(100, 0, 0), "Rust", steel);
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  program.settle();
  const styles::ColourStyles before = all();

  tree().Expand(steel);
  program.settle();
  // The shade is the last style row, so one row height further down lies the title of the other
  // drawing. There it arrives as a style of its own without its parent, in a single step.
  const PixelRect from = tree().GetRowRect(shade);
  // Drawings stand behind all styles.
  const PixelPoint start{from.left + 20, (from.top + from.bottom) / 2};
  drag(start, {start.x, start.y + from.height()});
  EXPECT_EQ(all(), before);
  const auto there = other.version().data().colourStyles->all();
  ASSERT_EQ(there.size(), 1u);
  EXPECT_EQ(there.front().name, "Rust");
  EXPECT_EQ(other.GetTransactionMgr()->GetNumUndos(), 1u);

  // What is chosen there can be changed from here.
  CWnd& panel = *program.frame().dockerWindow(dockerIds::colourStyles);
  // The copy is still chosen in the tree, so the command goes to the drawing that owns it and not
  // to the active one.
  panel.SendMessage(WM_COMMAND, cmd::deleteColourStyle);
  program.settle();
  EXPECT_TRUE(other.version().data().colourStyles->all().empty());
  EXPECT_EQ(all(), before);
}

TEST_F(ColourStyles, OfAnotherDrawingAreDraggedAboveItsTitle) {
  program.frame().showDocker(dockerIds::colourStyles, true);
  ColourStyleDraft draft(drawing());
  draft.add(Colour::rgb(200, 0, 0), "Steel");
  draft.add(Colour::rgb(0, 200, 0), "Brass");
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  const styles::ColourStyles before = all();
  WVGDoc& other = drawing();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  // The new drawing has no styles yet, so the topmost row is the title of the other one.
  const RowId title = tree().GetSpot({40, 10}).row;
  tree().Expand(title);
  program.settle();
  const PixelRect row = tree().GetRowRect(title);
  // Half a row below the title stands its first style, Steel. The top edge of the title counts as
  // the gap above it, which belongs to the active drawing.
  drag({row.left + 20, row.bottom + row.height() / 2}, {row.left + 20, row.top + 1});
  ASSERT_EQ(all().all().size(), 1u);
  EXPECT_EQ(all().all().front().name, "Steel");
  EXPECT_EQ(*other.version().data().colourStyles, before);
}

TEST_F(ColourStyles, TakeTheColourThatIsDroppedOnThemAndComeBesideOneAnother) {
  program.frame().showDocker(dockerIds::colourStyles, true);
  const Colour red = Colour::rgb(200, 0, 0), green = Colour::rgb(0, 200, 0);
  const Colour blue = Colour::rgb(0, 0, 200), white = Colour::rgb(250, 250, 250);
  ColourStyleDraft draft(drawing());
  const ColourStyleId steel = draft.add(red, "Steel"), brass = draft.add(green, "Brass");
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  program.settle();
  const auto colours = [this] {
    std::vector<Colour> colours;
    for (const ColourStyle& style : all().all()) colours.push_back(style.colour);
    return colours;
  };
  // fromBelow counts eighths of the row's height up from its bottom edge. In a row of 16 pixels, 4
  // gives 8 pixels up, the middle, where the colour replaces that of the style; 0 gives the edge,
  // where a new style is put in below.
  const auto drop = [this](const Colour& colour, ColourStyleId style, int fromBelow) {
    const PixelRect row = tree().GetRowRect(style);
    const PixelPoint at =
        tree().ClientToScreen({row.left + 20, row.bottom - fromBelow * row.height() / 8});
    ColourDrop drop;
    EXPECT_TRUE(drop.moveTo({.colour = colour, .at = at}));
    drop.drop({.colour = colour, .at = at});
    program.settle();
  };
  drop(blue, steel, 4);
  EXPECT_THAT(colours(), ElementsAre(blue, green));
  EXPECT_EQ(all().find(steel)->name, "Steel");
  drop(white, steel, 0);
  EXPECT_THAT(colours(), ElementsAre(blue, white, green));

  // With Ctrl a style is copied.
  const PixelRect from = tree().GetRowRect(steel), to = tree().GetRowRect(brass);
  drag({from.left + 20, (from.top + from.bottom) / 2}, {from.left + 20, to.bottom - 1},
       {.control = true});
  EXPECT_THAT(colours(), ElementsAre(blue, white, green, blue));
  EXPECT_EQ(all().all().back().name, "Steel (2)");
}

TEST_F(ColourStyles, AreMovedToTheGapWhereTheyAreDropped) {
  program.frame().showDocker(dockerIds::colourStyles, true);
  ColourStyleDraft draft(drawing());
  const ColourStyleId steel = draft.add(Colour::rgb(200, 0, 0), "Steel");
  const ColourStyleId brass = draft.add(Colour::rgb(0, 200, 0), "Brass");
  const ColourStyleId rust = draft.add(Colour::rgb(0, 0, 200), "Rust");
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  program.settle();
  const auto order = [this] {
    std::vector<ColourStyleId> ids;
    for (const ColourStyle& style : all().all()) ids.push_back(style.id);
    return ids;
  };
  const auto dropBelow = [this](ColourStyleId style, ColourStyleId target) {
    // Rows are looked up at each call because the last move changed them. Two pixels above the
    // bottom edge still counts as the gap below the target.
    const PixelRect from = tree().GetRowRect(style);
    drag({from.left + 20, (from.top + from.bottom) / 2},
         {from.left + 20, tree().GetRowRect(target).bottom - 2});
  };
  dropBelow(steel, brass);
  EXPECT_THAT(order(), ElementsAre(brass, steel, rust));
  // Steel is below Brass already, so the same drop must leave the order as it is.
  dropBelow(steel, brass);
  EXPECT_THAT(order(), ElementsAre(brass, steel, rust));
}

TEST_F(ColourStyles, LoseAPlaceOfAGradientThatGetsAnotherColour) {
  const Colour red = Colour::rgb(200, 0, 0), blue = Colour::rgb(0, 0, 200);
  draw({red});
  ColourStyleDraft draft(drawing());
  const ColourStyleId steel = draft.add(red, "Steel");
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  fills::Fill gradient;
  gradient.content = fills::Fountain();
  *gradient.colour(0) = red;
  gradient.setStyleOf(0, steel);
  ASSERT_TRUE(LogLook(drawing(), fills::alike(gradient)));
  const auto fill = [this] {
    return *drawing().version().find(drawing().selection().first())->fill;
  };
  EXPECT_EQ(fill().styleOf(0), steel);

  // A colour in front of it takes nothing from it.
  fills::Fill longer = fill();
  ASSERT_TRUE(longer.as<fills::Fountain>()->setColour(50, blue));
  // setColour() put blue behind red; the swap makes blue place 0 and red place 1. keepStyles()
  // compares with the old fill, so the style follows its red to place 1.
  std::swap(*longer.colour(0), *longer.colour(1));
  fills::keepStyles(longer, fill());
  EXPECT_EQ(longer.styleOf(1), steel);

  fills::Fill other = fill();
  *other.colour(0) = blue;
  // Here the test does not call keepStyles(): the style has to go within LogLook(), as place 0 no
  // longer has its colour.
  ASSERT_TRUE(LogLook(drawing(), fills::alike(other)));
  EXPECT_EQ(fill().styleOf(0), 0u);
}

TEST_F(ColourStyles, OfASheetTakeThePlaceOfThoseThatWereLoadedBefore) {
  const Colour red = Colour::rgb(200, 0, 0), blue = Colour::rgb(0, 0, 200);
  draw({red});
  ColourStyleDraft draft(drawing());
  const ColourStyleId steel = draft.add(red, "Steel");
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  fills::Fill fill(red);
  fill.setStyleOf(0, steel);
  ASSERT_TRUE(LogLook(drawing(), fills::alike(fill)));
  const std::string sheet = program.home() / "house.kvd";
  ASSERT_TRUE(draft.recolour(steel, blue));
  ASSERT_TRUE(LogColorStylesUpdate({drawing(), {}}, draft.take()));
  ASSERT_TRUE(SaveStyleSheet(drawing(), sheet));
  // The sheet holds Steel in blue, the drawing has it in red again under the same id. Loading
  // therefore replaces the style instead of adding a second, and the square follows.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_THAT(fills(), ElementsAre(red));

  ASSERT_TRUE(LoadStyleSheet(drawing(), sheet));
  EXPECT_THAT(fills(), ElementsAre(blue));
  ASSERT_EQ(all().all().size(), 1u);
  EXPECT_EQ(all().find(steel)->colour, blue);
}
