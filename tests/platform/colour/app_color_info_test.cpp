/*
 * Runs the program's colour settings against a temporary home with an ini file, a profile folder
 * and the press profile from InkProfile.h. A test changes settings through one WAppColorInfo and
 * may open another on the same files, which plays the part of the next program start. Saved
 * styles, refused profiles, the screen's conversion and the installing of profiles are covered.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "base/Files.h"
#include "colour/WAppColorInfo.h"
#include "platform/colour/InkProfile.h"

namespace fs = std::filesystem;

namespace colour {

namespace {

class AppColorInfo : public testing::Test {
 protected:
  AppColorInfo() {
    const std::vector<std::uint8_t> bytes = test::InkProfile::make()->bytes();
    // The stream is a temporary, so the file is written and closed by the end of this statement.
    std::ofstream(press_, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
  }

  WAppColorInfo open() { return {settings_, ProfileCatalogue({folder_.path() / "profiles"})}; }

  ColourSettings forPress() const {
    ColourSettings settings;
    settings.profiles[std::size_t(Device::press)] = press_;
    settings.usesPress = true;
    return settings;
  }

  // Must stay first: the two paths below are made from it.
  TemporaryFile folder_ = *TemporaryFile::createFolder();
  fs::path settings_ = folder_.path() / "colour.ini";
  fs::path press_ = folder_.path() / "press.icc";
};

// Converts one pixel in place. Without a screen conversion it comes back as it is.
std::uint32_t shown(const WAppColorInfo& info, std::uint32_t pixel) {
  if (info.screen()) info.screen()->row(&pixel, &pixel, 1);
  return pixel;
}

}  // namespace

TEST_F(AppColorInfo, SettingsAndStylesSurviveTheProgramsEnd) {
  ColourSettings settings = forPress();
  settings.warning = Colour::rgb(255, 0, 255);
  settings.importProfiles[1] = "*None*";
  {
    WAppColorInfo info = open();
    EXPECT_EQ(info.settings(), ColourSettings());
    ASSERT_TRUE(info.change(settings).ok());
    ASSERT_TRUE(info.saveStyle("Press [no. 1] / coated").ok());
    // Going back to the defaults leaves the style in the list, but it is no longer the current
    // one.
    ASSERT_TRUE(info.change({}).ok());
    EXPECT_EQ(info.currentStyle(), "");
  }
  WAppColorInfo info = open();
  EXPECT_EQ(info.settings(), ColourSettings());
  EXPECT_EQ(info.styles(), std::vector<std::string>{"Press [no. 1] / coated"});
  EXPECT_FALSE(info.applyStyle("nobody's").ok());
  ASSERT_TRUE(info.applyStyle("Press [no. 1] / coated").ok());
  EXPECT_EQ(info.settings(), settings);
  // Another object sees the style while info is still open, so applying it has already saved it.
  EXPECT_EQ(open().currentStyle(), "Press [no. 1] / coated");
}

TEST_F(AppColorInfo, AProfileThatCannotBeUsedChangesNothing) {
  WAppColorInfo info = open();
  ColourSettings settings = forPress();
  ASSERT_TRUE(info.change(settings).ok());
  // A press profile is refused for drawing, and with it the whole change, so the earlier settings
  // stay.
  settings.profiles[std::size_t(Device::drawing)] = press_;
  EXPECT_FALSE(info.change(settings).ok());
  EXPECT_EQ(info.settings(), forPress());

  fs::remove(press_);
  EXPECT_FALSE(open().conversion()->space().cmyk);
}

TEST_F(AppColorInfo, TheScreenShowsWhatThePressMakesOfColours) {
  WAppColorInfo info = open();
  EXPECT_EQ(info.screen(), nullptr);
  EXPECT_FALSE(info.GetColorManagementSwitch(2).isAvailable);
  ASSERT_TRUE(info.change(forPress()).ok());
  EXPECT_TRUE(info.GetColorManagementSwitch(2).isAvailable);
  ASSERT_TRUE(info.SetColorManagementSwitch(2, true).ok());

  // Paper stays white, black becomes the dark grey of the tests' press, and alpha is left alone.
  EXPECT_EQ(shown(info, 0xFFFFFFFF), 0xFFFFFFFF);
  // 0.14 * 255 is 35.7. The low byte is enough, since the colour is a grey.
  EXPECT_NEAR(shown(info, 0xFF000000) & 255, test::darkest * 255, 3);

  ColourSettings settings = info.settings();
  settings.target = ScreenTarget::printWithWarnings;
  ASSERT_TRUE(info.change(settings).ok());
  // Pure red is beyond the press and is shown as the warning green; the dull red after it can be
  // printed.
  EXPECT_EQ(shown(info, 0xFFFF0000), 0xFF00FF00);
  EXPECT_NE(shown(info, 0xFFC0A0A0), 0xFF00FF00);
}

TEST_F(AppColorInfo, TellsWhatCanBePrinted) {
  WAppColorInfo info = open();
  const Colour red = Colour::rgb(255, 0, 0);
  // With no press in use, red counts as printable.
  EXPECT_TRUE(info.isPrintable(red));
  ColourSettings settings = forPress();
  settings.matchesBlack = false;
  ASSERT_TRUE(info.change(settings).ok());
  EXPECT_FALSE(info.isPrintable(red));
  EXPECT_TRUE(info.isPrintable(Colour::cmyk(0, 100, 100, 0)));
  EXPECT_EQ(info.printable(red).model(), Model::rgb);
  EXPECT_TRUE(info.isPrintable(info.printable(red)));
}

TEST_F(AppColorInfo, ProfilesAreCheckedBeforeTheyAreInstalled) {
  WAppColorInfo info = open();
  std::ofstream(folder_.path() / "text.icc") << "no profile";
  EXPECT_FALSE(info.catalogue().install(folder_.path() / "text.icc").ok());
  const auto installed = info.catalogue().install(press_);
  ASSERT_TRUE(installed.ok()) << installed.reason();
  ASSERT_TRUE(info.catalogue().find(Device::press, *installed));
  EXPECT_EQ(info.catalogue().find(Device::press, *installed)->name, "Test press");
  // Installed as a press profile, it is not offered for the screen.
  EXPECT_FALSE(info.catalogue().find(Device::screen, *installed));
}

TEST_F(AppColorInfo, AnInstalledPressComesAlongWithTheSettingsIntoAnotherHome) {
  ColourSettings settings = forPress();
  {
    WAppColorInfo info = open();
    settings.profiles[std::size_t(Device::press)] = *info.catalogue().install(press_);
    ASSERT_TRUE(info.change(settings));
  }
  const fs::path other = folder_.path() / "of a colleague";
  // The old folder is gone now, so the press can only be found through the new catalogue.
  fs::rename(folder_.path() / "profiles", other);
  const WAppColorInfo info(settings_, ProfileCatalogue({other}));
  EXPECT_TRUE(info.conversion()->space().cmyk);
}

}  // namespace colour
