// Somebody who goes through the options in any order and changes this and that: what the pages show
// when he says OK is what they show when he comes back, and after the next start.
#include "base/Files.h"
#include "harness/RunningProgram.h"
#include "harness/Seeds.h"
#include "harness/User.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "windows/controls/CTreeCtrl.h"
#include "windows/dialogs/WNubixTreeCtrlSheet.h"
#include "windows/native/TestValues.h"

namespace {

using test_input::Meddler;

/// Wants nothing of what a setting asks for, such as a file.
struct Refusing : CWnd {
  explicit Refusing(CDialog& sheet) : sheet_(sheet) {
    // A tiny child of the sheet that exists to own a timer. Timer messages also arrive while a
    // message or a further dialog runs its own loop, which is when it is needed.
    Create(&sheet, {0, 0, 1, 1});
    SetTimer(1, 1);
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    // Escape is sent only if something other than the sheet is in front; otherwise it would close
    // the options themselves.
    const bool isAsked = test_input::openMessage() || test_input::openDialog() != &sheet_;
    if (message == WM_TIMER && isAsked) test_input::keyInDialog(VK_ESCAPE);
    return CWnd::WindowProc(message, wParam, lParam);
  }

 private:
  CDialog& sheet_;
};

/// Not what pages only show, offer anew each time, tell in other words or have for rows of a list.
bool isSetting(const std::string& control) {
  // Beginnings of names as everythingShown puts them together. One that ends after the colon
  // leaves out a whole page, a longer one single controls.
  constexpr const char* others[] = {
      "Drawing: keeps",
      "Drawing > Asian line breaks: language",
      "Drawing > Guides > On this page: ",
      "Drawing > Page > Size: frame",
      "Drawing > Rulers: inWorld",
      "Drawing > Rulers: onPaper",
      "Drawing > Rulers: same",
      "Drawing > Styles: ",
      "Program > Dynamic guides: ",
      "Program > Editing: facetSize",
      "Program > Memory: ",
  };
  return std::ranges::none_of(others,
                              [&](const char* other) { return control.starts_with(other); });
}

/// Not what each test chooses at its start, and what belongs to the window.
bool isKept(const std::string& control) {
  // Compared in full, unlike the beginnings above. These are left out only after a new start, and
  // must still hold when the dialog is merely opened again.
  return control != "Program > General: start" && control != "Drawing > General: quality" &&
         control != "Drawing > Rulers: showRulers";
}

class OptionsWalk : public testing::TestWithParam<int> {
 protected:
  using Values = std::map<std::string, std::string>;

  // Hands over what to do before the command runs, since the dialog keeps the command from
  // returning until it is closed. Each use ends with OK, so its changes are accepted.
  void inOptions(const std::function<void(WNubixTreeCtrlSheet&)>& use) {
    User user(program->frame());
    user.inDialog([&](CDialog& dialog) {
      const Refusing refusing(dialog);
      use(dynamic_cast<WNubixTreeCtrlSheet&>(dialog));
      dialog.SendMessage(WM_COMMAND, IDOK);
    });
    ASSERT_TRUE(program->command(cmd::options));
    program->settle();
  }
  static std::vector<HTREEITEM> pagesOf(WNubixTreeCtrlSheet& sheet) {
    CTreeCtrl& tree = *sheet.GetTreeCtrl();
    std::vector<HTREEITEM> all;
    // A std::function, so that it can call itself. Each page comes before the pages below it.
    const std::function<void(HTREEITEM)> collect = [&](HTREEITEM above) {
      for (const HTREEITEM item : tree.children(above)) {
        all.push_back(item);
        collect(item);
      }
    };
    collect(TVI_ROOT);
    return all;
  }
  static std::string pathOf(WNubixTreeCtrlSheet& sheet, HTREEITEM page) {
    const CTreeCtrl& tree = *sheet.GetTreeCtrl();
    const HTREEITEM above = tree.GetParentItem(page);
    // Built from the top down: Size below Page below Drawing gives "Drawing > Page > Size", to
    // which everythingShown adds ": " and the control.
    return (above ? pathOf(sheet, above) + " > " : "") + tree.GetItemText(page);
  }
  /// In any order.
  Values everythingShown(WNubixTreeCtrlSheet& sheet) {
    std::vector<HTREEITEM> pages = pagesOf(sheet);
    Values all;
    while (!pages.empty()) {
      // upTo includes its limit, hence the minus one. The page drawn is taken off the list, so
      // each is visited exactly once.
      const std::size_t place = hand.upTo(unsigned(pages.size()) - 1);
      const HTREEITEM page = pages[place];
      pages.erase(pages.begin() + std::ptrdiff_t(place));
      sheet.GetTreeCtrl()->SelectItem(page);
      program->settle();
      // An item of the tree may have no page of its own to read.
      if (!sheet.GetActivePage()) continue;
      for (auto& [control, value] : test_input::valuesIn(*sheet.GetActivePage()))
        all[pathOf(sheet, page) + ": " + control] = std::move(value);
    }
    return all;
  }

