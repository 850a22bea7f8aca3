/*
 * Runs the program scanimage and turns what it prints into scanners, offers and results. Finding,
 * asking and scanning each build a list of arguments and hand it to run(), which gathers both
 * output streams until they close and stops early on a cancel. Small text readers then pick out
 * the devices, the choices or the reason of a failure.
 */
#include "module/scanning/Scanner.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>

#include "base/Files.h"
#include "base/Programs.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/apart/Child.h"
#include "names/texts/scanning.h"

namespace scanning {

namespace {

constexpr const char* program = "scanimage";
// Offered in place of a range, which would be far too long as a list.
constexpr int usualResolutions[] = {75, 100, 150, 200, 300, 400, 600, 1200, 2400};

struct Pipe {
  Pipe() {
    // Close-on-exec keeps these ends from leaking into programs started elsewhere. After a failure
    // both are -1, which the closing code skips.
    if (::pipe2(ends, O_CLOEXEC) != 0) ends[0] = ends[1] = -1;
  }
  ~Pipe() {
    closeWriting();
    if (ends[0] >= 0) ::close(ends[0]);
  }
  void closeWriting() {
    // The exchange leaves -1 behind, so the destructor does not close the same number twice.
    if (ends[1] >= 0) ::close(std::exchange(ends[1], -1));
  }
  int ends[2];
};

struct Ended {
  bool isGood = false;
  std::string output;
  std::string complaints;
};

/// "Progress: 12.3%" comes again and again on one line, each time from its beginning.
void tellProgress(std::string_view complaints, Progress& progress) {
  constexpr std::string_view word = "Progress: ";
  const std::size_t last = complaints.rfind(word);
  if (last == complaints.npos) return;
  const std::string_view number = complaints.substr(last + word.size());
  int percent = 0;
  // Reading stops at the point, so "12.3%" gives 12.
  std::from_chars(number.data(), number.data() + number.size(), percent);
  progress.setTotal(100);
  // Progress takes steps, not positions: with 12 done and 15 read, it advances by 3. A lower
  // number is ignored.
  const int done = int(progress.fraction() * 100 + 0.5);
  if (percent > done) progress.advance(std::size_t(percent - done));
}

Outcome<Ended> run(std::vector<std::string> arguments, Progress& progress) {
  arguments.insert(arguments.begin(), program);
  Pipe output, complaints;
  const int nothing = ::open("/dev/null", O_RDONLY | O_CLOEXEC);
  foreign::apart::Child child(arguments, nothing, output.ends[1], {}, complaints.ends[1]);
  ::close(nothing);
  // The child has its own copies. If ours stayed open, the reads below would never meet the end of
  // the streams and the loop would not finish.
  output.closeWriting();
  complaints.closeWriting();
  if (!child.hasStarted()) return Result::failure(texts::scanNotInstalled);

  Ended ended;
  // Both streams are read together; a program blocked on a full pipe of complaints would otherwise
  // never finish its output. A source that has ended gets -1, which poll passes over.
  pollfd sources[] = {{output.ends[0], POLLIN, 0}, {complaints.ends[0], POLLIN, 0}};
  std::string* const texts[] = {&ended.output, &ended.complaints};
  while (sources[0].fd >= 0 || sources[1].fd >= 0) {
    if (progress.isCancelled()) {
      child.askToEnd();
      return Result::cancelled();
    }
    // Milliseconds. Even when the program is silent, a cancel is noticed after about this time.
    constexpr int glance = 100;
    ::poll(sources, std::size(sources), glance);
    for (std::size_t i = 0; i < std::size(sources); ++i) {
      if (sources[i].fd < 0 || sources[i].revents == 0) continue;
      char part[4096];
      const ssize_t length = ::read(sources[i].fd, part, sizeof part);
      if (length > 0) texts[i]->append(part, std::size_t(length));
      // Zero is the end of the stream. An interrupted read is tried again in the next round; other
      // errors close the source.
      if (length == 0 || (length < 0 && errno != EINTR)) sources[i].fd = -1;
    }
    tellProgress(ended.complaints, progress);
  }
  // The streams can close a little before the process ends, so its verdict is waited for.
  std::optional<bool> end;
  while (!(end = child.end())) ::usleep(1000);
  ended.isGood = *end;
  return ended;
}

/// "scanimage: sane_read: Document feeder jammed" tells most at its end.
Result failureOf(const std::string& complaints) {
  std::string last;
  for (const std::string& line : split(complaints, '\n')) {
    // The last such line wins, and of it the part after the last colon: here "Document feeder
    // jammed". Without such a line all complaints are shown.
    if (line.starts_with(program)) last = line.substr(line.rfind(": ") + 2);
  }
  return Result::failure(filled(loadString(texts::scanFailed),
                                {last.empty() ? std::string(trimmed(complaints)) : last}));
}

/// What stands between the name of an option and its usual value: "1..1200dpi (in steps of 1)".
std::string_view choicesOf(std::string_view options, std::string_view name, std::string& usual) {
  // The blanks on both sides keep a longer option with the same beginning from matching; the 5
  // below skips them. From "    --mode Gray|Color [Gray]" comes "Gray|Color", with "Gray" as
  // usual. The result points into options, which must outlive it.
  const std::size_t at = options.find("    " + std::string(name) + " ");
  if (at == options.npos) return {};
  std::string_view line = options.substr(at + name.size() + 5);
  line = line.substr(0, line.find('\n'));
  const std::size_t bracket = line.rfind('[');
  if (bracket == line.npos) return line;
  usual = line.substr(bracket + 1, line.rfind(']') - bracket - 1);
  return trimmed(line.substr(0, bracket));
}

// Reads leading digits only: "300dpi" gives 300, and text without a number gives 0.
int numberIn(std::string_view text) {
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

}  // namespace

bool isAvailable() {
  return isInstalled(program);
}

Offers readOffers(std::string_view options) {
  Offers offers;
  std::string usual;
  for (const std::string& mode :
       split(std::string(choicesOf(options, "--mode", offers.usualMode)), '|')) {
    if (!mode.empty()) offers.modes.push_back(mode);
  }
  const std::string_view resolutions = choicesOf(options, "--resolution", usual);
  // "1..1200dpi" gives 1 and 1200, so every usual resolution but 2400 is offered. A list such as
  // "75|150|300dpi" is taken number by number instead.
  if (const std::size_t to = resolutions.find(".."); to != resolutions.npos) {
    const int least = numberIn(resolutions), most = numberIn(resolutions.substr(to + 2));
    for (const int each : usualResolutions) {
      if (each >= least && each <= most) offers.resolutions.push_back(each);
    }
  } else {
    for (const std::string& each : split(std::string(resolutions), '|')) {
      if (const int number = numberIn(each); number > 0) offers.resolutions.push_back(number);
    }
  }
  std::ranges::sort(offers.resolutions);
  return offers;
}

Outcome<std::vector<Scanner>> findScanners(Progress& progress) {
  const auto ended = run({"--formatted-device-list=%d\t%v %m%n"}, progress);
  if (!ended) return ended.result();
  std::vector<Scanner> found;
  for (const std::string& line : split(ended->output, '\n')) {
    const std::vector<std::string> fields = split(line, '\t');
    // The tab parts device from name, so names may hold blanks. Lines of another shape are
    // dropped, and no output means an empty list, not a failure.
    if (fields.size() == 2) found.push_back({fields[0], fields[1]});
  }
  return found;
}

Outcome<Offers> offersOf(const std::string& device, Progress& progress) {
  const auto ended = run({"--device-name=" + device, "--all-options"}, progress);
  if (!ended) return ended.result();
  if (!ended->isGood) return failureOf(ended->complaints);
  return readOffers(ended->output);
}

Result scan(const Settings& settings, const std::filesystem::path& file, Progress& progress) {
  std::vector<std::string> arguments{"--device-name=" + settings.device, "--format=png",
                                     "--progress", "--output-file=" + file.string()};
  if (!settings.mode.empty()) arguments.push_back("--mode=" + settings.mode);
  if (settings.resolution > 0)
    arguments.push_back("--resolution=" + std::to_string(settings.resolution));
  const auto ended = run(std::move(arguments), progress);
  std::error_code none;
  // A good end is not enough: the file must be there too.
  if (ended && ended->isGood && std::filesystem::exists(file, none)) return {};
  std::filesystem::remove(file, none);
  // The program writes under this name until the picture is complete. The error code keeps a
  // missing file from throwing.
  std::filesystem::remove(file.string() + ".part", none);
  return ended ? failureOf(ended->complaints) : ended.result();
}

}  // namespace scanning
