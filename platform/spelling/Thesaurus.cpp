/*
 * Looks up words of like meaning with MyThes and brings them into the form of the given word.
 * meaningsOf asks for the word itself and, where that finds nothing, for its stems from the
 * spelling Dictionary; endingLike then gives the answers the ending that the word had. At last
 * remarks are cut off and writtenLike copies the capitals. A thesaurus is opened when first needed
 * and kept by its file.
 */
#include "spelling/Thesaurus.h"

#include <algorithm>
#include <map>
#include <memory>
#include <mythes.hxx>

#include "base/Text.h"
#include "spelling/Dictionary.h"
#include "spelling/DictionaryFiles.h"
#include "spelling/Encoding.h"

namespace spelling {

namespace {

class Thesaurus {
 public:
  // words_ has to be declared before encoding_, which is made from the name that it tells.
  explicit Thesaurus(const std::string& file)
      : words_((file.substr(0, file.rfind('.')) + ".idx").c_str(), file.c_str()),
        encoding_(words_.get_th_encoding() ? words_.get_th_encoding() : "UTF-8") {}

  std::vector<Meaning> lookUp(std::string_view word) {
    const auto bytes = encoding_.fromUtf8(toLower(word));
    if (!bytes || bytes->empty() || bytes->size() >= MAX_WD_LEN) return {};
    mentry* found = nullptr;
    const int count = words_.Lookup(bytes->c_str(), int(bytes->size()), &found);
    std::vector<Meaning> meanings;
    for (int i = 0; i < count; ++i) {
      Meaning meaning{encoding_.toUtf8(found[i].defn), {}};
      for (int j = 0; j < found[i].count; ++j) {
        meaning.words.push_back(encoding_.toUtf8(found[i].psyns[j]));
      }
      // Words that could not be converted are empty and go. A meaning left without words goes too,
      // since meaningsOf relies on a first one.
      std::erase(meaning.words, std::string());
      if (!meaning.words.empty()) meanings.push_back(std::move(meaning));
    }
    // MyThes allocated the meanings and frees them here, when their strings have been copied.
    words_.CleanUpAfterLookup(&found, count);
    return meanings;
  }

 private:
  MyThes words_;
  Encoding encoding_;
};

/// Null where none is installed.
Thesaurus* thesaurusOf(const std::string& language) {
  static std::map<std::string, std::unique_ptr<Thesaurus>> all;
  const std::string file = dictionaryFile(DictionaryKind::thesaurus, language).string();
  if (file.empty()) return nullptr;
  std::unique_ptr<Thesaurus>& made = all[file];
  if (!made) made = std::make_unique<Thesaurus>(file);
  return made.get();
}

/// "region (generic term)" is a remark about the word, and no part of it.
std::string withoutRemark(const std::string& word) {
  return word.substr(0, word.find(" ("));
}

/// A word with the ending that another one has beside its stem: "examine" for "inspected" becomes
/// "examined". It stays as it is where the dictionary knows no such form of it.
std::string endingLike(const std::string& model, const std::string& stem, const std::string& word,
                       const Dictionary& dictionary) {
  const std::u32string whole = toUtf32(toLower(model)), bare = toUtf32(stem);
  // "inspecting" adds "ing" to "inspect" and takes nothing; "modified" adds "ied" to "modify" and
  // takes "y", so "vary" can become "varied".
  const auto [ending, lost] = std::ranges::mismatch(whole, bare);
  const std::u32string_view added(ending, whole.end()), taken(lost, bare.end());
  std::u32string base = toUtf32(word);
  if (added.empty() || !base.ends_with(taken)) return word;
  base.resize(base.size() - taken.size());
  const auto with = [&](std::u32string_view letters) {
    return toUtf8(base + std::u32string(letters));
  };
  // Guesses at the spelling, from plain joining to a dropped "e" or a "y" turned into "i". With
  // "ing", "examine" gives "examineing" and "examining"; with "ed", "vary" gives "varyed" and
  // "varied". The first whose stems include the word is taken.
  std::vector<std::string> forms{with(added)};
  if (base.ends_with(added.front())) forms.push_back(with(added.substr(1)));
  if (base.ends_with(U'e'))
    forms.push_back(toUtf8(base.substr(0, base.size() - 1)) + toUtf8(added));
  if (base.ends_with(U'y'))
    forms.push_back(toUtf8(base.substr(0, base.size() - 1)) + "i" + toUtf8(added));
  const auto isFormOfWord = [&](const std::string& form) {
    return std::ranges::count(dictionary.stems(form), word) > 0;
  };
  const auto found = std::ranges::find_if(forms, isFormOfWord);
  return found == forms.end() ? word : *found;
}

std::string writtenLike(const std::string& model, const std::string& word) {
  const std::u32string letters = toUtf32(model);
  const std::string upper = toUpper(model);
  // A single capital, as in "A", does not make the whole word capitals. The last test keeps out
  // models without case, such as digits.
  if (letters.size() > 1 && model == upper && model != toLower(model)) return toUpper(word);
  const std::string first = toUtf8(std::u32string_view(letters).substr(0, 1));
  if (first == toLower(first)) return word;
  // An empty word passes, because the minimum below keeps substr from starting behind its end,
  // where it would throw.
  const std::u32string wanted = toUtf32(word);
  return toUpper(toUtf8(std::u32string_view(wanted).substr(0, 1))) +
         toUtf8(std::u32string_view(wanted).substr(std::min<std::size_t>(1, wanted.size())));
}

}  // namespace

bool hasThesaurus(const std::string& language) {
  return !dictionaryFile(DictionaryKind::thesaurus, language).empty();
}

std::vector<Meaning> meaningsOf(std::string_view given, const std::string& language) {
  Thesaurus* const thesaurus = thesaurusOf(language);
  if (!thesaurus) return {};
  const std::string word(given);
  std::vector<Meaning> meanings = thesaurus->lookUp(word);
  if (meanings.empty()) {
    Dictionary* const dictionary = Dictionary::of(language);
    // Without a dictionary the list is empty, so the body of the loop can rely on there being one.
    for (const std::string& stem :
         dictionary ? dictionary->stems(word) : std::vector<std::string>()) {
      if (!meanings.empty()) break;
      meanings = thesaurus->lookUp(stem);
      for (Meaning& meaning : meanings) {
        for (std::string& each : meaning.words)
          each = endingLike(word, stem, withoutRemark(each), *dictionary);
      }
    }
  }
  for (Meaning& meaning : meanings) {
    // The kind of word and the first of its companions, which many share, are not enough.
    constexpr std::size_t told = 3;
    // "(noun) area" with the words "area", "region" and "zone" becomes "(noun) area, region,
    // zone". This comes before the words get their capitals, so the name keeps the spelling they
    // had.
    std::string& name = meaning.name;
    if (name.empty()) name = withoutRemark(meaning.words.front());
    for (std::size_t i = 1; i < std::min(told, meaning.words.size()); ++i)
      name += ", " + withoutRemark(meaning.words[i]);
    for (std::string& each : meaning.words) each = writtenLike(word, withoutRemark(each));
  }
  return meanings;
}

}  // namespace spelling
