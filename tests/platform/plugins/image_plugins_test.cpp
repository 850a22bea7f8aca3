// Image plug-ins, with the library of samples/imageplugin.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "base/Files.h"
#include "base/Folders.h"
#include "platform/raster/Samples.h"
#include "plugins/FilterRun.h"
#include "plugins/FormatRun.h"
#include "plugins/LibraryText.h"
#include "plugins/Parameters.h"
#include "plugins/PixelExchange.h"

namespace fs = std::filesystem;

namespace plugins {

using namespace raster::test;
using raster::Kind;

namespace {

/// Installed for a user, for libraries are loaded from nowhere else.
const fs::path& sample() {
  // Both statics are made at the first call and kept: the library is copied once, and later calls
  // return the same path.
  static const auto home = TemporaryFile::createFolder();
  // The variable is set before userData() is asked, so that the copy goes below the temporary
  // folder and not among the plug-ins of whoever runs the tests.
  static const fs::path file = [] {
    ::setenv("XDG_DATA_HOME", home->path().c_str(), 1);
    const fs::path folder = folders::userData() / "Plugins";
    fs::create_directories(folder);
    // Two parents up from the program: for build/tests/run the library comes from build/plugins.
    fs::copy(fs::read_symlink("/proc/self/exe").parent_path().parent_path() /
                 "plugins/sample.imageplugin",
             folder);
    return folder / "sample.imageplugin";
  }();
  return file;
}

// Empty where the library has no such text; at(0) and at(1) in the tests below then throw instead
// of reading beyond the end.
std::vector<Description> samples() {
  const auto text = textIn(sample(), "image_plugins");
  return text ? described(sample(), *text) : std::vector<Description>();
}

}  // namespace

TEST(ImagePlugins, SayWhatTheyAreWithoutBeingRun) {
  const auto found = samples();
  // The order counts too: later tests take the filter as at(0) and the format as at(1).
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0].name, "Blueprint");
  EXPECT_EQ(found[0].category, "Line art");
  EXPECT_TRUE(found[0].takes(pluginRgb));
  EXPECT_FALSE(found[0].takes(pluginCmyk));
  EXPECT_EQ(found[1].starts, (std::vector<std::string>{"P5", "P6"}));
  EXPECT_TRUE(described("x", "[Old]\nKind=filter\nModes=rgb\nEntry=x\n").empty());
}

/// A library that was cut off or changed is none, whatever its tables say.
TEST(ImagePlugins, DamagedLibrariesAreLeftOut) {
  const std::string whole = *readFile(sample(), 1 << 24);
  const auto file = *TemporaryFile::create(".imageplugin");
  // Each piece is a true beginning of the library, so what is there is right and just the rest is
  // wanting.
  for (const std::size_t size : {0, 10, 64, 1000}) {
    ASSERT_TRUE(replaceFile(file.path(), whole.substr(0, size)));
    EXPECT_FALSE(textIn(file.path(), "image_plugins")) << size;
  }
  std::uint32_t state = 7;
  // A changed byte may do no harm, or be replaced by its like, so no answer is demanded here:
  // textIn has but to return.
  for (int round = 0; round < 300; ++round) {
    std::string damaged = whole;
    for (int i = 0; i < 4; ++i) {
      // One number, wrapping at 32 bits, serves for all: bit 8 chooses head or end, a remainder
      // the place, bits 16 to 23 the new byte. The end needs a library of at least 2000 bytes, or
      // the index would wrap.
      state = state * 1664525 + 1013904223;
      // The head of the file and the table at its end.
      const std::size_t at = state >> 8 & 1 ? state % 64 : whole.size() - 1 - state % 2000;
      damaged[at] = char(state >> 16);
    }
    // The stream is a temporary, closed at the semicolon, so the bytes are in the file before
    // textIn reads it.
    std::ofstream(file.path(), std::ios::binary) << damaged;
    (void)textIn(file.path(), "image_plugins");
  }
}

TEST(PixelExchange, GivesEachLayoutItsPlacesAndTakesThemBack) {
  const raster::ImagePtr image = gradient(10, 4);
  for (int layout = pluginUsual; layout <= pluginPlanesColumnsRows; ++layout) {
    // Columns -1 to 8 are ten; with four rows and three planes that makes the 120 bytes expected
    // in any layout.
    PluginPixels pixels{.area = {-1, 0, 9, 4}, .lastPlane = 2, .layout = layout};
    // layOut also sets the three steps in pixels, which copyOut and the pointers below need; the
    // buffer is the caller's.
    const auto bytes = layOut(pixels, 8);
    ASSERT_EQ(bytes, 120u) << layout;
    std::vector<std::uint8_t> buffer(*bytes);
    pixels.data = buffer.data();
    copyOut(Rows::of(*image), pixels);
    // Red of the second pixel in the third row: beyond the edge its neighbour stands again.
    const std::uint8_t* const red = buffer.data() + 2 * pixels.rowBytes + 2 * pixels.columnBytes;
    // Column 2 of the area is x = 1, whose bytes begin at 3. The picture keeps blue, green, red;
    // the plug-in's planes begin with red.
    EXPECT_EQ(*red, image->row(2)[3 + 2]) << layout;
    EXPECT_EQ(red[-2 * pixels.columnBytes], image->row(2)[2]);
    EXPECT_EQ(red[2 * pixels.planeBytes], image->row(2)[3]);

    auto back = builder(Kind::rgb, 10, 4);
    copyIn(pixels, Rows::of(back, nullptr));
    EXPECT_EQ(back.row(2)[3 + 2], *red) << layout;
  }
  PluginPixels planes{.area = {0, 0, 10, 4}, .lastPlane = 2, .layout = pluginPlanesRowsColumns};
  ASSERT_TRUE(layOut(planes, 8));
  EXPECT_EQ(planes.rowBytes, 10);
  EXPECT_EQ(planes.planeBytes, 40);
  // This would take 3 × 2^60 bytes.
  PluginPixels endless{.area = {0, 0, 1 << 30, 1 << 30}, .lastPlane = 2};
  EXPECT_FALSE(layOut(endless, 8));
}

