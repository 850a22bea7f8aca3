// Symbols as the user makes, places and changes them.
#include <gmock/gmock.h>

#include <set>

#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "harness/SilentFolder.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/finding/Replacement.h"
#include "module/frame/CMainFrame.h"
#include "module/selection/StatusBar.h"
#include "module/symbols/ISymbolManager.h"
#include "names/commands.h"
#include "names/dialogs/Symbols.h"
#include "platform/document/Drawing.h"
#include "src/states/Hand.h"
#include "tools/dimension/Dimension.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListCtrl.h"

namespace {

using document::Node;

// Starts each test with a rectangle of 20 by 20 that has been made into a symbol through the
// dialog, so there is one definition and one place that shows it. The members stand below the
// constructor but are built before its body runs.
class SymbolsInUse : public testing::Test {
 protected:
  SymbolsInUse() {
    program.command(cmd::rectangleTool);
    hand.drag(at(0, 0), at(20, 20));
    program.command(cmd::pickTool);
    User user(program.frame());
    user.inDialog([](CDialog& dialog) { dialog.SendMessage(WM_COMMAND, IDOK); });
    // EXPECT_TRUE and not ASSERT_TRUE, because the fatal kind returns from the function and can't
    // be used in a constructor.
    EXPECT_TRUE(program.command(cmd::newSymbol));
    program.settle();
  }
  // Asks the program anew at every call, so after cmd::newDrawing it means the new drawing. Tests
  // that still need the former one keep a reference to it beforehand.
  WVGDoc& drawing() { return program.document(); }
  // The first definition of the drawing in use. There must be one, as front() is called unchecked.
  WNodeHandle definition() { return SymbolHelper::GetDefinitions(drawing()).front(); }

  RunningProgram program;
  Hand hand{program};
};

}  // namespace

TEST_F(SymbolsInUse, AnEditedSymbolChangesWhereverItIsPlaced) {
  // Duplicating a placed symbol adds a place and no second definition, hence two instances of the
  // same one.
  ASSERT_TRUE(program.command(cmd::duplicate));
  EXPECT_EQ(SymbolHelper::GetNumberOfInstances(definition()), 2u);
  // Fetched while the duplicate is still selected, since the click below changes the selection.
  // Its box shows whether an edit of the symbol arrives here.
  const WNodeHandle copy = drawing().TreeMgr()->FirstSelected();
  const Rect before = copy.GetObjectBBox();

  hand.click(at(1, 1));
  ASSERT_TRUE(program.command(cmd::editSymbol));
  // An open symbol has a finishing command of its own; the one for contents is refused.
  EXPECT_FALSE(program.command(cmd::finishEditingContents));
  ASSERT_TRUE(program.command(cmd::selectAll));
  EXPECT_EQ(status::information().text,
            "Rectangle in the symbol " + definition().GetName() + " on Layer 1");
  ASSERT_TRUE(program.command(cmd::deleteSelection));
  EXPECT_FALSE(program.command(cmd::finishSymbol)) << "while it is empty";
  // Brings the deleted rectangle back, so that the symbol is no longer empty and can be finished
  // later on.
  ASSERT_TRUE(program.command(cmd::undo));
  program.command(cmd::rectangleTool);
  hand.drag(at(0, 0), at(40, 20));
  // Checked before the symbol is finished: a rectangle 40 wide beside the former 20 must widen the
  // other place at once.
  EXPECT_GT(copy.GetObjectBBox().width(), before.width());
  ASSERT_TRUE(program.command(cmd::finishSymbol));
  EXPECT_FALSE(drawing().GetSelectionInfo().IsEditingSymbol());
}

