// Preferences as the options show and keep them.

#include "module/options/Pages.h"
#include "base/Files.h"
#include "framework/Sounds.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/OptionPages.h"
#include "names/commands.h"
#include "names/dialogs/DefaultsPage.h"
#include "names/dialogs/DrawingGeneralPage.h"
#include "names/dialogs/DynamicGuidesPage.h"
#include "names/dialogs/EditingPage.h"
#include "names/dialogs/GeneralPage.h"
#include "names/dialogs/PaperName.h"
#include "names/dialogs/WorkspacePage.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

namespace {

// The tests open the options at a numbered page, work its controls while the sheet is modal and
// then look at what was stored. Those for single settings go through change() and read the
// preferences of the program, the drawing or the view. Those for whole pages set whatever can be
// set with changeAll(), note it with shownOn() and compare it with what a page opened later shows.
// Both helpers find the controls through controlsOf(), so they pass over disabled ones alike.
class Options : public testing::Test {
 protected:
  using Step = std::function<void(CPropertyPage&)>;

  /// Opens a page, changes it and ends the options.
  bool change(int page, const Step& change, int end = IDOK) {
    // Inside this method the name change means the step that was passed in. It may be captured by
    // reference, since the sheet has closed before the method returns.
    User user(program.frame());
    user.inDialog([&](CDialog& sheet) {
      change(*dynamic_cast<CPropertySheet&>(sheet).GetActivePage());
      sheet.SendMessage(WM_COMMAND, UINT(end));
    });
    // True after OK and false after Cancel, which the tests check together with the values.
    return ShowOptionsSheet(page);
  }
  WPrefsApp& preferences() { return program.app().GetAppPrefs(); }

  RunningProgram program;
};

constexpr int generalPage = 1, editingPage = 3, defaultsPage = 22, drawingPage = 23;

/// The controls of a page that can be changed, by their ids.
std::map<int, CWnd*> controlsOf(CPropertyPage& page) {
  std::map<int, CWnd*> all;
  // The range leaves out the low ids, among them those of OK and Cancel, so changeAll() cannot end
  // the sheet by pressing one of them.
  for (int id = 50; id < 1100; ++id) {
    CWnd* const control = page.GetDlgItem(id);
    if (control && control->IsWindowEnabled()) all[id] = control;
  }
  return all;
}

// Tries the other state and puts the first one back. A plain push button does not keep a check
// mark and gives false, so changeAll() does not set off its action.
bool canBeChecked(CButton& button) {
  const int before = button.GetCheck();
  button.SetCheck(!before);
  const bool isChanged = button.GetCheck() != before;
  button.SetCheck(before);
  return isChanged;
}

void changeAll(CPropertyPage& page) {
  for (const auto& [id, control] : controlsOf(page)) {
    // Asked again, because changing an earlier control may have disabled this one since the list
    // was made.
    if (!control->IsWindowEnabled()) continue;
    if (auto* box = dynamic_cast<WNumbox*>(control)) {
      // Doubling and adding one changes 0 too: 0 becomes 1 and 10 becomes 21. If the highest value
      // is 16, the 10 becomes 15 instead.
      box->SetValue(std::min(box->GetValue() * 2 + 1, box->format().range.highest - 1));
    } else if (auto* list = dynamic_cast<CComboBox*>(control)) {
      // Takes the next entry and goes round at the end: of three entries, the last leads to the
      // first. With nothing chosen, -1 becomes 0.
      list->SetCurSel((list->GetCurSel() + 1) % list->GetCount());
    } else if (auto* button = dynamic_cast<CButton*>(control); button && canBeChecked(*button)) {
      // A click also tells the page, so whatever depends on the button follows.
      button->Click();
    }
  }
}

std::map<int, std::string> shownOn(CPropertyPage& page) {
  std::map<int, std::string> all;
  for (const auto& [id, control] : controlsOf(page)) {
    if (auto* box = dynamic_cast<WNumbox*>(control)) all[id] = std::to_string(box->GetValue());
    if (auto* button = dynamic_cast<CButton*>(control))
      all[id] = std::to_string(button->GetCheck());
    if (dynamic_cast<CComboBox*>(control)) {
      // How much room there is on a disk changes all the time.
      const std::string text = control->GetWindowText();
      // Drops all from the first " (" on. A text without one is kept whole, since substr() then
      // takes everything.
      all[id] = text.substr(0, text.find(" ("));
    }
  }
  return all;
}

}  // namespace

