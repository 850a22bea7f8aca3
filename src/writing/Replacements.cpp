/*
 * Keeps the list of shorthands in memory, read from a text file when it is first asked for. Saving
 * rewrites that file and then the copy in memory, and forgetting drops the copy so that the next
 * request reads again. If the file cannot be read, a built-in list stands in.
 */
#include "module/writing/Replacements.h"

#include <optional>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Text.h"

namespace {

constexpr std::uint64_t largestList = 1 << 22;

std::filesystem::path file() {
  return folders::userData() / "replacements.txt";
}

std::optional<Replacements>& kept() {
  static std::optional<Replacements> all;
  return all;
}

}  // namespace

const Replacements& replacements() {
  if (kept()) return *kept();
  const auto content = readFile(file(), largestList);
  if (!content) {
    kept() = Replacements{{"(c)", "©"}, {"(r)", "®"}, {"(tm)", "™"}, {"...", "…"},  {"--", "–"},
                          {"->", "→"},  {"<-", "←"},  {"+-", "±"},   {"teh", "the"}};
    return *kept();
  }
  kept().emplace();
  for (const std::string& line : split(*content, '\n')) {
    const std::size_t tab = line.find('\t');
    // A line needs at least one character before its first tab; others are skipped.
    if (tab != std::string::npos && tab > 0 && isUtf8(line))
      kept()->emplace(line.substr(0, tab), trimmed(std::string_view(line).substr(tab + 1)));
  }
  return *kept();
}

Result keepReplacements(Replacements all) {
  std::string content;
  for (const auto& [shorthand, words] : all) content += shorthand + '\t' + words + '\n';
  const Result written = replaceFile(file(), content);
  // After a failed write the old list stays in force, in step with the file.
  if (written) kept() = std::move(all);
  return written;
}

void forgetReplacements() {
  kept().reset();
}
