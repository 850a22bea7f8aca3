/*
 * Checks how the lines of longname.cfg give titles to the files beside it, using a temporary
 * folder with four small files.
 */
#include "medialibrary/FolderTitles.h"

#include <gtest/gtest.h>

#include "base/Files.h"

TEST(FolderTitles, ALineMeansTheFileWithAnyEndingButNoLongerName) {
  const auto folder = TemporaryFile::createFolder();
  for (const char* const name : {"cat.kvt", "bobcat.kvt", "dog.kvt", "dog.png"})
    ASSERT_TRUE(replaceFile(folder->path() / name, "x"));
  // A line for cat.cmx also serves cat.kvt, but not bobcat.kvt, which ends in the same letters.
  // For dog.png the line with the exact ending wins over the earlier plain "dog".
  ASSERT_TRUE(replaceFile(folder->path() / "longname.cfg",
                          "bobcat.kvt,Wild cat\ncat.cmx,Black cat\ndog,Dog\ndog.png,Small dog\n"));
  const std::pair<const char*, const char*> titles[] = {{"cat.kvt", "Black cat"},
                                                        {"bobcat.kvt", "Wild cat"},
                                                        {"dog.kvt", "Dog"},
                                                        {"dog.png", "Small dog"}};
  for (const auto& [name, title] : titles) {
    const auto found = medialibrary::LookupFileTitle(folder->path() / name);
    ASSERT_TRUE(found) << name;
    EXPECT_EQ(found->title, title);
    EXPECT_EQ(found->path.filename(), name);
  }
  EXPECT_FALSE(medialibrary::LookupFileTitle(folder->path() / "at.kvt"));
}
