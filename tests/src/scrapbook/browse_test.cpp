// The scrapbook as somebody uses it who looks for a picture.
#include <fstream>
#include <thread>

#include "document/UnderWay.h"
#include "folders/LocalFolder.h"
#include "folders/Places.h"
#include "harness/RunningProgram.h"
#include "harness/User.h"
#include "module/docservices/ClipboardCommands.h"
#include "module/docservices/DropTarget.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/frame/CMainFrame.h"
#include "module/scrapbook/CMediaDockWnd.h"
#include "module/scrapbook/CMedia_Browse.h"
#include "module/scrapbook/ThumbnailSizeDialog.h"
#include "names/commands.h"
#include "names/dialogs/FolderView.h"
#include "names/dialogs/ThumbnailSize.h"

// Drives the folder view of the scrapbook over real files below the home of a running program, and
// also the functions that move, delete, fetch and insert files. Folders are read beside the user
// interface, so goTo() and wait() let the program run until a reading has ended before anything is
// counted. Server, Busy and WithoutTrash take the place of folders that are remote, restless or
// without a trash. A User gets its answers before the call that asks, for message boxes hold that
// call until they are closed. The test data lead to a sample drawing.
extern const char* const testData;

namespace {

namespace fs = std::filesystem;
namespace ui = dialogs::FolderView;
using scrapbook::FolderView;

struct Browse : testing::Test {
  Browse() {
    // The names test sorting by numbers, and the file in "sub" makes that folder. The top folder
    // therefore has four entries: three files and one folder.
    for (const char* name : {"b.svg", "a10.svg", "a2.svg", "sub/inner.svg"}) {
      fs::create_directories((top / name).parent_path());
      std::ofstream(top / name)
          << R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20">
                                      <rect width="40" height="20" fill="red"/></svg>)";
    }
    EXPECT_TRUE(program.command(cmd::browseMedia));
    program.settle();
    // The cast gives null if the page is of another type.
    view = dynamic_cast<FolderView*>(scrapbook::showPage(scrapbook::Page::browse));
  }

  void goTo(const fs::path& path) {
    view->Navigate(path.string());
    wait();
  }
  // The last call after the loop handles what the end of the reading has still left to do.
  void wait() {
    while (view->isReading()) program.settle();
    program.settle();
  }

  /// Waits until the tree shows it too.
  void showInTree(const fs::path& path) {
    goTo(path);
    // The tree is ready when at least two rows are expanded and the current one is not among them,
    // which means that the path has been opened down to its end. A folder whose own row is
    // expanded would keep this waiting.
    const auto& tree = *view->GetDlgItem<CRowsCtrl>(ui::tree);
    const auto isShown = [&] {
      const std::vector<RowId> open = tree.GetExpandedRows();
      return open.size() > 1 && std::ranges::find(open, tree.currentRow()) == open.end();
    };
    while (!isShown()) program.settle();
  }

  // The order of these members matters: the folder is named after the home of the program, so the
  // program must be made first.
  RunningProgram program;
  const fs::path top = program.home() / "pictures";
  FolderView* view = nullptr;
};

/// Whose files must be fetched.
struct Server : folders::Folder {
  std::string address() const override { return "server:"; }
  std::string name() const override { return "Server"; }
  Result list(const Take&, Progress&) const override { return {}; }
  // Each question counts, also one that fails. The address is handed back as the local file, so
  // tests must use items whose addresses are real paths.
  Outcome<folders::LocalFile> fetch(const folders::Item& item, Progress&) const override {
    ++questions;
    if (!answers) return Result::failure("The server is silent.");
    return folders::LocalFile{item.address};
  }
  /// The user stops it, and the line breaks before it has tidied up.
  Result put(const std::vector<fs::path>&, bool, Progress& progress) const override {
    progress.cancel();
    // The pause leaves the caller time to see that it was cancelled before the reason for the
    // failure arrives.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    return Result::failure("Half of it lies there.");
  }
  // It is changed in a const method, and atomic because a fetch may run in another thread than the
  // test that reads it.
  mutable std::atomic<int> questions = 0;
  std::atomic<bool> answers = true;
};

