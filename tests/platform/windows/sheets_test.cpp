/*
 * Runs tabbed sheets, a wizard, a sheet with a tree and a page on its own as modal dialogs, and
 * checks which page is in front and what the pages keep. Each test sets a script before DoModal;
 * the script plays the user with keys and clicks, and calls settle where their effect must have
 * arrived before it goes on. The shared pages belong to the fixture, so a test can steer them
 * while the sheet is open and read them after it has closed. Places of windows go to a file that
 * is removed before each test.
 */
#include "base/Folders.h"
#include "names/texts/start.h"
#include "platform/windows/OpenDialogs.h"
#include "windows/Keys.h"
#include "windows/controls/CTabCtrl.h"
#include "windows/controls/WCtrlContainerList.h"
#include "windows/dialogs/WNubixTreeCtrlSheet.h"
#include "windows/dialogs/WPropertySheet.h"
#include "windows/dialogs/WindowPositions.h"
#include "windows/native/TestInput.h"

namespace {

constexpr int nameField = 100;

// name follows the text field through DDX_Text and stored is set only in OnOK, so a test can tell
// what was typed from what was applied.
struct Page : WPropertyPage {
  explicit Page(int id) : WPropertyPage(id, texts::programName) {}

  std::string name;
  std::string stored;
  bool mayLeave = true;
  // What OnWizardNext answers: -1 stays on the page, and the template id of a page leads to that
  // page.
  int next = 0;

  std::filesystem::path templateFile() const override { return drawn("page.ui"); }
  void DoDataExchange(CDataExchange& dx) override { DDX_Text(dx, nameField, name); }
  bool OnKillActive() override { return WPropertyPage::OnKillActive() && mayLeave; }
  void OnOK() override { stored = name; }
  int OnWizardNext() override { return next; }
};

class Sheets : public OpenDialogs {
 protected:
  void SetUp() override {
    OpenDialogs::SetUp();
    const auto places = folders::temporary() / "windows.ini";
    // Positions kept by an earlier test or run would move the sheets and choose their pages, so
    // the file goes before it is named as the place to keep them.
    std::filesystem::remove(places);
    windowPositions::keepIn(places);
  }

  Page first{1}, second{2}, third{3};
};

void clickTab(CTabCtrl& tabs, int index) {
  const PixelRect tab = tabs.GetItemRect(index);
  test_input::click(tabs, {tab.left + 5, tab.top + 5});
}

}  // namespace

TEST_F(Sheets, APageIsLeftOnlyWithSoundValuesAndOkStoresAllThatWereSeen) {
  Scripted<WPropertySheet> sheet(texts::programName);
  for (Page* page : {&first, &second, &third}) sheet.AddPage(*page);
  sheet.script = [&] {
    settle();
    auto& tabs = *sheet.GetDlgItem<CTabCtrl>(sheetTabs);
    const CWnd& apply = *sheet.GetDlgItem(ID_APPLY_NOW);
    EXPECT_FALSE(apply.IsWindowEnabled());
    test_input::type(sheet, "Shaft");
    EXPECT_TRUE(apply.IsWindowEnabled()) << "after what the user sets, without a word of the page";
    first.mayLeave = false;
    clickTab(tabs, 1);
    settle();
    EXPECT_EQ(sheet.GetActivePage(), &first);
    // The click was on the tab control itself, so its selection must be brought back along with
    // the page.
    EXPECT_EQ(tabs.GetCurSel(), 0);

    first.mayLeave = true;
    clickTab(tabs, 1);
    settle();
    EXPECT_EQ(sheet.GetActivePage(), &second);

    second.SetDlgItemText(nameField, "Wheel");
    test_input::click(*sheet.GetDlgItem(ID_APPLY_NOW), {10, 10});
    settle();
    EXPECT_EQ(second.stored, "Wheel");
    EXPECT_FALSE(second.IsModified());
    EXPECT_FALSE(apply.IsWindowEnabled());
    // Not applied, so only OK can store it: stored still holds Wheel until then.
    second.SetDlgItemText(nameField, "Gear");
    test_input::click(*sheet.GetDlgItem(IDOK), {10, 10});
  };
  EXPECT_EQ(sheet.DoModal(), IDOK);
  EXPECT_EQ(first.stored, "Shaft");
  EXPECT_EQ(second.stored, "Gear");
  EXPECT_EQ(third.stored, "");
}

