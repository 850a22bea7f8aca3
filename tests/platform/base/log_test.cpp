#include "base/Log.h"

#include <gtest/gtest.h>

#include "base/Files.h"

TEST(Log, KeepsPasswordsOutAndItsSizeSmall) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const auto path = folder.path() / "log.txt";
  setLogFile(path);
  logWarning("no answer from ftp://me:secret@host/a@b:c\nsecond line");
  const std::string text = *readFile(path, 1000);
  EXPECT_NE(text.find("warning: no answer from ftp://me:***@host/a@b:c second line\n"),
            std::string::npos)
      << text;

  const std::string line(100'000, 'x');
  for (int i = 0; i < 30; ++i) logInformation(line);
  EXPECT_LT(std::filesystem::file_size(path), 1'200'000u);
  EXPECT_TRUE(std::filesystem::exists(path.string() + ".old"));
  setLogFile({});
}
