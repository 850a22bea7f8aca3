/*
 * Finds vCard files, offers them as address books and turns a chosen one into merge records. The
 * constructor gathers the files and add() makes one entry for a whole book and one for each
 * category in it. load() looks an entry up by its name, reads its files again and filters the
 * cards. Below that, linesOf joins folded lines, cardsIn cuts the text into cards and readLine
 * stores the properties under names that the table of columns shares.
 */
#include "module/merge/WCCManager.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/TextReader.h"
#include "names/texts/merge.h"

namespace merge {

namespace {

namespace fs = std::filesystem;

// In bytes, 67108864, and for each file by itself.
constexpr std::uint64_t largestBook = 64 << 20;

struct Column {
  std::string_view property;
  TextId title;
};
// The order here is the order of the merge fields. Properties must be spelled as readLine stores
// them: in capitals, and for compound ones with the number of the part, counted from 1. In a vCard
// the family name comes first, so N.1 is the last name.
constexpr Column columns[] = {{"FN", texts::mergeFullName},      {"N.2", texts::mergeFirstName},
                              {"N.1", texts::mergeLastName},     {"ORG.1", texts::mergeCompany},
                              {"ORG.2", texts::mergeDepartment}, {"TITLE", texts::mergeJobTitle},
                              {"ADR.3", texts::mergeStreet},     {"ADR.6", texts::mergePostcode},
                              {"ADR.4", texts::mergeCity},       {"ADR.5", texts::mergeRegion},
                              {"ADR.7", texts::mergeCountry},    {"EMAIL", texts::mergeEmail},
                              {"TEL", texts::mergeTelephone},    {"URL", texts::mergeWebPage},
                              {"BDAY", texts::mergeBirthday},    {"NOTE", texts::mergeNote}};
// Values of these are split at semicolons. In others, such as NOTE, a semicolon is part of the
// text.
constexpr std::string_view compound[] = {"N", "ORG", "ADR"};

/// Long lines go on in the next one, behind a blank.
std::vector<std::string> linesOf(std::string_view text) {
  std::vector<std::string> lines;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find('\n'), text.size());
    std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    // In quoted-printable text an equals sign at the end means that the line goes on. "Gr=C3=BC="
    // followed by "=C3=9Fe" becomes "Gr=C3=BC=C3=9Fe". This is tested before the folding by
    // blanks, so a blank at the start of such a line is kept.
    const bool goesOn = !lines.empty() && lines.back().ends_with('=') &&
                        toUpper(lines.back()).find("QUOTED-PRINTABLE") != std::string::npos;
    if (goesOn) {
      lines.back().pop_back();
      lines.back() += line;
    } else if ((line.starts_with(' ') || line.starts_with('\t')) && !lines.empty()) {
      // Just one blank marks the folding; further ones belong to the value.
      lines.back() += line.substr(1);
    } else {
      lines.emplace_back(line);
    }
  }
  return lines;
}

std::string fromQuotedPrintable(std::string_view text) {
  std::string bytes;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned code = 0;
    // Both signs behind the equals sign must be hexadecimal digits. "=41" becomes "A", while "=4"
    // at the end or "=zz" stays as written.
    const bool isCode = text[i] == '=' && i + 2 < text.size() &&
                        std::from_chars(text.data() + i + 1, text.data() + i + 3, code, 16).ptr ==
                            text.data() + i + 3;
    bytes += isCode ? char(code) : text[i];
    if (isCode) i += 2;
  }
  // Converted once all bytes are together, since one character may be spread over several codes.
  return foreign::textOf(bytes);
}

/// Parts at a sign, where no backslash stands in front, and takes those away.
std::vector<std::string> parted(std::string_view value, char at) {
  // Starts with one part, so an empty value gives one empty part and not none.
  std::vector<std::string> parts(1);
  for (std::size_t i = 0; i < value.size(); ++i) {
    // Takes the backslash and the sign behind it together, so that sign cannot split. At a
    // semicolon, "Smith\, Jr;Ann" gives "Smith, Jr" and "Ann". A backslash at the very end is
    // kept.
    if (value[i] == '\\' && i + 1 < value.size()) {
      const char next = value[++i];
      parts.back() += next == 'n' || next == 'N' ? '\n' : next;
    } else if (value[i] == at) {
      parts.emplace_back();
    } else {
      parts.back() += value[i];
    }
  }
  return parts;
}

