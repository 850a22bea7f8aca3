/*
 * Checks, on a real mimeapps.list in a temporary folder that XDG_CONFIG_HOME points to until the
 * end of the test, that taking over a file type and giving it up again leaves the entries of other
 * programs alone.
 */
#include "module/options/FileAssociations.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "base/Files.h"

TEST(FileAssociations, LeaveWhatOtherProgramsHaveSet) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const char* const before = std::getenv("XDG_CONFIG_HOME");
  // Copied before setenv, which may invalidate the text behind the pointer. Afterwards before only
  // tells whether the variable was set.
  const std::string kept = before ? before : "";
  ::setenv("XDG_CONFIG_HOME", folder.path().c_str(), 1);
  const auto list = folder.path() / "mimeapps.list";
  EXPECT_TRUE(options::openByUs("image/vnd.dxf", true));
  EXPECT_EQ(*readFile(list, 1000), "[Default Applications]\nimage/vnd.dxf=pelitrex.desktop;\n");

  const std::string others =
      "# mine\n[Added Associations]\nimage/svg+xml=a.desktop;\n"
      "[Default Applications]\nimage/svg+xml=b.desktop;c.desktop;\ntext/plain=d.desktop\n";
  std::ofstream(list) << others;
  EXPECT_FALSE(options::isOpenedByUs("image/svg+xml"));
  EXPECT_TRUE(options::openByUs("image/svg+xml", true));
  EXPECT_TRUE(options::isOpenedByUs("image/svg+xml"));
  EXPECT_TRUE(options::openByUs("image/svg+xml", false));
  // Giving the type up restores the list to the byte, with its comment and the order of openers.
  EXPECT_EQ(*readFile(list, 1000), others);
  before ? ::setenv("XDG_CONFIG_HOME", kept.c_str(), 1) : ::unsetenv("XDG_CONFIG_HOME");
}