TEST_F(Sheets, APageIsADialogWhereItStandsAlone) {
  struct Alone : Scripted<WPropertyPage> {
    using Scripted::Scripted;
    std::string name;
    std::filesystem::path templateFile() const override { return drawn("page.ui"); }
    void DoDataExchange(CDataExchange& dx) override { DDX_Text(dx, nameField, name); }
  } page(1);
  page.script = [&] {
    test_input::type(page, "Shaft");
    test_input::key(page, VK_RETURN);
  };
  EXPECT_EQ(page.DoModal(), IDOK);
  EXPECT_EQ(page.name, "Shaft");
}

TEST_F(Sheets, ComeBackWhereTheyWereUnlessToldOtherwise) {
  // A told of -1 names no page. The first sheet has nothing kept and opens at 0, the second at 2,
  // where the first was left, and the third at 1 because it is told so.
  struct {
    int told;
    int opens;
  } const cases[] = {{-1, 0}, {-1, 2}, {1, 1}};
  PixelRect left;
  for (const auto& [told, opens] : cases) {
    Scripted<WPropertySheet> sheet(texts::programName, nullptr, told);
    for (Page* page : {&first, &second, &third}) sheet.AddPage(*page);
    sheet.script = [&] {
      settle();
      EXPECT_EQ(sheet.GetActiveIndex(), opens);
      // Empty in the first round, when there is no earlier place to compare with.
      if (!left.isEmpty()) {
        EXPECT_EQ(sheet.GetWindowRect(), left);
      }
      sheet.SetActivePage(2);
      sheet.MoveWindow({40, 50, 540, 450});
      left = sheet.GetWindowRect();
      sheet.EndDialog(IDOK);
    };
    sheet.DoModal();
  }
}

TEST_F(Sheets, AWizardGoesWhereItsPagesSay) {
  Scripted<WPropertySheet> wizard(texts::programName, nullptr, 0);
  for (Page* page : {&first, &second, &third}) wizard.AddPage(*page);
  wizard.SetWizardMode();
  wizard.script = [&] {
    settle();
    const auto press = [&](int button) {
      test_input::click(*wizard.GetDlgItem(button), {10, 10});
      settle();
      return wizard.GetActivePage();
    };
    wizard.SetWizardButtons(PSWIZB_NEXT);
    first.next = -1;
    EXPECT_EQ(press(ID_WIZNEXT), &first);
    first.next = third.templateId();
    EXPECT_EQ(press(ID_WIZNEXT), &third);
    wizard.SetWizardButtons(PSWIZB_BACK | PSWIZB_FINISH);
    // Back goes by the order of the pages and not by those visited: second was passed over on the
    // way to third.
    EXPECT_EQ(press(ID_WIZBACK), &second);
    press(ID_WIZFINISH);
  };
  EXPECT_EQ(wizard.DoModal(), ID_WIZFINISH);
}

