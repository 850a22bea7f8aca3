/*
 * Keeps the user's own words in a text file, one to a line, beside a set of ignored words that
 * lives in memory alone. Questions read the file when first needed and then answer from memory; a
 * change reads it anew, alters the set and writes it back whole. Both sets hold words in the form
 * that plain() gives them, so a word goes through it before it is compared, added or erased.
 */
#include "spelling/UserWords.h"

#include <algorithm>

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Text.h"
#include "spelling/Dictionary.h"

namespace spelling {

namespace {

constexpr std::uint64_t largestFile = 1 << 24;

std::filesystem::path file() {
  return folders::userData() / "words.txt";
}

}  // namespace

UserWords& UserWords::instance() {
  static UserWords words;
  return words;
}

void UserWords::read() const {
  isRead_ = true;
  kept_.clear();
  const auto content = readFile(file(), largestFile);
  if (!content) return;
  for (const std::string& line : split(*content, '\n')) {
    if (const std::string word(trimmed(line)); !word.empty() && isUtf8(word))
      kept_.insert(plain(word));
  }
}

const std::set<std::string>& UserWords::all() const {
  if (!isRead_) read();
  return kept_;
}

bool UserWords::has(std::string_view given) const {
  const std::set<std::string>& kept = all();
  if (kept.empty() && ignored_.empty()) return false;
  const std::string word = plain(given);
  if (kept.contains(word) || ignored_.contains(word)) return true;
  const auto isAny = [&](const auto& suits) {
    return std::ranges::any_of(kept, suits) || std::ranges::any_of(ignored_, suits);
  };
  // A word in capitals suits any word that has the same capitals: "PARIS" is found by "Paris" as
  // well as by "paris".
  if (word == toUpper(word))
    return isAny([&](const std::string& each) { return toUpper(each) == word; });
  // A word in small letters may begin a sentence, but a name is never written small.
  const std::u32string letters = toUtf32(word);
  const std::string lower = toLower(word);
  const std::u32string small = toUtf32(lower);
  // Only the first letter may differ: "Apple" is found by "apple", but "aPPle" is not.
  return letters.size() == small.size() && letters.substr(1) == small.substr(1) &&
         (kept.contains(lower) || ignored_.contains(lower));
}

Result UserWords::change(std::string_view given, bool isAdded) {
  const std::string word = plain(trimmed(given));
  if (word.empty() || word.find('\n') != std::string::npos) return {};
  // Read again even if it was read before: the file is rewritten whole, and words that another
  // program has added since would be lost.
  read();
  const std::set<std::string> before = kept_;
  if (isAdded) {
    kept_.insert(word);
  } else {
    kept_.erase(word);
    ignored_.erase(word);
  }
  std::string content;
  for (const std::string& each : kept_) content += each + '\n';
  const Result written = replaceFile(file(), content);
  if (!written) kept_ = before;
  changed.tell();
  return written;
}

void UserWords::ignore(std::string_view word) {
  ignored_.insert(plain(word));
  changed.tell();
}

void UserWords::stopIgnoring() {
  ignored_.clear();
  changed.tell();
}

void UserWords::forget() {
  isRead_ = false;
  kept_.clear();
  ignored_.clear();
}

}  // namespace spelling