void readLine(AddressCard& card, const std::string& line) {
  // A colon in quotes belongs to a parameter.
  std::size_t colon = 0;
  for (bool isQuoted = false; colon < line.size() && (isQuoted || line[colon] != ':'); ++colon) {
    if (line[colon] == '"') isQuoted = !isQuoted;
  }
  // A line without a colon outside quotes has no value and is passed over.
  if (colon >= line.size()) return;
  const std::string head = toUpper(line.substr(0, colon));
  std::string name = head.substr(0, head.find(';'));
  // Takes off a group: "ITEM1.EMAIL" becomes "EMAIL". Without a dot, find gives npos, and adding 1
  // wraps to 0, which keeps the whole name.
  name = name.substr(name.find('.') + 1);
  std::string value = line.substr(colon + 1);
  if (head.find("QUOTED-PRINTABLE") != std::string::npos) value = fromQuotedPrintable(value);
  if (name == "CATEGORIES") {
    for (const std::string& category : parted(value, ',')) {
      if (!trimmed(category).empty()) card.categories.emplace_back(trimmed(category));
    }
    return;
  }
  const bool isCompound = std::ranges::count(compound, name) > 0;
  // Simple values go through parted as well, because it also resolves the backslashes; the null
  // sign stands for no separator.
  const std::vector<std::string> parts = parted(value, isCompound ? ';' : '\0');
  for (std::size_t i = 0; i < parts.size(); ++i) {
    // Empty parts are not stored but still count. "ADR:;;Main Street 5;Springfield" gives ADR.3
    // and ADR.4.
    const std::string property = isCompound ? name + '.' + std::to_string(i + 1) : name;
    // The first address or number is the one that counts.
    if (!parts[i].empty() && !card.find(property)) card.properties.emplace_back(property, parts[i]);
  }
}

// One file that cannot be read fails the whole list, so a book is not loaded with part of its
// cards missing.
Outcome<std::vector<AddressCard>> cardsOf(const std::vector<fs::path>& files) {
  std::vector<AddressCard> cards;
  for (const fs::path& file : files) {
    const Outcome<std::string> bytes = readFile(file, largestBook);
    if (!bytes) return bytes.result();
    std::ranges::move(cardsIn(foreign::textOf(*bytes)), std::back_inserter(cards));
  }
  return cards;
}

// Looks in the folder itself, not below it. A folder that does not exist gives an empty list
// instead of an exception.
std::vector<fs::path> cardFilesIn(const fs::path& folder) {
  std::vector<fs::path> files;
  std::error_code error;
  for (fs::directory_iterator each(folder, error), end; !error && each != end;
       each.increment(error)) {
    if (toLower(each->path().extension().string()) == ".vcf") files.push_back(each->path());
  }
  // A directory is listed in no certain order; sorting keeps the order of the records the same
  // from one reading to the next.
  std::ranges::sort(files);
  return files;
}

}  // namespace

// Null when the card has no such property. The pointer leads into the card and is good until its
// properties change.
const std::string* AddressCard::find(std::string_view name) const {
  const auto found =
      std::ranges::find(properties, name, &std::pair<std::string, std::string>::first);
  return found == properties.end() ? nullptr : &found->second;
}

std::vector<AddressCard> cardsIn(std::string_view text) {
  std::vector<AddressCard> cards;
  std::optional<AddressCard> open;
  for (const std::string& line : linesOf(text)) {
    // The first 16 signs are enough to recognise both marks, of 11 and 9 signs, also with a few
    // blanks around them.
    const std::string upper = toUpper(trimmed(std::string_view(line).substr(0, 16)));
    if (upper == "BEGIN:VCARD") {
      // A card that was still open without its end is dropped here, and so is one that is open
      // when the text ends.
      open.emplace();
    } else if (upper == "END:VCARD") {
      // Hands the card over and leaves open empty, so lines between two cards are ignored.
      if (open) cards.push_back(*std::exchange(open, {}));
    } else if (open) {
      readLine(*open, line);
    }
  }
  return cards;
}