/// It changes faster than it can be read.
struct Busy : folders::Folder {
  std::string address() const override { return "busy:"; }
  std::string name() const override { return "Busy"; }
  // The first reading gives one item, the second two and so on, so the number of items shown tells
  // which reading they come from.
  Result list(const Take& take, Progress&) const override {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    const int reading = ++readings;
    for (int i = 0; i < reading; ++i) take({{.address = "busy:" + std::to_string(i)}});
    return {};
  }
  // The listener is called whenever a test tells of a change, and for as long as the subscription
  // is kept.
  Subscription watch(std::function<void()> changed) const override {
    return changes.listen(std::move(changed));
  }
  mutable std::atomic<int> readings = 0;
  mutable Event<> changes;
};

}  // namespace

TEST_F(Browse, FindsTheWayBackAndOpensWhereItWasLeft) {
  ASSERT_TRUE(view);
  goTo(top);
  // Three pictures and the folder "sub"; what lies in "sub" is not counted.
  EXPECT_EQ(view->count(), 4u);
  goTo(top / "sub");
  view->SendMessage(WM_COMMAND, ui::back);
  wait();
  EXPECT_EQ(view->folder()->address(), top);
  view->SendMessage(WM_COMMAND, ui::forward);
  wait();
  EXPECT_EQ(view->folder()->address(), top / "sub");
  view->GoUp();
  wait();
  // What the user comes from is selected.
  ASSERT_EQ(view->chosen().items.size(), 1u);
  EXPECT_EQ(view->chosen().items.front().name, "sub");

  program.frame().showDocker(scrapbook::panel, false);
  program.settle();
  // The folder is renamed while the panel is closed, so the place that was remembered no longer
  // exists. The view must then open at the nearest folder above.
  fs::rename(top / "sub", top / "moved");
  program.command(cmd::browseMedia);
  // The panel was closed, so the view is asked for again instead of using the old pointer.
  view = dynamic_cast<FolderView*>(scrapbook::showPage(scrapbook::Page::browse));
  wait();
  EXPECT_EQ(view->folder()->address(), top);
}

TEST_F(Browse, LooksAsTheUserHasLeftIt) {
  // The table is looked up at each call, because the view is replaced when the panel opens again.
  const auto table = [this] { return view->GetDlgItem<CRowsCtrl>(ui::table); };
  EXPECT_THAT(table()->GetColumnOrder(), testing::ElementsAre(0, 1, 2, 3));
  table()->SetColumnOrder({3, 0, 2, 1});
  view->SetLook(scrapbook::Look::details);
  program.frame().showDocker(scrapbook::panel, false);
  program.settle();
  program.command(cmd::browseMedia);
  view = dynamic_cast<FolderView*>(scrapbook::showPage(scrapbook::Page::browse));
  EXPECT_THAT(table()->GetColumnOrder(), testing::ElementsAre(3, 0, 2, 1));
  EXPECT_EQ(view->look(), scrapbook::Look::details);

  // Folders that were set up differently stay so.
  using enum scrapbook::Look;
  goTo(top);
  view->SetLook(names);
  goTo(top / "sub");
  // "sub" has no look of its own yet, and takes the one that was chosen last. Only the next line
  // gives it one, which must not reach back to the folder above.
  EXPECT_EQ(view->look(), names);
  view->SetLook(thumbnails);
  goTo(top);
  EXPECT_EQ(view->look(), names);
  program.frame().showDocker(scrapbook::panel, false);
  program.command(cmd::browseMedia);
  view = dynamic_cast<FolderView*>(scrapbook::showPage(scrapbook::Page::browse));
  goTo(top / "sub");
  EXPECT_EQ(view->look(), thumbnails);
}

TEST_F(Browse, TheListFollowsTheTreeWhenTheUserHasArrived) {
  view->ShowTree(true);
  auto& tree = *view->GetDlgItem<CRowsCtrl>(ui::tree);
  showInTree(top / "sub");
  tree.SetFocus();
  // The row of "sub" is closed, so this key goes to the row of the folder above.
  test_input::key(tree, VK_LEFT);
  const RowId above = tree.currentRow();
  // The list still shows the old folder, for whoever passes through the tree with the keys should
  // not have each folder read on the way. It follows a little later, as the loop below awaits.
  EXPECT_EQ(view->folder()->address(), top / "sub");
  while (view->folder()->address() != top) program.settle();

  showInTree(top / "sub");
  // Closing the row hides the current one inside it, so the row above becomes current. Here the
  // list follows at once, without any waiting.
  tree.Expand(above, false);
  EXPECT_EQ(view->folder()->address(), top);
  EXPECT_EQ(tree.currentRow(), above);
}

