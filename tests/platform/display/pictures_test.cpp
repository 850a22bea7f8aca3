// Compares sample drawings with pictures that somebody has looked at.
//
// When a picture changes on purpose, the test leaves the new one beside the test program's other
// temporary files and says where: look at it, and put it in place of the old one.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "TestData.h"
#include "base/Files.h"
#include "display/Painting.h"
#include "document/DocumentData.h"
#include "platform/display/Samples.h"
#include "platform/raster/Samples.h"
#include "raster/Convert.h"
#include "raster/Files.h"

namespace {

constexpr PixelSize size{560, 350};

int greatestDifference(const raster::Image& a, const raster::Image& b) {
  if (a.size() != b.size() || a.kind() != b.kind()) return 256;
  int greatest = 0;
  for (int y = 0; y < a.height(); ++y) {
    for (int i = 0; i < a.width() * 3; ++i) {
      greatest = std::max(greatest, std::abs(a.row(y)[i] - b.row(y)[i]));
    }
  }
  return greatest;
}

}  // namespace

class StoredPicture : public testing::TestWithParam<std::tuple<std::string, int>> {};

TEST_P(StoredPicture, IsWhatTheDrawingLooksLike) {
  const auto& [name, quality] = GetParam();
  const auto document = name == "looks" ? samples::looks() : samples::contents();
  const document::Version version = document->latest();
  const double scale = 3.5 / unitsPerMillimetre;
  const raster::ImagePtr picture = *raster::imageOf(
      display::pictureOf({.version = version,
                          .pages = {{version.data().activePage, {}}},
                          .look = {.quality = display::Quality(quality)}},
                         {scale, 0, size.width / 2.0, 0, -scale, size.height / 2.0}, size));

  const std::string file = name + "-" + std::to_string(quality) + ".png";
  const auto stored = readFile(std::filesystem::path(testData) / "pictures" / file, 1 << 20);
  const auto expected = stored ? raster::read(*stored) : Outcome<raster::ImagePtr>(nullptr);
  // Rounding may differ between processors.
  if (expected && *expected && greatestDifference(*picture, **expected) <= 2) return;
  const auto bytes = raster::toBytes(*picture, raster::FileFormat::png, raster::test::plain());
  const std::string place = testing::TempDir() + file;
  std::ofstream(place, std::ios::binary) << *bytes;
  FAIL() << "differs from the stored picture: see " << place;
}

INSTANTIATE_TEST_SUITE_P(Each, StoredPicture,
                         testing::Combine(testing::Values("looks", "contents"),
                                          testing::Range(0, 5)),
                         [](const auto& info) {
                           return std::get<0>(info.param) + std::to_string(std::get<1>(info.param));
                         });
