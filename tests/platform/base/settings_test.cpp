/*
 * Exercises settings kept as text on disk: INI files, a tree of named settings, and typed
 * preferences with defaults. The tests write raw text or values into a temporary folder of their
 * own, then compare the saved bytes or open the file again. What counts is thus the stored form,
 * and not what an object still remembers.
 */
#include "base/Settings.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/Files.h"
#include "base/Text.h"

namespace fs = std::filesystem;
using testing::ElementsAre;

namespace {

constexpr std::uint64_t enough = 1 << 20;

class IniFiles : public testing::Test {
 protected:
  void write(std::string_view text) { ASSERT_TRUE(replaceFile(path_, text)); }
  std::string content() const { return *readFile(path_, enough); }

  TemporaryFile folder_ = *TemporaryFile::createFolder();
  fs::path path_ = folder_.path() / "Nubix Pelitrex.ini";
};

}  // namespace

TEST_F(IniFiles, WhatIsNotChangedStaysAsItWas) {
  write("; first\r\n[Window]\r\nX = 12\nwhat is this\n\n[Empty]\n");
  IniFile file(path_);
  EXPECT_EQ(file.number("WINDOW", "x", 0), 12);
  // The new key goes behind the last line of its section that is not blank, and removing a key
  // that is not there changes nothing. Saving turns \r\n into \n.
  file.setNumber("Window", "Y", 7);
  file.set("New", "Name", " with blanks ");
  file.remove("Empty", "none");
  ASSERT_TRUE(file.save());
  EXPECT_EQ(content(),
            "; first\n[Window]\nX = 12\nwhat is this\nY=7\n\n[Empty]\n\n[New]\n"
            "Name=\" with blanks \"\n");
  EXPECT_EQ(IniFile(path_).value("new", "name", ""), " with blanks ");
}

TEST_F(IniFiles, EveryOldEncodingIsRead) {
  std::string utf16 = "\xFF\xFE";
  for (const char16_t unit : toUtf16("[Ä]\r\nGröße=⌀\r\n")) {
    utf16 += {static_cast<char>(unit & 255), static_cast<char>(unit >> 8)};
  }
  write(utf16);
  EXPECT_EQ(IniFile(path_).value("ä", "größe", ""), "⌀");
  write("\xEF\xBB\xBF[a]\nk=ü\n");
  EXPECT_EQ(IniFile(path_).value("a", "k", ""), "ü");
  // A lone 0xFC is not UTF-8, so the file is read as Latin text, in which that byte is ü.
  write("[a]\nk=\xFC\n");
  EXPECT_EQ(IniFile(path_).value("a", "k", ""), "ü");
}

TEST_F(IniFiles, ADamagedFileIsSetAsideAndDefaultsHold) {
  // The length is given because the text ends in four zero bytes, at which a plain C string would
  // stop: 8 + 4 = 12.
  const std::string damaged("[a]\nk=1\n\0\0\0\0", 12);
  write(damaged);
  IniFile file(path_);
  EXPECT_FALSE(file.wasThere());
  EXPECT_EQ(file.number("a", "k", 5), 5);
  EXPECT_EQ(*readFile(path_.string() + ".damaged", enough), damaged);
  file.setNumber("a", "k", 2);
  ASSERT_TRUE(file.save());
  EXPECT_EQ(content(), "[a]\nk=2\n");
}

TEST_F(IniFiles, ProgramsThatWriteAtOnceLoseNothing) {
  constexpr int programs = 6;
  constexpr int writes = 15;
  for (int program = 0; program < programs; ++program) {
    // The parent goes on to start the next program, while the child does its 15 saves through one
    // IniFile. So 6 * 15 = 90 saves compete, and none may wipe out another's section.
    if (::fork() != 0) continue;
    IniFile file(path_);
    bool isSaved = true;
    for (int i = 0; i < writes; ++i) {
      file.setNumber("Program " + std::to_string(program), std::to_string(i), i);
      isSaved = isSaved && file.save().ok();
    }
    ::_exit(isSaved ? 0 : 1);
  }
  // wait() gives -1 once no child is left, and a status of 0 means that the child ended by itself
  // with its saves done.
  for (int status = 0; ::wait(&status) > 0;) EXPECT_EQ(status, 0);
  const IniFile file(path_);
  EXPECT_EQ(file.sections().size(), programs);
  for (const auto& section : file.sections()) EXPECT_EQ(file.keys(section).size(), writes);
}

