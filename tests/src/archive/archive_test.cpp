// Earlier versions of drawings, kept by the library of the samples.
#include "base/Folders.h"
#include "base/Settings.h"
#include "framework/Commands.h"
#include "harness/User.h"
#include "module/docview/files/DocumentFile.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "src/states/Hand.h"

namespace fs = std::filesystem;

// Runs the program twice on one home folder to see a library taken up. The first run lacks the
// command, so the test copies the library into that folder and enters its path in the settings.
// The block ends this run, and the second one, started on the same settings, has the command. A
// saved drawing is then archived, overwritten by a newer one and brought back.
TEST(VersionArchive, GivesBackWhatWasKept) {
  const auto home = TemporaryFile::createFolder();
  const fs::path file = home->path() / "part.plx";
  {
    RunningProgram program({}, home->path());
    EXPECT_FALSE(framework::Commands::all().find(cmd::archiveDrawing));
    const fs::path library = folders::userData() / "Plugins" / "folderarchive.so";
    fs::create_directories(library.parent_path());
    fs::copy(
        fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "plugins/folderarchive.so",
        library);
    Settings settings(program.app().settingsFile());
    settings.set("Version archive", "InprocServer32", library.string());
    ASSERT_TRUE(settings.save());
  }
  RunningProgram program({}, home->path());
  EXPECT_TRUE(framework::Commands::all().find(cmd::archiveDrawing));
  EXPECT_FALSE(program.command(cmd::archiveDrawing));  // nothing has been drawn
  Hand hand(program);
  ASSERT_TRUE(program.command(cmd::rectangleTool));
  hand.drag(at(10, 10), at(50, 30));
  ASSERT_TRUE(program.document().DoSave(file.string()));
  // The file exists by now, but nothing has been archived from it yet.
  EXPECT_FALSE(program.command(cmd::retrieveArchivedVersion));
  hand.drag(at(10, 40), at(50, 60));
  User user(program.frame());
  // The second rectangle is unsaved. Answering no leaves the drawing modified, and what gets
  // archived is the file with its single rectangle.
  user.answers("Save the changes", IDNO);
  ASSERT_TRUE(program.command(cmd::archiveDrawing));
  EXPECT_TRUE(program.document().IsModified());

  ASSERT_TRUE(program.document().DoSave(file.string()));
  ASSERT_TRUE(program.command(cmd::retrieveArchivedVersion));
  // The file holds two rectangles since the last save, the archived version one. It opens under
  // another path, and only the name to revert to is still that of the file.
  EXPECT_EQ(hand.objects().size(), 1u);
  EXPECT_NE(program.document().GetPathName(), file.string());
  EXPECT_EQ(program.document().file().GetRevertFileName(), file.string());
}
