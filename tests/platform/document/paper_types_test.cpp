#include <gmock/gmock.h>

#include <fstream>

#include "base/Files.h"
#include "document/WPaperTypeMgr.h"

namespace {

std::vector<std::string> namesIn(const WPaperTypeMgr& all) {
  std::vector<std::string> names;
  for (const auto& type : all.types()) {
    if (all.isOwn(type)) names.push_back(type.name);
  }
  return names;
}

}  // namespace

TEST(PaperTypes, OfTheUserComeBackAtTheNextStart) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const std::string longName = "A sheet with a name of more than thirty-two letters";
  {
    WPaperTypeMgr all(folder.path());
    ASSERT_TRUE(all.AddUserType({0, longName, 1'000'000, 2'000'000}));
    ASSERT_TRUE(all.AddUserType({0, "Card", 550'000, 850'000}));
    ASSERT_TRUE(all.AddUserType({0, "Card", 540'000, 860'000}));
    EXPECT_TRUE(all.RenameUserType("Card", "Business card"));
    // Nothing is lost by a name that another one has.
    EXPECT_FALSE(all.RenameUserType(longName, "A4"));
  }
  EXPECT_EQ(std::filesystem::file_size(folder.path() / "Business card.ptp"), 92u);
  std::ofstream(folder.path() / "Damaged.ptp") << "nothing";
  WPaperTypeMgr all(folder.path());
  EXPECT_THAT(namesIn(all), testing::ElementsAre(longName, "Business card"));
  EXPECT_THAT(all.damaged(), testing::ElementsAre((folder.path() / "Damaged.ptp").string()));
  EXPECT_EQ(all.types()[*all.find("Business card")].height, 860'000);
  EXPECT_TRUE(all.RemoveUserType(longName));
  // As some other system has named it.
  std::filesystem::rename(folder.path() / "Business card.ptp", folder.path() / "Business card.PTP");
  ASSERT_TRUE(all.AddUserType({0, "Business card", 540'000, 850'000}));
  EXPECT_THAT(namesIn(WPaperTypeMgr(folder.path())), testing::ElementsAre("Business card"));
}

TEST(PaperTypes, HaveNamesThatStayInTheirFolder) {
  for (const char* name : {"", "../A", "a/b", "a\\b", "..", "a:b", "a\nb"}) {
    EXPECT_FALSE(WPaperTypeMgr::checkName(name)) << name;
  }
  EXPECT_FALSE(WPaperTypeMgr::checkName(std::string(64, 'a')));
  EXPECT_TRUE(WPaperTypeMgr::checkName("Größe 2.5 × 3"));
}