// An encoded text is a > and four hex digits for each UTF-16 unit, so 𝄞 takes eight. Bytes that
// are not UTF-8 become 0xDC00 plus the byte, as F6 becomes dcf6, and so come back unchanged. A
// text like >0041 is encoded too, or reading it would take it for a code.
TEST(SettingValues, OnlyPlainTextsStandAsTheyAre) {
  const std::pair<const char*, const char*> cases[] = {
      {"Arial Bold 12", "Arial Bold 12"},
      {"C:\\Fonts/(new)!$", "C:\\Fonts/(new)!$"},
      {"a>b", "a>b"},
      {"", ""},
      {" a", ">00200061"},
      {"\x0F\xC3\xBF\xE0\xBF\xBF", ">000f00ff0fff"},
      {"a\tb", ">006100090062"},
      {"x=1;", ">0078003d0031003b"},
      {">0041", ">003e0030003000340031"},
      {"𝄞", ">d834dd1e"},
      {"/Gr\xF6\xDF.plx", ">002f00470072dcf6dcdf002e0070006c0078"},
  };
  for (const auto& [text, stored] : cases) {
    EXPECT_EQ(encodeSetting(text), stored);
    EXPECT_EQ(decodeSetting(stored), text);
  }
  EXPECT_EQ(decodeSetting(">by hand"), ">by hand");
}

TEST_F(IniFiles, SettingsAreATreeInWhichAnyNameMayStand) {
  {
    Settings settings(path_);
    settings.set("Software\\Backup", "/home/a=b/[x].plx", "line\nbreak");
    settings.set("Software/Backup/Running", "[1]", -5);
    settings.set("Software/Backups", "n", 1);
    ASSERT_TRUE(settings.save());
  }
  Settings settings(path_);
  EXPECT_EQ(settings.text("software/backup", "/home/a=b/[x].plx"), "line\nbreak");
  EXPECT_EQ(settings.number("Software/Backup/Running", "[1]"), -5);
  EXPECT_THAT(settings.names("Software/Backup"), ElementsAre("/home/a=b/[x].plx"));
  EXPECT_THAT(settings.keysBelow("Software"), ElementsAre("Backup", "Backups"));
  // Backups must stay, although its name starts with that of the removed key.
  settings.removeKey("Software/Backup");
  EXPECT_THAT(settings.keysBelow("Software"), ElementsAre("Backups"));
}

TEST_F(IniFiles, PreferencesComeBackAndBadOnesGiveTheirDefaults) {
  JnxPref::GenericPrefs prefs;
  prefs.add("Snapping/Parallel", false);
  prefs.add("Snapping/Deep/Radius", 2.5, JnxPref::within(0, 100));
  prefs.add("Name", std::string("none"));
  prefs.add("Steps", std::int64_t(10), JnxPref::within(2, 20));
  const JnxPref::GenericPrefs defaults = prefs;

  EXPECT_TRUE(prefs.set("Snapping/Parallel", true));
  EXPECT_TRUE(prefs.set("Snapping/Deep/Radius", 0.1));
  EXPECT_TRUE(prefs.set("Name", std::string(300, 'x') + "é"));
  EXPECT_FALSE(prefs.set("Steps", std::int64_t(21)));
  EXPECT_FALSE(prefs.set("Steps", 5.0));
  EXPECT_FALSE(prefs.set("None", 5.0));

  JnxPref::IniIoPolicy out(path_, "Application");
  ASSERT_TRUE(prefs.write(out));
  IniFile file(path_);
  EXPECT_EQ(file.value("Application/Snapping/Deep", "Radius", ""), "0.1");
  EXPECT_EQ(file.value("Application", "Steps", ""), "10");
  // 3000 lies outside 2 to 20 and "maybe" is no bool, so both give their defaults, 10 and false,
  // although true was saved before.
  file.set("Application", "Steps", "3000");
  file.set("Application/Snapping", "Parallel", "maybe");
  ASSERT_TRUE(file.save());

  JnxPref::GenericPrefs read = defaults;
  read.read(JnxPref::IniIoPolicy(path_, "Application"));
  EXPECT_EQ(read.get<double>("Snapping/Deep/Radius"), 0.1);
  EXPECT_EQ(read.get<std::string>("Name").size(), 302u);
  EXPECT_EQ(read.get<std::int64_t>("Steps"), 10);
  EXPECT_FALSE(read.get<bool>("Snapping/Parallel"));
  EXPECT_THROW(read.get<bool>("None"), std::out_of_range);
}