TEST_F(SymbolsInUse, WhatIsMeasuredFromItsSidesFollowsThemAlsoWhereItHasSizesOfItsOwn) {
  // A reference, on which the lambdas below depend: they look up objects that are made or changed
  // after this line.
  const document::Version& version = drawing().version();
  // Takes the two measured places and then the one where the dimension stands. A failed
  // ASSERT_TRUE in here leaves the lambda, not the test.
  const auto measure = [&](std::initializer_list<Point> places) {
    ASSERT_TRUE(program.command(cmd::horizontalDimensionTool));
    for (const Point place : places) hand.click(place);
  };
  ASSERT_TRUE(program.command(cmd::editSymbol));
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  // A second rectangle above the first gives the symbol two parts that could be mixed up, which is
  // why lowestIn() is needed.
  hand.drag(at(0, 30), at(20, 50));
  measure({at(0, 0), at(20, 0), at(10, -10)});
  ASSERT_TRUE(program.command(cmd::finishSymbol));
  const WNodeHandle symbol = drawing().TreeMgr()->FirstSelected();
  // Sends x to 70 - x. The lower rectangle from 0 to 20 thus lies from 50 to 70 in the copy, and a
  // dimension from (0, 7) to (50, 7) joins the left sides of both.
  const Matrix mirrored{-1, 0, 70.0 * unitsPerMillimetre, 0, 1, 0};
  const auto copy = LogObjectDuplicateBy({drawing(), {symbol}}, mirrored);
  ASSERT_TRUE(copy);
  measure({at(0, 7), at(50, 7), at(30, 60)});
  // Kept as an id, because the words are looked up afresh after every change.
  const document::NodeId dimension = drawing().selection().first();

  // Finds the part by where it lies and not by its place in the order, which the test changes.
  // Children without a path, which can't be plates, are passed over; at least one must have a
  // path, as the result of min_element is dereferenced.
  const auto lowestIn = [&](const WNodeHandle& each) {
    const Node& group = *groupInside(version, *version.find(each.GetStaticID()));
    document::Nodes plates;
    version.forEachChild(group, [&](const Node& part) {
      if (part.path) plates.push_back(drawing().handle(part.id));
    });
    return *std::ranges::min_element(
        plates, {}, [](const WNodeHandle& plate) { return plate.GetObjectBBox().bottom; });
  };
  // Compares the number written on the dimension with the real distance of the left sides in
  // millimetres, which is 50 at first.
  const auto expectTrue = [&] {
    const Rect here = lowestIn(symbol).GetObjectBBox(),
               there = lowestIn(copy->front()).GetObjectBBox();
    EXPECT_NEAR(std::stod(tools::wordsOf(version, *version.find(dimension))),
                double(there.left - here.left) / unitsPerMillimetre, 0.01);
  };
  ASSERT_TRUE(LogInsetraStartEdit(drawing(), symbol));
  const document::Subject plate(drawing(), {lowestIn(symbol)});
  // Changes the order of the parts and no size. The dimension must stay with its part, not with
  // whatever now has that part's former position.
  ASSERT_TRUE(LogArrangeForwardOne(plate));
  expectTrue();
  // Half as wide again, in one place of the symbol. The boxes are measured anew in both places, so
  // the expected number comes from where the sides really are by then.
  ASSERT_TRUE(LogDistortMatrix(plate, Matrix::scaling(1.5, 1)));
  expectTrue();
}