TEST(ControlsOfTheOptions, ShowAfterARestartWhatWasSet) {
  // Made outside the loop, so that both runs of the program share the folder and the second finds
  // what the first one left.
  const TemporaryFile home = *TemporaryFile::createFolder();
  const std::string drawing = home.path() / "drawing.plx";
  constexpr int ofProgram[] = {1, 2, 3, 5, 6, 8, 9, 10, 12, 13, 14, 44, 49, 50, 51};
  constexpr int ofDrawing[] = {23, 24, 26, 29, 35, 37};
  // Chosen anew by each test; of the view; adds to a list.
  constexpr std::pair<int, int> notKept[] = {{1, dialogs::GeneralPage::start},
                                             {23, dialogs::DrawingGeneralPage::quality},
                                             {6, dialogs::DynamicGuidesPage::angle}};
  std::map<int, std::map<int, std::string>> before;
  // The first run changes the pages and stores them; the second opens the saved drawing and only
  // looks. The map outside the loop carries the values across the restart.
  for (const bool isFirstStart : {true, false}) {
    RunningProgram program(isFirstStart ? std::vector<std::string>() : std::vector{drawing},
                           home.path());
    const auto look = [&](int number) {
      User user(program.frame());
      user.inDialog([&](CDialog& sheet) {
        CPropertyPage& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
        if (isFirstStart) changeAll(page);
        // Read after all changes are made, so it also holds what one control altered in another.
        auto shown = shownOn(page);
        for (const auto& [of, control] : notKept) {
          if (of == number) shown.erase(control);
        }
        // In the first run this makes the comparison below hold by itself. It tests something only
        // in the second run.
        if (isFirstStart) before[number] = shown;
        EXPECT_EQ(shown, before[number]) << number;
        sheet.SendMessage(WM_COMMAND, UINT(isFirstStart ? IDOK : IDCANCEL));
      });
      EXPECT_EQ(ShowOptionsSheet(number), isFirstStart) << number;
    };
    std::ranges::for_each(ofProgram, look);
    std::ranges::for_each(ofDrawing, look);
    if (!isFirstStart) break;
    // The pages of the drawing are kept in its file, so it has to be saved before the program
    // ends.
    ASSERT_TRUE(program.document().DoSave(drawing));
    program.quit();
  }
}

TEST_F(Options, OfWebPagesAreKeptWithTheDrawing) {
  for (const auto make : {&options::makeWebLayoutPage, &options::makeWebImagesPage,
                          &options::makeWebTextPage, &options::makeWebColoursPage}) {
    std::map<int, std::string> before;
    for (const bool changes : {true, false}) {
      // Declared before the sheet and so destroyed after it, since the sheet refers to the page.
      const options::Page page = make();
      CPropertySheet sheet("Web pages");
      sheet.AddPage(*page);
      User user(program.frame());
      user.inDialog([&](CDialog& open) {
        if (changes) changeAll(*page);
        if (changes) before = shownOn(*page);
        // The second round makes the page anew and changes nothing, so the values can only come
        // from what the first OK stored.
        EXPECT_EQ(shownOn(*page), before);
        open.SendMessage(WM_COMMAND, IDOK);
      });
      EXPECT_EQ(sheet.DoModal(), IDOK);
    }
  }
}

TEST_F(Options, TakeNumbersAndSwitchesOnlyWithOk) {
  // The same change is made twice, first with Cancel, which must leave the angle alone, and then
  // with OK.
  const auto setAngle = [](CPropertyPage& page) {
    page.GetDlgItem<WNumbox>(dialogs::EditingPage::constrainAngle)->SetValue(22.5);
    page.CheckDlgButton(dialogs::EditingPage::centred, false);
  };
  const int before = preferences().GetConstrainAngle();
  EXPECT_FALSE(change(editingPage, setAngle, IDCANCEL));
  EXPECT_EQ(preferences().GetConstrainAngle(), before);
  EXPECT_TRUE(change(editingPage, setAngle));
  // The angle is stored in millionths of a degree, so 22.5 becomes 22'500'000.
  EXPECT_EQ(preferences().GetConstrainAngle(), 22'500'000);
  EXPECT_FALSE(preferences().GetAutoCenterInsetra());
}

TEST_F(Options, ChangeHowTheProgramBehavesAtOnce) {
  EXPECT_TRUE(change(generalPage, [](CPropertyPage& page) {
    // Entry 7 of the list is stored as 6, as checked below, so the place in the list is not the
    // stored number.
    page.GetDlgItem<CComboBox>(dialogs::GeneralPage::start)->SetCurSel(7);
    page.GetDlgItem<WNumbox>(dialogs::GeneralPage::undoLevels)->SetValue(1);
    page.SetDlgItemText(dialogs::GeneralPage::resolution, "250");
    page.CheckDlgButton(dialogs::GeneralPage::sounds, true);
  }));
  EXPECT_EQ(preferences().GetStartUpAppDisplay(), 6);
  EXPECT_EQ(preferences().GetRenderResolution(), 250);
  EXPECT_FALSE(registeredSoundEvents().empty());
  ASSERT_TRUE(program.command(cmd::landscape));
  ASSERT_TRUE(program.command(cmd::portrait));
  // Two steps were made, but with one undo level only the last is kept. The new limit thus holds
  // for the drawing already open.
  EXPECT_EQ(program.document().GetTransactionMgr()->GetNumUndos(), 1u);
}

