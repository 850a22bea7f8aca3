// Opening, saving, reverting and closing, as a user does them.

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <QLocale>
#include <fstream>
#include <set>

#include "application/text/OnscreenText.h"
#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/Version.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Symbols.h"
#include "fills/Outline.h"
#include "filters/NativeFile.h"
#include "filters/WFilterManager.h"
#include "harness/RunningProgram.h"
#include "harness/SilentFolder.h"
#include "harness/Unlogged.h"
#include "harness/User.h"
#include "module/app/StartupAction.h"
#include "module/docservices/AutoBackup.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/FileKinds.h"
#include "module/docview/files/FilePreview.h"
#include "module/docview/files/Opening.h"
#include "module/docview/files/Templates.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "module/docview/tasks/LastingTasks.h"
#include "module/docview/tasks/WDocThreadInfo.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "names/dialogs/FileOfKind.h"
#include "names/dialogs/OpenTemplate.h"
#include "names/dialogs/SaveOptions.h"
#include "names/dialogs/Start.h"
#include "names/dialogs/Welcome.h"
#include "platform/document/Drawing.h"
#include "styles/WStyleList.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/CTabCtrl.h"
#include "windows/dialogs/CFileDialog.h"

namespace fs = std::filesystem;

namespace {

// One black rectangle of 20 by 10 millimetres, so a drawing opened from it holds exactly one
// object.
constexpr auto plate =
    "<svg xmlns='http://www.w3.org/2000/svg' width='20mm' height='10mm' viewBox='0 0 20 10'>"
    "<rect width='20' height='10'/></svg>";

// Reaches 2^30 units from the origin in each direction, so that a search in it finds what lies
// anywhere on a page.
constexpr Rect everywhere{-1 << 30, 1 << 30, 1 << 30, -1 << 30};

// Looks at the first page only; objects on later pages are not counted.
std::size_t objectsIn(const document::Version& version) {
  return version.objectsIn(*version.pages().front(), everywhere).size();
}

// Reads a file from disc apart from the running program, so that tests compare what was really
// written. A file that cannot be opened or read throws with its reason, which fails the test
// instead of passing for an empty drawing.
filters::Drawing contentOf(const std::string& path) {
  const auto file = InputFile::open(path);
  Progress progress;
  auto drawing = file ? filters::open(*file, progress) : file.result();
  if (!drawing) throw std::runtime_error(drawing.reason());
  return *std::move(drawing);
}

// Works only while a file dialog is in front, which is why it is called from the steps given to
// user.does(). With another dialog there, the cast throws.
CDialog& optionsOfFileDialog() {
  return *dynamic_cast<CFileDialog&>(*test_input::openDialog()).options;
}

void click(CDialog& dialog, int button) {
  dialog.GetDlgItem<CButton>(button)->Click();
}

/// No file of this process grows beyond a few bytes.
struct NoRoom {
  // Only the soft limit drops to 512 bytes. The hard limit stays as it was, because an ordinary
  // process could not raise it again afterwards.
  NoRoom() {
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit little{512, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &little);
  }
  // The limit goes back first, and only then the signal handler; the other way round, a write in
  // between could still end the process.
  ~NoRoom() {
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);
  }
  // Going beyond the limit raises SIGXFSZ, which ends a process by default. Ignored, it lets the
  // write fail with an error that the program can report. As a member initializer this runs before
  // the constructor body sets the limit.
  sighandler_t handler = signal(SIGXFSZ, SIG_IGN);
  rlimit before{};
};

// Gives each test a running program with an empty drawing and a user who is told beforehand what
// to do. Dialogs are answered while a command runs, so answers are prepared before the command, in
// the order in which the dialogs come.
class Files : public testing::Test {
 protected:
  std::string path(const std::string& name) const { return program.home() / name; }
  // The drawing in front at the time of the call. After opening, closing or changing windows it
  // may be another one, so tests that need a certain drawing keep a reference to it.
  WVGDoc& document() { return program.document(); }
  std::size_t objects() { return objectsIn(document().version()); }
  std::size_t objectsInFile(const std::string& name) {
    return objectsIn(contentOf(path(name)).content.version);
  }
  // Adds one object on each call, so the number of calls tells how many objects a drawing should
  // hold.
  document::NodeId draw() { return drawing::add(document(), {drawing::curve({})}).at(0); }
  // Each call adds an object before it saves: two calls with the same name leave two objects in
  // the file, and one in the copy beside it if such copies are made.
  void drawAndSave(const std::string& name) {
    draw();
    ASSERT_TRUE(document().DoSave(path(name)));
  }
  // Also lets the program finish what the command has set going. Tests that want to look in
  // between call program.command() directly. A failed ASSERT here leaves this helper, not the test
  // that called it.
  void command(UINT id) {
    ASSERT_TRUE(program.command(id));
    program.settle();
  }

  RunningProgram program;
  // Needs the frame of the program, so it comes after it.
  User user{program.frame()};
};

}  // namespace

// The save writes the drawing as it was when the save began. With one object saved, a second drawn
// before and a third during the save, the file gets two and the drawing stays modified.
TEST_F(Files, WhatIsDrawnDuringASaveIsStillToBeSaved) {
  drawAndSave("a.plx");
  // With nothing changed since the last save, the command is not available.
  EXPECT_FALSE(program.command(cmd::saveDrawing));
  draw();
  // Given false, it returns while the file is still being written, which leaves time to draw in
  // between.
  ASSERT_EQ(document().file().DoSaveDocument(false), DocumentFile::Saved::running);
  draw();
  while (document().file().isSaving()) program.app().TakeTurn();
  EXPECT_EQ(objectsInFile("a.plx"), 2u);
  EXPECT_TRUE(document().IsModified());

  // Closing waits for the save, and has nothing to ask then.
  ASSERT_TRUE(program.command(cmd::saveDrawing));
  command(cmd::closeDrawing);
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);
  // The third object arrives only if closing let the running save come to its end.
  EXPECT_EQ(objectsInFile("a.plx"), 3u);
}

// The same rule for the summary, which is no object of the drawing: a change made while the file
// is written must not be forgotten when the save ends and would clear the flag.
TEST_F(Files, WhatIsNotedDuringASaveIsStillToBeSaved) {
  draw();
  ASSERT_TRUE(document().DoSave(path("a.plx")));
  draw();
  ASSERT_EQ(document().file().DoSaveDocument(false), DocumentFile::Saved::running);
  document().summary().notes = "checked";
  // The notes are set as a plain field, so the change has to be announced by hand.
  document().SetModifiedFlag();
  while (document().file().isSaving()) program.app().TakeTurn();
  EXPECT_TRUE(document().IsModified());
}