TEST_F(SymbolsInUse, ALibraryLendsItsSymbolsToOtherDrawings) {
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string path = (program.home() / "Screws.nsl").string();
  const std::string name = definition().GetName();
  ASSERT_TRUE(manager.SaveLibrary(drawing(), path));
  ASSERT_TRUE(manager.AddLibrary(path));
  // Goes in as a bare name and comes back as the full path: "screws" finds Screws.nsl without its
  // ending and in small letters.
  std::string found = "screws";
  EXPECT_TRUE(manager.FindLibrary(found));
  EXPECT_EQ(found, path);

  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  ASSERT_TRUE(manager.PlaceSymbol(drawing(), name, path, {}));
  ASSERT_TRUE(manager.PlaceSymbol(drawing(), name, path, {100'000, 0}));
  // definition() now speaks of the new drawing. Placing the same symbol twice brings in one
  // definition with two instances.
  EXPECT_EQ(SymbolHelper::GetNumberOfInstances(definition()), 2u);
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::current);
  const auto copy = manager.DuplicateDefinition(definition(), name);
  ASSERT_TRUE(copy);
  // The name is taken, so the duplicate gets a number behind it. It also starts without a link to
  // the library.
  EXPECT_EQ(copy->GetName(), name + " (1)") << "parts lists call it so";
  EXPECT_EQ(manager.CheckLink(*copy), ISymbolManager::Link::none);
  // Takes the duplicate back, so that the first row of the panel's list can mean no other symbol.
  ASSERT_TRUE(program.command(cmd::undo));

  // An update waits, whatever the symbol is called here.
  SYMBOLDEFPROP older;
  ASSERT_TRUE(SymbolInfoHelper::GetDefinitionProp(definition(), older));
  // Set back by 60, the definition here counts as older than the one in the library, which is what
  // makes its link outdated.
  older.time -= 60;
  ASSERT_TRUE(SymbolInfoHelper::PutDefinitionProp(definition(), older));
  ASSERT_TRUE(program.command(cmd::symbols));
  program.settle();
  CWnd& panel = *program.frame().dockerWindow("49162cf5-ed18-4760-acb4-bae5b8eb29c6"_guid);
  panel.GetDlgItem<CListCtrl>(dialogs::Symbols::list)->SelectItem(0);
  // Sent as the end of a label edit, the way the list reports a new name. The link must outlast
  // it, though the library still has the old name.
  NMLISTVIEW entry{.text = "Cap screw"};
  panel.SendMessage(WM_NOTIFY, {dialogs::Symbols::list, LVN_ENDLABELEDIT.code},
                    Parameter::lent(entry));
  EXPECT_EQ(definition().GetName(), "Cap screw");
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::outdated);
  // Whoever places it as he sees it in the library doesn't mean the old one.
  panel.GetDlgItem<CComboBox>(dialogs::Symbols::source)->SetCurSel(1);
  // The list has to show the library's symbols before the first of them is selected, so the panel
  // is told of the new source first.
  panel.SendMessage(WM_COMMAND, {dialogs::Symbols::source, CBN_SELCHANGE});
  panel.GetDlgItem<CListCtrl>(dialogs::Symbols::list)->SelectItem(0);
  User user(program.frame());
  // Inserting asks about the changed symbol. Yes updates the definition here, under its new name,
  // so the two old places and the new one make three.
  user.answers("has been changed", IDYES);
  panel.SendMessage(WM_COMMAND, dialogs::Symbols::insert);
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::current);
  EXPECT_EQ(SymbolHelper::GetNumberOfInstances(definition()), 3u);
  ASSERT_TRUE(manager.BreakLink(definition()));
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::none);
  EXPECT_FALSE(manager.AddLibrary((program.home() / "missing.nsl").string()));
  std::filesystem::remove(path);
  // With the file gone, choosing the source again brings up a message that names it. The answer
  // must be set before the message is sent.
  user.answers("Screws.nsl", IDOK);
  panel.SendMessage(WM_COMMAND, {dialogs::Symbols::source, CBN_SELCHANGE});
}

TEST_F(SymbolsInUse, ThoseThatArePlacedByAButtonDontHideEachOther) {
  ASSERT_TRUE(program.command(cmd::symbols));
  program.settle();
  CWnd& panel = *program.frame().dockerWindow("49162cf5-ed18-4760-acb4-bae5b8eb29c6"_guid);
  panel.GetDlgItem<CListCtrl>(dialogs::Symbols::list)->SelectItem(0);
  // Three insertions beside the place from the fixture make four objects. Their left edges go into
  // a set, where two that hid each other would count once.
  for (int i = 0; i < 3; ++i) panel.SendMessage(WM_COMMAND, dialogs::Symbols::insert);
  std::set<std::int32_t> places;
  for (std::size_t i = 0; i < hand.objects().size(); ++i) places.insert(hand.boxOf(i).left);
  EXPECT_EQ(places.size(), 4u);
  // One undo takes back one insertion, not all three.
  ASSERT_TRUE(program.command(cmd::undo));
  EXPECT_EQ(hand.objects().size(), 3u);
}