/// Moved away as to the trash, of which its own watch says nothing.
TEST_F(Browse, AFolderThatGoesTakesTheListToTheOneAbove) {
  view->ShowTree(true);
  showInTree(top / "sub");
  fs::rename(top / "sub", program.home() / "elsewhere");
  while (view->folder()->address() != top) program.settle();
  wait();
  // "sub" is gone from the list as well, which leaves the three pictures.
  EXPECT_EQ(view->count(), 3u);
}

TEST_F(Browse, AFolderThatNeverRestsIsFollowed) {
  const auto busy = std::make_shared<Busy>();
  view->Navigate(busy);
  wait();
  // Changes are told faster than a reading of 50 ms can end. If each change threw away the reading
  // under way, nothing would ever be shown; the limit ends the test in that case.
  for (int i = 0; i < 1000 && view->count() < 3; ++i) {
    busy->changes.tell();
    program.settle();
  }
  EXPECT_GE(view->count(), 3u);
  wait();
  // The last reading gave as many items as there were readings, so an older list would be too
  // short.
  EXPECT_EQ(view->count(), std::size_t(busy->readings)) << "nothing that came last is missing";
}

TEST_F(Browse, LeadsFromWhatIsNoFolderToWhereItLies) {
  // A path to a file opens the folder that holds it and selects the file.
  goTo(top / "sub/inner.svg");
  EXPECT_EQ(view->folder()->address(), top / "sub");
  ASSERT_EQ(view->chosen().items.size(), 1u);
  {
    User user(program.frame());
    // The message must contain this word. Afterwards the view stays in the folder where it was.
    user.answers("nowhere", IDOK);
    goTo(top / "nowhere");
  }
  EXPECT_EQ(view->folder()->address(), top / "sub");
  // Nobody is told of what he has seen and then removed.
  goTo(top / "sub");
  // No answer is prepared here, since the view is to move up without a message.
  fs::remove_all(top / "sub");
  while (view->folder()->address() != top) program.settle();
}

TEST_F(Browse, KeysBelongToTheNameThatIsBeingChanged) {
  goTo(top / "sub/inner.svg");
  CWnd& list = *view->GetDlgItem<CIconsCtrl>(ui::icons);
  list.SetFocus();
  // This is F2, which begins to change the name. Selecting all then takes the ending too, so the
  // new name has to be typed with it.
  test_input::key(list, VK_F1 + 1);
  test_input::key(list, 'A', {.control = true});
  test_input::type(list, "bo");
  // Others arrive meanwhile, before and behind it.
  for (const char* other : {"sub/a.svg", "sub/other.svg"}) std::ofstream(top / other) << "<svg/>";
  while (view->count() < 3) program.settle();
  // The letters from before and after the arrivals must make one name, "bolt.svg", although the
  // row has moved between its new neighbours.
  test_input::type(list, "lt.svg");
  test_input::key(list, VK_RETURN);
  wait();
  EXPECT_TRUE(fs::exists(top / "sub/bolt.svg"));
}

TEST(FolderModel, PutsFilesInTheOrderThatPeopleExpect) {
  using scrapbook::Column;
  std::vector<scrapbook::ListedItem> items;
  for (const auto& [name, size] : {std::pair("b.svg", 1), {"A10.svg", 3}, {"a2.png", 2}}) {
    // The sizes 1, 2 and 3 become 9%, 100% and 150%. Sorted as text, 9% would come last, so the
    // expected order shows that numbers are compared.
    const std::string detail = std::to_string(size == 1 ? 9 : size * 50) + '%';
    items.emplace_back(
        folders::Item{.address = name, .name = name, .size = size, .details = {detail}});
  }
  items.emplace_back(folders::Item{.address = "z", .name = "z", .isFolder = true});
  scrapbook::FolderModel model;
  model.add(items);
  // The folder "z" comes first in each order by a column, also in the falling one. Names ignore
  // case and compare numbers, so "a2" precedes "A10", and files of one kind are ordered by name.
  // Without a column the items stay as they were added.
  const std::pair<scrapbook::Order, std::vector<std::string>> cases[] = {
      {{}, {"z", "a2.png", "A10.svg", "b.svg"}},
      {{Column::name, true}, {"z", "b.svg", "A10.svg", "a2.png"}},
      {{Column::size}, {"z", "b.svg", "a2.png", "A10.svg"}},
      {{Column::kind}, {"z", "a2.png", "A10.svg", "b.svg"}},
      {{Column::firstDetail}, {"z", "b.svg", "a2.png", "A10.svg"}},
      {{std::nullopt}, {"b.svg", "A10.svg", "a2.png", "z"}}};
  for (const auto& [order, expected] : cases) {
    // The same model is ordered anew each time, so the rows that it already has must be sorted
    // again, and the last case must find the first order again.
    model.setOrder(order);
    std::vector<std::string> names;
    for (const RowId row : model.rowsIn(topRow)) names.push_back(model.item(row)->name);
    EXPECT_EQ(names, expected);
  }
}

