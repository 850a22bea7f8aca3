#include <gtest/gtest.h>

#include "macros/MacroFile.h"

using macros::MacroFile;

namespace {

MacroFile sample() {
  MacroFile file;
  file.project = {.name = "GlobalMacros",
                  .modules = {{.name = "Module1", .text = "Sub Größe()\r\nEnd Sub\r\n"},
                              {.name = "Part", .kind = macros::StoredModule::Kind::classModule}}};
  return file;
}

}  // namespace

TEST(MacroFile, ComesBackAsItWas) {
  for (const bool isInverted : {false, true}) {
    MacroFile file = sample();
    file.isInverted = isInverted;
    file.isLocked = true;
    const auto read = macros::readMacroFile(toBytes(file));
    ASSERT_TRUE(read) << read.reason();
    EXPECT_EQ(read->project.name, "GlobalMacros");
    ASSERT_EQ(read->project.modules.size(), 2u);
    EXPECT_EQ(read->project.modules[0].text, "Sub Größe()\r\nEnd Sub\r\n");
    EXPECT_EQ(read->project.modules[1].kind, macros::StoredModule::Kind::classModule);
    EXPECT_TRUE(read->isLocked && read->isReadOnly);
    EXPECT_EQ(read->isInverted, isInverted);
  }
  using namespace std::string_view_literals;
  EXPECT_TRUE(toBytes(sample()).starts_with("GMP\x01\x0A\0\0\0\x02\0\0\0\0\0\xFF\xFF\xFF\xFF"sv));
}

TEST(MacroFile, OlderFilesAreTheProjectAlone) {
  const std::string bytes = toBytes(sample()).substr(18);
  EXPECT_EQ(macros::readMacroFile(bytes)->project.modules.size(), 2u);
  EXPECT_TRUE(macros::readMacroFile("")->project.modules.empty());
}

TEST(MacroFile, DamagedFilesAreRefused) {
  const std::string whole = toBytes(sample());
  for (const std::size_t size : {3, 6, 12, 17, 18, 600}) {
    EXPECT_FALSE(macros::readMacroFile(whole.substr(0, size))) << size;
  }
  EXPECT_FALSE(macros::readMacroFile("GMP" + std::string(100, '\x7F')));
}
