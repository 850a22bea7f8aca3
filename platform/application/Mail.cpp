#include "application/Mail.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <future>
#include <thread>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/exchange.h"

namespace {

constexpr const char* mailer = "xdg-email";
/// It may run for as long as the mail program does, but it fails at once.
constexpr std::chrono::seconds timeToFail(3);

/// 0 when it could not be started. It goes on when this program ends.
pid_t start(const std::vector<std::string>& command) {
  std::vector<char*> arguments;
  for (const std::string& part : command) arguments.push_back(const_cast<char*>(part.c_str()));
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  pid_t process = 0;
  if (posix_spawnp(&process, mailer, &files, nullptr, arguments.data(), environ) != 0) process = 0;
  posix_spawn_file_actions_destroy(&files);
  return process;
}

}  // namespace

bool isMailAvailable() {
  const char* folders = std::getenv("PATH");
  return folders && std::ranges::any_of(split(folders, ':'), [](const std::string& folder) {
           return access((folder + '/' + mailer).c_str(), X_OK) == 0;
         });
}

std::string fitForMail(std::string text) {
  constexpr std::string_view special = "'\",/\\`$";
  std::ranges::replace_if(
      text,
      [&](char c) {
        return static_cast<unsigned char>(c) < ' ' || special.find(c) != special.npos;
      },
      '_');
  return text;
}

Result SendMailWithAttachments(const std::string& subject,
                               const std::vector<std::filesystem::path>& files) {
  std::vector<std::string> command{mailer, "--utf8", "--subject", fitForMail(subject)};
  for (const std::filesystem::path& file : files) command.insert(command.end(), {"--attach", file});
  const pid_t process = start(command);
  if (process == 0) return Result::failure(loadString(texts::noMailProgram));

  std::packaged_task<bool()> wait([process] {
    int state = 0;
    while (waitpid(process, &state, 0) < 0 && errno == EINTR) {
    }
    return WIFEXITED(state) && WEXITSTATUS(state) == 0;
  });
  std::future<bool> hasWorked = wait.get_future();
  std::thread(std::move(wait)).detach();
  if (hasWorked.wait_for(timeToFail) == std::future_status::timeout || hasWorked.get()) return {};
  return Result::failure(loadString(texts::mailProgramOpenedNothing));
}