TEST_F(SymbolsInUse, ALibraryThatDoesNotAnswerHoldsNobodyUp) {
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string path = program.home() / "Screws.nsl";
  const std::string name = definition().GetName();
  ASSERT_TRUE(manager.SaveLibrary(drawing(), path));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  // Must come before the folder falls silent, because placing needs to read the library.
  ASSERT_TRUE(manager.PlaceSymbol(drawing(), name, path, {}));
  const SilentFolder library(program.home());
  if (!library) GTEST_SKIP() << "only the administrator can make such a folder";
  // The link is reported as broken instead of the check waiting for an answer.
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::broken);
}

TEST_F(SymbolsInUse, OneOfALibraryKeepsItsTrueSizeAtAnotherScale) {
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string path = (program.home() / "Furniture.nsl").string();
  program.command(cmd::rectangleTool);
  hand.drag(at(40, 0), at(60, 20));
  ASSERT_TRUE(program.command(cmd::selectAll));
  // The new symbol holds the fixture's symbol and a plain rectangle, so the scale has to come out
  // right for nested contents too.
  ASSERT_TRUE(LogSymbolCreate(drawing(), "Outer"));
  const Rect drawn = drawing().TreeMgr()->FirstSelected().GetObjectBBox();
  drawing().GetDocPrefs()->SetWorldScale(50);
  ASSERT_TRUE(manager.SaveLibrary(drawing(), path));

  for (const bool staysInUse : {false, true}) {
    ASSERT_TRUE(program.command(cmd::newDrawing));
    program.settle();
    std::vector<std::pair<WNodeHandle, double>> all;
    // The factor is the library's scale of 50 divided by the drawing's: 50 / 100 = 0.5 and 50 / 20
    // = 2.5. A drawing at scale 1 is the exception and takes the symbol as it was drawn, with
    // factor 1 and not 50.
    for (const auto& [scale, factor] : {std::pair{1.0, 1.0}, {100.0, 0.5}, {20.0, 2.5}}) {
      SCOPED_TRACE(testing::Message() << scale << ", " << staysInUse);
      drawing().GetDocPrefs()->SetWorldScale(scale);
      all.emplace_back(*manager.PlaceSymbol(drawing(), "Outer", path, {}), factor);
      // Measured once as placed and once after an update, which must not apply the scale a second
      // time.
      for (const bool isUpdated : {false, true}) {
        if (isUpdated)
          ASSERT_TRUE(manager.UpdateLink(SymbolHelper::FindDefinition(drawing(), "Outer")));
        // When the places stay in use, those placed at earlier scales are measured again as well,
        // and each must keep its own factor.
        for (const auto& [placed, size] : all) {
          EXPECT_NEAR(double(placed.GetObjectBBox().width()), double(drawn.width()) * size, 3);
          EXPECT_NEAR(double(placed.GetObjectBBox().height()), double(drawn.height()) * size, 3);
        }
      }
      if (staysInUse) continue;
      // In the first round the place is deleted before the scale changes, so the next one is
      // placed while no other place shows the symbol.
      ASSERT_TRUE(LogObjectDelete({drawing(), {all.back().first}}));
      all.clear();
    }
  }
}

