// The panel and the table of object data: values are typed, exchanged with spreadsheets and
// printed.
#include <gmock/gmock.h>

#include "TestData.h"
#include "application/DefaultFields.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/operations/Arranging.h"
#include "document/operations/ObjectData.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "document/operations/Symbols.h"
#include "document/operations/TimeLines.h"
#include "effects/blend/KeyFrames.h"
#include "effects/shadow/Shadow.h"
#include "harness/OpenDrawing.h"
#include "harness/User.h"
#include "module/frame/DockerEvents.h"
#include "module/objectmanager/DataTable.h"
#include "module/objectmanager/ObjectDataRows.h"
#include "module/objectmanager/TablePages.h"
#include "names/commands.h"
#include "names/dialogs/DataFields.h"
#include "names/dialogs/DataSheet.h"
#include "names/dialogs/FieldFormat.h"
#include "names/dialogs/ObjectData.h"
#include "names/dialogs/Print.h"
#include "src/frame/Shapes.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/CSheetCtrl.h"
#include "windows/transfer/COleDataObject.h"
#include "windows/transfer/COleDataSource.h"

using testing::ElementsAre;

namespace {

// Opens a sample drawing whose parts, such as Flange, Bearing and Cover, carry data, and checks
// the panel, the table dialog, the clipboard, printing and the default fields against it. Tests
// choose parts by name, work through real dialogs and keys or through the Log operations, and then
// read the result back from the document's current version. Table rows run from the front object
// to the back one: cover, bearing, flange. Columns and panel rows are numbered by the field's
// place in the document, from 0.
class ObjectDataPanel : public WithShapes {
 protected:
  ObjectDataPanel() {
    EXPECT_TRUE(openDrawing(*program, std::string(testData) + "/../../../samples/bearing.plx"));
    program->settle();
  }
  // Looks among the children of the layer that is active at the time of the call. If several share
  // the name the last one wins, and if none has it the handle comes back empty.
  WNodeHandle part(const std::string& name) {
    WNodeHandle found;
    drawing().version().forEachChild(
        *drawing().version().find(drawing().version().data().activeLayer),
        [&](const document::Node& each) {
          if (each.name() == name) found = drawing().handle(each);
        });
    return found;
  }
  // Gives the text as it is shown, with its format, from the version current at the call, so it
  // follows undo. Both lookups are dereferenced unchecked: the object must exist and the field
  // name must be known.
  std::string said(const WNodeHandle& object, const std::string& field) {
    const document::Version& version = drawing().version();
    return shownData(version, *version.find(object.GetStaticID()), *findField(version, field));
  }
  void selectParts(const std::vector<std::string>& names) {
    document::Selection selection;
    for (const std::string& name : names) selection.add(part(name).GetStaticID());
    // Replaces the former selection instead of adding to it.
    drawing().TreeMgr()->restore(selection);
    program->settle();
  }
};

}  // namespace

TEST_F(ObjectDataPanel, ShowsAndChangesWhatTheSelectedObjectSays) {
  ASSERT_TRUE(frame().showDocker(dockerIds::objectData, true));
  selectParts({"Bearing"});
  auto& panel = dynamic_cast<WDrawDockPPage&>(*frame().dockerWindow(dockerIds::objectData));
  auto& list = *panel.GetDlgItem<CRowsCtrl>(dialogs::ObjectData::fields);
  // Material is the fourth field, and column 1 of the list holds the values.
  constexpr RowId material = 3;
  list.EditCell(material, 1);
  test_input::type(list, "Ceramic");
  test_input::key(list, VK_RETURN);
  program->settle();
  EXPECT_EQ(said(part("Bearing"), "Material"), "Ceramic");
  EXPECT_TRUE(program->command(cmd::undo));
  EXPECT_EQ(said(part("Bearing"), "Material"), "Chrome steel");

  // Typing alone begins to edit the chosen field, whatever its letters mean elsewhere.
  list.SelectRows({material});
  list.SetFocus();
  test_input::type(list, "Hard rubber");
  test_input::key(list, VK_RETURN);
  program->settle();
  EXPECT_EQ(said(part("Bearing"), "Material"), "Hard rubber");
  // What is typed behind Enter is for the next one.
  test_input::type(list, "7");
  // Enter has moved the choice on to the next field, so the 7 must not overwrite Material.
  test_input::key(list, VK_RETURN);
  program->settle();
  EXPECT_EQ(said(part("Bearing"), "Material"), "Hard rubber");
}

