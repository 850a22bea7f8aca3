/*
 * Finds, reads and asks the spelling dictionaries, which Hunspell holds. fileFor turns a language
 * into a file, and entries() has one Entry for each file; isRead starts a Task that builds the
 * Dictionary, and of() takes it from there and keeps it. Words go to Hunspell in the Encoding that
 * the dictionary names, and knows() remembers the answers.
 */
#include "spelling/Dictionary.h"

#include <hunspell.hxx>
#include <unordered_map>

#include "base/Text.h"
#include "base/Threads.h"
#include "spelling/DictionaryFiles.h"
#include "spelling/Encoding.h"
#include "text/Story.h"

namespace spelling {

namespace {

/// Words are looked up as they stand in a text, without a copy.
struct Hash {
  using is_transparent = void;
  // A view hashes like a string of the same characters, which is what lets find take a view.
  std::size_t operator()(std::u32string_view word) const {
    return std::hash<std::u32string_view>()(word);
  }
};
constexpr std::size_t mostRemembered = 200'000;

std::string withRules(const std::string& words) {
  return words.substr(0, words.rfind('.')) + ".aff";
}

}  // namespace

std::u32string plain(std::u32string_view word) {
  std::u32string letters;
  for (const char32_t c : word) {
    if (c != text::softHyphen) letters += c == U'\u2019' ? U'\'' : c;
  }
  return letters;
}
std::string plain(std::string_view word) {
  return toUtf8(plain(toUtf32(word)));
}

struct Dictionary::Parts {
  // Hunspell has to be built before the encoding, whose name it tells; the order of the two
  // members sees to that.
  explicit Parts(const std::string& file)
      : words(withRules(file).c_str(), file.c_str()), encoding(words.get_dict_encoding()) {}

  std::vector<std::string> readable(const std::vector<std::string>& found) const {
    std::vector<std::string> all;
    for (const std::string& each : found) {
      if (std::string word = encoding.toUtf8(each); !word.empty()) all.push_back(std::move(word));
    }
    return all;
  }

  mutable Hunspell words;
  Encoding encoding;
  /// Most of a text are the same few words.
  std::unordered_map<std::u32string, bool, Hash, std::equal_to<>> known;
};

namespace {

using Reading = Task<std::shared_ptr<Dictionary>>;

// isRead fills it with a task and no dictionary; of() then puts the dictionary in the place of the
// task.
struct Entry {
  std::unique_ptr<Reading> reading;
  std::shared_ptr<Dictionary> dictionary;
};

/// By their files: several languages may share one.
std::map<std::string, Entry>& entries() {
  static std::map<std::string, Entry> all;
  return all;
}

const std::string& fileFor(const std::string& language) {
  static std::map<std::string, std::string> files;
  // An empty answer is kept as well, so the folders are searched once for each language.
  const auto [place, isNew] = files.try_emplace(language);
  if (isNew) place->second = dictionaryFile(DictionaryKind::spelling, language).string();
  return place->second;
}

}  // namespace

Dictionary::Dictionary(const std::string& file) : parts_(std::make_unique<Parts>(file)) {}
Dictionary::~Dictionary() = default;

bool Dictionary::isRead(const std::string& language, const std::function<void()>& whenDone) {
  const std::string& file = fileFor(language);
  // Without a file there is nothing to wait for, and of() answers null at once.
  if (file.empty()) return true;
  const auto [place, isNew] = entries().try_emplace(file);
  Entry& entry = place->second;
  if (isNew) {
    entry.reading = std::make_unique<Reading>(
        [file](Progress&) { return std::shared_ptr<Dictionary>(new Dictionary(file)); }, whenDone);
  }
  // The dictionary is tested first: once of() has taken it, there is no task left to ask.
  return entry.dictionary || entry.reading->isDone();
}

Dictionary* Dictionary::of(const std::string& language) {
  const std::string& file = fileFor(language);
  if (file.empty()) return nullptr;
  if (!entries().contains(file)) isRead(language, {});
  Entry& entry = entries().at(file);
  if (!entry.dictionary) {
    entry.dictionary = entry.reading->take();
    entry.reading.reset();
  }
  return entry.dictionary.get();
}

bool Dictionary::knows(std::u32string_view word) {
  auto& known = parts_->known;
  if (const auto found = known.find(word); found != known.end()) return found->second;
  // A word with a character that the encoding lacks cannot be in the dictionary and counts as
  // wrong.
  const auto bytes = parts_->encoding.fromUtf8(toUtf8(word));
  const bool isRight = bytes && parts_->words.spell(*bytes);
  // At its limit the memory is emptied as a whole, and the word just looked up is the first of the
  // new one.
  if (known.size() >= mostRemembered) known.clear();
  known.emplace(word, isRight);
  return isRight;
}

std::vector<std::string> Dictionary::suggest(std::string_view word) const {
  const auto bytes = parts_->encoding.fromUtf8(plain(word));
  return bytes ? parts_->readable(parts_->words.suggest(*bytes)) : std::vector<std::string>();
}

std::vector<std::string> Dictionary::stems(std::string_view word) const {
  const auto bytes = parts_->encoding.fromUtf8(plain(word));
  return bytes ? parts_->readable(parts_->words.stem(*bytes)) : std::vector<std::string>();
}

}  // namespace spelling