TEST_F(Browse, TypingFindsAFile) {
  goTo(top);
  for (const int list : {ui::icons, ui::table}) {
    view->SetLook(list == ui::icons ? scrapbook::Look::thumbnails : scrapbook::Look::details);
    view->GetDlgItem(list)->SetFocus();
    // The second letter must narrow the search: "a" alone would also fit "a2.svg".
    test_input::type(*view->GetDlgItem(list), "a1");
    ASSERT_EQ(view->chosen().items.size(), 1u);
    EXPECT_EQ(view->chosen().items.front().name, "a10.svg");
  }
}

TEST_F(Browse, AnotherNameLeavesTheEndingAlone) {
  goTo(top / "b.svg");
  CWnd& list = *view->GetDlgItem(ui::icons);
  list.SetFocus();
  test_input::key(list, VK_F1 + 1);
  program.settle();
  // Only the part before the ending is selected when the change begins, so a single letter makes
  // "c.svg" of "b.svg".
  test_input::type(list, "c");
  test_input::key(list, VK_RETURN);
  while (fs::exists(top / "b.svg")) program.settle();
  EXPECT_TRUE(fs::exists(top / "c.svg"));
}

TEST_F(Browse, AsksBeforeItDeletes) {
  goTo(top);
  // The question must contain the name of the file. The item is read from the disc at each call,
  // so the file must still exist then.
  const auto remove = [&](const char* name, int answer) {
    User user(program.frame());
    user.answers(name, answer);
    scrapbook::FolderChoice choice{view->folder(), {*folders::itemAt(top / name)}};
    scrapbook::removeFiles(choice);
  };
  remove("b.svg", IDCANCEL);
  EXPECT_TRUE(fs::exists(top / "b.svg"));
  remove("b.svg", IDOK);
  EXPECT_FALSE(fs::exists(top / "b.svg"));

  /// As on another disc.
  struct WithoutTrash : folders::LocalFolder {
    using LocalFolder::LocalFolder;
    Result remove(const std::vector<folders::Item>&, Progress&) const override {
      // The error says that the file can't be moved across devices, and it makes the caller offer
      // to delete for good.
      return Result::failure("", EXDEV);
    }
  };
  const auto folder = std::make_shared<WithoutTrash>(top);
  // Refusing comes first, so that the file is still there for the second round.
  for (const int answer : {IDCANCEL, IDOK}) {
    User user(program.frame());
    // Two questions come one after the other: whether to use the trash, and, since there is none,
    // whether to delete at all.
    user.answers("to the trash", IDOK).answers("There is no trash", answer);
    scrapbook::removeFiles({folder, {*folders::itemAt(top / "a2.svg")}});
    EXPECT_EQ(fs::exists(top / "a2.svg"), answer == IDCANCEL);
  }
}

TEST_F(Browse, InsertsWhatWasFoundAndCopiesItElsewhere) {
  goTo(top);
  const scrapbook::FolderChoice chosen{view->folder(), {*folders::itemAt(top / "b.svg")}};
  scrapbook::openFiles(program.frame(), chosen);
  // A slow machine reads it while the user goes on.
  while (program.document().selection().isEmpty()) program.settle();
  // The box of the first selected object. Each insertion selects what it has brought, at another
  // place, so a changed box shows that the file has arrived.
  const auto place = [&] {
    const document::Version& version = program.document().version();
    return version.box(*version.find(program.document().selection().first()));
  };
  const Rect first = place();
  scrapbook::insertFiles(chosen);
  while (place() == first) program.settle();
  // A command that waits for a click means what is selected now, and not what comes then.
  const Rect second = place();
  ASSERT_TRUE(program.command(cmd::placeInContainer));
  scrapbook::insertFiles(chosen);
  while (place() == second) program.settle();
  // The arriving object has changed the selection, so the command that waited for a click must
  // have been given up.
  EXPECT_FALSE(isUnderWay(program.document(), document::Ground::selection));

  // The second argument cuts instead of copying, so that pasting takes the file away from here.
  scrapbook::copyFiles(chosen, true);
  // So other desktops know that they are cut.
  EXPECT_THAT(COleDataObject::clipboard().GetData("x-special/gnome-copied-files").value_or(""),
              testing::StartsWith("cut\nfile:///"));
  scrapbook::pasteFiles(folders::open((top / "sub").string()));
  EXPECT_TRUE(fs::exists(top / "sub/b.svg"));
  EXPECT_FALSE(fs::exists(top / "b.svg"));
}