TEST_F(ObjectDataPanel, TheTableCallsObjectsWithoutNamesAsTheTreeDoes) {
  // A curve inside the flange that has no name of its own.
  const RowId curve = part("Flange").GetBelow().GetStaticID();
  objectmanager::DataTable table(drawing());
  table.list({curve}, 0);
  constexpr int name = 1;
  const RowCell cell = table.cell(curve, name);
  EXPECT_EQ(cell.text, "Curve");
  // The word is only a faint substitute: editing the cell starts from an empty text, so "Curve"
  // cannot become the name by accident.
  EXPECT_TRUE(cell.isFaint);
  EXPECT_EQ(cell.edited, "");
}

TEST_F(ObjectDataPanel, TheTableGoesThroughTheClipboardAndOnlyWhereItBelongs) {
  selectParts({"Flange", "Bearing", "Cover"});
  const WNodeHandle flange = part("Flange"), bearing = part("Bearing"), cover = part("Cover");
  // Counted before the dialog opens, to show afterwards that the whole visit added a single step.
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet);
        constexpr int materials = 3, prices = 5, callouts = 7;
        // The cover lies in front of the others.
        const SheetCell first{cover.GetStaticID(), materials};
        // The second corner has no object as its row, which means the line of totals, so the copy
        // covers the three parts and their sums.
        sheet.SelectCells(first, {document::noNode, prices});
        dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::copyCells);
        const std::string copied = COleDataObject::clipboard().text();
        EXPECT_THAT(copied, testing::HasSubstr("Cast iron\t0.94\t18.5"));
        // The totals have no material, hence the leading tab. The masses add up as 0.94 + 0.11 +
        // 0.06 = 1.11.
        EXPECT_THAT(copied, testing::HasSubstr("\t1.11\t29.6"));

        // Cells that look empty clear, surplus ones have no place, and totals are no object's.
        COleDataSource data;
        // From the cover's callout downwards, A lands on the cover, the blank clears the bearing
        // and X reaches the flange. Y would fall on the totals and Z below them, and B and C lie
        // to the right of the block's one usable column.
        data.CacheData(formats::text, "A\tB\tC\r\n \r\nX\r\nY\r\nZ\r\n");
        data.SetClipboard();
        sheet.SelectCells({cover.GetStaticID(), callouts}, {cover.GetStaticID(), callouts});
        // The cursor goes along with what is marked, but a block begins at its first cell.
        test_input::key(sheet, VK_DOWN, {.shift = true});
        // Two cells are marked and the cursor now stands on the bearing, yet A must still go to
        // the cover.
        EXPECT_EQ(sheet.selectedCells().size(), 2u);
        dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::paste);

        test_input::key(sheet, VK_LEFT, {.control = true});
        // Control with an arrow key jumps to the end of the row. With shift it marks the way
        // there, one cell for each field.
        EXPECT_EQ(sheet.currentCell().column, 0);
        test_input::key(sheet, VK_RIGHT, {.control = true, .shift = true});
        EXPECT_EQ(sheet.selectedCells().size(), drawing().version().data().dataFields->size());
      },
      IDCLOSE);
  EXPECT_EQ(said(cover, "Callout"), "A");
  // Asks for the stored entry instead of the shown text, since a cleared cell must leave no entry
  // behind, not an empty one.
  EXPECT_FALSE(dataOf(*drawing().version().find(bearing.GetStaticID()), "Callout"));
  EXPECT_EQ(said(flange, "Callout"), "X");
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps + 1);
  EXPECT_EQ(drawing().selection().size(), 3u);
}

TEST_F(ObjectDataPanel, OneCopiedValueGoesIntoAllMarkedCells) {
  selectParts({"Flange", "Bearing", "Cover"});
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        COleDataSource data;
        // One value with a line end still counts as a single cell. It fills the marking, here the
        // cover and the bearing, while a larger block is laid out once from its first cell.
        data.CacheData(formats::text, "Brass\r\n");
        data.SetClipboard();
        constexpr int materials = 3;
        dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet)
            ->SelectCells({part("Cover").GetStaticID(), materials},
                          {part("Bearing").GetStaticID(), materials});
        dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::paste);
      },
      IDCLOSE);
  EXPECT_EQ(said(part("Cover"), "Material"), "Brass");
  EXPECT_EQ(said(part("Bearing"), "Material"), "Brass");
  EXPECT_EQ(said(part("Flange"), "Material"), "Cast iron");
}

