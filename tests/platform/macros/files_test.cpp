/*
 * Checks that a macro project survives being written to bytes and read back, that cut or senseless
 * bytes are refused, and that two changed versions of a project are merged against the state both
 * started from.
 */
#include <gtest/gtest.h>

#include "macros/MacroFile.h"
#include "macros/Merging.h"

using macros::MacroFile;

namespace {

// Holds letters outside ASCII and CRLF line ends, so a change to either shows. The second module
// has a kind but no text.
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
    // Only isLocked was set; reading a locked file makes it read-only as well.
    EXPECT_TRUE(read->isLocked && read->isReadOnly);
    EXPECT_EQ(read->isInverted, isInverted);
  }
  using namespace std::string_view_literals;
  // The sv suffix keeps the zero bytes; as a plain C string the literal would end at the first
  // one.
  EXPECT_TRUE(toBytes(sample()).starts_with("GMP\x01\x0A\0\0\0\x02\0\0\0\0\0\xFF\xFF\xFF\xFF"sv));
}

TEST(MacroFile, OlderFilesAreTheProjectAlone) {
  // Cuts off the 18 bytes compared above, which leaves the project alone.
  const std::string bytes = toBytes(sample()).substr(18);
  EXPECT_EQ(macros::readMacroFile(bytes)->project.modules.size(), 2u);
  // No bytes at all give a project without modules, not a failure.
  EXPECT_TRUE(macros::readMacroFile("")->project.modules.empty());
}

TEST(MacroFile, DamagedFilesAreRefused) {
  const std::string whole = toBytes(sample());
  // The sizes below 18 cut into the leading bytes, 18 leaves nothing behind them, and 600 ends
  // within the project. The sample must stay longer than 600 bytes, or substr would return it
  // whole.
  for (const std::size_t size : {3, 6, 12, 17, 18, 600}) {
    EXPECT_FALSE(macros::readMacroFile(whole.substr(0, size))) << size;
  }
  EXPECT_FALSE(macros::readMacroFile("GMP" + std::string(100, '\x7F')));
}

TEST(MergedMacros, KeepWhatBothHaveChanged) {
  const std::string a = "Sub A()\nEnd Sub\n", b = "' Counts\nFunction B(): B = 1: End Function\n",
                    longer = "Sub A()\nBeep\nEnd Sub\n", first = "Dim x\n\n";
  struct Case {
    std::string seen, mine, theirs, expected;
  };
  // Procedures are merged one by one, each with the comment above it. With a + b seen, removing b
  // here and lengthening a there gives longer alone. Where both added the same procedure
  // differently, mine wins.
  for (const auto& [seen, mine, theirs, expected] : std::vector<Case>{
           {a, a + b, a, a + b},
           {a, a, a + b, a + b},
           {a, longer, a + b, longer + b},
           {a + b, b, first + a + b, first + b},
           {a + b, a, longer + b, longer},
           {a + b, a, a, a},
           {a + b, b, longer + b, longer + b},
           {"", a, longer, a},
           {"Dim x\n" + a, "Dim x\nDim y\n" + a, "Dim x\nDim z\n" + a, "Dim x\nDim y\nDim z\n" + a},
       }) {
    // N is only in theirs and must still be in the result, hence two modules.
    const auto modules =
        macros::merged({{.name = "M", .text = seen}}, {{.name = "M", .text = mine}},
                       {{.name = "M", .text = theirs}, {.name = "N"}});
    ASSERT_EQ(modules.size(), 2u);
    EXPECT_EQ(modules.front().text, expected) << seen << "----\n" << mine << "----\n" << theirs;
  }
}
