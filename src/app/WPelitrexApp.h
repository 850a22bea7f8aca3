// The application of this product: its names, files and windows, and the loop that it shares with
// macros.
#pragma once

#include "module/app/MacroRuntime.h"
#include "module/app/WVGApp.h"

class WPelitrexApp : public WVGApp {
 public:
  using WVGApp::WVGApp;

  std::string GetAppName() const override;
  std::string GetAppNameWithVer() const override;
  std::string GetProductTitle() const override;
  std::string GetAppVersion() const override;
  std::string GetVersionSuffix() const override { return " 12"; }
  int GetAppId() const override { return 1805; }
  std::string GetIniFileName() const override { return "Nubix Pelitrex.ini"; }
  std::string GetTemplateFileName() const override { return "nubixplx.kvd"; }
  std::string GetDocFilter(bool withWildcard) const override {
    return withWildcard ? "*.plx" : ".PLX";
  }
  int GetNativeFormat() const override { return 30; }
  std::string GetProductFileName(ProductFile file) const override;
  std::string GetExeFileName() const override { return "pelitrex.exe"; }
  std::string GetRegistryKeyText(bool withRoot) const override;
  ProductEntry GetRegistryInfo() const override;
  bool CreateDocTemplates() override;
  bool CreateMainFrame() override;
  bool LoadMainFrame() override;

  int Run() override;
  bool OnIdle(long count) override;
  bool PreTranslateMessage(MSG& message) override;
  bool QueryCloseApplication() override;
  /// The session is about to end, but another program may stop that: the user is only asked.
  bool agreesToEnd();

  enum class LoopEnd { quit, stopped };
  /// May be called from inside itself. A quit ends the innermost loop only.
  LoopEnd RunMessageLoop(bool isMainLoop);

  IMacroRuntime* macroRuntime() const override { return macros_; }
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
