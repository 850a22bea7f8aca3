/*
 * Runs workspace managers on temporary folders and checks which workspace is read, written and
 * remembered. A second manager on the same folder stands for the next start of the program.
 * Workspaces in the network folder can be chosen and copied, while the copies belong to the user.
 * The last test covers broadcasts by event name.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Files.h"
#include "framework/ICmnUI_Broadcaster.h"
#include "framework/WWorkspaceManager.h"
#include "framework/WorkspaceFile.h"
#include "framework/WorkspaceFolders.h"

using framework::Workspace;

TEST(Workspaces, HaveNamesAndKeepTheirOwnChanges) {
  const auto folder = TemporaryFile::createFolder();
  ASSERT_TRUE(folder);
  const Workspace factory = framework::factoryWorkspace();
  Workspace changed = factory;
  changed.menus.pop_back();

  WWorkspaceManager manager;
  manager.Initialize({folder->path()});
  int told = 0;
  const Subscription listening = manager.changed().listen([&] { ++told; });
  ASSERT_TRUE(manager.write(changed));
  ASSERT_TRUE(manager._SetCurrentWorkspace("Web"));
  // The change was written to Standard, so the new Web still reads as the factory's.
  EXPECT_TRUE(manager.read() == factory);
  for (const char* name : {"", "..", ".hidden", "a/b"}) {
    EXPECT_FALSE(manager._SetCurrentWorkspace(name)) << name;
  }
  // One notice in all, after a write, a switch and four refused names.
  EXPECT_EQ(told, 1);

  WWorkspaceManager next;
  next.Initialize({folder->path()});
  EXPECT_EQ(next._GetCurrentWorkspaceName(), "Web");
  EXPECT_THAT(next.names(), testing::ElementsAre("Standard", "Web"));
  ASSERT_TRUE(next._SetCurrentWorkspace("Standard"));
  EXPECT_TRUE(next.read() == changed);

  // Resetting twice shows that the copy set aside the first time doesn't stop the second reset.
  for (const char* time : {"once", "again"}) {
    next.Initialize({folder->path(), true});
    EXPECT_TRUE(next.read() == factory) << time;
  }
  EXPECT_TRUE(exists(folder->path() / ".Standard.old" / "workspace.txt"));
}

TEST(Workspaces, OfOthersAreCopiedAndNeverWritten) {
  const auto folder = TemporaryFile::createFolder(), network = TemporaryFile::createFolder();
  ASSERT_TRUE(folder && network);
  Workspace ofCompany = framework::factoryWorkspace();
  ofCompany.menus.pop_back();
  const auto file = network->path() / "Company" / "workspace.txt";
  std::filesystem::create_directories(file.parent_path());
  ASSERT_TRUE(replaceFile(file, ofCompany.write()));

  WWorkspaceManager manager;
  manager.Initialize({.userFolder = folder->path(), .networkFolder = network->path()});
  ASSERT_TRUE(manager._SetCurrentWorkspace("Company"));
  ASSERT_TRUE(framework::addWorkspace(manager, "Mine"));
  ASSERT_TRUE(manager._SetCurrentWorkspace("Mine"));
  EXPECT_TRUE(manager.read() == ofCompany);

  // A newer program has written it.
  ASSERT_TRUE(replaceFile(file, "PALETTES\n"));
  ASSERT_TRUE(manager._SetCurrentWorkspace("Company"));
  EXPECT_TRUE(manager.read() == framework::factoryWorkspace());
  EXPECT_TRUE(exists(file));
}

TEST(Broadcaster, TellsThoseWhoStillListen) {
  ICmnUI_Broadcaster events;
  int selections = 0;
  Subscription listening = events.Register("SelectionChange", [&] { ++selections; });
  events.UpdateListeners("SelectionChange");
  events.UpdateListeners("NewDocument");
  // Once the subscription is reset the third broadcast finds no listener, and the other event
  // never counted, which leaves 1.
  listening.reset();
  events.UpdateListeners("SelectionChange");
  EXPECT_EQ(selections, 1);
}
