// Pictures from the virtual scanner that comes with "scanimage".
#include <fstream>

#include "base/Files.h"
#include "harness/User.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/frame/CMainFrame.h"
#include "module/scanning/Scanner.h"
#include "names/commands.h"
#include "names/dialogs/ScanPicture.h"
#include "src/states/Hand.h"
#include "windows/controls/CComboBox.h"

namespace {

using namespace dialogs;

/// The only scanner that there is.
struct Scanning : testing::Test {
  // The library reads its list of drivers from the folder that the variable names. With "test" as
  // the only entry, no real scanner can be found. The folder is a member, and so exists before
  // this body runs.
  Scanning() {
    std::ofstream(settings->path() / "dll.conf") << "test\n";
    setenv("SANE_CONFIG_DIR", settings->path().c_str(), 1);
  }
  // The variable belongs to the whole process, so later tests would otherwise look in this test's
  // folder.
  ~Scanning() override { unsetenv("SANE_CONFIG_DIR"); }

  const Outcome<TemporaryFile> settings = TemporaryFile::createFolder();
  Progress progress;
};

}  // namespace

TEST_F(Scanning, APictureComesInItsTrueSize) {
  if (!scanning::isAvailable()) GTEST_SKIP();
  RunningProgram program;
  User user(program.frame());
  // The answers are prepared first, for the command below does not return before its dialog is
  // closed.
  user.inDialog([](CDialog& dialog) {
    EXPECT_EQ(dialog.GetDlgItemText(ScanPicture::mode), "Greyscale");
    dialog.GetDlgItem<CComboBox>(ScanPicture::resolution)->SetCurSel(1);
    dialog.SendMessage(WM_COMMAND, IDOK);
  });
  ASSERT_TRUE(program.command(cmd::scanPicture));
  while (program.document().operations().IsDocThreadHostBusy()) program.settle();
  program.settle();
  const Hand hand(program);
  ASSERT_EQ(hand.objects().size(), 1u);
  const raster::Image& image = *hand.objects().front()->details->image;
  EXPECT_EQ(image.kind(), raster::Kind::grey);
  // 80 by 100 mm at 100 dpi.
  EXPECT_NEAR(image.width(), 315, 3);
  // At 100 dpi, 315 pixels are 315 / 100 * 25.4 = 80 mm, so the size on the page must follow from
  // the resolution.
  EXPECT_NEAR(hand.boxOf(0).width(), 80 * unitsPerMillimetre, unitsPerMillimetre);
}

TEST_F(Scanning, AScanThatFailsSaysWhyAndLeavesNoFile) {
  if (!scanning::isAvailable()) GTEST_SKIP();
  const std::filesystem::path file = settings->path() / "scan.png";
  const Result noDevice = scanning::scan({.device = "none"}, file, progress);
  EXPECT_THAT(noDevice.reason(), testing::HasSubstr("Invalid argument"));
  // Both scans share this progress, so it may be cancelled only after the first has failed for its
  // own reason.
  progress.cancel();
  EXPECT_EQ(scanning::scan({.device = "test"}, file, progress).systemError(), ECANCELED);
  EXPECT_FALSE(exists(file));
}

TEST(Scanner, ReadsWhatADeviceOffers) {
  // The value in brackets is the usual one. Resolutions lose their unit and come back in rising
  // order.
  const auto offers = scanning::readOffers(
      "  Scan Mode:\n    --mode Lineart|Gray|Color [Color]\n        Selects the scan mode.\n"
      "    --resolution 600|75|300dpi [300]\n");
  EXPECT_EQ(offers.modes, (std::vector<std::string>{"Lineart", "Gray", "Color"}));
  EXPECT_EQ(offers.usualMode, "Color");
  EXPECT_EQ(offers.resolutions, (std::vector{75, 300, 600}));
  // A range comes back as a short list of values to choose from, with both of its ends.
  EXPECT_EQ(
      scanning::readOffers("    --resolution 100..600dpi (in steps of 1) [100]\n").resolutions,
      (std::vector{100, 150, 200, 300, 400, 600}));
}