TEST(FilterRun, ChangesAPictureWithinTheSelection) {
  const Description filter = samples().at(0);
  const raster::ImagePtr image = grainy(150, 200);
  const auto run = FilterRun::begin(filter, {.image = image}, colour::Conversion::plain());
  ASSERT_TRUE(run) << run.reason();
  std::string parameters;
  ASSERT_TRUE((*run)->askParameters(parameters));
  const auto blue = (*run)->run(parameters);
  ASSERT_TRUE(blue) << blue.reason();
  const std::uint8_t* const old = image->row(170) + 30 * 3;
  // Lightness 0 gives red 255, and 255 gives 24; 100 gives (2400 + 39525) / 255 = 164.
  const int light = (3 * old[2] + 6 * old[1] + old[0]) / 10;
  EXPECT_EQ((*blue)->row(170)[30 * 3 + 2], (24 * light + 255 * (255 - light)) / 255);

  // The selection is full at the left edge and all but gone at the right. The parameters of the
  // first run serve again without asking.
  const auto half = FilterRun::begin(filter, {.image = image, .selection = fading(150, 200)},
                                     colour::Conversion::plain());
  const auto faded = (*half)->run(parameters);
  ASSERT_TRUE(faded);
  EXPECT_EQ((*faded)->row(9)[2], (*blue)->row(9)[2]);
  EXPECT_NEAR((*faded)->row(9)[149 * 3 + 2], image->row(9)[149 * 3 + 2], 2);

  const raster::ImagePtr ink = *raster::converted(*image, Kind::cmyk, plain());
  EXPECT_FALSE(FilterRun::begin(filter, {.image = ink}, colour::Conversion::plain()));
}

TEST(FormatRun, ReadsWhatItHasWritten) {
  const Description format = samples().at(1);
  const auto file = *TemporaryFile::create(".ppm");
  // Writing and reading share this descriptor and its position, hence the return to the start
  // before each read.
  const int opened = ::open(file.path().c_str(), O_RDWR | O_CLOEXEC);
  const raster::ImagePtr image = grainy(31, 17);
  Progress progress;
  ASSERT_TRUE(writeWith(format, *image, opened, progress, plain()));
  ::lseek(opened, 0, SEEK_SET);
  auto loaded = *Loaded::load(format);
  const auto read = readWith(loaded, opened, progress, plain());
  ASSERT_TRUE(read) << read.reason();
  EXPECT_EQ(difference(**read, *image), 0);

  // The pixels alone take 31 × 17 × 3 = 1581 bytes.
  ASSERT_EQ(::ftruncate(opened, 500), 0);
  ::lseek(opened, 0, SEEK_SET);
  EXPECT_FALSE(readWith(loaded, opened, progress, plain())) << "half a picture is none";
  ::close(opened);
}

TEST(FormatRun, WritesWhatTheUserHasChosen) {
  const Description format = samples().at(1);
  setColourDialog([](const std::string&, colour::Colour& colour) {
    EXPECT_EQ(colour, colour::Colour::rgb(255, 255, 255));
    colour = colour::Colour::rgb(255, 250, 200);
    return true;
  });
  std::string parameters;
  ASSERT_TRUE(askOptions(format, parameters, plain()));
  EXPECT_EQ(toText(parameters), "000537");
  // The dialog is set for the whole program, and the function above is meant for this test alone.
  setColourDialog(nullptr);

  const auto file = *TemporaryFile::create(".ppm");
  const int opened = ::open(file.path().c_str(), O_RDWR | O_CLOEXEC);
  auto paper = builder(Kind::rgb, 1, 1);
  std::fill_n(paper.row(0), 3, 255);
  Progress progress;
  // The options go through text and back first, so this covers their stored form too.
  ASSERT_TRUE(
      writeWith(format, *paper.finish(), opened, progress, plain(), fromText(toText(parameters))));
  ::close(opened);
  // 255, 250, 200 in bytes: the white pixel has taken the chosen colour.
  EXPECT_THAT(*readFile(file.path(), 100), testing::EndsWith("\xff\xfa\xc8"));
}

}  // namespace plugins
