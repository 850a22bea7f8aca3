// Files outside of the drawing that it shows, for tests.
#pragma once

#include <filesystem>

#include "harness/User.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "raster/Builder.h"
#include "raster/Files.h"
#include "src/docview/Editing.h"

// It returns nothing because ASSERT_TRUE can only stand in a void function. A caller goes on even
// when this fails.
inline void writePicture(const std::filesystem::path& path, PixelSize size, std::uint8_t grey) {
  auto builder = raster::Builder::make(raster::Kind::grey, size);
  ASSERT_TRUE(builder);
  for (int y = 0; y < size.height; ++y) std::fill_n(builder->row(y), size.width, grey);
  const auto bytes =
      raster::toBytes(*builder->finish(), raster::FileFormat::png, *colour::Conversion::plain());
  ASSERT_TRUE(bytes && replaceFile(path, *bytes));
}

class FilesOutside : public Editing {
 protected:
  /// Waits for what the drawing waits for.
  void settle() {
    while (drawing().operations().IsDocThreadHostBusy()) program.settle();
    // Needed also when nothing was busy, as the loop then doesn't run at all.
    program.settle();
  }
  // The path is there from the start, the file only after SetUp: 3000 by 1500 pixels, twice as
  // wide as high.
  std::filesystem::path photo = program.home() / "photos" / "bearing.png";

  void SetUp() override {
    std::filesystem::create_directories(photo.parent_path());
    writePicture(photo, {3000, 1500}, 40);
  }
};