TEST_F(ObjectDataPanel, AColumnThatIsGivenAFormatForNumbersHasATotal) {
  ASSERT_TRUE(LogObjectDataFieldCreate(drawing(), {.name = "Power"}));
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {part("Cover")}}, "Power", "1.5"));
  selectParts({"Cover"});
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        // A new field is appended, so its column is the last one.
        const int power = int(drawing().version().data().dataFields->size()) - 1;
        const SheetCell cell{part("Cover").GetStaticID(), power};
        dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet)->SelectCells(cell, cell);
        // The answer is prepared before the command is sent, because the format dialog opens while
        // that message is still being handled.
        UserAbove user(dialog);
        user.inDialog([](CDialog& format) {
          format.SetDlgItemText(dialogs::FieldFormat::own, "0.00 kW");
          format.SendMessage(WM_COMMAND, IDOK);
        });
        dialog.SendMessage(WM_COMMAND, cmd::dataFieldFormat);
      },
      IDCLOSE);
  objectmanager::DataTable table(drawing());
  table.list({part("Cover").GetStaticID()}, 0);
  const int power = int(table.fields().size()) - 1;
  // The last row at the top level is the total. The field had no format when the value was
  // entered; with "0.00 kW" the text 1.5 counts as a number and shows two decimals.
  EXPECT_EQ(table.cell(table.rowsIn(topRow).back(), power).text, "1.50 kW");
}

TEST_F(ObjectDataPanel, ThePastedTableTellsWhatIsNoDate) {
  ASSERT_TRUE(LogObjectDataFieldCreate(drawing(), {.name = "Valid", .format = "dd.MM.yyyy"}));
  selectParts({"Flange", "Cover"});
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        COleDataSource data;
        // The first line meets the cover and is no date, the second meets the flange and is one.
        // The bad line must be reported without keeping the good one out.
        data.CacheData(formats::text, "soon\r\n2026-04-05\r\n");
        data.SetClipboard();
        auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet);
        const int valid = int(drawing().version().data().dataFields->size()) - 1;
        const SheetCell first{part("Cover").GetStaticID(), valid};
        sheet.SelectCells(first, first);
        UserAbove user(dialog);
        // Has to be arranged before the paste, which brings up the message about the value that is
        // no date.
        user.answers("no date", IDOK);
        dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::paste);
      },
      IDCLOSE);
  // Typed as year, month and day, but shown in the field's own format.
  EXPECT_EQ(said(part("Flange"), "Valid"), "05.04.2026");
}

TEST_F(ObjectDataPanel, TheTableIsPrintedOnMorePagesThanTheDrawingHas) {
  // Each round doubles what is there, so four rounds make sixteen of each object.
  for (int i = 0; i < 4; ++i) {
    ASSERT_TRUE(program->command(cmd::selectAllObjects));
    ASSERT_TRUE(program->command(cmd::duplicate));
  }
  ASSERT_TRUE(program->command(cmd::selectAllObjects));
  program->settle();
  constexpr std::size_t rowsOfPage = 48;
  // Makes sure that the table needs more sheets than the drawing has pages; otherwise the sheet
  // count below would prove nothing.
  ASSERT_GT(drawing().selection().size(), rowsOfPage * drawing().version().pages().size());
  // The table has no frames.
  for (const WNodeHandle& each : drawing().handles(drawing().selection().ids()))
    ASSERT_TRUE(LogObjectTimeLine(each, {.start = 1, .end = 3}));
  User user(frame());
  // Posted, not sent, so that this callback returns before the printing starts and the next ones
  // can answer the dialogs that follow. The time lines set above must not alter the number of
  // sheets.
  user.inDialog([](CDialog& table) { table.PostMessage(WM_COMMAND, dialogs::DataSheet::print); })
      .inDialog([](CDialog& options) { options.SendMessage(WM_COMMAND, IDOK); })
      .inDialog([](CDialog& print) {
        EXPECT_THAT(print.GetDlgItemText(dialogs::Print::captionLabel),
                    testing::StartsWith("Sheet 1 of 14,"));
        print.SendMessage(WM_COMMAND, IDCANCEL);
      })
      .cancels();
  EXPECT_TRUE(program->command(cmd::objectDataTable));
}

