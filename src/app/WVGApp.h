// The application: one object for the whole program, reached by g_pVGApp. It starts and ends the
// services of the program. What a product calls its own (names, files, frames) it leaves to
// WPelitrexApp.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "application/CZozivorApp.h"
#include "filters/Backups.h"
#include "module/app/CommandLine.h"
#include "module/app/RecentFiles.h"
#include "module/app/Troubles.h"
#include "module/app/WPenTablet.h"

class CMainFrame;
class IAppHost;
class IMacroRuntime;
class OtherStarts;
class WVGDoc;
class WVGView;
struct PlaceInManual;

/// What each product names in its own way, by the numbers that programs of the family share.
enum class ProductFile { suffix = 3, palette = 4, macros = 5, help = 7, tutorial = 10, word = 12 };

/// How the product is known to the desktop and to macros.
struct ProductEntry {
  std::string key;
  std::string name;
  std::string filter;
  std::string version;
  std::string executable;
};

class WVGApp : public CZozivorApp {
 public:
  explicit WVGApp(IAppHost& host);
  ~WVGApp() override;

  bool InitInstance() override;
  int ExitInstance() override;
  bool OnIdle(long count) override;
  bool IsIdleMessage(const MSG& message) const override;
  LRESULT ProcessWndProcException(const std::exception& error, const MSG& message) override;
  const IVGToolbarCommands* GetToolbarCommands() override;

  int DoMessageBox(const std::string& prompt, UINT type, int helpId, TickBox* tick) override;

  bool ShowTextPasteWarning(bool& notAgain, TXTFormatAmt& kept) override;
  bool HasHelp(int topic) const override;
  void ShowHelp(int topic, int /*control*/) override { HtmlHelp(topic); }
  /// Opens the manual where it tells of a dialog, a panel or a command, by its number. Components
  /// may answer before.
  void HtmlHelp(int topic);
  /// The user is told when the page is missing.
  void ShowHelpPlace(const PlaceInManual& place);

  /// Null while nothing runs macros.
  virtual IMacroRuntime* macroRuntime() const { return nullptr; }

  /// Asks whoever has a say, the user too.
  virtual bool QueryCloseApplication() { return SaveAllModified(); }
  /// The process is about to end and nobody can be asked: what is not saved is copied, to be
  /// offered at the next start.
  void OnEndSession();
  void CheckLowMemory() { troubles_.CheckLowMemory(); }

  // What the product supplies.
  virtual std::string GetAppName() const = 0;
  virtual std::string GetAppNameWithVer() const = 0;
  virtual std::string GetProductTitle() const = 0;
  virtual std::string GetAppVersion() const = 0;
  /// As in " 12".
  virtual std::string GetVersionSuffix() const = 0;
  /// By which other programs of the family tell this one.
  virtual int GetAppId() const = 0;
  virtual std::string GetIniFileName() const = 0;
  virtual std::string GetTemplateFileName() const = 0;
  /// "*.plx", or ".PLX" alone.
  virtual std::string GetDocFilter(bool withWildcard) const = 0;
  /// The number of the format in which drawings are saved.
  virtual int GetNativeFormat() const = 0;
  /// Empty for a number that is none of these.
  virtual std::string GetProductFileName(ProductFile file) const = 0;
  virtual std::string GetExeFileName() const = 0;
  /// Where macros and components look for settings of the product.
  virtual std::string GetRegistryKeyText(bool withRoot) const = 0;
  virtual ProductEntry GetRegistryInfo() const = 0;
  virtual bool CreateDocTemplates() = 0;
  virtual bool CreateMainFrame() = 0;
  virtual bool LoadMainFrame() = 0;

  /// Where the program keeps what the user has set.
  std::filesystem::path settingsFile() const;

  /// Opens a file for the user, who may go on with other drawings while it is read. False when it
  /// cannot be opened; he has been told then.
  bool OpenFile(const std::string& path);
  RecentFiles recentFiles() const { return RecentFiles(settingsFile()); }

  /// Opens the files of the command line, or what the user wants to begin with.
  virtual void RunStartupAction();

  CMainFrame* mainFrame() const;
  bool IsInAnimationMode() const override;
  IDrawPenTablet* GetPenTabletInterface() override { return pen_.get(); }
  WVGView* GetActiveView() const { return activeView_; }
  /// Set by the frame of a drawing when it becomes active.
  void setActiveView(WVGView* view);

  /// Copies of drawings that are not saved yet.
  filters::Backups& backups() { return backups_; }

  void setHostStartFlag(int flag) { hostStartFlag_ = flag; }
  const CommandLine& commandLine() const { return commandLine_; }
  IAppHost& host() const { return host_; }

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  bool startQuietly() const {
    return hostStartFlag_ != 0 || commandLine_.embedding || commandLine_.automation;
  }
  void keepPreferences();

  IAppHost& host_;
  CommandLine commandLine_;
  Troubles troubles_;
  int hostStartFlag_ = 0;
  filters::Backups backups_;
  WVGView* activeView_ = nullptr;
  std::unique_ptr<OtherStarts> otherStarts_;
  ComPtr<WPenTablet> pen_;
};

extern WVGApp* g_pVGApp;
