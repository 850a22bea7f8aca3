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

/// Without the places for files and the like, of which there are none to give.
std::vector<std::string> commandOf(const std::string& line) {
  std::vector<std::string> command;
  for (QString word : QProcess::splitCommand(QString::fromStdString(line))) {
    if (word.size() == 2 && word[0] == '%' && word[1] != '%') continue;
    command.push_back(word.replace("%%", "%").toStdString());
  }
  return command;
}

std::optional<OtherProgram> programIn(const std::filesystem::path& file) {
  const auto bytes = readFile(file, largestEntry);
  const auto entry = bytes ? IniText::parse(*bytes) : std::nullopt;
  if (!entry) return std::nullopt;
  const auto value = [&entry](const std::string& key) {
    return entry->value("Desktop Entry", key).value_or("");
  };
  if (std::ranges::count(split(value("Categories"), ';'), "Graphics") == 0) return std::nullopt;
  for (const char* reason : {"Hidden", "NoDisplay", "Terminal"}) {
    if (value(reason) == "true") return std::nullopt;
  }
  OtherProgram program{value("Name[" + QLocale().name().section('_', 0, 0).toStdString() + "]"),
                       commandOf(value("Exec"))};
  if (program.name.empty()) program.name = value("Name");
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
    for (std::filesystem::directory_iterator each(folder.toStdString(), failed), end;
         !failed && each != end; each.increment(failed)) {
      const std::filesystem::path& file = each->path();
      if (file.extension() != ".desktop" || !seen.insert(file.stem()).second) continue;
      if (auto program = programIn(file)) programs.push_back(std::move(*program));
    }
  }
  std::ranges::sort(programs, [](const OtherProgram& a, const OtherProgram& b) {
    return compareForUser(a.name, b.name) < 0;
  });
  return programs;
}

Result start(const OtherProgram& program) {
  QStringList words;
  for (const std::string& word : program.command) words << QString::fromStdString(word);
  if (!words.isEmpty() && QProcess::startDetached(words.first(), words.mid(1))) return {};
  return Result::failure(filled(loadString(texts::programsNotStarted), {program.name}));
}