TEST_F(SymbolsInUse, WhatAnUpdateBringsAlongHasItsTrueSize) {
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string path = (program.home() / "Furniture.nsl").string();
  drawing().GetDocPrefs()->SetWorldScale(50);
  ASSERT_TRUE(program.command(cmd::selectAll));
  const WNodeHandle desk = *LogSymbolCreate(drawing(), "Desk");
  ASSERT_TRUE(manager.SaveLibrary(drawing(), path));
  // Kept by reference, since drawing() means another document after the next command.
  WVGDoc& plan = drawing();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  drawing().GetDocPrefs()->SetWorldScale(100);
  const WNodeHandle placed = *manager.PlaceSymbol(drawing(), "Desk", path, {});

  ASSERT_TRUE(LogInsetraStartEdit(plan, desk));
  const Node lamp = drawing::curve(at(60, 0), 200'000);
  ASSERT_TRUE(Unlogged::edit(plan, [&](document::Draft& draft) {
    // Put in front of the open symbol's contents, the curve is found again below as
    // children.front().
    draft.add(lamp, document::Spot::frontOf(document::placeInUse(plan.version())));
    return Result();
  }));
  const Node& contents = *groupInside(plan.version(), *plan.version().find(desk.GetStaticID()));
  // Made while Desk is open, so Lamp becomes a symbol inside Desk. The other drawing has never met
  // it and gets it through the update of Desk.
  ASSERT_TRUE(LogSymbolCreate(
      {plan, {plan.handle(*plan.version().find(contents.children.front()))}}, "Lamp"));
  ASSERT_TRUE(LogInsetraStopEdit(plan));
  ASSERT_TRUE(manager.SaveLibrary(plan, path));
  ASSERT_TRUE(manager.UpdateLink(SymbolHelper::FindDefinition(drawing(), "Desk")));
  // The scales are 50 and 100, so the place must be half as wide as the desk in the plan, the
  // added curve included.
  EXPECT_NEAR(placed.GetObjectBBox().width(), desk.GetObjectBBox().width() / 2, 3);
  // It may be placed by itself, and change there.
  EXPECT_EQ(manager.CheckLink(SymbolHelper::FindDefinition(drawing(), "Lamp")),
            ISymbolManager::Link::current);
}

TEST_F(SymbolsInUse, ALibraryTellsWhatPartsItsSymbolsAre) {
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string path = (program.home() / "Screws.nsl").string();
  const std::string name = definition().GetName();
  WVGDoc& original = drawing();
  ASSERT_TRUE(program.command(cmd::selectAll));
  // Writes the number on what is selected in the original, then saves the library over the former
  // one, so that the other drawing has something newer to fetch.
  const auto call = [&](const char* number) {
    ASSERT_TRUE(LogObjectDataModifyData(original, "Article", number));
    ASSERT_TRUE(manager.SaveLibrary(original, path));
  };
  ASSERT_TRUE(LogObjectDataFieldCreate(original, {.name = "Article"}));
  call("M8");
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  const WNodeHandle screw = *manager.PlaceSymbol(drawing(), name, path, {});
  const WNodeHandle own = *manager.PlaceSymbol(drawing(), name, path, {100'000, 0});
  // Gives an empty text where the place has no such entry, so a missing number fails the
  // comparison instead of stopping the test.
  const auto article = [&](const WNodeHandle& place) {
    const auto said = dataOf(*drawing().version().find(place.GetStaticID()), "Article");
    return said ? said->text : std::string();
  };
  EXPECT_EQ(article(screw), "M8");
  // The field itself has come along with the symbol; nobody created it in this drawing.
  EXPECT_TRUE(findField(drawing().version(), "Article"));
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {own}}, "Article", "M8 black"));
  // An entry of its own in another field must not cut this place off from the library's Article,
  // which is to become M10 below.
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {screw}}, "Quantity", "4"));
  call("M10");
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::outdated);
  ASSERT_TRUE(manager.UpdateLink(definition()));
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::current);
  EXPECT_EQ(article(screw), "M10");
  // This place was given its own Article, so the update leaves it alone.
  EXPECT_EQ(article(own), "M8 black");

  // There somebody has opened it, and changed what lies on its page.
  ASSERT_TRUE(LogObjectDataModifyData(original, "Article", "M12"));
  // Written by the ordinary saving of a drawing and not by SaveLibrary; the update must find M12
  // all the same.
  ASSERT_TRUE(original.DoSave(path));
  ASSERT_TRUE(manager.UpdateLink(definition()));
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::current);
  EXPECT_EQ(article(screw), "M12");
}

