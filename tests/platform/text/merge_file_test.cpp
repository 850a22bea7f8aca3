// The file in which texts go out to be edited.
#include "text/MergeFile.h"

#include <gtest/gtest.h>

namespace text {
namespace {

std::string units(std::u16string_view text) {
  std::string bytes;
  for (const char16_t unit : text) bytes += {char(unit & 0xFF), char(unit >> 8)};
  return bytes;
}

TEST(MergeFile, IsWrittenInItsFormAndReadAsItWas) {
  const MergeFile file{
      "Plan", {{false, {U"Turn\u2028it \U0001F527"}}, {true, {U"First", U"", U"a\u2028b"}}}};
  const std::u16string expected =
      u"n#a#l#P#\r\n"
      u"@ATXT\r\nTurn\r\nit \U0001F527\r\n<KVT>\r\n\r\n"
      u"@PTXT\r\n<P:0001>First\r\n<P:0002>\r\n<P:0003>a\u2028b\r\n<P:---->\r\n<KVT>\r\n\r\n";
  EXPECT_EQ(writeMergeFile(file), units(expected));
  EXPECT_EQ(readMergeFile(writeMergeFile(file)), file);
  // Editors bring another encoding and other ends of lines.
  std::string plain =
      "n#a#l#P#\n@ATXT\nTurn\nit\n<KVT>\n\n@PTXT\n<P:0001>one\ntwo\n<P:---->\n<KVT>";
  const MergeFile edited{"Plan", {{false, {U"Turn\u2028it"}}, {true, {U"one", U"two"}}}};
  EXPECT_EQ(readMergeFile(plain), edited);
  EXPECT_EQ(readMergeFile("\xEF\xBB\xBF" + plain), edited);

  MergeFile large{
      "",
      {{true, std::vector<std::u32string>(12'000, U"x")}, {false, {std::u32string(70'000, U'y')}}}};
  EXPECT_EQ(readMergeFile(writeMergeFile(large)), large);
}

TEST(MergeFile, ThatIsDamagedIsRefused) {
  const std::string good = writeMergeFile({"Plan", {{false, {U"a"}}, {true, {U"b"}}}});
  for (const std::size_t length :
       {good.size() - 20, good.size() - 50, good.size() / 2, std::size_t(9)})
    EXPECT_FALSE(readMergeFile(std::string_view(good).substr(0, length))) << length;
  for (const char* text :
       {"", "Plan\n", "n#\n@X\n", "n#\n@PTXT\n<P:12x>a\n<P:---->\n<KVT>\n", "\xC3\x28"})
    EXPECT_FALSE(readMergeFile(text)) << text;
}

}  // namespace
}  // namespace text
