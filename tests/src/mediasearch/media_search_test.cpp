// Pictures looked for by words and on the web, as somebody does it in the scrapbook.
#include <fstream>

#include "base/Folders.h"
#include "base/IniFile.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "harness/WebServer.h"
#include "module/frame/CMainFrame.h"
#include "module/mediasearch/CMedia_Search.h"
#include "module/mediasearch/CMedia_Web.h"
#include "module/mediasearch/MediaLibraries.h"
#include "module/mediasearch/SearchOptions.h"
#include "module/scrapbook/FileActions.h"
#include "module/scrapbook/FolderMenu.h"
#include "module/scrapbook/ScrapbookPages.h"
#include "names/commands.h"
#include "names/dialogs/FolderView.h"
#include "names/dialogs/MediaSearch.h"
#include "names/dialogs/MediaSearchOptions.h"
#include "names/texts/media-search.h"
#include "windows/controls/CButton.h"
#include "windows/controls/WCheckTree.h"
#include "windows/dialogs/CPropertySheet.h"

namespace {

namespace fs = std::filesystem;
namespace ui = dialogs::MediaSearch;

// The constructor body may use program and top although they are declared below it, because
// members are initialised before the body runs. It leaves thirty SVG files, titled "Bolt 0" to
// "Bolt 29", in the folder that the tests turn into a library.
struct MediaSearch : testing::Test {
  MediaSearch() {
    for (int i = 0; i < 30; ++i) {
      const fs::path file = top / "Bolts" / ("hex-bolt-" + std::to_string(i) + ".svg");
      fs::create_directories(file.parent_path());
      std::ofstream(file) << "<svg xmlns='http://www.w3.org/2000/svg'><title>Bolt " << i
                          << "</title><path d='M0 0L9 9'/></svg>";
    }
  }

  /// The command in the menu of folders and files.
  void run(TextId caption, const scrapbook::FolderChoice& choice) {
    // Commands are matched by the id of their caption. If none matches, nothing runs and nothing
    // fails here. A failing ASSERT_TRUE leaves only this function, so the test that called it goes
    // on.
    for (const scrapbook::FolderCommand& command : scrapbook::folderCommands()) {
      if (std::string_view(command.caption.id) != caption.id) continue;
      ASSERT_TRUE(command.isOffered(choice));
      command.run(program.frame(), choice);
    }
  }

  // Waits for two libraries, the program's own and the one made from the folder. Call it only
  // after mediaMakeLibrary was run, or the loop has no end.
  CMedia_Search& page() {
    program.command(cmd::searchMedia);
    auto* page = dynamic_cast<CMedia_Search*>(scrapbook::showPage(scrapbook::Page::search));
    while (page->libraries().size() < 2) program.settle();
    program.settle();
    return *page;
  }
  void wait(const scrapbook::FolderView& files) {
    program.settle();
    while (files.isReading()) program.settle();
  }

  RunningProgram program;
  // Must stay below program, whose home() it needs: members are initialised in the order of their
  // declaration.
  const fs::path top = program.home() / "My parts";
};

}  // namespace