TEST_F(SymbolsInUse, ALibraryTellsWhatWasReplacedInAllOfItsSymbols) {
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string path = (program.home() / "Screws.nsl").string();
  SYMBOLDEFPROP older;
  ASSERT_TRUE(SymbolInfoHelper::GetDefinitionProp(definition(), older));
  // Set back before the first saving, so that the replacement below gets a time that differs from
  // the one the other drawing has taken over.
  older.time -= 60;
  ASSERT_TRUE(SymbolInfoHelper::PutDefinitionProp(definition(), older));
  ASSERT_TRUE(manager.SaveLibrary(drawing(), path));
  WVGDoc& original = drawing();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  ASSERT_TRUE(manager.PlaceSymbol(drawing(), older.name, path, {}));

  finding::OutlineReplacement wider;
  wider.to.width = {{{unitsPerMillimetre, true}}};
  std::vector<document::NodeId> lines;
  // The ids are gathered from the whole drawing, so the replacement changes the symbol without
  // anybody opening it. The definition must count as changed nevertheless.
  for (const Node* const each : everything(original.version())) lines.push_back(each->id);
  ASSERT_TRUE(ApplyReplacement(original, wider, lines));
  ASSERT_TRUE(manager.SaveLibrary(original, path));
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::outdated);
  ASSERT_TRUE(manager.UpdateLink(definition()));
  EXPECT_EQ(manager.CheckLink(definition()), ISymbolManager::Link::current);
  // Taken once more, it is still as old as there.
  SYMBOLDEFPROP there, here;
  ASSERT_TRUE(manager.UpdateLink(definition()));
  ASSERT_TRUE(
      SymbolInfoHelper::GetDefinitionProp(SymbolHelper::GetDefinitions(original).front(), there));
  ASSERT_TRUE(SymbolInfoHelper::GetDefinitionProp(definition(), here));
  // An update hands over the library's time and not the moment of updating.
  EXPECT_EQ(here.time, there.time);
}

TEST_F(SymbolsInUse, OneThatWasMadeOfAPartTellsTheNumberThatThisHasGot) {
  const auto call = [&](const document::Nodes& objects, const char* number) {
    ASSERT_TRUE(LogObjectDataModifyData({drawing(), objects}, "Part number", number));
  };
  const auto numberOf = [&](const WNodeHandle& place) {
    const auto said = dataOf(*drawing().version().find(place.GetStaticID()), "Part number");
    return said ? said->text : std::string();
  };
  // Turns the symbol from the fixture back into plain objects, because here the part needs its
  // number before it becomes a symbol.
  ASSERT_TRUE(program.command(cmd::selectAll) && program.command(cmd::revertSymbol));
  call(drawing().TreeMgr()->selectedNodes(), "A1");
  const WNodeHandle place = *LogSymbolCreate(drawing(), "Screw");
  const WNodeHandle symbol = SymbolHelper::GetSymbolDefinitionFromSymbolInstance(place);
  const WNodeHandle other = *LogSymbolPlace(drawing(), symbol, {}),
                    black = *LogSymbolPlace(drawing(), symbol, {});
  // This place now has a number of its own and must keep it through all that follows.
  call({black}, "A1 black");
  ASSERT_TRUE(LogInsetraStartEdit(drawing(), place) && program.command(cmd::selectAll));
  // Changed inside the open symbol: the places that still had its number follow to A2.
  call(drawing().TreeMgr()->selectedNodes(), "A2");
  ASSERT_TRUE(LogInsetraStopEdit(drawing()));
  EXPECT_EQ(numberOf(place), "A2");
  EXPECT_EQ(numberOf(other), "A2");
  EXPECT_EQ(numberOf(black), "A1 black");
  // Changed from outside, at the two places that followed. The next new place must say A3 although
  // A2 was the last number given inside.
  call({place, other}, "A3");
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {place, other, black}}, "Quantity", "4"));
  const WNodeHandle last = *LogSymbolPlace(drawing(), symbol, {});
  EXPECT_EQ(numberOf(last), "A3") << "none says A2 any more";
  // Quantity belongs to the single places: even though all three say 4, a new one starts without
  // it.
  EXPECT_FALSE(dataOf(*drawing().version().find(last.GetStaticID()), "Quantity"));
}