// Leaving the macros out makes the file less than the drawing. The drawing takes the new name all
// the same but stays modified, and the next plain save writes the macros too.
TEST_F(Files, WithoutItsMacrosADrawingGetsItsNameAndIsStillToBeSaved) {
  drawAndSave("a.plx");
  const auto hasMacros = [this](const std::string& name) {
    return contentOf(path(name)).others.storage("apc") != nullptr;
  };
  // Any content in this storage will do here, because hasMacros asks only whether the file has the
  // storage.
  document().others().storages["apc"].streams["Project"] = com::Stream(std::string("Sub A"));
  document().SetModifiedFlag();
  // These steps run while the dialog of the command below is open; the options can be reached only
  // then.
  user.does([this] {
    click(optionsOfFileDialog(), dialogs::SaveOptions::macros);
    test_input::chooseFile(path("b.plx"));
  });
  command(cmd::saveAs);
  EXPECT_FALSE(hasMacros("b.plx"));
  EXPECT_EQ(document().GetPathName(), path("b.plx")) << "the next save would write over a.plx";
  EXPECT_TRUE(document().IsModified());
  command(cmd::saveDrawing);
  EXPECT_TRUE(hasMacros("b.plx"));
  EXPECT_FALSE(document().IsModified());

  // SVG has no place for the macros, so the user is told before anything is written, and can still
  // call it off.
  user.choosesFile(path("b.svg")).answers("The macros of the drawing are left out", IDCANCEL);
  command(cmd::saveAs);
}

TEST_F(Files, HiddenObjectsAreNotLostInOtherFormatsUnsaid) {
  draw();
  const document::NodeId hidden = draw();
  // Hides the second object, so that a drawing with one visible and one hidden object is left.
  ASSERT_TRUE(Unlogged::edit(document(), [&](document::Draft& draft) {
    draft.change(hidden, [](document::Node& node) { node.flags.isVisibleItself = false; });
    return Result();
  }));
  user.choosesFile(path("a.svg")).answers("What is not seen now is left out", IDCANCEL);
  command(cmd::saveAs);
  // Calling it off must not count as a save.
  EXPECT_TRUE(document().IsModified());
}

// A question comes when the drawing first moves into a format that keeps less. After Cancel the
// drawing is still unsaved; after OK it belongs to the PDF file, and further saves there ask
// nothing.
TEST_F(Files, WhatWouldComeBackAsPlainObjectsIsToldWhenADrawingMovesIntoAnotherFormat) {
  draw();
  command(cmd::selectAllObjects);
  // The clone is what PDF cannot keep as such; without one there would be no reason to ask.
  command(cmd::clone);
  user.choosesFile(path("a.pdf")).answers("clones and effects become plain", IDCANCEL);
  command(cmd::saveAs);
  EXPECT_TRUE(document().IsModified());
  user.choosesFile(path("a.pdf")).answers("clones and effects become plain", IDOK);
  EXPECT_TRUE(document().DoSave(""));
  EXPECT_FALSE(document().IsModified());
  draw();
  // No answer is prepared for this save, since none should be needed.
  EXPECT_TRUE(document().DoSave(path("a.pdf"))) << "there he has agreed to it";
}

// Before it writes, a save has to notice that the file is no longer the one last read or written.
// No leads on to a choice of another file, which is cancelled here, and only Yes writes over it.
TEST_F(Files, WhatOthersHaveWrittenMeanwhileIsNotReplacedUnasked) {
  drawAndSave("a.plx");
  // A few bytes more are enough to make it another file, and the comparison below shows that they
  // are still there.
  const std::string others = *readFile(path("a.plx"), 1 << 20) + "more";
  ASSERT_TRUE(replaceFile(path("a.plx"), others));
  draw();
  user.answers("changed by another program", IDNO).cancels();
  command(cmd::saveDrawing);
  EXPECT_EQ(*readFile(path("a.plx"), 1 << 20), others);
  EXPECT_TRUE(document().IsModified());

  user.answers("changed by another program", IDYES);
  command(cmd::saveDrawing);
  EXPECT_EQ(objectsInFile("a.plx"), 2u);
  // Asks nothing, because the save just before has made the file the program's own again.
  drawAndSave("a.plx");
  // Words that the user gives the file in a dialog are no news.
  ASSERT_TRUE(changeSummaryOf(path("a.plx"), [](filters::Summary& s) { s.notes = "for Jim"; }));
  drawAndSave("a.plx");
  // The notes were changed in the file, not in the open drawing, so the save has to take them over
  // instead of writing its older ones back.
  EXPECT_EQ(contentOf(path("a.plx")).summary.notes, "for Jim");
}

// Imitates a share that drops out: the same path still exists but leads to the local disc. Writing
// there would look like success although the share never gets the file.
TEST_F(Files, NothingIsSavedUnaskedWhereANetworkFolderWasConnected) {
  // Kept in memory, and thus on another file system than a home folder on disc. Named after the
  // home folder of this program.
  const fs::path share = fs::path("/dev/shm") / program.home().filename();
  // Also skips where the folder exists already, since create_directory then returns false.
  if (std::error_code none; !fs::create_directory(share, none)) GTEST_SKIP() << "no other disc";
  fs::create_directory_symlink(share, path("share"));
  drawAndSave("share/a.plx");
  fs::remove_all(share);
  fs::remove(path("share"));
  // A plain folder now takes the place of the link, as an empty mount point would.
  fs::create_directory(path("share"));
  draw();
  user.answers("is not connected any more", IDNO);
  command(cmd::saveDrawing);
  // Yes leads to the file dialog, and cancelling that still writes nothing.
  user.answers("is not connected any more", IDYES).cancels();
  command(cmd::saveDrawing);
  EXPECT_FALSE(fs::exists(path("share/a.plx")));
  // Choosing the very same path in the dialog is consent, so now the save goes to the local
  // folder.
  user.answers("is not connected any more", IDYES).choosesFile(path("share/a.plx"));
  command(cmd::saveDrawing);
  EXPECT_EQ(objectsInFile("share/a.plx"), 2u) << "the user has chosen it again";
}

// A proposed path is only a suggestion. As a file already lies there, saving brings up a dialog;
// once that is cancelled, the other file is untouched and the drawing still modified.
TEST_F(Files, ANameGivenByAMacroReplacesNoOtherDrawingUnasked) {
  drawAndSave("other.plx");
  // Taken before anything else happens, to tell later whether the file was replaced.
  const auto before = FileStamp::of(path("other.plx"));
  drawAndSave("own.plx");
  draw();
  document().file().proposePath(path("other.plx"));
  user.cancels();
  command(cmd::saveDrawing);
  EXPECT_TRUE(before->isSameFile(*FileStamp::of(path("other.plx"))));
  EXPECT_TRUE(document().IsModified());
}

