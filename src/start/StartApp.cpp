#include "module/start/StartApp.h"

#include <future>

#include "base/CrashHandler.h"
#include "base/Memory.h"
#include "colour/Conversion.h"
#include "document/ZAdadTransDoc.h"
#include "module/app/CommandLine.h"
#include "module/app/IAppHost.h"
#include "module/app/Moments.h"
#include "module/app/WPelitrexApp.h"
#include "module/states/Tools.h"
#include "windows/MessageLoop.h"
#include "windows/SessionEnd.h"

/// Written by the build from the list of features.
void installFeatures();

Program::Program(IAppHost& host) : host_(host) {
  useLargePages();
  // It takes its time, and is wanted while the window is made.
  static const std::future<void> colours =
      std::async(std::launch::async, [] { (void)colour::Conversion::plain(); });
  app_ = std::make_unique<WPelitrexApp>(host);
  app_->m_nCmdShow = host.GetShowCommand();
  // The first tool of a group stands on its button until another one is chosen.
  [[maybe_unused]] static const bool areInstalled = (initializeTools(), installFeatures(), true);
}

Program::~Program() {
  // Windows end while the application still stands; they ask it.
  AfxWinTerm();
}

bool Program::start() {
  if (!AfxWinInit("pelitrex", host_.GetCommandLine()) || !app_->InitApplication()) return false;
  host_.OnApplicationInitialised();
  // Only the low byte counts.
  app_->setHostStartFlag(host_.GetStartFlag() & 0xFF);
  if (app_->InitInstance()) {
    host_.SetApplication(app_.get());
    return true;
  }
  if (CWnd* window = app_->GetMainWnd()) window->DestroyWindow();
  exitCode_ = app_->ExitInstance();
  return false;
}

int Program::run() {
  return exitCode_ = app_->Run();
}

int StartApp(IAppHost& host) {
  if (const auto answered = answerInTerminal(CommandLine::read(host.GetCommandLine())))
    return *answered;
  ZAdadTransDoc::numberApart();
  Program program(host);
  if (!program.start()) return program.exitCode();
  const SessionEnd sessionEnd;
  const CrashHandler crashHandler([] { tellMoment(Moment::crashed); });
  return program.run();
}