TEST_F(ObjectDataPanel, WhatIsTypedIntoACellComesBeforeTheButtons) {
  selectParts({"Flange"});
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet);
        sheet.SetFocus();
        test_input::type(sheet, "BU-7");
        program->settle();
        // The typed text has not been confirmed with Enter. The button must first put it into the
        // cell, or the old part number would be copied.
        dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::copyCells);
        EXPECT_EQ(COleDataObject::clipboard().text(), "BU-7\r\n");
      },
      IDCLOSE);
  EXPECT_EQ(said(part("Flange"), "Part number"), "BU-7");
}

TEST_F(ObjectDataPanel, EnterLeadsToTheNextRowAndTheLineAboveTakesValuesToo) {
  selectParts({"Flange", "Bearing", "Cover"});
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet);
        // The cell on which the table opens: the part number of the frontmost object, here the
        // cover.
        const SheetCell first = sheet.currentCell();
        program->settle();
        sheet.SetFocus();
        // Enter goes down a row after each value, so A, B and C reach the cover, the bearing and
        // the flange.
        for (const char* value : {"A", "B", "C"}) {
          test_input::type(sheet, value);
          test_input::key(sheet, VK_RETURN);
          program->settle();
        }
        sheet.SelectCells(first, first);
        CWnd& line = *dialog.GetDlgItem(dialogs::DataSheet::cellText);
        line.SetFocus();
        // The line holds the text of the chosen cell and typing continues it, so the 2 turns A
        // into A2.
        test_input::type(line, "2");
        test_input::key(line, VK_RETURN);
        program->settle();
        // Enter in the line hands the keyboard back to the sheet, so the next value can be typed
        // there.
        EXPECT_TRUE(sheet.HasFocus());
      },
      IDCLOSE);
  EXPECT_EQ(said(part("Cover"), "Part number"), "A2");
  EXPECT_EQ(said(part("Bearing"), "Part number"), "B");
  EXPECT_EQ(said(part("Flange"), "Part number"), "C");
}

TEST_F(ObjectDataPanel, AGroupKeepsItsValueWhereItsMembersHaveNone) {
  document::DataField mass = *document::findField(drawing().version(), "Mass");
  // Changed in a copy and written back as a whole definition, since versions are read and not
  // altered in place.
  mass.sumsMembers = true;
  ASSERT_TRUE(LogObjectDataFieldDef(drawing(), mass));
  const WNodeHandle bearing = part("Bearing");
  // No member has a mass yet, so the group's own value stands.
  EXPECT_EQ(said(bearing, "Mass"), "0.11 kg");
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {bearing.GetBelow()}}, "Mass", "0.5"));
  // As soon as one member has a mass, the sum of the members replaces the group's own 0.11.
  EXPECT_EQ(said(bearing, "Mass"), "0.50 kg");
  // So has a symbol, but what it says itself counts.
  const WNodeHandle symbol = *LogSymbolCreate({drawing(), {bearing, part("Cover")}}, "Unit");
  // 0.50 from the bearing's member and 0.06 from the cover.
  EXPECT_EQ(said(symbol, "Mass"), "0.56 kg");
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {symbol}}, "Mass", "3"));
  EXPECT_EQ(said(symbol, "Mass"), "3.00 kg");
  // A rollover shows it once more in each of its states.
  select({symbol.GetStaticID()});
  ASSERT_TRUE(program->command(cmd::createRollover));
  // The states hold the symbol several times, but it is one part: the mass stays 3.00 and is not
  // multiplied.
  EXPECT_EQ(said(drawing().TreeMgr()->FirstSelected(), "Mass"), "3.00 kg");
}