WCCManager::WCCManager() {
  // Exported books lie among the documents, each a file.
  for (const fs::path& file : cardFilesIn(folders::documents())) add(file.stem().string(), {file});
  const char* const home = std::getenv("HOME");
  // Without a home folder the books among the documents are the only ones.
  if (!home) return;
  // An empty variable counts as not set, and .local/share in the home folder is used.
  const char* const data = std::getenv("XDG_DATA_HOME");
  // Desktops keep a file for each person, in a folder for each book.
  for (const fs::path& place :
       {(data && *data ? fs::path(data) : fs::path(home) / ".local/share") / "contacts",
        fs::path(home) / ".contacts"}) {
    // Files that lie directly in the place form a book of their own, named after the folder.
    add(place.filename().string(), cardFilesIn(place));
    std::error_code error;
    for (fs::directory_iterator each(place, error), end; !error && each != end;
         each.increment(error)) {
      if (each->is_directory(error))
        add(each->path().filename().string(), cardFilesIn(each->path()));
    }
  }
}

void WCCManager::add(const std::string& book, const std::vector<fs::path>& files) {
  const auto cards = cardsOf(files);
  // A book without files, or with one that cannot be read, is not offered.
  if (files.empty() || !cards) return;
  lists_.push_back({filled(loadString(texts::mergeAllContacts), {book}), files, {}});
  // The set drops repeated categories and sorts them. A book "Office" with cards in "Work" and
  // "Friends" gets its full entry, then "Friends (Office)" and "Work (Office)".
  std::set<std::string> categories;
  for (const AddressCard& card : *cards) {
    categories.insert(card.categories.begin(), card.categories.end());
  }
  for (const std::string& category : categories)
    lists_.push_back({category + " (" + book + ')', files, category});
}

std::vector<std::string> WCCManager::ListMergeSources() const {
  std::vector<std::string> names;
  for (const List& list : lists_) names.push_back(list.name);
  return names;
}

Result WCCManager::load(CMergeData& data, const std::string& entry) const {
  const auto list = std::ranges::find(lists_, entry, &List::name);
  if (list == lists_.end())
    return Result::failure(filled(loadString(texts::mergeNoSuchBook), {entry}));
  // The files are read again, so changes made since the entries were listed are seen.
  auto cards = cardsOf(list->files);
  if (!cards) return cards.result();
  if (!list->category.empty()) {
    std::erase_if(*cards, [&](const AddressCard& card) {
      return std::ranges::count(card.categories, list->category) == 0;
    });
  }
  // The files may hold no card, or none of this category any longer; this is reported like an
  // entry that is missing.
  if (cards->empty()) return Result::failure(filled(loadString(texts::mergeNoSuchBook), {entry}));
  // Runs parallel to the fields of read: the property at a place fills the field at the same
  // place. The views point into the constant table above.
  std::vector<std::string_view> used;
  CMergeData read;
  for (const Column& column : columns) {
    const auto says = [&](const AddressCard& card) {
      return card.find(column.property) != nullptr;
    };
    if (!std::ranges::any_of(*cards, says)) continue;
    used.push_back(column.property);
    read.AddField({.name = loadString(column.title), .isChanged = false});
  }
  for (const AddressCard& card : *cards) {
    std::vector<std::string> values;
    for (const std::string_view property : used) {
      const std::string* const value = card.find(property);
      // A missing property becomes an empty value, so the later ones do not slip into the wrong
      // field. With FN and EMAIL in use, a card without EMAIL gives its name and an empty text.
      values.push_back(value ? *value : std::string());
    }
    read.AddRecord(std::move(values));
  }
  // The data is touched here for the first time, after everything that can fail.
  data.take(std::move(read));
  return {};
}

}  // namespace merge
