#include "filters/Summary.h"

#include <gtest/gtest.h>

#include <random>

using filters::Summary;

TEST(Summaries, ComeBackAndDoNoHarmWhenDamaged) {
  Summary summary;
  summary.title = "Lagereinheit Ø 40";
  summary.keywords = "bearing, unit";
  summary.notes = std::string(1000, 'n');
  summary.created = std::chrono::sys_days(std::chrono::year(2026) / 12 / 26);
  summary.createdVersion = 1250;
  summary.inPlaceObjects = 2;
  const std::string bytes = toBytes(summary);
  EXPECT_EQ(filters::summaryFrom(bytes), summary);

  std::mt19937 random(1);
  for (int round = 0; round < 20'000; ++round) {
    std::string damaged = bytes.substr(0, round % 2 ? random() % bytes.size() : bytes.size());
    for (int i = 0; i < 4 && !damaged.empty(); ++i) {
      damaged[random() % std::min<std::size_t>(damaged.size(), 200)] = static_cast<char>(random());
    }
    EXPECT_LE(filters::summaryFrom(damaged).notes.size(), bytes.size());
  }
}
