#include "base/CrashHandler.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include <cstdio>

namespace {

int recurse(volatile int* depth) {
  volatile int room[1000] = {*depth + 1};
  return room[0] == 0 ? 0 : recurse(room) + room[0];
}

}  // namespace

TEST(CrashHandler, RescuesAlsoWhenTheStackIsFullAndGoesOnAfterAnAttemptThatCrashes) {
  EXPECT_EXIT(
      {
        const CrashHandler handler([] {
          const bool first = CrashHandler::attempt([] { ::raise(SIGSEGV); });
          const bool second = CrashHandler::attempt([] {});
          std::fprintf(stderr, "first: %d, second: %d\n", first, second);
        });
        volatile int depth = 0;
        recurse(&depth);
      },
      [](int status) { return !WIFEXITED(status) || WEXITSTATUS(status) != 0; },
      "first: 0, second: 1");
}
