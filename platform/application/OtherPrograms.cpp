/*
 * Finds programs through the desktop entries in the standard folders, and starts them. Entry reads
 * one such file, and commandOf() makes its Exec line a list of words. Both searches go through the
 * folders in order, take the first entry of each file name and sort what is left by the names
 * shown. otherPrograms() keeps programs for graphics and leaves out places for files, while
 * programsToSendTo() puts the given file into them. start() runs a command from either list, apart
 * from this program.
 */
#include "application/OtherPrograms.h"

#include <QLocale>
#include <QProcess>
#include <QStandardPaths>
#include <algorithm>
#include <set>

#include "base/Files.h"
#include "base/IniText.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/status.h"

namespace {

constexpr std::uint64_t largestEntry = 1 << 20;

/// A place for files gets this one; without one, all such places are left out.
std::vector<std::string> commandOf(const std::string& line, const std::string& file = {}) {
  std::vector<std::string> command;
  // The line is split before the file is put in, so a path with spaces stays one word.
  for (QString word : QProcess::splitCommand(QString::fromStdString(line))) {
    // With a file, "draw %F %i" becomes "draw" and the path, as %i is dropped. "%%" is no place,
    // and ends as a single "%".
    const bool isPlace = word.size() == 2 && word[0] == '%' && word[1] != '%';
    if (isPlace && !file.empty() && QString("fFuU").contains(word[1])) command.push_back(file);
    if (!isPlace) command.push_back(word.replace("%%", "%").toStdString());
  }
  return command;
}

/// What the desktop says of a program.
class Entry {
 public:
  // Nothing when the file cannot be read or parsed.
  static std::optional<Entry> read(const std::filesystem::path& file) {
    const auto bytes = readFile(file, largestEntry);
    auto text = bytes ? IniText::parse(*bytes) : std::nullopt;
    return text ? std::optional(Entry(*std::move(text))) : std::nullopt;
  }
  std::string value(const std::string& key) const {
    return text_.value("Desktop Entry", key).value_or("");
  }
  std::string name() const {
    // Only the language counts, not the country: "de_AT" asks for Name[de]. Without such a line
    // the plain Name serves.
    const std::string own =
        value("Name[" + QLocale().name().section('_', 0, 0).toStdString() + "]");
    return own.empty() ? value("Name") : own;
  }

 private:
  explicit Entry(IniText text) : text_(std::move(text)) {}
  IniText text_;
};

std::optional<OtherProgram> programIn(const std::filesystem::path& file) {
  const auto entry = Entry::read(file);
  if (!entry) return std::nullopt;
  // Compares whole items of the list, so "2DGraphics" alone does not count.
  if (std::ranges::count(split(entry->value("Categories"), ';'), "Graphics") == 0)
    return std::nullopt;
  for (const char* reason : {"Hidden", "NoDisplay", "Terminal"}) {
    if (entry->value(reason) == "true") return std::nullopt;
  }
  OtherProgram program{entry->name(), commandOf(entry->value("Exec"))};
  // An entry without a name could not be shown, and one without a command not started.
  if (program.name.empty() || program.command.empty()) return std::nullopt;
  return program;
}

}  // namespace

std::vector<OtherProgram> otherPrograms(std::string_view except) {
  std::vector<OtherProgram> programs;
  // The user's entries come first, and hide those of the system that have their names.
  std::set<std::string> seen{std::string(except)};
  for (const QString& folder :
       QStandardPaths::standardLocations(QStandardPaths::ApplicationsLocation)) {
    std::error_code failed;
    // With an error code, a missing folder ends the loop at once instead of throwing, and the next
    // folder follows.
    for (std::filesystem::directory_iterator each(folder.toStdString(), failed), end;
         !failed && each != end; each.increment(failed)) {
      const std::filesystem::path& file = each->path();
      // The name counts as seen before the entry is read. So a user's entry with Hidden=true also
      // removes the system's entry of that name, and `except`, already in the set, is never read.
      if (file.extension() != ".desktop" || !seen.insert(file.stem()).second) continue;
      if (auto program = programIn(file)) programs.push_back(std::move(*program));
    }
  }
  std::ranges::sort(programs, [](const OtherProgram& a, const OtherProgram& b) {
    return compareForUser(a.name, b.name) < 0;
  });
  return programs;
}

std::vector<OtherProgram> programsToSendTo(const std::filesystem::path& file) {
  std::vector<OtherProgram> programs;
  std::set<std::string> seen;
  const auto add = [&](const std::filesystem::path& entryFile) {
    if (entryFile.extension() != ".desktop" || !seen.insert(entryFile.stem()).second) return;
    const auto entry = Entry::read(entryFile);
    // NoDisplay, Terminal and the categories do not matter here, unlike in programIn().
    if (!entry || entry->value("Hidden") == "true") return;
    OtherProgram program{entry->name(), commandOf(entry->value("Exec"), file)};
    // An entry whose command has no place for a file would start without it, so it is left out.
    // The path must be a word by itself: "--open=%f" is not filled in, and does not count.
    if (!program.name.empty() && std::ranges::count(program.command, file.string()) > 0)
      programs.push_back(std::move(program));
  };
  // Each file manager has such a folder of its own.
  for (const QString& data :
       QStandardPaths::standardLocations(QStandardPaths::GenericDataLocation)) {
    std::error_code failed, none;
    for (std::filesystem::directory_iterator each(data.toStdString(), failed), end;
         !failed && each != end; each.increment(failed)) {
      // A folder without "sendto" gives an empty loop. Its error goes to `none`, because in
      // `failed` it would end the outer loop before the other folders.
      for (const auto& entry : std::filesystem::directory_iterator(each->path() / "sendto", none))
        add(entry.path());
    }
  }
  std::ranges::sort(programs, [](const OtherProgram& a, const OtherProgram& b) {
    return compareForUser(a.name, b.name) < 0;
  });
  return programs;
}

std::string nameOfProgram(const std::filesystem::path& entry) {
  const auto read = Entry::read(entry);
  return read ? read->name() : std::string();
}

Result start(const OtherProgram& program) {
  QStringList words;
  for (const std::string& word : program.command) words << QString::fromStdString(word);
  // The words go to the program as they are, with no shell between, so spaces and quotes in a path
  // need no care. first() needs a list that is not empty, hence the order of the tests.
  if (!words.isEmpty() && QProcess::startDetached(words.first(), words.mid(1))) return {};
  return Result::failure(filled(loadString(texts::programsNotStarted), {program.name}));
}