TEST_F(MediaSearch, AFolderBecomesALibraryAndItsPicturesAreFoundPageByPage) {
  // The 31st picture, and the only one with "bol" as a whole word. In the other titles it is just
  // the beginning of "Bolt", so this one has to come out as the most relevant.
  std::ofstream(top / "Bolts" / "bol.svg") << "<svg xmlns='http://www.w3.org/2000/svg'><title>Zinc "
                                              "bol</title><path d='M0 0L9 9'/></svg>";
  bool isMade = false;
  // Listening begins before the command runs, so that the news cannot come too early and leave the
  // loop below waiting.
  const auto made = mediasearch::librariesChanged().listen([&] { isMade = true; });
  run(texts::mediaMakeLibrary, {folders::open(top), {}});
  while (!isMade) program.settle();
  CMedia_Search& search = page();
  EXPECT_FALSE(search.GetDlgItem(ui::search)->IsWindowEnabled()) << "without a word";
  search.SetDlgItemText(ui::keywords, "bol");
  search.SendMessage(WM_COMMAND, ui::search);
  wait(search.files());
  // A page holds 25 pictures, so the 31 that are found leave 31 - 25 = 6 for the second page.
  EXPECT_EQ(search.files().count(), 25u);
  EXPECT_EQ(search.GetDlgItemText(ui::place), "Page 1 of 2 (31 found)");
  search.files().SetLook(scrapbook::Look::details);
  // Who orders them by relevance wants the best first.
  auto& table = *search.files().GetDlgItem<CRowsCtrl>(dialogs::FolderView::table);
  constexpr int relevance = 4;
  // Relevance becomes the leftmost column, so that the click at x = 20 near the top meets its
  // heading and sorts by it.
  table.SetColumnOrder({relevance, 0});
  program.settle();
  test_input::click(table, {20, 8});
  program.settle();
  // The row is looked up only after the sorting, from a point below the heading, and then clicked
  // just under its upper edge.
  const auto first = table.GetRowRect(table.HitTest({20, 40}));
  test_input::click(table, {20, first.top + 4});
  program.settle();
  ASSERT_EQ(search.files().chosen().items.size(), 1u);
  EXPECT_EQ(search.files().chosen().items.front().name, "Zinc bol");
  EXPECT_FALSE(search.GetDlgItem(ui::previous)->IsWindowEnabled());
  search.SendMessage(WM_COMMAND, ui::next);
  wait(search.files());
  EXPECT_EQ(search.files().count(), 6u);
  EXPECT_FALSE(search.GetDlgItem(ui::next)->IsWindowEnabled());

  // A library that is not ticked is not searched, also the next time.
  search.SendMessage(WM_COMMAND, ui::newSearch);
  auto& tree = *search.GetDlgItem<WCheckTree>(ui::libraries);
  const HTREEITEM mine = tree.FindItemByText("My parts");
  ASSERT_NE(mine, HTREEITEM());
  // The space key changes the tick of the item that is selected in the control with the focus, so
  // both are set before the key is sent.
  tree.SelectItem(mine);
  tree.SetFocus();
  test_input::key(tree, VK_SPACE);
  search.RunSearch("bolt");
  wait(search.files());
  // Thirty titles contain "bolt", so finding none shows that the library without its tick was left
  // out.
  EXPECT_EQ(search.files().count(), 0u);
  EXPECT_EQ(search.GetDlgItemText(ui::place), "Nothing found");
  // Only the word searched for with the button is in the stored profile. The direct call of
  // RunSearch with "bolt" added nothing.
  EXPECT_EQ(mediasearch::SearchProfile::read().keywords, std::vector<std::string>{"bol"});

  run(texts::mediaForgetLibrary, {folders::open(top), {}});
  while (search.libraries().size() > 1) program.settle();
  // Forgetting a library takes away its entry, but the user's folder stays on the disk.
  EXPECT_TRUE(fs::exists(top / "Bolts"));
}

/// Its folder has another name now, so that nothing can be chosen in the menu of that.
TEST_F(MediaSearch, ALibraryWithoutItsFolderIsTakenOffTheList) {
  using options = dialogs::MediaSearchOptions::Control;
  run(texts::mediaMakeLibrary, {folders::open(top), {}});
  CMedia_Search& search = page();
  // The folder is renamed only after page() has seen the library in the list, so the entry is left
  // pointing at a path that is gone.
  fs::rename(top, program.home() / "Parts");
  User user(program.frame());
  // What to do in the dialog is handed over first, because askForOptions further down does not
  // return before the sheet is closed. IDOK at the end closes it and keeps the removal.
  user.inDialog([](CDialog& sheet) {
    CDialog& page = *dynamic_cast<CPropertySheet&>(sheet).GetActivePage();
    auto& tree = *page.GetDlgItem<WCheckTree>(options::libraries);
    tree.SelectItem(tree.FindItemByText("My parts"));
    page.GetDlgItem<CButton>(options::remove)->Click();
    sheet.SendMessage(WM_COMMAND, IDOK);
  });
  auto profile = mediasearch::SearchProfile::read();
  // A copy for the dialog to change. The size of the copy is checked at once, while the page's own
  // list follows later and has to be waited for.
  medialibrary::Libraries libraries = search.libraries();
  mediasearch::askForOptions(profile, libraries);
  EXPECT_EQ(libraries.size(), 1u);
  while (search.libraries().size() > 1) program.settle();
}

