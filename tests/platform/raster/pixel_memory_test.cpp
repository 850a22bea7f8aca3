/*
 * Checks that pixel buffers beyond a memory limit move to a file in the first folder that works,
 * and stay in memory if none does.
 */
#include "raster/PixelMemory.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "base/Files.h"

namespace {

/// Whether the process uses a file of the folder as memory.
bool isUsed(const std::filesystem::path& folder) {
  std::ostringstream all;
  all << std::ifstream("/proc/self/maps").rdbuf();
  return all.str().find(folder.string()) != std::string::npos;
}

}  // namespace

TEST(PixelMemory, GoesToTheFirstDiskWithRoomWhenItIsFull) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  raster::usePixelMemory({2 << 20, {"/no/such/folder", folder.path()}});
  // This buffer uses up the whole limit and must stay alive, or the second one would fit into
  // memory too.
  const auto first = raster::zeros(2 << 20);
  EXPECT_FALSE(isUsed(folder.path()));
  auto second = raster::zeros(2 << 20);
  ASSERT_TRUE(second);
  EXPECT_TRUE(isUsed(folder.path()));
  EXPECT_EQ(second[(2 << 20) - 1], 0);
  second[(2 << 20) - 1] = 7;
  EXPECT_EQ(second[(2 << 20) - 1], 7);
  second.reset();
  EXPECT_FALSE(isUsed(folder.path()));

  raster::usePixelMemory({0, {"/no/such/folder"}});
  EXPECT_TRUE(raster::zeros(2 << 20));
  // The setting holds for the process, so other tests need it put back.
  raster::usePixelMemory({});
}
