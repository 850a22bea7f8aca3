/*
 * Asks a local web server for the status of addresses, and checks failures and cancelling.
 */
#include "transfer/WebStatus.h"

#include <gtest/gtest.h>

#include <cerrno>

#include "harness/WebServer.h"

TEST(WebStatus, IsWhatTheServerSaysAtTheEnd) {
  const WebServer server;
  const Progress progress;
  // 0 stands for no status at all, as for the address that leads round in a circle.
  const std::pair<const char*, int> cases[] = {
      {"/Good", 200}, {"/good", 404}, {"/moved", 200}, {"/page", 200}, {"/circle", 0}};
  for (const auto& [path, status] : cases) {
    const auto answer = transfer::askForStatus(server.address + path, progress);
    EXPECT_EQ(answer ? *answer : 0, status) << path;
  }
  EXPECT_FALSE(transfer::askForStatus("http://127.0.0.1:1/", progress));
  EXPECT_FALSE(transfer::askForStatus("file:///etc/hostname", progress));
}

TEST(WebStatus, AServerThatSaysNothingIsGivenUp) {
  const WebServer server;
  Task<Outcome<int>> task([&](Progress& progress) {
    return transfer::askForStatus(server.address + "/silent", progress);
  });
  while (server.questions == 0) std::this_thread::yield();
  // Cancelled only once the server has counted the question, so the wait for the answer is what
  // ends.
  task.progress().cancel();
  EXPECT_EQ(task.take().result().systemError(), ECANCELED);
}
