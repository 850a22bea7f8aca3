// The application of this product: its names, files and windows, and the loop that it shares with
// macros.
#pragma once

#include "module/app/MacroRuntime.h"
#include "module/app/WVGApp.h"

class WPelitrexApp : public WVGApp {
 public:
  using WVGApp::WVGApp;

  std::string GetAppName() const override;
  std::string GetIniFileName() const override { return "Nubix Pelitrex.ini"; }
  bool CreateDocTemplates() override;
  bool CreateMainFrame() override;
  bool LoadMainFrame() override;

  int Run() override;
  bool OnIdle(long count) override;
  bool PreTranslateMessage(MSG& message) override;
  bool QueryCloseApplication() override;

  enum class LoopEnd { quit, stopped };
  /// May be called from inside itself. A quit ends the innermost loop only.
  LoopEnd RunMessageLoop(bool isMainLoop);

  /// Not owned. The program begins without one.
  void setMacroRuntime(IMacroRuntime* runtime) { macros_ = runtime; }

 private:
  bool letMacrosIdle(long count);
  void PostPendingClose();

  IMacroRuntime* macros_ = nullptr;
  int loopDepth_ = 0;
  int mainLoopDepth_ = 0;
  /// The user wanted to quit while a macro ran.
  bool isClosePending_ = false;
};