TEST_F(Browse, ShowsWhatFilesLookLikeAndSurvivesBadOnes) {
  // The file begins as a PNG must and then breaks off, so it is recognised first and fails only
  // when it is read.
  std::ofstream(top / "bad.png") << "\x89PNG\r\n\x1a\n and no more";
  std::ofstream(top / "text.txt") << "words";
  fs::copy_file(fs::path(testData) / "../../../samples/bearing.plx", top / "own.plx");
  const folders::FolderPtr folder = folders::open(top.string());
  scrapbook::Thumbnails thumbnails(view->GetSafeHwnd(), WM_USER + 0x70);
  // The first request starts the work, which is collected until it has finished; only the second
  // request gives the final picture. An empty size means that there is none.
  const auto look = [&](const char* name) {
    const folders::Item item = *folders::itemAt(top / name);
    CBitmap picture = thumbnails.of(folder, item);
    while (!thumbnails.isFinished()) thumbnails.collect();
    return thumbnails.of(folder, item).size();
  };
  // The longer side becomes 64 and the other keeps the proportion: 40 by 20 grows to 64 by 32.
  EXPECT_EQ(look("b.svg"), (PixelSize{64, 32}));
  EXPECT_EQ(std::max(look("own.plx").width, look("own.plx").height), 64);
  EXPECT_EQ(look("bad.png"), PixelSize());
  EXPECT_EQ(look("text.txt"), PixelSize());

  EXPECT_TRUE(scrapbook::GetNoThumbnailsForNetworkedFiles()) << "before the user has decided";
  EXPECT_TRUE(scrapbook::SetNoThumbnailsForNetworkedFiles(false));
  EXPECT_FALSE(scrapbook::GetNoThumbnailsForNetworkedFiles());
}

TEST_F(Browse, TheListFliesOutAndGoesOnTellingWhatTheUserDoes) {
  goTo(top);
  auto& list = *view->GetDlgItem<CIconsCtrl>(ui::icons);
  const PixelRect home = list.GetWindowRect();
  view->SendMessage(WM_COMMAND, ui::flyOut);
  program.settle();
  EXPECT_GT(list.GetWindowRect().width(), home.width());
  // Folders come first, so the icon near the corner is "sub".
  test_input::click(list, {30, 30});
  program.settle();
  ASSERT_EQ(view->chosen().items.size(), 1u);
  EXPECT_EQ(view->chosen().items.front().name, "sub");
  // Escape first gives up the name that is being typed.
  test_input::key(list, VK_F1 + 1);
  test_input::type(list, "other");
  test_input::key(list, VK_ESCAPE);
  program.settle();
  EXPECT_GT(list.GetWindowRect().width(), home.width());
  EXPECT_TRUE(fs::exists(top / "sub"));
  // No name is being typed any more, so this time the key brings the list back into the panel.
  test_input::key(list, VK_ESCAPE);
  program.settle();
  // A narrow panel may scroll to where the keyboard is.
  EXPECT_EQ(list.GetWindowRect().width(), home.width());
}