TEST_F(MediaSearch, ACatalogueOnTheWebIsBrowsedLikeAFolder) {
  // FOLDER.CFG names two entries, ROSE.SVG and TREES, and these are the two that the page counts.
  const WebServer server({{"/art/THNLSIZE.TXT", "1"},
                          {"/art/ROSE.SVG", "<svg/>"},
                          {"/art/FOLDER.CFG", "[Files]\nROSE.SVG=Red rose,1\nTREES=Trees,1\n"}});
  program.command(cmd::webCatalogue);
  auto* page = dynamic_cast<CMedia_Web*>(scrapbook::showPage(scrapbook::Page::web));
  ASSERT_TRUE(page);
  // Nothing is there yet to go back to, or to do something with.
  page->GetDlgItem(dialogs::FolderView::address)->SetFocus();
  test_input::key(*page->GetDlgItem(dialogs::FolderView::address), VK_ESCAPE);
  EXPECT_FALSE(scrapbook::menuOf(page->folder(), {}).items.empty());

  page->Navigate(server.address + "/art");
  wait(*page);
  EXPECT_EQ(page->count(), 2u);
  page->GoUp();
  wait(*page);
  EXPECT_EQ(page->count(), 2u) << "above the catalogue";

  // From now on it is one of the places where the user begins.
  std::vector<folders::Item> places;
  Progress progress;
  // The list is handed over in a callback that has run by the time list() returns, so places can
  // be searched right away.
  ASSERT_TRUE(folders::places()->list([&](auto items) { places = std::move(items); }, progress));
  EXPECT_NE(std::ranges::find(places, page->folder()->address(), &folders::Item::address),
            places.end());

  // A file on this machine leads there, too.
  const fs::path file = top / "plants.webcat";
  // The first line is the name that the page shows afterwards, the second the address. The stream
  // is a temporary that closes at the end of the statement, so the text is on the disk before
  // openFiles reads it.
  std::ofstream(file) << "Plants\n" << server.address << "/art\n";
  scrapbook::openFiles(program.frame(), {folders::open(top), {*folders::itemAt(file)}});
  wait(*page);
  EXPECT_EQ(page->folder()->name(), "Plants");
  EXPECT_EQ(page->count(), 2u);

  // A file is saved while the user works on.
  folders::Item rose;
  ASSERT_TRUE(page->folder()->list([&](auto items) { rose = items.front(); }, progress));
  const fs::path saved = program.home() / "rose.svg";
  User user(program.frame());
  // The answer to the file dialog is prepared before the command opens it. The saving may still go
  // on when run() returns, hence the wait for the file.
  user.choosesFile(saved);
  run(texts::mediaSaveAs, {page->folder(), {rose}});
  while (!fs::exists(saved)) program.settle();
  // Saving the document under this name makes it a file that the program has open. Choosing it as
  // the target for the picture first brings the question about replacing it, then the message that
  // it is open, and the answers are prepared for both.
  const fs::path open = program.home() / "open.plx";
  ASSERT_TRUE(program.document().DoSave(open));
  user.choosesFile(open).answers("exists already", IDYES).answers("is open", IDOK);
  run(texts::mediaSaveAs, {page->folder(), {rose}});
}

TEST(SearchProfile, KeepsTextsWithTheirSeparators) {
  const RunningProgram program;
  mediasearch::SearchProfile profile = mediasearch::SearchProfile::read();
  EXPECT_TRUE(profile.categories.all());
  // These paths hold a comma, a space and a percent sign. Were "50%25" written as it is and
  // decoded on reading, it would come back as "50%".
  profile.paths = {"/media/a, b", "/media/50%25", "/c"};
  profile.categories = 5;
  // With the "A~5" below, thirteen words are remembered, but the list keeps ten, the latest at the
  // front.
  for (int i = 0; i < 12; ++i) profile.remember("a~" + std::to_string(i));
  profile.remember("A~5");
  profile.keep();
  const auto again = mediasearch::SearchProfile::read();
  EXPECT_EQ(again.paths, profile.paths);
  EXPECT_EQ(again.categories, profile.categories);
  EXPECT_EQ(again.keywords, profile.keywords);
  EXPECT_EQ(again.keywords.size(), 10u);
  EXPECT_EQ(again.keywords.front(), "A~5");
}

TEST_F(MediaSearch, WhatTheUserRemovesOfTheProgramsOwnStaysRemoved) {
  Progress progress;
  // Loads the libraries anew at each call, so the second count shows what the settings hold after
  // the removal and not a list from before it.
  const auto count = [&] {
    return mediasearch::loadLibraries(program.app().settingsFile(), {}, {}, progress).size();
  };
  ASSERT_EQ(count(), 1u);
  mediasearch::forgetLibraryOf(folders::program() / "templates");
  EXPECT_EQ(count(), 0u);
}