TEST_F(Sheets, ATreeShowsThePageOfAnEntryOrTheFirstBelowAHeading) {
  struct Options : Scripted<WNubixTreeCtrlSheet> {
    using Scripted::Scripted;
    Page* pages[3];
    HTREEITEM heading;
    bool OnInitDialog() override {
      InsertTreeCtrlItem("General", TVI_ROOT, pages[0]);
      // A heading without a page of its own shows that of the first entry below it, here second.
      heading = InsertTreeCtrlItem("Document");
      InsertTreeCtrlItem("Grid", heading, pages[1]);
      InsertTreeCtrlItem("Rulers", heading, pages[2]);
      return Scripted::OnInitDialog();
    }
  } sheet(texts::programName);
  // OnInitDialog reads these, so they must be set before DoModal.
  sheet.pages[0] = &first, sheet.pages[1] = &second, sheet.pages[2] = &third;
  sheet.script = [&] {
    settle();
    EXPECT_EQ(sheet.GetActivePage(), &first);
    CTreeCtrl& tree = *sheet.GetTreeCtrl();
    tree.SetFocus();
    test_input::key(sheet, VK_DOWN);
    settle();
    EXPECT_EQ(sheet.GetActivePage(), &second);
    EXPECT_EQ(tree.GetItemText(tree.GetSelectedItem()), "Document");
    test_input::key(sheet, VK_DOWN);
    settle();
    EXPECT_EQ(sheet.GetActivePage(), &second) << "none of them is skipped";
    second.mayLeave = false;
    test_input::key(sheet, VK_DOWN);
    settle();
    EXPECT_EQ(sheet.GetActivePage(), &second);
    // The refused step to Rulers also takes the selection back, so tree and page still agree.
    EXPECT_EQ(tree.GetItemText(tree.GetSelectedItem()), "Grid");
    sheet.EndDialog(IDCANCEL);
  };
  sheet.DoModal();
}

TEST_F(Sheets, ATableTakesTicksTextsAndChoicesInPlace) {
  constexpr int table = 101;
  struct Layers : Page {
    using Page::Page;
    std::vector<std::pair<int, int>> changed;
    const MessageMap& GetMessageMap() const override {
      // Adds to the map of Page, and notes column before row: {2, 1} is the third column of the
      // second row.
      static const auto map = MessageMapOf<Layers>(Page::GetMessageMap())
                                  .notify(GRN_CELLCHANGED, table, [](Layers& self, NMGRID& cell) {
                                    self.changed.emplace_back(cell.column, cell.row);
                                  });
      return map;
    }
  } page(1);
  Scripted<WPropertySheet> sheet(texts::programName);
  sheet.AddPage(page);
  sheet.script = [&] {
    settle();
    auto& layers = *page.GetDlgItem<WCtrlContainerList>(table);
    layers.AddColumns({{"", GridColumn::Kind::checkBox, 40},
                       {"Name", GridColumn::Kind::editedText},
                       {"Pen", GridColumn::Kind::choice, 80, [](int) {
                          return std::vector<std::string>{"Fine", "Bold"};
                        }}});
    layers.AppendRows(2);
    layers.SetCell(0, 1, {"", 1});
    layers.SetCell(1, 1, {"Axes"});
    layers.SetCell(2, 1, {"Fine"});
    // Cells set from code tell nothing, so changed holds only what the user does below.
    EXPECT_TRUE(page.changed.empty());

    layers.SetFocus();
    layers.SetCurrentSelection(0, 1);
    test_input::key(sheet, VK_SPACE);
    layers.SetCurrentSelection(1, 1);
    test_input::type(sheet, "Hidden");
    test_input::key(sheet, VK_RETURN);
    settle();
    layers.BeginEdit(2, 1);
    // Down goes from Fine to Bold, and the choice counts without Return.
    test_input::key(sheet, VK_DOWN);
    settle();
    EXPECT_EQ(layers.GetCell(0, 1).state, 0);
    EXPECT_EQ(layers.GetCell(1, 1).text, "Hidden");
    EXPECT_EQ(layers.GetCell(2, 1).text, "Bold");
    EXPECT_EQ(page.changed, (std::vector<std::pair<int, int>>{{0, 1}, {1, 1}, {2, 1}}));
    sheet.EndDialog(IDCANCEL);
  };
  EXPECT_EQ(sheet.DoModal(), IDCANCEL);
}