// Follows a save that hangs in a silent folder while the user goes on: new drawing, another save,
// opening files, then giving up the hanging save for another place. Each step would block the test
// if the program waited for the folder in the foreground.
TEST_F(Files, AFolderThatDoesNotAnswerHoldsNobodyUp) {
  fs::create_directory(path("share"));
  drawAndSave("share/a.plx");
  // Makes the folder the usual place for drawings and templates, so that the dialogs and
  // templates::ownFolder() meet it as well.
  program.app().GetAppPrefs().SetDrawDocsDir(path("share"));
  program.app().GetAppPrefs().SetTemplateDir(path("share"));
  // The next dialog would begin where this one ends.
  user.cancels();
  ASSERT_TRUE(program.command(cmd::openDrawings));
  program.settle();
  draw();
  // An optional, so that the folder can be made to answer again before the test ends.
  std::optional<SilentFolder> share(path("share"));
  if (!*share) GTEST_SKIP() << "only the administrator can make such a folder";
  // While the folder is silent, the user's templates have to come from another place.
  EXPECT_NE(templates::ownFolder().parent_path(), path("share"));
  // Kept because document() means the new drawing from here on.
  WVGDoc& first = document();
  ASSERT_TRUE(program.command(cmd::saveDrawing));
  ASSERT_TRUE(first.file().isSaving());
  // Drawn while the save hangs: the first drawing now has three objects, the hanging save only
  // two.
  draw();
  ASSERT_TRUE(program.command(cmd::newDrawing));
  drawAndSave("other.plx");
  user.answers("does not answer", IDOK);
  EXPECT_FALSE(program.app().OpenFile(path("share/b.plx")));
  user.cancels();
  ASSERT_TRUE(program.command(cmd::openDrawings));

  // As in the list of background tasks.
  WDocThreadInfo::all().back()->RequestInterrupt();
  // After the interruption the user agrees to another place; b.plx then gets all three objects,
  // not the two of the save that was given up.
  user.answers("does not answer", IDYES).choosesFile(path("b.plx"));
  EXPECT_NE(first.file().DoSaveDocument(true), DocumentFile::Saved::no) << "nobody is asked twice";
  // Given true, the call above has to come back with the save finished.
  EXPECT_FALSE(first.file().isSaving());

  const filters::Filter& svg = *WFilterManager::instance().find(filters::svgId);
  ExportBesideWork(first, svg, path("share/a.svg"), exportRequestOf(first, {}));
  // Gives the export time to begin before it is interrupted.
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  WDocThreadInfo::all().front()->RequestInterrupt();
  user.answers("does not answer", IDOK);
  FinishLastingTasks();
  EXPECT_EQ(objectsInFile("b.plx"), 3u);
  share.reset();
  // The file in the share still has its first content: the save that was given up has not reached
  // it.
  EXPECT_EQ(objectsInFile("share/a.plx"), 1u);
}

