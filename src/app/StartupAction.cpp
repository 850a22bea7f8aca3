#include "module/app/StartupAction.h"
#include "module/app/IAppHost.h"

#include <glob.h>

#include <algorithm>

#include "base/Answering.h"
#include "base/Text.h"
#include "module/app/COpenOptionsDlg.h"
#include "module/app/Moments.h"
#include "module/app/Requests.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/Opening.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "windows/MessageLoop.h"

namespace fs = std::filesystem;

namespace {

std::vector<std::string> matchesOf(const std::string& pattern) {
  glob_t found{};
  std::vector<std::string> paths;
  if (::glob(pattern.c_str(), 0, nullptr, &found) == 0) {
    paths.assign(found.gl_pathv, found.gl_pathv + found.gl_pathc);
  }
  ::globfree(&found);
  return paths;
}

/// An argument that is no file's name may be a list of names and patterns.
std::vector<std::string> filesOf(const std::string& argument) {
  // Opening it tells the user so.
  if (!isAnswering(argument)) return {argument};
  if (std::error_code none; fs::exists(argument, none)) return {argument};
  std::string list = argument;
  std::ranges::replace(list, '\t', ',');
  std::vector<std::string> files;
  for (const std::string& pattern : split(list, ',')) {
    if (isAnswering(pattern)) std::ranges::copy(matchesOf(pattern), std::back_inserter(files));
  }
  // Opening it tells the user that there is no such file.
  if (files.empty()) files.push_back(argument);
  return files;
}

/// One after the other. Whoever reads something first has a page to begin on beside it.
std::vector<UINT> commandsOf(StartupAction action) {
  switch (action) {
    case StartupAction::newDrawing:
      return {cmd::newDrawing};
    case StartupAction::tutorial:
      return {cmd::newDrawing, cmd::tutorial};
    case StartupAction::news:
      return {cmd::newDrawing, cmd::whatsNew};
    case StartupAction::webPage:
      return {cmd::newDrawing, cmd::productWebsite};
    case StartupAction::open:
      return {cmd::openDrawings};
    case StartupAction::lastDrawing:
      return {cmd::firstRecentDrawing};
    case StartupAction::fromTemplate:
      return {cmd::newFromTemplate};
    default:
      return {};
  }
}

}  // namespace

void WVGApp::RunStartupAction() {
  bool isPrinted = true;
  for (const std::string& argument : commandLine_.files) {
    for (const std::string& file : filesOf(argument)) {
      if (commandLine_.print) {
        const Result printed = carryOut(*this, {Request::Kind::print, file});
        tools::report(printed);
        isPrinted &= printed.ok();
      } else {
        OpenFile(file);
      }
    }
  }
  // Nobody else could end a batch job.
  if (commandLine_.print && !host_.hasUser()) return PostQuitMessage(isPrinted ? 0 : 1);
  if (!commandLine_.files.empty()) {
    if (m_pMainWnd && documents().empty()) NewDocument();
    return;
  }
  if (hasTakenOffer()) return;

  auto action = StartupAction(GetAppPrefs().GetStartUpAppDisplay());
  const bool canAsk = !commandLine_.minimised && host_.hasUser();
  if (action == StartupAction::ask && !canAsk) action = StartupAction::newDrawing;
  if (action == StartupAction::ask) {
    COpenOptionsDlg dialog(recentFiles());
    dialog.DoModal();
    action = dialog.action();
    if (dialog.isRemembered()) GetAppPrefs().SetStartUpAppDisplay(int(action));
  }
  for (const UINT command : commandsOf(action)) {
    if (m_pMainWnd) m_pMainWnd->SendMessage(WM_COMMAND, command);
  }
}