TEST_F(ObjectDataPanel, WhateverBecomesOfAnObjectItIsOnePart) {
  document::DataField mass = *document::findField(drawing().version(), "Mass");
  mass.sumsMembers = true;
  ASSERT_TRUE(LogObjectDataFieldDef(drawing(), mass));
  const WNodeHandle plate = drawing().handle(draw()), other = drawing().handle(draw());
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {plate}}, "Mass", "0.5"));
  // The second key frame is an object of its own in the document, yet it stands for the same
  // plate.
  const auto last = LogKeyFrameInsert({drawing(), {plate}}, 5);
  ASSERT_TRUE(last);
  const auto group = LogGroup({drawing(), {plate, other}});
  ASSERT_TRUE(group);
  // The plate counts once although two key frames carry it; counted twice, the group would show
  // 1.00 kg.
  EXPECT_EQ(said(*group, "Mass"), "0.50 kg");
  objectmanager::DataTable table(drawing());
  table.list({last->GetStaticID(), plate.GetStaticID()}, 0);
  EXPECT_THAT(table.rowsIn(topRow), testing::SizeIs(2)) << "one part and the total";

  // Its effects say nothing of themselves.
  const WNodeHandle shaded = drawing().handle(draw());
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {shaded}}, "Mass", "0.7"));
  ASSERT_TRUE(LogDropShadowSet({drawing(), {shaded}}, Each<effects::Shadow>::alike({})));
  const document::NodeId shadow =
      effectFor(drawing().version(), node(shaded.GetStaticID()), document::PathType::dropShadow);
  select({shadow});
  // An effect is selected, but the data is that of the object which casts the shadow.
  EXPECT_EQ(objectmanager::dataTarget(drawing())->id, shaded.GetStaticID());
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        const auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet);
        EXPECT_EQ(sheet.currentCell().row, shaded.GetStaticID());
      },
      IDCLOSE);
  // The source is the shadow itself, so copying too has to go from an effect to its object.
  ASSERT_TRUE(LogObjectDataFieldCopy({drawing(), {other}}, drawing().handle(shadow)));
  EXPECT_EQ(said(other, "Mass"), "0.70 kg");
}

TEST_F(ObjectDataPanel, AllIsClearedThatCanBeChanged) {
  const WNodeHandle locked = part("Flange").GetBelow(), member = part("Bearing").GetBelow();
  const WNodeHandle inSymbol = drawing().handle(draw());
  const document::Nodes all{locked, member, inSymbol};
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), all}, "Material", "Brass"));
  // Locked only after it has its value, since a locked object is what the clearing must leave
  // alone.
  ASSERT_TRUE(LogObjectLock({drawing(), {locked}}));
  ASSERT_TRUE(LogSymbolCreate({drawing(), {inSymbol}}, "Screw"));
  User user(frame());
  user.answers("data of all objects", IDOK);
  ASSERT_TRUE(program->command(cmd::clearAllObjectData));
  const document::Version& version = drawing().version();
  std::vector<document::NodeId> talking;
  // Looks through the whole document and not just the active layer, so data left in a group or
  // inside the symbol would be found as well.
  for (const document::Node* const each : everything(version)) {
    if (each->details && each->details->data) talking.push_back(each->id);
  }
  EXPECT_THAT(talking, ElementsAre(locked.GetStaticID()));
}

/// Undo goes where the step was made.
TEST_F(ObjectDataPanel, ClosingTheTableSelectsNothingOnAnotherPage) {
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {part("Cover")}}, "Material", "Brass"));
  ASSERT_TRUE(program->command(cmd::insertPageAfter));
  const WNodeHandle there = drawing().handle(draw());
  ASSERT_TRUE(LogObjectDataModifyData({drawing(), {there}}, "Material", "Brass"));
  // The page of the latest step, to which the undo in the table has to lead.
  const document::NodeId second = drawing().version().data().activePage;
  drawing().GoToPage(0);
  // These parts lie on the first page. Once the undo has gone to the second one, closing the
  // dialog must not select them again.
  selectParts({"Flange", "Cover"});
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) { dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::undo); }, IDCLOSE);
  EXPECT_EQ(drawing().version().data().activePage, second);
  EXPECT_TRUE(drawing().selection().isEmpty());
}

