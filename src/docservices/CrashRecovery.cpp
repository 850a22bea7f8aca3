#include "module/docservices/CrashRecovery.h"

#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/IAppHost.h"
#include "module/app/WVGApp.h"
#include "module/docservices/AutoBackup.h"
#include "names/texts/docservices.h"

namespace {

/// Tells a program that it was started after a crash; its value are the changes that were lost.
constexpr const char* crashReport = "PELITREX_CRASH_REPORT";

/// Starts the program again as soon as this process is gone.
void startAgain(const std::string& lost) {
  int end[2];
  char program[4096] = {};
  if (::readlink("/proc/self/exe", program, sizeof program - 1) < 0 ||
      ::pipe2(end, O_CLOEXEC) != 0) {
    return;
  }
  // A newer version has been installed meanwhile, and lies in the same place.
  constexpr std::string_view replaced = " (deleted)";
  if (const std::string_view name = program; name.ends_with(replaced))
    program[name.size() - replaced.size()] = 0;
  char shell[] = "sh", option[] = "-c", script[] = "read -r end; exec \"$0\" </dev/null";
  char* const arguments[] = {shell, option, script, program, nullptr};
  std::string report = std::string(crashReport) + '=' + lost;
  std::vector<char*> environment{report.data()};
  for (char** each = environ; *each; ++each) environment.push_back(*each);
  environment.push_back(nullptr);
  posix_spawn_file_actions_t files;
  ::posix_spawn_file_actions_init(&files);
  // The other end closes with this process.
  ::posix_spawn_file_actions_adddup2(&files, end[0], STDIN_FILENO);
  pid_t started = 0;
  ::posix_spawn(&started, "/bin/sh", &files, nullptr, arguments, environment.data());
}

}  // namespace

void RescueDrawings() {
  std::string lost;
  for (const std::string& drawing : SaveModifiedDocumentsForRecovery()) lost += '\n' + drawing;
  // A program that crashes before it can tell anything would start for ever, and so would a batch
  // without a user; and who only had something printed did not ask for a window. The next start
  // tells him of his drawings.
  if (!std::getenv(crashReport) && !g_pVGApp->commandLine().print && g_pVGApp->host().hasUser())
    startAgain(lost);
}

void OfferNewerCopyOf(const std::string& file) {
  const std::vector<filters::BackupCopy> copies = g_pVGApp->backups().takeOver(file);
  if (!copies.empty()) OfferCrashRecovery(copies);
}

bool OfferRescuedDrawings() {
  const std::vector<filters::BackupCopy> copies = g_pVGApp->backups().takeOver();
  const char* const report = std::getenv(crashReport);
  const std::string lost = report ? report : "";
  if (!lost.empty()) {
    AfxMessageBox(filled(loadString(texts::crashChangesLost), {g_pVGApp->m_pszAppName, lost}),
                  MB_ICONEXCLAMATION);
  } else if (report && copies.empty()) {
    AfxMessageBox(filled(loadString(texts::crashNothingLost), {g_pVGApp->m_pszAppName}),
                  MB_ICONINFORMATION);
  }
  ::unsetenv(crashReport);
  return OfferCrashRecovery(copies) > 0;
}