TEST_F(Browse, AskedForAThumbnailSizeItShowsThat) {
  User user(program.frame());
  user.inDialog([](CDialog& dialog) {
    EXPECT_EQ(dialog.GetDlgItemText(dialogs::ThumbnailSize::pixels), "64 px");
    CWnd& pixels = *dialog.GetDlgItem(dialogs::ThumbnailSize::pixels);
    pixels.SetFocus();
    test_input::key(pixels, 'A', {.control = true});
    test_input::type(pixels, "5000");
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  scrapbook::ThumbnailSizeDialog dialog(64);
  EXPECT_EQ(dialog.DoModal(), IDOK);
  // 5000 is more than is allowed and comes back as the largest size, not as an error.
  EXPECT_EQ(dialog.side, scrapbook::largestThumbnail);
}

TEST_F(Browse, FilesAreDroppedIntoFolders) {
  goTo(top);
  scrapbook::FolderDropTarget target;
  // The first column of pixels stands for the folder where the file already lies, and any other
  // place for "sub".
  target.folderAt = [&](CWnd&, PixelPoint at) {
    return folders::open((at.x == 0 ? top : top / "sub").string());
  };
  // There is nothing to mark here, but the target still needs a function that it can call.
  target.mark = [](CWnd&, std::optional<PixelPoint>) {};
  scrapbook::copyFiles({view->folder(), {*folders::itemAt(top / "b.svg")}}, false);
  const COleDataObject data = COleDataObject::clipboard();
  // Dropping a file into its own folder would change nothing, so it is refused. Elsewhere it is
  // moved unless the control key asks for a copy.
  EXPECT_EQ(target.OnDragOver(*view, data, 0, {0, 0}), DROPEFFECT_NONE);
  EXPECT_EQ(target.OnDragOver(*view, data, 0, {1, 0}), DROPEFFECT_MOVE);
  EXPECT_EQ(target.OnDragOver(*view, data, MK_CONTROL, {1, 0}), DROPEFFECT_COPY);
  // A source may let its files only be copied.
  constexpr unsigned noMove = DROPEFFECT_COPY | DROPEFFECT_LINK;
  // A move is proposed, but the last set of effects lacks it, so a copy is made and the file stays
  // where it was.
  EXPECT_EQ(target.OnDropEx(*view, data, DROPEFFECT_MOVE, noMove, {1, 0}), DROPEFFECT_COPY);
  EXPECT_TRUE(fs::exists(top / "b.svg"));
  // The copy is removed, so that the same name is free for the move that follows.
  fs::remove(top / "sub/b.svg");
  // Whoever has offered them must not delete what has been moved already.
  EXPECT_FALSE(target.OnDrop(*view, data, DROPEFFECT_MOVE, {1, 0}));
  EXPECT_TRUE(fs::exists(top / "sub/b.svg"));
  EXPECT_FALSE(fs::exists(top / "b.svg"));
}

TEST_F(Browse, WhatLeadsToAMovedFileOrFolderGoesAlong) {
  const fs::path drawing = top / "sub/plate.plx";
  ASSERT_TRUE(program.document().DoSave(drawing));
  // The name is taken in the folder above, so the drawing that is moved there needs a number.
  ASSERT_TRUE(replaceFile(top / "plate.plx", "another"));
  const folders::FolderPtr shown = folders::open(top.string());
  {
    // One of the same name can't be had, and so takes no number.
    User user(program.frame());
    user.answers("plate.plx", IDOK);
    // One file is missing, so the whole counts as failed, but the other one is still moved, and
    // the open document follows it.
    EXPECT_FALSE(
        scrapbook::putFiles(shown, {(top / "gone/plate.plx").string(), drawing.string()}, true));
  }
  EXPECT_EQ(program.document().GetPathName(), top / "plate (2).plx") << "its name was taken";

  program.document().SetModifiedFlag(true);
  ASSERT_EQ(program.document().file().DoSaveDocument(false), DocumentFile::Saved::running);
  // The save that was just started must end before the file gets its new name. Otherwise it could
  // write the old name again after the renaming.
  scrapbook::renameFile(shown, *folders::itemAt(top / "plate (2).plx"), "b.plx");
  program.settle();
  EXPECT_EQ(program.document().GetPathName(), top / "b.plx");
  EXPECT_FALSE(fs::exists(top / "plate (2).plx")) << "the save was still under way";

  scrapbook::addToFavourites(folders::open((top / "sub").string()));
  scrapbook::renameFile(shown, *folders::itemAt(top / "sub"), "parts");
  // The favourite is a symbolic link. It keeps its own name, "sub", but must lead to the new one
  // of the folder.
  EXPECT_EQ(fs::read_symlink(folders::favourites() / "sub"), top / "parts");
}

TEST_F(Browse, WhatGoesToAServerIsSavedBefore) {
  const fs::path file = top / "plate.plx";
  ASSERT_TRUE(program.document().DoSave(file));
  program.document().SetModifiedFlag(true);
  User user(program.frame());
  // The file on the disc lacks the latest changes, so the user is asked first, and cancelling
  // gives up the upload.
  user.answers("Save the changes", IDCANCEL);
  EXPECT_FALSE(scrapbook::putFiles(std::make_shared<Server>(), {file.string()}, false));
}

TEST_F(Browse, KeysPasteIntoTheFolderThatIsShown) {
  goTo(top / "sub/inner.svg");
  CWnd& list = *view->GetDlgItem<CIconsCtrl>(ui::icons);
  list.SetFocus();
  test_input::key(list, 'X', {.control = true});
  // This key goes to the folder above, while the file that was cut waits on the clipboard.
  test_input::key(list, VK_BACK);
  wait();
  ASSERT_EQ(view->chosen().items.size(), 1u) << "the folder that he comes from";
  test_input::key(list, 'V', {.control = true});
  wait();
  EXPECT_TRUE(fs::exists(top / "inner.svg"));
  EXPECT_FALSE(fs::exists(top / "sub/inner.svg"));
  // Files that were cut can be pasted only once, as they no longer lie where the clipboard says.
  EXPECT_FALSE(scrapbook::canPasteFiles());
  ASSERT_EQ(view->chosen().items.size(), 1u);
  EXPECT_EQ(view->chosen().items.front().name, "inner.svg");
}

TEST_F(Browse, WhatLiesOnAServerIsFetchedWhenItIsPasted) {
  const auto server = std::make_shared<Server>();
  scrapbook::copyFiles({server, {*folders::itemAt(top / "b.svg")}}, false);
  const COleDataObject data = COleDataObject::clipboard();
  scrapbook::FolderDropTarget target;
  target.folderAt = [&](CWnd&, PixelPoint) { return folders::open((top / "sub").string()); };
  target.mark = [](CWnd&, std::optional<PixelPoint>) {};
  // Files from the same disc would be moved here, but what lies on a server is copied.
  EXPECT_EQ(target.OnDragOver(*view, data, 0, {}), DROPEFFECT_COPY);
  DrawingDropTarget page(program.view());
  EXPECT_EQ(page.OnDragEnter(program.view(), data, MK_CONTROL | MK_SHIFT, {}), DROPEFFECT_COPY)
      << "a link would lead to a copy that goes";
  EXPECT_TRUE(CanPasteFromClipboard());
  program.settle();
  // Neither dragging over a target nor asking whether something can be pasted may fetch anything,
  // since that would hold up the user.
  EXPECT_EQ(server->questions, 0);

  server->answers = false;
  {
    User user(program.frame());
    user.answers("silent", IDOK);
    // This is the first question to the server. Its failure must be told, and must not be kept as
    // the answer for later.
    EXPECT_FALSE(PasteFromClipboard(program.document()));
  }
  server->answers = true;
  scrapbook::pasteFiles(folders::open((top / "sub").string()));
  EXPECT_TRUE(fs::exists(top / "sub/b.svg"));
  // This uses the file that the paste before has fetched, so the number of questions stays at two.
  EXPECT_TRUE(PasteFromClipboard(program.document()));
  EXPECT_EQ(server->questions, 2) << "asked again only after a failure";

  // The copies go with the program.
  COleDataSource::FlushClipboard();
  EXPECT_FALSE(scrapbook::canPasteFiles());
}

TEST_F(Browse, WhoStopsAnUploadHearsWhatIsLeftOfIt) {
  User user(program.frame());
  user.answers("Half of it lies there", IDOK);
  const auto server = std::make_shared<Server>();
  EXPECT_FALSE(scrapbook::putFiles(server, {(top / "b.svg").string()}, false));
  // The upload still runs after it was cancelled, and its message comes only at its end. The user
  // who answers it must be there until then.
  WaitForLastingTasks();
}

TEST_F(Browse, NobodySavesIntoWhatWasFetched) {
  const fs::path file = top / "plate.plx";
  WVGDoc& drawing = program.document();
  ASSERT_TRUE(drawing.DoSave(file));
  // The drawing is closed first, so that the active document at the end is the one that was opened
  // from the server. The reference is not used after this.
  drawing.OnCloseDocument();
  scrapbook::openFiles(program.frame(), {std::make_shared<Server>(), {*folders::itemAt(file)}});
  program.settle();
  ASSERT_TRUE(GetActiveVGDoc());
  // The fetched file is only a passing copy, so the document has no path and saving can't go there
  // unnoticed.
  EXPECT_FALSE(GetActiveVGDoc()->HasPathName());
}