// Closing has to let go of the content itself, not only of the window. A shape of the drawing is
// watched through a weak pointer, which runs out when the last owner is gone.
TEST_F(Files, AClosedDrawingLeavesMemory) {
  draw();
  // Only its address is compared below, to see when the opened drawing has come to the front.
  const WVGDoc& first = document();
  ASSERT_TRUE(replaceFile(path("plate.svg"), plate));
  ASSERT_TRUE(program.app().OpenFile(path("plate.svg")));
  while (&document() == &first) program.settle();
  // Belongs to the open drawing and must not be used once that is closed.
  const document::Version& version = document().version();
  const std::weak_ptr shape = version.drawn(*version.pages().front(), everywhere).at(0)->path;
  command(cmd::closeDrawing);
  // It is taken apart in the background.
  for (int i = 0; i < 500 && !shape.expired(); ++i) {
    // With 500 rounds of 10 milliseconds it waits five seconds at most, and ends early once the
    // shape is gone.
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  EXPECT_TRUE(shape.expired());
}

// An imported drawing gets a name beside its source, but with the folder silent nobody can tell
// whether that name is free. So the save asks for a file instead of waiting or writing blindly.
TEST_F(Files, ANameThatNobodyCanLookUpIsAskedFor) {
  fs::create_directory(path("share"));
  ASSERT_TRUE(replaceFile(path("share/plate.svg"), plate));
  ASSERT_TRUE(program.app().OpenFile(path("share/plate.svg")));
  // On a slow machine it comes later.
  while (objects() == 0) program.settle();
  draw();
  const std::optional<SilentFolder> share(path("share"));
  if (!*share) GTEST_SKIP() << "only the administrator can make such a folder";
  user.choosesFile(path("plate.plx"));
  command(cmd::saveDrawing);
  // The command may return while the file is still being written, so the test waits before it
  // reads.
  document().file().finishSaving();
  // The rectangle that was imported and the object drawn afterwards.
  EXPECT_EQ(objectsInFile("plate.plx"), 2u);
}

// A safety copy must be made even if the chosen folder hangs, so another folder has to take its
// place, and ordinary saves go on as usual.
TEST_F(Files, SafetyCopiesGoElsewhereWhenTheirFolderDoesNotAnswer) {
  fs::create_directory(path("share"));
  program.app().GetAppPrefs().SetAutoBackup(path("share"));
  draw();
  // Makes a copy, waits until it is written, and tells the folder it went to. Called once before
  // and once after the folder falls silent.
  const auto folderOfCopy = [&] {
    EXPECT_TRUE(SaveAutoBackup(document()));
    EXPECT_TRUE(document().backup().finish({}));
    return document().backup().file().parent_path();
  };
  EXPECT_EQ(folderOfCopy(), path("share"));
  // As a local it is gone before the members of the fixture, so the folder answers again before
  // the program ends.
  const std::optional<SilentFolder> share(path("share"));
  if (!*share) GTEST_SKIP() << "only the administrator can make such a folder";
  EXPECT_NE(folderOfCopy(), path("share"));
  drawAndSave("a.plx");
}

// Reverting would throw away the second object for a file that cannot be read now. The user is
// told, and both objects stay.
TEST_F(Files, RevertingWaitsForNoFolderThatDoesNotAnswer) {
  fs::create_directory(path("share"));
  drawAndSave("share/a.plx");
  draw();
  const std::optional<SilentFolder> share(path("share"));
  if (!*share) GTEST_SKIP() << "only the administrator can make such a folder";
  user.answers("does not answer", IDOK);
  command(cmd::revert);
  EXPECT_EQ(objects(), 2u);
}

// Each desktop entry in the sendto folder can become a command, beginning with firstPlace. The
// drawing is modified, so it has to be saved before it is sent, or the old content would go out.
TEST_F(Files, GoWhereFileManagersSendFiles) {
  constexpr UINT firstPlace = 33254;
  const fs::path places = program.home() / "data/manager/sendto", sent = path("sent.plx");
  fs::create_directories(places);
  // In a desktop entry, %F stands for the files handed over, so this place copies the drawing to
  // sent.plx.
  std::ofstream(places / "a.desktop")
      << "[Desktop Entry]\nName=Stick\nExec=cp %F \"" << sent.string() << "\"\n";
  // Its command line has no place for a file, so no command may appear for it.
  std::ofstream(places / "b.desktop") << "[Desktop Entry]\nName=Takes none\nExec=true\n";
  drawAndSave("a.plx");
  draw();
  user.answers("saved before it can go to \"Stick\"", IDYES);
  ASSERT_TRUE(program.command(firstPlace));
  EXPECT_FALSE(program.command(firstPlace + 1));
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
  // A copy exists before it is complete, so the contents are compared. The check for existence has
  // to come first, because a missing file cannot be read.
  const auto isSent = [&] { return *readFile(path("a.plx"), 1 << 20) == *readFile(sent, 1 << 20); };
  while (!(fs::exists(sent) && isSent()) && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_EQ(objectsInFile("sent.plx"), 2u);
}

// After two saves the file holds two objects and the copy beside it one. When the file is then
// empty or cut in half, the user is offered the copy, in both rounds.
TEST_F(Files, OneThatIsEmptyOrDamagedComesBackAsItWasBefore) {
  drawAndSave("a.plx");
  drawAndSave("a.plx");
  const std::string sound = *readFile(path("a.plx"), 1 << 20);
  for (const std::string& left : {std::string(), sound.substr(0, sound.size() / 2)}) {
    command(cmd::closeDrawing);
    ASSERT_TRUE(replaceFile(path("a.plx"), left));
    user.answers("lies beside it", IDNO);
    // Declined, the offer leaves nothing to open.
    EXPECT_FALSE(program.app().OpenFile(path("a.plx")));
    user.answers("lies beside it", IDYES);
    ASSERT_TRUE(program.app().OpenFile(path("a.plx")));
    program.settle();
    EXPECT_EQ(objects(), 1u);
    // The drawing comes from the copy, not from the file whose name it bears, so it counts as
    // unsaved.
    EXPECT_TRUE(document().IsModified());
    command(cmd::saveDrawing);
    EXPECT_EQ(objectsInFile("a.plx"), 1u);
    // This save must not move the damaged file over the copy, which would destroy the last sound
    // one.
    EXPECT_EQ(objectsInFile("a.plx.bak"), 1u) << "what was damaged is no copy";
  }
}

// Both the copy beside the file and the safety copy open as drawings without a name. The first
// holds one object, the second three, as one more was drawn after the second save.
TEST_F(Files, NobodySavesHisWorkIntoACopy) {
  drawAndSave("a.plx");
  drawAndSave("a.plx");
  draw();
  ASSERT_TRUE(SaveAutoBackup(document()));
  ASSERT_TRUE(document().backup().finish({}));
  const std::string copy = document().backup().file();
  for (const auto& [file, count] : {std::pair(path("a.plx.bak"), 1u), {copy, 3u}}) {
    ASSERT_TRUE(OpenFileByType(file));
    EXPECT_EQ(objects(), count);
    EXPECT_FALSE(document().HasPathName()) << file;
    EXPECT_TRUE(document().IsModified()) << "the whole drawing is another one";
    (void)document().file().Revert(true);
    EXPECT_TRUE(document().IsModified()) << "and stays so";
    const std::string name = std::to_string(count) + ".plx";
    user.does([&] {
      // The dialog offers the name of the original, not that of the copy.
      EXPECT_EQ(test_input::offeredFile(), path("a.plx"));
      test_input::chooseFile(path(name));
    });
    EXPECT_TRUE(document().DoSave(""));
    EXPECT_EQ(objectsInFile(name), count);
    command(cmd::closeDrawing);
  }
}

// The open drawing follows when its folder gets a new name, and its next save asks nothing
// although the path has changed.
TEST_F(Files, ADrawingGoesAlongWhenItsFileIsMoved) {
  fs::create_directory(path("old"));
  drawAndSave("old/a.plx");
  fs::rename(path("old"), path("new"));
  followMovedFile(path("old"), path("new"));
  EXPECT_EQ(document().GetPathName(), path("new/a.plx"));
  drawAndSave("new/a.plx");
  EXPECT_EQ(objectsInFile("new/a.plx"), 2u);
  // Another file has that name.
  fs::remove(path("new/a.plx"));
  // What lies at the new path now was never written by this drawing, so the name must not follow
  // there.
  ASSERT_TRUE(replaceFile(path("b.plx"), "another"));
  followMovedFile(path("new/a.plx"), path("b.plx"));
  EXPECT_EQ(document().GetPathName(), path("new/a.plx"));
}

// The drawing is unmodified, yet with its file gone the open window holds the only copy. Closing
// therefore asks, and Yes writes the file again.
TEST_F(Files, TheLastCopyOfADrawingIsNotClosedUnasked) {
  drawAndSave("a.plx");
  fs::remove(path("a.plx"));
  user.answers("not in its folder", IDYES);
  command(cmd::closeDrawing);
  EXPECT_EQ(objectsInFile("a.plx"), 1u);
}

// Only open drawings that are modified and lie at or below the given paths matter. The first two
// calls ask nothing: once the drawing is saved, once it is not among the paths.
TEST_F(Files, WhoTakesThemAsTheyAreIsAskedAboutOpenOnes) {
  drawAndSave("a.plx");
  EXPECT_TRUE(saveOpenOnes({program.home()}));
  draw();
  EXPECT_TRUE(saveOpenOnes({path("b.plx")}));
  // Two answers for the two calls below: Cancel makes the first return false, Yes saves and lets
  // the second succeed. They show that a folder and a single file can both be named.
  user.answers("Save the changes", IDCANCEL).answers("Save the changes", IDYES);
  EXPECT_FALSE(saveOpenOnes({program.home()}));
  EXPECT_TRUE(saveOpenOnes({path("a.plx")}));
  EXPECT_EQ(objectsInFile("a.plx"), 2u);
}

// The choice is made before the notes change. The save has to take the notes as they are when it
// starts, not as they were when the choice was made.
TEST_F(Files, WordsAreWrittenAsTheyAreWhenTheSaveBegins) {
  drawAndSave("a.plx");
  const SaveChoice choice = document().file().usualChoice();
  // As a macro does that is told of the save.
  document().summary().notes = "checked";
  ASSERT_TRUE(document().file().saveQuietly(choice));
  EXPECT_EQ(contentOf(path("a.plx")).summary.notes, "checked");
}

// A save in the midst of editing has to write the container as a container, though its contents
// are laid open on the screen.
TEST_F(Files, TheContentsOfAContainerAreSavedWhileTheyAreEdited) {
  const WNodeHandle container = document().handle(draw()), inside = document().handle(draw());
  ASSERT_TRUE(LogInsetraPlaceInside({document(), {inside}}, container, false));
  ASSERT_TRUE(LogInsetraStartEdit(document(), container));
  // Reads the file afresh each time. The container object itself must be in the file, for it is
  // looked up by its id.
  const auto isContainerInFile = [&] {
    const document::Version saved = contentOf(path("a.plx")).content.version;
    return contentsOf(saved, *saved.find(container.GetStaticID())) != nullptr;
  };
  ASSERT_TRUE(document().DoSave(path("a.plx")));
  EXPECT_TRUE(isContainerInFile());
  // This was the only object inside. The next save finds a plain object in place of the container,
  // and the editing has ended.
  ASSERT_TRUE(LogObjectDelete({document(), {inside}}));
  command(cmd::saveDrawing);
  while (document().file().isSaving()) program.app().TakeTurn();
  EXPECT_FALSE(isContainerInFile());
  EXPECT_EQ(depthInContainers(document()), 0);
}

// Each successful save moves the former file to the copy: one object there after the second save.
// A save that fails and one with copies switched off must both leave that copy alone.
TEST_F(Files, WhatASaveReplacesStaysBesideIt) {
  drawAndSave("a.plx");
  drawAndSave("a.plx");
  EXPECT_EQ(objectsInFile("a.plx.bak"), 1u);
  draw();
  {
    // The limit holds for this block only; the later checks need to write again.
    const NoRoom full;
    user.answers("was not saved", IDNO);
    EXPECT_FALSE(document().DoSave(path("a.plx")));
  }
  EXPECT_EQ(objectsInFile("a.plx.bak"), 1u);
  program.app().GetAppPrefs().SetMakeBackupOnSave(false);
  drawAndSave("a.plx");
  EXPECT_EQ(objectsInFile("a.plx.bak"), 1u);
  // Four objects: two from the saves, one drawn before the failed save, one by the last call.
  EXPECT_EQ(objectsInFile("a.plx"), 4u);
}

// The object is selected first, because a Delete key that got through would then remove it, and
// Ctrl+W would try to close the drawing a second time.
TEST_F(Files, KeysPressedInAMessageDoNotReachTheDrawingBehindIt) {
  document().TreeMgr()->restore(document::Selection({draw()}));
  user.does([&] {
    test_input::keyInDialog(VK_DELETE);
    test_input::keyInDialog('W', {.control = true});
    // Checked while the message is still open, before the answer closes the drawing anyway.
    EXPECT_EQ(objects(), 1u);
    EXPECT_THAT(test_input::openMessage().value_or(""), testing::HasSubstr("Save the changes"));
    test_input::answerMessage(IDNO);
  });
  command(cmd::closeDrawing);
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);
}

// Two tries with no room on the disc. In the first, closing is given up because the save failed.
// In the second, the user takes another place.
TEST_F(Files, ASaveThatFailsSaysSoAndKeepsTheDrawingOpen) {
  drawAndSave("a.plx");
  draw();
  // An optional, so that the room can come back in the middle of a dialog.
  std::optional<NoRoom> full(std::in_place);
  user.answers("Save the changes", IDYES).answers("\"a.plx\" was not saved", IDNO);
  command(cmd::closeDrawing);
  EXPECT_TRUE(document().IsModified());

  user.answers("somewhere else", IDYES).does([&] {
    // Room is made only now, after the save to the old place has failed and before the new file is
    // written.
    full.reset();
    test_input::chooseFile(path("b"));
  });
  command(cmd::saveDrawing);
  EXPECT_FALSE(document().IsModified());
  // The name was given as just "b"; the ending is added by the program.
  EXPECT_EQ(document().GetPathName(), path("b.plx"));
  EXPECT_EQ(objectsInFile("a.plx"), 1u);
  EXPECT_EQ(objectsInFile("b.plx"), 2u);
}

// Sets the same options twice, once followed by Escape and once by a file name. Only the second
// time may they reach the drawing and its file.
TEST_F(Files, TheOptionsOfTheSaveDialogCountOnlyAfterOk) {
  draw();
  const auto choose = [] {
    optionsOfFileDialog().SetDlgItemText(dialogs::SaveOptions::keywords,
                                         "gear, " + std::string(200, 'x'));
    optionsOfFileDialog().GetDlgItem<CComboBox>(dialogs::SaveOptions::thumbnail)->SetCurSel(1);
  };
  user.does([&] {
    EXPECT_EQ(fs::path(test_input::offeredFile()).filename(), "Drawing 1.plx");
    choose();
    test_input::keyInDialog(VK_ESCAPE);
  });
  command(cmd::saveDrawing);
  // Each part stays below the usual limit of 255 bytes for a name (200, and 204 with the ending),
  // while the whole path passes 400. So the save is tested with a very long path as well.
  const std::string deep = std::string(200, 'd') + '/' + std::string(200, 'e');
  fs::create_directory(path(deep.substr(0, 200)));
  ASSERT_TRUE(document().DoSave(path(deep + ".plx")));
  EXPECT_EQ(contentOf(path(deep + ".plx")).summary.keywords, "");
  // The picture has its usual width, since the choice made before Escape was dropped; after OK
  // below it is 64.
  EXPECT_EQ(FilePreview::of(path(deep + ".plx")).picture.size().width, 256);

  user.does([&] {
    choose();
    test_input::chooseFile(path("b.plx"));
  });
  command(cmd::saveAs);
  const FilePreview preview = FilePreview::of(path("b.plx"));
  EXPECT_THAT(preview.everything(), testing::HasSubstr("Keywords: gear"));
  EXPECT_EQ(preview.picture.size().width, 64);
}

// Saving a part is like an export: the file gets its own keywords, while the name, summary and
// modified flag of the drawing stay as they were.
TEST_F(Files, SavingTheSelectionLeavesTheDrawingUnsaved) {
  draw();
  drawAndSave("whole.plx");
  const auto selectionTo = [this](const std::string& name) {
    // Captures the name by value, because the steps run later, when the argument of this call is
    // gone.
    return [=, this] {
      click(optionsOfFileDialog(), dialogs::SaveOptions::onlySelection);
      optionsOfFileDialog().SetDlgItemText(dialogs::SaveOptions::keywords, "for Jim");
      test_input::chooseFile(path(name));
    };
  };
  document().TreeMgr()->SelectNode(document().handle(draw()));
  user.does(selectionTo("part.plx"));
  command(cmd::saveAs);
  EXPECT_EQ(objectsInFile("part.plx"), 1u);
  EXPECT_EQ(contentOf(path("part.plx")).summary.keywords, "for Jim");
  EXPECT_EQ(document().summary().keywords, "");
  EXPECT_EQ(document().GetPathName(), path("whole.plx"));
  ASSERT_TRUE(document().IsModified());

  command(cmd::saveDrawing);
  // The drawing has just been saved whole with three objects; now one of them replaces that file,
  // so the drawing has to count as modified again.
  user.does(selectionTo("whole.plx")).answers("exists already", IDYES);
  command(cmd::saveAs);
  EXPECT_TRUE(document().IsModified()) << "two objects are in no file";
}

// While a symbol is edited, its parts are what can be selected. Saving the selection must write
// the one chosen part, not the symbol and not the page.
TEST_F(Files, PartsOfASymbolAreSavedAloneWhileItIsEdited) {
  const document::NodeId bolt = draw(), nut = draw();
  ASSERT_TRUE(LogSymbolCreate({document(), document().handles({bolt, nut})}, "Bolt"));
  // It can be edited where it is placed, and also when it is not.
  for (const bool isPlaced : {true, false}) {
    // The second round deletes the placed symbol, which leaves only its definition to be edited.
    if (!isPlaced)
      ASSERT_TRUE(LogObjectDelete(
          {document(),
           {document().handle(*document::editableObjects(document().version()).front())}}));
    ASSERT_TRUE(LogSymbolStartEdit(document(), SymbolHelper::FindDefinition(document(), "Bolt")));
    const document::Node& part = *document::editableObjects(document().version()).front();
    document().TreeMgr()->SelectNode(document().handle(part));
    SaveChoice choice = document().file().usualChoice();
    choice.path = path("part.plx");
    choice.onlySelection = true;
    ASSERT_TRUE(document().file().saveQuietly(choice));
    EXPECT_EQ(objectsInFile("part.plx"), 1u) << isPlaced;
    // Ends the editing, so that the next round sees the placed symbol among the editable objects
    // again instead of its parts.
    ASSERT_TRUE(LogInsetraStopEdit(document()));
  }
}

// Goes through the ways in which writing SVG can fail or succeed. Only a file that was really
// written clears the modified flag, gives the drawing its name and starts the waiting time of the
// safety copy anew.
TEST_F(Files, AForeignFormatCountsAsSavedOnlyWhenItWasWritten) {
  // Marks an empty drawing as changed, so that there is a reason to save but no object to write.
  document().SetModifiedFlag();
  user.choosesFile(path("a.svg")).answers("nothing to write", IDOK);
  EXPECT_FALSE(document().DoSave(""));
  ASSERT_TRUE(replaceFile(path("plate.svg"), plate));
  ASSERT_TRUE(OpenFileByType(path("plate.svg")));
  document().SetModifiedFlag();
  // A link into a folder that does not exist: the name can be chosen, but writing to it must fail.
  fs::create_symlink(path("nowhere/a.svg"), path("lost.svg"));
  user.choosesFile(path("lost.svg")).answers("Nothing can be written", IDNO);
  EXPECT_FALSE(document().DoSave(""));
  EXPECT_TRUE(document().IsModified());

  // The time is taken once, when the lambda is made. A save after that begins its own five minutes
  // later, so at this time plus five minutes the next copy is not yet due.
  const auto isCopiedAfterFiveMinutes = [&, now = std::chrono::system_clock::now()] {
    constexpr std::chrono::minutes interval(5);
    return document().backup().isDue(now + interval, interval);
  };
  ASSERT_TRUE(isCopiedAfterFiveMinutes());
  user.choosesFile(path("a.svg"));
  EXPECT_TRUE(document().DoSave(""));
  EXPECT_FALSE(document().IsModified());
  EXPECT_EQ(document().GetPathName(), path("a.svg"));
  EXPECT_FALSE(isCopiedAfterFiveMinutes()) << "the waiting begins anew";

  // It has no room for another page, which closing would throw away.
  command(cmd::insertPageAfter);
  // Yes leads to a save that SVG cannot carry out for two pages, so the drawing has to stay open
  // with both of them.
  user.answers("Save the changes", IDYES).answers("holds one page", IDOK).answers("stays", IDOK);
  command(cmd::closeDrawing);
  EXPECT_EQ(document().version().pages().size(), 2u);
}

// Objects on a layer for every page belong to no single page. They still count as something to
// write, so no message is expected.
TEST_F(Files, WhatLiesOnEveryPageAloneIsEnoughForAForeignFormat) {
  draw();
  command(cmd::layerOnEveryPage);
  user.choosesFile(path("a.svg"));
  EXPECT_TRUE(document().DoSave(""));
}

// The free name is found by counting up: plate.plx exists, so the first drawing gets plate_1, and
// the second plate_2 because an open drawing holds plate_1. Neither file is written yet, so
// neither counts as recent.
TEST_F(Files, AnImportedDrawingGetsAFreeNameAndWritesOverNothing) {
  ASSERT_TRUE(replaceFile(path("plate.svg"), plate));
  ASSERT_TRUE(replaceFile(path("plate.plx"), "another"));
  EXPECT_EQ(OpenFileByType(path("plate.svg"))->GetPathName(), path("plate_1.plx"));
  EXPECT_EQ(OpenFileByType(path("plate.svg"))->GetPathName(), path("plate_2.plx"));
  EXPECT_TRUE(program.app().recentFiles().paths().empty());

  // Someone else takes the second drawing's name before it was ever saved. The save must then ask
  // instead of writing over that file.
  ASSERT_TRUE(replaceFile(path("plate_2.plx"), "came later"));
  draw();
  // As long as nothing is written there, others may have the name.
  user.choosesFile(path("plate_1.plx"));
  ASSERT_TRUE(document().DoSave(document().GetPathName()));
  EXPECT_EQ(*readFile(path("plate_2.plx"), 100), "came later");
  command(cmd::closeDrawing);
  // The first drawing is in front again. Its name plate_1 was used by the second in the meantime,
  // so it too has to ask.
  user.choosesFile(path("plate_3.plx"));
  ASSERT_TRUE(document().DoSave(document().GetPathName()));
  EXPECT_EQ(objectsInFile("plate_1.plx"), 2u);

  // The numbers 1 to 3 exist as files by now, which leaves plate_4, and saving there needs no
  // question.
  ASSERT_TRUE(OpenFileByType(path("plate.svg")));
  ASSERT_TRUE(document().DoSave(document().GetPathName()));
  EXPECT_THAT(program.app().recentFiles().paths(),
              testing::ElementsAre(path("plate_4.plx"), path("plate_3.plx"), path("plate_1.plx")));
}

// The old content may go only when the new one has been read. A damaged file and a missing one are
// told apart by the result, and both leave the two objects and the modified flag as they were.
TEST_F(Files, RevertingReplacesTheDrawingOnlyByOneThatWasRead) {
  drawAndSave("a.plx");
  const WNodeHandle unsaved = document().handle(draw());
  const std::string sound = *readFile(path("a.plx"), 1 << 20);
  ASSERT_TRUE(replaceFile(path("a.plx"), sound.substr(0, sound.size() / 2)));
  user.answers("Discard", IDOK).answers("damaged", IDOK);
  command(cmd::revert);
  EXPECT_EQ(document().file().Revert(true), DocumentFile::Reverted::failed);
  fs::remove(path("a.plx"));
  EXPECT_EQ(document().file().Revert(true), DocumentFile::Reverted::noFile);
  EXPECT_EQ(objects(), 2u);
  EXPECT_TRUE(document().IsModified());

  // Opening it again, by whatever name, reverts too.
  ASSERT_TRUE(replaceFile(path("a.plx"), sound));
  // A link to the same file has to lead to the drawing that is already open, not to a second
  // window on it.
  fs::create_symlink(path("a.plx"), path("link.plx"));
  user.answers("has changes", IDYES);
  EXPECT_EQ(OpenFileByType(path("link.plx")), &document());
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 1);
  EXPECT_EQ(objects(), 1u);
  EXPECT_FALSE(document().IsModified());
  // The id of the object thrown away must not be given out again, or an old handle would point to
  // the new object.
  EXPECT_NE(draw(), unsaved.GetStaticID());
}