  /// With all that was set.
  void startAgain() {
    const std::string drawing = home.path() / "drawing.plx";
    // The drawing is saved first and opened again by the new program, which also gets the same
    // home folder. So both what is kept in the drawing and what is kept in the folder can come
    // back.
    ASSERT_TRUE(program->document().DoSave(drawing));
    program->quit();
    program.reset();
    program.emplace(std::vector{drawing}, home.path());
  }
  void SetUp() override {
    program.emplace(std::vector<std::string>(), home.path());
    // One that can be chosen.
    std::filesystem::create_directory(home.path() / "copies");
    program->app().GetAppPrefs().SetAutoBackup((home.path() / "copies/").string());
  }

  // Declared before program and so destroyed after it: the folder outlasts the program that uses
  // it.
  const TemporaryFile home = *TemporaryFile::createFolder();
  std::optional<RunningProgram> program;
  Meddler hand{unsigned(GetParam())};
};

}  // namespace

TEST_P(OptionsWalk, ComesBackToWhatWasSet) {
  Values left;
  inOptions([&](WNubixTreeCtrlSheet& sheet) {
    const std::vector<HTREEITEM> pages = pagesOf(sheet);
    for (int i = 0; i < 40; ++i) {
      const HTREEITEM page = hand.oneOf(pages);
      sheet.GetTreeCtrl()->SelectItem(page);
      program->settle();
      if (!sheet.GetActivePage()) continue;
      const std::string control = test_input::changeValue(*sheet.GetActivePage(), hand);
      // Tells the changes one by one when SEEDS is set, to follow a walk that fails.
      if (std::getenv("SEEDS")) std::cout << pathOf(sheet, page) << ": " << control << std::endl;
      // About one change in ten is followed by Apply, so that later changes also start from
      // settings already applied.
      if (hand.upTo(9) == 0) sheet.SendMessage(WM_COMMAND, ID_APPLY_NOW);
    }
    // Read in the same dialog before OK, after all changes, since changing one setting may alter
    // what another shows.
    left = everythingShown(sheet);
  });
  // First the dialog is just opened again, then once more after a new start, which tells a value
  // that was not taken from one that was not stored.
  for (const bool afterStart : {false, true}) {
    if (afterStart) startAgain();
    inOptions([&](WNubixTreeCtrlSheet& sheet) {
      for (const auto& [control, value] : everythingShown(sheet)) {
        if (!isSetting(control) || (afterStart && !isKept(control))) continue;
        // A control may be shown now that was not there before. Asking first skips it, where
        // left[control] would add an empty value and fail.
        if (left.contains(control))
          EXPECT_EQ(left[control], value) << control << (afterStart ? " after a start" : "");
      }
    });
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, OptionsWalk, seeds(4));
