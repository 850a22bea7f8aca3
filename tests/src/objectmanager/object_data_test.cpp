// The panel and the table of object data: values are typed, exchanged with spreadsheets and
// printed.
#include <gmock/gmock.h>

#include "TestData.h"
#include "document/DataFields.h"
#include "document/DocumentData.h"
#include "document/operations/ObjectData.h"
#include "module/frame/DockerEvents.h"
#include "module/objectmanager/TablePages.h"
#include "module/objectmanager/TableText.h"
#include "names/commands.h"
#include "names/dialogs/DataSheet.h"
#include "names/dialogs/ObjectData.h"
#include "src/frame/Shapes.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/controls/CSheetCtrl.h"
#include "windows/transfer/COleDataObject.h"
#include "windows/transfer/COleDataSource.h"

using objectmanager::TextTable;
using testing::ElementsAre;

namespace {

class ObjectDataPanel : public WithShapes {
 protected:
  ObjectDataPanel() {
    EXPECT_TRUE(program->app().OpenFile(std::string(testData) + "/../../../samples/bearing.plx"));
    program->settle();
  }
  WNodeHandle part(const std::string& name) {
    WNodeHandle found;
    drawing().version().forEachChild(
        *drawing().version().find(drawing().version().data().activeLayer),
        [&](const document::Node& each) {
          if (each.name() == name) found = drawing().handle(each);
        });
    return found;
  }
  std::string said(const WNodeHandle& object, const std::string& field) {
    const document::Version& version = drawing().version();
    return shownData(version, *version.find(object.GetStaticID()), *findField(version, field));
  }
  void selectParts(const std::vector<std::string>& names) {
    document::Selection selection;
    for (const std::string& name : names) selection.add(part(name).GetStaticID());
    drawing().TreeMgr()->restore(selection);
    program->settle();
  }
};

}  // namespace

TEST(TableText, ComesBackWhateverStandsInIt) {
  const TextTable table{{"Flange", "a\tb", "3 \"\"", ""}, {"\"x\"", "two\nlines", "ö", "4"}};
  EXPECT_EQ(objectmanager::fromTabText(objectmanager::toTabText(table)), table);
  EXPECT_EQ(objectmanager::fromDif(objectmanager::toDif(table, "DATA \"1\"")), table);
  // Ragged, and with the line ends of other systems.
  EXPECT_THAT(objectmanager::fromTabText("a\tb\n\nc"),
              ElementsAre(ElementsAre("a", "b"), ElementsAre(""), ElementsAre("c")));
  EXPECT_THAT(
      objectmanager::fromDif("TABLE\n0,1\n\"\"\nDATA\n0,0\n\"\"\n-1,0\nBOT\n0,12.5\nV\n1,0\nx\n"),
      ElementsAre(ElementsAre("12.5", "x")));
  EXPECT_THAT(objectmanager::fromDif("no table"), ElementsAre());
}

TEST_F(ObjectDataPanel, ShowsAndChangesWhatTheSelectedObjectSays) {
  ASSERT_TRUE(frame().showDocker(dockerIds::objectData, true));
  selectParts({"Bearing"});
  auto& panel = dynamic_cast<WDrawDockPPage&>(*frame().dockerWindow(dockerIds::objectData));
  auto& list = *panel.GetDlgItem<CRowsCtrl>(dialogs::ObjectData::fields);
  constexpr RowId material = 3;
  list.EditCell(material, 1);
  test_input::type(list, "Ceramic");
  test_input::key(list, VK_RETURN);
  program->settle();
  EXPECT_EQ(said(part("Bearing"), "Material"), "Ceramic");
  EXPECT_TRUE(program->command(cmd::undo));
  EXPECT_EQ(said(part("Bearing"), "Material"), "Chrome steel");
}

TEST_F(ObjectDataPanel, TheTableGoesThroughTheClipboardAndOnlyWhereItBelongs) {
  selectParts({"Flange", "Bearing", "Cover"});
  const WNodeHandle flange = part("Flange"), bearing = part("Bearing"), cover = part("Cover");
  const std::size_t steps = drawing().GetTransactionMgr()->GetNumUndos();
  inDialog(
      cmd::objectDataTable,
      [&](CDialog& dialog) {
        auto& sheet = *dialog.GetDlgItem<CSheetCtrl>(dialogs::DataSheet::sheet);
        constexpr int materials = 3, prices = 5, callouts = 7;
        const SheetCell first{flange.GetStaticID(), materials};
        sheet.SelectCells(first, {document::noNode, prices});
        dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::copyCells);
        const std::string copied = COleDataObject::clipboard().text();
        EXPECT_THAT(copied, testing::HasSubstr("Cast iron\t0.94\t18.5"));
        EXPECT_THAT(copied, testing::HasSubstr("\t1.11\t29.6"));

        // Empty cells say nothing, surplus ones have no place, and totals are no object's.
        COleDataSource data;
        data.CacheData(formats::text, "A\tB\tC\r\n\r\nX\r\nY\r\nZ\r\n");
        data.SetClipboard();
        sheet.SelectCells({flange.GetStaticID(), callouts}, {flange.GetStaticID(), callouts});
        dialog.SendMessage(WM_COMMAND, dialogs::DataSheet::paste);
      },
      IDCANCEL);
  EXPECT_EQ(said(flange, "Callout"), "A");
  EXPECT_EQ(said(bearing, "Callout"), "2");
  EXPECT_EQ(said(cover, "Callout"), "X");
  EXPECT_EQ(drawing().GetTransactionMgr()->GetNumUndos(), steps + 1);
  EXPECT_EQ(drawing().selection().size(), 3u);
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
    EXPECT_GE(box.left, -1'050'000 + 250'000);
    EXPECT_LE(box.right, 1'050'000);
    EXPECT_GE(box.bottom, -1'485'000 + 250'000);
  }
}