// The file is overwritten with zero bytes, so opening it from the recent list fails. No window is
// left behind, and the entry goes from the list, which makes the command unavailable.
TEST_F(Files, AFileThatCannotBeReadOpensNoWindowAndLeavesTheRecentOnes) {
  drawAndSave("a.plx");
  command(cmd::closeDrawing);
  ASSERT_TRUE(replaceFile(path("a.plx"), std::string(4096, '\0')));
  user.answers("a.plx\" cannot be opened", IDOK);
  command(cmd::firstRecentDrawing);
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);
  EXPECT_FALSE(program.command(cmd::firstRecentDrawing));
}

// A number is taken while an open drawing holds it, even after that was saved under a name of its
// own, or while a file in the documents folder bears it. Closing the second drawing sets 2 free;
// the file "Drawing 4.plx" makes the last one skip to 5.
TEST_F(Files, NewDrawingsTakeTheLowestFreeNumber) {
  WVGDoc* const second = NewDocument();
  drawAndSave("Drawing 2.plx");
  EXPECT_EQ(NewDocument()->GetTitle(), "Drawing 3");
  second->OnCloseDocument();
  EXPECT_EQ(NewDocument()->GetTitle(), "Drawing 2");
  fs::create_directories(documentsFolder());
  ASSERT_TRUE(replaceFile(documentsFolder() / "Drawing 4.plx", "closed"));
  EXPECT_EQ(NewDocument()->GetTitle(), "Drawing 5");
}

