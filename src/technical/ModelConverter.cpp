/*
 * Has a separate program draw 3D models into a temporary file. drawModel() turns the order into a
 * command line, starts the child with files for its drawing and its complaints, and asks every few
 * milliseconds whether it has ended or the user has cancelled. A bad end returns the child's own
 * words where it left some; a good end with an empty drawing counts as none wanted.
 */
#include "module/technical/ModelConverter.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>

#include "base/Strings.h"
#include "document/DrawingProfilePreset.h"
#include "filters/foreign/apart/Child.h"
#include "names/texts/technical.h"

namespace technical {

namespace {

// A cancelled import is noticed after about this time at the latest.
constexpr auto pause = std::chrono::milliseconds(20);

/// An open file, for as long as the converter needs it.
class Target {
 public:
  // Opens a file that must exist already, since nothing here creates it. A failed open leaves -1,
  // which the destructor skips.
  explicit Target(const std::filesystem::path& path)
      : file_(open(path.c_str(), O_WRONLY | O_CLOEXEC)) {}
  ~Target() {
    if (file_ >= 0) close(file_);
  }
  // A copy would close the same descriptor a second time.
  Target(const Target&) = delete;
  Target& operator=(const Target&) = delete;

  int descriptor() const { return file_; }

 private:
  int file_;
};

std::filesystem::path converter() {
  std::error_code none;
  const auto here = std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
  // A program at /opt/draw/lib/main finds /opt/draw/bin/import3d.
  return here.parent_path() / "bin" / "import3d";
}

std::string written(double number) {
  // to_chars writes a point whatever the locale, and its shortest form of a double fits into 32
  // characters.
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

/// Each value is an argument of its own, so that none can be taken for a switch.
std::vector<std::string> commandOf(const ModelOrder& order, const std::string& profile) {
  std::vector<std::string> command{converter()};
  const auto add = [&](std::initializer_list<std::string> words) {
    command.insert(command.end(), words);
  };
  for (const std::string& file : order.files) add({"-f", file});
  if (order.unit == 1) add({"-inch"});
  if (order.unit == 2) add({"-mm"});
  if (!order.isTurnedByHand) add({"-h"});
  if (!profile.empty()) add({"-p", profile});
  if (!order.view.empty()) add({"-v", order.view});
  if (order.scale != 1) add({"-s", written(order.scale)});
  if (order.owner != 0) add({"-w", std::to_string(order.owner)});
  return command;
}

}  // namespace

Outcome<std::optional<TemporaryFile>> drawModel(const ModelOrder& order, Progress& progress) {
  using Drawing = std::optional<TemporaryFile>;
  const auto drawing = TemporaryFile::create(".svg"), reason = TemporaryFile::create(".txt"),
             profile = TemporaryFile::create(".pst");
  for (const auto* file : {&drawing, &reason, &profile})
    if (!*file) return file->result();
  if (order.profile) {
    const Result saved = SaveDrawingProfilePreset(profile->path(), *order.profile);
    if (!saved) return saved;
  }
  const Target output(drawing->path()), complaints(reason->path());
  const int nothing = open("/dev/null", O_RDONLY | O_CLOEXEC);
  foreign::apart::Child child(
      commandOf(order, order.profile ? profile->path().string() : std::string()), nothing,
      output.descriptor(), {}, complaints.descriptor());
  // The child has its own copy by now.
  close(nothing);
  if (!child.hasStarted()) return Result::failure(texts::modelNoConverter);
  std::optional<bool> end;
  // The loop asks whether there is an answer yet, not whether it is good: a false one ends it too
  // and is dealt with below.
  while (!(end = child.end())) {
    if (progress.isCancelled()) return Result::cancelled();
    std::this_thread::sleep_for(pause);
  }
  if (!*end) {
    // At most 65536 bytes of complaints are asked for.
    constexpr std::uint64_t longest = 1 << 16;
    const auto words = readFile(reason->path(), longest);
    return Result::failure(words && !words->empty() ? *words : loadString(texts::modelFailed));
  }
  std::error_code none;
  return std::filesystem::file_size(drawing->path(), none) > 0 ? Drawing(*drawing) : Drawing();
}

}  // namespace technical