TEST_F(Options, KeepTheDrawingsSettingsForNewOnesWhenAsked) {
  // One setting belongs to the drawing and the other to its view, so they are read from different
  // places below.
  const auto fillOpen = [](CPropertyPage& page) {
    page.CheckDlgButton(dialogs::DrawingGeneralPage::fillsOpen, true);
    page.GetDlgItem<CComboBox>(dialogs::DrawingGeneralPage::quality)->SetCurSel(1);
  };
  EXPECT_TRUE(change(drawingPage, fillOpen));
  EXPECT_TRUE(program.document().version().preferences().GetFillOpenCurve());
  EXPECT_EQ(program.view().GetViewPrefs().GetViewQuality(), 1);
  // Changing a drawing leaves the defaults for new ones alone until the button on the defaults
  // page is pressed.
  EXPECT_FALSE(program.app().GetDefaultDocPrefs().GetFillOpenCurve());
  EXPECT_TRUE(change(defaultsPage, [](CPropertyPage& page) {
    page.GetDlgItem<CButton>(dialogs::DefaultsPage::keeps)->Click();
  }));
  EXPECT_TRUE(program.app().GetDefaultDocPrefs().GetFillOpenCurve());
}

TEST_F(Options, ChangedAfterMakingAWorkspaceBelongToIt) {
  CMainFrame& frame = program.frame();
  // Makes the named workspace current, and leaves it so, before looking whether it has a key for
  // the command.
  const auto keyOf = [&](const std::string& workspace) {
    EXPECT_TRUE(frame.GetWorkspaceManager()._SetCurrentWorkspace(workspace));
    return frame.workspace().keys.contains(cmd::about);
  };
  const std::string former = frame.GetWorkspaceManager()._GetCurrentWorkspaceName();
  EXPECT_TRUE(change(generalPage, [&](CPropertyPage& general) {
    ASSERT_TRUE(ShowOptionPage(general, optionsOf::workspace));
    // The options are already open, so the question for the name comes up above their sheet and
    // needs a user of its own there.
    UserAbove user(*general.GetSheet());
    user.inDialog([](CDialog& question) {
      question.SetDlgItemText(dialogs::PaperName::name, "Mine");
      question.SendMessage(WM_COMMAND, IDOK);
    });
    general.GetSheet()->GetActivePage()->SendMessage(WM_COMMAND, dialogs::WorkspacePage::add);
    // Taken only after the new workspace was added, so the copy is of that one and the key goes
    // into it, not into the former.
    framework::Workspace changed = frame.workspace();
    changed.keys[cmd::about] = "Ctrl+F9";
    EXPECT_TRUE(frame.setWorkspace(changed)) << "as the page of keys does";
  }));
  program.settle();
  EXPECT_FALSE(keyOf(former));
  EXPECT_TRUE(keyOf("Mine"));
}

TEST_F(Options, TheSizeOfFacetsIsThatOfTheProgramOrKeptWithADrawing) {
  using enum dialogs::EditingPage::Control;
  const std::filesystem::path own = program.home() / "own.plx",
                              others = program.home() / "plain.plx";
  // Sets the size on the editing page and says whether the drawing keeps it. Without the mark it
  // is the program's size.
  const auto set = [&](double size, bool isKept) {
    EXPECT_TRUE(change(editingPage, [=](CPropertyPage& page) {
      page.GetDlgItem<WNumbox>(facetSize)->SetValue(size);
      page.CheckDlgButton(keepsFacets, isKept);
    }));
  };
  const auto sizeIn = [&](const std::filesystem::path& drawing) {
    program.app().docTemplates().front()->OpenDocumentFile(drawing);
    program.settle();
    return program.document().version().preferences().GetExtFacetSize();
  };
  // Saved before a size is set, so this drawing has none of its own and has to follow the program.
  ASSERT_TRUE(program.document().DoSave(others));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  set(5000, true);
  ASSERT_TRUE(program.document().DoSave(own));
  ASSERT_TRUE(program.command(cmd::newDrawing));
  set(7000, false);
  // The drawing that kept its size still has 5000, though the program has moved on to 7000.
  EXPECT_EQ(sizeIn(own), 5000);
  EXPECT_EQ(sizeIn(others), 7000) << "also in one that is open";
  ASSERT_TRUE(program.command(cmd::closeDrawing));
  EXPECT_EQ(sizeIn(others), 7000);
}