// Six files are opened at once; the four templates among them each bring up a dialog, the two
// drawings none. The same drawing is saved under each name with one more object, so the counts 1
// to 6 tell which file an opened drawing came from.
TEST_F(Files, TheAnswerAboutATemplateCountsForThatTemplateAlone) {
  for (const char* name : {"a.kvd", "b.plx", "c.kvd", "d.kvd", "e.pxt", "f.plx"}) drawAndSave(name);
  command(cmd::closeDrawing);
  using enum dialogs::OpenTemplate::Control;
  const auto clicking = [](std::vector<int> buttons) {
    return [=](CDialog& dialog) {
      for (const int button : buttons) click(dialog, button);
    };
  };
  // One entry for each template in turn. The first is confirmed as offered and begins a drawing
  // with its contents. The second switches the contents off, and goes to editing and back. The
  // third is opened for editing itself, and the last is cancelled and does not appear.
  user.inDialog(clicking({IDOK}))
      .inDialog(clicking({contents, editing, newDrawing, IDOK}))
      .inDialog(clicking({editing, IDOK}))
      .cancels();
  openChosenFiles(
      {path("a.kvd"), path("b.plx"), path("c.kvd"), path("d.kvd"), path("e.pxt"), path("f.plx")});
  std::vector<std::pair<std::string, std::size_t>> opened;
  for (CDocument* each : program.app().documents()) {
    opened.emplace_back(each->GetTitle(), objectsIn(static_cast<WVGDoc*>(each)->version()));
  }
  EXPECT_EQ(opened,
            (decltype(opened){
                {"Drawing 1", 1}, {"b.plx", 2}, {"Drawing 2", 0}, {"d.kvd", 4}, {"f.plx", 6}}));
}

