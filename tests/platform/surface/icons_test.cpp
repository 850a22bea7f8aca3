#include <fstream>
#include <sstream>

#include "Picture.h"
#include "TestData.h"

namespace {

struct Command {
  std::string id, name, kind, caption, keys, icon;
};

std::vector<Command> commands() {
  std::ifstream table(std::string(testData) + "/../../../resources/commands.tsv");
  std::vector<Command> result;
  std::string line;
  std::getline(table, line);
  while (std::getline(table, line)) {
    std::istringstream fields(line);
    Command command;
    for (std::string* field : {&command.id, &command.name, &command.kind, &command.caption,
                               &command.keys, &command.icon}) {
      std::getline(fields, *field, '\t');
    }
    result.push_back(command);
  }
  return result;
}

/// How many pixels of a picture stand out from the colour of its first.
int visiblePixels(const Picture& picture) {
  const auto brightness = [](COLORREF c) {
    return int(c & 0xFF) * 2 + int(c >> 8 & 0xFF) * 5 + int(c >> 16 & 0xFF);
  };
  const PixelSize size = picture.surface.size();
  int result = 0;
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      result += std::abs(brightness(picture.at(x, y)) - brightness(picture.at(0, 0))) > 600;
    }
  }
  return result;
}

TEST(Icons, OfAllCommandsCanBeSeenOnLightAndDarkWindows) {
  const std::vector<Command> all = commands();
  ASSERT_GT(all.size(), 600u);
  for (const surface::Palette& palette : {surface::Palette::dark, surface::Palette::light}) {
    surface::Palette::use(palette);
    for (const Command& command : all) {
      const bool isOnToolbox = command.kind == "flyout" || command.kind == "choice:tool";
      EXPECT_FALSE(isOnToolbox && command.icon.empty()) << command.id << " " << command.caption;
      if (command.icon.empty()) continue;
      Picture picture({20, 20}, 2);
      picture.dc.FillSolidRect({0, 0, 20, 20}, GetSysColor(COLOR_3DFACE));
      picture.dc.DrawIcon({0, 0, 20, 20}, command.icon);
      EXPECT_GT(visiblePixels(picture), 20) << command.icon << " of " << command.caption;
    }
  }
}

TEST(Icons, ComeInTheColoursOfTheirPlace) {
  const auto drawn = [](surface::IconLook look) {
    return CBitmap(surface::icon("rectangle", 16, 1, look)).picture().pixels()[3 * 16 + 8];
  };
  surface::Palette::use(surface::Palette::dark);
  EXPECT_EQ(drawn(surface::IconLook::normal), 0xFFE2E5E7);
  surface::Palette::use(surface::Palette::light);
  EXPECT_EQ(drawn(surface::IconLook::normal), 0xFF25292D);
  EXPECT_EQ(drawn(surface::IconLook::highlighted), 0xFFFFFFFF);
  EXPECT_NEAR(drawn(surface::IconLook::disabled) >> 24, 0x66, 2);
}

TEST(Icons, AreLookedForAmongIconsOnly) {
  EXPECT_TRUE(surface::icon("zoom"));
  for (const char* name : {"", "no-such-icon", "../icons/zoom", "/etc/zoom", "zoom.svg"}) {
    EXPECT_FALSE(surface::icon(name)) << name;
  }
}

}  // namespace