TEST_F(SymbolsInUse, OneThatFollowsItsLibraryNoMoreStaysWhenOthersAreUpdated) {
  ISymbolManager& manager = ISymbolManager::instance();
  const std::string path = (program.home() / "Screws.nsl").string();
  const std::string name = definition().GetName();
  ASSERT_TRUE(program.command(cmd::selectAll));
  // Wraps the fixture's symbol in another, so that the library holds one symbol inside the other
  // and placing Outer brings both along.
  ASSERT_TRUE(LogSymbolCreate(drawing(), "Outer"));
  ASSERT_TRUE(manager.SaveLibrary(drawing(), path));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  program.settle();
  ASSERT_TRUE(manager.PlaceSymbol(drawing(), "Outer", path, {}));
  const WNodeHandle inner = SymbolHelper::FindDefinition(drawing(), name);
  const WNodeHandle outer = SymbolHelper::FindDefinition(drawing(), "Outer");
  SYMBOLDEFPROP older;
  ASSERT_TRUE(SymbolInfoHelper::GetDefinitionProp(inner, older));
  older.time -= 60;
  ASSERT_TRUE(SymbolInfoHelper::PutDefinitionProp(inner, older));
  // Outer itself has not been touched; the older symbol within it is enough to make it outdated.
  EXPECT_EQ(manager.CheckLink(outer), ISymbolManager::Link::outdated);
  // The id of a part inside the inner definition. Were its contents exchanged by the update, this
  // id would be gone, which the last line checks.
  const document::NodeId part = drawing().version().find(inner.GetStaticID())->children.front();
  ASSERT_TRUE(manager.BreakLink(inner));
  // Without its link the inner symbol no longer counts, however old it is, and Outer is current
  // again.
  EXPECT_EQ(manager.CheckLink(outer), ISymbolManager::Link::current);
  ASSERT_TRUE(manager.UpdateLink(outer));
  EXPECT_TRUE(drawing().version().find(part));
}

TEST_F(SymbolsInUse, ASymbolThatOnlyOthersShowIsInUse) {
  ISymbolManager& manager = ISymbolManager::instance();
  const WNodeHandle inner = definition();
  // Counts anew at each call. A place inside another definition counts just like one on the page.
  const auto places = [&] { return manager.CountPlaces(drawing().version(), inner.GetStaticID()); };
  EXPECT_EQ(places(), 1u);
  const auto outer = LogSymbolCreate(drawing(), "Outer");
  ASSERT_TRUE(outer);
  // The place has moved from the page into Outer, so the count stays at 1.
  EXPECT_EQ(places(), 1u);
  ASSERT_TRUE(LogObjectDelete({drawing(), {*outer}}));
  // No place of Outer is left, but its definition still shows the inner symbol. The count falls to
  // 0 when that definition is deleted too.
  EXPECT_EQ(places(), 1u);
  ASSERT_TRUE(LogSymbolDelete({drawing(), {SymbolHelper::FindDefinition(drawing(), "Outer")}}));
  EXPECT_EQ(places(), 0u);
}