// The dialog is run twice. The first time its options and the ending .kvd for "house" have to come
// through. The second time it is cancelled, and the name passed in must stay as it was.
TEST_F(Files, AFileOfAKindIsAskedForAndItsOptionsAreRemembered) {
  user.does([this] {
        click(optionsOfFileDialog(), dialogs::FileOfKind::withContents);
        optionsOfFileDialog().GetDlgItem<CComboBox>(dialogs::FileOfKind::thumbnail)->SetCurSel(1);
        test_input::chooseFile(path("house"));
      })
      .cancels();
  std::string chosen = path("plain.kvd");
  EXPECT_EQ(RunFileDialogByKind(FileKind::savedTemplate, nullptr, chosen, false),
            FileChoice::newFile);
  EXPECT_EQ(chosen, path("house.kvd"));
  EXPECT_TRUE(GetSaveDialogCheckState(false));
  EXPECT_FALSE(GetSaveDialogCheckState(true));
  EXPECT_EQ(GetRememberedHeaderSize(FileKind::savedTemplate), 1);
  EXPECT_EQ(RunFileDialogByKind(FileKind::symbols, nullptr, chosen, true), FileChoice::cancelled);
  EXPECT_EQ(chosen, path("house.kvd"));
}

// Even for a template reached through the recent list, the result is a new drawing without a name,
// so that a save cannot write over the template.
TEST_F(Files, ATemplateThatNobodyChoseToEditBeginsADrawing) {
  drawAndSave("frame.pxt");
  command(cmd::closeDrawing);
  command(cmd::firstRecentDrawing);
  EXPECT_FALSE(document().HasPathName());
  EXPECT_EQ(objects(), 1u);
}

TEST_F(Files, ATemplateOfTheUserIsOfferedForNewDrawings) {
  draw();
  user.does([] {
    // Changing the type to a template has to move the dialog to the folder of the user's own
    // templates.
    test_input::chooseFileType(1);
    EXPECT_EQ(fs::path(test_input::offeredFile()).parent_path(), templates::ownFolder());
    test_input::chooseFile("Frame");
  });
  command(cmd::saveAs);
  const auto chooseFrame = [](CDialog& dialog) {
    CListBox& list = *dialog.GetDlgItem<CListBox>(dialogs::Welcome::files);
    list.SetCurSel(list.FindStringExact("Frame"));
    click(dialog, IDOK);
  };
  user.inDialog([&](CDialog& dialog) {
    CTabCtrl& tabs = *dialog.GetDlgItem<CTabCtrl>(dialogs::Welcome::tabs);
    // The user's own templates are the last category, so their tab has the highest index.
    const PixelRect own = tabs.GetItemRect(templates::categories - 1);
    test_input::click(tabs, {own.left + 10, own.top + 10});
    click(dialog, dialogs::Welcome::press);
    chooseFrame(dialog);
  });
  // The second time the dialog is as it was left.
  user.inDialog(chooseFrame);
  for (int round = 0; round < 2; ++round) {
    command(cmd::newFromTemplate);
    EXPECT_FALSE(document().HasPathName());
    EXPECT_EQ(objects(), 1u);
    EXPECT_EQ(document().GetDocPrefs()->GetSMHPixelResolution(), 11'811'024);
  }
}

// The start dialog is cancelled once, which opens nothing. Then it is switched off and a drawing
// is picked in the same dialog, and both have to take effect.
TEST_F(Files, TheDialogAtTheStartOpensARecentDrawingAndCanBeSwitchedOff) {
  drawAndSave("older.plx");
  drawAndSave("newer.plx");
  command(cmd::closeDrawing);
  WPrefsApp& preferences = program.app().GetAppPrefs();
  preferences.SetStartUpAppDisplay(int(StartupAction::ask));
  user.cancels();
  program.app().RunStartupAction();
  EXPECT_EQ(program.app().GetOpenDocumentCount(), 0);

  user.inDialog([](CDialog& dialog) {
    click(dialog, dialogs::Start::showAtStart);
    // The newest comes first in the list, so the second entry is older.plx.
    click(dialog, dialogs::Start::recent2);
  });
  program.app().RunStartupAction();
  EXPECT_EQ(document().GetTitle(), "older.plx");
  EXPECT_EQ(preferences.GetStartUpAppDisplay(), int(StartupAction::lastDrawing));
}

