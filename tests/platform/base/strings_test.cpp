/*
 * Looks up texts by name or number, and searches the sources in two folders for calls of
 * loadString to make sure that the names they ask for have a text.
 */
#include "base/Strings.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "TestData.h"

namespace {

/// What stands between an opening and one of the closing characters, with the file that has it.
std::multimap<std::string, std::string> mentions(const char* folder, std::string_view opening,
                                                 const char* closing) {
  std::multimap<std::string, std::string> found;
  const auto top = std::filesystem::path(testData) / "../../.." / folder;
  for (const auto& file : std::filesystem::recursive_directory_iterator(top)) {
    if (!file.is_regular_file()) continue;
    std::ostringstream stream;
    stream << std::ifstream(file.path()).rdbuf();
    const std::string text = stream.str();
    // The search goes on behind the opening. If no closing character follows, the rest of the file
    // is taken, since npos minus at is still more than what is left.
    for (auto at = text.find(opening); at != text.npos; at = text.find(opening, at)) {
      at += opening.size();
      found.emplace(text.substr(at, text.find_first_of(closing, at) - at), file.path().filename());
    }
  }
  return found;
}

}  // namespace

TEST(Strings, ATextIsFoundByItsNameAndAMissingOneIsEmpty) {
  EXPECT_EQ(loadString("unit.2.full"), "millimetres");
  EXPECT_EQ(loadString(-1), "");
}

TEST(Strings, AllThatTheCodeNamesAreThere) {
  for (const char* folder : {"platform", "src"}) {
    const auto asked = mentions(folder, "loadString(", "),+\n");
    // A search that finds nothing would otherwise let the test pass.
    ASSERT_FALSE(asked.empty());
    for (const auto& [name, file] : asked) {
      // Variables, declarations and names put together at run time are skipped; quoted names and
      // bare numbers are looked up.
      const bool isQuoted = name.size() > 2 && name.front() == '"' && name.back() == '"';
      if (!isQuoted && (name.empty() || name.find_first_not_of("0123456789") != name.npos))
        continue;
      EXPECT_NE(loadString(isQuoted ? name.substr(1, name.size() - 2) : name), "")
          << name << " in " << file;
    }
  }
}