TEST_F(ObjectDataPanel, ABorderIsDraggedWithoutAStepOfTheHistory) {
  selectParts({"Flange", "Bearing"});
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  const auto widthOf = [&](const char* field) {
    return document::findField(drawing().version(), field)->width;
  };
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet);
        const PixelRect cell = sheet.GetCellRect({part("Bearing").GetStaticID(), 0});
        // One pixel beside the first column and eight above the row, which is in the header. This
        // needs the bearing to be in the top row.
        const PixelPoint border{cell.right + 1, cell.top - 8};
        test_input::press(sheet, border);
        for (int x = 10; x <= 60; x += 10) test_input::move(sheet, {border.x + x, border.y});
        test_input::release(sheet, {border.x + 60, border.y});
        program->settle();
      },
      IDCANCEL);
  // The drag covers 60 pixels, which at six pixels a step is ten, so the column started at 16. The
  // width stays although the dialog was cancelled.
  EXPECT_EQ(widthOf("Part number"), 26) << "ten steps of six pixels wider";
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps);
}

TEST_F(ObjectDataPanel, FieldsOfAnotherUsersDrawingStayOutOfNewOnes) {
  // Opens the dialog of fields, chooses a row and clicks one box. It leaves with Cancel, so the
  // click itself must already have taken effect.
  const auto tick = [&](RowId field, int box) {
    inDialog(
        cmd::editDataFields,
        [&](CDialog& dialog) {
          auto& list = *dialog.GetDlgItem<CRowsCtrl>(dialogs::DataFields::fields);
          const PixelRect row = list.GetRowRect(field);
          test_input::click(list, {row.left + 20, (row.top + row.bottom) / 2});
          dialog.GetDlgItem<CButton>(box)->Click();
        },
        IDCANCEL);
  };
  const auto names = [] {
    std::vector<std::string> all;
    // As long as nothing has been kept for new drawings, the usual fields are what they get.
    const auto kept = defaultDataFields();
    for (const document::DataField& each : kept ? *kept : document::usualFields()) {
      all.push_back(each.name);
    }
    return all;
  };
  // Nothing of it is for new drawings, not even what they have by themselves.
  constexpr RowId material = 3, callout = 7;
  // The test is only worth something if Material is not already marked as usual in this drawing.
  ASSERT_FALSE(drawing().version().data().dataFields->at(material).isUsual);
  tick(material, dialogs::DataFields::isForAll);
  EXPECT_THAT(names(), ElementsAre("Part number", "Name", "Quantity", "Material", "Price"));
  tick(callout, dialogs::DataFields::isUsual);
  EXPECT_THAT(names(),
              ElementsAre("Part number", "Name", "Quantity", "Material", "Price", "Callout"));

  // Whatever becomes of it, or is taken back.
  ASSERT_TRUE(LogObjectDataFieldRename(drawing(), "Item", "Callout"));
  EXPECT_EQ(names().back(), "Item");
  // Deleting the field takes it out of the defaults too, and the undo below has to bring it back
  // there as well.
  ASSERT_TRUE(LogObjectDataFieldDelete(drawing(), "Item"));
  EXPECT_EQ(names().back(), "Price");
  ASSERT_TRUE(program->command(cmd::undo));
  EXPECT_EQ(names().back(), "Item");
  // These two take back the renaming and then the tick, after which the defaults end with Price
  // again.
  ASSERT_TRUE(program->command(cmd::undo));
  ASSERT_TRUE(program->command(cmd::undo));
  EXPECT_EQ(names().back(), "Price");
}

TEST(TablePages, LongAndWideTablesGoOnOnFurtherPages) {
  objectmanager::PrintedTable table;
  for (int i = 0; i < 4; ++i) table.columns.push_back({"Column " + std::to_string(i), 700'000});
  for (int i = 0; i < 100; ++i) {
    table.rows.push_back({std::to_string(i + 1), {4, {std::string(200, 'W')}}});
  }
  Progress progress;
  const document::Version pages = pagesOf(table, progress);
  // 48 rows below a header, and two columns beside the numbers.
  ASSERT_EQ(pages.pages().size(), 6u);
  for (const document::Node* page : pages.pages()) {
    const Rect box = pages.paintedBox(*page);
    // The 200 letters in a cell are far too long for its column and must not paint beyond the page
    // or into the margin of 250,000 at the left and the bottom.
    EXPECT_GE(box.left, -1'050'000 + 250'000);
    EXPECT_LE(box.right, 1'050'000);
    EXPECT_GE(box.bottom, -1'485'000 + 250'000);
  }
}