// Three drawings are opened, and the first is used just before the last. When the last closes, the
// first has to come to the front, not the second, which was opened later but used earlier.
TEST_F(Files, AClosedDrawingGivesWayToTheOneUsedBefore) {
  command(cmd::newDrawing);
  WVGDoc& before = document();
  command(cmd::newDrawing);
  command(cmd::newDrawing);
  WVGDoc& last = document();
  bringToFront(before);
  // Lets the change of window take effect before the next one, so that the order of use is noted.
  program.settle();
  bringToFront(last);
  command(cmd::closeDrawing);
  EXPECT_EQ(&document(), &before);
}

// Choosing a plane is no change that needs saving, yet the plane is written with the drawing and
// comes back when it is opened.
TEST_F(Files, ADrawingComesBackWithThePlaneThatWasDrawnOn) {
  command(cmd::planeXZ);
  EXPECT_FALSE(document().IsModified());
  drawAndSave("a.plx");
  command(cmd::closeDrawing);
  ASSERT_TRUE(OpenFileByType(path("a.plx")));
  EXPECT_EQ(program.view().activePlane(), EDrawingPlane::xz);
}

TEST_F(Files, ThatTakeTheirTimeOpenWhileTheUserDrawsOn) {
  // It is read for longer than anybody wants to wait.
  std::ofstream(path("slow.eps")) << "%!PS-Adobe-3.0 EPSF-3.0\n%%BoundingBox: 0 0 90 90\n"
                                     "realtime 1500 add { dup realtime lt { pop exit } if } loop\n"
                                     "0 0 50 50 rectfill showpage\n";
  WVGDoc& first = document();
  ASSERT_TRUE(program.app().OpenFile(path("slow.eps")));
  program.settle();
  // The call above has returned with the old drawing still in front, so the reading goes on in the
  // background.
  ASSERT_EQ(&document(), &first);
  EXPECT_TRUE(program.command(cmd::newLayer));
  // The caret may stay where he has typed last.
  ASSERT_TRUE(program.command(cmd::textTool));
  test_input::click(program.view(), {200, 150});
  test_input::type(program.view(), "M6");
  ASSERT_TRUE(OnscreenText::current());
  // A limit for slow machines; the loop ends as soon as the new drawing is in front.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (&document() == &first && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    program.settle();
  }
  EXPECT_EQ(document().GetPathName(), path("slow.plx"));
}

// Goes through each category but the last, which belongs to the user. The active layer must be one
// that can be drawn on, the default outline half a millimetre wide, and each template must have a
// preview.
TEST_F(Files, TheTemplatesOfTheProgramBeginDrawingsThatCanBeDrawnIn) {
  for (int category = 0; category < templates::categories - 1; ++category) {
    const std::vector<fs::path> all = templates::ofCategory(category);
    EXPECT_FALSE(all.empty()) << category;
    for (const fs::path& each : all) {
      const document::Version version = contentOf(each).content.version;
      const document::NodeFlags layer = version.find(version.data().activeLayer)->flags;
      EXPECT_TRUE(layer.isVisibleItself && !layer.isLockedItself && !layer.master) << each;
      const auto& style = version.data().styles->defaultOf(styles::Kind::graphic)->GetProperties();
      EXPECT_EQ(style.character.outline->width, unitsPerMillimetre / 2) << each;
      EXPECT_TRUE(FilePreview::of(each).picture) << each;
    }
  }
}

// Collects the ids of the texts that read "Company" from all sheets. A set with a single id means
// that a macro can find the text by that id in each sheet that has it; an empty set would fail
// too.
TEST_F(Files, OneMacroFillsInTheTitleBlocksOfSheetsOfAnySize) {
  std::set<document::NodeId> owners;
  for (const int category : {0, 1}) {
    for (const fs::path& sheet : templates::ofCategory(category)) {
      const document::Version version = contentOf(sheet).content.version;
      for (const document::Node* const text : everyText(version))
        if (text->details->story->text() == "Company") owners.insert(text->id);
    }
  }
  EXPECT_EQ(owners.size(), 1u);
}

// The same file is used twice, from its own place and as a copy in the home folder. Only the
// program's own template takes the user's language; the copy keeps the language it was written
// with.
TEST_F(Files, TheTemplatesOfTheProgramAreWrittenOnInTheLanguageOfTheUser) {
  // Collects languages from the default text styles and from the texts themselves, since either
  // could be left behind. One single element means that they all agree.
  const auto languagesIn = [](const fs::path& model) {
    const document::Version& version = NewDocumentFromTemplate(model, true)->version();
    std::set<std::string> all;
    for (const styles::Kind kind : {styles::Kind::artisticText, styles::Kind::paragraphText})
      all.insert(version.data().styles->defaultOf(kind)->GetProperties().character.language);
    for (const document::Node* const text : everyText(version)) {
      const text::Story& story = *text->details->story;
      all.insert(story.attributes({0, story.length()}).character.language);
    }
    return all;
  };
  const fs::path manual = templates::ofCategory(3).front(), own = path("own.kvt");
  fs::copy_file(manual, own);
  // The default locale holds for the whole process, so it is kept here and put back at the end.
  // The checks between are EXPECT, so a failure does not skip that.
  const QLocale before;
  QLocale::setDefault(QLocale(QLocale::German, QLocale::Germany));
  EXPECT_THAT(languagesIn(manual), testing::ElementsAre("de-DE"));
  EXPECT_THAT(languagesIn(own), testing::ElementsAre("en-US"));
  QLocale::setDefault(before);
}

// An argument may be one file, a list divided by commas, or a pattern with a star. The drawings
// have to open in the order given, with a1 before a2 for the pattern.
TEST(FilesOfTheCommandLine, MayBeListsAndPatterns) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  // Joining an empty name leaves a slash at the end, so that file names can simply be appended.
  const std::string in = folder.path() / "";
  {
    RunningProgram program;
    for (const char* name : {"site-plan", "a1", "a2", "b", "c,d"}) {
      ASSERT_TRUE(program.document().DoSave(in + name + ".plx"));
    }
  }
  // The first program has ended with its block before this one starts. The last argument is a file
  // whose name has a comma in it, and must not be split.
  RunningProgram program({in + "site-plan.plx", in + "a*.plx," + in + "b.plx", in + "c,d.plx"});
  std::vector<std::string> titles;
  for (const CDocument* each : program.app().documents()) titles.push_back(each->GetTitle());
  EXPECT_THAT(titles,
              testing::ElementsAre("site-plan.plx", "a1.plx", "a2.plx", "b.plx", "c,d.plx"));
}

TEST(RecentFiles, AreToldApartAndKeptShort) {
  EXPECT_EQ(RecentFiles::captionOf("/b/x.plx"), "/b/x.plx");
  const std::string folder(40, 'y');
  // The full path has 55 characters, so the front gives way to dots. The last folder stays, to
  // tell drawings of the same name apart.
  EXPECT_EQ(RecentFiles::captionOf('/' + folder + "/pump/plan.plx"), ".../pump/plan.plx");
  // Here the file name alone is too long with 76 characters; its first 50 stay, followed by three
  // dots.
  EXPECT_EQ(RecentFiles::captionOf("/b/" + std::string(76, 'y')), std::string(50, 'y') + "...");
}
