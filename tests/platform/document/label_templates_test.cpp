#include "document/LabelTemplates.h"

#include <gmock/gmock.h>

#include <fstream>

#include "base/Files.h"
#include "base/LittleEndian.h"

namespace {

constexpr std::int32_t mil = unitsPerInch / 1000;

LabelTemplate labelCalled(const std::string& name) {
  LabelTemplate label{2625 * mil, 1000 * mil, {3, 10, 125 * mil, 0, 8500 * mil, 11000 * mil}};
  label.sheet.left = 188 * mil;
  label.sheet.top = 500 * mil;
  label.sheet.name = name;
  return label;
}

std::vector<std::string> ownNamesIn(const WLabelTemplates& all) {
  std::vector<std::string> names;
  for (const auto& maker : all.makers()) {
    if (maker.name != WLabelTemplates::user()) continue;
    for (const LabelTemplate& label : maker.labels) names.push_back(label.sheet.name);
  }
  return names;
}

}  // namespace

TEST(LabelTemplates, OfTheUserStandInAFileOfTheirOwn) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  const auto file = folder.path() / "user.tpl";
  WLabelTemplates all(folder.path());
  ASSERT_TRUE(all.save(labelCalled("Jars")));
  EXPECT_EQ(file_size(file), 121u);
  ASSERT_TRUE(all.save(labelCalled("Boxes")));
  const std::string bytes = *readFile(file, 1000);
  EXPECT_EQ(bytes.size(), 195u);
  EXPECT_EQ(numberAt<std::int32_t>(bytes, 66), 93);
  EXPECT_EQ(numberAt<std::int32_t>(bytes, 89), 144);

  LabelTemplate wider = labelCalled("Jars");
  wider.width -= 100 * mil;
  ASSERT_TRUE(all.save(wider));
  const WLabelTemplates again(folder.path());
  EXPECT_THAT(ownNamesIn(again), testing::ElementsAre("Jars", "Boxes"));
  wider.sheet.maker = WLabelTemplates::user();
  EXPECT_EQ(*again.find(WLabelTemplates::user(), "Jars"), wider);

  EXPECT_TRUE(all.remove("Jars"));
  EXPECT_TRUE(all.remove("Boxes"));
  EXPECT_FALSE(exists(file));
}

TEST(LabelTemplates, KeepLengthsThatFilesRound) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  LabelTemplate label = labelCalled("Jars");
  label.height = 33'9000;
  label.sheet.rows = 7;
  label.sheet.top = 12'9000;
  ASSERT_TRUE(WLabelTemplates(folder.path()).save(label));
  const WLabelTemplates again(folder.path());
  const LabelTemplate* const kept = again.find(WLabelTemplates::user(), "Jars");
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->height, label.height);
  EXPECT_EQ(kept->sheet.top, label.sheet.top);
}

TEST(LabelTemplates, AreRefusedWhenTheyDontFitTheirSheet) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  WLabelTemplates all(folder.path());
  LabelTemplate label = labelCalled("Jars");
  label.sheet.columns = 4;
  EXPECT_FALSE(all.save(label));
  label = labelCalled("Jars");
  label.sheet.rows = 30000;
  EXPECT_FALSE(all.save(label));
  EXPECT_FALSE(all.save(labelCalled("A name of more than eighteen letters")));
  EXPECT_TRUE(ownNamesIn(all).empty());
  for (const auto& maker : all.makers()) {
    for (const LabelTemplate& each : maker.labels) {
      EXPECT_TRUE(WLabelTemplates::check(each)) << each.sheet.name;
    }
  }
}

TEST(LabelTemplates, OfDamagedFilesAreLeftOut) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  {
    WLabelTemplates all(folder.path());
    ASSERT_TRUE(all.save(labelCalled("Jars")));
    ASSERT_TRUE(all.save(labelCalled("Boxes")));
  }
  const std::string whole = *readFile(folder.path() / "user.tpl", 1000);
  const auto namesAfter = [&](std::size_t place, const std::string& bytes, std::size_t size) {
    std::string damaged = whole;
    damaged.replace(place, bytes.size(), bytes);
    std::ofstream(folder.path() / "user.tpl") << damaged.substr(0, size);
    return ownNamesIn(WLabelTemplates(folder.path()));
  };
  using testing::ElementsAre;
  EXPECT_THAT(namesAfter(45, "\xFF\x7F", whole.size()), ElementsAre("Jars", "Boxes"));
  EXPECT_THAT(namesAfter(66, "\xFF\xFF\xFF\xFF", whole.size()), ElementsAre("Boxes"));
  EXPECT_THAT(namesAfter(0, "L", whole.size() - 1), ElementsAre("Jars"));
  EXPECT_THAT(namesAfter(0, "X", whole.size()), ElementsAre());
  EXPECT_THAT(namesAfter(0, "L", 20), ElementsAre());

  // Nothing of it is lost when the user goes on.
  namesAfter(66, "\xFF\xFF\xFF\xFF", whole.size());
  WLabelTemplates all(folder.path());
  const std::string file = folder.path() / "user.tpl";
  EXPECT_THAT(all.damaged(), ElementsAre(file));
  const std::string damaged = *readFile(file, 1000);
  ASSERT_TRUE(all.save(labelCalled("Bags")));
  EXPECT_THAT(all.damaged(), ElementsAre());
  EXPECT_EQ(*readFile(file + ".damaged", 1000), damaged);
}
